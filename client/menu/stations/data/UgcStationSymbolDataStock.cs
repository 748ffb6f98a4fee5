/*
 * Fetches the documents of places by symbol id and keeps them for lists that know only the ids.
 * Request, often through TryGet, puts an id in the queue, and a single coroutine, Fetch, sends the
 * queue in portions, stores the results and ends when nothing is left. Callers ask TryGet again
 * until the document is there.
 */
using System.Collections;
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Documents of places for the menus. Those of the rows in sight are fetched together; each serves until somebody asks for fresh
/// ones. One that doesn't come is asked for twice, and again when a list is opened the next time.</summary>
public sealed class UgcStationSymbolDataStock : UserDataBase
{
    private const long CACHE_TIME = 600;
    private const int AT_ONCE = 10;
    private readonly Dictionary<int, (long Time, UgcS3Symbol Document)> m_symbol_data = [];
    private readonly Queue<int> m_request_queue_symbol_id = new();
    /// <summary>
    /// Ids that failed at least once since the last DiscardExpiredData or Reset.
    /// </summary>
    private readonly HashSet<int> m_lost = [];
    private readonly Dictionary<int, SymbolRequest> m_current_symbol_requests = [];
    private IEnumerator? m_routine;

    /// <summary>What was fetched longer than its time before this moment is out of date.</summary>
    private long m_symbol_data_cache_expired_if_cached_before;
    private ServerMapProperty? m_map_property;

    /// <summary>
    /// Measured against the last DiscardExpiredData, not the clock: a document from 1000 serves
    /// after a call at 1600, but not after one at 1601. Before the first call the moment is 0.
    /// </summary>
    private bool IsValid(long time) => time + CACHE_TIME >= m_symbol_data_cache_expired_if_cached_before;

    public bool TryGet(int symbol_id, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out UgcS3Symbol? document)
    {
        document = null;
        // A missing or outdated document is queued by the question itself. Ids in m_lost are left
        // out, or repeated calls would keep asking for them.
        if (m_symbol_data.TryGetValue(symbol_id, out (long Time, UgcS3Symbol Document) entry) && IsValid(entry.Time))
            document = entry.Document;
        else if (!m_lost.Contains(symbol_id))
            Request(symbol_id);
        return document is not null;
    }

    public void Request(int symbol_id)
    {
        if (
            m_symbol_data.TryGetValue(symbol_id, out (long Time, UgcS3Symbol Document) entry) && IsValid(entry.Time)
            || IsSynchronizingSymbolId(symbol_id)
        )
            return;
        m_request_queue_symbol_id.Enqueue(symbol_id);
        // A running coroutine picks up the new id by itself.
        m_routine ??= CoroutineHelper.StartStaticCoroutineLight(Fetch());
    }

    private IEnumerator Fetch()
    {
        yield return null;
        while (IsSynchronizing())
        {
            // An array, because the loop removes from the dictionary. Results are taken before
            // sending, so freed slots are filled in the same step.
            foreach ((int symbol_id, SymbolRequest done) in m_current_symbol_requests.Where(static sent => sent.Value.IsDone).ToArray())
            {
                // After a first failure Add returns true and the id is queued again; after a
                // second it returns false and the id is dropped.
                if (done.TakeResult(out UgcS3Symbol? document))
                    m_symbol_data[document!.symbolId] = (TimeUtility.GetNowUnixTime(), document);
                else if (m_lost.Add(symbol_id))
                    m_request_queue_symbol_id.Enqueue(symbol_id);
                done.Dispose();
                m_current_symbol_requests.Remove(symbol_id);
            }
            // Of 25 ids 10 go out first; when 3 are done, 3 more follow.
            while (m_current_symbol_requests.Count < AT_ONCE && m_request_queue_symbol_id.TryDequeue(out int next))
                (m_current_symbol_requests[next] = new SymbolRequest(m_map_property ??= new ServerMapProperty())).Request(next);
            yield return null;
        }
        // No yield lies between the loop's last test and this line, so no Request can slip in and
        // rely on a coroutine that is ending.
        m_routine = null;
    }

    public bool IsSynchronizingSymbolId(int symbol_id) =>
        m_current_symbol_requests.ContainsKey(symbol_id) || m_request_queue_symbol_id.Contains(symbol_id);

    public void DiscardExpiredData()
    {
        m_symbol_data_cache_expired_if_cached_before = TimeUtility.GetNowUnixTime();
        m_lost.Clear();
    }

    public void Discard(int symbol_id) => m_symbol_data.Remove(symbol_id);

    public override bool IsSynchronizing() => m_request_queue_symbol_id.Count > 0 || m_current_symbol_requests.Count > 0;

    public override bool IsSynchronized() => m_symbol_data.Count > 0;

    public override void Reset()
    {
        m_symbol_data.Clear();
        m_request_queue_symbol_id.Clear();
        m_lost.Clear();
        foreach (SymbolRequest request in m_current_symbol_requests.Values)
            request.Dispose();
        // The coroutine isn't stopped: at its next step it finds nothing left and ends, or serves
        // what was queued since.
        m_current_symbol_requests.Clear();
        m_symbol_data_cache_expired_if_cached_before = 0;
        m_map_property = null; // the address may be another one next time
    }

    public override void Synchronize() { }

    public override void SetDirty() { }

    public override long GetLastSyncDate() => 0;

    public override bool IsDirty() => false;

    public override bool NeedsSynchronize() => false;

    public override bool IsSynchronizeError() => false;
}
