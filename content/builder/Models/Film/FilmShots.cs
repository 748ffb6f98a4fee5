/*
 * Describes the film as a list of cuts and bakes each into animation clips. Make ties the cuts to
 * places on the course and gives each a function for the racers' ways, one for the camera, and a
 * list of timed calls. Racers and Camera sample these functions through Moves, which yields
 * position and rotation curves, and Calls turns the list into events. Time starts at 0 in each
 * cut, so its length and calls can change without moving the others.
 */
using System.Numerics;
using Tavrin.Engine;

namespace Tavrin.Content.Models;

/// <summary>One cut: how far each lane's machine has come at a time, and what the camera sees.</summary>
internal sealed record FilmShot(
    string Name,
    float Length,
    Func<int, float, float> Way,
    Func<float, FilmView> View,
    params (float Time, string Call, object? Value)[] Calls
);

/// <summary>
/// Eye and Target are points in the course's space. They must differ, because Camera normalises the
/// line between them.
/// </summary>
internal readonly record struct FilmView(Vector3 Eye, Vector3 Target, float Lens);

/// <summary>The cuts of the draws' film. Times in seconds, ways in metres along the course.</summary>
internal static class FilmShots
{
    private const int FramesASecond = 30;
    /// <summary>
    /// Most cuts take a share of this; Jump runs at half of it, which draws out the flight.
    /// </summary>
    private const float Speed = 4.2f;

    // Numbers that the clips call by.
    private const int LinesEffect = 1,
        SparkGroup = 1,
        ShakePass = 1,
        ShakeLanding = 2;
    /// <summary>
    /// Calls looks for this very name to put in the number of the cut-in, so the list must use the
    /// constant.
    /// </summary>
    private const string PlayCutIn = "OnPlayCutIn";
    /// <summary>
    /// Added to the place: place 2 asks for cut-in 1002.
    /// </summary>
    private const int CutIns = 1000;
    private const int CueCheer = 99,
        CueRunning = 105,
        CueLanding = 32;

    public static FilmShot[] Make(FilmCourse course)
    {
        // The numbers count along FilmCourse's sections from 0: 9 is the first bank, 12 the jump
        // and 16 the first run after the second bank. Adding a section before one of them shifts
        // it.
        float curve = course.Mark(9).From,
            jump = course.Mark(12).From;
        float home = course.Mark(16).From,
            end = course.Length;
        // Lets a lane drift up to .07 ahead or behind. The lane's factor keeps the three out of
        // step, and each cut passes its own phase. A full swing takes about 2.9 seconds, longer
        // than any cut.
        static float Spread(int lane, float t, float phase) => .07f * MathF.Sin(lane * 2.1f + t * 2.2f + phase);

        return
        [
            // The grid: past three noses, then they are gone.
            new(
                "Start",
                2f,
                (lane, t) => .50f + .02f * lane + 4.5f * Square(MathF.Max(0, t - 1.05f - .03f * lane)),
                t =>
                {
                    // Goes from 0 to 1 between 1.1 and 1.6 seconds. Lane 2 leaves at 1.05 + .06 =
                    // 1.11, so the camera's gaze sets off with it, while the eye stays by the
                    // grid.
                    float gone = Smooth((t - 1.1f) / .5f);
                    return new(
                        course.Beside(2, .5f, .26f - .34f * Smooth(t / 1.1f), .17f, .40f),
                        course.Beside(2, .5f + 1.9f * gone, .03f - .05f * t, .02f, -.02f),
                        44 + 8 * gone
                    );
                },
                (0, "OnPlayBGM", null),
                (1.05f, "OnPlaySE", CueRunning),
                (1.12f, "OnShake", ShakePass)
            ),
            // Side by side at full speed, eye to eye with the one in the middle.
            new(
                "Run",
                1.35f,
                (lane, t) => 1.1f + Speed * t + Spread(lane, t, 0),
                t =>
                {
                    // The same way as the racers' but without Spread, so the frame runs evenly and
                    // the lanes drift within it. The eye is ahead of the target and looks back.
                    float at = 1.1f + Speed * t;
                    return new(
                        course.Beside(2, at, -.02f + .10f * t, .045f + .16f * Smooth(t / 1.2f), .24f + .22f * Smooth(t)),
                        course.Beside(2, at, 0, .024f),
                        48
                    );
                },
                (0, "OnPlaySE", CueRunning),
                (0, "OnStartEffectCamera", LinesEffect),
                (1.33f, "OnStopEffectCamera", null)
            ),
            // Round the bank, seen from above and ahead; at last they catch up with the eye.
            new(
                "Bank",
                1.25f,
                (lane, t) => curve - .9f + Speed * .8f * t + Spread(lane, t, 1.4f),
                t =>
                {
                    // Starts .9 before the curve and covers 4.2 * .8 * 1.25 = 4.2 metres. The
                    // eye's lead shrinks from .66 to .44, which brings the racers closer.
                    float at = curve - .9f + Speed * .8f * t;
                    return new(
                        course.Beside(2, at, .16f - .10f * t, .34f - .14f * Smooth(t / 1.25f), .66f - .22f * Smooth(t / 1.25f)),
                        course.Beside(2, at, 0, .01f),
                        46
                    );
                },
                (0, "OnPlaySE", CueRunning),
                (1.05f, "OnShake", ShakePass)
            ),
            // Up, a long moment, and down.
            new(
                "Jump",
                1.35f,
                (lane, t) => jump - .35f + Speed * .5f * t + Spread(lane, t, 2.2f) * .6f,
                t =>
                {
                    // At .98 seconds this is 2.1 * .98 - .35 = 1.71 metres past the start of the
                    // jump. The landing calls are set to that moment, so they need new times if
                    // the pace changes.
                    float at = jump - .35f + Speed * .5f * t;
                    return new(
                        course.Beside(2, at, .30f - .12f * t, .13f + .05f * t, .34f),
                        course.Beside(2, at, .01f, .03f),
                        46 - 6 * Smooth(t / .7f)
                    );
                },
                (.98f, "OnPlaySE", CueLanding),
                (.98f, "OnShake", ShakeLanding)
            ),
            // One of them pulls away, glowing, and all behind goes dark.
            new(
                "Lead",
                1.6f,
                (lane, t) => home + .1f + Speed * .75f * t + (lane == 2 ? .35f * Smooth(t / 1.2f) : -.12f * Smooth(t)),
                t =>
                {
                    // Repeats lane 2's way with its extra .35, so the camera keeps up with the
                    // leader; change both together. The other lanes fall back by .12.
                    float at = home + .1f + Speed * .75f * t + .35f * Smooth(t / 1.2f);
                    return new(course.Beside(2, at, .04f - .08f * t, .05f + .07f * t, .25f), course.Beside(2, at, 0, .024f), 46);
                },
                (0, "OnPlaySE", CueRunning),
                (0, "OnBloom", 1),
                (.05f, "OnAttachObjGroupFx", SparkGroup),
                (.1f, "OnStartClipFade", .25f),
                (.35f, PlayCutIn, null),
                (.35f, "OnPlaySE", CueCheer),
                (1.35f, "OnStopClipFade", .2f)
            ),
            // Home, under the lid.
            new(
                "Goal",
                1.9f,
                (lane, t) => end - 5.8f + Speed * t + (lane == 2 ? .24f : Spread(lane, t, .6f) - .1f),
                t =>
                {
                    // The camera halts 1.25 before the end, after 4.55 / 4.2 = 1.08 seconds, and
                    // the racers run on into the ball ahead of it.
                    float at = MathF.Min(end - 5.8f + Speed * t, end - 1.25f);
                    return new(
                        course.Beside(2, at, .05f * MathF.Cos(t * 1.6f), .15f + .06f * t, -.40f),
                        course.Beside(2, MathF.Min(at + 1.3f, end + .1f), 0, .06f + .1f * t),
                        54
                    );
                },
                (0, "OnPlaySE", CueRunning),
                (.9f, "OnBloom", 1),
                (1.78f, "OnPlaySE", CueLanding),
                (1.78f, "OnShake", ShakeLanding)
            ),
        ];
    }

    private static float Square(float x) => x * x;

    /// <summary>
    /// Flat at both ends, so moves start and stop without a jerk. Input outside 0..1 is held, so
    /// callers can pass t / duration for the whole cut.
    /// </summary>
    private static float Smooth(float x) =>
        x <= 0 ? 0
        : x >= 1 ? 1
        : x * x * (3 - 2 * x);

    public static AnimationClip Racers(FilmCourse course, FilmShot shot)
    {
        var curves = new List<AnimationCurve>();
        for (int lane = 1; lane <= 3; lane++)
        {
            // A for loop has a single variable for all its passes, so the lambda captures this
            // copy.
            int number = lane;
            curves.AddRange(Moves("Lane" + lane, shot.Length, t => course.At(number, shot.Way(number, t))));
        }
        return new AnimationClip
        {
            Name = shot.Name,
            Length = shot.Length,
            Curves = [.. curves],
        };
    }

    public static AnimationClip Camera(FilmShot shot)
    {
        var curves = Moves("eye", shot.Length, t =>
            {
                FilmView view = shot.View(t);
                var way = Vector3.Normalize(view.Target - view.Eye);
                // Turns +z towards the target. The pitch is negated because a positive turn about
                // x tips +z down: a way.Y of -.5 gives +30 degrees. No roll keeps the horizon
                // level.
                return (view.Eye, Quaternion.CreateFromYawPitchRoll(MathF.Atan2(way.X, way.Z), -MathF.Asin(way.Y), 0));
            })
            .ToList();
        // The same times as in Moves, so each lens key falls on a position key.
        float[] times = Times(shot.Length);
        // The lens is the depth of the node's scale.
        curves.Add(
            new AnimationCurve
            {
                Path = "eye",
                Property = "scale",
                Width = 3,
                Times = times,
                Values = [.. times.SelectMany(t => new[] { 1, 1, shot.View(t).Lens })],
            }
        );
        return new AnimationClip
        {
            Name = shot.Name,
            Length = shot.Length,
            Curves = [.. curves],
        };
    }

    /// <summary>Which cut-in comes depends on the place: the better the draw, the grander both.</summary>
    public static AnimationClip Calls(FilmShot shot, int place) =>
        new()
        {
            Name = shot.Name,
            Length = shot.Length,
            Events =
            [
                .. shot.Calls.Select(c => new AnimationEvent
                {
                    Time = c.Time,
                    Method = c.Call,
                    Argument = c.Call == PlayCutIn ? CutIns + place : c.Value,
                }),
            ],
        };

    private static float[] Times(float length)
    {
        // Rounds up and then spreads the keys evenly, so the last falls on the end: 1.25 seconds
        // make 37.5, so 38 steps and 39 keys. The length must be above 0, as steps is a divisor.
        int steps = (int)MathF.Ceiling(length * FramesASecond);
        return [.. Enumerable.Range(0, steps + 1).Select(i => length * i / steps)];
    }

    private static IEnumerable<AnimationCurve> Moves(string path, float length, Func<float, (Vector3 Place, Quaternion Turn)> at)
    {
        float[] times = Times(length);
        (Vector3 Place, Quaternion Turn)[] keys = times.Select(at).ToArray();
        // A quaternion and its negative are the same turn, but blending between keys of opposite
        // sign takes the long way round. Going in order matters, as each key is compared with a
        // neighbour that has already been settled.
        for (int i = 1; i < keys.Length; i++)
            if (Quaternion.Dot(keys[i].Turn, keys[i - 1].Turn) < 0)
                keys[i].Turn = -keys[i].Turn;
        yield return new AnimationCurve
        {
            Path = path,
            Property = "position",
            Width = 3,
            Times = times,
            Values = [.. keys.SelectMany(k => new[] { k.Place.X, k.Place.Y, k.Place.Z })],
        };
        yield return new AnimationCurve
        {
            Path = path,
            Property = "rotation",
            Width = 4,
            Times = times,
            Values = [.. keys.SelectMany(k => new[] { k.Turn.X, k.Turn.Y, k.Turn.Z, k.Turn.W })],
        };
    }
}
