namespace Tavrin.Client.Shell;

/// <summary>
/// Lies over everything and takes all touches while there is a reason to wait; shows the loading picture where the player has to.
/// Runs after everything else, so it sees the state that this frame has reached.
/// </summary>
[Order(1000)]
public sealed class TouchCover : Component, IPointerClick
{
    [Flags]
    public enum LockFactor
    {
        None = 0,
        ServerResponse = 1,
        SceneLoading = 2,
        Entrance = 4,
        SceneSetUp = 8,
        AssetBundleDownloading = 16,
        ServerConnecting = 32,
        SceneClosing = 64,
        DialogClosing = 128,
    }

    private const LockFactor LOADING_DISPLAY =
        LockFactor.ServerResponse | LockFactor.SceneSetUp | LockFactor.AssetBundleDownloading | LockFactor.ServerConnecting;
    private const LockFactor NETWORK = LockFactor.AssetBundleDownloading | LockFactor.ServerConnecting;
    private const string LOADING_STATE = "CM_Loading_Loop",
        LATE_STATE = "CM_Loading_Late";

    /// <summary>Waits that follow each other so soon are one to who looks at the sign.</summary>
    private const double SECONDS_BETWEEN_WAITS = 0.5;

    /// <summary>What lies below it can be touched in spite of the cover.</summary>
    [SceneData]
    private RectTransform m_exceptionally_touch_enable_parent = null!;

    [SceneData]
    private Graphic m_cover = null!;

    [SceneData]
    private GameObject m_loading_canvas = null!;

    [SceneData]
    private Animator m_loading_animation = null!;

    [SceneData]
    private GameObject m_loading_plate = null!;

    [SceneData]
    private GameObject m_connecting_plate = null!;

    /// <summary>True where the player waits for the screen, false where it shows something by itself.</summary>
    private readonly Dictionary<SceneID, bool> m_scene_setup_lock = [];
    private readonly AssetBundleCache m_asset_bundle_cache = DataAsset.Get<AssetBundleCache>();
    private readonly AssetBundleBackDownloadProcedure m_asset_bundle_bg_download_procedure =
        DataAsset.Get<AssetBundleBackDownloadProcedure>();
    private LockFactor m_current_lock,
        m_prev_lock;
    private int m_scene_setup_cover_protection_count;
    private bool m_shows_loading,
        m_was_sign_seen;
    private double m_waited_until;

    /// <summary>The resident one.</summary>
    public static TouchCover? Instance => SceneStock.GetSceneObject(SceneID.Resident)?.FindFacade<TouchCover>();

    public RectTransform ExceptionallyEnableTouchParent => m_exceptionally_touch_enable_parent;

    /// <summary>The cover itself was tapped, also while it blocks.</summary>
    public SceneEvent OnClicked { get; } = new();

    public bool IsLocked => (m_current_lock | m_prev_lock) != 0;

    public bool IsLockedBy(LockFactor factors) => ((m_current_lock | m_prev_lock) & factors) != 0;

    public void ActivateCover(LockFactor factors) => m_current_lock |= factors;

    public void DeactivateCover(LockFactor factors) => m_current_lock &= ~factors;

    /// <summary>A screen marks itself when it opens and unmarks itself when it is ready; one that goes is unmarked.</summary>
    /// <param name="is_awaited">False: there is something to see meanwhile, and no loading picture comes.</param>
    public void ActivateSceneSetUpCover(SceneID id, bool is_awaited = true) => m_scene_setup_lock[id] = is_awaited;

    public void DeactivateSceneSetUpCover(SceneID id) => m_scene_setup_lock.Remove(id);

    public bool IsSceneSetUpLocked => m_scene_setup_lock.Count > 0;

    /// <summary>A screen isn't ready yet. One that shows something by itself is.</summary>
    public bool IsSceneAwaited => m_scene_setup_lock.ContainsValue(true);

    public void EnterSceneSetUpCoverProtection() => m_scene_setup_cover_protection_count++;

    public void LeaveSceneSetUpCoverProtection() => m_scene_setup_cover_protection_count--;

    protected override void OnCreated()
    {
        SceneStock.OnUnload.AddListener(id => m_scene_setup_lock.Remove(id));
        ShowLoading(false);
        m_cover.TakesTouches = false;
    }

    protected override void OnLateUpdate()
    {
        Set(LockFactor.SceneLoading, SceneStock.IsLoadingScene);
        Set(LockFactor.SceneClosing, SceneStock.IsClosingScene);
        Set(LockFactor.AssetBundleDownloading, m_asset_bundle_cache.IsDownloading() && !m_asset_bundle_bg_download_procedure.IsInProgress);
        Set(LockFactor.SceneSetUp, IsSceneSetUpLocked && (!ExceptionBoardHolder.HasException || m_scene_setup_cover_protection_count > 0));
        Set(LockFactor.ServerResponse, HTTPQueue.IsServerResponse);
        Set(LockFactor.ServerConnecting, HTTPQueue.IsServerConnecting);

        m_cover.TakesTouches = IsLocked;
        CommonInput.Enabled = !IsLocked;
        LockFactor awaited = IsSceneAwaited ? LOADING_DISPLAY : LOADING_DISPLAY & ~LockFactor.SceneSetUp;
        bool shows =
            !ExceptionBoardHolder.HasException // the game waits for the player then
            && ((m_current_lock & awaited) != 0 || IsSignSeen && (SceneStock.IsLoadingScene || StandingPicture.IsOldSeen));
        if (shows != m_shows_loading)
            ShowLoading(shows);
        bool is_network = IsLockedBy(NETWORK);
        m_loading_plate.SetActive(!is_network);
        m_connecting_plate.SetActive(is_network);
        m_prev_lock = m_current_lock;
    }

    private void Set(LockFactor factor, bool on) => m_current_lock = on ? m_current_lock | factor : m_current_lock & ~factor;

    /// <summary>Short waits show nothing; a sign that has come stays until the next screen is there.</summary>
    private bool IsSignSeen => m_loading_canvas.ActiveSelf && m_loading_animation.GetState(1).NormalizedTime >= 1;

    private void ShowLoading(bool on)
    {
        m_shows_loading = on;
        double now = App.Current.Clock.UnscaledTime;
        if (!on)
            (m_was_sign_seen, m_waited_until) = (IsSignSeen, now);
        m_loading_canvas.SetActive(on);
        if (!on)
            return;
        bool goes_on = m_was_sign_seen && now - m_waited_until < SECONDS_BETWEEN_WAITS;
        m_loading_animation.Play(LOADING_STATE, 0);
        m_loading_animation.Play(LATE_STATE, 1, goes_on ? 1 : 0);
        m_loading_animation.Advance(0);
    }

    public void OnPointerClick(PointerEvent e) => OnClicked.Invoke();
}
