using System.Collections;

namespace Tavrin.Client.Core;

/// <summary>A sequence with a cursor: what lies before it in front, what lies behind it in back, nearest last. Made for undo and
/// redo.</summary>
public sealed class GapBuffer<T> : IEnumerable<T>
{
    private readonly List<T> m_front = [];
    private readonly List<T> m_back = [];

    public List<T> FrontList => m_front;

    public List<T> BackList => m_back;

    public int CurrentIndex => m_front.Count;

    public bool AtHead => m_front.Count == 0;

    public bool AtTail => m_back.Count == 0;

    public int Count => m_front.Count + m_back.Count;

    /// <summary>The entry before the cursor; none at the head, where setting it does nothing.</summary>
    public T? Current
    {
        get => AtHead ? default : m_front[^1];
        set
        {
            if (!AtHead)
                m_front[^1] = value!;
        }
    }

    public void InsertFront(T entry) => m_front.Add(entry);

    public void InsertBack(T entry) => m_back.Add(entry);

    /// <summary>Drops the current entry.</summary>
    public bool Remove()
    {
        if (AtHead)
            return false;
        m_front.RemoveAt(m_front.Count - 1);
        return true;
    }

    public bool MovePrevious() => Move(m_front, m_back);

    public bool MoveNext() => Move(m_back, m_front);

    public void Clear()
    {
        ClearFront();
        ClearBack();
    }

    public void ClearFront() => m_front.Clear();

    public void ClearBack() => m_back.Clear();

    /// <summary>Drops the oldest entries in front until no more than capacity remain.</summary>
    public bool RemoveFrontOnCapacity(int capacity)
    {
        if (capacity < 0)
            return false;
        m_front.RemoveRange(0, Math.Max(0, m_front.Count - capacity));
        return true;
    }

    public IEnumerator<T> GetEnumerator() => m_front.Concat(m_back.AsEnumerable().Reverse()).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private static bool Move(List<T> from, List<T> to)
    {
        if (from.Count == 0)
            return false;
        to.Add(from[^1]);
        from.RemoveAt(from.Count - 1);
        return true;
    }
}
