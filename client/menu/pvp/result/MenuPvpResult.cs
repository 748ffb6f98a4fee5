/*
 * Shows after a battle what it has changed, one dialog at a time, and then closes its own scene.
 * OpenScene hands over the manager and a callback; OnInitializeEnd takes the answer out of the
 * manager and starts Wait. Each step of Wait gets an end action and holds the routine until that
 * is called. A step whose dialog can't be opened must therefore call end itself, or the scene
 * would stay open. The grade and the promotion value before and after the battle decide which
 * steps are run.
 */
using System.Collections;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What a battle has changed, one thing after the other: the series, the grade, the points, the experience.</summary>
[SceneBehaviour]
public sealed class MenuPvpResult : Component
{
    private SceneObject m_scene_object = null!;
    private MenuPvpManager m_pvp_manager = null!;
    private ApiTavrinResponseRacePvpConsentRace m_answer = null!;
    private PvpOldInfo m_before = null!;
    private PvpInfo m_after = null!;

    private sealed record Opening(MenuPvpManager Manager, Action OnFinished);

    public static SceneRequest OpenScene(SceneObject scene, MenuPvpManager manager, Action on_finished) =>
        scene.OpenScene(SceneID.PvpResult, new Opening(manager, on_finished));

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        var opening = arg.FirstOrDefault() as Opening;
        // Hooked up before the early return below, so that the caller is also told when the scene
        // closes at once for want of a manager or an answer.
        scene_obj.OnFinished.AddListener(_ => opening?.OnFinished.SafeInvoke());
        if (opening?.Manager is not { } manager || manager.pvpResultManager.responseConsentRace is not { } answer)
        {
            scene_obj.CloseSelfScene();
            return;
        }
        m_pvp_manager = manager;
        m_answer = answer;
        // A missing record is replaced by an empty one, so the steps can compare before and after
        // without checking for null.
        m_before = answer.pvpOldInfo ?? new PvpOldInfo();
        m_after = answer.pvpInfo ?? new PvpInfo();
        manager.sceneObject = scene_obj;
        StartRoutine(Wait());
    }

    /// <summary>
    /// A battle inside a series shows the races first, and the points only if the series is over.
    /// Other battles show the points first and then announce a series that has begun. For example,
    /// promotion 1 before and 0 after with the same grade gives the races, the grade items, the
    /// losing words and then the points.
    /// </summary>
    private IEnumerator Wait()
    {
        // Both lists are marked before the first yield, so the marking doesn't depend on how far
        // the player gets through the dialogs.
        m_answer.addGradeItemList.ForEach(MenuUtility.SetDirtyForItem);
        m_answer.addGekisouItemList.ForEach(MenuUtility.SetDirtyForItem);
        if (m_before.promotion > 0)
        {
            yield return MenuUtility.Until(ShowPromoteBattleResult);
            yield return MenuUtility.Until(end => ShowGradeItemDialog(m_answer.addGradeItemList, end));
            // The grade is asked first, since a won series is known by it. A series that is still
            // going on matches neither case and gets no closing words.
            if (m_after.grade > m_before.grade)
                yield return MenuUtility.Until(end => Talk("TEXT_ID_PROMOTION_BATTLE_WIN3", end));
            else if (m_after.promotion < 1)
                yield return MenuUtility.Until(end => Talk("TEXT_ID_PROMOTION_BATTLE_LOSE3", end));
            if (m_after.promotion < 1)
                yield return MenuUtility.Until(ShowBPPointDialog);
        }
        else
        {
            yield return MenuUtility.Until(ShowBPPointDialog);
            if (m_after.promotion >= 1)
                yield return MenuUtility.Until(ShowSeriesStart);
        }
        yield return MenuUtility.Until(ShowGekisouPointDialog);
        yield return MenuUtility.Until(ShowExpDialog);
        if (m_answer.addTeamPoint >= 1)
            yield return MenuUtility.Until(ShowTeamPointGetDialog);
        m_scene_object.CloseSelfScene();
    }

    /// <summary>
    /// The end waits for the talk scene to finish, not merely to open.
    /// </summary>
    private void Talk(string text, Action end) =>
        m_scene_object
            .OpenScene(
                SceneID.Talk,
                new TalkScene.Arg().SetText(TextTable.NextOf(text)).SetBackGgoundType(TalkScene.BackgroundTypes.Partial)
            )
            .AddFinishedEvent(_ => end());

    /// <summary>A lesson tells of the first series; later ones are only announced.</summary>
    private void ShowSeriesStart(Action end)
    {
        MenuTutorialManager.executeTutorial(getButtonObject: null, on_finished: _ => end()); // a lesson whose end is refused comes again
        // The id is asked after executeTutorial, as that call is what may start a lesson. 0 is
        // taken to mean that none is running, and the announcement is shown instead.
        if (MenuTutorialManager.GetActiveTutorialId() == 0)
            Talk("TEXT_ID_PROMOTION_BATTLE_START", end);
    }

    private void ShowPromoteBattleResult(Action end)
    {
        if (MenuPvpPromotionBattleResultDialog.Instantiate() is not { } series)
        {
            end();
            return;
        }
        series.Show(m_before, m_pvp_manager.pvpResultManager.GetResultPvpInfo().promotionLog, () =>
        {
            // When the grade has risen, the series is hidden before the next dialog opens. When
            // the series is lost, the failure dialog plays while the series is still up, which is
            // hidden afterwards. In all three cases end is left to the last dialog.
            if (m_after.grade > m_before.grade)
                series.Hide(() => MenuPvpGradeUpDialog.Show(m_before, m_after, end));
            else if (m_after.promotion < 1)
                MenuPvpGradeFailureDialog.Show(() => series.Hide(end));
            else
                series.Hide(end);
        });
    }

    /// <summary>One that the player hasn't seen to its end when the game was closed.</summary>
    internal static void TellPromotion(ApiTavrinResponseRacePvpConsentRace promotion, Action end) =>
        MenuPvpGradeUpDialog.Show(promotion.pvpOldInfo!, promotion.pvpInfo!, () => ShowGradeItemDialog(promotion.addGradeItemList, end));

    /// <summary>
    /// Seen runs when the reward list is done, or at once if no list was made. The remembered
    /// promotion is dropped only there, so one that was interrupted earlier can still be told by
    /// TellPromotion.
    /// </summary>
    private static void ShowGradeItemDialog(List<SimpleItem> rewards, Action end)
    {
        if (MenuUtility.InstantiateRewardList(rewards, Seen, Ui.SelectDialog.DialogType.Reward, title: "TEXT_ID_UI_REWARD_GRADE") is null)
            Seen();

        void Seen()
        {
            MenuPvpResultManager.RememberPromotion(null);
            end();
        }
    }

    private void ShowBPPointDialog(Action end)
    {
        if (MenuPvpBPDialog.Instantiate() is { } dialog)
            dialog.Show(m_answer, m_before, m_after, end);
        else
            end();
    }

    private void ShowGekisouPointDialog(Action end)
    {
        // The dialog must know whether it closes the row, so this looks ahead at the two steps
        // after it. No experience and 0 team points give true; no experience and 5 team points
        // give false.
        if (MenuPvpGekisouPointDialog2.Instantiate() is { } dialog)
            dialog.Show(m_answer, m_before.gekisouPoint, m_after, end, is_last: !HasExperience && m_answer.addTeamPoint < 1);
        else
            end();
    }

    private void ShowTeamPointGetDialog(Action end)
    {
        if (TeamPointGetDialog.Instantiate() is { } dialog)
            dialog.Show(TeamPointGetDialog.DialogType.PvpBattle, m_answer.addTeamPoint, end, is_last: true);
        else
            end();
    }

    /// <summary>
    /// Asked by the experience step and by the step before it, so that is_last agrees with what
    /// really follows.
    /// </summary>
    private bool HasExperience => m_answer.addExpPointInfo is { } gained && !ExpGetDialog.IsNeedless(gained);

    private void ShowExpDialog(Action end)
    {
        if (HasExperience)
            m_scene_object.OpenScene(
                SceneID.ExpGet,
                new ExpGetDialog.SceneArgs { ExpInfo = m_answer.addExpPointInfo, IsLast = m_answer.addTeamPoint < 1 },
                end
            );
        else
            end();
    }
}
