/*
 * Sends the requests for time attacks and tournaments, and works out on the device who may take
 * part and how far an event is. The requests go through Ask, and their callbacks turn a missing
 * answer into false. The checks send nothing: they compare an event's Unix times with the clock or
 * with a time from the caller, and look up areas and symbols in the master data. Whether a
 * tournament is open to the player is decided in IsSymbolCanEntryTournament, which the checks for
 * a race and for a symbol's balloon both use.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Races against the clock and tournaments at stations: who may take part, and how far they are.
public static partial class UgcUtility
{
    /// <summary>An event's ranking tells no places behind this one.</summary>
    public const int OutOfRangeRank = 20;
    /// <summary>
    /// GetTimeAttackPhaseAnimationHash picks among these three: Wait before startAt, Opened until
    /// finishAt, Result while IsTimeAttackConfirmation holds.
    /// </summary>
    public const string AnimationHashNameTimeAttackWait = "BattlePhase_S1_S2",
        AnimationHashNameTimeAttackOpened = "BattlePhase_S3",
        AnimationHashNameTimeAttackResult = "BattlePhase_S4_S5";

    public static void RequestUgcTimeAttackPlanList(long station_id, Action<bool, ApiTavrinResponseUgcTimeAttackPlanList?>? on_finished) =>
        Ask(Api.UgcTimeAttackPlanList, new() { stationId = station_id }, answer => on_finished.SafeInvoke(answer is not null, answer));

    /// <summary>
    /// Reports only whether an answer came; the error code of a refusal doesn't reach the caller.
    /// </summary>
    public static void RequestUgcSetTimeAttack(
        long ugc_id,
        int plan_id,
        int fee_id,
        long start_at,
        string name,
        string description,
        Action<bool>? on_finished
    ) =>
        Ask(
            Api.UgcSetTimeAttack,
            new()
            {
                ugcId = ugc_id,
                timeAttackPlanId = plan_id,
                timeAttackPlanFeeId = fee_id,
                timeAttackStartAt = start_at,
                name = name,
                description = description,
            },
            answer => on_finished.SafeInvoke(answer is not null)
        );

    public static void RequestUgcTimeAttackRankingOverallRank(
        long ugc_id,
        Action<bool, ApiTavrinResponseUgcTimeAttackRankingOverallRank?>? on_finished
    ) => Ask(Api.UgcTimeAttackRankingOverallRank, RankingOf(ugc_id), answer => on_finished.SafeInvoke(answer is not null, answer));

    public static void RequestUgcTimeAttackRankingRemunerationContent(
        long ugc_id,
        Action<bool, ApiTavrinResponseUgcTimeAttackRankingRemunerationContent?>? on_finished
    ) => Ask(Api.UgcTimeAttackRankingRemunerationContent, RankingOf(ugc_id), answer => on_finished.SafeInvoke(answer is not null, answer));

    /// <summary>Nobody waits for it or hears of a failure.</summary>
    public static void RequestUgcTimeAttackRankingSelfRank(
        long ugc_id,
        Action<bool, ApiTavrinResponseUgcTimeAttackRankingSelfRank?>? on_finished
    )
    {
        // The connection is kept because its two settings are made after Ask has queued it and
        // attached the listeners.
        HTTPConnection call = Ask(Api.UgcTimeAttackRankingRankingSelfRank, RankingOf(ugc_id), answer =>
            on_finished.SafeInvoke(answer is not null, answer)
        );
        call.IsRefresh = true;
        call.AskInPassing();
    }

    /// <summary>
    /// The ranking, its rewards and the player's own rank take the same request type, so a field
    /// added here goes out with all three.
    /// </summary>
    private static ApiTavrinRequestUgcTimeAttackRankingOverallRank RankingOf(long ugc_id) => new() { ugcId = ugc_id };

    /// <summary>
    /// Takes the id of an area, not of an area group as IsSymbolCanEntryTournament does. The
    /// entered area in UserDataHolder isn't written here.
    /// </summary>
    public static void RequestUgcTournamentEntry(int area_id, Action<bool, ApiTavrinResponseUgcTournamentEntry?>? on_finished) =>
        Ask(Api.UgcTournamentEntry, new() { ugcAreaId = area_id }, answer => on_finished.SafeInvoke(answer is not null, answer));

    /// <summary>
    /// The key is built from the plan's id: plan 7 reads TEXT_ID_UGC_TIME_ATTACK_PLAN_NAME_7, so a
    /// new plan needs a text under such a key.
    /// </summary>
    internal static string NameOfPlan(int plan_id) => TextTable.GetText($"TEXT_ID_UGC_TIME_ATTACK_PLAN_NAME_{plan_id}");

    /// <summary>
    /// Official tournaments follow the same entry rules and show the same phases as the others,
    /// because those checks all ask here.
    /// </summary>
    internal static bool IsTournament(int plan_type) =>
        plan_type is Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT or Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT;

    /// <summary>A tournament is for those who entered for the station's area. Owners may always run at home.</summary>
    public static bool IsSymbolCanEntryTournament(long station_id, int symbol_id, int event_tournament_area_groupId)
    {
        // Group 0 sets no limit on areas. This and the player's own station are settled before the
        // entry is read, so neither needs one.
        if (event_tournament_area_groupId == 0 || CheckMyStation(station_id))
            return true;
        // An entered area of 0 means no entry and fails. The pattern also names the id for the
        // lookups below.
        if (
            UserDataHolder.UgcTournamentInfo.EntryedAreaId is not (not 0 and var entered)
            || MasterDataHolder.MasterDataUgcArea is not { } areas
        )
            return false;
        // Finds the area of the symbol's prefecture within the event's group, then asks whether
        // that area's group includes the prefecture the player entered for. Entered for prefecture
        // 13 with a station in 14, the player passes if the group covers both, and fails if it
        // covers 14 alone. A row missing on the way also gives false.
        return areas.GetData(entered) is { } own
            && MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id) is { } symbol
            && areas.GetData(event_tournament_area_groupId, symbol.prefectureCode) is { } place
            && areas.ExtractDataByAreaGroupId(place.ugcAreaGroupId) is { } group
            && Array.Exists(group, area => area.prefectureCode == own.prefectureCode);
    }

    /// <summary>
    /// Tournament entry is checked against the station now in Stock.Home, not one named by
    /// race_info, so that station must be loaded first. Without race_info the result is false.
    /// </summary>
    public static bool HasVaildTimeAttack(UgcRaceInfo? race_info, bool is_ignore_time)
    {
        long now = TimeUtility.GetNowUnixTime();
        // is_ignore_time lifts only the time window, never the entry check. Both ends of the
        // window count: from 100 to 200, an event is valid at 100 and still at 200.
        return race_info?.timeAttack.Exists(one =>
                (
                    !IsTournament(one.planType)
                    || IsSymbolCanEntryTournament(Stock.Home.StationId, GetCurrentSymbolId(), one.ugcTournamentAreaGroupId)
                ) && (is_ignore_time || one.startAt <= now && now <= one.resultConfirmationClosedAt)
            ) == true;
    }

    /// <summary>
    /// Reads the station and symbol from symbol_data itself, so unlike HasVaildTimeAttack it
    /// doesn't depend on the current station.
    /// </summary>
    public static bool IsViewTimeAttackBallon(UgcS3Symbol? symbol_data) =>
        symbol_data is not null
        && (
            !IsTournament(symbol_data.eventPlanType)
            || IsSymbolCanEntryTournament(symbol_data.stationId, symbol_data.symbolId, symbol_data.eventTournamentAreaGroupId)
        );

    /// <summary>
    /// Both ends count here, while IsTimeAttackConfirmation leaves both out: at exactly
    /// consentClosedAt only this one can be true.
    /// </summary>
    public static bool IsTournamentResultConfirmation(UgcTimeAttack? time_attack) =>
        time_attack is not null
        && IsTournament(time_attack.planType)
        && TimeUtility.GetNowUnixTime() is var now
        && time_attack.consentClosedAt <= now
        && now <= time_attack.resultConfirmationClosedAt;

    public static bool IsTimeAttackConfirmation(UgcTimeAttack? time_attack, long unixtime) =>
        time_attack is not null && time_attack.consentClosedAt < unixtime && unixtime < time_attack.resultConfirmationClosedAt;

    /// <summary>A tournament takes entries, and the player hasn't been told yet.</summary>
    public static bool IsNoticeUgcTournamentOpened() =>
        LocalData.GetInstance() is { } settings
        && TimeUtility.GetNowUnixTime() is var now
        && now < UserDataHolder.UgcTournamentInfo.EntryClosedAt
        && settings.UgcTournamentEntryCloseAt < now;

    /// <summary>0 to 2: comes, runs, is over; 3 and 4: a tournament comes, runs.</summary>
    public static int GetTimeAttackPhaseImageIndex(UgcTimeAttack? event_info, long now_time)
    {
        if (event_info is null)
            return -1;
        // Moves a tournament's first two pictures to 3 and 4. The picture for the result stays 2
        // for both kinds.
        int first = IsTournament(event_info.planType) ? 3 : 0;
        // With startAt 100, finishAt 200, consent closing at 210 and results at 300, a plain event
        // gives 0 at 99, 1 at 100, -1 at 205 and 2 at 250. The order matters, as each test relies
        // on the earlier ones having failed.
        return now_time < event_info.startAt ? first
            : now_time < event_info.finishAt ? first + 1
            : IsTimeAttackConfirmation(event_info, now_time) ? 2
            : -1;
    }

    /// <summary>The state that shows how far an event is; empty for none.</summary>
    public static string GetTimeAttackPhaseAnimationHash(UgcTimeAttack? event_info, long now_time) =>
        event_info is null ? ""
        : now_time < event_info.startAt ? AnimationHashNameTimeAttackWait
        : now_time < event_info.finishAt ? AnimationHashNameTimeAttackOpened
        : IsTimeAttackConfirmation(event_info, now_time) ? AnimationHashNameTimeAttackResult
        : "";
}
