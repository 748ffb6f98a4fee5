/*
 * Plays what a race did to the battle points as one chain of steps. Show fills the labels, hides
 * the effects and hands Play the chain along with the callback for its end. In the middle stands
 * either a message about the points limit or the steps from Counts, which move the gauge through
 * SetCourseGauge and send the bonus badge off with Flight. Entering takes the place of the closing
 * touch when a promotion series begins.
 */
using System.Numerics;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Battle points on their way to the next promotion series. A strong rival's bonus flies onto the gauge.</summary>
public sealed class MenuPvpBPDialog : MenuPvpDialog
{
    private const float MESSAGE_SECONDS = 2,
        FLIGHT_SECONDS = 0.2f;

    [SceneData]
    private Animator m_animator_dialog = null!;

    [SceneData]
    private MenuPvpEmblemParent m_emblem_parent = null!;

    [SceneData]
    private Label m_course_name = null!;

    [SceneData]
    private GameObject m_go_bp_and_bonus = null!;

    [SceneData]
    private MenuPvpCourseGauge2 m_course_gauge2 = null!;

    [SceneData]
    private Animator m_animator_gauge_ef = null!;

    [SceneData]
    private Label m_text_bp = null!;

    [SceneData]
    private Label m_text_remain_bp = null!;

    [SceneData]
    private Animator m_animator_bonus = null!;

    [SceneData]
    private Label m_bonus_point = null!;

    [SceneData]
    private Animator m_animator_entering = null!;

    [SceneData]
    private GameObject m_go_message = null!;

    [SceneData]
    private Label m_text_message = null!;

    public static MenuPvpBPDialog? Instantiate() => Open<MenuPvpBPDialog>("MenuPvpBPDialog");

    public void Show(ApiTavrinResponseRacePvpConsentRace answer, PvpOldInfo before, PvpInfo after, Action end)
    {
        // An empty message is the normal case. A filled one replaces the points and gauge, and the
        // chain below branches on it again.
        string message = after.bpLimitStatus switch
        {
            1 => "TEXT_ID_PVP_CEILING_CAUTION_01",
            2 => "TEXT_ID_PVP_CEILING_CAUTION_02",
            _ => "",
        };
        string grade = MenuPvpHeader.GradeName(after.emblemName, after.emblemLevel);
        // Without a rise in grade the title is the course. After a rise it is the new grade, on
        // its own when a limit message shows, else within a text about points starting anew.
        m_course_name.Text =
            after.grade <= before.grade ? TextTable.GetText(answer.raceResult?.courseName ?? "")
            : message.Length > 0 ? grade // there are no points to collect any more
            : TextTable.GetText("TEXT_ID_UI_PVP_POINTS_ANEW", grade);
        m_emblem_parent.SetEmblemAndLevel(after.emblemId, after.emblemLevel);
        MenuPvpSeasonImage.UpdateAllSeasonImage(GameObject, after.seasonId);
        m_text_message.Text = TextTable.GetText(message);
        m_go_message.SetActive(message.Length > 0);
        m_go_bp_and_bonus.SetActive(message.Length == 0);
        // Hidden up front, so that no effect is seen before its step in the chain.
        m_animator_bonus.GameObject.SetActive(false);
        m_animator_entering.GameObject.SetActive(false);
        m_animator_gauge_ef.GameObject.SetActive(false);
        m_bonus_point.Text = "+" + answer.bonusStrong;
        // A message leaves by itself after MESSAGE_SECONDS, hence the null in place of a touch.
        // Entering is chosen only when promotion goes from below 1 to 1 or more, and it ends with
        // a touch of its own.
        Play(
            end,
            new ChainAnimator(m_animator_dialog, "CM_SceneIn"),
            message.Length > 0 ? new ChainWaitSecond(MESSAGE_SECONDS) : Counts(answer, before, after),
            message.Length > 0 ? null
                : before.promotion < 1 && after.promotion >= 1 ? Entering()
                : MenuPvpUtility.CreateChainOnTouch(),
            new ChainAnimator(m_animator_dialog, "CM_SceneOut")
        );
    }

    /// <summary>After a new grade the points begin anew.</summary>
    private ChainSequence Counts(ApiTavrinResponseRacePvpConsentRace answer, PvpOldInfo before, PvpInfo after)
    {
        bool is_grade_up = after.grade > before.grade,
            has_bonus = answer.bonusStrong >= 1;
        // nextPromotionBattlePoint is what is still missing, so the sum is the full gauge: 300
        // points with 200 missing make 500. After a new grade both numbers come from the new
        // standing, since the old gauge no longer applies.
        int all = is_grade_up ? after.battlePoint + after.nextPromotionBattlePoint : before.battlePoint + before.nextPromotionBattlePoint;
        // Capped at the full gauge: with 500 as the whole, a new total of 550 counts only to 500.
        int from = is_grade_up ? after.battlePoint : before.battlePoint,
            last = Math.Min(after.battlePoint, all);
        // Where the first count stops. From 300, with 120 for the win and a final 450, it stops at
        // 420 and leaves 30 for the bonus to add. Without a bonus it runs straight to the end, and
        // after a new grade it does not move.
        int first =
            is_grade_up ? from
            : has_bonus ? Math.Min(from + Math.Max(0, answer.bonusWin), all)
            : last;
        // Layer 1 belongs to the bonus and starts empty; layer 0 holds the points from before.
        m_course_gauge2.SetGaugeValue(1, 0);
        SetCourseGauge(0, all, from);
        var steps = new ChainSequence();
        steps
            .Add(new ChainWaitSecond(0.25f))
            .Add(MenuPvpUtility.TouchSkip(CountUp(1, from, first, points => SetCourseGauge(0, all, points))));
        // The bonus is left out after a new grade, because the gauge then starts from the new
        // total, with nothing left to add.
        if (has_bonus && !is_grade_up)
            steps
                .Add(new ChainWaitSecond(0.5f))
                .Add(MenuPvpUtility.CreateChainPlaySE(OutGame_SE.Stadium_Bonus_Point_Of_Gekiso))
                .Add(new ChainAnimator(m_animator_bonus, "BPBonusPoint"))
                .Add(Flight())
                .Add(MenuPvpUtility.TouchSkip(CountUp(1, first, last, points => SetCourseGauge(1, all, points))));
        return steps;
    }

    private void SetCourseGauge(int layer, int all, int points)
    {
        m_text_bp.Text = points.ToString();
        m_text_remain_bp.Text = Math.Max(all - points, 0).ToString();
        // With a total of 0 the gauge keeps its value, as the division would give no usable share.
        // The labels are still set.
        if (all > 0)
            m_course_gauge2.SetGaugeValue(layer, (float)points / all);
    }

    /// <summary>
    /// Moves the badge from its place to the gauge's arrow, then hides it and finishes.
    /// </summary>
    private ChainWork Flight()
    {
        var step = new ChainWork();
        double begun = 0;
        Vector3 from = default;
        Vector3 to = default;
        Transform badge = m_animator_bonus.Transform;
        // Read when the step starts, not when the chain is built: by then the first count has
        // moved the arrow to its new place. Unscaled time keeps the flight independent of the
        // game's time scale.
        step.onStart = () => (begun, from, to) = (App.Current.Clock.UnscaledTime, badge.Position, m_course_gauge2.GetArrowPosition);
        step.onUpdate = () =>
        {
            // Halfway after 0.1 of the 0.2 seconds. The cap at 1 keeps a late frame from carrying
            // the badge past the arrow.
            float share = Math.Min(1, (float)(App.Current.Clock.UnscaledTime - begun) / FLIGHT_SECONDS);
            badge.Position = Vector3.Lerp(from, to, share);
            if (share < 1)
                return;
            badge.GameObject.SetActive(false);
            step.Finish();
        };
        // A skipped flight never reaches the last update, so the badge has to be hidden here or it
        // would hang in mid-air.
        step.onSkip = () => badge.GameObject.SetActive(false);
        return step;
    }

    /// <summary>The gauge is full: a series begins.</summary>
    private ChainSet Entering() =>
        new ChainSequence()
            .Add(MenuPvpUtility.CreateChainPlaySE(OutGame_SE.Stadium_Reach_Reward_of_Gekiso))
            .Add(new ChainAnimator(m_animator_gauge_ef, "GaugeMaxAnimation"))
            .Add(MenuPvpUtility.CreateChainPlaySE(OutGame_SE.Stadium_Prelude_Grade_Up_Race))
            .Add(MenuPvpUtility.CreateChainPlayJingle(Jingle.Jingle_Stadium_Prelude_Grade_Up_Race))
            .Add(new ChainAnimator(m_animator_entering, "EnteringAnimation"))
            .Add(MenuPvpUtility.CreateChainOnTouch());
}
