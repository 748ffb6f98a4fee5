namespace Tavrin.Server.Races;

/// <summary>Bonuses that hold in the World for a while: for new players and at weekends.</summary>
/// <param name="request">Whose they are.</param>
/// <param name="now">A race that was left open keeps those of its own time.</param>
public sealed class WorldBuffs(Request request, long now)
{
    private const int Day = 86400,
        Once = 100;

    public WorldBuffs(Request request)
        : this(request, request.Now) { }

    /// <summary>What holds now, each with the moment at which it ends.</summary>
    public List<RaceWorldBuffEvent> Events
    {
        get
        {
            List<RaceWorldBuffEvent> events = [];
            long since = request.Player.Since;
            Add(Definitions.World.BUFF_TYPE_EXP_UP, since + 7 * Day);
            Add(Definitions.World.BUFF_TYPE_STAMINA_HALF, since + 3 * Day);
            Window weekend = request.Calendar.Window("weekend", now);
            if (weekend.Start <= now)
                Add(Definitions.World.BUFF_TYPE_COIN_UP, weekend.End);
            return events;

            void Add(int type, long until)
            {
                if (now >= until)
                    return;
                int value = request.Server.Economy.Rows("world.buffs").First(row => row.Int("buffType") == type).Int("value");
                events.Add(
                    new RaceWorldBuffEvent
                    {
                        closedTimestamp = until,
                        worldBuffList = [new RaceWorldBuff { buffType = type, value = Once + value / Once }],
                    }
                );
            }
        }
    }

    /// <summary>Factor of a kind in hundredths: 150 is half as much again. Nothing when it doesn't hold.</summary>
    public int? Of(int type) => Events.SelectMany(found => found.worldBuffList).FirstOrDefault(buff => buff.buffType == type)?.value;

    /// <summary>The player saw the same bonuses before entering.</summary>
    public bool Are(List<RaceWorldBuff> seen) =>
        seen.Select(buff => (buff.buffType, buff.value))
            .Order()
            .SequenceEqual(Events.SelectMany(found => found.worldBuffList).Select(buff => (buff.buffType, buff.value)).Order());

    /// <summary>Stamina after the bonus; a cost of 1 stays.</summary>
    public int Cost(int stamina) => stamina > 1 && Of(Definitions.World.BUFF_TYPE_STAMINA_HALF) is not null ? stamina / 2 : stamina;

    /// <summary>An amount raised by a bonus.</summary>
    public int Raise(int amount, int type) => (int)((long)amount * (Of(type) ?? Once) / Once);
}
