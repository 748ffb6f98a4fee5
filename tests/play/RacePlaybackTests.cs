/*
 * Plays server-computed races on the stage at raised speed and compares what the client reports
 * with the record. Play does the main work: it listens to the manager for passings, goals and
 * course-outs, notes on each lane's rail when a piece really ended, and checks both against the
 * recorded times once the race is over. It then builds the result list and compares it with the
 * server's ranking. One stage serves all races of a test, so listeners are added and removed for
 * each race. A smaller test looks at the moving parts and sounds of the course.
 */
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using Tavrin.Server.Races;

namespace Tavrin.Tests.Play;

/// <summary>Races that the server has computed, built and played back with the real content, without pictures.</summary>
public sealed class RacePlaybackTests : IDisposable
{
    private const int Races = 200;
    /// <summary>
    /// Factor on the race's time scale. It shortens the number of frames needed and widens the
    /// permitted delay by the same factor.
    /// </summary>
    private const float Hurry = 10;

    private readonly RaceStage m_stage = new();
    private readonly App m_app;
    private readonly RaceManager m_manager;

    public RacePlaybackTests() => (m_app, m_manager) = (m_stage.App, m_stage.Manager);

    public void Dispose() => m_stage.Dispose();

    [Fact]
    public void Every_passing_and_every_result_is_the_servers()
    {
        int[] courses = [.. RaceCatalogue.Default.Courses.Keys.Order()];
        // The fixed seed makes the levels the same in each run. Next(5) gives 0 to 4, so levels go
        // from 1 to 5.
        var chance = new Random(7);
        int retired = 0;
        for (int i = 0; i < Races; i++)
        {
            ComputedRace race = ExampleRace.Run(courses[i % courses.Length], (ulong)i + 1, [], level: 1 + chance.Next(5));
            Play(race, $"race {i + 1} on {courses[i % courses.Length]}");
            retired += race.Rows.Count(static row => row.time < 0);
        }
        // The lower limit keeps the checks for retired machines from silently going unused.
        Assert.InRange(retired, 20, Races * 3); // the ways out of a race have been taken too
    }

    [Fact]
    public void The_fans_of_the_start_gate_blow_and_the_crowd_cheers_while_a_race_runs()
    {
        new GameObject("sounds").AddComponent<SoundStock>();
        ComputedRace race = ExampleRace.Run(1007, 1, [], level: 1);
        m_stage.Build(race.Record, race.OwnLane);
        m_manager.ChangeStartSceneCamera(race.OwnLane);
        m_manager.ChangeTargetChaseCamera(race.OwnLane);
        m_manager.StartRace();
        GameObject rotor = m_manager.GetCourse().GameObject.FindFirstChild("rotor")!,
            piece = rotor.GetComponentInParent<Section>()!.GameObject, // it is heard from there, also when the gate is hidden
            crowd = m_manager.GetCourse().GetBackGround()!.FindFirstChild("noise")!;
        // Taken before the first frame, so that any turn of the fan within the next 20 frames
        // shows as a difference.
        System.Numerics.Quaternion before = rotor.Transform.LocalRotation;
        for (int i = 0; i < 20; i++)
            m_app.RunFrame();
        Assert.NotEqual(before, rotor.Transform.LocalRotation);
        Assert.True(piece.GetComponent<SoundPlayer>()!.IsPlayingAnything() && crowd.GetComponent<SoundPlayer>()!.IsPlayingAnything());
        // Finishing the race has to take the sound player off the gate's piece; this is looked at
        // one frame later.
        m_manager.FinallyRace();
        m_app.RunFrame();
        Assert.Null(piece.GetComponent<SoundPlayer>());
    }

    private void Play(ComputedRace race, string name)
    {
        RaceResultRecord record = race.Record;
        Assert.Null(RaceRecordCheck.FindFault(record));
        // For each lane, the moment at which a passing was reported, in milliseconds since the
        // start, beside the time that the report itself names.
        var passed = record.raceRecordList.ToDictionary(static lane => lane.startLane, static _ => new List<(double at, long time)>());
        // The end of each lane: its time at the goal, or -1 when it left the course. Both
        // listeners use it, so a lane with both events is found out as well.
        var ends = new Dictionary<int, long>();
        double begun = 0;
        var faults = new List<string>(); // what a listener throws, the engine only logs
        void Pass(int lane, int index, long time)
        {
            // The number already seen must equal the index, so passings have to come as 0, 1, 2; a
            // gap, a repetition or a wrong order is noted.
            if (passed[lane].Count != index)
                faults.Add($"lane {lane} came to record {index} after {passed[lane].Count}");
            passed[lane].Add(((m_app.Clock.Time - begun) * 1000, time));
        }
        void Goal(int lane, long time)
        {
            if (!ends.TryAdd(lane, time))
                faults.Add($"lane {lane} ended twice");
        }
        void Out(int lane, long status)
        {
            if (!ends.TryAdd(lane, -1))
                faults.Add($"lane {lane} ended twice");
        }
        m_manager.OnLaneSectionPassing += Pass;
        m_manager.OnLaneGoal += Goal;
        m_manager.OnLaneCourseOut += Out;

        m_stage.Build(record, watched_lane: 0);
        RaceUtility.SetRaceTimeScale(Hurry);
        // The listeners read this variable when they are called, so they use the value set here.
        begun = m_app.Clock.Time;
        // When the locator really came to the end of a piece, in the clock that it runs on.
        var moments = record.raceRecordList.ToDictionary(static lane => lane.startLane, static _ => new List<double>());
        // Rails are asked for after Build, which lays the race out. The clock is ahead of the last
        // physics step by a fraction of a step, and the locator overshot the piece's end by
        // "over". With half of a 0.02 second step and an overshoot of 0.005, the moment lies 15
        // milliseconds before the clock.
        foreach ((int lane, List<double> list) in moments)
            m_manager.GetRailController(lane)!.RailPoint.OnEndAnimation += (_, over, _) =>
                list.Add((m_app.Clock.Time - m_app.Clock.StepFraction * m_app.Clock.FixedStep - begun - over) * 1000);
        m_manager.StartRace();
        int longest = record.raceRecordList.Max(static lane => lane.sectionRecordList[^1].passageTime);
        // A limit, so that a race that hangs fails instead of running on. A longest run of 30000
        // milliseconds gives 30 * 60 / 10 + 60 = 240 frames.
        for (double frames = longest / 1000.0 * 60 / Hurry + 60; frames > 0 && !m_stage.IsOver; frames--)
            m_app.RunFrame();
        // Reset before the checks, so that a failing one does not leave the raised speed behind.
        RaceUtility.ResetTimeScale();
        Assert.True(m_stage.IsOver, name + " doesn't end");
        Assert.True(faults.Count == 0, name + ": " + string.Join(", ", faults));

        // An event comes with the frame after its moment, and a frame sees the last whole step.
        const double late = (1 / 60.0 + 2 * Engine.Clock.StepInterval) * Hurry * 1000;
        foreach (RaceRecord lane in record.raceRecordList)
        {
            // The last record is no passing but the end of the run, so a lane with 20 records
            // reports 19 passings.
            List<(double at, long time)> seen = passed[lane.startLane];
            bool lapped = RaceUtility.IsLapBehind(lane.sectionRecordList[^1].status);
            // Who is lapped may be caught some pieces before its record ends.
            if (lapped)
                Assert.InRange(seen.Count, 1, lane.sectionRecordList.Count - 1);
            else
                Assert.Equal(lane.sectionRecordList.Count - 1, seen.Count);
            for (int i = 0; i < seen.Count; i++)
            {
                Assert.Equal(lane.sectionRecordList[i].passageTime, seen[i].time);
                // The reported event may lag by the permitted delay, but may hardly be early.
                Assert.InRange(seen[i].at - seen[i].time, -0.5, late);
                // The end of the piece itself is measured without the delay of frames, so here one
                // millisecond must do.
                Assert.Equal(seen[i].time, moments[lane.startLane][i], 1.0);
            }
            bool retires = RaceUtility.IsCourseOut(lane.sectionRecordList[^1].status);
            // A lane that reported no end has no entry, and the lookup fails the test.
            Assert.Equal(retires ? -1 : lane.sectionRecordList[^1].passageTime, ends[lane.startLane]);
        }

        RaceUtility.Result.SetupResultList("0", record, is_racer_class: false, out List<RankData> rows);
        List<RaceResultMachine> ranked = RaceOrder.Rank(race.Rows, race.OwnLane, 0);
        // Brings the server's ranking into the rows that were set up from the record. Comparing
        // lane and time in sequence then checks order and values together.
        RaceUtility.Result.UpdataRaceResult(ranked, rows);
        Assert.Equal(ranked.Select(static row => (row.startLane, (long)row.time)), rows.Select(static row => (row.LaneNo, row.ResultTime)));

        // The manager goes on to the next race. Listeners left on it would write that race's
        // events into this one's lists.
        m_manager.OnLaneSectionPassing -= Pass;
        m_manager.OnLaneGoal -= Goal;
        m_manager.OnLaneCourseOut -= Out;
    }
}
