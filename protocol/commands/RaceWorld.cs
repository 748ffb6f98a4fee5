using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/world/continuousStageList"</summary>
public class ApiTavrinRequestRaceWorldContinuousStageList : ApiTavrinRequest
{
    public int raceWorldMapId; // the continuous-race map
}

/// <summary>"race/world/continuousStageList"</summary>
public class ApiTavrinResponseRaceWorldContinuousStageList : ApiTavrinResponse
{
    public int retireTime; // retire time of the continuous limited map
    public List<int> prizeTimes = []; // times of all its stages together that bring more, the slowest first
    public List<RaceWorldContinuousStage> worldStageList = []; // the map's stages
    public List<RaceWorldBuffEvent> worldBuffEventList = []; // buff events in force
}

/// <summary>"race/world/converse"</summary>
public class ApiTavrinRequestRaceWorldConverse : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the conversation stage
}

/// <summary>"race/world/converse"</summary>
public class ApiTavrinResponseRaceWorldConverse : ApiTavrinResponse
{
    public List<NpcMessage> messageList = []; // the conversation's messages
    public List<SimpleItem> addItemList = []; // rewards of the conversation
}

/// <summary>"race/world/getAdvice"</summary>
public class ApiTavrinRequestRaceWorldGetAdvice : ApiTavrinRequest
{
    public int raceAdviceId; // the advice wanted
    public int raceWorldStageId; // with machineId: also name the parts that would help this machine there; 0 = no
    public long machineId;
}

/// <summary>"race/world/getAdvice"</summary>
public class ApiTavrinResponseRaceWorldGetAdvice : ApiTavrinResponse
{
    public RaceResultAdviceHintsTipsUrl? raceAdviceHintsTipsUrl; // the advice page

    // the part that would help most, then a whole build; none when the machine has the best ones
    public List<RaceResultAdviceHintsTipsUrl> partsHintList = [];
}

/// <summary>"race/world/mapList"</summary>
public class ApiTavrinRequestRaceWorldMapList : ApiTavrinRequest;

/// <summary>"race/world/mapList"</summary>
public class ApiTavrinResponseRaceWorldMapList : ApiTavrinResponse
{
    public List<RaceWorldMap> worldMapList = []; // all world maps
    public List<RaceWorldBuffEvent> worldBuffEventList = []; // buff events in force
}

/// <summary>"race/world/mapListByMapIds"</summary>
public class ApiTavrinRequestRaceWorldMapListByMapIds : ApiTavrinRequest
{
    public List<int> mapIds = []; // the maps wanted (the official stations' maps)
}

/// <summary>"race/world/mapListByMapIds"</summary>
public class ApiTavrinResponseRaceWorldMapListByMapIds : ApiTavrinResponse
{
    public List<RaceWorldMap> worldMapList = []; // those maps
}

/// <summary>"race/world/skipRace"</summary>
public class ApiTavrinRequestRaceWorldSkipRace : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the stage skipped
    public int level; // the stage level
    public int useSkipTicket; // number of skip tickets used
}

/// <summary>"race/world/skipRace"</summary>
public class ApiTavrinResponseRaceWorldSkipRace : ApiTavrinResponse
{
    public AddLevelUpPointInfo? addExpPointInfo; // experience gained
    public List<SimpleItem> addItemList = []; // rewards granted
}

/// <summary>"race/world/stageList"</summary>
public class ApiTavrinRequestRaceWorldStageList : ApiTavrinRequest
{
    public int raceWorldMapId; // the map
}

/// <summary>"race/world/stageList"</summary>
public class ApiTavrinResponseRaceWorldStageList : ApiTavrinResponse
{
    public List<RaceWorldStage> worldStageList = []; // the map's stages
    public List<RaceWorldBuffEvent> worldBuffEventList = []; // buff events in force
}

/// <summary>"race/world/timeAttackRanking/overallRank"</summary>
public class ApiTavrinRequestRaceWorldTimeAttackRankingOverallRank : ApiTavrinRequest
{
    public int raceWorldStageId; // the time-attack stage
}

/// <summary>"race/world/timeAttackRanking/overallRank"</summary>
public class ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank : ApiTavrinResponse
{
    public string eventTitle = ""; // event title
    public TimeAttackRank? ownTimeAttackRank; // the player's own line
    public long updateTimestamp; // time of the last ranking update (unix seconds, shown in local time)
    public int thresholdTime; // race time of the threshold rank (milliseconds, shown as a race time)
    public int thresholdRank; // rank that the threshold line marks; shown when 1 or more
    public List<TimeAttackRank> timeAttackRankList = []; // the ranking lines
    public List<SimpleParts> topRankParts = []; // parts of the top-ranked machine
    public int eventStatus; // a RANKING_STATUS of TimeAttackRanking
}

/// <summary>"race/world/timeAttackRanking/remunerationContent"</summary>
public class ApiTavrinRequestRaceWorldTimeAttackRankingRemunerationContent : ApiTavrinRequest
{
    public int raceWorldStageId; // the time-attack stage
}

/// <summary>"race/world/timeAttackRanking/remunerationContent"</summary>
public class ApiTavrinResponseRaceWorldTimeAttackRankingRemunerationContent : ApiTavrinResponse
{
    public List<RangeRewardItem> rewardItemList = []; // rewards by rank range
}

/// <summary>"race/world/timeAttackRanking/rewardConfirmation"</summary>
public class ApiTavrinRequestRaceWorldTimeAttackRankingRewardConfirmation : ApiTavrinRequest
{
    public int raceWorldStageId; // the time-attack stage
}

/// <summary>"race/world/timeAttackRanking/rewardConfirmation"</summary>
public class ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation : ApiTavrinResponse
{
    public List<SimpleItem> rewardList = []; // rewards received
}

/// <summary>"race/world/timeAttackRanking/selfRank"</summary>
public class ApiTavrinRequestRaceWorldTimeAttackRankingSelfRank : ApiTavrinRequest
{
    public int raceWorldStageId; // the time-attack stage
}

/// <summary>"race/world/timeAttackRanking/selfRank"</summary>
public class ApiTavrinResponseRaceWorldTimeAttackRankingSelfRank : ApiTavrinResponse
{
    public int rank; // the player's rank
}
