using System.Diagnostics;
using System.Globalization;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Server.Races;

namespace Tavrin.Game.Benching;

/// <summary>
/// Builds the same race three times in a window, runs its beginning, and prints what each frame cost: the game's own work, and all of it with the drawing.
/// The first building is that of a player who has been in the menus for a moment.
/// </summary>
public static class RaceBench
{
    private const int Builds = 3, MenuFrames = 240, WarmUpFrames = 120, Frames = 300;

    public static int Run(GameOptions options)
    {
        string[] words = (options.Race ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        int course = words.Length > 0 ? int.Parse(words[0], CultureInfo.InvariantCulture) : 1007;
        ComputedRace race = ExampleRace.Run(course, 1, [.. words.Skip(1)], level: 1, startLane: 0);
        using var app = new App(new AppOptions { Title = "Tavrin", Width = options.Width, Height = options.Height, IsMuted = true });
        App.AddComponentAssembly(typeof(RaceManager).Assembly);
        ContentFolder.Mount(app);
        ContentFolder.MountBundles(app);
        app.Start();
        RaceCode.CompileAhead();
        for (int i = 0; i < MenuFrames; i++) app.RunFrame();

        RaceAssetBundleAdapter.IsDirectResources = true;
        Console.WriteLine($"{race.Record.courseData!.sectionList.Count} pieces, {race.Record.raceRecordList.Count} machines");
        for (int i = 0; i < Builds; i++) Build(app, race, i + 1);
        return 0;
    }

    private static void Build(App app, ComputedRace race, int number)
    {
        RaceManager manager = RaceDirector.Create();
        bool built = false;
        manager.OnFinishedBuildRaceData += () => built = true;
        long begun = Stopwatch.GetTimestamp();
        manager.LoadCourseAndRace(race.Record, 0, race.OwnLane, true);
        double call = Stopwatch.GetElapsedTime(begun).TotalMilliseconds;
        var building = new FrameCosts(app);
        while (!built) building.Run();
        double seconds = Stopwatch.GetElapsedTime(begun).TotalSeconds;
        manager.RestoreForReplay();
        manager.ReadyRace();
        manager.SetupOfFinal();
        manager.ChangeStartSceneCamera(race.OwnLane);
        manager.ChangeTargetChaseCamera(race.OwnLane);
        var first = new FrameCosts(app);
        manager.StartRace();
        for (int i = 0; i < WarmUpFrames; i++) first.Run();
        GC.Collect();
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        var steady = new FrameCosts(app);
        for (int i = 0; i < Frames; i++) steady.Run();
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"build {number}: {seconds:0.00} s, call {call:0.0} ms, {building}; first frames {first}; steady {steady}, {bytes / Frames} bytes"));
        RaceUtility.DestroyNode(manager.GameObject);
        for (int i = 0; i < 60; i++) app.RunFrame();
    }

    private sealed class FrameCosts(App app)
    {
        private readonly List<(double own, double all)> m_frames = new(100_000);

        public void Run()
        {
            long before = Stopwatch.GetTimestamp();
            double waited = app.Clock.WaitedSeconds;
            app.RunFrame();
            double all = Stopwatch.GetElapsedTime(before).TotalMilliseconds - (app.Clock.WaitedSeconds - waited) * 1000;
            m_frames.Add((all - app.Drawing.DriverMilliseconds, all));
        }

        public override string ToString()
        {
            double[] own = [.. m_frames.Select(static f => f.own).Order()], all = [.. m_frames.Select(static f => f.all).Order()];
            return string.Create(CultureInfo.InvariantCulture, $"{own.Length} frames, own {own[own.Length / 2]:0.0} (most {string.Join(' ', own.Reverse().Take(4).Select(static f => f.ToString("0", CultureInfo.InvariantCulture)))}) ms, with drawing {all[all.Length / 2]:0.0} (most {string.Join(' ', all.Reverse().Take(4).Select(static f => f.ToString("0", CultureInfo.InvariantCulture)))}) ms");
        }
    }
}
