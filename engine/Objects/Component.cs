using System.Collections;

namespace Tavrin.Engine;

/// <summary>
/// Behaviour on a <see cref="GameObject"/>. Override the hooks that are needed; only overridden ones are ever called.
/// Order: created, enabled, first frame, then fixed steps, updates and late updates, disabled, destroyed.
/// </summary>
public abstract class Component : EngineObject
{
    private bool m_enabled = true;
    internal bool IsCreated,
        IsHookedUp,
        HadFirstFrame;
    internal int ListedPhases;
    internal bool IsRunning => IsHookedUp && !IsDestroyed;

    public GameObject GameObject { get; internal set; } = null!;
    public Transform Transform => GameObject.Transform;
    public RectTransform? RectTransform => GameObject.Transform as RectTransform;
    public override string Name
    {
        get => GameObject.Name;
        set => GameObject.Name = value;
    }
    public string Tag => GameObject.Tag;

    /// <summary>The component's own switch.</summary>
    public bool Enabled
    {
        get => m_enabled;
        set
        {
            if (m_enabled == value)
                return;
            m_enabled = value;
            if (!GameObject.IsTemplate)
                RefreshEnabled();
        }
    }

    /// <summary>Own switch set, and the object active in the hierarchy.</summary>
    public bool IsActiveAndEnabled => m_enabled && !IsDestroyed && GameObject.ActiveInHierarchy;

    // Hooks
    protected internal virtual void OnCreated() { }

    protected internal virtual void OnEnabled() { }

    /// <summary>Before the object's first step or update, when its creator has set its fields.</summary>
    protected internal virtual void OnFirstFrame() { }

    protected internal virtual void OnFixedStep() { }

    protected internal virtual void OnUpdate() { }

    protected internal virtual void OnLateUpdate() { }

    protected internal virtual void OnDisabled() { }

    protected internal virtual void OnDestroyed() { }

    protected internal virtual void OnRectChanged() { }

    protected internal virtual void OnChildrenChanged() { }

    protected internal virtual void OnPaused(bool paused) { }

    protected internal virtual void OnFocused(bool focused) { }

    protected internal virtual void OnLowMemory() { }

    protected internal virtual void OnQuit() { }

    protected internal virtual void OnContactEnter(Collider other) { }

    protected internal virtual void OnContactStay(Collider other) { }

    protected internal virtual void OnContactLeave(Collider other) { }

    public T? GetComponent<T>()
        where T : class => GameObject.GetComponent<T>();

    public T[] GetComponents<T>()
        where T : class => GameObject.GetComponents<T>();

    public T? GetComponentInChildren<T>(bool includeInactive = false)
        where T : class => GameObject.GetComponentInChildren<T>(includeInactive);

    public T[] GetComponentsInChildren<T>(bool includeInactive = false)
        where T : class => GameObject.GetComponentsInChildren<T>(includeInactive);

    public T? GetComponentInParent<T>(bool includeInactive = false)
        where T : class => GameObject.GetComponentInParent<T>(includeInactive);

    public T AddComponent<T>()
        where T : Component => GameObject.AddComponent<T>();

    /// <summary>Runs the first step at once, later one step a frame. Ends with this component, or when its object is hidden.</summary>
    public Routine StartRoutine(IEnumerator steps) => App.Current.Routines.Start(steps, this);

    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines() => App.Current.Routines.EndAllOf(this);

    internal void SetEnabledFlagOnly(bool enabled) => m_enabled = enabled;

    internal void RunCreated()
    {
        if (IsCreated)
            return;
        IsCreated = true;
        if (ComponentType.Of(GetType()).Has(Hook.Created))
            Guard.Run(this, static c => c.OnCreated());
    }

    /// <summary>Brings hooks and update lists in line with the flags.</summary>
    internal void RefreshEnabled()
    {
        bool on = m_enabled && IsCreated && !IsDestroyed && GameObject.ActiveInHierarchy;
        if (on == IsHookedUp)
            return;
        IsHookedUp = on;
        var type = ComponentType.Of(GetType());
        if (on)
        {
            App.Current.Hooks.Add(this, type);
            if (type.Has(Hook.Enabled))
                Guard.Run(this, static c => c.OnEnabled());
        }
        else
        {
            App.Current.Hooks.Remove(type);
            if (type.Has(Hook.Disabled))
                Guard.Run(this, static c => c.OnDisabled());
        }
    }

    /// <summary>Last hooks of a destroyed component.</summary>
    internal void RunRemoved()
    {
        IsDestroyed = true;
        RefreshEnabled();
        App.Current.Routines.EndAllOf(this);
        if (IsCreated && ComponentType.Of(GetType()).Has(Hook.Destroyed))
            Guard.Run(this, static c => c.OnDestroyed());
        IsCreated = false;
        OnReleased();
    }

    internal override void Remove()
    {
        RunRemoved();
        GameObject.Detach(this);
    }
}
