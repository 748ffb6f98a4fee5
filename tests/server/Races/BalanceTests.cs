/*
 * Races simulated machines on the catalogue's courses and checks the balance between builds, kits,
 * prizes and rivals. A player's build goes through Values, from which Physics makes the machine
 * for a CourseTrial and Score makes its number. Search climbs from a kit to a good build for one
 * course, and Fits refuses what breaks the mounting rules. Nothing here writes to the shared
 * catalogue, and the parallel searches rely on that.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;

namespace Tavrin.Tests.Server.Races;

/// <summary>No machine is the best everywhere, so there is always something to tune.</summary>
public class BalanceTests
{
    private const int Runs = 12;

    private static readonly RaceCatalogue s_catalogue = RaceCatalogue.Default;
    private static readonly int[] s_required = [1, 2, 3, 10, 20, 21, 22, 23];

    /// <summary>
    /// The build found for each course is run again on every course, and the lowest cost takes that
    /// course. CountBy lists just the builds that won somewhere, so 7 is the bound that matters.
    /// </summary>
    [Fact]
    public void No_build_wins_on_more_than_seven_of_twelve_courses()
    {
        CourseTrial[] courses = [.. s_catalogue.Courses.Values.Select(course => new CourseTrial(s_catalogue, course.Track, course.Laps))];
        var builds = new MachineSheet[courses.Length];
        Parallel.For(0, courses.Length, i => builds[i] = Search(courses[i]));
        IEnumerable<KeyValuePair<int, int>> wins = courses
            .Select(course => Enumerable.Range(0, builds.Length).MinBy(build => course.Run(Physics(builds[build]), Runs).Cost))
            .CountBy(build => build);
        Assert.All(wins, won => Assert.InRange(won.Value, 1, 7));
    }

    /// <summary>A lesson asks every new player to mount the pair, and the next race is on the same course: he shall see that it helped.</summary>
    [Fact]
    public async Task The_first_prize_makes_every_kit_faster_and_its_score_higher()
    {
        await using TestServer server = await TestServer.StartAsync();
        int prize = server.Server.Masters.Rows<RaceWorldStageLevelMaster>()[0].rewardList[0].itemId,
            roller = server.Server.Masters.All<ItemUnopenedContentsMaster>(prize).First().contentsItemId;
        CatalogueCourse loop = s_catalogue.Courses[1001];
        CourseTrial trial = new(s_catalogue, loop.Track, loop.Laps);
        const double seen = 0.1;
        foreach (CatalogueKit kit in s_catalogue.Kits)
        {
            // The roller goes on at those of its positions where the kit already has a part; the
            // others are left out.
            MachineSheet mounted = kit.Machine.With([
                .. s_catalogue.Parts[roller].Positions.Where(kit.Machine.Parts.ToDictionary().ContainsKey).Select(place => (place, roller)),
            ]);
            // The lower bound of 1 keeps a zero or negative time from passing as a fast one. A kit
            // that takes 30.0 s must come down to 29.9 s.
            Assert.InRange(trial.Run(Physics(mounted), 100).Seconds, 1, trial.Run(Physics(kit.Machine), 100).Seconds - seen);
            Assert.InRange(Score(mounted), Score(kit.Machine) + 1, int.MaxValue);
        }
    }

    /// <summary>It stands beside every stage of the story, and the player's own score beside it turns green.</summary>
    [Fact]
    public async Task With_the_score_to_win_most_machines_are_as_fast_as_the_fastest_rival()
    {
        const int little = 150;
        await using TestServer server = await TestServer.StartAsync();
        List<MachineSheet> machines = [.. s_catalogue.Stages.Values.SelectMany(stage => stage.Rivals).Select(rival => rival.Machine)];
        List<double> faster = [];
        foreach (CatalogueStage stage in s_catalogue.Stages.Values)
        {
            CatalogueCourse course = s_catalogue.Courses[stage.CourseId];
            CourseTrial trial = new(s_catalogue, course.Track, course.Laps);
            int score = server.Server.World.Level(stage.StageId, 1)!.totalEvaluation;
            double fastest = server
                .Server.World.Rivals(server.Server.Rivals, stage.StageId, 1, racerLevel: 1)
                .Min(rival => Seconds(s_catalogue.Stages[rival.StageId].Rivals[rival.Rival].Machine, rival.Level));
            // Ones and zeros from all stages go into one list, so its average is the share of
            // machines that keep up. A score of 1000 lets in machines from 1000 to 1149.
            faster.AddRange(
                machines
                    .Where(machine => Score(machine) >= score && Score(machine) < score + little)
                    .Select(machine => Seconds(machine, 1) <= fastest ? 1.0 : 0)
            );

            // Without a positive time the machine counts as slowest, not as fastest.
            double Seconds(MachineSheet machine, double level) =>
                trial.Run(MachineBuild.OfRival(s_catalogue, machine, level: level, jumpCourse: course.Track.HasJump), Runs)
                    is { Seconds: > 0 } run
                    ? run.Seconds
                    : double.MaxValue;
        }
        Assert.InRange(faster.Average(), 0.55, 0.95);
    }

    /// <summary>From a kit, one part after the other as long as that makes it faster there.</summary>
    private static MachineSheet Search(CourseTrial course)
    {
        MachineSheet best = s_catalogue.Kits[0].Machine;
        double cost = course.Run(Physics(best), Runs).Cost;
        double glance = course.Glance(Physics(best));
        for (bool better = true; better; )
        {
            better = false;
            // Candidates are each part at each of its positions, then 0 for each occupied
            // position. ToList fixes them for the whole pass, while best may change within it.
            foreach (
                (int position, int part) in s_catalogue
                    .Parts.Values.SelectMany(part => part.Positions, (part, position) => (position, part.ItemId))
                    .Concat(best.Parts.Select(part => (part.Key, 0)))
                    .ToList()
            )
            {
                MachineSheet changed = best.With((position, part));
                if (!Fits(changed))
                    continue;
                MachinePhysics machine = Physics(changed);
                // Glance comes first and spares the full run for a machine that already looks
                // worse. The gain must exceed 0.01: from a cost of 20, a build at 19.995 is
                // refused. Since an accepted step must lower the cost, no build comes back and the
                // search ends.
                if (course.Glance(machine) > glance || course.Run(machine, Runs).Cost is var now && now >= cost - 0.01)
                    continue;
                best = changed;
                cost = now;
                glance = course.Glance(machine);
                better = true;
            }
        }
        return best;
    }

    /// <summary>
    /// The required positions are checked first, so parts[1] exists when the chassis is compared.
    /// Two accessories may not share a kind, which is the item number divided by SUB_CATEGORY_BASE.
    /// </summary>
    private static bool Fits(MachineSheet build)
    {
        var parts = build.Parts.ToDictionary();
        return s_required.All(parts.ContainsKey)
            && parts.Keys.All(position =>
                (!s_catalogue.PlateCarries.TryGetValue(position, out int plate) || parts.ContainsKey(plate))
                && (!s_catalogue.ChassisOpens.TryGetValue(position, out int chassis) || parts[1] == chassis)
            )
            && parts.Where(part => MachinePositions.IsAccessoryPosition(part.Key)).Select(part => part.Value / ItemID.SUB_CATEGORY_BASE)
                is var kinds
            && kinds.Distinct().Count() == kinds.Count();
    }

    private static MachinePhysics Physics(MachineSheet build) => MachineBuild.OfPlayer(s_catalogue, Values(build));

    private static int Score(MachineSheet build) => MachineValues.Score(RaceTables.Default, Values(build));

    /// <summary>
    /// Physics and Score both start here, so time and score speak of the same machine. The lookup
    /// answers null throughout, and each build gets the same cells.
    /// </summary>
    private static List<MachineValue> Values(MachineSheet build) =>
        MachineValues.OfParts(RaceTables.Default, MachineBuild.Settings(build), _ => null, [MachineBuild.StandardCells]);
}
