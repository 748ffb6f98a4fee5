/*
 * Turns an end time in Unix seconds into a remaining-time text, using the largest unit that fits
 * and dropping the remainder.
 */
namespace Tavrin.Client.Ui;

/// <summary>How long something still lasts, in words.</summary>
public static class TimeLimit
{
    private const int MINUTE = 60,
        HOUR = 60 * MINUTE,
        DAY = 24 * HOUR;

    /// <summary>
    /// A time already past gives 0, never a negative number.
    /// </summary>
    public static long GetLeftLimitSecond(long unixtime) => Math.Max(0, unixtime - TimeUtility.GetNowUnixTime());

    public static string GetTimeLimitText(long unixtime, bool flag_second, string? color = null)
    {
        // 90000 seconds read as 1 day. 59 seconds read as 59 seconds with flag_second and as 1
        // minute without it; 0 then reads as 0 minutes.
        long left = GetLeftLimitSecond(unixtime);
        if (left >= 100 * DAY)
            return TextTable.GetText("TEXT_ID_REMAINING_OVER_99_DAYS");
        (string unit, long number) = left switch
        {
            >= DAY => ("DAY", left / DAY),
            >= HOUR => ("HOUR", left / HOUR),
            < MINUTE when flag_second => ("SECOND", left),
            > 0 and < MINUTE => ("MINUTE", 1), // nothing is over yet
            _ => ("MINUTE", left / MINUTE),
        };
        return TextTable.GetText("TEXT_ID_REMAINING_" + unit, GetColorText(number.ToString(), color));
    }

    public static string GetColorText(string text, string? color) => string.IsNullOrEmpty(color) ? text : $"<color=#{color}>{text}</color>";
}
