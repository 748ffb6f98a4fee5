using System.Numerics;

namespace Tavrin.Protocol.Machines;

/// <summary>Whether a course whose end misses its start a little closes all the same: straight pieces stretch, and the rest of the gap is
/// spread over all. Editor, race scene and server follow it: else a course would be a ring for one and not for another.</summary>
public static class CourseClosure
{
    private const float ADJUSTABLE_DISTANCE_3 = 0.432f,
        ADJUSTABLE_DISTANCE_5 = 0.96f,
        ADJUSTABLE_HEIGHT = 0.088f,
        ADJUSTABLE_DIFF_LENGTH = 0.1f;
    private const float ADJUST_SCALE_UPPER_LIMIT = 1.4f,
        ADJUST_SCALE_LOWER_LIMIT = 0.6f;

    /// <param name="diff">From the last piece's end to the first one's start; both face the same way.</param>
    public static bool IsInReach(Vector3 diff, int lane_count) =>
        Math.Abs(diff.Y) <= ADJUSTABLE_HEIGHT && diff.Length() < (lane_count == 3 ? ADJUSTABLE_DISTANCE_3 : ADJUSTABLE_DISTANCE_5);

    /// <summary>Whether stretching leaves a small enough rest.</summary>
    /// <param name="ways">From start to end of each piece that may be stretched. The first and the last piece never are.</param>
    public static bool isAdjustableCourse(Vector3 diff, IEnumerable<Vector3> ways)
    {
        foreach (Vector3 way in ways)
            diff -= way * Stretch(way, diff) - way;
        return diff.Length() <= ADJUSTABLE_DIFF_LENGTH;
    }

    /// <summary>A slope becomes steeper while a gap in height is left; everything else becomes longer.</summary>
    public static Vector3 Stretch(Vector3 way, Vector3 diff)
    {
        if (Millimetres(way.Y) != 0)
            return new Vector3(1, Millimetres(diff.Y) == 0 ? 1 : Limit((way.Y + diff.Y) / way.Y), 1);
        float factor = way.LengthSquared() < 1e-12f ? 1 : Limit(Math.Abs(Vector3.Dot(way + diff, way)) / way.LengthSquared());
        return new Vector3(factor, 1, factor);
    }

    private static int Millimetres(float metres) => (int)(metres * 1000);

    private static float Limit(float factor) => Math.Clamp(factor, ADJUST_SCALE_LOWER_LIMIT, ADJUST_SCALE_UPPER_LIMIT);
}
