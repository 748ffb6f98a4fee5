namespace Tavrin.Client.Menu;

/// <summary>All that a player's battles share: it goes from screen to screen, and each screen sends the calls while it is shown.</summary>
public sealed partial class MenuPvpManager
{
    private const int BGM_STADIUM = 64,
        BGM_PROMOTION = 65;

    public MenuRaceSelectManager raceSelectManager { get; }
    public MenuPvpInfoManager pvpInfoManager { get; }
    public MenuPvpCourseManager pvpCourseManager { get; }
    public MenuPvpRivalManager pvpRivalManager { get; }
    public MenuPvpRaceSelectMachineManager pvpRaceSelectMachineManager { get; }
    public MenuPvpResultManager pvpResultManager { get; }

    public SceneObject? sceneObject
    {
        get => raceSelectManager.SceneObject;
        set => raceSelectManager.SceneObject = value;
    }

    /// <summary>The grade is at stake.</summary>
    public bool IsPromotionSeries => pvpCourseManager.responseCourseList?.pvpInfo?.promotion > 0;

    public MenuPvpManager(MenuRaceSelectManager race_select_manager)
    {
        race_select_manager.menuPvpManager = this;
        raceSelectManager = race_select_manager;
        pvpInfoManager = new MenuPvpInfoManager(this);
        pvpCourseManager = new MenuPvpCourseManager(this);
        pvpRivalManager = new MenuPvpRivalManager(this);
        pvpRaceSelectMachineManager = new MenuPvpRaceSelectMachineManager(this);
        pvpResultManager = new MenuPvpResultManager(this);
    }

    public static void SetBgm(bool promote)
    {
        int music = promote ? BGM_PROMOTION : BGM_STADIUM;
        if (SoundUtility.GetCurrentBgmID() != music)
            SoundUtility.PlayBGMWithBlock(music, 0);
    }

    /// <summary>Who waits on a screen of the battles while the season ends is told so, and sees the next one when it begins.</summary>
    public void FollowSeason()
    {
        if (pvpInfoManager.responsePvpInfo is { } season && TimeUtility.GetNowUnixTime() >= season.lastAt)
            EnterHub(keeps_context: false);
    }

    /// <summary>The server keeps course, rival and entry: the road begins where the player left it.</summary>
    /// <param name="keeps_context">Otherwise everything is asked for anew.</param>
    public void EnterHub(bool keeps_context) =>
        MenuRaceSelectManageScene.ChangeScene(keeps_context ? raceSelectManager : null, MenuRaceSelectManager.RaceType.Pvp);
}
