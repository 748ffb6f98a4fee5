/*
 * Keeps what the player did around stations: visits, events to be told about, the station
 * challenge and the stamp rally. The two histories hold one entry per symbol, and their Add
 * methods refresh the entry, sort newest first, cut to the limit and save. The challenge cache
 * gathers rounds of symbols and decides from the remaining resets whether a round continues the
 * challenge or starts another. The other changes stay in memory until the caller saves. Methods
 * that depend on time take now from the caller, while recording uses the current time unless a
 * date is passed.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The stations that the player visited, newest first.</summary>
public sealed class CacheDataUgcVisitedStationHistory
    : CacheDataBaseImpl<CacheDataUgcVisitedStationHistory.CacheDataUgcVisitedStationHistoryBody>
{
    public const int COUNT_MAX = 100;

    /// <summary>The station is gone.</summary>
    public const long INVALID_STATION_ID = -1;

    public sealed class CacheDataUgcVisitedStationHistoryBody
    {
        public List<CacheDataUgcVisitedStationHistoryItem> m_list = [];
    }

    public sealed class CacheDataUgcVisitedStationHistoryItem
    {
        public int symbol_id;
        public long station_id,
            visited_date;
    }

    protected override string LOCAL_CACHE_PATH => "abb92fdc380a3b848b4b0cc9bc893522";
    protected override bool IsVolatile => false;
    public int RECORD_COUNT_MAX => COUNT_MAX;

    public void Add(int symbol_id, long station_id) => Add(symbol_id, station_id, TimeUtility.GetNowUnixTime());

    public void Add(int symbol_id, long station_id, long visited_date)
    {
        // The symbol is the key: a further visit updates its entry, even when the symbol now
        // stands for another station.
        if (Body.m_list.Find(item => item.symbol_id == symbol_id) is not { } item)
            Body.m_list.Add(item = new CacheDataUgcVisitedStationHistoryItem { symbol_id = symbol_id });
        item.station_id = station_id;
        item.visited_date = visited_date;
        // Sorting comes before the cut, so with 101 entries the oldest visit falls out; that may
        // be the one just added if visited_date is older than all the others.
        Body.m_list = [.. Body.m_list.OrderByDescending(one => one.visited_date).Take(COUNT_MAX)];
        Save();
    }

    public void Remove(long station_id)
    {
        // Ids below 1 are refused, so entries marked INVALID_STATION_ID can't be removed this way.
        // As the list is newest first, the last match is the oldest visit to that station, and
        // only that one goes.
        int at = station_id < 1 ? -1 : Body.m_list.FindLastIndex(item => item.station_id == station_id);
        if (at >= 0)
            Body.m_list.RemoveAt(at);
    }

    /// <summary>
    /// Only marks the entry, which keeps its place until RemoveExpiredItem reports and removes it.
    /// </summary>
    public void SetExpired(int symbol_id)
    {
        if (Find(symbol_id) is { } item)
            item.station_id = INVALID_STATION_ID;
    }

    public void RemoveExpiredItem(Action<int>? removed)
    {
        // Runs backwards because RemoveAt shifts the later entries down; going forwards would skip
        // the one after each removal.
        for (int i = Body.m_list.Count - 1; i >= 0; i--)
        {
            if (Body.m_list[i].station_id != INVALID_STATION_ID)
                continue;
            // Called while the entry is still in the list, so the callback must not change the
            // list, or i could point at another entry.
            removed?.Invoke(Body.m_list[i].symbol_id);
            Body.m_list.RemoveAt(i);
        }
    }

    /// <summary>
    /// An index outside the list, negative ones included, gives null.
    /// </summary>
    public CacheDataUgcVisitedStationHistoryItem? Get(int index) => Body.m_list.ElementAtOrDefault(index);

    public CacheDataUgcVisitedStationHistoryItem? Find(int symbol_id) =>
        symbol_id <= 0 ? null : Body.m_list.Find(item => item.symbol_id == symbol_id);

    public int Count() => Body.m_list.Count;
}

/// <summary>Station events of which the player wants to hear, newest first.</summary>
public sealed class CacheDataUgcStationNoticeEvent : CacheDataBaseImpl<CacheDataUgcStationNoticeEvent.CacheDataUgcStationNoticeEventBody>
{
    public const int COUNT_MAX = 100;

    public sealed class CacheDataUgcStationNoticeEventBody
    {
        public List<CacheDataUgcStationNoticeEventItem> m_list = [];
    }

    public sealed class CacheDataUgcStationNoticeEventItem
    {
        public int symbol_id;
        public long station_id,
            recorded_date,
            end_event_date,
            start_result_date,
            end_result_date;
    }

    protected override string LOCAL_CACHE_PATH => "8e0c488274afc6949b2390d7e0f6a8be";
    protected override bool IsVolatile => false;

    public void Add(int symbol_id, long station_id, long end_event, long start_result, long end_result)
    {
        if (Body.m_list.Find(item => item.symbol_id == symbol_id) is not { } item)
            Body.m_list.Add(item = new CacheDataUgcStationNoticeEventItem { symbol_id = symbol_id });
        item.station_id = station_id;
        // Recording a symbol again renews this date, which moves it to the front and away from the
        // cut.
        item.recorded_date = TimeUtility.GetNowUnixTime();
        item.end_event_date = end_event;
        item.start_result_date = start_result;
        item.end_result_date = end_result;
        Body.m_list = [.. Body.m_list.OrderByDescending(one => one.recorded_date).Take(COUNT_MAX)];
        Save();
    }

    /// <summary>
    /// Both ends are exclusive: with results from 100 to 200, true for 101 to 199.
    /// </summary>
    public bool HasInResultEvent(long now) => Body.m_list.Exists(item => item.start_result_date < now && now < item.end_result_date);

    /// <summary>
    /// With an end at 200 the entry is still kept at 200 and goes from 201 on.
    /// </summary>
    public void RemoveEndedEvent(long now) => Body.m_list.RemoveAll(item => item.end_result_date < now);

    public void RemoveWithSymbolId(int symbol_id) => Body.m_list.RemoveAll(item => item.symbol_id == symbol_id);

    /// <summary>
    /// Several symbols may hold the same station; all of their entries go at once.
    /// </summary>
    public void RemoveWithStationId(long station_id) => Body.m_list.RemoveAll(item => item.station_id == station_id);

    public CacheDataUgcStationNoticeEventItem? Get(int index) => Body.m_list.ElementAtOrDefault(index);

    public CacheDataUgcStationNoticeEventItem? Find(int symbol_id) =>
        symbol_id <= 0 ? null : Body.m_list.Find(item => item.symbol_id == symbol_id);

    public int Count() => Body.m_list.Count;
}

/// <summary>Progress of the station challenge.</summary>
public sealed class CacheDataUgcChallenge : CacheDataBaseImpl<CacheDataUgcChallenge.CacheDataUgcChallengeBody>
{
    public const int NEEDS_COMPLETED_COUNT = 2;

    public sealed class CacheDataUgcChallengeBody
    {
        public UgcChallenge? m_challenge;
        public List<ChallengeSymbols> m_challenge_symbols = [];
        public bool m_is_acquired_won_reward;
    }

    /// <summary>The stations of one round; each reset of the challenge begins a new one.</summary>
    public sealed class ChallengeSymbols
    {
        /// <summary>
        /// Falls with each reset used, so within one challenge a later round has a smaller number.
        /// </summary>
        public int m_rest_reset_count;
        public List<UgcChallengeSymbol> m_challenge_symbol_list = [];
    }

    protected override string LOCAL_CACHE_PATH => "d212656a620182c4ba7c8f77ec1eb6f9";

    public UgcChallenge? GetUgcChallenge() => Body.m_challenge;

    public void RecordChallengeInfo(int rest_reset_count, UgcChallenge challenge, List<UgcChallengeSymbol>? symbols)
    {
        Body.m_challenge = challenge;
        // Without symbols only the challenge itself is updated; rounds and reward stay.
        if (symbols is null or [])
            return;
        // A round is new within the same challenge only if its count lies below all stored ones:
        // with 3 stored, 2 is appended. If 3 comes again with the same symbols in the same order,
        // it is the same round; with other symbols, or after 2 was stored, it belongs to another
        // challenge. The stored rounds thus run from the highest count to the lowest.
        if (Body.m_challenge_symbols.Find(group => group.m_rest_reset_count <= rest_reset_count) is { } group)
        {
            if (
                group.m_rest_reset_count == rest_reset_count
                && group.m_challenge_symbol_list.Select(s => s.symbolId).SequenceEqual(symbols.Select(s => s.symbolId))
            )
            {
                // Takes the new objects whole, isRunCompletion included.
                group.m_challenge_symbol_list = symbols;
                return;
            }
            Body.m_challenge_symbols.Clear(); // another challenge
            // The reward belonged to the challenge just cleared, so it must not count for the next
            // one.
            Body.m_is_acquired_won_reward = false;
        }
        Body.m_challenge_symbols.Add(new ChallengeSymbols { m_rest_reset_count = rest_reset_count, m_challenge_symbol_list = symbols });
    }

    public void RecordCompletedReward(int symbol_id)
    {
        // Sets the flag on the stored symbol itself; a symbol in no round is ignored.
        if (Body.m_challenge_symbols.FindLast(group => FindIn(group, symbol_id) is not null) is { } found)
            FindIn(found, symbol_id)!.isRunCompletion = true;
    }

    public void RecordAcquiredWonReward() => Body.m_is_acquired_won_reward = true;

    public bool IsCompletedStation(int symbol_id) =>
        Body.m_challenge_symbols.Select(group => FindIn(group, symbol_id)).FirstOrDefault(symbol => symbol is not null)?.isRunCompletion
        ?? false;

    /// <summary>
    /// Completions add up across rounds: one before a reset and one after it reach the needed 2.
    /// The won reward must have been recorded as well.
    /// </summary>
    public bool IsAcquiredAllReward() =>
        Body.m_is_acquired_won_reward
        && Body.m_challenge_symbols.Sum(group => group.m_challenge_symbol_list.Count(symbol => symbol.isRunCompletion))
            >= NEEDS_COMPLETED_COUNT;

    private static UgcChallengeSymbol? FindIn(ChallengeSymbols group, int symbol_id) =>
        group.m_challenge_symbol_list.Find(symbol => symbol.symbolId == symbol_id);
}

/// <summary>The running stamp rally.</summary>
public sealed class CacheDataStampRally : CacheDataBaseImpl<CacheDataStampRally.CacheDataStampRallyBody>
{
    public sealed class CacheDataStampRallyBody
    {
        public StampRally? m_stamprally_info;
        /// <summary>
        /// Holds a campaign id, not a flag, so a stamp stops counting by itself once another
        /// campaign runs.
        /// </summary>
        public int m_is_stamped_campain_id;
    }

    protected override string LOCAL_CACHE_PATH => "7385b0d6a3b7ecf44a520c95651f7e72";

    public void SetStampRallyInfo(StampRally info) => Body.m_stamprally_info = info;

    public void SetStamped(int campaign_id) => Body.m_is_stamped_campain_id = campaign_id;

    /// <summary>
    /// Info with a zero id or time counts as no rally. The start is inclusive and the end
    /// exclusive: from 100 to 200 it runs at 100 but no longer at 200.
    /// </summary>
    public bool IsStampRallyAvailable(long now) =>
        Body.m_stamprally_info is { campaignId: not 0, startTime: not 0, endTime: not 0 } info
        && now >= info.startTime
        && now < info.endTime;

    /// <summary>
    /// The availability check has to come first, as it rules out the null info that the next lines
    /// rely on not getting. After that, either a stamp count of at least 1 in the info or the id
    /// from SetStamped is enough.
    /// </summary>
    public bool IsStamped(int campaign_id, long now) =>
        IsStampRallyAvailable(now)
        && campaign_id == Body.m_stamprally_info!.campaignId
        && (Body.m_stamprally_info.achievedStampCount >= 1 || campaign_id == Body.m_is_stamped_campain_id);
}
