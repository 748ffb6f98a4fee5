using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Where links lead. Screens with a road of their own are asked for it.
public sealed partial class Footer
{
    private const int FIRST_MAP = 1010;

    private static SceneRequest? OpenLink(
        SceneObject scene,
        SceneNameType type,
        int param1,
        int param2,
        int param3,
        int prev_scene_id,
        object? prev_manager
    )
    {
        if (scene.SceneID == TargetOf(type))
            return null; // the player is there already
        return type switch
        {
            SceneNameType.Pitbox => PitBoxScene.ChangeScene(flag_force_update_machine: true),
            SceneNameType.SeasonCup => MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup),
            SceneNameType.FriendMatch => MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch),
            SceneNameType.PvpCourse => MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp),
            SceneNameType.Lottery => Change(SceneID.GashaTop, new MenuGashaTop.Opening { CampaignId = param1 }),
            SceneNameType.Shop => Change(SceneID.Shop),
            SceneNameType.InventoryTop => Change(SceneID.Inventory, [null]),
            SceneNameType.TuneupSetting => MenuTuneUpSetting.ChangeScene(
                manager: null,
                flag_preview: false,
                prev_manager,
                flag_open_status: false,
                selected_style_condition_index: 0,
                prev_scene_id < 0 ? (int)SceneID.Footer : prev_scene_id
            ),
            SceneNameType.MachinePreview when scene.SceneID == SceneID.Pitbox => MenuTuneUpSetting.ChangeScene(
                MenuPitboxMachineSlot.GetFacade()?.Manager,
                flag_preview: true,
                prev_manager: null,
                flag_open_status: false,
                selected_style_condition_index: 0,
                (int)SceneID.Pitbox
            ),
            SceneNameType.TuneupSettingList => Change(
                SceneID.TuneUpSettingList,
                new MenuTuneUpSettingList.ParamInfo { SelectPositionId = PositionId.MOTOR }
            ),
            SceneNameType.UpgradeSlot => Upgrade(scene, param1),
            SceneNameType.DressUp => Change(SceneID.DressUpTop),
            SceneNameType.Labo => Change(SceneID.LaboTop, [null]),
            SceneNameType.Mission => Missions(scene, param1),
            SceneNameType.World or SceneNameType.WorldEvent or SceneNameType.WorldLimited => Change(
                SceneID.WorldSelectMap,
                new MenuWorldSelectMap.Opening
                {
                    Tab = MenuWorldSelectMap.TabOf(type),
                    MapId = param1,
                    StageId = param2,
                    Level = param3,
                }
            ),
            SceneNameType.WorldMap => Change(SceneID.WorldSelectStage, new MenuWorldSelectStage.Opening { MapId = FIRST_MAP }),
            SceneNameType.CourseEdit => Change(SceneID.CourseEditTop, [null]),
            SceneNameType.UserCup => Change(SceneID.UserCupTop),
            SceneNameType.Team => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false),
            SceneNameType.ExchangeShop => param1 > 0
                ? Change(SceneID.ExchangeShopLineup, new MenuExchangeShopLineup.Opening { CategoryId = param1 })
                : Change(SceneID.ExchangeShopTop),
            SceneNameType.Workshop => Change(SceneID.WorkshopTop),
            SceneNameType.UgcMap => Change(SceneID.UgcMap, LocalData.GetInstance()?.LastVisitedStationSymbolId ?? 0),
            SceneNameType.UgcMyStation => Station(UserDataHolder.UserInfo.Body?.myStationId ?? 0),
            SceneNameType.UgcHomeStation => Station(UserDataHolder.UserInfo.Body?.regularStationId ?? 0),
            SceneNameType.InviteTop => scene.OpenScene(SceneID.OptionInviteTop), // closes itself: something must stand below it
            _ => null,
        };

        SceneRequest? Change(SceneID id, params object?[] args) => scene.SceneID == id ? null : scene.ChangeScene(id, args);

        SceneRequest? Station(long station)
        {
            if (station <= 0)
                return Change(SceneID.UgcMap, 0);
            if (scene.SceneID == SceneID.UgcStationMain && UgcUtility.GetCurrentStationid() == station)
                return null;
            UgcUtility.BackSceneId = SceneID.Pitbox;
            return UgcStationMain.ChangeScene(station);
        }
    }

    /// <summary>The screen that a road ends at, where the link doesn't name it itself.</summary>
    private static SceneID? TargetOf(SceneNameType type) =>
        type switch
        {
            SceneNameType.Pitbox => SceneID.Pitbox,
            SceneNameType.SeasonCup => SceneID.SeasonCupTop,
            SceneNameType.FriendMatch => SceneID.FriendMatchTop,
            SceneNameType.PvpCourse => SceneID.PvpTop,
            SceneNameType.TuneupSetting => SceneID.TuneUpSetting,
            SceneNameType.Team => SceneID.TeamTop,
            _ => null,
        };

    /// <summary>The slots of the part that the chosen machine has in a place.</summary>
    private static SceneRequest? Upgrade(SceneObject scene, int position)
    {
        MachineParts? parts = MenuUtility
            .GetMachine(MenuUtility.SelectMachineSlotIndex)
            ?.machinePartsSettingList.Find(setting => setting.positionId == position)
            ?.parts;
        return position <= 0 || parts is null
            ? null
            : scene.ChangeScene(
                SceneID.UpgradeList,
                new MenuUpgradeList.ParamInfo { PositionId = position, SelectQivId = parts.instanceId }
            );
    }

    private static SceneRequest? Missions(SceneObject scene, int campaign)
    {
        if (scene.SceneID == SceneID.TopBanner)
        {
            scene.CloseSelfScene(); // the banner has done its work
            scene = SceneStock.GetSceneObject(SceneID.Pitbox) ?? scene;
        }
        Action<bool> closed = is_cleared =>
        {
            if (is_cleared)
                SceneStock.GetSceneObject(SceneID.Pitbox)?.FindFacade<IMissionListener>()?.OnCloseMission(true);
        };
        return campaign > 0
            ? scene.OpenScene(SceneID.MissionTop, new MenuMissionTop.Opening { OnFinished = closed, CampaignId = campaign })
            : scene.OpenScene(SceneID.MissionList, closed);
    }
}
