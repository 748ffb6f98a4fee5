namespace Tavrin.Client.Menu;

/// <summary>Asks for one line: a name, or a number of so many digits.</summary>
[SceneBehaviour]
public sealed class MenuNaming : Component
{
    private const int ARG_COUNT = 12;

    [SceneData] private Label m_text_title = null!;
    [SceneData] private Label m_text_description = null!;
    [SceneData] private InputField m_name_input_field = null!;
    [SceneData] private Label m_text_online = null!;
    [SceneData] private GameObject m_obj_cancel = null!;

    private SceneObject m_scene_object = null!;
    private string m_title = "";
    private Action<string>? m_on_execute;
    private Action? m_on_cancel;
    private int m_character_limit;
    private bool m_flag_number, m_flag_cancel, m_flag_confirm_online, m_flag_arrow_zero_length, m_is_direct_title, m_is_fixed_size;
    private string? m_add_limit_text;

    public static SceneRequest? OpenScene(string title, int character_limit, string default_name, Action<string>? on_execute,
        bool flag_number = false, bool flag_cancel = true,
        bool flag_confirm_online = false, string? add_limit_text = null, bool flag_arrow_zero_length = false, bool is_direct_title = false,
        bool is_fixed_size = false, Action? on_cancel = null) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.Naming, title, character_limit, default_name, on_execute, flag_number,
        flag_cancel, flag_confirm_online, add_limit_text,
            flag_arrow_zero_length, is_direct_title, is_fixed_size, on_cancel);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        string text = "";
        if (arg.Length >= ARG_COUNT)
        {
            (m_title, m_character_limit, text, m_on_execute) =
                (arg[0] as string ?? "", arg[1] as int? ?? 0, arg[2] as string ?? "", arg[3] as Action<string>);
            (m_flag_number, m_flag_cancel, m_flag_confirm_online, m_add_limit_text) =
                (arg[4] is true, arg[5] is true, arg[6] is true, arg[7] as string);
            (m_flag_arrow_zero_length, m_is_direct_title, m_is_fixed_size, m_on_cancel) =
                (arg[8] is true, arg[9] is true, arg[10] is true, arg[11] as Action);
        }
        m_name_input_field.MaxLength = Math.Max(0, m_character_limit);
        m_name_input_field.Submitted.AddListener(OnEndEdit);
        m_name_input_field.Entered.AddListener(OnClickedButtonExecute);
        updateView(text);
        m_name_input_field.Focus();
    }

    private void updateView(string text)
    {
        string what = TextTable.GetText(m_title);
        if (m_flag_number)
        {
            m_name_input_field.Kind = InputKind.Number;
            if (text.Length > 0) text = (long.TryParse(text, out long number) ? number : 0).ToString("D" + m_character_limit);
        }
        m_text_title.Text = m_flag_number || m_is_direct_title ? what : TextTable.GetText("TEXT_ID_NAMING_TITLE", what);
        m_text_description.Text = TextTable.GetText("TEXT_ID_NAMING_CHAR_SIZE" + (m_flag_number ? "_DIGIT" : m_is_fixed_size ? "_FIX" : ""),
            m_character_limit) + TextTable.GetText(m_add_limit_text);
        m_text_online.GameObject.SetActive(m_flag_confirm_online);
        if (m_flag_confirm_online) m_text_online.Text = TextTable.GetText("TEXT_ID_INPUT_TEXT_CAUTION_ONLINE", what);
        m_name_input_field.Text = text;
        m_obj_cancel.SetActive(m_flag_cancel);
    }

    private void OnEndEdit(string text)
    {
        if (m_character_limit < 1) return;
        text = TextFilterUtility.Filter(text);
        updateView(text.Length <= m_character_limit ? text : text[..m_character_limit]);
    }

    public void OnClickedButtonExecute()
    {
        if (m_on_execute is null) return;
        string text = m_name_input_field.Text.Trim();
        if (text.Length > m_character_limit || text.Length == 0 && !m_flag_arrow_zero_length || m_is_fixed_size
            && text.Length != m_character_limit)
        {
            MenuUtility.InstantiateMessageBoxOk(m_flag_number || m_is_fixed_size ? "TEXT_ID_ID_ERROR" : "TEXT_ID_NAMING_ERROR",
                flag_error_se: true);
            return;
        }
        m_on_execute(text);
        m_scene_object.CloseSelfScene();
    }

    public void OnClickedButtonClose()
    {
        m_on_cancel?.Invoke();
        m_scene_object.CloseSelfScene();
    }
}
