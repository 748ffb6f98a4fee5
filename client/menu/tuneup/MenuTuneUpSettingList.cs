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
public sealed partial class MenuTuneUpSettingList : GarageScreen
{
    /// <summary>For a rental body the chassis is changed and kept; then the body is chosen again.</summary>
    public enum ModeType
    {
        Setting,
        RentalBody,
        PairParts,
    }

    public enum FacadeType
    {
        TuneUpSettingList,
        Num,
    }

    /// <summary>What the screen opens with; another one keeps it to open this one again.</summary>
    public sealed record ParamInfo
    {
        /// <summary>The build as it was shown, put on the machine first; none = as it stands.</summary>
        public MachineSetting? MachineSetting { get; set; }

        /// <summary>The one that tries start from.</summary>
        public MachineSetting? MachineSettingDefault { get; set; }
        public MenuPitboxManager? PitboxManager { get; set; }
        public int SelectPositionId { get; set; } = PositionId.CHASSIS;
        public int StyleCondition { get; set; }

        /// <summary>The part that the player has worked on elsewhere; it is tried on again.</summary>
        public long TriedInstanceId { get; set; }
    }

    [SceneData]
    private Label m_text_position = null!;

    [SceneData]
    private RectTransform m_obj_sub_menu = null!;

    private ModeType m_mode_type = ModeType.Setting;
    private MenuPitboxSelectItem? m_select_item;
    private MenuPitboxSubMenu? m_sub_menu;
    private int m_select_position_id = PositionId.CHASSIS;
    private MachineSetting? m_machine_setting;
    private bool m_flag_finish_equip = true,
        m_flag_first_status;
    private ItemInfo? m_item_compare;

    private protected override SceneID Behind => SceneID.PitboxSelectItem;
    private ModeType OwnMode => m_manager.PrevSceneId == (int)SceneID.PvpRentalBody ? ModeType.RentalBody : ModeType.Setting;
    private PositionCategoryIndex Category => (PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(m_select_position_id);

    private static MachineParts? PartAt(MachineSetting? machine, int position_id) =>
        machine?.machinePartsSettingList?.Find(one => one.positionId == position_id)?.parts;

    /// <param name="machine_setting">Put on the machine first; none = as it stands.</param>
    /// <param name="machine_setting_default">What tries start from; none = as it stands.</param>
    public static SceneRequest? ChangeScene(
        MenuPitboxManager? manager,
        int position_id,
        MachineSetting? machine_setting = null,
        MachineSetting? machine_setting_default = null,
        int selected_style_condition_index = 0
    ) =>
        ChangeScene(
            new ParamInfo
            {
                PitboxManager = manager,
                SelectPositionId = position_id,
                MachineSetting = machine_setting,
                MachineSettingDefault = machine_setting_default,
                StyleCondition = selected_style_condition_index,
            }
        );

    public static SceneRequest? ChangeScene(ParamInfo opening) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TuneUpSettingList, opening);

    public static MenuTuneUpSettingList? GetFacade(FacadeType type = FacadeType.TuneUpSettingList) =>
        type == FacadeType.TuneUpSettingList
            ? SceneStock.GetSceneObject(SceneID.TuneUpSettingList)?.FindFacade<MenuTuneUpSettingList>()
            : null;

    protected override void Gather(Needs needs, object?[] arg)
    {
        ParamInfo opening = arg.Read<ParamInfo>();
        m_select_position_id = opening.SelectPositionId;
        m_machine_setting = opening.MachineSettingDefault;
        AskForMachine(needs, FindManager(opening.PitboxManager));
        if (opening.StyleCondition != 0)
            m_manager.StyleCondition = opening.StyleCondition;
        m_mode_type = OwnMode;
        needs.Table(UserDataHolder.ItemListEvolution);
        AskForBuild(needs, opening.MachineSetting);
        needs.Then(() => TryOnAgain(opening.TriedInstanceId));
        AskForParts(needs);
        needs.Footer(() => FooterInfo);
    }

    /// <summary>The same screen for another place, or for a partner of the part that is tried on.</summary>
    private void Reload(MachineSetting? machine_setting, Action? then = null) =>
        Fetch(
            needs =>
            {
                AskForBuild(needs, machine_setting);
                AskForParts(needs);
                needs.Footer(() => FooterInfo);
            },
            () =>
            {
                Setup();
                then?.Invoke();
            }
        );

    /// <summary>Goes on with another place. What was tried stays on the machine.</summary>
    public void ChangeSelectPositionId(int position_id, int selected_style_condition_index)
    {
        if (position_id == m_select_position_id)
            return;
        m_select_position_id = position_id;
        m_manager.StyleCondition = selected_style_condition_index;
        m_machine_setting = Current.DeepClone();
        StandingPicture.Over(() => Reload(null));
    }

    private void AskForParts(Needs needs) =>
        needs.Then(() =>
        {
            m_machine_setting ??= Current.DeepClone();
            needs.Scene(ListParts());
        });

    /// <summary>The first time the grid is a scene that has to come.</summary>
    private SceneRequest? ListParts()
    {
        bool is_pair = m_pair_parts_param is not null;
        List<long> worn = PartAt(Current, m_select_position_id) is { } part ? [part.instanceId] : [],
            places = is_pair ? [m_select_position_id, m_pair_parts_param!.BasePositionId] : [m_select_position_id];
        MenuPitboxSelectItem.SelectType kind = is_pair
            ? MenuPitboxSelectItem.SelectType.PairParts
            : MenuPitboxSelectItem.SelectType.TuneupQiv;
        if (m_select_item.IsAlive())
        {
            m_select_item.ChangeCategory(
                (long)Category,
                worn,
                check_list_param: null,
                places,
                ignore_id_list: null,
                kind,
                tuned_machine: m_machine_setting
            );
            return null;
        }
        StyleMaster? style = StyleOf(m_machine_setting);
        return MenuPitboxSelectItem.AddScene(
            kind,
            (long)Category,
            worn,
            places,
            m_manager.SortInfoManager,
            m_manager.QivInfoManager,
            MenuPitboxSelectItem.ListType.Normal,
            OnClickedButtonInventory,
            check_list_param: null,
            MenuPitboxSelectItem.NOTHING_YET,
            updateView,
            m_manager.GetRacePartsRegulationList(),
            m_manager.GetRaceEffectRegulationList(),
            m_manager.GetPartsUseCountList(),
            garage_number: -1,
            ignore_id_list: null,
            style,
            getStyleComboMatchCountByPostionCategory(m_machine_setting, style),
            m_machine_setting
        );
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

    protected override void Setup()
    {
        m_select_item = MenuPitboxSelectItem.GetFacade();
        m_select_item.OrNull()?.SetOnClickEvent(OnClickedButtonSelect);
        if (m_text_position.IsAlive())
            m_text_position.Text = GetPositionCategoryName(Category, flag_short: false);
        TakePanel(has_naming: true);
        TurnMachineTo(m_select_position_id);
        if (Builder is { } builder)
        {
            builder.OnFinishBuild -= onFinishBuild;
            builder.OnFinishBuild += onFinishBuild;
        }
        SetupCompare();
        if (PartAt(Current, m_select_position_id)?.instanceId != PartAt(m_machine_setting, m_select_position_id)?.instanceId)
            m_select_item.OrNull()?.OnTriedOn(ShownPart);
        updateView();
        executeTutorial();
    }

    /// <summary>The part that the place had when the screen was opened.</summary>
    private void SetupCompare()
    {
        m_item_compare = null;
        if (
            UserDataHolder.ItemListParts.GetItemDataByInstanceID(PartAt(m_machine_setting, m_select_position_id)?.instanceId ?? 0) is
            { } owned
        )
            m_item_compare = new ItemInfo(
                owned.instanceItemId,
                owned.itemId,
                owned.rarity,
                pit: -1,
                GetAwakenedSkillRank(owned),
                flag_check: false
            );
        else if (HasPart(m_machine_setting))
            m_item_compare = m_select_item.OrNull()?.GetItemInfo(PartAt(m_machine_setting, m_select_position_id)!.instanceId, 0);
        m_flag_first_status = m_item_compare is not null || HasPart(Current); // a part may have been tried on already
    }

    /// <summary>Whether the place holds more than what belongs to the body itself.</summary>
    private bool HasPart(MachineSetting? machine) => PartAt(machine, m_select_position_id) is { } part && !CheckDummyParts(part.partsId);

    private ItemInfo? ShownPart =>
        HasPart(Current) ? m_select_item.OrNull()?.GetItemInfo(PartAt(Current, m_select_position_id)!.instanceId, 0) : null;

    private void updateView()
    {
        if (IsDestroyed)
            return;
        ItemInfo? shown = ShownPart;
        if (Panel is { } panel)
        {
            bool is_open = panel.CheckFlagActiveStatus() || m_flag_first_status;
            m_flag_first_status = false;
            panel.ChangePartsSetting(
                MenuStatusMain.SceneType.TuneUpSelectParts,
                shown,
                m_item_compare,
                is_open,
                m_manager.GetRacePartsRegulationList(),
                m_manager.GetRaceEffectRegulationList()
            );
            panel.SetActiveDetail2(shown is not null); // of an empty place there is nothing to tell
        }
        if (m_sub_menu.IsAlive())
            m_sub_menu.ChangeInfo(
                Category,
                shown,
                OnClickedButtonUpgrade,
                OnClickButtonEvolution,
                OnClickedButtonTradition,
                OnClickedButtonTransplant,
                OnClickedButtonAwakening,
                OnClickedButtonStyleLvOverLimit
            );
        else if (m_obj_sub_menu != null)
            m_sub_menu = MenuPitboxSubMenu.Instantiate(
                new MenuPitboxSubMenu.Arg(
                    Category,
                    shown,
                    OnClickedButtonUpgrade,
                    OnClickButtonEvolution,
                    OnClickedButtonTradition,
                    OnClickedButtonTransplant,
                    OnClickedButtonAwakening,
                    OnClickedButtonStyleLvOverLimit,
                    m_obj_sub_menu
                )
            );
        bool can_save =
            GetMachine(SelectMachineSlotIndex) is { } stored
            && Current is { } current
            && CheckChangeQiv(current.machinePartsSettingList, stored.machinePartsSettingList);
        CanExecute = can_save;
        CanRemove = m_select_position_id == PositionId.BODY || HasPart(Current); // a body is lent with that key
        if (Footer.GetFacade() is { } footer) // there is nothing to equip before a part was tried on
            footer.Sub2ButtonInteractable = CheckChangeQiv(Current?.machinePartsSettingList, m_machine_setting?.machinePartsSettingList);
        StyleMaster? style = StyleOf(Current);
        m_select_item.OrNull()?.ChangeStyleComboMatchCount(getStyleComboMatchCountByPostionCategory(Current, style), style);
    }

    private void onFinishBuild(GameObject _) => m_flag_finish_equip = true;

    /// <summary>The new name belongs to every build of the machine.</summary>
    private protected override void OnRenamed()
    {
        if (m_machine_setting is not null && Current is { } current)
            m_machine_setting.name = current.name;
    }

    protected override void OnDestroyed()
    {
        if (Builder is { } builder)
            builder.OnFinishBuild -= onFinishBuild;
        MenuTutorialManager.DestoryArrow();
        base.OnDestroyed();
    }
}
