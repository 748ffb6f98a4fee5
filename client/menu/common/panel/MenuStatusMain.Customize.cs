/*
 * Fills the Customize list in two cases: the slots of a shown part, and the customizations an
 * unopened part can take. FillCustomize draws from data already on the client and may run again on
 * the same rows, since it makes a row only while its field or list entry is still missing.
 * AskSpecialLevel depends on those plates: it sends a request only if the special slot's plate
 * waits for a level, then calls FillCustomize again with the answer. AskCustomizeOfUnopened adds
 * rows taken wholly from the server. Both answers come later, so the callbacks check again that
 * the panel still exists.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The Customize tab: a part's slots, or what a boxed part can get.
public sealed partial class MenuStatusMain
{
    private const int SLOT_COUNT = 7,
        SPECIAL_SLOT = 6;

    private MenuStatusTransplantPlate? m_transplant_plate;
    private MenuStatusUpgradeSlot? m_slot_summary;
    private readonly List<MenuUpgradeSlotPlate> m_slot_plate_list = [];
    /// <summary>
    /// Set when an answer arrives, not when the question is sent, so a failed request can be
    /// repeated.
    /// </summary>
    private bool m_has_unopened_customize_list;
    /// <summary>
    /// Keyed by item id, not by instance, so two copies of the same part share one answer.
    /// </summary>
    private readonly Dictionary<int, int> m_special_levels = [];

    private void FillCustomize(Arg arg, MenuUtility.ItemInfo item, MenuStatusScrollList list)
    {
        // Customize data handed in with the arg wins; without it the player's own item is looked
        // up, storage included. If both fail, slots stays null and every plate is drawn empty.
        CustomizeInstance? customize = arg.CustomizeInstance?.Find(instance => instance.instanceId == item.InstanceId);
        List<CustomizeSlot>? slots = customize?.customizeSlotList
            ?? MenuUtility.GetItemDataParts(item.InstanceId, is_storage_list: true)?.customizeList;
        // Without customize data the rarity limits the slots: at rarity 3, plates 0 to 2 are
        // within the limit and plates 3 to 6 are passed as beyond it.
        int slot_max = customize?.slotMax ?? item.Rarity;
        if (m_transplant_plate is not null)
            m_transplant_plate.ChangeInfo(MenuStatusTransplantPlate.GropuType.Transplant, item.ItemId);
        else
            list.AddPartsObj(
                m_transplant_plate = MenuStatusTransplantPlate.Instantiate(new(MenuStatusTransplantPlate.GropuType.Transplant, item.ItemId))
            );
        if (m_slot_summary is not null)
            m_slot_summary.ChangeInfo(slot_max, slots);
        else
            list.AddPartsObj(m_slot_summary = MenuStatusUpgradeSlot.Instantiate(new(slot_max, slots)));
        for (int i = 0; i < SLOT_COUNT; i++)
        {
            // An unfilled slot still needs a record for its plate; the id of -1 makes
            // ShowCustomizeDetail ignore a click on it.
            CustomizeSlot slot = slots?.Find(entry => entry.slot == i)
                ?? new CustomizeSlot
                {
                    customizeId = -1,
                    result = -1,
                    customizeLevel = -1,
                    slot = i,
                };
            // True only for the next missing plate, so the list grows without gaps and index i
            // stays slot i. If plate 3 can't be made, the count stays 3, slots 4 to 6 fail the
            // test, and the next fill tries 3 again.
            if (
                i == m_slot_plate_list.Count
                && MenuUpgradeSlotPlate.Instantiate(new MenuUpgradeSlotPlate.Arg(slot, flag_slot_button: false, null), small_flag: true)
                    is { } made
            )
            {
                m_slot_plate_list.Add(made);
                list.AddPartsObj(made);
            }
            if (i < m_slot_plate_list.Count)
                m_slot_plate_list[i]
                    .ChangeSlot(
                        slot,
                        flag_slot_button: false,
                        i >= slot_max,
                        flag_click_event: false,
                        _ => ShowCustomizeDetail(slot.customizeId),
                        arg.UsableUdemaeLevel(item.InstanceId),
                        required_level: i == SPECIAL_SLOT
                            ? m_special_levels.GetValueOrDefault(item.ItemId, MenuUpgradeSlotPlate.UNKNOWN)
                            : 0
                    );
        }
    }

    /// <summary>
    /// The id is padded to five digits to form the text keys: 42 gives TEXT_ID_CUSTOM_NAME_00042.
    /// Negative ids open nothing.
    /// </summary>
    internal static void ShowCustomizeDetail(int customize_id)
    {
        if (customize_id >= 0)
            MenuStatusDialog.Instantiate(
                new MenuStatusDialog.TextArg($"TEXT_ID_CUSTOM_NAME_{customize_id:D5}", $"TEXT_ID_CUSTOM_DESCRIPTION_{customize_id:D5}")
            );
    }

    /// <summary>Once for each kind of part: only the server knows from which racer's level on the last slot can be filled.</summary>
    private void AskSpecialLevel(Arg arg)
    {
        if (
            arg is not { InfoType: InfoType.Parts, ItemInfo: { } item }
            || m_slot_plate_list.ElementAtOrDefault(SPECIAL_SLOT) is not { IsWaitingForLevel: true }
            || m_special_levels.ContainsKey(item.ItemId)
        )
            return;
        SceneStock
            .GetSceneObject(SceneID.Resident)
            ?.Send(Api.CustomizeCustomizeListByItemId, new() { itemId = item.ItemId }, answer =>
            {
                if (answer is null || IsDestroyed)
                    return;
                // The lowest level among the special slot's entries counts: 12 and 8 give 8. With
                // no entries 0 is stored, which still marks the item as answered.
                m_special_levels[item.ItemId] = answer
                    .customizeList.Where(static one => one.limitedSlot == SPECIAL_SLOT)
                    .Select(static one => one.requiredLevel)
                    .DefaultIfEmpty(0)
                    .Min();
                // The panel may have moved to another part since the request, so the refill reads
                // the current m_arg, while the answer was stored under the item that was asked
                // for.
                if (m_arg is { InfoType: InfoType.Parts, ItemInfo: { } shown } now && m_info_customize_list is { } list)
                    FillCustomize(now, shown, list);
            });
    }

    /// <summary>Once a panel: only the server knows the list.</summary>
    private void AskCustomizeOfUnopened(Arg arg)
    {
        if (
            arg is not { InfoType: InfoType.UnopenedParts, ItemInfo: { } item }
            || m_info_customize_list is null
            || m_has_unopened_customize_list
        )
            return;
        SceneStock
            .GetSceneObject(SceneID.Resident)
            ?.Send(Api.CustomizeCustomizeListByItemId, new() { itemId = item.ItemId }, answer =>
            {
                // Two requests can be under way at once; the flag is tested again so that the
                // second answer doesn't add all rows twice.
                if (answer is null || IsDestroyed || m_has_unopened_customize_list)
                    return;
                m_has_unopened_customize_list = true;
                // Differs from the slots 0 to 6, so the first entry gets a heading too. After that
                // a heading appears wherever the slot changes from the entry before: 0, 0, 6 gives
                // two.
                int last_slot = 99;
                foreach (Customize customize in answer.customizeList)
                {
                    if (customize.limitedSlot != last_slot)
                        m_info_customize_list.AddPartsObj(
                            MenuStatusIndex.Instantiate(
                                customize.limitedSlot == SPECIAL_SLOT
                                    ? "TEXT_ID_CUSTOMIZE_SPECIAL_DETAIL"
                                    : "TEXT_ID_CUSTOMIZE_NORMAL_DFETAIL"
                            )
                        );
                    last_slot = customize.limitedSlot;
                    var plate = new MenuUpgradeCustomizePlate.Arg(customize, flag_selected: false, parent: null, flag_view_customize: true);
                    plate.OnDetailed.AddListener(shown => ShowCustomizeDetail(shown.customizeId));
                    m_info_customize_list.AddPartsObj(MenuUpgradeCustomizePlate.Instantiate(plate, is_small: true));
                }
            });
    }
}
