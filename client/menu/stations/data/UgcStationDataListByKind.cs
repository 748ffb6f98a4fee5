/*
 * Lists the stations of one category, page by page. AskFor requests a page of place numbers and
 * Read takes it from the finished call, both for the paged base class. RowAt then lets a place
 * through only if it passes the category's ListFilter and the general UgcStationFilter. The sealed
 * classes at the end add no code: they fix the category's number and its filter.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Stations of one category; each category has its own list.</summary>
public abstract class UgcStationDataListByKind(int kind, UgcStationDataListByKind.ListFilter filter) : UgcStationPagedList
{
    /// <summary>What doesn't belong into a category.</summary>
    public sealed class ListFilter
    {
        public bool ExcludeOfficialStation { get; init; }
        public bool ExcludeTotalRunCountZero { get; init; }
        public bool ExcludeTournamentEvent { get; init; }
        private readonly Dictionary<int, UgcSymbolMaster?> m_master_data_symbol_cache = [];

        /// <summary>
        /// One rule that is switched on and applies is enough to reject. The double negation in the
        /// first also rejects a place without master data, since null doesn't match the inner
        /// pattern.
        /// </summary>
        public bool IsFilterRejected(int symbol_id, UgcS3Symbol document) =>
            ExcludeOfficialStation && SymbolOf(symbol_id) is not { symbolType: not Ugc.SYMBOL_TYPE_OFFICIAL }
            || ExcludeTotalRunCountZero && document.playCount == 0
            || ExcludeTournamentEvent
                && document.eventPlanType is Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT or Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT;

        private UgcSymbolMaster? SymbolOf(int symbol_id)
        {
            // A miss is kept as null as well, so the master data are asked once for each place
            // until Clear.
            if (m_master_data_symbol_cache.TryGetValue(symbol_id, out UgcSymbolMaster? known))
                return known;
            return m_master_data_symbol_cache[symbol_id] = MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id);
        }

        public void Clear() => m_master_data_symbol_cache.Clear();
    }

    public int Kind => kind;

    protected override HTTPConnection AskFor(int offset, int limit) =>
        HTTPQueue.Enqueue(
            Api.UgcStationListKind,
            new()
            {
                kind = kind,
                offset = offset,
                limit = limit,
            }
        );

    /// <summary>
    /// The offset comes from the request, which tells where the page belongs. If the types don't
    /// fit, the result is offset 0 and no places.
    /// </summary>
    protected override (int, List<int>) Read(HTTPConnection connection) =>
        (
            (connection.Request as ApiTavrinRequestUgcStationListByKind)?.offset ?? 0,
            (connection.Response as ApiTavrinResponseUgcStationListByKind)?.symbolIdList ?? []
        );

    protected override bool IsComplete => CurrentRequestedCount == m_symbol_id_list.Count;

    /// <summary>
    /// A rejected place gives null but keeps its number, so rows can be fewer than places: 20
    /// places with 3 rejected make at most 17 rows.
    /// </summary>
    public override UgcS3Symbol? RowAt(int place) =>
        base.RowAt(place) is { } row && !filter.IsFilterRejected(m_symbol_id_list[place], row) && UgcStationFilter.CheckFilter(row)
            ? row
            : null;

    public override void Reset()
    {
        base.Reset();
        filter.Clear();
    }
}

public sealed class UgcStationDataListNew() : UgcStationDataListByKind(1, new ListFilter { ExcludeOfficialStation = true });

/// <summary>
/// Unlike the list of kind 1, this one leaves out stations whose playCount is 0.
/// </summary>
public sealed class UgcStationDataListPopular()
    : UgcStationDataListByKind(2, new ListFilter { ExcludeOfficialStation = true, ExcludeTotalRunCountZero = true });

public sealed class UgcStationDataListSurge()
    : UgcStationDataListByKind(3, new ListFilter { ExcludeOfficialStation = true, ExcludeTotalRunCountZero = true });

/// <summary>
/// With no rule switched on, the category rejects nothing and official stations pass;
/// UgcStationFilter still applies.
/// </summary>
public sealed class UgcStationDataListOfficial() : UgcStationDataListByKind(4, new ListFilter());

public sealed class UgcStationDataListNewEvent() : UgcStationDataListByKind(5, new ListFilter());
