/*
 * Three ways to store the records of a sub-category, differing in what identifies a record: the
 * item id, the instance, or the pair of item id and rarity. SwapItemList replaces the contents
 * after a refresh; between refreshes SetItemData stores a record silently, while ModifyItemData
 * also marks the table dirty. Look-ups and quantities pass over expired records, but Count and the
 * enumerators include them. InstanceList holds the storing by instance that parts and storage
 * boxes share.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>One record an item id, sorted, found by halving.</summary>
public sealed class ItemListSubCategory(ItemListCategory parent, int sub_category) : ItemListSubCategoryBase(parent, sub_category)
{
    /// <summary>
    /// Has to stay sorted by item id, because IndexOf halves it.
    /// </summary>
    private List<Item> m_item_list = [];

    /// <summary>
    /// The bare number, where the base class would put it in braces: 12 is sent as "12", not
    /// "{12}".
    /// </summary>
    protected override string SubCategoryText => GetItemSubCategory().ToString();

    public override int GetItemQuantity(int item_id) => GetItemData(item_id)?.quantity ?? 0;

    public override int GetItemLockQuantity(int item_id) => GetItemData(item_id)?.lockQuantity ?? 0;

    /// <summary>
    /// IndexOf gives -1 for an unknown id, which fails the pattern and yields null.
    /// </summary>
    public override Item? GetItemData(int item_id) => IndexOf(item_id) is >= 0 and var at ? m_item_list[at].IfValid() : null;

    /// <summary>
    /// Goes through the whole list, as the order by item id is no help in finding an instance.
    /// </summary>
    public override Item? GetItemDataByInstanceID(long instance_id) =>
        m_item_list.Find(item => item.instanceItemId == instance_id).IfValid();

    public override int Count() => m_item_list.Count;

    public override IEnumerator<Item> GetEnumerator() => m_item_list.GetEnumerator();

    /// <summary>
    /// Keeps the given list itself, so the caller must hand over one that nobody else changes. An
    /// enumeration already running goes on over the old list.
    /// </summary>
    public override void SwapItemList(List<Item> items) => m_item_list = items;

    public override void ModifyItemData(Item item)
    {
        // Marked even if no record matches; nothing is added then, and the next refresh has to
        // bring the record.
        SetDirty();
        for (int i = 0; i < m_item_list.Count; i++)
            if (m_item_list[i].itemId == item.itemId)
                m_item_list[i] = item;
    }

    public override void SetItemData(Item item)
    {
        // Both ids must match for a replacement. Otherwise the record goes behind the last smaller
        // one: 7 into 3, 5, 9 finds 5 at index 1 and is inserted at 2. With none smaller, -1 + 1
        // puts it in front.
        int at = m_item_list.FindIndex(known => known.itemId == item.itemId && known.instanceItemId == item.instanceItemId);
        if (at >= 0)
            m_item_list[at] = item;
        else
            m_item_list.Insert(m_item_list.FindLastIndex(known => ItemListCall.Compare(known, item) < 0) + 1, item);
    }

    /// <summary>
    /// In 3, 5, 9 a search for 9 looks at 5, then finds index 2; a search for 4 looks at 5, then 3,
    /// and ends with low above high, thus -1. An empty list starts with high = -1 and skips the
    /// loop.
    /// </summary>
    private int IndexOf(int item_id)
    {
        int low = 0,
            high = m_item_list.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2,
                id = m_item_list[middle].itemId;
            if (id == item_id)
                return middle;
            if (id < item_id)
                low = middle + 1;
            else
                high = middle - 1;
        }
        return -1;
    }
}

/// <summary>Parts: one record an instance, so several share an item id. Quantities are sums, records are found by instance.</summary>
public sealed class ItemListPartsSubCategory(ItemListCategory parent, int sub_category) : ItemListSubCategoryBase(parent, sub_category)
{
    private List<Item> m_item_list = [];

    /// <summary>
    /// Three records of one id with quantity 1, one of them expired, give 2.
    /// </summary>
    public override int GetItemQuantity(int item_id) =>
        m_item_list.Sum(item => item.itemId == item_id && !item.IsExpiredItem() ? item.quantity : 0);

    public override int GetItemLockQuantity(int item_id) =>
        m_item_list.Sum(item => item.itemId == item_id && !item.IsExpiredItem() ? item.lockQuantity : 0);

    /// <summary>
    /// An item id may stand for several instances here, so none is picked; callers need the
    /// instance id.
    /// </summary>
    public override Item? GetItemData(int item_id) => null;

    public override Item? GetItemDataByInstanceID(long instance_id) =>
        m_item_list.Find(item => item.instanceItemId == instance_id).IfValid();

    public override int Count() => m_item_list.Count;

    public override IEnumerator<Item> GetEnumerator() => m_item_list.GetEnumerator();

    public override void SwapItemList(List<Item> items) => m_item_list = items;

    public bool RemoveItemData(Item item) => m_item_list.Remove(item);

    public override void ModifyItemData(Item item)
    {
        int at = m_item_list.FindIndex(known => known.instanceItemId == item.instanceItemId);
        // An unknown instance changes nothing and leaves the table unmarked.
        if (at < 0)
            return;
        SetDirty();
        m_item_list[at] = item;
    }

    public override void SetItemData(Item item) => InstanceList.Put(m_item_list, item);
}

/// <summary>Boxed parts: one record for each pair of item id and rarity.</summary>
public sealed class ItemListUnopenedPartsSubCategory(ItemListCategory parent, int sub_category)
    : ItemListSubCategoryBase(parent, sub_category)
{
    /// <summary>
    /// The key sorts by id, then rarity, and so does the enumeration: (40, 1), (40, 3), (41, 1).
    /// </summary>
    private readonly SortedDictionary<(int id, int rarity), Item> m_item_list = [];

    public int GetItemQuantity(int item_id, int rarity) => GetItemData(item_id, rarity)?.quantity ?? 0;

    public int GetItemLockQuantity(int item_id, int rarity) => GetItemData(item_id, rarity)?.lockQuantity ?? 0;

    /// <summary>
    /// A missing pair gives null, which IfValid passes on.
    /// </summary>
    public Item? GetItemData(int item_id, int rarity) => m_item_list.GetValueOrDefault((item_id, rarity)).IfValid();

    // Without a rarity: the plain boxes.
    public override int GetItemQuantity(int item_id) => GetItemQuantity(item_id, 1);

    public override int GetItemLockQuantity(int item_id) => GetItemLockQuantity(item_id, 1);

    public override Item? GetItemData(int item_id) => GetItemData(item_id, 1);

    public override Item? GetItemDataByInstanceID(long instance_id) => null;

    public override int Count() => m_item_list.Count;

    public override IEnumerator<Item> GetEnumerator() => m_item_list.Values.GetEnumerator();

    public override void SetItemData(Item item) => m_item_list[(item.itemId, item.rarity)] = item;

    /// <summary>
    /// Adds the record if its pair is unknown, unlike the other two stores.
    /// </summary>
    public override void ModifyItemData(Item item)
    {
        SetDirty();
        SetItemData(item);
    }

    public override void SwapItemList(List<Item> items)
    {
        // Cleared in place, so an enumeration still running would throw at its next step. If two
        // records share a pair, the later one stays; quantities aren't added up.
        m_item_list.Clear();
        foreach (Item item in items)
            SetItemData(item);
    }
}

internal static class InstanceList
{
    /// <summary>Replaces the record of the same instance, or adds the new one behind all with a smaller item id.</summary>
    public static void Put(List<Item> items, Item item)
    {
        int at = items.FindIndex(known => known.instanceItemId == item.instanceItemId);
        if (at >= 0)
        {
            items[at] = item;
            return;
        }
        int before = items.FindLastIndex(known => known.itemId < item.itemId);
        if (before < 0)
            items.Add(item);
        else
            items.Insert(before + 1, item);
    }
}
