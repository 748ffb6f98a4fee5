using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Circles a machine at a distance: fingers turn it and bring it nearer, and a flick keeps it turning.</summary>
internal class TargetChaseCamera : BaseCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private Vector2 m_distance_range = new(0.3f, 1.5f),
            m_latitude_range = new(20, 80);

        [SceneData]
        private float m_init_distance = 1,
            m_init_latitude = 20,
            m_init_longitude,
            m_latitude_bias = 0.2f,
            m_longitude_bias = 0.3f,
            m_flick_deceleration = 0.9f,
            m_zoom_bias = 0.001f,
            m_add_interpolate_ratio = 0.1f,
            m_interpolate_end_distance = 0.01f,
            m_local_swing_angle = -5;

        [SceneData]
        private bool m_follows_way;

        /// <summary>From and to: metres, and degrees above the level.</summary>
        public Vector2 DistanceRange => m_distance_range;
        public Vector2 LatitudeRange => m_latitude_range;
        public float InitDistance => m_init_distance;
        public float InitLatitude => m_init_latitude;
        public float InitLogitude => m_init_longitude;

        /// <summary>Degrees, and metres, for each pixel of a gesture.</summary>
        public float LatitudeBias => m_latitude_bias;
        public float LongitudeBias => m_longitude_bias;
        public float ZoomBias => m_zoom_bias;

        /// <summary>What is left of a flick in the next frame.</summary>
        public float FlickDeceleration => m_flick_deceleration;
        public float AddInterpolateRatio => m_add_interpolate_ratio;
        public float InterporateEndDistance => m_interpolate_end_distance;

        /// <summary>Looks so many degrees over the machine's head.</summary>
        public float LocalSwingAngle => m_local_swing_angle;

        /// <summary>Longitudes count from the way that the machine has come, so 0 is behind it; otherwise from the north of the
        /// world.</summary>
        public bool FollowsWay => m_follows_way;
    }

    /// <summary>Metres: below a ceiling, over the lane at least, and of the way down and up.</summary>
    private const float Headroom = 0.025f,
        Lowest = 0.062f,
        Ramp = 1.1f;

    /// <summary>Of half the picture's width: where a rival is well inside, and how far the lens turns for one.</summary>
    private const float Inside = 0.7f,
        MostDrawn = 0.75f;

    /// <summary>How steeply one looks over the wall of a lane into it, from right beside.</summary>
    private const float OverWall = 0.9f;

    private readonly SoftTurn m_turn = new();
    protected readonly ObjectInterporator m_target_interporator = new();
    protected Parameter m_parameter = new();
    protected float m_distance,
        m_latitude,
        m_longitude;
    protected bool m_follows_way;
    private float m_longitude_accel;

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
        Restore();
        m_target_interporator.Initialize(position);
    }

    public override void Update(GameObject? target_object, in InputController.InputData input_data, bool is_active)
    {
        if (target_object == null)
            return;
        if (input_data.IsInput && is_active)
            Turn(input_data);
        m_latitude = Math.Clamp(m_latitude, m_parameter.LatitudeRange.X, m_parameter.LatitudeRange.Y);
        m_distance = Math.Clamp(m_distance, m_parameter.DistanceRange.X, m_parameter.DistanceRange.Y);
        m_longitude = (m_longitude + m_longitude_accel) % 360;
        m_longitude_accel *= m_parameter.FlickDeceleration * (1 - App.Current.Clock.Delta);
        Vector3 followed = m_target_interporator.Calculate(
            target_object,
            m_parameter.AddInterpolateRatio,
            m_parameter.InterporateEndDistance
        );
        RailController? rail = target_object.GetComponentInParent<RailController>();
        if (m_follows_way && rail is not null)
            FollowWay(followed, rail.Path, rail.DrawnDistance);
        else
            Circle(followed, m_longitude);
        if (rail is not null && target_object.GetComponentInParent<RaceManager>() is { } manager)
            Rotation =
                Rotations.FromAngles(0, m_turn.Follow(Rivals.Nearest(manager, rail, 0) is { } rival ? Draw(rival) : 0), 0) * Rotation;
    }

    /// <summary>Degrees towards another machine, as far as the own one stays in the picture. None for one that wouldn't come into it.</summary>
    private float Draw(Vector3 rival)
    {
        var seen = Vector3.Transform(rival - Position, Quaternion.Conjugate(Rotation));
        float wide = CameraUtility.CalculateFovHorizontal(App.Current.Window.Width, App.Current.Window.Height, FieldOfView),
            angle = MathF.Atan2(seen.X, seen.Z) * 180 / MathF.PI,
            outside = Math.Abs(angle) - wide * Inside;
        return outside <= 0 || outside > wide * (MostDrawn + 1 - Inside) ? 0 : Math.Min(outside, wide * MostDrawn) * MathF.Sign(angle);
    }

    /// <summary>Beside the machine walls would hide it from a low place.</summary>
    private float SeenLatitude =>
        m_follows_way
            ? Math.Max(m_latitude, MathF.Atan(OverWall * Math.Abs(MathF.Sin(m_longitude * MathF.PI / 180))) * 180 / MathF.PI)
            : m_latitude;

    private void Turn(in InputController.InputData fingers)
    {
        if (fingers.IsZoom)
            m_distance -= m_parameter.ZoomBias * fingers.ZoomDiff;
        else if (fingers.IsMove)
        {
            if (fingers.MoveDiff.Y < 0)
                m_latitude = SeenLatitude;
            m_latitude -= m_parameter.LatitudeBias * fingers.MoveDiff.Y;
            m_longitude_accel = m_parameter.LongitudeBias * fingers.MoveDiff.X;
        }
        else
            m_longitude_accel = 0;
    }

    private void Circle(Vector3 followed, float longitude)
    {
        Quaternion orbit = Rotations.FromAngles(0, longitude, 0) * Rotations.FromAngles(SeenLatitude, 0, 0);
        Position = followed - Vector3.Transform(Vector3.UnitZ, orbit) * m_distance;
        Rotation = orbit * Rotations.AngleAxis(m_parameter.LocalSwingAngle, Vector3.UnitX);
    }

    /// <summary>It takes every bend where the machine did, and goes under bridges with it.</summary>
    private void FollowWay(Vector3 followed, LanePath path, float distance)
    {
        float away = m_distance * MathF.Cos(SeenLatitude * MathF.PI / 180),
            eye = distance + (MathF.Cos(m_longitude * MathF.PI / 180) < 0 ? away : -away);
        Vector3 there = path.PointAt(eye),
            here = path.PointAt(distance),
            way = eye < distance ? here - there : there - here;
        Circle(followed, m_longitude + MathF.Atan2(way.X, way.Z) * 180 / MathF.PI);
        // Half way between the heights of two places, waves hardly shake it.
        float height = path.Duck(
                Position.Y + (there.Y - here.Y) / 2,
                Math.Min(eye, distance) - 0.1f,
                Math.Max(eye, distance),
                Headroom,
                Ramp
            ),
            high = Position.Y - followed.Y;
        Position = Position with { Y = Math.Max(height, there.Y + Lowest) };
        float share = Math.Clamp((Position.Y - followed.Y) / high, 0, 1);
        Rotation =
            Rotations.Look(followed - Position, Vector3.UnitY) * Rotations.AngleAxis(m_parameter.LocalSwingAngle * share, Vector3.UnitX);
    }

    public override void Arrive() => m_target_interporator.Initialize(Position);

    public override void Restore()
    {
        (m_distance, m_latitude, m_longitude, m_longitude_accel, m_follows_way) = (
            m_parameter.InitDistance,
            m_parameter.InitLatitude,
            m_parameter.InitLogitude,
            0,
            m_parameter.FollowsWay
        );
        m_turn.Reset();
    }
}

/// <summary>The one to which the camera beside the track hands over: it is there at once, and leaves a frame late.</summary>
internal sealed class TargetLocalChaseCamera : TargetChaseCamera, ISubCamera
{
    private const int DELAY_COUNT = 2,
        Moments = 12;

    /// <summary>Seconds for which a side must show the machine.</summary>
    private const float Shown = 2;

    private int m_delay_count;

    public bool IsEnabled { get; private set; }

    public override void Restore()
    {
        base.Restore();
        IsEnabled = false;
        m_delay_count = 0;
    }

    public bool CheckEnable(bool is_enabled, GameObject target_object)
    {
        if (is_enabled == IsEnabled)
            m_delay_count = DELAY_COUNT;
        else if (IsEnabled)
            IsEnabled = --m_delay_count > 0;
        else
        {
            GetReady(target_object);
            IsEnabled = true;
        }
        return IsEnabled;
    }

    /// <summary>On the side to which the machine leans, so that its roof is seen. Where something will stand in between, it goes before the
    /// machine when somebody is behind, and else behind it.</summary>
    private void GetReady(GameObject target_object)
    {
        base.Restore();
        m_target_interporator.Initialize(target_object.Transform.Position);
        Vector3 lean = target_object.Transform.Up with { Y = 0 };
        lean = Math.Abs(lean.X) < 0.001f && Math.Abs(lean.Z) < 0.001f ? Vector3.UnitX : Vector3.Normalize(lean);
        float longitude = MathF.Acos(Math.Clamp(lean.Z, -1, 1)) * 180 / MathF.PI * (lean.X > 0 ? 1 : -1) + 180;
        Quaternion orbit = Rotations.FromAngles(0, longitude, 0) * Rotations.FromAngles(m_latitude, 0, 0);
        Vector3 aside = -Vector3.Transform(Vector3.UnitZ, orbit) * m_distance,
            up = aside with { X = 0, Z = 0 };
        float ahead = (aside - up).Length();
        if (
            target_object.GetComponentInParent<RailController>() is not { } rail
            || StaysInSight(rail, at => rail.Path.PointAt(at) + aside, is_beside: true)
        )
        {
            m_longitude = longitude;
            m_follows_way = false;
        }
        else if (
            m_follows_way
            && target_object.GetComponentInParent<RaceManager>() is { } manager
            && Rivals.Nearest(manager, rail, 0) is { } rival
            && target_object.Transform.InverseTransformPoint(rival).Z < 0
            && StaysInSight(rail, at => rail.Path.PointAt(at + ahead) + up, is_beside: false)
        )
            m_longitude = 180;
    }

    private static bool StaysInSight(RailController rail, Func<float, Vector3> eye_at, bool is_beside)
    {
        for (int i = 0; i <= Moments; i++)
        {
            float distance = rail.DistanceIn(Shown * i / Moments);
            Vector3 eye = eye_at(distance);
            if (!Sight.Sees(eye, rail.Path, distance) || is_beside && !Sight.SeesFlank(eye, rail.Path, distance))
                return false;
        }
        return true;
    }
}
