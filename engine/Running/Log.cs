using System.Diagnostics;

namespace Tavrin.Engine;

public enum LogLevel
{
    Debug,
    Info,
    Warning,
    Error,
}

/// <summary>One line a message. Rooms may listen; tests count errors.</summary>
public static class Log
{
    private static readonly HashSet<string> s_said = [];
    private static readonly Lock s_lock = new();

    public static LogLevel Lowest { get; set; } = LogLevel.Info;
    public static int Errors { get; private set; }
    public static event Action<LogLevel, string>? Written;

    /// <summary>Whether each message that only informs says where it comes from.</summary>
    public static bool HasTraces { get; set; }

    public static void Debug(string text) => Write(LogLevel.Debug, text);

    public static void Info(string text) => Write(LogLevel.Info, HasTraces ? $"{text}\n{new StackTrace(1, true)}" : text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    public static void Exception(Exception e, string where) =>
        Write(LogLevel.Error, $"{where}: {(e is System.Reflection.TargetInvocationException { InnerException: { } inner } ? inner : e)}");

    /// <summary>Says the same thing only once a run: missing content and the like.</summary>
    public static void Once(LogLevel level, string text)
    {
        lock (s_lock)
            if (!s_said.Add(text))
                return;
        Write(level, text);
    }

    private static void Write(LogLevel level, string text)
    {
        if (level == LogLevel.Error)
            Errors++;
        Written?.Invoke(level, text);
        if (level < Lowest)
            return;
        (level >= LogLevel.Warning ? Console.Error : Console.Out).WriteLine(
            level >= LogLevel.Warning ? $"{level.ToString().ToLowerInvariant()}: {text}" : text
        );
    }
}
