/*
 * Runs two loops over one room: one fetches through the MenuChatManager at intervals, the other
 * redraws the lines every two seconds and moves one waiting post in. StartChat sets the room,
 * makes the plates and fetches once; repeated fetching begins only with StartPolling. An answer
 * for an empty view replaces the lines, later ones are queued behind them in ChatLines. Opening
 * the room's own screen halts the polling, and closing it shows what the shared manager has
 * gathered and polls again if that was on.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The newest posts of a chat room in a line or three: new ones come by one after the other. A tap opens the room.</summary>
public sealed class MenuChatTop : Component
{
    private const int CHAT_PLATE_NUM_TEAM = 1,
        CHAT_PLATE_NUM_UGC_STATION = 3;

    /// <summary>Gets the room's members afresh, then calls back.</summary>
    public delegate void MemberUpdater(Action on_finished);

    [SceneData]
    private RectTransform m_parent_chat_plate = null!;

    [SceneData]
    private GameObject m_obj_no_item = null!;
    private ChatType m_chat_type;
    private long m_chat_group_id;
    private string m_chat_group_name = "",
        m_leader_profile_id = "";
    private List<ChatMemberInfo>? m_member_list;
    private Action<bool>? m_on_finished_fetch;
    private MemberUpdater? m_update_member_list;
    private readonly ChatLines m_lines = new();
    private Routine? m_routine_polling,
        m_routine_chat_wait;
    /// <summary>
    /// Says that polling is wanted, not that it runs: it stays true while the room's screen is
    /// open, and Poll looks at it to know whether to begin again.
    /// </summary>
    private bool m_flag_active_polling;

    public MenuChatManager? ChatManager { get; private set; }

    public void StartChat(
        MenuChatManager? manager,
        ChatType chat_type,
        long chat_group_id,
        string chat_group_name,
        List<ChatMemberInfo>? member_list,
        string leader_profile_id,
        Action<bool>? on_requested_fetch = null,
        MemberUpdater? update_member_list = null
    )
    {
        if (chat_type == ChatType.None)
        {
            StopChat();
            return;
        }
        GameObject.SetActive(true);
        ChatManager = manager ?? ChatManager ?? MenuChatManager.GetInstance();
        ChatManager.SceneObject = SceneObject.Of(GameObject);
        // Compared before the fields change. For the same room the lines stay, and the fetch below
        // asks only for what came after them.
        if (m_chat_type != chat_type || m_chat_group_id != chat_group_id)
            m_lines.Clear();
        m_chat_type = chat_type;
        m_chat_group_id = chat_group_id;
        m_chat_group_name = chat_group_name;
        m_on_finished_fetch = on_requested_fetch;
        m_update_member_list = update_member_list;
        ChangeMemberList(member_list, leader_profile_id);
        int lines = chat_type switch
        {
            ChatType.Team => CHAT_PLATE_NUM_TEAM,
            ChatType.UgcStation => CHAT_PLATE_NUM_UGC_STATION,
            _ => 0,
        };
        // Has to come before the fetch, since the lines show only as many posts as there are
        // plates. A room of another type gets none.
        m_lines.Make(lines, m_parent_chat_plate);
        Fetch(null);
    }

    public void StartTeamChat(Team? team, Action<bool>? on_requested_fetch = null, MemberUpdater? update_member_list = null)
    {
        if (team is not null)
            StartChat(
                manager: null,
                ChatType.Team,
                team.userTeamId,
                team.name,
                MenuTeamManager.GetChatMemberList(team),
                team.leaderProfileId,
                on_requested_fetch,
                update_member_list
            );
    }

    /// <summary>Nothing without a station that has been read.</summary>
    public void StartUgcStationChat(UgcStationDataStock stock, Action<bool>? on_requested_fetch = null)
    {
        if (stock.CurrentStationId >= 1 && stock.Home.Body is { } home)
            StartChat(
                manager: null,
                ChatType.UgcStation,
                stock.CurrentStationId,
                home.name,
                member_list: null,
                home.profileId,
                on_requested_fetch
            );
    }

    public void StopChat()
    {
        m_chat_type = ChatType.None;
        StopPolling();
        GameObject.SetActive(false);
    }

    protected override void OnDestroyed() => StopPolling();

    public void RequestChatFetch() => Fetch(null);

    private void Fetch(Action<bool>? on_finished)
    {
        if (ChatManager is not { } manager || m_chat_group_id <= 0)
        {
            on_finished?.Invoke(false);
            return;
        }
        // Taken from the lines, not the manager, and remembered for the answer: null means that
        // nothing was shown when asking, so the answer replaces the lines instead of joining the
        // queue.
        ChatPost? last = m_lines.Last;
        manager.RequestFetch(m_chat_type, m_chat_group_id, last, update_ids: null, result =>
        {
            // The view may be gone by the time the answer comes; then only the direct caller is
            // told.
            if (!IsDestroyed)
            {
                if (result)
                {
                    if (last is null)
                        Show(manager.ChatPostInfoList);
                    else
                    {
                        m_lines.Add(manager.ChatPostInfoList);
                        StartTicker();
                    }
                }
                m_on_finished_fetch?.Invoke(result);
            }
            on_finished?.Invoke(result);
        });
    }

    /// <summary>
    /// Leaves a running ticker alone, so new posts wait their turn; two tickers would move the
    /// lines on twice as fast.
    /// </summary>
    private void StartTicker() => m_routine_chat_wait ??= CoroutineHelper.StartStaticCoroutine(Tick());

    /// <summary>
    /// With one line showing A, and B, C and D added, the steps show B, C and D two seconds apart;
    /// then the count equals the lines and MoveOn removes nothing more. It goes on drawing, so
    /// changed members appear with the next step.
    /// </summary>
    private IEnumerator Tick()
    {
        while (m_chat_type != ChatType.None && !IsDestroyed)
        {
            m_lines.Draw(m_member_list, m_leader_profile_id);
            m_obj_no_item.SetActive(m_lines.Last is null);
            yield return new WaitSeconds(ChatLines.SECONDS_A_POST);
            m_lines.MoveOn();
            SaveMark();
        }
        m_routine_chat_wait = null;
    }

    /// <summary>Some posts come from the station's screen, not from the manager.</summary>
    private void SaveMark()
    {
        if (m_lines.Last is not { } newest)
            return;
        if (m_chat_type == ChatType.UgcStation)
            MenuChatManager.SaveLocalDataLastUgcStationChatPostId(m_chat_group_id, newest.chatPostId);
        else if (m_chat_type == ChatType.Team)
            MenuChatManager.SaveLocalDataLastTeamChatPostUnixtime(newest.timestamp);
    }

    /// <summary>Shows what the manager has of the room.</summary>
    public void UpdateView()
    {
        // The manager may have moved on to another room, whose posts don't belong here.
        if (ChatManager is null || !ChatManager.CheckSavedChatPost(m_chat_type, m_chat_group_id))
            return;
        Show(ChatManager.SavedChatPostInfoList);
    }

    /// <summary>Shows posts that the caller has, newest first.</summary>
    public void UpdateViewChatPlate(List<ChatPost> posts) =>
        Show(posts.OrderBy(post => post.timestamp).ThenBy(post => post.chatPostId).Select(post => new ChatPostInfo(post)));

    /// <summary>At once, not with the next step of what moved there before.</summary>
    private void Show(IEnumerable<ChatPostInfo> posts)
    {
        // Without the stop StartTicker would do nothing and the new posts would wait up to two
        // seconds.
        StopTicker();
        m_lines.Show(posts);
        StartTicker();
    }

    public void ChangeMemberList(List<ChatMemberInfo>? member_list, string leader_profile_id) =>
        (m_member_list, m_leader_profile_id) = (member_list is null ? null : [.. member_list], leader_profile_id);

    public void SetOnRequestedFetch(Action<bool>? call) => m_on_finished_fetch = call;

    public void SetUpdateMemberList(MemberUpdater? call) => m_update_member_list = call;

    public void StartPolling(bool wait_request)
    {
        m_flag_active_polling = true;
        Poll(wait_request);
    }

    /// <summary>
    /// Stops the ticker too, so the lines stand still until an answer or a call with new posts
    /// starts it again.
    /// </summary>
    public void StopPolling()
    {
        m_flag_active_polling = false;
        CoroutineHelper.StopStaticCoroutine(m_routine_polling);
        m_routine_polling = null;
        StopTicker();
    }

    private void StopTicker()
    {
        CoroutineHelper.StopStaticCoroutine(m_routine_chat_wait);
        m_routine_chat_wait = null;
    }

    private void Poll(bool wait_request)
    {
        CoroutineHelper.StopStaticCoroutine(m_routine_polling);
        m_routine_polling = m_flag_active_polling ? CoroutineHelper.StartStaticCoroutine(Run(wait_request)) : null;
    }

    private IEnumerator Run(bool waits_first)
    {
        while (!IsDestroyed && ChatManager is { } manager)
        {
            // The pause counts from the last answer, so a slow server isn't asked twice at once.
            if (waits_first)
                yield return new WaitSeconds(manager.TeamChatPollingSecond);
            waits_first = true;
            bool is_answered = false;
            // Fetch has to call back on every path, a refused one included, or this loop would
            // wait for ever.
            Fetch(_ => is_answered = true);
            while (!is_answered)
                yield return null;
        }
    }

    public void OnClickedButtonChat()
    {
        if (
            ChatManager is not { } manager
            || m_chat_group_id <= 0
            || m_chat_type == ChatType.None
            || SceneStock.GetActiveSceneObject() is not { } scene
        )
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        // The room's screen uses the same manager, which takes one request at a time, so this view
        // stops asking. The ticker runs on.
        CoroutineHelper.StopStaticCoroutine(m_routine_polling);
        m_routine_polling = null;
        MenuUserCupEntryChat
            .OpenScene(
                scene,
                manager,
                m_chat_type,
                m_chat_group_id,
                m_chat_group_name,
                m_leader_profile_id,
                m_member_list is null ? null : TellMembers
            )
            ?.AddFinishedEvent(_ =>
            {
                if (IsDestroyed)
                    return;
                // What the other screen fetched is shown first; asking follows at once, without
                // the pause.
                UpdateView();
                Poll(false);
            });
    }

    /// <summary>
    /// Gives the other screen the members. When forced and an updater is set, it waits for that to
    /// finish; the answer reads the fields only then, so it carries what ChangeMemberList has set
    /// meanwhile.
    /// </summary>
    private void TellMembers(bool forced_request, Action<List<ChatMemberInfo>?, string?> on_received)
    {
        if (forced_request && m_update_member_list is { } update)
            update(Tell);
        else
            Tell();

        void Tell() => on_received(m_member_list, m_leader_profile_id);
    }
}
