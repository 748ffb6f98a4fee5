using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Core;

/// <summary>A set of the numbers from 0 up to a fixed range. Numbers outside are never members.</summary>
public sealed class IntSet(int length) : IEnumerable<int>
{
    private const int BIT_PER_BODY = 64;

    private readonly ulong[] m_body = new ulong[(length + BIT_PER_BODY - 1) / BIT_PER_BODY];

    /// <summary>Whether the set has any member.</summary>
    public bool Exists => m_body.AsSpan().ContainsAnyExcept(0ul);

    /// <summary>False when it was a member already, or can't be one.</summary>
    public bool Add(int i)
    {
        if ((uint)i >= (uint)length || Contains(i))
            return false;
        m_body[i / BIT_PER_BODY] |= 1ul << i;
        return true;
    }

    public bool Remove(int i)
    {
        if (!Contains(i))
            return false;
        m_body[i / BIT_PER_BODY] &= ~(1ul << i);
        return true;
    }

    public bool Contains(int i) => (uint)i < (uint)length && (m_body[i / BIT_PER_BODY] & 1ul << i) != 0;

    /// <summary>In ascending order. Members may be added and removed on the way.</summary>
    public Enumerator GetEnumerator() => new(m_body);

    IEnumerator<int> IEnumerable<int>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct Enumerator(ulong[] body) : IEnumerator<int>
    {
        public int Current { get; private set; } = -1;

        readonly object IEnumerator.Current => Current;

        public bool MoveNext()
        {
            int next = Current + 1;
            for (int word = next / BIT_PER_BODY; word < body.Length; word++, next = word * BIT_PER_BODY)
            {
                ulong rest = body[word] >> next;
                if (rest == 0)
                    continue;
                Current = next + BitOperations.TrailingZeroCount(rest);
                return true;
            }
            return false;
        }

        public void Reset() => Current = -1;

        public readonly void Dispose() { }
    }
}
