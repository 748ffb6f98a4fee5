namespace Tavrin.Protocol.Records;

public class Awakening
{
    public int skillId;
    public int skillGroupId;
    public int skillRank;
    public List<SimpleItem> consumeItemList = [];
}

public class AwakeningEvent
{
    public long openedTime;
    public long closedTime;
    public int awakeningWeightUpBuff;
}

public class AwakeningSkillActivation
{
    public int time;
    public int id;
    public int count;
}

public class BasicParam
{
    public int raceBasicParamId;
    public float value;
}

public class BodySkillUpDownFlag
{
    public int raceBasicParamId;
    public int flag;
}

/// <summary>A player's class and level.</summary>
public class ClassLevel
{
    public int classId; // the class id
    public int level; // the level within the class
    public string image = ""; // the name of the class image
}

/// <summary>One customize that can be applied to a part slot.</summary>
public class Customize
{
    public int customizeId;
    public int customizeSortId;
    public List<SimpleItem> consumeItemList = []; // the items consumed per execution
    public int status; // bit set of Customize statuses: 1 executable, 2 execution limit reached, 4 required level not reached
    public int execLimit; // executions left; one execution lowers it by 1 and deleting the customize from a slot gives 1 back
    public int defaultExecLimit;
    public int successRate; // the success rate shown
    public int requiredLevel; // the level needed
    public int limitedSlot; // the only slot the customize may be applied to; negative = any slot
    public List<CustomizeWeight> customizeWeight = []; // the weights of the possible results
}

public class CustomizeEffect
{
    public int arrowType;
    public string targetName = "";
    public int arrowCount;
}

public class CustomizeEvent
{
    public long openedTime;
    public long closedTime;
    public CustomizeWeight? customizeWeightUpBuff;
}

/// <summary>How often a customize was executed on one slot in a bulk run.</summary>
public class CustomizeExecCount
{
    public int slot;
    public int execCount;
}

/// <summary>The customize slots of one part instance.</summary>
public class CustomizeInstance
{
    public long instanceId;
    public int slotMax; // the number of slots the part has
    public List<CustomizeSlot> customizeSlotList = [];
}

public class CustomizeWeight
{
    public int resultId;
    public int weight;
}

public class CustomizeWeightUpItem
{
    public int weightUpId;
    public SimpleItem? consumeItem;
}

public class DefaultAccessory
{
    public int itemId;
    public int subCategory;
}

/// <summary>One saved machine diagnosis.</summary>
public class DiagnoseHistorySlotData
{
    public int diagnoseHistorySlot; // the slot: 1 is the latest diagnosis, saved ones use 2 and up
    public string diagnoseName = ""; // the name the player gave it
    public uint diagnoseTime; // unix seconds of the diagnosis (shown in local time)
}

public class DiagnoseParameter
{
    public int diagnoseParamId;
    public float paramNum;
}

/// <summary>One dress-up option of a body.</summary>
public class DressUp
{
    public int type; // the dress-up type (DressUp)
    public int requireLevel; // the body level needed; a lower level shows an attention text
    public List<SimpleItem> requiredItemList = [];
    public List<SimpleItem> consumeItemList = [];
    public List<CustomizeEffect> effectList = [];
}

public class ExecuteCustomizeEffectData
{
    public string beforeEffectImage = "";
    public string afterEffectImage = "";
    public string effectSe = "";
}

/// <summary>
/// A machine as entered in a race or shown to others, with its owner's display data; the race's machineList holds one per
/// lane.
/// </summary>
public class Machine
{
    public long machineId; // the machine's id; a negative id marks a computer-controlled machine
    public string profileId = ""; // the owner's public profile id
    public string name = ""; // the machine's name

    // the machine's computed basic parameters, one RaceParam per parameter unit; the race computes the machine's total
    // status shown in its displays from them
    public List<RaceParam> calcBasicParams = [];
    public List<int> skillIdList = []; // the ids of the machine's skills
    public ClassLevel? classLevel; // the owner's class and level
    public List<MachinePartsSetting> machinePartsSettingList = []; // the parts, one MachinePartsSetting per position
    public List<int> addParamItemIdList = []; // ids of items that add parameters to the machine (taken into the displayed status)
    public UserDisplayData? userDisplayData; // the owner's display data
}

/// <summary>One customize setting of a machine as a type and value pair.</summary>
public class MachineCustomize
{
    public long type;
    public long value;
}

/// <summary>The part in a position, with its individual state.</summary>
public class MachineParts
{
    public int partsId; // the part's item id
    public List<MachineDressUp> dressUpList = []; // the part's dress-up settings
    public List<BodySkillSlot> bodySkillList = []; // the body skills of a body part
    public List<AwakeningSkillSlot> awakeningSkillList = []; // the awakening skills
    public long instanceId; // the owned instance's id (instanceItemId of its Item); 0 for a placeholder
    public int subId; // the part's sub id
    public int rarity; // the part's rarity

    // 1 for a placeholder part that the player does not own: an empty wing or cowl position is filled with the placeholder
    // items 10690000 (wing) or 10590000 (cowl); 0 otherwise
    public int dummyFlag;
}

/// <summary>One position of a machine and the part in it.</summary>
public class MachinePartsSetting
{
    public MachineParts? parts; // the part
    public int positionId; // the position (PositionId)
}

/// <summary>
/// The player's own machine setting as sent to and received from the server: which part sits in which position.
/// </summary>
public class MachineSetting
{
    public long machineId; // the machine's id
    public string name = ""; // the machine's name
    public string profileId = ""; // the owner's public profile id

    // one entry per occupied position; a position without a part has no entry
    public List<MachinePartsSetting> machinePartsSettingList = [];
}

/// <summary>One saved preset.</summary>
public class PartsPreset
{
    public int slot;
    public List<PartsPresetData> presetDataList = [];
    public string presetName = "";
}

/// <summary>One part of a preset.</summary>
public class PartsPresetData
{
    public long instanceItemId; // the part instance
    public int positionId; // its position (PositionId)
}

/// <summary>The part presets of one preset type.</summary>
public class PartsPresetList
{
    public int presetTypeId; // the preset type (the kind of part the presets hold)
    public List<PartsPreset> presetList = [];
}

/// <summary>One computed race parameter.</summary>
public class RaceParam
{
    public int paramUnitsId; // the parameter unit (a row of the race-parameter unit master table)
    public float value; // the parameter's value
}

/// <summary>What the part at a place shall be good at.</summary>
public class PartsWish
{
    public int positionId;
    public int raceBasicParamId; // a basic parameter, such as straight speed
}

public class SimpleParts
{
    public int partsId;
    public int rarity;
}

public class Skill
{
    public int skillId;
    public int skillLevel;
}

public class SpecialParamRank
{
    public int raceBasicParamId;
    public int rank;
}

public class TraditionBuffEvent
{
    public int value;
    public long closedTimestamp;
}
