using CameraType = Tavrin.Client.Race.CameraFactory.CameraType;

namespace Tavrin.Client.Race;

/// <summary>How the race's cameras stand and move: a block for each kind.</summary>
public sealed class CameraParameters : EngineObject
{
    [SceneData]
    private BirdEyeCamera.Parameter m_for_bird_eye_camera = new();

    [SceneData]
    private TargetChaseCamera.Parameter m_for_target_chase_camera = new();

    [SceneData]
    private TargetFixCamera.Parameter m_for_target_fix_camera = new();

    [SceneData]
    private RacePaddockCamera.Parameter m_for_paddock_camera = new();

    [SceneData]
    private PreStartPaddockCamera.Parameter m_for_prestart_paddock_camera = new();

    [SceneData]
    private SwitchEventCamera.Parameter m_for_switch_event_camera = new();

    [SceneData]
    private StartEventCamera.Parameter m_for_start_event_camera = new();

    [SceneData]
    private StartSceneCamera.Parameter m_for_start_scene_camera = new();

    [SceneData]
    private CourseOutSceneCamera.Parameter m_for_co_scene_camera = new();

    [SceneData]
    private TornadoSceneCamera.Parameter m_for_tornado_scene_camera = new();

    [SceneData]
    private float m_move_threshold = 5,
        m_zoom_threshold = 50;

    [SceneData]
    private byte m_increase_threshold = 50,
        m_adjust_standby = 10;

    /// <summary>Pixels from which on a finger, or two of them, mean a gesture.</summary>
    public float MoveThreshold => m_move_threshold;
    public float ZoomThreshold => m_zoom_threshold;

    /// <summary>A course without cameras of its own gets a second one when it has more pieces than this.</summary>
    public byte IncreaseThreshold => m_increase_threshold;

    /// <summary>So many pieces before half way the first one hands over to the second.</summary>
    public byte AdjustStandby => m_adjust_standby;

    internal object? GetParameter(CameraType type) =>
        type switch
        {
            CameraType.BIRDEYE => m_for_bird_eye_camera,
            CameraType.TARGET_CHASE or CameraType.TARGET_LOCAL_CHASE => m_for_target_chase_camera,
            CameraType.TARGET_FIX => m_for_target_fix_camera,
            _ => null,
        };

    internal object? GetEventParameter(EventCameraType type) =>
        type switch
        {
            EventCameraType.RACE_PADDOCK => m_for_paddock_camera,
            EventCameraType.PRE_START_PADDOCK => m_for_prestart_paddock_camera,
            EventCameraType.SWITCH_EVENT => m_for_switch_event_camera,
            EventCameraType.START_EVENT => m_for_start_event_camera,
            EventCameraType.START_SCENE => m_for_start_scene_camera,
            EventCameraType.COURSE_OUT_SCENE => m_for_co_scene_camera,
            EventCameraType.TORNADO_SCENE => m_for_tornado_scene_camera,
            _ => null,
        };
}
