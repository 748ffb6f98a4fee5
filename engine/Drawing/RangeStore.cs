/*
 * Tracks free ranges in a list sorted by start, so that Give can find both neighbours of a
 * returned range and join them. Take cuts from the front of the first range that is long enough;
 * after a -1 the caller calls Grow and takes again. Callers must remember the lengths they took,
 * since only free space is recorded.
 */
namespace Tavrin.Engine;

/// <summary>Hands out ranges of a growing space, first fit; neighbours join when given back.</summary>
internal sealed class RangeStore(int size)
{
    private readonly List<(int start, int length)> m_free = [(0, size)];

    public int Size { get; private set; } = size;

    /// <summary>Start of a free range, or -1 when the space has to grow first.</summary>
    public int Take(int length)
    {
        for (int i = 0; i < m_free.Count; i++)
        {
            (int start, int free) = m_free[i];
            if (free < length)
                continue;
            if (free == length)
                m_free.RemoveAt(i);
            else
                m_free[i] = (start + length, free - length);
            return start;
        }
        return -1;
    }

    public void Give(int start, int length)
    {
        if (length == 0)
            return;
        int at = 0;
        while (at < m_free.Count && m_free[at].start < start)
            at++;
        m_free.Insert(at, (start, length));
        if (at + 1 < m_free.Count && start + length == m_free[at + 1].start)
        {
            m_free[at] = (start, length + m_free[at + 1].length);
            m_free.RemoveAt(at + 1);
        }
        // The following range was joined first, so one return can close a gap: free 0-10 and 20-30
        // plus 10-20 become 0-30.
        if (at > 0 && m_free[at - 1].start + m_free[at - 1].length == start)
        {
            m_free[at - 1] = (m_free[at - 1].start, m_free[at - 1].length + m_free[at].length);
            m_free.RemoveAt(at);
        }
    }

    public void Grow(int size)
    {
        // The new part is given back like a used range and joins a free end.
        Give(Size, size - Size);
        Size = size;
    }
}
