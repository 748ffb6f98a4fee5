namespace Tavrin.Protocol.Records;

public class GradeReward
{
    public int grade;
    public int emblemId;
    public int emblemLevel;
    public string emblemName = "";
    public List<SimpleItem> rewardList = [];
}

public class PvpCourseInfo
{
    public int id;
    public int selectCount;
    public int completeRate; // the completion rate in tenths of a percent
    public Course? course;
}

/// <summary>The player's PvP state in the current season.</summary>
public class PvpInfo
{
    public int seasonId;
    public int grade;
    public int emblemId;
    public int emblemLevel;
    public string emblemName = "";
    public long gradeOpenAt;
    public int battlePoint;
    public int bpLimitStatus;
    public int gekisouPoint; // the run-fast points
    public int promotion;
    public List<int> promotionLog = [];
    public int nextPromotionBattlePoint;
    public int consecutiveWins;
    public int revengeCount;
    public int remainPlay; // free entries left; below 1 an entry needs a ticket
    public int remainPlayMax;
    public int remainRentalbody;
    public int remainRentalbodyMax;
}

public class PvpOldInfo
{
    public int grade;
    public int emblemId;
    public int emblemLevel;
    public string emblemName = "";
    public int battlePoint;
    public int gekisouPoint;
    public int promotion;
    public List<int> promotionLog = [];
    public int nextPromotionBattlePoint;
}

public class PvpRank
{
    public int rank;
    public string profileId = "";
    public string userName = "";
    public int gekisouPoint;
    public UserDisplayData? userDisplayData;
}

/// <summary>One rival offered in PvP.</summary>
public class PvpRivalInfo
{
    public int id;
    public int startLane;
    public int rarity;
    public string profileId = "";
    public string name = "";
    public UserDisplayData? userDisplayData;
    public int strong; // non-zero marks a strong rival
    public int scout; // non-zero when the rival's parameters are revealed (with basicParamList)
    public Machine? machine;
    public List<BasicParam> basicParamList = [];
    public List<SpecialParamRank> specialParamRankList = [];
    public List<BodySkillUpDownFlag> bodySkillUpDownList = [];
}

public class RaceWorldBuff
{
    public int buffType;
    public int value;
    public string contentsDir = "";
}

public class RaceWorldBuffEvent
{
    public long closedTimestamp;
    public List<RaceWorldBuff> worldBuffList = [];
}

public class RaceWorldContinuousStage
{
    public int raceWorldStageId;
    public int stageNo;
    public int clearStatus;
    public string raceUniqueId = "";
    public int raceCategory;
    public int topRecord;
    public int myBestRecord;
    public Course? course;
    public List<int> regulationCategoryList = [];
    public List<RaceWorldRule> ruleList = [];
}

/// <summary>One map of the world map mode with its progress.</summary>
public class RaceWorldMap
{
    public int raceWorldMapId;
    public int worldType; // the world type (World)
    public int orderId;
    public string bannerId = "";
    public string characterImageId = "";
    public int panelImageType;
    public string panelImageId = "";
    public string backgroundImageId = "";
    public int bgmId;
    public int costItemId;

    // greater than 0 when the map's cost item must be used for every entry (auto play is then unavailable)
    public int costForceUse;
    public int playStatus; // World map play status
    public int clearStatus; // World map clear status: 0 not cleared, 1 cleared, 2 all cleared
    public int lastStageId;
    public long openedTimestamp;
    public long closedTimestamp;
    public RaceWorldStageProgress? stageClearProgress;
    public RaceWorldStageProgress? stageChallengeProgress;
    public RaceWorldStageProgress? stageLevelProgress;
    public RaceWorldStageProgress? dailyPlayCountProgress;
    public List<TimeAttackStage> timeAttackStageList = [];
    public int informationEventId;
    public int missionCampaignId;
}

public class RaceWorldRule
{
    public int ruleType;
    public int ruleValue;
}

/// <summary>One stage of a world map.</summary>
public class RaceWorldStage
{
    public int raceWorldStageId;
    public int level; // the stage level reached; a level of 2 or more counts as cleared
    public int clearStatus; // 1 cleared
    public List<int> clearLevelList = [];
    public int unlockStatus; // 0 locked, 1 unlocked
    public int newStatus; // 1 new
    public string raceUniqueId = "";
    public int raceCategory;
    public int disableBattery;
    public int disableSkip;
    public List<TimeAttackRank> topRecordInfo = [];
    public int myBestRecord; // the player's best time in milliseconds; below 1 = none
    public CourseSimpleData? course;
    public List<int> regulationCategoryList = [];
    public int timeAttackRankingInSession;
    public int raceAdviceId; // the advice offered before the race; 0 or less = none
}

/// <summary>A progress counter: current of all.</summary>
public class RaceWorldStageProgress
{
    public int current;
    public int all;
}

/// <summary>A map of the World on which a player can still win something.</summary>
public class RaceWorldAim
{
    public int raceWorldMapId;
    public bool isOfLevels; // else of stars
    public RaceWorldStageProgress progress = new();
}

public class SeasonClassRanking
{
    public int rank;
    public string profileId = "";
    public string userName = "";
    public int racerPoint;
    public UserDisplayData? userDisplayData;
}

public class SeasonClassRankingTop
{
    public int rankingPromotedLine;
    public int rankingDemotedLine;
    public int seasonClassLevelUp;
    public int rank;
}

public class SeasonPartsTrendBodySkillRanking
{
    public int rank;
    public int bodySkillId;
}

public class SeasonPartsTrendPositionRanking
{
    public int positionId;
    public List<SeasonPartsTrendPositionRankingDetail> rankingList = [];
}

public class SeasonPartsTrendPositionRankingDetail
{
    public int rank;
    public int partsId;
}

/// <summary>One season of season cup races, for the history tabs.</summary>
public class SeasonRace
{
    public int seasonDisplayNumber;
    public long firstAt;
    public long lastAt;
    public int tab; // 1 current season, 2 previous season (Season race list tabs)
    public int laneCount; // of the season's course
    public List<SeasonRaceSchedule> raceScheduleList = [];
}

/// <summary>One race of a season's schedule and its outcome.</summary>
public class SeasonRaceSchedule
{
    public int raceIndex;
    public long startAt;
    public long deadlineAt;
    public string machineName = "";
    public int startLane;
    public int position;
    public int time; // the race time in milliseconds
    public int raceResultAdviceTriggerId;
    public long raceEntryId;
    public int status; // the schedule status (Season: not entered, entered, calculating, result, not participated, preparation)
}

public class SeasonResult
{
    public int seasonNumber;
    public int nextSeasonNumber;
    public ClassLevel? classLevel;
    public ClassLevel? nextClassLevel;
    public List<Item> addItemList = [];
    public List<NpcMessage> npcMessageList = [];
    public string timeLength = "";
    public int racerPoint;
}

public class TimeAttackRank
{
    public int rank;
    public string profileId = "";
    public string userName = "";
    public int time;
    public UserDisplayData? userDisplayData;
}

public class TimeAttackStage
{
    public int raceWorldStageId;
    public long openedAt;
    public long closedAt;
    public long aggregateClosedAt;
    public long resultConfirmationClosedAt;
    public int status;
}
