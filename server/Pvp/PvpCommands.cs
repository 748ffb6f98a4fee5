/*
 * Answers a client's questions about PvP seasons: their state, the player's standing, the rankings
 * and the rewards. The commands take the player's cards from the PvpCard service and the rules
 * from Server.Pvp. Season checks a season id and turns 0 into the running one; Card finds the
 * player's document for an id or refuses. Result does more than read: the first look at a finished
 * season stamps the card and sends the ranking rewards. Badges marks the PvP button while a race
 * or an old result is waiting.
 */
using Tavrin.Server.Missions;

namespace Tavrin.Server.Pvp;

/// <summary>PvP seasons: standing, rankings, rewards and results.</summary>
public sealed class PvpCommands : CommandGroup, IBadges
{
    /// <summary>
    /// Goes to the client as a bare number in pvpStatus, so the values are part of the protocol and
    /// can't be renumbered on their own.
    /// </summary>
    private enum Status
    {
        New = 1,
        Open = 2,
        Counting = 3,
    }

    [Command("pvp/info", Reads = true)]
    public ApiTavrinResponsePvpInfo Info(Request request)
    {
        PvpCard card = request.Service<PvpCard>();
        // Comes before season, entry and unseen results are read, so that the answer describes the
        // cards as this call leaves them.
        card.CloseTold();
        PvpSeason season = card.Season;
        long entry = card.Now.Round.EntryId;
        // The count picks the status unless places are being counted. One unseen result gives New
        // even when the season has been opened, two or more give Open, and none gives New until
        // Courses in PvpRaces sets IsOpened.
        List<PvpCardDocument> unseen = card.Unseen;
        return new ApiTavrinResponsePvpInfo
        {
            pvpSeasonId = season.Id,
            name = season.Name,
            pvpDisplayNumber = PvpSeason.Look,
            firstAt = season.Start,
            lastAt = season.CountingAt,
            totallingAt = season.End,
            pvpStatus = (int)(
                card.IsCounting ? Status.Counting
                // The start is told after the last result, and again with it.
                : unseen.Count == 1 || unseen.Count == 0 && !card.Now.IsOpened ? Status.New
                : Status.Open
            ),
            raceEntryId = entry,
            raceCategory = entry == 0 ? 0 : Definitions.RaceCategory.PVP_BATTLE,
            requiredConfirmPvpSeasonIdList = [.. unseen.Select(old => (int)old.Id)],
            regulationCategoryList = PartRules.Categories(season.Rules),
        };
    }

    [Command("race/pvp/info", Reads = true)]
    public ApiTavrinResponseRacePvpInfo Standing(Request request, ApiTavrinRequestRacePvpInfo body)
    {
        PvpCardDocument card = Card(request, body.seasonId);
        return new ApiTavrinResponseRacePvpInfo
        {
            grade = card.Grade,
            battlePoint = card.BattlePoints,
            gekisouPoint = card.RunFast,
            ranking = request.Service<PvpCard>().Place(card),
            numberOfBattle = card.Battles,
            numberOfWin = card.Wins,
            numberOfComplete = card.Finishes,
            promotion = card.InSeries ? 1 : 0,
            promotionLog = card.Series,
        };
    }

    /// <summary>Reading a finished season's result sends its rewards.</summary>
    [Command("pvp/result")]
    public ApiTavrinResponsePvpResult Result(Request request, ApiTavrinRequestPvpResult body)
    {
        PvpCardDocument card = Card(request, body.pvpSeasonId);
        PvpRules rules = Server.Pvp;
        PvpSeason season = rules.Season(body.pvpSeasonId);
        PvpGrade grade = rules.Grade(card.Grade);
        int place = request.Service<PvpCard>().Place(card);
        // Over means End has come, not just CountingAt: while places are counted a result can be
        // read, but it isn't fixed and sends nothing.
        bool isOver = request.Now >= season.End;
        if (isOver && !card.IsShown)
        {
            // Read before ToldAt is overwritten. Only a card never told before earns the present,
            // so a later look that still gets past IsShown renews the time without paying twice.
            bool isFirstLook = card.ToldAt == 0;
            card.ToldAt = Math.Max(request.Now, request.Player.LastLogin); // the clock may have gone back since
            request.Store.Save(card);
            if (isFirstLook && card.Battles > 0 && rules.RankRewards.For(place) is { Count: > 0 } rewards)
            {
                request.Presents.Send("TEXT_ID_PRESENT_PVP_RANKING", rewards, until: 0, season.Name, place.ToString());
            }
        }
        // When no reward lies ahead, FirstOrDefault gives an empty tuple, and its Points are the 0
        // that is sent. The first match is the nearest one only as long as Rewards is sorted by
        // points.
        return new ApiTavrinResponsePvpResult
        {
            pvpSeasonId = season.Id,
            name = season.Name,
            pvpDisplayNumber = PvpSeason.Look,
            grade = grade.Number,
            emblemId = grade.EmblemId,
            emblemLevel = grade.EmblemLevel,
            emblemName = grade.Emblem,
            battlePoint = card.BattlePoints,
            gekisouPoint = card.RunFast,
            // 0: they all have been reached
            nextGekisouPoint = rules.Rewards.FirstOrDefault(reward => reward.Points > card.RunFast && reward.Item.itemId != 0).Points,
            ranking = place,
            numberOfBattle = card.Battles,
            numberOfWin = card.Wins,
            numberOfComplete = card.Finishes,
            promotion = card.InSeries ? 1 : 0,
            promotionLog = card.Series,
            isFixed = isOver ? 1 : 0,
        };
    }

    [Command("pvp/rankingList", Reads = true)]
    public ApiTavrinResponsePvpRankingList Ranking(Request request, ApiTavrinRequestPvpRankingList body)
    {
        PvpSeason season = Season(request, body.pvpSeasonId);
        PvpCardDocument card = Card(request, season.Id);
        PvpCard standing = request.Service<PvpCard>();
        Board board = standing.Board(card.Id);
        // Only the running season's board takes new points here, and only from a player who has
        // raced. It happens before place and pages are read, so what they take from the board
        // includes his present points.
        if (card == standing.Now && card.Battles > 0)
            board.Enter(card.RunFast);
        int own = standing.Place(card);
        // Nobody stands near him any more on a ranking that is forgotten.
        (List<PvpRank> top, List<PvpRank> near) = board.Pages(card.Place > 0 ? 0 : own, body.searchList, Line);
        // Aggregating lasts from CountingAt up to, but not including, End; from End on Result
        // calls the season over.
        return new ApiTavrinResponsePvpRankingList
        {
            pvpDisplayNumber = PvpSeason.Look,
            firstAt = season.Start,
            lastAt = season.CountingAt,
            isAggregating = request.Now >= season.CountingAt && request.Now < season.End,
            ownRanking = Line(board.Own(own, card.RunFast)),
            topRankingList = top,
            peripheralRankingList = near,
        };
    }

    [Command("pvp/rankingRewardList", Reads = true)]
    public ApiTavrinResponsePvpRankingRewardList RankRewards(Request request, ApiTavrinRequestPvpRankingRewardList body)
    {
        // The id selects only the dates; the rewards are the same for every season.
        PvpSeason season = Season(request, body.pvpSeasonId);
        return new ApiTavrinResponsePvpRankingRewardList
        {
            pvpDisplayNumber = PvpSeason.Look,
            firstAt = season.Start,
            lastAt = season.CountingAt,
            rewardItemList = Server.Pvp.RankRewards.Records,
        };
    }

    [Command("pvp/gradeReward", Reads = true)]
    public ApiTavrinResponsePvpGradeReward GradeRewards(Request request, ApiTavrinRequestPvpGradeReward body)
    {
        PvpSeason season = Season(request, body.pvpSeasonId);
        return new ApiTavrinResponsePvpGradeReward
        {
            pvpSeasonId = season.Id,
            name = season.Name,
            pvpDisplayNumber = PvpSeason.Look,
            firstAt = season.Start,
            lastAt = season.CountingAt,
            gradeRewardList = [.. Server.Pvp.Grades.Select(grade => grade.Record)],
        };
    }

    [Command("pvp/gekisouReward", Reads = true)]
    public ApiTavrinResponsePvpGekisouReward RunFastRewards(Request request, ApiTavrinRequestPvpGekisouReward body)
    {
        PvpSeason season = Season(request, body.pvpSeasonId);
        // Rewards without an item are dropped before both the list and the count, so that
        // reachedCount fits the list. With rewards at 100, 200 without an item, and 300, a player
        // at 250 gets two entries and a count of 1.
        List<(int Points, SimpleItem Item)> rewards = [.. Server.Pvp.Rewards.Where(reward => reward.Item.itemId != 0)];
        int points = Card(request, season.Id).RunFast;
        return new ApiTavrinResponsePvpGekisouReward
        {
            pvpSeasonId = season.Id,
            name = season.Name,
            pvpDisplayNumber = PvpSeason.Look,
            firstAt = season.Start,
            lastAt = season.CountingAt,
            rewardList = [.. rewards.Select(reward => reward.Item)],
            reachedCount = rewards.Count(reward => reward.Points <= points),
        };
    }

    /// <summary>Every machine may enter, but some seasons silence skills.</summary>
    [Command("race/pvp/detailInfo", Reads = true)]
    public ApiTavrinResponseRacePvpDetailInfo Rules(Request request)
    {
        PvpSeason season = request.Service<PvpCard>().Season;
        return new ApiTavrinResponseRacePvpDetailInfo
        {
            seasonName = season.Name,
            effectRegulationList = SkillRules.Find(season.Rules),
            firstAt = season.Start,
            lastAt = season.CountingAt,
        };
    }

    private static PvpRank Line(BoardLine line) =>
        new()
        {
            rank = line.Place,
            gekisouPoint = (int)line.Result,
            profileId = line.ProfileId,
            userName = line.Name,
            userDisplayData = line.Display,
        };

    /// <summary>A season's result or a duel waits to be seen. While places are counted neither can be.</summary>
    public IEnumerable<Badge> Badges(Request request)
    {
        PvpCard card = request.Service<PvpCard>();
        // One mark at most, even when a race and a result both wait; otherwise the sequence is
        // empty.
        if (!card.IsCounting && (card.Now.Round.EntryId != 0 || card.Unseen.Count > 0))
            yield return BadgeCommands.Mark(Definitions.Button.FOOTER_GREAT_PRIZE_PVP, Definitions.Badge.RULE_SIMPLE_EVENT);
    }

    public override bool Tidy(Request request) => request.Service<PvpCard>().Forget();

    /// <param name="id">0 means the one that runs.</param>
    private PvpSeason Season(Request request, int id)
    {
        PvpSeason running = request.Service<PvpCard>().Season;
        // Relies on ids that grow with time. While season 7 runs, 0 gives 7, 3 gives season 3, and
        // 8 or -1 is refused.
        request.Require(id >= 0 && id <= running.Id, ErrorCode.GAME_PVP_BATTLE_NOT_FOUND);
        return id == 0 ? running : Server.Pvp.Season(id);
    }

    /// <summary>
    /// The running season comes from Now, an earlier one from All. An id without a card is refused,
    /// so callers needn't test for a missing one. 0 has no special meaning here.
    /// </summary>
    private static PvpCardDocument Card(Request request, int seasonId)
    {
        PvpCard card = request.Service<PvpCard>();
        return seasonId == card.Season.Id
            ? card.Now
            : card.All.FirstOrDefault(old => old.Id == seasonId) ?? throw new Refusal(ErrorCode.GAME_PVP_BATTLE_NOT_FOUND);
    }
}
