namespace Tavrin.Client.Race;

/// <summary>What the announcer says, for a kind of moment and courses from a length on.</summary>
[SceneData]
public sealed class LiveDataCollection
{
    public int Type;
    public int MinSectionCount;
    public List<LiveVoiceData> m_live_data_list = [];
}

/// <summary>Something that may be said: when, under which conditions, with which voices one after another.</summary>
[SceneData]
public sealed class LiveVoiceData
{
    public enum ConditionType
    {
        None,
        LaneNo,
        MachineCount,
        Progress,
        TimeDiffLE,
        TimeDiffGE,
        IsPoleTo,
        MachineCountGE,
        SectionName,
        ClimaxGroup,
        RaceCategory,
        EventType,
        RaceRound,
        NewRecord,
        Finishers,
        ProgressGE,
        SpecialMoveID,
    }

    [SceneData]
    public sealed class ConditionData
    {
        public ConditionType Type;
        public int Value;
    }

    public LiveTrigger m_trigger;

    /// <summary>Selects the entries for a request.</summary>
    public ConditionData m_require_condition = new();

    /// <summary>All of them must hold.</summary>
    public List<ConditionData> m_sub_conditions = [];
    public List<int> m_voice_id_list = [];

    /// <summary>Sounds together with the first voice; 0 for none.</summary>
    public int m_sub_voice_id;
}

/// <summary>Whom a voice names.</summary>
public enum VoiceSelector
{
    None,
    LaneNo,
    LaneNo_Next,
    LaneList,
    LaneNameList,
}

/// <summary>The announcer's picture beside the text.</summary>
public enum VoiceImageType
{
    Normal,
    ThumbUp,
    GutsPose,
    HeatUp,
    Scream,
    Praise,
}

[SceneData]
public sealed class VoiceData
{
    public short VoiceID;
    public VoiceSelector SelectorType;
    public int TextID;
    public VoiceImageType ImageID;
}

[SceneData]
public sealed class VoiceDataList
{
    public List<VoiceData> m_voice_data_list = [];

    /// <summary>An entry with only its number when there is none; the list ascends.</summary>
    public VoiceData GetVoiceData(short voice_id)
    {
        int low = 0,
            high = m_voice_data_list.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2;
            VoiceData found = m_voice_data_list[middle];
            if (found.VoiceID == voice_id)
                return found;
            if (found.VoiceID < voice_id)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return new VoiceData { VoiceID = voice_id };
    }
}

/// <summary>One announcer: voice, texts and pictures.</summary>
[SceneData]
public sealed class VariationData
{
    public VoiceType Type;
    public short MaxSupport;
    public string CueSheetName = "",
        TextSuffix = "",
        IllustPackName = "";
}

[SceneData]
public sealed class VoiceVariationData
{
    public List<VariationData> m_variation_datas = [];

    public VariationData GetVariationData(VoiceType type) => m_variation_datas.Find(data => data.Type == type) ?? new VariationData();
}

/// <summary>Everything that the live commentary reads.</summary>
public sealed class LiveVoiceDataScriptableObject : EngineObject
{
    [SceneData]
    public List<LiveDataCollection> LiveDatas = [];

    [SceneData]
    public ClimaxSectionList? ClimaxListData;

    [SceneData]
    public VoiceDataList? VoiceDataList;

    [SceneData]
    public VoiceVariationData VariationData = new();
}

/// <summary>The announcer's character for a body; 0 = none.</summary>
public sealed class LiveVoiceBodyDataScriptableObject : EngineObject
{
    public const string BundleName = "Assets/Data/Bundle/Common/Parts",
        AssetPath = "Data/LiveVoiceBodyData.asset";

    [SceneData]
    public sealed class BodyData
    {
        public int ModelID,
            Variation;
        public short CharacterID;
    }

    [SceneData]
    private List<BodyData> m_body_datas = [];

    /// <summary>A variant that has no name of its own, or none that the announcer knows, is called like the first one.</summary>
    public short GetBodyCharacterID(int model, int variation, short max_character)
    {
        short usual = m_body_datas.Find(body => body.ModelID == model)?.CharacterID ?? LiveBodyData.InvalidID;
        if (usual > max_character)
            return LiveBodyData.InvalidID;
        return m_body_datas
            .Find(body => body.ModelID == model && body.Variation == variation && body.CharacterID <= max_character)
            ?.CharacterID
            ?? usual;
    }
}

public static class LiveBodyData
{
    public const short InvalidID = 0;
}
