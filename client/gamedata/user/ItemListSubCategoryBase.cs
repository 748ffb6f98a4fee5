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
    private readonly ItemListCall m_call = new();
    private bool m_is_synchronized,
        m_is_dirty;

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
        var request = new ApiTavrinRequestItemItemList { category = GetItemCategory(), subCategory = SubCategoryText };
        m_call
            .Send(request, NeedsSynchronize, SetReceived, items =>
            {
                SwapItemList([.. items[sub_category]]);
                SetSynchronized();
            })
            .IsRefresh = m_is_synchronized;
    }

    /// <summary>An answer is on its way into it.</summary>
    internal void SetReceived() => m_is_dirty = false;

    /// <summary>The category has filled it.</summary>
    public void SetSynchronized() => m_is_synchronized = true;

    public override bool IsSynchronizing() => m_call.IsRunning;

    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override bool IsDirty() => m_is_dirty;

    public override void SetDirty() => m_is_dirty = true;

    public override bool IsSynchronizeError() => m_call.HasFailed;

    public override long GetLastSyncDate() => Math.Max(parent.GetLastSyncDate(), m_call.Date);

    public override void Reset()
    {
        SwapItemList([]);
        m_call.Forget();
        m_is_synchronized = m_is_dirty = false;
    }

    protected override void OnDisabled() => Reset();
}
