/*
 * Samples a cubic Bézier curve from a piece's start point to its end point, shaped by the forward
 * directions there.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

internal static class MiddleLane
{
    /// <summary>
    /// Steps, not points: both ends count, which makes 13.
    /// </summary>
    private const int POINTS = 12;

    /// <summary>Points along a piece of track: a curve that leaves and reaches both ends as the piece does.</summary>
    public static Vector3[] Of(Section piece)
    {
        // Without an end point, all points fall on the start.
        Transform start = piece.GetStartPoint(),
            end = piece.GetEndPoint() ?? start;
        // At a third, a straight piece is sampled evenly: 3 long, every 0.25.
        float pull = Vector3.Distance(start.Position, end.Position) / 3;
        Vector3 leaving = start.Position + start.Forward * pull,
            reaching = end.Position - end.Forward * pull;
        return
        [
            .. Enumerable
                .Range(0, POINTS + 1)
                .Select(static point => (float)point / POINTS)
                .Select(along =>
                    Vector3.Lerp(
                        Vector3.Lerp(Vector3.Lerp(start.Position, leaving, along), Vector3.Lerp(leaving, reaching, along), along),
                        Vector3.Lerp(Vector3.Lerp(leaving, reaching, along), Vector3.Lerp(reaching, end.Position, along), along),
                        along
                    )
                ),
        ];
    }
}
