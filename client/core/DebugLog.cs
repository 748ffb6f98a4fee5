/*
 * Writes development messages to the engine's log at three levels. Each public method is a thin
 * front that fixes the level, and for some areas of the game the tag too, then hands its format
 * and arguments to Output. Output checks the condition, fills in the format, puts the tag in front
 * and picks the engine's method for the level. The general methods stay in a build with either
 * switch, those for an area only with DEVELOP_ROM. No state is kept, so calls need no order.
 */
using System.Diagnostics;
using System.Globalization;

namespace Tavrin.Client.Core;

/// <summary>Notes for development, filled in like any format. Where neither build switch is set, calls and their arguments aren't compiled
/// at all.</summary>
public static class DebugLog
{
    /// <summary>
    /// Conditional takes these as names of compilation symbols and looks them up where the calling
    /// code is compiled, so a misspelt name would remove calls without any error.
    /// </summary>
    private const string DEVELOP = "DEVELOP_ROM",
        LOG = "ENABLE_LOG";

    /// <summary>
    /// Two Conditional attributes on one method mean that either symbol is enough. As the arguments
    /// vanish with the call, they must not do work the game depends on, such as counting something
    /// up.
    /// </summary>
    [Conditional(DEVELOP), Conditional(LOG)]
    public static void Log(string format, params object?[] args) => Output(LogLevel.Info, tag: "", format, args);

    /// <summary>
    /// A format followed by one text, as in Log("saved {0}", "a"), binds to this overload, because
    /// a string fits a string better than an object. Output turns the two round again.
    /// </summary>
    [Conditional(DEVELOP), Conditional(LOG)]
    public static void Log(string tag, string format, params object?[] args) => Output(LogLevel.Info, tag, format, args);

    [Conditional(DEVELOP), Conditional(LOG)]
    public static void Warning(string format, params object?[] args) => Output(LogLevel.Warning, tag: "", format, args);

    [Conditional(DEVELOP), Conditional(LOG)]
    public static void Warning(string tag, string format, params object?[] args) => Output(LogLevel.Warning, tag, format, args);

    [Conditional(DEVELOP), Conditional(LOG)]
    public static void Error(string format, params object?[] args) => Output(LogLevel.Error, tag: "", format, args);

    [Conditional(DEVELOP), Conditional(LOG)]
    public static void Error(string tag, string format, params object?[] args) => Output(LogLevel.Error, tag, format, args);

    /// <summary>
    /// With ENABLE_LOG alone this call is dropped, while Log("Race", ...) would stay.
    /// </summary>
    [Conditional(DEVELOP)]
    public static void RaceLog(string format, params object?[] args) => Output(LogLevel.Info, "Race", format, args);

    [Conditional(DEVELOP)]
    public static void NetworkLog(string format, params object?[] args) => Output(LogLevel.Info, "Network", format, args);

    [Conditional(DEVELOP)]
    public static void SystemLog(string format, params object?[] args) => Output(LogLevel.Info, "System", format, args);

    [Conditional(DEVELOP)]
    public static void MenuLog(string format, params object?[] args) => Output(LogLevel.Info, "Menu", format, args);

    [Conditional(DEVELOP)]
    public static void LotteryLog(string format, params object?[] args) => Output(LogLevel.Info, "Lottery", format, args);

    /// <summary>
    /// The condition is tested in Output, so the arguments are worked out even when it is false.
    /// </summary>
    [Conditional(DEVELOP)]
    public static void RaceLogIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Info, "Race", format, args, condition);

    [Conditional(DEVELOP)]
    public static void NetworkLogIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Info, "Network", format, args, condition);

    [Conditional(DEVELOP)]
    public static void SystemLogIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Info, "System", format, args, condition);

    [Conditional(DEVELOP)]
    public static void MenuLogIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Info, "Menu", format, args, condition);

    [Conditional(DEVELOP)]
    public static void LotteryLogIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Info, "Lottery", format, args, condition);

    [Conditional(DEVELOP)]
    public static void RaceWarning(string format, params object?[] args) => Output(LogLevel.Warning, "Race", format, args);

    [Conditional(DEVELOP)]
    public static void NetworkWarning(string format, params object?[] args) => Output(LogLevel.Warning, "Network", format, args);

    [Conditional(DEVELOP)]
    public static void SystemWarning(string format, params object?[] args) => Output(LogLevel.Warning, "System", format, args);

    [Conditional(DEVELOP)]
    public static void MenuWarning(string format, params object?[] args) => Output(LogLevel.Warning, "Menu", format, args);

    [Conditional(DEVELOP)]
    public static void LotteryWarning(string format, params object?[] args) => Output(LogLevel.Warning, "Lottery", format, args);

    [Conditional(DEVELOP)]
    public static void RaceWarningIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Warning, "Race", format, args, condition);

    [Conditional(DEVELOP)]
    public static void NetworkWarningIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Warning, "Network", format, args, condition);

    [Conditional(DEVELOP)]
    public static void SystemWarningIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Warning, "System", format, args, condition);

    [Conditional(DEVELOP)]
    public static void MenuWarningIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Warning, "Menu", format, args, condition);

    [Conditional(DEVELOP)]
    public static void LotteryWarningIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Warning, "Lottery", format, args, condition);

    [Conditional(DEVELOP)]
    public static void RaceError(string format, params object?[] args) => Output(LogLevel.Error, "Race", format, args);

    [Conditional(DEVELOP)]
    public static void SystemError(string format, params object?[] args) => Output(LogLevel.Error, "System", format, args);

    [Conditional(DEVELOP)]
    public static void SystemErrorIf(bool condition, string format, params object?[] args) =>
        Output(LogLevel.Error, "System", format, args, condition);

    /// <summary>
    /// The methods without a condition leave it at true and so always write.
    /// </summary>
    private static void Output(LogLevel level, string tag, string format, object?[] args, bool condition = true)
    {
        // Tested before anything else, so that a false condition costs no formatting.
        if (!condition)
            return;
        // A call with a format and one text looks like one with a tag.
        if (tag.Contains("{0", StringComparison.Ordinal))
            (tag, format, args) = ("", tag, [format]);
        // Taken after the swap above, so that the fallback is the real format and not the text
        // meant to fill it.
        string text = format;
        try
        {
            // The invariant culture writes 1.5 with a point whatever the language of the device. A
            // stray brace, or a placeholder without an argument, throws; the message is then
            // logged unfilled instead of stopping the game.
            text = string.Format(CultureInfo.InvariantCulture, format, args);
        }
        catch (FormatException) { } // it stays as it is
        // Added after formatting, so braces in a tag aren't read as placeholders: Log("Race", "lap
        // {0}", 2) gives "[Race]lap 2".
        if (tag.Length > 0)
            text = $"[{tag}]{text}";
        if (level == LogLevel.Error)
            Engine.Log.Error(text);
        else if (level == LogLevel.Warning)
            Engine.Log.Warning(text);
        else
            Engine.Log.Info(text);
    }
}
