/*
 * Takes the finished settings from the OK button to the request that creates a cup or an event, or
 * to the test run of a station's race. OnClickedButtonExecute stores the texts and branches on
 * m_event and m_race. A cup first goes through RequestUserCupConfirmCreate and is shown in a
 * dialog, and RequestUserCupCreate follows only after the player has agreed to pay. An event skips
 * that first request: its schedule is worked out here, shown, paid for and sent by HoldEvent.
 * Refused cup requests end in Recover, which picks the next scene or offers new starts by error
 * code.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUserCupManager;
using static Tavrin.Client.Menu.UgcCreateRace;

namespace Tavrin.Client.Menu;

// After OK: the player sees what it will be and pays. A station's race costs nothing and goes on to its test run.
public sealed partial class MenuUserCupCreateDetailSetting
{
    /// <summary>From an event's last second until its results stand.</summary>
    private const int COUNTING_SECONDS = 601;

    /// <summary>
    /// Holds the open cup dialog so that the answer to the create request can finish it; null until
    /// ConfirmCup has got a cup back.
    /// </summary>
    private UserCupRaceInfoDialog? m_race_info;
    /// <summary>
    /// Lets onRaceInfoFinished tell a created cup from a dialog that ends without one. It must be
    /// set before the dialog is finished.
    /// </summary>
    private bool m_change_next_scene;

    private void OnClickedButtonExecute()
    {
        if (m_name.Length == 0 || m_description.Length == 0)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROE_MESSAGE_TEXT_1", title: "TEXT_ID_ERROE_MESSAGE", flag_error_se: true);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Comes before any request, so that the texts survive a refusal and stand in the race,
        // event or cup that the next steps use.
        KeepTexts();
        if (m_event is not null)
            ConfirmEvent(m_event);
        else if (m_race is null)
            ConfirmCup();
        else
            RequestUgcCheckText(m_name, m_description, is_accepted =>
            {
                // The answer comes later, when this screen may be gone already.
                if (!is_accepted || this == null)
                    return;
                KeepRaceChoices(m_race);
                ChangeSceneTestRun(m_race);
            });
    }

    /// <summary>
    /// The plan name is a text id and is looked up here, while the question must come already
    /// translated. Nothing is paid in this method: on_paid runs on yes and sends the request that
    /// spends the item, and on no nothing is sent.
    /// </summary>
    private static void AskToPay(string plan_name, string question, int item_id, int quantity, Action on_paid)
    {
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(
            $"{TextTable.GetText(plan_name)}\n\n{question}",
            yes =>
            {
                if (yes)
                    on_paid();
            },
            "TEXT_ID_PAY_STAR_COIN_POPUP_BIG_TITLE"
        );
        if (dialog is not null)
            MenuUtility.ShowPayable(dialog, item_id, quantity);
        dialog?.AddPartsObj(
            SpendCoin.Instantiate(
                new SpendCoin.Arg(MenuUtility.GetItemName(item_id) ?? "", item_id, quantity, MenuUtility.GetConsumeItemCount(item_id))
            )
        );
        dialog?.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg($"<color=red>{TextTable.GetText("TEXT_ID_PAY_STAR_COIN_POPUP_CAUTION_TEXT")}</color>", flag_center: true)
            )
        );
    }

    // A cup

    private void ConfirmCup() =>
        m_manager.RequestUserCupConfirmCreate(
            SelectedStart,
            ChoiceOf(RegulationType.Body),
            ChoiceOf(RegulationType.Moter),
            m_dropdown_entry_fee.Value,
            (cup, code) =>
            {
                if (this == null)
                    return;
                // A null cup means a refusal, and only then is the code looked at.
                if (cup is null)
                    Recover(code);
                else
                    m_race_info = OpenUserCupRaceInfoDialog(cup, onRaceOk, onRaceInfoFinished);
            }
        );

    /// <summary>
    /// Sends the same kinds of values as ConfirmCup, read again from the controls. The price is the
    /// one picked together with the plan; without a cost or a known plan nothing happens.
    /// </summary>
    private void onRaceOk()
    {
        if (Cup.Cost is not { } cost || m_manager.GetUserCupPlan(Cup.PlanNo) is not { } plan)
            return;
        string question = TextTable.GetText(IsStarCoin(cost.itemId) ? "TEXT_ID_PAY_STAR_COIN_POPUP_TEXT" : "TEXT_ID_PAY_TICKET_POPUP_TEXT");
        AskToPay(plan.name, question, cost.itemId, cost.quantity, () =>
            m_manager.RequestUserCupCreate(
                SelectedStart,
                ChoiceOf(RegulationType.Body),
                ChoiceOf(RegulationType.Moter),
                m_dropdown_entry_fee.Value,
                code =>
                {
                    if (code == ErrorCode.SUCCESS_RESULT)
                    {
                        // The payment has changed how many of this item the player holds, so the
                        // local count is marked as out of date.
                        MenuUtility.SetDirty(cost.itemId);
                        m_change_next_scene = true;
                    }
                    else
                        Recover(code);
                    // Runs for success and refusal alike, and only after the flag is settled, so
                    // that the scene moves on to the entry just for a created cup.
                    m_race_info.OrNull()?.OnFinished();
                }
            )
        );
    }

    private void onRaceInfoFinished()
    {
        if (m_change_next_scene)
            MenuUserCupEntryTop.ChangeScene(m_manager);
    }

    /// <summary>The refusal has been told. The station's race or the course is gone, the player holds a cup already, or the start has come
    /// too near meanwhile.</summary>
    private void Recover(int code)
    {
        switch (code)
        {
            // The stocked race list may still hold what is gone, so it is marked before leaving.
            // When ReturnToStation answers false, the pit box is the way out.
            case ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID or ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID:
                UgcStationDataStockHolder.SetDirtyRaces();
                if (!m_manager.ReturnToStation())
                    PitBoxScene.ChangeScene();
                break;
            case ErrorCode.GAME_USER_CUP_EXIST_UNFINISHED:
                Fetch(needs => needs.Answer(m_manager.RequestUserCupEntryList), () => m_manager.ChangeSceneOwnCup());
                break;
            // The when clause covers both codes: without a course editor they fall through to the
            // default and the player is offered starts instead.
            case ErrorCode.GAME_USER_CUP_NOT_FOUND_MY_COURSE
            or ErrorCode.GAME_USER_CUP_TEMPORARY_MY_COURSE when m_manager.EditCourseManager is { } editor:
                editor.SceneObject = m_scene_object;
                Fetch(needs => needs.Answer(editor.RequestCourseList), ChooseAnotherCourse);
                break;
            default:
                // Other refusals are met with a freshly fetched list of starts, with the player's
                // present choice handed along.
                m_manager.RequestUserCupPlanList(_ => OfferStarts(m_manager.PlanStartAtList, SelectedStart));
                break;
        }

        // Runs once the course list has been fetched, because its count decides: with a course
        // left the player picks another, with none he goes back to the cup top.
        void ChooseAnotherCourse()
        {
            if (m_manager.EditCourseManager.GetMyCourseInfoList(true).Count > 0)
                MenuUserCupCreateCourseSelect.ChangeScene(m_manager);
            else
                MenuUserCupTop.ChangeScene(m_manager);
        }
    }

    // An event

    private static UgcTimeAttack ScheduleOf(CreateEventInfo made, UgcTimeAttackPlan plan, long start)
    {
        // The finish is the event's last second, hence the minus 1. A start of 1000 with 24 hours
        // gives 1000 - 1 + 86400 = 87399, and consentClosedAt becomes 87399 + 601 = 88000.
        long finish = start - 1 + plan.timeAttackHour * 3600L;
        return new UgcTimeAttack
        {
            name = made.EventName,
            description = made.EventDesription,
            timeAttackPlanId = plan.timeAttackPlanId,
            startAt = start,
            finishAt = finish,
            consentClosedAt = finish + COUNTING_SECONDS,
            resultConfirmationClosedAt = finish + plan.timeAttackResultConfirmationHour * 3600L,
        };
    }

    /// <summary>
    /// Does nothing when the plan, the race or the symbol's data is missing. The schedule is built
    /// once from the start selected now, and the same object goes to the dialog and to HoldEvent,
    /// so the player pays for the times he was shown.
    /// </summary>
    private void ConfirmEvent(CreateEventInfo made)
    {
        if (
            made is not { Plan: { } plan, RaceInfo: { } race }
            || MasterDataHolder.MasterDataUgcSymbol?.GetData(UgcUtility.GetCurrentSymbolId()) is not { } symbol
        )
            return;
        UgcTimeAttack schedule = made.TimeAttack = ScheduleOf(made, plan, SelectedStart);
        UgcTimeAttackPlanFee fee = plan.timeAttackPlanFeeList[made.FeeIndex];
        string question = TextTable.GetText(
            IsStarCoin(fee.itemId) ? "TEXT_ID_UGC_TIMR_ATTACK_PAY_STAR_COIN_POPUP_TEXT"
            : IsCoin(fee.itemId) ? "TEXT_ID_UGC_TIMR_ATTACK_PAY_COIN_POPUP_TEXT"
            : "TEXT_ID_UGC_TIMR_ATTACK_PAY_TICKET_POPUP_TEXT"
        );
        UgcRaceInfoDialog.Instantiate(
            new UgcRaceInfoDialog.Arg(
                UgcRaceInfoDialog.Arg.DialogType.EventRace,
                () =>
                    AskToPay(UgcUtility.NameOfPlan(plan.timeAttackPlanId), question, fee.itemId, fee.quantity, () =>
                        HoldEvent(made, race, schedule, fee)
                    ),
                static () => { }
            )
            {
                RaceInfo = race,
                PrefectureCode = symbol.prefectureCode,
                PartsRegulationList = made.RegulationDetails,
                EffectRegulationList = made.RegulationEffects,
                TimeAttackInfo = schedule,
                RankingRewards = plan.rewardItemList,
                HoldRewardList = plan.holdRewardItemList,
            }
        );
    }

    private void HoldEvent(CreateEventInfo made, UgcRaceInfo race, UgcTimeAttack schedule, UgcTimeAttackPlanFee fee) =>
        UgcUtility.RequestUgcSetTimeAttack(
            race.ugcId,
            schedule.timeAttackPlanId,
            fee.timeAttackPlanFeeId,
            schedule.startAt,
            schedule.name,
            schedule.description,
            is_held =>
            {
                if (!is_held)
                {
                    // Only this branch needs the screen; what follows a success works with the
                    // arguments and static holders.
                    if (this != null)
                        OfferEventStarts(made, SelectedStart); // the start may have come too near meanwhile
                    return;
                }
                CacheDataHolder.UgcStationNoticeEvent.Add(
                    UgcUtility.GetCurrentSymbolId(),
                    UgcUtility.GetCurrentStationid(),
                    schedule.finishAt,
                    schedule.consentClosedAt,
                    schedule.resultConfirmationClosedAt
                );
                // The event changes the place and its races, and the fee changes the held item, so
                // they are marked before the scene returns to the station.
                UgcStationDataStockHolder.SetDirtyPlace(UgcUtility.GetCurrentSymbolId());
                UgcStationDataStockHolder.SetDirtyRaces();
                MenuUtility.SetDirty(fee.itemId);
                UgcStationMain.ChangeScene(race_info: null, flag_open_race_list: true, flag_race_result_owner_battle: false);
            }
        );

    public void OnClickedButtonRaceInfoReward()
    {
        // Without an event, or without its plan, there are no rewards to show and the button does
        // nothing.
        if (m_event?.Plan is not { } plan)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        UgcWorldRoads.ShowRewards(UgcUtility.NameOfPlan(plan.timeAttackPlanId), period: "", plan.rewardItemList, plan.holdRewardItemList);
    }
}
