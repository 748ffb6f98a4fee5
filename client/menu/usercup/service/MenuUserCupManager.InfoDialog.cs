/*
 * Builds the information dialog for a cup that exists or is about to be created. Whether a create
 * action is given decides the dialog's type, its keys and whether its main key closes it. The
 * helpers turn the player's entry, the best entry and the rules into texts and actions, with an
 * empty plate or a null action where there is nothing to tell. Everything here is static and works
 * from the cup passed in, so no manager instance is needed.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.UserCupRaceInfoDialog;

namespace Tavrin.Client.Menu;

// A cup put into the words of its information dialog.
public sealed partial class MenuUserCupManager
{
    /// <param name="create_action">For a cup that doesn't exist yet: OK calls it and leaves the dialog open.</param>
    public static UserCupRaceInfoDialog? OpenUserCupRaceInfoDialog(UserCup cup, Action? create_action = null, Action? on_finished = null)
    {
        // The action is the only sign of a new cup. Passing one for an existing cup would show the
        // creation dialog.
        bool is_new = create_action is not null;
        // NeedsFullCup holds only for a cup with a room key that is still in TournamentEntry. The
        // reward action is null when the plan has no reward. For a new cup the reward list reckons
        // with 1 guest; for an existing one CountGuests takes the owner off if entered, so 10
        // entries give 9. A machine class below 1 leaves the standing in Course empty.
        return UserCupRaceInfoDialog.Instantiate(
            new SetupParams
            {
                Type = is_new ? RaceInfoType.Create : RaceInfoType.Entry,
                Title = cup.name,
                Period = GetPeriodDateTimeText(cup.startAt, cup.endAt, DateTimeTextType.Long),
                OnMainButton = create_action,
                OnMainDestroy = !is_new,
                TextSub = is_new ? "TEXT_ID_CANCEL" : null,
                OnFinished = on_finished,
                Info = new SetupParamsInfo
                {
                    RewardItems =
                    [
                        .. Enumerable.Range(1, UserCupRewardIcon.RANKS_SHOWN).Select(rank => cup.plan.GetRankingRewardRecommendItem(rank)),
                    ],
                    RegulationId = GetSelectRoomCodeString(cup.roomId),
                    EntryFee = cup.entryFee,
                    NeedsFullCup = cup.roomId != CupKey.OpenToAll && cup.status == (int)CupStatus.TournamentEntry,
                    Overview = cup.description,
                    RegulationBody = GetRegulationName(cup.regulationDetailBody, RegulationType.Body),
                    OnRegulationBodyDetail = DetailOf(cup.regulationDetailBody),
                    RegulationMotor = GetRegulationName(cup.regulationDetailMotor, RegulationType.Moter),
                    OnRegulationMotorDetail = DetailOf(cup.regulationDetailMotor),
                    OnRewardDetail = !cup.plan.IsReward()
                        ? null
                        : () =>
                            UserCupRewardListDialog.Instantiate(
                                new UserCupRewardListDialog.Arg(cup.plan!, is_new ? 1 : CountGuests(cup), cup.name, cup.startAt, cup.endAt)
                            ),
                },
                Scedule = cup.scheduleList.ConvertAll(static round =>
                    (round.roundText, GetDateTimeText(round.startAt, DateTimeTextType.Long))
                ),
                Player = RecordOf(cup.GetMyEntry(), static own => GetRankText(own.rank)),
                Course = RecordOf(cup.GetBestEntry(), static best =>
                    MenuUtility.GetClassValue(best.bestRaceMachine?.classLevel) is >= 1 and var value
                        ? TextTable.GetText($"TEXT_ID_CLASS_{value}")
                        : ""
                ),
            }
        );
    }

    /// <summary>The host's share is paid for everybody else.</summary>
    internal static int CountGuests(UserCup cup) => cup.entryCount - (cup is { isOwner: true, isEntryTournament: true } ? 1 : 0);

    /// <summary>
    /// Serves both the player's entry and the best one. They differ only in the standing, a rank or
    /// a machine class, which the caller supplies as a function.
    /// </summary>
    private static UserCupRecordPlate.Arg RecordOf(UserCupEntry? entry, Func<UserCupEntry, string> standing_of)
    {
        // An entry without a valid time is treated like no entry: the plate gets only the text for
        // a time of -1, and standing_of isn't called.
        if (entry is null || GetValidRaceTime(entry.bestRaceTime) < 0)
            return new UserCupRecordPlate.Arg(RaceTimeToString(-1));
        // Can be null even when there is a time; the name and both parts then become empty texts.
        Protocol.Records.Machine? machine = entry.bestRaceMachine;
        return new UserCupRecordPlate.Arg(
            RaceTimeToString(entry.bestRaceTime),
            entry.userName,
            standing_of(entry),
            machine?.name ?? "",
            PartAt(PositionId.MOTOR),
            PartAt(PositionId.GEAR)
        );

        // Looks the part up by its position id, not by its place in the list. A missing machine,
        // setting, part or name each ends in an empty text.
        string PartAt(int position) =>
            machine?.machinePartsSettingList.Find(one => one.positionId == position)?.parts is { } part
                ? MenuUtility.GetItemName(part.partsId) ?? ""
                : "";
    }

    /// <summary>
    /// Group 0 is the "no rule" choice and has no items to list, so it gets no action, just like a
    /// missing rule.
    /// </summary>
    private static Action? DetailOf(RaceRegulationDetail? regulation) =>
        regulation is { raceRegulationGroupId: not 0 } ? () => onClickedButtonRegulationDetail(regulation) : null;

    /// <summary>
    /// Makes one plate for each item of the rule. A plate that can't be made leaves a null in the
    /// list, so the list is as long as the rule's item ids.
    /// </summary>
    private static void onClickedButtonRegulationDetail(RaceRegulationDetail regulation) =>
        MenuUtility.InstantiateSelectPlateList(
            regulation.displayDetailTitle,
            regulation.regulationItemIdList.ConvertAll(static item =>
                QivPlate.Instantiate(new QivPlate.Arg(item, 0, customize_level: -1, 0))?.GameObject
            ),
            "TEXT_ID_OK"
        );
}
