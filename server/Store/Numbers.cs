using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>
/// Hands out numbers that no two owners share, without making them wait for each other. Work that has to run again gets the
/// same numbers again.
/// </summary>
internal sealed class Numbers(ConcurrentDictionary<string, long> last)
{
    private readonly List<(string Name, long Number)> m_taken = [];
    private int m_used;

    public void Restart() => m_used = 0;

    /// <param name="stored">The last number that was kept.</param>
    public long Next(string name, long first, Func<long> stored)
    {
        if (m_used < m_taken.Count && m_taken[m_used].Name == name)
            return m_taken[m_used++].Number;
        m_taken.RemoveRange(m_used, m_taken.Count - m_used);
        last.TryAdd(name, stored());
        long number = last.AddOrUpdate(name, first, (_, before) => Math.Max(first, before + 1));
        m_taken.Add((name, number));
        m_used++;
        return number;
    }
}
