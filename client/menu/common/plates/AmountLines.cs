/*
 * Fills the labels of four kinds of amount line, each made from its own template by a static
 * Instantiate that returns null when the widget can't be made. All of them end in the base class's
 * Show, which writes title, picture and amounts. SpendCoin, ItemPossessionLayout and GetCoin keep
 * their Arg, so a later SetValue needs only amounts and takes the rest from it. PossessionLayout
 * keeps nothing and gets everything anew through ChangeInfo.
 */
namespace Tavrin.Client.Menu;

// Lines of a confirmation: a title, an item's small picture, amounts.

public abstract class AmountLine : Component
{
    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Image? m_image_item;

    [SceneData]
    private Label m_text_value = null!;

    [SceneData]
    private Label? m_text_max;

    /// <summary>
    /// Picture and maximum are optional in a template, so both are checked before use. An item id
    /// of 0 or less hides the picture. The lacks flag colours only the second amount, never the
    /// value itself.
    /// </summary>
    private protected void Show(string title, int item_id, int value, int? max, bool lacks = false)
    {
        m_text_title.Text = TextTable.GetText(title);
        if (m_image_item.IsAlive())
        {
            m_image_item.GameObject.SetActive(item_id > 0);
            MenuUtility.LoadConsumeIconSprite(m_image_item, item_id);
        }
        m_text_value.Text = value.ToCommaString();
        // With a null max the label keeps the text it already has; it is neither cleared nor
        // hidden.
        if (m_text_max.IsAlive() && max is { } other)
            m_text_max.Text = lacks ? MenuUtility.GetColorText(other.ToCommaString(), MenuUtility.WARNING_COLOR) : other.ToCommaString();
    }
}

/// <summary>A cost, and what there is to pay with.</summary>
public sealed class SpendCoin : AmountLine
{
    public const string TEMPLATE_PATH = "Menu/Common/SpendCoinLayout";

    public sealed record Arg(string Title, int ItemId, int Value, int Max, RectTransform? Parent = null);

    private Arg? m_arg;

    public static SpendCoin? Instantiate(Arg arg)
    {
        if (Widget.Make<SpendCoin>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // SetValue does nothing while m_arg is null, so it has to be stored before the first call.
        made.m_arg = arg;
        made.SetValue(arg.Value, arg.Max);
        return made;
    }

    public void SetValue(int value, int max)
    {
        if (m_arg is { } arg)
            Show(arg.Title, arg.ItemId, value, max, lacks: value > max);
    }
}

/// <summary>How much of the room for something is taken.</summary>
public sealed class ItemPossessionLayout : AmountLine
{
    public const string TEMPLATE_PATH = "Menu/Common/ItemPossessionLayout";

    public sealed record Arg(string Title, int Value, int Max, RectTransform? Parent = null);

    private Arg? m_arg;

    public static ItemPossessionLayout? Instantiate(Arg arg)
    {
        if (Widget.Make<ItemPossessionLayout>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.SetValue(arg.Value, arg.Max);
        return made;
    }

    public void SetValue(int value, int max)
    {
        // Unlike a cost, reaching the limit already warns: 50 of 50 is coloured, 49 of 50 isn't.
        // Item id 0 keeps the picture hidden.
        if (m_arg is { } arg)
            Show(arg.Title, item_id: 0, value, max, lacks: value >= max);
    }
}

/// <summary>What the player has before and after.</summary>
public sealed class PossessionLayout : AmountLine
{
    public const string TEMPLATE_PATH = "Menu/Common/PossessionLayout";

    public sealed record Arg(string Title, int ItemId, int Before, int After, RectTransform? Parent = null);

    public static PossessionLayout? Instantiate(Arg arg)
    {
        PossessionLayout? made = Widget.Make<PossessionLayout>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeInfo(arg.Title, arg.ItemId, arg.Before, arg.After);
        return made;
    }

    /// <summary>
    /// The amount after goes where other lines show their maximum, and it is never coloured because
    /// lacks stays false.
    /// </summary>
    public void ChangeInfo(string title, int item_id, int before, int after) => Show(title, item_id, before, after);
}

/// <summary>What the player gets.</summary>
public sealed class GetCoin : AmountLine
{
    public const string TEMPLATE_PATH = "Menu/Common/GetCoinLayout";

    public sealed record Arg(string Title, int ItemId, int Value, RectTransform? Parent = null);

    private Arg? m_arg;

    public static GetCoin? Instantiate(Arg arg)
    {
        if (Widget.Make<GetCoin>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_arg = arg;
        made.SetValue(arg.Value);
        return made;
    }

    public void SetValue(int value)
    {
        if (m_arg is { } arg)
            Show(arg.Title, arg.ItemId, value, max: null);
    }
}
