using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/ugcTest/entryRace"</summary>
public class ApiTavrinRequestRaceUgcTestEntryRace : ApiTavrinRequest
{
    public long machineId; // the machine entered
    public int raceCourseId; // the official course tested, 0 when the player's own course is used
    public int myCourseId; // the player's own course tested, 0 otherwise
    public int regulationGroupIdBody; // body regulation group chosen
    public int regulationGroupIdMotor; // motor regulation group chosen
    public int regulationGroupIdChassis; // chassis regulation group chosen
    public int regulationGroupIdRoller; // roller regulation group chosen
    public int regulationGroupIdBodySkill; // body-skill regulation group chosen
    public int regulationGroupIdAwakeningSkill; // awakening-skill regulation group chosen
}

/// <summary>"race/ugcTest/entryRace"</summary>
public class ApiTavrinResponseRaceUgcTestEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}
