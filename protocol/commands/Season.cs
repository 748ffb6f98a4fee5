using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"season/classRankingList"</summary>
public class ApiTavrinRequestSeasonClassRankingList : ApiTavrinRequest
{
    public List<RankingSearch> searchList = []; // the ranking pages wanted (as in "pvp/rankingList")
}

/// <summary>"season/classRankingList"</summary>
public class ApiTavrinResponseSeasonClassRankingList : ApiTavrinResponse
{
    public string name = ""; // ranking title
    public int seasonDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public bool isAggregating; // true while the ranking is being totalled
    public ClassLevel? classLevel; // the class ranked
    public int rankingPromotedLine; // last rank that is promoted
    public int rankingDemotedLine; // first rank that is demoted
    public int seasonClassLevelUp; // class change shown with the player's line
    public SeasonClassRanking? ownRanking; // the player's own line
    public List<SeasonClassRanking> topRankingList = []; // the top lines
    public List<SeasonClassRanking> peripheralRankingList = []; // the lines around the player
}

/// <summary>"season/info"</summary>
public class ApiTavrinRequestSeasonInfo : ApiTavrinRequest;

/// <summary>"season/info"</summary>
public class ApiTavrinResponseSeasonInfo : ApiTavrinResponse
{
    public int seasonId; // the current season (below 1 when none)
    public int seasonDisplayNumber; // season number shown
    public int informationEventId; // news event opened from the season screen
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds); the cached response stays valid while the request time is before it
    public long finalAggregateStartAt; // start of the final totalling (unix seconds)
    public ClassLevel? classLevel; // the player's class
    public List<SeasonClassRankingTop> classRanking = []; // the top of the class ranking (the first line is shown)
    public int racerPoint; // racer points
    public int remainingRacerPointToNextLevel; // racer points missing to the next class
    public bool isExistNextClassLevel; // true when a higher class exists
    public int seasonPoint; // season points
    public int numberOfJoinedRace; // races joined
    public int numberOfFirstPlace; // races won
    public int continuousPrizeCount; // current run of consecutive prizes
    public int maxContinuousPrizeCount; // best run of consecutive prizes
    public int bestTime; // best race time (milliseconds)
    public int courseRecord; // course record (milliseconds)
    public int remainingScheduleNum; // races of the schedule still to come
    public int allScheduleNum; // races in the schedule
    public int raceIndex; // index of the current race in the schedule
    public string hintsTipsUrl = ""; // hint page of the season
    public List<PointReward> unachievedSeasonRewardList = []; // season-point rewards still to be earned

    // finished seasons whose result the player must see; the first is shown and the list cleared
    public List<int> requiredConfirmSeasonIdList = [];
    public int missionCampaignId; // the season's mission campaign

    // regulation categories that apply to the season cup's races (the machine-select screen tests a machine against them)
    public List<int> regulationCategoryList = [];
}

/// <summary>"season/nationalRankingList"</summary>
public class ApiTavrinRequestSeasonNationalRankingList : ApiTavrinRequest
{
    public List<RankingSearch> searchList = []; // the ranking pages wanted (as in "pvp/rankingList")
}

/// <summary>"season/nationalRankingList"</summary>
public class ApiTavrinResponseSeasonNationalRankingList : ApiTavrinResponse
{
    public string name = ""; // ranking title
    public int seasonDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public bool isAggregating; // true while the ranking is being totalled
    public TimeAttackRank? ownRanking; // the player's own line
    public List<TimeAttackRank> topRankingList = []; // the top lines
    public List<TimeAttackRank> peripheralRankingList = []; // the lines around the player
}

/// <summary>"season/nationalRankingRewardList"</summary>
public class ApiTavrinRequestSeasonNationalRankingRewardList : ApiTavrinRequest;

/// <summary>"season/nationalRankingRewardList"</summary>
public class ApiTavrinResponseSeasonNationalRankingRewardList : ApiTavrinResponse
{
    public string name = ""; // ranking title
    public int seasonDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public List<RangeRewardItem> rewardItemList = []; // rewards by rank range
}

/// <summary>"season/partsTrendRankingList"</summary>
public class ApiTavrinRequestSeasonPartsTrendRankingList : ApiTavrinRequest;

/// <summary>"season/partsTrendRankingList"</summary>
public class ApiTavrinResponseSeasonPartsTrendRankingList : ApiTavrinResponse
{
    public List<SeasonPartsTrendPositionRanking> positionRankingList = []; // most used parts per position
    public List<SeasonPartsTrendBodySkillRanking> bodySkillRankingList = []; // most used body skills
}

/// <summary>"season/raceList"</summary>
public class ApiTavrinRequestSeasonRaceList : ApiTavrinRequest;

/// <summary>"season/raceList"</summary>
public class ApiTavrinResponseSeasonRaceList : ApiTavrinResponse
{
    public List<SeasonRace> raceList = []; // the season's races
}

/// <summary>"season/result"</summary>
public class ApiTavrinRequestSeasonResult : ApiTavrinRequest
{
    public int seasonId; // the finished season
}

/// <summary>"season/result"</summary>
public class ApiTavrinResponseSeasonResult : ApiTavrinResponse
{
    public int seasonId; // the season
    public int seasonDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public string raceName = ""; // name of the season's race
    public ClassLevel? startClassLevel; // class at the start of the season
    public ClassLevel? endClassLevel; // class at the end
    public int seasonClassLevelUp; // class change
    public int racerPoint; // racer points
    public int seasonPoint; // season points
    public int numberOfJoinedRace; // races joined
    public int numberOfFirstPlace; // races won
    public int maxContinuousPrizeCount; // best run of consecutive prizes
    public string userName = ""; // racer name shown
    public int bestTime; // best race time (milliseconds)
    public int rank; // time-ranking position; below 1 when not ranked
    public int racerPointRank; // racer-point ranking position
    public int isReceiving; // 1 when the new-best rewards are handed out with this result (they are then shown)
    public List<SimpleItem> receivingNewBestRewardItemList = []; // rewards for a new best class
    public List<SimpleItem> receivingRacerRewardItemList = []; // racer rewards
    public List<NpcMessage> npcMessageList = []; // messages shown with the result
}
