namespace Tavrin.Client.Menu;

/// <summary>When a cup or an event may begin, in unix seconds.</summary>
internal static class StartTimes
{
    private const int STEP_MINUTES = 10,
        STEPS = 12,
        HOURS = 72;

    /// <summary>Events of this kind of plan can't be set far ahead.</summary>
    private const int SHORT_NOTICE_PLAN_TYPE = 3;

    /// <summary>Every ten minutes for two hours, the first at least ten minutes from now; then every full hour for three days.</summary>
    public static List<uint> OfEvent(long now, int plan_type)
    {
        DateTime local = TimeUtility.ConvertLocalFromUnixTime(now);
        long first = now - local.Second + (2 * STEP_MINUTES - local.Minute % STEP_MINUTES) * 60;
        List<uint> starts = [.. Enumerable.Range(0, STEPS).Select(step => (uint)(first + step * STEP_MINUTES * 60))];
        if (plan_type == SHORT_NOTICE_PLAN_TYPE)
            return starts;
        long later = starts[^1] + STEP_MINUTES * 60;
        later += (60 - TimeUtility.ConvertLocalFromUnixTime(later).Minute) % 60 * 60;
        return [.. starts, .. Enumerable.Range(0, HOURS).Select(hour => (uint)(later + hour * 3600))];
    }

    /// <summary>By the player's own calendar.</summary>
    public static List<List<uint>> ByDay(IEnumerable<uint> starts) =>
        [.. starts.GroupBy(static start => TimeUtility.ConvertLocalFromUnixTime(start).Date).Select(static day => day.ToList())];
}
