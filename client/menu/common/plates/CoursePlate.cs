/*
 * Shows a course's name, comment, attributes and picture from one Arg that the plate keeps for its
 * whole life. Instantiate hides the keys, stores the Arg and draws; ChangeCourse and SetupSprite
 * write into that Arg and draw again through updateView. Selection and preview taps go to the
 * calls held in the Arg. The picture is disposed when SetupSprite replaces it or when the plate is
 * destroyed.
 */
namespace Tavrin.Client.Menu;

/// <summary>A course with its picture: to be chosen, or with keys for what its owner does with it. It owns its picture.</summary>
public sealed partial class CoursePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/CoursePlate";
    private const int BUTTON = 120006;

    public sealed class Arg(
        string name,
        string comment,
        List<int>? attribute_list,
        int condition_id,
        Sprite? image,
        RectTransform? parent,
        Action? on_preview = null
    )
    {
        public string Name { get; set; } = name;
        public string Comment { get; set; } = comment;
        public List<int> AttributeList { get; set; } = attribute_list ?? [];
        public int ConditionId { get; set; } = condition_id;
        public Sprite? Image { get; set; } = image;
        public RectTransform? Parent { get; set; } = parent;
        public Action? OnCoursePreview { get; set; } = on_preview;
        /// <summary>
        /// Belongs to the Arg, so a listener can be added before the plate exists, or later through
        /// the plate's OnSelected.
        /// </summary>
        public EventList OnSelected { get; } = new();
    }

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_comment = null!;

    [SceneData]
    private RectTransform m_obj_attribute = null!;

    [SceneData]
    private Image m_image = null!;

    [SceneData]
    private ButtonEx m_button_course_preview = null!;

    [SceneData]
    private ButtonEx m_button_favorite = null!;

    [SceneData]
    private ButtonEx m_button_is_favorite = null!;
    /// <summary>
    /// Null until Instantiate stores it, and most members use it unchecked; OnDestroyed allows for
    /// a plate that never got one.
    /// </summary>
    private Arg m_arg = null!;

    public EventList OnSelected => m_arg.OnSelected;
    public string CourseName => m_arg.Name;

    public static CoursePlate? Instantiate(Arg arg)
    {
        CoursePlate? made = Widget.Make<CoursePlate>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        made.HideKeys();
        made.m_arg = arg;
        made.updateView();
        return made;
    }

    private void updateView()
    {
        m_text_name.Text = m_arg.Name;
        m_text_comment.ShowText(m_arg.Comment);
        // An empty list, or one that starts with 0, hides the whole row.
        AttributeLayout.Show(m_obj_attribute, m_arg.AttributeList);
        m_image.Sprite = m_arg.Image;
        m_image.GameObject.SetActive(m_arg.Image is not null);
        KeepColors();
        // The preview button appears when there is an action but can be pressed only when there is
        // a picture too. While a picture is still missing the button is visible and inert, until
        // SetupSprite brings one.
        m_button_course_preview.GameObject.SetActive(m_arg.OnCoursePreview is not null);
        m_button_course_preview.IsInteractable = m_arg.Image is not null;
    }

    /// <summary>Shows another course. Who gave the picture before looks after it.</summary>
    public void ChangeCourse(
        string name,
        string comment,
        List<int>? attributes,
        int condition_id,
        Sprite? image,
        Action? on_selected,
        Action? on_preview
    )
    {
        m_arg.Name = name;
        m_arg.Comment = comment;
        m_arg.AttributeList = attributes ?? [];
        m_arg.ConditionId = condition_id;
        m_arg.Image = image;
        m_arg.OnCoursePreview = on_preview;
        // The Arg and its event list stay the same objects, so an OnSelected obtained earlier
        // still refers to this plate.
        m_arg.OnSelected.SetListener(on_selected);
        updateView();
    }

    public void SetupSprite(Sprite? sprite)
    {
        // Giving the same picture again must not dispose it, as it is about to be shown.
        if (!ReferenceEquals(m_arg.Image, sprite))
            m_arg.Image.Dispose();
        m_arg.Image = sprite;
        updateView();
    }

    protected override void OnDestroyed()
    {
        if (m_arg is null)
            return;
        m_arg.Image.Dispose();
        // Cleared so that the Arg, which its maker may still hold, doesn't point to a disposed
        // picture.
        m_arg.Image = null;
    }

    /// <summary>A star beside the course keeps it among the favourites; there it is lit.</summary>
    public void OfferFavorite(bool is_favorite, Action on_favorite)
    {
        // Two buttons stand for the two states and just one is visible. Only the visible one gets
        // the listener, so after the state changes this has to be called again with the new value.
        m_button_favorite.GameObject.SetActive(!is_favorite);
        m_button_is_favorite.GameObject.SetActive(is_favorite);
        (is_favorite ? m_button_is_favorite : m_button_favorite).Clicked.SetListener(on_favorite);
    }

    /// <summary>
    /// Only the one known id yields the plate's object; any other gives null.
    /// </summary>
    public GameObject? GetButtonObject(int button_id) => button_id == BUTTON ? GameObject : null;

    public void OnClickedButton() => m_arg.OnSelected.Invoke();

    public void OnClickedButtonCoursePreview() => m_arg.OnCoursePreview?.Invoke();
}
