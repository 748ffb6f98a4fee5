using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>A computed race and what is known of it before it is seen.</summary>
public class RaceSceneArgs
{
    public enum Type
    {
        NORMAL,
        REPLAY,
        WORLD_RACE,
        WORLD_BOSS,
        TEST_RUN,
        COURSE_EDIT_TEST_RUN,
        TEAM_COURSE_TIME_ATTACK,
        TEAM_BATTLE_TEST_RUN,
        TEAM_BATTLE,
        TUTORIAL_1,
        TUTORIAL_2,
        PVP,
        UGC_FREE_BATTLE,
        UGC_TEST_RUN,
        UGC_OWNER_BATTLE,
    }

    public enum EventType
    {
        NO_EVENT,
        ON_EVENT,
        ON_GRANDPRIX_FINAL,
    }

    public enum DialogType
    {
        NORMAL,
        NO_DIALOG,
        PREMIUM,
    }

    public Type RaceType;
    public RaceEntry? RaceEntryData;

    /// <summary>The first races of a new player bring their own.</summary>
    public RaceResultRecord? RaceResult;

    /// <summary>What the server says of the own machine, where no result is asked for.</summary>
    public RaceResultMachine? TestRunResult;
    public string TestRunRecommendURL = "";
    public List<NpcMessage>? NpcMessageList;
    public int EntryNo,
        WorldBGMOffset,
        RaceTutorialID,
        RaceResultAdviceTriggerId;
    public EventType RaceEventType;

    /// <summary>NO_DIALOG: the rewards have been shown before.</summary>
    public DialogType RewardDialogType;

    /// <summary>Metres a second.</summary>
    public float MaxSpeed,
        AverageSpeed;
    public List<AwakeningSkillActivation>? ActivatedAwakeningSkills;
    public bool IsDisplaySoloAnalize,
        DisableRegisterBestMachine;

    /// <summary>Above 0: in place of the race's own music.</summary>
    public int SelectedBGM;
    public RaceUtility.Result.ResultBgmType ResultBgmType;
}
