using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>Where the workshop leads to and comes back from: the garage's lists and the shop.</summary>
internal static class WorkshopRoads
{
    public const MenuShopTop.ShopType TraditionShop = MenuShopTop.ShopType.Tradition,
        AwakeningShop = MenuShopTop.ShopType.Awakening;

    /// <summary>From a part's own page straight to one of the rooms (128, 135 or 156); its way back leads there again.</summary>
    public static void Enter(SceneID room, MenuPitboxManager manager, SelectItemInfo part, EntranceType from, int position_id)
    {
        var info = new SelectInfo
        {
            EntranceType = from,
            EntranceManager = manager,
            BaseItemInfo = part,
            SelectPositionId = position_id,
        };
        if (room == SceneID.WorkshopTraditionMain)
            MenuWorkshopTraditionMain.ChangeScene(manager, info);
        else if (room == SceneID.WorkshopAwakeningMain)
            MenuWorkshopAwakeningMain.ChangeScene(manager, info, status: null);
        else
            MenuWorkshopTransplantMain.ChangeScene(manager, info);
    }

    /// <summary>A transplant replaces what the part has: while its page still stands, the player is asked whether he wants that.</summary>
    public static void WhenSure(SceneID room, long instance_id, Action enter)
    {
        if (room != SceneID.WorkshopTransplantMain)
            enter();
        else
            InstantiateConfirmDialogTransplantBase(instance_id, is_sure =>
            {
                if (is_sure)
                    enter();
            });
    }

    public static SceneRequest? TuneUpList(MenuPitboxManager manager, int position_id, long instance_id) =>
        MenuTuneUpSettingList.ChangeScene(
            new MenuTuneUpSettingList.ParamInfo
            {
                PitboxManager = manager,
                SelectPositionId = position_id,
                TriedInstanceId = instance_id,
            }
        );

    public static SceneRequest? PartDetail(MenuPitboxManager manager, int position_id, long instance_id) =>
        MenuInventoryList.ChangeScene(
            manager,
            MenuInventoryList.TabType.Detail,
            MenuInventoryList.ListType.InventoryQiv,
            position_id,
            instance_id
        );

    /// <summary>The list leads back to the picker with its selection.</summary>
    public static SceneRequest? WrappedParts(
        MenuPitboxManager manager,
        MenuInventoryList.ListType type,
        int position_id,
        SelectInfo? selection
    ) => MenuInventoryList.ChangeScene(manager, MenuInventoryList.TabType.Open, type, position_id, prev_manager: selection);

    /// <summary>From such a list back to the picker; false when the list belongs to somebody else.</summary>
    public static bool ReturnFromWrappedParts(
        MenuPitboxManager? manager,
        MenuInventoryList.ListType type,
        object? selection,
        int position_id
    )
    {
        SelectType picker = type switch
        {
            MenuInventoryList.ListType.Tradition => SelectType.TraditionBase,
            MenuInventoryList.ListType.TransplantBase => SelectType.TransplantBase,
            MenuInventoryList.ListType.TransplantConsume => SelectType.TransplantConsume,
            MenuInventoryList.ListType.AwakeningBase => SelectType.AwakeningBase,
            _ => SelectType.Invalid,
        };
        if (picker == SelectType.Invalid)
            return false;
        int category = picker is SelectType.TransplantBase or SelectType.AwakeningBase
            ? MenuUtility.ConvertPostionIdToPositionCategoryIndex(position_id)
            : -1;
        MenuWorkshopSelectItem.ChangeScene(manager, picker, selection as SelectInfo, category);
        return true;
    }

    /// <summary>Names what is missing: the shop calls it by that name.</summary>
    public static void OfferShop(string text, IEnumerable<SimpleItem> costs, Action to_shop) =>
        MenuUpgradeList.OfferShop(costs, to_shop, text);

    /// <summary>Back to the choice that wanted something from the shop.</summary>
    public static void ReturnFromShop(MenuShopTop.ShopType shop, SelectInfo? info)
    {
        if (info is not { HasBase: true })
            MenuWorkshopTop.ChangeScene(info?.EntranceManager, info);
        else if (shop == MenuShopTop.ShopType.Tradition)
            MenuWorkshopSelectItem.ChangeScene(info.EntranceManager, SelectType.TraditionConsume, info, select_category: -1);
        else if (info.SelectId > 0 && MenuUtility.GetAwakeningId(info.BaseInstanceId, 0, info.SelectSlotIndex) == info.SelectId)
            MenuWorkshopSelectItem.ChangeScene(info.EntranceManager, SelectType.AwakeningConsume, info, select_category: -1);
        else
            MenuWorkshopAwakeningSelectSkill.ChangeScene(info.EntranceManager, info, status: null);
    }

    /// <summary>What a level more has made of a skill.</summary>
    public static void ShowStrengthened(int skill_rank, int skill_id, int level, Action on_finished) =>
        MenuUpgradeResult.OpenScene(skill_rank, skill_id, level, level - 1, on_finished);
}
