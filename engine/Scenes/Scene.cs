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

    /// <summary>A template lives as long as somebody knows it: kept here, it would outlive its bundle with all its meshes and
    /// pictures.</summary>
    internal void AddRoot(GameObject root)
    {
        if (!IsTemplates)
            m_roots.Add(root);
    }

    internal void RemoveRoot(GameObject root) => m_roots.Remove(root);

    internal int IndexOfRoot(GameObject root) => m_roots.IndexOf(root);

    internal void MoveRoot(GameObject root, int index)
    {
        if (m_roots.Remove(root))
            m_roots.Insert(Math.Clamp(index, 0, m_roots.Count), root);
    }
}
