/*
 * Brings the player's local lists in line with a tradition the server has answered with a skill
 * slot. KeepResult writes the slot into the body, then has Take subtract the materials, the notes
 * and the consumed items.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;
using static Tavrin.Protocol.Definitions.Item;
using Item = Tavrin.Protocol.Records.Item;

namespace Tavrin.Client.Menu;

// The player's things as they are now, before the server is asked for them again.
public sealed partial class MenuWorkshopTraditionDialog
{
    private void KeepResult(BodySkillSlot slot, List<SelectItemInfo> consumed, List<SimpleItem> notes)
    {
        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_select_info.BaseInstanceId) is { } body)
        {
            // A place holds one skill, so what was there goes first; adding alone would leave two
            // entries with the same slot, and a Find by slot would return the old one.
            body.bodySkillList.RemoveAll(one => one.slot == slot.slot);
            body.bodySkillList.Add(slot);
            UserDataHolder.ItemListParts.SetDirty(body);
        }
        // With no manager or no such entry the comparison with null is false, and the machines
        // stay as they are.
        if (m_manager.QivInfoManager?.GetQivInfo(m_select_info.BaseInstanceId) >= 0)
            UserDataHolder.MachineList.SetDirty();
        foreach (TraditionMaterialMaster material in m_material_list)
            Take(
                UserDataHolder.ItemListCustomizeItem,
                UserDataHolder.ItemListCustomizeItem.GetItemData(material.itemId),
                material.quantity
            );
        foreach (SimpleItem note in notes)
            Take(UserDataHolder.ItemListCustomizeItem, UserDataHolder.ItemListCustomizeItem.GetItemData(note.itemId), note.quantity);
        foreach (SelectItemInfo chosen in consumed)
        {
            if (chosen.SimpleItem is not { } item)
                continue;
            // Bodies are looked up by instance id, because two of the same item id can hold
            // different skills; other items are counted by item id.
            if (ItemID.GetSubCategory(item.itemId) == SUB_CATEGORY_PARTS_BODY)
                Take(UserDataHolder.ItemListParts, UserDataHolder.ItemListParts.GetItemDataByInstanceID(chosen.InstanceId), item.quantity);
            else
                Take(UserDataHolder.ItemListCustomizeItem, UserDataHolder.ItemListCustomizeItem.GetItemData(item.itemId), item.quantity);
        }
    }

    private static void Take(ItemListCategory list, Item? owned, int quantity)
    {
        // What the player's list doesn't hold is passed over, so one missing entry doesn't stop
        // the rest from being taken.
        if (owned is null)
            return;
        owned.quantity -= quantity;
        list.SetItemData(owned);
        list.SetDirty(owned);
    }
}
