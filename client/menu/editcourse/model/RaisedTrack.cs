using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Where a course will stand on pillars once the server has kept it: the editor shows them while the track is being laid.</summary>
internal static class RaisedTrack
{
    private const int PILLAR_OF_3LANE = 30690100,
        PILLAR_OF_5LANE = 30790100,
        POINTS = 12;
    private const float LEAST_HEIGHT = 0.06f,
        APART_OF_3LANE = 0.34f,
        APART_OF_5LANE = 0.58f;

    public static bool IsPillar(int item_id) => item_id is PILLAR_OF_3LANE or PILLAR_OF_5LANE;

    /// <summary>One pair at the beginning of each raised piece, unless lower track lies there.</summary>
    public static IEnumerable<CourseAccessory> PillarsOf(Section[] pieces)
    {
        if (pieces.Length == 0)
            yield break;
        Vector3[][] ways = Array.ConvertAll(pieces, MiddleOf);
        float floor = ways.Min(static way => way[0].Y);
        for (int i = 0; i < ways.Length; i++)
        {
            bool is_wide = pieces[i].LaneCount == 5;
            if (ways[i][0].Y - floor >= LEAST_HEIGHT && IsFree(ways, i, is_wide ? APART_OF_5LANE : APART_OF_3LANE))
                yield return new CourseAccessory { index = i, itemId = is_wide ? PILLAR_OF_5LANE : PILLAR_OF_3LANE };
        }
    }

    private static bool IsFree(Vector3[][] ways, int piece, float apart)
    {
        Vector3 head = ways[piece][0];
        return !ways.Where((_, other) => Math.Abs(other - piece) > 1)
            .Any(way => Array.Exists(way, point => point.Y < head.Y - LEAST_HEIGHT && Distance(point, head) < apart));
    }

    private static float Distance(Vector3 a, Vector3 b) => Vector2.Distance(new Vector2(a.X, a.Z), new Vector2(b.X, b.Z));

    /// <summary>Points along the middle lane: a curve that leaves and reaches both ends as the piece does.</summary>
    private static Vector3[] MiddleOf(Section piece)
    {
        Transform start = piece.GetStartPoint(),
            end = piece.GetEndPoint() ?? start;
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
