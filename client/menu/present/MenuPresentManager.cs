/*
 * Fetches the waiting presents and the log in pages, and takes presents out of the box. The calls
 * share one SingleRequest, and a call made while another is running, or without a SceneObject, is
 * turned down through its callback. PresentList belongs to RequestedFilterList and RequestedOrder,
 * and the three are replaced together when a reload succeeds. Taking presents shortens the list,
 * so the next page is worked out from what is still held, and Append removes the overlap. The log
 * relies on the page size learned from the present list, so that list has to come first.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The present box page by page, and the log of what was taken out. One call to the server at a time.</summary>
public sealed class MenuPresentManager
{
    public enum DataType
    {
        Present,
        Log,
        Num,
    }

    public enum OrderType
    {
        Descending,
        Ascending,
        Num,
    }

    private const string NEWEST_FIRST = "desc",
        OLDEST_FIRST = "asc";

    private readonly SingleRequest m_requests = new();
    /// <summary>
    /// Set from the latest page of each list; a further request without a reset is then refused.
    /// </summary>
    private bool m_flag_finished,
        m_flag_finished_log;
    /// <summary>
    /// The page size comes from the server's getLimit and is 0 until the first answer. The log
    /// counts its pages itself, because nothing is taken out of it.
    /// </summary>
    private int m_response_present_num,
        m_page_log;

    public SceneObject? SceneObject { get; set; }

    /// <summary>Null until it has come.</summary>
    public List<PresentFilter>? FilterList { get; private set; }

    /// <summary>What has been fetched of the selection below.</summary>
    public List<Present> PresentList { get; private set; } = [];
    public List<Present> PresentListLog { get; private set; } = [];
    public List<int> RequestedFilterList { get; private set; } = [];
    public OrderType RequestedOrder { get; private set; }

    public static MenuPresentManager GetInstance() => new();

    /// <summary>No further page waits.</summary>
    public bool HasWholeList => m_flag_finished;

    public Present? GetPresent(long present_id) => PresentList.Find(present => present.userPresentId == present_id);

    /// <summary>
    /// Without a scene nothing can be sent, so that counts as busy too.
    /// </summary>
    private bool IsBusy => m_requests.IsBusy || SceneObject == null;

    /// <summary>
    /// An answer without a list gives an empty FilterList, not null, so it still counts as having
    /// come.
    /// </summary>
    public void RequestFilterList(Action<bool>? on_recieved) =>
        m_requests.Ask(SceneObject, Api.PresentFilterList, new(), on_recieved, answer => FilterList = [.. answer.filterList ?? []]);

    /// <param name="filter_id_list">Null = as before. Another selection begins anew.</param>
    public void RequestPresentList(List<int>? filter_id_list, OrderType order, bool flag_reset, Action<bool>? on_recieved)
    {
        filter_id_list ??= RequestedFilterList;
        // The comparison heeds the order of the ids: [1, 2] after [2, 1] starts anew.
        bool is_reload = flag_reset || order != RequestedOrder || !filter_id_list.SequenceEqual(RequestedFilterList);
        if (IsBusy || !is_reload && m_flag_finished)
        {
            on_recieved.SafeInvoke(false);
            return;
        }
        // A copy, so that a caller who changes its list later doesn't change the recorded
        // selection.
        List<int> wanted = [.. filter_id_list];
        // Pages count from 0. With a limit of 20, 40 held presents ask for page 2. If 3 were taken
        // out, 37 / 20 = 1 asks for page 1 again, and Append sorts out what comes twice. A limit
        // below 1 would divide by zero, so it gives page 0.
        int page = is_reload || m_response_present_num < 1 ? 0 : PresentList.Count / m_response_present_num;
        m_requests.Send(
            SceneObject,
            Api.PresentPresentList,
            new()
            {
                filterIds = wanted,
                page = page,
                sort = order == OrderType.Ascending ? OLDEST_FIRST : NEWEST_FIRST,
            },
            answer =>
            {
                // A failed call leaves list, selection and page size as they were.
                if (answer is not null)
                {
                    List<Present> received = answer.presentList ?? [];
                    m_response_present_num = answer.getLimit;
                    // A page that isn't full is the last. If the last page happens to be full, one
                    // more call brings an empty one and ends it.
                    m_flag_finished = received.Count == 0 || received.Count != answer.getLimit;
                    if (is_reload)
                    {
                        PresentList = [.. received];
                        RequestedFilterList = wanted;
                        RequestedOrder = order;
                    }
                    else
                        Append(PresentList, received);
                }
                on_recieved.SafeInvoke(answer is not null);
            }
        );
    }

    /// <summary>Pages move while presents are taken out: what comes twice is kept once.</summary>
    internal static void Append(List<Present> held, List<Present> page)
    {
        // Finds where the new page begins to repeat the held list, by the first of its presents
        // that is already held. Held A B C D and page C D E give 2: C and D are dropped, and the
        // page adds C D E. Without a match the -1 lets the page simply follow.
        int overlap = page.Select(present => held.FindIndex(one => one.userPresentId == present.userPresentId))
            .FirstOrDefault(static at => at >= 0, -1);
        if (overlap >= 0)
            held.RemoveRange(overlap, held.Count - overlap);
        held.AddRange(page);
    }

    public void RequestPresentReceived(List<long>? present_id_list, Action<List<Present>?>? on_recieved)
    {
        if (IsBusy || present_id_list is null)
            on_recieved.SafeInvoke(null);
        else
            m_requests.Send(SceneObject, Api.PresentReceived, new() { userPresentIdList = present_id_list }, answer =>
            {
                // Null means the call failed; an empty list means the server took none of them.
                // Ids are turned into presents while these are still in PresentList, and unknown
                // ids drop out.
                List<Present>? taken = answer is null
                    ? null
                    : [.. (answer.receivedPresentIdList ?? []).Select(GetPresent).OfType<Present>()];
                taken?.ForEach(present => PresentList.Remove(present));
                on_recieved.SafeInvoke(taken);
            });
    }

    /// <summary>All of the selection. Answers with what was taken, and how many had to stay.</summary>
    public void RequestPresentReceivedAll(Action<List<Present>?, int>? on_recieved)
    {
        if (IsBusy)
            on_recieved.SafeInvoke(null, 0);
        else
            m_requests.Send(SceneObject, Api.PresentReceivedAll, new() { filterIds = RequestedFilterList }, answer =>
            {
                if (answer is null)
                {
                    on_recieved.SafeInvoke(null, 0);
                    return;
                }
                List<Present> taken = [.. answer.presentList ?? []];
                // Removed here as well, so that the list is right even if the reload below fails.
                PresentList.RemoveAll(held => taken.Exists(present => present.userPresentId == held.userPresentId));
                // The reload's outcome is ignored, since the presents are taken either way. With
                // 10 in the selection and 7 received, the caller hears that 3 stayed.
                RequestPresentList(RequestedFilterList, RequestedOrder, flag_reset: true, _ =>
                    on_recieved.SafeInvoke(taken, answer.presentCount - answer.receivedCount)
                );
            });
    }

    public void RequestPresentReceivedLog(bool flag_reset, Action<bool>? on_recieved)
    {
        if (IsBusy || !flag_reset && m_flag_finished_log)
        {
            on_recieved?.Invoke(false);
            return;
        }
        // Emptied before the call: a reset that fails leaves an empty log that starts at page 0.
        if (flag_reset)
        {
            PresentListLog = [];
            m_page_log = 0;
            m_flag_finished_log = false;
        }
        // Asks for the kinds in FilterList, whatever the player has chosen for the box.
        m_requests.Send(
            SceneObject,
            Api.PresentReceivedLog,
            new()
            {
                filterIds = [.. (FilterList ?? []).Select(static filter => filter.filterId)],
                sort = NEWEST_FIRST,
                page = m_page_log,
            },
            answer =>
            {
                if (answer is not null)
                {
                    List<Present> received = answer.presentList ?? [];
                    // Moves on only after an answer, so a failed page is asked for again.
                    m_page_log++;
                    // Measured against the page size of the present list.
                    m_flag_finished_log = received.Count == 0 || received.Count != m_response_present_num;
                    PresentListLog.AddRange(received);
                }
                on_recieved?.Invoke(answer is not null);
            }
        );
    }
}
