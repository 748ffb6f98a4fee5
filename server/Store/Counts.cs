/*
 * Keeps numbers by name and period in one dictionary, which the indexer locks for reading and
 * writing.
 */
namespace Tavrin.Server;

/// <summary>The counts of one owner as they are now.</summary>
internal sealed class Counts
{
    private readonly Dictionary<(string Name, string Period), long> m_counts = [];

    public int Size => m_counts.Count;

    public long this[string name, string period]
    {
        get
        {
            // A pair that was never set reads as 0 and isn't added, so Size stays the same.
            lock (m_counts)
                return m_counts.GetValueOrDefault((name, period));
        }
        set
        {
            // Replaces the old number and doesn't add to it: 5, then 2, leaves 2.
            lock (m_counts)
                m_counts[(name, period)] = value;
        }
    }
}
