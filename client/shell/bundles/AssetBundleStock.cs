using System.Collections;

namespace Tavrin.Client.Shell;

/// <summary>The book of loaded bundles and of the scenes that use them. A bundle goes late in the frame in which its last scene
/// went.</summary>
public sealed class AssetBundleStock : DataAsset
{
    /// <summary>What is shown waits for its pictures so long.</summary>
    public const float SECONDS_FOR_PICTURES = 0.4f;

    private const int SIMULTANEOUSLY_LOAD_COUNT_MAX = 10;

    private readonly Dictionary<Key128, AssetBundle> m_asset_bundles = [],
        m_unload_candidate = [];
    private readonly Dictionary<Key128, IntSet> m_used_scenes = [];
    private readonly Queue<(AssetBundleFileRequestBase request, AssetBundle bundle, string file)> m_waiting_files = new();
    private readonly List<(Operation loading, AssetBundle bundle)> m_loading_files = [];
    private AssetBundleCache m_cache = null!;
    private bool m_needs_unload;
    private int m_awaited_files;

    protected override void OnEnabled() => m_cache = DataAsset.Get<AssetBundleCache>();

    internal void Start()
    {
        m_cache.OnLoadEnd.AddListener(request =>
        {
            m_asset_bundles[request.label] = request.asset_bundle!;
            PutAsideIfUnused(request.label); // whoever asked may have gone meanwhile
        });
        m_cache.OnDownloadEnd.AddListener(key =>
        {
            if (m_asset_bundles.Remove(key, out AssetBundle? old))
                old.Unload(destroyAssets: false); // a newer file is here
        });
        SceneStock.OnLoad.AddListener(FollowLoad);
        SceneStock.OnUnload.AddListener(FollowUnload);
    }

    /// <summary>Pictures and the like are on their way to somebody.</summary>
    public bool IsReadingFiles => m_awaited_files > 0;

    /// <summary>A routine: over when nothing has been on its way for two frames, or when that takes long.</summary>
    public IEnumerator AwaitFiles()
    {
        const int CALM_FRAMES = 2;
        double latest = App.Current.Clock.UnscaledTime + SECONDS_FOR_PICTURES;
        int calm_frames = 0;
        for (int frame = 0; frame < CALM_FRAMES || calm_frames < CALM_FRAMES && App.Current.Clock.UnscaledTime < latest; frame++)
        {
            yield return null;
            calm_frames = IsReadingFiles ? 0 : calm_frames + 1;
        }
    }

    public AssetBundle? this[Key128 key] => m_asset_bundles.GetValueOrDefault(key);

    public bool Contains(Key128 key) => m_asset_bundles.ContainsKey(key);

    public string? GetAssetBundlePath(string label) => m_cache.GetAssetBundlePath(label);

    public AssetBundleAssetAddress GetAssetBundleAddress(string bundle_path, string file_name) =>
        m_cache.GetAssetBundleAddress(bundle_path, file_name);

    public IReadOnlyList<AssetBundleDescription.SoundFileDescription> GetSoundFileDescription() => m_cache.GetSoundFileDescriptions();

    public ulong GetCacheVersion() => m_cache.CachedAssetBundleIndexVersion;

    public bool HasClearedCache() => !m_cache.IsExistingCache();

    private IntSet UsersOf(Key128 key) =>
        m_used_scenes.TryGetValue(key, out IntSet? users) ? users : m_used_scenes[key] = new IntSet(SceneObject.SCENE_ID_COUNT);

    /// <summary>Loads a bundle for a scene, after those that it needs. None before a catalogue was fetched.</summary>
    public AssetBundleRequest? Request(Key128 key, SceneID scene)
    {
        if (m_unload_candidate.Remove(key, out AssetBundle? revived))
            m_asset_bundles[key] = revived;
        if (this[key] is { } loaded)
        {
            UsersOf(key).Add((int)scene);
            var ready = new AssetBundleRequest(key) { asset_bundle = loaded };
            App.Current.MainThread.Post(() => ready.Complete()); // the caller listens after this call
            return ready;
        }
        foreach (Key128 needed in m_cache.GetAssetBundleDependency(key))
            if (needed != key && !Contains(needed) && !m_cache.IsInDownloader(needed))
                Request(needed, scene);
        if (m_cache.Request(key) is not { } request)
            return null;
        UsersOf(key).Add((int)scene); // several scenes may wait for one load
        request.is_need_deploy = m_cache.IsBundleContainsRawData(key.ToStringWithCache());
        return request;
    }

    public void Return(Key128 key, SceneID scene)
    {
        if (!m_used_scenes.TryGetValue(key, out IntSet? users))
            return;
        users.Remove((int)scene);
        PutAsideIfUnused(key);
    }

    private void PutAsideIfUnused(Key128 key)
    {
        if (UsersOf(key).Exists || !m_asset_bundles.Remove(key, out AssetBundle? unused))
            return;
        m_unload_candidate[key] = unused;
        m_needs_unload = true;
    }

    public void ReturnAll(SceneID scene)
    {
        foreach ((Key128 key, IntSet users) in m_used_scenes)
            if (users.Contains((int)scene))
                Return(key, scene);
    }

    public void RequestUnload() => m_needs_unload |= m_unload_candidate.Count > 0;

    /// <summary>Forgets all bundles in memory; the files stay.</summary>
    public void ClearCacheAllOnMemory()
    {
        foreach ((AssetBundleFileRequestBase request, _, _) in m_waiting_files)
            request.Finish(asset: null, error: true);
        m_waiting_files.Clear();
        m_used_scenes.Clear();
        foreach ((Key128 key, AssetBundle bundle) in m_asset_bundles)
            m_unload_candidate[key] = bundle;
        m_asset_bundles.Clear();
        m_needs_unload = true;
    }

    public void ClearCacheAll()
    {
        ClearCacheAllOnMemory();
        UnloadCandidates();
        m_cache.ClearAll();
    }

    /// <summary>One asset by its place in the asset tree, if it is in memory already.</summary>
    public T? Known<T>(string bundle_path, string file_name, SceneID scene)
        where T : EngineObject
    {
        (string bundle_name, string name) = GetAssetBundleAddress(bundle_path, file_name);
        var key = Key128.Parse(bundle_name);
        if (!key.IsSet || name.Length == 0 || this[key]?.Known<T>(name) is not { } known)
            return null;
        UsersOf(key).Add((int)scene);
        return known;
    }

    /// <summary>Loads one asset by its place in the asset tree; fetches its bundle first if need be.</summary>
    public AssetBundleFileRequest<T> LoadAsync<T>(string bundle_path, string file_name, SceneID scene)
        where T : EngineObject
    {
        var file = new AssetBundleFileRequest<T>();
        m_awaited_files++;
        file.Completed += () => m_awaited_files--;
        (string bundle_name, string name) = GetAssetBundleAddress(bundle_path, file_name);
        var key = Key128.Parse(bundle_name);
        if (!key.IsSet || name.Length == 0)
            file.Finish(asset: null, error: true);
        else if (this[key] is { } loaded)
        {
            UsersOf(key).Add((int)scene); // or it would go with the scene that brought it, while this file is being read
            m_waiting_files.Enqueue((file, loaded, name));
        }
        else if (Request(key, scene) is { } request)
            request.on_completed.AddListener(done =>
            {
                if (done is { is_error: false, asset_bundle: { } bundle })
                    m_waiting_files.Enqueue((file, bundle, name));
                else
                    file.Finish(asset: null, error: true);
            });
        else
            file.Finish(asset: null, error: true);
        return file;
    }

    internal void Update()
    {
        m_loading_files.RemoveAll(static file => file.loading.IsDone);
        for (
            int left = m_waiting_files.Count;
            left > 0 && m_waiting_files.TryDequeue(out (AssetBundleFileRequestBase request, AssetBundle bundle, string file) next);
            left--
        )
            if (next.request.FinishIfKnown(next.bundle, next.file)) { } // lists that were seen before have their pictures at once
            else if (m_loading_files.Count < SIMULTANEOUSLY_LOAD_COUNT_MAX)
                m_loading_files.Add((next.request.Begin(next.bundle, next.file), next.bundle));
            else
                m_waiting_files.Enqueue(next);
    }

    internal void LateUpdate()
    {
        if (!m_needs_unload)
            return;
        m_needs_unload = false;
        UnloadCandidates();
    }

    internal void LowMemory() => m_needs_unload = true;

    private void UnloadCandidates()
    {
        foreach ((Key128 key, AssetBundle bundle) in m_unload_candidate)
        {
            // Someone still waits for something out of it, or reads it.
            if (
                m_waiting_files.Any(file => file.bundle == bundle)
                || m_loading_files.Exists(file => !file.loading.IsDone && file.bundle == bundle)
            )
                continue;
            bundle.Unload(destroyAssets: false);
            m_unload_candidate.Remove(key);
        }
        m_needs_unload = m_unload_candidate.Count > 0;
    }

    private void FollowLoad(SceneID id)
    {
        if (SceneStock.GetSceneManifest(id) is not { } manifest)
            return;
        foreach (Key128 key in manifest.UseAssetBundles)
            if (m_cache.IsListed(key))
                Request(key, id);
    }

    private void FollowUnload(SceneID id)
    {
        if (SceneStock.GetSceneManifest(id) is not { } manifest)
            return;
        foreach (Key128 key in manifest.UseAssetBundles)
            Return(key, id);
    }
}

/// <summary>Drives bundle cache and stock.</summary>
[Order(SceneStock.ORDER + 10)]
public sealed class AssetBundleUpdater : Component
{
    private readonly AssetBundleCache m_cache = DataAsset.Get<AssetBundleCache>();
    private readonly AssetBundleStock m_stock = DataAsset.Get<AssetBundleStock>();

    protected override void OnCreated() => m_stock.Start();

    protected override void OnUpdate()
    {
        m_cache.Update();
        m_stock.Update();
    }

    protected override void OnLateUpdate() => m_stock.LateUpdate();

    protected override void OnLowMemory() => m_stock.LowMemory();
}
