/*
 * Runs a planned race and turns the outcome into a playback record plus result rows. Run lays the
 * track, gives out lanes and start delays, lets Race.Run compute the lanes, and then builds the
 * record, the awakenings and the rows in that order. The own machine is at index 0 of lanes,
 * starters, racers and runs, and these stay parallel throughout. Chance comes from the seed alone,
 * so the same plan and seed give the same lanes and delays.
 */
using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>A race that was run: the record to play back, and a result line for every lane without the player's reaction.</summary>
public sealed record ComputedRace(RaceResultRecord Record, List<RaceResultMachine> Rows, int OwnLane, double OwnBatteryUsed);

/// <summary>Runs a planned race and writes it down as clients play it.</summary>
public static class RaceRecorder
{
    /// <summary>
    /// The whole battery in 1/10000: with a used share of 0.25 a machine starts at 7500.
    /// </summary>
    private const int FullBattery = 10000;

    public static ComputedRace Run(RaceCatalogue catalogue, RacePlan plan, ulong seed, long raceResultId)
    {
        Track track = Track.TryLay(catalogue, plan.Course, out string? problem) ?? throw new InvalidDataException(problem);
        int[] lanes = Lanes(track.Lanes, plan.StartLane, seed);
        // Rivals for whom no lane is left are dropped: a track of three lanes takes the first two.
        Starter[] starters = [plan.Own, .. plan.Rivals.Take(track.Lanes - 1)];
        List<Machine> machines = MachinePaint.TellApart([.. starters.Select(static starter => starter.Machine)]);
        // The with expression copies each starter, so the machines from TellApart reach the record
        // while the plan's own starters stay as they were.
        starters = [.. starters.Zip(machines, static (starter, machine) => starter with { Machine = machine })];
        Racer[] racers =
        [
            .. starters.Select(
                (starter, i) => new Racer(starter.Physics, lanes[i], StartDelay(starter, seed, lanes[i]), starter.BatteryUsed)
            ),
        ];
        LaneRun[] runs = Race.Run(track, plan.Laps, catalogue.Constants, seed, racers);

        var record = new RaceResultRecord
        {
            raceResultId = raceResultId,
            name = plan.Name,
            laps = plan.Laps,
            machineList = [.. starters.Select(starter => starter.Machine)],
            courseData = SinglePieces(catalogue, plan.Course),
            raceRecordList = [.. runs.Select((run, i) => Lane(run, i, starters[i], track.Pieces.Length))],
        };
        // Awakenings reads the finished lane records, so the skill lists can be filled in only
        // afterwards. Lanes without a starter are cut off first, because they have no record to
        // find.
        List<AwakeningSkillActivation>[] awakenings = [.. lanes.Take(runs.Length).Select(lane => Awakenings(record, lane))];
        for (int i = 0; i < runs.Length; i++)
            record.raceRecordList[i].skillList = [.. awakenings[i].Select(awakening => awakening.id)];
        return new ComputedRace(record, [.. runs.Select((run, i) => Row(run, starters[i], awakenings[i]))], lanes[0], runs[0].BatteryUsed);
    }

    /// <summary>The awakenings of one lane: each skill with its first moment and the number of laps in which it awoke.</summary>
    public static List<AwakeningSkillActivation> Awakenings(RaceResultRecord record, int startLane)
    {
        RaceRecord lane = record.raceRecordList.First(lane => lane.startLane == startLane);
        List<AwakenedSkill> skills = AwakeningRules.Of(record.machineList[lane.machineIndex].machinePartsSettingList);
        // The record's course has its groups already taken apart, so the track laid from it has
        // one piece for each section record of a lap. It is laid from the default catalogue,
        // whichever one ran the race.
        if (skills.Count == 0 || Track.TryLay(RaceCatalogue.Default, record.courseData!, out _) is not { } track)
            return [];
        AwakeningWatch watch = new(skills, record.laps);
        List<(AwakenedSkill Skill, int Time)> moments = [];
        // Record 0 is the start, and record i closes piece i - 1, counted on through the laps.
        // With 10 pieces, record 11 gives DivRem(10, 10): lap 1, piece 0, both counted from 0.
        for (int i = 1; i < lane.sectionRecordList.Count; i++)
        {
            (int lap, int piece) = Math.DivRem(i - 1, track.Pieces.Length);
            // A skill awakes when its piece begins, which is when the one before was left.
            int fresh = watch.Enter(track.Pieces[piece], lap, (lane.sectionRecordList[i].status & SectionStatus.InAir) != 0);
            moments.AddRange(watch.Of(fresh).Select(skill => (skill, lane.sectionRecordList[i - 1].passageTime)));
        }
        // GroupBy keeps the order in which moments were added, so First is the earliest of its
        // skill.
        return
        [
            .. moments
                .GroupBy(moment => moment.Skill.SkillId)
                .Select(same => new AwakeningSkillActivation
                {
                    id = same.Key,
                    time = same.First().Time,
                    count = same.Count(),
                }),
        ];
    }

    /// <summary>The own lane first, then the free ones from the left.</summary>
    private static int[] Lanes(int count, int own, ulong seed)
    {
        // Any lane off the track, not just 0, is drawn by chance. The remainder runs from 0 to
        // count - 1, hence the 1 added. StartDelay mixes in 100 plus the lane instead of 200,
        // which keeps the two draws apart.
        if (own < 1 || own > count)
            own = 1 + (int)(new Luck(Luck.Mix(seed) ^ Luck.Mix(200)).Next() % (ulong)count);
        // With own lane 2 of 3 this gives 2, 1, 3.
        return [own, .. Enumerable.Range(1, count).Where(lane => lane != own)];
    }

    private static int StartDelay(Starter starter, ulong seed, int lane)
    {
        (int min, int max) = starter.Reaction;
        // Both ends are included: (200, 300) has 101 possible delays, and the default (0, 0) gives
        // 0. Max must not be below min, as a max of min - 1 would divide by zero.
        return min + (int)(new Luck(Luck.Mix(seed) ^ Luck.Mix((ulong)(100 + lane))).Next() % (ulong)(max - min + 1));
    }

    private static RaceRecord Lane(LaneRun run, int machine, Starter starter, int pieces) =>
        new()
        {
            machineIndex = machine,
            name = starter.Name,
            sectionCount = pieces,
            startLane = run.StartLane,
            startMsec = run.StartMsec,
            shortCutFlagStatus = MachineBuild.HasDrum(starter.Machine.machinePartsSettingList) ? ShortWay.Move : 0,
            oldBestRecordTime = starter.OldBest,
            sectionRecordList =
            [
                .. run.Passages.Select(passage => new SectionRecord
                {
                    passageTime = passage.Time,
                    status = passage.Status,
                    damage = passage.Damage,
                    ids = [.. passage.Glowing ?? []],
                }),
            ],
        };

    /// <summary>
    /// A negative time marks a machine that didn't finish: out after 12000 ms, it is written as
    /// -12000.
    /// </summary>
    private static RaceResultMachine Row(LaneRun run, Starter starter, List<AwakeningSkillActivation> awakenings) =>
        new()
        {
            time = run.HasFinished ? run.LastTime : -run.LastTime,
            name = starter.Name,
            machineName = starter.Machine.name,
            startLane = run.StartLane,
            maxSpeed = (float)run.MaxSpeed,
            averageSpeed = (float)run.AverageSpeed,
            raceResultAdviceTriggerId = run.Reason,
            awakeningSkillAcvCount = awakenings.Sum(awakening => awakening.count),
            userDisplayData = starter.Machine.userDisplayData,
            startBatteryBp = (int)Math.Round(FullBattery * (1 - starter.BatteryUsed)),
        };

    /// <summary>
    /// The course with its groups taken apart, because the records count single pieces. Props do so already; cameras name pieces by
    /// their place in the list, so they move along.
    /// </summary>
    private static Course SinglePieces(RaceCatalogue catalogue, Course course)
    {
        var sections = new List<CourseSection>();
        // For each old section, the index at which its pieces begin in the new list.
        var first = new List<int>();
        foreach (CourseSection section in course.sectionList)
        {
            first.Add(sections.Count);
            sections.AddRange(
                catalogue
                    .Expand([new(section.itemId, section.direction)])
                    .Select(piece => new CourseSection
                    {
                        itemId = piece.ItemId,
                        direction = piece.Direction,
                        value = section.value,
                    })
            );
        }
        if (sections.Count == course.sectionList.Count)
            return course;

        // One more entry for the end, so that first[i + 1] also exists for the last section.
        first.Add(sections.Count);
        // A deep copy by way of JSON, so the changes below don't reach the plan's course.
        Course copy = Json.Read<Course>(Json.WriteBytes(course))!;
        copy.sectionList = sections;
        copy.accessoryList.RemoveAll(prop => prop.index >= sections.Count);
        foreach (CourseCamera camera in copy.cameraList)
        {
            // Pairs of first and last piece: the last one reaches to the end of its group.
            for (int i = 0; i < camera.influence.Count; i++)
            {
                // With groups of 1, 3 and 1 pieces, first is 0, 1, 4, 5, and the pair (1, 1)
                // becomes (1, 3). Numbers outside the old list stay as they are.
                if (IsPiece(camera.influence[i]))
                    camera.influence[i] = i % 2 == 0 ? first[camera.influence[i]] : first[camera.influence[i] + 1] - 1;
            }
        }
        return copy;

        bool IsPiece(int index) => index >= 0 && index < course.sectionList.Count;
    }
}
