/*
 * Holds the names, lane, status total and owner flags of one machine; reading UserDisplayData also
 * writes, since the adjusted value replaces the stored one.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>One machine's line in the paddock.</summary>
public sealed class MachineData
{
    public string MachineName = "",
        RacerName = "",
        RacerClass = "";
    public int LaneNo,
        TotalStatus;
    public bool IsOwn,
        IsNpc;
    private UserDisplayData? m_user_display_data;

    public UserDisplayData UserDisplayData
    {
        get => m_user_display_data = RaceUtility.AdjustUserDisplayData(m_user_display_data, IsNpc);
        set => m_user_display_data = value;
    }
}
