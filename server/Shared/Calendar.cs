namespace Tavrin.Server;

/// <summary>A stretch of time that has a number: number n + 1 starts when n ends. Times are unix seconds.</summary>
public readonly record struct Window(string Kind, long Number, long Start, long End)
{
    /// <summary>The name under which <see cref="Counters"/> count in it.</summary>
    public string Period => $"{Kind}:{Number}";
}

/// <summary>Game days and everything that repeats. The day changes at 04:00 local time.</summary>
public sealed class Calendar(TimeZoneInfo zone)
{
    /// <summary>How long a season of the cup lasts, and all that ends with it.</summary>
    public const int SeasonDays = 7;

    private const int DayStartHour = 4;
    private static readonly DateTime FirstMonday = new(1970, 1, 5);

    /// <summary>Number of the game day: days since 1970-01-01.</summary>
    public long Day(long now) => (long)Math.Floor((Local(now) - DateTime.UnixEpoch).TotalDays);

    /// <summary>0 is Monday.</summary>
    public static int Weekday(long day) => (int)((day + 3) % 7);

    /// <summary>Unix seconds of a time of a game day; hours below 4 are those after midnight.</summary>
    public long At(long day, int hour, int minute = 0) =>
        Utc(DateTime.UnixEpoch.AddDays(day).AddHours(hour < DayStartHour ? hour + 24 : hour).AddMinutes(minute));

    /// <summary>
    /// The window in which a moment lies. Kinds: day, week, season, lineUp (8 hours), fortnight (from every second Monday: PvP,
    /// draw steps), team (28 days), month, weekend (Saturday and Sunday; between them the next one).
    /// </summary>
    public Window Window(string kind, long now)
    {
        DateTime local = Local(now);
        long weeks = (long)Math.Floor((local - FirstMonday).TotalDays / 7);
        return kind switch
        {
            "day" => Days(kind, Day(now), DateTime.UnixEpoch, 1),
            "week" => Days(kind, weeks, FirstMonday, 7),
            // Named as a week: players' counters of a running season have that name.
            "season" => Days("week", (long)Math.Floor((local - FirstMonday).TotalDays / SeasonDays), FirstMonday, SeasonDays),
            "fortnight" => Days(kind, weeks / 2, FirstMonday, 14),
            "team" => Days(kind, weeks / 4, FirstMonday, 28),
            "weekend" => new Window(
                kind,
                weeks,
                Utc(FirstMonday.AddDays(weeks * 7 + 5).AddHours(DayStartHour)),
                Utc(FirstMonday.AddDays(weeks * 7 + 7).AddHours(DayStartHour))
            ),
            "month" => Month(kind, local),
            "lineUp" => LineUp(kind, (long)Math.Floor((local - DateTime.UnixEpoch).TotalHours / 8)),
            _ => throw new ArgumentException($"no window of kind {kind}"),
        };
    }

    /// <summary>Seven game days of one player, from the one in which something happened.</summary>
    public Window WeekFrom(string kind, long time)
    {
        long day = Day(time);
        return new Window(kind, day, At(day, DayStartHour), At(day + 7, DayStartHour));
    }

    private Window Days(string kind, long number, DateTime first, int days) =>
        new(
            kind,
            number,
            Utc(first.AddDays(number * days).AddHours(DayStartHour)),
            Utc(first.AddDays((number + 1) * days).AddHours(DayStartHour))
        );

    private Window LineUp(string kind, long number) =>
        new(
            kind,
            number,
            Utc(DateTime.UnixEpoch.AddHours(number * 8 + DayStartHour)),
            Utc(DateTime.UnixEpoch.AddHours((number + 1) * 8 + DayStartHour))
        );

    private Window Month(string kind, DateTime local)
    {
        DateTime first = new(local.Year, local.Month, 1);
        return new Window(
            kind,
            local.Year * 12 + local.Month - 1,
            Utc(first.AddHours(DayStartHour)),
            Utc(first.AddMonths(1).AddHours(DayStartHour))
        );
    }

    // Local time, moved so that the game day begins at midnight.
    private DateTime Local(long now) => TimeZoneInfo.ConvertTimeFromUtc(DateTime.UnixEpoch.AddSeconds(now), zone).AddHours(-DayStartHour);

    private long Utc(DateTime local)
    {
        var time = DateTime.SpecifyKind(local, DateTimeKind.Unspecified);
        return (long)(time - zone.GetUtcOffset(time) - DateTime.UnixEpoch).TotalSeconds;
    }
}
