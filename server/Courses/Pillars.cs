/*
 * Rebuilds a course's accessoryList from its sections: Renew lays the track, WayOf samples each
 * piece into a row of 3D points, and RaisedTrack turns these and the old list into the new one.
 */
using System.Numerics;

namespace Tavrin.Server.CourseEditing;

/// <summary>Pillars come by themselves when a course is kept or tried.</summary>
internal static class Pillars
{
    private const double Step = 0.1;

    public static void Renew(Course course)
    {
        var track = Track.TryLay(RaceCatalogue.Default, course, out _);
        // A course that can't be laid yields no ways.
        Vector3[][] ways = track is null ? [] : [.. Enumerable.Range(0, track.Pieces.Length).Select(piece => WayOf(track, piece))];
        course.accessoryList = RaisedTrack.Renew(course.accessoryList, ways, track?.Lanes == 5);
    }

    private static Vector3[] WayOf(Track track, int piece)
    {
        List<Vector3> way = [];
        // Starts at 0; the piece's end isn't sampled.
        for (double along = 0; along < track.Pieces[piece].Length; along += Step)
        {
            (double x, double z) = track.PlaceAt(piece, along);
            way.Add(new Vector3((float)x, (float)track.HeightAt(track.StartOf(piece) + along, out _), (float)z));
        }
        return [.. way];
    }
}
