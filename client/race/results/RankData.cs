using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>One machine in a list of results or starters.</summary>
public sealed class RankData
{
    public enum Rank
    {
        Rank_1st,
        Rank_2nd,
        Rank_3rd,
        Rank_4th,
        Rank_5th,
        Retire,
    }

    public string RacerName = "",
        MachineName = "",
        RacerClass = "",
        ProfileID = "";

    /// <summary>Milliseconds; of a retired machine the negative of its last passing.</summary>
    public long ResultTime;
    public int RetireReason,
        LaneNo;
    public Rank ResultRank;
    public bool IsOwn,
        IsNpc;

    /// <summary>Metres a second.</summary>
    public float MaxSpeed,
        AverageSpeed;
    public int AwakeningSkillActvCount;
    private UserDisplayData? m_user_display_data;

    public UserDisplayData UserDisplayData
    {
        get => m_user_display_data = RaceUtility.AdjustUserDisplayData(m_user_display_data, IsNpc);
        set => m_user_display_data = value;
    }
}

/// <summary>One line of the paddock's entry list.</summary>
public sealed class EntryData
{
    public string MachineName = "";
    public int RaceOrder,
        TotalStatus;
}
