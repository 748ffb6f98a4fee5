/*
 * Shows one customize that can be picked, with its name, effects, costs and chance, or, in a bulk,
 * a slot that is to be filled. The state lives in Arg, and Reflesh draws all of it after
 * Instantiate or ChangeCustomize. SetupSpendLayout then overrides parts of that drawing, so it has
 * to come after Reflesh, which hides the spend layout and the slot counter again. Taps leave
 * through the Arg: OnSelected, OnDetailed and, for the rate-up, OnSpendLayoutChecked.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Customize;

namespace Tavrin.Client.Menu;

/// <summary>A customize that a part can get: what it does, what it takes, and why it can't be had. In a bulk it stands for one slot to be
/// filled.</summary>
public sealed class MenuUpgradeCustomizePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeCustomizePlate";
    private const int RATE_UP_ITEMS = Protocol.Definitions.Item.SUB_CATEGORY_CUSTOMIZE_ITEM_CUSTOMIZE_RATE_WEIGHT_UP;

    public sealed class Arg(
        Customize customize,
        bool flag_selected,
        RectTransform? parent,
        bool flag_view_customize,
        bool flag_tutorial = false
    )
    {
        public Customize Customize { get; set; } = customize;
        public bool FlagSelected { get; set; } = flag_selected;
        public RectTransform? Parent { get; set; } = parent;

        /// <summary>Only to be looked at.</summary>
        public bool FlagViewCustomize { get; set; } = flag_view_customize;

        /// <summary>The lesson pays.</summary>
        public bool FlagTutorial { get; set; } = flag_tutorial;
        public List<CustomizeEvent> CustomizeEvent { get; set; } = [];
        public List<CustomizeWeightUpItem> CustomizeWeightupItem { get; set; } = [];
        public bool IsUseRateupItem { get; set; }
        public bool IsShowSuccessRate { get; set; }
        public EventList<Customize> OnSelected { get; } = new();
        public EventList<Customize> OnDetailed { get; } = new();
        /// <summary>
        /// Called when the player toggles the rate-up, but not when code sets it through
        /// ChageUseRateupItem.
        /// </summary>
        public Action<MenuUpgradeCustomizePlate>? OnSpendLayoutChecked { get; set; }
    }

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label? m_text_state;

    [SceneData]
    private GameObject? m_obj_selected;

    [SceneData]
    private GameObject? m_obj_detail;

    [SceneData]
    private GameObject? m_obj_description;

    [SceneData]
    private GameObject? m_obj_disabled;

    [SceneData]
    private MenuUpgradeAssessmentLayout? m_assessment_layout;

    [SceneData]
    private ConsumptionKits? m_kits;

    [SceneData]
    private GameObject? m_obj_probability;

    [SceneData]
    private Label? m_probability_text;

    [SceneData]
    private GameObject? execObj;

    [SceneData]
    private Label? execText;

    [SceneData]
    private RectTransform? m_obj_slot_count;

    [SceneData]
    private SpendLayout? m_spend_layout;
    private Arg? m_arg;
    /// <summary>
    /// Made by the first SetupApplyedSlotCountSelector and then kept, so that calling it again
    /// doesn't stack selectors in the same parent.
    /// </summary>
    private MultipleSelect? m_applyed_slot_count_selector;

    /// <summary>
    /// 0 stands for a plate that has no Arg yet.
    /// </summary>
    public int CustomizeId => m_arg?.Customize.customizeId ?? 0;
    public bool IsUseRateupItem => m_arg?.IsUseRateupItem ?? false;
    /// <summary>
    /// A plate that is only to be looked at passes whatever the status. Otherwise the OK bit and
    /// the level are both needed: with the bit set, level 9 fails where 10 is required.
    /// </summary>
    private bool IsUsable =>
        m_arg is { } arg
        && (
            arg.FlagViewCustomize
            || (arg.Customize.status & STATUS_BIT_OK) != 0 && UserDataHolder.UserInfo.Body.level >= arg.Customize.requiredLevel
        );

    public static MenuUpgradeCustomizePlate? Instantiate(Arg arg, bool is_small)
    {
        // The small variant lies at the same path with an S at its end.
        if (Widget.Make<MenuUpgradeCustomizePlate>(TEMPLATE_PATH + (is_small ? "S" : ""), arg.Parent) is not { } made)
            return null;
        // Has to be set before Reflesh, which draws nothing without it.
        made.m_arg = arg;
        made.Reflesh();
        return made;
    }

    /// <summary>
    /// Puts another customize on a plate that is already there, and makes the Arg if the plate
    /// wasn't built by Instantiate.
    /// </summary>
    public void ChangeCustomize(Customize customize, bool flag_selected, Action<Customize>? on_detailed, bool flag_tutorial)
    {
        // A new Arg made here takes the tutorial flag as view-only too, which makes IsUsable true
        // whatever status and level say.
        m_arg ??= new Arg(customize, flag_selected, parent: null, flag_tutorial, flag_tutorial);
        m_arg.Customize = customize;
        m_arg.FlagSelected = flag_selected;
        m_arg.FlagTutorial = flag_tutorial;
        // The plate is reused, so the old listener has to go, or one tap would also be answered
        // for an earlier customize. OnSelected keeps its listeners.
        m_arg.OnDetailed.RemoveAllListeners();
        if (on_detailed is not null)
            m_arg.OnDetailed.AddListener(on_detailed);
        Reflesh();
    }

    public void Reflesh()
    {
        if (m_arg is not { Customize: var customize } arg)
            return;
        // Known is less than usable: it asks for the level alone, not for the OK bit. Below the
        // level the name is withheld.
        bool is_known = arg.FlagViewCustomize || UserDataHolder.UserInfo.Body.level >= customize.requiredLevel;
        m_text_name.Text = is_known ? MenuUpgradeList.NameOf(customize.customizeId) : TextTable.GetText("TEXT_ID_UNKNOWN");
        // The first match wins: a missing level is told before a used-up limit, and a view-only
        // plate gives no reason at all.
        m_text_state.ShowText(
            arg.FlagViewCustomize ? ""
            : !is_known ? TextTable.GetText("TEXT_ID_CUSTOMIZE_ATTENTION_LEVEL", customize.requiredLevel)
            : (customize.status & STATUS_BIT_NG_EXEC_LIMIT) != 0 ? TextTable.GetText("TEXT_ID_CUSTOMIZE_ATTENTION_LIMIT")
            : ""
        );
        m_obj_selected.OrNull()?.SetActive(arg.FlagSelected);
        m_obj_disabled.OrNull()?.SetActive(!IsUsable);
        this.AnswerTaps(IsUsable);
        // Hangs on is_known, not on IsUsable, so a customize that can't be had for want of the OK
        // bit can still be read up on.
        m_obj_detail.OrNull()?.SetActive(is_known);
        m_obj_description.OrNull()?.SetActive(is_known);
        m_assessment_layout.OrNull()?.ChageInfo(customize.customizeId);
        m_kits.OrNull()?.GameObject.SetActive(IsUsable && !arg.FlagTutorial);
        m_kits.OrNull()?.ChangeInfo(customize.consumeItemList, is_possession_disp: true);
        m_obj_probability.OrNull()?.SetActive(IsUsable && !arg.FlagViewCustomize);
        if (m_probability_text.IsAlive())
            m_probability_text.Text = customize.successRate.ToString();
        // Seen only where defaultExecLimit is above 0. The number itself is coloured at 0 and
        // below, and plain from 1 up.
        execObj.OrNull()?.SetActive(customize.defaultExecLimit > 0);
        if (execText.IsAlive())
            execText.Text =
                customize.execLimit < 1
                    ? MenuUtility.GetColorText(customize.execLimit.ToString(), "C42A1B")
                    : customize.execLimit.ToString();
        // Both belong to the bulk. SetupSpendLayout and SetupApplyedSlotCountSelector switch them
        // on again, so they have to be called anew after each Reflesh.
        m_spend_layout.OrNull()?.GameObject.SetActive(false);
        m_obj_slot_count.OrNull()?.GameObject.SetActive(false);
    }

    /// <summary>What is paid below changes the chance, and tells it there.</summary>
    public void HideChance() => m_obj_probability.OrNull()?.SetActive(false);

    /// <summary>From now on the plate stands for a slot that is to be filled.</summary>
    public void SetupSpendLayout(
        List<CustomizeEvent> customize_event,
        List<CustomizeWeightUpItem> weightup_item,
        CustomizeSlot customize_slot,
        bool is_use_rateup_item,
        bool is_disp_description,
        bool is_disp_success_rate,
        bool can_change_rateup
    )
    {
        // Without an Arg there is nowhere to keep the events and items that ShowSpend reads later.
        if (m_arg is not { } arg)
            return;
        arg.CustomizeEvent = customize_event;
        arg.CustomizeWeightupItem = weightup_item;
        arg.IsUseRateupItem = is_use_rateup_item;
        arg.IsShowSuccessRate = is_disp_success_rate;
        // Slots count from 0 but are shown from 1, so slot 2 reads as 3.
        m_text_name.Text = $"{TextTable.GetText("TEXT_ID_SLOT")} {customize_slot.slot + 1}";
        m_obj_description.OrNull()?.SetActive(is_disp_description);
        m_obj_detail.OrNull()?.SetActive(is_disp_description);
        m_kits.OrNull()?.GameObject.SetActive(is_disp_description);
        // The chance moves into the spend layout, which gets is_disp_success_rate for it.
        m_obj_probability.OrNull()?.SetActive(false);
        if (!m_spend_layout.IsAlive())
            return;
        // A player who can't change the rate-up still sees the layout if it is on, but then
        // without a click handler.
        m_spend_layout.GameObject.SetActive(can_change_rateup || is_use_rateup_item);
        m_spend_layout.OnClickEvent = can_change_rateup ? ToggleRateUp : null;
        ShowSpend();
    }

    /// <summary>
    /// Draws the spend layout from what SetupSpendLayout has stored in the Arg, so toggling the
    /// rate-up needs no other arguments. A prefab without that layout is passed over.
    /// </summary>
    private void ShowSpend()
    {
        if (m_arg is { } arg)
            m_spend_layout
                .OrNull()
                ?.ChangeInfo(
                    arg.IsUseRateupItem,
                    arg.Customize,
                    arg.CustomizeEvent,
                    arg.CustomizeWeightupItem,
                    arg.IsShowSuccessRate,
                    is_spend_item_view: true
                );
    }

    /// <summary>
    /// Sets the flag and redraws without calling OnSpendLayoutChecked, so a listener of that event
    /// can use it on plates without being called back.
    /// </summary>
    public void ChageUseRateupItem(bool flg)
    {
        if (m_arg is null)
            return;
        m_arg.IsUseRateupItem = flg;
        ShowSpend();
    }

    private void ToggleRateUp()
    {
        if (m_arg is not { } arg || !HasRateUpItems(arg.CustomizeWeightupItem, 1))
            return;
        ChageUseRateupItem(!arg.IsUseRateupItem);
        // Comes after the change, so the listener reads the new value from IsUseRateupItem.
        arg.OnSpendLayoutChecked?.Invoke(this);
    }

    /// <summary>Enough for so many slots? If not, the player is told.</summary>
    internal static bool HasRateUpItems(List<CustomizeWeightUpItem>? items, int slots)
    {
        // Only the first entry counts. No list, an empty list or an entry without an item gives
        // false without a message.
        if (items?.FirstOrDefault()?.consumeItem is not { } item)
            return false;
        // An item that takes 2 for each slot needs 6 for 3 slots: with 6 in hand this is true,
        // with 5 the message box opens.
        if (MenuUtility.GetConsumeItemCount(item.itemId) >= item.quantity * slots)
            return true;
        MenuUtility.InstantiateMessageBoxOk(
            TextTable.GetText("TEXT_ID_ATTENTION_ITEM_QUANTITY", MenuUtility.GetTextLack(item.itemId, item.quantity * slots)),
            flag_error_se: true
        );
        return false;
    }

    /// <summary>What the slots to be filled take together.</summary>
    public void ShowCosts(List<SimpleItem> costs) => m_kits.OrNull()?.ChangeInfo(costs, is_possession_disp: true);

    /// <summary>How many slots are to be filled. The listener hears of the first value at once.</summary>
    public void SetupApplyedSlotCountSelector(Action<int> on_value_changed, int cur, int max)
    {
        // A prefab without this parent has no selector, and on_value_changed isn't called then
        // either.
        if (!m_obj_slot_count.IsAlive())
            return;
        m_obj_slot_count.GameObject.SetActive(true);
        if (m_applyed_slot_count_selector == null)
        {
            var arg = new MultipleSelect.Arg(cur, max, 1, m_obj_slot_count) { IsLimitStop = true };
            arg.OnChangeValue.AddListener(on_value_changed);
            m_applyed_slot_count_selector = MultipleSelect.Instantiate(arg);
        }
        on_value_changed(cur);
    }

    public void OnClickedButtonSelectCustomize()
    {
        // IsUsable is worked out at the tap, from the player's level and the status as they are
        // now, not as they were last drawn.
        if (m_arg is { } arg && IsUsable)
            arg.OnSelected.Invoke(arg.Customize);
    }

    /// <summary>
    /// Asks for no IsUsable, since looking at the details spends nothing.
    /// </summary>
    public void OnClickedButtonDeetail()
    {
        if (m_arg is { } arg)
            arg.OnDetailed.Invoke(arg.Customize);
    }
}
