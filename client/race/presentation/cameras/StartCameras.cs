/*
 * Provides the cameras for the time before a race and for its start: round the course, along the
 * grid, at the switch, behind the own machine, and from beside the track. Initialize checks the
 * target and the type of the parameter, calls the base, and only then sets place and aim; false
 * means that there is no shot. Update runs once a frame on the race's clock and returns false when
 * the shot is over or its target is gone. The two paddock cameras always return true there, so
 * something else has to end them.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Slowly round the whole course.</summary>
internal sealed class RacePaddockCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_angular_velocity = 15,
            m_limit_radius = 7;

        /// <summary>Degrees a second.</summary>
        public float AngularVelocity => m_angular_velocity;
        /// <summary>
        /// Metres. It limits how far out the circle goes; for a larger course the eye rises
        /// instead.
        /// </summary>
        public float LimitRadius => m_limit_radius;
    }

    /// <summary>
    /// Metres above the ground, the least height whatever the box and the lens ask for.
    /// </summary>
    private const float Lowest = 0.8f;

    private Parameter m_parameter = null!;
    private Vector3 m_center_position;

    public override bool IsHigh => true;

    /// <param name="target_object">The course.</param>
    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        // Both are needed: the course for its box, the parameter for the circle. Without them
        // nothing has been changed yet.
        if (target_object?.GetComponent<Course>() is not { } course || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        Bounds box = CameraController.BoxOf(course);
        m_center_position = box.Center with { Y = 0 };
        // The narrower of the two view angles decides the distance, so that the box fits both
        // across and upwards. The height is then the other side of the triangle made by that
        // distance and the radius.
        float radius = Math.Min(box.Extents.Length(), parameter.LimitRadius),
            wide = CameraUtility.CalculateFovHorizontal(current_camera.Aspect, 1, FieldOfView) * MathF.PI / 180,
            away = box.Extents.Length() / MathF.Sin(Math.Min(wide, FieldOfView * MathF.PI / 360));
        // From lower down there would be nothing but floor in the picture.
        Position = m_center_position + new Vector3(0, MathF.Sqrt(Math.Max(Lowest * Lowest, away * away - radius * radius)), radius);
        LookAt(m_center_position);
        return true;
    }

    public override bool Update(GameObject? target_object)
    {
        // The turn is added to the present place and only about the upright axis, so height and
        // radius stay as Initialize chose them. At 15 degrees a second a round takes 24 seconds.
        Quaternion turn = Rotations.FromAngles(0, m_parameter.AngularVelocity * App.Current.Clock.Delta, 0);
        Position = m_center_position + Vector3.Transform(Position - m_center_position, turn);
        LookAt(m_center_position);
        return true;
    }
}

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

    /// <summary>
    /// Race seconds of circling before the slide, and the metres the eye circles above the grid.
    /// </summary>
    private const float WAIT_READY_TIME = 1,
        Height = 0.8f;

    /// <summary>Between two lanes there would be a wall before the lens.</summary>
    private const float AboveWalls = 0.05f;

    /// <summary>The first and the last machine are passed, too.</summary>
    private const float Beside = 0.015f;

    /// <summary>Farther from one machine to the next there are empty lanes, and the picture cuts over them.</summary>
    private const float Neighbours = 0.17f;

    /// <summary>The racers' plates cover the lower half of the picture.</summary>
    private const float AbovePlates = 0.2f;

    private Parameter m_parameter = null!;
    /// <summary>
    /// From the centre to the eye at a turn of zero. It stays as it is; each frame turns it afresh.
    /// </summary>
    private Vector3 m_base_position;
    /// <summary>
    /// The phase that runs now: updateReady, then updateSlide, then updateRound for good. Each
    /// phase sets its successor.
    /// </summary>
    private Action m_update_sub_proc = null!;
    /// <summary>
    /// Null if the course has no start section. Then the camera circles the origin and never
    /// slides.
    /// </summary>
    private Transform? m_start_point;
    private RaceManager? m_race_manager;
    /// <summary>
    /// Stretches to pass along the grid, from left to right, in metres from its middle, each with
    /// the number of machines in it.
    /// </summary>
    private List<(float From, float To, int Machines)> m_slides = [];
    /// <summary>
    /// Runs on through all phases without a reset. The slide subtracts the waiting time, and the
    /// circle goes on at the angle it would have reached by then.
    /// </summary>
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
        // Any lane count but three, and also a missing grid, takes the values for five lanes.
        Section? grid = course.GetStartSlopeSection();
        m_start_point = grid?.GetStartPoint();
        (m_slide_half_length, m_slide_time) =
            grid?.LaneCount == 3
                ? (parameter.SlideHalfLengthL3, parameter.SlideTimeL3)
                : (parameter.SlideHalfLengthL5, parameter.SlideTimeL5);
        // The first picture is made here without Update, so that no time has passed in it.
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

    /// <summary>
    /// The angle comes from the whole elapsed time, so after a slide of 3 seconds the circle
    /// resumes at (1 + 3) * 15 = 60 degrees. The tilt must come after LookAt, which sets the
    /// rotation anew.
    /// </summary>
    private void updateRound()
    {
        Quaternion turn = Rotations.FromAngles(0, m_parameter.AngularVelocity * m_elapsed, 0);
        // Round the middle of the course there would be only floor in the picture.
        Vector3 center = m_start_point.OrNull()?.Position ?? Vector3.Zero;
        Position = center + Vector3.Transform(m_base_position, turn);
        LookAt(center);
        LookAbovePlates();
    }

    /// <summary>
    /// Multiplied from the right, so it turns about the camera's own sideways axis. With a field of
    /// 60 it is 12 degrees, which takes the point aimed at out of the middle of the picture.
    /// </summary>
    private void LookAbovePlates() => Rotation *= Rotations.FromAngles(FieldOfView * AbovePlates, 0, 0);

    private void updateReady()
    {
        updateRound();
        if (m_elapsed < WAIT_READY_TIME || m_start_point == null)
            return;
        // The machines are looked up once, at the end of the wait. The slide keeps these places
        // even if a machine moves later.
        m_slides = FindMachines(m_start_point);
        m_update_sub_proc = updateSlide;
    }

    /// <summary>Metres to the right of the grid's middle, for machines that stand side by side. Lanes beside them may be empty, and then there
    /// is the floor.</summary>
    private List<(float From, float To, int Machines)> FindMachines(Transform grid)
    {
        List<(float From, float To, int Machines)> slides = [];
        // Sorting matters, since each machine is compared with the last stretch only. Machines at
        // -0.115, 0 and 0.23 give two stretches: the second lies 0.1 from the first one's end and
        // joins it, from -0.13 to 0.015 with 2 machines; the third lies 0.215 from there and
        // starts its own. Rails without a machine are left out.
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
        // Without machines the camera passes the set width as if one stood there. So the list is
        // never empty and no count is zero, and updateSlide can index and divide.
        return slides.Count == 0 ? [(-m_slide_half_length, m_slide_half_length, 1)] : slides;
    }

    private void updateSlide()
    {
        float elapsed = m_elapsed - WAIT_READY_TIME;
        // The time is up or the grid is gone. The circle is drawn in this same frame, so that no
        // frame is left without a new picture.
        if (elapsed > m_slide_time || m_start_point == null)
        {
            m_update_sub_proc = updateRound;
            updateRound();
            return;
        }
        // As long for each machine.
        float passed = elapsed / m_slide_time * m_slides.Sum(static slide => slide.Machines);
        // Passed is counted in machines. With stretches of 2 and 1 in 3 seconds, 2.5 seconds give
        // 2.5; taking off the first 2 leaves 0.5, the middle of the second stretch. The loop stops
        // at the last stretch, so the very end still has a valid index.
        int at = 0;
        for (; at < m_slides.Count - 1 && passed >= m_slides[at].Machines; at++)
            passed -= m_slides[at].Machines;
        (float from, float to, int machines) = m_slides[at];
        Vector3 machine = m_start_point.Position + m_start_point.Right * float.Lerp(from, to, passed / machines);
        Quaternion tilt = Rotations.AngleAxis(m_parameter.OffsetAngle, Vector3.UnitX);
        // The eye is ahead of the machine and looks back at it, so the fronts are seen.
        Position = machine + Vector3.Transform(m_start_point.Forward, tilt) * m_parameter.OffsetDistance + new Vector3(0, AboveWalls, 0);
        LookAt(machine);
        LookAbovePlates();
    }
}

/// <summary>Down on the machine whose switch is turned on.</summary>
internal sealed class SwitchEventCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_offset_distance = 0.15f,
            m_offset_y = 0.15f,
            m_init_fov = 60,
            m_target_fov = 45,
            m_lerp_time = 0.75f;

        /// <summary>Metres behind the machine and above it.</summary>
        public float OffsetDistance => m_offset_distance;
        public float OffsetY => m_offset_y;
        public float InitFoV => m_init_fov;
        public float TargetFoV => m_target_fov;
        /// <summary>
        /// Race seconds in which the field narrows from InitFoV to TargetFoV.
        /// </summary>
        public float LerpTime => m_lerp_time;
    }

    private Parameter m_parameter = null!;
    private float m_elapse_time;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object == null || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        Transform machine = target_object.Transform;
        Position = machine.Position - machine.Forward * parameter.OffsetDistance + new Vector3(0, parameter.OffsetY, 0);
        // The point aimed at is as high as the eye, so the view is level along the machine's way.
        // Place and aim are set only here; Update changes nothing but the field.
        LookAt(machine.Position with { Y = Position.Y });
        return Update(target_object);
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        // The time is added after the field is set, so the first picture has InitFoV exactly.
        // After LerpTime the field stays at its target, and the shot goes on as long as the
        // machine exists.
        FieldOfView =
            m_elapse_time < m_parameter.LerpTime
                ? Easing.Cubic.Out(m_elapse_time, m_parameter.InitFoV, m_parameter.TargetFoV, m_parameter.LerpTime)
                : m_parameter.TargetFoV;
        m_elapse_time += App.Current.Clock.Delta;
        return true;
    }
}

/// <summary>Behind the own machine, on a spring: it stays back for a moment when the machine shoots off.</summary>
internal sealed class StartEventCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_offset_distance = 0.15f,
            m_offset_y = 0.15f,
            m_max_spring_length = 0.2f;

        /// <summary>Metres behind the machine and above it.</summary>
        public float OffsetDistance => m_offset_distance;
        public float OffsetY => m_offset_y;
        /// <summary>
        /// Metres the eye may lag behind its anchor, however fast the machine sets off.
        /// </summary>
        public float MaxSpringLength => m_max_spring_length;
    }

    private Parameter m_parameter = null!;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object == null || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        // It starts right on the anchor, with the spring slack. The parameter has to be stored
        // before, as AnchorOf reads it.
        Position = AnchorOf(target_object.Transform);
        return Update(target_object);
    }

    private Vector3 AnchorOf(Transform machine) =>
        machine.Position - machine.Forward * m_parameter.OffsetDistance + new Vector3(0, m_parameter.OffsetY, 0);

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        Vector3 anchor = AnchorOf(target_object.Transform),
            way = Position - anchor;
        // What the eye lags behind shrinks by the share of a second that has passed, then is cut
        // to the longest spring. A lag of 0.3 metres after 0.02 seconds becomes 0.294 and is cut
        // to 0.2. The lower bound matters for a frame longer than a second, where the factor turns
        // negative.
        float length = Math.Clamp(way.Length() * (1 - App.Current.Clock.Delta), 0, m_parameter.MaxSpringLength);
        // A way of almost no length has no direction, and normalizing it could give NaN. The eye
        // then goes to the anchor.
        Position = way.LengthSquared() > 1e-9f ? anchor + Vector3.Normalize(way) * length : anchor;
        LookAt(target_object.Transform.Position + new Vector3(0, m_parameter.OffsetY / 2, 0));
        return true;
    }
}

/// <summary>The machines set off: from one of five places, as chance will have it.</summary>
internal sealed class StartSceneCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_transit_time = 1.5f;

        /// <summary>Seconds of the race, which may run slower.</summary>
        public float TransitTime => m_transit_time;
    }

    /// <summary>From the first piece or from the machine; metres ahead of that; degrees from its way; metres above.</summary>
    private static readonly (bool IsAtSection, float Ahead, float Yaw, float Height)[] s_places =
    [
        (true, 0, 45, 0.5f),
        (true, 0, -45, 0.5f),
        (false, 0.5f, 180, 0.6f),
        (false, 0, 225, 0.6f),
        (false, 0, 135, 0.6f),
    ];

    /// <summary>Metres from the left to the right side of the picture, and that are seen of the way.</summary>
    private const float Shown = 0.44f,
        Stretch = 5;
    /// <summary>
    /// Steps into which the stretch is divided for the test: 25 places, about 0.2 metres apart.
    /// </summary>
    private const int Moments = 24;

    /// <summary>
    /// Counts race time, so at half speed a transit of 1.5 seconds lasts 3 real ones.
    /// </summary>
    private readonly RaceUtility.TimeWatch m_time_watch = new(is_real_time: false);
    private readonly SoftTurn m_turn = new();
    private Parameter m_parameter = null!;
    /// <summary>
    /// Null if the machine has no rail above it. Then no sight test is possible and the place drawn
    /// is used as it is.
    /// </summary>
    private RailController? m_rail;

    /// <summary>Low before the machine, where the walls of its lane hide it from the place that was drawn.</summary>
    private Shot? m_shot;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object?.GetComponent<MachineObject>() is null || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        (m_parameter, m_rail) = (parameter, target_object.GetComponentInParent<RailController>());
        (bool is_at_section, float ahead, float yaw, float height) = s_places[MathUtility.Random.Next(1000) % s_places.Length];
        Transform machine = target_object.Transform;
        // The way is made level, so a sloping start doesn't tilt the places. Without a section the
        // places meant for one are taken from the machine instead.
        Vector3 way = Vector3.Normalize(machine.Forward with { Y = 0 }),
            from = is_at_section && section_object is not null ? section_object.Transform.Position : machine.Position + way * ahead;
        // The turned way has a length of one, so the eye stands a metre from its base. The third
        // place, 0.5 ahead and turned by 180 degrees, ends up half a metre behind the machine and
        // 0.6 above it.
        Position = from + Vector3.Transform(way, Rotations.FromAngles(0, yaw, 0)) + new Vector3(0, height, 0);
        if (m_rail is not null && !SeesStart(m_rail))
        {
            // The stricter search goes first, and the looser one only if that finds nothing. If
            // neither does, there is no shot at all.
            m_shot = ShotTrial.FirstInSight(ShotBook.AtTheStart, m_rail, Stretch, is_whole: true)
                ?? ShotTrial.FirstInSight(ShotBook.AtTheStart, m_rail, Stretch);
            if (m_shot is null)
                return false;
        }
        // The transit starts only when the place is settled, just before the first picture.
        m_time_watch.Reset();
        return Update(target_object);
    }

    /// <summary>
    /// Needs Position to be set, since this eye stands still. It tests places along the path and
    /// not moments, so the pace of the start doesn't matter. A single hidden place, or a hidden
    /// flank, is enough to refuse.
    /// </summary>
    private bool SeesStart(RailController rail)
    {
        for (int i = 0; i <= Moments; i++)
        {
            float distance = rail.DrawnDistance + Stretch * i / Moments;
            if (!Sight.Sees(Position, rail.Path, distance) || !Sight.SeesFlank(Position, rail.Path, distance))
                return false;
        }
        return true;
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null)
            return false;
        Vector3 machine = target_object.Transform.Position;
        // A shot from the book moves with its share of the transit, which stays at 1 after the
        // end. The drawn place stays where it is and only turns after the machine, with the field
        // worked out from the distance in each frame.
        if (m_shot is not null)
            Take(
                m_shot.Film(
                    m_rail!,
                    target_object.Transform,
                    CurrentCamera.Aspect,
                    Math.Min(1, m_time_watch.Elapse() / m_parameter.TransitTime),
                    rival: null,
                    m_turn
                )
            );
        else
        {
            FieldOfView = Shot.FieldFor(Shown, Vector3.Distance(Position, machine), CurrentCamera.Aspect, m_backup_fov);
            LookOver(machine);
        }
        return m_time_watch.IsWithin(m_parameter.TransitTime);
    }
}
