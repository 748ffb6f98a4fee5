/*
 * Keeps the team chat on the home up to date with two routines: Poll fetches posts into
 * m_chat_lines, and Tick draws them one after the other. stopPolling ends both, while startPolling
 * replaces only Poll, which sets Tick going again after its fetch. When CheckChatInfo reports
 * something, Poll hands over to teamHomeUpdate and ends.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

// The latest posts, the newest on top; what came together is shown one after the other.
public sealed partial class MenuTeamHome
{
    private const int CHAT_PLATE_NUM = 3;

    [SceneData]
    private RectTransform m_parent_team_home_chat_plate = null!;

    [SceneData]
    private GameObject m_obj_silent = null!;
    private readonly MenuChatManager m_chat_manager = MenuChatManager.GetInstance();
    private readonly ChatLines m_chat_lines = new();
    private Routine? m_routine_polling,
        m_routine_chat;

    private void setupTeamHomeChat()
    {
        m_chat_lines.Make(CHAT_PLATE_NUM, m_parent_team_home_chat_plate);
        setChatText();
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

    /// <summary>
    /// TeamInfo is read again each round, so the loop ends by itself once there is no team. waits
    /// only spares the first round its pause; the later ones all wait.
    /// </summary>
    private IEnumerator Poll(bool waits)
    {
        while (m_manager.TeamInfo is { } team)
        {
            if (waits)
                yield return new WaitSeconds(m_chat_manager.TeamChatPollingSecond);
            waits = true;
            bool? is_fetched = null; // not answered yet
            bool is_first = m_chat_lines.Last is null;
            m_chat_manager.RequestFetch(ChatType.Team, team.userTeamId, m_chat_lines.Last, update_ids: null, result => is_fetched = result);
            while (is_fetched is null)
                yield return null;

            m_obj_silent.SetActive(is_fetched == true && is_first && m_chat_manager.SavedChatPostInfoList.Count == 0);
            if (is_first)
                m_chat_lines.Show(m_chat_manager.ChatPostInfoList);
            else
                m_chat_lines.Add(m_chat_manager.ChatPostInfoList);
            restartChatText();
            // The way in has just asked for the team; whoever comes back from a screen or the chat may have missed something there.
            bool has_just_come = is_first && m_manager.LastCheckedPostAt == 0;
            // CheckChatInfo stands first so that it also runs on the way in, where its answer is
            // then passed over.
            if (!m_manager.CheckChatInfo(m_chat_manager) || has_just_come)
                continue;
            // It has to be a routine of its own: it begins with stopPolling, which would stop it
            // too if it ran inside this one.
            StartRoutine(teamHomeUpdate()); // it begins to poll again
            yield break;
        }
    }

    private void restartChatText()
    {
        // A running Tick is left alone, so that new posts do not cut short the one on show.
        if (m_routine_chat is null or { IsOver: true })
            m_routine_chat = StartRoutine(Tick());
    }

    private IEnumerator Tick()
    {
        // MoveOn comes after the wait, so the current post is drawn before the first step forward.
        for (; ; m_chat_lines.MoveOn())
        {
            setChatText();
            m_chat_manager.SaveLocalDataLastTeamChatPostUnixtime();
            yield return new WaitSeconds(ChatLines.SECONDS_A_POST);
        }
    }

    private void setChatText() =>
        m_chat_lines.Draw(MenuTeamManager.GetChatMemberList(m_manager.TeamInfo), m_manager.TeamInfo?.leaderProfileId ?? "");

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
        // The result is dropped: Tell reads TeamInfo when it runs, so after a failed request it
        // passes on what the manager still holds.
        if (forced_request)
            m_manager.RequestNewTeamHome(_ => Tell());
        else
            Tell();

        void Tell() => on_received(MenuTeamManager.GetChatMemberList(m_manager.TeamInfo), m_manager.TeamInfo?.leaderProfileId);
    }
}
