using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

public sealed partial class RaceSceneManager
{
    /// <summary>A computed race and where it belongs.</summary>
    public sealed class SceneArgs : RaceSceneArgs
    {
        /// <summary>The road that the race belongs to; it goes on after the race.</summary>
        public MenuRaceSelectManager? TransitionParam;
        public MenuPvpManager? MenuPvpManager;
    }

    /// <summary>A new player's own races: they ship with the game.</summary>
    private bool IsTutorial => RaceType is SceneArgs.Type.TUTORIAL_1 or SceneArgs.Type.TUTORIAL_2;

    /// <summary>Runs against nobody, without a start signal or an entry.</summary>
    private bool IsPractice =>
        RaceType
            is SceneArgs.Type.TEST_RUN
                or SceneArgs.Type.COURSE_EDIT_TEST_RUN
                or SceneArgs.Type.TEAM_BATTLE_TEST_RUN
                or SceneArgs.Type.UGC_FREE_BATTLE
                or SceneArgs.Type.UGC_TEST_RUN;

    /// <summary>Time attacks for the team.</summary>
    private bool IsForTeam => RaceType is SceneArgs.Type.TEAM_COURSE_TIME_ATTACK or SceneArgs.Type.TEAM_BATTLE;

    /// <summary>Only the winner is celebrated.</summary>
    private bool IsForWinners =>
        IsTutorial
        || m_args.RaceTutorialID != 0
        || RaceType is SceneArgs.Type.WORLD_RACE or SceneArgs.Type.WORLD_BOSS or SceneArgs.Type.PVP or SceneArgs.Type.UGC_OWNER_BATTLE;

    private MenuWorldManager? World => m_args.TransitionParam?.PrevManager as MenuWorldManager;
    private MenuTeamManager? Team => m_args.TransitionParam?.PrevManager as MenuTeamManager;
    private bool IsContinuousLimited => World?.IsContinuousLimited ?? false;
    private bool ShowsRacerClass => RaceType == SceneArgs.Type.NORMAL || RaceType == SceneArgs.Type.REPLAY && !IsContinuousLimited;
}
