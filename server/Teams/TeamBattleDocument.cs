using System.Text.Json.Serialization;

namespace Tavrin.Server.Teams;

/// <summary>A team's battles of a week. The world owns it; its number is made of the period and the team.</summary>
public sealed class TeamBattleDocument : Document
{
    /// <summary>The own team and, once they were drawn, three others for the rest of the period.</summary>
    public List<int> Teams { get; set; } = [];

    public List<BattleRound> Rounds { get; set; } = [];

    /// <summary>The team's place among all, once the period was over; 0 before.</summary>
    public int Place { get; set; }

    private const long Step = 1_000_000;

    [JsonIgnore]
    public int Period => (int)(Id / Step);

    public static long IdOf(int period, long team) => period * Step + team;
}

/// <summary>What the team's players did in a round; what the people do follows from the seed.</summary>
public sealed class BattleRound
{
    /// <summary>The course that the own team defends; nothing when it didn't enter.</summary>
    public Course? Base { get; set; }

    public string Maker { get; set; } = "";
    public List<BattleRecord> Records { get; set; } = [];

    /// <summary>The best runs on all bases, once the round was counted. Whoever comes or goes later changes nothing.</summary>
    public List<BattleLine>? Result { get; set; }
}

/// <summary>A player's time in a round, on one of the bases.</summary>
public sealed class BattleRecord
{
    public long UserId { get; set; }

    /// <summary>The team whose base it is.</summary>
    public int BaseOf { get; set; }

    public int Time { get; set; }
    public long EntryId { get; set; }
    public Machine Machine { get; set; } = new();
}

/// <summary>Best time of a team on a base, with who drove it.</summary>
public sealed record BattleLine(int BaseOf, int Team, TeamMate Who, int Time, int Rank = 0, int Points = 0);

/// <summary>What a team's battles have brought.</summary>
/// <param name="BestPlace">In a period that is over; 0 for none.</param>
/// <param name="Entered">How many rounds.</param>
/// <param name="CoursePlaces">How often the team had which place on a course.</param>
public sealed record BattleTotals(int BestPlace, int Entered, Dictionary<int, int> CoursePlaces)
{
    public BattleTotals With(TeamBattleDocument battle)
    {
        int team = battle.Teams[0];
        // A team of people has run the others before a player came.
        List<BattleRound> rounds = battle.Rounds.FindAll(round =>
            round.Result is not null && (round.Base is not null || team >= WorldTeams.FirstOwn)
        );
        List<BattleLine> lines = [.. rounds.SelectMany(static round => round.Result!).Where(line => line.Team == team)];
        return new BattleTotals(
            battle.Place == 0 ? BestPlace
                : BestPlace == 0 ? battle.Place
                : Math.Min(BestPlace, battle.Place),
            Entered + rounds.Count(static round => round.Base is not null),
            CoursePlaces
                .Concat(lines.Select(static line => KeyValuePair.Create(line.Rank, 1)))
                .GroupBy(static place => place.Key)
                .ToDictionary(static place => place.Key, static place => place.Sum(static times => times.Value))
        );
    }
}
