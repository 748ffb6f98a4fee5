/*
 * Shows one machine slot on the way into a race and turns its clicks into events for the owner.
 * Instantiate stores the Arg and calls updateView, which redraws the whole plate from that Arg and
 * the battery flag. SetSprite, ChangeBuffInfo and SetBattery change one piece of that state and
 * then redraw everything, so no label is ever updated alone. The entry click first checks the
 * machine's parts and then raises OnEntry with the battery flag; the battery click toggles the
 * flag before raising OnBattery.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>A machine slot to enter a race with: the machine, its battery and what the race costs.</summary>
public sealed class MenuRaceSelectMachinePlate : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectMachinePlate";
    /// <summary>
    /// Ids that GetButtonObject accepts from callers looking for a button's object.
    /// </summary>
    private const int BATTERY_BUTTON = 80006,
        ENTRY_BUTTON = 20003;

    /// <summary>
    /// Mutable, and kept by reference: SetSprite and ChangeBuffInfo write into the very instance
    /// the caller passed. Two plates sharing one Arg would therefore share those changes, though
    /// the second would not redraw until its own next update.
    /// </summary>
    public sealed class Arg(
        int machine_slot,
        Sprite? sprite,
        RectTransform? parent,
        bool is_need_change_entry_button,
        int stamina_item_id,
        int use_stamina,
        List<Buff.BuffInfo>? buff_list,
        bool flag_enable_battery
    )
    {
        public int MachineSlot { get; set; } = machine_slot;
        public Sprite? Sprite { get; set; } = sprite;
        public int StaminaItemId { get; set; } = stamina_item_id;

        /// <summary>0 = the race is free.</summary>
        public int UseStamina { get; set; } = use_stamina;
        public List<Buff.BuffInfo>? BuffList { get; set; } = buff_list;
        public bool FlagEnableBattery { get; set; } = flag_enable_battery;
        public RectTransform? Parent { get; set; } = parent;
        public bool IsNeedChangeEntryButton { get; set; } = is_need_change_entry_button;

        /// <summary>Entered, and with the power battery.</summary>
        public EventList<bool> OnEntry { get; } = new();
        public EventList OnBattery { get; } = new();
        public EventList OnSetting { get; } = new();
    }

    [SceneData]
    private Image m_image_machine = null!;

    [SceneData]
    private Label m_text_machine_name = null!;

    [SceneData]
    private Label m_text_machine_nickname = null!;

    [SceneData]
    private UIImageContainer m_image_pit = null!;

    [SceneData]
    private Label m_text_status = null!;

    [SceneData]
    private Label m_text_battery = null!;

    [SceneData]
    private GameObject m_button_battery = null!;

    [SceneData]
    private GameObject m_obj_battery_button_check = null!;

    [SceneData]
    private Animator? m_animator_battery;

    [SceneData]
    private GameObject m_obj_enable_battery = null!;

    [SceneData]
    private GameObject m_obj_disable_battery = null!;

    [SceneData]
    private RectTransform m_obj_gats_layout = null!;

    [SceneData]
    private RectTransform m_obj_buff = null!;

    [SceneData]
    private GameObject m_button_entry = null!;

    [SceneData]
    private GameObject m_button_course_edit_test_run_entry = null!;
    private Arg m_arg = null!;
    /// <summary>
    /// Starts false and is written by SetBattery alone, which keeps it false while no power battery
    /// is held.
    /// </summary>
    private bool m_flag_use_battery;

    public static MenuRaceSelectMachinePlate? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuRaceSelectMachinePlate>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Must come before updateView, which reads m_arg without a null check.
        made.m_arg = arg;
        made.updateView();
        return made;
    }

    public void SetSprite(Sprite? sprite)
    {
        m_arg.Sprite = sprite;
        updateView();
    }

    public void ChangeBuffInfo(List<Buff.BuffInfo>? buff_list)
    {
        m_arg.BuffList = buff_list;
        updateView();
    }

    /// <summary>
    /// Asking for true is a request, not a guarantee: with 0 power batteries held the flag ends up
    /// false, with 1 or more it becomes true. Asking for false is granted whatever the count.
    /// </summary>
    public void SetBattery(bool flag_use)
    {
        m_flag_use_battery = flag_use && MenuUtility.GetConsumeItemCount(MenuRaceSelectManager.BatteryItemIdPower) > 0;
        // The animator is optional in the scene, so a plate without one skips the animation and
        // still redraws.
        m_animator_battery.OrNull()?.SetBool("FlagUse", m_flag_use_battery);
        updateView();
    }

    /// <summary>
    /// Gives null for an id other than the two constants, so callers must be ready for no object.
    /// </summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            BATTERY_BUTTON => m_button_battery,
            ENTRY_BUTTON => m_button_entry,
            _ => null,
        };

    /// <summary>
    /// Runs again after each setter, so it has to be repeatable: it sets both the shown and the
    /// hidden state, and empties a container before refilling it.
    /// </summary>
    private void updateView()
    {
        // Null when the slot yields no machine; both names then become empty, so nothing stays
        // from an earlier draw.
        Protocol.Records.Machine? machine = MenuUtility.GetMachine(m_arg.MachineSlot);
        m_text_machine_nickname.Text = machine?.name ?? "";
        m_text_machine_name.Text = machine is null ? "" : MenuUtility.GetMachineName(machine.machinePartsSettingList);
        m_text_status.Text = MenuPitboxMachineSlot.ScoreOf(m_arg.MachineSlot);
        // Guards the index below. With 3 pit images, slots 0 to 2 show theirs, while -1 or 3 hides
        // the image and leaves Index untouched.
        bool has_pit = m_arg.MachineSlot >= 0 && m_arg.MachineSlot < m_image_pit.Count;
        m_image_pit.GameObject.SetActive(has_pit);
        if (has_pit)
            m_image_pit.Index = m_arg.MachineSlot;
        m_image_machine.Sprite = m_arg.Sprite;
        m_image_machine.GameObject.SetActive(m_arg.Sprite is not null);

        // Buffs can change the price, so a non-empty list sends the base cost through
        // CalcConsumeCost; a null or empty list leaves UseStamina as it is.
        int cost = m_arg.BuffList is { Count: > 0 }
            ? MenuWorldManager.CalcConsumeCost(m_arg.StaminaItemId, m_arg.UseStamina, m_arg.BuffList)
            : m_arg.UseStamina;
        // Without this, each redraw would add another Buff under the ones already there. It also
        // clears the old buffs when the new list is null or empty.
        m_obj_buff.GameObject.RemoveChildren();
        if (m_arg.BuffList is { Count: > 0 } buffs)
            Buff.Instantiate(new Buff.Arg(buffs, m_obj_buff));
        m_obj_gats_layout.GameObject.RemoveChildren();
        // Visibility follows the base cost, not the one after buffs: a race of base 10 that buffs
        // bring to 0 still shows its cost, and GatsLayout gets both figures.
        m_obj_gats_layout.GameObject.SetActive(m_arg.UseStamina > 0);
        if (m_arg.UseStamina > 0)
            GatsLayout.Instantiate(
                new GatsLayout.Arg(m_arg.StaminaItemId, m_arg.UseStamina, cost, flag_text_color_white: true, m_obj_gats_layout)
            );

        m_text_battery.Text = MenuUtility.GetConsumeItemCount(MenuRaceSelectManager.BatteryItemIdPower).ToString("N0");
        m_obj_battery_button_check.SetActive(m_flag_use_battery);
        m_obj_enable_battery.SetActive(m_arg.FlagEnableBattery);
        m_obj_disable_battery.SetActive(!m_arg.FlagEnableBattery);
        // The two entry buttons exclude each other: IsNeedChangeEntryButton picks the test run
        // one, otherwise the usual one shows.
        m_button_entry.SetActive(!m_arg.IsNeedChangeEntryButton);
        m_button_course_edit_test_run_entry.SetActive(m_arg.IsNeedChangeEntryButton);
    }

    public void OnClickedButtonDetail()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility.InstantiateMachineDetail(
            MenuUtility.CreateMachineSetting(m_arg.MachineSlot),
            pit_list: null,
            flag_use_instance_id: true,
            on_finished: null
        );
    }

    public void OnClickedButtonSetting() => m_arg.OnSetting.Invoke();

    public void OnClickedButtonBattery()
    {
        // With no battery held, toggling from false stays false, yet OnBattery is still raised.
        // The event carries no value, so a listener can't take it as proof that the battery is on.
        SetBattery(!m_flag_use_battery);
        m_arg.OnBattery.Invoke();
    }

    public void OnClickedButtonEntry()
    {
        // Null when the slot has no machine; the null goes into the checks below as it is.
        List<Protocol.Records.MachinePartsSetting>? parts = MenuUtility.GetMachine(m_arg.MachineSlot)?.machinePartsSettingList;
        // Accessory parts are checked before required parts, and the first failure ends the chain,
        // so the player sees one message at a time. OnEntry is raised when both checks pass.
        if (!RaceUtility.IsValidAccessoryPartsSetting(parts))
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_INVALID_PARTS_SETTING", flag_error_se: true);
        else if (!RaceUtility.HasRequirePartsSetting(parts))
            MenuUtility.InstantiateMessageBoxOk(MenuUtility.GetTextIncomplete(parts), flag_error_se: true);
        else
            m_arg.OnEntry.Invoke(m_flag_use_battery);
    }
}
