/*
 * Opens screens outside the tune-up list and gives each one what it needs to lead the player back.
 * The way back travels as a scene id with a manager, or as the record that a screen was opened
 * with. Return takes such a record and reopens the matching screen by its type. The class keeps no
 * state of its own, but some ways write to managers that the next screen reads, so those writes
 * come before the scene change.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Ways from the tune-up screens to where parts are kept and won, and back into the world.</summary>
internal static class WaysOfParts
{
    /// <summary>
    /// Passed to the tutorial manager's lock check in ToWorld; a true answer there means that the
    /// world stays closed and no scene is opened.
    /// </summary>
    private const int LOCK_LIMITED_WORLD = 20004;

    /// <param name="back_scene">The screen that the world's way back leads to.</param>
    public static void ToWorld(
        MenuPitboxManager manager,
        SceneID back_scene,
        int map_id,
        int stage_id,
        long instance_id,
        int position_id = 0,
        MachineSetting? setting = null
    ) =>
        ToWorld(
            new MenuWorldManager.PrevSceneInfo
            {
                SceneId = back_scene,
                PitboxManager = manager,
                SelectId = instance_id,
                SelectType = position_id,
                MachineSetting = setting,
            },
            map_id,
            stage_id
        );

    /// <summary>
    /// The other overload only packs its arguments into a PrevSceneInfo and ends here. The map id
    /// decides the world type, and the type decides which screen opens; a type that neither branch
    /// names opens nothing.
    /// </summary>
    public static void ToWorld(MenuWorldManager.PrevSceneInfo back, int map_id, int stage_id)
    {
        MenuMissionManager.ForgetFirstSteps(); // he goes where he wants to be: the world would lead home to them
        // Runs before the type is looked at, so this information is cleared even when the lock
        // then keeps the player here.
        back.PitboxManager?.ClearEvolutionItemWorldInfo();
        int type = MenuWorldManager.ConvertMapIdToWorldType(map_id);
        // Normal worlds go straight to the stage list, the others to the map list. In the second
        // condition && binds before ||, so an event world opens without the lock check, and only
        // the restricted and continuous limited types ask for it.
        if (type == World.WORLD_TYPE_NORMAL)
            MenuWorldSelectStage.ChangeScene(manager: null, map_id, stage_id, select_level: 0, prev_scene_info: back);
        else if (
            type == World.WORLD_TYPE_EVENT
            || type is World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED
                && !MenuTutorialManager.OnClickedButtonLock(LOCK_LIMITED_WORLD)
        )
            MenuWorldSelectMap.ChangeScene(
                manager: null,
                unlock_map_id_list: null,
                type,
                select_map_id: map_id,
                select_stage_id: stage_id,
                prev_scene_info: back
            );
    }

    /// <summary>To the screen of the world that the garage was opened from.</summary>
    public static void ReturnToWorld(SceneID scene, object before)
    {
        // The scene id tells what type the object should have. For the map list a wrong type
        // becomes null and is still passed on; otherwise anything but a MenuWorldManager is
        // ignored and the player stays where he is.
        if (scene == SceneID.WorldSelectMap)
            MenuWorldSelectMap.ChangeScene(before as MenuWorldSelectMap.ParamInfo);
        else if (before is MenuWorldManager world)
            MenuWorldSelectStage.ChangeScene(
                world,
                select_map_id: 0,
                select_stage_id: 0,
                select_level: 0,
                prev_scene_info: world.SelectPrevSceneInfo
            );
    }

    /// <param name="prev_manager">What <paramref name="back_scene"/> is opened with again.</param>
    public static void ToExchangeShop(SceneID back_scene, object? prev_manager, int category_id)
    {
        // The way back is kept in the shop manager, not in the scene's arguments. Both fields are
        // overwritten on each call, so that the shop doesn't lead back to where an earlier visit
        // began.
        var shop = MenuExchangeShopManager.GetInstance();
        shop.BackSceneId = back_scene;
        shop.PrevManager = prev_manager;
        MenuExchangeShopLineup.ChangeScene(shop, category_id);
    }

    /// <param name="lost_presets">Parts of a kept build that lie there.</param>
    public static void ToStorage(MenuPitboxManager manager, List<PartsPresetData>? lost_presets) =>
        MenuInventoryGarageTop.ChangeScene(
            manager,
            new MenuInventoryGarageTop.MoveInfo
            {
                EntranceType = lost_presets is null
                    ? MenuInventoryGarageTop.EntranceType.Setting
                    : MenuInventoryGarageTop.EntranceType.Preset,
            },
            lost_presets
        );

    /// <summary>To the shelf of wrapped parts for the same place.</summary>
    /// <param name="back">Opens the tune-up list again.</param>
    public static void ToWrappedParts(MenuPitboxManager manager, int position_id, object back) =>
        MenuInventoryList.ChangeScene(
            manager,
            MenuInventoryList.TabType.Open,
            MenuInventoryList.ListType.TuneUp,
            position_id,
            prev_manager: back
        );

    /// <summary>
    /// The inventory needs the target part as well as the way back, so back is wrapped in a
    /// StyleLvOverLimitParam. Return unwraps it again.
    /// </summary>
    public static void ToStyleMaterial(MenuPitboxManager manager, int position_id, long instance_id, object back) =>
        MenuInventoryList.ChangeScene(
            manager,
            MenuInventoryList.TabType.StyleLvOverLimit,
            MenuInventoryList.ListType.StyleLvOverLimit,
            position_id,
            prev_manager: new MenuInventoryList.StyleLvOverLimitParam { TargetInstanceId = instance_id, PrebManager = back }
        );

    /// <summary>
    /// The room varies, but the entrance type is Tuneup for each of them.
    /// </summary>
    public static void ToWorkshop(SceneID room, MenuPitboxManager manager, MachineParts part, int position_id) =>
        WorkshopRoads.Enter(
            room,
            manager,
            new MenuWorkshopSelectItem.SelectItemInfo(part, 1),
            MenuWorkshopSelectItem.EntranceType.Tuneup,
            position_id
        );

    /// <summary>Opens the screen again that left such a record behind; false when it isn't one of these.</summary>
    public static bool Return(object? record)
    {
        // Matching is by type alone, and null falls through to default. A screen with a new kind
        // of opening record needs its own case here, or the caller gets false. True means that the
        // record was recognised; what ChangeScene returned isn't checked.
        switch (record)
        {
            case MenuTuneUpSettingList.ParamInfo list:
                MenuTuneUpSettingList.ChangeScene(list);
                return true;
            case MenuUpgradeList.ParamInfo slots:
                MenuUpgradeList.ChangeScene(slots);
                return true;
            case MenuDressUpSelectItem.ParamInfo items:
                MenuDressUpSelectItem.ChangeScene(items);
                return true;
            case MenuDressUpLightening.Opening cuts:
                MenuDressUpLightening.ChangeScene(cuts);
                return true;
            case MenuVisualBodySelectItem.Argument looks:
                MenuVisualBodySelectItem.ChangeScene(looks);
                return true;
            // Only a wrapper, so the record inside decides. With a MenuTuneUpSettingList.ParamInfo
            // in it, the second call meets the first case and gives true; with null or an unknown
            // record it gives false.
            case MenuInventoryList.StyleLvOverLimitParam material:
                return Return(material.PrebManager);
            default:
                return false;
        }
    }

    /// <param name="body">Offered first.</param>
    public static void ToRentalBody(MenuPitboxManager manager, MenuUtility.ItemInfo? body)
    {
        // A new manager is made for each visit, around the team manager. The way back and the
        // offered body are both set before the scene change, because the next screen receives
        // nothing but this object.
        var bodies = new MenuTeamRentalBodyManager(MenuTeamManager.GetInstance());
        bodies.SetBackTuneUpSettingList(manager);
        bodies.SetSelfBodyItemFromItemInfo(body);
        MenuTeamRentalBodySelectItem.ChangeScene(bodies);
    }
}
