namespace Tavrin.Protocol.Master;

public class ItemMaster
{
    public int itemId; // item id; key of GetItemData, sort key of the rows
    public int category; // item category
    public int subCategory; // item sub-category value (category × 100 + index)
    public string name = ""; // text id of the item's name
    public int sortId; // sort id; the items that share one are found with GetItemDataBySortId
}

public class ItemBodyParamMaster
{
    public int itemId; // body part; key of GetItemBodyParam
    public int lighteningLimit;
    public int bodySkillId; // the body skill that the body carries by default (BodySkillMaster.bodySkillId)
}

public class ItemCategoryGroupMaster
{
    public int subCategory; // item sub-category value; key of GetDataFromSubCategory

    // the group of the sub-category; key of GetData. The customize reset cards are chosen by it, and the inventory forms
    // the reset card's item id as categoryGroupId × 100 + 80400000
    public int categoryGroupId;
}

public class ItemCourseParamMaster
{
    public int itemId; // course piece; key of GetItemCourseParam
    public int sectionType; // section type of the piece, as the course builder uses it
}

public class ItemCourseGroupSectionMaster
{
    public int itemId; // a course piece that stands for a group of pieces; key of GetEnumerable
    public int itemDirection; // direction of the group piece
    public int includeItemId; // a piece that the group contains
    public int includeItemDirection; // direction of the contained piece
}

public class ItemEvolutionAvailableMaster
{
    public int itemId; // the part; key of GetData and GetDataListFromItemId

    // an evolution material that the part accepts; a material of sub-category 760 is a wildcard material
    public int availableItemId;
}

public class ItemEvolutionAvailableSpecialMaster
{
    public int itemId; // the part; key of GetData and GetDataListFromItemId

    // an evolution material that the part accepts; a material of sub-category 760 is a wildcard material
    public int availableItemId;
}

public class ItemEvolutionAvailableAdvancedMaster
{
    public int itemId; // the part; key of GetData and GetDataListFromItemId

    // an evolution material that the part accepts; a material of sub-category 760 is a wildcard material
    public int availableItemId;
}

public class ItemEvolutionLevelMaster
{
    public int itemRarity; // rarity of the part; key of GetItemEvolutionLevel and GetDataSetFromRarity

    // which availability table applies: 1 MasterDataItemEvolutionAvailable, 2 MasterDataItemEvolutionAvailableSpecial, 3
    // MasterDataItemEvolutionAvailableAdvanced
    public int evolutionAvailableType;
    public int itemQuantity; // materials needed for the evolution
}

public class ItemEvolutionObtainPointMaster
{
    public int itemId; // the evolution material; key of GetDataSet
    public int worldMapId; // world map where the material is obtained
    public int worldParentMapId; // the normal world map that has to be cleared first
    public int worldStageId; // stage where the material is obtained

    // lowest stage level that yields the material; readers offer the row only when the stage's highest reachable level is
    // at least this
    public int worldLevelRangeMin;
    public int worldLevelRangeMax; // highest stage level that yields the material

    // start of the period in unix seconds; when both times are above 0, readers offer the row only from this time
    public long openedTimeStamp;
    public long closedTimeStamp; // end of the period in unix seconds, inclusive
}
