/*
 * Sends the dialog's requests and carries their answers into the player's lists and the result
 * screen. OnClickedButtonExecute picks the request by mode, and each kind of answer has its
 * handler. For a customize or a new roll that handler spends the costs through SpendAll, changes
 * the part through Change and opens the result. New rolls form a loop: the closing result calls
 * onResultClose, which may send another request whose answer goes to OnReset again. A refused
 * request closes the dialog only when the parts list is out of date.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Paying and getting. The server may try several times; every try costs.
public sealed partial class MenuUpgradeDialog
{
    /// <summary>
    /// Only the first of the offered items is ever used; null when there are none.
    /// </summary>
    private CustomizeWeightUpItem? RateUpItem => m_args.WeightUpItems.FirstOrDefault();

    /// <summary>
    /// The request takes a list, which is empty when no luck item is used and otherwise holds one
    /// id.
    /// </summary>
    private List<int> WeightUpIds(bool is_used) => is_used && RateUpItem is { } item ? [item.weightUpId] : [];

    /// <summary>Takes what was used off the player's list, and the luck tools with it: one set makes a slot's grade certain, so it never
    /// takes a second.</summary>
    private void SpendAll(List<SimpleItem> costs, int lucky_slots)
    {
        // Added to the caller's own list before the loop, so that they are spent below and also
        // appear among the costs on the result screen. A quantity of 2 for 3 lucky slots adds 6.
        if (lucky_slots > 0 && RateUpItem?.consumeItem is { } luck)
            MenuUpgradeList.AddTo(costs, luck.itemId, luck.rarity, luck.quantity * lucky_slots);
        foreach (SimpleItem cost in costs)
            Spend(cost.itemId, cost.quantity);
    }

    public void OnClickedButtonExecute()
    {
        // Set once an answer has been taken over; clicks after that must not pay again.
        if (m_flag_executed)
            return;
        long part = m_args.ParamInfo.SelectQivId;
        int slot = m_args.ParamInfo.SelectSlot;
        switch (m_args.Mode)
        {
            // Nothing is sent from here: either the shop is offered for what is missing, or a
            // further question follows that sends the request itself.
            case Mode.Bulk:
                if (IsShort(m_applyed_slot_count))
                    MenuUpgradeList.OfferShop(CostsOf(m_applyed_slot_count), OnClickedButtonShop);
                else
                    openDialogToConfirmCustmizeBulk();
                break;
            // Has to stand before the two plain cases, which rely on there being enough cards.
            case Mode.Reset or Mode.Delete when !HasCards:
                openShotageItemDialog();
                break;
            case Mode.Reset:
                m_args.Manager.RequestCustomizeReset(
                    part,
                    slot,
                    WeightUpIds(m_flag_rateup_item),
                    m_is_retry_checked,
                    (answered, effect, tries) => OnReset(answered, tries, m_flag_rateup_item)
                );
                break;
            case Mode.Delete:
                m_args.Manager.RequestCustomizeDelete(part, slot, OnDeleted);
                break;
            default:
                // The lesson has a request of its own, which takes neither luck items nor retries.
                if (IsLesson)
                    m_args.Manager.RequestTutorialCustomizeExecute(part, slot, OnLesson);
                else
                    m_args.Manager.RequestCustomizeExecute(
                        part,
                        slot,
                        m_args.Customize.customizeId,
                        WeightUpIds(m_flag_rateup_item),
                        m_is_retry_checked,
                        (answered, effect, tries) => OnCustomized(answered, effect, tries, is_lesson: false)
                    );
                break;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// False without a card, as in the modes that pay with kits.
    /// </summary>
    private bool HasCards => m_args.Card is { } card && GetConsumeItemCount(card.itemId) >= card.quantity;

    /// <summary>
    /// Only for Reset and Delete, which can't be opened without a card.
    /// </summary>
    private void openShotageItemDialog() => openShotageItemDialog(m_args.Card!.itemId, m_args.Card.quantity);

    /// <param name="needed">More than the player has.</param>
    internal static void openShotageItemDialog(int card, int needed) =>
        InstantiateMessageBoxOk(
            TextTable.GetText(
                "TEXT_ID_ATTENTION_CONSUME_ITEM_PREMIUM",
                TextTable.GetText("TEXT_ID_UI_MISSING", GetItemName(card), needed - GetConsumeItemCount(card))
            ),
            flag_error_se: true
        );

    private void OnLesson(CustomizeSlot? answered, ExecuteCustomizeEffectData? effect)
    {
        // Counted as a single try, though OnCustomized books no kits for a lesson.
        OnCustomized(answered, effect, 1, is_lesson: true);
        // Without an answer the lesson isn't marked as done.
        if (answered is null)
            return;
        MenuTutorialManager.ClearUserInfoFlag(Tutorial.CUSTOMIZE);
        MenuTutorialManager.ClearUserInfoFlag(Tutorial.CUSTOMIZE_INDUCTION);
        var lessons = MenuTutorialManager.GetInstance();
        lessons.ActiveDataId = 0;
        lessons.ActiveTutorialId = 0;
    }

    /// <summary>The part as it was and as it is now; the change is taken over into the player's list.</summary>
    private (List<StatusViewInfo> before, List<StatusViewInfo> after) Change(Item part, Action change)
    {
        // Has to be read before the change runs, for the second reading below works on the same
        // part object.
        List<StatusViewInfo> before = MenuUpgradeList.ValuesOf(part);
        change();
        UserDataHolder.ItemListParts.SetDirty(part.itemId);
        return (before, MenuUpgradeList.ValuesOf(part));
    }

    /// <summary>
    /// Takes over the answer to a customize. A lesson without an answer closes the dialog, while an
    /// ordinary refusal may leave it open for another attempt.
    /// </summary>
    private void OnCustomized(CustomizeSlot? answered, ExecuteCustomizeEffectData? effect, int tries, bool is_lesson)
    {
        if (answered is null && !is_lesson)
        {
            LeaveIfOutdated();
            return;
        }
        m_flag_executed = true;
        // There is nothing to show without an answer or when the part is no longer in the list, so
        // the list below is refreshed instead.
        if (answered is null || Part is not { } part)
        {
            Leave();
            return;
        }
        // Stays empty for a lesson. Otherwise the kits are counted by tries, so failures cost as
        // well.
        List<SimpleItem> costs = [];
        if (!is_lesson)
            MenuUpgradeResult.CalcCustomizeBulkConsumptionKits(costs, m_args.Customize, tries);
        SpendAll(costs, m_flag_rateup_item ? 1 : 0);
        (List<StatusViewInfo> before, List<StatusViewInfo> after) = Change(part, () =>
        {
            // A result of 0 is a failed try: the part stays as it was, but the costs have been
            // booked.
            if (answered.result > 0)
                part.customizeList.Add(answered);
        });
        Action<CustomizeSlot?, bool>? on_executed = m_args.OnExecuted;
        MakeRoom();
        // Failure reaches the caller as a null slot. The flag beside it says whether the player
        // chose to go on.
        TextCutin.OpenScene(TextCutin.CutinType.TuneUp, part.itemId, item_id_key: null, effect, () =>
            MenuUpgradeResult.ChangeScene(new MenuUpgradeResult.CustomizeArgs(before, after, answered, tries, costs), answer =>
                on_executed?.Invoke(answered.result > 0 ? answered : null, answer.Is(MenuUpgradeResult.Answer.GoOn))
            )
        );
    }

    /// <summary>The player has read why it was refused, and sees below how the part is now.</summary>
    private void Leave()
    {
        // The dialog closes first, then the list is told to look again, if it is there at all.
        m_scene_object.CloseSelfScene();
        MenuUpgradeList.GetFacade()?.SeeWhatIsLeft();
    }

    /// <summary>Where only the line was bad, the question stays, with what is ticked. Else the part isn't any more what it was about.</summary>
    private void LeaveIfOutdated()
    {
        if (!IsDestroyed && UserDataHolder.ItemListParts.NeedsSynchronize())
            Leave();
    }

    /// <summary>The question goes as the film begins, so that it isn't seen again between film and result.</summary>
    private void MakeRoom() => m_animator.OrNull()?.Play("Over", 0);

    /// <summary>
    /// Takes over a new grade. It runs for the first roll from the dialog and again for each later
    /// one from the result screen, so it must not rely on the dialog still being there.
    /// </summary>
    private void OnReset(CustomizeSlot? answered, int tries, bool is_rateup)
    {
        if (answered is null)
        {
            LeaveIfOutdated();
            return;
        }
        m_flag_executed = true;
        if (Part is not { } part || m_args.Card is not { } card)
        {
            Leave();
            return;
        }
        // Every try uses up the card price: a quantity of 2 and 3 tries make 6.
        List<SimpleItem> costs = [new SimpleItem { itemId = card.itemId, quantity = card.quantity * tries }];
        SpendAll(costs, is_rateup ? 1 : 0);
        (List<StatusViewInfo> before, List<StatusViewInfo> after) = Change(part, () =>
        {
            // The customize already stands in the slot, so only its grade changes and no entry is
            // added.
            if (part.customizeList.Find(one => one.slot == answered.slot) is { } own)
                own.result = answered.result;
        });
        // Again gives the result screen what it needs to offer another roll.
        var result = new MenuUpgradeResult.CustomizeArgs(before, after, answered, tries, costs)
        {
            Again = new MenuUpgradeResult.ResetOffer(m_args.Customize, m_args.Events, m_args.WeightUpItems, card),
        };
        // The first result takes the dialog's place. In front of later ones is the list, which has to stay.
        if (IsDestroyed)
            MenuUpgradeResult.AddScene(result, Closed);
        else
            MenuUpgradeResult.ChangeScene(result, Closed);

        void Closed(MenuUpgradeResult.Answer answer) => onResultClose(answer, answered);
    }

    /// <summary>Rolls again as long as the player wants to and has cards. The dialog itself has gone by now.</summary>
    private void onResultClose(MenuUpgradeResult.Answer answer, CustomizeSlot answered)
    {
        // With no further roll wanted, the caller gets the last grade and the round ends.
        if (!answer.Is(MenuUpgradeResult.Answer.Again))
            m_args.OnExecuted?.Invoke(answered.result > 0 ? answered : null, answer.Is(MenuUpgradeResult.Answer.GoOn));
        else if (!HasCards)
        {
            // The last roll still counts, so the caller is told of it before the shortage is
            // shown.
            m_args.OnExecuted?.Invoke(answered, false);
            openShotageItemDialog();
        }
        else
        {
            // Luck and retry come from the choice made on the result screen, not from the dialog's
            // fields.
            bool is_rateup = answer.Is(MenuUpgradeResult.Answer.RateUp);
            m_args.Manager.RequestCustomizeReset(
                m_args.ParamInfo.SelectQivId,
                m_args.ParamInfo.SelectSlot,
                WeightUpIds(is_rateup),
                answer.Is(MenuUpgradeResult.Answer.Retry),
                (next, _, tries) =>
                {
                    // A refused roll doesn't undo the one before: the caller gets the last slot
                    // answered, and the list looks at what the part is now.
                    if (next is null)
                    {
                        m_args.OnExecuted?.Invoke(answered, false);
                        MenuUpgradeList.GetFacade()?.SeeWhatIsLeft();
                    }
                    else
                        OnReset(next, tries, is_rateup);
                }
            );
        }
    }

    private void OnDeleted(bool? is_done)
    {
        // Null and false alike count as not done.
        if (is_done is not true)
        {
            LeaveIfOutdated();
            return;
        }
        m_scene_object.CloseSelfScene();
        InstantiateMessageBoxOk("TEXT_ID_CUSTMIZE_DELETE_COMPLETE");
        // The caller gets the slot as it was when the dialog was opened.
        m_args.OnExecuted?.Invoke(m_args.Slot, false);
    }

    // Trying again after a failure

    /// <summary>A single failed try has its price, too; many in a row are a danger.</summary>
    public static string GetStringRetryCheckBox(bool check) =>
        check ? Warning("TEXT_ID_CUSTOMIZE_BULK_RETRY_ATTENTION") : TextTable.GetText("TEXT_ID_CUSTOMIZE_BULK_RETRY_ATTENTION");

    /// <summary>
    /// This choice is saved at once in both directions, unlike the one for a new roll.
    /// </summary>
    private void onCheckedRetryCustomize(bool is_on)
    {
        m_is_retry_checked = is_on;
        LocalData.Change(settings => settings.FlagRetryCustomize = is_on);
        // For several slots the choice, and its warning, stand in the question in front.
        Label? attention = m_args.Mode == Mode.Bulk ? null : m_text_retry_flag;
        // No keep box is offered, as the choice is already saved.
        onCheckedRetry(attention, is_on, "TEXT_ID_TITLE_CHECK_RETRY_CUSTOMIZE", on_keep: null);
    }

    /// <summary>On stays only when the player says so; off at once.</summary>
    public static void OnCheckedRetryCustomizeReset(Label attention, bool is_on)
    {
        // Switching on isn't saved here; KeepReset goes along as the handler of a box in the
        // warning, and only that box saves it.
        if (!is_on)
            KeepReset(false);
        onCheckedRetry(attention, is_on, "TEXT_ID_TITLE_CHECK_RETRY_CUSTOMIZE_RESET", KeepReset);
    }

    private static void KeepReset(bool is_on) => LocalData.Change(settings => settings.FlagRetryCustomizeReset = is_on);

    /// <summary>
    /// Updates the text where one is given, and shows the warning only when retrying is switched
    /// on.
    /// </summary>
    private static void onCheckedRetry(Label? attention, bool is_on, string title, Action<bool>? on_keep)
    {
        attention?.ShowText(GetStringRetryCheckBox(is_on));
        if (!is_on || InstantiateSelectDialog(title, "TEXT_ID_OK", on_execute: null, text_sub: "", on_sub: null) is not { } dialog)
            return;
        // Three paragraphs from numbered texts, the third in the warning colour.
        for (int i = 1; i <= 3; i++)
            dialog.AddPartsObj(
                InstantiateTextLeftLayout(
                    i < 3 ? "TEXT_ID_CUSTOMIZE_BULK_RETRY_ATTENTION_" + i : Warning("TEXT_ID_CUSTOMIZE_BULK_RETRY_ATTENTION_3")
                )
            );
        if (on_keep is not null)
            dialog.AddPartsObj(
                CheckBoxLayout.Instantiate(
                    new CheckBoxLayout.Arg("TEXT_ID_CUSTOMIZE_SAVE_CHECK_RETRY_FLAG", Parent: null, IsChecked: false, on_keep)
                )
            );
    }
}
