/*
 * Carries out what the player picks on the course screen: taking a member's course for time
 * attacks or for a battle, deleting the team's course, emptying its ranking and opening the
 * ranking list. The changes go through Confirm first, and only agreement sends a request through
 * m_manager. The callback then either moves to another scene or refreshes the team's plate in
 * place. After a deletion the plate, the offers' keys and the pictures are brought into line
 * again.
 */
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

// What can be done with the courses: all of it is asked first.
public sealed partial class MenuTeamCourse
{
    private const string SETTING = "TEXT_ID_TEAM_TEAM_COURSE_SETTING_",
        BATTLE_SETTING = "TEXT_ID_TEAM_BATTLE_COURSE_SETTING_";

    /// <summary>
    /// The request names the member whose offer was picked, not a course. Outside a battle the
    /// first branch does everything and returns.
    /// </summary>
    private void Choose(string profile_id)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (!IsBattle)
        {
            SelectDialog? question = Confirm(SETTING + "SET_TO_TC_CONFIRM", SETTING + "SET_TO_TC_TITLE", () =>
                m_manager.RequestTeamCourseSet(profile_id, (is_done, code) =>
                {
                    if (is_done)
                        MenuUtility.InstantiateMessageBoxOk(SETTING + "SET_TO_TC_DONE", () =>
                            MenuTeamTop.ChangeScene(m_manager, flag_auto_home: true)
                        );
                    else
                        LookAgain(code);
                })
            );
            // A missing TeamCourseHome fails the pattern just as a topRecord of 0 does, so the
            // warning needs a real record.
            if (m_manager.TeamCourseHome is { topRecord: > 0 })
                question?.WarnOfLoss(); // the team's times go
            return;
        }
        // Read before anything is sent: after a success it still tells a first entry, which gets
        // the entry effect, from a change of course, which gets a message.
        bool had_entered = m_manager.CheckTeamBattleEntry();
        Confirm(BATTLE_SETTING + "CONFIRM", BATTLE_SETTING + "TITLE", () =>
        {
            if (m_manager.TeamBattleTop is not { } round)
                return;
            // The phase may close while the question stands open, so the time is checked on
            // agreement and no entry is sent after it.
            if (m_manager.CheckTeamBattlePhaseCloseat(m_manager.CurrentTeamBattlePhaseType))
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CAUTION_OUT_PHASE_TEAM_BATTLE_ENTRY", () =>
                    MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false)
                );
            else
                m_manager.RequestTeamBattleEntry(round.roundId, profile_id, code =>
                {
                    if (CheckErrorCodeChangeTeamBattlePhase(code))
                        MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
                    else if (code == ErrorCode.SUCCESS_RESULT && !had_entered)
                        MenuTeamBattlePhaseInfo.ChangeScene(m_manager, flag_entry_effect: true);
                    else if (code == ErrorCode.SUCCESS_RESULT)
                        MenuUtility.InstantiateMessageBoxOk(BATTLE_SETTING + "RESULT", () =>
                            MenuTeamBattleTeamInfo.ChangeScene(m_manager, 0)
                        );
                    else
                        LookAgain(code);
                });
        });
    }

    /// <summary>The member has taken the course back: the list shows what is still on offer.</summary>
    private void LookAgain(int code)
    {
        // Opening the same scene with the same type asks for the list anew; other codes are left
        // to LeaveWork.
        if (code == ErrorCode.GAME_COURSE_DOES_NOT_EXIST)
            ChangeScene(m_manager, m_course_type);
        else
            LeaveWork(code);
    }

    private void Delete()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Confirm(SETTING + "DELETE_TC_CONFIRM", SETTING + "DELETE_TC_TITLE", () => m_manager.RequestTeamCourseDelete(is_done =>
            {
                if (!is_done)
                    return;
                // Reads TeamCourseSetting from m_manager, so it belongs here, after the deletion
                // has succeeded.
                updateTeamCoursePlate();
                MenuUtility.InstantiateMessageBoxOk(SETTING + "DELETE_TC_DONE");
            }))
            ?.WarnOfLoss();
    }

    /// <summary>Another course stands on the team's plate now.</summary>
    private void updateTeamCoursePlate()
    {
        if (m_team_plate is not { } plate || m_manager.TeamCourseSetting is not { } setting)
            return;
        plate.SetDeleteButtonInteractable(!IsDefaultTeamCourse(setting.course));
        plate.ChangeCourse(setting.course?.name ?? "", Author(setting.createCourseUser), EntryCloseat, setting.course is not null);
        MarkChosen();
        // A plate in this set is skipped by CreateCourseThumbnail. Taking out only this one has
        // its picture drawn again while the offers keep theirs.
        m_created_thumbnail_course_plate_list.Remove(plate);
        startCreateThumbnails();
    }

    private void ResetRanking()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Confirm(SETTING + "RANKING_RESET_CONFIRM", SETTING + "RANKING_RESET", () => m_manager.RequestTeamCourseRankingReset(is_done =>
            {
                if (is_done)
                    MenuUtility.InstantiateMessageBoxOk(SETTING + "RANKING_RESET_DONE");
            }))
            ?.WarnOfLoss();
    }

    private void OpenRanking()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The list opens only once the ranking has arrived; on failure the screen stays as it is.
        m_manager.RequestTeamCourseRanking(is_received =>
        {
            if (is_received)
                m_manager.OpenTeamCourseRankingList(
                    m_manager.TeamCourseSetting?.course?.name ?? "",
                    on_finished: null,
                    new_rank: 0,
                    old_rank: 0,
                    is_team_emblem: false
                );
        });
    }
}
