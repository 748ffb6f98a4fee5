/*
 * Fills one entry in a choice of stamina recoveries from a StaminaLineup. Instantiate makes the
 * widget and calls Show, which must store the lineup before it sets UseCount, because the setter
 * works out its texts from it. Afterwards the owner can change UseCount to rewrite gain and cost,
 * and sets OnExecute to hear of the button. OnUpdate keeps just the item's time limit current.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One way to recover stamina: what it gives and what it takes.</summary>
public sealed class StaminaRecoveryLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/StaminaRecoveryLayout";

    [SceneData]
    private IconParts m_icon_parts = null!;

    [SceneData]
    private Label m_recovery_method_name = null!;

    [SceneData]
    private Label m_recovery_method_description = null!;

    [SceneData]
    private Label m_recovery_amount_text = null!;

    [SceneData]
    private Label m_consume_amount_text = null!;

    [SceneData]
    private Label m_owned_amount_text = null!;

    /// <summary>How long the item lasts.</summary>
    [SceneData]
    private GameObject m_obj_time = null!;

    [SceneData]
    private Label m_time = null!;
    /// <summary>
    /// An empty lineup until Show, so that OnUpdate and the UseCount setter have something to read.
    /// </summary>
    private StaminaLineup m_lineup = new();
    private int m_use_count = 1;

    public Action? OnExecute { get; set; }

    /// <summary>
    /// Setting it rewrites both amounts for that many uses: with a recovery of 30 and a price of
    /// 10, a count of 3 gives "+90" and a cost of 30.
    /// </summary>
    public int UseCount
    {
        get => m_use_count;
        set
        {
            m_use_count = value;
            m_recovery_amount_text.Text = "+" + m_lineup.recoveryAmount * value;
            int price = Price * value;
            m_consume_amount_text.ShowText(
                price == 0 ? "TEXT_ID_STAMINA_RECOVERY_FREE" : TextTable.GetText("TEXT_ID_STAMINA_RECOVERY_COST", price.ToCommaString())
            );
        }
    }

    /// <summary>
    /// A lineup without a consumed item counts as free, which selects the free text and the stamina
    /// icon and leaves the owned amount empty.
    /// </summary>
    private int Price => m_lineup.consumeItem?.quantity ?? 0;

    /// <summary>
    /// Null when the widget could not be made, so callers have to check.
    /// </summary>
    public static StaminaRecoveryLayout? Instantiate(StaminaLineup lineup)
    {
        StaminaRecoveryLayout? made = Widget.Make<StaminaRecoveryLayout>(TEMPLATE_PATH);
        made?.Show(lineup);
        return made;
    }

    private void Show(StaminaLineup lineup)
    {
        m_lineup = lineup;
        UseCount = 1;
        int item = lineup.consumeItem?.itemId ?? 0;
        // Decides two things below: whether the uses left today are told, and whether the owned
        // amount comes from the money table or the item list.
        bool counts_days = lineup.recoveryType == UserStamina.RECOVERY_TYPE_STAR_COIN_RECOVERY;
        MenuUtility.SetupIcon(
            m_icon_parts,
            MenuUtility.ItemIconType.Rarity,
            instance_id: 0,
            Price == 0 ? MenuUtility.ItemIdStamina : item, // what costs nothing shows no coin
            rarity: 0,
            pit: -1,
            text: "",
            is_checked: false,
            is_active: true,
            flag_default_click_action: false
        );
        m_recovery_method_name.Text = TextTable.GetText(lineup.titleTextId);
        // A limit of 3 with 1 used tells of 2 left; other ways get no description.
        m_recovery_method_description.ShowText(
            counts_days ? TextTable.GetText("TEXT_ID_STAMINA_RECOVERY_LIST_STAR_COIN", lineup.dailyLimitCount - lineup.dailyUsedCount) : ""
        );
        int owned = counts_days ? UserDataHolder.ItemListMoney.StarCoin : UserDataHolder.ItemList.GetItemQuantity(item);
        m_owned_amount_text.ShowText(Price == 0 ? "" : MenuUtility.CountText(owned));
    }

    protected override void OnUpdate()
    {
        // Read anew each frame because the text counts down; an item that isn't owned or has no
        // limit gives 0, which hides the time.
        long until = UserDataHolder.ItemList.GetItemData(m_lineup.consumeItem?.itemId ?? 0)?.limitedTime ?? 0;
        m_obj_time.SetActive(until > 0);
        m_time.Text = until > 0 ? MenuUtility.GetTimeLimitText(until, flag_second: true) : "";
    }

    public void OnClickedButton() => OnExecute?.Invoke();
}
