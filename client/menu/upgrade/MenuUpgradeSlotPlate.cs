/*
 * Shows one customize slot as a plate that is drawn wholly from its Arg. Instantiate and
 * ChangeSlot both store the slot and its flags there and then call Reflesh, which must run again
 * after a later change to the Arg. Clicks go the other way: the two button handlers pass the
 * slot's number to the listeners held by the same Arg.
 */
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One customize slot of a part: locked, empty, or what stands in it with grade and level.</summary>
public sealed partial class MenuUpgradeSlotPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeCustomizePlate", TEMPLATE_PATH_SMALL = "Menu/Upgrade/MenuUpgradeSlotPlateS";

    public sealed class Arg(CustomizeSlot customize_slot, bool flag_slot_button, RectTransform? parent)
    {
        public CustomizeSlot CustomizeSlot { get; set; } = customize_slot;
        public bool FlagSlotButton { get; set; } = flag_slot_button;
        /// <summary>
        /// True from the start, so a plate from Instantiate looks locked unless the caller has set
        /// this to false on the Arg.
        /// </summary>
        public bool FlagSlotLock { get; set; } = true;
        public bool FlagClickEvent { get; set; }
        public RectTransform? Parent { get; set; } = parent;
        /// <summary>The slot's number.</summary>
        public EventList<int> OnSelected { get; } = new();
        public EventList<int> OnDetailed { get; } = new();
        public bool UsableUdemaeLevel { get; set; }
    }

    [SceneData] private Label? m_text_name;
    [SceneData] private TextTableText? m_text_state;
    [SceneData] private Label? m_text_level;
    [SceneData] private GameObject? m_obj_lock;
    /// <summary>By grade, from 1.</summary>
    [SceneData] private List<GameObject?> m_result_obj = [];
    [SceneData] private GameObject? m_obj_detail;
    private Arg? m_arg;

    public CustomizeSlot? CustomizeSlot => m_arg?.CustomizeSlot;

    public static MenuUpgradeSlotPlate? Instantiate(Arg arg, bool small_flag)
    {
        if (Widget.Make<MenuUpgradeSlotPlate>(small_flag ? TEMPLATE_PATH_SMALL : TEMPLATE_PATH, arg.Parent) is not { } made) return null;
        made.m_arg = arg;
        made.Reflesh();
        return made;
    }

    public void ChangeSlot(CustomizeSlot customize_slot, bool flag_slot_button, bool flag_lock, bool flag_click_event, Action<int>? on_detailed, bool usable_udemae_level)
    {
        // A plate that wasn't made by Instantiate has no Arg before its first ChangeSlot.
        m_arg ??= new Arg(customize_slot, flag_slot_button, null);
        (m_arg.CustomizeSlot, m_arg.FlagSlotButton, m_arg.FlagSlotLock, m_arg.FlagClickEvent, m_arg.UsableUdemaeLevel) = (customize_slot, flag_slot_button, flag_lock, flag_click_event, usable_udemae_level);
        // The plate can be changed many times; without this, one click would also call the
        // handlers of earlier slots. OnSelected keeps its listeners.
        m_arg.OnDetailed.RemoveAllListeners();
        if (on_detailed is not null) m_arg.OnDetailed.AddListener(on_detailed);
        Reflesh();
    }

    public void Reflesh()
    {
        if (m_arg is not { CustomizeSlot: var slot } arg) return;
        // Only a negative id means empty. An id of 7 is filled and looks up
        // TEXT_ID_CUSTOM_NAME_00007.
        bool is_empty = slot.customizeId < 0;
        if (m_text_name != null) m_text_name!.Text = !is_empty ? TextTable.GetText($"TEXT_ID_CUSTOM_NAME_{slot.customizeId:D5}")
            : arg.FlagSlotLock ? TextTable.GetText("TEXT_ID_SLOT_OPEN_RARITY", slot.slot + 1) : TextTable.GetText("TEXT_ID_EMPTY_SLOT");
        m_text_level.ShowText(is_empty ? "" : "+" + slot.customizeLevel);
        if (m_text_state != null) m_text_state!.text = arg.FlagSlotLock ? "TEXT_ID_NOT_OPEN" : "";
        m_obj_lock.OrNull()?.SetActive(arg.FlagSlotLock);
        // Grades start at 1 and the list at 0: result 2 shows entry 1 alone, while result 0 or a
        // locked slot shows none.
        for (int i = 0; i < m_result_obj.Count; i++) m_result_obj[i].OrNull()?.SetActive(!arg.FlagSlotLock && slot.result == i + 1);
        m_obj_detail.OrNull()?.SetActive(!is_empty);
    }

    public void OnClickedButtonSelectSlot() { if (m_arg is { FlagClickEvent: true } arg) arg.OnSelected.Invoke(arg.CustomizeSlot.slot); }
    public void OnClickedButtonDetail() { if (m_arg is { } arg) arg.OnDetailed.Invoke(arg.CustomizeSlot.slot); }
}
