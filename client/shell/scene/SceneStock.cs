namespace Tavrin.Client.Shell;

/// <summary>
/// The one scene manager. Performs every scene request, counts who uses each scene, and takes a scene down when its last user
/// returns it. Screens go through their <see cref="SceneObject"/>, which names the right caller.
/// </summary>
[Order(ORDER)]
public sealed partial class SceneStock : Component
{
    public const int ORDER = -800;
    public const float REFERENCE_ASPECT_RATIO = 0.5633803f;
    public static readonly SceneID[] SCENE_IDS = Enum.GetValues<SceneID>();

    private static SceneStock? s_instance;

    private readonly SceneObject?[] m_scenes = new SceneObject?[SceneObject.SCENE_ID_COUNT];
    private readonly IntSet[] m_scene_user =
    [
        .. Enumerable.Range(0, SceneObject.SCENE_ID_COUNT).Select(_ => new IntSet(SceneObject.SCENE_ID_COUNT)),
    ];
    private readonly bool[] m_is_closing_scenes = new bool[SceneObject.SCENE_ID_COUNT];
    private readonly List<SceneID> m_tag_dependent_scenes = [];
    private readonly Queue<DeferredRequest> m_request_scene_queue = new();
    private readonly Queue<SceneID> m_unload_request_scenes = new();
    private readonly ActiveSceneChanger m_active_scene_changer = new();
    private readonly SceneCanvasOrder m_canvas_order = new();
    private readonly Func<SceneID, SceneObject?> m_scene_of;
    private readonly Func<SceneID, IntSet> m_users_of;
    private SceneTable m_manifests = null!;
    private AssetBundleStock m_asset_bundle_stock = null!;
    private SceneLoader m_scene_loader = null!;
    private Camera? m_canvas_camera;

    private readonly record struct DeferredRequest(SceneRequest Handle, SceneID Requested, SceneID Caller, bool WithTags, object?[] Arg);

    public SceneStock() => (m_scene_of, m_users_of) = (SceneOf, UsersOf);

    private static SceneStock? Instance => s_instance.OrNull();

    /// <summary>A requested scene has loaded and been initialised.</summary>
    public static SceneEvent<SceneID> OnLoad { get; private set; } = new();
    public static SceneEvent<SceneID> OnUnload { get; private set; } = new();

    /// <summary>Another scene becomes the active one; the scene before is still current then.</summary>
    public static SceneEvent<SceneID> OnActiveChanged { get; private set; } = new();
    public static SceneEvent<SceneObject> OnInitializeEnd { get; private set; } = new();

    /// <summary>Called by every scene object when it is created; the first one makes the manager.</summary>
    public static void InitializeIfNeeded(SceneObject first)
    {
        if (Instance is not null)
            return;
        OnLoad = new();
        OnUnload = new();
        OnActiveChanged = new();
        OnInitializeEnd = new();
        var host = new GameObject(nameof(SceneStock));
        App.Current.Scenes.KeepForever(host);
        s_instance = host.AddComponent<SceneStock>();
        s_instance.Begin(first);
    }

    protected override void OnCreated()
    {
        m_manifests = SceneTable.Load();
        m_asset_bundle_stock = DataAsset.Get<AssetBundleStock>();
        m_scene_loader = new SceneLoader(m_asset_bundle_stock);
        m_active_scene_changer.OnActiveSceneChanged.AddListener(id => OnActiveChanged.Invoke(id));
        App.Current.Window.Resized += FitCanvases;
    }

    protected override void OnDestroyed() => App.Current.Window.Resized -= FitCanvases;

    /// <summary>What was saved last must be on the disk before the process ends.</summary>
    protected override void OnQuit() => GameData.LocalFileWriter.FinishAll();

    private void FitCanvases()
    {
        foreach (SceneObject? scene in m_scenes)
            if (scene.IsAlive())
                SceneCanvasSetUp.Fit(scene);
    }

    private void Begin(SceneObject first)
    {
        m_scenes[(int)first.SceneID] = first;
        UsersOf(first.SceneID).Add((int)first.SceneID);
        Request(SceneID.Resident, SceneID.Resident, [])
            .OnLoadEnd.AddListener(resident =>
            {
                if (!resident.IsAlive())
                    throw new InvalidOperationException("the resident scene is missing; build the content first");
                m_canvas_camera = resident.CanvasCamera;
                Initialize(first, []);
                DataAsset.Get<BootObject>().Boot();
            });
    }

    public static SceneObject? GetSceneObject(SceneID id) => Instance?.SceneOf(id);

    public static SceneObject? GetSceneObject(Scene scene) =>
        Instance is { } stock ? Array.Find(stock.m_scenes, s => s.IsAlive() && s.Scene == scene) : null;

    public static SceneObject? GetActiveSceneObject() =>
        Instance is { } stock && stock.m_active_scene_changer.GetCurrent() is var id && id != 0 ? stock.SceneOf(id) : null;

    public static SceneID GetPrevActiveSceneID() => Instance?.m_active_scene_changer.GetPrevSceneID() ?? 0;

    public static SceneManifest? GetSceneManifest(SceneID id) => Instance?.m_manifests[id];

    public static bool IsActiveScene(SceneID id) => GetActiveSceneObject()?.SceneID == id;

    public static bool Contains(SceneID id) => GetSceneObject(id) is not null;

    public static bool IsCached(SceneID id) => Contains(id) && Instance!.m_scene_loader.IsCached(id);

    public static Camera? GetCanvasCamera() => Instance?.m_canvas_camera.OrNull();

    public static bool IsLoadingScene => Instance?.m_scene_loader.IsLoading ?? false;

    public static bool IsClosing(SceneID id) => Instance?.m_is_closing_scenes[(int)id] ?? false;

    public static bool IsClosingScene => Instance?.HasClosingScene ?? false;

    /// <summary>Some scene in use carries exactly this tag.</summary>
    public static bool IsCategoryTagUsed(SceneCategoryTagDefines tag)
    {
        if (Instance is not { } stock)
            return false;
        foreach (SceneID id in SCENE_IDS)
            if (stock.UsersOf(id).Exists && stock.EffectiveManifest(id)?.SceneCategoryTags is { } tags && Array.IndexOf(tags, tag) >= 0)
                return true;
        return false;
    }

    /// <summary>While the scene in front closes: the one that is about to be in front. None when it closes for another one.</summary>
    internal static SceneObject? GetScreenBehindClosing(SceneObject closing) =>
        IsClosing(closing.SceneID)
        && GetActiveSceneObject() == closing
        && GetPrevActiveSceneID() is not (0 or SceneID.RaceManageScene or SceneID.FaderScene) and var id
        && !IsClosing(id)
            ? GetSceneObject(id)
            : null;

    private SceneObject? SceneOf(SceneID id) => m_scenes[(int)id].OrNull();

    private IntSet UsersOf(SceneID id) => m_scene_user[(int)id];

    private bool HasClosingScene => Array.IndexOf(m_is_closing_scenes, true) >= 0;

    /// <summary>The manifest by which a scene's tags are judged: a transit scene counts as the one that it leads to.</summary>
    private SceneManifest? EffectiveManifest(SceneID id)
    {
        SceneManifest? manifest = m_manifests[id];
        if (manifest is null || !manifest.HasCategoryTag(SceneCategoryTagDefines.TransitPoint))
            return manifest;
        return SceneOf(id)?.TransitPoint is { } transit ? m_manifests[transit.NextID] : null;
    }
}
