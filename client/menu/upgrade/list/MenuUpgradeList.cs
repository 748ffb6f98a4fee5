/*
 * Runs the screen for one part's slots: how it is opened, what it loads, which choice is active
 * and where it leads back to. ChangeScene passes a ParamInfo, Gather copies it into fields and
 * requests the data, and Setup then shows either the slots or the effects for an empty slot. From
 * there m_select_type tells the two modes apart, and ShowChoice redraws the current one after a
 * reload. The part is looked up by its instance id, while its rarity and slot list are held in
 * fields that TakeSlots must refresh whenever the part may have been replaced.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>One part's customize slots. An empty one is filled, a filled one strengthened, rolled again or cleared.</summary>
[SceneBehaviour]
public sealed partial class MenuUpgradeList : GarageScreen
{
    /// <summary>Where the way back leads.</summary>
    public enum MenuType
    {
        /// <summary>
        /// Leave returns to the tune-up list with the machine settings it was opened with.
        /// </summary>
        TuneUp,
        /// <summary>
        /// Leave returns to the inventory detail of the same part. Other values lead to the pit
        /// box.
        /// </summary>
        InventoryDetail,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// The mode the screen is in. It decides what the back button does and what a reload redraws,
    /// and stays Invalid until Setup has chosen one.
    /// </summary>
    public enum SelectType
    {
        SelectSlot,
        SelectCustomize,
        Num,
        Invalid = -1,
    }

    public enum FacadeType
    {
        UpgradeList,
        Num,
    }

    /// <summary>What the screen opens with; others keep it to open this one again.</summary>
    public sealed record ParamInfo
    {
        public MenuPitboxManager? Manager { get; set; }
        public int PositionId { get; set; } = 1;
        public long SelectQivId { get; set; }
        public MenuType MenuType { get; set; } = MenuType.Invalid;

        /// <summary>Chosen at once. -1 = none.</summary>
        public int SelectSlot { get; set; } = -1;

        /// <summary>What the slot can take is offered at once, if it is empty.</summary>
        public bool OffersEffects { get; init; } = true;

        /// <summary>The effect that was chosen for it.</summary>
        public int CustomizeId { get; init; }

        /// <summary>Put on the machine first; none = as it stands.</summary>
        public MachineSetting? MachineSetting { get; set; }
        public MachineSetting? MachineSettingTuneupDefault { get; set; }
    }

    /// <summary>
    /// Slot indexes run from 0 to 6. The evolution button goes by the same number: it is hidden
    /// once the rarity reaches 7.
    /// </summary>
    private const int SLOTS = 7;

    [SceneData]
    private TextTableText m_text_list_name = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_evolution = null!;

    [SceneData]
    private GameObject m_obj_clear = null!;

    /// <summary>
    /// These two are copied from the opening parameters and decide in Setup whether the effects
    /// open at once and which one is preselected.
    /// </summary>
    private bool m_opens_effects;
    /// <summary>
    /// A selected slot of -1 means none, both on opening and after the player backs out.
    /// </summary>
    private int m_opening_customize_id,
        m_select_position_id = 1,
        m_rarity = 1,
        m_select_slot = -1;
    private long m_select_qiv_id;
    private MenuType m_menu_type = MenuType.Invalid;
    private MachineSetting? m_machine_setting,
        m_machine_setting_tuneup_default;

    /// <summary>The part's own list: what changes here has changed on the part.</summary>
    private List<CustomizeSlot> m_customaize_slot_list = [];
    /// <summary>
    /// Null means the list has not arrived, which is not the same as an empty one: WithCustomizes
    /// then asks again, and Setup stays on the slots.
    /// </summary>
    private List<Customize>? m_customize_list;
    private List<CustomizeEvent> m_customize_event_list = [];
    private List<CustomizeWeightUpItem> m_customize_weightup_item_list = [];
    private SelectType m_select_type = SelectType.Invalid;
    /// <summary>
    /// May belong to a list that has since been replaced, so ShowChoice finds it again by id.
    /// </summary>
    private Customize? m_select_customize;

    public SelectType CurrentSelectType => m_select_type;
    /// <summary>
    /// Searched anew at each read and null once the part is gone. Code that needs it over several
    /// steps takes it into a local first.
    /// </summary>
    private Item? Part => UserDataHolder.ItemListParts.GetItemDataByInstanceID(m_select_qiv_id);

    /// <summary>
    /// The id is padded to five digits: 42 gives TEXT_ID_CUSTOM_NAME_00042.
    /// </summary>
    internal static string NameOf(int customize_id) => TextTable.GetText($"TEXT_ID_CUSTOM_NAME_{customize_id:D5}");

    internal static string Ready(string what) => TextTable.GetText(what) + TextTable.GetText("TEXT_ID_ENABLE");

    /// <summary>
    /// Leaves OffersEffects at its default of true, so choosing an empty slot this way opens its
    /// effects at once.
    /// </summary>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        int position_id,
        long select_qiv_id,
        MenuType menu_type,
        int select_slot,
        ItemInfo? item_compare,
        MachineSetting? machine_setting,
        MachineSetting? machine_setting_tuneup_default
    ) =>
        ChangeScene(
            new ParamInfo
            {
                Manager = manager,
                PositionId = position_id,
                SelectQivId = select_qiv_id,
                MenuType = menu_type,
                SelectSlot = select_slot,
                MachineSetting = machine_setting,
                MachineSettingTuneupDefault = machine_setting_tuneup_default,
            }
        );

    /// <summary>
    /// Returns null when there is no active scene object to change from.
    /// </summary>
    public static SceneRequest? ChangeScene(ParamInfo opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UpgradeList, opening);

    /// <summary>
    /// Null for another type, and also while the scene or its facade does not exist.
    /// </summary>
    public static MenuUpgradeList? GetFacade(FacadeType type = FacadeType.UpgradeList) =>
        type == FacadeType.UpgradeList ? SceneStock.GetSceneObject(SceneID.UpgradeList)?.FindFacade<MenuUpgradeList>() : null;

    /// <summary>
    /// The opening values are stored before the requests are set up, since those depend on the part
    /// id and the machine setting.
    /// </summary>
    protected override void Gather(Needs needs, object?[] arg)
    {
        ParamInfo opening = arg.Read<ParamInfo>();
        m_select_position_id = opening.PositionId;
        m_select_qiv_id = opening.SelectQivId;
        m_menu_type = opening.MenuType;
        m_select_slot = opening.SelectSlot;
        m_opens_effects = opening.OffersEffects;
        m_opening_customize_id = opening.CustomizeId;
        m_machine_setting = opening.MachineSetting;
        m_machine_setting_tuneup_default = opening.MachineSettingTuneupDefault;
        AskForMachine(needs, FindManager(opening.Manager));
        needs.Table(UserDataHolder.ItemListCustomizeItem, UserDataHolder.ItemListKeyItem);
        AskForCustomizes(needs);
        AskForBuild(needs, m_machine_setting);
        // The footer starts with no execute action; SetFooter puts one in when a choice calls for
        // it.
        needs.Footer(() => KeysFor(text_execute: "", on_execute: null));
    }

    /// <summary>
    /// Loads what the part can take, along with the events and weight-up items that go with it.
    /// </summary>
    private void AskForCustomizes(Needs needs) =>
        needs.Answer((Action done) => m_manager.RequestCustomizeCustomizeList(m_select_qiv_id, (list, events, items) =>
                {
                    // The three are replaced together or not at all, so a failed answer leaves the
                    // earlier set whole.
                    if (list is not null && events is not null && items is not null)
                    {
                        m_customize_list = [.. list.OrderBy(static one => one.customizeSortId)];
                        m_customize_event_list = events;
                        m_customize_weightup_item_list = items;
                    }
                    // Reported on failure too, so that the wait ends; whoever continues has to
                    // check m_customize_list for null.
                    done();
                }));

    /// <summary>A list that didn't come is asked for again: without it no slot can be filled, rolled again or cleared.</summary>
    private void WithCustomizes(Action then)
    {
        if (m_customize_list is not null)
            then();
        else
            Fetch(AskForCustomizes, () =>
            {
                // If the second request fails as well, the action is dropped.
                if (m_customize_list is not null)
                    then();
            });
    }

    /// <summary>After a refusal: another device may have worked on the part. The player sees the slots as they are now.</summary>
    internal void SeeWhatIsLeft() =>
        SeeWhatIsLeft(
            [UserDataHolder.ItemListParts, UserDataHolder.ItemListCustomizeItem],
            () =>
            {
                // Without the part there are no slots to show, so the screen closes the way it
                // does from the back button.
                if (Part is null)
                {
                    HideStatus(Leave);
                    return;
                }
                // Must come before ShowChoice, which decides by whether the slot is still empty.
                TakeSlots();
                ShowChoice(is_part_changed: true);
            },
            AskForCustomizes
        );

    /// <summary>A day of better chances may have begun or ended.</summary>
    protected override void OnNewHour() => Fetch(AskForCustomizes, () => ShowChoice(is_part_changed: false));

    /// <summary>What was chosen stays so, if it is still there.</summary>
    private void ShowChoice(bool is_part_changed)
    {
        // Effects are offered for an empty slot, so that mode survives just while the slot is
        // empty. The chosen one is looked up by id in the new list, and becomes null if it is no
        // longer there. A slot filled meanwhile sends the player back to the slots.
        if (m_select_type == SelectType.SelectCustomize && SlotOf(m_select_slot) is null)
            OnClickedButtonSelectCustomize(m_customize_list?.Find(one => one.customizeId == m_select_customize?.customizeId));
        else if (m_select_type == SelectType.SelectCustomize)
            changeSelectType(SelectType.SelectSlot);
        else
            OnClickedButtonSelectSlot(m_select_slot, is_part_changed);
    }

    /// <summary>
    /// Falls back to rarity 1 and no slots when the part is gone.
    /// </summary>
    private void TakeSlots() => (m_rarity, m_customaize_slot_list) = (Part?.rarity ?? 1, Part?.customizeList ?? []);

    protected override void Setup()
    {
        TakeSlots();
        TakePanel(MenuStatusMain.SceneType.CustomizeParts, has_preview: false, has_details: false);
        // The effects open straight away if that was asked for, a slot is chosen, the slot is
        // empty and the list has arrived; failing one of these, the slots are shown.
        if (!m_opens_effects || m_select_slot < 0 || SlotOf(m_select_slot) is not null || m_customize_list is null)
            changeSelectType(SelectType.SelectSlot);
        else
        {
            updatePartsSettingView();
            // An id that isn't in the list leaves nothing preselected.
            m_select_customize = m_customize_list.Find(one => one.customizeId == m_opening_customize_id);
            OnClickedButtonCustomize();
        }
        executeTutorial();
    }

    [CalledOnSceneFront]
    private void OnFront()
    {
        // Until Setup has picked a mode there is nothing to redraw.
        if (m_select_type == SelectType.Invalid)
            return;
        // Another screen may have used the shared manager meanwhile, so it is pointed at this
        // scene again before the view is updated.
        m_manager.SceneObject = m_scene_object;
        updateView(false);
    }

    /// <summary>
    /// Replaces the footer's keys and balloon together, so a call without a balloon text overwrites
    /// the earlier one. Does nothing when the footer is gone.
    /// </summary>
    private void SetFooter(string text_execute, Action? on_execute, string text_sub = "", Action? on_sub = null, string balloon = "")
    {
        if (!m_footer.IsAlive())
            return;
        m_footer.ChangeSelect(KeysFor(text_execute, on_execute, text_sub, on_sub));
        m_footer.BallooneText = balloon;
    }

    /// <summary>
    /// Whatever the execute and sub keys are, back and the check before a scene change stay
    /// connected.
    /// </summary>
    private Footer.ChangeSelectInfo KeysFor(string text_execute, Action? on_execute, string text_sub = "", Action? on_sub = null) =>
        new(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose,
            text_execute = text_execute,
            on_execute = on_execute,
            text_sub_3 = text_sub,
            on_sub_3 = on_sub,
            prev_clicked_change_scene_button = LeaveBuild,
        };

    /// <summary>A build that isn't kept yet is asked for.</summary>
    private void LeaveBuild(Action<bool> on_finished) =>
        m_manager.OnPrevClickedChangeSceneButton(on_finished, "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP");

    private ItemInfo ShownPart =>
        Part is { } part ? InfoOf(part) : new ItemInfo(m_select_qiv_id, item_id: 0, 1, pit: -1, awaked_rank: -1, flag_check: false);

    private void updatePartsSettingView()
    {
        Panel?.ChangePartsSetting(
            MenuStatusMain.SceneType.CustomizeParts,
            ShownPart,
            item_info_compare: null,
            flag_active: true,
            regulation_details: null,
            regulation_effects: null
        );
        m_obj_evolution.SetActive(m_rarity < SLOTS);
        // Clearing is offered once the part has at least one entry in its slot list.
        m_obj_clear.SetActive(m_customaize_slot_list.Count > 0);
    }

    /// <summary>
    /// Back goes one step at a time: from the effects to the slots, and from the slots out of the
    /// screen.
    /// </summary>
    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (m_select_type == SelectType.SelectCustomize)
        {
            changeSelectType(SelectType.SelectSlot);
            return;
        }
        m_select_slot = -1;
        HideStatus(Leave);
    }

    /// <summary>
    /// Passed to HideStatus as its callback, both for the back button and when the part has
    /// vanished.
    /// </summary>
    private void Leave()
    {
        if (m_menu_type == MenuType.TuneUp)
            MenuTuneUpSettingList.ChangeScene(m_manager, m_select_position_id, m_machine_setting, m_machine_setting_tuneup_default);
        else if (m_menu_type == MenuType.InventoryDetail)
            MenuInventoryList.ChangeScene(
                m_manager,
                MenuInventoryList.TabType.Detail,
                MenuInventoryList.ListType.InventoryQiv,
                m_select_position_id,
                m_select_qiv_id
            );
        else
            PitBoxScene.ChangeScene(m_manager);
    }

    protected override void OnDestroyed()
    {
        // The tutorial arrow is removed here, as the screen goes away, ahead of the base class's
        // own cleanup.
        MenuTutorialManager.DestoryArrow();
        base.OnDestroyed();
    }
}
