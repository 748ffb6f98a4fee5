using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Where the others are, now or soon.</summary>
internal static class Rivals
{
    /// <summary>Metres: farther away nobody belongs into the picture, unless the shot is made for it.</summary>
    public const float Reach = 1.6f;
    private const float RoofHeight = 0.02f;

    public static Vector3? Nearest(RaceManager manager, RailController own, float seconds, float reach = Reach) =>
        Nearest(manager, own, own.Path.PointAt(own.DistanceIn(seconds)), seconds, reach);

    public static Vector3? Nearest(RaceManager manager, RailController own, Vector3 here, float seconds, float reach = Reach)
    {
        Vector3? nearest = null;
        float least = reach;
        foreach (RailController other in manager.Rails)
        {
            if (other == own || other.IsCourseOut)
                continue;
            Vector3 there = other.Path.PointAt(other.DistanceIn(seconds));
            if (Vector3.Distance(here, there) is var away && away < least)
            {
                nearest = there + new Vector3(0, RoofHeight, 0);
                least = away;
            }
        }
        return nearest;
    }

    /// <summary>Who crosses the line next.</summary>
    public static RailController? NextHome(RaceManager manager, RailController? except = null)
    {
        RailController? next = null;
        foreach (RailController rail in manager.Rails)
            if (rail != except && !rail.EndsOffCourse && FinishLine.MetresTo(rail) > 0 && (next is null || rail.GoalTime < next.GoalTime))
                next = rail;
        return next;
    }

    /// <summary>On the line those who still come belong into the picture, before those who roll out.</summary>
    public static Vector3? AtLine(RaceManager manager, RailController own) =>
        NextHome(manager, own) is { } next && Vector3.Distance(PlaceOf(next), PlaceOf(own)) < Reach
            ? PlaceOf(next) + new Vector3(0, RoofHeight, 0)
            : Nearest(manager, own, 0);

    private static Vector3 PlaceOf(RailController rail) => rail.Path.PointAt(rail.DrawnDistance);

    /// <summary>Another machine drives into the lens.</summary>
    public static bool IsAnyAt(RaceManager manager, Vector3 eye, float seconds, float room)
    {
        foreach (RailController other in manager.Rails)
            if (Vector3.DistanceSquared(other.Path.PointAt(other.DistanceIn(seconds)), eye) < room * room)
                return true;
        return false;
    }

    /// <summary>Somebody comes to the goal within so many seconds of this one.</summary>
    public static bool IsPhotoFinish(RaceManager manager, RailController own, float seconds)
    {
        foreach (RailController other in manager.Rails)
            if (other != own && Math.Abs(other.GoalTime - own.GoalTime) < seconds * 1000)
                return true;
        return false;
    }
}
