/*
 * Handles the bulk mode of the dialog, in which one customize is put into the first few empty
 * slots. The plate at an index of m_targets stands for the empty slot at the same index, and
 * onSlotCountChanged keeps the number of plates in step with the selector. The confirmation turns
 * the ticked plates into slot numbers, execCustomizeBulk sends them, and OnBulk books the costs,
 * adds what succeeded to the part and leads over film and result screen to the caller's callback.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// One customize for several slots: a plate stands for each.
public sealed partial class MenuUpgradeDialog
{
    /// <summary>
    /// Index i belongs to m_args.EmptySlots[i], so plates may be added and removed only at the end.
    /// </summary>
    private readonly List<MenuUpgradeCustomizePlate> m_targets = [];
    /// <summary>
    /// Starts at 1, the same value with which updateView sets up the selector.
    /// </summary>
    private int m_applyed_slot_count = 1;

    /// <summary>
    /// The limit counts only where defaultExecLimit is above 0. With five empty slots and an
    /// execLimit of 3 the result is 3; with a defaultExecLimit of 0 it is 5.
    /// </summary>
    private int SlotMax =>
        m_args.Customize.defaultExecLimit > 0 ? Math.Min(m_args.EmptySlots.Count, m_args.Customize.execLimit) : m_args.EmptySlots.Count;
    private int RateUpCount => m_targets.Count(static target => target.IsUseRateupItem);

    private void onSlotCountChanged(int value)
    {
        m_applyed_slot_count = value;
        m_customize_plate.ShowCosts([.. CostsOf(value)]);
        // Taking plates from the end keeps the ticks on those that stay.
        while (m_targets.Count > value)
        {
            Destroy(m_targets[^1].GameObject);
            m_targets.RemoveAt(m_targets.Count - 1);
        }
        // The present count is the index of the next plate: going from 1 to 3 makes plates 1 and
        // 2. The loop also ends when no plate could be made, as it would otherwise run forever.
        while (m_targets.Count < value && TargetPlate(m_targets.Count, is_rateup: false, can_change: true, m_obj_targets) is { } made)
            m_targets.Add(made);
        // A removed plate may have been the last one ticked.
        m_obj_balloon.SetActive(RateUpCount > 0);
    }

    /// <summary>
    /// Serves both lists: the dialog's own plates can be ticked, those in the confirmation only
    /// show the choice. The index must lie within EmptySlots.
    /// </summary>
    private MenuUpgradeCustomizePlate? TargetPlate(int index, bool is_rateup, bool can_change, RectTransform? parent)
    {
        var plate = MenuUpgradeCustomizePlate.Instantiate(
            new MenuUpgradeCustomizePlate.Arg(m_args.Customize, flag_selected: false, parent, flag_view_customize: false)
            {
                OnSpendLayoutChecked = onSpendChecked,
            },
            is_small: false
        );
        plate?.SetupSpendLayout(
            m_args.Events,
            m_args.WeightUpItems,
            m_args.EmptySlots[index],
            is_rateup,
            !can_change,
            can_change,
            can_change
        );
        return plate;
    }

    private void onSpendChecked(MenuUpgradeCustomizePlate plate)
    {
        // RateUpCount already includes the plate just ticked, so a third tick asks for three sets.
        // If they aren't there, this tick alone is taken back.
        if (plate.IsUseRateupItem && !MenuUpgradeCustomizePlate.HasRateUpItems(m_args.WeightUpItems, RateUpCount))
            plate.ChageUseRateupItem(false);
        m_obj_balloon.SetActive(RateUpCount > 0);
    }

    /// <summary>
    /// The price of a single try in each slot: a kit quantity of 2 for 3 slots gives 6. New items
    /// are built, so the quantities of the customize itself stay as they are. Retries can cost
    /// more, which OnBulk works out from the answer.
    /// </summary>
    private IEnumerable<SimpleItem> CostsOf(int slots) =>
        m_args.Customize.consumeItemList.Select(kit => new SimpleItem
        {
            itemId = kit.itemId,
            rarity = kit.rarity,
            quantity = kit.quantity * slots,
        });

    private bool IsShort(int slots) => CostsOf(slots).Any(static kit => GetConsumeItemCount(kit.itemId) < kit.quantity);

    private void openDialogToConfirmCustmizeBulk()
    {
        // The request wants slot numbers, not plate positions. If plates 0 and 2 are ticked and
        // the empty slots are 1, 3 and 4, this gives 1 and 4.
        List<int> rate_up_slots =
        [
            .. m_targets
                .Select((target, i) => (target, i))
                .Where(static one => one.target.IsUseRateupItem)
                .Select(one => m_args.EmptySlots[one.i].slot),
        ];
        // Copied, so that the request sends the count this question was built for.
        int count = m_applyed_slot_count;
        var arg = new SelectDialog.Arg("TEXT_ID_CUSTOMIZE_BULK", "TEXT_ID_OK", "TEXT_ID_CANCEL")
        {
            BalloonText = rate_up_slots.Count > 0 ? TextTable.GetText("TEXT_ID_USE_CUSTOMIZE_BULK_RATE_UP") : "",
        };
        arg.OnMainButton.AddListener(() => execCustomizeBulk(rate_up_slots, count));
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return;
        dialog.LeadOn();
        dialog.AddPartsObj(InstantiateTextLeftLayout("TEXT_ID_CONFIRM_CUSTOMIZE_BULK"));
        if (ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Normal)) is { } list)
        {
            dialog.AddPartsObj(list);
            for (int i = 0; i < count; i++)
                if (TargetPlate(i, m_targets[i].IsUseRateupItem, can_change: false, parent: null) is { } plate)
                    list.AddPlateObj(plate.GameObject);
        }
        // Made before the check box because its handler changes this text, though it is added
        // below it.
        TextLayout? attention = InstantiateTextLeftLayout(GetStringRetryCheckBox(m_is_retry_checked));
        dialog.AddPartsObj(
            CheckBoxLayout.Instantiate(new CheckBoxLayout.Arg("TEXT_ID_RETRY_CUSTOMIZE_FAIL", Parent: null, m_is_retry_checked, is_on =>
                {
                    onCheckedRetryCustomize(is_on);
                    attention.OrNull()?.ChangeText(GetStringRetryCheckBox(is_on));
                }))
        );
        dialog.AddPartsObj(attention);
    }

    private void execCustomizeBulk(List<int> rate_up_slots, int count) =>
        m_args.Manager.RequestCustomizeBulk(
            m_args.ParamInfo.SelectQivId,
            m_args.ParamInfo.SelectSlot,
            m_args.Customize.customizeId,
            count,
            WeightUpIds(rate_up_slots.Count > 0),
            rate_up_slots,
            m_is_retry_checked,
            (slots, effect, tries, tries_by_slot) =>
            {
                // All three are needed to show a result. Otherwise the dialog closes only if the
                // parts list has to be loaded again.
                if (slots is not null && effect is not null && Part is { } part)
                    OnBulk(part, slots, effect, tries, tries_by_slot ?? [], rate_up_slots, count);
                else
                    LeaveIfOutdated();
            }
        );

    /// <summary>
    /// Books the answer in the player's lists and builds one result for each slot that had its
    /// turn. The costs follow from the total number of tries, the results from the tries of each
    /// slot.
    /// </summary>
    private void OnBulk(
        Item part,
        List<CustomizeSlot> slots,
        ExecuteCustomizeEffectData effect,
        int tries,
        List<CustomizeExecCount> tries_by_slot,
        List<int> rate_up_slots,
        int count
    )
    {
        List<SimpleItem> costs = [];
        MenuUpgradeResult.CalcCustomizeBulkConsumptionKits(costs, m_args.Customize, tries);
        // Where the tools ran out before a slot's turn, its luck tools are still there.
        SpendAll(costs, rate_up_slots.Count(slot => tries_by_slot.Exists(one => one.slot == slot)));
        List<MenuUpgradeResult.SlotResult> results = [];
        foreach (CustomizeSlot wanted in m_args.EmptySlots.Take(count))
        {
            // A slot with no entry in the list had no try.
            int own_tries = tries_by_slot.Find(one => one.slot == wanted.slot)?.execCount ?? 0;
            CustomizeSlot? answered = slots.Find(one => one.slot == wanted.slot);
            if (answered is null && own_tries == 0)
                continue; // nothing was left for it
            // It was tried but isn't among the answered slots, so it gets an entry built here and
            // still shows up in the results with its tries.
            answered ??= new CustomizeSlot { slot = wanted.slot, customizeId = m_args.Customize.customizeId };
            (List<StatusViewInfo> before, List<StatusViewInfo> after) = Change(part, () =>
            {
                // Each slot is added within its own Change, so its before and after differ by that
                // slot alone, and the next slot starts from the values this one has led to.
                if (answered.result > 0)
                    part.customizeList.Add(answered);
            });
            results.Add(new(answered, before, after, 0) { Tries = own_tries, IsRateUp = rate_up_slots.Contains(wanted.slot) });
        }
        Action<List<CustomizeSlot>?>? on_executed = m_args.OnBulkExecuted;
        MakeRoom();
        // Film, result screen and callback follow one another. Untried is what was asked for less
        // what had a turn, so 5 wanted and 4 results make 1. The caller hears only of slots with a
        // result above 0.
        TextCutin.OpenScene(TextCutin.CutinType.TuneUp, part.itemId, item_id_key: null, effect, () =>
            MenuUpgradeResult.ChangeScene(
                new MenuUpgradeResult.BulkArgs(IsCustomize: true, results, costs) { Untried = count - results.Count },
                _ => on_executed?.Invoke([.. results.Select(static one => one.Slot).Where(static slot => slot.result > 0)])
            )
        );
    }
}
