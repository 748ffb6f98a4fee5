/*
 * Keeps the row of tabs in step with what the panel shows and fills the area of the chosen one.
 * MakeViews builds the sub-views the argument calls for and keeps them. UpdateTabs then moves the
 * selection off a tab that can't be used, redraws the buttons and works out the open tab's
 * content. The selection is an index that TabsOf reads by the current InfoType, so the argument
 * must be in place before TabAt is asked. OpenTab and OnClickedButtonTab set that index and come
 * back to UpdateTabs through Refresh.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Which tabs there are, which can be chosen, and what stands in them.
public sealed partial class MenuStatusMain
{
    /// <summary>
    /// Parameter, Style and Etc stand at 0, 1 and 3 in both lists, so the selection keeps its
    /// meaning when a machine gives way to a part. Index 2 differs, which is why the ChangeInfo
    /// methods go back to 0 from Parts or Customize.
    /// </summary>
    private static readonly TabType[] s_machine_tabs = [TabType.Parameter, TabType.Style, TabType.Parts, TabType.Etc];
    private static readonly TabType[] s_parts_tabs = [TabType.Parameter, TabType.Style, TabType.Customize, TabType.Etc];
    /// <summary>
    /// Read with the number of the TabType, not with the button's position, so the order must
    /// follow that enum.
    /// </summary>
    private static readonly string[] s_tab_texts =
    [
        "TEXT_ID_UI_TAB_PARAMETERS",
        "TEXT_ID_UI_TAB_STYLE",
        "TEXT_ID_UI_TAB_PARTS",
        "TEXT_ID_UI_TAB_CUSTOMIZE",
        "TEXT_ID_UI_TAB_MORE",
    ];
    private const int BUTTON_STYLE = 40000;
    private const float FAINT = 0.4f;

    [SceneData]
    private List<ButtonEx?> m_button_tab = [];

    [SceneData]
    private List<Image?> m_image_tab = [];

    [SceneData]
    private List<Label?> m_text_tab = [];

    /// <summary>
    /// Both sprite lists go by TabType value, while buttons, images and texts go by position. A
    /// missing sprite hides the button of that tab.
    /// </summary>
    [SceneData]
    private List<Sprite?> m_sprite_tab_normal = [];

    [SceneData]
    private List<Sprite?> m_sprite_tab_active = [];

    [SceneData]
    private GameObject m_obj_info_parameter = null!;

    [SceneData]
    private GameObject m_obj_info_skill = null!;

    [SceneData]
    private GameObject m_obj_info_parts = null!;

    [SceneData]
    private GameObject m_obj_info_customize = null!;

    [SceneData]
    private GameObject m_obj_info_etc = null!;

    [SceneData]
    private GameObject m_obj_tab_bar = null!;
    private MenuStatusParameter? m_info_parameter;
    private MenuStatusSkill? m_info_skill;
    private MenuStatusParts? m_info_parts;
    private MenuStatusScrollList? m_info_parts_list,
        m_info_customize_list,
        m_info_etc_list;

    /// <summary>
    /// A position in TabsOf(SelectInfoType), not a TabType value, so the same number can mean
    /// another tab once InfoType changes.
    /// </summary>
    public int SelectTabIndex { get; private set; }
    public TabType SelectTabType => TabAt(SelectTabIndex);

    /// <summary>The tab bar may be shown.</summary>
    public bool FlagActiveTab { get; set; } = true;

    private static TabType[] TabsOf(InfoType type) =>
        type switch
        {
            InfoType.Machine => s_machine_tabs,
            InfoType.Parts or InfoType.UnopenedParts => s_parts_tabs,
            InfoType.Other => [TabType.Etc],
            _ => [],
        };

    /// <summary>
    /// The unsigned cast makes a negative index huge, so one comparison covers both ends: -1
    /// becomes 4294967295 and gives Invalid. Index 2 gives Parts for a machine and Customize for a
    /// part.
    /// </summary>
    private TabType TabAt(int index) => TabsOf(SelectInfoType) is var tabs && (uint)index < tabs.Length ? tabs[index] : TabType.Invalid;

    /// <summary>The tutorial points at it.</summary>
    public GameObject? GetButtonObject(int button_id)
    {
        // Style is found at 1 for a machine or a part. InfoType.Other has no such tab and gives
        // -1, as does another button id, and the result is then null.
        int index = button_id == BUTTON_STYLE ? Array.IndexOf(TabsOf(SelectInfoType), TabType.Style) : -1;
        return (uint)index < m_button_tab.Count ? m_button_tab[index].OrNull()?.GameObject : null;
    }

    /// <summary>As it was; one that can't be used now gives way to the first that can.</summary>
    public void OpenTab(int index)
    {
        // Unlike a click, this doesn't raise OnClickedButtonTab. The index may name a tab that
        // can't be used, since UpdateTabs corrects it during Refresh.
        SelectTabIndex = index;
        Refresh();
    }

    public void OnClickedButtonTab(int index)
    {
        if (m_arg is not { } arg)
            return;
        if (arg.IsInvalidRentalBody)
            Refresh();
        if (TabAt(index) == TabType.Invalid || index == SelectTabIndex)
            return;
        SelectTabIndex = index;
        Refresh();
        // Raised after Refresh, so a listener that reads SelectTabType sees the tab that was
        // settled on.
        arg.OnClickedButtonTab.Invoke();
    }

    /// <summary>Made when first needed, then kept.</summary>
    private void MakeViews(Arg arg)
    {
        // A missing rental body counts as a part here whatever its InfoType, because it needs the
        // parameter view.
        bool is_empty = arg.IsInvalidRentalBody,
            is_machine = arg.InfoType == InfoType.Machine,
            is_parts = arg.InfoType is InfoType.Parts or InfoType.UnopenedParts || is_empty;
        if ((is_parts || is_machine && !arg.IsRaceMachine))
            m_info_parameter ??= MenuStatusParameter.Instantiate(
                new MenuStatusParameter.Arg { Parent = m_obj_info_parameter.RectTransform }
            );
        // Passed on with false as well, or the kept view would still hold the flag of the content
        // before.
        m_info_parameter?.SetIsInvalidRentalBody(is_empty);
        if ((is_parts || is_machine && !arg.IsRaceMachine && arg.SceneType != SceneType.PvpRivalDetail))
            m_info_skill ??= MenuStatusSkill.Instantiate(new MenuStatusSkill.Arg { Parent = m_obj_info_skill.RectTransform });
        // The grid is made once and keeps the mode this argument gave it. UpdateTabs later hands
        // it new settings through ChangeMachineSetting.
        if (is_machine && m_info_parts is null && MakeList(ref m_info_parts_list, m_obj_info_parts) is { } parts)
            parts.AddPartsObj(m_info_parts = MakePartsGrid(arg));
        if (!is_empty)
            MakeList(ref m_info_etc_list, m_obj_info_etc);
        if (
            arg is { InfoType: InfoType.Parts, ItemInfo: { } item }
            && MakeList(ref m_info_customize_list, m_obj_info_customize) is { } customize
        )
            FillCustomize(arg, item, customize);
        if (arg is { InfoType: InfoType.UnopenedParts, SceneType: SceneType.InventoryInfo or SceneType.HoldIconInfo })
            MakeList(ref m_info_customize_list, m_obj_info_customize);
    }

    /// <summary>
    /// Gives the list already held, or makes one and stores it in the caller's field through ref.
    /// After a null the field is still empty, so the next call tries again.
    /// </summary>
    private static MenuStatusScrollList? MakeList(ref MenuStatusScrollList? list, GameObject? area) =>
        list ??= !area.IsAlive() ? null : MenuStatusScrollList.Instantiate(area.RectTransform);

    private MenuStatusParts? MakePartsGrid(Arg arg)
    {
        bool is_looked_at = arg.IsRaceMachine || arg.SceneType == SceneType.PvpRivalDetail;
        return MenuStatusParts.Instantiate(
            new MenuStatusParts.Arg(
                is_looked_at ? MenuStatusParts.InfoType.MachineStatusRace : MenuStatusParts.InfoType.MachineStatusSetting,
                arg.MachineSetting?.machinePartsSettingList
            )
            {
                IsOpenInventory = !is_looked_at,
                OnSelected = OnClickedButtonPartsIcon,
                CustomizeInstance = arg.CustomizeInstance,
                BodySkillSlotList = arg.BodySkillSlotList,
                DressUpList = arg.DressUpList,
                RegulationDetails = arg.RegulationDetails,
                RegulationEffects = arg.RegulationEffects,
                PartsUseCounts = arg.PartsUseCounts,
                StyleOverLimitCount = arg.StyleOverLimitCount,
                IsHideStyleDetail = arg.IsHideStyleInfoOfParts,
            }
        );
    }

    private void UpdateTabs(Arg arg)
    {
        // Takes the first usable tab from the left. If Customize is open at 2 and a part of rarity
        // 0 comes up on the inventory page, CanCustomize is false and the selection goes to 0. For
        // a race machine, Parameter and Style are out, so it goes to 2, Parts.
        if (!IsUsable(arg, SelectTabType))
            SelectTabIndex = Math.Max(0, Enumerable.Range(0, m_button_tab.Count).FirstOrDefault(i => IsUsable(arg, TabAt(i))));
        // A lone tab needs no bar. The buttons then get Invalid, yet SelectTabType is still Etc,
        // so its area is filled all the same.
        bool has_bar = TabsOf(arg.InfoType).Length > 1;
        m_obj_tab_bar.SetActive(has_bar && FlagActiveTab);
        for (int i = 0; i < m_button_tab.Count; i++)
            ShowTab(arg, i, has_bar ? TabAt(i) : TabType.Invalid);
        TabType tab = SelectTabType;
        m_obj_info_parameter.SetActive(tab == TabType.Parameter || arg.IsInvalidRentalBody);
        m_obj_info_skill.SetActive(tab == TabType.Style);
        m_obj_info_parts.SetActive(tab == TabType.Parts);
        m_obj_info_customize.SetActive(tab == TabType.Customize);
        m_obj_info_etc.SetActive(tab == TabType.Etc);
        // Just the open tab is worked out, so a change of tab has to pass through here to show its
        // content. An invalid rental body gets its parameters whichever tab is selected.
        if (tab == TabType.Parameter || arg.IsInvalidRentalBody)
            UpdateParameters(arg);
        else if (tab == TabType.Style)
            UpdateStyle(arg);
        else if (tab == TabType.Parts)
            m_info_parts
                .OrNull()
                ?.ChangeMachineSetting(
                    arg.InfoType == InfoType.Machine ? arg.MachineSetting?.machinePartsSettingList : null,
                    arg.AttachableRollerPosition,
                    arg.AttachableRollerPosition is null ? -1 : arg.AccesorySlotCount,
                    arg.CustomizeInstance
                );
        else if (tab == TabType.Customize)
        {
            AskCustomizeOfUnopened(arg);
            AskSpecialLevel(arg);
        }
        else if (tab == TabType.Etc)
            UpdateEtc(arg);
    }

    private void ShowTab(Arg arg, int index, TabType tab)
    {
        List<Sprite?> sprites = index == SelectTabIndex ? m_sprite_tab_active : m_sprite_tab_normal;
        Sprite? sprite = (uint)tab < sprites.Count ? sprites[(int)tab] : null;
        // This decides whether the tab is seen. One that is seen but can't be used stays in place,
        // with faint text and no response to clicks.
        bool is_shown = sprite is not null && FlagActiveTab;
        if (m_button_tab[index] is { } button)
        {
            button.GameObject.SetActive(is_shown);
            button.IsInteractable = IsUsable(arg, tab);
        }
        if (index < m_text_tab.Count && m_text_tab[index] is { } text && (uint)tab < s_tab_texts.Length)
        {
            text.Text = s_tab_texts[(int)tab];
            text.Alpha = IsUsable(arg, tab) ? 1 : FAINT;
        }
        if (index >= m_image_tab.Count || m_image_tab[index] is not { } image)
            return;
        if (sprite is not null)
            image.Sprite = sprite;
        image.GameObject.SetActive(is_shown);
    }

    private static bool IsUsable(Arg arg, TabType tab) =>
        tab switch
        {
            TabType.Parameter => !arg.IsRaceMachine,
            TabType.Style => !arg.IsRaceMachine && arg.SceneType != SceneType.PvpRivalDetail && HasStyle(arg),
            TabType.Customize => CanCustomize(arg),
            _ => true,
        };

    // A style belongs to a body, alone or on its machine.
    private static bool HasStyle(Arg arg)
    {
        if (MasterDataHolder.MasterDataStyle is not { } styles)
            return false;
        // The item goes before the machine. Without an item, the attribute of the machine's body
        // is the key to the style, and no body means no style.
        if (arg.ItemInfo is not { } item)
            return BodyOf(arg.MachineSetting) is { } body
                && styles.GetData(MenuUtility.GetItemPartsParamMaster(body.partsId)?.attribute ?? 0) is not null;
        bool is_part = ItemID.GetCategory(item.ItemId) is CATEGORY_PARTS or CATEGORY_UNOPENED;
        return (!is_part || MenuUtility.ConvertPartsIDtoPositionID(item.ItemId) == PositionId.BODY)
            && styles.GetData(MenuUtility.GetItemStyleId(item.ItemId)) is not null;
    }

    private static bool CanCustomize(Arg arg)
    {
        int item_id = arg.ItemInfo?.ItemId ?? 0;
        if (MenuUtility.GetItemPartsParamMaster(item_id) is { customizeDefaultSlotCount: < 0 })
            return false;
        // On the item pages an opened part needs a rarity above 0: 1 passes, 0 doesn't, nor does a
        // missing item, since comparing null gives false. A scene type not named here allows
        // customizing, so a new one that shouldn't has to be added.
        return arg.SceneType switch
        {
            SceneType.CustomizeParts
            or SceneType.RaceMachine
            or SceneType.ProfileCard
            or SceneType.InventryUnopend
            or SceneType.PvpRivalDetail => false,
            SceneType.InventoryInfo or SceneType.HoldIconInfo or SceneType.SectionAdvice or SceneType.SectionAdviceWithClose =>
                arg.InfoType switch
                {
                    InfoType.UnopenedParts => MenuUtility.checkEnableCustomize(item_id),
                    InfoType.Parts => arg.ItemInfo?.Rarity > 0,
                    _ => false,
                },
            SceneType.WorkshopParts or SceneType.RegistRentalBody => arg.InfoType == InfoType.Parts,
            _ => true,
        };
    }

    private void UpdateStyle(Arg arg)
    {
        MachineParts? body = BodyOf(arg.MachineSetting);
        bool is_machine = arg.InfoType == InfoType.Machine;
        // The ! operators below rest on this check: past it, a machine has a body and anything
        // else has an item.
        if (!m_info_skill.IsAlive() || is_machine && body is null || !is_machine && arg.ItemInfo is null)
            return;
        (int item_id, int rarity, long instance_id) = is_machine
            ? (body!.partsId, body.rarity, body.instanceId)
            : (arg.ItemInfo!.ItemId, arg.ItemInfo.Rarity, arg.ItemInfo.InstanceId);
        // -1 in the argument means not given, and the count is then looked up by instance id. A
        // given 0 stays 0, and an id missing from the player's list gives 0 too.
        int over_limit = StyleOverLimitOf(arg.StyleOverLimitCount, instance_id);
        if (MenuUtility.GetStyleLvInfoByBodyParts(item_id, rarity, over_limit) is { } style)
            m_info_skill.ChangeStyle(style, is_machine ? arg.MachineSetting : null, arg.AttachableRollerPosition, arg.AccesorySlotCount);
    }

    /// <summary>A given count, or that of the player's own body.</summary>
    internal static int StyleOverLimitOf(int given, long instance_id) =>
        given != -1 ? given : UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id)?.styleLevelOverLimitCount ?? 0;
}
