/*
 * Defines the categories of owned items, each tied to its category number by GetItemCategory.
 * Storage, lookup and fetching come from ItemListCategory, which works through sub-categories.
 * Parts and unopened parts supply their own kind of sub-category through MakeSubCategory, and
 * their extra methods need exactly that kind; money adds named balances.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.GameData;

public sealed class ItemListParts : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_PARTS;

    protected override ItemListSubCategoryBase MakeSubCategory(int sub_category) => new ItemListPartsSubCategory(this, sub_category);

    /// <summary>Takes out this very record and marks its sub-category.</summary>
    public bool RemoveItemList(Item item)
    {
        // Without a sub-category of the expected kind nothing is marked or removed.
        if (SubCategoryOf(item.itemId) is not ItemListPartsSubCategory sub)
            return false;
        // Marked before the removal and whatever its outcome, so the sub-category is dirty even if
        // the record isn't found.
        sub.SetDirty();
        return sub.RemoveItemData(item);
    }
}

public sealed class ItemListUnopenedParts : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_UNOPENED;

    protected override ItemListSubCategoryBase MakeSubCategory(int sub_category) =>
        new ItemListUnopenedPartsSubCategory(this, sub_category);

    /// <summary>
    /// Gives null both for a missing sub-category and for one of another kind; the callers below
    /// turn that into 0 or null.
    /// </summary>
    private ItemListUnopenedPartsSubCategory? BoxesOf(int item_id) => SubCategoryOf(item_id) as ItemListUnopenedPartsSubCategory;

    /// <summary>
    /// Counts one rarity only; the inherited overload without a rarity takes the item id alone.
    /// </summary>
    public int GetItemQuantity(int item_id, int rarity) => BoxesOf(item_id)?.GetItemQuantity(item_id, rarity) ?? 0;

    public int GetItemLockQuantity(int item_id, int rarity) => BoxesOf(item_id)?.GetItemLockQuantity(item_id, rarity) ?? 0;

    public Item? GetItemData(int item_id, int rarity) => BoxesOf(item_id)?.GetItemData(item_id, rarity);
}

public sealed class ItemListCourseSection : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_COURSE_SECTION;
}

public sealed class ItemListKeyItem : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_KEY_ITEM;
}

public sealed class ItemListConsumeItem : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_CONSUME_ITEM;
}

public sealed class ItemListMoney : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_MONEY;

    public int Coin => GetItemQuantity(MONEY_COIN);

    /// <summary>Bought and free ones.</summary>
    public int StarCoin => BoughtStarCoin + FreeStarCoin;
    /// <summary>
    /// Bought and free coins are separate items with their own ids, so each balance is looked up by
    /// itself: 30 bought and 20 free ones make a StarCoin of 50.
    /// </summary>
    public int BoughtStarCoin => GetItemQuantity(MONEY_STAR_COIN);
    public int FreeStarCoin => GetItemQuantity(MONEY_FREE_STAR_COIN);
}

public sealed class ItemListEvolution : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_EVOLUTION;
}

public sealed class ItemListCustomizeItem : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_CUSTOMIZE_ITEM;
}

public sealed class ItemListOther : ItemListCategory
{
    public override int GetItemCategory() => CATEGORY_OTHER;
}
