/*
 * Loads the documents of places and the list of free ones, in two coroutines that don't wait for
 * each other. Request puts a row into m_request_pool and starts Fetch unless it runs; Fetch moves
 * rows into the slots of m_request_list, hands finished answers to m_on_finished_symbol and ends
 * when pool and slots are empty. RequestEmptySymbols reports the list it has while that is fresh
 * and otherwise runs FetchList; both ways end in Report, which calls m_on_finished_empty_list.
 * Dispose stops both coroutines.
 */
using System.Collections;
using System.Text;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.MapObject;

/// <summary>Fetches documents for the map, four at a time, and the list of free places.</summary>
public sealed class SymbolRequestController : Disposable
{
    private const int kRequestCount = 4,
        kCacheTime = 120;
    private readonly Queue<UgcSymbolMaster> m_request_pool = new(32);
    private readonly (WebRequest? RequestObject, UgcSymbolMaster? Entity)[] m_request_list = new (WebRequest?, UgcSymbolMaster?)[
        kRequestCount
    ];
    private readonly Action<UgcSymbolMaster, UgcS3Symbol?> m_on_finished_symbol;
    private readonly Action<List<int>?> m_on_finished_empty_list;
    private readonly string m_base_url;
    private IEnumerator? m_fetching,
        m_fetching_list;
    private WebRequest? m_list_request;
    /// <summary>
    /// Moves on only after a success, so after a failure the next call fetches again.
    /// </summary>
    private long m_valid_time;

    public SymbolRequestController(
        MapProperty map_property,
        Action<UgcSymbolMaster, UgcS3Symbol?> on_finished_symbol,
        Action<List<int>?> on_finished_empty_list
    ) =>
        (m_base_url, m_on_finished_symbol, m_on_finished_empty_list) = (
            map_property.ServerProperty?.BaseUrl ?? "",
            on_finished_symbol,
            on_finished_empty_list
        );

    /// <summary>
    /// Speaks of the list of free places alone; a document that failed is told by a null in its
    /// callback.
    /// </summary>
    public bool IsError { get; private set; }

    public bool IsFetching => m_fetching is not null;

    /// <summary>Ascending; none while they are being fetched, and after a failure.</summary>
    public List<int>? EmptySymbolList { get; private set; }

    public static UgcS3Symbol CreateEmptySymbol(UgcSymbolMaster symbol_master) => SymbolRequest.CreateEmpty(symbol_master.symbolId);

    public void Requests(List<UgcSymbolMaster> symbol_list) => symbol_list.ForEach(Request);

    public void Request(UgcSymbolMaster symbol_entity)
    {
        int id = symbol_entity.symbolId;
        // A number that is waiting or under way isn't taken a second time, and numbers below 1 are
        // ignored.
        if (
            id < 1
            || m_request_pool.Any(waiting => waiting.symbolId == id)
            || Array.Exists(m_request_list, slot => slot.Entity?.symbolId == id)
        )
            return;
        m_request_pool.Enqueue(symbol_entity);
        m_fetching ??= CoroutineHelper.StartStaticCoroutineLight(Fetch());
    }

    private IEnumerator Fetch()
    {
        do
        {
            for (int i = 0; i < kRequestCount; i++)
            {
                if (m_request_list[i] is { RequestObject: { IsDone: true } done, Entity: { } symbol })
                {
                    // The slot is freed before the callback, which may ask for the same place
                    // again, and Request would refuse that otherwise. It may also dispose the
                    // controller; Dispose then doesn't find this request, which is disposed of
                    // below.
                    m_request_list[i] = default;
                    m_on_finished_symbol(symbol, SymbolRequest.Read(done, symbol.symbolId));
                    done.Dispose();
                    if (IsDisposed)
                        yield break;
                }
                // A slot freed just now is filled in the same round. Of six places, four are sent
                // at once and the other two as slots come free.
                if (m_request_list[i].RequestObject is null && m_request_pool.TryDequeue(out UgcSymbolMaster? next))
                    m_request_list[i] = SymbolRequest.CreateWebRequest(m_base_url.Length == 0 ? "" : m_base_url + next.symbolId)?.Send()
                        is { } request
                        ? (request, next)
                        : default;
            }
            yield return null;
        } while (m_request_pool.Count > 0 || Array.Exists(m_request_list, static slot => slot.RequestObject is not null));
        m_fetching = null;
    }

    public void RequestEmptySymbols()
    {
        // The fetch under way reports to the same callback, so a second one isn't needed.
        if (m_fetching_list is not null)
            return;
        if (m_valid_time >= TimeUtility.GetNowUnixTime())
            Report(true);
        else
            m_fetching_list = CoroutineHelper.StartStaticCoroutineLight(FetchList());
    }

    private IEnumerator FetchList()
    {
        EmptySymbolList = null;
        // Without a request to wait for, this is the only yield. If it were gone and the helper
        // ran the first step at once, the end would be reached before m_fetching_list is assigned,
        // and the field would stay set.
        yield return null;
        m_list_request = SymbolRequest
            .CreateWebRequest(m_base_url.Length == 0 ? "" : m_base_url + UgcMap.EMPTY_SYMBOL_LIST_FILE_NAME)
            ?.Send();
        while (m_list_request is { IsDone: false })
            yield return null;
        bool is_received = m_list_request?.Outcome == WebOutcome.Success;
        if (is_received)
        {
            // {"0":7,"1":3} becomes 3, 7, and {} an empty list; a piece without a whole number
            // behind a colon is left out.
            EmptySymbolList = ReadList(Encoding.UTF8.GetString(m_list_request!.Answer));
            m_valid_time = TimeUtility.GetNowUnixTime() + kCacheTime;
        }
        m_list_request = null;
        // Cleared before Report, so that the callback can ask for the list anew.
        m_fetching_list = null;
        Report(is_received);
    }

    /// <summary>The numbers behind the colons of {"0":100101001,"1":...}.</summary>
    public static List<int> ReadList(string text) =>
        text.Length < 2
            ? []
            :
            [
                .. text[1..^1]
                    .Split(',')
                    .Select(static piece => piece.Split(':'))
                    .Where(static parts => parts.Length > 1 && int.TryParse(parts[1], out _))
                    .Select(static parts => int.Parse(parts[1]))
                    .Order(),
            ];

    private void Report(bool is_received)
    {
        // Set before the call, so that a callback that reads IsError sees this result.
        IsError = !is_received;
        m_on_finished_empty_list(EmptySymbolList);
    }

    /// <summary>
    /// What is still waiting or under way is given up, and neither callback hears of it.
    /// </summary>
    protected override void Dispose(bool is_disposing)
    {
        foreach ((WebRequest? request, _) in m_request_list)
            request?.Dispose();
        Array.Clear(m_request_list);
        m_request_pool.Clear();
        m_list_request?.Dispose();
        if (m_fetching is not null)
            CoroutineHelper.StopStaticCoroutineLight(m_fetching);
        if (m_fetching_list is not null)
            CoroutineHelper.StopStaticCoroutineLight(m_fetching_list);
        m_fetching = null;
        m_fetching_list = null;
        EmptySymbolList = null;
    }
}
