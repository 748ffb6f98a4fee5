namespace Tavrin.Client.Menu;

/// <summary>A screen that changes the settings of this device. They are written when it closes.</summary>
[SceneBehaviour]
public abstract class OptionSettings : Component
{
    private bool m_is_changed;

    protected SceneObject SceneObject { get; private set; } = null!;
    protected static LocalData Settings => LocalData.GetInstance() ?? new LocalData();

    [CalledOnSceneInitializeEnd]
    public void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        OptionFooter.Show(SceneObject = scene);
        ShowAll();
    }

    [CalledOnSceneFinished]
    public void OnFinished(object? result)
    {
        if (m_is_changed)
            LocalData.Save();
    }

    protected abstract void ShowAll();

    protected void Changed(bool sounds = true)
    {
        m_is_changed = true;
        if (sounds)
            SoundUtility.PlayMenuSE_NORMALDECIDE();
        ShowAll();
    }
}
