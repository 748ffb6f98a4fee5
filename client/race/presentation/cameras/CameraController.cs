using System.Numerics;
using CameraType = Tavrin.Client.Race.CameraFactory.CameraType;

namespace Tavrin.Client.Race;

/// <summary>
/// Films the race. Three cameras run all the time, and one of them is shown: above the course, round a machine, or beside the track.
/// Events interrupt them with shots of their own. Runs when all machines have their place of this frame.
/// </summary>
public sealed partial class CameraController : Component
{
    /// <summary>The cameras by their index.</summary>
    public const int BirdEye = (int)CameraType.BIRDEYE,
        Chase = (int)CameraType.TARGET_CHASE,
        Target = (int)CameraType.TARGET_FIX;

    /// <summary>Seconds.</summary>
    private const float FlightAhead = 5;
    private const float BirdEyeMargin = 0.1f,
        Near = 0.03f,
        Far = 30,
        FartherAbove = 4;

    /// <summary>Nothing is so near to a camera high above, and with less the floor flickers through what is painted on it.</summary>
    public const float NearAbove = 0.2f;

    /// <summary>Metres a second from which on there are speed lines, and with all of them.</summary>
    private const float RushSpeed = 3.6f,
        FastSpeed = 5;

    private readonly List<BaseCamera> m_camera_list = [];
    private readonly InputController m_input_controller = new(in_canvas_units: true);
    private Camera? m_main_camera,
        m_test_camera;
    private CameraParameters m_camera_parameter = null!;
    private RaceManager? m_race_manager;
    private Action m_update_input = null!,
        m_update_procedure = null!;
    private Action<short>? m_on_enter_climax_camera,
        m_on_leave_climax_camera;
    private CameraRaycaster.Handler? m_raycast_handler;
    private Bounds m_course_bounds;
    private BaseCamera? m_current_camera;
    private BaseEventCamera? m_event_camera;
    private int m_target_lane = -1,
        m_current_index = -1;
    private float m_initial_field_of_view,
        m_aspect;
    private LowShots? m_low_shots;
    private FlightShot? m_flight;

    /// <summary>Where the followed machine will be seen at its goal, and whether somebody asks for that already.</summary>
    private FinishLine? m_line;
    private bool m_is_goal_asked;
    private IntensiveLineComponent? m_lines;
    private LaneMarkers m_markers = null!;
    private bool m_is_high;

    /// <summary>Once, when the present event's shot ends: what stood before the camera goes with it.</summary>
    public Action? OnCut { get; set; }

    /// <summary>In this lap the course's climax may be shown.</summary>
    public bool IsEnableClimaxCamera { get; set; }

    public Camera? GetMainCamera() => m_main_camera.OrNull();

    /// <summary>A second one for pictures beside the race; it rests until somebody uses it.</summary>
    public Camera? GetTemporaryCamera() => m_test_camera.OrNull();

    /// <summary>The race is heard from the second camera, or from the main one again.</summary>
    public void SetIsUseSubListener(bool is_activate) => RaceUtility.RaceEar = is_activate ? GetTemporaryCamera() : null;

    public bool IsEnableTornadoSceneCamera() => m_event_camera is TornadoSceneCamera;

    /// <summary>At the finish also others than the chosen one.</summary>
    public int FilmedLane => m_event_camera is { FilmedLane: > 0 and var lane } ? lane : m_target_lane;

    /// <summary>The whole course is in the picture, each machine a small arrow.</summary>
    public bool IsAbove => m_event_camera is null && m_current_index == BirdEye;

    public bool IsFilmingFinish => m_event_camera is GoalSceneCamera;

    /// <summary>The first machine is seen on its way over the line.</summary>
    public bool IsFilmingLine => m_event_camera is GoalSceneCamera { IsAtLine: true };

    protected override void OnCreated()
    {
        m_update_input = update_InputWait;
        m_update_procedure = update_NormalProcedure;
        m_main_camera = GameObject.FindFirstChild("MainCamera")?.GetComponent<Camera>();
        m_raycast_handler = CameraRaycaster.Instantiate();
        m_lines = m_main_camera?.AddComponent<IntensiveLineComponent>();
        m_main_camera?.AddComponent<LaserBloomEffect>();
        m_markers = AddComponent<LaneMarkers>();
        m_initial_field_of_view = m_main_camera?.FieldOfView ?? 0;
        var node = new GameObject("TemporaryCamera");
        node.Transform.SetParent(Transform, keepWorldPlacement: false);
        node.SetActive(false);
        m_test_camera = node.AddComponent<Camera>();
        m_test_camera.Near = 0.01f;
        m_test_camera.Enabled = false;
    }

    protected override void OnDestroyed()
    {
        DropEventCamera();
        m_input_controller.Dispose();
        m_raycast_handler?.Release();
    }

    public void InitializeMainCamera(GameObject target_course, Action<short> on_enter_climax_camera, Action<short> on_leave_climax_camera)
    {
        DropEventCamera();
        m_camera_list.Clear();
        m_current_camera = null;
        m_race_manager = null;
        m_flight = null;
        m_line = null;
        m_current_index = -1;
        m_update_procedure = update_NormalProcedure;
        m_camera_parameter = ResourceUtility.GetCameraParams();
        int climax_lane = -1;
        m_on_enter_climax_camera = id =>
        {
            climax_lane = m_target_lane;
            on_enter_climax_camera(id);
        };
        m_on_leave_climax_camera = id =>
        {
            if (climax_lane == m_target_lane) // else the picture has left it for another machine
                on_leave_climax_camera(id);
        };
        if (m_main_camera != null && GetComponent<RaceManager>() is { } manager)
            SetupCameras(m_main_camera, manager, target_course);
        EnableControllCamera();
    }

    /// <summary>At once: the race may be ready in this very frame.</summary>
    private void SetupCameras(Camera main_camera, RaceManager manager, GameObject target_course)
    {
        m_race_manager = manager;
        main_camera.FieldOfView = m_initial_field_of_view;
        m_course_bounds = manager.GetCourse().GetCourseBounds();
        m_camera_list.Add(CreateBirdEyeCamera(main_camera));
        Course course = target_course.GetComponentInParent<Course>()!;
        Vector3 start = getStartCameraPosition(course);
        if (course.CameraList is not { HasList: true })
            SetupNormalCameraPlacement(course);
        Quaternion rotation = Rotations.Look(-start, Vector3.UnitY);
        ScreenHelper.Resolution screen = ScreenHelper.GetScreenResolution();
        m_camera_list.Add(Create(CameraType.TARGET_CHASE));
        m_camera_list.Add(
            Create(
                CameraType.TARGET_FIX,
                course.CameraList,
                Create(CameraType.TARGET_LOCAL_CHASE),
                m_on_enter_climax_camera,
                m_on_leave_climax_camera,
                new Vector2(screen.Width, screen.Height)
            )
        );
        m_low_shots = new LowShots(manager);

        BaseCamera Create(CameraType type, params object?[] extra) =>
            CameraFactory.Create(type, start, rotation, m_initial_field_of_view, m_camera_parameter, extra)!;
    }

    /// <summary>Fitted to the shape that the window has now.</summary>
    private BaseCamera CreateBirdEyeCamera(Camera main_camera)
    {
        m_aspect = main_camera.Aspect;
        var margin = new Vector3(BirdEyeMargin, 0, BirdEyeMargin);
        Bounds seen = m_course_bounds with { Extents = m_course_bounds.Extents + margin };
        SetBirdEyeCamera(main_camera, seen, 0, 0);
        main_camera.Transform.LocalPosition = AmongDisplays(main_camera, seen);
        return CameraFactory.Create(
            CameraType.BIRDEYE,
            main_camera.Transform.Position,
            main_camera.Transform.Rotation,
            m_initial_field_of_view,
            m_camera_parameter,
            m_course_bounds
        )!;
    }

    // What others ask for

    /// <summary>False without such a camera or a machine on that lane.</summary>
    public bool ChangeCameraDirect(int lane_no, int camera_index)
    {
        if (camera_index < 0 || camera_index >= m_camera_list.Count || m_race_manager?.GetMachineObject(lane_no) is null)
            return false;
        bool is_other = camera_index != m_current_index;
        m_target_lane = lane_no;
        m_current_index = camera_index;
        if (is_other && m_event_camera is null)
            applyCameraSwitch();
        return true;
    }

    /// <summary>A player has touched a key for it: no start, crash or finish of another machine keeps it from him.</summary>
    public void ShowChosen()
    {
        bool is_elsewhere =
            m_current_index == BirdEye
            || m_event_camera?.FilmedLane != m_target_lane
                && m_race_manager?.GetRailController(m_target_lane) is { IsCourseOut: false, SecondsLeft: > 0 };
        if (m_event_camera is StartSceneCamera || is_elsewhere && m_event_camera is GoalSceneCamera or CourseOutSceneCamera)
            DropEventCamera();
    }

    public void ChangeCameraToNext() => ChangeCamera(m_current_index + 1);

    public void ChangeCameraToPrev() => ChangeCamera(m_current_index - 1);

    private void ChangeCamera(int index)
    {
        if (m_camera_list.Count == 0)
            return;
        m_current_index = index < 0 ? m_camera_list.Count - 1 : index % m_camera_list.Count;
        if (m_event_camera is null)
            applyCameraSwitch();
    }

    private void applyCameraSwitch()
    {
        m_current_camera = m_camera_list.ElementAtOrDefault(m_current_index);
        m_current_camera?.Arrive();
        m_low_shots?.Reset();
        SeeFarAway(m_current_index == BirdEye);
    }

    /// <param name="target_lane">-1: the whole course.</param>
    public void InterruptEventCamera(EventCameraType camera_type, int target_lane, int section_index)
    {
        if (m_race_manager is not { } manager || m_main_camera == null)
            return;
        Course course = manager.GetCourse();
        GameObject? target = target_lane == -1 ? course.GameObject : manager.GetMachineObject(target_lane);
        if (target == null || camera_type == EventCameraType.GOAL_SCENE && ComesLater(manager, target_lane))
            return;
        IsEnableClimaxCamera = false;
        if (camera_type == EventCameraType.RACE_PADDOCK)
        {
            if (m_event_camera is { } last && (StaysAtCrash(manager, last) || StaysAtGoal(manager, last)))
                return;
            DropEventCamera();
        }
        Section? section = course.GetSection(section_index);
        m_main_camera.FieldOfView = m_initial_field_of_view;
        if (m_event_camera is { } running)
        {
            if (running.IsEqualEvent(new BaseEventCamera.EventData(camera_type, section, target)))
                return;
            DropEventCamera();
        }
        if (camera_type == EventCameraType.COURSE_OUT_SCENE && !RaceUtility.IsCourseOutEvent())
            return;
        Begin(
            camera_type == EventCameraType.RACE_PADDOCK && ShotCamera.OfResult(manager) is { } result
                ? result.On(m_main_camera)
                : CameraFactory.CreateEventCamera(
                    m_main_camera,
                    camera_type,
                    target,
                    target_lane,
                    section,
                    m_camera_parameter,
                    m_course_bounds,
                    camera_type == EventCameraType.TORNADO_SCENE ? TakeFlight(manager) : null,
                    m_current_index == Target
                )
        );
    }

    /// <summary>When nobody else runs, the last crash stays in the picture until the result has its own.</summary>
    private static bool StaysAtCrash(RaceManager manager, BaseEventCamera camera)
    {
        if (
            camera is not CourseOutSceneCamera
            || manager.GetRailController(camera.TargetLane) is not { CurrentRecordIndex: >= 0 } rail // a skipped race has put it back
            || manager.Rails.Exists(static other => other is { IsCourseOut: false, SecondsLeft: > 0 })
            || rail.GetAttachedMachineObject() is not { } machine
        )
            return false;
        if (!machine.ActiveInHierarchy)
        {
            machine.SetActive(true);
            machine.GetComponent<MachineObject>()?.SetPhysicsNoPhysics();
        }
        return true;
    }

    /// <summary>After an own crash the rivals' last picture stays, too: the result shows the own machine, not the winner.</summary>
    private static bool StaysAtGoal(RaceManager manager, BaseEventCamera camera) =>
        camera is GoalSceneCamera { IsAtRest: true } && manager.GetRailController(manager.LookAtLaneNo) is { EndsOffCourse: true };

    private void Begin(BaseEventCamera? camera)
    {
        m_event_camera = camera;
        m_update_procedure = update_EventCamera;
        SeeFarAway(camera is { IsHigh: true });
    }

    /// <summary>Nobody wants to lose sight of a machine because another one comes home, or before the line sees it.</summary>
    private bool ComesLater(RaceManager manager, int lane)
    {
        if (lane == m_target_lane)
            return m_is_goal_asked = m_line is { Shot: not null, HasCome: false };
        return m_event_camera is not GoalSceneCamera
            && manager.GetRailController(m_target_lane) is { IsCourseOut: false, SecondsLeft: > 0 };
    }

    /// <summary>A shot of a film, until the next one.</summary>
    public void Play(Shot shot, int lane_no, float pace)
    {
        if (m_main_camera == null || m_race_manager?.GetRailController(lane_no) is not { } rail)
            return;
        DropEventCamera();
        m_target_lane = lane_no;
        Begin(new ShotCamera(m_race_manager, rail, shot, pace) { TargetLane = lane_no }.On(m_main_camera));
    }

    public void ForceStopEventCamera() => DropEventCamera();

    private void DropEventCamera()
    {
        if (m_event_camera is not { } camera)
            return;
        camera.Terminate();
        m_event_camera = null;
        if (m_main_camera != null)
            m_main_camera.FieldOfView = camera.FieldOfView;
        Action? on_cut = OnCut;
        OnCut = null;
        on_cut?.Invoke();
    }

    /// <summary>For a second showing.</summary>
    public void Restore()
    {
        DropEventCamera();
        m_update_procedure = update_NormalProcedure;
        m_current_camera = null;
        m_current_index = -1;
        m_flight = null;
        m_line = null;
        IsEnableClimaxCamera = false;
        m_low_shots?.Reset();
        m_camera_list.ForEach(static camera => camera.Restore());
    }

    /// <summary>Something happens in front.</summary>
    public void Ping() => m_camera_list.ForEach(static camera => camera.Ping());

    public void EnableControllCamera() => m_input_controller.Begin();

    public void DisableControllCamera() => m_input_controller.End();

    // Frame by frame

    protected override void OnLateUpdate()
    {
        if (!m_main_camera.IsAlive() || m_race_manager == null)
            return;
        m_update_input();
        LookForFlight(m_race_manager);
        if (m_camera_list.Count > 0 && m_aspect != m_main_camera.Aspect)
            FitBirdEyeCamera(m_main_camera);
        m_update_procedure();
        if (IsAbove)
            m_markers.Show(m_race_manager);
        else
            m_markers.Hide();
        if (m_lines is not null)
            m_lines.Strength = IsChase && m_race_manager.GetRailController(m_target_lane) is { } rail ? RushOf(rail) : 0;
        // Whoever is filmed keeps the colours, however far away the lens stands.
        if (m_race_manager.GetMachineObject(FilmedLane) is { } filmed)
            m_main_camera.HazeFrom = Vector3.Distance(m_main_camera.Transform.Position, filmed.Transform.Position) + 0.2f;
        m_raycast_handler?.Instance?.Flush(m_main_camera);
    }

    private bool IsChase =>
        m_event_camera is null
        && m_low_shots is not { IsRunning: true }
        && m_current_camera is TargetChaseCamera or TargetFixCamera { IsChase: true };

    private static float RushOf(RailController rail) =>
        Math.Clamp(((rail.DistanceIn(0.2f) - rail.DistanceIn(0)) * 5 - RushSpeed) / (FastSpeed - RushSpeed), 0, 1);

    private void update_InputWait()
    {
        if (!m_input_controller.IsEnable || !m_input_controller.CheckIsInput())
            return;
        m_input_controller.Ready();
        m_update_input = update_InputCheck;
    }

    private void update_InputCheck()
    {
        if (m_input_controller.IsEnable && m_input_controller.CheckIsInput())
            m_input_controller.Update(m_camera_parameter.MoveThreshold / 2, m_camera_parameter.ZoomThreshold / 2);
        else
            m_update_input = update_InputWait;
    }

    private void update_NormalProcedure()
    {
        RaceManager manager = m_race_manager!;
        RailController? rail = manager.GetRailController(m_target_lane);
        GameObject? target = rail?.GetAttachedMachineObject() is { ActiveInHierarchy: true } machine ? machine : null;
        if (m_line?.Rail != rail)
        {
            m_line = FinishLine.Of(rail);
            m_is_goal_asked = false;
        }
        // From beside the track the finish is filmed as soon as the machine can be seen there.
        if (m_line is { HasCome: true } && rail is { SecondsLeft: > 0 } && (m_current_index == Target || m_is_goal_asked))
        {
            InterruptEventCamera(EventCameraType.GOAL_SCENE, m_target_lane, (rail.RecordCount - 1) % manager.GetCourse().GetSectionCount());
            if (m_event_camera is not null)
            {
                update_EventCamera();
                return;
            }
        }
        CameraPose? low =
            m_current_camera is TargetFixCamera { IsClimax: false } beside && rail is not null && target is not null
                ? m_low_shots!.Film(rail, m_main_camera!.Aspect, beside, m_line)
                : null;
        if (low is not null)
            (m_current_camera as TargetFixCamera)?.LeaveSubCamera();
        for (int i = 0; i < m_camera_list.Count; i++)
        {
            m_camera_list[i].SetSectionIndex(manager.GetSectionIndex(m_target_lane), IsEnableClimaxCamera);
            m_camera_list[i].Update(target, m_input_controller.Result, i == m_current_index && low is null);
        }
        (low ?? m_current_camera?.Pose)?.ApplyTo(m_main_camera!);
    }

    private void update_EventCamera()
    {
        if (
            m_event_camera is { } camera
            && (camera.Update(m_race_manager!.GetMachineObject(camera.TargetLane)) || StaysAtCrash(m_race_manager, camera))
        )
        {
            camera.Pose.ApplyTo(m_main_camera!);
            return;
        }
        DropEventCamera();
        m_update_procedure = update_NormalProcedure;
        applyCameraSwitch();
        // A picture of nothing would stand between them. Whom to follow after a crash is known in the next frame: until then the old one stays.
        if (m_current_index == BirdEye || m_race_manager!.GetMachineObject(m_target_lane) is not { ActiveInHierarchy: false })
            update_NormalProcedure();
    }

    /// <summary>The best place for a special move is found in the seconds before it.</summary>
    private void LookForFlight(RaceManager manager)
    {
        if (manager.GetRailController(manager.LookAtLaneNo) is not { SecondsToFlight: > 0 and < FlightAhead })
            return;
        m_flight ??= FlightShot.OfNext(manager);
        m_flight?.TryNext();
    }

    private FlightShot? TakeFlight(RaceManager manager)
    {
        FlightShot? flight = m_flight ?? FlightShot.OfNext(manager);
        m_flight = null;
        flight?.Choose();
        return flight;
    }

    /// <summary>From high above only the course and its ground are left.</summary>
    private void SeeFarAway(bool on)
    {
        if (m_is_high == on || m_main_camera == null || m_race_manager is null)
            return;
        m_is_high = on;
        m_main_camera.HasHaze = !on;
        m_main_camera.Near = on ? NearAbove : Near;
        m_main_camera.Far = on ? Far * FartherAbove : Far;
        m_race_manager.GetCourse().SetBirdEyeCulling(on);
    }

    /// <summary>The window has got another shape.</summary>
    private void FitBirdEyeCamera(Camera main_camera)
    {
        CameraPose before = new(main_camera.Transform.Position, main_camera.Transform.Rotation, main_camera.FieldOfView);
        main_camera.FieldOfView = m_initial_field_of_view;
        m_camera_list[BirdEye] = CreateBirdEyeCamera(main_camera);
        if (m_current_index == BirdEye)
            m_current_camera = m_camera_list[BirdEye];
        before.ApplyTo(main_camera);
    }
}
