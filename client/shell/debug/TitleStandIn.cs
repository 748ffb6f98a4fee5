using Tavrin.Engine;

namespace Tavrin.Client.Shell;

/// <summary>Holds the place of the title screen: its picture, and the way into the development launcher.</summary>
[SceneBehaviour]
public sealed class TitleStandIn : Component
{
    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        if (!SceneStock.Contains(SceneID.DebugLauncher)) SceneStock.RequestScene(SceneID.DebugLauncher, SceneID.DebugLauncher);
    }

    public void OnClickedButtonStart()
    {
        SoundUtility.PlayMenuSE_TITLEDECIDE();
        DebugLauncher.GetDebugLauncer()?.Open();
    }
}
