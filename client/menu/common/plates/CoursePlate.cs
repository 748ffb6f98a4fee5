using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

/// <summary>A course with its picture: to be chosen, or only looked at.</summary>
public sealed class CoursePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/CoursePlate";
    private const int BUTTON = 120006;

    public sealed class Arg(string name, string comment, List<int>? attribute_list, int condition_id, Sprite? image, RectTransform? parent, Action? on_preview)
    {
        public string Name { get; } = name;
        public string Comment { get; } = comment;
        public List<int> AttributeList { get; } = attribute_list ?? [];
        public int ConditionId { get; } = condition_id;
        public Sprite? Image { get; } = image;
        public RectTransform? Parent { get; } = parent;
        public Action? OnPreview { get; } = on_preview;
    }

    [SceneData] private Label m_text_name = null!;
    [SceneData] private Label m_text_comment = null!;
    [SceneData] private RectTransform m_obj_attribute = null!;
    [SceneData] private RectTransform? m_obj_condition;
    [SceneData] private Image m_image = null!;
    [SceneData] private GameObject? m_obj_preview;
    private Arg m_arg = null!;

    public EventList OnSelected { get; } = new();

    public static CoursePlate? Instantiate(Arg arg)
    {
        CoursePlate? made = Widget.Make<CoursePlate>(TEMPLATE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        m_text_name.Text = arg.Name;
        m_text_comment.ShowText(arg.Comment);
        foreach (int attribute in arg.AttributeList.TakeWhile(static id => id != 0)) AttributeLayout.Instantiate(new AttributeLayout.Arg(AttributeLayout.LayoutType.AttributeS, attribute, m_obj_attribute));
        if (arg.ConditionId > 0 && m_obj_condition != null) ConditionLayout.Instantiate(new ConditionLayout.Arg(arg.ConditionId, m_obj_condition, ConditionLayout.LayoutType.ConditionS));
        m_obj_preview.OrNull()?.SetActive(arg.OnPreview is not null);
        SetupSprite(arg.Image);
    }

    public void SetupSprite(Sprite? sprite)
    {
        if (!ReferenceEquals(m_image.Sprite, sprite)) m_image.Sprite.Dispose();
        m_image.Sprite = sprite;
        m_image.GameObject.SetActive(sprite is not null);
    }

    public GameObject? GetButtonObject(int button_id) => button_id == BUTTON ? GameObject : null;
    public void OnClickedButton() => OnSelected.Invoke();
    public void OnClickedButtonPreview() => m_arg.OnPreview?.Invoke();
}
