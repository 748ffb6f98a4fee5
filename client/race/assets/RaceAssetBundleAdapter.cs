namespace Tavrin.Client.Race;

/// <summary>
/// The one loader of courses, machines and what belongs to them. It loads for one scene, whose bundles it uses; in direct mode
/// everything comes from the resources that ship with the game.
/// </summary>
public static partial class RaceAssetBundleAdapter
{
    public const string TemplateEnding = ".prefab";
    private const string BUNDLE_NAME = "Bundle",
        RESOURCES_NAME = "Resources",
        REPLACE_KEYWORD = "xxxxx";

    private static SceneObject? s_adaptee_scene;
    private static RaceAssetCache? s_asset_cache;
    private static LowMemoryListener? s_low_memory;

    public static bool IsInitialized => s_adaptee_scene != null;
    public static bool IsDirectResources { get; set; }
    public static RaceAssetCache? assetCacheObject => s_asset_cache;

    public static bool InitialSetup(SceneObject? resource_scene, bool is_load_info = false)
    {
        if (resource_scene == null || resource_scene.AssetBundleStock == null)
            return false;
        s_asset_cache = new RaceAssetCache();
        ListenForLowMemory(true);
        IsDirectResources = false;
        s_adaptee_scene = resource_scene;
        return true;
    }

    public static void Release()
    {
        IsDirectResources = false;
        ListenForLowMemory(false);
        ClearCache();
        s_asset_cache = null;
        s_adaptee_scene = null;
    }

    /// <summary>What ships with the game for the first races and the film goes from memory: other races have their bundles.</summary>
    public static void ForgetResources()
    {
        foreach (string folder in (ReadOnlySpan<string>)["Section", "Bg", "Parts"])
            App.Current.Assets.Forget(folder);
    }

    public static void ReleaseWithReturnAndUnload()
    {
        s_adaptee_scene.OrNull()?.ReturnAssetBundleAll();
        ReleaseWithRequestUnloadBundle();
    }

    public static void ReleaseWithReturnBundle()
    {
        s_adaptee_scene.OrNull()?.ReturnAssetBundleAll();
        Release();
    }

    public static void ReleaseWithRequestUnloadBundle()
    {
        s_adaptee_scene.OrNull()?.RequestUnloadAssetBundleOnMemory();
        Release();
    }

    public static void ClearCache() => s_asset_cache?.Clear();

    /// <summary>
    /// A copy of a template, made by <paramref name="on_load_finally"/>. When the template is here already, <paramref name="on_finished"/>
    /// runs before this returns: use its argument. None when there is nothing to load from.
    /// </summary>
    public static IHandle? RequestLoad(
        string bundle_name,
        string asset_path,
        Func<GameObject?, GameObject?>? on_load_finally,
        Action<IHandle>? on_finished,
        bool is_direct = false
    )
    {
        on_load_finally ??= defaultOnLoadFinally;
        if (IsDirectResources)
            return new Handle_FromResources<GameObject>(createAssetPathToResources(bundle_name, asset_path), on_load_finally, on_finished);
        return IsInitialized ? new Handle<GameObject>(s_adaptee_scene!, bundle_name, asset_path, on_load_finally, on_finished) : null;
    }

    /// <summary>Loads a template before somebody wants a copy of it, so that many arrive side by side.</summary>
    public static void Prefetch(string bundle_name, string asset_path)
    {
        if (IsInitialized && !IsDirectResources)
            _ = new Handle<GameObject>(s_adaptee_scene!, bundle_name, asset_path, static _ => null, on_finished: null);
    }

    /// <summary>An asset that is no template: a table, a texture.</summary>
    public static IHandle? RequestLoadAsset<T>(
        string bundle_name,
        string asset_path,
        Action<IHandle>? on_finished = null,
        bool is_direct = false
    )
        where T : EngineObject
    {
        if (IsDirectResources)
            return new Handle_FromResources<T>(createAssetPathToResources(bundle_name, asset_path), on_load_finally: null, on_finished);
        return IsInitialized ? new Handle<T>(s_adaptee_scene!, bundle_name, asset_path, on_load_finally: null, on_finished) : null;
    }

    public static GameObject? defaultOnLoadFinally(GameObject? template) => template == null ? null : EngineObject.Instantiate(template);

    /// <summary>"Assets/Data/Bundle/xxxxx/Section" with "01/005/00_1.prefab" gives "Section/01/005/00_1".</summary>
    /// <param name="variant">Of what exists in several forms.</param>
    public static string PathOf(int id, string variant = "")
    {
        RaceUtility.DecomposeID(id, out _, out int type, out int model, out int variation);
        return $"{type:D2}/{model:D3}/{variation:D2}{variant}{TemplateEnding}";
    }

    public static string createAssetPathToResources(string bundle_name, string asset_path)
    {
        string folder = bundle_name.Replace(BUNDLE_NAME, RESOURCES_NAME);
        int dot = asset_path.LastIndexOf('.');
        if (dot >= 0)
            asset_path = asset_path[..dot];
        folder = folder.Replace(REPLACE_KEYWORD + "/", "");
        int at = folder.IndexOf(RESOURCES_NAME, StringComparison.Ordinal);
        if (at >= 0)
            folder = folder[Math.Min(folder.Length, at + RESOURCES_NAME.Length + 1)..];
        return folder + "/" + asset_path;
    }

    private static void ListenForLowMemory(bool on)
    {
        EngineObject.Destroy(s_low_memory);
        s_low_memory = on ? CoroutineHelper.Instance.AddComponent<LowMemoryListener>() : null;
    }

    private sealed class LowMemoryListener : Component
    {
        protected override void OnLowMemory() => ClearCache();
    }
}
