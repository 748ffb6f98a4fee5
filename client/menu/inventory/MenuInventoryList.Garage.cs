/*
 * Makes the inventory list a picker for moving parts between the player's list and a storage. The
 * move is a MoveInfo that arrives as m_prev_manager and holds a GarageInfo for each side.
 * Preselect ticks what the chosen side already holds, and executeGarage writes the ticks back into
 * that side before the garage screen opens. Which table a part is looked up in depends on the list
 * type.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuInventoryGarageTop;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// Parts for a move between the player's list and a storage.
public sealed partial class MenuInventoryList
{
    private MoveInfo? Move =>
        m_select_item_type is ListType.InventoryGarageOut or ListType.InventoryGarageIn ? m_prev_manager as MoveInfo : null;

    private GarageInfo? GetSelectGarageInfo() => Move?.GetSelectGarageInfo();

    /// <summary>
    /// The sides are numbered 0 and 1, so 1 minus the chosen one is the other: 0 gives 1 and 1
    /// gives 0.
    /// </summary>
    private GarageInfo? GetOtherGarageInfo() => Move is { } move ? move.GetGarageInfo(1 - move.SelectTargetListType) : null;

    /// <summary>
    /// A real number only when parts are taken out of a side that is a Garage; otherwise -1.
    /// </summary>
    private int GetGarageNumber() =>
        m_select_item_type == ListType.InventoryGarageOut && GetSelectGarageInfo() is { GarageType: GarageType.Garage } storage
            ? storage.GarageNumber
            : -1;

    private IReadOnlyList<Item>? GetGarageItemList() => GetItemDataListStorage(GetGarageNumber());

    private Item? GetItemDataParts(long instance_id) =>
        m_select_item_type switch
        {
            ListType.InventoryQiv or ListType.InventoryGarageIn or ListType.StyleLvOverLimit => MenuUtility.GetItemDataParts(instance_id),
            ListType.InventoryGarageOut => GetItemDataStorage(instance_id, GetGarageNumber()),
            _ => null,
        };

    /// <summary>What the move has chosen on this side is ticked from the start.</summary>
    private bool Preselect()
    {
        // The side of the move comes first, and m_opening.Chosen is used only without one. A side
        // with no parts yet still counts and gives true.
        GarageInfo? place = GetSelectGarageInfo();
        if (place is null && m_opening.Chosen is not { Count: > 0 })
            return false;
        m_prev_select_info_list.Clear();
        foreach (ItemInfo part in place?.PartsList ?? m_opening.Chosen ?? [])
            setSelectInfo(part, 1, flag_mark: true, SelectIconMax);
        // Only the choice of a move is remembered as the earlier one; with m_opening.Chosen that
        // list stays empty.
        if (place is not null)
            m_prev_select_info_list.AddRange(m_select_info_list);
        m_select_item?.SetupList([.. m_select_info_list.Select(static one => one.Id)], check_list_parm: null, ignore_id_list: null);
        return true;
    }

    private void executeGarage(Action<bool>? on_finished = null)
    {
        // Built anew from the tables, so a ticked part that can no longer be found is dropped from
        // the move.
        List<ItemInfo> parts = [];
        foreach (SelectInfo one in m_select_info_list)
            if (GetItemDataParts(one.Id) is { } part)
                parts.Add(
                    new ItemInfo(
                        one.Id,
                        part.itemId,
                        one.Rarity,
                        pit: -1,
                        GetAwakenedSkillRank(part),
                        flag_check: false,
                        GetIconPartsBanType(
                            part,
                            m_manager?.GetRacePartsRegulationList(),
                            m_manager?.GetRaceEffectRegulationList(),
                            m_manager?.GetPartsUseCountList()
                        )
                    )
                );
        MoveInfo move = m_prev_manager as MoveInfo ?? new MoveInfo { EntranceType = EntranceType.InventorPartsList };
        if (move.GetSelectGarageInfo() is not { } place)
        {
            on_finished?.Invoke(false);
            return;
        }
        place.PartsList = parts;
        place.PickedPosition = ConvertPositionCategoryIndexToPostionId(m_select_category_type);
        MenuInventoryGarageTop.ChangeScene(m_manager, move);
    }
}
