/*
 * Keeps scenes loaded but hidden, for a quick return. Put hangs a scene's roots below an inactive
 * holder and Get undoes this; Remove and Clear unload instead. Get and Remove both go through
 * Take, so a scene leaves the cache as it is handed out.
 */
namespace Tavrin.Client.Shell;

/// <summary>Scenes that are parked instead of unloaded: all their objects hang below one hidden holder.</summary>
public sealed class SceneCache
{
    private readonly EnumDictionary<SceneID, SceneObject> m_scenes = new();

    public bool Has(SceneID id) => m_scenes.ContainsKey(id);

    public void Put(SceneObject? scene_object)
    {
        if (!scene_object.IsAlive())
            return;
        scene_object.OnCached.Invoke();
        Scene scene = scene_object.Scene;
        // Listed before the holder exists, or the holder would be among the roots and be hung
        // below itself.
        GameObject[] roots = [.. scene.RootObjects];
        var holder = new GameObject("cached");
        if (holder.Scene != scene)
            App.Current.Scenes.Move(holder, scene);
        foreach (GameObject root in roots)
            root.Transform.SetParent(holder.Transform, keepWorldPlacement: false);
        holder.SetActive(false);
        m_scenes[scene_object.SceneID] = scene_object;
    }

    /// <summary>Brings a parked scene back.</summary>
    public SceneObject? Get(SceneID id)
    {
        if (Take(id) is not { } scene_object)
            return null;
        GameObject holder = scene_object.Transform.Root.GameObject;
        // Copied first, because detaching a child changes the list being walked.
        foreach (Transform child in holder.Transform.Children.ToArray())
            child.SetParent(null, keepWorldPlacement: false);
        EngineObject.Destroy(holder);
        scene_object.OnResumed.Invoke();
        return scene_object;
    }

    public void Remove(SceneID id)
    {
        if (Take(id) is { } scene_object)
            App.Current.Scenes.UnloadAsync(scene_object.Scene);
    }

    public void Clear()
    {
        foreach (SceneID id in m_scenes.Keys)
            Remove(id);
    }

    private SceneObject? Take(SceneID id)
    {
        m_scenes.TryGetValue(id, out SceneObject? scene_object);
        m_scenes.Remove(id);
        // The entry goes even if its object has been destroyed; the caller then gets null, as for
        // an unknown id.
        return scene_object.OrNull();
    }
}
