/*
 * Holds the data behind exchanges, lotteries, missions and the shop as plain mutable fields, with
 * no logic of its own. Strings and lists start out empty rather than null, while a nested item
 * marked nullable stays null until someone sets it and has to be checked. Some records contain
 * their parts, as ShopCategoryData contains ShopContents. Others share only an id, as
 * ExchangeContents and ExchangeCategory share categoryId, and the lookup is left to the caller.
 */
namespace Tavrin.Protocol.Records;

public class ExchangeCategory
{
    public int tabType;
    public string tabName = "";
    public int categoryId;
    public int categoryType;
    public string categoryImage = "";
    public List<SimpleItem> exchangeItemList = [];
    public int exchangeDisplayFlag;
    /// <summary>
    /// Both bounds are unsigned, so subtracting a later time from an earlier one wraps in unchecked
    /// code: 100 - 160 gives 4294967236, not -60. Cast to long before taking a difference.
    /// </summary>
    public uint startAt;
    public uint endAt;
}

public class ExchangeContents
{
    public int contentsId;
    public int categoryId;
    public string name = "";
    public SimpleItem? consumeItem;
    public int exchangeLimitType;
    public uint nextResetDatetime;
    public int exchangeCount;
    public int exchangeCountTotal;
    public int exchangeCountLimit;
    public List<SimpleItem> contentsItemList = [];
    public bool isNew; // a part of which the player has none
}

public class Lottery
{
    public int orderId;
    public int campaignId;
    public int lotteryType;
    public int lotteryStrength;
    public int stepType;
    public int currentStepCount;
    public uint startTime;
    public string contentsDir = "";
    public int periodDisplayFlag;
    public string image = "";
    public string logoImageId = "";
    public string characterImageId = "";
    public uint endTime;
    public List<PickupItem> pickupItemList = [];
    public List<LotteryExecData> execList = [];
    public int userFlag;
}

public class LotteryExecData
{
    public int campaignInfoId;
    public int execCount;
    public int execLimit;
    public int originalExecLimit;
    public int execLimitType;
    public int beforeDiscount;
    public string popType = "";
    public string popTextId = "";
    public SimpleItem? consumeItem;
    public string buttonImage = "";
    public bool isDisable;
    public List<SimpleItem> bonusItemList = [];
    public int stepNumber;
}

/// <summary>
/// Carries the campaign's name but no campaignId, so an entry cannot be matched to a Lottery by id.
/// </summary>
public class LotteryLog
{
    public string campaignName = "";
    public int lotteryType;
    public SimpleItem? consumeItem;
    public List<SimpleItem> resultItemList = [];
    public uint execTime;
}

public class MissionCampaign
{
    public int campaignId;
    public int missionListType;
    public bool isShowPeriod;
    public string campaignTextId = "";
    public string bannerImage = "";
    public uint startTime;
    public uint endTime;
    public bool isNew;
    public bool isUnReceiveMissions;
    public uint achievedLastUpdateTime;
    /// <summary>
    /// Test this for more than 0 before reading equality with receivedCount as "all rewards taken":
    /// 5 of 5 means that, but an uncounted campaign also compares equal, as 0 of 0.
    /// </summary>
    public int missionCount; // also those that appear once others are done; 0 where nobody counted
    public int receivedCount; // of these, how many rewards were taken
}

/// <summary>
/// Describes a single mission despite its name, with its own id, status and rewards; a set of
/// missions is a collection of these.
/// </summary>
public class MissionList
{
    public int missionId;
    public string missionTextId = "";
    public uint count;
    public int status;
    public uint clearCount;
    public string challengeScene = "";
    public List<SimpleItem> rewardList = [];
    public int childMissionEnabled;
    public bool isClearMissionCountUpTrigger;
}

public class MissionToast
{
    /// <summary>Of toastType: news in which nothing was achieved.</summary>
    public const int News = 2;

    public string campaignTextId = "";
    public string missionNameTextId = "";
    public int toastType;
    public int itemId; // the trophy or name plate that was won
}

public class ShopCategoryData
{
    public int category;
    public string categoryName = "";
    public string categoryIcon = "";
    public int categoryType;
    public int filterFlag;
    public int orderId;
    public List<ShopContents> shopContentsList = [];
}

/// <summary>
/// The price sits in consumeItem, which may be null, while beforeConsumeItemQuantity is a bare
/// number, so comparing the two needs a null check first.
/// </summary>
public class ShopContents
{
    public int contentsId;
    public int templateContentsId;
    public string contentsName = "";
    public string contentsImage = "";
    public int contentsLimit;
    public int buyCount;
    public SimpleItem? consumeItem;
    public int beforeConsumeItemQuantity;
    public List<SimpleItem> itemList = [];
}

public class ShopPopData
{
    public int contentsId;
    public int popType;
    public int saleId;
    public int discount;
    public uint endTime;
}

public class ShopUpdateConsumeItem
{
    public int itemId;
    public int quantity;
    public int rarity;
    public int updateCount;
    public bool next;
}
