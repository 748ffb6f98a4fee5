using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

/// <summary>Asks for the name and the passphrase by which the game server knows an account on another PC.</summary>
public sealed class SignInDialog : Component
{
    private const string TEMPLATE_PATH = "Menu/Entrance/SignInDialog";

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private InputField m_name_field = null!,
        m_passphrase_field = null!;

    [SceneData]
    private Label m_text_guide = null!;

    private static SignInCode s_refused = SignInCode.Of("", "");
    private Action<string>? m_on_answer;

    private static bool IsRefused => s_refused.Name.Length > 0;

    /// <summary>The server has refused what was written: the next window begins with it.</summary>
    public static void BeginWith(string refused_code) => s_refused = SignInCode.Parse(refused_code);

    /// <summary>Answers with nothing when the player thinks better of it.</summary>
    public static void Open(Action<string> on_answer)
    {
        if (OwnDialog.Open<SignInDialog>(TEMPLATE_PATH) is not { } dialog)
        {
            on_answer("");
            return;
        }
        dialog.m_on_answer = on_answer;
        bool is_known = SceneStock.Contains(SceneID.Title);
        dialog.m_text_guide.Text = is_known ? "TEXT_ID_UI_SIGN_IN_KNOWN" : "TEXT_ID_UI_SIGN_IN_NEW";
        if (!is_known)
            dialog.m_passphrase_field.Kind = InputKind.Text; // what is chosen is read once more and written down
    }

    protected override void OnFirstFrame()
    {
        m_name_field.MaxLength = SignInCode.LongestName;
        m_passphrase_field.MaxLength = SignInCode.LongestPassphrase;
        m_name_field.Entered.AddListener(m_passphrase_field.Focus);
        m_passphrase_field.Entered.AddListener(SoundStock.OnEntered);
        m_passphrase_field.Entered.AddListener(OnOk);
        (m_name_field.Text, m_passphrase_field.Text) = (s_refused.Name, s_refused.Passphrase);
        // Of what exists already, the part that nobody sees was mistyped.
        KeyboardTurn.Give(IsRefused && m_passphrase_field.Kind == InputKind.Password ? m_passphrase_field : m_name_field);
        s_refused = SignInCode.Of("", "");
    }

    public void OnOk()
    {
        var code = SignInCode.Of(m_name_field.Text, m_passphrase_field.Text);
        if (code.IsValid)
            Answer(code.ToString());
        else
        {
            InputField wrong = code.HasValidName ? m_passphrase_field : m_name_field;
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_SIGN_IN_INVALID", wrong.Focus, flag_error_se: true);
        }
    }

    public void OnCancel()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Answer("");
    }

    private void Answer(string code)
    {
        Action<string>? on_answer = m_on_answer;
        m_on_answer = null;
        this.CloseDialog(m_animator);
        on_answer?.Invoke(code);
    }

    protected override void OnDestroyed() => m_on_answer?.Invoke("");
}
