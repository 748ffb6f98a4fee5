/*
 * Fetches, merges and sends the posts of one chat room at a time. The three fetch requests build
 * their own command and hand it to Fetch, which decides whether the saved list still fits the
 * room, sends, and lets Merge fold the answer into that list; the lists of the last fetch then
 * tell a screen what to add, remove and rewrite. The three post requests go through Post. Fetch
 * and Post share one flag, so a call made while another is under way is refused through its
 * callback. SceneObject has to be set before anything is sent.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One chat room: fetches what is new, keeps what has been seen, and posts. Screens decide when.</summary>
public sealed partial class MenuChatManager
{
    private const float DEFAULT_TEAM_CHAT_POLLING_SECOND = 20;

    /// <summary>Through which it sends.</summary>
    public SceneObject? SceneObject { get; set; }

    /// <summary>Oldest first.</summary>
    public List<ChatPostInfo> SavedChatPostInfoList { get; } = [];

    // What the last fetch brought.
    public List<ChatPostInfo> ChatPostInfoList { get; private set; } = [];
    public List<long> DeleteChatPostIDList { get; private set; } = [];
    public List<ChatPostInfo> AppendFetchChatPostInfoList { get; private set; } = [];

    /// <summary>Minutes until the room closes; -1 where it doesn't.</summary>
    public int RemineTimeMinute { get; private set; }
    public float TeamChatPollingSecond { get; private set; } = DEFAULT_TEAM_CHAT_POLLING_SECOND;
    /// <summary>
    /// Set just before sending and cleared first thing in both answer handlers, so a callback can
    /// start the next request straight away.
    /// </summary>
    private bool m_flag_request;

    /// <summary>Nobody has written in the room yet.</summary>
    private bool m_is_empty;

    /// <summary>Why the server has refused the room. The player has read it, and isn't told again while it stays so.</summary>
    private int m_refusal;
    private ChatType m_saved_chat_type;
    private long m_saved_chat_room_id;

    /// <summary>
    /// Each call makes a new manager with its own list and flag; to share a room's posts, pass the
    /// same object on.
    /// </summary>
    public static MenuChatManager GetInstance() => new();

    public ChatPost? SavedChatLastPost => SavedChatPostInfoList.LastOrDefault()?.Post;
    public IEnumerable<long> SavedChatUpdateCheckRequiredPostIdList =>
        SavedChatPostInfoList.Where(info => info.IsUpdateCheckRequired).Select(info => info.Post.chatPostId);

    /// <summary>It takes no further request now.</summary>
    public bool IsBusy => m_flag_request;

    public bool CheckSavedChatPost(ChatType type, long room_id) => m_saved_chat_type == type && m_saved_chat_room_id == room_id;

    /// <summary>What has come after a post; without one the newest.</summary>
    /// <param name="update_ids">Posts whose body may have changed: only a team's room brings them again.</param>
    public void RequestFetch(ChatType type, long room_id, ChatPost? last, IEnumerable<long>? update_ids, Action<bool>? on_finished)
    {
        long id = last?.chatPostId ?? 0;
        uint time = last?.timestamp ?? 0;
        switch (type)
        {
            case ChatType.UserCup:
                RequestUserCupChatFetch((int)room_id, id, time, on_finished);
                break;
            case ChatType.Team:
                RequestTeamChatFetch((int)room_id, id, time, update_ids, on_finished);
                break;
            case ChatType.UgcStation:
                RequestUgcStationChatFetch(room_id, id, time, on_finished);
                break;
            default:
                // Answered at once, since callers such as a polling loop wait for the callback.
                on_finished?.Invoke(false);
                break;
        }
    }

    public void RequestUserCupChatFetch(int user_cup_id, long last_id, uint last_timestamp, Action<bool>? on_finished) =>
        Fetch(
            ChatType.UserCup,
            user_cup_id,
            last_id,
            last_timestamp,
            Api.ChatUserCupFetch,
            () =>
                new()
                {
                    userCupId = user_cup_id,
                    lastGetChatPostId = last_id,
                    lastGetChatPostTimestamp = last_timestamp,
                },
            response =>
            {
                Merge(response.newChatPostList, response.deletedChatPostIdList, response.appendFetchChatPostList, response.fetchPostMax);
                RemineTimeMinute = response.remainTimeMinute;
            },
            on_finished
        );

    public void RequestUgcStationChatFetch(long station_id, long last_id, uint last_timestamp, Action<bool>? on_finished) =>
        Fetch(
            ChatType.UgcStation,
            station_id,
            last_id,
            last_timestamp,
            Api.ChatStationFetch,
            () =>
                new()
                {
                    stationId = station_id,
                    lastGetChatPostId = last_id,
                    lastGetChatPostTimestamp = last_timestamp,
                },
            response =>
            {
                Merge(response.newChatPostList, response.deletedChatPostIdList, response.appendFetchChatPostList, response.fetchPostMax);
                RemineTimeMinute = response.remainTimeMinute;
            },
            on_finished
        );

    public void RequestTeamChatFetch(
        int team_id,
        long last_id,
        uint last_timestamp,
        IEnumerable<long>? update_ids,
        Action<bool>? on_finished
    ) =>
        Fetch(
            ChatType.Team,
            team_id,
            last_id,
            last_timestamp,
            Api.ChatTeamFetch,
            () =>
                new()
                {
                    teamId = team_id,
                    lastGetChatPostId = last_id,
                    lastGetChatPostTimestamp = last_timestamp,
                    appendFetchChatPostIdList = [.. update_ids ?? []],
                },
            response =>
            {
                Merge(response.newChatPostList, response.deletedChatPostIdList, response.appendFetchChatPostList, response.fetchPostMax);
                RemineTimeMinute = -1;
                // The server sets the pace: 5000 gives 5 seconds.
                TeamChatPollingSecond = response.waitPollingMilliSecond / 1000f;
            },
            on_finished
        );

    private void Fetch<TRequest, T>(
        ChatType type,
        long room_id,
        long last_id,
        uint last_timestamp,
        Command<TRequest, T> command,
        Func<TRequest> request,
        Action<T> received,
        Action<bool>? on_finished
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (SceneObject == null || m_flag_request)
        {
            on_finished?.Invoke(false);
            return;
        }
        // Emptied before sending, so after a refusal or a dead line a screen finds nothing from
        // the fetch before.
        ChatPostInfoList = [];
        DeleteChatPostIDList = [];
        AppendFetchChatPostInfoList = [];
        // This and the next value look at the room of the last fetch, so they have to be worked
        // out before the saved type and id are overwritten below.
        int known_refusal = CheckSavedChatPost(type, room_id) ? m_refusal : 0;
        // The saved posts stay only if the answer can continue them. With last_id 120 and a time
        // it brings what came later, which is added; with 0 and posts in the list the answer
        // starts from the newest, so the list is dropped first. A room found empty counts as known
        // even with 0, as there is nothing to lose.
        bool is_known = CheckSavedChatPost(type, room_id) && (m_is_empty || last_id > 0 && last_timestamp != 0);
        if (!is_known)
        {
            SavedChatPostInfoList.Clear();
            m_is_empty = false;
        }
        m_saved_chat_type = type;
        m_saved_chat_room_id = room_id;
        m_flag_request = true;
        HTTPConnection connection = SceneObject!.HTTPRequest(command, request());
        if (is_known || known_refusal != 0)
            connection.AskInPassing(); // who is writing hears of a dead line when he sends
        // The same refusal then arrives through OnSuccess as a forced success, not through
        // OnError.
        if (known_refusal != 0)
            connection.WithIgnoreErrorCode(known_refusal);
        connection.OnSuccess.AddListener(done =>
        {
            m_flag_request = false;
            m_refusal = done.ResultOnForcedSuccess;
            // A forced success carries a refusal, not posts: the saved list and m_is_empty stay as
            // they are and the caller hears false.
            if (!done.DidForcedSuccess && done.Response is T response)
            {
                received(response);
                // Read after the merge, which may also have deleted the last post.
                m_is_empty = SavedChatPostInfoList.Count == 0;
            }
            on_finished?.Invoke(!done.DidForcedSuccess);
        });
        connection.OnError.AddListener(failed =>
        {
            m_flag_request = false;
            // A dead line says nothing about the room, so no refusal is kept and the next one
            // isn't ignored.
            m_refusal = failed.IsNetworkError ? 0 : failed.Result;
            // The player is no longer in the team, so the team's screens are left before the
            // caller hears of the failure.
            if (type == ChatType.Team && failed.Result == ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM)
                MenuTeamManager.LeaveScreens();
            on_finished?.Invoke(false);
        });
    }

    /// <summary>
    /// Works on the saved list in a fixed order: add, rewrite, delete, cut. Deleting after adding
    /// also removes a post that is in both lists, and cutting last counts only what is left. With
    /// 48 saved, 5 new, none deleted and a limit of 50, the 3 oldest go and their ids join
    /// DeleteChatPostIDList.
    /// </summary>
    internal void Merge(List<ChatPost>? added, List<long>? deleted, List<ChatPost>? updated, int fetch_post_max)
    {
        ChatPostInfoList = [.. (added ?? []).Select(post => new ChatPostInfo(post))];
        DeleteChatPostIDList = [.. deleted ?? []];
        AppendFetchChatPostInfoList = [.. (updated ?? []).Select(post => new ChatPostInfo(post))];
        // Who asks may not know yet what an answer to another screen has brought.
        HashSet<long> known = [.. SavedChatPostInfoList.Select(saved => saved.Post.chatPostId)];
        // ChatPostInfoList keeps the ones skipped here, because a screen whose own last post is
        // older still needs them.
        SavedChatPostInfoList.AddRange(ChatPostInfoList.Where(info => !known.Contains(info.Post.chatPostId)));
        // Only the body is taken over, into the object that is already saved, so its PlateHeight
        // and any reference a screen holds stay. Posts that aren't saved are passed over.
        foreach (ChatPostInfo info in AppendFetchChatPostInfoList)
            SavedChatPostInfoList.Find(saved => saved.Post.chatPostId == info.Post.chatPostId)?.SetPostBody(info.Post.postBody);
        SavedChatPostInfoList.RemoveAll(saved => DeleteChatPostIDList.Contains(saved.Post.chatPostId));
        // Screens drop the oldest like deleted ones.
        int excess = SavedChatPostInfoList.Count - fetch_post_max;
        if (excess <= 0)
            return;
        // The ids must be read before the posts are removed, as Take looks at the same list.
        DeleteChatPostIDList.AddRange(SavedChatPostInfoList.Take(excess).Select(saved => saved.Post.chatPostId));
        SavedChatPostInfoList.RemoveRange(0, excess);
    }

    /// <summary>
    /// The text isn't put into the saved list here; it shows up there when a fetch brings it back.
    /// </summary>
    public void RequestUserCupChatPost(
        int user_cup_id,
        int type,
        string text,
        Action<(bool posted, bool answered)>? on_finished,
        string destination_id = "",
        long reply_id = 0
    ) =>
        Post(
            Api.ChatUserCupPost,
            new()
            {
                userCupId = user_cup_id,
                postType = type,
                postBody = text,
                destinationId = destination_id,
                replyId = reply_id,
            },
            on_finished
        );

    public void RequestTeamChatPost(
        int team_id,
        int type,
        string text,
        Action<(bool posted, bool answered)>? on_finished,
        string destination_id = "",
        long reply_id = 0
    ) =>
        Post(
            Api.ChatTeamPost,
            new()
            {
                teamId = team_id,
                postType = type,
                postBody = text,
                destinationId = destination_id,
                replyId = reply_id,
            },
            on_finished
        );

    public void RequestUgcStationChatPost(
        long station_id,
        int type,
        string text,
        Action<(bool posted, bool answered)>? on_finished,
        string destination_id = "",
        long reply_id = 0
    ) =>
        Post(
            Api.ChatStationPost,
            new()
            {
                stationId = station_id,
                postType = type,
                postBody = text,
                destinationId = destination_id,
                replyId = reply_id,
            },
            on_finished
        );

    /// <summary>Not answered = the network failed: the player may try the same text again.</summary>
    private void Post<TRequest, T>(Command<TRequest, T> command, TRequest request, Action<(bool posted, bool answered)>? on_finished)
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        if (!SceneObject.IsAlive() || m_flag_request)
        {
            // A busy manager gives (false, true) and a missing scene (false, false), so a text
            // refused only for coming too early isn't taken for a network failure.
            on_finished?.Invoke((false, SceneObject.IsAlive()));
            return;
        }
        m_flag_request = true;
        HTTPConnection connection = SceneObject.HTTPRequest(command, request);
        connection.OnSuccess.AddListener(_ => Finish(posted: true, answered: true));
        connection.OnError.AddListener(failed => Finish(posted: false, !failed.IsNetworkError));

        // Both handlers end here. The flag is cleared before the callback, which may want to fetch
        // the new post at once.
        void Finish(bool posted, bool answered)
        {
            m_flag_request = false;
            on_finished?.Invoke((posted, answered));
        }
    }

    public void RequestUserCupInviteTeam(int user_cup_id, Action<bool>? on_finished)
    {
        // Doesn't touch m_flag_request, so it can go out during a fetch and doesn't hold one up.
        if (!SceneObject.IsAlive())
            on_finished?.Invoke(false);
        else
            SceneObject.Send(Api.UserCupInviteTeam, new() { userCupId = user_cup_id }, response =>
                on_finished?.Invoke(response is not null)
            );
    }

    /// <summary>The machine of a time that somebody has shown.</summary>
    public void RequestTeamCourseGetRecordMachine(long race_entry_id, Action<Protocol.Records.Machine?> on_finished)
    {
        // The callback isn't optional here and gets null alike for a lost scene, a failed request
        // or an answer without a machine.
        if (!SceneObject.IsAlive())
            on_finished(null);
        else
            SceneObject.Send(Api.TeamCourseGetRecordMachine, new() { raceEntryId = race_entry_id }, response =>
                on_finished(response?.machine)
            );
    }
}
