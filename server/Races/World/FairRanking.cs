namespace Tavrin.Server.Races;

/// <summary>The ranking that the last stage of a fair keeps: the player among made-up racers, counted on the last day.</summary>
public sealed class FairRanking : CommandGroup
{
    private const int Day = 86400, Hour = 3600;
    private const int Others = 200, Best = 10;
    private const double Slowest = 0.1, Fastest = 1.15;

    private enum Phase { Open = 1, Counting = 2, Result = 3 }

    /// <summary>Open until the last day of the week; an hour of counting, then the result.</summary>
    public static TimeAttackStage Stage(WorldMap map, MapDocument standing, Window window) => new()
    {
        raceWorldStageId = map.Stages[^1].raceWorldStageId,
        openedAt = window.Start,
        closedAt = window.End - Day,
        aggregateClosedAt = window.End - Day + Hour,
        resultConfirmationClosedAt = window.End,
        status = standing.RankingSeen ? 2 : standing.RankedTime > 0 ? 1 : 0,
    };

    [Command("race/world/timeAttackRanking/overallRank")]
    public ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank Ranking(Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingOverallRank body)
    {
        var (map, standing, phase) = Find(request, body.raceWorldStageId);
        var lines = Lines(request, map, standing);
        return new ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank
        {
            eventTitle = $"TEXT_ID_WORLD_MAP_{map.Id}",
            ownTimeAttackRank = lines.Find(line => line.profileId == request.Player.ProfileId) ?? Own(request, 0, 0),
            updateTimestamp = request.Now,
            thresholdRank = Best,
            thresholdTime = lines[Best - 1].time,
            timeAttackRankList = lines,
            topRankParts = [.. Server.Rivals.Nearest(map.Stages[^1].raceCourseId, [lines[0].time / 1000.0])
                .SelectMany(best => RaceCatalogue.Default.Stages[best.StageId].Rivals[best.Rival].Machine.Parts)
                .Select(part => new SimpleParts { partsId = part.Value, rarity = RaceCatalogue.Default.Parts[part.Value].Rarity })],
            eventStatus = (int)phase,
        };
    }

    [Command("race/world/timeAttackRanking/selfRank")]
    public ApiTavrinResponseRaceWorldTimeAttackRankingSelfRank OwnRank(Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingSelfRank body)
    {
        var (map, standing, _) = Find(request, body.raceWorldStageId);
        return new ApiTavrinResponseRaceWorldTimeAttackRankingSelfRank { rank = Rank(request, map, standing) };
    }

    [Command("race/world/timeAttackRanking/remunerationContent")]
    public ApiTavrinResponseRaceWorldTimeAttackRankingRemunerationContent Prizes(Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingRemunerationContent body) => new()
    {
        rewardItemList = [.. Server.Economy.Rows("world.fairTimeAttack.reward")
            .Select(row => new RangeRewardItem { type = 1, minValue = row.Int("minValue"), maxValue = row.Int("maxValue"),
            simpleItemList = row.Items("simpleItemList") })],
    };

    /// <summary>Gives the prize once the result stands; an empty list when there is nothing to give.</summary>
    [Command("race/world/timeAttackRanking/rewardConfirmation")]
    public ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation TakePrize(Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingRewardConfirmation body)
    {
        var (map, standing, phase) = Find(request, body.raceWorldStageId);
        if (phase != Phase.Result || standing.RankingSeen || standing.RankedTime == 0)
            return new ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation();
        standing.RankingSeen = true;
        request.Store.Save(standing);
        var rank = Rank(request, map, standing);
        if (rank <= Best) request.Happenings.Raise("timeattack.top10");
        if (rank == 1) request.Happenings.Raise("timeattack.rank1");
        var prizes = Server.Economy.Rows("world.fairTimeAttack.reward")
            .Where(row => row.Int("minValue") <= rank && rank <= row.Int("maxValue")).SelectMany(row => row.Items("simpleItemList"));
        return new ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation { rewardList = request.Ledger.Give(prizes) };
    }

    private (WorldMap Map, MapDocument Standing, Phase Phase) Find(Request request, int stageId)
    {
        var progress = request.Service<WorldProgress>();
        var map = Server.World.MapOf(stageId);
        request.Require(map is { IsFair: true } && progress.IsOpen(map), ErrorCode.GAME_RACE_WORLD_NOT_FOUND_STAGE);
        var standing = progress.Map(map);
        var stage = Stage(map, standing, map.OpenAt(request.Calendar, request.Now)!.Value);
        return (map, standing, request.Now < stage.closedAt ? Phase.Open : request.Now < stage.aggregateClosedAt ? Phase.Counting
            : Phase.Result);
    }

    private int Rank(Request request, WorldMap map, MapDocument standing) =>
        standing.RankedTime == 0 ? 0 : 1 + Times(map).Count(time => time < standing.RankedTime);

    private static IEnumerable<int> Times(WorldMap map)
    {
        var course = RaceCatalogue.Default.Courses[map.Stages[^1].raceCourseId];
        return Enumerable.Range(0, Others).Select(i => (int)(course.TimeOf(Fastest - (Fastest - Slowest) * i / (Others - 1)) * 1000));
    }

    private List<TimeAttackRank> Lines(Request request, WorldMap map, MapDocument standing)
    {
        List<TimeAttackRank> lines = [.. Times(map).Select((time, i) => MadeUpRacers.Line(i + 1, time, Server.People.All[i]))];
        if (standing.RankedTime == 0) return lines;
        var rank = Rank(request, map, standing);
        foreach (var line in lines.Skip(rank - 1)) line.rank++;
        lines.Insert(rank - 1, Own(request, rank, standing.RankedTime));
        return lines;
    }

    private static TimeAttackRank Own(Request request, int rank, int time) =>
        new() { rank = rank, time = time, userName = request.Player.Name, profileId = request.Player.ProfileId,
        userDisplayData = Shown.Display(request.Player) };
}
