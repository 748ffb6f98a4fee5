namespace Tavrin.Client.Menu;

/// <summary>A page inside a screen, with a sign while it loads. It stays hidden until its first page stands.</summary>
public sealed class WebView : Component
{
    private const float SHORT_WAIT = 0.3f;

    [SceneData]
    private PageView m_web_view_object = null!;

    [SceneData]
    private Animator m_loading_animator = null!;

    [SceneData]
    private GameObject m_loading_canvas = null!;

    /// <summary>What shows the page.</summary>
    public PageView Page => m_web_view_object;

    private string m_Url = "";
    private bool m_is_initialized;
    private double m_since;

    public bool IsLoading { get; private set; } = true;

    /// <summary>What buttons of the page say.</summary>
    public Action<string>? OnCallBackFromJS { get; set; }

    public string Url
    {
        get => m_Url;
        set
        {
            m_Url = value;
            if (m_is_initialized)
                Load();
        }
    }

    protected override void OnCreated() => m_web_view_object.GameObject.SetActive(false);

    public void Init(Action<WebView>? on_loaded = null)
    {
        m_loading_animator.Play("CM_Loading_Loop", 0);
        m_web_view_object.OnMessage = message => OnCallBackFromJS?.Invoke(message);
        m_web_view_object.OnLoaded = _ =>
        {
            on_loaded?.Invoke(this);
            IsLoading = false;
            m_loading_canvas.SetActive(false);
            m_is_initialized = true;
        };
        m_web_view_object.GameObject.SetActive(true);
        if (m_Url.Length > 0)
            Load();
        else
            IsLoading = false;
    }

    private void Load()
    {
        IsLoading = true;
        m_since = App.Current.Clock.UnscaledTime;
        m_web_view_object.Load(m_Url);
    }

    /// <summary>Addresses of pages carry a number that changes with it, so that they are fetched anew.</summary>
    public static void ClearCache()
    {
        CacheDataHolder.IDForWebViewCache.Reset();
        AndroidPluginBridge.Bridge?.ClearWebViewCache();
    }

    protected override void OnUpdate() => m_loading_canvas.SetActive(IsLoading && App.Current.Clock.UnscaledTime - m_since > SHORT_WAIT);
}
