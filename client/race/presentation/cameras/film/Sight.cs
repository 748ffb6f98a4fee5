using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>What lies between an eye and a place: track, ground, and the things beside the track.</summary>
internal static class Sight
{
    private const float Near = 0.03f,
        Least = 0.02f,
        Tolerance = 0.012f;

    /// <summary>Heights of a machine's roof, its ends and its axles.</summary>
    private const float Roof = 0.042f,
        Ends = 0.034f,
        Hub = 0.014f;

    /// <summary>From a machine's middle.</summary>
    public const float ToEnds = 0.045f;
    private static int Mask => RaceLayer.BGCollideMask | RaceLayer.ThingsMask;

    public static bool IsClear(Vector3 eye, Vector3 target)
    {
        Vector3 way = target - eye;
        float distance = way.Length();
        return distance < Least || !App.Current.Physics.Raycast(eye, way / distance, out _, distance - Tolerance, Mask, hitTriggers: true);
    }

    /// <summary>Nothing stands right before the lens, and the whole machine is seen there on its lane.</summary>
    public static bool Sees(Vector3 eye, LanePath path, float distance)
    {
        Vector3 machine = path.PointAt(distance);
        return Sees(eye, machine, path.PointAt(distance + ToEnds) - machine);
    }

    /// <param name="to_nose">From the machine's middle.</param>
    public static bool Sees(Vector3 eye, Vector3 machine, Vector3 to_nose) =>
        !IsBlocked(eye)
        && IsClear(eye, machine + new Vector3(0, Roof, 0))
        && IsClear(eye, machine + to_nose + new Vector3(0, Ends, 0))
        && IsClear(eye, machine - to_nose + new Vector3(0, Ends, 0));

    /// <summary>One of the two wheels on the side of the eye.</summary>
    public static bool SeesWheel(Vector3 eye, LanePath path, float distance)
    {
        Vector3 machine = path.PointAt(distance),
            nose = path.PointAt(distance + ToEnds) - machine,
            aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, nose)) * ToEnds,
            axle = machine + new Vector3(0, Hub, 0) + (Vector3.Dot(eye - machine, nose) < 0 ? -nose : nose);
        return IsClear(eye, axle + aside) || IsClear(eye, axle - aside);
    }

    /// <summary>The lower part of the side on which the eye stands: no wall of its lane covers half of the machine.</summary>
    public static bool SeesFlank(Vector3 eye, LanePath path, float distance)
    {
        Vector3 machine = path.PointAt(distance),
            aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, path.PointAt(distance + ToEnds) - machine)) * ToEnds;
        return IsClear(eye, machine + new Vector3(0, Hub, 0) + (Vector3.Dot(eye - machine, aside) < 0 ? -aside : aside));
    }

    private static bool IsBlocked(Vector3 eye)
    {
        Collider found = null!;
        return App.Current.Physics.OverlapBox(eye, new Vector3(Near), Quaternion.Identity, new(ref found), Mask, hitTriggers: true) > 0;
    }
}
