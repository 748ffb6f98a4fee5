namespace Tavrin.Server.Races;

/// <summary>Entered machines race when it is time, whether their players look or not. So all places are known when a season ends. After the
/// server was off, they catch up beside those who play: see <see cref="Seasons.Now"/>.</summary>
internal sealed class SeasonRuns(GameServer server) : IAsyncDisposable
{
    private static readonly TimeSpan s_pause = TimeSpan.FromMinutes(1);

    /// <summary>Races that run side by side. Half of the processors are left to those who play.</summary>
    private static readonly int s_at_once = Math.Max(1, Environment.ProcessorCount / 2);

    private readonly CancellationTokenSource m_closing = new();
    private readonly Lock m_lock = new();
    private Task m_catching_up = Task.CompletedTask,
        m_keeping = Task.CompletedTask;
    private bool m_is_running,
        m_is_asked;

    public void Start() => m_keeping = Task.Run(KeepAsync);

    /// <summary>Runs all that is due. Who asks meanwhile waits for the same, which then looks at the clock once more.</summary>
    internal Task CatchUpAsync()
    {
        lock (m_lock)
        {
            m_is_asked = true;
            if (!m_is_running)
            {
                m_is_running = true;
                m_catching_up = Task.Run(RunAllAsync);
            }
            return m_catching_up;
        }
    }

    private async Task RunAllAsync()
    {
        while (true)
        {
            lock (m_lock)
            {
                m_is_running = m_is_asked;
                m_is_asked = false;
                if (!m_is_running)
                    return;
            }
            await RunDueAsync();
        }
    }

    private async Task KeepAsync()
    {
        while (!m_closing.IsCancellationRequested)
        {
            await CatchUpAsync();
            await Task.Delay(s_pause, server.Options.Clock, m_closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    private async Task RunDueAsync()
    {
        try
        {
            while (!m_closing.IsCancellationRequested)
            {
                long now = server.Options.Clock.GetUtcNow().ToUnixTimeSeconds();
                List<(long Owner, long At)> due = await server.WithStoreAsync(store => Seasons.Due(store, server.Seasons, now, s_at_once));
                if (due.Count == 0)
                    return;
                int each = s_at_once / due.Count;
                await Task.WhenAll(due.Select(one => Task.Run(() => RunAsync(one.Owner, one.At, each))));
            }
        }
        catch (Exception problem)
        {
            // Such as a full disk. In a minute it is tried again.
            server.Report($"The season cup stands still: {problem.Message}");
        }
    }

    private Task<bool> RunAsync(long player, long due, int atOnce) =>
        server.WithStoreAsync(store =>
        {
            new Request(server, store, player).Service<Seasons>().CatchUp(due, atOnce);
            return true;
        });

    public async ValueTask DisposeAsync()
    {
        await m_closing.CancelAsync();
        await m_keeping;
        await m_catching_up;
        m_closing.Dispose();
    }
}
