using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol;

/// <summary>
/// Pillars below raised track. The editor offers none: it shows them while the track is being laid, and the server keeps them with the
/// course.
/// </summary>
public static class RaisedTrack
{
    private const int PillarsForThree = 30690100,
        PillarsForFive = 30790100;

    // Metres: lower track needs none; and a pair of pillars with its feet, beside track of this width.
    private const float LeastHeight = 0.06f,
        ApartOfThree = 0.34f,
        ApartOfFive = 0.58f;

    public static bool IsPillar(int itemId) => itemId is PillarsForThree or PillarsForFive;

    /// <summary>What stands beside the track with its pillars anew; where something else stands already there is no room for them.</summary>
    /// <param name="accessories">What stands there so far.</param>
    /// <param name="ways">For each piece points along its middle lane, from the beginning on.</param>
    /// <param name="isWide">The course has five lanes.</param>
    public static List<CourseAccessory> Renew(IEnumerable<CourseAccessory> accessories, Vector3[][] ways, bool isWide)
    {
        List<CourseAccessory> standing = [.. accessories.Where(static accessory => !IsPillar(accessory.itemId))];
        HashSet<int> taken = [.. standing.Select(static accessory => accessory.index)];
        return [.. standing, .. PillarsOf(ways, isWide).Where(pillar => !taken.Contains(pillar.index))];
    }

    /// <summary>One pair at the beginning of each raised piece, unless lower track lies there.</summary>
    private static IEnumerable<CourseAccessory> PillarsOf(Vector3[][] ways, bool isWide)
    {
        // The lowest piece lies on the floor: the start stands above it where the course goes down first.
        float floor = ways.Length == 0 ? 0 : ways.Min(static way => way[0].Y);
        for (int piece = 0; piece < ways.Length; piece++)
        {
            if (ways[piece][0].Y - floor >= LeastHeight && IsFree(ways, piece, isWide ? ApartOfFive : ApartOfThree))
                yield return new CourseAccessory { index = piece, itemId = isWide ? PillarsForFive : PillarsForThree };
        }
    }

    private static bool IsFree(Vector3[][] ways, int piece, float apart)
    {
        Vector3 head = ways[piece][0];
        return !ways.Where((_, other) => Math.Abs(other - piece) > 1)
            .Any(way => Array.Exists(way, point => point.Y < head.Y - LeastHeight && IsBeside(point, head, apart)));
    }

    private static bool IsBeside(Vector3 a, Vector3 b, float apart) =>
        Vector2.Distance(new Vector2(a.X, a.Z), new Vector2(b.X, b.Z)) < apart;
}
