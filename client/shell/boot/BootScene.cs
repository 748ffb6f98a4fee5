namespace Tavrin.Client.Shell;

/// <summary>The first scene: hands over to the caution notice as soon as the resident services stand.</summary>
[SceneBehaviour]
public sealed class BootScene : Component
{
    [CalledOnSceneInitializeEnd]
    private void OnSceneInitializeEnd(SceneObject scene, object?[] args)
    {
        AttributionBridge.Initialize();
        scene.ChangeScene(SceneID.Attention);
    }
}
