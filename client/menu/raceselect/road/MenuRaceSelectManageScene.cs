using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>
/// Between the menus and a race; shows nothing itself. Every road comes here before and after its race, and each time the next step is
/// taken: choose a machine, run the race, take what it has paid, or go back to where the road began.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectManageScene : Component
{
    [SceneData] private GameObject m_obj_ground = null!;
    [SceneData] private RawImage m_picture_ground = null!;

    private SceneObject m_scene_object = null!;
    private MenuRaceSelectManager m_manager = null!;
    /// <summary>White over the screen while the races of a player who was away are fetched.</summary>
    private Fader? m_fader;

    /// <param name="entry_info">Machines to enter at once.</param>
    /// <param name="prev_manager">Of the feature that the road starts from.</param>
    public static SceneRequest? ChangeScene(MenuRaceSelectManager? manager, RaceType scene_type, List<EntryInfo?>? entry_info = null,
        object? prev_manager = null,
        MenuRaceSelectAutoPlay.AutoModeType autoplay_type = MenuRaceSelectAutoPlay.AutoModeType.None)
    {
        if (SceneStock.GetActiveSceneObject() is not { } scene) return null;
        ModelMachine.GetFacade()?.Camera.OrNull()?.GameObject.SetActive(false);
        return scene.ChangeScene(SceneID.RaceManageScene, manager, scene_type, entry_info, prev_manager, autoplay_type);
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // A race comes back with the first two only: the road keeps the rest.
        RaceType type = arg.ElementAtOrDefault(1)
            switch { RaceType given_type => given_type, int number => (RaceType)number, _ => RaceType.Invalid };
        m_manager = arg.Length > 1 && arg[0] is MenuRaceSelectManager given ? given : NewRoad(type);
        m_manager.SceneObject = scene_obj;
        m_manager.SelectRaceType = type;
        if (arg.Length > 4)
        {
            foreach (EntryInfo? entry in arg[2] as List<EntryInfo?> ?? []) if (entry is not null)
                m_manager.AddEntryInfo(entry.MachineSlot, entry.BatteryItemId);
            m_manager.PrevManager ??= arg[3];
            if (arg[4] is MenuRaceSelectAutoPlay.AutoModeType mode) m_manager.SelectAutoModeType = mode;
        }
        CompleteRace();
        ShowGround();
        StartRoutine(wait());
    }

    /// <summary>What was paid is told where the race has ended.</summary>
    private void ShowGround()
    {
        Texture? ground = m_manager.ConfirmedRaceEntryList is { Count: > 0 } ? StandingPicture.Instance?.RaceGround : null;
        m_picture_ground.Texture = ground;
        m_obj_ground.SetActive(ground is not null);
    }

    protected override void OnDestroyed() => m_fader.OrNull()?.CloseFader(null);

    private static MenuRaceSelectManager NewRoad(RaceType type)
    {
        MenuRaceSelectManager manager = GetInstance();
        if (type == RaceType.FriendMatch && LocalData.GetInstance() is { } settings)
            (manager.SelectFriendMatchRaceUniqueId, manager.SelectFriendMatchRaceRoomCode) =
            (settings.RaceFriendUniqueId, settings.RaceFriendRoomCode);
        manager.FlagBoot = type == RaceType.Boot;
        return manager;
    }

    /// <summary>Some features know their race only by what the player has chosen there.</summary>
    private void CompleteRace()
    {
        switch (m_manager.SelectRaceType)
        {
            case RaceType.World or RaceType.WorldContinuousLimited:
                if (m_manager is { SelectRaceInfo: null, PrevManager: MenuWorldManager world })
                    m_manager.SelectRaceInfo = world.CreateRaceInfo();
                break;
            case RaceType.TeamBattleTestRun or RaceType.TeamBattleAttack:
                if (m_manager.PrevManager is MenuTeamManager team) m_manager.SelectRaceInfo = team.CreateTeamBattleRaceInfo();
                break;
            case RaceType.UgcStationTestRun:
                m_manager.SelectRaceInfo = UgcCreateRace.CreateRaceSelectRaceInfo(m_manager.PrevManager as UgcCreateRace.CreateRaceInfo);
                break;
            case RaceType.UgcStationFreeBattle or RaceType.UgcStationOwnerBattle:
                m_manager.SelectRaceInfo = UgcUtility.CreateRaceInfo(m_manager.PrevManager as Protocol.Records.UgcRaceInfo,
                    m_manager.SelectRaceType == RaceType.UgcStationFreeBattle, 0);
                break;
        }
    }

    /// <summary>Takes the road's next step. Result screens come back here when they close.</summary>
    private void setup(bool flag_pitbox)
    {
        if (flag_pitbox)
        {
            changeSceneBack(true);
            return;
        }
        switch (m_manager.SelectRaceType)
        {
            case RaceType.Boot: setupBoot(); break;
            case RaceType.SeasonCup: setupSeasonCupRace(); break;
            case RaceType.TestRun: setupTestRun(); break;
            case RaceType.FriendMatch: setupFriendMatch(); break;
            case RaceType.UserCup: setupUserCup(); break;
            case RaceType.TutorialBattle: setupTutorialBattle(); break;
            case RaceType.World: setupWorld(); break;
            case RaceType.CourseEditTestRun: setupCourseEditTestRun(); break;
            case RaceType.TeamCourseTimeAttack: setupTeamCourseTimeAttack(); break;
            case RaceType.TeamBattleTestRun: setupTeamBattle(is_attack: false); break;
            case RaceType.TeamBattleAttack: setupTeamBattle(is_attack: true); break;
            case RaceType.SeasonCupHistory: setupSeasonCupHistory(); break;
            case RaceType.Pvp: SetupPvp(); break;
            case RaceType.WorldContinuousLimited: setupWorldContinuousLimited(); break;
            case RaceType.UgcStationTestRun: setupUgcStationTestRun(); break;
            case RaceType.UgcStationFreeBattle: setupUgcStationBattle(is_free_battle: true); break;
            case RaceType.UgcStationOwnerBattle: setupUgcStationBattle(is_free_battle: false); break;
            default: changeSceneBack(true); break; // a road to nowhere
        }
    }

    private void GoBack()
    {
        m_manager.ClearRaceLists();
        changeSceneBack(false);
    }
}
