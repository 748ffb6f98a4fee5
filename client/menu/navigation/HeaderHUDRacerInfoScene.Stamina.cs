/*
 * Leads the player through recovering stamina and reports to the caller when it is over.
 * OnStaminaPressed asks the server for the ways to recover, and ShowLineup lists them in a dialog
 * that FollowClock keeps up to date. A chosen row goes through ChooseCount, or straight to
 * Confirm, and then to Recover, which sends the request and shows the result. The list dialog and
 * on_finished are handed from step to step, so that the last one can close the list and let the
 * caller go on. m_lineup_until is the shared limit after which the list has to be asked for again.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.UserStamina;

namespace Tavrin.Client.Menu;

// Recovering stamina: which way, how many, sure? Other screens start it when a race needs more than there is.
public sealed partial class HeaderHUDRacerInfoScene
{
    /// <summary>
    /// The header's own button: no race is waiting and nobody needs to be told of the end.
    /// </summary>
    public void OnStaminaPressed() => OnStaminaPressed(on_finished: null, is_before_race_entry: false);

    /// <param name="on_finished">The player has given up or has seen the result, or the server has refused.</param>
    /// <param name="needed">What the race takes.</param>
    public void OnStaminaPressed(Action? on_finished, bool is_before_race_entry, int needed = 0)
    {
        SoundUtility.PlayMenuSE_GENERALPRESS();
        UserDataHolder.ItemList.SynchronizeAllIfNeeds(); // answered before the ways to recover, which show what the player has
        AskForLineup(lineup =>
        {
            // A refused request counts as the end, so a waiting caller isn't left hanging.
            if (lineup is not null)
                ShowLineup(lineup, on_finished, is_before_race_entry, needed);
            else
                on_finished?.Invoke();
        });
    }

    /// <summary>With the new day the free recovery comes back.</summary>
    private long m_lineup_until;

    /// <summary>
    /// A refused request reaches on_answer as null, so callers have to test for it.
    /// </summary>
    private void AskForLineup(Action<List<StaminaLineup>?> on_answer) => m_scene_object.Send(Api.StaminaLineup, request: null, answer =>
        {
            // The list holds until the next full hour, as the change of day falls on one. It is
            // set at the answer, also at a refusal.
            m_lineup_until = TimeUtility.GetNextHour();
            on_answer(answer?.staminaRecoveryList);
        });

    private void ShowLineup(List<StaminaLineup> rows, Action? on_finished, bool is_before_race_entry, int needed)
    {
        // The list has no main key, since each row has its own. Cancelling ends the whole course,
        // so on_finished sits on that key.
        if (
            MenuUtility.InstantiateSelectDialog(
                "TEXT_ID_STAMINA_RECOVERY_LINEUP_TITLE",
                text_execute: "",
                on_execute: null,
                "TEXT_ID_CANCEL",
                on_finished
            )
            is not { } dialog
        )
            return;
        var law = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, text_main: "", "TEXT_ID_UI_COMMERCIAL_LAW");
        law.OnExecuteSub.AddListener(() => m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.TransactionLaw));
        dialog.AddPartsObj(ButtonLayout.Instantiate(law));
        // The stamina that the text was last written for. FollowClock compares it so that the text
        // is rewritten on a change and not in each frame.
        int stamina = UserDataHolder.UserInfo.CurrentStamina;
        var text = TextLayout.Instantiate(new TextLayout.Arg(TextOf(is_before_race_entry, needed)));
        dialog.AddPartsObj(text);
        List<StaminaRecoveryLayout> plates = [];
        // The routine is started after the rows and the text are in place, because it changes
        // both.
        ShowRows(rows);
        StartRoutine(FollowClock());

        void ShowRows(List<StaminaLineup> rows)
        {
            // The old rows are taken out of the dialog before they are destroyed, so that the new
            // ones don't stand beside them.
            foreach (StaminaRecoveryLayout old in plates)
            {
                old.Transform.SetParent(null, keepWorldPlacement: false);
                Destroy(old.GameObject);
            }
            plates.Clear();
            foreach (StaminaLineup row in Offered(rows))
            {
                if (StaminaRecoveryLayout.Instantiate(row) is not { } plate)
                    continue;
                // Star coins and the free recovery are used once at a time and go straight to the
                // question. The others ask for a count first.
                plate.OnExecute = () =>
                {
                    if (row.recoveryType is RECOVERY_TYPE_STAR_COIN_RECOVERY or RECOVERY_TYPE_PREMIUM_RECOVERY)
                        Confirm(dialog, row, 1, on_finished);
                    else
                        ChooseCount(dialog, row, on_finished);
                };
                // A row that can't be used just looks pale. It still takes the touch, so that
                // IsRefused can say why.
                MenuTutorialManager.LookOff(plate.GameObject, ReasonAgainst(row) is not null);
                dialog.AddPartsObj(plate);
                plates.Add(plate);
            }
        }

        // Runs once per frame for as long as the dialog lives, and ends by itself with it.
        IEnumerator FollowClock()
        {
            long until = m_lineup_until;
            while (dialog.IsAlive())
            {
                if (stamina != UserDataHolder.UserInfo.CurrentStamina)
                {
                    stamina = UserDataHolder.UserInfo.CurrentStamina;
                    text.OrNull()?.ChangeText(TextOf(is_before_race_entry, needed));
                }
                // The last child of the parent counts as being in front. While a question covers
                // the list its rows stay as they are; once it is gone, an hour that passed
                // meanwhile is caught up with.
                bool is_in_front = dialog.Transform.Parent is { } root && root.GetChild(root.ChildCount - 1) == dialog.Transform;
                if (is_in_front && TimeUtility.GetNowUnixTime() >= until)
                {
                    // Moved on before asking, since the next frames would otherwise send the
                    // request again until the answer is there. After a refusal the next try is an
                    // hour later.
                    until = TimeUtility.GetNextHour();
                    AskForLineup(lineup =>
                    {
                        // The dialog may have been closed while the answer was on its way.
                        if (lineup is not null && dialog.IsAlive())
                            ShowRows(lineup);
                    });
                }
                yield return null;
            }
        }
    }

    /// <summary>Who waits reads until when.</summary>
    private static string TextOf(bool is_before_race_entry, int needed)
    {
        UserInfo user = UserDataHolder.UserInfo;
        // Before a race the aim is what the race takes, otherwise full stamina.
        int wanted = is_before_race_entry ? needed : user.StaminaMax;
        if (is_before_race_entry && user.CurrentStamina >= needed)
            return "TEXT_ID_UI_STAMINA_ENOUGH";
        // No time can be given if the aim is already reached, or if it lies above StaminaMax,
        // where waiting doesn't lead. The general text is shown instead.
        if (user.CurrentStamina >= wanted || wanted > user.StaminaMax)
            return is_before_race_entry ? "TEXT_ID_ATTENTION_STAMINA" : "TEXT_ID_STAMINA_RECOVERY_LINEUP_BODY";
        // Counts back from the time of full stamina by the points that the aim leaves open. With a
        // maximum of 100, an aim of 40 and 300 seconds per point, that is 60 * 300 = 18000 seconds
        // before it. The cast makes the product a long.
        long at = user.StaminaFullyRecoveryTime - (user.StaminaMax - wanted) * (long)user.StaminaRecoveryIntervalSecond;
        return TextTable.GetText(
            is_before_race_entry ? "TEXT_ID_UI_STAMINA_WAIT" : "TEXT_ID_UI_STAMINA_FULL_AT",
            MenuUserCupManager.GetTimeOfDayText(at + 59), // nobody comes back some seconds too early
            needed,
            user.CurrentStamina
        );
    }

    /// <summary>While the free one of the day is left, nobody is asked to pay star coins.</summary>
    internal static IEnumerable<StaminaLineup> Offered(List<StaminaLineup> rows)
    {
        // With 0 of 1 used, the free row stays and the star coin row goes; with 1 of 1 used, it is
        // the other way round. Without a free row has_free is false. Rows of other types stay in
        // both cases.
        bool has_free =
            rows.FindLast(static row => row.recoveryType == RECOVERY_TYPE_PREMIUM_RECOVERY) is { } free
            && free.dailyUsedCount < free.dailyLimitCount;
        return rows.Where(row => row.recoveryType != (has_free ? RECOVERY_TYPE_STAR_COIN_RECOVERY : RECOVERY_TYPE_PREMIUM_RECOVERY));
    }

    /// <summary>
    /// Opens a second dialog over the list. The list is handed on, to be closed when the request is
    /// sent.
    /// </summary>
    private void ChooseCount(SelectDialog lineup, StaminaLineup row, Action? on_finished)
    {
        if (IsRefused(row))
            return;
        // Begins at the selector's lowest value, so OK works without a change of the count. The
        // actions below share this variable, and Confirm gets its value at the touch.
        int count = 1;
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_STAMINA_RECOVERY_LINEUP_TITLE",
            "TEXT_ID_OK",
            () => Confirm(lineup, row, count, on_finished),
            "TEXT_ID_CANCEL",
            on_sub: null
        );
        var plate = StaminaRecoveryLayout.Instantiate(row);
        // The upper end is the smaller of what can be paid and what fits. Owning 7 at 2 apiece
        // allows 3, room for 50 at 20 apiece allows 2, so the range is 1 to 2. It doesn't fall
        // below 1, even when nothing is owned.
        var selector = new MultipleSelect.Arg(
            1,
            UsableCountMax(
                row,
                UserDataHolder.ItemList.GetItemQuantity(row.consumeItem?.itemId ?? 0),
                UserDataHolder.UserInfo.CurrentStamina
            )
        );
        // Keeps the count for Confirm and the preview on the plate in step.
        selector.OnChangeValue.AddListener(value =>
        {
            count = value;
            if (plate is not null)
                plate.UseCount = value;
        });
        dialog?.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_STAMINA_RECOVERY_CHOOSE_USE_COUNT")));
        dialog?.AddPartsObj(plate);
        dialog?.AddPartsObj(MultipleSelect.Instantiate(selector));
    }

    /// <summary>As many as are owned and as stamina has room for; one can always be tried.</summary>
    internal static int UsableCountMax(StaminaLineup row, int owned, int stamina) =>
        Math.Max(
            1,
            Math.Min(
                owned / Math.Max(1, row.consumeItem?.quantity ?? 1),
                row.recoveryAmount == 0 ? 0 : (UserInfo.EXCEEDED_STAMINA_MAX - stamina) / row.recoveryAmount
            )
        );

    /// <summary>
    /// Null means that the row may be used. The status is from the time of the list, while the
    /// limit of stamina is checked against the present value. The row's status comes first, so a
    /// missing item is named even at full stamina.
    /// </summary>
    private static string? ReasonAgainst(StaminaLineup row) =>
        row.status switch
        {
            RECOVERY_STATUS_NG_MISSING_CONSUME_ITEM => row.recoveryType == RECOVERY_TYPE_STAR_COIN_RECOVERY
                ? TextTable.GetText(
                    "TEXT_ID_NOT_ENOUGH_STARCOIN",
                    MenuUtility.GetTextLack(row.consumeItem?.itemId ?? 0, row.consumeItem?.quantity ?? 0)
                )
                : $"TEXT_ID_STAMINA_RECOVERY_NONE_{row.recoveryId}", // each comes from somewhere else
            RECOVERY_STATUS_NG_DAILY_LIMITED_OVER => "TEXT_ID_STAMINA_RECOVERY_DAILY_LIMITED_OVER",
            _ => UserDataHolder.UserInfo.CurrentStamina >= UserInfo.EXCEEDED_STAMINA_MAX ? "TEXT_ID_STAMINA_RECOVERY_FULL" : null,
        };

    /// <summary>
    /// Not a mere test: a refusal also opens the message with the reason, so callers just return.
    /// </summary>
    private static bool IsRefused(StaminaLineup row)
    {
        if (ReasonAgainst(row) is not { } reason)
            return false;
        MenuUtility.InstantiateMessageBoxOk(reason, flag_error_se: row.recoveryType == RECOVERY_TYPE_STAR_COIN_RECOVERY);
        return true;
    }

    private void Confirm(SelectDialog lineup, StaminaLineup row, int count, Action? on_finished)
    {
        // Asked again after ChooseCount, because stamina may have risen meanwhile; star coin and
        // free rows are tested here for the first time.
        if (IsRefused(row))
            return;
        // What goes beyond the limit is lost, and the question shows the real gain: 3 times 20
        // with room for 50 gives 50. The cost isn't lowered for that. A row without a named item
        // counts 1 apiece.
        int gain = Math.Min(row.recoveryAmount * count, UserInfo.EXCEEDED_STAMINA_MAX - UserDataHolder.UserInfo.CurrentStamina),
            cost = (row.consumeItem?.quantity ?? 1) * count;
        string question =
            row.recoveryType == RECOVERY_TYPE_PREMIUM_RECOVERY ? "TEXT_ID_STAMINA_PREMIUM_DESCRIPTION" : row.descriptionTextId;
        MenuUtility
            .InstantiateMessageBox(
                "TEXT_ID_STAMINA_RECOVERY_TITLE",
                TextTable.GetText(question, cost, gain),
                flag_message_center: true,
                "TEXT_ID_YES",
                () => Recover(lineup, row, count, on_finished),
                "TEXT_ID_NO",
                on_sub: null,
                flag_main_se: false,
                flag_error_se: true
            )
            ?.LeadOn();
    }

    private void Recover(SelectDialog lineup, StaminaLineup row, int count, Action? on_finished)
    {
        // Applies to star coins alone, as they are what the free recovery replaces. Other items
        // are used without a new list.
        if (row.recoveryType == RECOVERY_TYPE_STAR_COIN_RECOVERY && TimeUtility.GetNowUnixTime() >= m_lineup_until)
        {
            // The question stood until the new day: nobody pays for what is free again. The list shows it.
            AskForLineup(rows =>
            {
                // The answer has moved m_lineup_until on, so this second call gets past the test
                // above. If the row is no longer offered, nothing is sent or paid and the list
                // stays open.
                if (rows is not null && Offered(rows).Any(offered => offered.recoveryId == row.recoveryId))
                    Recover(lineup, row, count, on_finished);
            });
            return;
        }
        // Closed before sending, so that no second row can be chosen while the answer is awaited.
        if (lineup != null)
            lineup.Close();
        m_scene_object.Send(Api.StaminaRecovery, new() { recoveryId = row.recoveryId, quantity = count }, answer =>
        {
            // The server has refused: nothing is marked as paid, no result is shown, and the
            // caller is told.
            if (answer is null)
            {
                on_finished?.Invoke();
                return;
            }
            SoundUtility.PlayMenuSE(OutGame_SE.Home_Recovered_Stamina);
            // The count of the paid item is out of date now. OnStaminaPressed synchronizes the
            // items before it shows them again.
            if (row.consumeItem is { } paid)
                MenuUtility.SetDirty(paid.itemId);
            // The free recovery has been used, so its badge on the home screen is taken away here.
            if (row.recoveryType == RECOVERY_TYPE_PREMIUM_RECOVERY)
                Footer
                    .BadgeManager.GetInstance()
                    .RemoveBadgeData(Definitions.Button.HOME_STAMINA, Definitions.Badge.RULE_AVAILABLE_FREE_STAMINA_RECOVERY);
            // on_finished goes to the message's key, so the caller goes on after the player has
            // seen the result.
            MenuUtility.InstantiateMessageBoxOk(
                "TEXT_ID_STAMINA_RECOVERY_RESULT_BODY",
                on_finished,
                "TEXT_ID_STAMINA_RECOVERY_RESULT_TITLE"
            );
        });
    }
}
