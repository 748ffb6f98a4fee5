namespace Tavrin.Server;

/// <summary>
/// Counts of one player by name and period. Nothing is ever set back: the next period simply has no count yet.
/// A period is a <see cref="Window.Period"/> or "ever".
/// </summary>
public sealed class Counters(Store store, long owner)
{
    public const string Ever = "ever";

    public long Used(string name, string period) => store.Count(owner, name, period);

    /// <summary>How often it may still be used.</summary>
    public long Left(string name, long limit, string period) => Math.Max(0, limit - Used(name, period));

    /// <summary>Counts up and gives the new count.</summary>
    public long Use(string name, string period, long amount = 1)
    {
        long count = Used(name, period) + amount;
        store.SetCount(owner, name, period, count);
        return count;
    }
}
