using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class RaceSceneManager
{
    /// <summary>A computed race and where it belongs.</summary>
    public sealed class SceneArgs
    {
        public enum Type
        {
            NORMAL, REPLAY, WORLD_RACE, WORLD_BOSS, TEST_RUN, COURSE_EDIT_TEST_RUN, TEAM_COURSE_TIME_ATTACK, TEAM_BATTLE_TEST_RUN,
            TEAM_BATTLE, TUTORIAL_1, TUTORIAL_2,
            PVP, UGC_FREE_BATTLE, UGC_TEST_RUN, UGC_OWNER_BATTLE,
        }
        public enum EventType { NO_EVENT, ON_EVENT, ON_GRANDPRIX_FINAL }
        public enum DialogType { NORMAL, NO_DIALOG, PREMIUM }

        public Type RaceType;
        public RaceEntry? RaceEntryData;
        /// <summary>The first races of a new player bring their own.</summary>
        public RaceResultRecord? RaceResult;
        /// <summary>What the server says of the own machine, where no result is asked for.</summary>
        public RaceResultMachine? TestRunResult;
        public string TestRunRecommendURL = "";
        public List<NpcMessage>? NpcMessageList;
        public int EntryNo, WorldBGMOffset, RaceTutorialID, RaceResultAdviceTriggerId;
        public EventType RaceEventType;
        /// <summary>NO_DIALOG: the rewards have been shown before.</summary>
        public DialogType RewardDialogType;
        /// <summary>Metres a second.</summary>
        public float MaxSpeed, AverageSpeed;
        /// <summary>The road that the race belongs to; it goes on after the race.</summary>
        public MenuRaceSelectManager? TransitionParam;
        public MenuPvpManager? MenuPvpManager;
        public List<AwakeningSkillActivation>? ActivatedAwakeningSkills;
        public bool IsDisplaySoloAnalize, DisableRegisterBestMachine;
        /// <summary>Above 0: in place of the race's own music.</summary>
        public int SelectedBGM;
        public RaceUtility.Result.ResultBgmType ResultBgmType;
    }

    /// <summary>A new player's own races: they ship with the game.</summary>
    private bool IsTutorial => RaceType is SceneArgs.Type.TUTORIAL_1 or SceneArgs.Type.TUTORIAL_2;
    /// <summary>Runs against nobody, without a start signal or an entry.</summary>
    private bool IsPractice => RaceType is SceneArgs.Type.TEST_RUN or SceneArgs.Type.COURSE_EDIT_TEST_RUN
        or SceneArgs.Type.TEAM_BATTLE_TEST_RUN or SceneArgs.Type.UGC_FREE_BATTLE or SceneArgs.Type.UGC_TEST_RUN;
    /// <summary>Time attacks for the team.</summary>
    private bool IsForTeam => RaceType is SceneArgs.Type.TEAM_COURSE_TIME_ATTACK or SceneArgs.Type.TEAM_BATTLE;
    /// <summary>Only the winner is celebrated.</summary>
    private bool IsForWinners => IsTutorial || m_args.RaceTutorialID != 0
        || RaceType is SceneArgs.Type.WORLD_RACE or SceneArgs.Type.WORLD_BOSS or SceneArgs.Type.PVP or SceneArgs.Type.UGC_OWNER_BATTLE;

    private MenuWorldManager? World => m_args.TransitionParam?.PrevManager as MenuWorldManager;
    private MenuTeamManager? Team => m_args.TransitionParam?.PrevManager as MenuTeamManager;
    private bool IsContinuousLimited => World?.IsContinuousLimited ?? false;
    private bool ShowsRacerClass => RaceType == SceneArgs.Type.NORMAL || RaceType == SceneArgs.Type.REPLAY && !IsContinuousLimited;
}
