/*
 * Keeps what the exchange shop's screens share and sends their requests. RequestExchangeTop fills
 * the categories, the tabs and NextStock, then waits for the player's items, on which the filter
 * in TabCategoryList depends. RequestExchangeLineup fills the three Lineup properties for one
 * category, while the exchange requests store nothing here and hand the added items to the caller.
 * A screen sets SecneObject before it requests, and passes the manager on so that the next screen
 * finds what has been read.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The shop that takes items for items. It goes from screen to screen, and remembers which screen the player came from.</summary>
public sealed class MenuExchangeShopManager
{
    /// <summary>The categories of one tab. Some only show while the player has something to pay with.</summary>
    public sealed class TabCategoryList(List<ExchangeCategory> category_list, int tab_type, ItemList item_list)
    {
        public enum DisplayFlag
        {
            Always = 1,
            OnlyHaveConsumeItem = 2,
        }

        /// <summary>
        /// Filtered once, on construction, so changed quantities need a new list. With
        /// OnlyHaveConsumeItem, a category payable by two items of which the player has 0 and 3 is
        /// visible; one without an item list is hidden.
        /// </summary>
        private readonly List<ExchangeCategory> m_visible = category_list.FindAll(category =>
            category.tabType == tab_type
            && (
                category.exchangeDisplayFlag != (int)DisplayFlag.OnlyHaveConsumeItem
                || category.exchangeItemList?.Exists(item => item_list.GetItemQuantity(item.itemId) != 0) == true
            )
        );

        public int Count => m_visible.Count;
        /// <summary>
        /// Null outside the range, so a row whose category has gone can be asked for.
        /// </summary>
        public ExchangeCategory? this[int index] => m_visible.ElementAtOrDefault(index);
    }

    /// <summary>
    /// Null until the first answer, which MenuExchangeShopTop takes as the sign to request.
    /// </summary>
    private List<ExchangeCategory>? m_top_category_list;
    private readonly SingleRequest m_requests = new();

    public SceneObject? SecneObject { get; set; }

    /// <summary>In the order in which the server names them.</summary>
    public List<int> ValidTabList { get; private set; } = [];
    public int SelectedTabType { get; set; }

    /// <summary>When the first of the categories ends, and new stock comes.</summary>
    public long NextStock { get; private set; }

    public ExchangeCategory? LineupCategory { get; private set; }
    public List<SimpleItem> LineupExchangeItemList { get; private set; } = [];
    public List<ExchangeContents> LineupExchangeLineup { get; private set; } = [];
    public SceneID BackSceneId { get; set; } = SceneID.ExchangeShopTop;

    /// <summary>What that screen needs to stand again.</summary>
    public object? PrevManager { get; set; }
    /// <summary>
    /// MenuExchangeShopTop puts its own list here before it requests; the filter and the
    /// synchronization both work on it.
    /// </summary>
    public ItemList ItemList { get; set; } = UserDataHolder.ItemList;

    /// <summary>
    /// Makes a new manager at each call. State lasts because the screens hand the object on, not
    /// through this method.
    /// </summary>
    public static MenuExchangeShopManager GetInstance() => new();

    public List<ExchangeCategory>? GetAllCategoryList() => m_top_category_list;

    public TabCategoryList GetTabCategoryList(int tab_type) => new(m_top_category_list ?? [], tab_type, ItemList);

    public string GetTabName(int tab_type) => GetTabCategoryList(tab_type)[0]?.tabName ?? "";

    /// <summary>Calls back when it is also known what the player has to pay with.</summary>
    public void RequestExchangeTop(Action<bool> on_received) => m_requests.Send(SecneObject, Api.ExchangeTop, new(), answer =>
        {
            // The categories read before stay as they are.
            if (answer is null)
            {
                on_received(false);
                return;
            }
            m_top_category_list = answer.categoryList ?? [];
            long now = TimeUtility.GetNowUnixTime();
            // Ends already past are left out: at 1000, ends of 900, 1500 and 2000 give 1500. With
            // none ahead, the maximum keeps MenuExchangeShopTop from reading again.
            NextStock = m_top_category_list
                .Select(static category => (long)category.endAt)
                .Where(end => end > now)
                .DefaultIfEmpty(long.MaxValue)
                .Min();
            // Distinct keeps the first of equals, so tab types 2, 1, 2 give 2, 1.
            ValidTabList = [.. m_top_category_list.Select(static category => category.tabType).Distinct()];
            // The chosen tab outlasts a new read as long as the answer still names it.
            if (ValidTabList.Count > 0 && !ValidTabList.Contains(SelectedTabType))
                SelectedTabType = ValidTabList[0];
            // Success is reported from there, since categories that depend on owned items would
            // otherwise be judged by old quantities.
            CoroutineHelper.StartStaticCoroutine(SynchronizeMeans(m_top_category_list, on_received));
        });

    private IEnumerator SynchronizeMeans(List<ExchangeCategory> categories, Action<bool> on_received)
    {
        foreach (
            int item_id in categories.SelectMany(static category => category.exchangeItemList ?? []).Select(static item => item.itemId)
        )
        {
            // An item without a table has nothing to wait for.
            if (
                ItemList.GetItemListCategory(ItemID.GetCategory(item_id))?.GetItemListSubCategory(ItemID.GetSubCategory(item_id))
                is not { } table
            )
                continue;
            // Tables are taken one after another; one that is already synchronizing is waited for,
            // not started again.
            if (table.NeedsSynchronize() && !table.IsSynchronizing())
                table.Synchronize();
            while (table.IsSynchronizing())
                yield return null;
        }
        on_received.SafeInvoke(true);
    }

    /// <summary>
    /// IsRefresh tells whether the category asked for is the one already held. A failed request
    /// keeps the old lineup and reports false.
    /// </summary>
    public void RequestExchangeLineup(int category_id, Action<bool> on_received) =>
        m_requests
            .Send(SecneObject, Api.ExchangeLineup, new() { categoryId = category_id }, answer =>
            {
                if (answer is not null)
                {
                    // An answer without a category still leaves an object here, so null means that
                    // no lineup has been received yet.
                    LineupCategory = answer.category ?? new ExchangeCategory();
                    LineupExchangeItemList = answer.exchangeItemList ?? [];
                    LineupExchangeLineup = answer.exchangeLineup ?? [];
                }
                on_received(answer is not null);
            })
            ?.IsRefresh = LineupCategory?.categoryId == category_id;

    /// <summary>Answers what was added; none when it has failed.</summary>
    public void RequestExchangeExchangeContents(int contents_id, int quantity, Action<List<SimpleItem>?> on_received) =>
        m_requests.Send(SecneObject, Api.ExchangeExchangeContents, new() { contentsId = contents_id, quantity = quantity }, answer =>
            on_received(answer is null ? null : answer.addItemList ?? [])
        );

    /// <summary>Boxes are opened at once.</summary>
    public void RequestExchangeExchangeContentsAndOpenedParts(int contents_id, int quantity, Action<List<SimpleItem>?> on_received) =>
        m_requests.Send(
            SecneObject,
            Api.ExchangeExchangeContentsAndOpenedParts,
            new() { contentsId = contents_id, quantity = quantity },
            answer => on_received(answer is null ? null : answer.addItemList ?? [])
        );
}
