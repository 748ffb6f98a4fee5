using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>What lies between an eye and a place: track, ground, and the things beside the track.</summary>
internal static class Sight
{
    private const float Near = 0.03f, Least = 0.02f, Tolerance = 0.012f;
    private static readonly Collider[] s_found = new Collider[1];
    /// <summary>Roof, nose and tail of a machine.</summary>
    private static readonly Vector3[] s_points = [new(0, 0.042f, 0), new(0, 0.034f, 0.045f), new(0, 0.034f, -0.045f)];
    private static int Mask => RaceLayer.BGCollideMask | RaceLayer.ThingsMask;

    public static bool IsClear(Vector3 eye, Vector3 target)
    {
        Vector3 way = target - eye;
        float distance = way.Length();
        return distance < Least || !App.Current.Physics.Raycast(eye, way / distance, out _, distance - Tolerance, Mask, hitTriggers: true);
    }

    /// <summary>Nothing stands right before the lens, and the whole machine is seen.</summary>
    public static bool Sees(Vector3 eye, Vector3 machine)
    {
        if (App.Current.Physics.OverlapBox(eye, new Vector3(Near), Quaternion.Identity, s_found, Mask, hitTriggers: true) > 0) return false;
        foreach (Vector3 point in s_points) if (!IsClear(eye, machine + point)) return false;
        return true;
    }
}
