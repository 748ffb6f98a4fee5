/*
 * Small building blocks for status panels: a heading, a description, a group name and a count of
 * customize slots. They follow one pattern: a static Instantiate makes the widget, returns null if
 * that fails, and fills it through ChangeInfo. ChangeInfo is public, so a row already on screen
 * can be given other content without being made again.
 */
namespace Tavrin.Client.Menu;

// Rows of text on status panels.

/// <summary>A heading.</summary>
public sealed class MenuStatusIndex : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusIndex";

    [SceneData]
    private TextTableText m_text = null!;

    public static MenuStatusIndex? Instantiate(string text, RectTransform? parent = null)
    {
        MenuStatusIndex? made = Widget.Make<MenuStatusIndex>(TEMPLATE_PATH, parent);
        made?.ChangeInfo(text);
        return made;
    }

    public void ChangeInfo(string text)
    {
        m_text.text = text;
    }
}

/// <summary>What an item is, or what a piece of course asks of a machine.</summary>
public sealed class MenuStatusDescription : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusDescription";

    public enum TextType
    {
        ItemDescription,
        SectionAdvice,
    }

    public sealed record Arg(TextType TextType, int ItemId, RectTransform? Parent);

    [SceneData]
    private Label m_text = null!;
    /// <summary>
    /// Set once by Instantiate; ChangeInfo takes only an id, so a description keeps its kind for
    /// later items.
    /// </summary>
    private TextType m_type;

    public static MenuStatusDescription? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuStatusDescription>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Has to precede ChangeInfo, which chooses the text by it; otherwise the first text would
        // be an item description whatever was asked for.
        made.m_type = arg.TextType;
        made.ChangeInfo(arg.ItemId);
        return made;
    }

    public void ChangeInfo(int item_id)
    {
        // The id is converted first, so both kinds of text are looked up by the parts id, not by
        // that of an unopened one.
        int id = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item_id);
        // The key is the prefix plus the number: id 1203 looks up TEXT_ID_ITEM_DESCRIPTION_1203.
        m_text.Text =
            m_type == TextType.ItemDescription ? TextTable.GetText("TEXT_ID_ITEM_DESCRIPTION_" + id) : MenuUtility.GetTextSectionAdvice(id);
    }
}

/// <summary>The group of parts that can pass customizing on to each other, or that share awakening skills.</summary>
public sealed class MenuStatusTransplantPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusTransplantPlate";

    /// <summary>
    /// Only Transplant and Awakening have texts; Num, Invalid and other values blank both labels.
    /// </summary>
    public enum GropuType
    {
        Transplant,
        Awakening,
        Num,
        Invalid = -1,
    }

    public sealed record Arg(GropuType GropuType, int ItemId, RectTransform? Parent = null);

    [SceneData]
    private TextTableText m_text_type = null!;

    [SceneData]
    private TextTableText m_text_name = null!;

    public static MenuStatusTransplantPlate? Instantiate(Arg arg)
    {
        MenuStatusTransplantPlate? made = Widget.Make<MenuStatusTransplantPlate>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.GropuType, arg.ItemId);
        return made;
    }

    public void ChangeInfo(GropuType type, int item_id)
    {
        m_text_type.text = type switch
        {
            GropuType.Transplant => "TEXT_ID_TRANSPLANTE_GROUP",
            GropuType.Awakening => "TEXT_ID_AWAKENING_GROUP",
            _ => "",
        };
        // Goes in two steps, from the item to its group and from the group to the name, with
        // separate lookups for each type.
        m_text_name.text = type switch
        {
            GropuType.Transplant => MenuUtility.GetTransplantGroupName(MenuUtility.GetPartsTransplantGroup(item_id)),
            GropuType.Awakening => MenuUtility.GetAwakeningGroupName(MenuUtility.GetAwakeningGroup(item_id)),
            _ => "",
        };
    }
}

/// <summary>How many of a part's customize slots are used, and how far.</summary>
public sealed class MenuStatusUpgradeSlot : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusUpgradeSlot";

    public sealed record Arg(int SlotMax, List<Protocol.Records.CustomizeSlot>? CustomizeSlotList, RectTransform? Parent = null);

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private RectTransform m_obj_upgrade_accuracy = null!;
    /// <summary>
    /// Null until the first ChangeInfo, then kept, so that later calls change it instead of
    /// stacking another under the same holder.
    /// </summary>
    private MenuUpgradeAccuracy? m_accuracy;

    public static MenuStatusUpgradeSlot? Instantiate(Arg arg)
    {
        MenuStatusUpgradeSlot? made = Widget.Make<MenuStatusUpgradeSlot>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.SlotMax, arg.CustomizeSlotList);
        return made;
    }

    public void ChangeInfo(int slot_max, List<Protocol.Records.CustomizeSlot>? slots)
    {
        // A missing list counts as no slots used: null with a maximum of 4 reads "0 / 4", two
        // entries read "2 / 4".
        m_text_count.Text = $"{slots?.Count ?? 0} / {slot_max}";
        m_text_title.Text = TextTable.GetText("TEXT_ID_CUSTOMIZE_SLOT");
        int level = MenuUtility.GetUpgradeLevel(slots);
        // At level 0 the holder is hidden, which hides the accuracy display inside it, though that
        // is still made or updated below.
        m_obj_upgrade_accuracy.GameObject.SetActive(level > 0);
        if (m_accuracy is not null)
            m_accuracy.ChangeInfo(level);
        else
            m_accuracy = MenuUpgradeAccuracy.Instantiate(new MenuUpgradeAccuracy.Arg(level, m_obj_upgrade_accuracy));
    }
}
