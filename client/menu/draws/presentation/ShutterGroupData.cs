namespace Tavrin.Client.Menu;

/// <summary>The lid of one kind of item.</summary>
[SceneData]
public sealed class ShutterData
{
    public byte Rarity;
    public byte Pickup;
    public byte ID;
}

[SceneData]
public sealed class SubShutterData
{
    public ShutterData Data = new();

    /// <summary>Percent among those for the same kind of item.</summary>
    public byte Ratio;
}

/// <summary>The lids that a film promises: the best for one item, the others by chance.</summary>
[SceneData]
public sealed class ShutterGroupData
{
    public ShutterData Data = new();
    public byte ID;
    public List<SubShutterData> SubShutters = [];

    public byte GetSubShutter(byte rarity, byte pickup) => GetSubShutter(rarity, pickup, MathUtility.Random.Next(100));

    internal byte GetSubShutter(byte rarity, byte pickup, int roll)
    {
        byte kind = Math.Min(rarity, SubShutters.Max(static sub => sub.Data.Rarity));
        foreach (SubShutterData sub in SubShutters.Where(sub => sub.Data.Rarity == kind && sub.Data.Pickup == pickup))
        {
            if (sub.Ratio > roll)
                return sub.Data.ID;
            roll -= sub.Ratio;
        }
        return SubShutters[0].Data.ID;
    }

    /// <summary>One lid an item: the first that deserves it gets the main one.</summary>
    public void Assign(IReadOnlyList<(int Rarity, byte Pickup)> items, List<int> shutters)
    {
        int main = -1;
        for (int i = 0; i < items.Count && main < 0; i++)
            if (items[i].Rarity >= Data.Rarity && items[i].Pickup == Data.Pickup)
                main = i;
        for (int i = 0; i < items.Count; i++)
            shutters[i] = i == main ? Data.ID : GetSubShutter((byte)items[i].Rarity, items[i].Pickup);
    }
}
