using Tavrin.Server.Garage;

namespace Tavrin.Server.Pvp;

/// <summary>A player's PvP season. Its number is the season's.</summary>
public sealed class PvpCardDocument : Document
{
    public int Grade { get; set; } = 1;
    public int BattlePoints { get; set; }

    /// <summary>Whether the races decide about the next grade, and how they went: 1 won, 0 lost.</summary>
    public bool InSeries { get; set; }

    public List<int> Series { get; set; } = [];
    public int RunFast { get; set; }
    public int Streak { get; set; }
    public int Battles { get; set; }
    public int Wins { get; set; }
    public int Finishes { get; set; }

    /// <summary>How strong the rivals are that he meets: who wins meets better ones. Never weaker than the grade's; 0 before the first
    /// race.</summary>
    public double Strength { get; set; }

    /// <summary>The player has looked at this season's courses.</summary>
    public bool IsOpened { get; set; }

    /// <summary>When the finished season's result was last asked for; the first time sent its rewards. 0 before.</summary>
    public long ToldAt { get; set; }

    /// <summary>It was seen to its end.</summary>
    public bool IsShown { get; set; }

    /// <summary>The season's place, once its ranking is forgotten; 0 before.</summary>
    public int Place { get; set; }

    /// <summary>The machine that raced last. Others can meet it.</summary>
    public MachineCopy? Machine { get; set; }

    /// <summary>The race being prepared.</summary>
    public PvpRound Round { get; set; } = new();

    public bool IsHighest(PvpRules rules) => Grade >= rules.Grades.Count;
}

/// <summary>From the drawn courses to the closed race.</summary>
public sealed class PvpRound
{
    /// <summary>Counts up, so that every race draws anew.</summary>
    public int Number { get; set; }

    public List<int> Courses { get; set; } = [];
    public bool CoursesChanged { get; set; }

    /// <summary>The chosen course; 0 until then.</summary>
    public int Course { get; set; }

    public List<PvpRival> Rivals { get; set; } = [];
    public bool RivalsChanged { get; set; }

    /// <summary>The chosen rival's number; 0 until then.</summary>
    public int Rival { get; set; }

    public int Lane { get; set; }

    /// <summary>The same race again: it is free, and its win isn't one at the first try.</summary>
    public bool IsRevenge { get; set; }

    /// <summary>The open entry; 0 for none.</summary>
    public long EntryId { get; set; }
}

public sealed class PvpRival
{
    public int Id { get; set; }
    public int Person { get; set; }

    /// <summary>Another player, with the machine as it was when it was drawn; 0 for one of the people.</summary>
    public long Player { get; set; }

    public MachineCopy? Machine { get; set; }

    /// <summary>Strength in this race.</summary>
    public double Share { get; set; }

    /// <summary>The spray on his machine, so that it differs from others with the same body; 0 for none.</summary>
    public long? Colour { get; set; }

    public bool IsStrong { get; set; }
    public bool IsScouted { get; set; }
}
