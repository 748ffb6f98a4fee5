namespace Tavrin.Client.Menu;

/// <summary>A screen that changes the settings of this device. Each change is written at once: the window may close at any time.</summary>
[SceneBehaviour]
public abstract class OptionSettings : Component
{
    protected SceneObject SceneObject { get; private set; } = null!;
    protected static LocalData Settings => LocalData.GetInstance() ?? new LocalData();

    [CalledOnSceneInitializeEnd]
    public void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        OptionFooter.Show(SceneObject = scene);
        ShowAll();
    }

    protected abstract void ShowAll();

    protected void Changed(bool sounds = true)
    {
        LocalData.Save();
        if (sounds)
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        ShowAll();
    }
}
