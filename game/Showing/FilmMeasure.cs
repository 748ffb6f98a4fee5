/*
 * Prints a table, one row per race, of how well a camera view shows the machines in computed
 * races. One RaceManager serves the whole run: for each course and seed a race is computed and
 * loaded, frames run until its data is built, and the manager is made ready. RaceWatch then
 * follows the race, and Print turns its result into a tab-separated row under the header that Run
 * wrote first.
 */
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Racing;

namespace Tavrin.Game.Showing;

/// <summary>Runs races without drawing them and prints what a view shows.</summary>
public sealed class FilmMeasure(App app, string view, string[] machines, int[] courses, int[] seeds, int lane)
{
    public int Run()
    {
        app.Start();
        app.Clock.TargetFrameRate = 60;
        RaceAssetBundleAdapter.IsDirectResources = true;
        RaceManager manager = RaceDirector.Create();
        bool is_built = false;
        manager.OnFinishedBuildRaceData += () => is_built = true;
        Console.WriteLine(
            "course\tseed\tlane\tframes\thidden %\tworst shot %\ta rival %\tone near %\tshown then %\twidth 10 %\t"
                + "width 50 %\tshot 10 % s\tshot 50 % s\tflight\thidden %\tcrossing\tmissed\tafter\thidden %\tworst shot %"
        );
        foreach (int course in courses)
        foreach (int seed in seeds)
        {
            // Cleared before the load, since the flag still stands from the race before: otherwise
            // the wait below would end at once and the next steps would meet unbuilt data.
            is_built = false;
            ComputedRace race = ExampleRace.Run(course, (ulong)seed, machines, startLane: lane);
            manager.LoadCourseAndRace(race.Record, 0, race.OwnLane);
            while (!is_built)
                app.RunFrame();
            manager.RestoreForReplay();
            manager.ReadyRace();
            manager.SetupOfFinal();
            // The row names the lane that the computed race gave the own machine, not the one
            // asked for. Any view but "side" counts as the other one.
            Print($"{course}\t{seed}\t{race.OwnLane}", RaceWatch.Run(app, manager, race.OwnLane, view == "side"));
        }
        return 0;
    }

    private static void Print(string race, RaceWatch result)
    {
        RaceSight way = result.Way;
        RaceSight flight = result.Flight;
        // What is no RaceSight, a null among them, drops out here. The share hidden is taken over
        // the frames of all that remain together, so a long one weighs more, while the worst shot
        // is the largest single value.
        RaceSight[] after = [.. result.After.OfType<RaceSight>()];
        int frames = after.Sum(static sight => sight.Frames);
        string crossing =
            result.HasCrashed ? "crash"
            : result.IsCrossingSeen ? "seen"
            : "HIDDEN";
        // The values follow the order of the header in Run, so a column is added in both places.
        // The invariant culture keeps the decimal point on a system that writes a comma.
        Console.WriteLine(
            string.Create(
                CultureInfo.InvariantCulture,
                $"{race}\t{way.Frames}\t{Percent(way.Hidden, way.Frames):0.0}\t{100 * way.WorstShot:0}\t{Percent(way.RivalShown, way.Frames):0}\t{Percent(way.RivalNear, way.Frames):0}\t{Percent(way.RivalNearShown, way.RivalNear):0}\t{100 * way.WidthAt(0.1f):0}\t{100 * way.WidthAt(0.5f):0}\t{way.ShotAt(0.1f):0.0}\t{way.ShotAt(0.5f):0.0}\t{flight.Frames}\t{Percent(flight.Hidden, flight.Frames):0}\t{crossing}\t{result.Missed}\t{frames}\t{Percent(after.Sum(static sight => sight.Hidden), frames):0}\t{100 * after.Max(static sight => sight.WorstShot):0}"
            )
        );
    }

    /// <summary>
    /// 3 of 200 gives 1.5. Nothing out of nothing gives 0, where the division would give NaN.
    /// </summary>
    private static float Percent(int count, int of) => of == 0 ? 0 : 100f * count / of;
}
