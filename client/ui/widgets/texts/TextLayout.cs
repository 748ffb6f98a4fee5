/*
 * Puts a line of text into a dialog, from one of three templates chosen by the Arg. Instantiate
 * and ChangeInfo both lead through SetArg for the first Arg; later changes write into that Arg and
 * call UpdateView, which brings text, colour and name animation to the label.
 */
namespace Tavrin.Client.Ui;

/// <summary>A line of text for dialogs.</summary>
public sealed class TextLayout : Component
{
    public const string TEMPLATE_PATH_LEFT = "Menu/Common/TextLeft",
        TEMPLATE_PATH_CENTER = "Menu/Common/TextCenter",
        TEMPLATE_PATH_NAME_ANIMATION = "Menu/Common/TextName";

    public sealed class Arg(
        string? text,
        bool flag_center = false,
        RectTransform? parent = null,
        string color_code = "",
        bool flag_name_animation = false
    )
    {
        public string? Text { get; set; } = text;
        public bool FlagCenter { get; set; } = flag_center;
        public RectTransform? Parent { get; set; } = parent;

        /// <summary># with six or eight digits, or a name; applied once.</summary>
        public string ColorCode { get; set; } = color_code;
        public bool FlagNameAnimation { get; set; } = flag_name_animation;
    }

    [SceneData]
    private Label m_text = null!;
    private Arg? m_arg;

    public static TextLayout? Instantiate(Arg arg)
    {
        // The name animation wins over centring when both are set.
        TextLayout? made = Widget.Make<TextLayout>(
            arg.FlagNameAnimation ? TEMPLATE_PATH_NAME_ANIMATION
            : arg.FlagCenter ? TEMPLATE_PATH_CENTER
            : TEMPLATE_PATH_LEFT
        );
        made?.SetArg(arg);
        return made;
    }

    /// <summary>
    /// Does nothing until an Arg has been set by Instantiate or ChangeInfo.
    /// </summary>
    public void ChangeText(string? text)
    {
        if (m_arg is null)
            return;
        m_arg.Text = text;
        UpdateView();
    }

    public void ChangeInfo(string? text, bool flag_center, string color_code, bool flag_name_animation)
    {
        if (m_arg is null)
        {
            SetArg(new Arg(text, flag_center, Transform.Parent as RectTransform, color_code, flag_name_animation));
            return;
        }
        m_arg.Text = text;
        // Only stored: the template was chosen when the line was made, so this doesn't move a line
        // that exists.
        m_arg.FlagCenter = flag_center;
        m_arg.ColorCode = color_code;
        m_arg.FlagNameAnimation = flag_name_animation;
        UpdateView();
    }

    private void SetArg(Arg arg)
    {
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        UpdateView();
    }

    private void UpdateView()
    {
        if (m_arg is null || !m_text.IsAlive())
            return;
        // Only an empty string hides the label; null leaves it active with no text.
        m_text.GameObject.SetActive(m_arg.Text != "");
        m_text.Text = m_arg.Text ?? "";
        if (m_arg.ColorCode.Length > 0)
        {
            if (Color.TryParseName(m_arg.ColorCode, out Color color))
                m_text.Color = color;
            // Emptied even if the name couldn't be read, so that a later ChangeText doesn't
            // overwrite a colour set on the label in the meantime.
            m_arg.ColorCode = "";
        }
        // Comes after the text is set, so that the parent's TextName updates with the new one.
        if (m_arg.FlagNameAnimation)
            m_text.Transform.Parent?.GetComponent<TextName>()?.UpdateView();
    }
}
