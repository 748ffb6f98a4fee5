/*
 * Runs races through RaceRecorder with fixed seeds and tests the records that come out, along with
 * the track, score and ranking rules around them. A racing test builds a Course and its Starters
 * and hands them to Run, which puts them into a RacePlan with the first starter as the own
 * machine. Check then walks a finished record and gives back the status bits it met, while the
 * tests of single skills and parts look for their own bits. The catalogue is shared by the tests,
 * so a change made to it in one would reach the others.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Server.Races;

/// <summary>Holds race records to what the playback needs of them.</summary>
public class RaceRecordTests
{
    private static readonly RaceCatalogue Catalogue = RaceCatalogue.Default;

    [Fact]
    public void Records_of_any_machine_on_any_course_can_be_played()
    {
        // One generator feeds machines, lanes and seeds in turn, so an added, dropped or reordered
        // draw changes the races after it and may change which bits turn up below.
        var random = new Random(20);
        long seen = 0L;
        foreach (CatalogueCourse course in Catalogue.Courses.Values)
        {
            for (int i = 0; i < 100; i++)
            {
                int level = i % 3 == 0 ? 10 : 1;
                Starter[] starters = [.. Enumerable.Range(0, course.Lanes).Select(n => RandomStarter(n, random, level))];
                // The upper bound of Next is exclusive, so with 5 lanes the lane asked for is 0 to
                // 5. Check compares with race.OwnLane and not with this number.
                ComputedRace race = Run(
                    new Course { courseId = course.CourseId, sectionList = Sections(course.Sections) },
                    course.Laps,
                    starters,
                    random.Next(0, course.Lanes + 1),
                    (ulong)random.NextInt64()
                );
                // The gathered bits must match exactly, so a new bit fails the test just as a
                // missing one does. 0x40000, for example, isn't in the expected sum.
                seen |= Check(race, course.Laps);
            }
        }
        // All that the model knows must have happened, or the check above has seen little.
        Assert.Equal(0xC0F985, seen);
    }

    /// <summary>
    /// Eight entries become twelve single pieces: four plain ones and four groups of two, 4 + 4 *
    /// 2. The course handed in must keep its eight.
    /// </summary>
    [Fact]
    public void Players_courses_are_raced_in_single_pieces()
    {
        // Corner by corner a closed ring: the second entry of each pair is a group of two.
        List<CourseSection> ring = Sections([
            new(30110199, 0),
            new(30160100, 0),
            new(30110100, 0),
            new(30160100, 0),
            new(30110100, 0),
            new(30160100, 0),
            new(30110100, 0),
            new(30160100, 0),
        ]);
        // Accessory 99 lies beyond the twelve pieces and must be dropped. The camera's [1, 3]
        // counts entries from 0: the groups at 1 and 3 fill pieces 1-2 and 4-5, so the range
        // becomes [1, 5].
        var course = new Course
        {
            sectionList = ring,
            accessoryList = [new() { index = 3, itemId = 30300100 }, new() { index = 99 }],
            cameraList = [new() { influence = [1, 3] }],
        };
        Assert.True(Track.TryLay(Catalogue, course, out _)!.IsClosed);

        ComputedRace race = Run(course, 3, [RandomStarter(0, new Random(3), 1)], 1, 5);
        Check(race, 3);
        Assert.Equal(12, race.Record.courseData!.sectionList.Count);
        Assert.Equal(3, Assert.Single(race.Record.courseData.accessoryList).index); // counted in single pieces from the first
        Assert.Equal([1, 5], race.Record.courseData.cameraList[0].influence);
        Assert.Equal(8, course.sectionList.Count);
    }

    [Fact]
    public void Awakened_skills_work_where_they_awake()
    {
        const int lastLapSpeed = 301;
        var course = new Course { sectionList = Sections(Catalogue.Courses[1001].Sections) };
        // Both races read this one list through the local function and use the same seed, so the
        // skill must go in after the first race. Set earlier, it would leave nothing to compare
        // with.
        List<MachinePartsSetting> settings = MachineBuild.Settings(Catalogue.Kits[0].Machine);
        ComputedRace usual = Drive();
        settings.First(setting => setting.positionId == 3).parts!.awakeningSkillList = [new() { skillId = lastLapSpeed, skillLevel = 10 }];
        ComputedRace awakened = Drive();

        // A full record holds one passage at the start and one for each piece of each lap. With 10
        // pieces, 1 + 2 * 10 = 21 passages cover two laps, and index 20 is the moment the third
        // begins.
        int lastLap = 1 + 2 * usual.Record.courseData!.sectionList.Count;
        List<SectionRecord>? before = usual.Record.raceRecordList[0].sectionRecordList;
        List<SectionRecord>? after = awakened.Record.raceRecordList[0].sectionRecordList;
        Assert.Equal(
            before.Take(lastLap).Select(passage => passage.passageTime),
            after.Take(lastLap).Select(passage => passage.passageTime)
        );
        Assert.True(after[^1].passageTime < before[^1].passageTime - 50);
        Assert.Equal([lastLapSpeed], awakened.Record.raceRecordList[0].skillList);
        // The bit stands on one passage only, and the activation read back from the record must
        // carry the time at which the last lap begins.
        Assert.Equal(1, after.Count(passage => (passage.status & 0x40000) != 0));
        AwakeningSkillActivation activation = Assert.Single(RaceRecorder.Awakenings(awakened.Record, awakened.OwnLane));
        Assert.Equal((lastLapSpeed, 1, after[lastLap - 1].passageTime), (activation.id, activation.count, activation.time));

        ComputedRace Drive() =>
            Run(
                course,
                3,
                [
                    new Starter(
                        new Machine { machinePartsSettingList = settings },
                        Name: "",
                        MachineBuild.OfPlayer(
                            Catalogue,
                            MachineValues.Of(RaceTables.Default, settings, _ => null, [MachineBuild.StandardCells]),
                            settings
                        )
                    ),
                ],
                1,
                1
            );
    }

    [Fact]
    public void A_laser_part_glows_while_its_skill_works_and_awakes_once_a_lap()
    {
        const int roller = 150,
            lumenRing = 15300900,
            ironGrip = 801;
        CatalogueCourse catalogueCourse = Catalogue.Courses[1001];
        // The part is put at position 150 before the settings are made, so that First finds a
        // setting there to carry the skill; it would throw otherwise.
        List<MachinePartsSetting> settings = MachineBuild.Settings(Catalogue.Kits[0].Machine.With((roller, lumenRing)));
        settings.First(setting => setting.positionId == roller).parts!.awakeningSkillList = [new() { skillId = ironGrip, skillLevel = 1 }];
        ComputedRace race = Run(
            new Course { sectionList = Sections(catalogueCourse.Sections) },
            3,
            [
                new Starter(
                    new Machine { machinePartsSettingList = settings },
                    Name: "",
                    MachineBuild.OfPlayer(
                        Catalogue,
                        MachineValues.Of(RaceTables.Default, settings, _ => null, [MachineBuild.StandardCells]),
                        settings
                    )
                ),
            ],
            1,
            1
        );
        List<SectionRecord> passages = race.Record.raceRecordList[0].sectionRecordList;
        // 0x80000 marks the awakening, once in each of the three laps. 0x200000 marks the passages
        // where the part glows; they must outnumber the awakenings, and they alone name position
        // 150 in their ids.
        Assert.Equal(3, passages.Count(passage => (passage.status & 0x80000) != 0));
        Assert.True(passages.Count(passage => (passage.status & 0x200000) != 0) > 3);
        Assert.All(passages, passage => Assert.Equal((passage.status & 0x200000) != 0 ? [roller] : [], passage.ids));
    }

    [Fact]
    public void A_whirl_drum_flies_over_a_bend_once_in_the_last_lap()
    {
        const int extraPart = 191,
            mark = 0x800000;
        CatalogueCourse course = Catalogue.Courses[1001];
        List<MachinePartsSetting> settings = MachineBuild.Settings(Catalogue.TestMachines["F"].With((extraPart, ShortWay.Drum)));
        ComputedRace race = Run(
            new Course { sectionList = Sections(course.Sections) },
            course.Laps,
            [
                new Starter(
                    new Machine { machinePartsSettingList = settings },
                    Name: "",
                    MachineBuild.OfPlayer(
                        Catalogue,
                        MachineValues.Of(RaceTables.Default, settings, _ => null, [MachineBuild.StandardCells]),
                        settings
                    )
                ),
            ],
            1,
            1
        );
        RaceRecord lane = race.Record.raceRecordList[0];
        Assert.Equal(ShortWay.Move, lane.shortCutFlagStatus);
        // The indices rise, so last minus first equals count minus one only without a gap: 40, 41,
        // 42 give 2 and 2, but 40, 41, 43 give 3 against 2.
        var marked = Enumerable.Range(0, lane.sectionRecordList.Count).Where(i => (lane.sectionRecordList[i].status & mark) != 0).ToList();
        Assert.True(
            marked.Count > 2 && marked[^1] - marked[0] == marked.Count - 1,
            "one flight, from the piece before to the piece behind"
        );
        // Index 0 is the start, so with 3 laps of 10 pieces index 20 closes the second lap and the
        // flight can begin at 21 at the earliest.
        Assert.True(marked[0] > (course.Laps - 1) * race.Record.courseData!.sectionList.Count);
        // Within the flight no other status may be mixed in; only the last marked passage is free
        // to carry more bits.
        Assert.All(marked.SkipLast(1), i => Assert.Equal(mark, lane.sectionRecordList[i].status));
    }

    [Fact]
    public void The_race_shows_the_score_of_the_status_panel()
    {
        foreach (CatalogueKit kit in Catalogue.Kits)
        {
            List<MachineValue> values = MachineValues.Of(
                RaceTables.Default,
                MachineBuild.Settings(kit.Machine),
                _ => null,
                [MachineBuild.StandardCells]
            );
            // The panel's figure is worked out apart from Score: each parameter is divided by the
            // divisor of its unit, then all are added. The cast cuts the fraction off, so 2399.9
            // must match a score of 2399.
            float shown = MachineValues
                .CalcBasicParams(RaceTables.Default, values)
                .Sum(param => param.value / Catalogue.Units.First(unit => unit.paramUnitsId == param.paramUnitsId).div);
            Assert.Equal(MachineValues.Score(RaceTables.Default, values), (int)shown);
            Assert.InRange(shown, 2300, 2450);
        }
    }

    [Fact]
    public void Made_up_rivals_never_look_like_another_machine_and_players_keep_their_colours()
    {
        CatalogueCourse course = Catalogue.Courses.Values.First(course => course.Lanes == 5);
        // The ids shift the body but not the look over it: 5 and -1 give bodies 10201205 and
        // 10201199, both under the visual body 10201200. Without new colours the four would look
        // alike.
        Starter[] starters = [Pebble(5), Pebble(-1), Pebble(6), Person(900)];
        ComputedRace race = Run(
            new Course { courseId = course.CourseId, sectionList = Sections(course.Sections) },
            course.Laps,
            starters,
            1,
            7
        );
        long[] colours = [.. race.Record.machineList.Select(Colour)];
        Assert.Equal((0, 0), (colours[0], colours[2]));
        // Two zeros and three different values among four machines mean that the other two got
        // colours that differ from 0 and from each other.
        Assert.Equal(3, colours.Distinct().Count());
        Assert.All(starters, static starter => Assert.Equal(0, Colour(starter.Machine))); // they may stand in another race, too

        // Reads the last setting, which Pebble makes the visual body, so the order of the list
        // there matters. No dress-up counts as 0.
        static long Colour(Machine machine) => machine.machinePartsSettingList[^1].parts!.dressUpList.FirstOrDefault()?.value ?? 0;

        static Starter Person(long id)
        {
            Starter person = Pebble(id);
            person.Machine.userDisplayData = new UserDisplayData { trophyId = Protocol.Definitions.Item.DEFAULT_ITEM_NPC_TROPHY_ID };
            return person;
        }

        // Under a look another body doesn't count.
        static Starter Pebble(long id) =>
            RandomStarter(0, new Random(4), 1) with
            {
                Machine = new Machine
                {
                    machineId = id,
                    machinePartsSettingList =
                    [
                        new()
                        {
                            positionId = Protocol.Definitions.PositionId.BODY,
                            parts = new MachineParts { partsId = 10201200 + (int)id },
                        },
                        new()
                        {
                            positionId = Protocol.Definitions.PositionId.VISUAL_BODY,
                            parts = new MachineParts { partsId = 10201200 },
                        },
                    ],
                },
            };
    }

    /// <summary>
    /// TryLay refuses with null and a reason, not with an exception. The first case passes no
    /// numbers, which makes an empty array. 30110100 can be laid, as the ring above shows, so in
    /// the other cases its neighbour is the cause.
    /// </summary>
    [Theory]
    [InlineData("no pieces")]
    [InlineData("no track piece", 30110100, 99999999)]
    [InlineData("are mixed", 30110100, 30210100)]
    public void Courses_that_cant_be_raced_are_refused(string problem, params int[] pieces)
    {
        Assert.Null(Track.TryLay(Catalogue, [.. pieces.Select(piece => new LaidPiece(piece, 0))], out string? found));
        Assert.Contains(problem, found);
    }

    [Fact]
    public void The_reaction_counts_only_for_the_own_machine_that_finished()
    {
        List<RaceResultMachine> rows =
        [
            new() { startLane = 1, time = 20000 },
            new() { startLane = 2, time = 20300 },
            new() { startLane = 3, time = -9000 },
            new() { startLane = 4, time = -12000 },
            new() { startLane = 5, time = 20300 },
        ];
        // Lane 1 comes to 20000 + 250 = 20250, still ahead of 20300, and the tie of lanes 2 and 5
        // keeps the order of the list. Negative times are retirements: they stand behind the
        // finishers, the longer run first.
        Assert.Equal([1, 2, 5, 4, 3], RaceOrder.Rank(rows, 1, 250).Select(row => row.startLane));
        // At most 1000 is added, so 99999 makes 21000 and third place. Rank mustn't write the sum
        // back into the rows, or the next line would find more than 21000.
        Assert.Equal([2, 5, 1, 4, 3], RaceOrder.Rank(rows, 1, 99999).Select(row => row.startLane));
        Assert.Equal(21000, RaceOrder.Rank(rows, 1, 99999)[2].time);
        // A retired own machine gets no reaction added and stays last.
        Assert.Equal(-9000, RaceOrder.Rank(rows, 3, 500)[4].time);
    }

    /// <summary>
    /// The own machine loses its reaction, so its record starts at 0 as Check demands. With a
    /// single starter the range of rivals is empty.
    /// </summary>
    private static ComputedRace Run(Course course, int laps, Starter[] starters, int lane, ulong seed) =>
        RaceRecorder.Run(
            Catalogue,
            new RacePlan
            {
                Category = 3,
                RaceId = "practice:1",
                Name = "Test",
                Course = course,
                Laps = laps,
                Own = starters[0] with { Reaction = default },
                Rivals = starters[1..],
                StartLane = lane,
            },
            seed,
            1
        );

    private static Starter RandomStarter(int number, Random random, int level) =>
        new(
            new Machine { machineId = -number, name = $"Machine {number}" },
            $"Racer {number}",
            MachineBuild.OfRival(Catalogue, RandomMachines.Next(Catalogue, random), level: level)
        )
        {
            Reaction = (200, 900),
        };

    private static List<CourseSection> Sections(LaidPiece[] pieces) =>
        [.. pieces.Select(piece => new CourseSection { itemId = piece.ItemId, direction = piece.Direction })];

    /// <summary>Fails on whatever the playback would stumble over; gives all status bits it met.</summary>
    private static long Check(ComputedRace race, int laps)
    {
        RaceResultRecord record = race.Record;
        int pieces = record.courseData!.sectionList.Count;
        long seen = 0L;
        // The rows are matched by lane below, so no lane may appear twice, and the own machine
        // must come first.
        Assert.Equal(record.raceRecordList.Count, record.raceRecordList.Select(lane => lane.startLane).Distinct().Count());
        Assert.Equal(race.OwnLane, record.raceRecordList[0].startLane);
        Assert.Equal(0, record.raceRecordList[0].startMsec);
        foreach (RaceRecord lane in record.raceRecordList)
        {
            List<SectionRecord> passages = lane.sectionRecordList;
            SectionRecord last = passages[^1];
            RaceResultMachine row = race.Rows.Single(row => row.startLane == lane.startLane);
            Assert.InRange(lane.machineIndex, 0, record.machineList.Count - 1);
            Assert.Equal(pieces, lane.sectionCount);
            // With 3 laps of 10 pieces a record has at most 31 passages. A machine that retires
            // may have fewer, but at least two.
            Assert.InRange(passages.Count, 2, 1 + pieces * laps);
            Assert.True(passages[0].passageTime > lane.startMsec);
            for (int i = 1; i < passages.Count; i++)
                Assert.True(passages[i].passageTime > passages[i - 1].passageTime);
            Assert.All(passages, passage => Assert.InRange(passage.damage, 0, 990));
            // Bits 1 and 4 may only stand on the last passage, and 4 only as a status of exactly
            // 5.
            Assert.All(passages.SkipLast(1), passage => Assert.Equal(0, passage.status & 5));
            Assert.True((last.status & 4) == 0 || last.status == 5);
            // Long runs of crawling would keep everybody waiting.
            Assert.InRange(last.passageTime, 400, 120_000 * laps);

            // Bit 1 makes a retirement, and the negative time and the advice id must agree with
            // it. A machine can retire on the very last piece with all passages recorded; then
            // only the advice id accounts for the bit.
            bool retired = (last.status & 1) != 0;
            Assert.Equal(retired, passages.Count < 1 + pieces * laps || row.raceResultAdviceTriggerId != 0);
            Assert.Equal(retired ? -last.passageTime : last.passageTime, row.time);
            Assert.Equal(retired, row.raceResultAdviceTriggerId != 0);
            Assert.InRange(row.averageSpeed, 0.01f, row.maxSpeed + 0.01f);
            seen |= passages.Aggregate(0L, (bits, passage) => bits | passage.status);
        }
        return seen;
    }
}
