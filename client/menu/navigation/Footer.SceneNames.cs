/*
 * Ties the short link names of menu places to SceneNameType values and to the scenes that show
 * them. The value of a SceneNameType is the index of its text in SceneNameList, so both have to
 * keep the same order and length. A link is read by searching the list for its text. The other way
 * round, a SceneID with an optional SceneNameParam is first turned into a SceneNameType and then
 * into its text. A scene or text without a match ends as Invalid, which in turn gives an empty
 * name, so callers have to expect both.
 */
namespace Tavrin.Client.Menu;

/// <summary>Every place that links can name. Lessons know their screens by the same names.</summary>
public sealed partial class Footer
{
    /// <summary>
    /// The values count up from 0 and serve as indexes into SceneNameList. A new place goes before
    /// Num and at the same position in the list; added to one of them alone, it shifts the names of
    /// the places behind it. For example, InventoryTop is 7, and the text at index 7 is "itemlist".
    /// </summary>
    public enum SceneNameType
    {
        Pitbox, SeasonCup, FriendMatch, Lottery, Shop, Reserved, Practice, InventoryTop, InventoryTopDialog, InventoryList, ItemOpenDialog,
        TuneupSetting, TuneupSettingList,
        RaceSelectMachine, RaceSelectMachineDialog, UpgradeSlot, UpgradeMenu, UpgradeDialog, DressUp, DressUpLightening, LotteryDialog,
        LotteryResult, Labo, Race, SelectKit, Mission,
        World, CourseEdit, UserCup, Team, Strengthen, Evolution, WorldMap, ExchangeShop, WorldEvent, WorldLimited, Workshop, Tradition,
        Transplant, TeamBattleBase, TeamBattleEntrace,
        TraditionDialog, Profile, Awakening, PvpCourse, PvpPromotionBattle, VisualBody, PvpVsMacine, PvpVsResultWin, PvpVsResultLose,
        MissionBeginner, UgcMap, UgcMyStation,
        UgcHomeStation, UgcCreateStation, UgcStationMain, UgcRaceInfo, UgcRaceNice, UgcRaceList, RaceSelect, CreateDetailSetting,
        UgcChallengeList, InviteTop, MachinePreview,
        /// <summary>
        /// Num is 64, the count of SceneNameList, and Invalid is 65. Both lie behind the end of the
        /// list, so GetSceneName has no text for them.
        /// </summary>
        Num, Invalid,
    }

    /// <summary>What a screen shows, where one screen has several names.</summary>
    public enum SceneNameParam { Invalid = -1, ItemOpenDialog, RaceSelectMachineDialog, LotteryDialog, Strengthen, Evolution, PVP_PROMOTION,
        PVP_WIN, PVP_LOSE, UgcChallengeList, Num }

    /// <summary>
    /// The texts can't be derived from the enum names: UpgradeSlot is "custom" and UgcRaceNice is
    /// "race_ugc_good". The tabs and their menu entries use the same texts as links, so a text
    /// changed here has to be changed there too.
    /// </summary>
    public static readonly IReadOnlyList<string> SceneNameList =
    [
        "pitbox", "season_cup", "friend_match", "lottery", "shop", "", "practice", "itemlist", "itemlist_dialog", "itemlist_parts",
            "itemlist_opendialog", "setting", "setting_parts",
        "machine_select", "machine_select_entry_dialog", "custom", "custom_menu", "custom_menu_dialog", "dress_up", "lightening",
        "lottery_dialog", "lottery_result", "labo", "race", "kit_select", "mission",
        "world", "course_edit", "user_cup", "team", "strengthen", "evolution", "world_map", "exchange_shop", "world_event", "world_limited",
        "workshop", "tradition", "transplant", "team_battle_base", "team_battle_entrance",
        "tradition_dialog", "profile", "awakening", "pvp_course", "pvp_promotion_battle", "visual_body", "pvp_vs_macine",
        "pvp_vs_result_win", "pvp_vs_result_lose", "mission_beginner", "ugc_map", "ugc_mystation",
        "ugc_home_station", "ugc_create_station", "ugc_station_main", "ugc_station_race_detail", "race_ugc_good", "ugc_station_race_select",
        "race_select", "create_detail_setting", "ugc_list_challenge", "invite_top", "machine_preview",
    ];

    /// <summary>
    /// The cast to uint turns a negative value into a very large one, so one comparison covers both
    /// ends of the list. Num, Invalid and undefined numbers get an empty name instead of an
    /// exception.
    /// </summary>
    public static string GetSceneName(SceneNameType type) => (uint)type < (uint)SceneNameList.Count ? SceneNameList[(int)type] : "";
    /// <summary>
    /// Goes by way of SceneNameType, so a scene that the switch below doesn't know comes out as an
    /// empty name.
    /// </summary>
    public static string GetSceneName(SceneID scene, SceneNameParam param = SceneNameParam.Invalid) =>
        GetSceneName(GetSceneNameType(scene, param));

    /// <summary>
    /// Searches from the front and compares exactly, upper and lower case included. The list is
    /// short enough to be walked at each call.
    /// </summary>
    public static SceneNameType GetSceneNameType(string name)
    {
        // The length is tested in the loop condition, so an empty name skips the search and ends
        // as Invalid. A null name throws here.
        for (int i = 0; name.Length > 0 && i < SceneNameList.Count; i++)
            if (SceneNameList[i] == name) return (SceneNameType)i;
        return SceneNameType.Invalid;
    }

    /// <summary>
    /// The first matching arm wins, so arms with a certain param stand before the arm that takes
    /// the same scene with whatever param. InventoryList with Evolution gives Evolution, with
    /// ItemOpenDialog it gives ItemOpenDialog, and with another param it gives InventoryList.
    /// RaceResultHUD and UgcStationList have no such general arm: without a fitting param they are
    /// Invalid. Several scenes can share one name, as MissionTop and MissionList do.
    /// </summary>
    public static SceneNameType GetSceneNameType(SceneID scene, SceneNameParam param = SceneNameParam.Invalid) => (scene, param) switch
    {
        (SceneID.Shop, _) => SceneNameType.Shop,
        (SceneID.RaceSelect, _) => SceneNameType.RaceSelect,
        (SceneID.RaceResultHUD, SceneNameParam.PVP_WIN) => SceneNameType.PvpVsResultWin,
        (SceneID.RaceResultHUD, SceneNameParam.PVP_LOSE) => SceneNameType.PvpVsResultLose,
        (SceneID.RaceSelectMachine, SceneNameParam.RaceSelectMachineDialog) => SceneNameType.RaceSelectMachineDialog,
        (SceneID.RaceSelectMachine, _) => SceneNameType.RaceSelectMachine,
        (SceneID.Pitbox, _) => SceneNameType.Pitbox,
        (SceneID.Inventory, _) => SceneNameType.InventoryTop,
        (SceneID.InventoryList, SceneNameParam.ItemOpenDialog) => SceneNameType.ItemOpenDialog,
        (SceneID.InventoryList or SceneID.TuneUpSettingList or SceneID.UpgradeList, SceneNameParam.Evolution) => SceneNameType.Evolution,
        (SceneID.InventoryList, _) => SceneNameType.InventoryList,
        (SceneID.TuneUpSetting, _) => SceneNameType.TuneupSetting,
        (SceneID.TuneUpSettingList, _) => SceneNameType.TuneupSettingList,
        (SceneID.UpgradeDialog, _) => SceneNameType.UpgradeDialog,
        (SceneID.UpgradeList, SceneNameParam.Strengthen) => SceneNameType.Strengthen,
        (SceneID.UpgradeList, _) => SceneNameType.UpgradeSlot,
        (SceneID.DressUpTop, _) => SceneNameType.DressUp,
        (SceneID.DressUpLightening, _) => SceneNameType.DressUpLightening,
        (SceneID.SeasonCupTop, _) => SceneNameType.SeasonCup,
        (SceneID.GashaTop or SceneID.GashaResult, SceneNameParam.LotteryDialog) => SceneNameType.LotteryDialog,
        (SceneID.GashaTop, _) => SceneNameType.Lottery,
        (SceneID.GashaResult, _) => SceneNameType.LotteryResult,
        (SceneID.MissionTop or SceneID.MissionList, _) => SceneNameType.Mission,
        (SceneID.LaboTop, _) => SceneNameType.Labo,
        (SceneID.FriendMatchTop, _) => SceneNameType.FriendMatch,
        (SceneID.SelectKit, _) => SceneNameType.SelectKit,
        (SceneID.UserCupCreateDetailSetting, _) => SceneNameType.CreateDetailSetting,
        (SceneID.WorldSelectMap, _) => SceneNameType.World,
        (SceneID.WorldSelectStage or SceneID.WorldStageInfo, _) => SceneNameType.WorldMap,
        (SceneID.TeamTop, _) => SceneNameType.Team,
        (SceneID.ProfileCard, _) => SceneNameType.Profile,
        (SceneID.WorkshopTop, _) => SceneNameType.Workshop,
        (SceneID.WorkshopTraditionMain, _) => SceneNameType.Tradition,
        (SceneID.WorkshopTraditionDialog, _) => SceneNameType.TraditionDialog,
        (SceneID.WorkshopTransplantMain, _) => SceneNameType.Transplant,
        (SceneID.TeamBattleMain, _) => SceneNameType.TeamBattleEntrace,
        (SceneID.TeamBattleTeamInfo, _) => SceneNameType.TeamBattleBase,
        (SceneID.WorkshopAwakeningMain, _) => SceneNameType.Awakening,
        (SceneID.PvpResult, _) => SceneNameType.PvpPromotionBattle,
        (SceneID.PvpRival, _) => SceneNameType.PvpVsMacine,
        (SceneID.PvpTop, _) => SceneNameType.PvpCourse,
        (SceneID.VisualBody, _) => SceneNameType.VisualBody,
        (SceneID.MissionBeginner, _) => SceneNameType.MissionBeginner,
        (SceneID.UgcMap, _) => SceneNameType.UgcMap,
        (SceneID.UgcStationMain, _) => SceneNameType.UgcStationMain,
        (SceneID.UgcRaceInfo, _) => SceneNameType.UgcRaceInfo,
        (SceneID.UgcCreateStation, _) => SceneNameType.UgcCreateStation,
        (SceneID.UgcRaceList, _) => SceneNameType.UgcRaceList,
        (SceneID.UgcStationList, SceneNameParam.UgcChallengeList) => SceneNameType.UgcChallengeList,
        (SceneID.UgcRaceNice, _) => SceneNameType.UgcRaceNice,
        _ => SceneNameType.Invalid,
    };
}
