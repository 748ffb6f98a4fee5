/*
 * Films one move of a TornadoController and sets the race's time scale while it lasts. Initialize
 * binds the machine, the end of the section and the parameters, and subscribes to the controller's
 * two events. Leave starts the slow motion and Roll changes from the run-up to the roll; both only
 * set state, which the next Update turns into a pace and a picture. Update returns false once the
 * landing is over, and Terminate has to follow to give back the events, the camera effect and the
 * time scale.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A special move: its run-up from behind, then its roll from the front. It slows down as the machine leaves its lane, and is back at
/// full speed after the landing.</summary>
internal sealed class TornadoSceneCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        /// <summary>
        /// Offsets lie in the axes of the section's end point, and the places add one Forward to
        /// them: with a target offset of zero the run-up looks at a point one Forward past the
        /// start.
        /// </summary>
        [SceneData]
        private Vector3 m_camera_offset_of_rolling_scene = new(0.4f, -0.2f, 0.1f),
            m_look_up_camera_offset_of_runup_scene = new(0, -0.3f, 0.6f),
            m_look_up_target_offset_of_runup_scene,
            m_look_down_camera_offset_of_runup_scene = new(0, 0.3f, 0.6f),
            m_look_down_target_offset_of_runup_scene;

        /// <summary>
        /// With these values the roll is slow for 2 real seconds, in which 2 * 0.25 = 0.5 seconds
        /// of the race go by.
        /// </summary>
        [SceneData]
        private float m_rolling_scenen_time = 2,
            m_rolling_scene_fov = 20,
            m_runup_scene_fov = 45,
            m_runup_camera_tilt = -20,
            m_target_time_scale = 0.25f;

        public Vector3 CameraOffsetOfRollingScene => m_camera_offset_of_rolling_scene;

        /// <summary>Up is for pieces that rise.</summary>
        public Vector3 LookUpCameraOffsetOfRunupScene => m_look_up_camera_offset_of_runup_scene;
        public Vector3 LookUpTargetOffsetOfRunupScene => m_look_up_target_offset_of_runup_scene;
        public Vector3 LookDownCameraOffsetOfRunupScene => m_look_down_camera_offset_of_runup_scene;
        public Vector3 LookDownTargetOffsetOfRunupScene => m_look_down_target_offset_of_runup_scene;

        /// <summary>Real seconds.</summary>
        public float RollingSceneTime => m_rolling_scenen_time;
        public float RollingSceneFov => m_rolling_scene_fov;
        public float RunupSceneFov => m_runup_scene_fov;
        public float RunupCameraTilt => m_runup_camera_tilt;
        public float TargetTimeScale => m_target_time_scale;
    }

    private const float HIGHT_DIFF_THRESHOLD = 0.05f,
        OverGround = 0.01f,
        Landing = 0.4f;

    private Parameter m_parameter = null!;
    private GameObject m_machine_object = null!;
    private TornadoController m_tornado_controller = null!;
    private Transform m_end_point = null!;
    /// <summary>
    /// The last two are set by the events alone. Neither they nor m_landed are ever set back, so
    /// each move needs its own camera.
    /// </summary>
    private bool m_looks_up,
        m_is_searched,
        m_is_slow_start,
        m_is_rolling;

    /// <summary>Real seconds.</summary>
    private float m_progress_time,
        m_landed;

    public Bounds CourseBounds { get; init; }

    /// <summary>A place that sees all of the flight, for where the usual ones don't.</summary>
    public FlightShot? Flight { get; init; }

    /// <summary>
    /// Returns false before anything is stored or subscribed when the controller, the end point or
    /// the parameters are missing.
    /// </summary>
    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (
            target_object?.GetComponentInChildren<TornadoController>(includeInactive: true) is not { } move
            || section_object?.GetEndPoint() is not { } end
            || camera_param is not Parameter parameter
        )
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        m_machine_object = target_object;
        m_tornado_controller = move;
        m_end_point = end;
        // An end 0.07 above the start looks up; one 0.03 above it, level with it or below it looks
        // down.
        m_looks_up = end.Position.Y - section_object.GetStartPoint().Position.Y > HIGHT_DIFF_THRESHOLD;
        move.OnActivated += Leave;
        move.OnRollingStarted += Roll;
        // Has to come after the fields above, since both places are worked out from them. It is
        // decided once, for run-up and roll together.
        m_is_searched = Flight is { } flight && !flight.IsSeenFrom((machine, rolls) => rolls ? RollingPlace(machine) : RunupPlace);
        return true;
    }

    private void Leave() => m_is_slow_start = true;

    private void Roll()
    {
        // The clock has run since the take-off; from here on Pace measures the roll with it.
        m_progress_time = 0;
        m_is_rolling = true;
        m_tornado_controller.AttachCameraEffect(CurrentCamera.Transform);
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null || target_object != m_machine_object || m_tornado_controller == null)
            return false;
        // Unscaled, because the scale set below would otherwise stretch the very clocks it is
        // worked out from.
        float delta = App.Current.Clock.UnscaledDelta;
        if (m_is_slow_start)
        {
            m_progress_time += delta;
            // Counts only after the take-off, so a controller that isn't active yet during the
            // run-up isn't taken for one that has landed.
            if (!m_tornado_controller.IsActivate)
                m_landed += delta;
            RaceUtility.SetRaceTimeScale(Pace);
        }
        if (m_is_searched)
            Take(Flight!.Film(target_object.Transform, CurrentCamera.Aspect));
        else if (m_is_rolling)
            updateRollingScene(target_object.Transform.Position);
        else
            updateRunupScene();
        return m_landed < Landing;
    }

    /// <summary>
    /// The landing is asked for first, because m_is_rolling stays set after it. Before the roll the
    /// pace falls from 1 to the target scale, and stays there if the roll is late.
    /// </summary>
    private float Pace =>
        m_landed > 0 ? Easing.Cubic.In(Math.Min(m_landed, Landing), m_parameter.TargetTimeScale, 1, Landing)
        : m_is_rolling
            ? m_progress_time < m_parameter.RollingSceneTime ? m_parameter.TargetTimeScale
                : 1
        : m_progress_time < TornadoController.TIME_TO_START_ROLLING
            ? Easing.Exponential.In(m_progress_time, 1, m_parameter.TargetTimeScale, TornadoController.TIME_TO_START_ROLLING)
        : m_parameter.TargetTimeScale;

    private (Vector3 From, Vector3 To) RunupOffsets =>
        m_looks_up
            ? (m_parameter.LookUpCameraOffsetOfRunupScene, m_parameter.LookUpTargetOffsetOfRunupScene)
            : (m_parameter.LookDownCameraOffsetOfRunupScene, m_parameter.LookDownTargetOffsetOfRunupScene);

    private Vector3 RunupPlace =>
        OnGround(m_tornado_controller.StartPos - m_end_point.Forward + Vector3.Transform(RunupOffsets.From, m_end_point.Rotation));

    /// <summary>
    /// The half turn comes after the end point's rotation and leaves heights alone: at a level end
    /// point facing along Z, (0.4, -0.2, 0.1) becomes (-0.4, -0.2, -0.1).
    /// </summary>
    private Vector3 RollingPlace(Vector3 machine) =>
        OnGround(
            machine
                + m_end_point.Forward
                + Vector3.Transform(m_parameter.CameraOffsetOfRollingScene, Rotations.FromAngles(0, 180, 0) * m_end_point.Rotation)
        );

    private void updateRunupScene()
    {
        Vector3 target = m_tornado_controller.StartPos + m_end_point.Forward + Vector3.Transform(RunupOffsets.To, m_end_point.Rotation);
        Quaternion tilt = m_end_point.Rotation * Rotations.AngleAxis(m_parameter.RunupCameraTilt, Vector3.UnitZ);
        Position = RunupPlace;
        Rotation = Rotations.Look(target - Position, Vector3.Transform(Vector3.UnitY, tilt));
        FieldOfView = m_parameter.RunupSceneFov;
    }

    private void updateRollingScene(Vector3 machine)
    {
        Position = RollingPlace(machine);
        LookAt(machine);
        FieldOfView = m_parameter.RollingSceneFov;
    }

    /// <summary>
    /// Only ever raises a place. With the course's lowest point at 0, a machine at 0.1 and an
    /// offset of -0.2, the eye goes from -0.1 up to 0.01.
    /// </summary>
    private Vector3 OnGround(Vector3 place) => place with { Y = Math.Max(place.Y, CourseBounds.Min.Y + OverGround) };

    public override void Terminate()
    {
        base.Terminate();
        m_tornado_controller.OnActivated -= Leave;
        m_tornado_controller.OnRollingStarted -= Roll;
        if (m_tornado_controller != null)
            m_tornado_controller.DettachCameraEffect();
        // Without this the race would keep the pace of the last Update, also when the scene is
        // broken off in mid-flight.
        RaceUtility.ResetTimeScale();
    }
}
