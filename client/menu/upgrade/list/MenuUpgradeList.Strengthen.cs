/*
 * Prices a customize's level raise, finds how far it can go, and carries it through for one slot
 * or for the whole part. Both routes build a dialog from the master tables, send a request from
 * its OK button, write the answered level onto the part and then open a result scene with the
 * values before and after. GetStrengthenConsumeList is the shared price rule, for what is shown
 * and for what is deducted after a paid raise. A failed answer changes no level: the screen
 * reloads the slots or, for one slot, may reopen the dialog. TakeSlots must have run first, since
 * the slots are read from its fields.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// Raising the level of a customize, one slot to a chosen level or all as far as they go.
public sealed partial class MenuUpgradeList
{
    /// <summary>
    /// With the table not loaded this is an empty list, which further on reads as a limit of 0 and
    /// an empty cost.
    /// </summary>
    private static List<CustomizeStrengthenMaster> StrengthenRows(int customize_id) =>
        MasterDataHolder.CustomizeStrengthen?.GetCustomizeStrengthenList(customize_id) ?? [];

    /// <summary>
    /// The curve is looked up per row, so two items of the same customize can grow in price
    /// differently.
    /// </summary>
    private static List<CustomizeStrengthenLevelMaster> CurveOf(CustomizeStrengthenMaster row) =>
        MasterDataHolder.CustomizeStrengthenLevel?.GetDataSetFromCustomizeLevelID(row.customizeLevelId) ?? [];

    /// <summary>0 for what can't be strengthened.</summary>
    private static int StrengthenLimit(List<CustomizeStrengthenMaster> rows) =>
        Math.Min(
            MenuUpgradeLevel.PlayerLimit,
            rows.SelectMany(CurveOf).Select(static level => level.customizeLevel).DefaultIfEmpty(0).Max()
        );

    /// <summary>What it takes from one level to another, each item once.</summary>
    internal static List<SimpleItem> GetStrengthenConsumeList(int customize_id, int src_lv, int target_lv)
    {
        // Per row: the flat quantity times the levels climbed, plus the extras of the levels being
        // left. The source level counts and the target does not. With quantity 2, from 3 to 5, and
        // extras of 1 at level 3 and 4 at level 4, it is 2 * 2 + 1 + 4 = 9; an extra at level 5
        // belongs to the next raise.
        List<SimpleItem> costs = [];
        foreach (CustomizeStrengthenMaster row in StrengthenRows(customize_id))
        {
            // A negative addItemQuantity counts as 0, so it can't lower the flat part of the
            // price.
            int quantity =
                row.quantity * (target_lv - src_lv)
                + CurveOf(row)
                    .Where(level => level.customizeLevel >= src_lv && level.customizeLevel < target_lv)
                    .Sum(static level => Math.Max(0, level.addItemQuantity));
            // Rows naming the same item are merged here, which CanPay depends on.
            AddTo(costs, row.itemId, row.rarity, quantity);
        }
        return costs;
    }

    /// <summary>
    /// Adds to the entry with the same item id or appends a new one. The appended entry is a fresh
    /// object, so a total built from another list can grow without changing that list. On a merge
    /// the first rarity stays.
    /// </summary>
    internal static void AddTo(List<SimpleItem> costs, int item_id, int rarity, int quantity)
    {
        if (costs.Find(cost => cost.itemId == item_id) is { } known)
            known.quantity += quantity;
        else
            costs.Add(
                new SimpleItem
                {
                    itemId = item_id,
                    rarity = rarity,
                    quantity = quantity,
                }
            );
    }

    /// <summary>
    /// Compares entry by entry, so an item must not appear twice: two entries of 3 would both pass
    /// with 4 held, though 6 are needed. An empty list counts as payable.
    /// </summary>
    private static bool CanPay(List<SimpleItem> costs) =>
        costs.TrueForAll(static cost => GetConsumeItemCount(cost.itemId) >= cost.quantity);

    /// <summary>The part's values as they are now.</summary>
    internal static List<StatusViewInfo> ValuesOf(Item part) =>
        StatusUtility.GetCorrectionBasicParams(
            MasterDataHolder.ItemRaceParam?.GetItemRaceParam(part.itemId),
            part.customizeList,
            part.dressUpList
        );

    public void OnClickedButtonUpgrade()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // An empty slot is passed as customize 0. The second delegate builds the dialog without
        // the tutorial flag, so a raise from that one goes through the normal check and payment.
        bool is_lesson = IsTaught(Tutorial.STRENGTHEN, Part, SlotOf(m_select_slot)?.customizeId ?? 0);
        RunLesson(instantiateStrengthenDialog(is_lesson), () => instantiateStrengthenDialog(false));
    }

    /// <param name="level">Chosen before; else the next one.</param>
    private SelectDialog? instantiateStrengthenDialog(bool flag_tutorial, int level = 0)
    {
        // An empty slot has nothing to raise, so there is no dialog.
        if (SlotOf(m_select_slot) is not { } slot)
            return null;
        // The starting target is at least one level up. A slot at 4 opens on 5 when no level is
        // given, and on 7 when 7 was chosen before. Both local functions share this variable with
        // the selector's listener.
        int limit = StrengthenLimit(StrengthenRows(slot.customizeId)),
            next = slot.customizeLevel + 1,
            target = Math.Max(next, level);
        SelectDialog? dialog = InstantiateSelectDialog("TEXT_ID_STRENGTHEN", "TEXT_ID_OK", Strengthen, "TEXT_ID_CANCEL", on_sub: null);
        if (dialog is null || MenuUpgradeStrengthenPlate.Instantiate(null) is not { } plate)
            return dialog;
        dialog.AddPartsObj(InstantiateTextLeftLayout("TEXT_ID_STRENGTHEN_CONFIRM"));
        dialog.AddPartsObj(plate);
        plate.OnClickButtonDetail = () => MenuStatusMain.ShowCustomizeDetail(slot.customizeId);
        var levels = new MultipleSelect.Arg(target, limit, next, parent: null, flag_strengthen: true);
        // The listener must store the new target before calling Show, because Show prices the
        // raise from it.
        levels.OnChangeValue.AddListener(level =>
        {
            target = level;
            Show();
            GoOnWithLesson(dialog);
        });
        dialog.AddPartsObj(MultipleSelect.Instantiate(levels));
        // The listener handles changes of the value; this call fills the plate for the starting
        // target.
        Show();
        return dialog;

        void Show() =>
            plate.ChangeInfo(slot, GetStrengthenConsumeList(slot.customizeId, slot.customizeLevel, target), limit, target, flag_tutorial);

        void Strengthen()
        {
            // Priced again at the press, for the target chosen last. The lesson skips the CanPay
            // check and hands on an empty cost list, so nothing is deducted here. In the normal
            // case the slot is compared with what was shown before the request goes out, because
            // the request carries a difference: 3 to 5 is sent as 2, which on a slot already at 4
            // would mean 6.
            List<SimpleItem> costs = GetStrengthenConsumeList(slot.customizeId, slot.customizeLevel, target);
            if (flag_tutorial)
                m_manager.RequestTutorialCustomizeStrengthen(m_select_qiv_id, slot.slot, answered => onStrengthen(slot, [], answered)); // it pays
            else if (!CanPay(costs))
                OfferShop(costs, OnClickedButtonShop);
            else if (Part is { } part)
                WhenStillAsShown(
                    m_scene_object,
                    part,
                    now =>
                        now.customizeList.Find(one => one.slot == slot.slot) is { } own
                        && (own.customizeId, own.customizeLevel) == (slot.customizeId, slot.customizeLevel),
                    () => m_manager.RequestCustomizeStrengthen(m_select_qiv_id, slot.slot, target - slot.customizeLevel, answered =>
                        {
                            // With no answer, the dialog comes back at the same target if the
                            // screen still exists and the part list needs no synchronizing.
                            // Otherwise onStrengthen takes the null and reloads the slots.
                            if (answered is null && !IsDestroyed && !UserDataHolder.ItemListParts.NeedsSynchronize())
                                instantiateStrengthenDialog(flag_tutorial: false, target); // only the line was bad
                            else
                                onStrengthen(slot, costs, answered);
                        }),
                    _ =>
                    {
                        // The slot has changed since it was shown, so the fields are taken again
                        // before the selection is redrawn from them.
                        TakeSlots();
                        OnClickedButtonSelectSlot(m_select_slot, is_update_parts_setting_view: true);
                    }
                );
        }
    }

    /// <summary>
    /// Applies a single raise locally. The costs are those priced at the press, or empty after a
    /// lesson.
    /// </summary>
    private void onStrengthen(CustomizeSlot slot, List<SimpleItem> costs, CustomizeSlot? answered)
    {
        if (answered is null || Part is not { } part)
        {
            SeeWhatIsLeft();
            return;
        }
        // Deducts from the local counts what was priced for this raise.
        foreach (SimpleItem cost in costs)
            MenuUpgradeDialog.Spend(cost.itemId, cost.quantity);
        UserDataHolder.ItemListParts.SetDirty(part.itemId);
        // The old values and level have to be read before the write below: slot may be the same
        // object as own, and ValuesOf computes from the part's present list.
        List<StatusViewInfo> before = ValuesOf(part);
        int old_level = slot.customizeLevel;
        if (part.customizeList.Find(one => one.slot == answered.slot) is { } own)
            own.customizeLevel = answered.customizeLevel;
        TakeSlots();
        MenuUpgradeResult.AddScene(new MenuUpgradeResult.StrengthenArgs(before, ValuesOf(part), old_level, answered, costs), _ =>
        {
            // Runs when the result scene hands back control; by then this screen may be gone, or
            // the mission check may have taken over.
            if (IsDestroyed || MenuMissionTop.CheckBeginnerMissionClear())
                return;
            OnClickedButtonSelectSlot(m_select_slot, is_update_parts_setting_view: true);
            WhenInFront(() => GoOnWithLesson());
        });
    }

    // All slots

    private void onClickedButtonStrengthenBulk()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        RunLesson(instantiatelStrengthenBulk(), () => instantiatelStrengthenBulk());
    }

    /// <summary>
    /// Offers to raise the slots to their limits in one request. The OK delegate is created first
    /// but reads the levels, costs and flag that the loop below fills in.
    /// </summary>
    private SelectDialog? instantiatelStrengthenBulk()
    {
        // One entry per slot index, holding how many levels to climb; 0 leaves the slot alone. A
        // slot at 4 with a limit of 10 gets 6.
        List<int> up_levels = [.. new int[SLOTS]];
        List<SimpleItem> all_costs = [];
        bool can_strengthen = false;
        SelectDialog? dialog = InstantiateSelectDialog(
            "TEXT_ID_STRENGTHEN_BULK",
            "TEXT_ID_OK",
            () =>
            {
                // Three outcomes: the shop if no slot can afford even its next level, the request
                // if the whole sum is covered, and a confirmation first if the items cover just a
                // part.
                if (!can_strengthen)
                    OfferShop(all_costs, OnClickedButtonShop);
                else if (CanPay(all_costs))
                    exeStrengthenBulk(up_levels);
                else
                    openStrengthenBulkShotageItemDialog(() => exeStrengthenBulk(up_levels));
            },
            "TEXT_ID_CANCEL",
            on_sub: null
        );
        if (dialog is null || ScrollList.Instantiate(new ScrollList.Arg(ScrollList.SizeType.Normal)) is not { } list)
            return dialog;
        dialog.AddPartsObj(InstantiateTextLeftLayout("TEXT_ID_STRENGTHEN_BULK_DESCRIPTION"));
        dialog.AddPartsObj(InstantiateTextLeftLayout(GetColorText(TextTable.GetText("TEXT_ID_STRENGTHEN_BULK_ATTENTION"), "C42A1B")));
        dialog.AddPartsObj(list);
        foreach (CustomizeSlot slot in Enumerable.Range(0, SLOTS).Select(i => SlotOf(i) ?? Empty(i)))
        {
            if (
                MenuUpgradeSlotPlate.Instantiate(new MenuUpgradeSlotPlate.Arg(slot, flag_slot_button: false, null), small_flag: false)
                is not { } plate
            )
                continue;
            // Slot indexes start at 0, so with rarity 3 the third argument is false for slots 0 to
            // 2 and true from 3 on.
            plate.ChangeSlot(
                slot,
                flag_slot_button: false,
                slot.slot >= m_rarity,
                flag_click_event: false,
                _ => MenuStatusMain.ShowCustomizeDetail(slot.customizeId),
                usable_udemae_level: true,
                is_strengthen_bulk: true
            );
            list.AddPlateObj(plate.GameObject);
            // Empty slots, and those at their limit below, keep their plate but add no levels and
            // no cost.
            if (slot.customizeId < 0)
                continue;
            int limit = StrengthenLimit(StrengthenRows(slot.customizeId));
            if (slot.customizeLevel >= limit)
                continue;
            up_levels[slot.slot] = limit - slot.customizeLevel;
            List<SimpleItem> costs = GetStrengthenConsumeList(slot.customizeId, slot.customizeLevel, limit),
                one_level = GetStrengthenConsumeList(slot.customizeId, slot.customizeLevel, slot.customizeLevel + 1);
            // Tests a single level of this slot by itself, not the sum over the slots.
            can_strengthen |= CanPay(one_level);
            // Both lists come from the same rows in the same order, so the one-level quantities
            // line up with the full costs by index.
            plate.ChangeConsumeitem(costs, [.. one_level.Select(static cost => cost.quantity)]);
            foreach (SimpleItem cost in costs)
                AddTo(all_costs, cost.itemId, cost.rarity, cost.quantity);
        }
        // Slots contribute items in their own order; sorting by id makes the total independent of
        // it.
        all_costs.Sort(static (a, b) => a.itemId.CompareTo(b.itemId));
        var kits = ConsumptionKits.Instantiate();
        kits?.ChangeInfo(all_costs, is_possession_disp: true);
        dialog.AddPartsObj(kits);
        return dialog;
    }

    /// <summary>
    /// The raise runs from this dialog's OK button; if the dialog can't be created, nothing is
    /// sent.
    /// </summary>
    private static void openStrengthenBulkShotageItemDialog(Action exec)
    {
        if (
            InstantiateSelectDialog("TEXT_ID_UI_TITLE_SHORT", "TEXT_ID_EXEC_STRENGTHEN", exec, "TEXT_ID_CANCEL", on_sub: null)
            is not { } dialog
        )
            return;
        dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_STRENGTHEN_BULK_SHORTAGE_DESCRIPTION", flag_center: true)));
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(
                    GetColorText(TextTable.GetText("TEXT_ID_STRENGTHEN_BULK_SHORTAGE_ATTENTION"), "C42A1B"),
                    flag_center: true
                )
            )
        );
    }

    /// <summary>
    /// Applies the answered levels rather than the requested ones, as the items may not have
    /// covered the whole climb.
    /// </summary>
    private void exeStrengthenBulk(List<int> up_levels) =>
        m_manager.RequestCustomizeStrengthenBulk(m_select_qiv_id, up_levels, (is_done, answered) =>
        {
            if (!is_done || Part is not { } part)
            {
                SeeWhatIsLeft();
                return;
            }
            List<MenuUpgradeResult.SlotResult> results = [];
            List<SimpleItem> costs = [];
            foreach (CustomizeSlot slot in (answered ?? []).OrderBy(static one => one.slot))
            {
                // Skips slots that are not held here or whose level did not move, so they appear
                // in neither the results nor the costs.
                if (SlotOf(slot.slot) is not { } own || own.customizeLevel == slot.customizeLevel)
                    continue;
                // Levels are written one slot at a time, so the values after one slot are the
                // values before the next, and each result shows its own slot's gain.
                List<StatusViewInfo> before = ValuesOf(part);
                int old_level = own.customizeLevel;
                own.customizeLevel = slot.customizeLevel;
                results.Add(new(slot, before, ValuesOf(part), old_level));
                // Priced from the old to the answered level: if 6 levels were asked for from 4 and
                // the answer is 6, two levels are charged.
                foreach (SimpleItem cost in GetStrengthenConsumeList(slot.customizeId, old_level, slot.customizeLevel))
                    AddTo(costs, cost.itemId, cost.rarity, cost.quantity);
            }
            foreach (SimpleItem cost in costs)
                MenuUpgradeDialog.Spend(cost.itemId, cost.quantity);
            UserDataHolder.ItemListParts.SetDirty(part.itemId);
            MenuUpgradeResult.AddScene(new MenuUpgradeResult.BulkArgs(IsCustomize: false, results, costs), _ =>
            {
                if (!IsDestroyed && !MenuMissionTop.CheckBeginnerMissionClear())
                    OnClickedButtonSelectSlot(m_select_slot, is_update_parts_setting_view: true);
            });
        });
}
