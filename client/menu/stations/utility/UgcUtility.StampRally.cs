/*
 * Checks stations, courses and machines against the conditions of the stamp rally. A list of
 * conditions is met when each one is, and IsMet decides a single one by counting matches and
 * comparing the count with the quantity asked for. IsStampRallyStation puts it together for a
 * symbol: a stamp must be left to win, and then either the symbol's own period or the rally's
 * period and conditions must fit.
 */
using Tavrin.Client.MapObject;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.UgcStampRally;

namespace Tavrin.Client.Menu;

// Does a station, its course or a machine count for the stamp rally?
public static partial class UgcUtility
{
    private const char STAMPRALLY_WHERE_VALUE_SPLITTER = ',';

    /// <summary>
    /// Callers fill in what they know. A list left null makes a condition that counts it fail.
    /// </summary>
    public record struct StampRallyContext
    {
        public List<CourseSection>? CourseSection { get; init; }
        public int PrefectureCode { get; init; }
        public int SymbolType { get; init; }
        /// <summary>
        /// The parts are known by instance id, and IsMet looks up their item ids among the parts
        /// the player owns.
        /// </summary>
        public List<PartsPresetData>? MachineSetting { get; init; }
    }

    /// <summary>
    /// Conditions are joined by "and"; no list, or an empty one, is met by anything.
    /// </summary>
    public static bool IsMetUgcStampRallyCondition(List<StampWhere>? where, StampRallyContext context) =>
        where?.TrueForAll(one => IsMet(one, context, is_machine_asked: true)) ?? true;

    public static bool IsMetUgcStampRallyCourse(List<StampWhere>? where, StampRallyContext context) =>
        where?.TrueForAll(one => IsMet(one, context, is_machine_asked: false)) ?? true;

    /// <summary>Only what is said about prefectures counts here.</summary>
    public static bool IsMetUgcStampRallyAdFlagCondition(List<StampWhere>? where, int prefecture) =>
        where?.TrueForAll(one =>
            one.whereType != UGC_STAMP_RALLY_WHERE_TYPE_PREFECTURE
            || IsMet(one, new StampRallyContext { PrefectureCode = prefecture }, is_machine_asked: false)
        )
        ?? true;

    private static bool IsMet(StampWhere where, StampRallyContext context, bool is_machine_asked)
    {
        // A set, so an id written twice in a condition doesn't count a match twice. "3,x,5" gives
        // 3, 0 and 5.
        HashSet<int> values = ValuesOf(where);
        // Sections and parts are counted one by one: a course with sections 5, 5 and 7 has a count
        // of 2 for "5,9". A prefecture or symbol gives 1 at most, so a greater quantity can't be
        // met. A part missing from the player's list isn't counted.
        int? count = where.whereType switch
        {
            UGC_STAMP_RALLY_WHERE_TYPE_SECTION => context.CourseSection?.Count(section => values.Contains(section.itemId)),
            UGC_STAMP_RALLY_WHERE_TYPE_PREFECTURE => values.Contains(context.PrefectureCode) ? 1 : 0,
            UGC_STAMP_RALLY_WHERE_TYPE_SYMBOL => values.Contains(context.SymbolType) ? 1 : 0,
            UGC_STAMP_RALLY_WHERE_TYPE_MACHINE_SETTING when is_machine_asked => context.MachineSetting?.Count(part =>
                UserDataHolder.ItemListParts.GetItemDataByInstanceID(part.instanceItemId) is { } owned && values.Contains(owned.itemId)
            ),
            _ => 0,
        };
        // Null means the context had no list, and fails even for a quantity of 0, which an empty
        // list would meet.
        return count is not null && count >= where.quantity;
    }

    /// <summary>What is no number counts as 0.</summary>
    internal static HashSet<int> ValuesOf(StampWhere where) =>
        [.. where.values.Split(STAMPRALLY_WHERE_VALUE_SPLITTER).Select(static piece => int.TryParse(piece, out int value) ? value : 0)];

    /// <summary>The sections that a course needs, and how many of each group.</summary>
    public static IEnumerable<(int id, int quantity)> EnumerateUgcStampRallyNeedsSections(List<StampWhere>? where)
    {
        // Runs only as the caller enumerates, and starts over with each enumeration.
        foreach (StampWhere one in where ?? [])
        {
            if (one.whereType != UGC_STAMP_RALLY_WHERE_TYPE_SECTION)
                continue;
            // The quantity is for the whole group, though it comes with each id: "4,6" with
            // quantity 2 gives (4, 2) and (6, 2), and one section of each is enough for IsMet.
            // Adding them up would ask for too many. Pieces that are no number are left out here,
            // not read as 0.
            foreach (string piece in one.values.Split(STAMPRALLY_WHERE_VALUE_SPLITTER))
                if (int.TryParse(piece, out int id))
                    yield return (id, one.quantity);
        }
    }

    /// <summary>A race there can bring a stamp: each station gives one, until all cards are full and ask for no place any more.</summary>
    internal static bool HasStampLeft(UgcS3Symbol symbol, SimpleStampRallyEvent? rally) =>
        !symbol.hasNoRace
        && rally?.playedStationIds.Contains(symbol.stationId) != true
        && rally?.currentWhere.Exists(static where => where.values.Length == 0) != true;

    public static bool IsStampRallyStation(UgcS3Symbol symbol, long now_unixtime)
    {
        SimpleStampRallyEvent? rally = DataAsset.Get<UgcStationDataStampRallyEventSimple>().SimpleStampRallyEvent;
        // Asked first because it rules out both ways below. With no rally loaded, it only asks
        // whether the station has a race.
        if (!HasStampLeft(symbol, rally))
            return false;
        // A period of the symbol's own is enough, whatever the rally's conditions say. The start
        // counts and the end doesn't: from 100 to 200, 100 is in and 200 is out.
        if (symbol.stampRallyStartedTime <= now_unixtime && now_unixtime < symbol.stampRallyEndedTime)
            return true;
        // The same half-open period, turned round to leave early. The null check also guards the
        // use of rally below.
        if (rally is null || now_unixtime < rally.startTime || now_unixtime >= rally.endTime)
            return false;
        // The symbol's record isn't asked for a prefecture; it is worked out from the symbol id,
        // and the city is dropped.
        GeoCodeUtility.GetPrefectureAndCityIDFromSymbolID(symbol.symbolId, out int prefecture, out _);
        return IsMetUgcStampRallyCondition(rally.currentWhere, new StampRallyContext { PrefectureCode = prefecture });
    }
}
