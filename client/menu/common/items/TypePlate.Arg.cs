using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

public sealed partial class TypePlate
{
    /// <summary>What the key of a sorted group is: it decides how the heading reads.</summary>
    public enum SortKeyType
    {
        SortCategory,
        YyMmDd,
        SkillId,
        TransplantGroup,
        AwakeningExp,
        Num,
        Invalid = -1,
    }

    /// <summary>One icon of the line.</summary>
    public record struct IconInfo(
        long instance_id,
        int item_id,
        int rarity,
        int pit,
        int upgrade,
        bool flag_check,
        bool flag_non_active,
        string text,
        int awakened_rank,
        IconParts.BanType ban,
        bool is_require = false
    );

    /// <summary>A row. What isn't given stays away.</summary>
    public sealed class Arg
    {
        /// <summary>Below 0 there is none, and the heading is <see cref="TitleText"/>.</summary>
        public int SortKey { get; init; } = -1;
        public SortKeyType SortKeyType { get; init; } = SortKeyType.Invalid;
        public bool FlagName { get; set; }
        public MenuUtility.ItemIconType IconType { get; init; } = MenuUtility.ItemIconType.Text;
        public List<IconInfo> InfoList { get; set; } = [];
        public string TextButton { get; init; } = "";
        public bool FlagCenter { get; init; }
        public RectTransform? Parent { get; init; }

        /// <summary>Instance id or item id, rarity, the icon.</summary>
        public Action<long, int, GameObject>? OnClickIcon { get; set; }
        public string TitleText { get; init; } = "";
        public int BodySkillId { get; init; } = -1;
        public bool FlagPartsName { get; init; }
        public bool FlagNoEquip { get; init; }
        public EventList OnButton { get; } = new();
        public Action<MenuUtility.ItemInfo>? OnHoldIcon { get; init; }

        /// <summary>The style whose combinations the line tells.</summary>
        public StyleMaster? Style { get; init; }

        /// <summary>Parts on the machine that count; below 0 nobody has counted.</summary>
        public int ComboMatchCount { get; init; } = -1;
    }
}
