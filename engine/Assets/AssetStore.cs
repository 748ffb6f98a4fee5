using System.Collections.Concurrent;

namespace Tavrin.Engine;

/// <summary>Where assets that refer to others look for them: their own pack first, then the built-in ones.</summary>
public sealed class AssetSource(AssetStore store, AssetPack? pack, string path)
{
    /// <summary>When set, nothing is loaded: it is told what the asset would ask for.</summary>
    internal Action<string>? Notes { get; init; }

    /// <summary>The path of the asset that is being read.</summary>
    public string Path { get; } = path;

    /// <param name="asLight">Whether textures will be drawn in space, not on the interface.</param>
    public T? Load<T>(string path, bool asLight = true)
        where T : EngineObject
    {
        if (path.Length == 0)
            return null;
        Notes?.Invoke(path);
        return Notes is null ? store.LoadFrom<T>(pack, path, complain: true, asLight) : null;
    }
}

/// <summary>
/// All assets by path. Built-in packs are mounted at the start; bundles come and go. An asset is read once and shared while its pack is
/// there.
/// A missing one is named once in the log and answers null.
/// </summary>
public sealed class AssetStore
{
    /// <summary>Replaced as a whole when a pack comes: workers look into it too.</summary>
    private volatile (AssetPack pack, string below)[] m_built_in = [];

    /// <summary>Workers look into it too.</summary>
    private readonly ConcurrentDictionary<(AssetPack pack, string path), EngineObject> m_read = [];
    private readonly Dictionary<string, EngineObject> m_made = [];

    private const double SecondsAFrame = 0.002;

    /// <summary>Loads whose bytes are here.</summary>
    private readonly Queue<Action> m_arrived = new();

    /// <summary>Textures of the asset that a load is putting together.</summary>
    private List<Task>? m_preparing;

    /// <summary>What a worker has read for it.</summary>
    private Dictionary<(AssetPack pack, string path), object>? m_ahead;

    /// <summary>Adds a built-in pack; later ones win. Below a folder its assets also answer without the endings of their names.</summary>
    public void Mount(AssetPack pack, string below = "") => m_built_in = [(pack, below.Length > 0 ? below + "/" : ""), .. m_built_in];

    /// <summary>Gives an asset made at run time a path, before all packs.</summary>
    public void Put(string path, EngineObject asset) => m_made[path] = asset;

    public IEnumerable<AssetEntry> BuiltIn => m_built_in.SelectMany(p => p.pack.Entries.Select(e => e with { Path = p.below + e.Path }));

    public bool Exists(string path) => m_made.ContainsKey(path) || Find(pack: null, path, out _, out _);

    /// <summary>At once, from the built-in packs. Null when missing.</summary>
    public T? Load<T>(string path)
        where T : EngineObject => LoadFrom<T>(pack: null, path, complain: true);

    /// <param name="path">Of the asset.</param>
    /// <param name="keeps">False for what is needed once: it doesn't stay in memory.</param>
    public T? TryLoad<T>(string path, bool keeps = true)
        where T : EngineObject => LoadFrom<T>(pack: null, path, complain: false, keeps: keeps);

    /// <summary>From the built-in packs, in a later frame.</summary>
    public Operation<T> LoadAsync<T>(string path)
        where T : EngineObject => LoadAsync<T>(pack: null, path);

    internal Operation<T> LoadAsync<T>(AssetPack? pack, string path)
        where T : EngineObject
    {
        var operation = new Operation<T>();
        pack?.Use(true);
        // Another thread reads; the asset itself is put together on the main one.
        var ahead = new Dictionary<(AssetPack, string), object>();
        App.Current.Background.Run(() => ReadAhead(pack, path, ahead)).Completed += () =>
            m_arrived.Enqueue(() =>
            {
                List<Task> preparing = m_preparing = [];
                m_ahead = ahead;
                T? asset = LoadFrom<T>(pack, path, complain: true);
                m_preparing = null;
                m_ahead = null;
                pack?.Use(false);
                if (preparing.Count == 0)
                    Finish();
                else
                    App.Current.Background.Follow(Task.WhenAll(preparing)).Completed += Finish;

                void Finish() => operation.Complete(asset, asset is null ? new FileNotFoundException($"no asset '{path}'") : null);
            });
        return operation;
    }

    /// <summary>On a worker: reads an asset and those that it names. One that holds others is read again when it is put together.</summary>
    private void ReadAhead(AssetPack? pack, string path, Dictionary<(AssetPack, string), object> ahead)
    {
        if (!Find(pack, path, out AssetPack? home, out AssetEntry entry) || !AssetForms.IsForAnyThread(entry.Kind))
            return;
        if (m_read.ContainsKey((home!, entry.Path)) || ahead.ContainsKey((home!, entry.Path)))
            return;
        List<string> named = [];
        object read = AssetForms.Read(entry.Kind, home!.Read(entry), new AssetSource(this, home, entry.Path) { Notes = named.Add });
        if (named.Count == 0)
            ahead[(home, entry.Path)] = read;
        if (read is Mesh mesh)
            _ = mesh.Bounds;
        if (read is NodeData nodes)
            named.AddRange(nodes.NamedAssets().Select(static asset => asset.Path));
        foreach (string other in named)
            ReadAhead(home, other, ahead);
    }

    /// <summary>Puts together what has arrived; the rest waits for the next frame when this one has had enough.</summary>
    internal void Advance()
    {
        double until = App.Current.Clock.RealTime + SecondsAFrame;
        while (m_arrived.TryDequeue(out Action? assemble))
        {
            assemble();
            if (App.Current.Clock.RealTime > until)
                return;
        }
    }

    internal T? LoadFrom<T>(AssetPack? pack, string path, bool complain = true, bool asLight = true, bool keeps = true)
        where T : EngineObject
    {
        if (m_made.TryGetValue(path, out EngineObject? made) && made is T ready)
            return ready;
        if (!Find(pack, path, out AssetPack? home, out AssetEntry entry))
        {
            if (complain)
                Log.Once(LogLevel.Warning, $"missing asset '{path}' ({typeof(T).Name})");
            return null;
        }
        if (m_read.TryGetValue((home!, entry.Path), out EngineObject? known) && !known.IsDestroyed)
            return Fit<T>(known, path);
        try
        {
            object read = m_ahead?.GetValueOrDefault((home!, entry.Path))
                ?? AssetForms.Read(entry.Kind, home!.Read(entry), new AssetSource(this, home, entry.Path));
            EngineObject asset = read is NodeData nodes
                ? NodeTemplate.Build(nodes, new AssetSource(this, home, entry.Path))
                : (EngineObject)read;
            if (asset.Name.Length == 0)
                asset.Name = entry.Path[(entry.Path.LastIndexOf('/') + 1)..];
            if (keeps && !home!.IsReleased)
                m_read[(home, entry.Path)] = asset;
            // Workers prepare what will be drawn soon; loads that are under way wait for them, also when they are fast: runs repeat.
            if (asset is Texture texture && App.Current.Drawing.Prepare(texture, asLight) is { } preparing)
                m_preparing?.Add(preparing);
            return Fit<T>(asset, path);
        }
        catch (Exception e)
        {
            Log.Once(LogLevel.Error, $"asset '{path}' can't be read: {e.Message}");
            return null;
        }
    }

    /// <summary>What was read before; nothing is read for it.</summary>
    internal T? Known<T>(AssetPack pack, string path)
        where T : EngineObject =>
        Find(pack, path, out AssetPack? home, out AssetEntry entry)
        && m_read.TryGetValue((home!, entry.Path), out EngineObject? known)
        && !known.IsDestroyed
            ? Fit<T>(known, path)
            : null;

    private static T? Fit<T>(EngineObject asset, string path)
        where T : EngineObject
    {
        if (asset is T fits)
            return fits;
        if (asset is NodeTemplate template && typeof(T) == typeof(GameObject))
            return (T)(EngineObject)template.Root;
        if (asset is NodeTemplate with && typeof(Component).IsAssignableFrom(typeof(T)) && with.Root.GetComponent(typeof(T)) is T component)
            return component;
        if (asset is Sprite sprite && typeof(T) == typeof(Texture))
            return (T)(EngineObject)sprite.Texture!;
        Log.Once(LogLevel.Error, $"asset '{path}' is a {asset.GetType().Name}, not a {typeof(T).Name}");
        return null;
    }

    private bool Find(AssetPack? pack, string path, out AssetPack? home, out AssetEntry entry)
    {
        home = pack;
        if (pack is not null && pack.TryFind(path, out entry))
            return true;
        foreach ((AssetPack mounted, string below) in m_built_in)
        {
            if (!path.StartsWith(below, StringComparison.OrdinalIgnoreCase))
                continue;
            if (below.Length == 0 ? mounted.TryFind(path, out entry) : mounted.TryFindWithoutEnding(path[below.Length..], out entry))
            {
                home = mounted;
                return true;
            }
        }
        entry = default;
        return false;
    }

    /// <summary>What was read of the built-in packs below a folder goes from memory; who asks for it again gets it anew.</summary>
    public void Forget(string below)
    {
        foreach ((AssetPack pack, string folder) in m_built_in)
            if (folder == below + "/")
                Release(pack, destroyAssets: false);
    }

    /// <summary>Forgets a pack's assets, and destroys those that were read when asked to.</summary>
    internal void Release(AssetPack pack, bool destroyAssets)
    {
        foreach ((AssetPack pack, string path) key in m_read.Keys.Where(k => ReferenceEquals(k.pack, pack)).ToArray())
        {
            if (destroyAssets)
                EngineObject.Destroy(m_read[key]);
            m_read.TryRemove(key, out _);
        }
    }
}

/// <summary>A downloaded pack.</summary>
public sealed class AssetBundle
{
    private readonly AssetPack m_pack;

    private AssetBundle(AssetPack pack) => m_pack = pack;

    /// <summary>Fails when the file's checksum is another one; 0 checks nothing.</summary>
    public static Operation<AssetBundle> LoadFromFileAsync(string file, uint checksum = 0) =>
        App.Current.Background.Run(() =>
        {
            if (checksum != 0 && AssetPack.ChecksumOf(file) != checksum)
                throw new InvalidDataException($"{Path.GetFileName(file)} is damaged");
            return new AssetBundle(AssetPack.Open(file));
        });

    public T? Load<T>(string path)
        where T : EngineObject => App.Current.Assets.LoadFrom<T>(m_pack, path, complain: true);

    public Operation<T> LoadAsync<T>(string path)
        where T : EngineObject => App.Current.Assets.LoadAsync<T>(m_pack, path);

    /// <summary>An asset that is in memory since an earlier load; otherwise none.</summary>
    public T? Known<T>(string path)
        where T : EngineObject => App.Current.Assets.Known<T>(m_pack, path);

    /// <summary>Assets that were taken stay usable unless they are to be destroyed.</summary>
    public void Unload(bool destroyAssets)
    {
        App.Current.Assets.Release(m_pack, destroyAssets);
        m_pack.Dispose();
    }
}
