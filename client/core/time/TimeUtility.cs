namespace Tavrin.Client.Core;

/// <summary>
/// The game's clock: the server's time of the last answer plus what has passed since, in unix seconds. Before the first answer it
/// is the device's time.
/// </summary>
public static class TimeUtility
{
    private sealed record Base(long UnixTime, double StartUpTime);

    private static readonly Base s_unset = new(0, 0);

    // One reference, so that no thread sees a new time with an old start.
    private static volatile Base s_base = s_unset;

    /// <summary>0 returns to the device's time.</summary>
    public static void SetBaseUnixTime(long unix_time) => s_base = new Base(unix_time, App.Current.Clock.RealTime);

    public static long GetBaseUnixTime() => s_base.UnixTime;

    public static long GetNowUnixTime()
    {
        Base current = s_base;
        return current.UnixTime == 0
            ? GetNwoUnixTimeWithoutOffset()
            : current.UnixTime + (long)(App.Current.Clock.RealTime - current.StartUpTime);
    }

    /// <summary>The device's own time, for the time stamps of requests.</summary>
    public static long GetNwoUnixTimeWithoutOffset() => App.Current.Clock.Now.ToUnixTimeSeconds();

    /// <summary>When the clock strikes next: the game's day, its offers and events begin and end on the hour.</summary>
    public static long GetNextHour()
    {
        const int HOUR = 3600;
        long now = GetNowUnixTime();
        return now + HOUR - (long)ConvertLocalFromUnixTime(now).TimeOfDay.TotalSeconds % HOUR;
    }

    public static bool IsStartTime(long start) => start < GetNowUnixTime();

    public static bool IsValidTime(long start, long end)
    {
        long now = GetNowUnixTime();
        return start <= now && now <= end;
    }

    public static DateTime ConvertFromUnixTime(long unix_time) => DateTimeOffset.FromUnixTimeSeconds(unix_time).UtcDateTime;

    public static DateTime ConvertLocalFromUnixTime(long unix_time) =>
        TimeZoneInfo.ConvertTimeFromUtc(ConvertFromUnixTime(unix_time), App.Current.Clock.Zone);

    /// <summary>Reads the calendar fields as UTC, whatever the date's kind.</summary>
    public static long ConvertToUnixTime(DateTime date) =>
        new DateTimeOffset(DateTime.SpecifyKind(date, DateTimeKind.Unspecified), TimeSpan.Zero).ToUnixTimeSeconds();

    public static long ConvertLocalToUnixTime(DateTime date) =>
        ConvertToUnixTime(date) - (date.Kind == DateTimeKind.Utc ? 0 : (long)App.Current.Clock.Zone.GetUtcOffset(date).TotalSeconds);

    public static long FormatDate(long unix_time) => FormatDate(ConvertFromUnixTime(unix_time));

    /// <summary>A number whose digits read YYYYMMDDhhmmss.</summary>
    public static long FormatDate(DateTime date) =>
        ((((date.Year * 100L + date.Month) * 100 + date.Day) * 100 + date.Hour) * 100 + date.Minute) * 100 + date.Second;
}
