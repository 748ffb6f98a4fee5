/*
 * Compares floats, vectors and the placement of two transforms with a tolerance, so that rounding
 * doesn't make equal places differ. The public transform checks share IsEqual and differ in how
 * far apart the positions may be.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

public static partial class RaceUtility
{
    /// <summary>5 degrees: how far the ends of a course that was bent to close may differ.</summary>
    public const float EQUAL_FORWARD_THRESHOLD = 0.0872664675116539f;
    private static readonly float s_equal_forward_cos = MathF.Cos(EQUAL_FORWARD_THRESHOLD);

    public static bool IsIdentitiQuaternion(Quaternion q) =>
        Approximately(q.X, 0) && Approximately(q.Y, 0) && Approximately(q.Z, 0) && Approximately(q.W, 1);

    /// <summary>
    /// The tolerance is 0.000001 for values up to 1 and grows with larger ones: near 1000 it is
    /// 0.001.
    /// </summary>
    internal static bool Approximately(float a, float b) => Math.Abs(a - b) <= Math.Max(1e-6f * Math.Max(Math.Abs(a), Math.Abs(b)), 1e-6f);

    /// <summary>Each axis differs by less than 1 / factor.</summary>
    public static bool IsEqualVector(Vector3 a, Vector3 b, float factor)
    {
        Vector3 d = (a - b) * factor;
        // The cast cuts toward zero, so differences of either sign pass: with factor 1000, 0.0009
        // becomes 0.9 and then 0.
        return (int)d.X == 0 && (int)d.Y == 0 && (int)d.Z == 0;
    }

    /// <summary>
    /// Cuts toward zero instead of rounding: 1.239 with 2 digits gives 1.23, and -1.239 gives
    /// -1.23.
    /// </summary>
    public static float TruncateAtPoint(float value, byte digits)
    {
        double factor = Math.Pow(10, digits);
        return (float)((long)(value * factor) / factor);
    }

    public static bool IsEqualPositionAndForward(Transform first, Transform second, bool is_closed_course) =>
        IsEqual(first, second, is_closed_course, 1000);

    /// <summary>
    /// Factor 4 lets the positions differ by just under 0.25 on each axis, against 0.001 in the
    /// strict check.
    /// </summary>
    public static bool IsEqualPositionAndForwardForDummyExtensionSection(Transform first, Transform second, bool is_closed_course) =>
        IsEqual(first, second, is_closed_course, 4);

    private static bool IsEqual(Transform first, Transform second, bool is_closed_course, float factor)
    {
        if (!IsEqualVector(first.Position, second.Position, factor))
            return false;
        // A closed course loosens the direction alone, not the position. The absolute value lets
        // exactly opposite directions match too.
        return is_closed_course
            ? Math.Abs(Vector3.Dot(first.Forward, second.Forward)) > s_equal_forward_cos
            : IsEqualVector(first.Forward, second.Forward, 1000);
    }
}
