namespace Tavrin.Client.Shell;

public sealed partial class SceneStock
{
    /// <summary>Performs a request now, or later while a scene is closing.</summary>
    public static SceneRequest RequestScene(SceneID id, SceneID caller, object?[]? args = null) =>
        Instance?.Request(id, caller, args ?? []) ?? new SceneRequest().Refuse();

    /// <summary>Requests a companion.</summary>
    public static SceneRequest RequestSceneWithTag(SceneID id, object?[]? args = null) =>
        Instance?.RequestWithTag(id, args ?? []) ?? new SceneRequest().Refuse();

    /// <summary>Loads a scene hidden; none when it stands already.</summary>
    public static SceneRequest? RequestPreloadScene(SceneID id) =>
        Instance is { } stock && !Contains(id) ? stock.m_scene_loader.Preload(id, stock.m_manifests[id]?.AssetBundleLabel ?? "") : null;

    /// <summary>Starts to load a scene without activating it.</summary>
    public static SceneLoader.ReserveRequest? ReserveScene(SceneID id) =>
        Instance is { } stock ? stock.m_scene_loader.Reserve(id, stock.m_manifests[id]?.AssetBundleLabel ?? "") : null;

    internal static void CancelReserve(SceneID id) => Instance?.m_scene_loader.CancelReserve(id);

    private SceneRequest Request(SceneID id, SceneID caller, object?[] args)
    {
        if (!PassesErrorGate(id, args))
            return new SceneRequest().Refuse();
        if (!HasToWait(id))
            return Perform(id, caller, args, handle: null);
        var handle = new SceneRequest();
        m_request_scene_queue.Enqueue(new DeferredRequest(handle, id, caller, WithTags: false, args));
        return handle;
    }

    private SceneRequest RequestWithTag(SceneID id, object?[] args)
    {
        if (!PassesErrorGate(id, args, with_tag: true))
            return new SceneRequest().Refuse();
        if (!HasToWait(id))
            return PerformWithTag(id, args, handle: null);
        var handle = new SceneRequest();
        m_request_scene_queue.Enqueue(new DeferredRequest(handle, id, SceneID.Resident, WithTags: true, args));
        return handle;
    }

    /// <summary>A scene that is on its way out is no use to who asks for it: it has to come anew.</summary>
    private bool HasToWait(SceneID id) => HasClosingScene || m_unload_request_scenes.Contains(id) || SceneOf(id) is { IsLeaving: true };

    /// <summary>While an error leads back to the title, only that road is open, and what a scene asks for that came through the
    /// fader.</summary>
    private bool PassesErrorGate(SceneID id, object?[] args, bool with_tag = false)
    {
        if (!(with_tag ? ExceptionBoardHolder.HasError : ErrorTransition.IsInProgress))
            return true;
        if (m_active_scene_changer.GetPrevSceneID() == SceneID.FaderScene)
            return true;
        return id == SceneID.FaderScene ? args.Length < 2 || args[1] is SceneID.Title : id is SceneID.Title or SceneID.WebView;
    }

    private SceneRequest PerformWithTag(SceneID id, object?[] args, SceneRequest? handle)
    {
        SceneRequest request = Perform(id, SceneID.Resident, args, handle);
        if (!m_tag_dependent_scenes.Contains(id))
            m_tag_dependent_scenes.Add(id);
        return request;
    }

    private SceneRequest Perform(SceneID id, SceneID caller, object?[] args, SceneRequest? handle)
    {
        SceneManifest? manifest = m_manifests[id];
        if (manifest is not null)
        {
            foreach (SceneID sub in manifest.UseScenesDefine)
                Request(sub, id, []);
            foreach (SceneID companion in manifest.UseScenesWithTagDefine)
                RequestWithTag(companion, []);
            foreach (GameData.UserDataBase table in manifest.UserData)
                table.Synchronize();
        }

        if (SceneOf(id) is { } standing && UsersOf(id).Exists)
        {
            handle ??= new SceneRequest();
            handle.LoadedSceneObject = standing;
            handle.isDone = true;
            if (handle.OnLoadEnd.HasListeners)
                handle.OnLoadEnd.Invoke(standing); // a deferred request whose sender still waits
        }
        else if (m_scene_loader.Get(id) is { } in_flight)
            handle = Join(in_flight, handle);
        else
            handle = m_scene_loader.Load(id, manifest?.AssetBundleLabel ?? "", handle);
        handle.Arg = args;
        if (UsersOf(id).Add((int)caller))
            m_canvas_order.UsersChanged();
        if (manifest is not null)
            foreach (SceneID preload in manifest.PreloadScene)
                m_scene_loader.Preload(preload, manifest.AssetBundleLabel);
        return handle;
    }

    /// <summary>Two requests for a scene that is still loading end together.</summary>
    private static SceneRequest Join(SceneRequest in_flight, SceneRequest? deferred)
    {
        if (deferred is null || deferred == in_flight)
            return in_flight;
        in_flight.OnLoadEnd.AddListener(scene =>
        {
            deferred.LoadedSceneObject = scene;
            deferred.isDone = true;
            deferred.OnLoadEnd.Invoke(scene);
        });
        return in_flight;
    }

    /// <summary>At most one a frame, first in first out.</summary>
    private void PerformDeferred()
    {
        if (!m_request_scene_queue.TryPeek(out DeferredRequest first) || HasToWait(first.Requested))
            return;
        m_request_scene_queue.Dequeue();
        if (first.WithTags)
            PerformWithTag(first.Requested, first.Arg, first.Handle);
        else
            Perform(first.Requested, first.Caller, first.Arg, first.Handle);
    }

    /// <summary>An error drops what was waiting, except for the way to the title.</summary>
    private void DropDeferred()
    {
        for (int count = m_request_scene_queue.Count; count > 0; count--)
        {
            DeferredRequest request = m_request_scene_queue.Dequeue();
            if (PassesErrorGate(request.Requested, request.Arg, request.WithTags))
                m_request_scene_queue.Enqueue(request);
            else
                request.Handle.Refuse();
        }
    }
}
