/*
 * Places the main camera once per frame, after choosing between the three views.
 * ChangeCameraDirect stores the lane and view, InterruptEventCamera lays a timed event over them,
 * and OnLateUpdate reads both and hands the camera to LookFromAbove, ChaseView or TracksideView.
 * The race manager must sit on the same object, and the camera on a child named MainCamera; while
 * either is missing, nothing moves.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

public enum EventCameraType { RACE_PADDOCK, PRE_START_PADDOCK, SWITCH_EVENT, START_EVENT, START_SCENE, GOAL_SCENE, COURSE_OUT_SCENE, TORNADO_SCENE }

/// <summary>The race's camera: behind the watched machine, beside the track, or over everything. Events interrupt it for some seconds.</summary>
public sealed class CameraController : Component
{
    public const int BirdEye = 0, Chase = 1, Target = 2;

    private RaceManager? m_manager;
    private Camera? m_camera;
    private readonly ChaseView m_chase = new();
    private readonly TracksideView m_trackside = new();
    /// <summary>
    /// The lane is -1 until ChangeCameraDirect picks one, and again after Restore.
    /// </summary>
    private int m_lane = -1, m_index = BirdEye;
    private EventCameraType? m_event;
    private double m_event_ends;

    public bool IsEnableClimaxCamera { get; set; }
    public Camera? GetMainCamera() => m_camera.OrNull();
    public Camera? GetTemporaryCamera() => null;
    public bool IsEnableTornadoSceneCamera() => m_event == EventCameraType.TORNADO_SCENE;
    public int CurrentIndex => m_index;
    public int CurrentLane => m_lane;

    public static void SetupNormalCameraPlacement(Course course) { }

    protected override void OnCreated()
    {
        m_manager = GetComponent<RaceManager>();
        m_camera = GameObject.FindFirstChild("MainCamera")?.GetComponent<Camera>();
    }

    public void InitializeMainCamera(GameObject sections, Action<short> on_enter_climax, Action<short> on_leave_climax)
    {
        m_manager ??= GetComponent<RaceManager>();
        (m_event, m_index) = (null, BirdEye);
    }

    /// <summary>
    /// Refuses an index outside 0 to 2 or a lane without a machine, and then changes nothing. A
    /// running event is not ended: the new view shows once it is over.
    /// </summary>
    public bool ChangeCameraDirect(int lane_no, int camera_index)
    {
        if (camera_index is < BirdEye or > Target || m_manager?.GetMachineObject(lane_no) is null) return false;
        (m_lane, m_index) = (lane_no, camera_index);
        m_chase.Reset();
        m_trackside.Reset();
        return true;
    }

    public void InterruptEventCamera(EventCameraType type, int target_lane, int section_index)
    {
        if (type == EventCameraType.COURSE_OUT_SCENE && !RaceUtility.IsCourseOutEvent()) return;
        // Asking again for the running event does not prolong it, while the other kind replaces it
        // and starts a new 3 seconds. Types other than these two are ignored.
        if (m_event == type || type is not (EventCameraType.COURSE_OUT_SCENE or EventCameraType.TORNADO_SCENE)) return;
        (m_event, m_event_ends) = (type, App.Current.Clock.Time + 3);
        m_trackside.Reset();
    }

    public void ForceStopEventCamera() => m_event = null;
    public void Restore() => (m_event, m_lane) = (null, -1);
    public void Ping() { }
    public void EnableControllCamera() { }
    public void DisableControllCamera() { }
    public void SetIsUseSubListener(bool on) { }

    protected override void OnLateUpdate()
    {
        if (m_camera == null || m_manager == null) return;
        if (m_event is not null && App.Current.Clock.Time > m_event_ends) m_event = null;
        GameObject? machine = m_manager.GetMachineObject(m_lane);
        if (machine is not { ActiveInHierarchy: true }) return; // it has left: the last picture stays
        // An event borrows the trackside view without touching m_index, so the chosen view returns
        // by itself afterwards.
        int index = m_event is null ? m_index : Target;
        // True just when the haze does not fit the view, so culling is switched on a change and
        // not in each frame. HasHaze thus also records the culling state; setting it elsewhere
        // would put the two out of step.
        if (m_camera.HasHaze == (index == BirdEye))
        {
            // From high above only the course and its ground are left.
            m_camera.HasHaze = index != BirdEye;
            m_manager.GetCourse().SetBirdEyeCulling(index == BirdEye);
        }
        if (index == BirdEye) LookFromAbove(m_camera, m_manager.GetCourse());
        else if (index == Chase) m_chase.Follow(m_camera, machine.Transform, m_manager.GetRailController(m_lane), m_manager.GetCourse().GetSection(0)?.LaneCount ?? 3);
        else m_trackside.Follow(m_camera, machine.Transform, m_manager.GetRailController(m_lane), m_event is not null);
    }

    private static void LookFromAbove(Camera camera, Course course)
    {
        Bounds bounds = course.GetCourseBounds();
        camera.FieldOfView = 40;
        // Fits the larger half extent into half the view angle, so the 20 here must stay half of
        // the 40 above; 1.05 leaves a margin. With extents X 8 and Z 5 and an aspect of 16:9, the
        // larger of 5 and 4.5 is 5, and 5 / 0.364 * 1.05 gives about 14.4.
        float height = Math.Max(bounds.Extents.Z, bounds.Extents.X / camera.Aspect) / MathF.Tan(20 * MathF.PI / 180) * 1.05f;
        // The factors 0.9 and 0.42 tilt the view but keep the distance, as the root of 0.81 +
        // 0.176 is about 0.99 of height.
        camera.Transform.Position = bounds.Center + new Vector3(0, height * 0.9f, -height * 0.42f);
        camera.Transform.LookAt(bounds.Center);
    }
}
