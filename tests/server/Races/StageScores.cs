/*
 * Simulates races to work out new values for the totalEvaluation column of the World stage table.
 * MachinesAsync builds one pool of scored machines, and Times drives these and each level's rivals
 * over the stage's course. Share then compares each machine with the fastest rival, and ScoreToWin
 * picks the score that goes into the row. The table is read at the start and written once after
 * the last stage, so an exception on the way leaves it as it was.
 */
using System.Globalization;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Server.Playing;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

/// <summary>Works out the score that stands beside the World's stages: with it players win there in three of four races.</summary>
public class StageScores
{
    /// <summary>
    /// Held against the mean Share of a window of Alike machines, not against one machine's own.
    /// </summary>
    private const double Won = 0.75;

    /// <summary>Nobody goes on with a machine that leaves the track more often.</summary>
    private const double Stays = 0.8;

    private const int Days = 7,
        Accounts = 2;

    /// <summary>So many of about the same score tell how often it wins.</summary>
    private const int Alike = 20;

    /// <summary>
    /// Share compares each own time with each rival time: 20 × 60 = 1200 pairs for a machine at one
    /// level.
    /// </summary>
    private const int Runs = 20,
        RivalRuns = 60;

    /// <summary>tools/scores runs it. Stages without a score stay without one: their rivals are as strong as the player's level.</summary>
    [Fact(Explicit = true)]
    public async Task Write_the_scores_to_win()
    {
        string file = Path.Combine(TestServer.Content, "../../content/tables/master/RaceWorldStageLevelMaster.tsv");
        // Stage ids parted by commas and compared as text, so without spaces. Unset or empty means
        // all stages.
        string[] only = (Environment.GetEnvironmentVariable("SCORES_ONLY") ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries);
        // Scores are changed in these very arrays, so the header and the rows passed over are
        // written back in their old order.
        string[][] rows = [.. (await File.ReadAllLinesAsync(file)).Select(line => line.Split('\t'))];
        int stageAt = Array.IndexOf(rows[0], nameof(RaceWorldStageLevelMaster.raceWorldStageId)),
            levelAt = Array.IndexOf(rows[0], nameof(RaceWorldStageLevelMaster.level)),
            scoreAt = Array.IndexOf(rows[0], nameof(RaceWorldStageLevelMaster.totalEvaluation));

        List<(int Score, MachinePhysics Physics)> machines = await MachinesAsync();
        await using TestServer server = await TestServer.StartAsync();
        WorldRaces world = server.Server.Groups.OfType<WorldRaces>().Single();
        foreach (
            IGrouping<string, string[]> levels in rows.Skip(1)
                .Where(row => row[scoreAt] != "0" && (only.Length == 0 || only.Contains(row[stageAt])))
                .GroupBy(row => row[stageAt])
        )
        {
            RaceWorldStageMaster stage = server.Server.World.Stage(int.Parse(levels.Key, CultureInfo.InvariantCulture))!;
            CatalogueCourse course = RaceCatalogue.Default.Courses[stage.raceCourseId];
            // Driven once per stage, as the times serve all its levels. A machine needs 0.8 × 20 =
            // 16 finishes to stay. AsOrdered keeps the pool sorted by score, which ScoreToWin
            // relies on.
            List<(int Score, double[] Times)> driven =
            [
                .. machines
                    .AsParallel()
                    .AsOrdered()
                    .Select(machine => (machine.Score, Times: Times(course, machine.Physics, Runs, PlayedPlayer.Reaction)))
                    .Where(machine => machine.Times.Count(double.IsFinite) >= Stays * Runs),
            ];
            // Carried from row to row, so a later level never asks for less than an earlier one:
            // 1200 followed by 1150 gives 1200 twice.
            int score = 0;
            List<string> kept = [];
            // Joined before the loop below overwrites these cells.
            string before = string.Join(' ', levels.Select(row => row[scoreAt]));
            // The luck offset of 61 for each rival keeps their seeds apart. As 60 divides by
            // three, it also shifts lanes: on three lanes, run 0 puts rivals 0, 1 and 2 on lanes
            // 1, 2 and 3.
            foreach (string[] row in levels)
            {
                // The first of them has to be beaten. Each has a lane and luck of its own, and starts as he usually does.
                List<double[]> rivals =
                [
                    .. world
                        .Rivals(stage, int.Parse(row[levelAt], CultureInfo.InvariantCulture), racerLevel: 1, ease: 0)
                        .Select(
                            (rival, i) =>
                                Times(
                                    course,
                                    rival.Physics,
                                    RivalRuns,
                                    (rival.Reaction.Min + rival.Reaction.Max) / 2,
                                    luck: i * (RivalRuns + 1)
                                )
                        ),
                ];
                // The fastest rival of each run. It is infinite if they all left the track, and
                // then any finish beats it.
                double[] first = [.. Enumerable.Range(0, RivalRuns).Select(run => rivals.Min(times => times[run]))];
                int? enough = ScoreToWin([.. driven.Select(machine => (machine.Score, Share(machine.Times, first)))]);
                if (enough is null)
                    kept.Add(row[levelAt]);
                // An old score that is kept is still raised to that of the level before.
                score = Math.Max(score, enough ?? int.Parse(row[scoreAt], CultureInfo.InvariantCulture));
                row[scoreAt] = score.ToString(CultureInfo.InvariantCulture);
            }
            Console.WriteLine(
                $"{levels.Key} {course.Name}\n  before {before}\n  now    {string.Join(' ', levels.Select(row => row[scoreAt]))}"
            );
            if (kept.Count > 0)
                Console.WriteLine($"  no machine tried here wins often enough, the old score stays: level {string.Join(", ", kept)}");
        }
        await File.WriteAllLinesAsync(file, rows.Select(row => string.Join('\t', row)));
    }

    /// <summary>What beginners drive after each of their first days, and the same machines with less and with more in them.</summary>
    private static async Task<List<(int Score, MachinePhysics Physics)>> MachinesAsync()
    {
        const int least = -10,
            most = 14,
            step = 2;
        int[] days = [.. Enumerable.Range(1, Days)];
        List<Standing>[][] players = await Task.WhenAll(
            new[] { PlayerKind.Beginner, PlayerKind.Sober }.Select(kind => Weeks.PlayAsync(TestServer.Content, kind, Accounts, days))
        );
        List<(int, MachinePhysics)> machines = [];
        foreach (Standing standing in players.SelectMany(kind => kind).SelectMany(player => player))
        {
            // Thirteen variants of each standing, from -10 to 14; at 0 the machine is as the
            // player had it.
            for (int levels = least; levels <= most; levels += step)
            {
                // With a rate of 50, 14 levels multiply a value by 1 + 700 / 10000 = 1.07. A
                // parameter without a rate stays unchanged.
                List<MachineValue> values =
                [
                    .. standing.Machine.Select(value => new MachineValue(
                        value.Unit,
                        value.Total
                            * (1 + levels * RaceCatalogue.Default.Levels.BpPerLevel.GetValueOrDefault(value.Unit.raceParam) / 10000f),
                        correction: 0
                    )),
                ];
                machines.Add((MachineValues.Score(RaceTables.Default, values), MachineBuild.OfPlayer(RaceCatalogue.Default, values)));
            }
        }
        return [.. machines.OrderBy(machine => machine.Item1)];
    }

    /// <summary>From the start signal on; who leaves the track comes after everybody.</summary>
    private static double[] Times(CatalogueCourse course, MachinePhysics machine, int runs, int reaction, int luck = 0) =>
        [
            .. Enumerable
                .Range(luck, runs)
                .Select(run =>
                {
                    int lane = 1 + run % course.Track.Lanes;
                    // The seed depends on run and lane alone, so all tried machines meet the same
                    // luck and differ only by their build.
                    LaneRun driven = MachineRun.Compute(
                        course.Track,
                        course.Laps,
                        machine,
                        RaceCatalogue.Default.Constants,
                        lane,
                        startMsec: 0,
                        Luck.OfLane((ulong)run + 1, lane)
                    );
                    return driven.HasFinished ? driven.LastTime + reaction : double.PositiveInfinity;
                }),
        ];

    /// <summary>
    /// Equal times don't count as won. Own times 10 and 12 against 11 and 13 win 2 and 1 of two:
    /// 0.75.
    /// </summary>
    private static double Share(double[] own, double[] first) => own.Average(time => first.Average(other => time < other ? 1.0 : 0));

    /// <summary>The least score that wins often enough, if one does.</summary>
    private static int? ScoreToWin(List<(int Score, double Won)> machines)
    {
        const int round = 10;
        // Slides a window of 20 neighbours up the sorted list. With fewer than 20 machines it
        // never runs, and the answer is null.
        for (int from = 0; from + Alike <= machines.Count; from++)
        {
            // The window's lowest score is returned, rounded down to tens: 1237 becomes 1230.
            if (machines.Skip(from).Take(Alike).Average(machine => machine.Won) >= Won)
                return machines[from].Score / round * round; // it suffices itself
        }
        return null;
    }
}
