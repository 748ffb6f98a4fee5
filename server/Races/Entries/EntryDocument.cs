using System.Text.Json.Serialization;

namespace Tavrin.Server.Races;

/// <summary>A race that a player entered. It was computed at once; its record lies beside it and is never computed again.</summary>
public sealed class EntryDocument : Document
{
    /// <summary>A <see cref="Definitions.RaceCategory"/>.</summary>
    public int Category { get; set; }

    /// <summary>The race; its first word names who pays for it.</summary>
    public string RaceId { get; set; } = "";

    public string Name { get; set; } = "";
    public string CourseName { get; set; } = "";
    public int CourseId { get; set; }
    public long MachineId { get; set; }
    public string MachineName { get; set; } = "";

    /// <summary>The machine's parts by position.</summary>
    public Dictionary<int, int> Parts { get; set; } = [];

    public int Level { get; set; }

    /// <summary>Unix seconds of the entry.</summary>
    public long At { get; set; }

    /// <summary>What was paid to enter.</summary>
    public List<SimpleItem> Price { get; set; } = [];

    /// <summary>The race is still to come. Until then the entry holds a run alone: the start signal needs something to show.</summary>
    public bool IsAwaited { get; set; }

    /// <summary>The player has read how a race with friends ended, without seeing it.</summary>
    public bool IsOnlyTold { get; set; }

    /// <summary>Milliseconds at the start signal; -1 until the race was started.</summary>
    public int Reaction { get; set; } = -1;

    /// <summary>The player left before the signal, and can still give it.</summary>
    [JsonIgnore]
    public bool IsWaitingForStart => IsAwaited && Reaction < 0;

    public int OwnLane { get; set; }

    /// <summary>Share of the own battery that was used up at the end.</summary>
    public double BatteryUsed { get; set; }

    /// <summary>How often the own machine came down from a jump.</summary>
    public int Landings { get; set; }

    /// <summary>Damage of the own machine at the end, of 1000.</summary>
    public int Damage { get; set; }

    /// <summary>A line for every machine, without the reaction.</summary>
    public List<RaceResultMachine> Rows { get; set; } = [];

    /// <summary>What closing the entry gave; nothing while it is open.</summary>
    public RacePayment? Payment { get; set; }

    [JsonIgnore]
    public List<RaceResultMachine> Ranked => RaceOrder.Rank(Rows, OwnLane, Reaction);

    [JsonIgnore]
    public RaceResultMachine OwnRow => Ranked.First(row => row.startLane == OwnLane);

    /// <summary>The player's place, behind every finisher when the machine retired.</summary>
    [JsonIgnore]
    public int Position => OwnRow.position;

    [JsonIgnore]
    public bool HasFinished => Rows.First(row => row.startLane == OwnLane).time > 0;

    [JsonIgnore]
    public bool HasWon => HasFinished && Position == 1;

    public RaceEntry Record(int status = 1) =>
        new()
        {
            raceEntryId = Id,
            status = status,
            raceCategory = Category,
            raceUniqueId = RaceId,
        };

    public RaceResult Result() =>
        new()
        {
            raceEntryId = Id,
            raceCategory = Category,
            machineName = MachineName,
            raceName = Name,
            position = Position,
            time = OwnRow.time,
            addRacerPointPosition = Payment?.RacerPointPosition ?? 0,
            addSeasonPoint = (int)(Payment?.Season?.addPoint ?? 0),
            entryUnixTime = (uint)At,
            courseName = CourseName,
            clearedWorldMapId = Payment?.ClearedMap ?? 0,
        };
}

/// <summary>The record of an entry, packed. It has its entry's number.</summary>
public sealed class RaceFilmDocument : Document
{
    public byte[] Packed { get; set; } = [];
}

/// <summary>A player's last run in practice or in the World. Id is the course's.</summary>
public sealed class LastRunDocument : Document
{
    /// <summary>Another one than the course has now: it was rebuilt since.</summary>
    public string Track { get; set; } = "";

    /// <summary>Its number; it knows how fast the player was at the signal.</summary>
    public long Entry { get; set; }

    /// <summary>The own lane's record.</summary>
    public byte[] Packed { get; set; } = [];
}

/// <summary>What a player got for a race. Stored with it, so that asking again gives the same answer and no second payment.</summary>
public sealed class RacePayment
{
    public List<SimpleItem> Items { get; set; } = [];

    /// <summary>For a station of the day's challenge; it is told by itself.</summary>
    public List<SimpleItem> Challenge { get; set; } = [];
    public AddLevelUpPointInfo? Exp { get; set; }
    public AddLevelUpPointInfo? Racer { get; set; }
    public AddLevelUpPointInfo? Season { get; set; }
    public int RacerPointPosition { get; set; }
    public int RacerPointJoin { get; set; }
    public int RacerPointCompletion { get; set; }
    public int RacerPointStreak { get; set; }
    public int StreakBefore { get; set; }
    public int StreakAfter { get; set; }

    /// <summary>The map that was cleared with the race, or how far the first one has come; 0 for none.</summary>
    public int ClearedMap { get; set; }

    /// <summary>One row for each kind of item.</summary>
    public static List<SimpleItem> Together(IEnumerable<SimpleItem> items) =>
        [
            .. items
                .GroupBy(item => (item.itemId, item.rarity))
                .Select(same => new SimpleItem
                {
                    itemId = same.Key.itemId,
                    rarity = same.Key.rarity,
                    quantity = same.Sum(item => item.quantity),
                }),
        ];
}
