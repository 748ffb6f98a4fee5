/*
 * Holds the rivals drawn for a course and leads from the draw to a race that is ready.
 * RequestPvpRivalList fetches the draw; if the server has already fixed a rival, RequestReadyRace
 * follows by itself, otherwise selectedRivalInfo has to be set before it is called. RequestScout
 * spends tickets on rivals one at a time and puts each answer back into the list. The details are
 * derived from that list, so they are rebuilt whenever it is replaced or changed.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuPvpCourseManager;

namespace Tavrin.Client.Menu;

/// <summary>The rivals that were drawn for the course, the chosen one, and what a ticket has told of them.</summary>
public sealed class MenuPvpRivalManager(MenuPvpManager pvp_manager)
{
    public sealed class RivalDetailInfo
    {
        public string ProfileId = "";
        public Machine? machine;

        // Nobody sees the slots of a rival's parts; the server sends what they come to.
        public List<BasicParam>? basicParamList;
        public List<SpecialParamRank>? specialParamRankList;
        public List<BodySkillUpDownFlag>? bodySkillUpDownList;
    }

    /// <summary>
    /// A derived list: UpdateRivalDetailInfoList empties and refills it, so entries added elsewhere
    /// would be lost.
    /// </summary>
    public List<RivalDetailInfo> pvpRivalDetailInfoList { get; } = [];
    public PvpRivalInfo? selectedRivalInfo { get; set; }
    public ApiTavrinResponseRacePvpRivalList? responseRivalList { get; private set; }
    public ApiTavrinResponseRacePvpReadyRace? responseReadyRace { get; private set; }

    /// <summary>When that was told; what is free each day is counted in it.</summary>
    public long ReadyAt { get; private set; }

    /// <summary>
    /// True once a ready request was answered; until then the free entries and the start lane read
    /// as 0.
    /// </summary>
    public bool detectRivalInfoFlg => responseReadyRace is not null;
    public int freeEntryCount => responseReadyRace?.pvpInfo?.remainPlay ?? 0;
    public int selfStartLane => responseReadyRace?.startLane ?? 0;
    /// <summary>
    /// One change is left only while the first draw stands. After DRAWN_AGAIN or FIXED, or without
    /// a list, it is 0.
    /// </summary>
    public int rivalChangeRemainCount => responseRivalList is { status: DRAWN } ? 1 : 0;

    public RivalDetailInfo? GetRivalDetail(string? profile_id) => pvpRivalDetailInfoList.Find(one => one.ProfileId == profile_id);

    public bool IsUsedRivalDetailTicket(string? profile_id) => GetRivalDetail(profile_id) is not null;

    /// <summary>
    /// A new list at each call, which RequestScout may empty without harm to responseRivalList.
    /// </summary>
    public List<PvpRivalInfo> GetNotUsedRivalDetailUserList() =>
        [
            .. (responseRivalList?.pvpRivalInfoList ?? []).Where(rival =>
                rival.profileId.Length > 0 && !IsUsedRivalDetailTicket(rival.profileId)
            ),
        ];

    /// <summary>While a season is being counted the listener leads the player home, and nobody is called back.</summary>
    private void Send<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<T?> answered)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (!pvp_manager.sceneObject.IsAlive())
            answered(null);
        else
            MenuPvpUtility.AddOnErrorListenerToHttp(pvp_manager.sceneObject.Send(command, request, answered));
    }

    /// <summary>A rival who stands is told to the server at once.</summary>
    public void RequestPvpRivalList(int pvpSeasonId, PvpCourseInfo? course, Action<bool>? on_received)
    {
        // A draw already held is reported as a success without asking again; Clear makes the next
        // call ask.
        if (responseRivalList is not null)
            on_received?.Invoke(true);
        else
            Send(
                Api.RacePvpRivalList,
                new()
                {
                    courseId = course?.id ?? 0,
                    status = DRAWN,
                    pvpSeasonId = pvpSeasonId,
                },
                answer =>
                {
                    UpdateRequestPvpRivalListResponse(answer);
                    // The update above sets the selection only for a FIXED answer. In that case
                    // on_received is handed on and reports whether the ready request succeeded,
                    // not the draw.
                    if (selectedRivalInfo is not null)
                        RequestReadyRace(pvpSeasonId, on_received);
                    else
                        on_received?.Invoke(answer is not null);
                }
            );
    }

    /// <summary>After a refusal the first draw still holds.</summary>
    public void RequestChangePvpRivalList(int pvpSeasonId, PvpCourseInfo? course, Action<bool> on_received) =>
        Send(
            Api.RacePvpRivalList,
            new()
            {
                courseId = course?.id ?? 0,
                status = DRAWN_AGAIN,
                pvpSeasonId = pvpSeasonId,
            },
            answer =>
            {
                if (answer is not null)
                {
                    UpdateRequestPvpRivalListResponse(answer);
                    pvp_manager.pvpCourseManager.ClearPvpCourseListFromPvpRivalManager();
                    // The ready answer belonged to a rival of the earlier draw, so
                    // detectRivalInfoFlg has to become false again.
                    responseReadyRace = null;
                }
                on_received(answer is not null);
            }
        );

    public void UpdateRequestPvpRivalListResponse(ApiTavrinResponseRacePvpRivalList? response)
    {
        responseRivalList = response;
        // With FIXED the first entry is the chosen rival. With another status, an empty list or no
        // answer, an earlier selection is dropped.
        selectedRivalInfo = response is { status: FIXED, pvpRivalInfoList: [var chosen, ..] } ? chosen : null;
        UpdateRivalDetailInfoList();
    }

    public void UpdateRivalDetailInfoList()
    {
        pvpRivalDetailInfoList.Clear();
        // Only a rival that is marked as scouted and came with parameters gets a detail. One with
        // scout 1 and an empty parameter list is passed over, and so still counts as not looked
        // into.
        foreach (PvpRivalInfo rival in responseRivalList?.pvpRivalInfoList ?? [])
            if (rival is { scout: not 0, basicParamList.Count: > 0 })
                pvpRivalDetailInfoList.Add(
                    new RivalDetailInfo
                    {
                        ProfileId = rival.machine?.profileId ?? rival.profileId,
                        machine = rival.machine,
                        basicParamList = rival.basicParamList,
                        bodySkillUpDownList = rival.bodySkillUpDownList,
                        specialParamRankList = rival.specialParamRankList,
                    }
                );
    }

    public void RequestReadyRace(int pvpSeasonId, Action<bool>? on_received)
    {
        // Needs a selected rival; without one the caller hears false and nothing is sent.
        if (selectedRivalInfo is not { } rival)
            on_received?.Invoke(false);
        else
            Send(Api.RacePvpReadyRace, new() { rivalId = rival.id, pvpSeasonId = pvpSeasonId }, answer =>
            {
                // After a failure the earlier answer and its time stay together as they were.
                if (answer is not null)
                {
                    responseReadyRace = answer;
                    ReadyAt = TimeUtility.GetNowUnixTime();
                }
                on_received?.Invoke(answer is not null);
            });
    }

    public void Clear() => (selectedRivalInfo, responseRivalList) = (null, null);

    // Looked into with tickets, one after the other

    public void RequestScout(int pvpSeasonId, List<PvpRivalInfo>? rivals, Action<bool>? on_received)
    {
        // An empty or missing list is a success, with no ticket spent and no refresh.
        if (rivals is not [{ } next, ..])
        {
            on_received?.Invoke(true);
            return;
        }
        // The caller's own list is used up: each rival leaves it before the request, so after a
        // failure it holds only those not yet tried.
        rivals.RemoveAt(0);
        Send(Api.RacePvpScout, new() { rivalId = next.id, pvpSeasonId = pvpSeasonId }, answer =>
        {
            if (answer is null)
            {
                UpdateGekisouTicketCount(() => on_received?.Invoke(false)); // some may be spent already
                return;
            }
            // Marked after each ticket, but refreshed only at the end. With rivals A and B: A is
            // sent, its answer stored, then B is sent, and after B one refresh precedes
            // on_received(true).
            SetDirtyGetkisouTicketCount();
            UpdateRivalList(answer.pvpRivalInfo);
            if (rivals.Count > 0)
                RequestScout(pvpSeasonId, rivals, on_received);
            else
                UpdateGekisouTicketCount(() => on_received?.Invoke(true));
        });
    }

    /// <summary>
    /// Replaces the entry with the same id, or adds the rival if there is none.
    /// </summary>
    public void UpdateRivalList(PvpRivalInfo? rival)
    {
        if (rival is not null && responseRivalList?.pvpRivalInfoList is { } list)
        {
            int at = list.FindIndex(one => one.id == rival.id);
            if (at >= 0)
                list[at] = rival;
            else
                list.Add(rival);
            // The selection moves to the new object too; otherwise it would still show the rival
            // as before the scouting.
            if (selectedRivalInfo?.id == rival.id)
                selectedRivalInfo = rival;
        }
        UpdateRivalDetailInfoList();
    }

    public static int GetGekisouTicketCount() => UserDataHolder.ItemListConsumeItem.GetItemQuantity(PvpItemId.GekisouTicket);

    public static void SetDirtyGetkisouTicketCount() => UserDataHolder.ItemListConsumeItem.SetDirty(PvpItemId.GekisouTicket);

    public static void UpdateGekisouTicketCount(Action end) =>
        MenuPvpUtility.UserDataSynchronizedWait(UserDataHolder.ItemListConsumeItem, end);
}
