using System.Diagnostics.CodeAnalysis;

namespace Tavrin.Engine;

/// <summary>
/// Whatever the engine can destroy: objects, components, assets. A destroyed one equals null from that moment,
/// wherever the reference is kept. Compare with == and !=; "is null" and "?." miss destroyed objects.
/// </summary>
public abstract class EngineObject
{
    private static int s_last_id;
    private string m_name = "";

    public virtual string Name
    {
        get => m_name;
        set => m_name = value;
    }

    /// <summary>Unique for the run.</summary>
    public int InstanceId { get; } = Interlocked.Increment(ref s_last_id);

    /// <summary>True from the call of <see cref="Destroy"/> on.</summary>
    public bool IsDestroyed { get; internal set; }

    public static bool operator ==(EngineObject? a, EngineObject? b)
    {
        if (ReferenceEquals(a, b))
            return true;
        bool aGone = a is null || a.IsDestroyed,
            bGone = b is null || b.IsDestroyed;
        return aGone && bGone;
    }

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public override bool Equals(object? other) => other is EngineObject o ? this == o : other is null && IsDestroyed;

    public override int GetHashCode() => InstanceId;

    public override string ToString() => IsDestroyed ? $"{Name} ({GetType().Name}, destroyed)" : $"{Name} ({GetType().Name})";

    /// <summary>
    /// Removes an object, a component or a run-time asset. It equals null at once; its disable and destroy hooks run at the end of the
    /// frame.
    /// </summary>
    public static void Destroy(EngineObject? target)
    {
        if (target is null || target.IsDestroyed)
            return;
        target.MarkDestroyed();
        App.Current.Removals.Add(target);
    }

    /// <summary>Copies an object with all below it, live or template; references inside the tree point into the copy.</summary>
    public static T Instantiate<T>(T original, Transform? parent = null, bool keepWorldPlacement = false)
        where T : EngineObject => Copier.Instantiate(original, parent, keepWorldPlacement);

    internal virtual void MarkDestroyed() => IsDestroyed = true;

    /// <summary>Called at the end of the frame in which the object was destroyed.</summary>
    internal virtual void Remove() => OnReleased();

    /// <summary>Assets release what they hold outside managed memory here.</summary>
    protected virtual void OnReleased() { }
}

public static class EngineObjectExtensions
{
    /// <summary>The object, or a real null when it was destroyed, so that ?. and ?? can follow.</summary>
    public static T? OrNull<T>(this T? target)
        where T : EngineObject => target is null || target.IsDestroyed ? null : target;

    public static bool IsAlive([NotNullWhen(true)] this EngineObject? target) => target is not null && !target.IsDestroyed;
}
