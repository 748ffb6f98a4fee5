namespace Tavrin.Server.CourseEditing;

/// <summary>Pillars below raised track. The editor offers none: they come by themselves when a course is kept or tried.</summary>
internal static class Pillars
{
    private const int ForThree = 30690100,
        ForFive = 30790100;

    // Metres: lower track needs none; and half a pair of pillars with its feet, beside half the width of track.
    private const double LeastHeight = 0.06,
        Reach = 0.17,
        ReachOfFive = 0.29,
        Step = 0.1;

    public static bool IsPillar(int item) => item is ForThree or ForFive;

    /// <summary>Where something stands already there is no room for them.</summary>
    public static void Renew(Course course)
    {
        course.accessoryList.RemoveAll(accessory => IsPillar(accessory.itemId));
        HashSet<int> taken = [.. course.accessoryList.Select(accessory => accessory.index)];
        course.accessoryList.AddRange(Of(course).Where(pillar => !taken.Contains(pillar.index)));
    }

    /// <summary>One pair at the beginning of each raised piece, unless other track lies there.</summary>
    private static IEnumerable<CourseAccessory> Of(Course course)
    {
        if (Track.TryLay(RaceCatalogue.Default, course, out _) is not { } track)
            yield break;
        double[] heights = [.. Enumerable.Range(0, track.Pieces.Length).Select(piece => track.HeightAt(track.StartOf(piece), out _))];
        // The lowest piece lies on the floor: the start stands above it where the course goes down first.
        double floor = heights.Min();
        for (int piece = 0; piece < track.Pieces.Length; piece++)
        {
            if (heights[piece] - floor >= LeastHeight && IsFree(track, piece))
                yield return new CourseAccessory { index = piece, itemId = track.Lanes == 5 ? ForFive : ForThree };
        }
    }

    private static bool IsFree(Track track, int piece)
    {
        double apart = 2 * (track.Lanes == 5 ? ReachOfFive : Reach),
            height = track.HeightAt(track.StartOf(piece), out _);
        (double x, double z) = track.PlaceAt(piece, 0);
        for (int other = 0; other < track.Pieces.Length; other++)
        {
            for (double along = 0; along < track.Pieces[other].Length; along += Step)
            {
                (double atX, double atZ) = track.PlaceAt(other, along);
                if (
                    track.HeightAt(track.StartOf(other) + along, out _) < height - LeastHeight
                    && Math.Abs(other - piece) > 1
                    && Math.Sqrt((atX - x) * (atX - x) + (atZ - z) * (atZ - z)) < apart
                )
                    return false;
            }
        }
        return true;
    }
}
