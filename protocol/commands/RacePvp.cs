using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/pvp/consentRace"</summary>
public class ApiTavrinRequestRacePvpConsentRace : ApiTavrinRequest
{
    public long raceEntryId; // the first entry of the finished PvP race
    public int raceCategory; // RaceCategory value (PVP_BATTLE 9)
    public int revenge; // 1 for a revenge race, 0 otherwise
    public int pvpSeasonId; // the PvP season
}

/// <summary>"race/pvp/consentRace"</summary>
public class ApiTavrinResponseRacePvpConsentRace : ApiTavrinResponse
{
    public RaceResult? raceResult; // the race's result (its courseName titles the battle-point dialog)
    public AddLevelUpPointInfo? addExpPointInfo; // player experience gained
    public List<SimpleItem> addGradeItemList = []; // rewards for grade changes
    public List<SimpleItem> addGekisouItemList = []; // rewards for run-fast points; the first is shown
    public List<int> rewardGekisouPointList = []; // run-fast point thresholds of the reward gauge
    public int rewardGekisouValue; // run-fast reward value shown with the gauge
    public List<int> bonusList = []; // run-fast bonus lines shown
    public int bonusWin; // battle-point bonus for the win
    public int bonusStrong; // battle-point bonus for beating a strong rival
    public int addTeamPoint; // team points earned
    public PvpInfo? pvpInfo; // the PvP state after the race
    public PvpOldInfo? pvpOldInfo; // the PvP state before the race
}

/// <summary>"race/pvp/courseList"</summary>
public class ApiTavrinRequestRacePvpCourseList : ApiTavrinRequest
{
    public int status; // 0 to fetch the current courses, 1 to change them
    public int pvpSeasonId; // the PvP season
}

/// <summary>"race/pvp/courseList"</summary>
public class ApiTavrinResponseRacePvpCourseList : ApiTavrinResponse
{
    public int status; // 0 while a course change is still available; 2 makes the client replace its course list
    public PvpInfo? pvpInfo; // the player's PvP state (promotion above 0 switches the promotion look and music)
    public List<PvpCourseInfo> pvpCourseInfoList = []; // the courses to choose from
}

/// <summary>"race/pvp/detailInfo"</summary>
public class ApiTavrinRequestRacePvpDetailInfo : ApiTavrinRequest;

/// <summary>"race/pvp/detailInfo"</summary>
public class ApiTavrinResponseRacePvpDetailInfo : ApiTavrinResponse
{
    public List<RaceRegulationDetail> partsRegulationList = []; // part regulations of the season
    public List<RaceRegulationEffect> effectRegulationList = []; // effect regulations of the season
    public string seasonName = ""; // season name
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
}

/// <summary>"race/pvp/entryRace"</summary>
public class ApiTavrinRequestRacePvpEntryRace : ApiTavrinRequest
{
    public int machineId; // the machine entered (declared as a 32-bit int in this record)
    public int batteryItemId; // item id of the battery used
    public string rentalBody = ""; // public id of the member of the player's team whose body is rented, empty when none
    public long instanceItemId; // instance id of the rented body
    public int pvpSeasonId; // the PvP season
}

/// <summary>"race/pvp/entryRace"</summary>
public class ApiTavrinResponseRacePvpEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry; status 1 puts it on the waiting-start list
}

/// <summary>"race/pvp/info"</summary>
public class ApiTavrinRequestRacePvpInfo : ApiTavrinRequest
{
    public int seasonId; // the season
}

/// <summary>"race/pvp/info"</summary>
public class ApiTavrinResponseRacePvpInfo : ApiTavrinResponse
{
    public int grade; // grade
    public int battlePoint; // battle points
    public int gekisouPoint; // run-fast points
    public int ranking; // ranking position
    public int numberOfBattle; // races fought
    public int numberOfWin; // races won
    public int numberOfComplete; // races completed
    public int promotion; // promotion-series state
    public List<int> promotionLog = []; // results of the promotion series
}

/// <summary>"race/pvp/readyRace"</summary>
public class ApiTavrinRequestRacePvpReadyRace : ApiTavrinRequest
{
    public int rivalId; // id of the chosen rival
    public int pvpSeasonId; // the PvP season
}

/// <summary>"race/pvp/readyRace"</summary>
public class ApiTavrinResponseRacePvpReadyRace : ApiTavrinResponse
{
    public PvpInfo? pvpInfo; // the player's PvP state (remainPlay is the free entries left)
    public int startLane; // the player's start lane
}

/// <summary>"race/pvp/resultInfo"</summary>
public class ApiTavrinRequestRacePvpResultInfo : ApiTavrinRequest
{
    public long raceEntryId; // the entry
    public int raceCategory; // RaceCategory value
}

/// <summary>"race/pvp/resultInfo"</summary>
public class ApiTavrinResponseRacePvpResultInfo : ApiTavrinResponse
{
    public int myPosition; // own finishing position (1 counts as a win)
    public List<RaceResultAdviceHintsTipsUrl> raceResultAdviceHintsTipsUrlList = []; // hint pages offered
    public List<RaceResultMachine> raceResultInfoList = []; // every machine's result line
    public List<NpcMessage> resultMessageList = []; // messages shown with the result
    public List<SimpleItem> addItemList = []; // rewards granted
}

/// <summary>"race/pvp/rivalList"</summary>
public class ApiTavrinRequestRacePvpRivalList : ApiTavrinRequest
{
    public int courseId; // the chosen course's id
    public int status; // 0 to fetch the current rivals, 1 to change them
    public int pvpSeasonId; // the PvP season
}

/// <summary>"race/pvp/rivalList"</summary>
public class ApiTavrinResponseRacePvpRivalList : ApiTavrinResponse
{
    public int status; // 0 while a rival change is still available; 2 makes the client replace its rival list
    public PvpInfo? pvpInfo; // the player's PvP state (revengeCount counts revenge entries left)
    public List<PvpRivalInfo> pvpRivalInfoList = []; // the rivals offered
}

/// <summary>"race/pvp/scout". Sent only while the rival list is not empty.</summary>
public class ApiTavrinRequestRacePvpScout : ApiTavrinRequest
{
    public int rivalId; // the rival to scout
    public int pvpSeasonId; // the PvP season
}

/// <summary>"race/pvp/scout"</summary>
public class ApiTavrinResponseRacePvpScout : ApiTavrinResponse
{
    public PvpRivalInfo? pvpRivalInfo; // the rival's details; replaces that rival's line
}
