/*
 * Plays one computed race several times through the game's real scenes and measures the frames of
 * each stage. Run computes the race and waits for the title; Race then logs in, opens the replay,
 * waits for it to be built, taps through the introduction, measures the steady part and goes back
 * to the title. The stages are told apart by which scenes are loaded and by the manager's event,
 * with one FrameCosts for each. Frames run through Until or directly on the app are not measured.
 */
using System.Diagnostics;
using System.Globalization;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Racing;

namespace Tavrin.Game.Benching;

/// <summary>
/// Goes from the title to the same race three times, with its displays and commentary, and prints what the frames cost: the game's own
/// work, and all of it with the drawing. Run it in a window: without one, workers hold frames up.
/// </summary>
public sealed class RaceBench(App app, GameOptions options)
{
    private const int Races = 3,
        FirstFrames = 120,
        SteadyFrames = 600,
        FramesBetweenTaps = 30;

    public int Run()
    {
        string[] words = (options.Race ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The first word of the option is a number, 1007 if there is none, and the others are
        // passed on as a list. A first word that isn't a number ends the run with an exception.
        ComputedRace race = ExampleRace.Run(
            words.Length > 0 ? int.Parse(words[0], CultureInfo.InvariantCulture) : 1007,
            1,
            [.. words.Skip(1)]
        );
        Console.WriteLine(
            $"{race.Record.courseData!.sectionList.Count} pieces, {race.Record.raceRecordList.Count} machines; milliseconds: the middle frame, then the longest"
        );
        // Loaded isn't enough: a scene that is still opening or closing would overlap with the
        // change that Race asks for.
        Until(() => SceneStock.Contains(SceneID.Title) && IsSettled);
        for (int i = 0; i < Races; i++)
            Race(race, i + 1);
        return 0;
    }

    private static bool IsSettled => !SceneStock.IsLoadingScene && !SceneStock.IsClosingScene;

    private void Race(ComputedRace race, int number)
    {
        LogIn(); // the title forgets what it had loaded
        FrameCosts opening = new(app),
            building = new(app),
            starting = new(app),
            steady = new(app);
        SceneStock
            .GetActiveSceneObject()!
            .FadeScene(
                SceneID.Race,
                Color.Black,
                [new RaceSceneManager.SceneArgs { RaceType = RaceSceneManager.SceneArgs.Type.REPLAY, RaceResult = race.Record }]
            );
        while (!SceneStock.Contains(SceneID.Race))
            opening.Run();

        long begun = Stopwatch.GetTimestamp();
        bool is_built = false;
        RaceManager? manager = null;
        while (!is_built)
        {
            building.Run();
            // The manager appears some frames after its scene, so it is looked for after each
            // frame until it is found, and the event is subscribed to once. The event ends the
            // loop after the frame in which it fires.
            if (manager is null && (manager = FindManager()) is not null)
                manager.OnFinishedBuildRaceData += () => is_built = true;
        }
        double seconds = Stopwatch.GetElapsedTime(begun).TotalSeconds;

        for (int frame = 1; !SceneStock.Contains(SceneID.RaceInRaceHUD); frame++)
        {
            // A press at frame 30 and its release at frame 31, then again at 60 and 61. The touch
            // is set before the frame runs, so that this frame can see it. Without a SKIP key the
            // middle of the window is tapped.
            if (frame % FramesBetweenTaps < 2)
                app.Input.Touch(
                    0,
                    ScreenSearch.FindTouchable(app, "SKIP")?.point ?? app.Window.Size / 2,
                    frame % FramesBetweenTaps == 0 ? TouchPhase.Began : TouchPhase.Ended
                );
            starting.Run();
        }
        // The first frames with the race's display still count as starting, which keeps their cost
        // out of the steady figures.
        for (int i = 0; i < FirstFrames; i++)
            starting.Run();
        for (int i = 0; i < SteadyFrames; i++)
            steady.Run();
        Console.WriteLine(
            string.Create(
                CultureInfo.InvariantCulture,
                $"""
                race {number}: built in {seconds:0.00} s
                  opening  {opening}
                  building {building}
                  starting {starting}
                  steady   {steady}; {steady.Allocations}
                """
            )
        );
        SceneStock.GetActiveSceneObject()!.FadeScene(SceneID.Title, Color.Black);
        // The race has to be gone as well, or the next round would find it loaded and measure no
        // opening at all.
        Until(() => SceneStock.Contains(SceneID.Title) && !SceneStock.Contains(SceneID.Race) && IsSettled);
        for (int i = 0; i < FirstFrames; i++)
            app.RunFrame();
    }

    private void LogIn()
    {
        Routine login = app.Routines.Start(DebugAccount.LogIn());
        Until(() => login.IsOver);
        AssetBundleCache bundles = DataAsset.Get<AssetBundleCache>();
        // Null means that there is nothing to download.
        if (bundles.GenerateDownloadAllProcedure() is not { } downloads)
            return;
        bundles.StartDownloadAllProcedure(downloads);
        // The condition does the work: each check moves the download on by a step and keeps the
        // state it returns, and Until draws a frame between two checks.
        Until(() => (downloads = bundles.UpdateDownloadAllProcedure(downloads)) is null || downloads.IsComplete);
    }

    private RaceManager? FindManager() =>
        app
            .Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
            .FirstOrDefault(static root => root.Name == RaceDirector.NodeName)
            ?.GetComponent<RaceManager>();

    /// <summary>
    /// Checks before it draws, so a condition that already holds costs no frame. There is no limit
    /// of time: the condition must be one that frames can bring about.
    /// </summary>
    private void Until(Func<bool> condition)
    {
        while (!condition())
            app.RunFrame();
    }

    private sealed class FrameCosts(App app)
    {
        private readonly List<(double own, double all, long bytes)> m_frames = [];

        public void Run()
        {
            // Allocations are counted for this thread only. The difference is taken before the
            // list grows, so the bench's own list doesn't show up in it.
            long before = Stopwatch.GetTimestamp(),
                bytes = GC.GetAllocatedBytesForCurrentThread();
            double waited = app.Clock.WaitedSeconds;
            app.RunFrame();
            // Time spent waiting for the next frame isn't work. A frame of 16.7 ms that waited 12
            // ms costs 4.7 ms, and with 1.5 ms in the driver its own share is 3.2 ms.
            double all = Stopwatch.GetElapsedTime(before).TotalMilliseconds - (app.Clock.WaitedSeconds - waited) * 1000;
            m_frames.Add((all - app.Drawing.DriverMilliseconds, all, GC.GetAllocatedBytesForCurrentThread() - bytes));
        }

        public string Allocations =>
            $"{m_frames.Count(static f => f.bytes > 0)} frames allocate, {m_frames.Sum(static f => f.bytes)} bytes in all";

        public override string ToString() =>
            $"{m_frames.Count, 4} frames, own {Text(m_frames.Select(static f => f.own))}, with drawing {Text(m_frames.Select(static f => f.all))}";

        private static string Text(IEnumerable<double> costs)
        {
            // Sorted from the longest down, so the first five are the worst frames and the one at
            // half the length is the middle. At least one frame must have been measured, or there
            // is no middle to read.
            double[] sorted = [.. costs.OrderDescending()];
            return string.Create(
                CultureInfo.InvariantCulture,
                $"{sorted[sorted.Length / 2]:0.0} ({string.Join(' ', sorted.Take(5).Select(static c => c.ToString("0.0", CultureInfo.InvariantCulture)))})"
            );
        }
    }
}
