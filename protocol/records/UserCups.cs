/*
 * Plain data records that describe player-run cups: the cup itself, its plan, entries, races,
 * results, rewards, schedule and tournament bracket. They hold public fields and no logic, so
 * whoever fills a record keeps its values consistent. Strings start empty and lists start as empty
 * lists, while references to single records start as null and need a check before use. The cup
 * comes in three widths, MinimumUserCup, SimpleUserCup and UserCup, which share no base class, so
 * a field common to them has to be changed in each one.
 */
namespace Tavrin.Protocol.Records;

public class MinimumUserCup
{
    public int userCupId;
    public string name = "";
    public UserCupPlan? plan;
    public int status;
    public bool isOwner;
    public SimpleItem? entryFee;
    /// <summary>
    /// The narrowest shape carries its two regulation values as plain ints, where the wider ones
    /// hold a RaceRegulationDetail that may be null.
    /// </summary>
    public int isRegulationBody;
    public int isRegulationMotor;
    public int startAt;
    public int endAt;
    public int remainEntryTimeMinutes;
    public int roomId;
    public bool isEntryTournament;
    public int round;
    public int roundMax;
    public int confirmedRound;
    public List<UserCupSchedule> scheduleList = [];
    public bool isAbleReceiveReward;
    public int entryCount;
    /// <summary>
    /// 0 is also the default of the field, so a record that nobody filled already reads as not
    /// entered.
    /// </summary>
    public int myRank; // 0 = not entered, or no round was run
}

/// <summary>
/// Everything here is repeated in UserCup with the same names and types, so copying from the wide
/// shape to this one loses only what UserCup adds, such as course, laps and owner name.
/// </summary>
public class SimpleUserCup
{
    public int userCupId;
    public string name = "";
    public string description = "";
    public UserCupPlan? plan;
    public int status;
    public bool isOwner;
    public SimpleItem? entryFee;
    public RaceRegulationDetail? regulationDetailBody;
    public RaceRegulationDetail? regulationDetailMotor;
    public int startAt;
    public int endAt;
    public int remainEntryTimeMinutes;
    public int roomId;
    public bool isEntryTournament;
    public int round;
    public int roundMax;
    public int confirmedRound;
    public List<UserCupSchedule> scheduleList = [];
    public bool isAbleReceiveReward;
    public int entryCount;
    /// <summary>
    /// Takes the place of MinimumUserCup.myRank: the rank is read from the entry, after a check for
    /// null.
    /// </summary>
    public UserCupEntry? myEntry;
    public UserCupEntry? bestEntry;
}

public class UserCup
{
    public int userCupId;
    public string name = "";
    public string description = "";
    public UserCupPlan? plan;
    public int status;
    public string ownerName = "";
    public string ownerProfileId = "";
    public bool isOwner;
    public Course? course;
    public int laps;
    public SimpleItem? entryFee;
    public RaceRegulationDetail? regulationDetailBody;
    public RaceRegulationDetail? regulationDetailMotor;
    public bool isAbleForceStart;
    public int startAt;
    public int endAt;
    public int remainEntryTimeMinutes;
    public int roomId;
    public bool isEntryTournament;
    public bool isEntryNextRace;
    public int round;
    public string roundText = "";
    public int roundMax;
    public int confirmedRound;
    public List<UserCupSchedule> scheduleList = [];
    public ChatPost? latestChatPost;
    public bool isAbleReceiveReward;
    public int entryCount;
    public UserCupEntry? myEntry;
    public UserCupEntry? bestEntry;
}

public class UserCupEntry
{
    public string profileId = "";
    public string userName = "";
    public bool isMine;
    public int winningPoint;
    public int rank;
    public int bestRaceTime;
    public Machine? bestRaceMachine;
    public int rank1Count;
    public Machine? machine;
    public List<CustomizeInstance> customizeInstanceList = [];
    public int styleLevelLimitCount;
}

public class UserCupMatchResult
{
    public int matchBlock;
    public List<UserCupRaceResult> raceResultList = [];
}

public class UserCupPlan
{
    public int planId;
    public string name = "";
    public bool isAllowOwnerEntry;
    /// <summary>
    /// The cup shapes have a roundMax too. These are separate copies, and nothing here keeps them
    /// equal.
    /// </summary>
    public int roundMax;
    public int capacity;
    public List<SimpleItem> entryFeeList = [];
    public List<SimpleItem> costList = [];
    public List<SimpleItem> revenueList = [];
    public string recommendRewardImage = "";
    public List<UserCupReward> rankingRewardList = [];
    public List<UserCupReward> winningPointRewardList = [];
    public bool isSale;
    public int saleRemainTimeMinute;
}

public class UserCupRace
{
    public long id;
    public List<CourseSection> courseSectionList = [];
    public string userCupRaceId = "";
    public string name = "";
    /// <summary>
    /// Unsigned, while UserCup.laps is a signed int, so assigning one to the other needs an
    /// explicit cast.
    /// </summary>
    public uint laps;
}

public class UserCupRaceEntry
{
    public long userCupRaceEntryId;
    public int status;
    public int raceCategory;
    public long raceEntryId;
    public string raceUniqueId = "";
}

public class UserCupRaceHistoryInfo
{
    public List<int> positionList = [];
    public int firstCount;
    public int secondCount;
    public int thirdCount;
    public int finishRate;
    public int totalRunCount;
    public int totalEntryCount;
    public int totalFirstCount;
    public int totalPrizeCount;
    public int totalCreateCount;
    public int totalEntrantCount;
}

public class UserCupRaceResult
{
    public int position;
    public string profileId = "";
    public string userName = "";
    public Machine? machine;
    public int raceTimeMsec;
    public int winningPoint;
    public long raceEntryId;
    public int raceCategory;
}

public class UserCupRankingReward
{
    public int rankRange;
    public List<SimpleItem> rewardList = [];
}

/// <summary>
/// The plan uses this one type for both its ranking list and its winning point list, so what the
/// range counts depends on the list that holds the reward.
/// </summary>
public class UserCupReward
{
    public string type = "";
    public int rangeStart;
    public int rangeEnd;
    public List<SimpleItem> rewardList = [];
}

public class UserCupSchedule
{
    public int round;
    public string roundText = "";
    /// <summary>
    /// Unsigned, unlike startAt of the cup shapes. C# compares the two as long, but an assignment
    /// between them needs a cast.
    /// </summary>
    public uint startAt;
    public uint entryLimitAt;
    public int position;
}

/// <summary>
/// A node of a tree: each child is again a UserCupTournament with its own entries and children, so
/// reading a whole bracket takes recursion. A leaf has an empty child list, which ends the walk
/// without a null check.
/// </summary>
public class UserCupTournament
{
    public int round;
    public string roundText = "";
    public int block;
    public List<UserCupEntry> entryList = [];
    public List<UserCupTournament> childTournamentList = [];
}
