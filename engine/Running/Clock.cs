using System.Diagnostics;

namespace Tavrin.Engine;

/// <summary>All clocks of a run. Inside a fixed step the frame time is the step.</summary>
public sealed class Clock(TimeSource source)
{
    public const double StepInterval = 0.02;
    private const double LongestFrame = 0.25;

    /// <summary>While nobody sees the window.</summary>
    private const double HiddenFrame = 0.2;
    private double m_last,
        m_step_debt,
        m_next_frame_at;
    private float m_delta,
        m_step_scale; // a change of the scale counts from the next frame on

    /// <summary>Scaled time of this frame.</summary>
    public float Delta => InFixedStep ? FixedStep : m_delta;
    public float UnscaledDelta { get; private set; }

    /// <summary>Scaled and unscaled time since the start, as of this frame's begin.</summary>
    public double Time { get; private set; }
    public double UnscaledTime { get; private set; }

    /// <summary>Real time since the start, at this moment.</summary>
    public double RealTime => source.Seconds;

    /// <summary>Real time since this frame began: what long work asks before it goes on.</summary>
    public double FrameAge => source.Seconds - m_last;

    /// <summary>The date and time of this run: the machine's in a window, a fixed beginning plus the run's time when headless.</summary>
    public DateTimeOffset Now => source.Now;

    /// <summary>Of the player's clock.</summary>
    public TimeZoneInfo Zone => source.LocalTimeZone;
    public int FrameNumber { get; private set; }
    public float TimeScale { get; set; } = 1;

    /// <summary>Scaled time stands still, whatever its scale.</summary>
    public bool IsHeld { get; set; }

    /// <summary>Game time of one fixed step; there are always 50 a real second, and none at scale 0.</summary>
    public float FixedStep => (float)(StepInterval * (InFixedStep ? m_step_scale : TimeScale));
    public bool InFixedStep { get; internal set; }

    /// <summary>Share of a step that has passed since the last one, to place bodies between steps.</summary>
    public float StepFraction => (float)(m_step_debt / StepInterval);

    /// <summary>Frames a second that the game wants; -1 = as many as the screen shows.</summary>
    public int TargetFrameRate { get; set; } = 60;

    internal void BeginFrame()
    {
        source.BeginFrame(TargetFrameRate);
        double now = source.Seconds;
        double passed = FrameNumber == 0 ? 0 : Math.Clamp(now - m_last, 0, LongestFrame);
        m_last = now;
        FrameNumber++;
        UnscaledDelta = (float)passed;
        UnscaledTime += passed;
        float scale = IsHeld ? 0 : TimeScale;
        m_delta = (float)(passed * scale);
        Time += passed * scale;
        if (scale > 0)
            m_step_debt += passed;
    }

    internal int TakeFixedSteps()
    {
        if (TimeScale <= 0 || IsHeld)
            return 0;
        m_step_scale = TimeScale;
        int steps = (int)((m_step_debt + 1e-9) / StepInterval);
        m_step_debt -= steps * StepInterval;
        return steps;
    }

    /// <summary>Real time that frames were early, all together.</summary>
    public double WaitedSeconds { get; private set; }

    internal void WaitForNextFrame(bool isHidden)
    {
        if (TargetFrameRate <= 0 && !isHidden)
            return;
        double interval = isHidden ? HiddenFrame : 1.0 / TargetFrameRate,
            now = source.Seconds;
        m_next_frame_at = Math.Max(m_next_frame_at + interval, now - interval);
        source.WaitUntil(m_next_frame_at);
        WaitedSeconds += source.Seconds - now;
    }
}

/// <summary>Where time comes from. Whatever runs beside the game and takes a <see cref="TimeProvider"/> lives in the same time with it.</summary>
public abstract class TimeSource : TimeProvider
{
    public DateTimeOffset Now => GetUtcNow();

    /// <summary>Since the start.</summary>
    public abstract double Seconds { get; }

    public virtual void BeginFrame(int targetFrameRate) { }

    public virtual void WaitUntil(double seconds) { }
}

/// <summary>The machine's clock. It goes on while the computer sleeps.</summary>
public sealed partial class SystemTime : TimeSource
{
    private const int LinuxBootTime = 7,
        AppleMonotonic = 6;
    private readonly double m_start = Uptime();

    public override double Seconds => Uptime() - m_start;

    /// <summary>.NET's stopwatch counts sleep on Windows only.</summary>
    private static unsafe double Uptime()
    {
        nint* time = stackalloc nint[2]; // seconds, nanoseconds
        return !OperatingSystem.IsWindows() && GetTime(OperatingSystem.IsMacOS() ? AppleMonotonic : LinuxBootTime, time) == 0
            ? time[0] + time[1] * 1e-9
            : Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
    }

    [System.Runtime.InteropServices.LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static unsafe partial int GetTime(int clock, nint* time);

    public override void WaitUntil(double seconds)
    {
        double left = seconds - Seconds;
        if (left > 0)
            SDL.SDL3.SDL_DelayNS((ulong)(left * 1e9)); // .NET's own waits count whole milliseconds
    }
}

/// <summary>Time that moves by one frame a frame, however long it takes: runs repeat exactly.</summary>
public sealed class SteppedTime(DateTimeOffset? beginning = null) : TimeSource
{
    private readonly DateTimeOffset m_beginning = beginning ?? new DateTimeOffset(2027, 1, 4, 9, 0, 0, TimeSpan.Zero);
    private double m_seconds;
    private bool m_started;

    public override double Seconds => m_seconds;

    public override DateTimeOffset GetUtcNow() => m_beginning.AddSeconds(m_seconds);

    /// <summary>How long each frame takes, as on a slow machine; null = as long as the game wants.</summary>
    public Func<double>? Pace { get; set; }

    /// <summary>In each country the same hour.</summary>
    public override TimeZoneInfo LocalTimeZone => TimeZoneInfo.Utc;

    /// <summary>Nothing begins by itself: the machine's time would make runs differ.</summary>
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, period);

    /// <summary>It is later now, without the frames in between.</summary>
    public void Skip(TimeSpan time) => m_seconds += time.TotalSeconds;

    public override void BeginFrame(int targetFrameRate)
    {
        if (m_started)
            m_seconds += Pace?.Invoke() ?? 1.0 / (targetFrameRate > 0 ? targetFrameRate : 60);
        m_started = true;
    }
}
