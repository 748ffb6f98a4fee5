/*
 * Mirrors the player's items of one category, spread over sub-categories that hold the records and
 * know for themselves whether they are unfilled or dirty. Look-ups by item id go to the
 * sub-category that ItemID names; look-ups by instance search one after another. Contents arrive
 * in two ways: Fetch requests the sub-categories that need it, or a caller with an answer for
 * every item calls SetReceived and then SetAll. Both ways clear the dirty marks before the records
 * are stored. Once registered, the category hears of succeeded commands and may mark itself dirty,
 * until Reset takes the listener away.
 */
using System.Collections;
using System.Reflection;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>All owned items of one category, divided into sub-categories that are refreshed each for itself.</summary>
public abstract class ItemListCategory : UserDataBase, ItemListCategoryInterface, IEnumerable<Item>
{
    /// <summary>
    /// One delegate serves AddListener and RemoveListener. It is bound to a virtual method, so an
    /// override in the concrete class is what runs.
    /// </summary>
    private readonly Action<string, ApiTavrinResponse> m_OnServerConnection_cache;
    private readonly ItemListSubCategoryBase[] m_item_list;
    private readonly ItemListCall m_call = new();
    private bool m_is_synchronized,
        m_is_registered,
        m_is_being_filled;

    protected ItemListCategory()
    {
        m_OnServerConnection_cache = OnServerConnection;
        // GetItemCategory and MakeSubCategory run here before the body of a derived constructor,
        // so their overrides can't use anything set there. Integer division assigns a constant to
        // its category: were the count 100, 203 / 100 would give 2. The matching fields must be
        // int constants, else reading or casting them throws.
        m_item_list =
        [
            .. typeof(Definitions.Item)
                .GetFields(BindingFlags.Public | BindingFlags.Static)
                .Where(field => field.Name.StartsWith("SUB_CATEGORY_", StringComparison.Ordinal))
                .Select(field => (int)field.GetRawConstantValue()!)
                .Where(value => value / ItemID.SUB_CATEGORY_COUNT == GetItemCategory())
                .Distinct()
                .Order()
                .Select(MakeSubCategory),
        ];
    }

    public abstract int GetItemCategory();

    protected virtual ItemListSubCategoryBase MakeSubCategory(int sub_category) => new ItemListSubCategory(this, sub_category);

    /// <summary>Hears of every command that succeeded.</summary>
    protected virtual void OnServerConnection(string command, ApiTavrinResponse response)
    {
        // The table goes by the name of the concrete class. Renaming a subclass without
        // changes.tsv makes this answer false, and the category is no longer marked.
        if (TableChanges.IsChangedBy(GetType().Name, command))
            SetDirty();
    }

    public IReadOnlyList<ItemListSubCategoryBase> SubCategories => m_item_list;

    /// <summary>
    /// Null for a sub-category that isn't held here; the look-ups turn that into 0 or null, and the
    /// changes into nothing.
    /// </summary>
    public ItemListSubCategoryBase? GetItemListSubCategory(int sub_category) =>
        Array.Find(m_item_list, s => s.GetItemSubCategory() == sub_category);

    protected ItemListSubCategoryBase? SubCategoryOf(int item_id) => GetItemListSubCategory(ItemID.GetSubCategory(item_id));

    public int GetItemQuantity(int item_id) => SubCategoryOf(item_id)?.GetItemQuantity(item_id) ?? 0;

    public int GetItemLockQuantity(int item_id) => SubCategoryOf(item_id)?.GetItemLockQuantity(item_id) ?? 0;

    public Item? GetItemData(int item_id) => SubCategoryOf(item_id)?.GetItemData(item_id);

    public void ModifyItemData(Item item) => SubCategoryOf(item.itemId)?.ModifyItemData(item);

    public void SetItemData(Item item) => SubCategoryOf(item.itemId)?.SetItemData(item);

    public Item? GetItemDataByInstanceID(long instance_id)
    {
        // Without this, 0 would match the first record whose instanceItemId is 0.
        if (instance_id == 0)
            return null;
        foreach (ItemListSubCategoryBase sub in m_item_list)
            if (sub.GetItemDataByInstanceID(instance_id) is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// Counts stored records, expired ones too, unlike the look-ups.
    /// </summary>
    public int Count() => m_item_list.Sum(sub => sub.Count());

    public IEnumerator<Item> GetEnumerator()
    {
        foreach (ItemListSubCategoryBase sub in m_item_list)
        foreach (Item item in sub)
            yield return item;
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Fetches the sub-categories that need it.</summary>
    public override void Synchronize() => Fetch().IsRefresh = m_is_synchronized;

    /// <summary>The player isn't told when it fails, also the first time.</summary>
    internal void Refresh() => Fetch().IsRefresh = true;

    private HTTPConnection Fetch()
    {
        // A captured variable: IsNeeded replaces the empty array, and the two later callbacks then
        // work on just those sub-categories that were requested.
        ItemListSubCategoryBase[] wanted = [];
        var request = new ApiTavrinRequestItemItemList { category = GetItemCategory() };
        // Listening starts before the first call is sent, so that a command succeeding meanwhile
        // can already mark the category.
        if (!m_is_synchronized)
            Register();
        return m_call.Send(request, IsNeeded, () => SetReceived(wanted), items => Take(items, wanted));

        // Chosen when it leaves: the commands before it mark what they have changed only after their answers were told.
        bool IsNeeded()
        {
            wanted = Array.FindAll(m_item_list, static sub => sub.NeedsSynchronize());
            // Every number is followed by a comma, the last one too: 3 and 7 give "3,7,".
            request.subCategory = string.Concat(wanted.Select(static sub => sub.GetItemSubCategory() + ","));
            return wanted.Length > 0;
        }
    }

    /// <summary>An answer that holds every item has come and is being sorted: whoever needs the category waits for it.</summary>
    internal void SetReceived()
    {
        // Keeps IsSynchronizing true until SetAll or Reset clears it, so SetAll has to follow.
        m_is_being_filled = true;
        SetReceived(m_item_list);
    }

    private static void SetReceived(ItemListSubCategoryBase[] wanted)
    {
        foreach (ItemListSubCategoryBase sub in wanted)
            sub.SetReceived();
    }

    /// <summary>Takes its share of an answer that holds every item.</summary>
    internal void SetAll(ILookup<int, Item> items)
    {
        m_is_being_filled = false;
        Take(items, m_item_list);
        Register();
    }

    /// <summary>
    /// Leaves the dirty marks alone: one set after SetReceived outlives the filling and leads to
    /// another refresh.
    /// </summary>
    private void Take(ILookup<int, Item> items, ItemListSubCategoryBase[] wanted)
    {
        foreach (ItemListSubCategoryBase sub in wanted)
        {
            // A lookup gives an empty sequence for a missing key, so a sub-category without
            // records in the answer is emptied. The spread makes a new list that the sub-category
            // may keep.
            sub.SwapItemList([.. items[sub.GetItemSubCategory()]]);
            sub.SetSynchronized();
        }
        m_is_synchronized = true;
    }

    private void Register()
    {
        if (m_is_registered)
            return;
        m_is_registered = true;
        HTTPQueue.OnConnectionSuccess.AddListener(m_OnServerConnection_cache);
    }

    public override bool IsSynchronizing() => m_is_being_filled || m_call.IsRunning;

    /// <summary>
    /// &amp;&amp; binds before ||: a category without sub-categories counts as synchronized
    /// whatever else is going on, since nothing could fill it.
    /// </summary>
    public override bool IsSynchronized() => m_item_list.Length == 0 || !IsSynchronizing() && m_is_synchronized;

    public bool IsSynchronizedOnce() => m_item_list.Length == 0 || m_is_synchronized;

    public override bool NeedsSynchronize() => Array.Exists(m_item_list, sub => sub.NeedsSynchronize());

    public override bool IsDirty() => Array.Exists(m_item_list, sub => sub.IsDirty());

    public override bool IsSynchronizeError() => m_call.HasFailed;

    public override long GetLastSyncDate() => Math.Max(DataAsset.Get<ItemList>().GetLastSyncDate(), m_call.Date);

    public override void SetDirty()
    {
        foreach (ItemListSubCategoryBase sub in m_item_list)
            sub.SetDirty();
    }

    /// <summary>Marks one sub-category.</summary>
    public void SetDirtySubCategory(int sub_category) => GetItemListSubCategory(sub_category)?.SetDirty();

    /// <summary>Marks the sub-category of an item.</summary>
    public void SetDirty(int item_id) => SubCategoryOf(item_id)?.SetDirty();

    public void SetDirty(Item item) => SetDirty(item.itemId);

    public void SetDirty(SimpleItem item) => SetDirty(item.itemId);

    public void SetDirty(List<Item>? items) => items?.ForEach(SetDirty);

    public void SetDirty(List<SimpleItem>? items) => items?.ForEach(SetDirty);

    public override void Reset()
    {
        foreach (ItemListSubCategoryBase sub in m_item_list)
            sub.Reset();
        m_call.Forget();
        m_is_synchronized = m_is_being_filled = false;
        // Taking the listener away also lets the next Fetch or SetAll register again without
        // hearing each command twice.
        if (m_is_registered)
            HTTPQueue.OnConnectionSuccess.RemoveListener(m_OnServerConnection_cache);
        m_is_registered = false;
    }

    protected override void OnDisabled() => Reset();
}
