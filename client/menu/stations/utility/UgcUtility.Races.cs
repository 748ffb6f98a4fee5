/*
 * Prepares a station's race for the race hub, has a machine checked against its rules, and opens
 * the dialog that describes it. For the dialog, the regulations come first, from the caller or the
 * server, then the event and its rewards if there is one, and closing it hands the fetched data
 * back for the next time. Failures reach callers as a code from CodeOf.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// A station's race on its way through the race hub.
public static partial class UgcUtility
{
    /// <summary>
    /// The event's name replaces the race's only while HasVaildTimeAttack holds at the moment of
    /// the call; a RaceInfo made earlier keeps the name it got. No race gives null.
    /// </summary>
    public static RaceInfo? CreateRaceInfo(UgcRaceInfo? ugc_race_info, bool flag_free_battle, long closed_time) =>
        ugc_race_info is null
            ? null
            : new RaceInfo
            {
                name = HasVaildTimeAttack(ugc_race_info, is_ignore_time: false) ? ugc_race_info.timeAttack[0].name : ugc_race_info.name,
                raceUniqueId = ugc_race_info.raceUniqueId,
                course = ugc_race_info.course,
                entryDeadlineTimestamp = closed_time,
                raceCategory = flag_free_battle ? RaceCategory.UGC_FREE : RaceCategory.UGC_BATTLE,
            };

    public static void RequestUgcMachine(long ugc_id, long machine_id, Action<int, RaceRegulationCheckMachineResult?>? on_finished) =>
        Ask(Api.UgcCheckMachine, new() { ugcId = ugc_id, machineId = machine_id }, (answer, call) =>
        {
            // Comes before the callback, so that the replaced message is already in the header
            // when the caller hears of the failure.
            TellThatStationIsGone(call);
            on_finished.SafeInvoke(CodeOf(answer, call), answer?.checkResult);
        });

    /// <summary>
    /// Falls back in steps: the server's own code if a header arrived, and ERROR_RESULT if there is
    /// none, as when no reply could be read.
    /// </summary>
    private static int CodeOf(Protocol.ApiTavrinResponse? answer, HTTPConnection call) =>
        answer is not null ? ErrorCode.SUCCESS_RESULT : call.Header?.errorCode ?? ErrorCode.ERROR_RESULT;

    /// <summary>The message of the failure is shown right after this.</summary>
    internal static bool TellThatStationIsGone(HTTPConnection failed)
    {
        // The header is needed because the new message is written into it. True tells the caller
        // that it was replaced.
        if (failed.Result != ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID || failed.Header is not { } header)
            return false;
        header.message = TextTable.GetText("TEXT_ID_UGC_ERROR_POLLING_STATION_NOT_EXIST");
        return true;
    }

    public static void RequstUgcDetailInfo(
        long ugc_id,
        List<RaceRegulationDetail>? regulation_details,
        List<RaceRegulationEffect>? regulation_effects,
        Action<int, List<RaceRegulationDetail>?, List<RaceRegulationEffect>?>? on_finished
    )
    {
        // One list that isn't null is enough to count as loaded, even if it is empty, and the
        // callback then runs before this method returns. The other list may still be null.
        if (regulation_details is not null || regulation_effects is not null)
            on_finished.SafeInvoke(0, regulation_details, regulation_effects);
        else
            Ask(Api.UgcDetailInfo, new() { ugcId = ugc_id }, (answer, call) =>
                on_finished.SafeInvoke(CodeOf(answer, call), answer?.partsRegulationList, answer?.effectRegulationList)
            );
    }

    /// <summary>
    /// Carries what the caller should keep and pass in again. After a failure, the lists and the
    /// reward are those the caller gave.
    /// </summary>
    public delegate void OnRaceInfoDialog(
        int result,
        List<RaceRegulationDetail>? parts,
        List<RaceRegulationEffect>? effects,
        ApiTavrinResponseUgcTimeAttackRankingRemunerationContent? reward
    );

    /// <summary>Everything about a race or its event. What the dialog had to fetch comes back, so that the next one opens at
    /// once.</summary>
    public static void InstantiatesRaceInfoDialog(
        int symbol_id,
        UgcRaceInfo? race_info,
        List<RaceRegulationDetail>? regulation_details,
        List<RaceRegulationEffect>? regulation_effects,
        ApiTavrinResponseUgcTimeAttackRankingRemunerationContent? reward,
        bool is_ignore_time,
        OnRaceInfoDialog? on_finished
    )
    {
        if (race_info is null)
        {
            on_finished?.Invoke(ErrorCode.ERROR_RESULT, regulation_details, regulation_effects, reward);
            return;
        }
        RequstUgcDetailInfo(race_info.ugcId, regulation_details, regulation_effects, (result, parts, effects) =>
        {
            if (result != 0)
            {
                // Gives back the caller's own lists rather than the empty-handed answer, so
                // nothing already held is lost.
                on_finished?.Invoke(result, regulation_details, regulation_effects, reward);
                return;
            }
            if (MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id) is not { } symbol)
                return;
            // Decides both the kind of dialog and whether rewards are fetched. With
            // is_ignore_time, an event that is yet to come or already over counts too.
            UgcTimeAttack? timed = HasVaildTimeAttack(race_info, is_ignore_time) ? race_info.timeAttack[0] : null;
            // The lists come back as copies, empty instead of null, which RequstUgcDetailInfo
            // takes as loaded next time. The lambda captures the variable reward, so it returns
            // the value received further down, not the one held now.
            var arg = new UgcRaceInfoDialog.Arg(
                timed is null ? UgcRaceInfoDialog.Arg.DialogType.OwnerRace : UgcRaceInfoDialog.Arg.DialogType.EventRace,
                () => on_finished?.Invoke(0, [.. parts ?? []], [.. effects ?? []], reward),
                on_sub: null
            )
            {
                RaceInfo = race_info,
                PrefectureCode = symbol.prefectureCode,
                PartsRegulationList = parts,
                EffectRegulationList = effects,
                TimeAttackInfo = timed,
            };
            // A plain race needs no rewards, and rewards passed in by the caller save the request.
            if (timed is null || reward is not null)
                Open();
            else
                RequestUgcTimeAttackRankingRemunerationContent(race_info.ugcId, (is_received, received) =>
                {
                    // Set before Open, which reads this same variable, as does the lambda that
                    // runs on closing.
                    reward = received;
                    if (is_received)
                        Open();
                });

            void Open()
            {
                // Filled in only now, because arg is built before the rewards may have arrived.
                // For a plain race without rewards both stay null.
                arg.RankingRewards = reward?.rewardItemList;
                arg.HoldRewardList = reward?.holdRewardItemList;
                UgcRaceInfoDialog.Instantiate(arg);
            }
        });
    }
}
