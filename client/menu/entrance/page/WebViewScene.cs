namespace Tavrin.Client.Menu;

/// <summary>A page of the game's site over the screen. Its buttons lead to screens of the game or to the browser.</summary>
[SceneBehaviour]
public sealed class WebViewScene : Component
{
    public const string SceneNamePrefixToOpenWithBrowser = "browser:";

    private const float LEAST_HEIGHT = 400,
        MOST_HEIGHT = 1560,
        AROUND_THE_PAGE = 280;

    /// <summary>Home opens its news by itself: a touch on its way to a key below would follow one of the lines.</summary>
    private const double TIME_TO_SEE_IT = 0.5;

    [SceneData]
    private WebView m_web_view = null!;

    [SceneData]
    private RectTransform m_frame = null!;

    [SceneData]
    private GameObject m_obj_title = null!;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private ButtonEx m_button_close = null!;

    private SceneObject m_scene_object = null!;
    private TouchCover? m_touch_cover;
    private double? m_stands_since;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        string address = args.FirstOrDefault() switch
        {
            URLList.Destination destination => URLList
                .Load()
                .GetURL(
                    destination,
                    [.. args.Skip(1).Where(static option => option is not Delegate).Select(static option => option?.ToString() ?? "")]
                ),
            string given => given,
            _ => "",
        };
        m_web_view.Url = address.Length == 0 ? "" : AddVersions(address);
        m_web_view.OnCallBackFromJS = OnCallBackFromJS;
        m_web_view.Init(args.ElementAtOrDefault(1) as Action<WebView>);
        m_obj_title.SetActive(false);
        m_web_view.Page.OnShown = FitPage;
        m_touch_cover = TouchCover.Instance;
        m_touch_cover?.ActivateSceneSetUpCover(SceneID.WebView, is_awaited: false); // the page has a sign of its own
    }

    internal static string AddVersions(string address)
    {
        CacheDataVersion version = CacheDataHolder.Version;
        CacheDataIDForWebViewCache cache_id = CacheDataHolder.IDForWebViewCache;
        if (!cache_id.IsInitialized())
            cache_id.Reset();
        return $"{address}{(address.Contains('?') ? '&' : '?')}serverVersion={version.ServerVersion}&webVersion={version.WebServerVersion}&clientCacheId={cache_id.ID}";
    }

    /// <summary>What the buttons of pages say: an address for the browser, or a screen of the game.</summary>
    internal static void Follow(string message, Action<string> open_screen)
    {
        if (message.Length == 0)
            return;
        if (message.StartsWith(SceneNamePrefixToOpenWithBrowser, StringComparison.Ordinal))
            BrowserPage.Open(message[SceneNamePrefixToOpenWithBrowser.Length..]);
        else
            open_screen(message);
    }

    /// <summary>What is still locked tells why.</summary>
    internal static void OpenScreen(string name)
    {
        if (!MenuTutorialManager.OnClickedButtonLock(MenuTutorialManager.ConvertSceneIdToButtonId(name)))
            Footer.ChangeScene(name);
    }

    private void OnCallBackFromJS(string msg) => Follow(msg, screen =>
        {
            m_scene_object.OnFinished.AddListener(_ => OpenScreen(screen)); // the page goes first: it must not lie over the next screen
            m_scene_object.CloseSelfScene();
        });

    /// <summary>As high as the text, while it fits; the page's own title goes onto the tape.</summary>
    private void FitPage(string title, float height)
    {
        m_button_close.IsClickOnEscape = !m_web_view.Page.HasWayBack;
        m_text_title.Text = title;
        m_obj_title.SetActive(title.Length > 0);
        m_frame.SizeDelta = m_frame.SizeDelta with { Y = Math.Clamp(height + AROUND_THE_PAGE, LEAST_HEIGHT, MOST_HEIGHT) };
    }

    public void Close()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }

    protected override void OnUpdate()
    {
        if (m_touch_cover is not null && !m_web_view.IsLoading)
        {
            double now = App.Current.Clock.UnscaledTime;
            m_stands_since ??= now;
            if (now - m_stands_since >= TIME_TO_SEE_IT)
                ReleaseCover();
        }
        if (!m_button_close.IsClickOnEscape && m_button_close.IsClickable() && App.Current.Input.TakeBack() && m_web_view.Page.GoBack())
            SoundUtility.PlayMenuSE_TAPCANCEL();
    }

    protected override void OnDestroyed() => ReleaseCover();

    private void ReleaseCover()
    {
        m_touch_cover.OrNull()?.DeactivateSceneSetUpCover(SceneID.WebView);
        m_touch_cover = null;
    }
}
