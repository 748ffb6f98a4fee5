namespace Tavrin.Content;

/// <summary>Tells whoever waits how far the build is: one line that counts in a terminal, elsewhere a new one now and then. Short runs
/// say nothing.</summary>
/// <param name="steps">So many lists of pieces are awaited. What the last ones hold is only known when others are done.</param>
internal sealed class Progress(int steps)
{
    private const int Silence = 1000,
        Interval = 200,
        LineInterval = 20_000;

    private readonly Lock m_lock = new();
    private readonly bool m_counts = !Console.IsOutputRedirected;
    private long m_next = Environment.TickCount64 + Silence;
    private bool m_has_spoken;
    private int m_steps = steps,
        m_done,
        m_all;

    /// <summary>One more step has found its pieces.</summary>
    public void Expect(int pieces)
    {
        Interlocked.Add(ref m_all, pieces);
        Interlocked.Decrement(ref m_steps);
    }

    public void Advance()
    {
        int done = Interlocked.Increment(ref m_done);
        if (Environment.TickCount64 < Interlocked.Read(ref m_next))
            return;
        lock (m_lock)
        {
            if (Environment.TickCount64 < m_next)
            {
                return; // another core has just spoken
            }
            Interlocked.Exchange(ref m_next, Environment.TickCount64 + (m_counts ? Interval : LineInterval));
            string line = $"making the content: {done:N0} of {(m_steps > 0 ? "more than " : "")}{m_all:N0}";
            Console.Write(m_counts ? $"\r{line}           " : line + "\n");
            m_has_spoken = true;
        }
    }

    public void End()
    {
        if (m_counts && m_has_spoken)
        {
            Console.Write($"\rmaking the content: {m_done:N0} of {m_all:N0}           \n");
        }
    }
}
