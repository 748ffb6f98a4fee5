namespace Tavrin.Server;

/// <summary>
/// Numbers drawn from a seed: the same seed gives the same numbers on every machine and version. Seeds are made from
/// what a draw is for, never from the clock: <c>new Chance(player.Seed, "draw", campaign, number)</c>.
/// </summary>
public sealed class Chance
{
    private Luck m_luck;

    public Chance(ulong seed, string what, params ReadOnlySpan<long> numbers) => m_luck = new Luck(Mix(seed, what, numbers));

    /// <summary>A seed for something further down: a person, a race, a day.</summary>
    public static ulong Mix(ulong seed, string what, params ReadOnlySpan<long> numbers)
    {
        ulong hash = seed ^ 0xCBF29CE484222325;
        foreach (char letter in what)
            hash = (hash ^ letter) * 0x100000001B3;
        foreach (long number in numbers)
            hash = Luck.Mix(hash + (ulong)number);
        return Luck.Scramble(hash);
    }

    public ulong Next() => m_luck.Next();

    /// <summary>A whole number from 0 to below <paramref name="limit"/>.</summary>
    public int Below(int limit) => (int)((UInt128)Next() * (ulong)limit >> 64);

    /// <summary>From <paramref name="from"/> to <paramref name="to"/>, both included.</summary>
    public int Between(int from, int to) => from + Below(to - from + 1);

    /// <summary>From 0 to below 1.</summary>
    public double Part() => (Next() >> 11) * (1.0 / (1UL << 53));

    /// <summary>True in so many of a hundred cases.</summary>
    public bool Percent(double percent) => Part() * 100 < percent;

    public T Pick<T>(IReadOnlyList<T> list) => list[Below(list.Count)];

    /// <summary>Picks by weight; the weights needn't add up to anything.</summary>
    public T Weighted<T>(IReadOnlyList<T> list, Func<T, double> weight)
    {
        double at = Part() * list.Sum(weight);
        foreach (T item in list)
        {
            at -= weight(item);
            if (at < 0)
                return item;
        }
        return list[^1];
    }
}
