namespace Tavrin.Server.Races;

/// <summary>A room in which players meet for one race. The world owns it; its key is the code that they type.</summary>
public sealed class FriendRoomDocument : Document
{
    public int Code { get; set; }

    /// <summary>Stands behind the room's number, so that only who was let in can name it.</summary>
    public long Secret { get; set; }

    public long Host { get; set; }

    /// <summary>The race whose course was chosen.</summary>
    public string CourseRaceId { get; set; } = "";

    /// <summary>The race as it was then: a keeper may close it while machines wait.</summary>
    public string CourseName { get; set; } = "";

    public Course Course { get; set; } = new();
    public int Laps { get; set; }

    public long OpenedAt { get; set; }
    public List<FriendEntrant> Entrants { get; set; } = [];

    /// <summary>Each entrant's entry holds the race.</summary>
    public bool HasRun { get; set; }

    /// <summary>Until then the race can be watched in the room; 0 before it has run.</summary>
    public long EndsAt { get; set; }

    public static string KeyOf(int code) => $"friend:{code:0000}";
}

/// <summary>A player's machine in a room, as it was when it was entered.</summary>
public sealed class FriendEntrant
{
    public long UserId { get; set; }
    public long EntryId { get; set; }
    public string Name { get; set; } = "";
    public Machine Machine { get; set; } = new();
    public Dictionary<string, float> Values { get; set; } = [];
}
