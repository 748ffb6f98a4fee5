using System.Text.Json.Serialization;

namespace Tavrin.Server.Teams;

/// <summary>A team. The world owns it; those that no player touched follow from the world's seed.</summary>
public sealed class TeamDocument : Document
{
    public string Name { get; set; } = "";
    public string ShortName { get; set; } = "";
    public string Emblem { get; set; } = "";
    public string Comment { get; set; } = "";
    public int Policy { get; set; }
    public int Region { get; set; }

    /// <summary>Whoever asks is in at once; otherwise somebody decides.</summary>
    public bool IsOpen { get; set; }

    public List<TeamMate> Members { get; set; } = [];

    /// <summary>Who asked to join, and who was asked by the team.</summary>
    public List<TeamMate> Applicants { get; set; } = [];

    public List<TeamMate> Invited { get; set; } = [];

    /// <summary>A member's course; nothing for the usual one.</summary>
    public Course? Course { get; set; }

    public string CourseMaker { get; set; } = "";

    /// <summary>Rises when the ranking of the course begins anew.</summary>
    public int CourseNumber { get; set; }

    public long CourseSince { get; set; }

    /// <summary>Of battles that are no longer kept.</summary>
    public BattleTotals PastBattles { get; set; } = new(0, 0, []);

    /// <summary>People have come and answered until then.</summary>
    public long SettledUntil { get; set; }

    /// <summary>The team's points are its own. In older teams they still lie with the members.</summary>
    public bool HasOwnPoints { get; set; }

    /// <summary>Dissolved; it keeps its name for old records.</summary>
    public bool IsGone { get; set; }

    [JsonIgnore]
    public TeamMate Leader => Members.Find(member => member.Position == TeamMate.LeaderPosition) ?? Members[0];
}

/// <summary>A player or one of the people in a team, or about to be.</summary>
public sealed class TeamMate
{
    public const int LeaderPosition = 1,
        SubLeaderPosition = 2;

    /// <summary>0 for one of the people.</summary>
    public long UserId { get; set; }

    public int Person { get; set; }

    /// <summary>0 for an ordinary member.</summary>
    public int Position { get; set; }

    public long Since { get; set; }

    public bool Is(TeamMate other) => UserId == other.UserId && (UserId != 0 || Person == other.Person);
}

/// <summary>What a player has to do with teams.</summary>
public sealed class MembershipDocument : Document
{
    /// <summary>0 for none.</summary>
    public int TeamId { get; set; }

    /// <summary>The team that the player left last: it may still owe a prize.</summary>
    public int LastTeam { get; set; }

    public List<int> Applications { get; set; } = [];
    public List<int> Invitations { get; set; } = [];

    /// <summary>News that a button still has to show.</summary>
    public TeamNews News { get; set; }

    /// <summary>From when on another team may be founded.</summary>
    public long MayFoundAt { get; set; }

    /// <summary>The lent body; 0 for none.</summary>
    public long LentPart { get; set; }

    /// <summary>Team points that the player hasn't been shown yet.</summary>
    public int NewPoints { get; set; }

    public bool Has(TeamNews news) => (News & news) != 0;

    /// <summary>Results of team battles that were seen: numbers of rounds, and of periods below 0.</summary>
    public List<int> SeenResults { get; set; } = [];

    /// <summary>Prizes of team battles that wait for the player, whatever team that is in now.</summary>
    public List<BattlePrize> Prizes { get; set; } = [];

    /// <summary>Points that the team had already when the player joined.</summary>
    public int PointsBefore { get; set; }
}

public sealed record BattlePrize(int Period, int Rank);

[Flags]
public enum TeamNews
{
    None = 0,
    Accepted = 1,
    MadeLeader = 4,
    MadeSubLeader = 8,
    NewApplicant = 16,
}

/// <summary>One of the people went to another team than the seed says. Its number is the person's.</summary>
public sealed class PersonDocument : Document
{
    /// <summary>0 for none.</summary>
    public int TeamId { get; set; }
}
