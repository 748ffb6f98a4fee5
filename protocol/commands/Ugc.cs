using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/checkMachine"</summary>
public class ApiTavrinRequestUgcCheckMachine : ApiTavrinRequest
{
    public long ugcId; // the station race
    public long machineId; // the machine to check against the station race's regulations
}

/// <summary>"ugc/checkMachine"</summary>
public class ApiTavrinResponseUgcCheckMachine : ApiTavrinResponse
{
    public RaceRegulationCheckMachineResult? checkResult; // the check result
}

/// <summary>"ugc/checkText"</summary>
public class ApiTavrinRequestUgcCheckText : ApiTavrinRequest
{
    public string name = ""; // race name to check for forbidden words
    public string description = ""; // race description to check
}

/// <summary>"ugc/checkText"</summary>
public class ApiTavrinResponseUgcCheckText : ApiTavrinResponse;

/// <summary>"ugc/confirmRegulation"</summary>
public class ApiTavrinRequestUgcConfirmRegulation : ApiTavrinRequest
{
    public int regulationGroupIdBody; // body regulation group chosen
    public int regulationGroupIdMotor; // motor regulation group chosen
    public int regulationGroupIdChassis; // chassis regulation group chosen
    public int regulationGroupIdRoller; // roller regulation group chosen
    public int regulationGroupIdBodySkill; // body-skill regulation group chosen
    public int regulationGroupIdAwakeningSkill; // awakening-skill regulation group chosen
    public long machineId; // the machine to check against the regulations chosen
}

/// <summary>"ugc/confirmRegulation"</summary>
public class ApiTavrinResponseUgcConfirmRegulation : ApiTavrinResponse
{
    public List<RaceRegulationDetail> partsRegulationList = []; // part regulations of the chosen groups
    public List<RaceRegulationEffect> effectRegulationList = []; // effect regulations of the chosen groups
    public List<RaceRegulationCheckMachineResult> checkResult = []; // the machine's check results
}

/// <summary>"ugc/create"</summary>
public class ApiTavrinRequestUgcCreate : ApiTavrinRequest
{
    public long stationId; // the station
    public int slot; // the station's race slot filled
    public int raceCourseId; // the course id when the course is not the player's own, else 0
    public int myCourseId; // the course id when the course belongs to the player (its profileId is the player's), else 0
    public string name = ""; // race name
    public string description = ""; // race description
    public int regulationGroupIdBody; // body regulation group chosen
    public int regulationGroupIdMotor; // motor regulation group chosen
    public int regulationGroupIdChassis; // chassis regulation group chosen
    public int regulationGroupIdRoller; // roller regulation group chosen
    public int regulationGroupIdBodySkill; // body-skill regulation group chosen
    public int regulationGroupIdAwakeningSkill; // awakening-skill regulation group chosen
    public long machineId; // the machine that sets the race
}

/// <summary>"ugc/create"</summary>
public class ApiTavrinResponseUgcCreate : ApiTavrinResponse;

/// <summary>"ugc/delete"</summary>
public class ApiTavrinRequestUgcDelete : ApiTavrinRequest
{
    public long ugcId; // the station race deleted
}

/// <summary>"ugc/delete"</summary>
public class ApiTavrinResponseUgcDelete : ApiTavrinResponse;

/// <summary>"ugc/detailInfo"</summary>
public class ApiTavrinRequestUgcDetailInfo : ApiTavrinRequest
{
    public long ugcId; // the station race
}

/// <summary>"ugc/detailInfo"</summary>
public class ApiTavrinResponseUgcDetailInfo : ApiTavrinResponse
{
    public List<RaceRegulationDetail> partsRegulationList = []; // part regulations of the race
    public List<RaceRegulationEffect> effectRegulationList = []; // effect regulations of the race
}

/// <summary>"ugc/playInfo"</summary>
public class ApiTavrinRequestUgcPlayInfo : ApiTavrinRequest;

/// <summary>"ugc/playInfo"</summary>
public class ApiTavrinResponseUgcPlayInfo : ApiTavrinResponse
{
    public int createUgcCount; // station races the player created
    public int guestPlayCount; // plays of the player's races by others
    public int guestNiceCount; // likes of the player's races by others
    public int playCount; // station races the player ran
    public int completeCount; // station races the player completed
    public int stationMaxLevel; // highest station level
    public int lastUgcAreaId; // the area last visited
}

/// <summary>"ugc/prefectureLevelInfo"</summary>
public class ApiTavrinRequestUgcPrefectureLevelInfo : ApiTavrinRequest;

/// <summary>"ugc/prefectureLevelInfo"</summary>
public class ApiTavrinResponseUgcPrefectureLevelInfo : ApiTavrinResponse
{
    public List<PrefectureLevelInfo> prefectureLevelList = []; // level per prefecture
}

/// <summary>"ugc/raceSlotList"</summary>
public class ApiTavrinRequestUgcRaceSlotList : ApiTavrinRequest
{
    public long stationId; // the station
}

/// <summary>"ugc/raceSlotList"</summary>
public class ApiTavrinResponseUgcRaceSlotList : ApiTavrinResponse
{
    public List<UgcRaceSlot> raceSlotList = []; // the station's race slots
}

/// <summary>"ugc/recommendation"</summary>
public class ApiTavrinRequestUgcRecommendation : ApiTavrinRequest
{
    public long ugcId; // the station race recommended
}

/// <summary>"ugc/recommendation"</summary>
public class ApiTavrinResponseUgcRecommendation : ApiTavrinResponse;

/// <summary>"ugc/regulationList"</summary>
public class ApiTavrinRequestUgcRegulationList : ApiTavrinRequest;

/// <summary>"ugc/regulationList"</summary>
public class ApiTavrinResponseUgcRegulationList : ApiTavrinResponse
{
    public List<RaceRegulationGroup> regulationBodyList = []; // body regulation groups
    public List<RaceRegulationGroup> regulationMotorList = []; // motor regulation groups
    public List<RaceRegulationGroup> regulationChassisList = []; // chassis regulation groups
    public List<RaceRegulationGroup> regulationRollerList = []; // roller regulation groups
    public List<RaceRegulationGroup> regulationBodySkillList = []; // body-skill regulation groups
    public List<RaceRegulationGroup> regulationAwakeningSkillList = []; // awakening-skill regulation groups
}

/// <summary>"ugc/setTimeAttack"</summary>
public class ApiTavrinRequestUgcSetTimeAttack : ApiTavrinRequest
{
    public long ugcId; // the station race
    public int timeAttackPlanId; // the time-attack plan chosen
    public int timeAttackPlanFeeId; // the plan's fee chosen
    public long timeAttackStartAt; // start time (unix seconds)
    public string name = ""; // event name
    public string description = ""; // event description
}

/// <summary>"ugc/setTimeAttack"</summary>
public class ApiTavrinResponseUgcSetTimeAttack : ApiTavrinResponse;

/// <summary>"ugc/timeAttackPlanList"</summary>
public class ApiTavrinRequestUgcTimeAttackPlanList : ApiTavrinRequest
{
    public long stationId; // the station
}

/// <summary>"ugc/timeAttackPlanList"</summary>
public class ApiTavrinResponseUgcTimeAttackPlanList : ApiTavrinResponse
{
    public List<UgcTimeAttackPlan> timeAttackPlanList = []; // the time-attack plans offered
}

/// <summary>"ugc/updateDescription"</summary>
public class ApiTavrinRequestUgcUpdateDescription : ApiTavrinRequest
{
    public long ugcId; // the station race
    public int type; // DESCRIPTION_TYPE_RACE 1 or DESCRIPTION_TYPE_EVENT 2 (Ugc enumeration)
    public string description = ""; // the new text
}

/// <summary>"ugc/updateDescription"</summary>
public class ApiTavrinResponseUgcUpdateDescription : ApiTavrinResponse;
