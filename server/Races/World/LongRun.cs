namespace Tavrin.Server.Races;

/// <summary>Several courses in a row on one battery: the prize goes by the times together.</summary>
internal static class LongRun
{
    /// <summary>What a stage counts that wasn't finished.</summary>
    public static int RetireTime(GameServer server) => server.Economy.Int("world.longRun.retireTimeMs");

    /// <summary>Falls due with the last course of the series.</summary>
    public static List<SimpleItem> Rewards(GameServer server, EntryDocument entry, List<EntryDocument> series)
    {
        WorldMap? map = server.World.MapOf(WorldRaces.StageOf(entry.RaceId));
        if (
            map is not { IsContinuous: true }
            || series.Count < map.Stages.Count
            || WorldRaces.StageOf(entry.RaceId) != map.Stages[^1].raceWorldStageId
        )
            return [];
        double total = series.Sum(run => run.HasFinished ? run.OwnRow.time : RetireTime(server)) / 1000.0;
        List<SimpleItem> best = [];
        foreach (Economy.Row row in server.Economy.Rows("world.longRun.rewardByTotal"))
        {
            if (total <= series.Sum(run => RaceCatalogue.Default.Courses[run.CourseId].TimeOf(row.Number("totalShare"))))
                best = row.Items("rewardList");
        }
        return best;
    }
}
