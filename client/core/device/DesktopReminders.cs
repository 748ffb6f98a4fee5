namespace Tavrin.Client.Core;

/// <summary>Reminders come while the game runs; for a closed game a desktop has none.</summary>
internal sealed class DesktopReminders
{
    private readonly Dictionary<int, (long at, string text)> m_waiting = [];

    public void Add(int id, long at, string text)
    {
        if (at > TimeUtility.GetNowUnixTime())
            m_waiting[id] = (at, text);
    }

    public void Remove(int id) => m_waiting.Remove(id);

    public void Update(Action<string> show)
    {
        if (m_waiting.Count == 0)
            return;
        long now = TimeUtility.GetNowUnixTime();
        foreach ((int id, (long at, string text)) in m_waiting.ToArray())
        {
            if (at > now)
                continue;
            m_waiting.Remove(id);
            show(text);
        }
    }
}
