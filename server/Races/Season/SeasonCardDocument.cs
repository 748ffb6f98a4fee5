namespace Tavrin.Server.Races;

/// <summary>A player's season: class, points and the machine that was left entered. Its number is the season's.</summary>
public sealed class SeasonCardDocument : Document
{
    /// <summary>Place in the row of classes, from 0.</summary>
    public int Class { get; set; }

    /// <summary>The highest class ever reached before this season ends; -1 for none.</summary>
    public int BestClass { get; set; } = -1;

    public int RacerPoint { get; set; }

    /// <summary>Season points.</summary>
    public int Miles { get; set; }

    public int Runs { get; set; }
    public int Wins { get; set; }

    /// <summary>Races in a row among the first three.</summary>
    public int Streak { get; set; }

    public int BestStreak { get; set; }

    /// <summary>Milliseconds; 0 for none.</summary>
    public int BestTime { get; set; }

    /// <summary>How much stronger than the class the rivals have become: who wins meets better ones.</summary>
    public double Form { get; set; }

    /// <summary>The machine as it was when it was entered.</summary>
    public Machine? Machine { get; set; }

    /// <summary>What it raced with then, by race parameter.</summary>
    public Dictionary<string, float> Values { get; set; } = [];

    public List<CustomizeInstance> Customizes { get; set; } = [];
    public int OverLimit { get; set; }
    public long EnteredAt { get; set; }

    /// <summary>Races up to this moment were run.</summary>
    public long SettledUntil { get; set; }

    /// <summary>Extra races: one follows the first entry of each day.</summary>
    public List<long> Visits { get; set; } = [];

    /// <summary>Seasons in a row that began without a look of the player.</summary>
    public int Away { get; set; }

    /// <summary>What the season came to. It is settled when the player's next one begins.</summary>
    public SeasonEnd? End { get; set; }

    /// <summary>When the result was last asked for; the first time gave its rewards. 0 before.</summary>
    public long ToldAt { get; set; }

    /// <summary>The result was seen to its end, or the season went by without the player.</summary>
    public bool Shown { get; set; }
}

/// <param name="Place">By racer points, in the own class.</param>
/// <param name="TimePlace">By the best time, among everybody; 0 without one.</param>
/// <param name="Class">The class in which the next season is raced.</param>
public sealed record SeasonEnd(int Place, int TimePlace, int Class);
