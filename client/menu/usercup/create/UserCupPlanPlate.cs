/*
 * Shows one cup plan as a plate: name, size, picture, sale time and up to one key for each cost.
 * The caller makes a plate through Instantiate, and setArg fills it and keeps the Arg. The keys
 * call back into that Arg, so the plate itself pays for nothing and opens nothing. The cost arrays
 * run in parallel: one index means the same key, name, price, image and place in the plan's
 * costList.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A kind of cup, with a key for each way to pay for it.</summary>
public sealed class UserCupPlanPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/UserCup/UserCupPlanPlate";
    /// <summary>
    /// Both are in minutes, like saleRemainTimeMinute: DAY is 24 * 60 = 1440.
    /// </summary>
    private const int HOUR = 60,
        DAY = 24 * HOUR;

    /// <param name="OnSelectedDecide">With the cost's place in the plan's list.</param>
    public sealed record Arg(UserCupPlan Plan, RectTransform? Parent, Action<int>? OnSelectedDecide, Action? OnSelectedInfo);

    [SceneData]
    private Label m_plan_name = null!,
        m_text_size = null!,
        m_text_owner = null!,
        m_remain_time = null!;

    /// <summary>The server's picture for the plan; without one the winner's prize stands there.</summary>
    [SceneData]
    private Image m_image_plate = null!;

    [SceneData]
    private UserCupRewardIcon m_icon = null!;

    [SceneData]
    private GameObject m_obj_sale = null!;

    /// <summary>One of each for a way to pay.</summary>
    [SceneData]
    private GameObject[] m_cost_buttons = [];

    [SceneData]
    private Label[] m_cost_name = [],
        m_cost_price = [];

    [SceneData]
    private Image[] m_cost_image = [];
    private Arg m_arg = null!;

    public static void Instantiate(Arg arg) => Widget.Make<UserCupPlanPlate>(TEMPLATE_PATH, arg.Parent)?.setArg(arg);

    private void setArg(Arg arg)
    {
        m_arg = arg;
        UserCupPlan plan = arg.Plan;
        m_plan_name.Text = TextTable.GetText(plan.name);
        m_text_size.Text = TextTable.GetText("TEXT_ID_UI_CUP_PLAN_SIZE", plan.roundMax, plan.capacity);
        m_text_owner.Text = TextTable.GetText(plan.isAllowOwnerEntry ? "TEXT_ID_UI_CUP_OWNER_RACES" : "TEXT_ID_UI_CUP_OWNER_WATCHES");
        MenuUtility.LoadUserCupCreativeSprite(m_image_plate, plan.recommendRewardImage);
        m_icon.GameObject.SetActive(plan.recommendRewardImage.Length == 0);
        m_icon.Show(plan.GetRankingRewardRecommendItem(1), 1);
        m_obj_sale.SetActive(plan.isSale);
        // The largest unit that fits is used and the rest is cut off: 1500 minutes read as 1 day,
        // 1439 as 23 hours, 59 as 59 minutes. The arms have to stay in this order, as the hour arm
        // would also catch whole days.
        m_remain_time.Text = plan.saleRemainTimeMinute switch
        {
            >= DAY and var minutes => TextTable.GetText("TEXT_ID_REMAINING_DAY", minutes / DAY),
            >= HOUR and var minutes => TextTable.GetText("TEXT_ID_REMAINING_HOUR", minutes / HOUR),
            var minutes => TextTable.GetText("TEXT_ID_REMAINING_MINUTE", minutes),
        };
        for (int i = 0; i < m_cost_buttons.Length; i++)
        {
            // Null hides the key, either because the caller takes no choice or because the plan
            // has fewer costs than the scene has keys. With two costs and three keys the third is
            // hidden; costs beyond the last key don't show.
            SimpleItem? cost = arg.OnSelectedDecide is null ? null : plan.costList.ElementAtOrDefault(i);
            m_cost_buttons[i].SetActive(cost is not null);
            if (cost is null)
                continue;
            m_cost_name[i].Text = MenuUtility.CheckSubCategoryTicket(cost.itemId)
                ? TextTable.GetText("TEXT_ID_NEW_RACE_TICKET")
                : MenuUtility.GetItemName(cost.itemId) ?? "";
            m_cost_price[i].Text = cost.quantity.ToCommaString();
            MenuUtility.LoadConsumeIconSprite(m_cost_image[i], cost.itemId);
            MenuShopPlate.ShowPayable(
                cost.itemId,
                cost.quantity,
                m_cost_image[i].GameObject,
                m_cost_name[i].GameObject,
                m_cost_price[i].GameObject
            );
        }
    }

    /// <summary>
    /// The number has to equal the key's place in m_cost_buttons, because setArg filled that key
    /// from the same place in costList and the caller looks the cost up by it.
    /// </summary>
    public void OnClickedButtonDecide(int type) => m_arg.OnSelectedDecide?.Invoke(type);

    public void OnClickedButtonInfo() => m_arg.OnSelectedInfo?.Invoke();
}
