/*
 * Checks the race model directly, without a server. Lay turns a course of the catalogue into a
 * track and its laps, Drive sends one machine over it alone, and Race.Run lets a whole field race.
 * Finishers repeats Drive with a hundred fixed seeds, so its count reads as a percentage and comes
 * out the same each time. The expected numbers belong to the balance of the model, and a change to
 * its constants, parts or courses can move them.
 */
namespace Tavrin.Tests.Server.Races;

/// <summary>Holds the race model to the results it was balanced with.</summary>
public class RaceModelTests
{
    private static readonly RaceCatalogue Catalogue = RaceCatalogue.Default;

    /// <summary>
    /// A seed of -1 means without luck. slope is the time of the first passage and end that of the
    /// last. lapOrRecords depends on the reason: for 0 it is the time of the first lap, otherwise
    /// the number of passages until the machine was out. The first row thus expects 401, 6448 and
    /// 17763, the row of C a retirement with 101 after 50 passages.
    /// </summary>
    [Theory]
    [InlineData("A", 1001, 2, -1, 401, 6448, 17763, 0)]
    [InlineData("A", 1004, 2, -1, 401, 7394, 20713, 0)]
    [InlineData("A", 1007, 2, -1, 401, 6111, 27239, 0)]
    [InlineData("A", 1010, 2, -1, 401, 7432, 33847, 0)]
    [InlineData("A", 1012, 2, -1, 401, 10583, 30863, 0)]
    [InlineData("B", 1010, 1, -1, 409, 7457, 33884, 0)]
    [InlineData("C", 1001, 1, -1, 388, 50, 7709, 101)]
    [InlineData("D", 1001, 2, -1, 414, 5788, 15484, 0)]
    [InlineData("E", 1009, 2, -1, 429, 7994, 22095, 0)]
    [InlineData("F", 1012, 2, -1, 406, 9603, 27438, 0)]
    [InlineData("H", 1012, 2, -1, 405, 9297, 26339, 0)]
    [InlineData("G", 1014, 2, 12, 423, 22, 4739, 103)]
    [InlineData("G", 1011, 2, -1, 423, 6614, 28946, 0)]
    [InlineData("A", 1001, 2, 1, 403, 6550, 18066, 0)]
    [InlineData("A", 1001, 3, 2, 400, 6549, 17620, 0)]
    [InlineData("A", 1001, 1, 3, 400, 6575, 17760, 0)]
    [InlineData("D", 1011, 5, 1, 413, 94, 17181, 104)]
    public void Keeps_its_reference_results(
        string machine,
        int courseId,
        int lane,
        int seed,
        int slope,
        int lapOrRecords,
        int end,
        int reason
    )
    {
        (Track? track, int laps) = Lay(courseId);
        LaneRun run = Drive(Catalogue.TestMachines[machine], courseId, lane, seed < 0 ? Luck.Off : Luck.OfLane((ulong)seed, lane));

        // Runs with luck get the wider margin: a slope of 403 may come out between 388 and 418,
        // one without luck only within 5 of its value.
        int tolerance = seed < 0 ? 5 : 15;
        Assert.Equal(reason, run.Reason);
        Assert.InRange(run.Passages[0].Time, slope - tolerance, slope + tolerance);
        Assert.InRange(run.LastTime, end - tolerance, end + tolerance);
        if (reason != 0)
        {
            Assert.Equal(lapOrRecords, run.Passages.Count);
        }
        else
        {
            // The slope adds one passage before the first piece. With 20 pieces and 3 laps there
            // are 61 passages, and the first lap ends at index 20.
            Assert.Equal(1 + track.Pieces.Length * laps, run.Passages.Count);
            Assert.InRange(run.Passages[track.Pieces.Length].Time, lapOrRecords - tolerance, lapOrRecords + tolerance);
        }
    }

    [Fact]
    public void Same_seed_gives_the_same_race()
    {
        // Each call races the field anew, so passages are compared by their values, over all five
        // lanes. For another seed it is enough that the first lane differs.
        Assert.Equal(Field(7).SelectMany(run => run.Passages), Field(7).SelectMany(run => run.Passages));
        Assert.NotEqual(Field(7)[0].Passages, Field(8)[0].Passages);
    }

    [Fact]
    public void Every_kit_finishes_the_first_courses()
    {
        foreach (CatalogueKit kit in Catalogue.Kits)
        {
            // At least 90 of the 100 seeded runs must reach the goal. The courses below are harder
            // and ask for 70.
            for (int course = 1001; course <= 1006; course++)
                Assert.InRange(Finishers(kit.Machine, course), 90, 100);
            // Seasons ask everybody to come over these bridges.
            foreach (int course in new[] { 1007, 1010, 1011 })
                Assert.InRange(Finishers(kit.Machine, course), 70, 100);
        }
    }

    /// <summary>All courses with a fan: whoever flies there is lifted, lands, and mostly reaches the goal.</summary>
    [Fact]
    public void Kits_fly_over_a_fan_and_land()
    {
        foreach (int course in new[] { 1013, 1014, 1015 })
        {
            Assert.All(Catalogue.Kits, kit => Assert.InRange(Finishers(kit.Machine, course), 90, 100));
            LaneRun run = Drive(Catalogue.Kits[0].Machine, course, 1, Luck.Off);
            var lifted = run.Passages.Where(passage => (passage.Status & SectionStatus.Updraft) != 0).ToList();
            // Counts landings among the lifted passages only. One for each lap means that the
            // machine came down from the fan every time round.
            Assert.Equal(Catalogue.Courses[course].Laps, lifted.Count(passage => (passage.Status & SectionStatus.Landing) != 0));
            Assert.All(lifted, passage => Assert.NotEqual(0, passage.Status & SectionStatus.InAir));
        }
    }

    /// <summary>
    /// The same machine fails in all hundred runs and finishes in all of them once three parts are
    /// set. It must also stay fast: beside the 17763 of machine A on this lane, the held one ends
    /// at about 15000 to 15800.
    /// </summary>
    [Fact]
    public void Hold_is_the_remedy_for_a_motor_that_is_too_fast()
    {
        MachineSheet wild = Catalogue.TestMachines["C"];
        Assert.Equal(0, Finishers(wild, 1001));

        MachineSheet held = wild.With((150, 15300600), (151, 15300600), (154, 15300600));
        Assert.Equal(100, Finishers(held, 1001));
        int gain = Drive(Catalogue.TestMachines["A"], 1001, 2, Luck.Off).LastTime - Drive(held, 1001, 2, Luck.Off).LastTime;
        Assert.InRange(gain, 2000, 2800);
    }

    [Fact]
    public void Caught_machine_is_taken_out_where_it_was_caught()
    {
        (Track? track, int laps) = Lay(1001);
        // Hardly any pull: it is lapped on a course of three lanes where all the others run each lane once.
        var slow = new MachinePhysics(
            name =>
                name switch
                {
                    "weight" => 1800,
                    "motorRpm" => 3000,
                    "motorTorque" => 200,
                    "tireSize" => 26000,
                    "gearRatio" => 5000,
                    "batteryPower" => 1000,
                    "batteryCapacity" => 1000,
                    "tireGripAcc" => 900,
                    "tireGrip" => 700,
                    "landingSpeedMax" => 2000,
                    "tread" => 60000,
                    _ => 0,
                },
            Catalogue.Constants
        );
        MachinePhysics fast = MachineBuild.OfRival(Catalogue, Catalogue.TestMachines["D"]);
        LaneRun[] runs = Race.Run(track, laps, Catalogue.Constants, 3, [new(slow, 1), new(fast, 2), new(fast, 3)]);

        Passage last = runs[0].Passages[^1];
        Assert.Equal(RetireReason.Lapped, runs[0].Reason);
        Assert.Equal(5, last.Status);
        // The index a chaser has reached when it is exactly one lap ahead. If the slow machine
        // went out at index 30 on a lap of 20 pieces, that is index 50.
        int ahead = runs[0].Passages.Count - 1 + track.Pieces.Length;
        // Being a lap ahead is not enough: the chaser must have been there in the same lane and no
        // later. The count is checked first, as it guards the index.
        Assert.Contains(runs.Skip(1), chaser =>
            chaser.Passages.Count > ahead && chaser.Passages[ahead].Lane == last.Lane && chaser.Passages[ahead].Time <= last.Time
        );
        Assert.All(runs.Skip(1), run => Assert.True(run.HasFinished));
    }

    /// <summary>
    /// Five equal machines in five lanes, so what differs between two calls comes from the seed
    /// alone.
    /// </summary>
    private static LaneRun[] Field(ulong seed)
    {
        (Track? track, int laps) = Lay(1010);
        return Race.Run(
            track,
            laps,
            Catalogue.Constants,
            seed,
            [.. Enumerable.Range(1, 5).Select(lane => new Racer(MachineBuild.OfRival(Catalogue, Catalogue.TestMachines["B"]), lane))]
        );
    }

    /// <summary>
    /// Seeds also spread the runs over the lanes: with three lanes, seeds 1, 2 and 3 start in lanes
    /// 2, 3 and 1. The luck is drawn for lane 1 throughout, so it depends on the seed only.
    /// </summary>
    private static int Finishers(MachineSheet machine, int courseId) =>
        Enumerable
            .Range(1, 100)
            .Count(seed => Drive(machine, courseId, 1 + seed % Catalogue.Courses[courseId].Lanes, Luck.OfLane((ulong)seed, 1)).HasFinished);

    /// <summary>
    /// A course that cannot be laid fails the test with the problem reported by TryLay, instead of
    /// a null track later on.
    /// </summary>
    private static (Track Track, int Laps) Lay(int courseId)
    {
        CatalogueCourse course = Catalogue.Courses[courseId];
        return (Track.TryLay(Catalogue, course.Sections, out string? problem) ?? throw new InvalidDataException(problem), course.Laps);
    }

    /// <summary>
    /// Lays the track anew and starts at time 0 with no other machine about, so nobody can be
    /// lapped here.
    /// </summary>
    private static LaneRun Drive(MachineSheet machine, int courseId, int lane, Luck luck)
    {
        (Track? track, int laps) = Lay(courseId);
        return MachineRun.Compute(track, laps, MachineBuild.OfRival(Catalogue, machine), Catalogue.Constants, lane, startMsec: 0, luck);
    }
}
