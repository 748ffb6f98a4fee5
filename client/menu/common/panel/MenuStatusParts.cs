/*
 * Shows a machine's parts as a grid of icons and passes taps on them to the caller's callbacks.
 * Instantiate runs SetUp, which builds the icons and keeps them in m_icons by position id; from
 * then on UpdateView only refills them from the kept Arg. ChangeMachineSetting and the key that
 * changes the icon text both end in UpdateView. ShowStyle, which runs first there, supplies the
 * style that the icons' points depend on. InfoType decides which places, keys and taps are
 * available.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A machine's parts, an icon for each place, with its style and what its chassis is.</summary>
public sealed partial class MenuStatusParts : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParts";
    private const int PLACES_IN_A_DIALOG = 6;
    /// <summary>
    /// GetButtonObject takes these ids: 90000 is the motor's icon, and 90100 plus an AreaType is an
    /// area, so 90101 gives m_obj_area[1]. Any other id, or an area without an entry, gives null.
    /// </summary>
    private const int CHASSIS_K4 = 4,
        BUTTON_MOTOR = 90000,
        BUTTON_AREAS = 90100;

    public enum InfoType
    {
        SelectPosition,
        MachineStatusSetting,
        MachineStatusRace,
        PartsTrend,
        Num,
    }

    /// <summary>
    /// The values are offsets from BUTTON_AREAS and indexes into m_obj_area, so their order must
    /// match that list, with Num last as the upper bound.
    /// </summary>
    public enum AreaType
    {
        PowerRange,
        ControlRange,
        AccessoryRange,
        Num,
    }

    /// <summary>
    /// Kept by the view, not copied: ChangeMachineSetting writes into it, and callbacks are looked
    /// up in it at the moment of the tap.
    /// </summary>
    public sealed class Arg(InfoType info_type, List<MachinePartsSetting>? parts_setting_list)
    {
        public InfoType InfoType { get; set; } = info_type;
        public List<MachinePartsSetting>? PartsSettingList { get; set; } = parts_setting_list;

        /// <summary>None = all.</summary>
        public List<int>? AttachableRollerPosition { get; set; }
        public int AccesorySlotCount { get; set; } = -1;
        public RectTransform? Parent { get; set; }

        /// <summary>A long press on an icon tells more.</summary>
        public bool IsOpenInventory { get; set; }
        public Action<int>? OnSelected { get; set; }
        public Action? OnAutoSetting { get; set; }
        public List<CustomizeInstance>? CustomizeInstance { get; set; }
        public List<BodySkillSlot>? BodySkillSlotList { get; set; }
        public List<MachineDressUp>? DressUpList { get; set; }
        public Action? OnVisualBody { get; set; }
        public List<RaceRegulationDetail>? RegulationDetails { get; set; }
        public List<RaceRegulationEffect>? RegulationEffects { get; set; }
        public List<MenuUtility.PartsUseCount>? PartsUseCounts { get; set; }

        /// <summary>-1 = the player's part says it.</summary>
        public int StyleOverLimitCount { get; set; } = -1;

        /// <summary>Holds the grid, and lets the player take a picture of all of it.</summary>
        public ScrollView? ScrollRect { get; set; }

        /// <summary>What is written on the icons at first; none = as usual.</summary>
        public MenuUtility.ItemIconType? IconType { get; set; }

        /// <summary>The player wants to read something else there.</summary>
        public Action<MenuUtility.ItemIconType>? OnIconType { get; set; }

        /// <summary>A picture is about to be taken.</summary>
        public Action? OnCapture { get; set; }
        public bool IsHideStyleInfo { get; set; }
        public bool IsHideStyleDetail { get; set; }
    }

    /// <summary>By <see cref="MenuUtility.TuneUpPositionIndex"/>.</summary>
    [SceneData]
    private List<RectTransform?> m_obj_position = [];

    [SceneData]
    private ButtonEx m_button_body_skill = null!;

    [SceneData]
    private GameObject m_obj_button = null!;

    [SceneData]
    private TextTableText m_text_button = null!;

    /// <summary>Where the large key builds by itself, a small one changes what is written on the icons.</summary>
    [SceneData]
    private GameObject m_obj_disp = null!;

    [SceneData]
    private List<GameObject?> m_obj_area = [];

    [SceneData]
    private GameObject m_obj_capture = null!;

    /// <summary>What a picture shows, from the top down.</summary>
    [SceneData]
    private List<RectTransform?> m_capture_rect = [];

    [SceneData]
    private GameObject m_obj_visual_body = null!;

    [SceneData]
    private GameObject m_obj_visual_body_ban = null!;

    [SceneData]
    private Label m_text_laser_count = null!;

    [SceneData]
    private GameObject m_obj_laser = null!;

    [SceneData]
    private List<GameObject?> m_obj_chassis_k4 = [];
    /// <summary>
    /// Holds only places that SetUp gave an icon. A hidden place is missing here, so UpdateView
    /// passes over it and GetPositionIcon returns null.
    /// </summary>
    private readonly Dictionary<int, IconParts> m_icons = [];
    private Arg? m_arg;
    private MenuUtility.ItemIconType m_icon_type;

    public static MenuStatusParts? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuStatusParts>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        made.SetUp(arg);
        return made;
    }

    /// <summary>A dialog is narrower than a screen.</summary>
    protected override void OnFirstFrame()
    {
        if (GetComponentInParent<SelectDialog>() is null)
            return;
        // Grids that are still inactive are included, so an area shown later has the same six
        // columns.
        foreach (GridLayout places in GameObject.GetComponentsInChildren<GridLayout>(includeInactive: true))
            places.Columns = PLACES_IN_A_DIALOG;
    }

    /// <summary>
    /// Must run only once for a view: a second run would lay new icons over the old ones and drop
    /// the old ones from m_icons.
    /// </summary>
    private void SetUp(Arg arg)
    {
        m_arg = arg;
        // The caller's choice comes first; otherwise the two modes for setting up a machine start
        // with style points, the others with rarity.
        m_icon_type = arg.IconType
            ?? (
                arg.InfoType is InfoType.SelectPosition or InfoType.MachineStatusSetting
                    ? MenuUtility.ItemIconType.StylePoint
                    : MenuUtility.ItemIconType.Rarity
            );
        for (int i = 0; i < m_obj_position.Count; i++)
        {
            int position = MenuUtility.ConvertTuneUpPositionIndexToPostionId(i);
            if (position == 0 || m_obj_position[i] is not { } place)
                continue;
            // which of them carries an accessory says nothing: the best are counted together
            bool is_counted_elsewhere =
                arg.InfoType == InfoType.PartsTrend
                && MachinePositions.IsAccessoryPosition(position)
                && position != Definitions.PositionId.ACCESSORY;
            if (is_counted_elsewhere || !MenuUtility.HasPartsFor(position))
            {
                // Leaves before an icon is made, so a part in a hidden place is neither drawn nor
                // counted as a laser by UpdateView.
                place.GameObject.SetActive(false);
                continue;
            }
            var icon = IconParts.Instantiate();
            icon.PlaceBelow(place);
            icon.RectTransform?.Fill();
            ButtonExSE button = icon.GameObject.AddComponent<ButtonExSE>();
            // The variable position is declared inside the loop, so each listener keeps its own;
            // capturing i instead would give all of them its final value.
            button.Clicked.SetListener(() => OnClickedButtonIcon(position));
            button.IsInteractable = arg.InfoType != InfoType.MachineStatusRace; // it is only looked at
            m_icons[position] = icon;
        }
        // Position 0 is the body skill key's own signal: OnClickedButtonIcon lets it through
        // without asking whether a place is open.
        m_button_body_skill.Clicked.SetListener(() => OnClickedButtonIcon(0));
        UpdateView();
    }

    /// <summary>
    /// Replaces all four values, so a null passed here clears what was known. The icons stay and
    /// are only filled anew; regulations and callbacks keep their earlier values.
    /// </summary>
    public void ChangeMachineSetting(
        List<MachinePartsSetting>? settings,
        List<int>? attachable_roller_position,
        int accessory_slot_count,
        List<CustomizeInstance>? customize
    )
    {
        if (m_arg is not { } arg)
            return;
        arg.PartsSettingList = settings;
        arg.AttachableRollerPosition = attachable_roller_position;
        arg.AccesorySlotCount = accessory_slot_count;
        arg.CustomizeInstance = customize;
        UpdateView();
    }

    public IconParts? GetPositionIcon(MenuUtility.TuneUpPositionIndex index) =>
        m_icons.GetValueOrDefault(MenuUtility.ConvertTuneUpPositionIndexToPostionId((int)index));

    public MachinePartsSetting? GetPartsSetting(int position_id) =>
        m_arg?.PartsSettingList?.Find(setting => setting.positionId == position_id);

    /// <summary>What the tutorial points at.</summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id == BUTTON_MOTOR ? GetPositionIcon(MenuUtility.TuneUpPositionIndex.Motor).OrNull()?.GameObject
        : button_id - BUTTON_AREAS is >= 0 and < (int)AreaType.Num and var area && area < m_obj_area.Count ? m_obj_area[area]
        : null;

    public void UpdateView()
    {
        if (m_arg is not { } arg)
            return;
        MenuUtility.StyleInfo? style = ShowStyle(arg);
        int lasers = 0;
        bool is_k4 = false;
        foreach ((int position, IconParts icon) in m_icons)
        {
            MachineParts? parts = GetPartsSetting(position)?.parts;
            if (parts is null || MenuUtility.CheckDummyParts(parts.partsId))
            {
                MenuUtility.SetupIconPartsCategory(icon, position, IsUsable(arg, position));
                // The icon may have held a real part before; without this a long press would still
                // tell of that one.
                icon.GetComponent<ButtonEx>()?.OnHold.RemoveAllListeners();
                continue;
            }
            if (MenuUtility.CheckLaserParts(parts.partsId))
                lasers++;
            if (position == Definitions.PositionId.CHASSIS)
                is_k4 = StatusUtility.CheckChassisType(parts.partsId, CHASSIS_K4);
            ShowParts(arg, icon, position, parts, style);
        }
        // Having exactly the maximum keeps the normal colour; only one more turns the count to the
        // warning colour.
        m_text_laser_count.Text = MenuUtility.GetColorText(
            $"{lasers} / {MenuPitboxManager.MAX_LASERS}",
            lasers > MenuPitboxManager.MAX_LASERS ? MenuUtility.WARNING_COLOR : null
        );
        m_obj_laser.SetActive(arg.InfoType != InfoType.PartsTrend);
        foreach (GameObject? mark in m_obj_chassis_k4)
            mark.OrNull()?.SetActive(is_k4);
        ShowButton(arg);
        m_obj_capture.SetActive(arg.ScrollRect != null);
        m_obj_visual_body.SetActive(arg.OnVisualBody is not null);
        m_obj_visual_body_ban.SetActive(
            IsBanned(arg, Definitions.PositionId.VISUAL_BODY) || IsBanned(arg, Definitions.PositionId.VISUAL_CHASSIS)
        );
    }

    private void ShowParts(Arg arg, IconParts icon, int position, MachineParts parts, MenuUtility.StyleInfo? style)
    {
        // Looks the part up among the player's own. One that is not found gets Invalid, the value
        // that IsBanned reads as no ban.
        Item? owned = UserDataHolder.ItemListParts.GetItemDataByInstanceID(parts.instanceId);
        IconParts.BanType ban = owned is null
            ? IconParts.BanType.Invalid
            : MenuUtility.GetIconPartsBanType(owned, arg.RegulationDetails, arg.RegulationEffects, arg.PartsUseCounts);
        // The body is left out, since the style itself comes from it. The null test here is also
        // what makes style! hold below, as points are only asked for when this is true.
        bool counts_for_style = style is not null && !arg.IsHideStyleDetail && position != Definitions.PositionId.BODY;
        int synergy = counts_for_style ? MenuUtility.GetStyleSynergyStylePointByPartsId(style!.Style, parts.partsId) : 0;
        int combination = counts_for_style ? MenuUtility.GetStyleComboStylePointByPartsId(style!.Style, parts.partsId) : 0;
        // Negative synergy is cut to 0 before adding, so it cannot cancel a combination: synergy
        // -5 and combination 3 give 3 and the style text appears, while the last flag, synergy >
        // 0, stays false.
        MenuUtility.SetupIcon(
            icon,
            m_icon_type,
            parts.instanceId,
            parts.partsId,
            parts.rarity,
            pit: -1,
            text: "",
            is_checked: false,
            is_active: true,
            info => ShowMore(arg, info, parts),
            flag_default_click_action: false,
            flag_no_frame: false,
            MenuUtility.GetAwakenedSkillRank(parts),
            ban,
            is_require: false,
            arg.CustomizeInstance,
            combination + Math.Max(0, synergy) > 0 ? "TEXT_ID_STYLE_HALF_SIZE" : "",
            synergy > 0
        );
        // A machine of a past race shows its parts as they were: one's own may have woken up since.
        if (arg.InfoType == InfoType.MachineStatusRace && icon.AwakeningRank > 0)
            icon.AwakeningRank = Math.Max(0, MenuUtility.GetAwakenedSkillRank(parts));
    }

    /// <summary>
    /// Runs on a long press, so IsOpenInventory is read only then. The awakening skills come from
    /// the shown part itself, as the Arg holds none.
    /// </summary>
    private static void ShowMore(Arg arg, MenuUtility.ItemInfo info, MachineParts parts)
    {
        if (arg.IsOpenInventory && info.InstanceId > 0)
            MenuUtility.OnHoldIcon(
                info,
                on_finished_inventory_info: null,
                arg.CustomizeInstance,
                arg.BodySkillSlotList,
                arg.DressUpList,
                parts.awakeningSkillList,
                arg.StyleOverLimitCount
            );
    }

    /// <summary>
    /// Serves both the look of an empty place in UpdateView and the answer to a tap, so the two
    /// agree.
    /// </summary>
    private static bool IsUsable(Arg arg, int position) =>
        MenuUtility.CheckActivePosition(position, arg.AttachableRollerPosition, arg.AccesorySlotCount);

    /// <summary>
    /// Only the regulation details count here, as effects and use counts are passed as null. A part
    /// not found among the player's own counts as not banned.
    /// </summary>
    private bool IsBanned(Arg arg, int position) =>
        UserDataHolder.ItemListParts.GetItemDataByInstanceID(GetPartsSetting(position)?.parts?.instanceId ?? 0) is { } owned
        && MenuUtility.GetIconPartsBanType(owned, arg.RegulationDetails, regulation_effects: null, parts_use_counts: null)
            != IconParts.BanType.Invalid;

    private void ShowButton(Arg arg)
    {
        m_text_button.text = arg.InfoType switch
        {
            InfoType.SelectPosition => "TEXT_ID_AUTO_SETTING",
            InfoType.PartsTrend => "",
            _ => "TEXT_ID_CHANGE_DISP",
        };
        m_obj_disp.SetActive(arg.InfoType == InfoType.SelectPosition);
        // elsewhere the body's own information tells them
        m_button_body_skill.GameObject.SetActive(arg.InfoType == InfoType.PartsTrend);
        // Automatic setting shows its key only if there is a callback to run. The two status modes
        // need none, since there the key changes the icon text within this view.
        m_obj_button.SetActive(
            arg.InfoType switch
            {
                InfoType.SelectPosition => arg.OnAutoSetting is not null,
                InfoType.PartsTrend => false,
                _ => true,
            }
        );
    }

    private void OnClickedButtonIcon(int position)
    {
        if (m_arg is not { } arg)
            return;
        // A closed place is reported only in SelectPosition; in the other modes its tap does
        // nothing.
        if (position == 0 || IsUsable(arg, position))
            arg.OnSelected?.Invoke(position);
        else if (arg.InfoType == InfoType.SelectPosition)
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_UI_PLACE_CLOSED", OpenerOf(position)), flag_error_se: true);
    }

    /// <summary>The plate, wing or kind of chassis that a closed place waits for.</summary>
    private static string OpenerOf(int position)
    {
        int carrier = MachineSettingBuilder.parentLocation(position);
        string name = MenuUtility.GetPositionCategoryName(
            (MenuUtility.PositionCategoryIndex)MenuUtility.ConvertPostionIdToPositionCategoryIndex(carrier),
            flag_short: false
        );
        // A place carried by the chassis waits for the right kind of it, so the kind is added to
        // the name; another carrier is named alone.
        return carrier == Protocol.Definitions.PositionId.CHASSIS ? $"{name} {TextTable.GetText("TEXT_ID_UI_K4")}" : name;
    }

    /// <summary>All places in one picture, to keep or to show around.</summary>
    public void OnClickedCapture()
    {
        if (m_arg?.ScrollRect is not { } view)
            return;
        m_arg.OnCapture?.Invoke();
        // OfType drops empty entries of m_capture_rect. The callback writes the PNG first and only
        // then destroys the picture, which must still exist for the writing.
        StartRoutine(LongPicture.Take(view, m_capture_rect.OfType<RectTransform>(), picture =>
            {
                ScreenCaptureUtil.TellKept(ScreenCaptureUtil.WritePNGImage(picture));
                EngineObject.Destroy(picture);
            }));
    }

    public void OnClickedVisualBody() => m_arg?.OnVisualBody?.Invoke();

    public void OnClickedButton()
    {
        // Without an Arg the second test holds too, but OnClickedButtonChangeDisp then returns at
        // once.
        if (m_arg?.InfoType == InfoType.SelectPosition)
            m_arg.OnAutoSetting?.Invoke();
        else if (m_arg?.InfoType != InfoType.PartsTrend)
            OnClickedButtonChangeDisp();
    }

    /// <summary>What is written on the icons, in turn.</summary>
    public void OnClickedButtonChangeDisp()
    {
        if (m_arg is not { } arg)
            return;
        // From Rarity the turn is StylePoint, CustomizeLevel, Name and back to Rarity; in a race
        // it is only Name and Rarity. The new type must be stored before UpdateView, which draws
        // the icons with it.
        m_icon_type = NextIconType(m_icon_type, arg.InfoType == InfoType.MachineStatusRace);
        arg.OnIconType?.Invoke(m_icon_type);
        UpdateView();
    }

    /// <param name="is_race">Nothing about customizing or style, which belong to the owner.</param>
    internal static MenuUtility.ItemIconType NextIconType(MenuUtility.ItemIconType current, bool is_race) =>
        current switch
        {
            MenuUtility.ItemIconType.Rarity => is_race ? MenuUtility.ItemIconType.Name : MenuUtility.ItemIconType.StylePoint,
            MenuUtility.ItemIconType.StylePoint => is_race ? MenuUtility.ItemIconType.Name : MenuUtility.ItemIconType.CustomizeLevel,
            MenuUtility.ItemIconType.CustomizeLevel => MenuUtility.ItemIconType.Name,
            _ => MenuUtility.ItemIconType.Rarity,
        };
}
