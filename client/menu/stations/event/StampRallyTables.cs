/*
 * Tells whether a stamp rally is running and keeps the player's progress in it. The home answer
 * decides once it is synchronized and carries both times; otherwise the short event answer or the
 * saved cache does. The short answer depends on a footer announcement: without one it yields no
 * rally and asks for nothing. Each home synchronization may copy the rally into the cache, and
 * RecordStamped notes there which campaign's stamp has been seen.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Button = Tavrin.Protocol.Definitions.Button;

namespace Tavrin.Client.Menu;

/// <summary>The stamp rally with all its cards.</summary>
public sealed class UgcStationDataStampRally
    : UserDataBaseImpl<ApiTavrinRequestUgcStampRallyHome, ApiTavrinResponseUgcStampRallyHome>,
        UgcStationListData
{
    [SceneData]
    private UgcStationDataStampRallyEventSimple m_stamp_rally_event_simple = null!;
    private static CacheDataStampRally Cache => CacheDataHolder.StampRally;

    protected override Command<ApiTavrinRequestUgcStampRallyHome, ApiTavrinResponseUgcStampRallyHome> Command => Api.UgcStampRallyHome;

    protected override ApiTavrinRequestUgcStampRallyHome GetRequestCommand() => new() { isEffectPlay = 1 };

    public bool IsEnableSynchronizeMore() => false;

    public void SynchronizeMore() { }

    /// <summary>Also when the rally has opened since the last answer.</summary>
    public override bool IsDirty() =>
        base.IsDirty()
        || HasBody
            && Body.stampRally is { startTime: not 0 } rally
            && Body.responseHeader.date < rally.startTime
            && TimeUtility.GetNowUnixTime() >= rally.startTime;

    /// <summary>
    /// The first answer is asked for in any case, later ones when IsDirty says so. An answer dated
    /// 900 for a rally starting at 1000 turns dirty at 1000; an answer dated 1000 or later ends
    /// that.
    /// </summary>
    public override bool NeedsSynchronize() => !IsSynchronizedOnce() || IsDirty();

    protected override void onSynchronized()
    {
        // A cached rally of the same campaign with at least one stamp is kept. One of another
        // campaign, or still without stamps, is replaced and saved.
        if (
            Body.stampRally is not { } rally
            || Cache.Body.m_stamprally_info is { achievedStampCount: > 0 } known && known.campaignId == rally.campaignId
        )
            return;
        Cache.SetStampRallyInfo(rally);
        Cache.Save();
    }

    public bool IsAvailable()
    {
        long now = TimeUtility.GetNowUnixTime();
        // With both times known this result is final, and the end itself is outside the range. A
        // missing rally or a time of 0 falls through to the short answer and the cache.
        if (IsSynchronized() && Body.stampRally is { startTime: not 0, endTime: not 0 } rally)
            return now >= rally.startTime && now < rally.endTime;
        return m_stamp_rally_event_simple.IsStamprallyOpen() || Cache.IsStampRallyAvailable(now);
    }

    /// <summary>Once all cards are full, no station gives a stamp any more.</summary>
    public bool HasStampsLeft() => IsAvailable() && m_stamp_rally_event_simple.SimpleStampRallyEvent?.currentWhere is not [{ values: "" }];

    /// <summary>Stamps that nobody has seen come down yet, maybe the last ones.</summary>
    public bool HasNewStamps() => IsAvailable() && m_stamp_rally_event_simple.SimpleStampRallyEvent?.isNotEffectPlayStamp == true;

    public static bool IsDisplayBadge() =>
        Footer.BadgeManager.CheckBadgeFlagActive(UgcStationDataStampRallyEventSimple.Announcement, out _);

    /// <summary>The player has seen a stamp of this rally: the badge goes out.</summary>
    public void RecordStamped()
    {
        // No rally counts as campaign 0. An id that is already recorded returns early, so repeated
        // calls do not save again.
        int campaign = Body.stampRally?.campaignId ?? 0;
        if (Cache.Body.m_is_stamped_campain_id == campaign)
            return;
        Cache.SetStamped(campaign);
        Cache.Save();
    }
}

/// <summary>The running rally in short. Nothing is asked for while the footer announces none.</summary>
public sealed class UgcStationDataStampRallyEventSimple
    : UserDataBaseImpl<ApiTavrinRequest, ApiTavrinResponseUgcStampRallyGetStampRallyEvent>
{
    internal static Protocol.Records.Badge? Announcement =>
        Footer
            .BadgeManager.GetInstance()
            .GetBadgeData(Button.FOOTER_GREAT_PRIZE_UGC, Protocol.Definitions.Badge.UGC_STAMP_RALLY_OPENED, TimeUtility.GetNowUnixTime());
    /// <summary>
    /// Without an announcement the comparison is with null and gives false.
    /// </summary>
    private static bool IsAnnounced => Announcement?.badgeType == Protocol.Definitions.Badge.TYPE_BADGE;

    protected override Command<ApiTavrinRequest, ApiTavrinResponseUgcStampRallyGetStampRallyEvent> Command =>
        Api.UgcStampRallyGetStampRallyEvent;
    /// <summary>
    /// Null without an announcement, even if Body holds an earlier answer. HasStampsLeft then
    /// follows IsAvailable alone, because null does not match its pattern for full cards.
    /// </summary>
    public SimpleStampRallyEvent? SimpleStampRallyEvent => IsAnnounced ? Body.stampRally : null;

    /// <summary>
    /// Without an announcement this counts as synchronized, so that nobody waits for an answer that
    /// NeedsSynchronize will not ask for.
    /// </summary>
    public override bool IsSynchronized() => !IsAnnounced || base.IsSynchronized();

    public override bool NeedsSynchronize() => IsAnnounced && base.NeedsSynchronize();

    public bool IsStamprallyOpen() => IsOpen(SimpleStampRallyEvent, TimeUtility.GetNowUnixTime());

    /// <summary>
    /// With a start of 100 and an end of 200, 100 and 199 are open and 200 is not. Null, or a 0 in
    /// either time, means closed.
    /// </summary>
    public static bool IsOpen(SimpleStampRallyEvent? rally, long now) =>
        rally is { startTime: not 0, endTime: not 0 } && now >= rally.startTime && now < rally.endTime;
}
