using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// A road ends on the screen where it began.
public sealed partial class MenuRaceSelectManageScene
{
    /// <param name="flag_pitbox">Home, wherever the road began: something went wrong.</param>
    private void changeSceneBack(bool flag_pitbox)
    {
        if (flag_pitbox || m_manager.FlagBoot || !executeCheckRaceInfo() && !ReturnToStart())
            PitBoxScene.ChangeScene(flag_force_request_banner_list: m_manager.FlagBoot);
    }

    /// <summary>Without a season there is nothing to go back to.</summary>
    private bool executeCheckRaceInfo()
    {
        if (m_manager.SelectRaceType != RaceType.SeasonCup || m_manager.SeasonInfo?.seasonId >= 1) return false;
        MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_NO_RACE", TextTable.GetText("TEXT_ID_OFFICIAL_CUP")),
            () => changeSceneBack(true), flag_error_se: true);
        return true;
    }

    /// <summary>False for roads that begin nowhere.</summary>
    private bool ReturnToStart()
    {
        object? start = m_manager.PrevManager;
        switch (m_manager.SelectRaceType)
        {
            case RaceType.SeasonCup:
                MenuRaceSelectSeasonCupTop.ChangeScene(m_manager, false, false);
                return true;
            case RaceType.SeasonCupHistory:
                m_manager.SelectRaceType = RaceType.SeasonCup;
                MenuRaceSelectSeasonCupTop.ChangeScene(m_manager, false, true);
                return true;
            case RaceType.TestRun:
                var test = start as MenuPitboxManager.TestRaceInfo;
                MenuTuneUpSetting.ChangeScene(null, false, test?.PrevManager, false, 0, test?.PrevSceneId ?? -1, null);
                return true;
            case RaceType.FriendMatch:
                if (m_manager.FriendRoomList?.FirstOrDefault() is not null) MenuRaceSelectFriendMatchMain.ChangeScene(m_manager);
                else if (start is MenuRaceSelectFriendMatchTop.CourseParam { RoomCode: < 0 }) MenuRaceSelectTop.ChangeScene(m_manager);
                else MenuRaceSelectFriendMatchTop.ChangeScene(m_manager);
                return true;
            case RaceType.UserCup:
                MenuUserCupEntryTop.ChangeScene(start as MenuUserCupManager);
                return true;
            case RaceType.TutorialBattle:
                if (MenuTutorialManager.CheckClear(Definitions.Tutorial.MACHINE_SPACE_1_OPEN)
                    && !MenuTutorialManager.CheckClear(Definitions.Tutorial.UPDATE_USER_NAME)) MenuRacerCreate.ChangeScene();
                else m_scene_object.ChangeScene(SceneID.EntranceScene, m_scene_object, SceneID.RacerCreate, new object?[] { null });
                return true;
            case RaceType.World or RaceType.WorldContinuousLimited:
                ReturnToWorld(start as MenuWorldManager);
                return true;
            case RaceType.CourseEditTestRun:
                if (!SceneStock.IsActiveScene(SceneID.CourseEditMain)) MenuEditCourseEdit.ChangeScene(start as MenuEditCourseManager, true);
                return true;
            case RaceType.TeamCourseTimeAttack:
                MenuTeamTop.ChangeScene(start as MenuTeamManager, true);
                return true;
            case RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack:
                MenuTeamBattleTeamInfo.ChangeScene(start as MenuTeamManager, 0);
                return true;
            case RaceType.Pvp:
                SetupPvp();
                return true;
            case RaceType.UgcStationTestRun:
                UgcCreateRace.ChangeScene(start as UgcCreateRace.CreateRaceInfo);
                return true;
            case RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle:
                UgcStationMain.ChangeScene(start as UgcRaceInfo, false, m_manager.SelectRaceType == RaceType.UgcStationOwnerBattle);
                return true;
            default:
                return false;
        }
    }

    private void ReturnToWorld(MenuWorldManager? world)
    {
        MenuRaceSelectAutoPlay.FinishType why = MenuRaceSelectAutoPlay.GetFacade()?.ResultFinishType
            ?? MenuRaceSelectAutoPlay.FinishType.Invalid;
        if (world?.SelectMapData is not { } map)
            MenuWorldSelectMap.ChangeScene(world, null, World.WORLD_TYPE_NORMAL, why, prev_scene_info: world?.SelectPrevSceneInfo);
        else if (world.SelectStageData is not null || world.SelectContinuousStageData is not null)
            MenuRaceSelectMachine.ChangeScene(m_manager);
        else if (map.worldType is World.WORLD_TYPE_RESTRICTED or World.WORLD_TYPE_CONTINUOUS_LIMITED)
            MenuWorldSelectMap.ChangeScene(world, null, map.worldType, why, prev_scene_info: world.SelectPrevSceneInfo);
        else MenuWorldSelectStage.ChangeScene(world, 0, 0, 0, null, why, world.SelectPrevSceneInfo);
    }
}
