/*
 * Routes questions about owned items to the category that an item id belongs to, and can fetch all
 * categories in one request. Synchronize sends through ItemListCall, which first reports that an
 * answer has come and later hands over the sorted items for every category. The list's own
 * synchronized and dirty flags describe that full fetch; each category keeps its own state beside
 * them.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>Everything that the player owns. Screens refresh categories; the whole list is for those that need all at once.</summary>
public sealed class ItemList : UserDataBase
{
    /// <summary>
    /// Filled on first use through Categories, so the category assets aren't requested before
    /// somebody needs them. A position in the array is the category number, so a new entry must not
    /// shift the others.
    /// </summary>
    private ItemListCategory?[]? m_item_list_category;
    private readonly ItemListCall m_call = new();
    private bool m_is_synchronized,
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

    /// <summary>
    /// The cast to uint covers both ends with one comparison: -1 becomes 4294967295 and fails like
    /// 10 does, as the valid indices are 0 to 9. Index 0 passes but holds null.
    /// </summary>
    public ItemListCategory? GetItemListCategory(int category) => (uint)category < (uint)Categories.Length ? Categories[category] : null;

    private ItemListCategory? CategoryOf(int item_id) => GetItemListCategory(ItemID.GetCategory(item_id));

    /// <summary>
    /// An id without a category counts as 0, the same as an item that the player doesn't own.
    /// </summary>
    public int GetItemQuantity(int item_id) => CategoryOf(item_id)?.GetItemQuantity(item_id) ?? 0;

    public int GetItemLockQuantity(int item_id) => CategoryOf(item_id)?.GetItemLockQuantity(item_id) ?? 0;

    public Item? GetItemData(int item_id) => CategoryOf(item_id)?.GetItemData(item_id);

    /// <summary>
    /// The item id only selects the category; the search itself goes by instance id. An int as
    /// second argument also lands here and is taken as an instance id.
    /// </summary>
    public Item? GetItemData(int item_id, long instance_id) => CategoryOf(item_id)?.GetItemDataByInstanceID(instance_id);

    public void Synchronize(int category) => GetItemListCategory(category)?.Synchronize();

    /// <summary>Whoever asks goes on without what doesn't come: the next screen that needs it fetches it.</summary>
    public void SynchronizeAllIfNeeds()
    {
        foreach (ItemListCategory? category in Categories)
            if (category?.NeedsSynchronize() == true)
                category.Refresh();
    }

    /// <summary>
    /// Asks the categories and not m_is_synchronized, so it can be true without a full fetch. The
    /// empty place at 0 counts as done, or the result could never be true.
    /// </summary>
    public bool IsSynchronizedAll() => Array.TrueForAll(Categories, category => category?.IsSynchronized() ?? true);

    public bool IsSynchronizingAny() => Array.Exists(Categories, category => category?.IsSynchronizing() ?? false);

    /// <summary>Fetches every item in one answer.</summary>
    public override void Synchronize() =>
        m_call
            .Send(
                request: null,
                NeedsSynchronize,
                () =>
                {
                    // Cleared when the answer arrives, before it is sorted. A SetDirty during
                    // sorting therefore survives and leads to another fetch.
                    m_is_dirty = false;
                    foreach (ItemListCategory? category in Categories)
                        category?.SetReceived();
                },
                items =>
                {
                    foreach (ItemListCategory? category in Categories)
                        category?.SetAll(items);
                    m_is_synchronized = true;
                }
            )
            .IsRefresh = m_is_synchronized;

    public override bool IsSynchronizing() => m_call.IsRunning;

    /// <summary>
    /// False during a repeated fetch too, although the earlier items are still there.
    /// </summary>
    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    /// <summary>
    /// Looks at this list's flags only: a dirty category makes IsDirty true but doesn't ask for a
    /// full fetch.
    /// </summary>
    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override long GetLastSyncDate() => m_call.Date;

    public override bool IsDirty() => m_is_dirty || Array.Exists(Categories, category => category?.IsDirty() ?? false);

    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_call.HasFailed;

    public override void Reset()
    {
        // Also drops an answer that is still being sorted: its result is no longer taken. The
        // categories and the date of the last answer stay as they are.
        m_call.Forget();
        m_is_synchronized = m_is_dirty = false;
    }

    protected override void OnDisabled() => Reset();
}
