/*
 * Loads scenes by id and keeps the order of the requests. Load and Preload each put a description
 * in a queue, and its operation starts at once or when the scene's bundle has come. The owner
 * polls GetLoadFinishedRequest, which looks at the head only, finds the scene's root object and
 * gives the request back. Reservations wait outside the queue until a Load or Preload of the same
 * id takes them over or CancelReserve drops them. Parked scenes, put in the cache by Unload or by
 * a finished preload, need no new load.
 */
namespace Tavrin.Client.Shell;

/// <summary>Turns scene ids into scenes and hands them over one at a time, in the order of the requests.</summary>
public sealed class SceneLoader(AssetBundleStock? bundles)
{
    /// <summary>One load that waits to be handed over.</summary>
    private sealed class LoadSceneDescription(SceneID id, SceneRequest request)
    {
        public readonly SceneID Id = id;
        public readonly SceneRequest Request = request;
        /// <summary>
        /// Null while the bundle is still on its way, so the description doesn't count as finished
        /// yet; it stays null when the load fails.
        /// </summary>
        public SceneLoading? Operation;

        /// <summary>Nothing more will come: a parked scene, or one that can't be had.</summary>
        public bool IsSettled;
        public bool IsFinished => IsSettled || Operation is { IsDone: true };
    }

    /// <summary>A load whose activation is held back; progress stops at 0.9.</summary>
    public sealed class ReserveRequest
    {
        internal SceneLoading? scene_req;
        internal bool IsFailed;
        /// <summary>
        /// A failure reads as 1, so waiting for 0.9 ends either way; before the bundle has come it
        /// reads 0.
        /// </summary>
        public float progress => IsFailed ? 1 : scene_req?.Progress ?? 0;
    }

    private readonly Queue<LoadSceneDescription> m_init_scene_queue = new();
    /// <summary>
    /// One reservation an id. A failed one stays until Load, Preload or CancelReserve takes it out.
    /// </summary>
    private readonly Dictionary<SceneID, ReserveRequest> m_reserved_request = [];
    private readonly SceneCache m_scene_cache = new();

    public bool IsLoading => m_init_scene_queue.Count > 0;

    public bool IsCached(SceneID id) => m_scene_cache.Has(id);

    /// <summary>The handle of a load in flight.</summary>
    public SceneRequest? Get(SceneID id) => m_init_scene_queue.FirstOrDefault(d => d.Id == id)?.Request;

    public SceneRequest Load(SceneID id, string label, SceneRequest? handle = null)
    {
        var description = new LoadSceneDescription(id, handle ?? new SceneRequest());
        if (m_scene_cache.Has(id))
        {
            description.Request.LoadedSceneObject = m_scene_cache.Get(id);
            description.IsSettled = true;
        }
        else
            Start(description, label);
        // A parked scene queues too: if A is still loading and B is parked, B is handed over after
        // A.
        m_init_scene_queue.Enqueue(description);
        return description.Request;
    }

    public SceneRequest? Preload(SceneID id, string label)
    {
        if (SceneTable.GetBuildName(id) is null)
            return null;
        var description = new LoadSceneDescription(id, new SceneRequest { IsPreload = true });
        // The request of a scene that is parked already comes back without a LoadedSceneObject.
        if (m_scene_cache.Has(id))
            description.IsSettled = true;
        else
            Start(description, label);
        m_init_scene_queue.Enqueue(description);
        return description.Request;
    }

    /// <summary>Begins a load without activating it; the next <see cref="Load"/> of the id takes it over.</summary>
    public ReserveRequest? Reserve(SceneID id, string label)
    {
        if (m_scene_cache.Has(id) || SceneTable.GetBuildName(id) is not { } name || m_reserved_request.ContainsKey(id))
            return null;
        var reservation = new ReserveRequest();
        // Must be entered before WithBundle, which may call back at once, and the callback looks
        // the reservation up.
        m_reserved_request[id] = reservation;
        WithBundle(id, label, has_bundle =>
        {
            // The bundle may come after the reservation was taken over, cancelled or replaced by a
            // newer one of the same id. Comparing the object, not just the id, stops a load that
            // nobody would own.
            if (!m_reserved_request.TryGetValue(id, out ReserveRequest? current) || current != reservation)
                return;
            if (has_bundle)
                reservation.scene_req = Begin(name, allow_activation: false);
            else
                reservation.IsFailed = true;
        });
        return reservation;
    }

    /// <summary>Gives a reservation up: the scene is loaded to its end and thrown away.</summary>
    public void CancelReserve(SceneID id)
    {
        // If the load hasn't begun, removing the entry is enough: the bundle's callback finds it
        // gone and stops.
        if (!m_reserved_request.Remove(id, out ReserveRequest? reservation) || reservation.scene_req is not { } operation)
            return;
        // A held load can't complete, so it has to be activated before it can be unloaded.
        operation.AllowActivation = true;
        operation.Completed += () =>
        {
            if (operation.Scene is { } scene)
                App.Current.Scenes.UnloadAsync(scene);
        };
    }

    /// <summary>The first request if its load has finished, else none: later ones wait behind it.</summary>
    public SceneRequest? GetLoadFinishedRequest(out SceneID id)
    {
        // The id is set even when none is returned: that of the waiting head, or 0 for an empty
        // queue.
        id = m_init_scene_queue.TryPeek(out LoadSceneDescription? first) ? first.Id : 0;
        if (first is not { IsFinished: true })
            return null;
        m_init_scene_queue.Dequeue();
        // Parked scenes have their object already. A failed load has no operation, so its request
        // goes out with LoadedSceneObject null.
        if (first.Request.LoadedSceneObject == null && first.Operation?.Scene is { } scene)
            FindRootObject(first, scene);
        return first.Request;
    }

    /// <summary>None when the scene was parked instead.</summary>
    public Operation? Unload(SceneObject scene)
    {
        if (scene.Manifest?.IsCachedOnUnload != true)
            return App.Current.Scenes.UnloadAsync(scene.Scene);
        m_scene_cache.Put(scene);
        return null;
    }

    private void Start(LoadSceneDescription description, string label)
    {
        // The reservation is removed even if its load hasn't begun; then this description starts
        // its own below.
        if (m_reserved_request.Remove(description.Id, out ReserveRequest? reserved) && reserved.scene_req is { } operation)
        {
            operation.AllowActivation = true;
            description.Operation = operation;
            return;
        }
        WithBundle(description.Id, label, has_bundle =>
        {
            // A failure settles the description, otherwise it would block all that wait behind it
            // in the queue.
            if (has_bundle && SceneTable.GetBuildName(description.Id) is { } name)
                description.Operation = Begin(name, allow_activation: true);
            else
                description.IsSettled = true;
        });
    }

    private static SceneLoading Begin(string name, bool allow_activation)
    {
        SceneLoading operation = App.Current.Scenes.LoadAsync(name);
        operation.AllowActivation = allow_activation;
        return operation;
    }

    /// <summary>
    /// Calls back before it returns when there is no label (true) or no bundle can be requested
    /// (false); otherwise when the bundle request completes.
    /// </summary>
    private void WithBundle(SceneID id, string label, Action<bool> then)
    {
        if (label.Length == 0)
            then(true);
        else if (bundles?.Request(Key128.Parse(label), id) is { } request)
            request.on_completed.AddListener(done => then(!done.is_error));
        else
            then(false);
    }

    private void FindRootObject(LoadSceneDescription description, Scene scene)
    {
        var found = SceneObject.FindIn(scene);
        description.Request.LoadedSceneObject = found;
        if (!found.IsAlive() || description.Id == SceneID.Resident)
            return;
        // The scene's own camera must not draw before SceneCanvasSetUp replaces it with the shared
        // one.
        if (found.CanvasCamera != null)
            found.CanvasCamera!.Enabled = false;
        if (description.Request.IsPreload)
            m_scene_cache.Put(found);
    }
}
