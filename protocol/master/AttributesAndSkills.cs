namespace Tavrin.Protocol.Master;

public class AttributeMaster
{
    public int attributeId; // the attribute number that parts carry; key of GetData

    // the attribute's class (AttributeClassMaster.attributeClassId); class 2 marks an upper attribute
    public int attributeClassId;
}

public class AttributeClassMaster
{
    public int attributeClassId; // key of GetData
    public int collectPoint; // style points that a part of an attribute of this class collects toward a style synergy
    public int levelMax; // upper bound of the style level for parts of this class
}

public class CombinationPointMaster
{
    public int combinationPointId; // key of GetData; style-combination rows refer to it
    public int acquirePoint; // style points acquired by the combination
    public int rank; // rank of the combination, shown with its condition
}

public class AwakeningExpMaster
{
    // awakening-experience calculation type; key of GetData. Readers use type 3 (cost = number of skills already awakened
    // on the consumed part × exp) and types 4 to 8 and 99 (cost = exp)
    public int calculationType;
    public int exp; // experience amount
}

public class AwakeningSkillMaster
{
    public int skillId; // awakening skill; key of GetData
    public int skillGroupId; // group of the skill
    public int skillRank; // rank of the skill, shown with it and used by regulation checks

    // group of trigger-and-effect pairs of the skill (AwakeningSkillTriggerEffectMaster.skillTriggerEffectGroupId)
    public int skillTriggerEffectGroupId;
}

public class AwakeningSkillTriggerEffectMaster
{
    public int skillTriggerEffectId; // key of GetData
    public int skillTriggerEffectGroupId; // group; key of GetDataByGroupId
    public int skillTriggerGroupId; // the triggers of this pair (AwakeningSkillTriggerMaster.skillTriggerGroupId)
    public int skillEffectGroupId; // the effects of this pair (AwakeningSkillEffectMaster.skillEffectGroupId)
}

public class AwakeningSkillTriggerMaster
{
    public int skillTriggerId; // key of GetData
    public int skillTriggerGroupId; // group; key of GetDataByTriggerGroupId

    // the condition that sets the effect off: "lap", "last_lap", "le_lap", "section", a course-section name followed by
    // "_through_start" or "_through_end", "course_effect_" followed by a course-section name, or a course-section name
    // alone (a count of passed sections of that kind)
    public string triggerType = "";

    // the lap number or the section count of the condition; with a "_through_end" condition a distance in units of 10^-4 m
    public int triggerValue;
}

public class AwakeningSkillEffectMaster
{
    public int skillEffectId; // key of GetData
    public int skillEffectGroupId; // group; key of GetDataByGroupId
    public string targetParam = ""; // name of the race parameter that the effect changes
    public int raceParamCalcType; // how calcValue is applied to the parameter
    public int calcValue; // value of the effect
    public int skillLevelCalcValue; // value that the effect gains per skill level
}

public class AwakeningStrengthenKitMaster
{
    public int skillId; // awakening skill that the kit strengthens; key of GetData and GetStrengthenList
    public int itemId; // the kit item consumed
    public int rarity; // rarity of the kit item
    public int quantity; // kit items consumed per level step
    public int awakeningLevelId; // the level table of the kit (AwakeningStrengthenKitLevelMaster.awakeningLevelId)
}

public class AwakeningStrengthenKitLevelMaster
{
    public int awakeningLevelId; // level table; key of GetData and GetStrengthenLevelList
    public int awakeningLevel; // the level that a step starts from
    public int addItemQuantity; // extra kit items for the step from this level
}

public class ItemAwakeningSoulParamMaster
{
    public int itemId; // the awakening-soul item; key of GetData

    // kind of soul: 1 teaches the skill in skillId; readers turn types 2 to 5 into the awakening-experience calculation
    // types 4 to 7
    public int soulType;
    public int skillId; // awakening skill of the soul (AwakeningSkillMaster.skillId)
}

public class BodySkillMaster
{
    public int bodySkillId; // body skill; key of GetDataByBodySkillId
    public int traditionItemId; // the tradition-book item that carries the skill; key of GetData
    public int traditionMaterialGroupId; // group of tradition materials for the skill (tradition-material table)
    public bool isUnique; // the skill is of the unique kind
    public int bodySkillEffectGroupId; // the skill's effects (BodySkillEffectMaster.bodySkillEffectGroupId)
}

public class BodySkillEffectMaster
{
    public int bodySkillEffectGroupId; // group; key of GetData and GetDataByGroupId
    public string targetParam = ""; // name of the race parameter that the effect changes

    // how the value is applied; the body-skill detail view lists only rows whose type is below 10000
    public int raceParamCalcType;
    public float calcValue; // value when the skill sits in the main slot
    public float subSlotCalcValue; // value when the skill sits in a sub slot
}
