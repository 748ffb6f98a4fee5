using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Tavrin.Client.Core;

/// <summary>
/// A small table that is only ever read from stored data, as two arrays of equal length. Searched from the front: of two equal
/// keys the first one counts.
/// </summary>
public class FlatDictionary<TKey, TValue> : IEnumerable<KeyValuePair<TKey, TValue>>
{
    public TKey[] Key = [];
    public TValue[] Value = [];

    public int Count => Key.Length;

    public TValue this[TKey key] => TryGetValue(key, out TValue? value) ? value : throw new IndexOutOfRangeException($"No entry for {key}");

    public bool ContainsKey(TKey key) => Array.IndexOf(Key, key) >= 0;

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        int index = Array.IndexOf(Key, key);
        value = index >= 0 ? Value[index] : default;
        return index >= 0;
    }

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator()
    {
        for (int i = 0; i < Key.Length; i++)
            yield return new(Key[i], Value[i]);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
