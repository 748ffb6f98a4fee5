namespace Tavrin.Server;

/// <summary>Lets searches run that take seconds of many processors. Who waits for his turn holds nothing that others need.</summary>
internal sealed class Searches
{
    /// <summary>All searches together leave the other processors to those who play.</summary>
    private static readonly int s_processors = Math.Max(1, Environment.ProcessorCount * 3 / 4);

    /// <summary>What somebody waits for behind a race isn't held up by those who have machines built.</summary>
    private readonly SemaphoreSlim m_races = new(Math.Max(1, s_processors / 3)),
        m_others = new(Math.Max(1, s_processors / 6));

    /// <summary>One player's searches wait for each other first: however many he asks for, one of them stands before the others'.</summary>
    private readonly Queues m_players = new();

    private int m_running;

    /// <summary>While a race is watched nobody misses its result. Whoever would wait longer for a turn gets it without the search.</summary>
    internal TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(10);

    /// <param name="left">Nobody waits for it any more.</param>
    public async Task RunAsync(long player, Effort effort, Action search, CancellationToken left)
    {
        (SemaphoreSlim places, TimeSpan patience) = effort == Effort.Race ? (m_races, Patience) : (m_others, Timeout.InfiniteTimeSpan);
        await m_players.EnterAsync(player);
        try
        {
            if (!await places.WaitAsync(patience, left))
                return;
            Interlocked.Increment(ref m_running);
            try
            {
                search();
            }
            finally
            {
                Interlocked.Decrement(ref m_running);
                places.Release();
            }
        }
        finally
        {
            m_players.Leave(player);
        }
    }

    /// <summary>A part of a search, on as many processors as it can have now. The results stand in the order of what they were made
    /// from.</summary>
    public List<T> AtOnce<TFrom, T>(IEnumerable<TFrom> all, Func<TFrom, T> work) =>
        [
            .. all.ToList()
                .AsParallel()
                .AsOrdered()
                .WithDegreeOfParallelism(Math.Max(1, s_processors / Math.Max(1, Volatile.Read(ref m_running))))
                .Select(work),
        ];
}
