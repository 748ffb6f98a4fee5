using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The race's camera: behind the watched machine, beside the track, or over everything; fingers move it. Events interrupt it with
/// shots of their own. Runs when all machines have their place of this frame.
/// </summary>
public sealed class CameraController : Component
{
    public const int BirdEye = 0,
        Chase = 1,
        Target = 2;
    private const float MoveThreshold = 2.5f,
        ZoomThreshold = 25,
        PanPerPixel = 0.006f,
        BlindTime = 2;
    private const float BirdEyeField = 45,
        BirdEyeMargin = 0.2f,
        Far = 30,
        FartherAbove = 4;

    /// <summary>Seconds.</summary>
    private const float FlightAhead = 5;
    private const int ChancePerPing = 20;

    private readonly TargetChaseCamera m_chase = new();
    private readonly TargetFixCamera m_trackside = new();
    private RaceFilm? m_film;
    private FlightShot? m_flight;
    private IntensiveLineComponent? m_lines;
    private LaneMarkers m_markers = null!;
    private bool m_is_high;
    private readonly InputController m_input = new();
    private RaceManager? m_manager;
    private Camera? m_camera,
        m_temporary;
    private CameraRaycaster.Handler? m_raycasts;
    private BaseEventCamera? m_event;
    private Action<short>? m_on_enter_climax,
        m_on_leave_climax;
    private CameraPlacementList.CameraPlacement? m_climax;
    private int m_lane = -1,
        m_index = BirdEye;
    private bool m_is_touched;
    private Vector3 m_pan;
    private (float aspect, Vector3 place, Quaternion turn)? m_above;
    private float m_chased_for;

    /// <summary>In this lap the course's climax may be shown.</summary>
    public bool IsEnableClimaxCamera { get; set; }

    public Camera? GetMainCamera() => m_camera.OrNull();

    /// <summary>A second one for pictures beside the race; it rests until somebody uses it.</summary>
    public Camera? GetTemporaryCamera() => m_temporary.OrNull();

    public bool IsEnableTornadoSceneCamera() => m_event is TornadoSceneCamera;

    public int CurrentIndex => m_index;

    /// <summary>Behind the watched machine's goal also others.</summary>
    public int FilmedLane => m_index == Target && m_film is { Lane: > 0 } film ? film.Lane : m_lane;

    /// <summary>The watched machine is seen on its way over the line.</summary>
    public bool IsFilmingFinish => m_film is { IsFinishing: true };
    public bool IsFilmingLine => m_event is null && m_film is { IsAtLine: true };

    protected override void OnCreated()
    {
        m_manager = GetComponent<RaceManager>();
        m_camera = GameObject.FindFirstChild("MainCamera")?.GetComponent<Camera>();
        m_raycasts = CameraRaycaster.Instantiate();
        m_lines = m_camera?.AddComponent<IntensiveLineComponent>();
        m_camera?.AddComponent<LaserBloomEffect>();
        m_markers = AddComponent<LaneMarkers>();
        var node = new GameObject("TemporaryCamera");
        node.Transform.SetParent(Transform, keepWorldPlacement: false);
        node.SetActive(false);
        m_temporary = node.AddComponent<Camera>();
        (m_temporary.Near, m_temporary.Enabled) = (0.01f, false);
    }

    protected override void OnDestroyed()
    {
        EndEvent();
        m_input.Dispose();
        m_raycasts?.Release();
    }

    public void InitializeMainCamera(GameObject sections, Action<short> on_enter_climax_camera, Action<short> on_leave_climax_camera)
    {
        m_manager ??= GetComponent<RaceManager>();
        (m_on_enter_climax, m_on_leave_climax) = (on_enter_climax_camera, on_leave_climax_camera);
        Restore();
        if (m_camera != null && m_manager is not null)
            SeeFarAway(m_camera, m_manager, false);
        EnableControllCamera();
    }

    // What others ask for

    /// <summary>False without such a camera or a machine on that lane.</summary>
    public bool ChangeCameraDirect(int lane_no, int camera_index)
    {
        if (camera_index is < BirdEye or > Target || m_manager?.GetMachineObject(lane_no) is null)
            return false;
        if (camera_index == Target && m_index == Target && m_film is { IsFinishing: true })
            return true;
        m_lane = lane_no;
        if (camera_index != m_index)
            applyCameraSwitch(camera_index);
        return true;
    }

    public void ChangeCameraToNext() => applyCameraSwitch(m_index == Target ? BirdEye : m_index + 1);

    public void ChangeCameraToPrev() => applyCameraSwitch(m_index == BirdEye ? Target : m_index - 1);

    private void applyCameraSwitch(int camera_index)
    {
        (m_index, m_pan) = (camera_index, Vector3.Zero);
        m_trackside.Reset();
        m_chase.Reset();
        m_film?.Reset();
    }

    /// <param name="target_lane">-1: the whole course.</param>
    public void InterruptEventCamera(EventCameraType type, int target_lane, int section_index)
    {
        if (m_manager is null || m_camera == null)
            return;
        MachineObject? machine = m_manager.GetMachineObject(target_lane)?.GetComponent<MachineObject>();
        if (target_lane != -1 && machine is null)
            return;
        if (type == EventCameraType.GOAL_SCENE)
            return; // the director films start and goal
        if (type == EventCameraType.START_SCENE)
        {
            EndEvent();
            ChangeCameraDirect(target_lane, Target);
            return;
        }
        IsEnableClimaxCamera = false;
        if (m_event is not null && m_event.IsEqualEvent(type, machine))
            return;
        EndEvent();
        if (type == EventCameraType.RACE_PADDOCK && (m_event = ShotCamera.OfResult(m_manager)) is not null)
            return;
        if (type == EventCameraType.COURSE_OUT_SCENE && !RaceUtility.IsCourseOutEvent())
            return;
        FlightShot? flight = null;
        if (type == EventCameraType.TORNADO_SCENE)
        {
            (flight, m_flight) = (m_flight ?? FlightShot.OfNext(m_manager), null);
            flight?.Choose();
        }
        m_event = CameraFactory.CreateEventCamera(
            type,
            m_manager.GetCourse(),
            machine,
            m_manager.GetCourse().GetSection(section_index),
            m_camera!,
            flight
        );
    }

    /// <summary>A shot of a film, until the next one.</summary>
    public void Play(Shot shot, int lane_no, float pace)
    {
        if (m_manager?.GetRailController(lane_no) is not { } rail || rail.GetAttachedMachineObject() is not { } machine)
            return;
        EndEvent();
        m_lane = lane_no;
        m_event = new ShotCamera(m_manager, rail, machine.Transform, shot, pace);
    }

    public void ForceStopEventCamera() => EndEvent();

    private void EndEvent()
    {
        m_event?.End();
        m_event = null;
        applyCameraSwitch(m_index);
    }

    /// <summary>For a second showing.</summary>
    public void Restore()
    {
        EndEvent();
        m_chase.Restore();
        m_above = null;
        m_flight = null;
        (m_lane, m_index, m_climax, IsEnableClimaxCamera, m_chased_for) = (-1, BirdEye, null, false, 0);
    }

    /// <summary>Something happens in front: now and then the camera goes down to the machine.</summary>
    public void Ping()
    {
        if (MathUtility.Random.Next(100) < ChancePerPing)
            m_chased_for = BlindTime;
    }

    public void EnableControllCamera() => m_input.Begin();

    public void DisableControllCamera() => m_input.End();

    // Frame by frame

    protected override void OnLateUpdate()
    {
        if (!m_camera.IsAlive() || m_manager == null)
            return;
        ReadFingers();
        LookForFlight(m_manager);
        if (m_event is not null && !m_event.Film(m_camera))
            EndEvent();
        if (m_event is null)
            FilmRace(m_camera, m_manager);
        else
            SeeFarAway(m_camera, m_manager, m_event is RacePaddockCamera { IsHigh: true });
        if (m_event is null && m_index == BirdEye)
            m_markers.Show(m_manager);
        else
            m_markers.Hide();
        if (m_lines is not null)
            m_lines.Strength = m_event is null && (m_index == Chase || m_film is { IsChase: true }) ? m_chase.Rush : 0;
        // Whoever is filmed keeps the colours, however far away the lens stands.
        if (m_manager.GetMachineObject(FilmedLane) is { } filmed)
            m_camera!.HazeFrom = Vector3.Distance(m_camera.Transform.Position, filmed.Transform.Position) + 0.2f;
        m_raycasts?.Instance?.Flush(m_camera);
    }

    /// <summary>The best place for a special move is found in the seconds before it.</summary>
    private void LookForFlight(RaceManager manager)
    {
        if (manager.GetRailController(manager.LookAtLaneNo) is not { SecondsToFlight: > 0 and < FlightAhead })
            return;
        m_flight ??= FlightShot.OfNext(manager);
        m_flight?.TryNext();
    }

    private void ReadFingers()
    {
        bool was_touched = m_is_touched;
        m_is_touched = m_input.IsEnable && m_input.CheckIsInput();
        if (m_is_touched && !was_touched)
            m_input.Ready();
        else if (m_is_touched)
            m_input.Update(MoveThreshold, ZoomThreshold);
    }

    private void FilmRace(Camera camera, RaceManager manager)
    {
        InputController.InputData fingers = m_is_touched ? m_input.Result : default;
        SeeFarAway(camera, manager, m_index == BirdEye);
        if (m_index == BirdEye)
        {
            LookFromAbove(camera, manager.GetCourse(), fingers);
            return;
        }
        // When it has left, the last picture stays.
        if (manager.GetRailController(m_lane) is not { } rail || rail.GetAttachedMachineObject() is not { ActiveInHierarchy: true } machine)
            return;
        CameraPlacementList.CameraPlacement? placement = manager
            .GetCourse()
            .CameraList?.GetPlacementList(rail.CurrentySectionIndex, IsEnableClimaxCamera);
        TellClimax(placement);
        m_chased_for -= App.Current.Clock.Delta;
        int lanes = manager.GetCourse().GetSection(0)?.LaneCount ?? 3;
        bool is_placed = placement is { Type: CameraPlacementList.PlacementType.FIX_DIRECTION } or { IsNormalPositionCamera: true };
        if (m_index == Chase || is_placed && m_chased_for > 0)
        {
            m_trackside.Reset();
            m_chase.Turn(fingers);
            m_chase.Follow(camera, machine.Transform, rail, lanes);
        }
        else if (is_placed)
        {
            m_film?.Reset();
            m_trackside.Follow(camera, machine.Transform, placement!);
            if (m_trackside.IsBlind)
                m_chased_for = BlindTime; // down to the machine for a while
        }
        else
            (m_film ??= new RaceFilm(manager, m_chase)).Film(camera, rail, lanes);
    }

    private void TellClimax(CameraPlacementList.CameraPlacement? placement)
    {
        CameraPlacementList.CameraPlacement? now = placement is { Type: CameraPlacementList.PlacementType.CLIMAX } ? placement : null;
        if (ReferenceEquals(now, m_climax))
            return;
        if (m_climax is { } left)
            m_on_leave_climax?.Invoke(left.ClimaxID);
        if (now is not null)
            m_on_enter_climax?.Invoke(now.ClimaxID);
        m_climax = now;
    }

    /// <summary>From high above only the course and its ground are left.</summary>
    private void SeeFarAway(Camera camera, RaceManager manager, bool on)
    {
        if (m_is_high == on)
            return;
        m_is_high = on;
        (camera.HasHaze, camera.Far) = (!on, on ? Far * FartherAbove : Far);
        manager.GetCourse().SetBirdEyeCulling(on);
    }

    private void LookFromAbove(Camera camera, Course course, in InputController.InputData fingers)
    {
        Bounds bounds = course.GetCourseBounds();
        camera.FieldOfView = BirdEyeField;
        Transform eye = camera.Transform;
        if (m_above?.aspect != camera.Aspect) // also when the window has got another shape
        {
            BirdEyeView.SetBirdEyeCamera(
                camera,
                bounds with
                {
                    Extents = bounds.Extents + new Vector3(BirdEyeMargin, 0, BirdEyeMargin),
                },
                0,
                0
            );
            m_above = (camera.Aspect, eye.Position, eye.Rotation);
        }
        eye.SetPositionAndRotation(m_above.Value.place, m_above.Value.turn);
        if (fingers.IsMove)
            m_pan = Vector3.Clamp(
                m_pan - Vector3.Transform(new Vector3(fingers.MoveDiff, 0), eye.Rotation) * PanPerPixel,
                -bounds.Extents with
                {
                    Y = 0,
                },
                bounds.Extents with
                {
                    Y = 0,
                }
            );
        eye.Position += m_pan;
    }
}
