using Tavrin.Client.Corvane;

namespace Tavrin.Client.Menu;

public sealed partial class TitleScene
{
    // Who has agreed isn't asked again in the same run, wherever the road broke off.
    private static bool s_is_agreed_terms_of_service,
        s_is_agreed_balance;

    private readonly UserInfo m_user_info = UserDataHolder.UserInfo;
    private CorvaneWrapper.IHandle? m_corvane_handle;

    private RectTransform? DialogParent => m_scene_object.SceneCanvas?.RectTransform;

    private void BackToWait()
    {
        m_state = State.Wait;
        m_animator.Play(ANIM_TITLE_IN, 0);
    }

    private void requestCorvaneAuthorization(Action on_completed) =>
        CorvaneWrapper.RequestOpenConsentDialog(
            AccountRecord.Exists() ? CorvaneWrapper.CheckStatus.LogIn : CorvaneWrapper.CheckStatus.NewUser,
            CorvaneWrapper.OwnContactId,
            handle =>
            {
                m_corvane_handle = handle;
                on_completed();
            },
            code =>
            {
                if (this == null)
                    return;
                if (ExceptionBoardHolder.HasError || HTTPQueue.ViewUrl.Length == 0)
                {
                    m_state = State.Wait;
                    if (!ExceptionBoardHolder.IsNetworkServiceError)
                        m_animator.Play(ANIM_TITLE_IN, 0);
                }
                else if (Corvane.ErrorCode.IsGameError(code))
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_NETWORK_UNKNOWN_ERROR", BackToWait, flag_error_se: true);
                else
                    on_completed(); // a consent service that fails doesn't keep anybody from playing
            }
        );

    // A known player.

    private void preRequestCorvaneAuth()
    {
        m_state = State.RequestUserTracking;
        requestCorvaneAuthorization(LogIn);
    }

    private void LogIn()
    {
        m_corvane_handle?.Submit(CorvaneWrapper.OwnContactId, on_finished: null);
        m_animator.Play(ANIM_TITLE_OUT, 0);
        HTTPConnection login = HTTPQueue.LogIn(is_enable_change_icon: true);
        m_scene_object.OpenScene(SceneID.EntranceScene, m_scene_object, SceneID.RaceManageScene, m_corvane_handle).SetHTTPRequest(login);
        m_state = State.Fin;
    }

    // A new one.

    private void checkBalanceForNewAccount()
    {
        if (s_is_agreed_terms_of_service)
        {
            AskBalanceAgreed();
            return;
        }
        m_state = State.TermsOfServiceDialog;
        EntranceDialog.InstantiateTermsOfServiceDialog(URLList.Load(), onTermsOfServiceAgree, onTermsOfServiceDisagree, DialogParent);
    }

    private void onTermsOfServiceAgree()
    {
        m_user_info.TermsCheckFlag = false;
        s_is_agreed_terms_of_service = true;
        AskBalanceAgreed();
    }

    private void onTermsOfServiceDisagree()
    {
        s_is_agreed_terms_of_service = false;
        BackToWait();
    }

    public void AskBalanceAgreed()
    {
        if (s_is_agreed_balance)
        {
            AskConsent();
            return;
        }
        m_state = State.BalanceDialog;
        EntranceDialog.InstantiateGameBalanceDialog(onBalanceAgree, onBalanceDisagree, DialogParent);
    }

    private void onBalanceAgree()
    {
        s_is_agreed_balance = true;
        m_animator.Play(ANIM_TITLE_OUT, 0);
        AskConsent();
    }

    private void onBalanceDisagree()
    {
        s_is_agreed_balance = false;
        BackToWait();
    }

    private void AskConsent()
    {
        m_state = State.RequestUserTracking;
        requestCorvaneAuthorization(onRequestUserTracking);
    }

    private void onRequestUserTracking() => m_state = State.Closing;

    /// <summary>A run that starts afresh asks again.</summary>
    [BeforeFirstScene]
    internal static void ForgetAgreements() => s_is_agreed_terms_of_service = s_is_agreed_balance = false;
}
