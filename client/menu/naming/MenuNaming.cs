/*
 * Asks for one line of text in a scene of its own and hands the confirmed result to a callback.
 * OpenScene packs its parameters into an Opening, which OnInitializeEnd reads back and keeps in
 * m_given for all later steps. Submitted leads to OnEndEdit, which tidies the text and redraws
 * through updateView. Entered and the confirm handler both lead to OnClickedButtonExecute, which
 * checks the text once more: it either shows a message and goes back to the field, or calls
 * OnExecute and closes.
 */
namespace Tavrin.Client.Menu;

/// <summary>Asks for one line: a name, or a number of so many digits.</summary>
[SceneBehaviour]
public sealed class MenuNaming : Component
{
    private sealed record Opening
    {
        /// <summary>
        /// A key of the text table, not the words themselves: updateView looks it up.
        /// </summary>
        public string Title { get; init; } = "";

        /// <summary>The title is a sentence of its own, not what is named.</summary>
        public bool IsDirectTitle { get; init; }
        public string Text { get; init; } = "";
        public int Limit { get; init; }

        /// <summary>Exactly as long as the limit.</summary>
        public bool IsFixedSize { get; init; }
        public bool IsNumber { get; init; }
        public bool AllowsNothing { get; init; }
        public bool HasCancel { get; init; }

        /// <summary>Reminds the player that others will read it.</summary>
        public bool IsPublic { get; init; }
        /// <summary>
        /// Also a key. Its text is set right behind the description of the limit.
        /// </summary>
        public string? LimitText { get; init; }
        public Action<string>? OnExecute { get; init; }
        public Action? OnCancel { get; init; }
    }

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_description = null!;

    [SceneData]
    private InputField m_name_input_field = null!;

    [SceneData]
    private Label m_text_online = null!;

    [SceneData]
    private GameObject m_obj_cancel = null!;

    private SceneObject m_scene_object = null!;
    private Opening m_given = new();

    /// <summary>
    /// Gives null and opens nothing when no scene is active.
    /// </summary>
    public static SceneRequest? OpenScene(
        string title,
        int character_limit,
        string default_name,
        Action<string>? on_execute,
        bool flag_number = false,
        bool flag_cancel = true,
        bool flag_confirm_online = false,
        string? add_limit_text = null,
        bool flag_arrow_zero_length = false,
        bool is_direct_title = false,
        bool is_fixed_size = false,
        Action? on_cancel = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(
                SceneID.Naming,
                new Opening
                {
                    Title = title,
                    IsDirectTitle = is_direct_title,
                    Text = default_name,
                    Limit = character_limit,
                    IsFixedSize = is_fixed_size,
                    IsNumber = flag_number,
                    AllowsNothing = flag_arrow_zero_length,
                    HasCancel = flag_cancel,
                    IsPublic = flag_confirm_online,
                    LimitText = add_limit_text,
                    OnExecute = on_execute,
                    OnCancel = on_cancel,
                }
            );

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        (m_scene_object, m_given) = (scene_obj, arg.Read<Opening>());
        // Only the field gets a negative limit as 0. OnEndEdit and OnClickedButtonExecute compare
        // with the limit as it was given.
        m_name_input_field.MaxLength = Math.Max(0, m_given.Limit);
        // The stricter filter depends on the fixed size, not on IsNumber, so a code of fixed
        // length may hold letters as well as digits.
        m_name_input_field.Takes = m_given.IsFixedSize ? IsInNumber : TextFilterUtility.IsDisplayable;
        m_name_input_field.Submitted.AddListener(OnEndEdit);
        m_name_input_field.Entered.AddListener(SoundStock.OnEntered);
        // The same handler as for confirming, so no text gets round its checks this way.
        m_name_input_field.Entered.AddListener(OnClickedButtonExecute);
        updateView(m_given.Text);
        KeyboardTurn.Give(m_name_input_field);
    }

    /// <summary>A long number is often passed on in groups, and their gaps would take its last digits' room.</summary>
    private static bool IsInNumber(char sign) => char.IsLetterOrDigit(sign) && TextFilterUtility.IsDisplayable(sign);

    /// <summary>
    /// Sets all that is seen from m_given, and the field from the text. It runs at the start and
    /// again after each edit that OnEndEdit has tidied.
    /// </summary>
    private void updateView(string text)
    {
        string what = TextTable.GetText(m_given.Title);
        if (m_given.IsNumber)
            m_name_input_field.Kind = InputKind.Number;
        // A number's title or a direct one is shown as it is; any other is put into the sentence
        // of TEXT_ID_NAMING_TITLE.
        m_text_title.Text = m_given.IsNumber || m_given.IsDirectTitle ? what : TextTable.GetText("TEXT_ID_NAMING_TITLE", what);
        // A number comes before a fixed size: with both set the key ends in CHAR_SIZE_DIGIT, with
        // only the fixed size in CHAR_SIZE_FIX, otherwise in CHAR_SIZE.
        string count =
            m_given.IsNumber ? "_DIGIT"
            : m_given.IsFixedSize ? "_FIX"
            : "";
        m_text_description.Text =
            TextTable.GetText("TEXT_ID_NAMING_CHAR_SIZE" + count, m_given.Limit) + TextTable.GetText(m_given.LimitText);
        m_text_online.GameObject.SetActive(m_given.IsPublic);
        if (m_given.IsPublic)
            m_text_online.Text = TextTable.GetText("TEXT_ID_INPUT_TEXT_CAUTION_ONLINE", what);
        m_name_input_field.Text = text;
        m_obj_cancel.SetActive(m_given.HasCancel);
    }

    private void OnEndEdit(string text)
    {
        // Below 1 the text stays as typed; a negative limit would make the slice below throw.
        if (m_given.Limit < 1)
            return;
        // One sign replaces one sign, so the length compared next doesn't change.
        text = TextFilterUtility.WithPrintedApostrophes(text);
        if (text.Length > m_given.Limit)
            text = text[..m_given.Limit];
        // With a limit of 4, "12" becomes "0012", and a text that can't be read as a long becomes
        // "0000". An empty one stays empty.
        if (m_given.IsNumber && text.Length > 0) // what is still to be written on must have room
            text = (long.TryParse(text, out long number) ? number : 0).ToString("D" + m_given.Limit);
        updateView(text);
    }

    public void OnClickedButtonExecute()
    {
        // With no callback, confirming does nothing and the window stays open.
        if (m_given.OnExecute is null)
            return;
        // Trimmed only here, so a field of nothing but spaces counts as empty.
        string text = m_name_input_field.Text.Trim();
        // A fixed size wants the exact length: with 8, seven signs are refused. It also refuses an
        // empty text in spite of AllowsNothing, unless the limit is 0.
        if (
            text.Length > m_given.Limit
            || text.Length == 0 && !m_given.AllowsNothing
            || m_given.IsFixedSize && text.Length != m_given.Limit
        )
        {
            MenuUtility.InstantiateMessageBoxOk(
                m_given.IsNumber || m_given.IsFixedSize ? "TEXT_ID_ID_ERROR" : "TEXT_ID_NAMING_ERROR",
                WriteOn,
                flag_error_se: true
            );
            return;
        }
        // Empty when nothing is refused. Otherwise each sign stands there once, parted by spaces:
        // "a{b}{" gives "{ }".
        if (TextFilterUtility.Refused(text) is { Length: > 0 } signs)
        {
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_UI_NAMING_SIGNS", signs), WriteOn, flag_error_se: true);
            return;
        }
        // Called before the scene closes, so the callback still runs with this window open.
        m_given.OnExecute(text);
        m_scene_object.CloseSelfScene();
    }

    private void WriteOn()
    {
        // The message box calls back later, when this window may be gone.
        if (this != null)
            m_name_input_field.Focus();
    }

    /// <summary>
    /// The typed text is dropped; OnCancel is told before the scene closes.
    /// </summary>
    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_given.OnCancel?.Invoke();
        m_scene_object.CloseSelfScene();
    }
}
