/*
 * Turns lane motions into an animator controller with one layer. Motion makes a state per
 * dictionary entry, and Clip turns that entry's places and turns into two curves over a shared
 * list of times. The dictionary key names both state and clip.
 */
using Tavrin.Engine;

namespace Tavrin.Content.Models;

internal static class TrackControllers
{
    /// <summary>All lane motions of a track piece, one state each; every clip lasts exactly one second.</summary>
    public static AnimatorController Motion(IReadOnlyDictionary<string, LaneMotion> motions) =>
        new()
        {
            Name = "motion",
            Layers =
            [
                new AnimatorLayer
                {
                    Name = "Base",
                    States = [.. motions.Select(m => new AnimatorState { Name = m.Key, Clip = Clip(m.Key, m.Value) })],
                },
            ],
        };

    private static AnimationClip Clip(string name, LaneMotion motion)
    {
        int last = motion.Places.Length - 1;
        // With 25 places the times are 0, 1/24, 2/24 up to 1. A single place gets time 1 instead
        // of dividing zero by zero.
        float[] times = [.. Enumerable.Range(0, last + 1).Select(i => i == last ? 1f : (float)i / last)];
        return new AnimationClip
        {
            Name = name,
            Length = 1,
            Curves =
            [
                new AnimationCurve
                {
                    // Values lie flat, Width numbers per time, so both arrays of the motion must
                    // be equally long.
                    Property = "position",
                    Width = 3,
                    Times = times,
                    Values = [.. motion.Places.SelectMany(p => new[] { p.X, p.Y, p.Z })],
                },
                new AnimationCurve
                {
                    Property = "rotation",
                    Width = 4,
                    Times = times,
                    Values = [.. motion.Turns.SelectMany(q => new[] { q.X, q.Y, q.Z, q.W })],
                },
            ],
        };
    }
}
