using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A special move's way through the air: it leaves with the speed of the run, and a constant pull brings it down where and when
/// the record says. One that fails falls short.</summary>
internal readonly record struct FlightArc(Vector3 From, Vector3 Velocity, Vector3 Pull, float Seconds)
{
    private const float FallsBy = 0.05f,
        MostTurned = 30,
        FallsShortBy = 1,
        FailsAbove = 0.2f;
    private static readonly Vector3 s_kick = new(0, 1.225f, 0);

    public Vector3 Target => PointAt(Seconds);

    public Vector3 PointAt(float seconds) => From + Velocity * seconds + Pull * (seconds * seconds / 2);

    /// <param name="heading">Of the run-up; it counts when the machine slides elsewhere.</param>
    public static FlightArc Of(Vector3 from, Vector3 velocity, Vector3 heading, Vector3 target, float seconds, bool is_success)
    {
        Vector3 way = target - from;
        if (!is_success)
            way = (way.Length() > FallsShortBy ? way - Vector3.Normalize(way) * FallsShortBy : way) + new Vector3(0, FailsAbove, 0);
        if (velocity == Vector3.Zero || Rotations.Angle(heading, velocity) > MostTurned)
            velocity = heading * way.Length() / seconds;
        if (-way.Y >= FallsBy)
            velocity.Y = 0;
        velocity += s_kick;
        return new FlightArc(from, velocity, (way - velocity * seconds) / (seconds * seconds * 0.5f), seconds);
    }
}
