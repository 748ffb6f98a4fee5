namespace Tavrin.Protocol.Master;

public class CustomizeEffectMaster
{
    public int customizeId; // customization kind; key of GetCustomizeEffect and GetDataSetFromCustomizeEffect
    public int resultId; // the result grade of a customize slot to which the row applies
    public string targetParam = ""; // name of the race parameter that the row changes
    public int raceParamCalcType; // how calcValue is applied
    public int calcValue; // value of the effect
    public int customizeLevelRaceParamCalcType; // how the level part is applied

    // value per customize level; readers apply it multiplied by the slot's customize level before calcValue
    public int customizeLevelCalcValue;
    public int displayCustomizeEffectQuantity; // amount shown for the effect (shown as its absolute value)
}

public class CustomizeResetCardMaster
{
    public int categoryGroupId; // category group of the part (from ItemCategoryGroupMaster); first key of GetData
    public int itemId; // the card item consumed
    public int rarity; // rarity of the card item
    public int quantity; // cards consumed
    public int resetType; // 1: resets a customization; 2: deletes a customization; second key of GetData
}

public class CustomizeStrengthenMaster
{
    public int customizeId; // customization kind; key of GetCustomizeStrengthen and GetCustomizeStrengthenList
    public int itemId; // material item consumed
    public int rarity; // rarity of the material item
    public int quantity; // material consumed per level step
    public int customizeLevelId; // the level table of the material (CustomizeStrengthenLevelMaster.customizeLevelId)
}

public class CustomizeStrengthenLevelMaster
{
    public int customizeLevelId; // level table; key of GetCustomizeStrengthenLevel and GetDataSetFromCustomizeLevelID
    public int customizeLevel; // the level that a step starts from
    public int addItemQuantity; // extra material for the step from this level
}

public class DressUpEffectMaster
{
    public int dressUpCategory; // dress-up category; key of GetData
    public string targetParam = ""; // name of the race parameter that the dress-up changes
    public int raceParamCalcType; // how calcValue is applied
    public int calcValue; // value of the effect
}

public class DressUpLighteningMaster
{
    public int dressUpLighteningGroupId; // lightening group; key of GetItemData
    public int dressUpCategory; // dress-up category of the group
    public string name = ""; // name of the group
}

public class DiagnoseParametersMaster
{
    public int diagnoseParamId; // diagnosis parameter; key of GetItemBodyParam

    // display unit of the parameter: the diagnosis detail formats the value with the text of the id
    // "TEXT_ID_LABO_UNITS_{0}", where {0} is unitsId, and truncates it to the number of decimals that the text's format
    // item names
    public int unitsId;
}

public class DiagnoseSituationMaster
{
    public int situationId; // situation of the diagnosis; key of GetItemBodyParam
    public int confirmId;
    public string textId = ""; // text id of a line that the diagnosis character speaks in this situation
    public int rate; // weight of the line when one line of the situation is picked at random
}
