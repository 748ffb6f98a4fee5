/*
 * Mirrors the garage's storage boxes, each box being a table with its own call, state and listener
 * inherited from UserDataBaseImpl. StorageItemListStock holds a fixed set of them: without a
 * number its methods combine all boxes, with one they pass the call to that box. Changes to
 * records are made directly in the body last received, and the next answer replaces that body
 * whole.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The parts in one storage box of the garage.</summary>
public sealed class StorageItemList(int storage_number)
    : UserDataBaseImpl<ApiTavrinRequestStorageItemList, ApiTavrinResponseStorageItemList>
{
    public int StorageNumber => storage_number;
    protected override Command<ApiTavrinRequestStorageItemList, ApiTavrinResponseStorageItemList> Command => Api.StorageItemList;

    /// <summary>
    /// Without this override the base would send the common request, which names no box.
    /// </summary>
    protected override ApiTavrinRequestStorageItemList GetRequestCommand() => new() { storageNumber = storage_number };

    /// <summary>
    /// This is the live list of the current body. Fetch it again after a refresh, since the new
    /// answer brings another list.
    /// </summary>
    public IReadOnlyList<Item> GetItemList() => Body.itemList;

    public int Count() => Body.itemList.Count;

    public Item? GetItemDataByInstanceID(long instance_id) => Body.itemList.Find(item => item.instanceItemId == instance_id).IfValid();

    /// <summary>
    /// Doesn't mark the box dirty. Before the first answer the record goes into the empty body and
    /// is lost when the answer arrives.
    /// </summary>
    public void SetItemData(Item item) => InstanceList.Put(Body.itemList, item);

    public bool RemoveItemList(Item item) => Body.itemList.Remove(item);

    public void ModifyItemData(Item item)
    {
        int at = Body.itemList.FindIndex(known => known.instanceItemId == item.instanceItemId);
        if (at < 0)
            return;
        // Marked only when the instance is known, so that the next Synchronize finds the box in
        // need of a refresh.
        SetDirty();
        Body.itemList[at] = item;
    }
}

/// <summary>All storage boxes. With a number an operation means that box alone.</summary>
public sealed class StorageItemListStock : UserDataBase
{
    /// <summary>
    /// Built once. A box number missing here is unknown to every method below.
    /// </summary>
    private readonly StorageItemList[] m_item_list =
    [
        .. new[]
        {
            Definitions.Item.STORAGE_NUMBER_MINIMUM,
            Definitions.Item.STORAGE_NUMBER_MAX,
            Definitions.Item.STORAGE_NUMBER_FREE,
        }.Select(number => new StorageItemList(number)),
    ];

    /// <summary>
    /// Null for an unknown number; the numbered methods turn it into a neutral answer or do
    /// nothing.
    /// </summary>
    public StorageItemList? Get(int storage_number) => Array.Find(m_item_list, box => box.StorageNumber == storage_number);

    public IEnumerable<int> GetStorageNumbers() => m_item_list.Select(box => box.StorageNumber);

    public IReadOnlyList<Item>? GetItemList(int storage_number) => Get(storage_number)?.GetItemList();

    public Item? GetItemDataByInstanceID(int storage_number, long instance_id) => Get(storage_number)?.GetItemDataByInstanceID(instance_id);

    public void SetItemData(int storage_number, Item item) => Get(storage_number)?.SetItemData(item);

    public void RemoveItemList(int storage_number, Item item) => Get(storage_number)?.RemoveItemList(item);

    /// <summary>
    /// Each box queues a connection of its own, with its own NeedsSynchronize as the condition.
    /// </summary>
    public override void Synchronize() => Array.ForEach(m_item_list, box => box.Synchronize());

    public override bool IsSynchronizing() => Array.Exists(m_item_list, box => box.IsSynchronizing());

    /// <summary>
    /// One box in flight or never filled is enough to make this false.
    /// </summary>
    public override bool IsSynchronized() => Array.TrueForAll(m_item_list, box => box.IsSynchronized());

    /// <summary>
    /// The oldest date counts: 500, 0 and 700 give 0, so a box that never had an answer shows. Min
    /// would throw without boxes, but the set is never empty.
    /// </summary>
    public override long GetLastSyncDate() => m_item_list.Min(box => box.GetLastSyncDate());

    public override bool IsDirty() => Array.Exists(m_item_list, box => box.IsDirty());

    public override void SetDirty() => Array.ForEach(m_item_list, box => box.SetDirty());

    public override bool NeedsSynchronize() => Array.Exists(m_item_list, box => box.NeedsSynchronize());

    public override bool IsSynchronizeError() => Array.Exists(m_item_list, box => box.IsSynchronizeError());

    public override void Reset() => Array.ForEach(m_item_list, box => box.Reset());

    public void Synchronize(int storage_number) => Get(storage_number)?.Synchronize();

    public bool IsSynchronizing(int storage_number) => Get(storage_number)?.IsSynchronizing() ?? false;

    /// <summary>Also where there is no such box: nobody waits for it.</summary>
    public bool IsSynchronized(int storage_number) => Get(storage_number)?.IsSynchronized() ?? true;

    /// <summary>
    /// 0 for an unknown box, the same as for one without an answer.
    /// </summary>
    public long GetLastSyncDate(int storage_number) => Get(storage_number)?.GetLastSyncDate() ?? 0;

    public bool IsDirty(int storage_number) => Get(storage_number)?.IsDirty() ?? false;

    public void SetDirty(int storage_number) => Get(storage_number)?.SetDirty();

    /// <summary>
    /// False for an unknown number, so nobody starts a refresh that can't happen.
    /// </summary>
    public bool NeedsSynchronize(int storage_number) => Get(storage_number)?.NeedsSynchronize() ?? false;

    public bool IsSynchronizeError(int storage_number) => Get(storage_number)?.IsSynchronizeError() ?? false;

    public void Reset(int storage_number) => Get(storage_number)?.Reset();

    protected override void OnDisabled() => Reset();
}
