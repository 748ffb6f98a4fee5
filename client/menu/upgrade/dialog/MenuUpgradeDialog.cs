/*
 * Opens, fills and redraws the dialog for all four modes. Each OpenScene overload packs its input
 * into a SceneArgs, which Gather stores in m_args before Setup runs; from there on the mode
 * decides what is shown and what may be clicked. updateView does the full layout once, while
 * ShowSpend redraws just the spend part after a click or a new hour. The player's choices are kept
 * in m_flag_rateup_item and m_is_retry_checked, which the request code reads when it sends.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>Fills a customize slot, or several at once, rolls its grade again, or clears it. Says before what will be used up.</summary>
[SceneBehaviour]
public sealed partial class MenuUpgradeDialog : MenuScreen
{
    /// <summary>
    /// Customize and Bulk pay with kits and have no card; Reset and Delete pay with a card and
    /// always have a slot.
    /// </summary>
    private enum Mode
    {
        Customize,
        Bulk,
        Reset,
        Delete,
    }

    /// <summary>
    /// What all modes share stands in the constructor. Of the rest, Slot and Card belong to Reset
    /// and Delete, EmptySlots and OnBulkExecuted to Bulk, and OnExecuted to every mode but Bulk.
    /// </summary>
    private sealed record SceneArgs(
        Mode Mode,
        MenuPitboxManager Manager,
        MenuUpgradeList.ParamInfo ParamInfo,
        Customize Customize,
        List<CustomizeEvent> Events,
        List<CustomizeWeightUpItem> WeightUpItems
    )
    {
        /// <summary>Answered with the slot, none when nothing has changed, and whether the player wants to go on with it.</summary>
        public Action<CustomizeSlot?, bool>? OnExecuted { get; init; }
        public CustomizeSlot? Slot { get; init; }
        public CustomizeResetCardMaster? Card { get; init; }
        /// <summary>
        /// Empty outside Bulk. Its order decides which slots are filled first.
        /// </summary>
        public List<CustomizeSlot> EmptySlots { get; init; } = [];
        public Action<List<CustomizeSlot>?>? OnBulkExecuted { get; init; }
    }

    [SceneData]
    private TextTableText m_text_customize_name = null!;

    [SceneData]
    private Label m_text_confirm_customize = null!;

    [SceneData]
    private GameObject m_obj_button_execute = null!;

    /// <summary>In its place where an effect is lost for good.</summary>
    [SceneData]
    private GameObject m_obj_button_clear = null!;

    [SceneData]
    private SpendLayout m_spend_layout = null!;

    [SceneData]
    private MenuUpgradeCustomizePlate m_customize_plate = null!;

    [SceneData]
    private MenuUpgradeSlotPlate m_slot_plate = null!;

    [SceneData]
    private GameObject m_consume_item_plate_obj = null!;

    [SceneData]
    private Label m_text_card_name = null!;

    [SceneData]
    private Label m_text_card_count = null!;

    [SceneData]
    private Image m_image_card = null!;

    [SceneData]
    private GameObject m_obj_balloon = null!;

    [SceneData]
    private GameObject m_obj_target_list = null!;

    [SceneData]
    private RectTransform m_obj_targets = null!;

    [SceneData]
    private CheckBoxLayout m_check_box_retry_flag = null!;

    [SceneData]
    private Label m_text_retry_flag = null!;

    private SceneArgs m_args = null!;
    /// <summary>
    /// In turn: an answer has been taken over, the luck item is ticked, retrying is ticked. The
    /// luck tick here isn't used in Bulk, where each target plate has its own.
    /// </summary>
    private bool m_flag_executed,
        m_flag_rateup_item,
        m_is_retry_checked;

    protected override string StateIn => "CM_Dialog";
    protected override bool HasBackGround => false;
    /// <summary>
    /// Searched by instance id at each use, so it is null once the part has left the player's list.
    /// </summary>
    private Item? Part => UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_args.ParamInfo.SelectQivId);

    public static void OpenScene(
        MenuPitboxManager manager,
        MenuUpgradeList.ParamInfo param_info,
        Customize select_customize,
        List<CustomizeEvent> customize_event,
        List<CustomizeWeightUpItem> customize_weightup_item,
        Action<CustomizeSlot?, bool> on_executed
    ) =>
        Open(
            new SceneArgs(Mode.Customize, manager, param_info, select_customize, customize_event, customize_weightup_item)
            {
                OnExecuted = on_executed,
            }
        );

    public static void OpenScene(
        MenuPitboxManager manager,
        MenuUpgradeList.ParamInfo param_info,
        Customize select_customize,
        List<CustomizeEvent> customize_event,
        List<CustomizeWeightUpItem> customize_weightup_item,
        List<CustomizeSlot> empty_slots,
        Action<List<CustomizeSlot>?> on_bluk_executed
    ) =>
        Open(
            new SceneArgs(Mode.Bulk, manager, param_info, select_customize, customize_event, customize_weightup_item)
            {
                EmptySlots = empty_slots,
                OnBulkExecuted = on_bluk_executed,
            }
        );

    /// <param name="reset_card_master">Rolls the slot's grade again; else <paramref name="delete_customize_master"/> clears it.</param>
    public static void OpenScene(
        MenuPitboxManager manager,
        MenuUpgradeList.ParamInfo param_info,
        Customize? select_customize,
        List<CustomizeEvent> customize_event,
        List<CustomizeWeightUpItem> customize_weightup_item,
        CustomizeSlot customize_slot,
        CustomizeResetCardMaster? reset_card_master,
        CustomizeResetCardMaster? delete_customize_master,
        Action<CustomizeSlot?, bool> on_executed
    )
    {
        // The card for a new roll goes first: if both are given, the mode is Reset and the delete
        // card is ignored. With neither, or without a customize, no dialog opens.
        if (select_customize is null || (reset_card_master ?? delete_customize_master) is not { } card)
            return;
        Open(
            new SceneArgs(
                reset_card_master is null ? Mode.Delete : Mode.Reset,
                manager,
                param_info,
                select_customize,
                customize_event,
                customize_weightup_item
            )
            {
                Slot = customize_slot,
                Card = card,
                OnExecuted = on_executed,
            }
        );
    }

    private static void Open(SceneArgs args) => SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.UpgradeDialog, args);

    /// <summary>Takes used items off the player's list until the server is asked again.</summary>
    internal static void Spend(int item_id, int quantity)
    {
        // Never falls below zero: 3 owned and 5 used leave 0. An item the player doesn't have is
        // passed over.
        if (quantity > 0 && UserDataHolder.ItemListCustomizeItem.GetItemData(item_id) is { } owned)
            owned.quantity = Math.Max(0, owned.quantity - quantity);
        // Marked even when nothing was taken off, so the count is asked for again in any case.
        SetDirty(item_id);
    }

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Other arguments make the loading fail, because Setup can't do without m_args.
        if (arg.FirstOrDefault() is SceneArgs args)
            m_args = args;
        else
            needs.Answer(static (Action<bool> done) => done(false));
        needs.Table(UserDataHolder.ItemListCustomizeItem);
    }

    protected override void Setup()
    {
        m_spend_layout.OnClickEvent = ToggleRateUp;
        // New rolls and customizes each have a saved choice of their own, and Bulk shares that of
        // Customize. It must be read before updateView, which passes it to the check box and its
        // text. Without saved data it is off.
        m_is_retry_checked = m_args.Mode switch
        {
            Mode.Reset => LocalData.GetInstance()?.FlagRetryCustomizeReset ?? false,
            Mode.Delete => false,
            _ => LocalData.GetInstance()?.FlagRetryCustomize ?? false,
        };
        updateView();
        executeTutorial();
    }

    /// <summary>
    /// Lays the dialog out for the mode. Everything that depends on it is set both ways, shown or
    /// hidden, so nothing relies on how the scene was before.
    /// </summary>
    private void updateView()
    {
        Customize customize = m_args.Customize;
        // True for Reset and Delete only, since no other overload sets a card.
        bool is_card = m_args.Card is not null,
            is_bulk = m_args.Mode == Mode.Bulk;
        m_text_customize_name.text = m_args.Mode switch
        {
            Mode.Bulk => "TEXT_ID_CUSTOMIZE_BULK",
            Mode.Reset => "TEXT_ID_CUSTOMIZE_RESET",
            Mode.Delete => "TEXT_ID_CUSTOMIZE_DELETE",
            _ => "TEXT_ID_CUSTOMIZE",
        };
        // The texts that use the name belong to the card modes, so what item 0 yields isn't shown
        // in the others.
        string card = GetItemName(m_args.Card?.itemId ?? 0) ?? "";
        m_text_confirm_customize.Text = m_args.Mode switch
        {
            Mode.Bulk => TextTable.GetText("TEXT_ID_SELECT_CUSTOMIZE_BULK_SLOTS"),
            Mode.Reset => TextTable.GetText("TEXT_ID_CUSTOMIZE_RESET_CONFIRM", card)
                + "\n"
                + TextTable.GetText("TEXT_ID_CUSTOMIZE_RESET_ATTENTION"),
            Mode.Delete => TextTable.GetText("TEXT_ID_CUSTOMIZE_DELETE_CONFIRM", card)
                + "\n"
                + Warning("TEXT_ID_CUSTOMIZE_DELETE_ATTENTION"),
            _ => TextTable.GetText("TEXT_ID_CONFIRM_CUSTOMIZE"),
        };
        // Exactly one of the two buttons is shown.
        m_obj_button_execute.SetActive(m_args.Mode != Mode.Delete);
        m_obj_button_clear.SetActive(m_args.Mode == Mode.Delete);
        m_customize_plate.GameObject.SetActive(!is_card);
        m_slot_plate.GameObject.SetActive(is_card);
        // The slot can't be null here, as the overload that sets the card sets the slot too. The
        // plate is shown unlocked, with only its detail button answering.
        if (is_card)
            m_slot_plate.ChangeSlot(m_args.Slot!, flag_slot_button: false, flag_lock: false, flag_click_event: false, _ =>
                MenuStatusMain.ShowCustomizeDetail(customize.customizeId)
            );
        else
        {
            m_customize_plate.ChangeCustomize(
                customize,
                flag_selected: false,
                static shown => MenuStatusMain.ShowCustomizeDetail(shown.customizeId),
                IsLesson
            );
            if (m_args.WeightUpItems.Count > 0)
                m_customize_plate.HideChance();
        }
        m_consume_item_plate_obj.SetActive(is_card);
        if (m_args.Card is { } needed)
        {
            m_text_card_name.Text = card;
            // Shows the price against the stock; the execute button stays as it is, and a shortage
            // is reported on the click.
            m_text_card_count.Text = MenuWorkshopKitsSpendLayout.TextOf(needed.quantity, GetConsumeItemCount(needed.itemId));
            LoadConsumeIconSprite(m_image_card, needed.itemId);
        }
        // Bulk has no common tick, because every target plate brings its own spend layout. A
        // lesson uses no luck items.
        m_spend_layout.GameObject.SetActive(m_args.Mode is Mode.Customize or Mode.Reset && m_args.WeightUpItems.Count > 0 && !IsLesson);
        ShowSpend();
        m_obj_target_list.SetActive(is_bulk);
        m_obj_balloon.SetActive(false);
        // Runs from 1 to SlotMax. Each change comes back through onSlotCountChanged, which makes
        // or removes the target plates.
        if (is_bulk)
            m_customize_plate.SetupApplyedSlotCountSelector(onSlotCountChanged, 1, SlotMax);
        // Bulk asks for this in its confirmation instead, and clearing has no tries to repeat.
        bool has_retry = m_args.Mode is Mode.Customize or Mode.Reset && !IsLesson;
        m_check_box_retry_flag.GameObject.SetActive(has_retry);
        // The handler for a new roll also stores the tick in m_is_retry_checked, because the
        // static method it calls can't reach that field.
        m_check_box_retry_flag.ChangeInfo(
            m_args.Mode == Mode.Reset ? "TEXT_ID_RETRY_CUSTOMIZE_RESET" : "TEXT_ID_RETRY_CUSTOMIZE_FAIL",
            m_is_retry_checked,
            m_args.Mode == Mode.Reset
                ? is_on => OnCheckedRetryCustomizeReset(m_text_retry_flag, m_is_retry_checked = is_on)
                : onCheckedRetryCustomize
        );
        m_text_retry_flag.ShowText(has_retry ? GetStringRetryCheckBox(m_is_retry_checked) : "");
    }

    private static string Warning(string text_id) => GetColorText(TextTable.GetText(text_id), "C42A1B");

    /// <summary>Makes the best grade certain.</summary>
    private void ToggleRateUp()
    {
        // Switching off is always possible; switching on needs one full set of the items.
        if (!m_flag_rateup_item && !MenuUpgradeCustomizePlate.HasRateUpItems(m_args.WeightUpItems, 1))
            return;
        m_flag_rateup_item = !m_flag_rateup_item;
        ShowSpend();
    }

    /// <summary>The day of better chances may be over.</summary>
    protected override void OnNewHour()
    {
        // The costs and chances are drawn again with the tick unchanged.
        ShowSpend();
        // Each plate is handed the state it already has, so no choice changes. Outside Bulk there
        // are no plates to go through.
        foreach (MenuUpgradeCustomizePlate target in m_targets)
            target.ChageUseRateupItem(target.IsUseRateupItem);
    }

    /// <summary>
    /// Draws from the present fields, so it has to be called after each change of
    /// m_flag_rateup_item. The last argument tells the layout whether it is for a new roll.
    /// </summary>
    private void ShowSpend() =>
        m_spend_layout.ChangeInfo(
            m_flag_rateup_item,
            m_args.Customize,
            m_args.Events,
            m_args.WeightUpItems,
            is_disp_success_rate: true,
            is_spend_item_view: true,
            m_args.Mode == Mode.Reset
        );

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        m_scene_object.CloseSelfScene();
    }

    /// <summary>
    /// The parameters of the upgrade list go along to the shop; no manager does.
    /// </summary>
    public void OnClickedButtonShop() => MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Upgrade, m_args.ParamInfo);

    /// <summary>
    /// Worked out at each use from the part and the customize. While it holds, luck items and
    /// retries are hidden and the lesson's request is sent.
    /// </summary>
    private bool IsLesson => MenuUpgradeList.IsTaught(Definitions.Tutorial.CUSTOMIZE, Part, m_args.Customize.customizeId);

    /// <summary>
    /// Hands itself on as the arrow's callback, so that the tutorial can go on to its next step
    /// from there. Only FUNC_YES has a target here, the execute button; for other buttons the arrow
    /// gets null.
    /// </summary>
    private void executeTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
                MenuTutorialManager.InstantiateViewArrowObject(
                    button_id == Definitions.Button.FUNC_YES ? m_obj_button_execute : null,
                    arrow_position,
                    arrow_type,
                    executeTutorial
                )
        );
}
