using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The whole course from above, swaying a little. Before a race instead: along the machines on the grid, then over the track
/// from there on, as a bird would follow it, and round by round anew.</summary>
internal sealed class RacePaddockCamera(Course course, bool sweeps) : BaseEventCamera
{
    private const float Wait = 1,
        Distance = 0.55f,
        Up = 0.1f,
        Sway = 8;
    private const float Speed = 2.6f,
        Height = 1.15f,
        Behind = 1.5f,
        Ahead = 0.9f,
        Reach = 1.2f,
        Field = 55;
    private const int Samples = 6,
        MiddleLane = 2;
    private readonly Bounds m_bounds = course.GetCourseBounds();
    private readonly LanePath? m_way = sweeps ? new LanePath(course, MiddleLane, course.GetSectionCount()) : null;
    private float m_elapsed,
        m_flown;
    private Vector3 m_heading = Vector3.UnitZ;

    /// <summary>Walls and haze would only be in the way.</summary>
    public bool IsHigh => !sweeps;

    public override bool Film(Camera camera)
    {
        m_elapsed += App.Current.Clock.Delta;
        if (m_way is null)
            LookFromAbove(camera, m_bounds, MathF.Sin(m_elapsed * 0.4f) * Sway);
        else if (course.GetStartSlopeSection() is not { } grid)
            Fly(camera, m_way);
        else
        {
            (float half, float time) = grid.LaneCount == 3 ? (0.21f, 3f) : (0.32f, 5f);
            float share = (m_elapsed - Wait) / time;
            if (share is < 0 or > 1)
                Fly(camera, m_way);
            else
            {
                Transform start = grid.GetStartPoint();
                Vector3 aside = start.Position + start.Right * half * (share * 2 - 1);
                Look(camera, aside + start.Forward * Distance + new Vector3(0, Up, 0), aside + new Vector3(0, 0.01f, 0), CloseUpField);
            }
        }
        return true;
    }

    private void Fly(Camera camera, LanePath way)
    {
        if (m_elapsed > Wait)
            m_flown += Speed * App.Current.Clock.Delta;
        if (m_flown > way.DistanceOf(course.GetSectionCount() - 1, 1))
            m_elapsed = m_flown = 0;
        Vector3 here = Smooth(way, m_flown),
            ahead = (Smooth(way, m_flown + Ahead) - here) with { Y = 0 };
        if (ahead.Length() > 0.1f)
            m_heading = Vector3.Normalize(ahead); // not in a loop
        // The racers' plates cover the lower half.
        Look(camera, here - m_heading * Behind + new Vector3(0, Height, 0), here - m_heading * 0.3f, Field);
    }

    /// <summary>Corners are cut: nobody gets dizzy.</summary>
    private static Vector3 Smooth(LanePath way, float distance)
    {
        Vector3 sum = default;
        for (int i = -Samples; i <= Samples; i++)
            sum += way.PointAt(distance + i * Reach / Samples);
        return sum / (2 * Samples + 1);
    }

    private static void LookFromAbove(Camera camera, Bounds bounds, float yaw)
    {
        camera.FieldOfView = 40;
        // the near edge is wider
        float height = Math.Max(bounds.Extents.Z, bounds.Extents.X / camera.Aspect) / MathF.Tan(20 * MathF.PI / 180) * 1.2f;
        camera.Transform.Position =
            bounds.Center + Vector3.Transform(new Vector3(0, height * 0.9f, -height * 0.42f), Rotations.FromAngles(new Vector3(0, yaw, 0)));
        camera.Transform.LookAt(bounds.Center);
    }
}

/// <summary>Down on the machine whose switch is turned on.</summary>
internal sealed class SwitchEventCamera(Transform machine) : BaseEventCamera
{
    private const float Behind = 0.15f,
        Up = 0.15f,
        From = 60,
        To = 45,
        Time = 0.75f;
    private readonly Vector3 m_place = machine.Position - machine.Forward * Behind + new Vector3(0, Up, 0);
    private float m_elapsed;

    public override bool Film(Camera camera)
    {
        if (machine == null)
            return false;
        Look(camera, m_place, machine.Position with { Y = m_place.Y }, m_elapsed < Time ? Easing.Cubic.Out(m_elapsed, From, To, Time) : To);
        m_elapsed += App.Current.Clock.Delta;
        return true;
    }
}

/// <summary>Behind the own machine, on a spring: it stays back for a moment when the machine shoots off.</summary>
internal sealed class StartEventCamera(Transform machine) : BaseEventCamera
{
    private const float Behind = 0.38f,
        Up = 0.25f,
        Spring = 0.2f;
    private Vector3? m_place;

    public override bool Film(Camera camera)
    {
        if (machine == null)
            return false;
        Vector3 anchor = machine.Position - machine.Forward * Behind + new Vector3(0, Up, 0),
            way = (m_place ?? anchor) - anchor;
        float length = Math.Min(way.Length() * (1 - App.Current.Clock.Delta), Spring);
        m_place = way.LengthSquared() > 1e-9f ? anchor + Vector3.Normalize(way) * length : anchor;
        Look(camera, m_place.Value, machine.Position + new Vector3(0, 0.03f, 0), 55);
        return true;
    }
}
