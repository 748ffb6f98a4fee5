/*
 * Measures a fixed scene in a headless app and prints the results to the console. Run mounts the
 * content, draws one frame to take the start-up time, warms up, then times 300 frames and reads
 * the counters. Its local Step moves BenchScene before it runs the app's frame, so scene time
 * follows the frame number and not the clock: a fast machine and a slow one go through the same
 * views.
 */
using System.Diagnostics;
using System.Globalization;
using Tavrin.Engine;

namespace Tavrin.Game.Benching;

/// <summary>Draws a race-like view as fast as it goes and prints what it cost, one "name: value" a line.</summary>
public static class Bench
{
    private const int WarmUpFrames = 120,
        Frames = 300;

    public static int Run(GameOptions options)
    {
        using var app = new App(
            new AppOptions
            {
                Title = "Tavrin",
                Width = options.Width,
                Height = options.Height,
                IsHeadless = true,
                IsMuted = true,
                Clock = new SystemTime(),
            }
        );
        ContentFolder.Mount(app);
        app.Clock.TargetFrameRate = -1;
        var scene = new BenchScene(app);
        scene.Move(0);
        app.RunFrame();
        app.Drawing.ReadWindow();
        double start = SinceProcessStart();

        // The first frames are slower: code is still being compiled.
        for (int i = 0; i < WarmUpFrames; i++)
            Step(i);
        GC.Collect();
        double[] own = new double[Frames];
        // The array above is allocated before this count begins, so it adds nothing to
        // bytes_per_frame. The bytes are those of this thread alone, while the processor time
        // below is that of the whole process.
        long bytes = GC.GetAllocatedBytesForCurrentThread(),
            begun = Stopwatch.GetTimestamp();
        TimeSpan worked = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < Frames; i++)
        {
            long before = Stopwatch.GetTimestamp();
            Step(WarmUpFrames + i);
            own[i] = Stopwatch.GetElapsedTime(before).TotalMilliseconds - app.Drawing.DriverMilliseconds;
        }
        // Taken before the window is read back, so that the readback's memory doesn't count. Its
        // time does count, in both the seconds and the processor time.
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        app.Drawing.ReadWindow();
        double seconds = Stopwatch.GetElapsedTime(begun).TotalSeconds;
        worked = Environment.CpuUsage.TotalTime - worked;
        if (options.Shot.Length > 0)
            File.WriteAllBytes(options.Shot, Pictures.EncodePng(app.Drawing.ReadWindow(), app.Window.Width, app.Window.Height));

        Print("frames_per_second", Frames / seconds);
        // The middle one: other programs must not count.
        Array.Sort(own);
        Print("own_ms_per_frame", own[Frames / 2]);
        Print("processor_ms_per_frame", worked.TotalMilliseconds / Frames);
        Print("bytes_per_frame", bytes / (double)Frames);
        Print("draw_calls", app.Drawing.DrawCalls);
        Print("start_ms", start);
        Print("peak_mb", Process.GetCurrentProcess().PeakWorkingSet64 / 1048576.0);
        return 0;

        void Step(int frame)
        {
            // Frame 120, the first one measured, shows the scene at 2 s.
            scene.Move(frame / 60f);
            app.RunFrame();
        }
    }

    private static void Print(string name, double value) =>
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{name}: {value:0.##}"));

    private static double SinceProcessStart()
    {
        using var process = Process.GetCurrentProcess();
#pragma warning disable RS0030 // the process's age is a matter of the machine's clock
        return (DateTime.Now - process.StartTime).TotalMilliseconds;
#pragma warning restore RS0030
    }
}
