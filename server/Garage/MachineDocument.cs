namespace Tavrin.Server;

/// <summary>A machine: which part sits where. Its number is unique on the server and fits into 31 bits.</summary>
public sealed class MachineDocument : Document
{
    /// <summary>Place in the garage, from 0.</summary>
    public int Slot { get; set; }

    public string Name { get; set; } = "";

    /// <summary>
    /// Part by position, in order of the positions. A negative number is the id of an item that only says "nothing here":
    /// no cowl, no wing.
    /// </summary>
    public SortedDictionary<int, long> Positions { get; set; } = [];
}
