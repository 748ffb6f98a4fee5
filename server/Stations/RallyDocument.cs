namespace Tavrin.Server.Stations;

/// <summary>A player's stamps of a month.</summary>
public sealed class RallyDocument : Document
{
    public long Month { get; set; }

    /// <summary>In the order in which they were earned; they fill the cards one after the other.</summary>
    public List<Stamp> Stamps { get; set; } = [];

    public int PaidCards { get; set; }

    /// <summary>The own station calls for guests.</summary>
    public bool IsAnnounced { get; set; }
}

public sealed class Stamp
{
    public long StationId { get; set; }
    public string StationName { get; set; } = "";
    public long At { get; set; }
    public bool IsSeen { get; set; }
}
