namespace Tavrin.Server;

/// <summary>Tidies the world once a game day, beside those who play: on their way nobody has to do it for all.</summary>
internal sealed class Upkeep(GameServer server) : IAsyncDisposable
{
    /// <summary>Counter that holds the last day.</summary>
    private const string Tidied = "tidied";

    private static readonly TimeSpan s_pause = TimeSpan.FromMinutes(1);

    private readonly CancellationTokenSource m_closing = new();
    private readonly SemaphoreSlim m_turn = new(1);
    private Task m_keeping = Task.CompletedTask;

    public void Start() => m_keeping = Task.Run(KeepAsync);

    private async Task KeepAsync()
    {
        while (!m_closing.IsCancellationRequested)
        {
            await TidyAsync();
            await Task.Delay(s_pause, server.Options.Clock, m_closing.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        }
    }

    /// <summary>Does it if it wasn't done today. When it ends, all is tidy: who comes while it is being done waits.</summary>
    internal async Task TidyAsync()
    {
        await m_turn.WaitAsync();
        try
        {
            await TidyOnceAsync();
        }
        finally
        {
            m_turn.Release();
        }
    }

    private async Task TidyOnceAsync()
    {
        try
        {
            if (!await RunAsync(IsDue))
                return;
        }
        catch (Exception problem)
        {
            // Such as a full disk. In a minute it is tried again.
            server.Report($"Nothing is tidied: {problem.Message}");
            return;
        }
        foreach (CommandGroup group in server.Groups)
        {
            try
            {
                while (!m_closing.IsCancellationRequested && await RunAsync(group.Tidy)) { }
            }
            catch (Exception problem)
            {
                server.Report($"{group.GetType().Name} tidies nothing today: {problem.Message}");
            }
        }
    }

    private static bool IsDue(Request request)
    {
        if (request.Store.Count(0, Tidied, Counters.Ever) == request.Day)
            return false;
        request.Store.SetCount(0, Tidied, Counters.Ever, request.Day);
        return true;
    }

    private Task<bool> RunAsync(Func<Request, bool> work) => server.WithStoreAsync(store => work(new Request(server, store, 0)));

    public async ValueTask DisposeAsync()
    {
        await m_closing.CancelAsync();
        await m_keeping;
        m_closing.Dispose();
        m_turn.Dispose();
    }
}
