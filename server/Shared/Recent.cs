using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>Keeps what was worked out of late. Whoever asks for something new keeps nobody else waiting.</summary>
internal sealed class Recent<TKey, TValue>(int most)
    where TKey : notnull
{
    private readonly ConcurrentDictionary<TKey, Lazy<TValue>> m_known = new();
    private readonly ConcurrentQueue<TKey> m_order = new();

    public TValue Get(TKey key, Func<TValue> make)
    {
        if (m_known.TryGetValue(key, out Lazy<TValue>? known))
            return known.Value;
        Lazy<TValue> made = new(make);
        known = m_known.GetOrAdd(key, made);
        if (known == made)
        {
            m_order.Enqueue(key);
            while (m_order.Count > most && m_order.TryDequeue(out TKey? oldest))
                m_known.TryRemove(oldest, out _);
        }
        return known.Value;
    }
}
