namespace Tavrin.Client.Shell;

/// <summary>The history of active scenes; the last one is current.</summary>
public sealed class ActiveSceneChanger
{
    private readonly List<SceneID> m_scene_stack = [];

    /// <summary>Raised before the new scene is current, so that listeners still see the one before.</summary>
    public SceneEvent<SceneID> OnActiveSceneChanged { get; } = new();
    public int SceneHistoryCount => m_scene_stack.Count;

    public SceneID GetStackedSceneID(int index) => m_scene_stack[index];

    public SceneID GetCurrent() => m_scene_stack.Count > 0 ? m_scene_stack[^1] : 0;

    public SceneID GetPrevSceneID() => m_scene_stack.Count > 1 ? m_scene_stack[^2] : 0;

    public void Set(SceneObject? scene)
    {
        if (!scene.IsAlive())
            return;
        if (m_scene_stack.Count > 0)
            Activate(scene);
        m_scene_stack.Add(scene.SceneID);
    }

    /// <summary>Steps back; answers the id that left.</summary>
    public SceneID SetPrevScene()
    {
        SceneID left = GetCurrent();
        if (m_scene_stack.Count > 0)
            m_scene_stack.RemoveAt(m_scene_stack.Count - 1);
        if (m_scene_stack.Count > 0 && SceneStock.GetSceneObject(GetCurrent()) is { } current)
            Activate(current);
        return left;
    }

    public void RemoveFromHistory(SceneID id) => m_scene_stack.RemoveAll(one => one == id);

    private void Activate(SceneObject scene)
    {
        App.Current.Scenes.SetActive(scene.Scene);
        OnActiveSceneChanged.Invoke(scene.SceneID);
    }
}
