using System.Text.Json.Serialization;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Cups;

/// <summary>
/// A cup that a player opened or entered; the others follow from the world's seed. The world owns it. Its key finds it while
/// it takes entrants: by its room code, or among those open to all.
/// </summary>
public sealed class CupDocument : Document
{
    public const string OpenKey = "cup:open";

    public int PlanId { get; set; }
    public string Name { get; set; } = "";
    public string Text { get; set; } = "";

    /// <summary>The player who holds it; 0 for a computer player.</summary>
    public long Host { get; set; }

    public string HostName { get; set; } = "";
    public string HostProfile { get; set; } = "";
    public Course Course { get; set; } = new();
    public int Laps { get; set; }
    public SimpleItem Fee { get; set; } = new();
    public int BodyRule { get; set; }
    public int MotorRule { get; set; }

    /// <summary>A number, or <see cref="CupKey.OpenToAll"/>.</summary>
    public int Code { get; set; } = CupKey.OpenToAll;

    /// <summary>Teams that were told of the cup: their members need no key.</summary>
    public List<int> InvitedTeams { get; set; } = [];

    public long OpenedAt { get; set; }

    /// <summary>When each round starts, on a full minute; entries close a minute before.</summary>
    public List<long> Starts { get; set; } = [];

    /// <summary>When the host closed the entries of a round early; rounds count from 0.</summary>
    public Dictionary<int, long> ClosedAt { get; set; } = [];

    /// <summary>Players first, in the order of their entries; in an open cup the people fill up when entries close.</summary>
    public List<CupEntrant> Entrants { get; set; } = [];

    /// <summary>The rounds that were run.</summary>
    public List<List<CupMatch>> Rounds { get; set; } = [];

    [JsonIgnore]
    public bool IsOver => Rounds.Count == Starts.Count;

    public static string KeyOf(int code) => code == CupKey.OpenToAll ? OpenKey : $"cup:{code:00000000}";
}

public sealed class CupEntrant
{
    /// <summary>0 for one of the people.</summary>
    public long UserId { get; set; }

    /// <summary>Number of one of the people.</summary>
    public int Person { get; set; }

    public string Name { get; set; } = "";
    public string ProfileId { get; set; } = "";

    /// <summary>A player's machine as it was entered; people always drive their own.</summary>
    public MachineCopy? Machine { get; set; }

    public int Points { get; set; }
    public int Wins { get; set; }

    /// <summary>Milliseconds; 0 for none.</summary>
    public int BestTime { get; set; }

    /// <summary>The machine of the best time.</summary>
    public MachineCopy? BestMachine { get; set; }

    /// <summary>0 without points.</summary>
    public int Rank { get; set; }
}

/// <summary>One race of a round.</summary>
public sealed class CupMatch
{
    /// <summary>Its result, best first.</summary>
    public List<CupLine> Lines { get; set; } = [];

    /// <summary>The full result, kept with the record when a player took part; the others can be run again.</summary>
    public List<RaceResultMachine>? Rows { get; set; }
}

public sealed class CupLine
{
    public int Entrant { get; set; }
    public int Lane { get; set; }

    /// <summary>Milliseconds, below 0 for a machine that retired.</summary>
    public int Time { get; set; }

    public int Points { get; set; }
}

/// <summary>What a player has to do with a cup. Its number is the cup's.</summary>
public sealed class CupTicketDocument : Document
{
    /// <summary>The last round whose result was seen.</summary>
    public int Seen { get; set; }

    public bool IsRewarded { get; set; }
}
