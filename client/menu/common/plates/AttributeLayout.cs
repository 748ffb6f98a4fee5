namespace Tavrin.Client.Menu;

/// <summary>The plate of a part's attribute.</summary>
public sealed class AttributeLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/AttributeLayout",
        TEMPLATE_PATH_LARGE = "Menu/Common/AttributeLayoutL";

    public enum LayoutType
    {
        AttributeS,
        AttributeL,
        Num,
    }

    public sealed record Arg(LayoutType Type, int Index, RectTransform? Parent);

    [SceneData]
    private Image m_image = null!;
    private Action? m_on_click;

    /// <summary>Only a plate that does something takes touches.</summary>
    public Action? OnClickEvent
    {
        get => m_on_click;
        set
        {
            m_on_click = value;
            this.AnswerTaps(value is not null);
        }
    }

    public static AttributeLayout? Instantiate(Arg arg)
    {
        AttributeLayout? made = Widget.Make<AttributeLayout>(
            arg.Type == LayoutType.AttributeL ? TEMPLATE_PATH_LARGE : TEMPLATE_PATH,
            arg.Parent
        );
        made?.ChangeIndex(arg.Index, arg.Type);
        return made;
    }

    /// <summary>What a course asks of machines, in place of what stood there. Without any the row leaves no gap.</summary>
    public static void Show(RectTransform parent, List<int> attributes, LayoutType type = LayoutType.AttributeS)
    {
        parent.GameObject.SetActive(attributes.FirstOrDefault() != 0);
        parent.GameObject.RemoveChildren();
        foreach (int attribute in attributes.TakeWhile(static id => id != 0))
            Instantiate(new Arg(type, attribute, parent));
    }

    /// <param name="type">Kept for callers; the size is that of the template.</param>
    public void ChangeIndex(int index, LayoutType type = LayoutType.AttributeS) => MenuUtility.LoadAttributePlateSprite(m_image, index);

    public void OnIconClickEvent() => m_on_click?.Invoke();
}
