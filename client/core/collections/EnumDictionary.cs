/*
 * Stores values in an array indexed by the number behind an enumeration's member, with a parallel
 * array of flags that tells which slots are filled. Members that take a key turn it into its
 * number and call the twin that takes an index, so the rules live in one place.
 */
using System.Collections;
using System.Runtime.CompilerServices;

namespace Tavrin.Client.Core;

/// <summary>
/// A dictionary with one slot for each number from 0 to an enumeration's largest. Keys outside the slots are errors; a key may also be
/// given as its number.
/// </summary>
public class EnumDictionary<TKey, TValue> : IEnumerable<KeyValuePair<TKey, TValue>>
    where TKey : unmanaged, Enum
{
    /// <summary>
    /// Worked out once for each closed type. Members 0, 1 and 5 give 6 slots; the gaps 2 to 4 exist
    /// but stay empty unless set by number.
    /// </summary>
    private static readonly int s_slots = Enum.GetValues<TKey>().Max(IndexOf) + 1;

    /// <summary>
    /// Separate flags let a stored null or zero count as an entry.
    /// </summary>
    private readonly bool[] m_exists = new bool[s_slots];
    private readonly TValue[] m_values = new TValue[s_slots];

    /// <summary>
    /// Counted anew on each call, over all slots.
    /// </summary>
    public int Count => m_exists.Count(exists => exists);

    public TKey[] Keys => [.. this.Select(pair => pair.Key)];

    public TValue this[TKey key]
    {
        get => this[IndexOf(key)];
        set => this[IndexOf(key)] = value;
    }

    public TValue this[int index]
    {
        get => m_exists[index] ? m_values[index] : throw new InvalidOperationException($"No entry for {KeyOf(index)}");
        set
        {
            m_exists[index] = true;
            m_values[index] = value;
        }
    }

    /// <summary>Replaces an entry that is there already.</summary>
    public void Add(TKey key, TValue value) => this[key] = value;

    public bool ContainsKey(TKey key) => ContainsKey(IndexOf(key));

    public bool ContainsKey(int index) => m_exists[index];

    public bool TryGetValue(TKey key, out TValue value) => TryGetValue(IndexOf(key), out value);

    /// <summary>
    /// An empty slot gives false, but an index outside the slots throws here too.
    /// </summary>
    public bool TryGetValue(int index, out TValue value)
    {
        value = m_exists[index] ? m_values[index] : default!;
        return m_exists[index];
    }

    public bool Remove(TKey key) => Remove(IndexOf(key));

    public bool Remove(int index)
    {
        bool existed = m_exists[index];
        m_exists[index] = false;
        // Lets go of the removed object, which the array would otherwise keep alive.
        m_values[index] = default!;
        return existed;
    }

    public void Clear()
    {
        Array.Clear(m_exists);
        Array.Clear(m_values);
    }

    /// <summary>
    /// Goes by ascending number, not by order of insertion.
    /// </summary>
    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator()
    {
        for (int i = 0; i < m_exists.Length; i++)
        {
            if (m_exists[i])
                yield return new(KeyOf(i), m_values[i]);
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>
    /// Reinterprets the bits without boxing, which counts on an enumeration four bytes wide.
    /// </summary>
    private static int IndexOf(TKey key) => Unsafe.As<TKey, int>(ref key);

    private static TKey KeyOf(int index) => Unsafe.As<int, TKey>(ref index);
}
