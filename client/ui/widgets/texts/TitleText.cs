/*
 * Makes a heading from a template: Instantiate picks the template by type, keeps the argument,
 * places the heading below the parent and then writes the text into its label. The result is null
 * when no widget was made, so callers must check it.
 */
namespace Tavrin.Client.Ui;

/// <summary>A heading for dialogs and lists.</summary>
public sealed class TitleText : Component
{
    public enum TitleType
    {
        TitleL,
        TitleS,
        Num,
    }

    public const string TEMPLATE_PATH_L = "Menu/Common/TitleTextL",
        TEMPLATE_PATH_S = "Menu/Common/TitleTextS";

    public sealed class Arg(TitleType title_type, string text, RectTransform? parent = null)
    {
        public TitleType TitleType { get; set; } = title_type;
        public string Text { get; set; } = text;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text = null!;
    private Arg? m_arg;

    public static TitleText? Instantiate(Arg arg)
    {
        // Num has no template of its own and gets the large one.
        TitleText? made = Widget.Make<TitleText>(arg.TitleType == TitleType.TitleS ? TEMPLATE_PATH_S : TEMPLATE_PATH_L);
        if (made is null)
            return null;
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        if (made.m_text.IsAlive())
            made.m_text.Text = arg.Text;
        return made;
    }
}
