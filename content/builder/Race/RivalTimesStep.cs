/*
 * Makes one piece of work per course of the catalogue. Each piece gathers the rivals of the
 * course's stages and its guests, runs their machines at rising levels in one shared CourseTrial,
 * and hands a JSON list of RivalTimes to the server's content. A rival's times end at the first
 * level that fails too often.
 */
using System.Text.Json;
using Tavrin.Racing;

namespace Tavrin.Content.Race;

/// <summary>How fast the catalogue's rivals are on each course: they run it here, so that the server finds who fits a player.</summary>
internal sealed class RivalTimesStep : Step
{
    /// <summary>By course, who races there beside the rivals of its own stages.</summary>
    private const string Guests = "content/race/guests.json";
    /// <summary>
    /// Levels are tried from 1 to 32, each with 60 runs, so LeastFinished asks for 54 finished
    /// runs.
    /// </summary>
    private const int Levels = 32,
        Runs = 60;

    /// <summary>Share of the runs that have to reach the goal.</summary>
    private const double LeastFinished = 0.9;

    public override string Name => "rival times";
    public override IReadOnlyList<string> Code => [.. base.Code, .. RaceModel.Code];

    public override IEnumerable<Piece> Pieces(Inputs inputs) =>
        RaceCatalogue.Default.Courses.Values.Select(static course => new Piece(
            $"{course.CourseId}",
            build => Write(build, course),
            Given: ""
        ));

    private static void Write(PieceBuild build, CatalogueCourse course)
    {
        Dictionary<int, int[][]> guests = JsonSerializer.Deserialize<Dictionary<int, int[][]>>(build.Text(Guests))!;
        RaceCatalogue catalogue = RaceCatalogue.Default;
        Track track = course.Track;
        CourseTrial trial = new(catalogue, track, course.Laps);
        // A guest is a pair of stage id and index in that stage's rivals, the same form as the
        // course's own. Both must exist in the catalogue, since TimesOf looks them up. A course
        // without an entry has no guests.
        IEnumerable<(int Stage, int Rival)> rivals = catalogue
            .Stages.Values.Where(stage => stage.CourseId == course.CourseId)
            .SelectMany(static stage => stage.Rivals.Select((_, rival) => (stage.StageId, rival)))
            .Concat(guests.GetValueOrDefault(course.CourseId, []).Select(static guest => (guest[0], guest[1])));
        // The query is lazy, so the trials run here, while the list is serialized.
        build.Server(RivalTimes.FileOf(course.CourseId), JsonSerializer.SerializeToUtf8Bytes(rivals.Select(TimesOf)));

        // TakeWhile stops at the first level below the share, even if a higher one would pass. So
        // the time at index i belongs to level i + 1.
        RivalTimes TimesOf((int Stage, int Rival) rival) =>
            new(
                rival.Stage,
                rival.Rival,
                [
                    .. Enumerable
                        .Range(1, Levels)
                        .Select(level =>
                            MachineBuild.OfRival(
                                catalogue,
                                catalogue.Stages[rival.Stage].Rivals[rival.Rival].Machine,
                                level: level,
                                jumpCourse: track.HasJump
                            )
                        )
                        .Select(machine => trial.Run(machine, Runs))
                        .TakeWhile(static result => result.Finished >= LeastFinished)
                        .Select(static result => Math.Round(result.Seconds, 2)),
                ]
            );
    }
}
