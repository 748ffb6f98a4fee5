using System.Collections;

namespace Tavrin.Client.Menu;

// The latest posts, the newest on top; what came together is shown one after the other.
public sealed partial class MenuTeamHome
{
    private const int CHAT_PLATE_NUM = 3,
        CHAT_POST_KEEP_MAX = 100;
    private const float CHAT_TEXT_CHANGE_SECONDS = 2;

    [SceneData]
    private RectTransform m_parent_team_home_chat_plate = null!;

    [SceneData]
    private GameObject m_obj_silent = null!;
    private readonly MenuChatManager m_chat_manager = MenuChatManager.GetInstance();
    private readonly List<TeamHomeChatPlate> m_chat_plate_list = [];

    /// <summary>Oldest first.</summary>
    private readonly List<ChatPostInfo> m_chat_post_info_list = [];
    private Routine? m_routine_polling,
        m_routine_chat;

    private void setupTeamHomeChat()
    {
        while (
            m_chat_plate_list.Count < CHAT_PLATE_NUM
            && TeamHomeChatPlate.Instantiate(m_parent_team_home_chat_plate, OnClickedButtonChat) is { } plate
        )
            m_chat_plate_list.Add(plate);
        setChatText(true);
    }

    private void startPolling(bool wait_request)
    {
        m_routine_polling?.Stop();
        m_routine_polling = StartRoutine(Poll(wait_request));
    }

    private void stopPolling()
    {
        m_routine_polling?.Stop();
        m_routine_chat?.Stop();
        m_routine_polling = null;
        m_routine_chat = null;
    }

    private IEnumerator Poll(bool waits)
    {
        while (m_manager.TeamInfo is { } team)
        {
            if (waits)
                yield return new WaitSeconds(m_chat_manager.TeamChatPollingSecond);
            waits = true;
            bool? is_fetched = null; // not answered yet
            bool is_first = m_chat_post_info_list.Count == 0;
            Protocol.Records.ChatPost? last = m_chat_post_info_list.LastOrDefault()?.Post;
            m_chat_manager.RequestTeamChatFetch(team.userTeamId, last?.chatPostId ?? 0, last?.timestamp ?? 0, update_ids: null, result =>
                is_fetched = result
            );
            while (is_fetched is null)
                yield return null;

            m_obj_silent.SetActive(is_fetched == true && is_first && m_chat_manager.SavedChatPostInfoList.Count == 0);
            m_chat_post_info_list.AddRange(
                is_first ? m_chat_manager.ChatPostInfoList.TakeLast(CHAT_PLATE_NUM) : m_chat_manager.ChatPostInfoList
            );
            if (m_chat_post_info_list.Count > CHAT_POST_KEEP_MAX)
                m_chat_post_info_list.RemoveRange(0, m_chat_post_info_list.Count - CHAT_POST_KEEP_MAX);
            restartChatText(is_first);
            // The way in has just asked for the team; whoever comes back from a screen or the chat may have missed something there.
            bool has_just_come = is_first && m_manager.LastCheckedPostAt == 0;
            if (!m_manager.CheckChatInfo(m_chat_manager) || has_just_come)
                continue;
            StartRoutine(teamHomeUpdate()); // it begins to poll again
            yield break;
        }
    }

    private void restartChatText(bool is_first)
    {
        if (m_routine_chat is null or { IsOver: true })
            m_routine_chat = StartRoutine(Tick(is_first));
    }

    private IEnumerator Tick(bool is_first)
    {
        for (; ; is_first = false)
        {
            setChatText(is_first);
            m_chat_manager.SaveLocalDataLastTeamChatPostUnixtime();
            yield return new WaitSeconds(CHAT_TEXT_CHANGE_SECONDS);
        }
    }

    private void setChatText(bool is_first)
    {
        int newest = Math.Min(is_first ? CHAT_PLATE_NUM - 1 : CHAT_PLATE_NUM, m_chat_post_info_list.Count - 1);
        for (int i = 0; i < m_chat_plate_list.Count; i++)
            m_chat_plate_list[i]
                .UpdatePlate(
                    newest - i >= 0 ? m_chat_post_info_list[newest - i] : null,
                    m_manager.TeamInfo is { } team ? ChatMemberInfo.Of(team) : null,
                    m_manager.TeamInfo?.leaderProfileId ?? ""
                );
        if (!is_first && m_chat_post_info_list.Count > CHAT_PLATE_NUM)
            m_chat_post_info_list.RemoveAt(0);
    }

    public void OnClickedButtonChat()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_manager.TeamInfo is not { userTeamId: > 0 } team)
            return;
        stopPolling();
        MenuUserCupEntryChat.OpenScene(
            m_scene_object,
            m_chat_manager,
            ChatType.Team,
            team.userTeamId,
            team.name,
            team.leaderProfileId,
            updateChatMemberList
        );
    }

    private void updateChatMemberList(bool forced_request, Action<List<ChatMemberInfo>?, string?> on_received)
    {
        if (forced_request)
            m_manager.RequestTeamHome(_ => Tell(), pointcheck: false);
        else
            Tell();

        void Tell() => on_received(MenuTeamManager.GetChatMemberList(m_manager.TeamInfo), m_manager.TeamInfo?.leaderProfileId);
    }
}
