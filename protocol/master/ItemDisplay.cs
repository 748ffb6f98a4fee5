namespace Tavrin.Protocol.Master;

public class ItemSortCategoryMaster
{
    public int sortCategory; // the sort category
    public string sortCategoryName = ""; // the name shown for the category in sort plates
    public int ignoreFilterFlag; // 1: items of this category are not narrowed by the active filter
}

public class ItemSortParamMaster
{
    public int sortId; // an item's sort id
    public int sortCategory; // the sort category of that sort id (ItemSortCategoryMaster.sortCategory)
}

public class ItemToImageMaster
{
    public int itemId; // the item; key of GetData

    // the number whose icon image stands for the item (the icon loader uses it in place of the item id for one sub-
    // category of items)
    public int imageId;
}

public class ItemUserDisplayParamMaster
{
    public int itemId; // a trophy or name-plate item; key of GetData

    // the filter kind the item falls under in the trophy and name-plate lists; 0: the item passes every filter
    public int userDisplayFilterType;
}

/// <summary>What selling one part of a rarity pays back.</summary>
public class ItemRarityRecycleEvolutionExpMaster
{
    public int rarity; // the part's rarity; key of GetData

    // quantity of the part's evolution item (the recycleRewardItemId of the part) paid per part sold; 0 pays none
    public int rewardQuantity;
    public int rewardResetCardQuantity; // quantity of customize reset cards paid per part sold; 0 pays none
}

/// <summary>The content of one unopened part.</summary>
public class ItemUnopenedContentsMaster
{
    public int itemId; // the unopened item; key of GetItemUnopenedContents

    // the part inside; the menus use it wherever an unopened item must be treated as its part (diameter, parameters,
    // chassis type)
    public int contentsItemId;
    public int positionId; // the machine position of the part inside (PositionId)
    public int quantity; // how many of the part the package holds
}

/// <summary>The part-like values of an unopened part, shown before it is opened.</summary>
public class ItemUnopenedPartsParamMaster
{
    public int itemId; // the unopened item

    // the diameter shown for the part inside (this record spells the field otherDiameter; the parts record spells it
    // outerDiameter)
    public int otherDiameter;
    public int attribute; // the style id of the part inside (StyleMaster.styleId)
    public int recycleRewardItemId; // the evolution item paid when it is sold
    public int recycleAddCoinQuantity; // coins paid per item sold
    public int specialPartsFlag; // 1 marks a laser part

    // the awakening skill ids the part comes with; its count is the number of awakenings the part already has
    public List<int> defaultSkillIdList = [];
    public int lotterySeriesId; // the draw series; 0 when none

    // effect colour within the series; effect id = lotterySeriesId × 100 + effectColorId when lotterySeriesId ≥ 1, else 0
    public int effectColorId;
}
