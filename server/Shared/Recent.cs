using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>Keeps what was worked out of late. Whoever asks for something new keeps nobody else waiting.</summary>
sealed class Recent<TKey, TValue>(int most) where TKey : notnull
{
    readonly ConcurrentDictionary<TKey, Lazy<TValue>> _known = new();
    readonly ConcurrentQueue<TKey> _order = new();

    public TValue Get(TKey key, Func<TValue> make)
    {
        if (_known.TryGetValue(key, out Lazy<TValue>? known)) return known.Value;
        Lazy<TValue> made = new(make);
        known = _known.GetOrAdd(key, made);
        if (known == made)
        {
            _order.Enqueue(key);
            while (_order.Count > most && _order.TryDequeue(out TKey? oldest)) _known.TryRemove(oldest, out _);
        }
        return known.Value;
    }
}
