namespace Tavrin.Client.Menu;

/// <summary>Asks for a longer text and counts what is left of it. Nothing that the player has written is cut for its length.</summary>
[SceneBehaviour]
public sealed class MenuCommentDialog : Component
{
    private const int ARG_COUNT = 10;

    [SceneData] private Label m_text_title = null!;
    [SceneData] private Label m_text_description = null!;
    [SceneData] private Label m_text_caution = null!;
    [SceneData] private InputField m_name_input_field = null!;
    [SceneData] private ButtonEx m_button_ok = null!;
    [SceneData] private GameObject m_obj_cancel = null!;
    [SceneData] private GameObject m_obj_destination = null!;
    [SceneData] private Label m_text_destination = null!;
    private SceneObject m_scene_object = null!;
    private string m_title = "";
    private string? m_caution, m_add_limit_text;
    private Action<string>? m_on_execute;
    private int m_character_limit, m_target_text_line_count;
    private bool m_flag_cancel;
    private Label? m_target_text;

    /// <param name="target_text">The label that will show the text. What runs past its last line is left out while the player is still
    /// writing.</param>
    /// <param name="target_text_line_count">How many lines it may grow to.</param>
    /// <param name="destination">Whom a chat entry answers.</param>
    public static SceneRequest? OpenScene(string title, int character_limit, string? default_comment, string? caution,
        Action<string>? on_execute, bool flag_cancel = true, string? add_limit_text = null,
        Label? target_text = null, int target_text_line_count = 0, string? destination = null) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.CommentDialog, title, character_limit, default_comment, caution, on_execute,
        flag_cancel, add_limit_text, target_text, target_text_line_count, destination);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        string text = "";
        string? destination = null;
        if (arg.Length >= ARG_COUNT)
        {
            (m_title, m_character_limit, text, m_caution, m_on_execute) =
                (arg[0] as string ?? "", arg[1] as int? ?? 0, arg[2] as string ?? "", arg[3] as string, arg[4] as Action<string>);
            (m_flag_cancel, m_add_limit_text, m_target_text, m_target_text_line_count, destination) =
                (arg[5] is true, arg[6] as string, arg[7] as Label, arg[8] as int? ?? 0, arg[9] as string);
        }
        m_name_input_field.MaxLength = 0;
        m_name_input_field.Text = text;
        updateView(text);
        m_obj_destination.SetActive(destination is not null);
        m_text_destination.Text = destination ?? "";
        m_name_input_field.Focus();
    }

    private void updateView(string text)
    {
        int left = m_character_limit - text.Length;
        string count = TextTable.GetText("TEXT_ID_BBS_ENTRY_TEXT_LIMIT_1", left);
        m_text_title.Text = TextTable.GetText(m_title);
        m_text_description.Text = TextTable.GetText("TEXT_ID_NAMING_CHAR_SIZE", m_character_limit)
            + (m_add_limit_text is null ? "" : TextTable.GetText(m_add_limit_text)) + "\n"
            + (left >= 0 ? count : $"<color=red>{count}{TextTable.GetText("TEXT_ID_BBS_ENTRY_TEXT_LIMIT_2")}</color>");
        m_text_caution.GameObject.SetActive(m_caution is not null);
        if (m_caution is not null) m_text_caution.Text = TextTable.GetText(m_caution);
        m_button_ok.IsInteractable = left >= 0;
        m_obj_cancel.SetActive(m_flag_cancel);
    }

    public void OnValueChanged(string text) => updateView(text);

    public void OnEndEdit(string text)
    {
        if (m_character_limit <= 0) return;
        text = TextFilterUtility.Filter(text);
        if (m_target_text != null && m_target_text_line_count > 0)
            text = text[..m_target_text!.CountThatFits(text, m_target_text_line_count)];
        if (m_name_input_field.Text != text) m_name_input_field.Text = text;
        updateView(text);
    }

    public void OnClickedButtonExecute()
    {
        string text = m_name_input_field.Text.Trim();
        if (m_on_execute is null || text.Length > m_character_limit) return; // the count in red says why
        m_on_execute(text);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.CloseSelfScene();
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }
}
