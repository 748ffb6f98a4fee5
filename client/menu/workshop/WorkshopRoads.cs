using Tavrin.Client.Shell;
using static Tavrin.Client.Menu.MenuWorkshopSelectItem;

namespace Tavrin.Client.Menu;

/// <summary>Where the workshop leads to and comes back from: the garage's lists and the shop.</summary>
internal static class WorkshopRoads
{
    public const MenuShopTop.ShopType TraditionShop = MenuShopTop.ShopType.Tradition, AwakeningShop = MenuShopTop.ShopType.Awakening;
    private const int DETAIL = 0, OPEN = 1, OWNED_PARTS = 1;

    /// <summary>Lists of wrapped parts that lead back to the picker.</summary>
    public enum InventoryType { Tradition = 8, TransplantBase = 9, TransplantConsume = 10, AwakeningBase = 13 }

    /// <summary>From a part's own page straight to one of the rooms (128, 135 or 156); its way back leads there again.</summary>
    public static void Enter(SceneID room, MenuPitboxManager manager, SelectItemInfo part, EntranceType from, int position_id)
    {
        var info = new SelectInfo { EntranceType = from, BaseItemInfo = part, SelectPositionId = position_id };
        if (room == SceneID.WorkshopTraditionMain) MenuWorkshopTraditionMain.ChangeScene(manager, info);
        else if (room == SceneID.WorkshopAwakeningMain) MenuWorkshopAwakeningMain.ChangeScene(manager, info, null);
        else MenuWorkshopSelectItem.InstantiateConfirmDialogTransplantBase(part.InstanceId, is_sure =>
        {
            if (is_sure) MenuWorkshopTransplantMain.ChangeScene(manager, info, MenuWorkshopTransplantMain.IconIndexType.BaseParts);
        });
    }

    public static SceneRequest? TuneUpList(MenuPitboxManager manager, int position_id) => MenuTuneUpSettingList.ChangeScene(manager, position_id);
    public static SceneRequest? PartDetail(MenuPitboxManager manager, int position_id, long instance_id) => Change(SceneID.InventoryList, manager, DETAIL, OWNED_PARTS, position_id, instance_id, 0, null);
    public static SceneRequest? WrappedParts(MenuPitboxManager manager, InventoryType type, int position_id, object? selection) => Change(SceneID.InventoryList, manager, OPEN, (int)type, position_id, 0L, 0, selection);

    /// <summary>Back to the choice that wanted something from the shop.</summary>
    public static void ReturnFromShop(MenuShopTop.ShopType shop, SelectInfo? info)
    {
        if (info is not { HasBase: true }) MenuWorkshopTop.ChangeScene(null, info);
        else if (shop == MenuShopTop.ShopType.Tradition) MenuWorkshopSelectItem.ChangeScene(null, SelectType.TraditionConsume, info, -1);
        else if (info.SelectId > 0 && MenuUtility.GetAwakeningId(info.BaseInstanceId, 0, info.SelectSlotIndex) == info.SelectId) MenuWorkshopSelectItem.ChangeScene(null, SelectType.AwakeningConsume, info, -1);
        else MenuWorkshopAwakeningSelectSkill.ChangeScene(null, info, null);
    }

    /// <summary>What is recycled, and what it gives.</summary>
    public static void InstantiateSellList(List<MenuUtility.ItemInfo> items, List<int> quantities, Action on_execute, Action on_close) =>
        MenuUtility.InstantiateConfirmItemList("TEXT_ID_CONFIRM_RECYCLING", [.. items.Select((item, i) => new Protocol.Records.SimpleItem { itemId = item.ItemId, rarity = item.Rarity, quantity = quantities[i] })],
            "TEXT_ID_OK", on_execute, "TEXT_ID_CANCEL", on_close);

    /// <summary>What a level more has made of a skill.</summary>
    public static void ShowStrengthened(int skill_rank, int skill_id, int level, Action on_finished) => MenuUpgradeResult.OpenScene(skill_rank, skill_id, level, level - 1, on_finished);

    private static SceneRequest? Change(SceneID id, params object?[] args) => SceneStock.GetActiveSceneObject()?.ChangeScene(id, args);
}
