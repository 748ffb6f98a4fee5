using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/teamCourse/entryRace"</summary>
public class ApiTavrinRequestRaceTeamCourseEntryRace : ApiTavrinRequest
{
    public int machineId; // the machine entered (declared as a 32-bit int)
    public int batteryItemId; // item id of the battery used
    public string raceUniqueId = ""; // the course that the player chose the machine for; empty for whichever it is
}

/// <summary>"race/teamCourse/entryRace"</summary>
public class ApiTavrinResponseRaceTeamCourseEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}

/// <summary>"race/teamCourse/getUseStamina"</summary>
public class ApiTavrinRequestRaceTeamCourseGetUseStamina : ApiTavrinRequest;

/// <summary>"race/teamCourse/getUseStamina"</summary>
public class ApiTavrinResponseRaceTeamCourseGetUseStamina : ApiTavrinResponse
{
    public int useStamina; // stamina that a team-course time attack costs
}

/// <summary>"race/teamCourse/resultInfo"</summary>
public class ApiTavrinRequestRaceTeamCourseResultInfo : ApiTavrinRequest
{
    public long raceEntryId; // the entry concerned
    public int raceCategoryId; // RaceCategory value of the entry
}

/// <summary>"race/teamCourse/resultInfo"</summary>
public class ApiTavrinResponseRaceTeamCourseResultInfo : ApiTavrinResponse
{
    public bool isCourseRecord; // true for a new course record
    public bool isMyBest; // true for a new personal best
    public List<TeamRanking> beforeRanking = []; // team ranking before this run
    public List<TeamRanking> afterRanking = []; // team ranking after this run
    public long thisTimeRecord; // this run's time (milliseconds; declared 64-bit here)
    public long lastTimeRecord; // the saved time so far (milliseconds)
    public int raceResultAdviceTriggerId; // advice to show after the race
}
