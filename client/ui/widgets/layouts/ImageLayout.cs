/*
 * Shows one sprite, scaled to fit a square of 820 with its proportions kept, and passes taps on to
 * an optional action.
 */
namespace Tavrin.Client.Ui;

/// <summary>One picture that can be tapped.</summary>
public sealed class ImageLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/ImageLayout";

    private const float MOST_WIDTH = 820,
        MOST_HEIGHT = 820;

    public record struct Arg(Transform? Parent, Sprite? Sprite, Action? OnClicked);

    [SceneData]
    private Image m_image = null!;

    [SceneData]
    private Button m_button = null!;

    public static ImageLayout? Instantiate(Arg arg)
    {
        ImageLayout? made = Widget.Make<ImageLayout>(TEMPLATE_PATH, arg.Parent);
        if (made is null)
            return null;
        if (arg.OnClicked is { } clicked)
            made.m_button.Clicked.AddListener(clicked);
        made.m_image.Sprite = arg.Sprite;
        // Sizes of zero are left out because the scale divides by them.
        if (arg.Sprite is { Size: { X: > 0, Y: > 0 } size } && made.m_image.GetComponent<LayoutElement>() is { } place)
        {
            // The smaller ratio makes both sides fit, and small pictures grow too: 410 by 205
            // gives min(2, 4) = 2, thus 820 by 410. Equal minimum, preferred and maximum then pin
            // that size.
            float scale = Math.Min(MOST_WIDTH / size.X, MOST_HEIGHT / size.Y);
            place.Minimum = place.Preferred = place.Maximum = size * scale;
        }
        return made;
    }
}
