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

    public sealed class Arg(
        int sort_key,
        SortKeyType sort_key_type,
        bool flag_name,
        MenuUtility.ItemIconType icon_type,
        List<IconInfo>? info_list,
        string text_button,
        bool flag_center,
        RectTransform? parent,
        Action<long, int, GameObject>? on_click_icon = null,
        string title_text = "",
        int body_skill_id = -1,
        bool flag_parts_name = false,
        bool flag_no_equip = false,
        Action<MenuUtility.ItemInfo>? on_hold_icon = null,
        StyleMaster? style = null,
        int combo_match_count = -1
    )
    {
        /// <summary>Below 0 there is none, and the heading is <see cref="TitleText"/>.</summary>
        public int SortKey { get; set; } = sort_key;
        public SortKeyType SortKeyType { get; set; } = sort_key_type;
        public bool FlagName { get; set; } = flag_name;
        public MenuUtility.ItemIconType IconType { get; set; } = icon_type;
        public List<IconInfo> InfoList { get; set; } = [.. info_list ?? []];
        public string TextButton { get; set; } = text_button;
        public bool FlagCenter { get; set; } = flag_center;
        public RectTransform? Parent { get; set; } = parent;

        /// <summary>Instance id or item id, rarity, the icon.</summary>
        public Action<long, int, GameObject>? OnClickIcon { get; set; } = on_click_icon;
        public string TitleText { get; set; } = title_text;
        public int BodySkillId { get; set; } = body_skill_id;
        public bool FlagPartsName { get; set; } = flag_parts_name;
        public bool FlagNoEquip { get; set; } = flag_no_equip;
        public EventList OnButton { get; } = new();
        public Action<MenuUtility.ItemInfo>? OnHoldIcon { get; set; } = on_hold_icon;

        /// <summary>The style whose combinations the line tells.</summary>
        public StyleMaster? Style { get; set; } = style;

        /// <summary>Parts on the machine that count; below 0 nobody has counted.</summary>
        public int ComboMatchCount { get; set; } = combo_match_count;
    }
}
