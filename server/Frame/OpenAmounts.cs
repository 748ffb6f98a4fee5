using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>How much each one has open now.</summary>
internal sealed class OpenAmounts<T>
    where T : notnull
{
    private readonly ConcurrentDictionary<T, int> m_open = new();

    /// <summary>Opens, or closes with an amount below 0, and tells what is open then.</summary>
    public int Add(T who, int amount)
    {
        int open = m_open.AddOrUpdate(who, amount, (_, before) => before + amount);
        // Whoever has nothing open any more is forgotten, unless he begins anew in this moment.
        if (open == 0)
            m_open.TryRemove(new KeyValuePair<T, int>(who, 0));
        return open;
    }
}
