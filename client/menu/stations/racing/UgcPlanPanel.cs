/*
 * Shows one time attack plan with its name, reward text, hours, limits and up to two fees to
 * choose from. Instantiate makes the widget from its template and at once fills it through Show,
 * which also keeps the Arg for later clicks. Choosing a fee only passes its number to
 * OnSelectedDecide; paying and starting the event are left to the caller.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One kind of event that a station's owner can pay for.</summary>
public sealed class UgcPlanPanel : Component
{
    private const string TEMPLATE_PATH = "Menu/Ugc/UgcPlanPanel";
    /// <summary>
    /// 15 days, or 1,296,000 seconds. The time left appears only below this; a plan with exactly 15
    /// days to go does not show it yet.
    /// </summary>
    private const int SHOWN_LIMIT_SECONDS = 15 * 24 * 3600;

    /// <param name="OnSelectedDecide">With the number of the fee that the owner pays.</param>
    public sealed record Arg(RectTransform? Parent, UgcTimeAttackPlan Plan, Action<int>? OnSelectedDecide);

    [SceneData]
    private Label m_plan_name_text = null!;

    [SceneData]
    private Label m_rank_reward_text = null!;

    [SceneData]
    private Label m_text_hours = null!;

    [SceneData]
    private GameObject m_cost0_button = null!;

    [SceneData]
    private Label m_cost0_num_text = null!;

    [SceneData]
    private Image m_cost0_image = null!;

    [SceneData]
    private GameObject m_cost1_button = null!;

    [SceneData]
    private Label m_cost1_num_text = null!;

    [SceneData]
    private Image m_cost1_image = null!;

    [SceneData]
    private GameObject m_obj_limit = null!;

    [SceneData]
    private GameObject m_obj_limit_time = null!;

    [SceneData]
    private Label m_text_limit_time = null!;

    [SceneData]
    private GameObject m_obj_count = null!;

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private UIImageContainer m_plate_image = null!;
    /// <summary>
    /// The click handlers read this, so Show must have run before a key can be pressed.
    /// </summary>
    private Arg m_arg = null!;

    public static UgcPlanPanel? Instantiate(Arg arg)
    {
        // Null when the widget could not be made; Show is then skipped and the caller gets the
        // null.
        UgcPlanPanel? made = Widget.Make<UgcPlanPanel>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        m_arg = arg;
        UgcTimeAttackPlan plan = arg.Plan;
        m_plan_name_text.Text = UgcUtility.NameOfPlan(plan.timeAttackPlanId);
        // The text is looked up by the plan's id, and only for a plan with rewards. Otherwise the
        // label keeps what the template holds.
        if (plan.rewardItemList.Count > 0)
            m_rank_reward_text.Text = TextTable.GetText($"TEXT_ID_UGC_TIME_ATTACK_PLAN_DESCRIPTION_{plan.timeAttackPlanId}");
        // The fees are crossed: button 0 shows fee 1 and button 1 shows fee 0. A plan with a
        // single fee therefore shows only button 1, and the number sent by a key must be that of
        // the fee, not of the button.
        ShowFee(plan.timeAttackPlanFeeList.ElementAtOrDefault(1), m_cost0_button, m_cost0_num_text, m_cost0_image);
        ShowFee(plan.timeAttackPlanFeeList.ElementAtOrDefault(0), m_cost1_button, m_cost1_num_text, m_cost1_image);
        m_obj_limit.SetActive(plan.planType == Ugc.TIME_ATTACK_PLAN_TYPE_LIMITED);
        // With nothing left to count the whole block is hidden, so the text set next is not seen.
        m_obj_count.SetActive(plan.restCount > 0);
        m_text_count.Text = plan.restCount.ToCommaString();
        m_obj_limit_time.SetActive(plan.closedAt - TimeUtility.GetNowUnixTime() < SHOWN_LIMIT_SECONDS);
        Countdown.Show(m_text_limit_time, plan.closedAt);
        m_text_hours.Text = TextTable.GetText("TEXT_ID_UI_EVENT_HOURS", plan.timeAttackHour);
        m_plate_image.Index = UgcUtility.IsTournament(plan.planType) ? 1 : 0;
    }

    private static void ShowFee(UgcTimeAttackPlanFee? fee, GameObject button, Label count, Image image)
    {
        // A plan may have fewer than two fees. The button of a missing one is hidden, and its
        // texts and icon are left as they are.
        button.SetActive(fee is not null);
        if (fee is null)
            return;
        count.Text = fee.quantity.ToCommaString();
        MenuUtility.LoadConsumeIconSprite(image, fee.itemId);
        MenuShopPlate.ShowPayable(fee.itemId, fee.quantity, image.GameObject, count.GameObject);
    }

    /// <summary>The keys carry the number of the fee they show.</summary>
    public void OnClickedButtonDecide(int fee_index) => m_arg.OnSelectedDecide?.Invoke(fee_index);

    /// <summary>
    /// The title is read back from the label that Show has filled, so both windows name the plan
    /// alike.
    /// </summary>
    public void OnClickedButtonInfo() =>
        UgcWorldRoads.ShowRewards(m_plan_name_text.Text, period: "", m_arg.Plan.rewardItemList, m_arg.Plan.holdRewardItemList);
}
