namespace Tavrin.Server;

/// <summary>Lets searches run that take seconds of processor time. Who waits for his turn holds nothing that others need.</summary>
internal sealed class Searches
{
    /// <summary>What somebody waits for behind a race isn't held up by those who have machines built.</summary>
    private readonly SemaphoreSlim m_races = new(Math.Max(1, Environment.ProcessorCount / 4)),
        m_others = new(Math.Max(1, Environment.ProcessorCount / 8));

    /// <param name="left">Nobody waits for it any more.</param>
    public async Task RunAsync(Effort effort, Action search, CancellationToken left)
    {
        SemaphoreSlim places = effort == Effort.Race ? m_races : m_others;
        await places.WaitAsync(left);
        try
        {
            search();
        }
        finally
        {
            places.Release();
        }
    }
}
