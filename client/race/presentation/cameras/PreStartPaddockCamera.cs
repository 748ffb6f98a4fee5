using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Before a race: round the grid, once along its machines, and round the grid again.</summary>
internal sealed class PreStartPaddockCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_angular_velocity = 15,
            m_limit_radius = 7,
            m_offset_angle = -4,
            m_offset_distance = 0.3f,
            m_slide_half_l3 = 0.21f,
            m_slide_half_l5 = 0.32f,
            m_slide_time_l3 = 3,
            m_slide_time_l5 = 5;

        /// <summary>Degrees a second.</summary>
        public float AngularVelocity => m_angular_velocity;
        public float LimitRadius => m_limit_radius;

        /// <summary>Along the grid: degrees down, and metres before it.</summary>
        public float OffsetAngle => m_offset_angle;
        public float OffsetDistance => m_offset_distance;

        /// <summary>Metres to both sides of the middle, and seconds, for three lanes and for five.</summary>
        public float SlideHalfLengthL3 => m_slide_half_l3;
        public float SlideHalfLengthL5 => m_slide_half_l5;
        public float SlideTimeL3 => m_slide_time_l3;
        public float SlideTimeL5 => m_slide_time_l5;
    }

    private const float WAIT_READY_TIME = 1,
        Height = 0.8f;

    /// <summary>Between two lanes there would be a wall before the lens.</summary>
    private const float AboveWalls = 0.05f;

    /// <summary>The first and the last machine are passed, too.</summary>
    private const float Beside = 0.015f;

    /// <summary>Farther from one machine to the next there are empty lanes, and the picture cuts over them.</summary>
    private const float Neighbours = 0.17f;

    /// <summary>The title ends there, and from there on each racer has a plate: shares of the picture from below.</summary>
    private const float Title = 0.92f,
        Plates = 0.055f,
        Plate = 0.0735f;
    private const float MiddleOfMachine = 0.02f;

    private Parameter m_parameter = null!;
    private Vector3 m_base_position;
    private Action m_update_sub_proc = null!;
    private Transform? m_start_point;
    private RaceManager? m_race_manager;
    private List<(float From, float To, int Machines)> m_slides = [];
    private float m_elapsed,
        m_slide_half_length,
        m_slide_time;

    /// <param name="target_object">The course.</param>
    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object?.GetComponent<Course>() is not { } course || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        m_race_manager = target_object.GetComponentInParent<RaceManager>();
        m_base_position = new Vector3(0, Height, Math.Min(CameraController.BoxOf(course).Extents.Length(), parameter.LimitRadius));
        Section? grid = course.GetStartSlopeSection();
        m_start_point = grid?.GetStartPoint();
        (m_slide_half_length, m_slide_time) =
            grid?.LaneCount == 3
                ? (parameter.SlideHalfLengthL3, parameter.SlideTimeL3)
                : (parameter.SlideHalfLengthL5, parameter.SlideTimeL5);
        m_update_sub_proc = updateReady;
        updateRound();
        return true;
    }

    public override bool Update(GameObject? target_object)
    {
        m_elapsed += App.Current.Clock.Delta;
        m_update_sub_proc();
        return true;
    }

    private void updateRound()
    {
        Quaternion turn = Rotations.FromAngles(0, m_parameter.AngularVelocity * m_elapsed, 0);
        // Round the middle of the course there would be only floor in the picture.
        Vector3 center = m_start_point.OrNull()?.Position ?? Vector3.Zero;
        Position = center + Vector3.Transform(m_base_position, turn);
        LookAt(center);
        LookAbovePlates();
    }

    /// <summary>What it looks at comes to the middle of what the racers' plates leave free.</summary>
    private void LookAbovePlates()
    {
        int racers = m_race_manager?.Rails.Count(static rail => rail.GetAttachedMachineObject() != null) ?? 0;
        Rotation *= Shot.Tilt((Title + Plates + racers * Plate) / 2, MathF.Tan(FieldOfView * MathF.PI / 360));
    }

    private void updateReady()
    {
        updateRound();
        if (m_elapsed < WAIT_READY_TIME || m_start_point == null)
            return;
        m_slides = FindMachines(m_start_point);
        m_update_sub_proc = updateSlide;
    }

    /// <summary>Metres to the right of the grid's middle, for machines that stand side by side. Lanes beside them may be empty, and then there
    /// is the floor.</summary>
    private List<(float From, float To, int Machines)> FindMachines(Transform grid)
    {
        List<(float From, float To, int Machines)> slides = [];
        foreach (
            float place in (m_race_manager?.Rails ?? [])
                .Select(static rail => rail.GetAttachedMachineObject())
                .OfType<GameObject>()
                .Select(machine => Vector3.Dot(machine.Transform.Position - grid.Position, grid.Right))
                .Order()
        )
            if (slides is [.., var last] && place - last.To < Neighbours)
                slides[^1] = (last.From, place + Beside, last.Machines + 1);
            else
                slides.Add((place - Beside, place + Beside, 1));
        return slides.Count == 0 ? [(-m_slide_half_length, m_slide_half_length, 1)] : slides;
    }

    private void updateSlide()
    {
        float elapsed = m_elapsed - WAIT_READY_TIME;
        if (elapsed > m_slide_time || m_start_point == null)
        {
            m_update_sub_proc = updateRound;
            updateRound();
            return;
        }
        // As long for each machine.
        float passed = elapsed / m_slide_time * m_slides.Sum(static slide => slide.Machines);
        int at = 0;
        for (; at < m_slides.Count - 1 && passed >= m_slides[at].Machines; at++)
            passed -= m_slides[at].Machines;
        (float from, float to, int machines) = m_slides[at];
        Vector3 machine = m_start_point.Position + m_start_point.Right * float.Lerp(from, to, passed / machines);
        Quaternion tilt = Rotations.AngleAxis(m_parameter.OffsetAngle, Vector3.UnitX);
        Position = machine + Vector3.Transform(m_start_point.Forward, tilt) * m_parameter.OffsetDistance + new Vector3(0, AboveWalls, 0);
        LookAt(machine + new Vector3(0, MiddleOfMachine, 0));
        LookAbovePlates();
    }
}
