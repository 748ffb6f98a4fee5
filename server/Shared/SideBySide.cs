namespace Tavrin.Server;

/// <summary>Works out several things on several processors. One caller at a time gets them: where many ask at once, each is through much
/// sooner alone than with helpers for whom he has to wait.</summary>
internal static class SideBySide
{
    /// <summary>Somebody waits for the answer, but others play, too.</summary>
    private static readonly ParallelOptions s_half = new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount / 2) };

    private static int s_is_taken;

    /// <summary>The results stand in the order of what they were made from.</summary>
    public static TResult[] Select<T, TResult>(IReadOnlyList<T> all, Func<T, TResult> work)
    {
        if (all.Count < 2 || Interlocked.Exchange(ref s_is_taken, 1) == 1)
            return [.. all.Select(work)];
        try
        {
            var results = new TResult[all.Count];
            Parallel.For(0, results.Length, s_half, i => results[i] = work(all[i]));
            return results;
        }
        finally
        {
            Volatile.Write(ref s_is_taken, 0);
        }
    }
}
