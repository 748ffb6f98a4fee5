/*
 * Draws one customize slot and passes on the taps on it. Instantiate or ChangeSlot puts the slot
 * and its flags into Arg, and Reflesh draws everything from there. A customizeId below 0 means
 * empty, and locked is a separate flag, so a slot can be both. Reflesh hides the costs, so
 * ChangeConsumeitem has to be called after it, not before.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One customize slot of a part: locked, empty, or what stands in it with its grade, level and what it does.</summary>
public sealed class MenuUpgradeSlotPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeSlotPlate",
        TEMPLATE_PATH_SMALL = "Menu/Upgrade/MenuUpgradeSlotPlateS";

    /// <summary>Until the server has told the level, an empty slot says nothing.</summary>
    public const int UNKNOWN = -1;
    private const int BEST_RESULT = 3;

    public sealed class Arg(CustomizeSlot customize_slot, bool flag_slot_button, RectTransform? parent)
    {
        public CustomizeSlot CustomizeSlot { get; set; } = customize_slot;

        /// <summary>Chosen.</summary>
        public bool FlagSlotButton { get; set; } = flag_slot_button;
        /// <summary>
        /// Locked until told otherwise: a caller of Instantiate has to clear this for an open slot.
        /// </summary>
        public bool FlagSlotLock { get; set; } = true;
        public bool FlagClickEvent { get; set; }
        public RectTransform? Parent { get; set; } = parent;

        /// <summary>The slot's number.</summary>
        public EventList<int> OnSelected { get; } = new();
        public EventList<int> OnDetailed { get; } = new();

        /// <summary>The slot can be cleared, or rolled again, from here.</summary>
        public bool IsEnableDeleteCustomize { get; set; }
        public Action<CustomizeSlot>? OnDeleteCustomize { get; set; }
        public Action<CustomizeSlot>? OnResetCustomize { get; set; }

        /// <summary>The player's own: no higher than the player's level.</summary>
        public bool UsableUdemaeLevel { get; set; }

        /// <summary>Of the racer, for the first effect that an empty slot can take; or UNKNOWN.</summary>
        public int RequiredLevel { get; set; }

        /// <summary>Shows the level that it will reach.</summary>
        public bool IsStrengthenBulk { get; set; }
    }

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_state = null!;

    [SceneData]
    private Label? m_text_level;

    [SceneData]
    private GameObject m_obj_lock = null!;

    [SceneData]
    private GameObject? m_obj_selected;

    /// <summary>By grade, from 1.</summary>
    [SceneData]
    private List<GameObject?> m_result_obj = [];

    [SceneData]
    private GameObject m_obj_detail = null!;

    [SceneData]
    private GameObject? m_obj_description;

    [SceneData]
    private MenuUpgradeAssessmentLayout? m_assessment_layout;

    [SceneData]
    private MenuUpgradeLevel? m_level;

    [SceneData]
    private GameObject? m_obj_customized_buttons;

    [SceneData]
    private GameObject? m_obj_reset;

    [SceneData]
    private ConsumptionKits? m_kits;
    private Arg? m_arg;

    public CustomizeSlot? CustomizeSlot => m_arg?.CustomizeSlot;

    /// <summary>
    /// True for the player's own slot that is open and empty while its required level is still
    /// UNKNOWN. The state line stays blank so long, and a ChangeSlot with the real level ends it.
    /// </summary>
    public bool IsWaitingForLevel =>
        m_arg is { RequiredLevel: UNKNOWN, UsableUdemaeLevel: true, FlagSlotLock: false, CustomizeSlot.customizeId: < 0 };

    /// <summary>
    /// Grade 0 gives false, and so does a missing Arg, since null &gt; 0 is false.
    /// </summary>
    public bool CheckStateFinished() => m_arg?.CustomizeSlot.result > 0;

    public static MenuUpgradeSlotPlate? Instantiate(Arg arg, bool small_flag)
    {
        if (Widget.Make<MenuUpgradeSlotPlate>(small_flag ? TEMPLATE_PATH_SMALL : TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // The Arg has to be complete by now: Reflesh reads IsEnableDeleteCustomize and the other
        // flags at once, and later changes to them show only at the next Reflesh.
        made.m_arg = arg;
        made.Reflesh();
        return made;
    }

    public void ChangeSlot(
        CustomizeSlot customize_slot,
        bool flag_slot_button,
        bool flag_lock,
        bool flag_click_event,
        Action<int>? on_detailed,
        bool usable_udemae_level = true,
        bool is_strengthen_bulk = false,
        int required_level = 0
    )
    {
        // The parent only matters to Instantiate, so null will do for a plate that already has its
        // place.
        m_arg ??= new Arg(customize_slot, flag_slot_button, null);
        m_arg.CustomizeSlot = customize_slot;
        m_arg.FlagSlotButton = flag_slot_button;
        m_arg.FlagSlotLock = flag_lock;
        m_arg.FlagClickEvent = flag_click_event;
        m_arg.UsableUdemaeLevel = usable_udemae_level;
        m_arg.IsStrengthenBulk = is_strengthen_bulk;
        // At the default of 0 no level is lacking, so an open, empty slot of the player's own
        // reads as ready.
        m_arg.RequiredLevel = required_level;
        // Only the detail listener is replaced. OnSelected and the handlers for clearing and
        // rolling again stay from before.
        m_arg.OnDetailed.RemoveAllListeners();
        if (on_detailed is not null)
            m_arg.OnDetailed.AddListener(on_detailed);
        Reflesh();
    }

    public void Reflesh()
    {
        if (m_arg is not { CustomizeSlot: var slot } arg)
            return;
        bool is_empty = slot.customizeId < 0,
            is_locked = arg.FlagSlotLock;
        this.AnswerTaps(arg.FlagClickEvent);
        // -1 stands for somebody else's part: it blanks the hints below and makes MenuUpgradeLevel
        // hide the limit.
        int limit = arg.UsableUdemaeLevel ? MenuUpgradeLevel.PlayerLimit : -1;
        m_text_name.Text = !is_empty
            ? MenuUpgradeList.NameOf(slot.customizeId)
            : TextTable.GetText(is_locked ? "TEXT_ID_SLOT_OPEN_RARITY" : "TEXT_ID_EMPTY_SLOT", slot.slot + 1);
        // The first match wins. For a player at level 20, an own slot at 19 can be strengthened
        // and one at 20 is told to be at the racer's level, while 50 reads as the maximum on
        // anybody's part. The test for somebody else's has to stand before the hints, or those
        // would be given for parts that aren't the player's.
        m_text_state.Text =
            is_locked ? TextTable.GetText("TEXT_ID_NOT_OPEN")
            : slot.customizeLevel >= MenuUpgradeLevel.UPPER_LIMIT ? TextTable.GetText("TEXT_ID_LV_MAX")
            : limit < 0 ? "" // somebody else's
            : IsWaitingForLevel ? ""
            : is_empty && UserDataHolder.UserInfo.Body.level < arg.RequiredLevel
                ? TextTable.GetText("TEXT_ID_CUSTOMIZE_ATTENTION_LEVEL", arg.RequiredLevel)
            : is_empty ? MenuUpgradeList.Ready("TEXT_ID_CUSTOMIZE")
            : slot.customizeLevel < limit ? MenuUpgradeList.Ready("TEXT_ID_STRENGTHEN")
            : TextTable.GetText("TEXT_ID_UI_AT_RACER_LEVEL");
        m_text_level.ShowText(is_empty ? "" : "+" + slot.customizeLevel);
        m_obj_lock.SetActive(is_locked);
        MenuTutorialManager.LookOff(GameObject, is_locked); // a touch tells what opens it
        m_obj_selected.OrNull()?.SetActive(arg.FlagSlotButton && !is_locked);
        // The marks lie from index 0 and grades start at 1, so grade 2 lights index 1 and grade 0
        // lights none.
        for (int i = 0; i < m_result_obj.Count; i++)
            m_result_obj[i].OrNull()?.SetActive(!is_locked && !is_empty && slot.result == i + 1);
        m_obj_detail.SetActive(!is_empty);
        m_obj_description.OrNull()?.SetActive(!is_empty);
        m_obj_customized_buttons.OrNull()?.SetActive(!is_empty && arg.IsEnableDeleteCustomize);
        // Only grades 1 and 2 leave something to gain from another roll.
        m_obj_reset.OrNull()?.SetActive(slot.result is > 0 and < BEST_RESULT);
        m_kits.OrNull()?.GameObject.SetActive(false);
        // An empty slot has no customize whose level or effects could be drawn.
        if (is_empty)
            return;
        // In a bulk with a player limit of 30, a slot at 12 is shown as 30 of 30. Math.Max keeps a
        // slot that is already above the limit from being shown lower than it is.
        m_level.OrNull()?.ChangeInfo(arg.IsStrengthenBulk ? Math.Max(limit, slot.customizeLevel) : slot.customizeLevel, limit);
        m_assessment_layout.OrNull()?.ChageInfo(slot.customizeId);
    }

    /// <summary>What it takes. Red where there isn't enough for the least that can be done.</summary>
    public void ChangeConsumeitem(List<SimpleItem> consume_items, List<int> least)
    {
        if (!m_kits.IsAlive())
            return;
        m_kits.GameObject.SetActive(true);
        m_kits.ChangeInfo(consume_items, is_possession_disp: true, least);
    }

    /// <summary>
    /// Tells only the slot's number, and only while FlagClickEvent is set.
    /// </summary>
    public void OnClickedButtonSelectSlot()
    {
        if (m_arg is { FlagClickEvent: true } arg)
            arg.OnSelected.Invoke(arg.CustomizeSlot.slot);
    }

    public void OnClickedButtonDetail()
    {
        if (m_arg is { } arg)
            arg.OnDetailed.Invoke(arg.CustomizeSlot.slot);
    }

    /// <summary>
    /// Hands over the whole slot, not just its number. Without a handler the tap does nothing.
    /// </summary>
    public void OnClickedButtonDeleteCustomize()
    {
        if (m_arg is { } arg)
            arg.OnDeleteCustomize?.Invoke(arg.CustomizeSlot);
    }

    public void OnClickedButtonResetCustomize()
    {
        if (m_arg is { } arg)
            arg.OnResetCustomize?.Invoke(arg.CustomizeSlot);
    }
}
