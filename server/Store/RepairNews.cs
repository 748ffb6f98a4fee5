namespace Tavrin.Server;

/// <summary>The data was damaged, and a copy of a moment took its place.</summary>
public sealed class RepairDocument : Document
{
    public long At { get; set; }

    /// <summary>0 when there was no copy.</summary>
    public long CopyFrom { get; set; }

    /// <summary>The newest account in the copy. Whoever began later has lost nothing.</summary>
    public long LastUser { get; set; }
}

/// <summary>Tells each player once that something of the last hours may be gone. It comes the way that achievements are
/// announced.</summary>
public sealed class RepairNews(Request request)
{
    private const string Told = "repair.told";

    private readonly RepairDocument? m_repair = request.Server.Repaired;

    public bool IsNew =>
        m_repair is { CopyFrom: > 0 } && request.UserId <= m_repair.LastUser && request.Counters.Used(Told, m_repair.At.ToString()) == 0;

    public MissionToast Tell()
    {
        request.Counters.Use(Told, m_repair!.At.ToString());
        return new MissionToast
        {
            campaignTextId = "TEXT_ID_DATA_REPAIRED_TITLE",
            missionNameTextId = "TEXT_ID_DATA_REPAIRED",
            toastType = MissionToast.News,
        };
    }
}
