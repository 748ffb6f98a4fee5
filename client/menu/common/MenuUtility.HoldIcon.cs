/*
 * Opens the information window for the item under a long press. OnHoldIcon checks the item, stops
 * auto play, gathers the optional lists into one argument and opens the window once the item's
 * list is synchronized. OnHoldIconDefault is the short form, used where an icon has no action of
 * its own.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// A long press on an item's icon tells all about it.
public static partial class MenuUtility
{
    public static void OnHoldIconDefault(ItemInfo? item_info, Action? on_finished_inventory_info = null) =>
        OnHoldIcon(item_info, on_finished_inventory_info);

    public static void OnHoldIcon(
        ItemInfo? item_info,
        Action? on_finished_inventory_info = null,
        List<CustomizeInstance>? customize_instance_list = null,
        List<BodySkillSlot>? body_skill_slot_list = null,
        List<MachineDressUp>? dress_up_list = null,
        List<AwakeningSkillSlot>? awakening_skill_slot_list = null,
        int style_over_limit_count = -1
    )
    {
        // Refused only if both ids are missing; one above 0 passes this test. All checks stand
        // before the auto play change, so a refused press leaves auto play running.
        if (
            item_info is not { } item
            || item is { ItemId: <= 0, InstanceId: <= 0 }
            || !MenuInventoryInfo.CheckEnableInventoryInfoItem(item.ItemId)
            || SceneStock.GetActiveSceneObject() is not { } scene
        )
            return;
        MenuRaceSelectAutoPlay.GetFacade()?.ChangeModeNone();
        var arg = new MenuInventoryInfo.Arg(MenuInventoryInfo.InfoType.Icon, item)
        {
            CustomizeInstance = customize_instance_list,
            BodySkillSlotList = body_skill_slot_list,
            DressUpList = dress_up_list,
            AwakeningSkillList = awakening_skill_slot_list,
            StyleOverLimitCount = style_over_limit_count,
            OnFinished = on_finished_inventory_info,
        };
        // An instance id means an owned part, so the parts list is awaited whatever the item id
        // says; otherwise the item id gives the category.
        WaitSynchronizeItem(scene, item.InstanceId > 0 ? CATEGORY_PARTS : ItemID.GetCategory(item.ItemId), flag_set_dirty: false, () =>
            MenuInventoryInfo.Instantiate(arg)
        );
    }
}
