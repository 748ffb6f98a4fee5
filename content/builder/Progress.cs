namespace Tavrin.Content;

/// <summary>Tells whoever waits how far the build is: one line that counts in a terminal, one that stays elsewhere. Short runs say nothing.</summary>
internal sealed class Progress
{
    private const int Silence = 1000, Interval = 200;

    private readonly Lock m_lock = new();
    private readonly bool m_counts = !Console.IsOutputRedirected;
    private long m_next = Environment.TickCount64 + Silence;
    private bool m_has_spoken;
    private int m_done, m_all;

    /// <summary>So many more pieces were found.</summary>
    public void Expect(int pieces) => Interlocked.Add(ref m_all, pieces);

    public void Advance()
    {
        int done = Interlocked.Increment(ref m_done);
        if (Environment.TickCount64 < Interlocked.Read(ref m_next))
        {
            return;
        }
        lock (m_lock)
        {
            Interlocked.Exchange(ref m_next, m_counts ? Environment.TickCount64 + Interval : long.MaxValue);
            Console.Write(m_counts ? $"\rmaking the content: {done:N0} of {m_all:N0} " : "making the content\n");
            m_has_spoken = true;
        }
    }

    public void End()
    {
        if (m_counts && m_has_spoken)
        {
            Console.Write($"\rmaking the content: {m_done:N0} of {m_all:N0} \n");
        }
    }
}
