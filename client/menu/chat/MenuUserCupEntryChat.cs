/*
 * Runs an open chat room. OnInitializeEnd takes the arguments, on which nearly everything else
 * relies, and starts Poll, which shows the board and then fetches again and again. An answer goes
 * through TakeNews, which changes the lines, moves the view and sets the closing notice, while
 * SelectTab rebuilds the list from the posts that the manager has saved. Both end in UpdateView,
 * which records what has been read and sets the badges.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A chat room over its opener: a board to write on, and the game's own news beside it.</summary>
[SceneBehaviour]
public sealed partial class MenuUserCupEntryChat : Component
{
    /// <summary>
    /// Counted from the answer, not from the request: if an answer takes 2 seconds, the next poll
    /// starts about 7 seconds after the last.
    /// </summary>
    private const float CHAT_POLLING_SECONDS = 5;
    private const int TEXT_LIMIT = 140,
        MINUTES_AN_HOUR = 60;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_warning = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_input_layout = null!;

    [SceneData]
    private GameObject m_obj_no_item = null!;

    [SceneData]
    private Label m_text_no_item = null!;

    /// <summary>
    /// In the order of ChatTabType, as the position is compared with the tab's number. Picture 0 is
    /// the selected look, 1 the other.
    /// </summary>
    [SceneData]
    private List<UIImageContainer> m_image_tab = [];

    /// <summary>
    /// The position is cast to ChatTabType, so the order has to follow that enum.
    /// </summary>
    [SceneData]
    private List<GameObject> m_obj_tab_badge = [];
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = null!;
    /// <summary>
    /// AddPosts lets only posts of this category through, so it must be set before the lines are
    /// built.
    /// </summary>
    private ChatTabType m_tab_type;
    /// <summary>
    /// Set with each successful fetch, so false until the first one. Only the room of a user cup
    /// closes this way.
    /// </summary>
    private bool m_is_closed;

    /// <summary>The room has answered: if it is empty, nobody has written.</summary>
    private bool m_is_read;

    private MenuChatManager Manager => m_args.Manager;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        // Without its arguments the room stays empty and no polling starts.
        if (args.FirstOrDefault() is not SceneArgs given)
            return;
        m_args = given;
        m_text_title.Text = given.RoomName;
        m_input.MaxLength = TEXT_LIMIT;
        m_input.Takes = TextFilterUtility.IsDisplayable; // what would be taken out of the post never stands there
        m_input.Entered.AddListener(OnEntered);
        m_owner_id = given.OwnerID;
        // Set before the first lines are added, since the list fills its places through it.
        List.OnUpdateItemAction = ShowLine;
        // Only the entry for all is offered for now. The member list itself stays null, which
        // counts each writer as known until the members arrive.
        ShowMembers([]);
        ShowGuideline(given.ChatType);
        given.UpdateMemberList?.Invoke(forced_request: false, TakeMembers);
        StartRoutine(Poll());
    }

    private IEnumerator Poll()
    {
        yield return null; // the list stands then
        SelectTab((int)ChatTabType.BulletinBoard);
        // What is saved is shown at once. If a request is still running, the tab is built again
        // after it, and it is the tab that the player may have chosen meanwhile.
        if (Manager.IsBusy)
        {
            while (Manager.IsBusy)
                yield return null;
            SelectTab((int)m_tab_type); // with the posts for which the screen below had asked
        }
        while (true)
        {
            bool is_answered = false;
            Fetch(() => is_answered = true);
            // One request of this loop at a time. A failed fetch is reported as finished too, so
            // the polling goes on after it.
            while (!is_answered)
                yield return null;
            yield return new WaitSeconds(CHAT_POLLING_SECONDS);
        }
    }

    /// <summary>
    /// Asks for what came after the last saved post and for changes to those due for a check. The
    /// callback runs in any case, even after a failure or when the room has been destroyed.
    /// </summary>
    private void Fetch(Action on_finished)
    {
        Manager.RequestFetch(
            m_args.ChatType,
            m_args.RoomID,
            Manager.SavedChatLastPost,
            Manager.SavedChatUpdateCheckRequiredPostIdList,
            result =>
            {
                if (!IsDestroyed && result)
                {
                    TakeNews();
                    // A team announcement or a writer who isn't in the list shows that the members
                    // are out of date, so they are asked for anew.
                    if (Manager.ChatPostInfoList.Exists(TellsOfMembers))
                        m_args.UpdateMemberList?.Invoke(forced_request: true, TakeMembers);
                }
                on_finished();
            }
        );
    }

    private void TakeNews()
    {
        // Read before the lines change, as adding and removing shift the distance to the end.
        bool is_at_end = IsAtEnd;
        RemovePosts(Manager.DeleteChatPostIDList);
        AddPosts(Manager.ChatPostInfoList);
        // These posts add no line of their own here, so the places in view have to be drawn again.
        if (Manager.AppendFetchChatPostInfoList.Count > 0)
            List.Refresh();
        // In the first answer the player's own posts may be old ones, so the view doesn't jump to
        // them. Later an own post comes before staying at the end.
        bool is_first = !m_is_read;
        m_is_read = true;
        UpdateView();
        if (!is_first && Manager.ChatPostInfoList.Find(info => info.Post.isMine) is { } own)
            JumpTo(own.Post.chatPostId);
        else if (is_at_end)
            OnClickedButtonToEnd();
        // 150 minutes are shown as 2 hours, 59 as minutes, and below 1 the notice is empty. Only
        // exactly 0 closes a cup's room; a negative value doesn't.
        int minutes = Manager.RemineTimeMinute;
        m_is_closed = m_args.ChatType == ChatType.UserCup && minutes == 0;
        m_text_warning.ShowText(
            minutes < 1 ? ""
            : minutes >= MINUTES_AN_HOUR ? TextTable.GetText("TEXT_ID_BBS_END_TEXT", minutes / MINUTES_AN_HOUR)
            : TextTable.GetText("TEXT_ID_BBS_END_TEXT_1", minutes)
        );
    }

    public void SelectTab(int tab)
    {
        m_tab_type = (ChatTabType)tab;
        // Lines and list are emptied together, as they share their indexes, and then filled from
        // the saved posts without a request.
        m_lines.Clear();
        List.SetItemList([]);
        if (Manager.CheckSavedChatPost(m_args.ChatType, m_args.RoomID))
            AddPosts(Manager.SavedChatPostInfoList);
        bool is_board = m_tab_type == ChatTabType.BulletinBoard;
        m_obj_input_layout.SetActive(is_board);
        m_text_no_item.Text = TextTable.GetText(is_board ? "TEXT_ID_UI_NO_POSTS" : "TEXT_ID_UI_NO_NEWS");
        GetComponentInChildren<ListKeeper>(includeInactive: true)?.Say(is_board ? "TEXT_ID_UI_KEEPER_CHAT" : "TEXT_ID_UI_KEEPER_NEWS");
        for (int i = 0; i < m_image_tab.Count; i++)
            m_image_tab[i].Index = i == tab ? 0 : 1;
        UpdateView();
        OnClickedButtonToEnd();
    }

    private void UpdateView()
    {
        // Before the first answer an empty list proves nothing, so the notice waits.
        m_obj_no_item.SetActive(m_is_read && m_lines.Count == 0);
        // The last line is a post, never a bare day: whatever stands there counts as read, even if
        // the player hasn't scrolled to it.
        if (m_lines.LastOrDefault() is { } last)
        {
            CacheDataHolder.ChatConfirmed.SetConfirmed(
                m_args.ChatType,
                m_args.RoomID,
                m_tab_type,
                last.Info.Post.timestamp,
                m_args.CacheDurationAt
            );
            CacheDataHolder.ChatConfirmed.Save();
            if (m_args.ChatType == ChatType.UgcStation)
                MenuChatManager.SaveLocalDataLastUgcStationChatPostId(m_args.RoomID, last.Info.Post.chatPostId);
            else if (m_args.ChatType == ChatType.Team)
                MenuChatManager.SaveLocalDataLastTeamChatPostUnixtime(last.Info.Post.timestamp);
        }
        // Runs after the confirmation above, so the tab in view is judged by what was just
        // recorded. The player's own posts raise no badge.
        for (int i = 0; i < m_obj_tab_badge.Count; i++)
        {
            ChatPostInfo? newest = Manager.SavedChatPostInfoList.FindLast(info =>
                info.GetCategory() == (ChatTabType)i && !info.Post.isMine
            );
            m_obj_tab_badge[i]
                .SetActive(
                    newest is not null
                        && !CacheDataHolder.ChatConfirmed.IsConfirmed(m_args.ChatType, m_args.RoomID, (ChatTabType)i, newest.Post.timestamp)
                );
        }
    }

    public void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }
}
