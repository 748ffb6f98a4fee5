using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A chat room over its opener: a board to write on, and the game's own news beside it.</summary>
[SceneBehaviour]
public sealed partial class MenuUserCupEntryChat : Component
{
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
    private RectTransform m_obj_content = null!;

    [SceneData]
    private GameObject m_obj_input_layout = null!;

    [SceneData]
    private GameObject m_obj_no_item = null!;

    [SceneData]
    private Label m_text_no_item = null!;

    [SceneData]
    private List<UIImageContainer> m_image_tab = [];

    [SceneData]
    private List<GameObject> m_obj_tab_badge = [];
    private readonly List<UserCupChatPlate> m_plates = [];
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = null!;
    private ChatTabType m_tab_type;
    private bool m_is_closed;

    /// <summary>The room has answered: if it is empty, nobody has written.</summary>
    private bool m_is_read;
    private Routine? m_way_to_end;

    private MenuChatManager Manager => m_args.Manager;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        if (args.FirstOrDefault() is not SceneArgs given)
            return;
        m_args = given;
        m_text_title.Text = given.RoomName;
        m_input.MaxLength = TEXT_LIMIT;
        m_owner_id = given.OwnerID;
        ShowMembers([]);
        SelectTab((int)ChatTabType.BulletinBoard);
        ShowGuideline(given.ChatType);
        given.UpdateMemberList?.Invoke(forced_request: false, TakeMembers);
        StartRoutine(Poll());
    }

    private IEnumerator Poll()
    {
        while (true)
        {
            bool is_answered = false;
            Fetch(() => is_answered = true);
            while (!is_answered)
                yield return null;
            yield return new WaitSeconds(CHAT_POLLING_SECONDS);
        }
    }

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
                    if (Manager.ChatPostInfoList.Exists(TellsOfMembers))
                        m_args.UpdateMemberList?.Invoke(forced_request: true, TakeMembers);
                }
                on_finished();
            }
        );
    }

    private void TakeNews()
    {
        foreach (
            UserCupChatPlate plate in m_plates.Where(plate => Manager.DeleteChatPostIDList.Contains(plate.Info.Post.chatPostId)).ToArray()
        )
        {
            m_plates.Remove(plate);
            Destroy(plate.GameObject);
        }
        foreach (
            UserCupChatPlate plate in m_plates.Where(plate =>
                Manager.AppendFetchChatPostInfoList.Exists(info => info.Post.chatPostId == plate.Info.Post.chatPostId)
            )
        )
            plate.UpdateView();
        bool is_at_end = HiddenHeight <= 0 || m_scroll_rect.NormalizedPosition.Y < 0.05f;
        Manager.ChatPostInfoList.ForEach(AddPlate);
        m_is_read = true;
        UpdateView();
        if (Manager.ChatPostInfoList.Find(info => info.Post.isMine) is { } own && m_plates.Count > Manager.ChatPostInfoList.Count)
            JumpTo(own.Post.chatPostId);
        else if (is_at_end && Manager.ChatPostInfoList.Count > 0)
            OnClickedButtonToEnd();
        int minutes = Manager.RemineTimeMinute;
        m_is_closed = m_args.ChatType == ChatType.UserCup && minutes == 0;
        m_text_warning.ShowText(
            minutes < 1 ? ""
            : minutes >= MINUTES_AN_HOUR ? TextTable.GetText("TEXT_ID_BBS_END_TEXT", minutes / MINUTES_AN_HOUR)
            : TextTable.GetText("TEXT_ID_BBS_END_TEXT_1", minutes)
        );
    }

    /// <summary>What of the list doesn't fit into its window.</summary>
    private float HiddenHeight => m_obj_content.Rect.Height - m_scroll_rect.RectTransform!.Rect.Height;

    private void AddPlate(ChatPostInfo info)
    {
        if (info.GetCategory() != m_tab_type)
            return;
        if (UserCupChatPlate.Instantiate(info, m_obj_content, WayToReply(info.Post), ActionOf(info), WayToAnswered(info)) is not { } made)
            return;
        made.ShowMark(MarkOf(info.Post));
        made.ShowLock(LockOf(info));
        m_plates.Add(made);
    }

    public void SelectTab(int tab)
    {
        m_tab_type = (ChatTabType)tab;
        m_plates.ForEach(plate => Destroy(plate.GameObject));
        m_plates.Clear();
        if (Manager.CheckSavedChatPost(m_args.ChatType, m_args.RoomID))
            Manager.SavedChatPostInfoList.ForEach(AddPlate);
        m_obj_input_layout.SetActive(m_tab_type == ChatTabType.BulletinBoard);
        m_text_no_item.Text = TextTable.GetText(m_tab_type == ChatTabType.Topics ? "TEXT_ID_UI_NO_NEWS" : "TEXT_ID_UI_NO_POSTS");
        for (int i = 0; i < m_image_tab.Count; i++)
            m_image_tab[i].Index = i == tab ? 0 : 1;
        UpdateView();
        OnClickedButtonToEnd();
    }

    private void UpdateView()
    {
        for (int i = 0; i < m_plates.Count; i++)
            m_plates[i].ShowDate(i > 0 ? m_plates[i - 1] : null);
        m_obj_no_item.SetActive(m_is_read && m_plates.Count == 0);
        if (m_plates.LastOrDefault() is { } last)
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
        for (int i = 0; i < m_obj_tab_badge.Count; i++)
        {
            ChatPostInfo? newest = Manager.SavedChatPostInfoList.FindLast(info => info.GetCategory() == (ChatTabType)i);
            m_obj_tab_badge[i]
                .SetActive(
                    newest is not null
                        && !CacheDataHolder.ChatConfirmed.IsConfirmed(m_args.ChatType, m_args.RoomID, (ChatTabType)i, newest.Post.timestamp)
                );
        }
    }

    public void OnClickedButtonToTop()
    {
        StopRoutine(m_way_to_end);
        m_scroll_rect.StopMoving();
        m_scroll_rect.NormalizedPosition = Vector2.One;
    }

    public void OnClickedButtonToEnd()
    {
        StopRoutine(m_way_to_end);
        m_way_to_end = StartRoutine(GoToEnd());
    }

    /// <summary>Posts take some frames until they have their height, and more when they come into view.</summary>
    private IEnumerator GoToEnd()
    {
        for (int i = 0; i < 4; i++)
            yield return null;
        float hidden = float.NaN;
        for (int i = 0; i < 20 && !m_scroll_rect.IsDragging; i++)
        {
            if (HiddenHeight != hidden)
                m_scroll_rect.NormalizedPosition = Vector2.Zero;
            hidden = HiddenHeight;
            yield return null;
        }
    }

    public void OnClickedButtonBack() => m_scene_object.CloseSelfScene();
}
