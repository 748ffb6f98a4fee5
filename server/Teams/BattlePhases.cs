namespace Tavrin.Server.Teams;

/// <summary>When a round begins and when each of its phases ends.</summary>
public readonly record struct BattlePhases(int Period, int Round, long PeriodStart, long PeriodEnd, long Start)
{
    private const int Hour = 3600;

    /// <summary>Rounds of a period.</summary>
    public const int Rounds = 3;

    public const int RoundHours = 48;

    /// <summary>Nine in the evening. From ten on, everybody has a whole day to race.</summary>
    public long EntryEnd => Start + 17 * Hour;

    public long MatchEnd => EntryEnd + Hour;
    public long AttackEnd => MatchEnd + 24 * Hour;
    public long CountingEnd => AttackEnd + Hour;

    /// <summary>The last day of a period shows its result.</summary>
    public long End => IsLast ? PeriodEnd : Start + RoundHours * Hour;

    public bool IsLast => Round == Rounds;

    /// <summary>Number of the round for the client.</summary>
    public int Id => Period * 10 + Round;
}
