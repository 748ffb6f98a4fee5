/*
 * Works out which screen suits the state of the season and hands it to the caller's end callback.
 * Detect starts a coroutine that questions the info, course and rival managers in turn, waiting
 * for each answer because the next step depends on the state it leaves behind. Pitbox is the
 * result unless a branch sets another, so a branch that only shows a dialog ends there.
 */
using System.Collections;
using static Tavrin.Client.Menu.MenuPvpInfoManager;

namespace Tavrin.Client.Menu;

/// <summary>Finds the screen at which the player's battles go on.</summary>
public sealed class MenuPvpDetectScene(MenuPvpManager pvp_manager)
{
    private Routine? m_routine;

    /// <summary>
    /// A newer call stops the search still running, whose end callback is then not reached.
    /// </summary>
    public void Detect(Action<SceneID>? end)
    {
        CoroutineHelper.StopStaticCoroutine(m_routine);
        m_routine = CoroutineHelper.StartStaticCoroutine(Find(end));
    }

    private IEnumerator Find(Action<SceneID>? end)
    {
        MenuPvpInfoManager season = pvp_manager.pvpInfoManager;
        MenuPvpCourseManager course = pvp_manager.pvpCourseManager;
        MenuPvpRivalManager rival = pvp_manager.pvpRivalManager;
        Footer.BadgeManager.GetInstance().RemoveBadgeData(Definitions.Button.FOOTER_GREAT_PRIZE_PVP, Definitions.Badge.RULE_SIMPLE_EVENT);
        yield return MenuUtility.Until(season.RequestPvpInfoAndPvpResult);
        SceneID found = SceneID.Pitbox;
        if (season.pvpStatus == PvpStatus.Aggregate)
            yield return MenuUtility.Until(ShowCalculatingDialog);
        else if (season.pvpStatus == PvpStatus.Start || season.responsePvpResult is not null)
        {
            if (season.pvpStatus == PvpStatus.Start)
                yield return MenuUtility.Until(AskForCourses);
            // While the courses are refused the season can't be opened, and would be announced again and again.
            if (course.responseCourseList is not null || season.responsePvpResult is not null)
                found = SceneID.PvpSeason;
        }
        else if (season.responsePvpInfo is { pvpStatus: (int)PvpStatus.None }) // a refused answer has been told already
            yield return MenuUtility.Until(ShowNoneDialog);
        else if (season.pvpStatus == PvpStatus.Open)
        {
            // A fixed course in the answer sets detectCourseFlg, so the flag is read again below.
            // A list already held is reused without a new request.
            if (!course.detectCourseFlg)
            {
                yield return MenuUtility.Until(AskForCourses);
                yield return MenuUtility.Until(season.RequestCurrentSeasonResultPvpResult);
            }
            if (course.detectCourseFlg && !rival.detectRivalInfoFlg)
                yield return MenuUtility.Until(done =>
                    rival.RequestPvpRivalList(season.currentPvpSeasonId, course.selectedCourseInfo, _ => done())
                );
            // The first thing still open decides: course, then rival, then the race. With both
            // settled, a raceEntryId of 7 resumes the race, while 0 leads to the choice of
            // machine.
            if (!course.detectCourseFlg)
                found = SceneID.PvpTop;
            else if (!rival.detectRivalInfoFlg)
                found = SceneID.PvpRival;
            else if (season.responsePvpInfo is { raceEntryId: not 0 } entered)
            {
                yield return MenuUtility.Until(done =>
                    pvp_manager.pvpRaceSelectMachineManager.ReturnToRace(entered.raceEntryId, entered.raceCategory, done)
                );
                found = SceneID.Race;
            }
            else
                found = SceneID.PvpRaceSelectMachine;
        }
        end?.Invoke(found);
    }

    private void AskForCourses(Action end) =>
        pvp_manager.pvpCourseManager.RequestPvpCourseList(pvp_manager.pvpInfoManager.currentPvpSeasonId, _ => end());

    /// <summary>
    /// Calls end even when there is no info or no dialog to show, as Find waits for it and would
    /// otherwise never report a screen.
    /// </summary>
    public void ShowCalculatingDialog(Action end)
    {
        if (pvp_manager.pvpInfoManager.responsePvpInfo is not { } info || MenuPvpAggregatingDialog.Instantiate() is not { } dialog)
        {
            end();
            return;
        }
        dialog.SetEndAt(info.totallingAt);
        dialog.Show(end);
    }

    public static void ShowNoneDialog(Action end) => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_RACE_NOT_OPEN", end);
}
