using System.Numerics;
using Tavrin.Protocol;
using PlacementType = Tavrin.Client.Race.CameraPlacementList.PlacementType;

namespace Tavrin.Client.Race;

/// <summary>Stands beside the track where the course's plan says, and turns after the machine; a hand holds it. While the machine is hidden,
/// and where the course has its climax, another camera goes down to it.</summary>
internal sealed class TargetFixCamera : BaseCamera
{
    public sealed class Parameter
    {
        public struct NoiseData
        {
            [SceneData]
            public bool IsEnable;

            [SceneData]
            public float Frequency;

            [SceneData]
            public int FrequencyLevel;

            [SceneData]
            public Vector3 NoiseScale;

            [SceneData]
            public float Amplitude;
        }

        [SceneData]
        private float m_camera_height = 0.9f,
            m_fbm_normal = 1,
            m_add_interpolate_ratio = 0.1f,
            m_interpolate_end_distance = 0.01f,
            m_chase_rate_inner = 0.1f,
            m_shown_width;

        [SceneData]
        private NoiseData m_position_noise = new()
        {
            IsEnable = true,
            Frequency = 0.5f,
            FrequencyLevel = 2,
            NoiseScale = new Vector3(0.01f, 0.01f, 0),
            Amplitude = 0.2f,
        };

        [SceneData]
        private NoiseData m_rotation_noise = new()
        {
            IsEnable = true,
            Frequency = 1,
            FrequencyLevel = 2,
            NoiseScale = new Vector3(1, 1, 0.5f),
            Amplitude = 0.3f,
        };

        [SceneData]
        private int m_buffer_size = 10,
            m_random_climax_rate = 20;

        public float CameraHeight => m_camera_height;
        public NoiseData PositionNoise => m_position_noise;

        /// <summary>In degrees.</summary>
        public NoiseData RotationNoise => m_rotation_noise;
        public float FbmNormal => m_fbm_normal;
        public float AddInterpolateRatio => m_add_interpolate_ratio;
        public float InterporateEndDistance => m_interpolate_end_distance;

        /// <summary>Frames in which the aim moves from one rival to the next.</summary>
        public int BufferSize => m_buffer_size;

        /// <summary>What share of its way the lens turns after the machine in one frame.</summary>
        public float ChaseRateInner => m_chase_rate_inner;

        /// <summary>Metres from the left to the right side of the picture, however far away the machine is; 0: there is only one
        /// lens.</summary>
        public float ShownWidth => m_shown_width;

        /// <summary>Of a hundred cues, how many lead down to the machine.</summary>
        public int RandomClimaxRate => m_random_climax_rate;
    }

    private struct TargetParameter
    {
        public Vector3 PrevPosition,
            PrevTarget;
        public float LimitAngleV,
            LimitAngleH;
    }

    private const float OCCLUDE_CAMERA_TIME = 2,
        INTERPOLATE_TIME = 1,
        SCREEN_SPLIT_BIAS = 1 / 3f,
        NarrowestLens = 10,
        LooksAhead = 0.1f,
        FinishAhead = 0.4f,
        LeastDepth = 0.3f;

    /// <summary>Metres of the picture's width when it shows a rival some lanes away, from each of both machines to its edge, and how far below
    /// and above the own one he may be.</summary>
    private const float WidestShown = 0.63f,
        Margin = 0.08f,
        MostBelow = 0.2f,
        MostAbove = 0.4f;

    private const int Moments = 12;
    private static readonly Vector3 s_roof = new(0, 0.042f, 0),
        s_flank = new(0, 0.022f, 0);

    private readonly ObjectInterporator m_interporator = new();
    private readonly float[] m_time_list = new float[6];

    /// <summary>Where the aim has lain beside the machine in the last frames.</summary>
    private readonly Queue<Vector3> m_vector_list = [];
    private Parameter m_parameter = new();
    private CameraPlacementList? m_camera_placement_list;
    private BaseCamera? m_sub_camera;
    private Action<short>? m_enter_climax_camera,
        m_leave_climax_camera;
    private Vector3 m_init_base_position,
        m_base_position,
        m_prev_position;
    private Quaternion m_fix_rotation = Quaternion.Identity;
    private PlacementType m_placement_type;
    private bool m_is_climax_camera;
    private float m_occlude_elapse_time = OCCLUDE_CAMERA_TIME,
        m_interpolate_elapse = INTERPOLATE_TIME,
        m_base_field_of_view;
    private TargetParameter m_target_lerp_parameter;
    private int m_last_frame;

    /// <summary>The other camera films.</summary>
    public bool IsChase => m_sub_camera is ISubCamera { IsEnabled: true };
    public bool IsClimax => m_is_climax_camera;

    /// <summary>Seconds since it last stood elsewhere.</summary>
    public float SinceCut { get; private set; }

    /// <param name="sub_param">The course's plan, the camera to hand over to, who hears of the climax's begin and end, the screen's
    /// size.</param>
    public override void Initialize(
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        object? camera_param,
        params object?[] sub_param
    )
    {
        base.Initialize(position, rotation, field_of_view, camera_param);
        if (camera_param is Parameter parameter)
            m_parameter = parameter;
        var clocks = new XXHash((int)(App.Current.Clock.UnscaledTime * 1000));
        for (int i = 0; i < m_time_list.Length; i++)
            m_time_list[i] = clocks.Range(-10000, 0, i);
        m_base_position = m_init_base_position = position with { Y = m_parameter.CameraHeight };
        m_interporator.Initialize(position);
        m_camera_placement_list = sub_param.ElementAtOrDefault(0) as CameraPlacementList;
        m_sub_camera = sub_param.ElementAtOrDefault(1) is BaseCamera and ISubCamera and var sub ? (BaseCamera)sub : null;
        m_enter_climax_camera = sub_param.ElementAtOrDefault(2) as Action<short>;
        m_leave_climax_camera = sub_param.ElementAtOrDefault(3) as Action<short>;
        Vector2 screen = sub_param.ElementAtOrDefault(4) is Vector2 size ? size : new Vector2(720, 1280);
        m_target_lerp_parameter.LimitAngleV = field_of_view * SCREEN_SPLIT_BIAS;
        m_target_lerp_parameter.LimitAngleH =
            2 * CameraUtility.CalculateFovHorizontal(screen.X, screen.Y, field_of_view) * SCREEN_SPLIT_BIAS;
        m_base_field_of_view = field_of_view;
    }

    public override void SetSectionIndex(int section_index, bool is_enable_climax_camera)
    {
        if (m_camera_placement_list?.GetPlacementList(section_index, is_enable_climax_camera) is not { } placement)
        {
            m_placement_type = PlacementType.NORMAL;
            m_is_climax_camera = false;
            return;
        }
        m_placement_type = placement.Type;
        if (placement.IsClimaxCamera)
        {
            if (!m_is_climax_camera)
                m_enter_climax_camera?.Invoke(placement.ClimaxID);
            m_is_climax_camera = true;
            return;
        }
        if (Vector3.DistanceSquared(placement.Position, m_base_position) >= 1e-10f)
        {
            if (placement.IsInterpolate)
            {
                m_interpolate_elapse = 0;
                m_prev_position = m_base_position;
            }
            SinceCut = 0;
        }
        m_base_position = placement.Position;
        m_fix_rotation = Rotations.FromAngles(placement.Angle);
        if (is_enable_climax_camera && m_is_climax_camera)
            m_leave_climax_camera?.Invoke(m_camera_placement_list.GetClimaxCamera()?.ClimaxID ?? 0);
        m_is_climax_camera = false;
    }

    public override void Update(GameObject? target_object, in InputController.InputData input_data, bool is_active)
    {
        if (target_object == null)
            return;
        float delta = App.Current.Clock.Delta;
        int frame = App.Current.Clock.FrameNumber;
        if (!is_active || frame != m_last_frame + 1)
            SinceCut = 0; // something else was shown
        m_last_frame = frame;
        bool is_chase = false;
        FieldOfView = m_base_field_of_view;
        if (m_sub_camera is ISubCamera sub)
        {
            if (is_active)
                CheckBlock(target_object, delta);
            bool was_chase = sub.IsEnabled,
                is_wanted = m_is_climax_camera || m_occlude_elapse_time < OCCLUDE_CAMERA_TIME;
            is_chase = sub.CheckEnable(
                is_wanted || was_chase && StandsShortly(target_object.GetComponentInParent<RailController>()),
                target_object
            );
            if (was_chase != is_chase)
                SinceCut = 0;
        }
        bool has_cut = SinceCut == 0;
        SinceCut += delta;
        if (is_chase)
        {
            m_sub_camera!.Update(target_object, input_data, is_active);
            Position = m_sub_camera.Position;
            Rotation = m_sub_camera.Rotation;
            return;
        }
        if (m_placement_type == PlacementType.FIX_DIRECTION)
        {
            Position = m_base_position;
            Rotation = m_fix_rotation;
            return;
        }
        Vector3 shift = Shake(m_parameter.PositionNoise, 0, delta),
            turn = Shake(m_parameter.RotationNoise, 3, delta);
        Vector3 target =
            m_interporator.Calculate(target_object, m_parameter.AddInterpolateRatio, m_parameter.InterporateEndDistance) + s_flank;
        if (has_cut)
            m_vector_list.Clear();
        Vector3 aside = TowardsRival(target_object, target);
        target += aside;
        m_interpolate_elapse += delta;
        Position =
            m_interpolate_elapse < INTERPOLATE_TIME
                ? Rotations.Slerp(m_prev_position, m_base_position, m_interpolate_elapse / INTERPOLATE_TIME)
                : m_base_position;
        // Far away it looks through a longer lens.
        if (m_parameter.ShownWidth > 0)
            FieldOfView = Shot.FieldFor(
                Math.Max(m_parameter.ShownWidth, 2 * (aside.Length() + Margin)),
                Vector3.Distance(Position, target),
                (float)App.Current.Window.Width / App.Current.Window.Height,
                m_base_field_of_view,
                NarrowestLens
            );
        if (!has_cut && Vector3.DistanceSquared(Position, m_target_lerp_parameter.PrevPosition) < 1e-10f)
            target = Follow(target, FieldOfView / m_base_field_of_view);
        m_target_lerp_parameter.PrevPosition = Position;
        m_target_lerp_parameter.PrevTarget = target;
        Rotation = Rotations.Look(target - Position, Vector3.UnitY) * Shot.Tilt(Shot.UsualHeight, MathF.Tan(FieldOfView * MathF.PI / 360));
        Position += Vector3.Transform(shift, Rotation);
        Rotation = Rotations.FromAngles(turn) * Rotation;
    }

    /// <summary>The hand comes after the machine, faster when that is about to leave the picture.</summary>
    private Vector3 Follow(Vector3 target, float lens)
    {
        Vector3 old = m_target_lerp_parameter.PrevTarget - Position,
            angles = Rotations.ToAngles(Rotations.FromTo(old, target - Position));
        angles.X = Share(angles.X, m_target_lerp_parameter.LimitAngleV * lens);
        angles.Y = Share(angles.Y, m_target_lerp_parameter.LimitAngleH * lens);
        return Position + Vector3.Transform(old, Rotations.FromAngles(angles));

        float Share(float angle, float limit)
        {
            angle = MathF.IEEERemainder(angle, 360);
            float rate = Math.Min(1, m_parameter.ChaseRateInner * (Math.Abs(angle) <= limit ? 1 : 2));
            return angle * (1 - MathF.Pow(1 - rate, CameraUtility.FramesPassed));
        }
    }

    /// <summary>Somebody near is drawn into the picture: to the left or right, wherever he is seen beside the machine. Who doesn't fit in
    /// isn't worth a machine at the edge.</summary>
    private Vector3 TowardsRival(GameObject target_object, Vector3 target)
    {
        Vector3 aside = Vector3.Zero,
            view = target - m_base_position,
            right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, view)),
            up = Vector3.Normalize(Vector3.Cross(view, right));
        if (
            target_object.GetComponentInParent<RailController>() is { } rail
            && target_object.GetComponentInParent<RaceManager>() is { } manager
            && Rivals.Nearest(manager, rail, 0) - m_base_position is { } there
            && Vector3.Dot(there, view) / view.LengthSquared() is > LeastDepth and var depth
            && Vector3.Dot(there, up) / depth is > -MostBelow and < MostAbove
            && Vector3.Dot(there, right) / depth is > 2 * Margin - WidestShown and < WidestShown - 2 * Margin and var away
        )
            aside = right * (away / 2);
        m_vector_list.Enqueue(aside);
        while (m_vector_list.Count > Math.Max(1, m_parameter.BufferSize / CameraUtility.FramesPassed))
            m_vector_list.Dequeue();
        Vector3 sum = Vector3.Zero;
        foreach (Vector3 one in m_vector_list)
            sum += one;
        return sum / m_vector_list.Count;
    }

    private Vector3 Shake(in Parameter.NoiseData noise, int clock, float delta)
    {
        if (!noise.IsEnable)
            return Vector3.Zero;
        for (int i = clock; i < clock + 3; i++)
            m_time_list[i] += delta * noise.Frequency;
        return new Vector3(
                PerlinNoise.Fbm(m_time_list[clock], noise.FrequencyLevel),
                PerlinNoise.Fbm(m_time_list[clock + 1], noise.FrequencyLevel),
                PerlinNoise.Fbm(m_time_list[clock + 2], noise.FrequencyLevel)
            )
            * noise.NoiseScale
            * (noise.Amplitude * m_parameter.FbmNormal);
    }

    /// <summary>A bridge hides a machine from below and from above, and so do things beside the track. Whoever looks a moment ahead doesn't
    /// show them.</summary>
    private void CheckBlock(GameObject target_object, float delta)
    {
        if (m_is_climax_camera || m_placement_type == PlacementType.FIX_DIRECTION)
            return;
        using var scope = new PhysicsSyncTransformScope(is_auto_sync: false);
        bool is_blocked;
        if (target_object.GetComponentInParent<RailController>() is { IsCourseOut: false } rail)
        {
            is_blocked =
                !Sight.Sees(m_base_position, rail.Path, rail.DistanceIn(LooksAhead))
                || SinceCut == 0 && (StandsShortly(rail) || HidesSoon(rail));
        }
        else
            is_blocked = !Sight.IsClear(m_base_position, target_object.Transform.Position + s_roof);
        if (is_blocked)
            m_occlude_elapse_time = 0;
        m_occlude_elapse_time += delta;
    }

    /// <summary>Nobody cuts to a place that loses the machine at once, or shows it behind a wall at first or for the most part.</summary>
    private bool HidesSoon(RailController rail)
    {
        int covered = 0;
        for (int i = 1; i <= Moments; i++)
        {
            float distance = rail.DistanceIn(Shot.Shortest * i / Moments);
            if (!Sight.Sees(m_base_position, rail.Path, distance))
                return true;
            if (Sight.SeesFlank(m_base_position, rail.Path, distance))
                continue;
            if (i == 1)
                return true;
            covered++;
        }
        return covered > Moments / 2;
    }

    /// <summary>Another shot has taken over; afterwards the machine is seen from beside the track again.</summary>
    public void LeaveSubCamera() => m_occlude_elapse_time = OCCLUDE_CAMERA_TIME;

    private bool StandsShortly(RailController? rail) =>
        rail is not null && Math.Min(NextCut(rail, 0), rail.SecondsLeft - FinishAhead) < Shot.Shortest;

    /// <summary>In how many seconds, but not before some of them are over, the plan leads it elsewhere.</summary>
    public float NextCut(RailController rail, float after)
    {
        int count = rail.GetComponentInParent<Course>()?.GetSectionCount() ?? 1,
            record = Math.Max(0, rail.CurrentRecordIndex);
        CameraPlacementList.CameraPlacement? last = PlacementOf(record);
        for (record++; record < rail.RecordCount && rail.SecondsTo(record) is var seconds && seconds < after + Shot.Shortest; record++)
        {
            CameraPlacementList.CameraPlacement? next = PlacementOf(record);
            if (next != last && seconds > after)
                return seconds;
            last = next;
        }
        return float.MaxValue;

        CameraPlacementList.CameraPlacement? PlacementOf(int record_index) =>
            m_camera_placement_list?.GetPlacementList(record_index % count, enable_climax: false);
    }

    /// <summary>Now and then the picture goes down to the machine.</summary>
    public override void Ping()
    {
        if (MathUtility.Random.Next(100) < m_parameter.RandomClimaxRate)
            m_occlude_elapse_time = 0;
    }

    public override void Arrive()
    {
        m_interporator.Initialize(Position);
        m_target_lerp_parameter.PrevPosition = Vector3.Zero;
        m_sub_camera?.Arrive();
    }

    public override void Restore()
    {
        m_is_climax_camera = false;
        m_base_position = m_init_base_position;
        m_occlude_elapse_time = OCCLUDE_CAMERA_TIME;
        m_sub_camera?.Restore();
        m_target_lerp_parameter.PrevPosition = Vector3.Zero;
        m_target_lerp_parameter.PrevTarget = Vector3.Zero;
    }
}
