using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The team battle: periods of several rounds, and each round's phases, which follow from its times and the server's clock.
public sealed partial class MenuTeamManager
{
    public enum TeamBattlePhaseType
    {
        Invalid = -1,
        Wait,
        Entry,
        Match,
        Attack,
        Aggregate,
        Result,
        Finish,
        NotEntry,
        Num,
    }

    /// <summary>How the own team stands in the round.</summary>
    public enum TeamBatteStatusType
    {
        Invalid = -1,
        None,
        Entry,
        Match,
        Num,
    }

    public const int HigherRankDefault = 100,
        RACER_PLATE_RANK_LIMIT = 20;
    private const int BGM_TEAM_BATTLE = 63,
        BLOCK_OWN_BEGIN = 0,
        BLOCK_OWN = 1,
        BLOCK_OTHER = 2,
        BLOCK_OTHER_BEGIN = 3;
    private const string NO_RANK = "---";

    public TeamBattleHijackTop? TeamBattleTop { get; set; }

    /// <summary>What the screens act on; the player has been told of it.</summary>
    public TeamBattlePhaseType CurrentTeamBattlePhaseType { get; set; } = TeamBattlePhaseType.Invalid;

    /// <summary>What is said beside a round: advice, as long as somebody can race.</summary>
    internal string TeamBattleKeeper =>
        CurrentTeamBattlePhaseType is TeamBattlePhaseType.Aggregate or TeamBattlePhaseType.Result
            ? "TEXT_ID_UI_KEEPER_BATTLE_OVER"
            : "TEXT_ID_UI_KEEPER_BATTLE";

    /// <summary>The team whose course is looked at or attacked.</summary>
    public TeamExtension? TeamBattleTeamExtension { get; set; }
    public Team? TeamBattleTeamInfo => TeamBattleTeamExtension?.team;
    public TeamBattleHijackCourse? TeamBattleCourse { get; set; }

    /// <summary>Both begin with the own team.</summary>
    public List<TeamBattleHijackTotalRoundRanking>? TeamBattleTotalRoundRankingList { get; set; }
    public List<TeamBattleHijackRoundRanking>? TeamBattleRoundRankingList { get; set; }
    public int TeamBattleHigherRank { get; set; } = HigherRankDefault;

    /// <param name="flag_check_entry">A team that didn't enter has no phase after the entries.</param>
    public TeamBattlePhaseType GetTeamBattlePhaseType(bool flag_check_entry)
    {
        long now = TimeUtility.GetNowUnixTime();
        if (TeamBattleTop is not { } round || now < round.roundOpenedAt)
            return TeamBattlePhaseType.Wait;
        if (now < round.entryClosedAt)
            return TeamBattlePhaseType.Entry;
        if (flag_check_entry && !CheckTeamBattleEntry())
            return TeamBattlePhaseType.NotEntry;
        return now < round.matchClosedAt ? TeamBattlePhaseType.Match
            : now < round.raceEntryClosedAt ? TeamBattlePhaseType.Attack
            : now < round.rankingAggregateClosedAt ? TeamBattlePhaseType.Aggregate
            : now < round.resultConfirmationClosedAt ? TeamBattlePhaseType.Result
            : TeamBattlePhaseType.Finish;
    }

    /// <summary>A round also stands while its result waits for the player.</summary>
    public bool CheckTeamBattle() =>
        TeamBattleTop is { } round
        && TimeUtility.IsValidTime(round.roundOpenedAt, Math.Max(round.roundClosedAt, round.resultConfirmationClosedAt));

    public bool CheckTeamBattleEntry() => TeamBattleTop?.status is (int)TeamBatteStatusType.Entry or (int)TeamBatteStatusType.Match;

    /// <summary>Until the points of a round are counted, a team keeps its members.</summary>
    internal bool IsFighting => CheckTeamBattleEntry() && GetTeamBattlePhaseType(false) < TeamBattlePhaseType.Result;

    public bool CheckTeamBattleRankingView() =>
        TeamBattleTop is not null && CurrentTeamBattlePhaseType is not (TeamBattlePhaseType.Aggregate or TeamBattlePhaseType.Result);

    /// <summary>A result that was looked at late is gone when the player leaves it.</summary>
    internal bool IsNextRoundOn => TimeUtility.GetNowUnixTime() >= TeamBattleTop?.roundClosedAt;

    /// <summary>The end of a phase in unix seconds; -1 without a round.</summary>
    public long GetTeamBattleCloseatTimestamp(TeamBattlePhaseType schedule_type) =>
        TeamBattleTop is not { } round
            ? -1
            : schedule_type switch
            {
                TeamBattlePhaseType.Wait => round.roundOpenedAt,
                TeamBattlePhaseType.Entry => round.entryClosedAt,
                TeamBattlePhaseType.Match => round.matchClosedAt,
                TeamBattlePhaseType.Attack => round.raceEntryClosedAt,
                TeamBattlePhaseType.Aggregate => round.rankingAggregateClosedAt,
                TeamBattlePhaseType.Result => round.resultConfirmationClosedAt,
                TeamBattlePhaseType.Finish or TeamBattlePhaseType.NotEntry => round.roundClosedAt,
                _ => -1,
            };

    /// <summary>Without a round every phase is over.</summary>
    public bool CheckTeamBattlePhaseCloseat(TeamBattlePhaseType phase_type) =>
        GetTeamBattleCloseatTimestamp(phase_type) <= TimeUtility.GetNowUnixTime();

    /// <summary>The phase that the player knows is over, or there is no round at all.</summary>
    internal bool HasNewPhase => CheckTeamBattlePhaseCloseat(CurrentTeamBattlePhaseType);

    /// <summary>Screens of the battle ask this before they act; true when the player is sent to hear of the new phase.</summary>
    internal bool LeavesForNewPhase()
    {
        if (!HasNewPhase)
            return false;
        MenuTeamBattlePhaseInfo.ChangeScene(this, flag_entry_effect: false);
        return true;
    }

    /// <summary>The round or the entry that a call names has gone.</summary>
    public static bool CheckErrorCodeChangeTeamBattlePhase(int error_code) =>
        error_code is ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_PERIOD or ErrorCode.GAME_TEAM_BATTLE_HIJACK_NOT_FOUND_ROUND_ENTRY;

    /// <summary>One piece of music with a part for the own team and one for the others.</summary>
    public static void SetTeamBattleBgm(bool flag_own)
    {
        if (SoundUtility.GetCurrentBgmID() != BGM_TEAM_BATTLE)
            SoundUtility.PlayBGMWithBlock(BGM_TEAM_BATTLE, flag_own ? BLOCK_OWN_BEGIN : BLOCK_OTHER_BEGIN);
        else if (flag_own)
            SoundUtility.SetBGMBlockIndex(BLOCK_OWN);
        else if (SoundUtility.GetCurrentBGMBlockIndex() is not (BLOCK_OTHER or BLOCK_OTHER_BEGIN))
            SoundUtility.SetBGMBlockIndex(BLOCK_OTHER);
    }

    /// <summary>The race on the course that is looked at, for the hub.</summary>
    public RaceInfo? CreateTeamBattleRaceInfo()
    {
        if (TeamBattleTeamInfo is null || TeamBattleCourse is not { } place)
            return null;
        bool is_open = CurrentTeamBattlePhaseType is TeamBattlePhaseType.Entry or TeamBattlePhaseType.Match or TeamBattlePhaseType.Attack;
        return new RaceInfo
        {
            name = is_open ? place.course?.name ?? "" : "",
            raceUniqueId = is_open ? place.raceUniqueId : "",
            course = is_open ? place.course : null,
            entryDeadlineTimestamp = GetTeamBattleCloseatTimestamp(CurrentTeamBattlePhaseType),
        };
    }

    /// <summary>The course on which the player has a time this round, with that time alone.</summary>
    public TeamBattleHijackRoundRanking? GetTeamBattleOwnRankingInfo()
    {
        string own = OwnProfileId;
        return TeamBattleRoundRankingList
            ?.Select(ranking => (ranking, line: ranking?.rankingList.Find(line => line.profileId == own)))
            .Where(static found => found.line is not null)
            .Select(static found => new TeamBattleHijackRoundRanking
            {
                userTeamId = found.ranking.userTeamId,
                courseName = found.ranking.courseName,
                rankingList = [found.line!],
            })
            .FirstOrDefault();
    }

    /// <param name="flag_battle_base">That of the team that is looked at.</param>
    public string GetTextTeamBattleRanking(bool flag_battle_base)
    {
        bool is_secret = GetTeamBattlePhaseType(false) switch
        {
            TeamBattlePhaseType.Aggregate => true,
            TeamBattlePhaseType.Result => !IsResultSeen(),
            _ => false,
        };
        TeamBattle? team = flag_battle_base ? TeamBattleTeamExtension?.teamBattle : TeamBattleInfo;
        return !is_secret && team is { currentPeriodRank: > 0 and var place } ? place.ToCommaString() : NO_RANK;
    }

    /// <summary>Nobody should read the place before the announcement. A team that missed the round has none, but for a period's.</summary>
    private bool IsResultSeen() =>
        !CheckTeamBattleEntry() && TeamBattleTop is { isCanConfirmPeriodResult: false }
        || LocalData.GetInstance() is { FlagConfirmedTeamBattleRanking: true } data
            && data.TeamBattleLastPeriod == TeamBattleTop?.periodNo
            && data.TeamBattleLastRound == TeamBattleTop.roundNo;

    public static void ChangeSceneTeamBattleRanking(MenuTeamManager? manager, SceneID back_scene_id, Action? on_error)
    {
        if (manager is null)
            return;
        if (!manager.CheckTeamBattle())
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_BATTLE_RANKING_ERROR_CLOSED", on_error);
        else if (manager.GetTeamBattlePhaseType(false) == TeamBattlePhaseType.Aggregate)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_BATTLE_RANKING_ERROR_AGGREGATE_PHASE", on_error);
        else
            MenuTeamBattleRanking.ChangeScene(manager, back_scene_id);
    }

    internal static string GetTextPeriodAndRound(int period_no, int round_no) =>
        $"{TextTable.GetText("TEXT_ID_COURS", period_no)}\u3000{TextTable.GetText("TEXT_ID_ROUND", round_no)}";
}
