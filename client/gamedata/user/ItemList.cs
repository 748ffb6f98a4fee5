using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>Everything that the player owns. Screens refresh categories; the whole list is for those that need all at once.</summary>
public sealed class ItemList : UserDataBase
{
    private ItemListCategory?[]? m_item_list_category;
    private HTTPConnection? m_sync_request;
    private Operation? m_sorting;
    private long m_last_sync_date;
    private bool m_is_synchronized,
        m_is_synchronize_error,
        m_is_dirty;

    /// <summary>By category number; nothing stands at 0.</summary>
    private ItemListCategory?[] Categories =>
        m_item_list_category ??= [
            null,
            DataAsset.Get<ItemListParts>(),
            DataAsset.Get<ItemListUnopenedParts>(),
            DataAsset.Get<ItemListCourseSection>(),
            DataAsset.Get<ItemListKeyItem>(),
            DataAsset.Get<ItemListConsumeItem>(),
            DataAsset.Get<ItemListMoney>(),
            DataAsset.Get<ItemListEvolution>(),
            DataAsset.Get<ItemListCustomizeItem>(),
            DataAsset.Get<ItemListOther>(),
        ];

    public ItemListCategory? GetItemListCategory(int category) => (uint)category < (uint)Categories.Length ? Categories[category] : null;

    private ItemListCategory? CategoryOf(int item_id) => GetItemListCategory(ItemID.GetCategory(item_id));

    public int GetItemQuantity(int item_id) => CategoryOf(item_id)?.GetItemQuantity(item_id) ?? 0;

    public int GetItemLockQuantity(int item_id) => CategoryOf(item_id)?.GetItemLockQuantity(item_id) ?? 0;

    public Item? GetItemData(int item_id) => CategoryOf(item_id)?.GetItemData(item_id);

    public Item? GetItemData(int item_id, long instance_id) => CategoryOf(item_id)?.GetItemDataByInstanceID(instance_id);

    public void Synchronize(int category) => GetItemListCategory(category)?.Synchronize();

    /// <summary>Whoever asks goes on without what doesn't come: the next screen that needs it fetches it.</summary>
    public void SynchronizeAllIfNeeds()
    {
        foreach (ItemListCategory? category in Categories)
            if (category?.NeedsSynchronize() == true)
                category.Refresh();
    }

    public bool IsSynchronizedAll() => Array.TrueForAll(Categories, category => category?.IsSynchronized() ?? true);

    public bool IsSynchronizingAny() => Array.Exists(Categories, category => category?.IsSynchronizing() ?? false);

    /// <summary>Fetches every item in one answer.</summary>
    public override void Synchronize()
    {
        m_is_synchronize_error = false;
        HTTPConnection connection = m_sync_request = HTTPQueue.Enqueue(Api.ItemItemList);
        connection.IsRefresh = m_is_synchronized;
        connection.OnSuccess.AddListener(Distribute);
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

    private void Distribute(HTTPConnection connection)
    {
        if (connection.Response is not ApiTavrinResponseItemItemList response)
            return;
        Operation<ILookup<int, Item>> sorting = App.Current.Background.Run(() =>
            ItemSorting.Sorted(response.itemList).ToLookup(item => ItemID.GetSubCategory(item.itemId))
        );
        m_sorting = sorting;
        sorting.Completed += () =>
        {
            if (m_sorting != sorting)
                return;
            m_sorting = null;
            m_last_sync_date = response.responseHeader.date;
            foreach (ItemListCategory? category in Categories)
                category?.SetAll(sorting.Result!);
            (m_is_synchronized, m_is_dirty) = (true, false);
        };
    }

    public override bool IsSynchronizing() => m_sync_request is not null || m_sorting is not null;

    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override long GetLastSyncDate() => m_last_sync_date;

    public override bool IsDirty() => m_is_dirty || Array.Exists(Categories, category => category?.IsDirty() ?? false);

    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_is_synchronize_error;

    public override void Reset()
    {
        (m_sync_request, m_sorting) = (null, null);
        m_is_synchronized = m_is_synchronize_error = m_is_dirty = false;
    }

    protected override void OnDisabled() => Reset();
}
