namespace Tavrin.Engine;

/// <summary>A scene on its way in. Progress stops at 0.9 until activation is allowed.</summary>
public sealed class SceneLoading : Operation
{
    internal SceneLoading(string name) => SceneName = name;

    public string SceneName { get; }

    /// <summary>Set when the scene's objects exist: from the frame of activation on.</summary>
    public Scene? Scene { get; internal set; }
    public bool AllowActivation { get; set; } = true;
    internal Operation<NodeTemplate>? Content;
}

/// <summary>Scenes side by side. Loading and unloading happen in later frames; one of the scenes is the active one, where new objects
/// go.</summary>
public sealed class SceneLoader
{
    private readonly List<Scene> m_loaded = [];
    private readonly List<SceneLoading> m_loading = [];
    private readonly List<(Scene scene, Operation done, int frame)> m_unloading = [];

    internal SceneLoader()
    {
        Lasting = new Scene("Lasting") { IsLoaded = true };
        Templates = new Scene("Templates") { IsLoaded = true, IsTemplates = true };
        Active = Lasting;
        m_loaded.Add(Lasting);
    }

    /// <summary>Holds the objects that outlive scenes. Always the first of <see cref="Loaded"/>.</summary>
    public Scene Lasting { get; }
    internal Scene Templates { get; }
    public IReadOnlyList<Scene> Loaded => m_loaded;
    public Scene Active { get; private set; }

    /// <summary>Where new objects go: the active scene, or the one that is being set up.</summary>
    internal Scene Target => m_target ?? Active;
    private Scene? m_target;

    /// <summary>Loads the built scene of that name beside the others.</summary>
    public SceneLoading LoadAsync(string name)
    {
        var loading = new SceneLoading(name) { Content = App.Current.Assets.LoadAsync<NodeTemplate>("Scenes/" + name) };
        m_loading.Add(loading);
        return loading;
    }

    /// <summary>Destroys the scene's objects in a later frame; their destroy hooks run then.</summary>
    public Operation UnloadAsync(Scene scene)
    {
        var done = new Operation<bool>();
        m_unloading.Add((scene, done, App.Current.Clock.FrameNumber));
        return done;
    }

    public Scene? Find(string name) => m_loaded.Find(s => s.Name == name);

    public bool SetActive(Scene scene)
    {
        if (!scene.IsLoaded || !scene.IsValid)
            return false;
        Active = scene;
        return true;
    }

    /// <summary>Moves a top-level object to another scene.</summary>
    public void Move(GameObject root, Scene scene)
    {
        if (root.Transform.Parent is not null)
            throw new InvalidOperationException($"{root.Name} is not at the top level");
        root.Scene.RemoveRoot(root);
        root.Transform.AdoptScene(scene);
        scene.AddRoot(root);
    }

    /// <summary>The object outlives all scenes.</summary>
    public void KeepForever(GameObject target)
    {
        if (target.Transform.Parent is not null)
            target.Transform.SetParent(null);
        Move(target, Lasting);
    }

    internal void Advance()
    {
        int frame = App.Current.Clock.FrameNumber;
        for (int i = 0; i < m_unloading.Count; i++)
        {
            (Scene scene, Operation done, int asked) = m_unloading[i];
            if (asked == frame)
                continue;
            m_unloading.RemoveAt(i--);
            Remove(scene);
            done.Complete();
        }
        for (int i = 0; i < m_loading.Count; i++)
        {
            SceneLoading loading = m_loading[i];
            if (!loading.Content!.IsDone)
            {
                loading.Progress = loading.Content.Progress * 0.9f;
                continue;
            }
            loading.Progress = 0.9f;
            if (loading.Content.Error is null && !loading.AllowActivation)
                continue;
            m_loading.RemoveAt(i--);
            if (loading.Content.Error is not null || loading.Content.Result is null)
            {
                Log.Error($"scene '{loading.SceneName}' could not be loaded");
                loading.Complete(loading.Content.Error ?? new FileNotFoundException(loading.SceneName));
                continue;
            }
            loading.Scene = Place(loading.SceneName, loading.Content.Result);
            loading.Complete();
        }
    }

    private Scene Place(string name, NodeTemplate content)
    {
        var scene = new Scene(name);
        m_loaded.Add(scene);
        m_target = scene;
        try
        {
            // A scene file has one root; its children are the scene's top-level objects when it says so.
            Copier.Instantiate(content.Root, null, keepWorldPlacement: false);
        }
        finally
        {
            m_target = null;
        }
        scene.IsLoaded = true;
        return scene;
    }

    internal void RemoveAll()
    {
        foreach (Scene scene in m_loaded.ToArray())
            if (!ReferenceEquals(scene, Lasting))
                Remove(scene);
        foreach (GameObject root in Lasting.RootObjects.ToArray())
            EngineObject.Destroy(root);
    }

    private void Remove(Scene scene)
    {
        if (!scene.IsValid)
            return;
        foreach (GameObject root in scene.RootObjects.ToArray())
            EngineObject.Destroy(root);
        App.Current.Removals.Run();
        scene.IsLoaded = scene.IsValid = false;
        m_loaded.Remove(scene);
        if (ReferenceEquals(Active, scene))
            Active = m_loaded[^1];
    }
}
