using Tavrin.Protocol.Machines;

namespace Tavrin.Server.Playing;

/// <summary>How somebody plays.</summary>
/// <param name="FirstMinutes">The first sitting.</param>
/// <param name="Minutes">Every later day, all sittings together.</param>
/// <param name="Changes">So many parts he puts in after a defeat before he races again.</param>
/// <param name="Duels">So many a day, once they are open.</param>
/// <param name="Works">Fills the slots of his parts, makes them evolve, and buys what that takes.</param>
/// <param name="Draws">Spends something on luck.</param>
internal sealed record PlayerKind(
    string Name,
    int FirstMinutes,
    int Minutes,
    int Sittings,
    int Changes,
    int Duels,
    bool Works = false,
    bool Draws = true
)
{
    public static readonly PlayerKind Beginner = new("beginner", 60, 35, 1, 1, 3);
    public static readonly PlayerKind Keen = new("keen", 60, 120, 2, 5, 14, Works: true);
    public static readonly PlayerKind Lazy = new("lazy", 12, 5, 1, 1, 0);

    /// <summary>Who doesn't read what is said after a race, to see what the advice is worth.</summary>
    public static readonly PlayerKind Deaf = new("deaf", 60, 35, 1, Changes: 0, 3);

    /// <summary>Who buys what he wants and leaves nothing to luck.</summary>
    public static readonly PlayerKind Sober = new("sober", 60, 35, 1, 1, 3, Works: true, Draws: false);

    public static readonly PlayerKind[] All = [Beginner, Keen, Lazy, Deaf, Sober];
}

/// <summary>How far an account has come.</summary>
internal sealed record Standing(
    int Day,
    int Level,
    int Stages,
    int Levels,
    int ClearedMap,
    IReadOnlyList<MachineValue> Machine,
    int Kinds,
    long Coins,
    long Stars,
    int Stamina,
    int Parts,
    IReadOnlyList<PlayedRace> Raced,
    IReadOnlyDictionary<string, int> News,
    string Stuck
)
{
    public const string Head = "kind       day level stages levels  map score kinds  coins stars stamina parts races  won  worst stage";

    public int Score => MachineValues.Score(RaceTables.Default, Machine);

    public int Races => Raced.Count;

    public int Won => Raced.Count(static race => race.HasWon);

    public string Line(string kind) =>
        $"{kind, -10} {Day, 3} {Level, 5} {Stages, 6} {Levels, 6} {ClearedMap, 5} {Score, 5} {Kinds, 5} {Coins, 6} {Stars, 5} {Stamina, 7} {Parts, 5} {Races, 5} {100.0 * Won / Math.Max(1, Races), 3:0}%  {Stuck}";
}

/// <param name="Course">Its number.</param>
/// <param name="Reason">Why the machine didn't reach the goal; 0 when it did.</param>
internal sealed record PlayedRace(int Day, string Kind, int Course, bool HasWon, int Reason)
{
    private const int Lapped = 107;

    /// <summary>In the World; 0 elsewhere.</summary>
    public int Stage { get; init; }

    public int Level { get; init; }

    public int Week => (Day - 1) / 7 + 1;

    public bool HasLeftTrack => Reason is not (0 or Lapped);

    public static PlayedRace Of(int day, string kind, int course, int place, List<RaceResultMachine> lines) =>
        new(day, kind, course, place == 1, lines.Find(line => line.position == place)!.raceResultAdviceTriggerId);

    public static string KindOf(int stage) =>
        (stage / 100000) switch
        {
            1 => "story",
            2 => "fair",
            _ => "errand",
        };

    public static double SecondsOf(List<RaceResultMachine> lines) => Math.Abs(lines.Max(line => line.time)) / 1000.0;
}
