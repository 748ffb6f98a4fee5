namespace Tavrin.Client.Race;

/// <summary>Which cue a sound on the track is, and how it is played.</summary>
public sealed class SectionSEData
{
    /// <summary>Machine: from its place, again and again. Outgame: once, from nowhere.</summary>
    public enum Bank
    {
        Machine,
        Outgame,
    }

    public enum SE
    {
        None = -1,
        Fan,
        Crowd,
        Rain,
        Blower,
    }

    [SceneData]
    private Bank m_bank_type;

    [SceneData]
    private SE m_se_type = SE.None;

    [SceneData]
    private int m_se_id;
    public Bank BankType => m_bank_type;
    public SE SEType => m_se_type;
    public int PlaySEID => m_se_id;
}

public sealed class SoundControlRatioData
{
    [SceneData]
    private float m_max_distance = 1;

    /// <summary>Metres from the camera at which nothing is heard any more.</summary>
    public float MaxDistance => m_max_distance;
}

/// <summary>The sounds of track pieces, and how far sounds of the race carry.</summary>
public sealed class SEDataScriptableObject : EngineObject
{
    [SceneData]
    public ResistanceShiftData? ResistanceData;

    [SceneData]
    public SoundControlRatioData SoundControlRatio = new();

    [SceneData]
    public List<SectionSEData> SectionSEList = [];
}
