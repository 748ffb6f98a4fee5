/*
 * Runs the balloon over a mark, which tells what is on at the place just now. ActivateIfNeeded
 * stops the check of the place shown before and starts Check for the new document. Check works out
 * once how the place stands to the stamp rally, then looks at the time again and again, switching
 * the balloon on, off or to another picture until everything has ended. Inactivate or the
 * destruction of the object stops it earlier.
 */
using System.Collections;
using Tavrin.Client.Menu;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.UgcStampRally;

namespace Tavrin.Client.MapObject;

/// <summary>Says at a place that an event or a stamp rally is on; when both are, they take turns.</summary>
public sealed class SymbolObjectBalloon : Component
{
    private const int TOURNAMENT = 1,
        STAMP_RALLY = 2;
    private const float TURN_SECONDS = 2;

    /// <summary>0 a race against the clock, 1 a tournament, 2 a stamp rally.</summary>
    [SceneData]
    private UIImageContainer m_balloon_image_container = null!;
    private Routine? m_check;

    /// <summary>The rally asks for a prefecture, and for certain sections.</summary>
    public readonly record struct StampRallyMatchResult(bool IsSpecifiedSection, bool IsMatched);

    public void ActivateIfNeeded(SymbolData symbol_data)
    {
        // m_check holds one routine, so the old one must be stopped before the next takes its
        // place.
        Inactivate();
        if (symbol_data.S3SymbolData is { } document && symbol_data.Entity is not null)
            m_check = CoroutineHelper.StartStaticCoroutine(Check(document));
    }

    public void Inactivate()
    {
        CoroutineHelper.StopStaticCoroutine(m_check);
        m_check = null;
        if (GameObject.ActiveSelf)
            GameObject.SetActive(false);
    }

    protected override void OnDestroyed() => CoroutineHelper.StopStaticCoroutine(m_check);

    private IEnumerator Check(UgcS3Symbol document)
    {
        SimpleStampRallyEvent? rally = DataAsset.Get<UgcStationDataStampRallyEventSimple>().SimpleStampRallyEvent;
        bool has_stamp = UgcUtility.HasStampLeft(document, rally);
        StampRallyMatchResult match = has_stamp ? checkStampRallyStationOrNot(document.symbolId, rally?.currentWhere) : default;
        // When no section is named, a matching prefecture is enough, and the rally's own times
        // count besides those of the document.
        bool is_unspecified = document.stationId >= 1 && match is { IsMatched: true, IsSpecifiedSection: false };
        long rally_end = Math.Max(has_stamp ? document.stampRallyEndedTime : 0, rally?.endTime ?? 0);
        while (!IsDestroyed)
        {
            long now = TimeUtility.GetNowUnixTime();
            bool is_for_player = UgcUtility.IsViewTimeAttackBallon(document);
            List<int> shown = [];
            if (is_for_player && IsOn(document.eventStartedTime, document.eventEndedTime, now))
                shown.Add(UgcUtility.IsTournament(document.eventPlanType) ? TOURNAMENT : 0);
            if (
                has_stamp && IsOn(document.stampRallyStartedTime, document.stampRallyEndedTime, now)
                || rally is not null && is_unspecified && rally.startTime <= now && now < rally.endTime
            )
                shown.Add(STAMP_RALLY);
            // The end times are exclusive, so the pass that leaves the loop has already switched
            // the balloon off here.
            GameObject.SetActive(shown.Count > 0);
            // At 5 seconds turns is 2.5: of two pictures the first shows, and the wait below is
            // half a turn, 1 second, up to the change at 6.
            double turns = App.Current.Clock.Time / TURN_SECONDS; // by the clock, so that all places change at once
            if (shown.Count > 0)
                m_balloon_image_container.Index = shown[(int)((long)turns % shown.Count)];
            // A tournament is for the player as soon as he has entered.
            if (now >= Math.Max(rally_end, document.eventEndedTime))
                break;
            yield return new WaitSeconds(shown.Count > 1 ? (float)(1 - turns % 1) * TURN_SECONDS : 1);
        }
        m_check = null;
    }

    /// <summary>
    /// A 0 on either side means that nothing is on; from 100 to 200 it is on at 199 and off at 200.
    /// </summary>
    private static bool IsOn(long start, long end, long now) => start != 0 && end != 0 && now >= start && now < end;

    public static StampRallyMatchResult checkStampRallyStationOrNot(int symbol_id, List<StampWhere>? where)
    {
        if (where is null || MasterDataHolder.MasterDataUgcSymbol?.GetData(symbol_id) is not { } symbol)
            return default;
        bool is_specified = false;
        bool is_matched = false;
        foreach (StampWhere one in where)
        {
            HashSet<int> values = UgcUtility.ValuesOf(one);
            // A place of the wrong type is out, whatever the conditions before this one gave.
            if (one.whereType == UGC_STAMP_RALLY_WHERE_TYPE_SYMBOL && !values.Contains(symbol.symbolType))
                return default;
            is_specified |= one.whereType == UGC_STAMP_RALLY_WHERE_TYPE_SECTION;
            is_matched |= one.whereType == UGC_STAMP_RALLY_WHERE_TYPE_PREFECTURE && values.Contains(symbol.prefectureCode);
        }
        // For a place in prefecture 5, a condition with 5 and 7 gives (false, true). One more for
        // a section makes it (true, true), and Check then goes by the document's times alone.
        return new StampRallyMatchResult(is_specified, is_matched);
    }
}
