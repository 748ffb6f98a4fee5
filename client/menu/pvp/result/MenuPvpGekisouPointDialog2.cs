/*
 * Shows how a race's speed points move the total through a table of reward thresholds. Show looks
 * up the range that holds the earlier total and counts up inside it while Plates lists the reasons
 * for the points. If an item was earned, Reward presents it and then continues the count in the
 * following range. ShowPoints draws a total within whichever range it is given, so the caller
 * decides when the gauge passes to the next. A total outside the table gets a short pause and no
 * count.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Speed points: what the race was worth, and how far it is to the season's next reward. A reward that is reached is handed out
/// on the way.</summary>
public sealed class MenuPvpGekisouPointDialog2 : MenuPvpDialog
{
    private const float PLATES_APART = 0.25f,
        FADE = 0.25f,
        PAUSE_WITHOUT_GAUGE = 0.5f;
    /// <summary>
    /// The order is a contract with the answer: position 2 of its bonus list is shown under the
    /// third name here. Positions beyond the end of this table get no plate.
    /// </summary>
    private static readonly string[] s_bonus_names =
    [
        "TEXT_ID_PVP_BONUS_NAME_ENTRY",
        "TEXT_ID_PVP_BONUS_NAME_FINISH",
        "TEXT_ID_PVP_BONUS_NAME_WIN",
        "TEXT_ID_PVP_BONUS_NAME_ONE_SHOT",
        "TEXT_ID_PVP_BONUS_NAME_CONSECUTIVE_WINS",
        "TEXT_ID_PVP_BONUS_NAME_GRADE",
    ];

    [SceneData]
    private Animator m_animator_dialog = null!;

    [SceneData]
    private MenuPvpGekisouPointPlate2[] m_point_plate = [];

    [SceneData]
    private GameObject m_reward_item = null!;

    [SceneData]
    private Animator m_animator_reward = null!;

    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private Label m_reward_name = null!;

    [SceneData]
    private ButtonEx m_touch_button = null!;

    [SceneData]
    private Label m_course_name = null!;

    [SceneData]
    private MenuPvpHeader m_pvp_header = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    [SceneData]
    private Label m_text_gekisou_point = null!;

    [SceneData]
    private Label m_text_gekisou_point_to_reward = null!;

    [SceneData]
    private GameObject m_obj_to_reward = null!,
        m_obj_all_rewards = null!;

    /// <summary>Lights up over the full gauge.</summary>
    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private MenuPvpCourseGauge m_course_gauge = null!;

    public static MenuPvpGekisouPointDialog2? Instantiate() => Open<MenuPvpGekisouPointDialog2>("MenuPvpGekisouPointDialog2");

    /// <summary>The two thresholds that a total lies between; -1 when it lies between none.</summary>
    internal static int FindInRangeIndex(int points, List<int>? range)
    {
        // The lower threshold belongs to the range and the upper does not: with 0, 100 and 300, a
        // total of 100 gives 1 and 300 gives -1. A null or single-entry list also gives -1,
        // because the loop is never entered.
        for (int i = 0; i + 1 < range?.Count; i++)
            if (range[i] <= points && points < range[i + 1])
                return i;
        return -1;
    }

    /// <param name="is_last">It is seen until the next screen is ready.</param>
    public void Show(ApiTavrinResponseRacePvpConsentRace answer, int before, PvpInfo standing, Action end, bool is_last = false)
    {
        List<int> range = answer.rewardGekisouPointList ?? [];
        // An answer without PvP info leaves the total where it was, so the count has nowhere to
        // go.
        int at = FindInRangeIndex(before, range),
            after = answer.pvpInfo?.gekisouPoint ?? before;
        m_course_name.Text = TextTable.GetText(answer.raceResult?.courseName ?? "");
        m_pvp_header.SetPvpInfo(standing);
        m_pvp_header.SetRegulationVisible(false);
        m_pvp_header.SetRewardVisible(false);
        MenuPvpSeasonImage.UpdateAllSeasonImage(GameObject, standing.seasonId);
        m_reward_item.SetActive(false);
        // Passes a touch on the reward on to the button whose click the steps in Reward wait for.
        TouchAnywhere.Add(m_reward_item, m_touch_button.Clicked.Invoke);
        if (at < 0)
        {
            // Without a range there is no gauge to draw, and the steps below would index the table
            // with -1. The end callback is still handed to Play, so that the caller can go on.
            Play(end, new ChainWaitSecond(PAUSE_WITHOUT_GAUGE));
            return;
        }
        m_animator.GameObject.SetActive(false);
        // Draws the earlier total at once, so the dialog comes in with the state that the count
        // starts from.
        ShowPoints(before, range, at);
        SimpleItem? reward = answer.addGekisouItemList.FirstOrDefault();
        // True when nothing is left to count after the reward; the tap that takes it then serves
        // as the closing touch. With a threshold of 300, a total of 300 closes so, while 340
        // counts on and waits for another touch.
        bool ends_with_reward = reward is not null && after <= range[at + 1];
        var counts = new ChainParallel();
        // This count stops at the upper threshold: from 250 to 340 with a threshold of 300 it ends
        // at 300, and Reward counts the other 40.
        counts.Add(MenuPvpUtility.TouchSkip(Count(before, Math.Min(after, range[at + 1]), range, at))).Add(Plates(answer.bonusList));
        // A null stands where a step is not wanted. For the last dialog Stand replaces the closing
        // animation.
        Play(
            end,
            new ChainAnimator(m_animator_dialog, "CM_SceneIn"),
            counts,
            reward is not null ? Reward(reward, answer.rewardGekisouValue, after, range, at) : null,
            ends_with_reward ? null : MenuPvpUtility.CreateChainOnTouch(),
            is_last ? Stand() : new ChainAnimator(m_animator_dialog, "CM_SceneOut")
        );
    }

    /// <summary>The last threshold only ends the table: no reward waits there.</summary>
    private void ShowPoints(int points, List<int> range, int at)
    {
        int lower = range[at];
        int upper = range[at + 1];
        // True in the last range: with three thresholds that is index 1. The distance then gives
        // way to the notice that all rewards are taken, and the gauge stays full.
        bool has_all = at + 2 == range.Count;
        m_text_gekisou_point.Text = points.ToCommaString();
        m_text_gekisou_point_to_reward.Text = Math.Max(upper - points, 0).ToCommaString();
        m_obj_to_reward.SetActive(!has_all);
        m_obj_all_rewards.SetActive(has_all);
        // From 100 to 300, a total of 150 fills a quarter. Two equal thresholds give 0 instead of
        // a division by zero.
        m_course_gauge.SetGaugeValue(
            has_all ? 1
            : upper > lower ? (float)(points - lower) / (upper - lower)
            : 0
        );
    }

    /// <summary>
    /// The range stays fixed during a count, so reaching the upper threshold shows a full gauge and
    /// not the next range's empty one.
    /// </summary>
    private Chain Count(int from, int to, List<int> range, int at) => CountUp(1, from, to, points => ShowPoints(points, range, at));

    private ChainParallel Plates(List<int>? bonuses)
    {
        var all = new ChainParallel();
        int shown = 0;
        // All are switched off first, as there may be fewer reasons than plates; each plate in use
        // switches itself on when its turn comes.
        foreach (MenuPvpGekisouPointPlate2 plate in m_point_plate)
            plate.GameObject.SetActive(false);
        // kind walks through the reasons and shown through the plates, so reasons worth nothing
        // leave no gap. Bonuses of 10, 0 and 30 use plates 0 and 1 with the first and third names.
        // Once the plates run out, further reasons are dropped.
        for (int kind = 0; kind < bonuses?.Count && shown < m_point_plate.Length; kind++)
        {
            if (bonuses[kind] < 1 || kind >= s_bonus_names.Length)
                continue;
            // The sequences run side by side, so the growing wait is what staggers them: 0, 0.25,
            // 0.5 seconds.
            all.Add(
                new ChainSequence()
                    .Add(new ChainWaitSecond(shown * PLATES_APART))
                    .Add(m_point_plate[shown].CreateChainShow(s_bonus_names[kind], bonuses[kind]))
            );
            shown++;
        }
        return all;
    }

    /// <summary>When it has been taken, the count goes on in the next range.</summary>
    /// <param name="value">How grandly it appears, from 0 to 2.</param>
    private ChainSet Reward(SimpleItem reward, int value, int after, List<int> range, int at)
    {
        // Filled while the chain is being built; the reward object is still hidden and appears
        // only in its own step.
        MenuUtility.SetupIcon(
            m_icon_parts,
            MenuUtility.ItemIconType.Text,
            instance_id: 0,
            reward.itemId,
            reward.rarity,
            pit: -1,
            MenuUtility.CountText(reward.quantity)
        );
        m_reward_name.Text = MenuUtility.GetItemName(reward.itemId) ?? "";
        ChainSet steps = new ChainSequence()
            .Add(MenuPvpUtility.CreateChainPlaySE(OutGame_SE.Stadium_Reach_Reward_of_Gekiso))
            .Add(new ChainAnimator(m_animator, "RunFastPointGageMaxAnimation"))
            .Add(new ChainAction(() => m_reward_item.SetActive(true)))
            .Add(MenuPvpUtility.CreateChainPlaySE(OutGame_SE.Stadium_Get_Reward))
            .Add(MenuPvpUtility.CreateChainPlayJingle(Jingle.Jingle_Stadium_Get_Reward))
            .Add(
                new ChainAnimator(
                    m_animator_reward,
                    "EarnRewardsAnimation"
                        + value switch
                        {
                            1 => "2",
                            2 => "3",
                            _ => "",
                        }
                )
            )
            .Add(MenuPvpUtility.CreateChainButtonClick(m_touch_button))
            .Add(MenuPvpUtility.CreateChainCanvasGroupFade(m_canvas_group, FADE, 0))
            .Add(new ChainAction(() => m_reward_item.SetActive(false)));
        // Thresholds 0, 100 and 300 with a total of 140 and at 0: the count resumes at 100 in
        // range 1 and ends at 140. Nothing is added when the total stops exactly on the threshold
        // or no further range exists. A total beyond the next range is cut off at its end.
        int next = at + 1;
        if (next + 1 < range.Count && after > range[next])
            steps.Add(MenuPvpUtility.TouchSkip(Count(range[next], Math.Min(after, range[next + 1]), range, next)));
        return steps;
    }
}

/// <summary>One reason for points; it slides in.</summary>
public sealed class MenuPvpGekisouPointPlate2 : Component
{
    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_point = null!;

    /// <summary>
    /// Labels and visibility are set when the step runs, not when the chain is built, so the plate
    /// stays hidden through the wait put before it. It must be active before its animator plays.
    /// </summary>
    public Chain CreateChainShow(string name, int points) =>
        new ChainSequence()
            .Add(
                new ChainAction(() =>
                {
                    m_text_name.Text = TextTable.GetText(name);
                    m_text_point.Text = "+" + points;
                    GameObject.SetActive(true);
                })
            )
            .Add(new ChainAnimator(m_animator, "RunFastPointBonusAnimation"));
}
