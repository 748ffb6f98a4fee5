/*
 * Decides which places the map shows and gets their data. After Setup, UpdateSymbol takes the rows
 * near a location, has the SymbolObjectController drop marks that no longer belong, and sends each
 * row through requestBuildSymbol: a cached place goes to its mark, another to the
 * SymbolRequestController, whose answer comes back by onReceiveData into the cache and from there
 * to the mark. Lists of places for other callers share that cache and that queue, and
 * m_request_only tells their answers apart. After Teardown the map isn't updated until Setup has
 * run again.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.MapObject;

/// <summary>Between the places that belong on the screen and the marks that show them: knows what stands where.</summary>
public sealed class SymbolManager
{
    private const int kCacheTime = 600;

    public sealed class SymbolProperty
    {
        public required EntityCollection EntityCollection { get; init; }

        /// <summary>Without it there are no pictures.</summary>
        public SymbolIconCatalog? IconCatalog { get; init; }

        /// <summary>The place that was tapped, and all others on the screen.</summary>
        public Action<List<SymbolData>>? OnArroundSymbols { get; init; }
        public Action<List<SymbolData>>? OnEmptySymbols { get; init; }

        /// <summary>Nobody knows now which places are free.</summary>
        public Action? OnEmptySymbolsFailed { get; init; }

        /// <summary>A mark is missing on the screen, because its place couldn't be looked up.</summary>
        public Action? OnSymbolFailed { get; init; }
    }

    private SymbolRequestController? m_request_controller;
    private SymbolObjectController? m_symbol_object_controller;
    private SymbolDataCache m_data_cache = new(kCacheTime);
    private SymbolProperty? m_symbol_property;

    /// <summary>Somebody wants to know about these; the map doesn't show them for that.</summary>
    private readonly List<int> m_request_only = new(Const.CollectMaxCount);

    public bool IsFetching => m_request_controller is { IsFetching: true };

    /// <summary>
    /// True without a controller too, so before Setup and after Teardown; otherwise only when the
    /// last request for the free places failed.
    /// </summary>
    public bool IsErrorOnReady => m_request_controller is not { IsError: false };

    public void Setup(MapProperty map_property, SymbolProperty symbol_property)
    {
        m_symbol_property = symbol_property;
        m_request_controller = new SymbolRequestController(map_property, onReceiveData, onReceivedEmptyList);
        m_symbol_object_controller = new SymbolObjectController(map_property, onSelectedSymbol);
        m_symbol_object_controller.InitialReserve();
        m_data_cache = new SymbolDataCache(kCacheTime);
    }

    public void Teardown()
    {
        // The requests go first, so that no answer comes in while the cache and the marks are
        // being cleared.
        m_request_controller?.Dispose();
        m_data_cache.Clear();
        m_symbol_object_controller?.Release();
        m_symbol_property?.EntityCollection.Dispose();
        m_request_controller = null;
        m_symbol_object_controller = null;
        m_symbol_property = null;
    }

    public void UpdateSymbol(Vector2d location, float zoom)
    {
        // The property and both controllers are set and cleared together, so past this check the
        // controllers aren't null either.
        if (m_symbol_property is not { } property)
            return;
        List<UgcSymbolMaster> valid = property.EntityCollection.NearestNeighbors(location, zoom);
        m_data_cache.Optimize();
        m_symbol_object_controller!.CheckValidSymbols(valid);
        valid.ForEach(requestBuildSymbol);
    }

    private void requestBuildSymbol(UgcSymbolMaster symbol)
    {
        // Get drops an expired place, so it is fetched anew; a mark already on the map keeps its
        // old data until the answer comes.
        if (m_data_cache.Get(symbol.symbolId, out SymbolData? known))
            m_symbol_object_controller!.UpdateSymbolProperty(known);
        else
            m_request_controller!.Request(symbol);
    }

    private void onReceiveData(UgcSymbolMaster symbol, UgcS3Symbol? document)
    {
        // The number is taken out for a failed answer too, or a later answer meant for the map
        // would be taken for one that isn't to be shown.
        bool is_request_only = m_request_only.Remove(symbol.symbolId);
        if (document is null)
        {
            m_data_cache.Unregister(symbol.symbolId); // the next look around asks again
            if (!is_request_only)
                m_symbol_property?.OnSymbolFailed?.Invoke();
            return;
        }
        // A list given out by requestSymbolList holds this very object, so it is filled in place,
        // expired or not, as long as the cache still has it.
        SymbolData data = m_data_cache.GetIgnoreCacheTime(symbol.symbolId) ?? new SymbolData(symbol.symbolId);
        m_data_cache.Register(data);
        data.SetSymbolEntityData(symbol).SetS3SymbolData(document, m_symbol_property?.IconCatalog);
        // Register leaves the time of a known entry alone, so it is set here. The changed
        // CacheTime is also how SymbolObject.SetProperty notices a new document in the same
        // object.
        m_data_cache.ResetCacheTime(data);
        if (!is_request_only)
            requestBuildSymbol(symbol);
    }

    public List<SymbolData>? RequestSymbolList(List<int> symbol_ids) =>
        GeoCodeUtility.GetSymbolList(symbol_ids, out List<UgcSymbolMaster>? rows) ? requestSymbolList(rows!) : null;

    public List<SymbolData> RequestOfficialSymbolList(Vector2d location) =>
        requestSymbolList(m_symbol_property?.EntityCollection.NearestNeighborsOnlyOfficial(location) ?? []);

    /// <summary>
    /// Answers at once: a place not yet fetched is in the list with its row but no document, and
    /// onReceiveData fills it later. It is cached right away, so a row that comes twice in rows is
    /// asked for once.
    /// </summary>
    private List<SymbolData> requestSymbolList(List<UgcSymbolMaster> rows)
    {
        List<SymbolData> answer = [];
        List<UgcSymbolMaster> missing = [];
        foreach (UgcSymbolMaster row in rows)
        {
            if (!m_data_cache.Get(row.symbolId, out SymbolData? data))
            {
                m_request_only.Add(row.symbolId);
                data = new SymbolData(row.symbolId).SetSymbolEntityData(row);
                m_data_cache.Register(data);
                missing.Add(row);
            }
            answer.Add(data!);
        }
        m_request_controller?.Requests(missing);
        return answer;
    }

    public void RequestEmptySymbolList() => m_request_controller?.RequestEmptySymbols();

    /// <summary>The free places around here, then some from anywhere.</summary>
    private void onReceivedEmptyList(List<int>? free)
    {
        if (m_symbol_property is not { } property)
            return;
        if (free is null)
        {
            property.OnEmptySymbolsFailed?.Invoke();
            return;
        }
        // A copy, since numbers are taken out of it below, while the request controller gives out
        // its own list again to later calls.
        List<int> left = [.. free];
        // Remove both tests and takes out: a free place near here is chosen and leaves the list,
        // so the random ones below can't repeat it. With 3 found and a limit of 20, up to 17 more
        // would be drawn.
        List<UgcSymbolMaster> chosen = property.EntityCollection.LastResult.FindAll(symbol => left.Remove(symbol.symbolId));
        if (chosen.Count < Const.CollectMaxCount && left.Count > 0)
        {
            left.Shuffle();
            if (GeoCodeUtility.GetSymbolList([.. left.Take(Const.CollectMaxCount - chosen.Count)], out List<UgcSymbolMaster>? others))
                chosen.AddRange(others!);
        }
        property.OnEmptySymbols?.Invoke(
            chosen.ConvertAll(symbol =>
            {
                if (m_data_cache.Get(symbol.symbolId, out SymbolData? known))
                    return known!;
                SymbolData data = new SymbolData(symbol.symbolId)
                    .SetSymbolEntityData(symbol)
                    .SetS3SymbolData(SymbolRequestController.CreateEmptySymbol(symbol), property.IconCatalog);
                // The empty document is cached like a fetched one, so until it expires the map
                // shows the place without a request.
                m_data_cache.Register(data);
                return data;
            })
        );
    }

    private void onSelectedSymbol(SymbolData tapped)
    {
        List<SymbolData> shown = [];
        CollectVisibleSymbolData(shown);
        shown.Remove(tapped);
        shown.Insert(0, tapped);
        m_symbol_property?.OnArroundSymbols?.Invoke(shown);
    }

    public void UpdateSymbolTransform() => m_symbol_object_controller?.UpdateObject();

    public void SetVisibleOfficialSymbol(bool is_visible) => m_symbol_property?.EntityCollection.SetValidOfficialLayer(is_visible);

    /// <summary>
    /// Only sets the flag: marks already shown go at the next UpdateSymbol. Places still without a
    /// document count as empty here.
    /// </summary>
    public void SetVisibleEmptySymbol(bool is_visible)
    {
        if (m_symbol_object_controller is not null)
            m_symbol_object_controller.IsVisibleEmptySymbol = is_visible;
    }

    public RectTransform? GetSymbolObjectTransform(int symbol_id) => m_symbol_object_controller?.GetSymbolObject(symbol_id)?.RectTransform;

    public UgcSymbolMaster? GetNearestSymbol() => m_symbol_property?.EntityCollection.NearestSymbol;

    public SymbolData? GetCachedSymbolDataDirect(int symbol_id) => m_data_cache.Get(symbol_id, out SymbolData? data) ? data : null;

    public void CollectVisibleSymbolData(List<SymbolData> result) => m_symbol_object_controller?.CollectVisibleSymbolData(result);
}
