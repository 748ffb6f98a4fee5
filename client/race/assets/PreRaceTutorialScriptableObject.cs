using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>What one person says: pages of text beside a picture.</summary>
public sealed class TutorialMessage
{
    /// <summary>-1 = no picture.</summary>
    [SceneData]
    public short IllustIndex = -1;

    /// <summary>Text ids, one for each page.</summary>
    [SceneData]
    public List<string> MessageList = [];
}

/// <summary>Messages that follow one another.</summary>
public sealed class TutorialMessageGroup
{
    [SceneData]
    public List<TutorialMessage> MessageList = [];
}

/// <summary>The two races that a new player sees first, and what is said around them.</summary>
public sealed class PreRaceTutorialScriptableObject : EngineObject
{
    public enum MessageType : byte
    {
        PROLOGUE_1,
        PREPADDOCK_1,
        PADDOCK_1,
        SWITCH_DESCRIPTION,
        START_DESCRIPTION,
        START_FLYING,
        START_SUGGEST,
        START_RELEASE,
        START_JUST,
        PROLOGUE_2,
        PADDOCK_2,
        EPILOGUE,
    }

    [SceneData]
    private TextAsset[] m_races = [];

    [SceneData]
    private List<TutorialMessageGroup> m_tutorial_message = [];
    private List<RaceResultRecord>? m_race_record_list;

    public List<RaceResultRecord> RaceRecordList =>
        m_race_record_list ??= [.. m_races.Select(static race => Json.Read<RaceResultRecord>(race.Bytes)!)];
    public List<TutorialMessageGroup> MessageList => m_tutorial_message;
}

public static partial class ResourceUtility
{
    private static PreRaceTutorialScriptableObject? PreRaceData => BuiltIn<PreRaceTutorialScriptableObject>("PreRaceTutorial");

    /// <summary>The race that was run beforehand; none for other types.</summary>
    public static RaceResultRecord? GetPreRaceData(int race_type) =>
        race_type is TutorialRace1 or TutorialRace2 && PreRaceData?.RaceRecordList is { } races && races.Count > race_type - TutorialRace1
            ? races[race_type - TutorialRace1]
            : null;

    public static TutorialMessageGroup? GetTutorialMessage(PreRaceTutorialScriptableObject.MessageType type) =>
        PreRaceData?.MessageList is { } groups && groups.Count > (int)type ? groups[(int)type] : null;

    private const int TutorialRace1 = 9,
        TutorialRace2 = 10;
}
