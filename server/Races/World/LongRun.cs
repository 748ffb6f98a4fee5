using Tavrin.Protocol.Master;

namespace Tavrin.Server.Races;

/// <summary>A map's series: several courses in a row on one battery. The prize goes by the times together.</summary>
internal sealed class LongRun(Request request, WorldMap map)
{
    /// <summary>What a stage counts that wasn't finished.</summary>
    public int RetireTime => request.Server.Economy.Int("world.longRun.retireTimeMs");

    /// <summary>Each step of the prize by the time for all courses together that it asks for, the slowest first.</summary>
    public List<int> PrizeTimes => [.. PrizeSteps.Select(step => (int)(1000 * map.Stages.Sum(stage => TimeOf(stage.raceCourseId, step))))];

    private IEnumerable<Economy.Row> PrizeSteps => request.Server.Economy.Rows("world.longRun.rewardByTotal");

    /// <summary>All races there that are still known, also those of earlier series.</summary>
    private IEnumerable<EntryDocument> Races =>
        request.Service<RaceEntries>().All.Where(entry => request.Server.World.MapOf(WorldRaces.StageOf(entry.RaceId)) == map);

    /// <summary>The series that a race belongs to; nothing for a race by itself.</summary>
    public static LongRun? Of(Request request, EntryDocument entry) =>
        request.Server.World.MapOf(WorldRaces.StageOf(entry.RaceId)) is { IsContinuous: true } map ? new LongRun(request, map) : null;

    /// <summary>The races already run of the series that is going on. It ends when one of them is closed: it is paid but once.</summary>
    public List<EntryDocument> Begun()
    {
        List<EntryDocument> run = [.. Races];
        run.RemoveRange(0, Math.Max(0, run.FindLastIndex(entry => PlaceOf(entry) == 0)));
        return run.Count < map.Stages.Count && run.TrueForAll(static entry => entry.Payment is null) ? run : [];
    }

    /// <summary>From 0.</summary>
    public int PlaceOf(RaceWorldStageMaster stage) => PlaceOf(stage.raceWorldStageId);

    private int PlaceOf(EntryDocument entry) => PlaceOf(WorldRaces.StageOf(entry.RaceId));

    private int PlaceOf(int stageId) => map.Stages.ToList().FindIndex(stage => stage.raceWorldStageId == stageId);

    /// <summary>What one race costs of the whole, so that one that runs is paid for, and none that doesn't.</summary>
    /// <param name="before">Races of the series that were run.</param>
    public int ShareOf(int whole, int before)
    {
        return UpTo(before + 1) - UpTo(before);

        // Rounded up: the first race alone is never the cheapest.
        int UpTo(int races) => (int)Math.Ceiling(whole * races / (double)map.Stages.Count);
    }

    /// <summary>The part of a whole race's coins and experience that a race brings. Series pay better than other races, but only a few times
    /// a day: one that was cut counts for none of them, and its races bring no more than others.</summary>
    public double Worth(EntryDocument entry)
    {
        int still = map.Stages.Count - 1 - PlaceOf(entry);
        bool isWhole = Races.Where(other => other.Id >= entry.Id).ElementAtOrDefault(still) is { } last && IsLast(last);
        return isWhole ? 1 : 1.0 / map.Stages.Count;
    }

    /// <summary>Falls due with the last course of the series.</summary>
    public List<SimpleItem> Rewards(EntryDocument entry)
    {
        List<EntryDocument> series = [.. Races.Where(other => other.Id <= entry.Id).TakeLast(map.Stages.Count)];
        if (series.Count < map.Stages.Count || !IsLast(entry))
            return [];
        double total = series.Sum(run => run.HasFinished ? run.OwnRow.time : RetireTime) / 1000.0;
        return PrizeSteps
            .Where(step => total <= series.Sum(run => TimeOf(run.CourseId, step)))
            .Select(static step => step.Items("rewardList"))
            .LastOrDefault()
            ?? [];
    }

    private bool IsLast(EntryDocument entry) => PlaceOf(entry) == map.Stages.Count - 1;

    private static double TimeOf(int course, Economy.Row step) => RaceCatalogue.Default.Courses[course].TimeOf(step.Number("totalShare"));
}
