using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// Ways from the choice of a machine: to the tune-up screen, to the rules, back.
public sealed partial class MenuRaceSelectMachine
{
    private void KeepRules(List<RaceRegulationDetail>? parts, List<RaceRegulationEffect>? effects)
    {
        ApiTavrinResponseRaceDetailInfo detail = m_manager!.RaceDetailInfo ??= new ApiTavrinResponseRaceDetailInfo();
        (detail.partsRegulationList, detail.effectRegulationList) = (parts ?? [], effects ?? []);
    }

    /// <summary>The tune-up screen marks parts that the race forbids: it needs the rules first.</summary>
    public void OnClickedButtonSetting()
    {
        if (m_manager is null) return;
        if (GetRegulationCategoryList() is not { Count: > 0 } || m_manager.GetPartsRegulationList() is not null
            || m_manager.SelectRaceInfo is not { } race)
        {
            OpenTuneUp();
            return;
        }
        switch (m_manager.SelectRaceType)
        {
            case RaceType.SeasonCup:
                m_manager.RequestRaceDetailInfo(race.raceUniqueId, (_, _) => OpenTuneUp());
                break;
            case RaceType.World or RaceType.WorldContinuousLimited when m_manager.PrevManager is MenuWorldManager world:
                world.RequestRegulationList(race.raceUniqueId, _ => OpenTuneUp());
                break;
            case RaceType.UgcStationTestRun when m_manager.PrevManager is UgcCreateRace.CreateRaceInfo create:
                UgcCreateRace.RequestUgcConfirmRegulation(create, 0, (parts, effects, _) =>
                {
                    KeepRules(parts, effects);
                    OpenTuneUp();
                });
                break;
            case RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle when m_manager.PrevManager is UgcRaceInfo station_race:
                UgcUtility.RequstUgcDetailInfo(station_race.ugcId, null, null, (code, parts, effects) =>
                {
                    if (code == ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID)
                    {
                        LeaveGoneRace();
                        return;
                    }
                    if (code == ErrorCode.SUCCESS_RESULT) KeepRules(parts, effects);
                    OpenTuneUp();
                });
                break;
            default:
                OpenTuneUp();
                break;
        }
    }

    private void OpenTuneUp()
    {
        MenuTuneUpSetting.ChangeScene(null, false, m_manager, false, 0, (int)SceneID.RaceSelectMachine, null);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private static void LeaveGoneRace()
    {
        UgcStationDataStockHolder.GetInstance().RaceSlotList.SetDirty();
        UgcStationMain.ChangeScene(null, false, false);
    }

    public void OnClickedButtonRegulation()
    {
        instantiateRaceInfoDialog();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void instantiateRaceInfoDialog()
    {
        if (m_manager?.SelectRaceInfo is not { } race) return;
        switch (m_manager.SelectRaceType)
        {
            case RaceType.SeasonCup when m_manager.RaceDetailInfo is { } detail:
                InstatiateRaceInfoDialog(m_manager.SelectRaceType, race, detail, m_manager.SeasonInfo, "");
                break;
            case RaceType.SeasonCup:
                m_manager.RequestRaceDetailInfo(race.raceUniqueId,
                    (detail, _) => InstatiateRaceInfoDialog(m_manager.SelectRaceType, race, detail, m_manager.SeasonInfo, ""));
                break;
            case RaceType.UserCup when m_manager.PrevManager is MenuUserCupManager { UserCupEnterHome: { } cup }:
                MenuUserCupManager.OpenUserCupRaceInfoDialog(cup);
                break;
            case RaceType.World or RaceType.WorldContinuousLimited when m_manager.PrevManager is MenuWorldManager world:
                world.InstantiateRegulationDialog();
                break;
            case RaceType.UgcStationTestRun when m_manager.PrevManager is UgcCreateRace.CreateRaceInfo create:
                UgcCreateRace.RequestUgcConfirmRegulation(create, 0, (parts, effects, _) => ShowRules(race, parts, effects));
                break;
            case RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle when m_manager.PrevManager is UgcRaceInfo station_race:
                UgcUtility.RequstUgcDetailInfo(station_race.ugcId, m_manager.GetPartsRegulationList(), m_manager.GetEffectRegulationList(),
                    (code, parts, effects) =>
                {
                    if (code == ErrorCode.GAME_UGC_NOT_FOUND_UGC_ID) LeaveGoneRace();
                    else if (code == ErrorCode.SUCCESS_RESULT) ShowRules(race, parts, effects);
                });
                break;
        }
    }

    private void ShowRules(RaceInfo race, List<RaceRegulationDetail>? parts, List<RaceRegulationEffect>? effects)
    {
        KeepRules(parts, effects);
        InstatiateRaceInfoDialog(RaceType.World, race, m_manager!.RaceDetailInfo, null, "");
    }

    public void OnClickedButtonClose()
    {
        if (m_manager is null || !GoBack(m_manager, m_manager.PrevManager)) return;
        m_manager.ClearEntryInfo();
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    /// <summary>False when the way leads on instead of back.</summary>
    private static bool GoBack(MenuRaceSelectManager manager, object? start)
    {
        switch (manager.SelectRaceType)
        {
            case RaceType.SeasonCup:
                MenuRaceSelectSeasonCupTop.ChangeScene(manager, false, false);
                break;
            case RaceType.FriendMatch:
                if (manager.FriendRoomList?.FirstOrDefault()?.isClosedPermission == 1) MenuRaceSelectFriendMatchMain.ChangeScene(manager);
                else MenuRaceSelectFriendMatchTop.ChangeScene(manager);
                break;
            case RaceType.UserCup:
                MenuUserCupEntryTop.ChangeScene(start as MenuUserCupManager);
                break;
            case RaceType.World or RaceType.WorldContinuousLimited when start is MenuWorldManager world:
                if (world.SelectMapData is null or { worldType: World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED })
                    MenuWorldSelectMap.ChangeScene(world, null, world.SelectMapData?.worldType ?? World.WORLD_TYPE_NORMAL,
                    prev_scene_info: world.SelectPrevSceneInfo);
                else MenuWorldSelectStage.ChangeScene(world, 0, 0, 0, prev_scene_info: world.SelectPrevSceneInfo);
                break;
            case RaceType.CourseEditTestRun when !SceneStock.IsActiveScene(SceneID.CourseEditMain):
                MenuEditCourseEdit.ChangeScene(start as MenuEditCourseManager, true);
                break;
            case RaceType.TeamCourseTimeAttack:
                MenuTeamTop.ChangeScene(null, true);
                break;
            case RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack:
                if (start is MenuTeamManager team && team.CheckTeamBattlePhaseCloseat(team.CurrentTeamBattlePhaseType))
                {
                    MenuTeamBattlePhaseInfo.ChangeScene(team, false);
                    return false;
                }
                MenuTeamBattleTeamInfo.ChangeScene(start as MenuTeamManager, 0);
                break;
            case RaceType.UgcStationTestRun:
                MenuUserCupCreateDetailSetting.ChangeScene(start as UgcCreateRace.CreateRaceInfo);
                break;
            case RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle:
                UgcStationMain.ChangeScene(start as UgcRaceInfo, false, false);
                break;
        }
        return true;
    }
}
