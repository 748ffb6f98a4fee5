/*
 * Decides which card of the stamp rally is shown first, which cards are open and whether the final
 * reward has been taken. It does so by joining the server's answer with a cache in memory of the
 * stamps already shown. The cache holds one campaign at a time: RecordAsStamped switches it to the
 * campaign of the stamp, while reading with another campaign's id finds nothing and changes
 * nothing.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The stamp rally together with what this run of the game has shown of it.</summary>
public sealed class UgcStampRallyHomeData : DataAsset
{
    [SceneData]
    private UgcStationDataStampRally m_stamp_rally = null!;

    [SceneData]
    private UgcStampRallyStampedRuntimeCache m_stamped_cache = null!;

    public UgcStationDataStampRally StampRally => m_stamp_rally;
    private StampRally? Rally => m_stamp_rally.HasBody ? m_stamp_rally.Body.stampRally : null;

    /// <summary>What the last answer has granted is fetched again.</summary>
    public void ApplyAcquiredItemData()
    {
        // Reads the body without asking HasBody, so the caller must have waited for the answer
        // first.
        foreach (SimpleItem item in m_stamp_rally.Body.addItemList)
            MenuUtility.SetDirty(item.itemId);
    }

    public List<int>? GetStampedIds(int campain_id, int sheet_id) => m_stamped_cache.GetStampedIds(campain_id, sheet_id);

    public void RecordAsStamped(int campain_id, int sheet_id, int stamp_id) =>
        m_stamped_cache.RecordAsStamped(campain_id, sheet_id, stamp_id);

    /// <summary>
    /// Gives the count, one past the end, when the current card isn't in the list. Loops that start
    /// from it then don't run: GetTopSheetIndex falls to the last card and IsEnabledSheet finds
    /// nothing that blocks.
    /// </summary>
    private int CurrentIndex(StampRally rally) =>
        rally.stampCardList.FindIndex(card => card.stampCardId == rally.currentStampCardId) is >= 0 and var index
            ? index
            : rally.stampCardList.Count;

    /// <summary>The card to fill, or the full one whose last stamp hasn't been shown.</summary>
    public int GetTopSheetIndex()
    {
        if (Rally is not { stampCardList.Count: > 0 } rally)
            return 0;
        // Cards before the current one are passed over. With the current card at index 1, full and
        // its stamps seen, the search goes on to index 2; one unseen stamp would have kept it at
        // 1.
        for (int i = CurrentIndex(rally); i < rally.stampCardList.Count; i++)
        {
            StampCard card = rally.stampCardList[i];
            if (
                card.achievedStampList.Count < card.clearCount
                || card.achievedStampList.Exists(stamp => !m_stamped_cache.IsStamped(rally.campaignId, card.stampCardId, stamp.stampNum))
            )
                return i;
        }
        // From the current card on, everything is full and seen.
        return rally.stampCardList.Count - 1;
    }

    /// <summary>A card opens when all before it are full.</summary>
    public bool IsEnabledSheet(int sheet_index)
    {
        // As uint a negative index becomes a huge number, so one comparison refuses both ends: -1
        // turns into 4294967295.
        if (Rally is not { } rally || (uint)sheet_index >= rally.stampCardList.Count)
            return false;
        // Up to the current card the loop has no step and the card is open. With the current card
        // at index 1, index 3 needs the cards at 1 and 2 to be full.
        for (int i = CurrentIndex(rally); i < sheet_index; i++)
            if (rally.stampCardList[i].achievedStampList.Count < rally.stampCardList[i].clearCount)
                return false;
        return true;
    }

    /// <summary>
    /// Either this run has recorded it, or the answer proves it: the rally is complete, its last
    /// card is full and the last stamp in that card's list has isEffectPlay set. The order of that
    /// list therefore matters.
    /// </summary>
    public bool IsAcquiredCompletedReward() =>
        Rally is { } rally
        && (
            m_stamped_cache.IsAcquiredCompletedReward(rally.campaignId)
            || rally.achievedStampCount == rally.totalStampCount
                && rally.stampCardList.LastOrDefault() is { achievedStampList: { Count: > 0 } stamps } last
                && stamps.Count == last.clearCount
                && stamps[^1].isEffectPlay
        );

    public void RecordAsAcquiredCompletedReward()
    {
        if (Rally is { } rally)
            m_stamped_cache.RecordAsAcquiredCompletedReward(rally.campaignId);
    }
}

/// <summary>Which stamps have been seen coming down; forgotten when the game ends or another player comes.</summary>
public sealed class UgcStampRallyStampedRuntimeCache : DataAsset, IPlayerData
{
    /// <summary>
    /// Stamp numbers by card id, without duplicates, for the campaign in m_campain_id.
    /// </summary>
    private readonly Dictionary<int, List<int>> m_sheets = [];
    private int m_campain_id;
    private bool m_is_acquired_completed_reward;

    /// <summary>
    /// Hands out the cache's own list, not a copy: stamps recorded later appear in it. Null means
    /// another campaign or a card without recorded stamps.
    /// </summary>
    public List<int>? GetStampedIds(int campain_id, int sheet_id) =>
        campain_id == m_campain_id ? m_sheets.GetValueOrDefault(sheet_id) : null;

    public bool IsStamped(int campain_id, int sheet_id, int stamp_id) => GetStampedIds(campain_id, sheet_id)?.Contains(stamp_id) == true;

    public void RecordAsStamped(int campain_id, int sheet_id, int stamp_id)
    {
        // The first stamp of another campaign drops the old one's stamps and its reward together,
        // since card ids are kept without their campaign.
        if (campain_id != m_campain_id)
        {
            m_sheets.Clear();
            m_campain_id = campain_id;
            m_is_acquired_completed_reward = false;
        }
        if (!m_sheets.TryGetValue(sheet_id, out List<int>? stamps))
            m_sheets[sheet_id] = stamps = [];
        if (!stamps.Contains(stamp_id))
            stamps.Add(stamp_id);
    }

    public bool IsAcquiredCompletedReward(int campain_id) => campain_id == m_campain_id && m_is_acquired_completed_reward;

    public void RecordAsAcquiredCompletedReward(int campain_id)
    {
        // Taken just for the campaign that is held, so a stamp of it has to be recorded first.
        if (campain_id == m_campain_id)
            m_is_acquired_completed_reward = true;
    }

    /// <summary>
    /// Marking it dirty keeps the seen stamps; Reset is what empties it.
    /// </summary>
    public void SetDirty() { }

    public void Reset()
    {
        m_sheets.Clear();
        m_campain_id = 0;
        m_is_acquired_completed_reward = false;
    }
}
