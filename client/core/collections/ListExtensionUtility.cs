/*
 * Small helpers for walking and shuffling sequences, and for asking about sets of bits that may be
 * missing.
 */
using System.Collections;

namespace Tavrin.Client.Core;

public static class ListExtensionUtility
{
    /// <summary>
    /// Swaps in place from the back: each position takes a random entry from those not yet placed.
    /// </summary>
    public static void Shuffle<T>(this IList<T> list)
    {
        for (int i = list.Count - 1; i > 0; i--)
        {
            // The upper bound is exclusive, so i + 1 lets an entry stay where it is; without it
            // some orders could never come up.
            int j = MathUtility.Random.Next(i + 1);
            (list[i], list[j]) = (list[j], list[i]);
        }
    }

    /// <summary>For what happens while a lazy sequence is walked.</summary>
    public static void ForEach<T>(this IEnumerable<T> sequence) => sequence.ForEach(static _ => { });

    public static void ForEach<T>(this IEnumerable<T> sequence, Action<T> action)
    {
        foreach (T? item in sequence)
            action(item);
    }

    public static void ForEach<T>(this IEnumerable<T> sequence, Action<T, int> action)
    {
        int index = 0;
        foreach (T? item in sequence)
            action(item, index++);
    }
}

public static class BitArrayExtentions
{
    /// <summary>
    /// A missing array counts like an empty one: no bit is set, yet All is true.
    /// </summary>
    public static bool Any(this BitArray? bits) => bits?.HasAnySet() ?? false;

    public static bool All(this BitArray? bits) => bits?.HasAllSet() ?? true;
}
