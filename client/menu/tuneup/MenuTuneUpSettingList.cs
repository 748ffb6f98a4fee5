using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>
/// The player's parts for one place of the machine. A tap tries a part on. Each try starts again from the build that the screen was opened
/// with, so that the second part replaces the first.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuTuneUpSettingList : Component
{
    public enum ModeType { Setting, RentalBody, PairParts, Num, Invalid = -1 }
    public enum FacadeType { TuneUpSettingList, Num }

    /// <summary>What another screen needs to open this one again.</summary>
    public sealed class ParamInfo
    {
        /// <summary>The build as it was shown.</summary>
        public MachineSetting? MachineSetting { get; set; }
        /// <summary>The one that tries start from.</summary>
        public MachineSetting? MachineSettingDefault { get; set; }
        public MenuPitboxManager? PitboxManager { get; set; }
        public int SelectPositionId { get; set; }
    }

    private const int ARGUMENTS = 5;

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private Label? m_text_position;
    [SceneData] private GameObject? m_obj_item_plate;
    [SceneData] private RectTransform? m_obj_sub_menu;

    private SceneObject m_scene_object = null!;
    private ModeType m_mode_type = ModeType.Invalid;
    private MenuPitboxManager? m_manager;
    private MenuPitboxSelectItem? m_select_item;
    private Footer? m_footer;
    private TouchCoverScope? m_touch_cover;
    private MenuPitboxSubMenu? m_sub_menu;
    private int m_select_position_id = PositionId.CHASSIS, m_selected_style_condition_index;
    private MachineSetting? m_machine_setting;
    private bool m_flag_hide_status = true, m_flag_finish_equip = true, m_flag_first_status;
    private ItemInfo? m_item_compare;

    private MenuPitboxMachineSlot? Panel => m_manager?.MachineSlot.OrNull();
    private MachineSettingBuilder? Builder => m_manager?.MachineSettingBuilder;
    private MachineSetting? Current => Builder?.GetSettingsResult();
    private PositionCategoryIndex Category => (PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(m_select_position_id);
    private static MachineParts? PartAt(MachineSetting? machine, int position_id) =>
        machine?.machinePartsSettingList?.Find(one => one.positionId == position_id)?.parts;

    /// <param name="machine_setting">Put on the machine first; none = as it stands.</param>
    /// <param name="machine_setting_default">What tries start from; none = as it stands.</param>
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, int position_id, MachineSetting? machine_setting = null,
        MachineSetting? machine_setting_default = null, int selected_style_condition_index = 0) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TuneUpSettingList, manager, position_id, machine_setting,
        machine_setting_default, selected_style_condition_index);

    public static MenuTuneUpSettingList? GetFacade(FacadeType type = FacadeType.TuneUpSettingList) =>
        type == FacadeType.TuneUpSettingList ? SceneStock.GetSceneObject(SceneID.TuneUpSettingList)?.FindFacade<MenuTuneUpSettingList>()
        : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        object?[] given = arg.Length >= ARGUMENTS ? arg : new object?[ARGUMENTS];
        m_manager = given[0] as MenuPitboxManager ?? MenuPitboxMachineSlot.GetFacade()?.Manager;
        if (given[1] is int position) m_select_position_id = position;
        m_machine_setting = given[3] as MachineSetting;
        if (given[4] is int style) m_selected_style_condition_index = style;
        if (m_manager is null)
        {
            m_manager = MenuPitboxManager.Instantiate();
            m_manager.MachineSlot = MenuPitboxMachineSlot.GetFacade();
        }
        m_manager.SceneObject = scene_obj;
        m_manager.SetupBgm(false);
        m_mode_type = ModeType.Setting;
        Load(given[2] as MachineSetting);
    }

    private void Cover() => m_touch_cover ??= new TouchCoverScope(SceneID.TuneUpSettingList);

    private void Uncover()
    {
        m_touch_cover?.Dispose();
        m_touch_cover = null;
    }

    private void Load(MachineSetting? machine_setting)
    {
        Cover();
        StartRoutine(wait(machine_setting));
    }

    /// <summary>Goes on with another place. What was tried stays on the machine.</summary>
    public void ChangeSelectPositionId(int position_id, int selected_style_condition_index)
    {
        if (position_id == m_select_position_id) return;
        (m_select_position_id, m_selected_style_condition_index) = (position_id, selected_style_condition_index);
        m_machine_setting = Current.DeepClone();
        Load(null);
    }

    private IEnumerator wait(MachineSetting? machine_setting)
    {
        m_obj_base.SetActive(false);
        m_scene_object.IsFrontOf = SceneID.PitboxSelectItem;
        SceneRequest? model = m_manager!.ModelMachine == null ? ModelMachine.AddScene() : null, panel = m_manager.MachineSlot == null
            ? MenuPitboxMachineSlot.AddScene(m_manager) : null;
        UserDataBase[] tables = [UserDataHolder.MachineList, UserDataHolder.ItemListParts, UserDataHolder.ItemListEvolution];
        SceneRequest? footer = Footer.AddScene();
        var needs = new Needs(m_scene_object);
        needs.Table(tables);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        SetupFooter();
        while (model is { isDone: false } || panel is { isDone: false }) yield return null;
        m_manager.ModelMachine = ModelMachine.GetFacade();
        m_manager.MachineSlot = MenuPitboxMachineSlot.GetFacade();
        while (m_manager.MachineSlot is { FlagSetup: false }) yield return null;
        if (machine_setting is not null)
        {
            bool is_built = false;
            m_manager.ChangeMachineSetting(machine_setting, _ => is_built = true, true, false);
            while (!is_built) yield return null;
        }
        m_machine_setting ??= Current.DeepClone();
        m_manager.QivInfoManager?.SetupQivInfo();
        if (ListParts() is { } grid) while (!grid.isDone) yield return null;
        m_select_item = MenuPitboxSelectItem.GetFacade();
        setup();
    }

    /// <summary>The first time the grid is a scene that has to come.</summary>
    private SceneRequest? ListParts()
    {
        bool is_pair = m_pair_parts_param is not null;
        List<long> worn = PartAt(Current, m_select_position_id) is { } part ? [part.instanceId] : [], places = is_pair
            ? [m_select_position_id, m_pair_parts_param!.BasePositionId] : [m_select_position_id];
        MenuPitboxSelectItem.SelectType kind = is_pair ? MenuPitboxSelectItem.SelectType.PairParts
            : MenuPitboxSelectItem.SelectType.TuneupQiv;
        if (m_select_item != null)
        {
            m_select_item!.ChangeCategory((long)Category, worn, null, places, null, kind, "TEXT_ID_NO_ITEM");
            return null;
        }
        StyleMaster? style = StyleOf(m_machine_setting);
        return MenuPitboxSelectItem.AddScene(kind, (long)Category, worn, places, m_manager!.SortInfoManager, m_manager.QivInfoManager,
            MenuPitboxSelectItem.ListType.Normal, OnClickedButtonInventory, null, "TEXT_ID_NO_ITEM",
            updateView, m_manager.GetRacePartsRegulationList(), m_manager.GetRaceEffectRegulationList(), m_manager.GetPartsUseCountList(),
            -1, null, style, getStyleComboMatchCountByPostionCategory(m_machine_setting, style));
    }

    private static StyleMaster? StyleOf(MachineSetting? machine) =>
        MasterDataHolder.MasterDataStyle?.GetData(GetItemStyleId(PartAt(machine, PositionId.BODY)?.partsId ?? 0));

    /// <summary>How many parts of the machine each combination of the style counts.</summary>
    internal static Dictionary<int, int> getStyleComboMatchCountByPostionCategory(MachineSetting? machine, StyleMaster? style)
    {
        Dictionary<int, int> counts = [];
        foreach (MachinePartsSetting one in machine?.machinePartsSettingList ?? [])
            if (one.parts is { } part && GetStyleComboDataBySortCategory(style, GetSortCategory(GetSortId(part.partsId))) is { } combo)
                counts[combo.combinationId] = counts.GetValueOrDefault(combo.combinationId) + 1;
        return counts;
    }

    private void setup()
    {
        if (IsDestroyed) return;
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        if (m_text_position != null) m_text_position!.Text = GetPositionCategoryName(Category, false);
        if (Panel is { } panel)
        {
            panel.SetTableOffset(0);
            panel.SetActiveTestRace(false);
            panel.SetActiveDetail(true);
            panel.SetActiveArrow(false);
            panel.OnClickedButtonAr = onClickedButtonAr;
            panel.OnRenamed = onRenamed;
            panel.OnEvolutionItem = onEvolutionItem;
            panel.DefaultFlagWithMachineShadow = true;
            panel.StartAnimation();
            panel.SetCameraPosition(m_select_position_id);
            panel.SetMachineRotation(m_select_position_id);
        }
        if (Builder is { } builder)
        {
            builder.OnFinishBuild -= onFinishBuild;
            builder.OnFinishBuild += onFinishBuild;
        }
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelect);
        SetupCompare();
        updateView();
        executeTutorial();
        Uncover();
    }

    /// <summary>The part that the place had when the screen was opened.</summary>
    private void SetupCompare()
    {
        m_item_compare = null;
        if (UserDataHolder.ItemListParts.GetItemDataByInstanceID(PartAt(m_machine_setting, m_select_position_id)?.instanceId
            ?? 0) is { } owned)
            m_item_compare = new ItemInfo(owned.instanceItemId, owned.itemId, owned.rarity, -1, GetAwakenedSkillRank(owned), false);
        else if (PartAt(Current, m_select_position_id) is { } part && !CheckDummyParts(part.partsId))
            m_item_compare = m_select_item.OrNull()?.GetItemInfo(part.instanceId, 0);
        m_flag_first_status = m_item_compare is not null;
    }

    private ItemInfo? ShownPart => PartAt(Current, m_select_position_id) is { } part && !CheckDummyParts(part.partsId)
        ? m_select_item.OrNull()?.GetItemInfo(part.instanceId, 0) : null;

    private void updateView()
    {
        if (IsDestroyed) return;
        ItemInfo? shown = ShownPart;
        if (m_obj_item_plate != null && Panel is { } panel)
        {
            bool is_open = panel.CheckFlagActiveStatus() || m_flag_first_status;
            m_flag_first_status = false;
            panel.ChangePartsSetting(MenuStatusMain.SceneType.TuneUpSelectParts, shown, m_item_compare, is_open,
                m_manager!.GetRacePartsRegulationList(), m_manager.GetRaceEffectRegulationList());
        }
        if (m_sub_menu != null) m_sub_menu!.ChangeInfo(Category, shown, OnClickedButtonUpgrade, OnClickButtonEvolution,
            OnClickedButtonTradition, OnClickedButtonTransplant, OnClickedButtonAwakening, OnClickedButtonStyleLvOverLimit);
        else if (m_obj_sub_menu != null)
            m_sub_menu = MenuPitboxSubMenu.Instantiate(new MenuPitboxSubMenu.Arg(Category, shown, OnClickedButtonUpgrade,
            OnClickButtonEvolution, OnClickedButtonTradition, OnClickedButtonTransplant, OnClickedButtonAwakening,
                OnClickedButtonStyleLvOverLimit, m_obj_sub_menu));
        bool can_save = GetMachine(SelectMachineSlotIndex) is { } stored && Current is { } current
            && CheckChangeQiv(current.machinePartsSettingList, stored.machinePartsSettingList);
        if (m_footer != null) m_footer!.ExecuteButtonInteractable = can_save;
        StyleMaster? style = StyleOf(Current);
        m_select_item.OrNull()?.ChangeStyleComboMatchCount(getStyleComboMatchCountByPostionCategory(Current, style), style);
    }

    public void OnClickedButtonInfo()
    {
        updateView();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void onFinishBuild(GameObject _) => m_flag_finish_equip = true;

    /// <summary>The new name belongs to every build of the machine.</summary>
    private void onRenamed() { if (m_machine_setting is not null && Current is { } current) m_machine_setting.name = current.name; }

    protected override void OnDestroyed()
    {
        if (Panel is { } panel)
        {
            (panel.OnClickedButtonAr, panel.OnRenamed, panel.OnEvolutionItem) = (null, null, null);
            if (m_flag_hide_status) panel.SetActiveStatus(false);
        }
        if (Builder is { } builder) builder.OnFinishBuild -= onFinishBuild;
        MenuTutorialManager.DestoryArrow();
        Uncover();
    }
}
