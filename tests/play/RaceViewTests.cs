using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Showing;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>What a player sees who leaves the camera alone.</summary>
public sealed class RaceViewTests : IDisposable
{
    private readonly RaceStage m_stage = new();

    public void Dispose() => m_stage.Dispose();

    [Fact]
    public void On_every_course_the_automatic_view_shows_the_own_machine_and_who_is_near()
    {
        var faults = new List<string>();
        int near = 0;
        int shown = 0;
        foreach (int course in RaceCatalogue.Default.Courses.Keys)
        {
            RaceWatch seen = Watch(ExampleRace.Run(course, 1, ["A", "B", "D", "E", "F"]));
            RaceSight sight = seen.Way;
            near = near + sight.RivalNear;
            shown = shown + sight.RivalNearShown;
            void Expect(bool is_so, string what)
            {
                if (!is_so)
                    faults.Add($"{course}: {what}");
            }
            Expect(
                sight.Hidden < sight.Frames * 0.01f && sight.LongestHidden < 10,
                $"hidden in {sight.Hidden} of {sight.Frames} pictures, {sight.LongestHidden} in a row"
            );
            Expect(sight.Hazy == 0, $"haze on it in {sight.Hazy}");
            Expect(sight.WidthAt(0.1f) > 0.28f, $"small: {sight.WidthAt(0.1f):0.00} of the width");
            Expect(sight.LeastAtGoal > 0.15f, $"small at its goal: {sight.LeastAtGoal:0.00} of the width");
            Expect(seen.IsCrossingSeen, "its goal isn't seen");
            Expect(seen.Missed == 0, $"{seen.Missed} others come home unseen");
            // One race is much chance: which shots follow one another decides. The sum below is the aim.
            Expect(sight.RivalNearShown > sight.RivalNear * 0.35f, $"a near rival is seen in {sight.RivalNearShown} of {sight.RivalNear}");
            foreach (RaceSight after in seen.After.OfType<RaceSight>())
                Expect(after.WorstShot <= 0.1f, $"after the goal a shot hides {after.WorstShot:0.00} of itself");
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.True(shown > near * 0.5f, $"a near rival is seen in {shown} of {near} pictures");
    }

    /// <summary>Five equal machines, and one that doesn't get over the hill behind its goal.</summary>
    [Theory]
    [InlineData(1010, 3ul, "A A A A A")]
    [InlineData(1008, 4ul, "A B D E F")]
    public void Behind_the_own_goal_the_picture_shows_whoever_comes_home(int course, ulong seed, string machines)
    {
        RaceWatch seen = Watch(ExampleRace.Run(course, seed, machines.Split(' ')));
        Assert.Equal(0, seen.Missed);
        Assert.All(seen.After.OfType<RaceSight>(), static after => Assert.InRange(after.WorstShot, 0, 0.1f));
    }

    /// <summary>Behind these starts the lane dives under a bridge, too low for a camera that follows.</summary>
    [Theory]
    [InlineData(1007, 1)]
    [InlineData(1013, 2)]
    public void No_wall_fills_the_picture_when_the_own_machine_sets_off(int course, int lane)
    {
        const int until_white = 100;
        const float near = 0.12f;
        ComputedRace race = ExampleRace.Run(course, 1, ["A"], startLane: lane);
        m_stage.Build(race.Record, lane);
        CameraController cameras = m_stage.Manager.GetComponent<CameraController>()!;
        cameras.InterruptEventCamera(EventCameraType.START_EVENT, lane, 0);
        m_stage.App.RunFrame();
        m_stage.Manager.StartPreRaceMode(-1);
        for (int frame = 0; frame < until_white; frame++)
        {
            m_stage.App.RunFrame();
            Transform eye = cameras.GetMainCamera()!.Transform;
            bool is_blocked = App.Current.Physics.Raycast(
                eye.Position,
                eye.Forward,
                out _,
                near,
                RaceLayer.BGCollideMask | RaceLayer.ThingsMask,
                hitTriggers: true
            );
            Assert.False(is_blocked, $"in picture {frame}");
        }
    }

    [Fact]
    public void Whoever_waits_before_the_start_keeps_seeing_the_course()
    {
        const float beside = 2;
        ComputedRace race = ExampleRace.Run(1004, 1, ["A"]);
        m_stage.Build(race.Record, race.OwnLane);
        Bounds bounds = m_stage.Manager.GetCourse().GetCourseBounds();
        Camera camera = m_stage.Manager.GetComponent<CameraController>()!.GetMainCamera()!;
        for (int frame = 0; frame < 60 * 90; frame++)
        {
            m_stage.App.RunFrame();
            Vector3 away = Vector3.Abs(camera.Transform.Position - bounds.Center) - bounds.Extents;
            Assert.True(Math.Max(away.X, away.Z) < beside, $"{away} after {frame / 60} s");
        }
    }

    [Fact]
    public void Announcers_hear_of_the_climax_and_wait_for_the_line()
    {
        ComputedRace race = ExampleRace.Run(1004, 1, ["A"]);
        m_stage.Build(race.Record, race.OwnLane);
        RaceManager manager = m_stage.Manager;
        List<short> begun = [];
        List<short> done = [];
        manager.GetComponent<CameraController>()!.InitializeMainCamera(manager.GetCourse().SectionsObject, begun.Add, done.Add);
        manager.ChangeTargetCamera(race.OwnLane);
        manager.SetEnableClimaxCamera(true);
        manager.StartRace();
        for (int frame = 0; frame < 1200 && done.Count == 0; frame++)
            m_stage.App.RunFrame();
        Assert.Equal([(short)1, (short)1], [.. begun, .. done]); // its jump

        // The band with the winner's name waits until the machine has crossed the line, and no longer.
        MachineObject own = manager.GetMachineObject(race.OwnLane)!.GetComponent<MachineObject>()!;
        for (int frame = 0; frame < 6000 && !own.IsGoalRace; frame++)
            m_stage.App.RunFrame();
        Assert.True(manager.IsGoalNear(race.OwnLane));
        for (int frame = 0; frame < 300 && manager.IsGoalNear(race.OwnLane); frame++)
            m_stage.App.RunFrame();
        Assert.False(manager.IsGoalNear(race.OwnLane));
    }

    [Fact]
    public void Nobody_is_praised_for_a_climax_that_the_filmed_rival_flew_off_in()
    {
        ComputedRace race = ExampleRace.Run(1004, 2, ["A", "A"]);
        RaceRecord rival = race.Record.raceRecordList.First(run => run.startLane != race.OwnLane);
        RaceRun.Mark(rival, "1@3"); // in its jump
        m_stage.Build(race.Record, race.OwnLane);
        RaceManager manager = m_stage.Manager;
        List<short> begun = [];
        List<short> done = [];
        manager.GetComponent<CameraController>()!.InitializeMainCamera(manager.GetCourse().SectionsObject, begun.Add, done.Add);
        manager.ChangeTargetCamera(rival.startLane);
        manager.SetEnableClimaxCamera(true);
        manager.StartRace();
        for (int frame = 0; frame < 1200 && manager.GetSectionIndex(race.OwnLane) < 8; frame++)
            m_stage.App.RunFrame();
        Assert.NotEmpty(begun);
        manager.ChangeTargetCamera(race.OwnLane);
        for (int frame = 0; frame < 60; frame++)
            m_stage.App.RunFrame();
        Assert.Empty(done);
    }

    [Fact]
    public void A_duel_shows_how_the_rival_flies_off()
    {
        ComputedRace race = ExampleRace.Run(1001, 2, ["A", "A"]);
        RaceRecord rival = race.Record.raceRecordList.First(run => run.startLane != race.OwnLane);
        race.Record.raceRecordList.RemoveAll(run => run != rival && run.startLane != race.OwnLane);
        RaceRun.Mark(rival, "1@9");
        m_stage.Build(race.Record, race.OwnLane);
        RaceManager manager = m_stage.Manager;
        manager.ChangeTargetCamera(race.OwnLane);
        manager.StartRace();
        RailController rail = manager.GetRailController(rival.startLane)!;
        for (int frame = 0; frame < 3000 && !rail.IsCourseOut; frame++)
            m_stage.App.RunFrame();
        for (int frame = 0; frame < 30; frame++)
            m_stage.App.RunFrame();
        Vector3 seen = manager.GetMainCamera()!.WorldToViewport(manager.GetMachineObject(rival.startLane)!.Transform.Position);
        Assert.True(seen is { X: > 0.2f and < 0.8f, Y: > 0.1f and < 0.9f, Z: > 0 and < 1.5f }, $"{seen}");
    }

    [Theory]
    [InlineData(1002, 4)] // over a half turn
    [InlineData(1003, 7)] // fails
    [InlineData(1007, 4)] // five lanes
    public void A_special_move_is_seen_from_its_run_up_to_its_landing(int course, ulong seed)
    {
        RaceSight flight = Watch(ExampleRace.Run(course, seed, ["F" + ExampleRace.Drum, "A", "B", "D", "E"])).Flight;
        Assert.True(flight.Frames > 60, "it didn't fly");
        Assert.True(flight.Hidden < flight.Frames * 0.1f, $"hidden in {flight.Hidden} of {flight.Frames} pictures");
        Assert.True(flight.WidthAt(0.1f) > 0.2f, $"small: {flight.WidthAt(0.1f):0.00} of the width");
    }

    private RaceWatch Watch(ComputedRace race)
    {
        m_stage.Build(race.Record, race.OwnLane);
        return RaceWatch.Run(m_stage.App, m_stage.Manager, race.OwnLane, is_automatic: true);
    }
}
