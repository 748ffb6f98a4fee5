namespace Tavrin.Server;

/// <summary>One unwrapped part with everything that was done to it. Its number is unique on the server: it is also lent out and copied into
/// records.</summary>
public sealed class PartDocument : Document
{
    public int ItemId { get; set; }
    public int Rarity { get; set; }

    /// <summary>Rarity when it was unwrapped.</summary>
    public int BaseRarity { get; set; }

    /// <summary>How often it has evolved.</summary>
    public int Evolution { get; set; }

    /// <summary>The favourite mark, one of the status bits 4 to 4096, or 0.</summary>
    public int Mark { get; set; }

    /// <summary>0 is the part box, otherwise the number of a storage.</summary>
    public int Storage { get; set; }

    /// <summary>How often the limit of its style level was raised.</summary>
    public int OverLimit { get; set; }

    public long Since { get; set; }
    public List<MachineDressUp> DressUp { get; set; } = [];

    /// <summary>Filled slots only. A part has as many slots as its rarity.</summary>
    public List<CustomizeSlot> Customize { get; set; } = [];

    public List<BodySkillSlot> Skills { get; set; } = [];
    public List<AwakeningSkillSlot> Awakening { get; set; } = [];
}
