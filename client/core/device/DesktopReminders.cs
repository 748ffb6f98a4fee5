namespace Tavrin.Client.Core;

/// <summary>Reminders come while the game runs; for a closed game a desktop has none.</summary>
internal sealed class DesktopReminders
{
    private const int LATEST = 30; // seconds: who has just watched a race isn't told that it is about to start

    private readonly Dictionary<int, (long at, string text)> m_waiting = [];

    public void Add(int id, long at, string text)
    {
        if (at > TimeUtility.GetNowUnixTime())
            m_waiting[id] = (at, text);
    }

    public void Remove(int id) => m_waiting.Remove(id);

    /// <param name="show">Answers whether it could; else it is asked again.</param>
    public void Update(Func<string, bool> show)
    {
        if (m_waiting.Count == 0)
            return;
        long now = TimeUtility.GetNowUnixTime();
        foreach ((int id, (long at, string text)) in m_waiting.ToArray())
        {
            if (at <= now && (at < now - LATEST || show(text)))
                m_waiting.Remove(id);
        }
    }
}
