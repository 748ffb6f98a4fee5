namespace Tavrin.Engine;

/// <summary>A set of top-level objects that are loaded and unloaded together.</summary>
public sealed class Scene
{
    private readonly List<GameObject> m_roots = [];

    internal Scene(string name) => Name = name;

    public string Name { get; }
    public bool IsLoaded { get; internal set; }

    /// <summary>False once it was unloaded.</summary>
    public bool IsValid { get; internal set; } = true;
    public IReadOnlyList<GameObject> RootObjects => m_roots;

    internal bool IsTemplates { get; init; }

    internal void AddRoot(GameObject root) => m_roots.Add(root);

    internal void RemoveRoot(GameObject root) => m_roots.Remove(root);

    internal int IndexOfRoot(GameObject root) => m_roots.IndexOf(root);

    internal void MoveRoot(GameObject root, int index)
    {
        m_roots.Remove(root);
        m_roots.Insert(Math.Clamp(index, 0, m_roots.Count), root);
    }
}
