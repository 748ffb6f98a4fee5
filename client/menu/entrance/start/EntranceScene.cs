/*
 * Runs as a state machine that OnUpdate steps once a frame. OnInitializeEnd notes where the player
 * comes from and goes to and sets LogIn; the login connection arrives through OnNetworkConnection.
 * UpdateLogIn then leads through the important notice and the terms dialog to
 * WaitLoadingLocalMasterData, from where user data, master data, bundles, cached data,
 * notification and sounds follow. m_state is shared by the frame loop and the callbacks: a step
 * that waits for the player parks it where OnUpdate has no case, and the callback moves it on.
 * Failed login or refused terms lead to the title.
 */
namespace Tavrin.Client.Menu;

/// <summary>
/// Between two screens: waits for the login, then brings the player's data, the tables, the bundles and the sounds up to date. A new
/// player's first races need none of it; their downloads run meanwhile.
/// </summary>
[SceneBehaviour]
public sealed partial class EntranceScene : Component
{
    /// <summary>
    /// Nop is the default value, so a scene that OnInitializeEnd leaves early does nothing in
    /// OnUpdate. Nop and CheckTermsOfService have no case there; they wait for a callback or a
    /// scene change.
    /// </summary>
    private enum State
    {
        Nop,
        LogIn,
        CheckTermsOfService,
        WaitLoadingLocalMasterData,
        WaitPresentCheck,
        SyncUserData,
        SyncMasterData,
        LoadAssetBundleStart,
        LoadAssetBundleWait,
        LoadCacheDataWait,
        InitializeNotification,
        AddAssetBundleSound,
    }

    private readonly MasterDataCache m_master_data_cache = DataAsset.Get<MasterDataCache>();
    private readonly AssetBundleCache m_asset_bundle_cache = DataAsset.Get<AssetBundleCache>();
    private readonly UserInfo m_user_info = UserDataHolder.UserInfo;
    private readonly Notification m_notification = DataAsset.Get<Notification>();
    private SceneObject m_scene_object = null!;
    private SceneObject? m_prev_scene_obj;
    private HTTPConnection? m_http_connection;
    private TouchCover? m_touch_cover;
    private State m_state;
    private SceneID m_next_scene;
    private bool m_is_login_error;

    /// <summary>
    /// The entrance cover is up while the terms are asked, so the dialog hangs under the transform
    /// that the cover itself offers for this. Null once the cover is gone.
    /// </summary>
    private RectTransform? DialogParent => m_touch_cover.OrNull()?.ExceptionallyEnableTouchParent;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (scene_obj.TransitPoint is not { } transit || arg.Length == 0)
            return;
        m_prev_scene_obj = transit.PrevObject;
        m_next_scene = transit.NextID;
        m_state = State.LogIn;
        if (!m_notification.IsInitialized)
            m_notification.Initialize();
    }

    /// <summary>The login that the title has started.</summary>
    [CalledOnSceneHTTPConnectionSet]
    private void OnNetworkConnection(HTTPConnection login_connection)
    {
        // Other commands are passed over. Without a login m_http_connection stays null, which
        // UpdateLogIn takes as nothing to wait for.
        if (login_connection.Command != "user/login")
            return;
        m_http_connection = login_connection;
        // Reads what OnInitializeEnd has stored. Coming from the title, or from a scene that is
        // gone, the login gets no listener here; one started from another live scene has its error
        // turned into a flag for UpdateLogIn.
        if (!m_prev_scene_obj.IsAlive() || m_prev_scene_obj.Is(SceneID.Title))
            return;
        login_connection.OnInterruptError.AddListener(call =>
        {
            if (call.Result == 0)
                return;
            m_is_login_error = true;
            call.Result = 0; // handled here
            if (call.Header is { } header)
                header.session = "";
        });
    }

    protected override void OnCreated()
    {
        m_touch_cover = TouchCover.Instance;
        // Held for the life of the scene, except while the important notice is open; OnDestroyed
        // gives it back.
        m_touch_cover?.ActivateCover(TouchCover.LockFactor.Entrance);
        Display?.ResetErrorDownloadProcedure();
    }

    protected override void OnDestroyed()
    {
        Display?.ResetDownloadProcedure();
        m_touch_cover.OrNull()?.DeactivateCover(TouchCover.LockFactor.Entrance);
        ShowLoading(false);
    }

    private static DownloadProgressDisplay? Display => SceneStock.GetSceneObject(SceneID.Resident)?.FindFacade<DownloadProgressDisplay>();

    private void ShowLoading(bool on)
    {
        if (on)
            m_touch_cover.OrNull()?.ActivateSceneSetUpCover(SceneID.Title);
        else
            m_touch_cover.OrNull()?.DeactivateSceneSetUpCover(SceneID.Title);
    }

    protected override void OnUpdate()
    {
        // The loading cover is taken away each frame except in these two states. SyncMasterData
        // puts it on and moves to LoadAssetBundleStart in the same frame, after this line, so the
        // next frame leaves it standing.
        if (m_state is not (State.LoadAssetBundleStart or State.AddAssetBundleSound))
            ShowLoading(false);
        // A case whose guard doesn't hold matches nothing, so the state stays and is tried again
        // in the next frame.
        switch (m_state)
        {
            case State.LogIn:
                UpdateLogIn();
                break;
            case State.WaitLoadingLocalMasterData when !m_master_data_cache.IsLocalCacheLoading:
                BeginUserData();
                break;
            case State.SyncUserData when m_user_info.IsSynchronized():
                TakeUserData();
                break;
            case State.WaitPresentCheck when m_http_connection is { IsSuccess: true }:
                BeginMasterData();
                break;
            case State.SyncMasterData when m_master_data_cache.IsSychronized():
                ShowLoading(true);
                m_state = State.LoadAssetBundleStart;
                m_user_info.Synchronize();
                break;
            case State.LoadAssetBundleStart:
                UpdateCatalogue();
                break;
            case State.LoadAssetBundleWait:
                UpdateDownload();
                break;
            case State.LoadCacheDataWait when !CacheDataHolder.Stock.IsLoading():
                m_state = State.InitializeNotification;
                break;
            case State.InitializeNotification when m_notification.IsInitialized:
                ApplyNotification();
                break;
            case State.AddAssetBundleSound:
                UpdateSounds();
                break;
        }
    }

    private void UpdateLogIn()
    {
        if (m_http_connection is null)
        {
            m_state = State.WaitLoadingLocalMasterData;
            sendPresentCheckRequest();
        }
        else if (m_is_login_error)
        {
            // The flag is looked at before IsSuccess, because the listener has set Result to 0 and
            // the connection may no longer show its error.
            m_is_login_error = false;
            m_state = State.Nop;
            m_scene_object.ChangeScene(SceneID.Title);
        }
        else if (m_http_connection.IsSuccess)
            ShowImportantNotice();
    }

    /// <summary>Once an installation.</summary>
    private void ShowImportantNotice()
    {
        // Missing local data counts as not shown yet, so the page opens then too.
        if (LocalData.GetInstance() is { FlagShowImportantNotice: true })
        {
            CheckTerms();
            return;
        }
        // Leaving LogIn keeps the next frame from opening a second page over this one.
        m_state = State.Nop;
        m_touch_cover.OrNull()?.DeactivateCover(TouchCover.LockFactor.Entrance); // the page has to be closed
        OpenImportantNotice(() =>
        {
            if (IsDestroyed)
                return; // the page went with this scene, and the title must take touches
            m_touch_cover.OrNull()?.ActivateCover(TouchCover.LockFactor.Entrance);
            CheckTerms();
        });
    }

    internal static void OpenImportantNotice(Action on_finished)
    {
        // Without an active scene nothing opens, the flag keeps its value and on_finished isn't
        // called.
        if (SceneStock.GetActiveSceneObject() is not { } scene)
            return;
        scene.OpenScene(SceneID.WebView, URLList.Destination.ImportantNotice).AddFinishedEvent(_ => on_finished());
        // Set on opening, not on closing: a player who quits while reading isn't shown the page
        // again.
        LocalData.Change(static settings => settings.FlagShowImportantNotice = true);
    }

    private void CheckTerms()
    {
        // A set flag means that the terms still have to be agreed to.
        if (!m_user_info.TermsCheckFlag)
        {
            m_state = State.WaitLoadingLocalMasterData;
            return;
        }
        m_state = State.CheckTermsOfService;
        EntranceDialog.InstantiateTermsOfServiceDialog(URLList.Load(), onTermsOfServiceAgree, BackToTitle, DialogParent);
    }

    private void onTermsOfServiceAgree()
    {
        // The flag falls and the state moves only when the server has taken the agreement, so a
        // failed call doesn't let the player past the terms.
        HTTPConnection call = HTTPQueue.Enqueue(Api.UserUpdateTermsVersion);
        call.IsForceBackToTitleOnError = true;
        call.OnSuccess.AddListener(_ =>
        {
            m_user_info.TermsCheckFlag = false;
            m_state = State.WaitLoadingLocalMasterData;
            sendPresentCheckRequest();
        });
    }

    /// <summary>The player doesn't agree, or doesn't want to download now.</summary>
    private void BackToTitle()
    {
        m_state = State.Nop;
        // Hands the title the arguments this scene was entered with, or none when there is no
        // transit point.
        Fade(SceneID.Title, m_scene_object.TransitPoint?.Arg ?? []);
    }

    private void Fade(SceneID next, params object?[] args) =>
        m_scene_object.ChangeScene(SceneID.FaderScene, m_prev_scene_obj, next, args, FaderScene.Dark);

    /// <summary>Others listen to the answer; here only its coming counts.</summary>
    private static HTTPConnection sendPresentCheckRequest()
    {
        HTTPConnection call = HTTPQueue.Enqueue(Api.PresentCheckPresent);
        call.IsForceBackToTitleOnError = true;
        return call;
    }
}
