using System.Collections.Concurrent;

namespace Tavrin.Server;

/// <summary>
/// Answers that are the same for everybody. Each is made once for all who ask in the same second: then its date is old. Newcomers come in
/// crowds and ask for all of them, so they stand in a queue, and it stops now and then for those who play.
/// </summary>
internal sealed class SharedAnswers(TimeProvider clock)
{
    /// <summary>More than newcomers ask for. Whoever asks for anything else gets an answer of his own, and fills no memory.</summary>
    private const int Most = 64;

    /// <summary>Answers between two stops. Then a thousand newcomers leave half of the speed to a player.</summary>
    private const int Stop = 8;

    private readonly SemaphoreSlim m_turn = new(1, 1);
    private int m_asked;
    private Second m_second = new(0);

    private sealed record Second(long Time)
    {
        public ConcurrentDictionary<string, Lazy<Task<byte[]>>> Answers { get; } = new();
    }

    public async Task<byte[]> AskAsync(string question, Func<Task<byte[]>> make)
    {
        await m_turn.WaitAsync();
        try
        {
            if (++m_asked % Stop == 0)
                await Task.Delay(1);
        }
        finally
        {
            m_turn.Release();
        }
        return await Find(question, make);
    }

    private Task<byte[]> Find(string question, Func<Task<byte[]>> make)
    {
        long time = clock.GetUtcNow().ToUnixTimeSeconds();
        Second second = m_second;
        if (second.Time != time)
            m_second = second = new Second(time);
        return second.Answers.TryGetValue(question, out Lazy<Task<byte[]>>? known) ? known.Value
            : second.Answers.Count < Most ? second.Answers.GetOrAdd(question, new Lazy<Task<byte[]>>(make)).Value
            : make();
    }
}
