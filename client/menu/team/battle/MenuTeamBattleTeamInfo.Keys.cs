/*
 * Handles the taps on the team screen and turns them into scene changes, dialogs or message boxes.
 * Closing, the main key and changing the course first ask LeavesForNewPhase and stop if it returns
 * true, so they don't act on a phase that has ended. The preview, team dialog and ranking keys
 * skip that question and only check that what they need is there.
 */
using static Tavrin.Client.Menu.MenuTeamManager;
using RaceType = Tavrin.Client.Menu.MenuRaceSelectManager.RaceType;

namespace Tavrin.Client.Menu;

// The screen's keys. A phase that is over leads to its announcement first.
public sealed partial class MenuTeamBattleTeamInfo
{
    public void OnClickedButtonClose()
    {
        if (m_manager.LeavesForNewPhase())
            return;
        SoundUtility.PlayMenuSE_TAPCANCEL();
        GoBack();
    }

    /// <summary>
    /// Reads the same phase and entry state from which updateView picks the key's label, so the two
    /// must change together. Without an entry, the phases after Entry match no case and the tap
    /// only sounds.
    /// </summary>
    public void OnClickedButtonDecide()
    {
        if (m_manager.LeavesForNewPhase())
            return;
        bool has_entered = m_manager.CheckTeamBattleEntry();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        switch (m_manager.CurrentTeamBattlePhaseType)
        {
            // The leader's case must stand first: the next one doesn't check IsLeading and would
            // catch the leader too.
            case TeamBattlePhaseType.Entry when !has_entered && m_manager.IsLeading:
                MenuTeamCourse.ChangeScene(m_manager, MenuTeamCourse.CourseType.TeamBattle);
                break;
            case TeamBattlePhaseType.Entry when !has_entered:
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_BATTLE_ATTENTION_RACE_ENTRY_NO_COURSE");
                break;
            case TeamBattlePhaseType.Entry or TeamBattlePhaseType.Match when has_entered:
                Race(RaceType.TeamBattleTestRun);
                break;
            case TeamBattlePhaseType.Attack when has_entered:
                Race(RaceType.TeamBattleAttack);
                break;
            case TeamBattlePhaseType.Aggregate when has_entered:
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CAUTION_TEAM_BATTLE_AGGREGATE");
                break;
            case TeamBattlePhaseType.Result when has_entered:
                MenuTeamBattleMain.ChangeScene(m_manager);
                break;
        }
    }

    private void Race(RaceType type) => MenuRaceSelectManageScene.ChangeScene(manager: null, type, entry_info: null, m_manager);

    public void OnClickedButtonPreview()
    {
        if (m_manager.TeamBattleCourse?.course is not { } course)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(course);
    }

    public void OnClickedButtonChangeCourse()
    {
        if (m_manager.LeavesForNewPhase())
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Checked again although updateView shows this key only in Entry, since the phase may have
        // moved on after the last drawing.
        if (m_manager.CurrentTeamBattlePhaseType == TeamBattlePhaseType.Entry)
            MenuTeamCourse.ChangeScene(m_manager, MenuTeamCourse.CourseType.TeamBattle);
    }

    public void OnClickedButtonTeamInfo()
    {
        if (!m_manager.IsTeamJoin() || m_manager.TeamBattleTeamInfo is null)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        InstantiateTeamInfoDialog(m_manager, SceneID.TeamBattleTeamInfo, on_leave_team: null);
    }

    public void OnClickedButtonTeamBattleRanking()
    {
        if (!m_manager.IsTeamJoin() || m_manager.TeamBattleInfo is null || !IsOwn)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        ChangeSceneTeamBattleRanking(m_manager, SceneID.TeamBattleTeamInfo, on_error: null);
    }
}
