/*
 * Ranks players by their best time on a fair's last stage, with one board for each map and period,
 * and pays prizes by place. Keep writes a finished race's time into the player's MapDocument and
 * enters it on the board; the commands that need that standing get it from Find, together with the
 * phase. Settle works out the prize, called by TakePrize in the result phase or by Login once the
 * week is over, and RankingSeen keeps the two from paying twice. Tidy shortens boards of past
 * weeks and writes places into RankedPlace, which Rank prefers to the board.
 */
using Tavrin.Server.Garage;
using Tavrin.Server.Missions;

namespace Tavrin.Server.Races;

/// <summary>The ranking that the last stage of a fair keeps, counted on the last day.</summary>
public sealed class FairRanking : CommandGroup, IBadges
{
    /// <summary>
    /// Prefix of the board names. BoardOf builds names with it and Tidy finds and cuts them by it,
    /// so both must go on using the same one.
    /// </summary>
    private const string Boards = "fair:";
    /// <summary>
    /// In seconds, as are the window ends they are taken from or added to. With a week that ends at
    /// E, racing closes at E - 86400 and the result stands from E - 82800, which leaves 23 hours to
    /// fetch the prize.
    /// </summary>
    private const int Day = 86400,
        Hour = 3600;
    /// <summary>
    /// Listed leaves room for the player beside the 200 others. Best is the threshold place shown
    /// to the player and also the last place that raises the top-ten happening.
    /// </summary>
    private const int Others = 200,
        Listed = Others + 1,
        Best = 10;

    /// <summary>
    /// Cast to int and sent as eventStatus, so the numbers are part of the protocol. They aren't
    /// the status that Stage sets, which runs from 0 to 2 and depends on the player's standing
    /// rather than on the clock.
    /// </summary>
    private enum Phase
    {
        Open = 1,
        Counting = 2,
        Result = 3,
    }

    /// <summary>
    /// Both the prize list shown to players and the prize that Settle gives come from here, so the
    /// two agree.
    /// </summary>
    private RankingPrizes Rewards => Server.Economy.Prizes("world.fairTimeAttack.reward");

    /// <summary>The last day of its week belongs to the result.</summary>
    public static Window Raced(Window week) => week with { End = week.End - Day };

    /// <summary>After an hour of counting.</summary>
    public static long ResultAt(Window raced) => raced.End + Hour;

    /// <summary>Open until the last day of the week, then the result.</summary>
    public static TimeAttackStage Stage(WorldMap map, MapDocument standing, Window window) =>
        new()
        {
            raceWorldStageId = map.Stages[^1].raceWorldStageId,
            openedAt = window.Start,
            closedAt = Raced(window).End,
            aggregateClosedAt = ResultAt(Raced(window)),
            resultConfirmationClosedAt = window.End,
            status =
                standing.RankingSeen ? 2
                : standing.RankedTime > 0 ? 1
                : 0,
        };

    /// <summary>Keeps a better time until the counting ends.</summary>
    public static void Keep(Request request, WorldMap map, MapDocument standing, EntryDocument entry)
    {
        // The window is looked up by the time of the race, not by now, so a race is judged by the
        // fair it was run in.
        if (map.OpenAt(request.Calendar, entry.At) is not { } window || !entry.HasFinished)
            return;
        TimeAttackStage stage = Stage(map, standing, window);
        // Two clocks count: the race must be dated before racing closes, but it may still be
        // handed in during the hour of counting. RankedTime 0 means no time yet. An equal time
        // changes nothing: with 92000 kept, 92000 is dropped and 91999 replaces it along with its
        // parts and rarities.
        if (
            entry.At >= stage.closedAt
            || request.Now >= stage.aggregateClosedAt
            || (standing.RankedTime > 0 && standing.RankedTime <= entry.OwnRow.time)
        )
            return;
        (standing.RankedTime, standing.RankedParts, standing.RankedRarities) = (entry.OwnRow.time, entry.Parts, RaritiesOf(request, entry));
        BoardOf(request, map, standing.Period).Enter(standing.RankedTime);
    }

    [Command("race/world/timeAttackRanking/overallRank", Reads = true)]
    public ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank Ranking(
        Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingOverallRank body
    )
    {
        (WorldMap? map, MapDocument? standing, Phase phase) = Find(request, body.raceWorldStageId);
        Board board = BoardOf(request, map, standing.Period);
        // Entered before Top is read, so that the list below is drawn from a board that has had
        // the player's own time. Without a time there is nothing to enter, as 0 would stand for a
        // time.
        if (standing.RankedTime > 0)
            board.Enter(standing.RankedTime);
        List<TimeAttackRank> lines = [.. board.Top(Listed).Select(line => line.Time)];
        return new ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank
        {
            eventTitle = $"TEXT_ID_WORLD_MAP_{map.Id}",
            ownTimeAttackRank = board.Own(Rank(request, map, standing), standing.RankedTime).Time,
            updateTimestamp = request.Now,
            thresholdRank = Best,
            thresholdTime = lines[Best - 1].time,
            timeAttackRankList = lines,
            topRankParts =
            [
                .. PartsOf(request, map, standing.Period, lines[0])
                    .OrderBy(part => part.Position)
                    .Where(part => RaceCatalogue.Default.Parts.ContainsKey(part.Part))
                    .Select(part => new SimpleParts
                    {
                        partsId = part.Part,
                        rarity = part.Rarity > 0 ? part.Rarity : RaceCatalogue.Default.Parts[part.Part].Rarity,
                    }),
            ],
            eventStatus = (int)phase,
        };
    }

    [Command("race/world/timeAttackRanking/selfRank", Reads = true)]
    public ApiTavrinResponseRaceWorldTimeAttackRankingSelfRank OwnRank(
        Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingSelfRank body
    )
    {
        (WorldMap? map, MapDocument? standing, Phase _) = Find(request, body.raceWorldStageId);
        // The rank is 0 for a player who has no time.
        return new ApiTavrinResponseRaceWorldTimeAttackRankingSelfRank { rank = Rank(request, map, standing) };
    }

    [Command("race/world/timeAttackRanking/remunerationContent", Reads = true)]
    public ApiTavrinResponseRaceWorldTimeAttackRankingRemunerationContent Prizes(
        Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingRemunerationContent body
    ) => new() { rewardItemList = Rewards.Records };

    /// <summary>Gives the prize once the result stands; an empty list when there is nothing to give.</summary>
    [Command("race/world/timeAttackRanking/rewardConfirmation")]
    public ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation TakePrize(
        Request request,
        ApiTavrinRequestRaceWorldTimeAttackRankingRewardConfirmation body
    )
    {
        (WorldMap? map, MapDocument? standing, Phase phase) = Find(request, body.raceWorldStageId);
        // Before the result the place can still change. Settle sets RankingSeen, so a second call
        // ends here with an empty answer, and a player without a time never reaches Settle.
        if (phase != Phase.Result || standing.RankingSeen || standing.RankedTime == 0)
            return new ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation();
        // Settle runs before Give, since its prizes are the argument: the standing is already
        // marked and saved when the items are handed out.
        return new ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation
        {
            rewardList = request.Ledger.Give(Settle(request, map, standing).Prizes),
        };
    }

    /// <summary>Home tells of a result that waits, before the player has looked into the World.</summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        WorldProgress progress = request.Service<WorldProgress>();
        if (progress.Open.FirstOrDefault(static map => map.IsFair) is not { } map)
            yield break;
        MapDocument standing = progress.Map(map);
        // The map comes from the open ones, so a window for now is expected; its end is also when
        // the balloon goes.
        Window week = map.OpenAt(request.Calendar, request.Now)!.Value;
        if (standing.RankedTime > 0 && !standing.RankingSeen && request.Now >= ResultAt(Raced(week)))
            yield return BadgeCommands.Balloon(
                Definitions.Button.FOOTER_GREAT_PRIZE_WORLD,
                Definitions.Badge.RULE_TIME_ATTACK_RANKING_RESULT_UNCONFIRMED,
                "TEXT_ID_WORLD_TIME_ATTACK_BALLOON_RESULT",
                priority: 4,
                until: week.End
            );
    }

    /// <summary>Prizes that nobody fetched before the fair closed come as presents.</summary>
    public override void Login(Request request, bool newDay)
    {
        long week = request.Calendar.Window("week", request.Now).Number;
        // Only periods before this week count, as the current one can still be fetched by
        // TakePrize. The list is completed before the loop because Settle saves these same
        // documents.
        foreach (
            MapDocument? standing in request
                .Store.All<MapDocument>(request.UserId)
                .Where(standing => standing.RankedTime > 0 && !standing.RankingSeen && standing.Period < week)
                .ToList()
        )
        {
            // A map that is no longer known is passed over before Settle, so its standing stays
            // unseen and unpaid.
            if (Server.World.Map(WorldProgress.MapOf(standing)) is not { } map)
                continue;
            (int rank, List<SimpleItem>? prizes) = Settle(request, map, standing);
            request.Presents.Send("TEXT_ID_PRESENT_FAIR_RANKING", prizes, 0, rank.ToString());
        }
    }

    /// <summary>Rankings of earlier weeks go, a part at a time. Who hasn't come since keeps his place.</summary>
    public override bool Tidy(Request request)
    {
        long week = request.Calendar.Window("week", request.Now).Number;
        bool hasMore = false;
        foreach (string name in request.Store.Scores.Boards(Boards))
        {
            // Undoes the name that BoardOf builds: "fair:7:2900" gives 7 and 2900. A piece that
            // isn't a number makes the parse throw.
            long[] numbers = [.. name[Boards.Length..].Split(':').Select(long.Parse)];
            // Boards of the current week or later are left alone, as are those of unknown maps;
            // neither counts as work left.
            if (numbers is not [long id, long period] || period >= week || Server.World.Map((int)id) is not { } map)
                continue;
            // Set for each past board that is handled, before it is known whether anything remains
            // on it.
            hasMore = true;
            BoardOf(request, map, period)
                .Shorten(
                    (player, place) =>
                    {
                        // Places are kept only for players who have a time and haven't had their
                        // result. RankedPlace 0 means none is written yet, so a place from an
                        // earlier pass isn't overwritten by one counted on a shortened board.
                        if (
                            request.Store.Find<MapDocument>(player, WorldProgress.Key(id, period)) is
                            { RankedTime: > 0, RankingSeen: false, RankedPlace: 0 } standing
                        )
                        {
                            standing.RankedPlace = place;
                            request.Store.Save(standing);
                        }
                    }
                );
        }
        return hasMore;
    }

    /// <summary>
    /// Call it only with a RankedTime above 0: rank 0 would pass the test for the top ten. First
    /// place raises both happenings.
    /// </summary>
    private (int Rank, List<SimpleItem> Prizes) Settle(Request request, WorldMap map, MapDocument standing)
    {
        standing.RankingSeen = true;
        request.Store.Save(standing);
        int rank = Rank(request, map, standing);
        if (rank <= Best)
            request.Happenings.Raise("timeattack.top10");
        if (rank == 1)
            request.Happenings.Raise("timeattack.rank1");
        return (rank, Rewards.For(rank));
    }

    /// <summary>The machine of a time on the ranking; the people's are those of rivals. Rarity 0: nobody knows.</summary>
    private IEnumerable<(int Position, int Part, int Rarity)> PartsOf(Request request, WorldMap map, long period, TimeAttackRank line)
    {
        // A profile that is found belongs to a player, whose parts come from the standing of the
        // same map and period, or are empty without one. Otherwise the line is a rival's: the
        // machine is looked up by course and time, in seconds, and one rarity goes for all its
        // parts.
        if (request.Store.FindKey<PlayerDocument>(line.profileId) is { } player)
            return request.Store.Find<MapDocument>(player.Owner, WorldProgress.Key(map.Id, period)) is { } best
                ? best.RankedParts.Select(part => (part.Key, part.Value, best.RankedRarities.GetValueOrDefault(part.Key)))
                : [];
        (CatalogueRival rival, int rarity) = Server.Rivals.Shown(map.Stages[^1].raceCourseId, line.time / 1000.0);
        return rival.Machine.Parts.Select(part => (part.Key, part.Value, rarity));
    }

    /// <summary>Of the parts that drove, without those that were taken off since.</summary>
    private static Dictionary<int, int> RaritiesOf(Request request, EntryDocument entry) =>
        request.Store.Find<MachineDocument>(request.UserId, entry.MachineId) is { } machine
            ? request
                .Service<Machines>()
                .Settings(machine)
                .Where(setting => setting.parts is { } part && part.partsId == entry.Parts.GetValueOrDefault(setting.positionId))
                .ToDictionary(setting => setting.positionId, setting => setting.parts!.rarity)
            : [];

    private (WorldMap Map, MapDocument Standing, Phase Phase) Find(Request request, int stageId)
    {
        WorldProgress progress = request.Service<WorldProgress>();
        WorldMap? map = Server.World.MapOf(stageId);
        // Has to come first, because the lines after it use the map and its current window without
        // checking for null.
        request.Require(map is { IsFair: true } && progress.IsOpen(map), ErrorCode.GAME_RACE_WORLD_NOT_FOUND_STAGE);
        MapDocument standing = progress.Map(map);
        TimeAttackStage stage = Stage(map, standing, map.OpenAt(request.Calendar, request.Now)!.Value);
        return (
            map,
            standing,
            request.Now < stage.closedAt ? Phase.Open
            : request.Now < stage.aggregateClosedAt ? Phase.Counting
            : Phase.Result
        );
    }

    /// <summary>
    /// The order matters: no time gives 0, then a place saved by Tidy wins, and only then is the
    /// board asked, since a shortened board can no longer be relied on to count the place.
    /// </summary>
    private static int Rank(Request request, WorldMap map, MapDocument standing) =>
        standing.RankedTime == 0 ? 0
        : standing.RankedPlace > 0 ? standing.RankedPlace
        : BoardOf(request, map, standing.Period).Place(standing.RankedTime);

    /// <summary>
    /// The others' times are made for the course of the last stage, the same one by which PartsOf
    /// looks up a rival's machine; the two must stay together.
    /// </summary>
    private static Board BoardOf(Request request, WorldMap map, long period) =>
        new(
            request,
            $"{Boards}{map.Id}:{period}",
            request.Server.People.TimesOn(RaceCatalogue.Default.Courses[map.Stages[^1].raceCourseId], Others),
            isTime: true
        );
}
