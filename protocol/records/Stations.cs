/*
 * Holds the data of prefecture levels, stamp rallies and user-made stations with their races,
 * challenges and time attacks. These are field containers without methods, so counters, flags and
 * times are stored as given and nothing here derives one from another or keeps them consistent. A
 * station's races are reached from UgcRaceSlot through UgcRaceInfo to UgcTimeAttack, and a stamp
 * rally's stamps from StampRally through StampCard to StampData. Strings and lists start empty;
 * nullable references such as a course or profile must be checked before use.
 */
namespace Tavrin.Protocol.Records;

public class PrefectureLevel
{
    public int prefectureCode;
    public int level;
    public int exp;
    /// <summary>
    /// Starts at 0, so check it before dividing for a progress bar. Convert to floating point first
    /// as well: 30 of 100 is 0 in integer division but 0.3 otherwise.
    /// </summary>
    public int expMax;
}

/// <summary>
/// Adds beforeLevel and reward to the fields of PrefectureLevel, without inheriting from it, so one
/// cannot be passed for the other. A rise from beforeLevel 3 to level 5 shows as a difference of 2.
/// </summary>
public class PrefectureLevelInfo
{
    public int prefectureCode;
    public int level;
    public int beforeLevel;
    public int exp;
    public int expMax;
    public List<SimpleItem> reward = [];
}

public class SimpleStampRallyEvent
{
    /// <summary>
    /// Unsigned here but long in StampRally. Comparing the two widens this one without loss, while
    /// copying from there to here needs a cast that can cut the value.
    /// </summary>
    public uint startTime;
    public uint endTime;
    public long adFlagFinishedTime;
    public bool isNotEffectPlayStamp;
    public List<long> playedStationIds = [];
    public List<StampWhere> ownerWhere = [];
    public List<StampWhere> currentWhere = [];
}

public class StampCard
{
    public int stampCardId;
    public string title = "";
    public int clearCount;
    public SimpleItem? reward;
    public List<StampWhere> guestWhereList = [];
    public List<StampData> achievedStampList = [];
}

public class StampData
{
    public int stampNum;
    public uint achievedTIme;
    public string achievedStationName = "";
    public bool isEffectPlay;
    public long achievedStationId;
}

public class StampRally
{
    public int campaignId;
    public string campaignName = "";
    public long startTime;
    public long endTime;
    public int achievedStampCount;
    public int totalStampCount;
    public int achievedStampCardCount;
    public int totalStampCardCount;
    /// <summary>
    /// Holds an id and not a position in stampCardList. Search the list by stampCardId and allow
    /// for no match, as on a new instance, where the id is 0 and the list is empty.
    /// </summary>
    public int currentStampCardId;
    public string backImage = "";
    public List<StampCard> stampCardList = [];
    public SimpleItem? reward;
}

public class StampWhere
{
    public int whereType;
    /// <summary>
    /// One string despite the plural name; it is kept as text and not split here.
    /// </summary>
    public string values = "";
    public int quantity;
}

public class StationLevelUp
{
    public int stationLevel;
    public int stationExp;
}

public class UgcChallenge
{
    public int completeRewardCount;
    public int winRewardCount;
    public int maxCompleteRewardCount;
    public int maxWinRewardCount;
    public int restResetCount;
    public List<UgcChallengeRewardItem> rewardItemList = [];
}

public class UgcChallengeRewardItem
{
    public int rewardType;
    public int itemId;
    public int rarity;
    public int quantity;
}

public class UgcChallengeStation
{
    public UgcChallenge? challenge;
    public bool isRunCompletion;
}

public class UgcChallengeSymbol
{
    public int symbolId;
    public bool isRunCompletion;
}

public class UgcFavorite
{
    public string userName = "";
    public long createdAt;
    public int iconId;
    public string stationName = "";
}

public class UgcMapCourseData
{
    public int symbolId;
    public Course? courseData;
}

public class UgcMission;

public class UgcOfficialStation
{
    public int worldMapId;
    public int symbolIconId;
    /// <summary>
    /// 35.5 degrees is stored as 355000000. Divide by a floating-point 10^7 to get degrees back,
    /// since integer division would give 35.
    /// </summary>
    public int latitude; // latitude in degrees × 10^7
    /// <summary>
    /// The scale fits an int even at the extreme: 180 degrees is 1800000000, below the limit of
    /// 2147483647.
    /// </summary>
    public int longitude; // longitude in degrees × 10^7
    public long startedTime;
    public long endedAt;
    public bool isPlay;
}

public class UgcRaceInfo
{
    public long ugcId;
    public string name = "";
    public string description = "";
    public List<int> regulationCategoryList = [];
    public int niceCount;
    public int playCount;
    public int completeRate;
    public int bestTime;
    public string bestUserName = "";
    public string raceUniqueId = "";
    public List<UgcTimeAttack> timeAttack = [];
    public int courseCreatorType;
    public Course? course;
    public bool isPlay;
}

public class UgcRaceSlot
{
    public int slot;
    public int releaseLevel;
    public bool isHome;
    /// <summary>
    /// A list in spite of the singular name, and empty by default, so check its count before taking
    /// the first race.
    /// </summary>
    public List<UgcRaceInfo> raceInfo = [];
}

public class UgcRaceStamp
{
    public int stampId;
    public UserProfile? postUserProfile;
    public uint timestamp;
}

/// <summary>The document of one map symbol, fetched from the user-content resource address.</summary>
public class UgcS3Symbol
{
    public int symbolId;
    public long stationId;
    public string stationName = "";
    public string stationDescription = "";
    public int eventPlanType; // the plan type of the event at the station (Ugc time-attack plan types; 3 and 4 are tournaments)
    public int eventTournamentAreaGroupId;
    public long eventStartedTime;
    public long eventEndedTime;
    public int symbolIconId;
    public int activeCount; // the station's activity count, which selects its popularity icon and is shown on the symbol
    public long activeCountLimitedTime;
    public int niceCount; // the number of likes
    public int playCount; // the number of plays
    public string tag1 = "";
    public string tag2 = "";
    public string userIconId = "";
    public string userName = "";
    public long stampRallyStartedTime;
    public long stampRallyEndedTime;
    /// <summary>
    /// Phrased in the negative, so a symbol on which this was not set counts as having a race.
    /// </summary>
    public bool hasNoRace; // then there is no stamp either
}

public class UgcStationInfo
{
    public long stationId;
    public string name = "";
    public string description = "";
    public int totalNiceCount;
    public int totalPlayCount;
    public int stationLevel;
    public UserProfile? ownerProfile;
}

public class UgcStationLevel
{
    public int level;
    public int exp;
    public int maxExp;
    public int ugcCreateLimit;
}

public class UgcTimeAttack
{
    public string name = "";
    public string description = "";
    public int timeAttackPlanId;
    public int playCount;
    public int participant;
    public long startAt;
    public long finishAt;
    public long consentClosedAt;
    public long resultConfirmationClosedAt;
    /// <summary>
    /// Leave out values below 1 when looking for the fastest time, or a 0 for "none" would beat a
    /// real 61234 (1:01.234).
    /// </summary>
    public int myBestRecord; // the player's best time in milliseconds; below 1 = none
    public int planType; // the plan type (Ugc)
    public int ugcTournamentAreaGroupId;
    public List<SimpleItem> costItem = [];
}

/// <summary>
/// Shares timeAttackPlanId with UgcTimeAttack, which repeats planType but not the fees or rewards;
/// those have to be looked up here by that id.
/// </summary>
public class UgcTimeAttackPlan
{
    public int timeAttackPlanId;
    public int planType;
    public long openedAt;
    public long closedAt;
    public int timeAttackHour;
    public int timeAttackResultConfirmationHour;
    public int restCount;
    public List<SimpleItem> costItem = [];
    public List<UgcTimeAttackPlanFee> timeAttackPlanFeeList = [];
    public List<RangeRewardItem> rewardItemList = [];
    public List<SimpleItem> holdRewardItemList = [];
}

public class UgcTimeAttackPlanFee
{
    public int timeAttackPlanFeeId;
    public int itemId;
    public int rarity;
    public int quantity;
}

public class UgcTournament
{
    public int ugcTournamentAreaGroupId;
    public int ugcAreaId;
    /// <summary>
    /// An int, where most closing times here are long; it widens by itself in a comparison, but
    /// assigning a long to it needs a cast.
    /// </summary>
    public int entryClosedAt;
}

public class UgcUserTrack
{
    public string profileId = "";
    public string name = "";
    public string userIconId = "";
    public long timestamp;
}
