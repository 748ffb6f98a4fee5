/*
 * Plays each pairing of the given courses and seeds as a race, frame by frame, and prints one
 * tab-separated row of visibility figures for it. Run keeps one race manager for the whole batch.
 * For each race it loads the computed record, lets Count play it while a RaceSight gathers the
 * figures, has Print write the row, and calls FinallyRace before the next load.
 */
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Racing;

namespace Tavrin.Game.Driving;

/// <summary>Runs races without drawing them and prints what a view shows.</summary>
public sealed class FilmMeasure(App app, string view, string[] machines, int[] courses, int[] seeds)
{
    /// <summary>
    /// Both are numbers of frames. At the target of 60 a second, 9000 frames make 150 s and 60
    /// frames make 1 s.
    /// </summary>
    private const int LongestRace = 9000, AfterGoal = 60;

    public int Run()
    {
        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool is_built = false;
        manager.OnFinishedBuildRaceData += () => is_built = true;
        Console.WriteLine(
            "course\tseed\tframes\thidden %\tlongest\ta rival %\tone near %\tshown then %\twidth 10 %\twidth 50 %\tcrossing seen");
        foreach (int course in courses)
            foreach (int seed in seeds)
            {
                // The handler is subscribed once for all races, so a true left from the race
                // before would end the wait below before this one is built.
                is_built = false;
                ComputedRace race = ExampleRace.Run(course, (ulong)seed, machines);
                manager.LoadCourseAndRace(race.Record, 0, race.OwnLane, true);
                while (!is_built) app.RunFrame();
                Print(course, seed, Count(manager, race.OwnLane));
                manager.FinallyRace();
            }
        return 0;
    }

    /// <summary>From the start until a moment after the own machine's goal, and whether its crossing was seen.</summary>
    private (RaceSight, bool) Count(RaceManager manager, int lane)
    {
        manager.RestoreForReplay();
        manager.ReadyRace();
        manager.SetupOfFinal();
        manager.ChangeStartSceneCamera(lane);
        if (view == "side") manager.ChangeTargetCamera(lane); else manager.ChangeTargetChaseCamera(lane);
        manager.StartRace();
        var sight = new RaceSight(manager, lane);
        MachineObject own = manager.GetMachineObject(lane)!.GetComponent<MachineObject>()!;
        RailController rail = manager.GetRailController(lane)!;
        (int after, bool is_crossing_seen) = (0, false);
        // The cap ends a race in which the own machine neither reaches the goal nor leaves the
        // course.
        for (int frame = 0; frame < LongestRace && after < AfterGoal; frame++)
        {
            app.RunFrame();
            sight.Look();
            if (!own.IsGoalRace && !rail.IsCourseOut) continue;
            // Only the first frame past the goal or off the course finds zero here, so the sight
            // is sampled once.
            if (after++ == 0) is_crossing_seen = sight.IsOwnSeen;
        }
        return (sight, is_crossing_seen);
    }

    private static void Print(int course, int seed, (RaceSight sight, bool is_crossing_seen) result)
    {
        RaceSight sight = result.sight;
        // An empty base gives 0, as when no rival was ever near; 30 of 120 gives 25.
        float Percent(int count, int of) => of == 0 ? 0 : 100f * count / of;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{course}\t{seed}\t{sight.Frames}\t{Percent(sight.Hidden, sight.Frames):0.0}\t{sight.LongestHidden}\t{Percent(sight.RivalShown, sight.Frames):0}\t{Percent(sight.RivalNear, sight.Frames):0}\t{Percent(sight.RivalNearShown, sight.RivalNear):0}\t{100 * sight.WidthAt(0.1f):0}\t{100 * sight.WidthAt(0.5f):0}\t{(result.is_crossing_seen ? "yes" : "no")}"));
    }
}
