/*
 * Makes a dialog line from an item id: Instantiate places the widget and UpdateView fills in the
 * picture and name, while ChangeInfo puts another item on the same line.
 */
namespace Tavrin.Client.Menu;

/// <summary>An item's line in a dialog: picture and name.</summary>
public sealed class ListSectionDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/ListSectionDialog";

    public sealed class Arg(int item_id, RectTransform? parent)
    {
        public int ItemId { get; set; } = item_id;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Image m_image = null!;

    [SceneData]
    private Label m_text = null!;
    private Arg? m_arg;

    public static ListSectionDialog? Instantiate(Arg arg)
    {
        ListSectionDialog? made = Widget.Make<ListSectionDialog>(TEMPLATE_PATH);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView(arg);
        return made;
    }

    public void ChangeInfo(int item_id)
    {
        if (m_arg is null)
            return;
        // Written into the Arg that the caller passed to Instantiate, so the caller's object shows
        // the new id as well.
        m_arg.ItemId = item_id;
        UpdateView(m_arg);
    }

    private void UpdateView(Arg arg)
    {
        MenuUtility.LoadIconSprite(m_image, arg.ItemId, IconSpriteType.Small);
        // An item without a name gets an empty text, which also clears the name of the item before
        // it.
        m_text.Text = MenuUtility.GetItemName(arg.ItemId) ?? "";
    }
}
