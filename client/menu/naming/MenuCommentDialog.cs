/*
 * Lets the player edit a text under a character limit and hands the result to a callback.
 * OpenScene packs its parameters into one Opening, which OnInitializeEnd reads back and the other
 * methods use as m_given. Each change goes through updateView, which recounts and switches the OK
 * button. The end of an edit filters the text, and OnClickedButtonExecute checks length and
 * refused signs once more before it calls back and closes.
 */
namespace Tavrin.Client.Menu;

/// <summary>Asks for a longer text and counts what is left of it. Nothing that the player has written is cut for its length.</summary>
[SceneBehaviour]
public sealed class MenuCommentDialog : Component
{
    /// <summary>
    /// The upper bound for the field's height. The height found at the start must not exceed it,
    /// because Math.Clamp throws when its minimum is above its maximum.
    /// </summary>
    private const float MOST_HEIGHT = 1000;

    private sealed record Opening
    {
        public string Title { get; init; } = "";
        public string Text { get; init; } = "";
        /// <summary>
        /// Compared with string.Length, which counts UTF-16 units, so a character outside the basic
        /// plane, such as many emoji, takes two.
        /// </summary>
        public int Limit { get; init; }
        public string? LimitText { get; init; }
        public string? Caution { get; init; }
        public bool HasCancel { get; init; }

        /// <summary>The label that will show the text. What runs past its last line is left out while the player writes.</summary>
        public Label? Target { get; init; }

        /// <summary>How many lines it may grow to.</summary>
        public int TargetLines { get; init; }

        /// <summary>Whom a chat entry answers.</summary>
        public string? Destination { get; init; }
        public Action<string>? OnExecute { get; init; }
    }

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_description = null!;

    [SceneData]
    private Label m_text_caution = null!;

    [SceneData]
    private InputField m_name_input_field = null!;

    [SceneData]
    private ButtonEx m_button_ok = null!;

    [SceneData]
    private GameObject m_obj_cancel = null!;

    [SceneData]
    private GameObject m_obj_destination = null!;

    [SceneData]
    private Label m_text_destination = null!;
    private SceneObject m_scene_object = null!;
    private Opening m_given = new();
    private float m_least_height;

    public static SceneRequest? OpenScene(
        string title,
        int character_limit,
        string? default_comment,
        string? caution,
        Action<string>? on_execute,
        bool flag_cancel = true,
        string? add_limit_text = null,
        Label? target_text = null,
        int target_text_line_count = 0,
        string? destination = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.CommentDialog,
                new Opening
                {
                    Title = title,
                    Text = default_comment ?? "",
                    Limit = character_limit,
                    LimitText = add_limit_text,
                    Caution = caution,
                    HasCancel = flag_cancel,
                    Target = target_text,
                    TargetLines = target_text_line_count,
                    Destination = destination,
                    OnExecute = on_execute,
                }
            );

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        (m_scene_object, m_given) = (scene_obj, arg.Read<Opening>());
        // The limit isn't set on the field: the text may run past it, and updateView then shows
        // the excess and locks OK.
        m_name_input_field.MaxLength = 0;
        m_name_input_field.Takes = TextFilterUtility.IsDisplayable;
        m_name_input_field.Text = m_given.Text;
        updateView(m_given.Text);
        m_obj_destination.SetActive(m_given.Destination is not null);
        m_text_destination.Text = m_given.Destination ?? "";
        KeyboardTurn.Give(m_name_input_field);
    }

    private void updateView(string text)
    {
        // Negative when the text is too long. With a limit of 100, a text of 104 gives -4, a red
        // count and no OK; exactly 100 gives 0 and is still accepted.
        int left = m_given.Limit - text.Length;
        string count = TextTable.GetText("TEXT_ID_BBS_ENTRY_TEXT_LIMIT_1", left);
        m_text_title.Text = TextTable.GetText(m_given.Title);
        m_text_description.Text =
            TextTable.GetText("TEXT_ID_NAMING_CHAR_SIZE", m_given.Limit)
            + (m_given.LimitText is null ? "" : TextTable.GetText(m_given.LimitText))
            + "\n"
            + (left >= 0 ? count : $"<color=red>{count}{TextTable.GetText("TEXT_ID_BBS_ENTRY_TEXT_LIMIT_2")}</color>");
        m_text_caution.GameObject.SetActive(m_given.Caution is not null);
        if (m_given.Caution is not null)
            m_text_caution.Text = TextTable.GetText(m_given.Caution);
        m_button_ok.IsInteractable = left >= 0;
        m_obj_cancel.SetActive(m_given.HasCancel);
    }

    /// <summary>The field grows with what is written.</summary>
    protected override void OnLateUpdate()
    {
        if (
            m_name_input_field is not { RectTransform: { } field, Label: { RectTransform: { } lines } text }
            || m_name_input_field.GetComponent<LayoutElement>() is not { } place
        )
            return;
        // Zero stands for not measured yet. The height must be read before the first change below,
        // since it becomes the least height from then on.
        if (m_least_height == 0)
            m_least_height = place.Preferred.Y;
        // What the field has beyond its text area is added to the height of the lines. Three lines
        // of 40 with 20 around them give 140; thirty lines would give 1220 and are held at 1000.
        float around = field.Rect.Height - lines.Rect.Height,
            height = Math.Clamp(text.LineCount * text.MeasureText("X").Y + around, m_least_height, MOST_HEIGHT);
        // Differences under one unit are ignored, so the layout isn't marked again on each frame.
        if (Math.Abs(place.Preferred.Y - height) < 1)
            return;
        place.Preferred.Y = height;
        place.MarkForLayout();
    }

    public void OnValueChanged(string text) => updateView(text);

    public void OnEndEdit(string text)
    {
        // Without a positive limit the text stays as written, neither filtered nor fitted.
        if (m_given.Limit <= 0)
            return;
        text = TextFilterUtility.FilterTalk(text);
        // Fitted after filtering, because the filter can change what has to fit. Only the part
        // that fits the target's lines is kept, and only if both a label and a line count were
        // given.
        if (m_given.Target != null && m_given.TargetLines > 0)
            text = text[..m_given.Target!.CountThatFits(text, m_given.TargetLines)];
        if (m_name_input_field.Text != text)
            m_name_input_field.Text = text;
        updateView(text);
    }

    public void OnClickedButtonExecute()
    {
        // Spaces at both ends are dropped before the check, so the callback gets the trimmed text.
        // An empty text isn't held back by the length test.
        string text = m_name_input_field.Text.Trim();
        if (m_given.OnExecute is null || text.Length > m_given.Limit)
            return; // the count in red says why
        // The dialog stays open with the text in place, and the field gets the focus back through
        // the message box's callback.
        if (TextFilterUtility.RefusedInTalk(text) is { Length: > 0 } signs)
        {
            MenuUtility.InstantiateMessageBoxOk(
                TextTable.GetText("TEXT_ID_UI_NAMING_SIGNS", signs),
                m_name_input_field.Focus,
                flag_error_se: true
            );
            return;
        }
        // Called before the scene closes, so the dialog still exists while the callback runs.
        m_given.OnExecute(text);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.CloseSelfScene();
    }

    /// <summary>
    /// Leaves without calling OnExecute, so the caller isn't told and the edited text is dropped.
    /// </summary>
    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }
}
