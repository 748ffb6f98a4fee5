/*
 * Films the time around the start of a race: a slow circle round the course, a pass along the
 * grid, and a machine from behind or from a place drawn by chance. Film is meant to be called once
 * a frame, since a call sets the camera and also moves the shot's own time or spring on by the
 * clock's delta. It returns false without a machine, or once the opening 1.5 seconds are over.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Goes slowly round the course; before a race it also passes along the machines on the grid.</summary>
internal sealed class PaddockShot(Course course, bool sweeps) : EventShot
{
    private const float DegreesPerSecond = 12, Height = 1.7f, WidestRadius = 3.4f, Wait = 1, Tilt = -4, Distance = 0.3f, Field = 50;
    private readonly Bounds m_bounds = course.GetCourseBounds();
    private float m_elapsed;

    public override bool Film(Camera camera)
    {
        m_elapsed += App.Current.Clock.Delta;
        if (sweeps && course.GetStartSlopeSection() is { } grid)
        {
            (float half, float time) = grid.LaneCount == 3 ? (0.21f, 3f) : (0.32f, 5f);
            // The pass along the grid lasts from second 1 to second 4 with three lanes, else to
            // second 6. The circle's angle counts on meanwhile, so after the short pass it goes on
            // from 48 degrees.
            float share = (m_elapsed - Wait) / time;
            if (share is >= 0 and <= 1)
            {
                Sweep(camera, grid.GetStartPoint(), half * (share * 2 - 1));
                return true;
            }
        }
        Vector3 center = m_bounds.Center with { Y = m_bounds.Min.Y };
        // The length of the extents plus a margin: 2 gives a radius of 2.6, while 5 would give 5.6
        // and is held at 3.4.
        float radius = Math.Min(m_bounds.Extents.Length() + 0.6f, WidestRadius);
        Vector3 around = Vector3.Transform(new Vector3(0, Height, radius), Rotations.FromAngles(new Vector3(0, m_elapsed * DegreesPerSecond, 0)));
        Look(camera, center + around, center, Field);
        return true;
    }

    private static void Sweep(Camera camera, Transform grid, float aside)
    {
        Quaternion tilt = Rotations.AngleAxis(Tilt, grid.Right);
        Vector3 back = Vector3.Transform(-grid.Forward, tilt);
        // Minus back points ahead of the grid, so the eye stands 0.3 in front and looks back. Eye
        // and target move aside together, which keeps the direction constant.
        Look(camera, grid.Position - back * Distance + grid.Right * aside, grid.Position + grid.Right * aside, CloseUpField);
    }
}

/// <summary>Down on the machine whose switch is turned on.</summary>
internal sealed class SwitchShot(Transform machine) : EventShot
{
    private const float Behind = 0.15f, Up = 0.15f, From = 60, To = 45, Time = 0.75f;
    private readonly Vector3 m_place = machine.Position - machine.Forward * Behind + new Vector3(0, Up, 0);
    private float m_elapsed;

    public override bool Film(Camera camera)
    {
        if (machine == null) return false;
        Look(camera, m_place, machine.Position with { Y = m_place.Y }, m_elapsed < Time ? Easing.Cubic.Out(m_elapsed, From, To, Time) : To);
        m_elapsed += App.Current.Clock.Delta;
        return true;
    }
}

/// <summary>Behind the own machine, on a spring: it stays back for a moment when the machine shoots off.</summary>
internal sealed class StartSignalShot(Transform machine) : EventShot
{
    private const float Behind = 0.2f, Up = 0.15f, Spring = 0.2f;
    private Vector3? m_place;

    public override bool Film(Camera camera)
    {
        if (machine == null) return false;
        Vector3 anchor = machine.Position - machine.Forward * Behind + new Vector3(0, Up, 0), way = (m_place ?? anchor) - anchor;
        float length = Math.Min(way.Length() * (1 - App.Current.Clock.Delta), Spring);
        // On the first call there is no old place, so the way is zero and must not be normalised.
        // Later the gap shrinks with the delta, from 0.1 to 0.098 at 0.02, and is held at 0.2 when
        // the machine leaves fast.
        m_place = way.LengthSquared() > 1e-9f ? anchor + Vector3.Normalize(way) * length : anchor;
        Look(camera, m_place.Value, machine.Position + new Vector3(0, Up / 2, 0), 55);
        return true;
    }
}

/// <summary>The first moment of the race, from one of five places.</summary>
internal sealed class StartShot : EventShot
{
    private const float Time = 1.5f;
    private readonly Transform m_machine;
    private readonly Vector3 m_place;
    private float m_elapsed;

    public StartShot(Transform machine, Vector3 first_piece)
    {
        m_machine = machine;
        Vector3 heading = machine.Forward with { Y = 0 };
        // A machine that points straight up or down has no level heading to normalise, so the
        // world's Z axis stands in.
        heading = heading.LengthSquared() > 1e-6f ? Vector3.Normalize(heading) : Vector3.UnitZ;
        (Vector3 from, float yaw, float up) = Random.Shared.Next(5) switch
        {
            0 => (first_piece, 45f, 0.5f),
            1 => (first_piece, -45f, 0.5f),
            2 => (machine.Position + heading * 0.5f, 180f, 0.6f),
            3 => (machine.Position, 225f, 0.6f),
            _ => (machine.Position, 135f, 0.6f),
        };
        // The turned heading has length one, so the eye is a metre from the chosen point on the
        // level: case 2 starts 0.5 ahead, turns by 180 and ends 0.5 behind the machine.
        m_place = from + Vector3.Transform(heading, Rotations.FromAngles(new Vector3(0, yaw, 0))) + new Vector3(0, up, 0);
    }

    public override bool Film(Camera camera)
    {
        if (m_machine == null) return false;
        Look(camera, m_place, m_machine.Position, CloseUpField);
        return (m_elapsed += App.Current.Clock.Delta) <= Time;
    }
}
