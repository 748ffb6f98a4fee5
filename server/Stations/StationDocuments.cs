using System.Text.Json.Serialization;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Stations;

/// <summary>
/// A place on the map where players meet, with up to three races. The world owns it, and its key is the symbol it stands on.
/// Stations of the people follow from the world's seed.
/// </summary>
public sealed class StationDocument : Document
{
    public int SymbolId { get; set; }
    public int IconId { get; set; }
    public string Name { get; set; } = "";
    public string Text { get; set; } = "";
    public List<int> Tags { get; set; } = [];
    public int MusicId { get; set; }

    /// <summary>The player who keeps it; 0 for one of the people.</summary>
    public long Host { get; set; }

    public int Person { get; set; }
    public int Level { get; set; } = 1;

    /// <summary>Experience of all levels together.</summary>
    public int Exp { get; set; }

    public long Since { get; set; }

    /// <summary>Nobody looks after it. It has no place on the map until its keeper moves it to a free one.</summary>
    public bool IsGhost { get; set; }

    /// <summary>Number of the race that stands in front.</summary>
    public long Shown { get; set; }

    public List<StationRace> Races { get; set; } = [];

    /// <summary>The last ones that its keeper removed, without course and machine: who was in them then still gets what they bring.</summary>
    public List<StationRace> Removed { get; set; } = [];

    [JsonIgnore]
    public StationRace? ShownRace => Races.Find(race => race.Id == Shown) ?? Races.FirstOrDefault();

    /// <summary>Counts the races that there ever were: each one gets a number of its own.</summary>
    public int LastRace { get; set; }

    public static string KeyOf(int symbolId) => $"symbol:{symbolId}";
}

public sealed class StationRace
{
    /// <summary>The station's number x 1000 + the race's.</summary>
    public long Id { get; set; }

    /// <summary>From 1.</summary>
    public int Slot { get; set; }

    public string Name { get; set; } = "";
    public string Text { get; set; } = "";
    public Course Course { get; set; } = new();
    public int Laps { get; set; }

    /// <summary>The keeper built the course.</summary>
    public bool IsOwnCourse { get; set; }

    public int BodyRule { get; set; }
    public int MotorRule { get; set; }
    public int ChassisRule { get; set; }
    public int RollerRule { get; set; }
    public int BodySkillRule { get; set; }
    public int AwakeningRule { get; set; }

    [JsonIgnore]
    public RuleSet Rules
    {
        get => new(BodyRule, MotorRule, ChassisRule, RollerRule, BodySkillRule, AwakeningRule);
        set => (BodyRule, MotorRule, ChassisRule, RollerRule, BodySkillRule, AwakeningRule) = value;
    }

    /// <summary>The keeper's machine; people drive their own.</summary>
    public MachineCopy? Machine { get; set; }

    public StationEvent? Event { get; set; }

    public static int StationOf(long raceId) => (int)(raceId / 1000);
}

/// <summary>Some days in which only the best times count.</summary>
public sealed class StationEvent
{
    /// <summary>Seconds after the end until the ranking stands.</summary>
    private const int Counting = Definitions.Ugc.TIME_ATTACK_CONSENT_MINUTES * 60 + 1;

    public int PlanId { get; set; }
    public string Name { get; set; } = "";
    public string Text { get; set; } = "";
    public long Start { get; set; }
    public long Finish { get; set; }
    public long ResultEnd { get; set; }

    public long CountingEnd => Finish + Counting;

    public bool IsOpen(long now) => now >= Start && now < Finish;
}

/// <summary>What happened at a station. It has the station's number.</summary>
public sealed class StationLogDocument : Document
{
    /// <summary>Guests until then were counted.</summary>
    public long SettledUntil { get; set; }

    /// <summary>The last guests and those who liked a race, the newest last.</summary>
    public List<StationGuest> Guests { get; set; } = [];

    public List<StationGuest> Fans { get; set; } = [];
    public Dictionary<long, RaceLog> Races { get; set; } = [];

    public RaceLog Of(long raceId) => Races.TryGetValue(raceId, out RaceLog? log) ? log : Races[raceId] = new RaceLog();
}

public sealed class StationGuest
{
    public string ProfileId { get; set; } = "";
    public string Name { get; set; } = "";
    public string IconId { get; set; } = "";
    public long At { get; set; }

    public UgcUserTrack Record =>
        new()
        {
            profileId = ProfileId,
            name = Name,
            userIconId = IconId,
            timestamp = At,
        };
}

public sealed class RaceLog
{
    public int Plays { get; set; }

    /// <summary>The keeper's own among them.</summary>
    public int OwnPlays { get; set; }
    public int Finishes { get; set; }
    public int Likes { get; set; }

    /// <summary>Milliseconds; 0 for none.</summary>
    public int BestTime { get; set; }

    public string BestName { get; set; } = "";

    /// <summary>Whose it was; nothing in older logs.</summary>
    public string BestProfile { get; set; } = "";

    /// <summary>Players' best times in the event that began at a moment, as they were kept before they had a board.</summary>
    public long EventStart { get; set; }

    public Dictionary<long, int> EventTimes { get; set; } = [];

    /// <summary>Start of the event in which players ran last, and how often they came back to it.</summary>
    public long LastEvent { get; set; }

    public int EventReturns { get; set; }

    public void ReturnTo(StationEvent timed)
    {
        EventReturns = ReturnsTo(timed) + 1;
        LastEvent = timed.Start;
    }

    public int ReturnsTo(StationEvent timed) => LastEvent == timed.Start ? EventReturns : 0;

    /// <summary>Keeps a run if it is the best.</summary>
    /// <param name="time">0 for one without a finish.</param>
    public bool Improve(int time, string name, string profileId)
    {
        if (time <= 0 || (BestTime > 0 && BestTime <= time))
            return false;
        BestTime = time;
        (BestName, BestProfile) = (name, profileId);
        return true;
    }
}

/// <summary>What a player has to do with stations.</summary>
public sealed class TravellerDocument : Document
{
    /// <summary>The own station; 0 for none.</summary>
    public long StationId { get; set; }

    public List<long> Favourites { get; set; } = [];

    /// <summary>Game day on which the own station was closed.</summary>
    public long ClosedDay { get; set; }

    /// <summary>Experience by prefecture, and the levels whose rewards were given.</summary>
    public Dictionary<int, int> Prefectures { get; set; } = [];

    public Dictionary<int, int> PaidLevels { get; set; } = [];

    /// <summary>Events that the player ran in or held and that weren't paid: race and start.</summary>
    public List<StationTicket> Events { get; set; } = [];

    /// <summary>The weekend whose tournament the player entered last, and for which prefecture.</summary>
    public long Tournament { get; set; } = -1;

    public int TournamentArea { get; set; }

    /// <summary>The test run for a race to come.</summary>
    public StationTest? Test { get; set; }

    /// <summary>Where others may still see the player.</summary>
    public long LastStation { get; set; }
}

public sealed record StationTicket(long RaceId, long Start, long CountingEnd);

public sealed record StationTest(long EntryId, int RaceCourseId, int OwnCourseId, RuleSet Rules, long MachineId, string Track = "");

/// <summary>What a race asks of the machines, by the numbers of the rules.</summary>
public readonly record struct RuleSet(int Body, int Motor, int Chassis, int Roller, int BodySkill, int Awakening)
{
    [JsonIgnore]
    public bool IsKnown =>
        PartRules.IsKnown(PartRules.Bodies, Body)
        && PartRules.IsKnown(PartRules.Motors, Motor)
        && PartRules.IsKnown(PartRules.Chassis, Chassis)
        && PartRules.IsKnown(PartRules.Rollers, Roller)
        && SkillRules.IsKnown(SkillRules.BodySkills, BodySkill)
        && SkillRules.IsKnown(SkillRules.AwakeningSkills, Awakening);

    [JsonIgnore]
    public IEnumerable<int> Parts => ((int[])[Body, Motor, Chassis, Roller]).Where(static rule => rule != 0);

    [JsonIgnore]
    public IEnumerable<int> Skills => ((int[])[BodySkill, Awakening]).Where(static rule => rule != 0);
}

/// <summary>Today's stations to visit.</summary>
public sealed class ChallengeDocument : Document
{
    public long Day { get; set; }
    public int Resets { get; set; }

    /// <summary>The racer's PvP grade when the day's stations were drawn: their keepers are as strong as rivals there.</summary>
    public int Grade { get; set; }

    /// <summary>Stations where the player reached the finish today.</summary>
    public List<long> Done { get; set; } = [];

    public bool HasWon { get; set; }
}
