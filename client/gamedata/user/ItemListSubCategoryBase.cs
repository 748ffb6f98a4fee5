using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>Quantities and records of owned items.</summary>
public interface ItemListCategoryInterface
{
    int GetItemQuantity(int item_id);
    int GetItemLockQuantity(int item_id);
    Item? GetItemData(int item_id);
    Item? GetItemDataByInstanceID(long instance_id);
    void ModifyItemData(Item item);
}

public static class ItemListCategoryBateExtention
{
    /// <summary>Every look-up treats an expired record as if it weren't there.</summary>
    public static bool IsExpiredItem(this Item? item) => item is { limitedTime: not 0 } && TimeUtility.GetNowUnixTime() >= item.limitedTime;

    internal static Item? IfValid(this Item? item) => item.IsExpiredItem() ? null : item;
}

/// <summary>The owned items of one sub-category. Filled by its category, or alone by its own call.</summary>
public abstract class ItemListSubCategoryBase(ItemListCategory parent, int sub_category) : UserDataBase, ItemListCategoryInterface
{
    private HTTPConnection? m_sync_request;
    private Operation? m_sorting;
    private long m_last_sync_date;
    private bool m_is_synchronized,
        m_is_dirty,
        m_is_synchronize_error;

    public int GetItemCategory() => parent.GetItemCategory();

    public int GetItemSubCategory() => sub_category;

    public abstract int GetItemQuantity(int item_id);
    public abstract int GetItemLockQuantity(int item_id);
    public abstract Item? GetItemData(int item_id);
    public abstract Item? GetItemDataByInstanceID(long instance_id);

    /// <summary>Puts a record in place of the one that it changes, and marks the table.</summary>
    public abstract void ModifyItemData(Item item);

    /// <summary>Stores a record, new or known.</summary>
    public abstract void SetItemData(Item item);
    public abstract int Count();
    public abstract IEnumerator<Item> GetEnumerator();

    /// <summary>Takes a list sorted by item id and instance id as the new contents.</summary>
    public abstract void SwapItemList(List<Item> items);

    /// <summary>How the server expects the sub-category in a call for it alone.</summary>
    protected virtual string SubCategoryText => $"{{{sub_category}}}";

    public override void Synchronize()
    {
        m_is_synchronize_error = false;
        var request = new ApiTavrinRequestItemItemList { category = GetItemCategory(), subCategory = SubCategoryText };
        HTTPConnection connection = m_sync_request = HTTPQueue.Enqueue(Api.ItemItemList, request);
        connection.IsRefresh = m_is_synchronized;
        connection.OnSuccess.AddListener(Store);
        connection.OnComplete.AddListener(End);
        connection.OnIgnored.AddListener(End);
        connection.OnError.AddListener(_ => m_is_synchronize_error = true);
        connection.SetConnectionCondition(NeedsSynchronize);

        void End(HTTPConnection ended)
        {
            if (m_sync_request == ended)
                m_sync_request = null;
        }
    }

    private void Store(HTTPConnection connection)
    {
        if (connection.Response is not ApiTavrinResponseItemItemList response)
            return;
        Operation<List<Item>> sorting = App.Current.Background.Run(() => ItemSorting.Sorted(response.itemList));
        m_sorting = sorting;
        sorting.Completed += () =>
        {
            if (m_sorting != sorting)
                return;
            m_sorting = null;
            m_last_sync_date = response.responseHeader.date;
            SwapItemList(sorting.Result!);
            SetSynchronized();
        };
    }

    /// <summary>The category has filled it.</summary>
    public void SetSynchronized() => (m_is_synchronized, m_is_dirty) = (true, false);

    public override bool IsSynchronizing() => m_sync_request is not null || m_sorting is not null;

    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override bool IsDirty() => m_is_dirty;

    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_is_synchronize_error;

    public override long GetLastSyncDate() => Math.Max(parent.GetLastSyncDate(), m_last_sync_date);

    public override void Reset()
    {
        SwapItemList([]);
        (m_sync_request, m_sorting) = (null, null);
        m_is_synchronized = m_is_dirty = m_is_synchronize_error = false;
    }

    protected override void OnDisabled() => Reset();
}

internal static class ItemSorting
{
    public static int Compare(Item a, Item b) =>
        a.itemId != b.itemId ? a.itemId.CompareTo(b.itemId) : a.instanceItemId.CompareTo(b.instanceItemId);

    public static List<Item> Sorted(IEnumerable<Item> items)
    {
        var sorted = new List<Item>(items);
        sorted.Sort(Compare);
        return sorted;
    }
}
