using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"pvp/gekisouReward"</summary>
public class ApiTavrinRequestPvpGekisouReward : ApiTavrinRequest
{
    public int pvpSeasonId; // the PvP season
}

/// <summary>"pvp/gekisouReward"</summary>
public class ApiTavrinResponsePvpGekisouReward : ApiTavrinResponse
{
    public int pvpSeasonId; // the PvP season
    public string name = ""; // season name shown in the reward dialog
    public int pvpDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public List<SimpleItem> rewardList = []; // rewards for run-fast points
    public int reachedCount; // how many of them the player has
}

/// <summary>"pvp/gradeReward"</summary>
public class ApiTavrinRequestPvpGradeReward : ApiTavrinRequest
{
    public int pvpSeasonId; // the PvP season
}

/// <summary>"pvp/gradeReward"</summary>
public class ApiTavrinResponsePvpGradeReward : ApiTavrinResponse
{
    public int pvpSeasonId; // the PvP season
    public string name = ""; // season name shown in the reward dialog
    public int pvpDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public List<GradeReward> gradeRewardList = []; // rewards per grade
}

/// <summary>"pvp/info"</summary>
public class ApiTavrinRequestPvpInfo : ApiTavrinRequest;

/// <summary>"pvp/info"</summary>
public class ApiTavrinResponsePvpInfo : ApiTavrinResponse
{
    public int pvpSeasonId; // the current PvP season (0 when none)
    public string name = ""; // season name
    public int pvpDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public long totallingAt; // end of the totalling period (unix seconds), shown while pvpStatus is 3

    // 0: no season (the PvP entrance shows a no-season dialog); 1 and 2: a season is open (the course list is fetched
    // next); 3: the season is being totalled (a totalling dialog until totallingAt)
    public int pvpStatus;
    public long raceEntryId;
    public int raceCategory;

    // finished seasons whose result the player has not seen; the first is fetched with "pvp/result"
    public List<int> requiredConfirmPvpSeasonIdList = [];

    // regulation categories that apply to the season's races (the machine-select screen checks a machine against them)
    public List<int> regulationCategoryList = [];
}

/// <summary>"pvp/rankingList"</summary>
public class ApiTavrinRequestPvpRankingList : ApiTavrinRequest
{
    // the ranking pages wanted (search type top 1 or peripheral 2, direction none 0, upper 1, lower 2; Season enumeration)
    public List<RankingSearch> searchList = [];
    public int pvpSeasonId; // the season of the last "pvp/result"
}

/// <summary>"pvp/rankingList"</summary>
public class ApiTavrinResponsePvpRankingList : ApiTavrinResponse
{
    public int pvpDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public bool isAggregating; // true while the ranking is being totalled
    public PvpRank? ownRanking; // the player's own line
    public List<PvpRank> topRankingList = []; // the top lines
    public List<PvpRank> peripheralRankingList = []; // the lines around the player
}

/// <summary>"pvp/rankingRewardList"</summary>
public class ApiTavrinRequestPvpRankingRewardList : ApiTavrinRequest
{
    public int pvpSeasonId; // the PvP season
}

/// <summary>"pvp/rankingRewardList"</summary>
public class ApiTavrinResponsePvpRankingRewardList : ApiTavrinResponse
{
    public int pvpDisplayNumber; // season number shown
    public long firstAt; // season start (unix seconds)
    public long lastAt; // season end (unix seconds)
    public List<RangeRewardItem> rewardItemList = []; // rewards by rank range
}

/// <summary>"pvp/result"</summary>
public class ApiTavrinRequestPvpResult : ApiTavrinRequest
{
    public int pvpSeasonId; // the season asked for: the current one, a finished one, or one picked in the detail dialog
}

/// <summary>"pvp/result"</summary>
public class ApiTavrinResponsePvpResult : ApiTavrinResponse
{
    public int pvpSeasonId; // the season
    public string name = ""; // season name
    public int pvpDisplayNumber; // season number shown
    public int grade; // grade reached
    public int emblemId; // emblem of the grade
    public int emblemLevel; // emblem level
    public string emblemName = ""; // emblem name
    public int battlePoint; // battle points
    public int gekisouPoint; // run-fast points
    public int nextGekisouPoint;
    public int ranking; // ranking position
    public int numberOfBattle; // races fought
    public int numberOfWin; // races won
    public int numberOfComplete; // races completed
    public int promotion; // promotion-series state
    public List<int> promotionLog = []; // results of the promotion series so far
    public int isFixed;
}
