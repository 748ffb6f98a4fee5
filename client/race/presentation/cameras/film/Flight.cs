using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Where a machine will be around its special move: on its lane, through the air, on its lane again.</summary>
/// <param name="record">The first that it flies over.</param>
internal sealed class Flight(RailController rail, int record, FlightArc arc)
{
    public FlightArc Arc => arc;
    public float SecondsToRunup => rail.SecondsTo(record - 1);
    public float SecondsToLiftOff => rail.SecondsTo(record);
    public float SecondsToLanding => SecondsToLiftOff + arc.Seconds;

    public Vector3 PlaceIn(float seconds)
    {
        float flown = seconds - SecondsToLiftOff;
        return flown > 0 && flown < arc.Seconds ? arc.PointAt(flown) : rail.Path.PointAt(rail.DistanceIn(seconds));
    }
}
