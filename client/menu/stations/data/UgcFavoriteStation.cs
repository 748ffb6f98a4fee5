/*
 * Keeps the numbers of the favourite places and of the home place, and turns them into stations
 * through the stock of place documents. Each answer brings both lists, and onSynchronized asks the
 * stock for the documents, which come later; IsSynchronizing stays true until they are there.
 * RowAt gives null for a place without a document or a station, and StationRows passes over it.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The player's favourite stations, and the one that is home.</summary>
public sealed class UgcFavoriteStation
    : UserDataBaseImpl<ApiTavrinRequest, ApiTavrinResponseUgcStationFavoriteList>,
        UgcStationListData,
        IStationRows
{
    private const int MAX_COUNT = 100;

    [SceneData]
    private UgcStationSymbolDataStock m_symbol_data_stock = null!;
    private List<int> m_symbol_id_favorite_list = [],
        m_symbol_id_home_list = [];

    protected override Command<ApiTavrinRequest, ApiTavrinResponseUgcStationFavoriteList> Command => Api.UgcStationFavoriteList;

    protected override void onSynchronized()
    {
        // Taken over by reference, not copied: what Note changes is changed in the answer's own
        // lists.
        m_symbol_id_favorite_list = Body.favoriteSymbolIdList;
        m_symbol_id_home_list = Body.regularSymbolIdList;
        m_symbol_id_favorite_list.ForEach(m_symbol_data_stock.Request);
        m_symbol_id_home_list.ForEach(m_symbol_data_stock.Request);
    }

    /// <summary>The server has agreed to it: so it stands, even if the list can't be read again.</summary>
    public void Note(int symbol_id, bool is_favorite)
    {
        // Removed first, so that a place noted twice stands there once, at the end: 3, 5, 8 with 5
        // noted again becomes 3, 8, 5.
        m_symbol_id_favorite_list.Remove(symbol_id);
        // A place that is no favourite any more can't stay home either, so the other branch takes
        // it from that list too.
        if (is_favorite)
        {
            m_symbol_id_favorite_list.Add(symbol_id);
            m_symbol_data_stock.Request(symbol_id);
        }
        else
            m_symbol_id_home_list.Remove(symbol_id);
    }

    /// <summary>Until the places' documents are there as well.</summary>
    public override bool IsSynchronizing() =>
        base.IsSynchronizing()
        || m_symbol_id_favorite_list.Exists(m_symbol_data_stock.IsSynchronizingSymbolId)
        || m_symbol_id_home_list.Exists(m_symbol_data_stock.IsSynchronizingSymbolId);

    public bool IsEnableSynchronizeMore() => false;

    public void SynchronizeMore() { }

    public int GetMaxInfoCount() => MAX_COUNT;

    /// <summary>
    /// Counts occupied places, while CurrentRequestedCount counts the documents that have arrived:
    /// of 5 favourites with 4 documents, one of them free, it gives 3 against 4.
    /// </summary>
    public int CurrentInfoCount => EnumerateCurrentContent().Count();
    public int CurrentRequestedCount => m_symbol_id_favorite_list.Count(id => m_symbol_data_stock.TryGet(id, out _));
    /// <summary>
    /// The index counts rows, not places, and each call walks from the start; past the end it gives
    /// null.
    /// </summary>
    public UgcS3Symbol? this[int index] => EnumerateCurrentContent().At(index);

    public StationRows EnumerateCurrentContent() => new(this);

    public int PlaceCount => m_symbol_id_favorite_list.Count;

    public UgcS3Symbol? RowAt(int place) => RowOf(m_symbol_id_favorite_list[place]);

    public UgcS3Symbol? HomeStation => m_symbol_id_home_list.Count > 0 ? RowOf(m_symbol_id_home_list[0]) : null;

    private UgcS3Symbol? RowOf(int symbol_id) =>
        m_symbol_data_stock.TryGet(symbol_id, out UgcS3Symbol? found) && StationRows.IsOccupied(found) ? found : null;

    public bool ContainsFavorate(long station_id) => Contains(m_symbol_id_favorite_list, station_id);

    public bool ContainsFavorate(int symbol_id) => symbol_id > 0 && m_symbol_id_favorite_list.Contains(symbol_id);

    public bool ContainsHome(long station_id) => Contains(m_symbol_id_home_list, station_id);

    /// <summary>
    /// The lists hold place numbers, so a station is found by its document; before that has
    /// arrived, the answer is false.
    /// </summary>
    private bool Contains(List<int> symbols, long station_id) =>
        station_id > 0 && symbols.Exists(id => m_symbol_data_stock.TryGet(id, out UgcS3Symbol? found) && found.stationId == station_id);

    public bool IsSynchronizingSymbolId(int symbol_id) =>
        m_symbol_id_favorite_list.Contains(symbol_id) && m_symbol_data_stock.IsSynchronizingSymbolId(symbol_id);

    public override void Reset()
    {
        base.Reset();
        // New lists, because clearing the old ones would empty those of the answer.
        m_symbol_id_favorite_list = [];
        m_symbol_id_home_list = [];
    }
}
