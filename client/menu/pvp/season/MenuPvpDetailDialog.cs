/*
 * Shows the player's numbers for one season, running or ended, and leads on to the ranking and the
 * rewards. OpenDetailDialog finds the result, and its local Open makes the dialog, fills its
 * fields and calls Show. The button handlers need those fields, so the dialog has to be opened
 * this way. The backDialog flag then decides which season the reward views are given and is passed
 * on to the ranking.
 */
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>The player's record of one season, with the ways to its ranking and rewards.</summary>
public sealed class MenuPvpDetailDialog : Component
{
    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private MenuPvpEmblemParent m_grade_emblem = null!;

    [SceneData]
    private Label m_text_grade_name = null!;

    [SceneData]
    private Label m_text_grade_point = null!;

    [SceneData]
    private Label m_text_earned_point = null!;

    [SceneData]
    private Label m_text_ranking = null!;

    [SceneData]
    private Label m_text_run = null!;

    [SceneData]
    private Label m_text_win = null!;

    [SceneData]
    private Label m_text_finish = null!;

    private MenuPvpManager m_manager = null!;
    private bool backDialog;
    /// <summary>
    /// Kept from the result because the reward views are opened later, by a tap, when the result
    /// itself is no longer at hand.
    /// </summary>
    private int m_points_left,
        m_grade;
    private Action? endAction;

    /// <param name="backDialog">Of the season that has ended.</param>
    public static void OpenDetailDialog(SceneObject scene, MenuPvpManager manager, bool backDialog = false, Action? endAction = null)
    {
        // The ended season isn't requested here: without a held result, Open gets null and no
        // dialog appears. For the running season a held result is used first, and only without one
        // is a request sent, whose answer goes to the same Open.
        MenuPvpInfoManager info = manager.pvpInfoManager;
        if (backDialog)
            Open(info.responsePvpResult);
        else if (info.responseCurrentSeasonPvpResult is { } known)
            Open(known);
        else
            scene.Send(
                Api.PvpResult,
                new() { pvpSeasonId = manager.pvpCourseManager.responseCourseList?.pvpInfo?.seasonId ?? info.currentPvpSeasonId },
                Open
            );
        SoundUtility.PlayMenuSE_NORMALDECIDE();

        void Open(ApiTavrinResponsePvpResult? result)
        {
            if (result is null || OwnDialog.Open<MenuPvpDetailDialog>("Menu/Pvp/MenuPvpDetailDialog") is not { } dialog)
                return;
            dialog.m_manager = manager;
            dialog.backDialog = backDialog;
            dialog.endAction = endAction;
            // Points still missing for the next step, never below 0: 1,200 of 1,500 leaves 300,
            // while 1,600 of 1,500 leaves 0.
            dialog.m_points_left = Math.Max(result.nextGekisouPoint - result.gekisouPoint, 0);
            dialog.Show(result);
        }
    }

    private void Show(ApiTavrinResponsePvpResult result)
    {
        m_grade = result.grade;
        m_grade_emblem.SetEmblemAndLevel(result.emblemId, result.emblemLevel);
        m_text_grade_name.Text = MenuPvpHeader.GradeName(result.emblemName, result.emblemLevel);
        m_text_grade_point.Text = result.battlePoint.ToCommaString();
        m_text_earned_point.Text = result.gekisouPoint.ToCommaString();
        // A ranking below 1 is no place that could be shown, so 0 gives two dashes.
        m_text_ranking.Text = result.ranking < 1 ? "--" : result.ranking.ToCommaString();
        m_text_run.Text = result.numberOfBattle.ToCommaString();
        m_text_win.Text = result.numberOfWin.ToCommaString();
        m_text_finish.Text = result.numberOfComplete.ToCommaString();
    }

    /// <summary>
    /// Takes the ended season's own id only if the flag is set and its result is still held;
    /// otherwise the current season is used.
    /// </summary>
    private int SeasonShown =>
        backDialog && m_manager.pvpInfoManager.responsePvpResult is { } ended
            ? ended.pvpSeasonId
            : m_manager.pvpInfoManager.currentPvpSeasonId;

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        this.CloseDialog(m_animator, endAction);
    }

    public void OnClickedPvpRanking()
    {
        // Unlike the close button, this plays no closing animation and doesn't call endAction. The
        // fields read on the next line stay readable after Destroy, as they belong to the managed
        // object.
        Destroy(GameObject);
        MenuPvpRanking.ChangeScene(m_manager, backDialog);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonGradeReward()
    {
        // This dialog stays open behind the reward view, so the player comes back to it.
        MenuPvpRewardDialogs.OpenGradeRewardDialog(m_manager.sceneObject, SeasonShown, m_grade, backDialog);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonBpReward()
    {
        MenuPvpRewardDialogs.OpenBpRewardDialog(m_manager.sceneObject, m_points_left, SeasonShown, backDialog);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
