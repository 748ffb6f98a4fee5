using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>Fetches owned items and sorts them on another thread. Answers count in the order in which they come, and none after a
/// reset.</summary>
internal sealed class ItemListCall
{
    private HTTPConnection? m_sync_request;

    /// <summary>Takes the answer that is still being sorted at once; null when there is none.</summary>
    private Action? m_take_now;

    public bool IsRunning => m_sync_request is not null || m_take_now is not null;
    public bool HasFailed { get; private set; }

    /// <summary>Server time of the last answer.</summary>
    public long Date { get; private set; }

    /// <param name="request">None = everything.</param>
    /// <param name="received">An answer has come: what changes from now on, also while it is being sorted, isn't in it.</param>
    /// <param name="take">Gets the items by sub-category, each sorted by item id and instance id.</param>
    public HTTPConnection Send(
        ApiTavrinRequestItemItemList? request,
        Func<bool> is_needed,
        Action received,
        Action<ILookup<int, Item>> take
    )
    {
        HasFailed = false;
        HTTPConnection connection = m_sync_request = HTTPQueue.Enqueue(Api.ItemItemList, request);
        connection.OnSuccess.AddListener(done =>
        {
            received();
            Sort((ApiTavrinResponseItemItemList)done.Response!, take);
        });
        connection.OnComplete.AddListener(End);
        connection.OnIgnored.AddListener(End);
        connection.OnError.AddListener(_ => HasFailed = true);
        connection.SetConnectionCondition(is_needed);
        return connection;
    }

    public void Forget() => (m_sync_request, m_take_now, HasFailed) = (null, null, false);

    public static int Compare(Item a, Item b) =>
        a.itemId != b.itemId ? a.itemId.CompareTo(b.itemId) : a.instanceItemId.CompareTo(b.instanceItemId);

    private void End(HTTPConnection ended)
    {
        if (m_sync_request == ended)
            m_sync_request = null;
    }

    private void Sort(ApiTavrinResponseItemItemList response, Action<ILookup<int, Item>> take)
    {
        m_take_now?.Invoke(); // it may hold what this answer doesn't; while a screen is built, sorting waits for its turn
        Action take_now = m_take_now = () => Take(SortNow());
        Operation<ILookup<int, Item>> sorting = App.Current.Background.Run(SortNow);
        sorting.Completed += () =>
        {
            if (m_take_now == take_now)
                Take(sorting.Result!);
        };

        ILookup<int, Item> SortNow()
        {
            Item[] items = [.. response.itemList];
            Array.Sort(items, Compare);
            return items.ToLookup(item => ItemID.GetSubCategory(item.itemId));
        }

        void Take(ILookup<int, Item> items)
        {
            m_take_now = null;
            Date = response.responseHeader.date;
            take(items);
        }
    }
}
