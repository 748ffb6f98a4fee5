namespace Tavrin.Engine;

/// <summary>A named node of the tree with components on it. Its place lies in its <see cref="Transform"/>.</summary>
public sealed class GameObject : EngineObject
{
    private readonly List<Component> m_components = [];
    private bool m_active_self = true;

    public GameObject(string name = "", params Type[] components)
        : this(name, Array.IndexOf(components, typeof(RectTransform)) >= 0, App.Current.Scenes.Target)
    {
        foreach (Type type in components)
            if (type != typeof(RectTransform))
                AddComponent(type);
    }

    internal GameObject(string name, bool rectangle, Scene scene)
    {
        Name = name;
        Transform = rectangle ? new RectTransform() : new Transform();
        Transform.GameObject = this;
        m_components.Add(Transform);
        Scene = scene;
        IsTemplate = scene.IsTemplates;
        ActiveInHierarchy = !IsTemplate;
        scene.AddRoot(this);
    }

    public string Tag { get; set; } = "";

    /// <summary>0 to 31; see <see cref="Layers"/> for names.</summary>
    public int Layer { get; set; }

    /// <summary>A mark for builders; the engine treats static objects like others.</summary>
    public bool IsStatic { get; set; }

    public Transform Transform { get; }
    public RectTransform? RectTransform => Transform as RectTransform;
    public Scene Scene { get; internal set; }

    /// <summary>The object's own flag; it may still be hidden by an inactive object above it.</summary>
    public bool ActiveSelf => m_active_self;

    /// <summary>Own flag and all above are set.</summary>
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>Templates live outside every scene: no hook of theirs ever runs.</summary>
    public bool IsTemplate { get; internal set; }

    public IReadOnlyList<Component> Components => m_components;

    /// <summary>For loops that run every frame: a plain list is walked without allocating.</summary>
    internal List<Component> ComponentList => m_components;

    public void SetActive(bool active)
    {
        if (m_active_self == active)
            return;
        m_active_self = active;
        RefreshActive();
        if (!IsTemplate)
            Transform.Parent?.MarkForLayout();
    }

    public T AddComponent<T>()
        where T : Component => (T)AddComponent(typeof(T));

    public Component AddComponent(Type type)
    {
        Component component = AttachWithoutHooks(type);
        if (!IsTemplate)
        {
            component.RunCreated();
            component.RefreshEnabled();
        }
        return component;
    }

    internal Component AttachWithoutHooks(Type type)
    {
        if (typeof(Transform).IsAssignableFrom(type))
            throw new ArgumentException($"{type.Name} can't be added: every object has one place of its own");
        Component component = ComponentType.Of(type).Create();
        component.GameObject = this;
        m_components.Add(component);
        return component;
    }

    internal void Detach(Component component) => m_components.Remove(component);

    public T? GetComponent<T>()
        where T : class
    {
        for (int i = 0; i < m_components.Count; i++)
            if (!m_components[i].IsDestroyed && m_components[i] is T found)
                return found;
        return null;
    }

    public Component? GetComponent(Type type)
    {
        for (int i = 0; i < m_components.Count; i++)
            if (!m_components[i].IsDestroyed && type.IsInstanceOfType(m_components[i]))
                return m_components[i];
        return null;
    }

    public T GetOrAddComponent<T>()
        where T : Component => GetComponent<T>() ?? AddComponent<T>();

    public T[] GetComponents<T>()
        where T : class
    {
        var found = new List<T>();
        CollectOwn(found);
        return [.. found];
    }

    /// <summary>The first on this object or below, depth first. Inactive objects count only when asked for.</summary>
    public T? GetComponentInChildren<T>(bool includeInactive = false)
        where T : class
    {
        if ((includeInactive || ActiveInHierarchy || IsTemplate) && GetComponent<T>() is { } own)
            return own;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject.GetComponentInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    public T[] GetComponentsInChildren<T>(bool includeInactive = false)
        where T : class
    {
        var found = new List<T>();
        GetComponentsInChildren(includeInactive, found);
        return [.. found];
    }

    /// <summary>Adds to a list of the caller's, so that nothing is allocated for it.</summary>
    public void GetComponentsInChildren<T>(bool includeInactive, List<T> found)
        where T : class
    {
        if (IsDestroyed)
            return;
        if (includeInactive || ActiveInHierarchy || IsTemplate)
            CollectOwn(found);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.GetComponentsInChildren(includeInactive, found);
    }

    /// <summary>The first on this object or above.</summary>
    public T? GetComponentInParent<T>(bool includeInactive = false)
        where T : class
    {
        for (Transform? at = Transform; at is not null; at = at.Parent)
            if ((includeInactive || at.GameObject.ActiveInHierarchy || IsTemplate) && at.GameObject.GetComponent<T>() is { } found)
                return found;
        return null;
    }

    private void CollectOwn<T>(List<T> found)
        where T : class
    {
        for (int i = 0; i < m_components.Count; i++)
            if (!m_components[i].IsDestroyed && m_components[i] is T match)
                found.Add(match);
    }

    internal void SetActiveFlagOnly(bool active) => m_active_self = active;

    /// <summary>Works out the flag from above and runs the enable and disable hooks where it changed.</summary>
    internal void RefreshActive()
    {
        if (IsTemplate)
        {
            ActiveInHierarchy = false;
            return;
        }
        bool active = m_active_self && (Transform.Parent is null || Transform.Parent.GameObject.ActiveInHierarchy);
        if (active == ActiveInHierarchy)
            return;
        ActiveInHierarchy = active;
        for (int i = 0; i < m_components.Count; i++)
            m_components[i].RefreshEnabled();
        if (ActiveInHierarchy != active)
            return; // a hook changed it back
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.RefreshActive();
        if (!active)
            App.Current.Routines.EndAllOf(this);
    }

    /// <summary>For trees that were put together without hooks: sets the flag everywhere and leaves the hooks to the caller.</summary>
    internal void AdoptActive(bool parentActive)
    {
        ActiveInHierarchy = !IsTemplate && m_active_self && parentActive;
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.AdoptActive(ActiveInHierarchy);
    }

    internal override void MarkDestroyed()
    {
        IsDestroyed = true;
        if (!IsTemplate)
            Transform.Parent?.MarkForLayout();
        foreach (Component component in m_components)
            component.IsDestroyed = true;
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.MarkDestroyed();
    }

    internal override void Remove()
    {
        RunRemoval();
        Transform.LeaveParent();
        Scene.RemoveRoot(this);
    }

    private void RunRemoval()
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.RunRemoval();
        for (int i = m_components.Count - 1; i >= 0; i--)
            m_components[i].RunRemoved();
        ActiveInHierarchy = false;
    }
}
