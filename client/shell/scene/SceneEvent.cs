namespace Tavrin.Client.Shell;

/// <summary>
/// Who is told when something happens to a scene. Methods that the scene's classes mark come first and survive
/// <see cref="RemoveAllListeners"/>; a listener whose owner is gone is passed over, one that throws doesn't stop the others.
/// </summary>
public abstract class SceneEventList<TCallback>
    where TCallback : Delegate
{
    private readonly List<TCallback> m_bound = [],
        m_listeners = [];

    public bool HasListeners => m_bound.Count + m_listeners.Count > 0;

    internal void Bind(TCallback callback) => m_bound.Add(callback);

    public void AddListener(TCallback listener) => m_listeners.Add(listener);

    /// <summary>Takes out one.</summary>
    public void RemoveListener(TCallback listener)
    {
        int at = m_listeners.LastIndexOf(listener);
        if (at >= 0)
            m_listeners.RemoveAt(at);
    }

    public void RemoveAllListeners() => m_listeners.Clear();

    protected void Call(Action<TCallback> call)
    {
        if (!HasListeners)
            return;
        foreach (TCallback callback in (TCallback[])[.. m_bound, .. m_listeners])
            if (callback.IsInvokable())
                Guard.Run(() => call(callback), "scene event " + GetType().Name);
    }
}

public class SceneEvent : SceneEventList<Action>
{
    public void Invoke() => Call(static callback => callback());
}

public class SceneEvent<T> : SceneEventList<Action<T>>
{
    public void Invoke(T value) => Call(callback => callback(value));
}

public sealed class OnInitializeEndEvent : SceneEventList<Action<SceneObject, object?[]>>
{
    public void Invoke(SceneObject scene, object?[] args) => Call(callback => callback(scene, args));
}
