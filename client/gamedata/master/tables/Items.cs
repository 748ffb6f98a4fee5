/*
 * Tables of items and of what depends on them: bodies, courses, categories and evolution.
 * MasterDataItem is the special one: adjustBody sorts a body by item id, and GetItemData relies on
 * that order for its binary search. The other tables need no order, since they compare their rows
 * with a key through First, All or an Enumerable with a small matcher struct.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataItem : MasterDataBaseImpl<ItemMaster>
{
    /// <summary>
    /// Sorting and searching share this one comparer; with two different orders the search would
    /// miss rows that are there. CompareTo can't overflow as a subtraction of ids could.
    /// </summary>
    private static readonly Comparer<ItemMaster> s_by_id = Comparer<ItemMaster>.Create((lhs, rhs) => lhs.itemId.CompareTo(rhs.itemId));

    /// <summary>Searched by halves: every icon and every name asks here.</summary>
    public ItemMaster? GetItemData(int item_id)
    {
        // The search compares whole rows, so the id is put into an otherwise empty one. That is
        // enough because s_by_id looks at nothing but itemId.
        var wanted = new ItemMaster { itemId = item_id };
        // Bodies are sorted one by one and not among each other, so each is searched on its own
        // and the first hit wins. Without a Body the loop doesn't run and the result is null.
        foreach (BodyType body in Body ?? [])
        {
            // With the ids 10, 20 and 30, a search for 20 gives 1, and one for 25 gives -3, as any
            // negative number means not found.
            int at = Array.BinarySearch(body.data, wanted, s_by_id);
            if (at >= 0)
                return body.data[at];
        }
        return null;
    }

    /// <summary>
    /// The order by itemId is of no use for a sortId, so this can't search by halves. Several items
    /// may share a sortId.
    /// </summary>
    public List<ItemMaster> GetItemDataBySortId(int id) => All(id, static (row, key) => row.sortId == key);

    /// <summary>
    /// Must have run on a body before GetItemData searches it. It sorts the array in place, so the
    /// order in which the rows arrived is lost.
    /// </summary>
    protected override void adjustBody(BodyType body) => Array.Sort(body.data, s_by_id);
}

public sealed class MasterDataItemBodyParam : MasterDataBaseImpl<ItemBodyParamMaster>
{
    public ItemBodyParamMaster? GetItemBodyParam(int id) => First(id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemCategoryGroup : MasterDataBaseImpl<ItemCategoryGroupMaster>
{
    /// <summary>By group, not by sub-category.</summary>
    public ItemCategoryGroupMaster? GetData(int id) => First(id, static (row, key) => row.categoryGroupId == key);

    /// <summary>
    /// Several sub-categories can lead to the same group, so this is the way from a sub-category to
    /// its categoryGroupId.
    /// </summary>
    public ItemCategoryGroupMaster? GetDataFromSubCategory(int sub_category) =>
        First(sub_category, static (row, key) => row.subCategory == key);
}

public sealed class MasterDataItemCourseParam : MasterDataBaseImpl<ItemCourseParamMaster>
{
    public ItemCourseParamMaster? GetItemCourseParam(int id) => First(id, static (row, key) => row.itemId == key);
}

public sealed class MasterDataItemCourseGroupSection : MasterDataBaseImpl<ItemCourseGroupSectionMaster>
{
    /// <summary>
    /// Hands on Body even when it is null, together with the item id that ItemIdMatcher compares.
    /// </summary>
    public Enumerable<int, ItemIdMatcher> GetEnumerable(int item_id) => new(Body, item_id);

    public readonly struct ItemIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in ItemCourseGroupSectionMaster data, int key) => data.itemId == key;
    }
}

public sealed class MasterDataItemEvolutionAvailable : MasterDataBaseImpl<ItemEvolutionAvailableMaster>
{
    public ItemEvolutionAvailableMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);

    /// <summary>
    /// All rows for the item, where GetData stops at one. No list is made here.
    /// </summary>
    public Enumerable<int, ItemIdMatcher> GetDataListFromItemId(int item_id) => new(Body, item_id);

    public readonly struct ItemIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in ItemEvolutionAvailableMaster data, int key) => data.itemId == key;
    }
}

public sealed class MasterDataItemEvolutionAvailableSpecial : MasterDataBaseImpl<ItemEvolutionAvailableSpecialMaster>
{
    public ItemEvolutionAvailableSpecialMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);

    public Enumerable<int, ItemIdMatcher> GetDataListFromItemId(int item_id) => new(Body, item_id);

    public readonly struct ItemIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in ItemEvolutionAvailableSpecialMaster data, int key) => data.itemId == key;
    }
}

public sealed class MasterDataItemEvolutionAvailableAdvanced : MasterDataBaseImpl<ItemEvolutionAvailableAdvancedMaster>
{
    public ItemEvolutionAvailableAdvancedMaster? GetData(int id) => First(id, static (row, key) => row.itemId == key);

    public Enumerable<int, ItemIdMatcher> GetDataListFromItemId(int item_id) => new(Body, item_id);

    public readonly struct ItemIdMatcher : IMatcher<int>
    {
        public bool IsMatched(in ItemEvolutionAvailableAdvancedMaster data, int key) => data.itemId == key;
    }
}

public sealed class MasterDataItemEvolutionLevel : MasterDataBaseImpl<ItemEvolutionLevelMaster>
{
    public ItemEvolutionLevelMaster? GetItemEvolutionLevel(int rarity) => First(rarity, static (row, key) => row.itemRarity == key);

    /// <summary>
    /// The levels of one rarity, without a promise about their order; GetItemEvolutionLevel gives
    /// just one of them.
    /// </summary>
    public Enumerable<int, RarityMatcher> GetDataSetFromRarity(int rarity) => new(Body, rarity);

    public readonly struct RarityMatcher : IMatcher<int>
    {
        public bool IsMatched(in ItemEvolutionLevelMaster data, int key) => data.itemRarity == key;
    }
}

public sealed class MasterDataItemEvolutionObtainPoint : MasterDataBaseImpl<ItemEvolutionObtainPointMaster>
{
    /// <summary>
    /// There is no lookup for a single row here: an item may have several, and the caller gets them
    /// all in a list.
    /// </summary>
    public List<ItemEvolutionObtainPointMaster> GetDataSet(int id) => All(id, static (row, key) => row.itemId == key);
}
