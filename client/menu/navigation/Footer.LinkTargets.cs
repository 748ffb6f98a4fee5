/*
 * Holds, for each kind of link, the function that opens its screen. The static ChangeScene first
 * lets the active scene follow the link itself, then uses TargetOf to see whether the player is
 * there already, and only then calls the function from s_roads with a Link. That Link carries the
 * scene it starts from and up to three numbers, 0 where the text had none. A function that returns
 * null has opened nothing, and ChangeScene answers false.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Where links lead. Screens with a road of their own are asked for it.
public sealed partial class Footer
{
    /// <summary>
    /// The map that a WorldMap link opens with; numbers in such a link aren't used.
    /// </summary>
    private const int FIRST_MAP = 1010;

    /// <param name="PrevSceneId">With the manager, for the tune-up screen's way back.</param>
    private readonly record struct Link(SceneObject From, int First, int Second, int Third, int PrevSceneId, object? PrevManager)
    {
        /// <summary>
        /// Null when this screen is already active. Only the screen is compared, so other numbers
        /// don't open it anew.
        /// </summary>
        public SceneRequest? Change(SceneID id, params object?[] args) => From.SceneID == id ? null : From.ChangeScene(id, args);
    }

    /// <summary>
    /// User data and the scene stock are read inside the functions, so they are current when the
    /// link is followed. A type without an entry leads nowhere. [null] passes one argument that is
    /// null, whereas a bare null would pass no array at all. MachinePreview works only from Pitbox,
    /// TuneupSetting goes back to Footer when no previous scene was given, and UgcMap without a
    /// number takes the last visited station, or 0 if there is none.
    /// </summary>
    private static readonly Dictionary<SceneNameType, Func<Link, SceneRequest?>> s_roads = new()
    {
        [SceneNameType.Pitbox] = _ => PitBoxScene.ChangeScene(flag_force_update_machine: true),
        [SceneNameType.SeasonCup] = _ => MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.SeasonCup),
        [SceneNameType.FriendMatch] = _ => MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.FriendMatch),
        [SceneNameType.PvpCourse] = _ => MenuRaceSelectManageScene.ChangeScene(manager: null, MenuRaceSelectManager.RaceType.Pvp),
        [SceneNameType.Lottery] = link => link.Change(SceneID.GashaTop, new MenuGashaTop.Opening { CampaignId = link.First }),
        [SceneNameType.Shop] = link => link.Change(SceneID.Shop),
        [SceneNameType.InventoryTop] = link => link.Change(SceneID.Inventory, [null]),
        [SceneNameType.TuneupSetting] = link =>
            MenuTuneUpSetting.ChangeScene(
                manager: null,
                flag_preview: false,
                link.PrevManager,
                flag_open_status: false,
                selected_style_condition_index: 0,
                link.PrevSceneId < 0 ? (int)SceneID.Footer : link.PrevSceneId
            ),
        [SceneNameType.MachinePreview] = link =>
            link.From.SceneID != SceneID.Pitbox
                ? null
                : MenuTuneUpSetting.ChangeScene(
                    MenuPitboxMachineSlot.GetFacade()?.Manager,
                    flag_preview: true,
                    prev_manager: null,
                    flag_open_status: false,
                    selected_style_condition_index: 0,
                    (int)SceneID.Pitbox
                ),
        [SceneNameType.TuneupSettingList] = link =>
            link.Change(SceneID.TuneUpSettingList, new MenuTuneUpSettingList.ParamInfo { SelectPositionId = PositionId.MOTOR }),
        [SceneNameType.UpgradeSlot] = link => Upgrade(link.From, link.First),
        [SceneNameType.DressUp] = link => link.Change(SceneID.DressUpTop),
        [SceneNameType.Labo] = link => link.Change(SceneID.LaboTop, [null]),
        [SceneNameType.Mission] = link => Missions(link.From, link.First),
        [SceneNameType.World] = link => World(link, SceneNameType.World),
        [SceneNameType.WorldEvent] = link => World(link, SceneNameType.WorldEvent),
        [SceneNameType.WorldLimited] = link => World(link, SceneNameType.WorldLimited),
        [SceneNameType.WorldMap] = link => link.Change(SceneID.WorldSelectStage, new MenuWorldSelectStage.Opening { MapId = FIRST_MAP }),
        [SceneNameType.CourseEdit] = link => link.Change(SceneID.CourseEditTop, [null]),
        [SceneNameType.UserCup] = link => link.Change(SceneID.UserCupTop),
        [SceneNameType.Team] = _ => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false),
        [SceneNameType.ExchangeShop] = link =>
            link.First > 0
                ? link.Change(SceneID.ExchangeShopLineup, new MenuExchangeShopLineup.Opening { CategoryId = link.First })
                : link.Change(SceneID.ExchangeShopTop),
        [SceneNameType.Workshop] = link => link.Change(SceneID.WorkshopTop),
        [SceneNameType.UgcMap] = link =>
            link.Change(SceneID.UgcMap, link.First > 0 ? link.First : LocalData.GetInstance()?.LastVisitedStationSymbolId ?? 0),
        [SceneNameType.UgcMyStation] = link => Station(link, UserDataHolder.UserInfo.Body?.myStationId ?? 0),
        [SceneNameType.UgcHomeStation] = link => Station(link, UserDataHolder.UserInfo.Body?.regularStationId ?? 0),
        // It closes itself: something must stand below it.
        [SceneNameType.InviteTop] = link => link.From.OpenScene(SceneID.OptionInviteTop),
    };

    /// <summary>Whether a link of this form leads to a screen, wherever the player is.</summary>
    public static bool IsRoad(string link) => s_roads.ContainsKey(GetSceneNameType(ParseLink(link).name));

    /// <summary>
    /// The three world types share one screen and differ in the tab. The numbers 3, 5 and 2 become
    /// map 3, stage 5 and level 2; a link with only a 3 leaves stage and level at 0.
    /// </summary>
    private static SceneRequest? World(Link link, SceneNameType type) =>
        link.Change(
            SceneID.WorldSelectMap,
            new MenuWorldSelectMap.Opening
            {
                Tab = MenuWorldSelectMap.TabOf(type),
                MapId = link.First,
                StageId = link.Second,
                Level = link.Third,
            }
        );

    private static SceneRequest? Station(Link link, long station)
    {
        // A player without such a station gets the map instead, or nothing if the map is already
        // active.
        if (station <= 0)
            return link.Change(SceneID.UgcMap, 0);
        // The screen alone doesn't decide here, as it does in Link.Change: from one station a link
        // may lead to another, and only the same station is refused.
        if (link.From.SceneID == SceneID.UgcStationMain && UgcUtility.GetCurrentStationid() == station)
            return null;
        // Set only once the move is certain, so a refused link leaves the way back as it was.
        UgcUtility.BackSceneId = SceneID.Pitbox;
        return UgcStationMain.ChangeScene(station);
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

    /// <summary>The slots of the part that the chosen machine has in a place. Where it has none, one can be chosen first.</summary>
    private static SceneRequest? Upgrade(SceneObject scene, int position)
    {
        // Must come before the lookup, which reads the selected slot and its machine after
        // whatever this call has changed.
        MenuUtility.TakeMachineInPlaceOfKit();
        // No machine, no setting for this position and a setting without a part all end as null,
        // and are treated alike below.
        MachineParts? parts = MenuUtility
            .GetMachine(MenuUtility.SelectMachineSlotIndex)
            ?.machinePartsSettingList.Find(setting => setting.positionId == position)
            ?.parts;
        // A link without a number arrives as position 0 and opens nothing. An empty position leads
        // to the list with that position selected, a filled one to the upgrades of the part found
        // there. Both call the scene directly, so unlike Link.Change they don't check whether the
        // screen is already active.
        return position <= 0 ? null
            : parts is null
                ? scene.ChangeScene(SceneID.TuneUpSettingList, new MenuTuneUpSettingList.ParamInfo { SelectPositionId = position })
            : scene.ChangeScene(
                SceneID.UpgradeList,
                new MenuUpgradeList.ParamInfo { PositionId = position, SelectQivId = parts.instanceId }
            );
    }

    private static SceneRequest? Missions(SceneObject scene, int campaign)
    {
        // These two scenes close themselves here, so the missions are opened from Pitbox. If
        // Pitbox isn't in the stock, the scene that was just closed still has to serve.
        if (scene.SceneID is SceneID.TopBanner or SceneID.ReminderTop)
        {
            scene.CloseSelfScene(); // it has done its work, and would cover them
            scene = SceneStock.GetSceneObject(SceneID.Pitbox) ?? scene;
        }
        // Pitbox is looked up when the missions close, not now, since it may have come or gone in
        // between. Without a cleared mission nothing is reported.
        Action<bool> closed = is_cleared =>
        {
            if (is_cleared)
                SceneStock.GetSceneObject(SceneID.Pitbox)?.FindFacade<PitBoxScene>()?.OnCloseMission(true);
        };
        // Missions open over the scene instead of replacing it. The number 12 opens that campaign;
        // without a number it is 0, and the general list opens. Both ways pass on the same closing
        // callback, and the returned request lets ChangeScene attach on_finished, although it
        // answers false for missions.
        return campaign > 0
            ? scene.OpenScene(SceneID.MissionTop, new MenuMissionTop.Opening { OnFinished = closed, CampaignId = campaign })
            : scene.OpenScene(SceneID.MissionList, closed);
    }
}
