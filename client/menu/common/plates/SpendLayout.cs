/*
 * Shows an item to be spent with its icon, name and two amounts, and for a customize also the
 * chance of each result. Instantiate makes the layout, hides the odds and the switch, and fills in
 * the item through the first ChangeInfo. The second ChangeInfo works out the odds from the running
 * events and then calls the first one for the item that raises them. OnClickEvent must be set
 * before that second call, since it decides there whether the switch is visible.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>An item that is spent, and for a customize how likely each result is.</summary>
public sealed class SpendLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/SpendLayoutL";
    /// <summary>
    /// Limits the rows of the breakdown. Results are numbered from 1, so 3 is also the id of the
    /// best one.
    /// </summary>
    private const int result_count = 3;
    private const string HIGHLIGHT = "d98e00";

    public sealed record Arg(
        int ItemId,
        int Rarity,
        string TextConsumeTitle,
        int BeforeValue,
        int AfterValue,
        bool FlagArrow,
        RectTransform? Parent = null
    );

    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private Label m_item_name_text = null!;

    [SceneData]
    private Label m_spend_coin_text = null!;

    [SceneData]
    private Label m_spend_num_text = null!;

    [SceneData]
    private Label m_spend_bass_text = null!;

    [SceneData]
    private GameObject m_obj_partition = null!;

    [SceneData]
    private GameObject m_obj_arrow = null!;

    [SceneData]
    private GameObject m_spend_item_obj = null!;

    [SceneData]
    private GameObject m_success_rate_obj = null!;

    [SceneData]
    private Label m_successs_rate_text = null!;

    /// <summary>
    /// This list and the next are matched by index, one row for each result. Either may be short or
    /// hold empty places, and those rows are skipped.
    /// </summary>
    [SceneData]
    private List<Label?> m_breakdown_text = [];

    [SceneData]
    private List<Label?> m_breakdown_rate_text = [];

    [SceneData]
    private GameObject m_check_obj = null!;

    /// <summary>What can be used but needn't.</summary>
    [SceneData]
    private GameObject m_obj_switch = null!;

    public Action? OnClickEvent { get; set; }

    public static SpendLayout? Instantiate(Arg arg)
    {
        if (Widget.Make<SpendLayout>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.m_success_rate_obj.SetActive(false);
        made.m_obj_switch.SetActive(false);
        made.ChangeInfo(arg.ItemId, arg.Rarity, arg.TextConsumeTitle, arg.BeforeValue, arg.AfterValue, arg.FlagArrow);
        return made;
    }

    /// <summary>
    /// The two numbers are shown as given, without any arithmetic. Either the arrow or the
    /// partition stands between them, never both.
    /// </summary>
    public void ChangeInfo(int item_id, int rarity, string consume_title, int before, int after, bool flag_arrow)
    {
        m_spend_coin_text.Text = TextTable.GetText(consume_title);
        MenuUtility.SetupIcon(m_icon_parts, MenuUtility.ItemIconType.Rarity, instance_id: 0, item_id, rarity, pit: -1, text: "");
        m_item_name_text.Text = MenuUtility.GetItemName(item_id) ?? "";
        m_spend_num_text.Text = before.ToCommaString();
        m_spend_bass_text.Text = after.ToCommaString();
        m_obj_partition.SetActive(!flag_arrow);
        m_obj_arrow.SetActive(flag_arrow);
    }

    /// <param name="uses_rate_up">An item makes the best result certain.</param>
    /// <param name="is_reset">The slot's grade is rolled again.</param>
    public void ChangeInfo(
        bool uses_rate_up,
        Customize customize,
        List<CustomizeEvent> events,
        List<CustomizeWeightUpItem> weight_up_items,
        bool is_disp_success_rate,
        bool is_spend_item_view,
        bool is_reset = false
    )
    {
        // Only events open at this moment count, both for the odds and for the highlight.
        List<CustomizeEvent> running = events.FindAll(static now => TimeUtility.IsValidTime(now.openedTime, now.closedTime));
        var odds = CustomizeOdds.Of(customize.successRate, customize.customizeWeight, running, uses_rate_up, is_reset);
        // The total is at least 1, so missing or zero weights don't lead to a division by zero.
        // The highlighted result is 3 when the item is used, otherwise the one raised by the first
        // running event, and 0, which matches no row, when there is none.
        int rate = odds.SuccessRate,
            total = Math.Max(1, odds.Grades.Sum(static grade => grade.weight)),
            highlighted = uses_rate_up ? result_count : running.FirstOrDefault()?.customizeWeightUpBuff?.resultId ?? 0;
        string[] names = ["TEXT_ID_SUCCESS", "TEXT_ID_SUCCESS_GREAT", "TEXT_ID_SUCCESS_SUPER"];
        for (int i = 0; i < Math.Min(m_breakdown_rate_text.Count, result_count); i++)
        {
            // Each chance is the grade's share of the success rate: weights 70, 25 and 5 at a rate
            // of 80 give 56, 20 and 4. A result without a grade shows 0. Each row is rounded by
            // itself, so the rows needn't add up exactly to the rate.
            string text = (i < odds.Grades.Count ? (float)odds.Grades[i].weight / total * rate : 0).ToString("f0");
            if (m_breakdown_rate_text[i] is { } label)
                label.Text = highlighted == i + 1 ? MenuUtility.GetColorText(text, HIGHLIGHT) : text;
            if (i < m_breakdown_text.Count && m_breakdown_text[i] is { } name)
                name.Text = TextTable.GetText(names[i]) + ":";
        }
        m_successs_rate_text.Text = rate.ToString();
        m_success_rate_obj.SetActive(is_disp_success_rate);
        m_spend_item_obj.SetActive(is_spend_item_view);
        // Without a click handler there is nothing to switch, so the switch is hidden.
        m_obj_switch.SetActive(OnClickEvent is not null);
        m_check_obj.SetActive(uses_rate_up);
        // Only the first item is shown: the quantity needed comes first, then the number the
        // player has. With no such item the icon, name and amounts stay as they were.
        if (weight_up_items.FirstOrDefault()?.consumeItem is { } item)
            ChangeInfo(
                item.itemId,
                item.rarity,
                consume_title: "",
                item.quantity,
                MenuUtility.GetConsumeItemCount(item.itemId),
                flag_arrow: false
            );
    }

    public void OnClickButtonEvent() => OnClickEvent?.Invoke();
}
