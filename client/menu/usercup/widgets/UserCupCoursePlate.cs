/*
 * Shows a course's name and picture and passes taps on to the actions in its Arg. SetArg fills in
 * the name and the tap behaviour and can be called again. The picture comes separately through
 * SetupSprite, and from then on the plate disposes of it when it is replaced or the plate is
 * destroyed.
 */
namespace Tavrin.Client.Menu;

/// <summary>A course with its picture, which it owns.</summary>
public sealed class UserCupCoursePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupCoursePlate";

    /// <param name="OnSelected">Without it the plate only shows.</param>
    public sealed record Arg(string Name, RectTransform? Parent, Action? OnSelected, Action? OnPreview);

    [SceneData]
    private Label m_name_text = null!;

    [SceneData]
    private Image m_image = null!;

    /// <summary>Has its size also while there is no picture.</summary>
    [SceneData]
    private RectTransform m_image_frame = null!;

    [SceneData]
    private GameObject? m_obj_select;
    private Arg? m_arg;

    public Sprite? Image { get; private set; }
    /// <summary>
    /// The cast cuts off fractions: a width of 127.9 gives 127.
    /// </summary>
    public int ImageSizeX => (int)m_image_frame.Rect.Width;
    public int ImageSizeY => (int)m_image_frame.Rect.Height;

    public static UserCupCoursePlate? Instantiate(Arg arg)
    {
        UserCupCoursePlate? made = Widget.Make<UserCupCoursePlate>(TEMPLATE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        m_name_text.Text = arg.Name;
        m_obj_select.OrNull()?.SetActive(arg.OnSelected is not null);
        this.AnswerTaps(arg.OnSelected is not null);
    }

    /// <summary>
    /// Takes over the picture and disposes of the former one, so the caller must not pass one that
    /// others still own. Null hides the image.
    /// </summary>
    public void SetupSprite(Sprite? picture)
    {
        Image.Dispose();
        m_image.Sprite = Image = picture;
        m_image.GameObject.SetActive(picture is not null);
    }

    protected override void OnDestroyed() => Image.Dispose();

    public void OnClickedButton() => m_arg?.OnSelected?.Invoke();

    public void OnClickedPreview() => m_arg?.OnPreview?.Invoke();
}
