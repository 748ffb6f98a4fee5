using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// Behind and above the watched machine. It runs along the machine's own lane, so it takes every curve where the machine did and
/// follows it under bridges. Fingers turn it around the machine and bring it nearer.
/// </summary>
internal sealed class TargetChaseCamera
{
    private const float LeanDelay = 0.25f,
        AsideDelay = 0.12f,
        Lean = 0.45f,
        LooksIntoCurve = 0.25f,
        LooksUpSlope = 0.4f;

    /// <summary>Metres: below a ceiling, over the lane at least, and of the way down and up.</summary>
    private const float Headroom = 0.025f,
        Lowest = 0.062f,
        Ramp = 1.1f;
    private const float SlowSpeed = 2,
        FastSpeed = 5,
        RushSpeed = 3.6f,
        Widens = 14,
        LowerBy = 0.86f,
        WidenDelay = 0.35f,
        Shake = 0.22f;
    private const float NearestDrawn = 0.12f,
        Inside = 0.75f,
        MostDrawn = 0.5f,
        DrawDelay = 0.25f;
    private const float Chased = 0.4f,
        FirstBack = 0.08f,
        MostBack = 0.15f,
        BackUp = 0.3f,
        BackDelay = 0.3f;
    private const float YawPerPixel = 0.3f,
        PitchPerPixel = 0.2f,
        ZoomPerPixel = 0.002f,
        Flick = 0.9f;

    private readonly ObjectInterporator m_target_interporator = new();

    /// <summary>How far the machine is from its lane: in a flight, or after a crash.</summary>
    private Vector3 m_aside,
        m_up = Vector3.UnitY;
    private float m_distance,
        m_speed,
        m_time,
        m_draw,
        m_back;
    private float m_yaw,
        m_yaw_speed,
        m_pitch,
        m_nearness = 1;
    private bool m_is_fresh = true;

    /// <summary>0 to 1: only the fastest stretches have speed lines.</summary>
    public float Rush => Math.Clamp((m_speed - RushSpeed) / (FastSpeed - RushSpeed), 0, 1);

    /// <summary>Starts behind the machine without gliding there.</summary>
    public void Reset()
    {
        m_is_fresh = true;
        m_target_interporator.Initialize();
    }

    /// <summary>Also forgets what fingers have done.</summary>
    public void Restore()
    {
        Reset();
        (m_yaw, m_yaw_speed, m_pitch, m_nearness) = (0, 0, 0, 1);
    }

    public void Turn(in InputController.InputData fingers)
    {
        if (fingers.IsZoom)
            m_nearness = Math.Clamp(m_nearness - fingers.ZoomDiff * ZoomPerPixel, 0.55f, 2.5f);
        else if (fingers.IsMove)
        {
            m_pitch = Math.Clamp(m_pitch - fingers.MoveDiff.Y * PitchPerPixel, -12, 55);
            m_yaw_speed = fingers.MoveDiff.X * YawPerPixel;
        }
        else if (fingers.IsInput)
            m_yaw_speed = 0;
        m_yaw = (m_yaw + m_yaw_speed) % 360;
        m_yaw_speed *= Flick;
    }

    /// <param name="rival">Drawn into the picture if it is beside or in front.</param>
    public void Follow(Camera camera, Transform machine, RailController rail, int lanes, Vector3? rival = null)
    {
        (float behind, float above, float ahead, float field) = lanes == 5 ? (0.50f, 0.235f, 0.36f, 57f) : (0.43f, 0.205f, 0.33f, 55f);
        float delta = App.Current.Clock.Delta,
            distance = rail.DrawnDistance;
        float speed = delta > 0 && !m_is_fresh ? Math.Max(0, distance - m_distance) / delta : m_speed;
        m_distance = distance;
        m_speed = float.Lerp(m_speed, speed, m_is_fresh ? 0 : Share(delta, WidenDelay));
        // A wider lens that comes nearer: the machine keeps its size, the track rushes.
        float fast = Math.Clamp((m_speed - SlowSpeed) / (FastSpeed - SlowSpeed), 0, 1),
            wide = field + Widens * fast;
        behind *= MathF.Tan(field * MathF.PI / 360) / MathF.Tan(wide * MathF.PI / 360);
        above *= float.Lerp(1, LowerBy, fast);
        // Who is right behind comes into the picture when the eye falls back.
        float falls =
            rival is { } chaser && machine.InverseTransformPoint(chaser).Z is < 0 and > -Chased and var along
                ? Math.Min(MostBack, FirstBack - along)
                : 0;
        m_back = float.Lerp(m_back, falls, m_is_fresh ? 1 : Share(delta, BackDelay));
        behind += m_back;
        above += m_back * BackUp;
        field = wide;
        LanePath path = rail.Path;
        Vector3 back = path.PointAt(distance - behind),
            here = path.PointAt(distance),
            front = path.PointAt(distance + ahead);
        Vector3 aside = machine.Position - here,
            up = rail.IsCourseOut ? Vector3.UnitY : Vector3.Lerp(Vector3.UnitY, machine.Up, Lean);
        m_aside = Vector3.Lerp(m_aside, aside, m_is_fresh ? 1 : Share(delta, AsideDelay));
        m_up = Vector3.Normalize(Vector3.Lerp(m_up, up, m_is_fresh ? 1 : Share(delta, LeanDelay)));

        // Half way between the heights of two places, waves and banks hardly shake it.
        Vector3 eye = back with { Y = (back.Y + here.Y) / 2 + above } + m_aside;
        eye.Y = Math.Max(back.Y + Lowest, path.Duck(eye.Y, distance - behind - 0.1f, distance, Headroom, Ramp));
        Vector3 center = machine.Position with { Y = here.Y + m_aside.Y },
            heading = (center - eye) with { Y = 0 };
        heading = heading.LengthSquared() > 1e-6f ? Vector3.Normalize(heading) : Vector3.UnitZ;
        var target = Vector3.Lerp(center + heading * ahead, center + front - here, LooksIntoCurve);
        target.Y = center.Y + 0.01f + (here.Y - back.Y + front.Y - here.Y) / 2 * LooksUpSlope;

        Vector3 glide = m_target_interporator.Calculate(machine) - machine.Position;
        camera.FieldOfView = field;
        camera.Transform.Position = eye + glide;
        camera.Transform.LookAt(target + glide, m_up);
        m_draw = float.Lerp(m_draw, rival is { } other ? Draw(camera, other) : 0, m_is_fresh ? 1 : Share(delta, DrawDelay));
        camera.Transform.Rotation = Rotations.FromAngles(new Vector3(0, m_draw, 0)) * camera.Transform.Rotation;
        m_is_fresh = false;
        m_time += delta * 9;
        camera.Transform.Rotation *= Rotations.FromAngles(
            new Vector3(PerlinNoise.Fbm(m_time, 2), PerlinNoise.Fbm(m_time + 50, 2), PerlinNoise.Fbm(m_time + 90, 2))
                * (Shake * fast * fast)
        );
        if (Math.Abs(m_yaw) < 0.01f && m_pitch == 0 && m_nearness == 1)
            return;
        Quaternion turn =
            Rotations.FromAngles(new Vector3(0, m_yaw, 0)) * Rotations.AngleAxis(m_pitch, Vector3.Cross(Vector3.UnitY, heading));
        Vector3 turned = center + glide + Vector3.Transform(eye - center, turn) * m_nearness;
        camera.Transform.SetPositionAndRotation(
            turned with
            {
                Y = Math.Max(turned.Y, center.Y + Lowest),
            },
            turn * camera.Transform.Rotation
        );
    }

    /// <summary>Degrees half way towards another machine, as far as the own one stays well inside.</summary>
    private static float Draw(Camera camera, Vector3 rival)
    {
        Vector3 seen = camera.Transform.InverseTransformPoint(rival);
        if (seen.Z < NearestDrawn)
            return 0;
        float wide = MathF.Atan(MathF.Tan(camera.FieldOfView * MathF.PI / 360) * camera.Aspect),
            angle = MathF.Atan(seen.X / seen.Z);
        return MathF.Abs(angle) < wide * Inside
            ? 0
            : Math.Clamp((MathF.Abs(angle) - wide * Inside) * MathF.Sign(angle), -wide * MostDrawn, wide * MostDrawn) * 180 / MathF.PI;
    }

    private static float Share(float delta, float delay) => 1 - MathF.Exp(-delta / delay);
}
