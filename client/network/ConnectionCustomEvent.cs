namespace Tavrin.Client.Network;

/// <summary>Listeners in their order, each once. Those of destroyed owners are skipped; one that fails stops no other.</summary>
public sealed class ConnectionCustomEvent<TCallback>(string name)
    where TCallback : Delegate
{
    private readonly List<TCallback> m_calls = [];

    public void AddListener(TCallback? callback)
    {
        if (callback is not null && !m_calls.Contains(callback))
            m_calls.Add(callback);
    }

    public void RemoveListener(TCallback? callback)
    {
        if (callback is not null)
            m_calls.Remove(callback);
    }

    public void RemoveAllListeners() => m_calls.Clear();

    internal void Invoke(Action<TCallback> call)
    {
        foreach (TCallback callback in m_calls.ToArray())
        {
            if (callback.IsInvokable())
                Guard.Run(() => call(callback), name);
        }
    }
}
