/*
 * Keeps the station's visitors, chat and home race current by polling, and shows the visitors'
 * faces and number. startPolling begins a routine that waits, asks once and, when the answer
 * comes, starts its successor; stopPolling breaks the chain, which even an answer still on its way
 * must respect. Each answer goes first to TakePoll, which writes it into the shared stock and the
 * view, then to FollowChanges, which compares it with the last one and fetches the station anew
 * when something else may have changed. The visitor dialog stops the polling and its closing
 * resumes it.
 */
using System.Collections;
using Tavrin.Client.MapObject;
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Who is there and what they say: asked for every twenty seconds while nothing lies over the station.
public sealed partial class UgcStationMain
{
    private const float UGC_STATION_POLLING_SECOND = 20,
        USER_ICON_SIZE = 88;
    private const int MOST_FACES = 3;

    /// <summary>These lie over a station that stays the active screen.</summary>
    private static readonly SceneID[] s_added_over = [SceneID.UgcStationList, SceneID.UgcOfficialStationList, SceneID.UgcStationProfile];

    public enum PollingResult
    {
        Succeeded,
        Failed,
        StationNotExist,
        NoLine,
    }

    [SceneData]
    private RectTransform m_staying_user_icon_parent = null!;

    [SceneData]
    private Label m_staying_user_count_text = null!;
    private readonly List<UgcUserIcon> m_staying_icons = [];
    private Routine? m_polling;
    private UgcVisitorHistoryDialog? m_visitor_history_dialog;
    /// <summary>
    /// The last poll reduced to what hints at changed data: the sorted visitors, the race shown
    /// first and the highest id of a JSON chat post.
    /// </summary>
    private (string People, int ShownRace, long News)? m_last_poll;
    /// <summary>
    /// Remembers that a fetch is due when a poll finds a change while the station is not at rest.
    /// </summary>
    private bool m_is_behind;

    private void startPolling()
    {
        // Stopping first keeps it to one chain, however often this is called.
        stopPolling();
        m_polling = StartRoutine(waitUgcStationPolling(m_stock.CurrentStationId, UGC_STATION_POLLING_SECOND));
    }

    private void stopPolling()
    {
        StopRoutine(m_polling);
        m_polling = null;
    }

    /// <param name="polling_time">0 = once, at once.</param>
    private IEnumerator waitUgcStationPolling(long station_id, float polling_time)
    {
        // The routine may take its first step before startPolling has stored it in m_polling, so
        // the handle is read again after the wait. Only that second reading matters for the chain;
        // a single poll with time 0 never starts a successor.
        Routine? own = m_polling;
        if (polling_time > 0)
        {
            yield return new WaitSeconds(polling_time);
            own = m_polling;
        }
        // No station has an id below 1, so the chain ends here without a request.
        if (station_id < 1)
            yield break;
        requestUgcStationPolling(station_id, (answer, result) =>
        {
            if (IsDestroyed || m_stock.CurrentStationId != station_id)
                return; // the player is on the way to another one
            if (answer is not null)
            {
                // TakePoll comes first, so the view has this answer before FollowChanges possibly
                // fetches anew.
                TakePoll(answer);
                FollowChanges(answer);
            }
            if (result == PollingResult.StationNotExist)
            {
                // The station no longer exists: it is forgotten and the player goes to the map,
                // and no further poll is started.
                m_stock.CurrentStationIsNotFound = true;
                UgcUtility.ForgetStation(station_id);
                UgcMap.ChangeScene();
            }
            // A chain that was stopped meanwhile has a successor, or none is wanted.
            else if (polling_time > 0 && m_polling == own)
                startPolling();
        });
    }

    private static void requestUgcStationPolling(long station_id, Action<ApiTavrinResponseUgcStationPolling?, PollingResult> on_finished) =>
        UgcUtility
            .Ask(Api.UgcStationPolling, new() { stationId = station_id }, (answer, call) =>
            {
                // The order matters: a lost line is sorted out before the call is examined for a
                // vanished station, and what is left is a plain failure.
                PollingResult result =
                    answer is not null ? PollingResult.Succeeded
                    : call.IsNetworkError ? PollingResult.NoLine
                    : UgcUtility.TellThatStationIsGone(call) ? PollingResult.StationNotExist
                    : PollingResult.Failed;
                call.IsToldByCaller = result == PollingResult.Failed; // nobody has asked for it, and the next look comes soon
                on_finished(answer, result);
            })
            .AskInPassing();

    /// <summary>A poll brings neither the races nor what they have brought. But whoever comes and goes has often raced, another race that is
    /// shown first may be new, and the news tell of the others.</summary>
    private void FollowChanges(ApiTavrinResponseUgcStationPolling answer)
    {
        (string People, int ShownRace, long News) poll = (
            GeoCodeUtility.IsOfficialSymbol(Home?.symbolId ?? 0)
                ? "" // there they come and go all the time
                : string.Join(' ', answer.activeList.Select(static one => one.profileId).Order()),
            answer.homeUgcId,
            answer.chatPostList.Where(static post => post.postType == (int)ChatPostType.Json).Max(static post => (long?)post.chatPostId)
                ?? 0
        );
        // The first poll has nothing to compare with and changes nothing. After that any
        // difference sets the flag, and it stays set through later polls that match. Sorted ids
        // keep a mere change of order from counting: b, a and a, b give the same text.
        m_is_behind |= m_last_poll is { } last && (last != poll || !m_stock.RaceSlotList.IsSynchronized()); // the races were refused
        // Stored even when no fetch can follow now; m_is_behind carries the change over to a later
        // poll.
        m_last_poll = poll;
        if (m_is_behind && IsAtRest)
            FetchAnew();
    }

    private void TakePoll(ApiTavrinResponseUgcStationPolling answer)
    {
        // Without the visitor list the poll's bare number is all there is to show.
        if (m_stock.UserTrack.Body is null) // refused when the player came
            m_staying_user_count_text.Text = $"{answer.activeCount}";
        if (
            m_stock.UserTrack.Body is { stayList: { } stay }
            && !stay.Select(static one => one?.profileId ?? "").SequenceEqual(answer.activeList.Select(static one => one.profileId))
        )
        {
            // The list in the stock is refilled in place. With activeCount 5 and three names it
            // gets three known racers and two blank ones, so the number shown is 5 while only the
            // named ones can get a face.
            stay.Clear();
            // There may be more racers than the server names.
            for (int i = 0; i < answer.activeCount; i++)
                stay.Add(
                    i < answer.activeList.Count
                        ? new UgcUserTrack
                        {
                            profileId = answer.activeList[i].profileId,
                            name = answer.activeList[i].name,
                            userIconId = answer.activeList[i].userIconId,
                        }
                        : new UgcUserTrack()
                );
            m_stock.UserTrack.SetDirty();
            updateViewStayiongUserInfo();
        }
        m_footer_controller.UpdateViewChatPost(answer.chatPostList);
        m_footer_controller.UpdateView();
        // Moves the home mark to the race the server names; ShownFirst reads it. A slot without a
        // race loses the mark.
        foreach (UgcRaceSlot slot in UgcUtility.GetCurrentRaceInfoList() ?? [])
            slot.isHome = slot.raceInfo.FirstOrDefault() is { } race && race.ugcId == answer.homeUgcId;
    }

    private void updateViewStayiongUserInfo()
    {
        List<UgcUserTrack> stay = m_stock.UserTrack.Body?.stayList ?? [];
        // Dashes stand for a list that has not come, as opposed to 0 for an empty station.
        m_staying_user_count_text.Text = m_stock.UserTrack.Body is null ? "--" : $"{stay.Count}";
        // Entries without a profile id only count towards the number. The sort is stable, so
        // visitors with equal timestamps keep the order of the list.
        List<UgcUserTrack> newest =
        [
            .. stay.Where(static one => one.profileId.Length > 0).OrderByDescending(static one => one.timestamp).Take(MOST_FACES),
        ];
        // Icons are reused: surplus ones go from the end and missing ones are added, so that
        // afterwards there is exactly one per face.
        while (m_staying_icons.Count > newest.Count)
        {
            m_staying_icons[^1].Release();
            Destroy(m_staying_icons[^1].GameObject);
            m_staying_icons.RemoveAt(m_staying_icons.Count - 1);
        }
        while (m_staying_icons.Count < newest.Count)
        {
            var place = new GameObject("Guest", typeof(RectTransform), typeof(TouchArea), typeof(ButtonEx), typeof(LayoutElement));
            place.Transform.SetParent(m_staying_user_icon_parent, keepWorldPlacement: false);
            place.GetComponent<LayoutElement>()!.Preferred = new System.Numerics.Vector2(USER_ICON_SIZE);
            m_staying_icons.Add(UgcUserIcon.Instantiate(place.Transform));
        }
        for (int i = 0; i < newest.Count; i++)
        {
            // A variable of its own for each pass, so that each button opens the profile of its
            // own guest and not of the last one.
            UgcUserTrack guest = newest[i];
            m_staying_icons[i].SetUserIconId(UgcUtility.FaceOf(guest.userIconId));
            m_staying_icons[i].GetComponent<ButtonEx>()!.Clicked.SetListener(() => UgcUtility.OpenProfileCard(guest.profileId));
        }
    }

    /// <summary>The bar lies over everything here: its chat makes room for whatever opens.</summary>
    protected override void OnUpdate()
    {
        FollowEvent();
        // Chat is open only while the station is the active scene, none of the added scenes lies
        // over it and the race plate is closed.
        if (
            SceneStock.IsActiveScene(SceneID.UgcStationMain)
            && !Array.Exists(s_added_over, SceneStock.Contains)
            && !Panel.GetBool(FlagOwnerPlate)
        )
            m_footer_controller.ActivateChat();
        else
            m_footer_controller.InactivateChat();
    }

    public void OnClickedButtonGuest()
    {
        m_visitor_history_dialog?.DestroyDialog();
        // No poll should change the visitors while the dialog shows them. Each way out that leaves
        // the station alive, closing the dialog or failing to get the list, starts the polling
        // again.
        stopPolling();
        if (m_stock.UserTrack.NeedsSynchronize())
            m_stock.UserTrack.Synchronize(guests =>
            {
                if (!guests.IsError)
                    Open();
                else if (!IsDestroyed)
                    startPolling(); // nobody knows who is there, which has been told
            });
        else
            Open();

        void Open()
        {
            // The answer to the request may come after the station has been left; no dialog is
            // opened then.
            if (!IsDestroyed)
                m_visitor_history_dialog = UgcVisitorHistoryDialog.Instantiate(() =>
                {
                    if (!IsDestroyed)
                        startPolling();
                });
        }
    }
}
