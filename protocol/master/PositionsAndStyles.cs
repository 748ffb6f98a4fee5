namespace Tavrin.Protocol.Master;

public class MachinePositionDependencyMaster
{
    public int positionId; // a machine position; key of GetDependencyData
    public int childPositionId; // a position that depends on positionId (its part sits on the part of positionId)
}

/// <summary>One placement rule of a group of parts.</summary>
public class MachinePositionProprietyMaster
{
    public int proprietyGroupId; // the group (ItemPartsParamMaster.proprietyGroupId); key of GetproprietyData
    public int positionId; // the position in which a part of the group is being set
    public int targetPositionId; // the other position the rule concerns
    public int type; // the kind of rule: a PROPRIETY of Machine

    // for the matched-condition kinds: the item type (ItemPartsParamMaster.itemTypeId) that the part in targetPositionId
    // must have
    public int itemTypeId;
}

/// <summary>Membership of a position in a position group.</summary>
public class PositionConditionMaster
{
    public int positionConditionId; // id of the row; key of GetData
    public int positionGroupId; // the position group (StyleCombinationMaster.positionGroupId); key of GetDataByGroupId
    public int positionId; // a position of the group
}

/// <summary>Membership of an item sort id in a sort group.</summary>
public class SortConditionMaster
{
    public int sortConditionId; // id of the row; key of GetData
    public int sortGroupId; // the sort group (StyleCombinationMaster.sortGroupId); key of GetDataByGroupId

    // an item sort id (ItemSortParamMaster.sortId) of the group; a part counts for a combination when its sort id is in
    // the combination's group
    public int sortId;
}

public class StyleMaster
{
    public int styleId; // id of the style; key of GetData; parts name their style in ItemPartsParamMaster.attribute
    public string styleName = ""; // the style's name, shown directly (it is not a text id)
    public int mainAttributeId; // the style's main attribute; 990099 stands for none (menus show the attribute id modulo 100)
    public int subAttributeId1; // first sub-attribute
    public int subAttributeId2; // second sub-attribute
    public int styleEffectGroupId; // the style's effects (StyleEffectMaster.styleEffectGroupId)
    public int combinationGroupId; // the style's part combinations (StyleCombinationMaster.combinationGroupId)
    public int styleLevelGroupId; // the style's level thresholds (StyleLevelMaster.styleLevelGroupId)
}

/// <summary>One combination of parts that earns style points.</summary>
public class StyleCombinationMaster
{
    public int combinationId; // id of the combination; key of GetData; second sort key
    public int combinationGroupId; // the style's combination group; key of GetDataByGroupId; first sort key
    public int positionGroupId; // the positions concerned (PositionConditionMaster.positionGroupId)
    public int sortGroupId; // the part kinds that count (SortConditionMaster.sortGroupId)
    public int quantity; // how many parts of the machine (visual positions not counted) must be of those kinds

    // the points earned when the combination holds (a CombinationPointMaster row of the holder's point table)
    public int combinationPointId;
}

/// <summary>One effect of a style at a level.</summary>
public class StyleEffectMaster
{
    public int styleEffectId; // id of the effect; key of GetData; second sort key
    public int styleEffectGroupId; // the style's effect group; key of GetDataByGroupId; first sort key
    public int level; // the style level from which the effect applies
    public int raceParamCalcType; // how value changes the parameter: a RaceParamCalcType
    public string targetParam = ""; // the race-parameter name changed (a field name of ItemRaceParamMaster)

    // UP and DOWN: per cent of the parameter's base value; ADD and SUB: its own unit; DIVISION: a divisor of the base value; UP_BP and
    // DOWN_BP: ten-thousandths of it. Style levels skip the other kinds.
    public int value;
}

/// <summary>The points a style level needs.</summary>
public class StyleLevelMaster
{
    public int styleLevelId; // id of the row; key of GetData
    public int styleLevelGroupId; // the style's level group; key of GetDataByGroupId
    public int level; // a style level

    // the style points needed to reach level; a machine's style level is the highest level whose requirePoint its points
    // reach (within the level limit the menus apply)
    public int requirePoint;
}
