/*
 * Puts the upgrade buttons under a part's details and leads from each to its room or dialog.
 * updateViewSubMenu builds them with one handler a way, all closing over the shown item. Customize
 * and ToWorkshop head for other scenes, so they first have the manager keep the open tab of
 * m_status. Evolve works in a dialog above this list and refreshes it afterwards. RaiseStyle stays
 * here too: it makes the body the ticked entry and turns the list to StyleLvOverLimit.
 */
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

// From a part's details to all that makes it better.
public sealed partial class MenuInventoryList
{
    [SceneData]
    private RectTransform m_obj_sub_menu = null!;

    /// <summary>
    /// Made for the first item shown; later items just swap its buttons through ChangeInfo.
    /// </summary>
    private MenuPitboxSubMenu? m_sub_menu;

    private void updateViewSubMenu(ItemInfo? item)
    {
        bool is_shown = item is not null && m_select_item_type == ListType.InventoryQiv && m_select_tab_type == TabType.Detail;
        m_obj_sub_menu.GameObject.SetActive(is_shown);
        if (!is_shown)
            return;
        // Past the return above the item can't be null, as is_shown demands one, so the handlers
        // may use item!.
        var ways = new MenuPitboxSubMenu.Arg(
            (PositionCategoryIndex)m_select_category_type,
            item,
            () => Customize(item!),
            () => Evolve(item!),
            () => ToWorkshop(SceneID.WorkshopTraditionMain, item!),
            () => ToWorkshop(SceneID.WorkshopTransplantMain, item!),
            () => ToWorkshop(SceneID.WorkshopAwakeningMain, item!),
            () => RaiseStyle(item!),
            m_obj_sub_menu
        );
        m_obj_sub_menu.GameObject.SetActive(ways.ButtonInfoList.Count > 0); // a wing has none
        if (m_sub_menu.OrNull() is { } shown)
            shown.ChangeInfo(ways.ButtonInfoList);
        else
            m_sub_menu = MenuPitboxSubMenu.Instantiate(ways);
    }

    /// <summary>
    /// The chosen category as a position id, which is what the upgrade list and the workshop rooms
    /// are given.
    /// </summary>
    private int ShownPosition => ConvertPositionCategoryIndexToPostionId(m_select_category_type);

    private void Customize(ItemInfo part)
    {
        m_manager?.KeepPartTab(m_status);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUpgradeList.ChangeScene(
            m_manager,
            ShownPosition,
            part.InstanceId,
            MenuUpgradeList.MenuType.InventoryDetail,
            select_slot: -1,
            item_compare: null,
            machine_setting: null,
            machine_setting_tuneup_default: null
        );
    }

    private void Evolve(ItemInfo part) =>
        InstantiateEvolutionDialog(
            part,
            m_manager,
            on_execute: null,
            evolved =>
            {
                // Null means there is no evolved part to show; the screen may also have gone while
                // the dialog was open.
                if (evolved is null || IsDestroyed)
                    return;
                m_select_item?.UpdateView(false);
                // The grid was updated just before, so it can be asked for the evolved part. If it
                // has no such entry, the dialog's own result is shown instead.
                setupStatus(m_select_item?.GetItemInfo(evolved.InstanceId, evolved.Rarity) ?? evolved);
                updateView(true);
            },
            (type, param1, param2) => onClickedButtonEvolutionItem(type, param1, param2, part)
        );

    private void ToWorkshop(SceneID room, ItemInfo part)
    {
        m_manager?.KeepPartTab(m_status);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_manager is { } manager)
            WorkshopRoads.WhenSure(room, part.InstanceId, () =>
                WorkshopRoads.Enter(
                    room,
                    manager,
                    new MenuWorkshopSelectItem.SelectItemInfo(part, 1),
                    MenuWorkshopSelectItem.EntranceType.Inventry,
                    ShownPosition
                )
            );
    }

    private void RaiseStyle(ItemInfo body)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Earlier ticks go first, so that they don't stay beside the body when the list changes
        // its type.
        ClearSelection();
        setSelectInfo(body, 1, flag_mark: false, 1);
        changeListType(ListType.StyleLvOverLimit);
    }
}
