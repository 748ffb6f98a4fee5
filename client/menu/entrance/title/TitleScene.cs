using System.Collections;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>
/// The title waits for a tap. A known player then goes through consent and login, a new one through terms, notice and consent to the
/// making of an account. Every error that ends the flow leads back here.
/// </summary>
[SceneBehaviour]
public sealed partial class TitleScene : Component
{
    public enum State
    {
        Init,
        InitNotification,
        Wait,
        LoadAccountRecord,
        Closing,
        TermsOfServiceDialog,
        BalanceDialog,
        RequestUserTracking,
        Fin,
    }

    private static readonly int ANIM_TITLE_IN = Animator.Hash("Title_In"),
        ANIM_TITLE_OUT = Animator.Hash("Title_Out");

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private ButtonEx m_button_quit = null!;

    private readonly AssetBundleCache m_asset_cache = DataAsset.Get<AssetBundleCache>();
    private readonly AssetBundleStock m_asset_stock = DataAsset.Get<AssetBundleStock>();
    private readonly Notification m_notification = DataAsset.Get<Notification>();
    private SceneObject m_scene_object = null!;
    private bool m_is_tapped;
    private State m_state;

    public State CurrentState => m_state;

    [CalledOnSceneOpenAnimationEnd]
    public void OnOpenAnimationEnd()
    {
        if (m_state == State.Init)
            m_state = State.InitNotification;
    }

    public void OnTapped() => m_is_tapped = true;

    /// <summary>The road that has left from here broke off, or led back.</summary>
    [CalledOnSceneFront]
    private void OnFront()
    {
        if (m_state is State.Closing or State.RequestUserTracking or State.Fin && !SceneStock.Contains(SceneID.FaderScene))
            BackToWait();
    }

    protected override void OnCreated()
    {
        m_scene_object = GetComponent<SceneObject>()!;
        UgcStationFilter.ClearFilterInfo();
    }

    protected override void OnFirstFrame()
    {
        m_asset_cache.ResetDownloadProgress();
        if (!m_notification.IsInitialized)
            m_notification.Initialize();
        UpdateVersion();

        // What an earlier visit to the game has left in services that live on.
        MenuTutorialManager.ResetTutorial();
        MenuUtility.ResetInfo();
        SoundStock.ResetSoundDescription();
        RaceAssetBundleAdapter.Release();
        ResourceUtility.ReleaseAll();
        m_asset_stock.ClearCacheAllOnMemory();
        BootSettings.ApplyShaderGlobal();
        Footer.BadgeManager.Reset();
    }

    protected override void OnUpdate()
    {
        UpdateVersion();
        Step();
        UpdatePlayer();
    }

    /// <summary>Windows above the title have had the back key before.</summary>
    protected override void OnLateUpdate()
    {
        if (App.Current.Input.IsBackReleased && (m_button_quit.IsClickable()))
            AskToQuit();
    }

    private void Step()
    {
        switch (m_state)
        {
            case State.InitNotification when m_notification.IsInitialized:
                m_is_tapped = false;
                m_state = State.Wait;
                break;
            case State.Wait when m_is_tapped || MaintenanceNotice.TakeTap():
                m_is_tapped = false;
                SoundUtility.PlayMenuSE_TITLEDECIDE();
                m_state = State.LoadAccountRecord;
                break;
            case State.LoadAccountRecord when !AccountRecord.IsLoading:
                m_state = State.Wait;
                StartRoutine(requestInitialUrl(AccountRecord.Exists() ? preRequestCorvaneAuth : checkBalanceForNewAccount));
                break;
            case State.Closing when m_animator.GetState().NormalizedTime >= 1:
                m_scene_object.OpenScene(SceneID.RacerCreateWindow, m_corvane_handle);
                m_state = State.Fin;
                break;
        }
    }

    /// <summary>The addresses of the game's services; nothing can be asked without them.</summary>
    private static IEnumerator requestInitialUrl(Action on_finished)
    {
        Operation<bool> addresses = HTTPQueue.RequestURL(HTTPURLGetter.OnMaintenanceDialogType.MessageBoxOnly);
        using (new TouchCoverScope(SceneID.Title))
            yield return addresses;
        if (!ExceptionBoardHolder.HasError && addresses.Result)
            on_finished();
    }

    private static void AskToQuit()
    {
        MenuUtility
            .InstantiateMessageBoxYesNo(
                "TEXT_ID_CONFIRM_QUIT_APPLICATION",
                static yes =>
                {
                    if (yes)
                        App.Current.Quit();
                },
                "TEXT_ID_QUIT_APPLICATION"
            )
            ?.TakeReturn();
        ButtonExEscManager.NotifyExecuteESC();
    }

    public void OnSupport()
    {
        if (m_state != State.Wait)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Widget.Make<SupportDialog>(SupportDialog.TEMPLATE_PATH, m_scene_object.SceneCanvas?.Transform);
    }

    public void OnTakeOver()
    {
        if (m_state != State.Wait)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        StartRoutine(
            requestInitialUrl(() => Widget.Make<TakeoverConfirm>(TakeoverConfirm.TEMPLATE_PATH, m_scene_object.SceneCanvas?.Transform))
        );
    }
}
