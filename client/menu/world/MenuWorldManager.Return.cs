using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The way back to screens that have sent the player here for an item.
public sealed partial class MenuWorldManager
{
    public sealed class PrevSceneInfo
    {
        /// <summary>A list of items, the tune-up screens, a part's slots, the beginner's missions, or the stations.</summary>
        public SceneID SceneId { get; set; }
        public MenuPitboxManager? PitboxManager { get; set; }

        /// <summary>An item, a part's instance or a mission campaign, as the screen has it.</summary>
        public long SelectId { get; set; }
        public int Rarity { get; set; }

        /// <summary>The kind of the item list, or the place of the part.</summary>
        public int SelectType { get; set; }
        public int SelectTab { get; set; }
        public MachineSetting? MachineSetting { get; set; }
        public object? PrevManager { get; set; }

        /// <summary>The player has chosen a map from the list meanwhile: it comes first on the way back.</summary>
        public bool IsBehindList { get; set; }
    }

    // Kinds of item lists whose chosen entry is an item, and those where it is a part of the player's.
    private static readonly HashSet<int> s_lists_of_items = [0, 4, 5, 8, 9, 10, 13, 14, 15],
        s_lists_of_parts = [1, 12];
    private const int NONE = -1;

    /// <summary>Once; false when there is nothing to go back to.</summary>
    public bool ChangePrevScene()
    {
        PrevSceneInfo? back = SelectPrevSceneInfo;
        SelectPrevSceneInfo = null;
        switch (back?.SceneId)
        {
            case SceneID.InventoryList when back.SelectType != NONE:
                MenuInventoryList.ChangeScene(
                    back.PitboxManager,
                    (MenuInventoryList.TabType)back.SelectTab,
                    (MenuInventoryList.ListType)back.SelectType,
                    CategoryOf(back),
                    back.SelectId,
                    back.Rarity,
                    back.PrevManager
                );
                break;
            case SceneID.TuneUpSetting:
                ChangeToTuneUp(back);
                break;
            case SceneID.TuneUpSettingList
                when MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex) is { } current && IsSameBeside(back, current):
                MenuTuneUpSettingList.ChangeScene(back.PitboxManager, back.SelectType, back.MachineSetting, current);
                break;
            case SceneID.TuneUpSettingList:
                ChangeToTuneUp(back);
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_WORLD_ATTENTION_CHANGE_SCENE_SELECT_TOP");
                break;
            case SceneID.UpgradeList when WaysOfParts.Return(back.PrevManager):
                break;
            case SceneID.MissionBeginner:
                PitBoxScene.ChangeScene(open_mission_campaign_id: (int)back.SelectId);
                return true;
            case SceneID.UgcStationMain when UgcUtility.GetCurrentStationid() is > 0 and var station:
                UgcStationMain.ChangeScene(station);
                break;
            case SceneID.UgcStationMain or SceneID.UgcMap:
                UgcMap.ChangeSceneToStation((int)back.SelectId);
                break;
            default:
                return false;
        }
        SoundUtility.PlayMenuSE_TAPCANCEL();
        return true;
    }

    private static void ChangeToTuneUp(PrevSceneInfo back) =>
        MenuTuneUpSetting.ChangeScene(
            back.PitboxManager,
            flag_preview: false,
            prev_manager: null,
            flag_open_status: false,
            selected_style_condition_index: 0,
            NONE
        );

    private static int CategoryOf(PrevSceneInfo back)
    {
        int item =
            s_lists_of_items.Contains(back.SelectType) ? (int)back.SelectId
            : s_lists_of_parts.Contains(back.SelectType) ? PartOf(back.SelectId)?.itemId ?? 0
            : 0;
        return item > 0 ? MenuUtility.ConvertPartsIDtoPositionID(item) : NONE;
    }

    private static Item? PartOf(long instance_id) => instance_id > 0 ? MenuUtility.GetItemDataParts(instance_id) : null;

    /// <summary>The list of parts for one place can only go on when nothing else on the machine has changed.</summary>
    private static bool IsSameBeside(PrevSceneInfo back, MachineSetting current)
    {
        if (
            PartOf(back.SelectId) is null
            || back.MachineSetting?.machinePartsSettingList is not { } before
            || current.machinePartsSettingList is not { } now
        )
            return false;
        return Others(before).SequenceEqual(Others(now));

        IEnumerable<(int, long?)> Others(List<MachinePartsSetting> settings) =>
            settings.Where(one => one.positionId != back.SelectType).Select(static one => (one.positionId, one.parts?.instanceId));
    }

    /// <summary>The missions of a map.</summary>
    public void OpenSceneMissionTop(RaceWorldMap? map, int prev_scene_id, object? prev_manager)
    {
        if (map is not { missionCampaignId: > 0 and var campaign })
            return;
        RequestMissionCampaignList(is_known =>
        {
            if (!is_known)
                return; // a refusal has been told
            if (MissionManager!.ConvertCampaignIdToIndex(campaign) is >= 0 and var index)
                MenuMissionTop.OpenScene(
                    on_finished: null,
                    index,
                    MissionManager,
                    flag_beginner: false,
                    flag_comeback: false,
                    flag_side_select: false,
                    prev_scene_id,
                    prev_manager
                );
            else
                MenuUtility.InstantiateMessageBoxOk(
                    TimeUtility.IsValidTime(map.openedTimestamp, map.closedTimestamp)
                        ? "TEXT_ID_WORLD_MISSION_COMPLETE"
                        : "TEXT_ID_NO_INKAGE_MISSION"
                );
        });
    }
}
