using System.Diagnostics;
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Engine;
using Tavrin.Server.Races;

namespace Tavrin.Game.Benching;

/// <summary>
/// Goes from the title to the same race three times and prints what the frames cost: the game's own work, and all of it with the drawing.
/// Run it in a window: without one, workers hold frames up.
/// </summary>
public sealed class RaceBench(App app, GameOptions options)
{
    private const int Races = 3, FirstFrames = 120, SteadyFrames = 300;

    public int Run()
    {
        string[] words = (options.Race ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        ComputedRace race = ExampleRace.Run(words.Length > 0 ? int.Parse(words[0], CultureInfo.InvariantCulture) : 1007, 1, [.. words.Skip(1)]);
        Console.WriteLine($"{race.Record.courseData!.sectionList.Count} pieces, {race.Record.raceRecordList.Count} machines; milliseconds: the middle frame, then the longest");
        Until(() => SceneStock.Contains(SceneID.Title) && IsSettled);
        for (int i = 0; i < Races; i++) Race(race, i + 1);
        return 0;
    }

    private static bool IsSettled => !SceneStock.IsLoadingScene && !SceneStock.IsClosingScene;

    private void Race(ComputedRace race, int number)
    {
        Routine login = app.Routines.Start(DebugAccount.LogIn()); // the title forgets what it had loaded
        Until(() => login.IsOver);
        var bundles = DataAsset.Get<AssetBundleCache>();
        if (bundles.GenerateDownloadAllProcedure() is { } downloads)
        {
            bundles.StartDownloadAllProcedure(downloads);
            Until(() => (downloads = bundles.UpdateDownloadAllProcedure(downloads)) is null || downloads.IsComplete);
        }
        SceneStock.GetActiveSceneObject()!.FadeScene(SceneID.Race, Color.Black, [new RaceSceneManager.SceneArgs { RaceType = RaceSceneManager.SceneArgs.Type.TEST_RUN, RaceResult = race.Record }]);
        RaceManager? manager = null;
        var waiting = new FrameCosts(app);
        while (manager == null)
        {
            waiting.Run();
            manager = app.Scenes.Loaded.SelectMany(static s => s.RootObjects).Select(static r => r.GetComponentInChildren<RaceManager>(includeInactive: true)).FirstOrDefault(static m => m != null);
        }
        bool is_built = false;
        manager.OnFinishedBuildRaceData += () => is_built = true;
        long begun = Stopwatch.GetTimestamp();
        var building = new FrameCosts(app);
        while (!is_built) building.Run();
        double seconds = Stopwatch.GetElapsedTime(begun).TotalSeconds;
        var first = new FrameCosts(app);
        for (int i = 0; i < FirstFrames; i++) first.Run();
        GC.Collect();
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        var steady = new FrameCosts(app);
        for (int i = 0; i < SteadyFrames; i++) steady.Run();
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"""
            race {number}: built in {seconds:0.00} s
              before   {waiting}
              building {building}
              first    {first}
              steady   {steady}, {bytes / SteadyFrames} bytes a frame
            """));
        SceneStock.GetActiveSceneObject()!.FadeScene(SceneID.Title, Color.Black);
        Until(() => SceneStock.Contains(SceneID.Title) && !SceneStock.Contains(SceneID.Race) && IsSettled);
        for (int i = 0; i < FirstFrames; i++) app.RunFrame();
    }

    private void Until(Func<bool> condition)
    {
        while (!condition()) app.RunFrame();
    }

    private sealed class FrameCosts(App app)
    {
        private readonly List<(double own, double all)> m_frames = new(10_000);

        public void Run()
        {
            long before = Stopwatch.GetTimestamp();
            double waited = app.Clock.WaitedSeconds;
            app.RunFrame();
            double all = Stopwatch.GetElapsedTime(before).TotalMilliseconds - (app.Clock.WaitedSeconds - waited) * 1000;
            m_frames.Add((all - app.Drawing.DriverMilliseconds, all));
        }

        public override string ToString() => $"{m_frames.Count,4} frames, own {Text(m_frames.Select(static f => f.own))}, with drawing {Text(m_frames.Select(static f => f.all))}";

        private static string Text(IEnumerable<double> costs)
        {
            double[] sorted = [.. costs.OrderDescending()];
            return string.Create(CultureInfo.InvariantCulture, $"{sorted[sorted.Length / 2]:0.0} ({string.Join(' ', sorted.Take(5).Select(static c => c.ToString("0", CultureInfo.InvariantCulture)))})");
        }
    }
}
