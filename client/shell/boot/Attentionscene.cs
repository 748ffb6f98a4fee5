namespace Tavrin.Client.Shell;

/// <summary>The caution notice: some seconds or a tap, and the title follows once what it needs has been read.</summary>
[SceneBehaviour]
public sealed class Attentionscene : Component
{
    [SceneData]
    private float m_display_second = 5;

    private SceneObject m_scene_object = null!;
    private bool m_is_read,
        m_is_wait_end;
    private double m_started_time;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        if (DebugLauncher.IsOffered && !SceneStock.Contains(SceneID.DebugLauncher))
            SceneStock.RequestScene(SceneID.DebugLauncher, SceneID.DebugLauncher);
    }

    protected override void OnFirstFrame() => m_started_time = App.Current.Clock.UnscaledTime;

    protected override void OnUpdate()
    {
        if (m_is_wait_end || !m_scene_object.IsAlive())
            return;
        // Input still rests in the first frames, from the scene's loading.
        bool is_tapped = CommonInput.GetPushPositionIgnoreEnable(out _);
        if (!m_is_read && !is_tapped && App.Current.Clock.UnscaledTime - m_started_time <= m_display_second)
            return;
        if (!AndroidPluginBridge.IsInitialized)
            return;
        // A tap counts also while local data are still being read.
        m_is_read = true;
        if (!DataAsset.Get<BootObject>().IsDone)
            return;
        m_is_wait_end = true;
        m_scene_object.FadeScene(SceneID.Title);
    }
}
