/*
 * Holds what is on show in one argument object and redraws the panel from it. Instantiate makes
 * the widget and calls Apply, which stores the argument, builds the sub-views and ends in
 * UpdateView. UpdateView drops the lists worked out earlier and calls Refresh, which draws the
 * name, count, tabs, pit and entry state. The ChangeInfo methods write new content into the same
 * argument, settle its InfoType and go through Apply again, so they do nothing before the first
 * Apply. A change of tab needs Refresh alone and keeps the lists.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

/// <summary>The status panel: one machine, part or item at a time, with a tab for each side of it.</summary>
public sealed partial class MenuStatusMain : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusMain";

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_name = null!;

    /// <summary>
    /// Goes by the state in ShowState: 0 for the old entry, 1 for the new one.
    /// </summary>
    [SceneData]
    private List<GameObject?> m_obj_state = [];

    [SceneData]
    private List<TextTableText?> m_text_state = [];

    [SceneData]
    private Image m_image_pit = null!;

    [SceneData]
    private List<Sprite?> m_sprite_pit = [];

    [SceneData]
    private GameObject m_obj_count = null!;

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private GameObject m_obj_close = null!;
    /// <summary>
    /// Null until Apply. It is the caller's own object, not a copy, so ChangeInfo, ChangeParent and
    /// ChangeSceneType alter what the caller passed to Instantiate.
    /// </summary>
    private Arg? m_arg;
    /// <summary>
    /// Emptied by UpdateView but not by Refresh, so their content outlasts a change of tab and not
    /// a change of what is shown.
    /// </summary>
    private readonly StatusLists m_shown = new(),
        m_compared = new();
    private List<int>? m_add_param_item_id_list;

    public MenuUtility.ItemInfo? ItemInfo => m_arg?.ItemInfo;
    public InfoType SelectInfoType => m_arg?.InfoType ?? InfoType.Invalid;
    public SceneType SelectSceneType => m_arg?.SceneType ?? SceneType.Invalid;
    public EventList? OnClickedEventButtonTab => m_arg?.OnClickedButtonTab;

    /// <summary>A part nobody owns shows its values at the highest style level.</summary>
    public bool FlagViewStyleLevelMax { get; set; }

    /// <summary>
    /// Null when the template can't be made; otherwise the panel is already filled when the caller
    /// gets it.
    /// </summary>
    public static MenuStatusMain? Instantiate(Arg arg)
    {
        MenuStatusMain? made = Widget.Make<MenuStatusMain>(TEMPLATE_PATH);
        made?.Apply(arg);
        return made;
    }

    /// <summary>
    /// Goes by where the panel hangs at this moment: at rest inside MenuInventoryInfo, with the
    /// opening animation elsewhere, and without its own plate and padding in a dialog. ChangeParent
    /// doesn't repeat these choices.
    /// </summary>
    protected override void OnFirstFrame()
    {
        if (GetComponentInParent<MenuInventoryInfo>() is not null)
            StandAtOnce();
        else
            SetActiveAnimation(true, on_finished: null);
        if (GetComponentInParent<SelectDialog>() is null)
            return;
        // A dialog is a plate itself.
        if (GetComponent<Image>() is { } plate)
            plate.Enabled = false;
        if (GetComponent<ColumnLayout>() is { } column)
            column.Padding = default;
    }

    protected override void OnDestroyed() => StatusUtility.StatusFlyweightDestroy();

    private void Apply(Arg arg)
    {
        // Stored first because SelectInfoType, and through it TabAt, reads m_arg. The views have
        // to be made before UpdateView, which fills them.
        m_arg = arg;
        this.PlaceBelow(arg.Parent);
        MakeViews(arg);
        // An item has the one tab Etc, at 0, so an index left over from a machine or part would
        // point past the end.
        if (arg.InfoType == InfoType.Other)
            SelectTabIndex = 0;
        // Gives 2. This happens on each Apply, so new content for a race machine opens on Parts
        // again, whatever tab was open.
        if (arg.IsRaceMachine)
            SelectTabIndex = Array.IndexOf(s_machine_tabs, TabType.Parts);
        UpdateView();
    }

    /// <summary>Works everything out afresh.</summary>
    public void UpdateView()
    {
        // Must come before Refresh, so that nothing worked out for the earlier content is drawn
        // for the new one.
        m_shown.Clear();
        m_compared.Clear();
        m_add_param_item_id_list = null;
        m_awakening_skill_list = null;
        Refresh();
    }

    /// <summary>Counts from the next refresh on.</summary>
    public void ChangeSceneType(SceneType scene_type)
    {
        // Nothing is redrawn here. MakeViews reads the scene type too, but runs with Apply, so a
        // view that the new type calls for isn't made by a mere Refresh.
        if (m_arg is not null)
            m_arg.SceneType = scene_type;
    }

    public void ChangeParent(RectTransform? parent)
    {
        if (m_arg is null || parent == null)
            return;
        // Kept in step because Apply places the panel below arg.Parent; without this the next
        // ChangeInfo would move it back to the old parent.
        m_arg.Parent = parent;
        this.PlaceBelow(parent);
    }

    /// <param name="style_condition">Opens the style's conditions (below 0) or those of one combination (from 1).</param>
    public void ChangeInfo(
        MachineSetting? setting,
        MachineSetting? setting_compare = null,
        List<CustomizeInstance>? customize = null,
        List<int>? add_param_item_ids = null,
        List<int>? attachable_roller_position = null,
        int accessory_slot_count = 0,
        int style_over_limit_count = -1,
        List<CustomizeInstance>? customize_compare = null,
        List<int>? add_param_item_ids_compare = null,
        int style_over_limit_count_compare = -1,
        long rental_body_instance_id = -1,
        UserType user_type = UserType.Self,
        int style_condition = 0
    )
    {
        if (m_arg is not { } arg)
            return;
        // Asked while the argument still describes the old content. Later the same index 2 would
        // be read as Parts, and the panel would jump to a tab nobody chose.
        if (SelectTabType == TabType.Customize)
            SelectTabIndex = 0; // a machine has none
        // The part's fields are cleared below because HasStyle asks ItemInfo before the machine; a
        // part left there would decide whether the Style tab can be used.
        arg.MachineSetting = setting;
        arg.MachineSettingCompare = setting_compare;
        // of the part that was shown
        arg.ItemInfo = null;
        arg.ItemInfoCompare = null;
        arg.DressUpList = null;
        arg.DressUpListCompare = null;
        arg.AwakeningSkillList = null;
        arg.CustomizeInstance = customize;
        arg.AddParamItemIdList = add_param_item_ids;
        // With the default -1, StyleOverLimitOf looks the count up among the player's own parts.
        // For a body that isn't the player's, the caller has to give it.
        arg.StyleOverLimitCount = style_over_limit_count;
        arg.CustomizeInstanceCompare = customize_compare;
        arg.AddParamItemIdListCompare = add_param_item_ids_compare;
        arg.StyleOverLimitCountCompare = style_over_limit_count_compare;
        arg.AttachableRollerPosition = attachable_roller_position;
        arg.AccesorySlotCount = accessory_slot_count;
        arg.RentalBodyInstanceId = rental_body_instance_id;
        arg.UserType = user_type;
        arg.BodySkillSlotList = BodyOf(setting)?.bodySkillList;
        arg.SetupInfoType();
        // Set before Apply, so that the Style tab is the one drawn. UpdateTabs still moves on if
        // the machine has no style.
        if (style_condition != 0)
            SelectTabIndex = Array.IndexOf(s_machine_tabs, TabType.Style);
        Apply(arg);
        // Both dialogs belong to the style view, which Apply may just have made. -1 opens the
        // conditions at once; 2 opens those of combination 2 after WaitCount, and the field is
        // read again then because the view may be gone.
        if (style_condition < 0)
            m_info_skill.OrNull()?.OnClickedButtonStyleInfo(1);
        else if (style_condition > 0)
            MenuUtility.WaitCount(1, () => m_info_skill.OrNull()?.OpenComboConditionDetailDialog(style_condition));
    }

    public void ChangeInfo(
        MenuUtility.ItemInfo? item,
        MenuUtility.ItemInfo? item_compare,
        List<CustomizeInstance>? customize,
        List<MachineDressUp>? dress_up,
        List<BodySkillSlot>? body_skills,
        List<AwakeningSkillSlot>? awakening_skills,
        int style_over_limit_count = -1,
        List<CustomizeInstance>? customize_compare = null,
        List<int>? add_param_item_ids_compare = null,
        List<MachineDressUp>? dress_up_compare = null,
        int style_over_limit_count_compare = -1,
        long rental_body_instance_id = -1,
        UserType user_type = UserType.Self
    )
    {
        if (m_arg is not { } arg)
            return;
        // These have to be written before Change, which sets the rest and draws at once.
        arg.DressUpList = dress_up;
        arg.StyleOverLimitCount = style_over_limit_count;
        arg.CustomizeInstanceCompare = customize_compare;
        arg.AddParamItemIdListCompare = add_param_item_ids_compare;
        arg.DressUpListCompare = dress_up_compare;
        arg.StyleOverLimitCountCompare = style_over_limit_count_compare;
        arg.RentalBodyInstanceId = rental_body_instance_id;
        arg.UserType = user_type;
        Change(arg, item, item_compare, customize, body_skills, awakening_skills);
    }

    public void ChangeInfo(
        MenuUtility.ItemInfo? item,
        List<CustomizeInstance>? customize = null,
        List<BodySkillSlot>? body_skills = null,
        List<AwakeningSkillSlot>? awakening_skills = null
    )
    {
        // The comparison item is cleared, but the dress-up lists, style counts, rental body id and
        // user type keep the values of the call before.
        if (m_arg is { } arg)
            Change(arg, item, item_compare: null, customize, body_skills, awakening_skills);
    }

    private void Change(
        Arg arg,
        MenuUtility.ItemInfo? item,
        MenuUtility.ItemInfo? item_compare,
        List<CustomizeInstance>? customize,
        List<BodySkillSlot>? body_skills,
        List<AwakeningSkillSlot>? awakening_skills
    )
    {
        // The reverse of the machine's case: index 2 would turn from Parts into Customize once the
        // InfoType changes.
        if (SelectTabType == TabType.Parts)
            SelectTabIndex = 0; // a part has none
        arg.ItemInfo = item;
        arg.ItemInfoCompare = item_compare;
        arg.CustomizeInstance = customize;
        arg.BodySkillSlotList = body_skills;
        arg.AwakeningSkillList = awakening_skills;
        arg.SetupInfoType();
        Apply(arg);
    }

    private void Refresh()
    {
        if (m_arg is not { } arg)
            return;
        m_obj_close.SetActive(HasCloseButton(arg));
        m_text_name.Text = NameOf(arg);
        m_text_name.Transform.Parent!.GameObject.SetActive(!(arg.IsMachineNamed && arg.InfoType == InfoType.Machine));
        // -1 hides the count, while 0 is shown as none owned. Machines and opened parts get -1,
        // having no case in CountOf. Math.Max turns the -1 into 0 for the hidden text.
        int count = CountOf(arg);
        m_obj_count.SetActive(count >= 0);
        m_text_count.Text = TextTable.GetText("TEXT_ID_ITEM_POSSESSION", Math.Max(0, count).ToCommaString());
        UpdateTabs(arg);
        ShowPit(arg);
        ShowState(arg);
    }

    /// <summary>
    /// Pages that share a scene type between a machine and its parts get the button for the part
    /// alone. A scene type not named here has one.
    /// </summary>
    private static bool HasCloseButton(Arg arg) =>
        arg.SceneType switch
        {
            SceneType.CustomizeParts
            or SceneType.InventoryInfo
            or SceneType.HoldIconInfo
            or SceneType.RaceMachine
            or SceneType.RegistRentalBody
            or SceneType.PvpRivalDetail
            or SceneType.SectionAdvice => false,
            SceneType.MachineDetail or SceneType.EntryMachineOld or SceneType.EntryMachineNew => arg.InfoType == InfoType.Parts,
            SceneType.PvpRivalDetailOld => arg.InfoType != InfoType.Machine,
            _ => true,
        };

    /// <summary>
    /// The rental case is tested first, so the notice wins over a machine's name. A missing
    /// machine, item or name gives an empty text, not null.
    /// </summary>
    private static string NameOf(Arg arg) =>
        arg.IsInvalidRentalBody ? TextTable.GetText("TEXT_ID_TEAMREPAIR_RENTAL_NONE")
        : arg.InfoType == InfoType.Machine ? arg.MachineSetting?.name ?? ""
        : MenuUtility.GetItemName(arg.ItemInfo?.ItemId ?? 0) ?? "";

    /// <summary>How many the player has; -1 where that isn't shown.</summary>
    private static int CountOf(Arg arg) =>
        (arg.InfoType, arg.ItemInfo) switch
        {
            // the item's own page counts those of every rarity
            (InfoType.UnopenedParts, _) when arg.SceneType is SceneType.InventoryInfo or SceneType.HoldIconInfo => -1,
            (InfoType.UnopenedParts, { } item) => UserDataHolder.ItemListUnopenedParts.GetItemQuantity(item.ItemId, item.Rarity),
            (InfoType.Other, { } item) when MenuUtility.GetDressUpColorId(item.ItemId) == 0 => -1, // never used up
            (InfoType.Other, { } item) when !arg.IsAdvice && !IsUncounted(ItemID.GetSubCategory(item.ItemId)) =>
                UserDataHolder.ItemList.GetItemQuantity(item.ItemId),
            _ => -1,
        };

    /// <summary>
    /// Kinds of item for which CountOf gives -1, so that Refresh hides the number.
    /// </summary>
    private static bool IsUncounted(int sub_category) =>
        sub_category
            is SUB_CATEGORY_UNOPENED_KIT
                or SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_3_LANE
                or SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_5_LANE
                or SUB_CATEGORY_TOOL
                or SUB_CATEGORY_KEY_ITEM_TROPHY
                or SUB_CATEGORY_KEY_ITEM_MY_PLATE
                or SUB_CATEGORY_MONEY_GEM
                or SUB_CATEGORY_MONEY_COIN
                or SUB_CATEGORY_MONEY_POINT
                or SUB_CATEGORY_MONEY_PREFECTURE_EXP;

    private void ShowPit(Arg arg)
    {
        // The && applies to both scene types. Elsewhere, or without a machine, the slot is -1,
        // which the unsigned comparison below rejects, and the image is hidden.
        int slot =
            arg.SceneType is SceneType.TuneUpMachine or SceneType.MachineDetail && arg.MachineSetting is { } machine
                ? MenuUtility.GetMachineSlotIndex(machine.machineId)
                : -1;
        Sprite? sprite = (uint)slot < m_sprite_pit.Count ? m_sprite_pit[slot] : null;
        if (sprite is not null)
            m_image_pit.Sprite = sprite;
        m_image_pit.GameObject.SetActive(sprite is not null);
    }

    private void ShowState(Arg arg)
    {
        int state = arg.SceneType switch
        {
            SceneType.EntryMachineOld => 0,
            SceneType.EntryMachineNew => 1,
            _ => -1,
        };
        // -1 equals no index, so outside the two entry pages each mark is switched off and the
        // labels are emptied.
        for (int i = 0; i < m_obj_state.Count; i++)
            m_obj_state[i].OrNull()?.SetActive(i == state);
        foreach (TextTableText? label in m_text_state)
            if (label.IsAlive())
                label.text = state switch
                {
                    0 => "TEXT_ID_OLD_ENTRY",
                    1 => "TEXT_ID_NEW_ENTRY",
                    _ => "",
                };
    }
}
