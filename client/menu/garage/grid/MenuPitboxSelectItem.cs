/*
 * Shows a grid of the player's things as a scene of its own and reports taps to the screen that
 * opened it. AddScene packs the request into an Opening, OnInitializeEnd unpacks it into fields,
 * and Wait holds Setup back until the user data is there. Setup fills the list, draws it and, if
 * the grid is still hidden, reveals it a little later. Filling (SetupList) and drawing
 * (UpdateView) are separate steps: m_item_info_dic holds the entries by sort key, m_line_info_list
 * the lines made from them. m_chosen is the entry that scrolling tries to keep in view when the
 * list or its area changes.
 */
using System.Collections;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;

namespace Tavrin.Client.Menu;

/// <summary>
/// The grid in which the player chooses among owned things. A screen adds it, tells it what to list, and hears of taps; it changes
/// nothing that the player owns.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuPitboxSelectItem : Component
{
    /// <summary>
    /// Picks which scene GetSceneId opens. A grid must be looked up with the same value it was
    /// added with, or GetFacade searches another scene.
    /// </summary>
    public enum ListType
    {
        Normal,
        Large,
        Small,
        Num,
    }

    public enum FacadeType
    {
        SelectItem,
        Num,
    }

    /// <summary>
    /// What the grid lists. Num follows the last kind and so equals their number, 19, as long as
    /// new kinds go before it. Invalid is the unset value in Opening and means "keep the present
    /// kind" in ChangeCategory.
    /// </summary>
    public enum SelectType
    {
        InventoryUnopened,
        InventoryQiv,
        InventoryConsume,
        InventoryTool,
        TuneupQiv,
        DressUp,
        CustomizeReset,
        InventoryEvolution,
        TraditionBase,
        TraditionConsume,
        Transplant,
        InventoryGarage,
        VisualBody,
        VisualChassis,
        RentalBody,
        AwakeningBase,
        AwakeningConsume,
        PairParts,
        StyleAttribute,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// Carries AddScene's arguments across scene creation to OnInitializeEnd. The lists and
    /// dictionaries are handed over by reference, so they are still the caller's own objects.
    /// </summary>
    private sealed record Opening
    {
        public SelectType Kind { get; init; } = SelectType.Invalid;
        public long Category { get; init; } = -1;

        /// <summary>Entries that start chosen; with <see cref="CheckedRarities"/> their rarities.</summary>
        public List<long>? Checked { get; init; }
        public List<int>? CheckedRarities { get; init; }
        public List<long>? ActiveParam { get; init; }
        public List<long>? Ignored { get; init; }
        public SortInfoManager? Sorting { get; init; }
        public QivInfoManager? Pits { get; init; }
        public string TextNoItem { get; init; } = "";

        /// <summary>None hides the button.</summary>
        public Action? OnUnopenedPartsButton { get; init; }
        public Action? OnChangeFilter { get; init; }
        public List<RaceRegulationDetail>? RegulationDetails { get; init; }
        public List<RaceRegulationEffect>? RegulationEffects { get; init; }
        public List<PartsUseCount>? PartsUseCounts { get; init; }
        public int GarageNumber { get; init; } = -1;
        public MachineSetting? TunedMachine { get; init; }
        public StyleMaster? Style { get; init; }
        public Dictionary<int, int>? ComboMatchCount { get; init; }
    }

    /// <summary>Says where things come from.</summary>
    public const string NOTHING_YET = "TEXT_ID_UI_NOTHING_YET";

    /// <summary>
    /// The two button numbers are ids that GetButtonObject answers to; the frame count is how long
    /// Setup waits before it shows a hidden grid.
    /// </summary>
    private const int BUTTON_UNOPENED_PARTS = 80005,
        BUTTON_ICON = 90000,
        FRAMES_TO_LAY_OUT = 2;

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_parent_obj_list = null!;

    [SceneData]
    private GameObject m_obj_title = null!;

    [SceneData]
    private GameObject m_obj_sort = null!;

    [SceneData]
    private GameObject m_obj_disp = null!;

    [SceneData]
    private GameObject m_obj_button_unopened_parts = null!;

    [SceneData]
    private Label m_text_category = null!;

    [SceneData]
    private TextTableText m_text_sort = null!;

    [SceneData]
    private GameObject m_obj_no_item = null!;

    [SceneData]
    private TextTableText m_text_no_item = null!;
    private string m_no_item = "";

    /// <summary>What stands behind the lines where the screen shows a painted place.</summary>
    [SceneData]
    private GameObject m_obj_ground = null!;

    /// <summary>
    /// Holds one handler: SetOnClickEvent replaces the former one, and while it is null a tap still
    /// changes m_chosen but tells nobody.
    /// </summary>
    private Action<ItemInfo>? m_clicked_event;

    /// <summary>Stays in sight when the screen's own things take more room.</summary>
    private ItemInfo? m_chosen;
    /// <summary>
    /// Stays as it was at opening. ChangeCategory updates the separate fields below and not this
    /// record, so read the present kind and category from those, while callbacks and sorting still
    /// come from here.
    /// </summary>
    private Opening m_given = new();
    private SelectType m_select_type = SelectType.Invalid;
    private long m_select_category = -1;
    private List<long>? m_check_active_param;
    private MenuPitboxManager.ListFlickSe? m_list_se = new();
    private StyleMaster? m_style;
    private Dictionary<int, int>? m_combo_match_count;

    public long SelectCategory => m_select_category;

    /// <summary>
    /// Normal, and any value without a scene of its own such as Num, falls to the plain scene.
    /// </summary>
    public static SceneID GetSceneId(ListType list_type) =>
        list_type switch
        {
            ListType.Small => SceneID.PitboxSelectItemS,
            ListType.Large => SceneID.PitboxSelectItemL,
            _ => SceneID.PitboxSelectItem,
        };

    /// <summary>
    /// Gives null when no scene is active, and then nothing is opened. The grid is not filled when
    /// this returns, since that waits for initialisation and for user data.
    /// </summary>
    public static SceneRequest? AddScene(
        SelectType select_type,
        long select_category,
        List<long>? check_list,
        List<long>? check_active_param,
        SortInfoManager? sort_info_manager,
        QivInfoManager? qiv_manager,
        ListType list_type = ListType.Normal,
        Action? on_unopened_parts_button = null,
        List<int>? check_list_param = null,
        string text_no_item = NOTHING_YET,
        Action? on_change_filter = null,
        List<RaceRegulationDetail>? regulation_details = null,
        List<RaceRegulationEffect>? regulation_effects = null,
        List<PartsUseCount>? parts_use_counts = null,
        int garage_number = -1,
        List<long>? ignore_id_list = null,
        StyleMaster? style = null,
        Dictionary<int, int>? combo_match_count = null,
        MachineSetting? tuned_machine = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.AddScene(
                GetSceneId(list_type),
                new Opening
                {
                    Kind = select_type,
                    Category = select_category,
                    Checked = check_list,
                    CheckedRarities = check_list_param,
                    ActiveParam = check_active_param,
                    Ignored = ignore_id_list,
                    Sorting = sort_info_manager,
                    Pits = qiv_manager,
                    TextNoItem = text_no_item,
                    OnUnopenedPartsButton = on_unopened_parts_button,
                    OnChangeFilter = on_change_filter,
                    RegulationDetails = regulation_details,
                    RegulationEffects = regulation_effects,
                    PartsUseCounts = parts_use_counts,
                    GarageNumber = garage_number,
                    TunedMachine = tuned_machine,
                    Style = style,
                    ComboMatchCount = combo_match_count,
                }
            );

    /// <summary>
    /// Null for any type but SelectItem, and also when the scene for list_type is not there.
    /// </summary>
    public static MenuPitboxSelectItem? GetFacade(FacadeType type = FacadeType.SelectItem, ListType list_type = ListType.Normal) =>
        type == FacadeType.SelectItem ? SceneStock.GetSceneObject(GetSceneId(list_type))?.FindFacade<MenuPitboxSelectItem>() : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        // Hidden first, so that no empty grid is seen during the wait for data; Show turns it on
        // again.
        m_obj_base.SetActive(false);
        m_given = arg.Read<Opening>();
        m_select_type = m_given.Kind;
        // Works on a clone, so changes the caller makes to its machine afterwards do not reach the
        // grid.
        m_tuned_machine = m_given.TunedMachine.DeepClone();
        m_select_category = m_given.Category;
        m_check_active_param = m_given.ActiveParam;
        m_style = m_given.Style;
        m_combo_match_count = m_given.ComboMatchCount;
        StartRoutine(Wait());
    }

    private IEnumerator Wait()
    {
        var needs = new Needs(SceneObject.Of(GameObject));
        needs.Table(UserDataHolder.ItemListParts, UserDataHolder.ItemListUnopenedParts, UserDataHolder.MachineList);
        yield return needs.Wait();
        // On failure Setup is not run, so the grid stays hidden and empty.
        if (!needs.HasFailed)
            Setup(m_given.Checked, m_given.CheckedRarities, m_given.TextNoItem, m_given.Ignored);
    }

    private void Setup(List<long>? check_list, List<int>? check_list_param, string text_no_item, List<long>? ignore_id_list)
    {
        // Only a hidden grid is revealed this way; a category change on a visible one goes on
        // without the entry animation. Show runs after the wait, when the rest of this method has
        // already filled the list.
        if (!m_obj_base.ActiveSelf)
            WaitCount(FRAMES_TO_LAY_OUT, Show);
        m_no_item = text_no_item;
        // Set on each Setup, so switching from one of these kinds to another kind also turns it
        // off.
        m_obj_ground.SetActive(
            m_select_type
                is SelectType.TraditionBase
                    or SelectType.TraditionConsume
                    or SelectType.Transplant
                    or SelectType.AwakeningBase
                    or SelectType.AwakeningConsume
        );
        SetupList(check_list, check_list_param, ignore_id_list);
        // Goes to the head first and then to the chosen entry. In the reverse order the jump to
        // the head would undo the scroll to the choice.
        m_scroll_rect.NormalizedPosition = System.Numerics.Vector2.UnitY;
        UpdateView();
        ShowChosen();
        // The pattern covers both kinds as one test, and the field must also be non-null. In all
        // other cases it becomes null and OnUpdate does nothing.
        m_list_se = m_list_se is not null && m_select_type is SelectType.TuneupQiv or SelectType.PairParts ? new() : null;

        void Show()
        {
            // The scene may have been closed during the wait.
            if (IsDestroyed)
                return;
            m_obj_base.SetActive(true);
            m_scroll_rect.GetComponent<ReuseScrollList>()?.Refresh(); // a hidden list makes no lines
            // Repeated because the earlier call in Setup came while the list was hidden and had no
            // lines.
            ShowChosen();
            m_animator.OrNull()?.Play(SceneAnimator.SCREEN_IN, normalizedTime: StandingPicture.BeginningOf(SceneAnimator.SCREEN_IN));
        }
    }

    /// <param name="select_type">Invalid keeps the kind.</param>
    public void ChangeCategory(
        long id,
        List<long>? check_list,
        List<int>? check_list_param,
        List<long>? check_active_param,
        List<long>? ignore_id_list = null,
        SelectType select_type = SelectType.Invalid,
        string text_no_item = NOTHING_YET,
        MachineSetting? tuned_machine = null
    )
    {
        // The fields must be set before Setup, which reads the kind. Only select_type has a value
        // for "keep"; check_active_param replaces the old list even when null.
        if (select_type != SelectType.Invalid)
            m_select_type = select_type;
        m_tuned_machine = tuned_machine.DeepClone();
        m_select_category = id;
        m_check_active_param = check_active_param;
        Setup(check_list, check_list_param, text_no_item, ignore_id_list);
    }

    /// <summary>Lists anew, and the player stays where he was in it; <see cref="UpdateView"/> shows it.</summary>
    public void SetupList(List<long>? check_list, List<int>? check_list_parm, List<long>? ignore_id_list)
    {
        Fill(check_list, check_list_parm, ignore_id_list);
        // The first checked entry, in the dictionary's order, becomes the choice. With none
        // checked it is null, and an earlier choice is forgotten.
        m_chosen = m_item_info_dic.Values.SelectMany(static infos => infos).FirstOrDefault(static info => info.FlagCheck);
    }

    /// <summary>Moves the upper edge to where the screen's own things end.</summary>
    public void SetTop(float top)
    {
        if (m_obj_base.RectTransform is not { } area || m_obj_title.RectTransform is not { } title)
            return;
        // Places the title's upper edge, not the area's, at top. With top 200, title position -30,
        // height 40 and pivot 0.5, the title's edge lies at -30 + 20 = -10 from its anchor, so the
        // offset is -200 + 30 - 20 = -190.
        float offset = -top - title.AnchoredPosition.Y + title.Rect.Height * (title.Pivot.Y - 1);
        // Differences of up to half a unit are ignored, so repeated calls with nearly the same
        // value neither resize nor scroll.
        if (Math.Abs(area.OffsetMax.Y - offset) <= 0.5f)
            return;
        // Must be measured before the area changes, since it asks whether the player could see the
        // choice until now. A partly visible line counts.
        bool is_chosen_seen =
            LineOfChosen is >= 0 and int line && m_scroll_rect.GetComponent<ReuseScrollList>()?.GetItemVisibilityRate(line) > 0;
        area.OffsetMax = area.OffsetMax with { Y = offset };
        // Scrolls one count later, when the new size is in place, and uses whatever is chosen by
        // then.
        if (is_chosen_seen) // else the player has scrolled away from it
            WaitCount(1, () =>
            {
                if (!IsDestroyed)
                    ShowChosen();
            });
    }

    /// <summary>Keeps the last lines above what the screen lays over the footer.</summary>
    public void SetBottom(float room)
    {
        if (m_obj_base.RectTransform is { } area)
            area.OffsetMin = area.OffsetMin with { Y = room };
    }

    /// <summary>Keeps it in view, as if the player had touched it.</summary>
    public void Choose(ItemInfo item)
    {
        m_chosen = item;
        ShowChosen();
    }

    /// <summary>
    /// The line's index, or -1 when nothing is chosen or the choice is in no present line.
    /// </summary>
    private int LineOfChosen => m_chosen is { } chosen ? m_line_info_list.FindIndex(line => line.ItemList.Contains(chosen)) : -1;

    private void ShowChosen() => m_scroll_rect.GetComponent<ReuseScrollList>()?.BringIntoView(LineOfChosen);

    public void SetOnClickEvent(Action<ItemInfo> action) => m_clicked_event = action;

    public void SetParam(List<long>? check_active_param)
    {
        m_check_active_param = check_active_param;
        UpdateView();
    }

    public void ChangeStyleComboMatchCount(Dictionary<int, int>? combo_match_count, StyleMaster? style)
    {
        m_combo_match_count = combo_match_count;
        m_style = style;
        UpdateView();
    }

    /// <summary>
    /// Changes the flags only. It does not redraw or touch m_chosen, so a caller that wants the
    /// marks shown calls UpdateView afterwards.
    /// </summary>
    public void SetAllFlagCheck(bool flag_check)
    {
        foreach (ItemInfo info in m_item_info_dic.Values.SelectMany(static bucket => bucket))
            info.SetFlagCheck(flag_check);
    }

    /// <summary>
    /// Null when no entries have this key. The list is the grid's own, so changing it changes the
    /// grid.
    /// </summary>
    public List<ItemInfo>? GetItemInfoList(int sort_key) => m_item_info_dic.GetValueOrDefault(sort_key);

    public int GetLineCount() => m_line_info_list.Count;

    /// <summary>
    /// Evaluated afresh at each use; copy it to compare the state before and after a change.
    /// </summary>
    private IEnumerable<ItemInfo> ShownItems => m_line_info_list.SelectMany(static line => line.ItemList);

    /// <summary>Kinds whose entries are single parts are asked by instance, others by item and rarity.</summary>
    public ItemInfo? GetItemInfo(long id, int rarity) =>
        m_item_info_dic
            .Values.SelectMany(static bucket => bucket)
            .FirstOrDefault(info => info.InstanceId > 0 ? info.InstanceId == id : info.ItemId == id && info.Rarity == rarity);

    /// <summary>
    /// Comes from the line objects present in the scene, not from the entries, so it can be empty
    /// while the list is filled.
    /// </summary>
    private IEnumerable<IconParts> Icons =>
        m_parent_obj_list.GetComponentsInChildren<TypePlate>().SelectMany(static plate => plate.GetComponentsInChildren<IconParts>());

    /// <summary>
    /// The cast turns a negative line into a huge number, -1 into 4294967295, so one comparison
    /// rejects both ends. After that, line counts only plates that hold icons, in scene order, and
    /// an index past the end gives null.
    /// </summary>
    public IconParts? GetLineItemIcon(int line, int index) =>
        (uint)line >= m_line_info_list.Count
            ? null
            : m_parent_obj_list
                .GetComponentsInChildren<TypePlate>()
                .Select(static plate => plate.GetComponentsInChildren<IconParts>().ToList())
                .Where(static icons => icons.Count > 0)
                .ElementAtOrDefault(line)
                ?.ElementAtOrDefault(index);

    /// <summary>What lessons point at.</summary>
    public GameObject? GetButtonObject(int button_id) =>
        button_id switch
        {
            BUTTON_UNOPENED_PARTS => m_obj_button_unopened_parts,
            BUTTON_ICON => (
                Icons.FirstOrDefault(static icon =>
                    icon.IconId
                        is Protocol.Definitions.Tutorial.TUTORIAL_USED_MOTOR_ITEM_ID
                            or Protocol.Definitions.Tutorial.TUTORIAL_USED_MOTOR_UNOPENED_ITEM_ID
                ) ?? Icons.FirstOrDefault()
            )?.GameObject,
            _ => null,
        };

    protected override void OnUpdate() => m_list_se?.UpdateListFlickSe(m_scroll_rect.NormalizedPosition.Y);

    public void OnClickedButtonUnopenedParts() => m_given.OnUnopenedPartsButton?.Invoke();

    private void OnClickedIcon(long id, int rarity, GameObject icon)
    {
        // A tap that matches no present entry is dropped.
        if (GetItemInfo(id, rarity) is not { } info)
            return;
        info.Icon = icon.GetComponent<IconParts>() ?? icon.GetComponentInParent<IconParts>();
        // Set before the handler runs: if the handler calls SetTop to make room, it is the tapped
        // entry that is kept in view.
        m_chosen = info;
        m_clicked_event?.Invoke(info);
    }

    public void OnClickedButtonSort()
    {
        MenuSortSetting.MenuType kind = SortSettingType;
        // Without sort settings for this kind neither the dialog nor the sound comes.
        if (m_given.Sorting?.GetSortInfo(kind) is not { } current)
            return;
        MenuSortSetting.InstantiateSortDialog(
            kind,
            current,
            chosen =>
            {
                chosen.Caption = null;
                m_given.Sorting.SetSortInfo(kind, chosen);
                m_select_disp_type = DispTypeForSort(chosen.Sort);
                // The keys are reordered before UpdateView, so that the lines are drawn in the new
                // order.
                OrderKeys();
                // Copied into a list because ShownItems is lazy; uncopied, the comparison below
                // would read the new lines on both sides. If the order comes out the same, the
                // scroll position is left alone.
                List<ItemInfo> before = [.. ShownItems];
                UpdateView();
                if (!ShownItems.SequenceEqual(before))
                    m_scroll_rect.NormalizedPosition = System.Numerics.Vector2.UnitY; // what was asked for stands first
                m_given.OnChangeFilter.SafeInvoke();
            },
            m_style
        );
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}
