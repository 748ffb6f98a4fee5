using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>
/// "race/confirmed". The hub confirms a list of finished entries in batches: each request carries the first 5 entries still
/// unconfirmed (all of them when 5 or fewer), and on success the next batch is sent until none is left; the responses'
/// lists are appended to one confirmed result and their point records merged.
/// </summary>
public class ApiTavrinRequestRaceConfirmed : ApiTavrinRequest
{
    public List<RaceEntry> raceUnconfirmedList = []; // the finished entries to confirm, at most 5 per request
}

/// <summary>"race/confirmed"</summary>
public class ApiTavrinResponseRaceConfirmed : ApiTavrinResponse
{
    public List<RaceResult> raceResultList = []; // results of the confirmed entries
    public List<SimpleItem> addItemList = []; // result rewards granted
    public List<SimpleItem> addUgcChallengeItemList = []; // station-challenge rewards granted
    public AddLevelUpPointInfo? addExpPointInfo; // player experience gained
    public AddLevelUpPointInfo? addRacerPointInfo; // racer points gained
    public AddLevelUpPointInfo? addSeasonPointInfo; // season points gained
    public int addRacerPointJoin; // racer points for taking part
    public int addRacerPointCompletion; // racer points for finishing
    public int addRacerPointMaxContinuousPrizeCount; // racer points for the best run of consecutive prizes
    public int beforeMaxContinuousPrizeCount; // best run of consecutive prizes before these races
    public int afterMaxContinuousPrizeCount; // best run of consecutive prizes after them
}

/// <summary>"race/detailInfo"</summary>
public class ApiTavrinRequestRaceDetailInfo : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the race to describe
}

/// <summary>"race/detailInfo"</summary>
public class ApiTavrinResponseRaceDetailInfo : ApiTavrinResponse
{
    public List<SimpleItem> rewardItemList = []; // rewards of the race
    public List<RaceRegulationDetail> partsRegulationList = []; // part regulations in force
    public List<RaceRegulationEffect> effectRegulationList = []; // effect regulations in force
    public List<TextBox> scheduleList = []; // schedule lines shown in the race-information dialog

    // the player's records on the course (the dialog shows the first two)
    public List<CourseTimeRecord> playerCourseRecordList = [];
    public List<CourseTimeRecord> averageCourseRecordList = []; // average records on the course

    // further course lines; the race-information dialog takes the course type and the course condition from them
    public List<TextBox> courseOtherInfo = [];
}

/// <summary>"race/entryRace"</summary>
public class ApiTavrinRequestRaceEntryRace : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the race entered
    public int raceCategory; // RaceCategory value of the race
    public long machineId; // the machine entered
    public int level; // the selected world-stage level for world races, 1 otherwise

    // for world races, the buffs of every buff event of the world manager, concatenated; empty otherwise
    public List<RaceWorldBuff> worldBuffList = [];
    public int batteryItemId; // item id of the battery used (0 for none)
}

/// <summary>"race/entryRace"</summary>
public class ApiTavrinResponseRaceEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry; status 1 means it waits for its start and goes on the waiting-start list
    public int startAtTimestamp;
}

/// <summary>
/// "race/preResult". When retryAfter is 1 the hub covers the race-manage scene's input, waits waitPollingMilliSecond
/// milliseconds, and sends the request again with requestCount raised by one; any other value delivers the computed race.
/// </summary>
public class ApiTavrinRequestRacePreResult : ApiTavrinRequest
{
    public long raceEntryId; // the entry whose computed race is wanted
    public uint raceCategory; // RaceCategory value of the entry
    public int startType; // MenuRaceSelectManager.StartType value: Auto 0, Start 1, Replay 2, Other 3
    public int requestCount; // 1 for the first request, one more for each repeat after a retry answer
}

/// <summary>"race/preResult"</summary>
public class ApiTavrinResponseRacePreResult : ApiTavrinResponse
{
    public RaceResultRecord? raceResultData; // the computed race to play back (its course's bgmId selects the race music)
    public List<NpcMessage> startMessageList = []; // messages shown before the start
    public float maxSpeed; // maximum speed handed to the race scene for display
    public float averageSpeed; // average speed handed to the race scene for display
    public int raceResultAdviceTriggerId; // id of the advice to show after the race
    public List<AwakeningSkillActivation> awakeningSkillAcvList = []; // awakening skills that fire during the race
    public int waitPollingMilliSecond; // milliseconds to wait before repeating when retryAfter is 1
    public int retryAfter; // 1 when the race is not computed yet and the request must be repeated
}

/// <summary>"race/resultHistory"</summary>
public class ApiTavrinRequestRaceResultHistory : ApiTavrinRequest;

/// <summary>"race/resultHistory"</summary>
public class ApiTavrinResponseRaceResultHistory : ApiTavrinResponse
{
    public List<RaceResult> raceResultHistoryList = []; // the player's recent results
}

/// <summary>"race/resultInfo"</summary>
public class ApiTavrinRequestRaceResultInfo : ApiTavrinRequest
{
    public long raceEntryId; // the entry
    public int raceCategory; // RaceCategory value of the entry

    // 1 when the race scene shows its results in the dialog type that hides rewards, 0 otherwise and from the hub
    public int isHideAddItemList;
}

/// <summary>"race/resultInfo"</summary>
public class ApiTavrinResponseRaceResultInfo : ApiTavrinResponse
{
    public int myPosition; // the own finishing position
    public List<RaceResultAdviceHintsTipsUrl> raceResultAdviceHintsTipsUrlList = []; // hint pages offered after the race
    public List<RaceResultMachine> raceResultInfoList = []; // every machine's result line
    public List<NpcMessage> resultMessageList = []; // messages shown with the result
    public List<SimpleItem> addItemList = []; // rewards granted
}

/// <summary>"race/singleRaceList"</summary>
public class ApiTavrinRequestRaceSingleRaceList : ApiTavrinRequest
{
    public int raceSingleDifficultyType; // RACE_SINGLE_DIFFICULTY_TYPE_EASY 1,..._HARD 2,..._VERY_HARD 3 (Race enumeration)
}

/// <summary>"race/singleRaceList"</summary>
public class ApiTavrinResponseRaceSingleRaceList : ApiTavrinResponse
{
    public List<RaceSinglePlayGroupInfo> raceGroupList = []; // single-play race groups
    public string displayTerm = ""; // text of the period; its end time also bounds how long the response is cached
}

/// <summary>
/// "race/start". Sent once the start signal has been reacted to; the server shifts the own lane's times by the reaction.
/// </summary>
public class ApiTavrinRequestRaceStart : ApiTavrinRequest
{
    // start-signal reaction in milliseconds clamped to 0..1000 from the race's start signal; 0 when sent by the hub for
    // races run without it
    public long score;
    public long raceEntryId; // the entry
    public int raceCategory; // RaceCategory value of the entry
}

/// <summary>"race/start"</summary>
public class ApiTavrinResponseRaceStart : ApiTavrinResponse
{
    public long score; // the reaction as accepted
}

/// <summary>"race/unconfirmed"</summary>
public class ApiTavrinRequestRaceUnconfirmed : ApiTavrinRequest;

/// <summary>"race/unconfirmed"</summary>
public class ApiTavrinResponseRaceUnconfirmed : ApiTavrinResponse
{
    public List<RaceEntry> raceUnconfirmedList = []; // entries raced but not yet confirmed
    public List<RaceResult> raceUnconfirmedResultList = []; // their results
    public List<RaceEntry> raceWaitingStartList = []; // entries waiting for their start
}
