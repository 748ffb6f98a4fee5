namespace Tavrin.Client.Core;

/// <summary>Reminders come while the game runs; for a closed game a desktop has none.</summary>
internal sealed class DesktopReminders
{
    private const int BRIEF = 30; // seconds: who has just watched a race isn't told that it is about to start

    private readonly Dictionary<int, (long at, long until, string text)> m_waiting = [];

    /// <param name="is_brief">What it says is soon no longer true.</param>
    public void Add(int id, long at, string text, bool is_brief)
    {
        if (at > TimeUtility.GetNowUnixTime())
            m_waiting[id] = (at, is_brief ? at + BRIEF : long.MaxValue, text);
    }

    public void Remove(int id) => m_waiting.Remove(id);

    /// <param name="show">Answers whether it could; else it is asked again.</param>
    public void Update(Func<string, bool> show)
    {
        if (m_waiting.Count == 0)
            return;
        long now = TimeUtility.GetNowUnixTime();
        foreach ((int id, (long at, long until, string text)) in m_waiting.ToArray())
        {
            if (at <= now && (until < now || show(text)))
                m_waiting.Remove(id);
        }
    }
}
