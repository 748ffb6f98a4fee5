/*
 * Runs the screen between two seasons as one routine, Announce, started once the scene has
 * received its MenuPvpManager. It tells the end of the last season, shows grade, ranking and
 * battle record to a player who has points, then announces the new season and enters the hub. Each
 * step waits for the callback of the one before. The record can lead away from this scene, so a
 * flag on MenuPvpInfoManager remembers across visits that the announcements have been seen.
 */
using System.Collections;
using static Tavrin.Client.Menu.MenuPvpInfoManager;

namespace Tavrin.Client.Menu;

/// <summary>Tells how the last season has ended and that a new one begins; then the battles go on.</summary>
[SceneBehaviour]
public sealed class MenuPvpSeason : Component
{
    [SceneData]
    private Celebration m_celebration = null!;
    private SceneObject m_scene_object = null!;
    private MenuPvpManager m_pvp_manager = null!;

    /// <summary>
    /// The manager travels as the scene argument, and OnInitializeEnd takes it from the first place
    /// there. A null manager leaves the current scene as it is.
    /// </summary>
    public static void ChangeScene(MenuPvpManager? manager)
    {
        if (manager is not null)
            SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PvpSeason, manager);
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.FirstOrDefault() is not MenuPvpManager manager)
            return;
        m_pvp_manager = manager;
        // Set before the routine starts, so that the manager already works with this scene when
        // dialogs and requests begin.
        manager.sceneObject = scene_obj;
        StartRoutine(Announce(manager.pvpInfoManager));
    }

    private IEnumerator Announce(MenuPvpInfoManager season)
    {
        MenuPvpManager.SetBgm(false);
        m_scene_object.CloseSceneWithTag(SceneID.Footer);
        if (season.responsePvpResult is { } ended)
        {
            // The flag is read and then cleared at once, so that it counts for one return. Coming
            // back, the player skips the announcement, the grade and the ranking and lands on the
            // record again.
            bool returns = season.backToBattleRecordFlg;
            season.SetBackFromBattleRecordFlg(false);
            if (!returns)
                yield return Tell(
                    "TEXT_ID_UI_PVP_SEASON_END",
                    ended.pvpDisplayNumber,
                    ended.name,
                    ended.numberOfWin > 0 ? TextTable.GetText("TEXT_ID_UI_RACES_WON", ended.numberOfWin, ended.numberOfBattle) : ""
                );
            // A player with 0 points hears that the season has ended and goes straight on to the
            // new one; from 1 point up the grade, the ranking and the record follow.
            if (!returns && ended.gekisouPoint >= 1)
            {
                m_celebration.Honour(ended.ranking);
                yield return MenuUtility.Until(end => MenuPvpGradeAnnounceDialog.Show(ended, end));
                yield return MenuUtility.Until(end =>
                    MenuPvpGekisouPointRankingDialog.Show(ended.ranking, ended.pvpDisplayNumber, ended.name, ended.gekisouPoint, end)
                );
            }
            if (returns || ended.gekisouPoint >= 1)
            {
                season.SetBackFromBattleRecordFlg(true); // the record leads to other screens, and they come back to it
                yield return MenuUtility.Until(end =>
                    MenuPvpDetailDialog.OpenDetailDialog(m_scene_object, m_pvp_manager, backDialog: true, end)
                );
            }
        }
        // Takes back the honour given for the last ranking before the new season is told.
        m_celebration.Honour(0);
        if (season.pvpStatus == PvpStatus.Start && season.responsePvpInfo is { } next)
        {
            // The request has to end before the next line, because FirstGrade reads the player's
            // result in the current season.
            yield return MenuUtility.Until(season.RequestCurrentSeasonResultPvpResult);
            yield return Tell("TEXT_ID_UI_PVP_SEASON_START", next.pvpDisplayNumber, next.name, FirstGrade(season));
        }
        m_pvp_manager.EnterHub(keeps_context: false);
    }

    /// <summary>Who has just been honoured for a higher one reads why it is gone.</summary>
    private static string FirstGrade(MenuPvpInfoManager season)
    {
        // Without a result for the new season the announcement goes out with an empty line instead
        // of a grade.
        if (season.responseCurrentSeasonPvpResult is not { } own)
            return "";
        string grade = MenuPvpHeader.GradeName(own.emblemName, own.emblemLevel);
        // The two names are compared, level included, and a difference counts as a lower grade.
        // With no last season to compare, the plain start text is used.
        bool is_lower = season.responsePvpResult is { } ended && MenuPvpHeader.GradeName(ended.emblemName, ended.emblemLevel) != grade;
        return TextTable.GetText(is_lower ? "TEXT_ID_UI_PVP_GRADE_LOWER" : "TEXT_ID_UI_PVP_GRADE_START", grade);
    }

    /// <summary>
    /// Not an iterator itself: picture and jingle start at the moment of the call, and the returned
    /// wait is what the caller yields on.
    /// </summary>
    private IEnumerator Tell(string what, int season_number, string season_name, string fact)
    {
        MenuPvpSeasonImage.UpdateAllSeasonImage(GameObject, season_number);
        SoundUtility.PlayJingle(Jingle.Jingle_Stadium_Season_Announce);
        return MenuUtility.Until(end => m_celebration.Announce(new(TextTable.GetText(what), TextTable.GetText(season_name), fact), end));
    }
}
