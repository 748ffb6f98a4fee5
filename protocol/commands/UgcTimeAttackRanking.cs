using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/timeAttackRanking/overallRank"</summary>
public class ApiTavrinRequestUgcTimeAttackRankingOverallRank : ApiTavrinRequest
{
    public long ugcId; // the station race
}

/// <summary>"ugc/timeAttackRanking/overallRank"</summary>
public class ApiTavrinResponseUgcTimeAttackRankingOverallRank : ApiTavrinResponse
{
    public TimeAttackRank? ownTimeAttackRank; // the player's own line
    public List<TimeAttackRank> timeAttackRankList = []; // the ranking lines
}

/// <summary>"ugc/timeAttackRanking/rankingSelfRank"</summary>
public class ApiTavrinResponseUgcTimeAttackRankingSelfRank : ApiTavrinResponse
{
    public int rank; // the player's rank
}

/// <summary>"ugc/timeAttackRanking/remunerationContent"</summary>
public class ApiTavrinResponseUgcTimeAttackRankingRemunerationContent : ApiTavrinResponse
{
    public List<RangeRewardItem> rewardItemList = []; // rewards by rank range
    public List<SimpleItem> holdRewardItemList = []; // rewards held for the event
}
