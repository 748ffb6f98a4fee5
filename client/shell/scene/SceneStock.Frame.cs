/*
 * Runs the manager's work of each frame. OnUpdate performs a waiting request, takes over a
 * finished load and watches the closing animations; OnLateUpdate takes down the scenes queued for
 * unloading. A loaded scene is filed in m_scenes and initialised before its request's listeners
 * run. A closing flag stays set until Forget clears it or OnUpdate finds the scene gone, and
 * requests wait as long as one is set.
 */
namespace Tavrin.Client.Shell;

public sealed partial class SceneStock
{
    protected override void OnUpdate()
    {
        if (ExceptionBoardHolder.HasError)
        {
            ErrorTransition.Run(ExceptionBoardHolder.CurrentErrorMessage, ExceptionBoardHolder.IsNetworkServiceError);
            DropDeferred();
        }
        // Comes after DropDeferred, so that a request barred by an error is not performed in the
        // same frame.
        PerformDeferred();
        TakeOverLoaded();
        foreach (SceneID id in SCENE_IDS)
        {
            if (!m_is_closing_scenes[(int)id])
                continue;
            // The scene is gone already. A flag left set would hold back every later request,
            // since HasToWait looks at all of them.
            if (SceneOf(id) is not { } scene)
                m_is_closing_scenes[(int)id] = false;
            else if (scene.IsCloseAnimationEnd)
            {
                // Reset so that the next frame does not queue the id again; the closing flag
                // itself stays until the unload is over.
                scene.ResetCloseAnimationEndFlag();
                m_unload_request_scenes.Enqueue(id);
            }
        }
    }

    /// <summary>At most one finished load a frame, in the order of the requests.</summary>
    private void TakeOverLoaded()
    {
        if (m_scene_loader.GetLoadFinishedRequest(out SceneID id) is not { } request)
            return;
        SceneObject? scene = request.LoadedSceneObject.OrNull();
        if (scene is null && !request.IsPreload)
        {
            // It can't be had: nobody uses it, nor what it would have brought along.
            foreach (int user in UsersOf(id).ToArray())
                UsersOf(id).Remove(user);
            ReturnSubScenes(id);
        }
        else if (scene is not null && !request.IsPreload)
        {
            if (!UsersOf(id).Exists)
            {
                m_scene_loader.Unload(scene); // returned before it had loaded
                request.LoadedSceneObject = scene = null;
            }
            else
            {
                // The request's music goes before the manifest's; with neither, the music is left
                // unchanged.
                scene.BGMID = request.BGMID ?? m_manifests[id]?.BGMID ?? SceneManifest.UNCHANGED_BGM;
                // Filed before Initialize, so that listeners there can already find the scene by
                // its id.
                m_scenes[(int)id] = scene;
                Initialize(scene, request.Arg);
            }
        }
        // Set after a failed load too, so a routine that waited goes on and has to test
        // LoadedSceneObject for null.
        request.isDone = true;
        request.OnLoadEnd.Invoke(scene);
        if (scene is not null && !request.IsPreload)
            OnLoad.Invoke(scene.SceneID);
    }

    private void Initialize(SceneObject scene, object?[] args)
    {
        SceneCanvasSetUp.Run(scene, m_canvas_camera.OrNull());
        if (scene.SceneID != SceneID.Resident)
            scene.AssetBundleStock = m_asset_bundle_stock;
        TransitPointScene? transit =
            scene.Manifest?.HasCategoryTag(SceneCategoryTagDefines.TransitPoint) == true ? scene.TransitPoint : null;
        transit?.SetArguments(args);
        if (scene.EnabledActiveScene)
        {
            // Must come before ReturnTagDependentScenes, which judges the companions by the
            // current scene.
            m_active_scene_changer.Set(scene);
            if (transit is not { NeedWaitClosingPrevScene: true })
                ReturnTagDependentScenes();
            else
                transit.OnClosingPrevSceneEvent.AddListener(ReturnTagDependentScenes);
        }
        m_canvas_order.Enter(scene);
        scene.OnInitializeEnd.Invoke(scene, args);
        OnInitializeEnd.Invoke(scene);
    }

    /// <summary>Takes scenes down when everything else of the frame has run.</summary>
    protected override void OnLateUpdate()
    {
        // Runs until the queue is empty, so a scene without an animator that a finished listener
        // closes goes in this same frame.
        while (m_unload_request_scenes.TryDequeue(out SceneID id))
            if (SceneOf(id) is { } scene)
                TakeDown(id, scene);
        m_canvas_order.Refresh(m_scene_of, m_users_of);
    }

    private void TakeDown(SceneID id, SceneObject scene)
    {
        // Out of the history first: what listeners of the finished event ask for comes from the scene below.
        if (m_active_scene_changer.GetCurrent() == id)
            m_active_scene_changer.SetPrevScene();
        m_active_scene_changer.RemoveFromHistory(id);
        scene.OnFinished.Invoke(scene.FinishedArg);
        scene.OnFinished.RemoveAllListeners(); // they would keep the scene that opened it in memory, and whoever opened that one
        scene.AssetBundleStock?.ReturnAll(id);
        OnUnload.Invoke(id);
        // The unload may end in a later frame, so the canvas is hidden now.
        if (scene.SceneCanvas.IsAlive())
            scene.SceneCanvas.Enabled = false;
        if (m_scene_loader.Unload(scene) is { } unloading)
            unloading.Completed += () => Forget(id, scene);
        else
            Forget(id, scene);
        ReturnTagDependentScenes();
        m_canvas_order.Leave(id);
    }

    private void Forget(SceneID id, SceneObject scene)
    {
        // Compares references because the scene object may be destroyed by now. If the slot holds
        // another object, that one and its closing flag are left alone.
        if (!ReferenceEquals(m_scenes[(int)id], scene))
            return;
        m_scenes[(int)id] = null;
        m_is_closing_scenes[(int)id] = false;
    }
}
