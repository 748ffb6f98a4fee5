/*
 * Shows an entry's cost, its cost with a buff and the player's stock of the item it takes. SetArg
 * and ChangeInfo redraw everything; after that OnUpdate compares the buffed cost, if Follow
 * supplied a source, and the stock with what is shown, and rewrites only on a difference. The Arg
 * is kept and changed in place, also by OnUpdate.
 */
namespace Tavrin.Client.Menu;

/// <summary>What an entry costs, less with a buff, and how much of it the player has: that follows the stock.</summary>
public sealed class GatsLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/GatsLayout";
    private const string TextFormatWhite = "<color=#EDEDED>{0}</color>",
        TextFormatRed = "<color=#DC2916>{0}</color>";

    public sealed class Arg(int item_id, int cost, int cost_buff, bool flag_text_color_white, RectTransform? parent)
    {
        public int ItemId { get; set; } = item_id;
        public int Cost { get; set; } = cost;
        public int CostBuff { get; set; } = cost_buff;
        public bool FlagTextColorWhite { get; set; } = flag_text_color_white;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text_consume_item_cost = null!;

    [SceneData]
    private Image m_image_consume_item = null!;

    /// <summary>Strikes out what an entry costs without the buff.</summary>
    [SceneData]
    private GameObject m_obj_stamina_buff_image = null!;

    [SceneData]
    private Label m_text_stamina_cost_buff = null!;

    [SceneData]
    private Label m_text_consume_item_count_possession = null!;
    private Arg? m_arg;
    private Func<int>? m_cost_buff;
    /// <summary>
    /// The count last written, so that OnUpdate needn't set the same text again.
    /// </summary>
    private int m_possession = -1;

    public static GatsLayout? Instantiate(Arg arg)
    {
        GatsLayout? made = Widget.Make<GatsLayout>(TEMPLATE_PATH, arg.Parent);
        made?.SetArg(arg);
        return made;
    }

    public void SetArg(Arg arg)
    {
        m_arg = arg;
        UpdateView();
    }

    public void ChangeInfo(int item_id, int cost, int cost_buff, bool flag_text_color_white)
    {
        // Without an Arg the new values are dropped; SetArg has to come first.
        if (m_arg is null)
            return;
        m_arg.ItemId = item_id;
        m_arg.Cost = cost;
        m_arg.CostBuff = cost_buff;
        m_arg.FlagTextColorWhite = flag_text_color_white;
        UpdateView();
    }

    /// <summary>
    /// Only stores the source, replacing an earlier one; it is first asked at the next OnUpdate and
    /// then on each one.
    /// </summary>
    public void Follow(Func<int> cost_buff) => m_cost_buff = cost_buff;

    protected override void OnUpdate()
    {
        // Without a source the call gives null, the pattern fails and the cost given in the Arg
        // stays.
        if (m_arg is not null && m_cost_buff?.Invoke() is { } cost && cost != m_arg.CostBuff)
        {
            m_arg.CostBuff = cost;
            UpdateView();
        }
        UpdatePossession(false);
    }

    /// <summary>
    /// Needs m_arg to be set; its callers make sure of that before they get here.
    /// </summary>
    private string Colored(string text) => m_arg!.FlagTextColorWhite ? string.Format(TextFormatWhite, text) : text;

    private void UpdateView()
    {
        // With a cost of 10 and a buffed cost of 5, the 10 is struck out and 5 stands beside it.
        // When both are 10 the mark is hidden and the second text is empty.
        bool is_less = m_arg!.CostBuff != m_arg.Cost;
        m_text_consume_item_cost.Text = Colored(m_arg.Cost.ToCommaString());
        m_obj_stamina_buff_image.SetActive(is_less);
        m_text_stamina_cost_buff.ShowText(is_less ? m_arg.CostBuff.ToCommaString() : "");
        MenuUtility.LoadConsumeIconSprite(m_image_consume_item, m_arg.ItemId);
        // Forced, because a new item, cost or colour can change how the stock looks even when the
        // count is the same.
        UpdatePossession(true);
    }

    private void UpdatePossession(bool force)
    {
        if (m_arg is null)
            return;
        int count = MenuUtility.GetConsumeItemCount(m_arg.ItemId);
        if (!force && count == m_possession)
            return;
        m_text_consume_item_count_possession.Text =
            count < m_arg.CostBuff ? string.Format(TextFormatRed, count.ToCommaString()) : Colored(count.ToCommaString());
        m_possession = count;
    }
}
