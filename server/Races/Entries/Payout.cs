namespace Tavrin.Server.Races;

/// <summary>Hands out what races bring: at once, or as presents when their player will never look at the results.</summary>
public sealed class Payout(Request request, bool isSeen)
{
    /// <summary>Prizes by the name of their race.</summary>
    private readonly Dictionary<string, List<SimpleItem>> m_waiting = [];

    public List<SimpleItem> Give(EntryDocument entry, IEnumerable<SimpleItem> prizes)
    {
        List<SimpleItem> items = RacePayment.Together(prizes);
        if (isSeen)
            return request.Ledger.Give(items);
        m_waiting[entry.Name] = [.. m_waiting.GetValueOrDefault(entry.Name, []), .. items];
        return items;
    }

    public AddLevelUpPointInfo Teach(long points) => request.Service<Experience>().Add(points, isSeen);

    public void SendPresents()
    {
        foreach ((string name, List<SimpleItem> prizes) in m_waiting)
            request.Presents.Send("TEXT_ID_PRESENT_RACE", RacePayment.Together(prizes), titleOptions: [name]);
    }
}
