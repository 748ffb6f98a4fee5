namespace Tavrin.Server.Races;

/// <summary>Several courses in a row on one battery: the prize goes by the times together.</summary>
internal static class LongRun
{
    /// <summary>What a stage counts that wasn't finished.</summary>
    public static int RetireTime(GameServer server) => server.Economy.Int("world.longRun.retireTimeMs");

    /// <summary>Each step of the prize by the time for all courses together that it asks for, the slowest first.</summary>
    public static List<int> PrizeTimes(GameServer server, WorldMap map) =>
        [
            .. server
                .Economy.Rows("world.longRun.rewardByTotal")
                .Select(row => (int)(1000 * map.Stages.Sum(stage => TimeOf(stage.raceCourseId, row)))),
        ];

    private static double TimeOf(int course, Economy.Row step) => RaceCatalogue.Default.Courses[course].TimeOf(step.Number("totalShare"));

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
            if (total <= series.Sum(run => TimeOf(run.CourseId, row)))
                best = row.Items("rewardList");
        }
        return best;
    }
}
