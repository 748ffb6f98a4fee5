/*
 * Lists stations from records kept on the device: places visited, and events noted. Synchronize
 * reads the places from the cache at once and requests their documents, which arrive later through
 * the shared document stock. RowAt then compares the station in the document with the remembered
 * one, and gives a row only if they are the same. A mismatch also changes the cache, so reading
 * rows has side effects.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Stations that this device remembers. A place where another station stands by now makes no row.</summary>
public abstract class UgcStationDeviceList : UserDataBase, UgcStationListData, IStationRows
{
    [SceneData]
    private UgcStationSymbolDataStock m_symbol_data_stock = null!;
    protected List<int> m_symbol_id_list = [];
    private bool m_is_synchronized,
        m_is_dirty;

    protected UgcStationSymbolDataStock Documents => m_symbol_data_stock;
    public IReadOnlyList<int> StationInfoList => m_symbol_id_list;
    public int CurrentInfoCount => EnumerateCurrentContent().Count();
    public UgcS3Symbol? this[int index] => EnumerateCurrentContent().At(index);

    public StationRows EnumerateCurrentContent() => new(this);

    public int PlaceCount => m_symbol_id_list.Count;
    public abstract UgcS3Symbol? RowAt(int place);
    protected abstract IEnumerable<int> ReadSymbols();

    public override void Synchronize()
    {
        // Distinct keeps the first of equal places, so 7, 3, 7 becomes 7, 3 and the order of
        // ReadSymbols holds.
        m_symbol_id_list = [.. ReadSymbols().Distinct()];
        m_symbol_id_list.ForEach(m_symbol_data_stock.Request);
        // True once the places are read, even if documents are still on their way; RowAt gives
        // null for those.
        m_is_synchronized = true;
        m_is_dirty = false;
    }

    public bool IsEnableSynchronizeMore() => false;

    public void SynchronizeMore() { }

    public int ErrorCode => 0;

    public override bool IsSynchronizing() => false;

    public override bool IsSynchronized() => m_is_synchronized;

    public override long GetLastSyncDate() => 0;

    public override bool IsDirty() => m_is_dirty;

    public override void SetDirty() => m_is_dirty = true;

    public override bool NeedsSynchronize() => !m_is_synchronized || m_is_dirty;

    public override bool IsSynchronizeError() => false;

    public override void Reset() => (m_symbol_id_list, m_is_synchronized, m_is_dirty) = ([], false, false);

    protected override void OnDisabled() => Reset();
}

/// <summary>Where the player was, the last place first.</summary>
public sealed class UgcStationDataListHistory : UgcStationDeviceList
{
    public CacheDataUgcVisitedStationHistory CachedHistory => CacheDataHolder.UgcVisitedStationHistory;

    public int GetMaxInfoCount() => CachedHistory.RECORD_COUNT_MAX;

    protected override IEnumerable<int> ReadSymbols() =>
        Enumerable.Range(0, CachedHistory.Count()).Select(i => CachedHistory.Get(i)!.symbol_id);

    public override UgcS3Symbol? RowAt(int place)
    {
        if (!Documents.TryGet(m_symbol_id_list[place], out UgcS3Symbol? found) || CachedHistory.Find(found.symbolId) is not { } visit)
            return null;
        if (visit.station_id == found.stationId)
            return found;
        // Only marked here, since removing the place from m_symbol_id_list would shift the ones
        // behind it while rows are being read by place.
        CachedHistory.SetExpired(found.symbolId);
        return null;
    }

    public void RemoveExpiredItem() => CachedHistory.RemoveExpiredItem(id => m_symbol_id_list.Remove(id));
}

/// <summary>Events that the player noted: those with results first, then by when the results come.</summary>
public sealed class UgcStationDataListNoticeEvent : UgcStationDeviceList
{
    public CacheDataUgcStationNoticeEvent CachedNoticeEvent => CacheDataHolder.UgcStationNoticeEvent;

    public int GetMaxInfoCount() => CacheDataUgcStationNoticeEvent.COUNT_MAX;

    protected override IEnumerable<int> ReadSymbols()
    {
        long now = TimeUtility.GetNowUnixTime();
        // Comes before Count is read, so that the indices below fit what is left in the cache.
        CachedNoticeEvent.RemoveEndedEvent(now);
        // At time 100, results due 120 to 200, 80 to 130 and 50 to 150 come out in the order 50,
        // 80, 120. Both bounds are strict: results that start at exactly 100 are still in the
        // second group.
        return Enumerable
            .Range(0, CachedNoticeEvent.Count())
            .Select(i => CachedNoticeEvent.Get(i)!)
            .OrderBy(note => note.start_result_date < now && now < note.end_result_date ? 0 : 1)
            .ThenBy(static note => note.start_result_date)
            .Select(static note => note.symbol_id);
    }

    /// <summary>Nobody hears of an event whose station has moved away.</summary>
    public override UgcS3Symbol? RowAt(int place)
    {
        if (!Documents.TryGet(m_symbol_id_list[place], out UgcS3Symbol? found) || CachedNoticeEvent.Find(found.symbolId) is not { } note)
            return null;
        if (note.station_id == found.stationId)
            return found;
        // The note leaves the cache, but its place stays in m_symbol_id_list, so other places keep
        // their index. Later calls find no note and give null.
        CachedNoticeEvent.RemoveWithSymbolId(found.symbolId);
        CachedNoticeEvent.Save();
        return null;
    }
}
