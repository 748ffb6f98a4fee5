using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A chat room over its opener: a board to write on, and the game's own news beside it.</summary>
[SceneBehaviour]
public sealed partial class MenuUserCupEntryChat : Component
{
    private const float CHAT_POLLING_SECONDS = 5;
    private const int TEXT_LIMIT = 140, MINUTES_AN_HOUR = 60;

    [SceneData] private Label m_text_title = null!;
    [SceneData] private Label? m_text_warning;
    [SceneData] private ScrollView m_scroll_rect = null!;
    [SceneData] private RectTransform m_obj_content = null!;
    [SceneData] private GameObject m_obj_input_layout = null!;
    [SceneData] private InputField m_input = null!;
    [SceneData] private GameObject? m_obj_no_item;
    [SceneData] private GameObject? m_obj_destination;
    [SceneData] private Label? m_text_destination;
    [SceneData] private List<UIImageContainer> m_image_tab = [];
    [SceneData] private List<GameObject> m_obj_tab_badge = [];
    private readonly List<UserCupChatPlate> m_plates = [];
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = null!;
    private ChatTabType m_tab_type;
    private ChatPost? m_reply;
    private bool m_is_closed;

    private MenuChatManager Manager => m_args.Manager;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        if (args.FirstOrDefault() is not SceneArgs given) return;
        m_args = given;
        m_text_title.Text = given.RoomName;
        m_input.MaxLength = TEXT_LIMIT;
        SetReply(null);
        SelectTab((int)ChatTabType.BulletinBoard);
        ShowGuideline(given.ChatType);
        StartRoutine(Poll());
    }

    private IEnumerator Poll()
    {
        while (true)
        {
            bool is_answered = false;
            Fetch(() => is_answered = true);
            while (!is_answered) yield return null;
            yield return new WaitSeconds(CHAT_POLLING_SECONDS);
        }
    }

    private void Fetch(Action on_finished)
    {
        ChatPost? last = Manager.SavedChatLastPost;
        (long id, uint time) = (last?.chatPostId ?? 0, last?.timestamp ?? 0);
        if (m_args.ChatType == ChatType.UserCup) Manager.RequestUserCupChatFetch((int)m_args.RoomID, id, time, Received);
            else if (m_args.ChatType == ChatType.Team)
                Manager.RequestTeamChatFetch((int)m_args.RoomID, id, time, Manager.SavedChatUpdateCheckRequiredPostIdList, Received);
        else Manager.RequestUgcStationChatFetch(m_args.RoomID, id, time, Received);

        void Received(bool result)
        {
            if (!IsDestroyed && result) TakeNews();
            on_finished();
        }
    }

    private void TakeNews()
    {
        foreach (UserCupChatPlate plate in m_plates.Where(plate => Manager.DeleteChatPostIDList.Contains(plate.Info.Post.chatPostId))
            .ToArray())
        {
            m_plates.Remove(plate);
            Destroy(plate.GameObject);
        }
        foreach (UserCupChatPlate plate in m_plates.Where(plate =>
            Manager.AppendFetchChatPostInfoList.Exists(info => info.Post.chatPostId == plate.Info.Post.chatPostId))) plate.UpdateView();
        bool is_at_end = m_scroll_rect.NormalizedPosition.Y < 0.05f || Manager.ChatPostInfoList.Exists(info => info.Post.isMine);
        Manager.ChatPostInfoList.ForEach(AddPlate);
        UpdateView();
        if (is_at_end) OnClickedButtonToEnd();
        int minutes = Manager.RemineTimeMinute;
        m_is_closed = m_args.ChatType == ChatType.UserCup && minutes == 0;
        m_text_warning.ShowText(minutes < 1 ? "" : minutes >= MINUTES_AN_HOUR
            ? TextTable.GetText("TEXT_ID_BBS_END_TEXT", minutes / MINUTES_AN_HOUR) : TextTable.GetText("TEXT_ID_BBS_END_TEXT_1", minutes));
    }

    private void AddPlate(ChatPostInfo info)
    {
        if (info.GetCategory() != m_tab_type) return;
        Action? reply = info.Post.isMine || m_tab_type == ChatTabType.Topics ? null : () => SetReply(info.Post);
        ChatPostInfo? answered = info.Post.replyId <= 0 ? null
            : Manager.SavedChatPostInfoList.Find(one => one.Post.chatPostId == info.Post.replyId);
        if (UserCupChatPlate.Instantiate(info, m_obj_content, reply, ActionOf(info), answered) is not { } made) return;
        made.ShowMark(m_tab_type == ChatTabType.Topics ? "" : MarkOf(info.Post, m_args));
        m_plates.Add(made);
    }

    /// <summary>The room's owner, and in a team whoever has left it since.</summary>
    internal static string MarkOf(ChatPost post, SceneArgs room)
    {
        if (post.profileId.Length == 0) return "";
        if (post.profileId == room.OwnerID) return room.ChatType == ChatType.Team ? "TEXT_ID_UI_LEADER_NAME" : "TEXT_ID_UI_CHAT_HOST";
        bool is_known = post.isMine || room.ChatType != ChatType.Team || room.Members is not { Count: > 0 } members
            || members.Exists(member => member.ProfileId == post.profileId);
        return is_known ? "" : "TEXT_ID_UI_CHAT_LEFT";
    }

    public void SelectTab(int tab)
    {
        m_tab_type = (ChatTabType)tab;
        m_plates.ForEach(plate => Destroy(plate.GameObject));
        m_plates.Clear();
        if (Manager.CheckSavedChatPost(m_args.ChatType, m_args.RoomID)) Manager.SavedChatPostInfoList.ForEach(AddPlate);
        m_obj_input_layout.SetActive(m_tab_type == ChatTabType.BulletinBoard);
        for (int i = 0; i < m_image_tab.Count; i++) m_image_tab[i].Index = i == tab ? 0 : 1;
        UpdateView();
        OnClickedButtonToEnd();
    }

    private void UpdateView()
    {
        for (int i = 0; i < m_plates.Count; i++) m_plates[i].ShowDate(i > 0 ? m_plates[i - 1] : null);
        m_obj_no_item.OrNull()?.SetActive(m_plates.Count == 0);
        var room = (CacheDataChatConfirmed.ChatType)m_args.ChatType;
        if (m_plates.LastOrDefault() is { } last)
        {
            CacheDataHolder.ChatConfirmed.SetConfirmed(room, m_args.RoomID, (CacheDataChatConfirmed.ChatTabType)m_tab_type,
                last.Info.Post.timestamp, m_args.CacheDurationAt);
            CacheDataHolder.ChatConfirmed.Save();
            if (m_args.ChatType == ChatType.UgcStation)
                MenuChatManager.SaveLocalDataLastUgcStationChatPostId(m_args.RoomID, last.Info.Post.chatPostId);
            else if (m_args.ChatType == ChatType.Team) MenuChatManager.SaveLocalDataLastTeamChatPostUnixtime(last.Info.Post.timestamp);
        }
        for (int i = 0; i < m_obj_tab_badge.Count; i++)
        {
            ChatPostInfo? newest = Manager.SavedChatPostInfoList.FindLast(info => info.GetCategory() == (ChatTabType)i);
            m_obj_tab_badge[i].SetActive(newest is not null && !CacheDataHolder.ChatConfirmed.IsConfirmed(room, m_args.RoomID,
                (CacheDataChatConfirmed.ChatTabType)i, newest.Post.timestamp));
        }
    }

    private void SetReply(ChatPost? post)
    {
        m_reply = post;
        m_obj_destination.OrNull()?.SetActive(post is not null);
        if (m_text_destination != null) m_text_destination!.Text = "→ " + post?.userName;
        if (post is not null) m_input.Focus();
    }

    public void OnClickedButtonNoReply() => SetReply(null);

    public void OnClickedButtonSend()
    {
        string text = TextFilterUtility.Filter(m_input.Text).Trim();
        bool is_closed_everywhere = HTTPQueue.CloseChatAt >= 1 && TimeUtility.GetNowUnixTime() >= HTTPQueue.CloseChatAt;
        if (is_closed_everywhere) MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BBS_END_TEXT_3");
        else if (text.Length > 0) Send(text, ChatPostType.Normal);
    }

    public void OnClickedButtonStamp() => StampIDList.InstantiateDialog(stamp => Send(stamp, ChatPostType.Stamp));

    private bool m_is_posting;

    /// <summary>What couldn't be sent stays in the field.</summary>
    private void Send(string text, ChatPostType type)
    {
        if (m_is_closed)
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BBS_END_TEXT_2");
            return;
        }
        if (m_is_posting) return;
        m_is_posting = true;
        Post();

        // Posts that are just being fetched come first.
        void Post()
        {
            if (IsDestroyed) return;
            if (Manager.IsBusy)
            {
                MenuUtility.WaitCount(1, Post);
                return;
            }
            long reply = m_reply?.chatPostId ?? 0;
            if (m_args.ChatType == ChatType.UserCup) Manager.RequestUserCupChatPost((int)m_args.RoomID, (int)type, text, Sent, "", reply);
        else if (m_args.ChatType == ChatType.Team) Manager.RequestTeamChatPost((int)m_args.RoomID, (int)type, text, Sent, "", reply);
            else Manager.RequestUgcStationChatPost(m_args.RoomID, (int)type, text, Sent, "", reply);
        }

        void Sent((bool posted, bool answered) result)
        {
            m_is_posting = false;
            if (IsDestroyed || !result.posted) return;
            if (type == ChatPostType.Normal) m_input.Text = "";
            SetReply(null);
            Fetch(static () => { });
        }
    }

    // once it is laid out
    public void OnClickedButtonToEnd() => MenuUtility.WaitCount(4,
        () => { if (!IsDestroyed) m_scroll_rect.NormalizedPosition = Vector2.Zero; });
    public void OnClickedButtonBack() => m_scene_object.CloseSelfScene();
}
