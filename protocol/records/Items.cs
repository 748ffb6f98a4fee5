namespace Tavrin.Protocol.Records;

public class AddLevelUpPointInfo
{
    public long addPoint;
    public int level;
    public long totalPoint;
    public int oldLevel;
    public int oldTotalPoint;
    public bool isExistNextLevel;
    public List<LevelUpInfo> levelUpList = [];
}

/// <summary>One awakening-skill slot of a part.</summary>
public class AwakeningSkillSlot
{
    public int slot; // the slot number
    public int skillId; // the awakening skill
    public int skillLevel; // the skill's level (up to MAX_LEVEL of Awakening)
}

/// <summary>One body-skill slot of a body part.</summary>
public class BodySkillSlot
{
    public int slot; // the slot (0 is the main slot; BodySkill.MAX_SLOT is 2)
    public int bodySkillId; // the skill id; 0 = empty
    public int status; // 0 not traditioned, 1 traditioned (BodySkill)
}

public class ConsumeItem
{
    public int itemId;
    public int rarity;
    public int consumeQuantity;
}

public class ConsumeItemOption
{
    public int unCreateMachineFlag;
}

/// <summary>One customize slot of a part: which customize was applied and its outcome.</summary>
public class CustomizeSlot
{
    public int slot; // the slot number
    public int customizeId; // the applied customize; 0 = empty
    public int result; // the result of the application
    public int customizeLevel; // the strengthening level of the slot
}

public class GreaseCase
{
    public uint lastReceivedTime;
    public int recoveryMaxQuantity;
    public int recoveryHourTime;
}

/// <summary>
/// One owned item as the player's item lists hold it; a stackable item has one record with its quantity, an instance item
/// (a part) one record per instance.
/// </summary>
public class Item
{
    public int itemId; // the item id
    public int rarity; // the current rarity
    public long instanceItemId; // the id of this instance; 0 or less for a stackable item

    // bit set of the part status members of Item: 1 in use on a machine, 2 in the garage, 4 to 2048 the eleven favourite
    // marks
    public int status;
    public int lockQuantity; // the part of quantity that is locked and cannot be used; an expired item counts 0
    public int quantity; // the amount held
    public long obtainTime; // when the item was obtained (used for sorting by age)
    public int recyclePrice; // the price paid when the item is sold

    // unix seconds after which the item has expired; 0 = never; an expired item counts as 0 held and 0 locked
    public long limitedTime;
    public int baseRarity; // the rarity the item had before evolution
    public int evolutionLevel; // how often the item has evolved
    public List<MachineDressUp> dressUpList = []; // the dress-up settings of a part
    public List<CustomizeSlot> customizeList = []; // the customize slots of a part
    public List<BodySkillSlot> bodySkillList = []; // the body skills of a body part
    public List<AwakeningSkillSlot> awakeningSkillList = []; // the awakening skills of a part
    public int styleLevelOverLimitCount; // how often the style level limit has been raised; greater than 0 shows the raised state
}

public class LevelUpInfo
{
    public int level;
    public long totalPoint;
    public int nextPoint;
    public long nextTotalPoint;
    public string image = "";
    public List<SimpleItem> addItemList = [];
    public int machineSlotCount; // machine slots that open with the next level
}

/// <summary>One login bonus campaign.</summary>
public class LoginBonus
{
    public int campaignType; // the type (LoginBonus)
    public string bannerImage = "";
    public int nowCount; // the number of logins counted; the reward page shown is (nowCount − 1) / 7
    public int orderId;
    public uint startTime;
    public uint endTime;
    public string dateChangeTime = ""; // the time of day at which the day changes, as text; none when no further gift follows
    public int periodDisplayFlag; // non-zero shows the campaign period
    public List<LoginBonusReward> loginBonusRewardList = [];
}

public class LoginBonusReward
{
    public int loginCount;
    public List<SimpleItem> rewardList = [];
}

/// <summary>One dress-up setting of a part.</summary>
public class MachineDressUp
{
    public long type; // the dress-up type (DressUp: colour 10, sticker 20, lightening 30 to 33)
    public long value; // the chosen value for that type
}

public class NewItem
{
    public int itemId;
    public int rarity;
    public int quantity;
    public int newFlag; // 1 when the item is new to the player (the draw result plays the new-item presentation)
}

public class PickupItem
{
    public int itemId;
    public int rarity;
    public bool pickupDisplayFlag; // true when the item is shown in the pick-up presentation
}

public class PointReward
{
    public int point;
    public List<SimpleItem> itemList = [];
}

/// <summary>One present in the present box or its log.</summary>
public class Present
{
    public long userPresentId;
    public string titleTextId = ""; // the text id of the title, with titleTextOption as format arguments
    public List<string> titleTextOption = [];
    public string title = "";
    public int closedAt; // unix seconds after which the present expires
    public int itemId;
    public int rarity;
    public int quantity;
    public int receivedAt; // unix seconds when it was received (log)
}

public class PresentFilter
{
    public int filterId;
    public string filterName = "";
}

public class RangeRewardItem
{
    public int type;
    public int minValue;
    public int maxValue;
    public List<SimpleItem> simpleItemList = [];
}

public class RewardItem
{
    public int type;
    public int value;
    public List<SimpleItem> simpleItemList = [];
}

public class RewordItem
{
    public int type;
    public int value;
    public List<SimpleItem> simpleItemList = [];
}

public class SimpleInstanceItem
{
    public long instanceItemId;
    public int itemId;
}

/// <summary>The protocol's item-and-amount record, used by rewards, costs, prices and item lists of every feature.</summary>
public class SimpleItem
{
    // the item id (composite decimal id: category, sub-category, unique number, variation; see ItemID, and the codes of
    // Item)
    public int itemId;
    public int quantity; // the amount
    public int rarity; // the rarity of that item (1 to 7)
}

/// <summary>The player's stamina as the server last reported it.</summary>
public class Stamina
{
    public int currentStamina; // stamina at the time of the report; may exceed staminaMax
    public long fullyRecoverTime; // unix seconds at which stamina is full again
    public int exceededStaminaMax; // the stamina above the maximum
    public int staminaMax; // the maximum that recovery reaches

    // seconds per recovered point; 0 means 300. The current stamina is currentStamina when that is at or above staminaMax,
    // and otherwise the larger of currentStamina and staminaMax minus the number of whole or started intervals left until
    // fullyRecoverTime
    public int intervalSecondForRecoverStaminaOne;
}

/// <summary>One stamina recovery offer.</summary>
public class StaminaLineup
{
    public int recoveryId;
    public string titleTextId = "";
    public string descriptionTextId = "";

    // the recovery type (UserStamina); type 3 is paid with the star coin item 60100100, the others with consumeItem
    public int recoveryType;
    public int recoveryAmount;
    public int status;
    public int dailyUsedCount; // uses today
    public int dailyLimitCount; // uses allowed per day; the offer is usable while dailyUsedCount is below it
    public SimpleItem? consumeItem;
}

public class StorageInfo
{
    public int storageNumber;
    public int maxQuantity;
    public int quantity;
}

/// <summary>
/// One item kept in garage storage; the same fields as Item (without styleLevelOverLimitCount) and the storage it lies in.
/// Moving it back copies every shared field into an Item.
/// </summary>
public class StorageItem
{
    public int itemId;
    public int rarity;
    public long instanceItemId;
    public int status;
    public int lockQuantity;
    public int quantity;
    public long obtainTime;
    public int recyclePrice;
    public long limitedTime;
    public int baseRarity;
    public int evolutionLevel;
    public List<MachineDressUp> dressUpList = [];
    public List<CustomizeSlot> customizeList = [];
    public List<BodySkillSlot> bodySkillList = [];
    public List<AwakeningSkillSlot> awakeningSkillList = [];
    public int storageNumber; // the storage it lies in (the storage number members of Item)
}
