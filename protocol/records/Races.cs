namespace Tavrin.Protocol.Records;

public class FriendRaceHistoryInfo
{
    public List<int> positionList = [];
    public int firstCount;
    public int secondCount;
    public int thirdCount;
    public int fourthCount;
    public int fifthCount;
    public int finishRate;
    public int totalRunCount;
    public int totalFirstCount;
    public int totalPrizeCount;
}

public class OfficialRace
{
    public long id;
    public List<CourseSection> courseSectionList = [];
    public string raceOfficialId = "";
    public uint laps;
    public string name = "";
}

public class OfficialRaceHistoryInfo
{
    public List<int> positionList = [];
    public int currentSeasonMiles;
    public ClassLevel? currentSeasonClass;
    public int bestSeasonMiles;
    public ClassLevel? bestSeasonClass;
    public int bestRacerPoint;
    public int bestSeasonRank;
    public int bestContinuousPrizeCount;
    public int firstCount;
    public int secondCount;
    public int thirdCount;
    public int fourthCount;
    public int fifthCount;
    public int finishRate;
    public int totalRunCount;
    public int totalFirstCount;
    public int totalPrizeCount;
    public int totalSeasonMiles;
}

/// <summary>The entry id and race category of a race to be looked up.</summary>
public class RaceContactInfo
{
    public long raceEntryId;
    public uint raceCategory;
}

/// <summary>A race the player has entered.</summary>
public class RaceEntry
{
    public long raceEntryId; // the entry id used by later result requests
    public int status;
    public int raceCategory; // the race category (RaceCategory)
    public string raceUniqueId = ""; // the race's unique id
}

/// <summary>A friend match room.</summary>
public class RaceFriendRoom
{
    public int roomCode; // the room's code, used to join it
    public int raceCategory;
    public string raceUniqueId = "";
    public string ownerName = "";
    public int isClosedPermission;
    public int maxEntryCount;
    public int nowEntryCount;
    public int raceFriendStatus;
    public long closeAtTimestamp; // unix seconds when the room closes (used as the entry deadline)
    public Course? course; // the room's course
    public int laps; // the number of laps
}

/// <summary>One race offered to the player (a season cup race, a friend match, a stage race and others).</summary>
public class RaceInfo
{
    public long id;
    public string raceUniqueId = ""; // the race's unique id
    public int raceCategory; // the race category (RaceCategory)
    public string name = "";
    public string description = "";
    public int laps; // the number of laps
    public string startTime = ""; // the start time as text, in UTC

    // the entry deadline as display text (the official race list's cache compares it with the clock)
    public string entryDeadlineTime = "";
    public long entryDeadlineTimestamp; // the entry deadline in unix seconds

    // true when another schedule of the race follows; the race stays listed as open while this is true or the deadline has
    // not passed
    public bool isExistNextSchedule;
    public string myCourseRecord = ""; // the player's record on the course, as text
    public int myCourseRecordRank; // the rank of that record
    public int disableBattery;
    public List<long> entryMachineIdList = [];
    public Course? course; // the course
}

public class RaceInfoFavorite
{
    public int dataIndex;
    public bool isRacePracticeDefault;
    public RaceInfo? raceInfo;
}

/// <summary>One lane of a computed race.</summary>
public class RaceRecord
{
    public int machineIndex; // index of the lane's machine in machineList
    public string name = ""; // the racer's name
    public int sectionCount; // the number of sections of the course
    public int startLane; // the lane the machine starts in
    public int startMsec; // the machine's start offset in milliseconds
    public int oldBestRecordTime; // the racer's previous best time in milliseconds (for the new-record display)
    public List<int> skillList = []; // the ids of the skills used

    // one SectionRecord per section passed, in order: entry i is section i modulo the course's section count, in lap i /
    // section count + 1
    public List<SectionRecord> sectionRecordList = [];
    public int ghost; // non-zero when the lane replays a recorded run instead of a live entrant
    public long shortCutFlagStatus; // the shortcut flags handed to the machine builder
}

public class RaceRegulationCheckMachinePartsResult
{
    public string partsType = "";
}

public class RaceRegulationCheckMachineResult
{
    public long machineId;
    public string machineName = "";
    public bool isViolateRegulation;
    public List<RaceRegulationCheckMachinePartsResult> violatingPartsTypeList = [];
}

public class RaceRegulationDetail
{
    public int raceRegulationGroupId;
    public string name = "";
    public string displayPartsType = "";
    public string displayRegulationState = "";
    public string displayDetailTitle = "";
    public List<int> regulationItemIdList = [];
    public List<int> partsPositionId = [];
    public int regulationStateFlg;
}

public class RaceRegulationEffect
{
    public int raceRegulationGroupId;
    public string name = "";
    public int effectType;
    public string displayEffectType = "";
    public string displayRegulationState = "";
    public List<RaceRegulationEffectDetail> regulationList = [];
}

public class RaceRegulationEffectDetail
{
    public int regulationType;
    public int regulationValue;
}

public class RaceRegulationGroup
{
    public int raceRegulationGroupId;
    public string name = "";
}

/// <summary>One result line of a race in a result list.</summary>
public class RaceResult
{
    public long raceEntryId;
    public int raceCategory;
    public string machineName = "";
    public string raceName = "";
    public int position; // the finishing position (1 = first)
    public int time; // the race time in milliseconds
    public int addRacerPointPosition; // racer points added for the position (the season result adds them up)
    public int addSeasonPoint; // season points added (the season result adds them up)
    public uint entryUnixTime; // unix seconds of the entry
    public string eventName = "";
    public string courseName = "";
    public int clearedWorldMapId; // the map that it cleared (1003 = the third stage of the first one); 0 = none
}

public class RaceResultAdviceHintsTipsUrl
{
    public string url = "";
    public int type;
    public int raceResultTriggerId;
    public string imageId = "";
    public int imageType;
    public string titleTextId = "";
    public List<string> textIdList = [];
    public RacePartsAdvice? partsAdvice; // a part to put in at once
    public int startMsec; // what the own start cost, where that decided the race
}

/// <summary>Own parts that would help a machine on a course: the one that helps most, or a whole build.</summary>
public class RacePartsAdvice
{
    public long machineId;
    public List<MachinePartsSetting> machinePartsSettingList = []; // what to put in
    public List<int> purgePositionIdList = []; // places to empty first
    public int itemId; // the part that helps most
    public int removedItemId; // what it takes the place of; 0 for an empty place
    public int gainMsec; // by how much a run is shorter
    public int finishGainBp; // by how much more often the goal is reached
    public bool needsEntry; // the cup goes on with the machine as it was entered, until that is done anew
}

public class RaceResultAnalyzeWait
{
    public long raceResultId;
    public List<AwakeningSkillActivation> awakeningSkillAcvList = [];
}

/// <summary>One machine's line of a race result.</summary>
public class RaceResultMachine
{
    public int position; // the finishing position (1 = first)
    public int time; // the race time in milliseconds
    public string name = "";
    public string machineName = "";
    public int startLane; // the start lane
    public float maxSpeed; // the highest speed reached
    public float averageSpeed; // the average speed

    // non-zero when the machine did not finish: the reason, also the trigger of the advice shown after the race; such a
    // machine ranks after the finishers
    public int raceResultAdviceTriggerId;
    public int awakeningSkillAcvCount; // how many awakening skills activated
    public UserDisplayData? userDisplayData; // the owner's display data
    public int startBatteryBp; // the battery points at the start
}

/// <summary>The server's computed race, which the race scene plays back.</summary>
public class RaceResultRecord
{
    public long raceResultId; // the race result id
    public string name = ""; // the race name
    public int laps; // the number of laps
    public List<Machine> machineList = []; // the machines, indexed by RaceRecord.machineIndex
    public Course? courseData; // the course
    public List<RaceRecord> raceRecordList = []; // one RaceRecord per lane
    public List<RaceRunDetailInfo> raceRunDetailInfo = []; // per machine, texts that describe its run section by section
}

/// <summary>One reward of a race.</summary>
public class RaceRewardItem
{
    public int raceRewardType; // the reason (RaceRewardType: first win, win, lose, join, completion rate and the station firsts)
    public int itemId;
    public int quantity;
    public int rarity;
}

/// <summary>The run description of one machine.</summary>
public class RaceRunDetailInfo
{
    public int machineIndex; // index of the machine in machineList
    public List<RaceRunDetailSectionInfo> runDetailSectionList = []; // one entry per section
}

/// <summary>The texts of one section of a run description.</summary>
public class RaceRunDetailSectionInfo
{
    public List<TextBox> displayInfoList = [];
}

/// <summary>A simulated race: machines, packed race data and the course.</summary>
public class RaceSimResult
{
    public List<Machine> machineList = [];
    public List<long> raceData = [];
    public Course? courseData;
}

public class RaceSinglePlayGroupInfo
{
    public int id;
    public string name = "";
    public int bannerId;
    public string logo = "";
    public int maxLevel;
    public List<RaceSinglePlayInfo> raceSinglePlayList = [];
    public List<RewardItem> recentRewardList = [];
}

public class RaceSinglePlayInfo
{
    public string npcName = "";
    public string machineName = "";
    public string comment = "";
    public int raceSingleDifficultyType;
    public int level;
    public int clearStatus;
    public Machine? machine;
    public RaceInfo? raceInfo;
    public List<SimpleItem> rewardList = [];
}

public class RaceSinglePlayRewardInfo
{
    public string level = "";
    public List<SimpleItem> rewardList = [];
}

/// <summary>One section passage of one lane.</summary>
public class SectionRecord
{
    public int passageTime; // milliseconds from the start of the race to the passage
    public long status; // SectionStatusFlags; the last record of a lane with COURSE_OUT ends its race
    public List<int> ids = []; // the ids of the awakening skills that activate in this section

    // the machine's damage after the section, shown by the speed and damage map; sections not reached show 1000
    public int damage;
}
