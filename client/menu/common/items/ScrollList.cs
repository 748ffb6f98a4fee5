/*
 * Scrolls content in one of two modes, chosen by Arg.FlagReuseScroll: plain, where AddPlateObj
 * hangs plates under m_parent_obj_plate, or recycling, where SetupReuseScroll gives a
 * ReuseScrollList a line count and a callback that fills a line on demand. AddIconList serves both
 * modes. Instantiate makes the widget, stores the Arg and later sets the opening position. Adding,
 * removing and setting up end in RebuildLayout and UpdateView, and OnLateUpdate then fits the
 * panel's height to what it holds.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>The list panel of dialogs and screens: plates that the caller adds, or lines of five item icons that are recycled.</summary>
public sealed class ScrollList : Component
{
    public enum SizeType
    {
        Normal,
        Large,
        Small,
        Num,
    }

    public const string TEMPLATE_PATH_NORMAL = "Menu/Common/ScrollList",
        TEMPLATE_PATH_LARGE = "Menu/Common/ScrollListL",
        TEMPLATE_PATH_SMALL = "Menu/Common/ScrollListS";
    public const int LineItemMaxItem = 5;
    private const float REUSE_PADDING = 20,
        AROUND = 24,
        LEAST_HEIGHT = 160;

    /// <summary>
    /// The list keeps this object itself. FlagReuseScroll is asked anew by each call that depends
    /// on the mode, while SizeType and Parent are read once, in Instantiate.
    /// </summary>
    public sealed class Arg(SizeType size_type, RectTransform? parent = null, bool flag_reuse_scroll = false, string text_no_data = "")
    {
        public SizeType SizeType { get; set; } = size_type;
        public bool FlagReuseScroll { get; set; } = flag_reuse_scroll;

        /// <summary>Shown while the list is empty.</summary>
        public string TextNoData { get; set; } = text_no_data;
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private RectTransform m_parent_obj_plate = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_scroll_bar_obj = null!;

    [SceneData]
    private RectTransform m_list_item_icon = null!;

    [SceneData]
    private TextTableText m_text_no_data = null!;
    private Arg? m_arg;

    /// <summary>Of a list that recycles.</summary>
    private ReuseScrollList? m_lines;
    /// <summary>
    /// The list's own copy of the icons; RefreshIconLine cuts its lines out of it.
    /// </summary>
    private List<TypePlate.IconInfo> m_info_list = [];
    /// <summary>
    /// Position 1 is the top. A full height of 0 means that the template's height has not been read
    /// yet.
    /// </summary>
    private float m_temp_normalized_position = 1,
        m_full_height,
        m_shown_height;

    /// <summary>The plate that is in view when the list opens: the chosen one.</summary>
    public int FirstInView { get; set; }

    /// <summary>As high as the template says, however little it holds: the next page may hold more.</summary>
    public bool KeepsHeight { get; set; }

    /// <summary>While set, recycled lines keep what they show.</summary>
    public bool RefreshSuppressing { get; set; }
    public ColumnLayout? LayoutGroup => m_parent_obj_plate.GetComponent<ColumnLayout>();
    /// <summary>
    /// Also true while there is no Arg.
    /// </summary>
    private bool IsPlain => m_arg is not { FlagReuseScroll: true };

    public static ScrollList? Instantiate(Arg arg)
    {
        // Sizes other than Normal and Small, Num among them, get the large template.
        ScrollList? made = Widget.Make<ScrollList>(
            arg.SizeType switch
            {
                SizeType.Normal => TEMPLATE_PATH_NORMAL,
                SizeType.Small => TEMPLATE_PATH_SMALL,
                _ => TEMPLATE_PATH_LARGE,
            }
        );
        if (made is null)
            return null;
        // Has to come before UpdateView, which does nothing without an Arg.
        made.m_arg = arg;
        made.PlaceBelow(arg.Parent);
        made.UpdateView();
        // FirstInView is read when the callback runs, so the caller can still set it on the list
        // returned here.
        MenuUtility.WaitCount(3, () =>
        {
            if (made.m_lines is { } lines && made.FirstInView > 0)
                lines.BringIntoView(made.FirstInView);
            else if (made.m_scroll_rect.IsAlive())
                made.m_scroll_rect.NormalizedPosition = new Vector2(1, 1 - (float)made.FirstInView / Math.Max(1, made.GetPlateCount() - 1));
        });
        return made;
    }

    /// <summary>In a dialog it is as high as what it holds, up to what the template says.</summary>
    protected override void OnLateUpdate()
    {
        // A recycling list has no height to measure until SetupReuseScroll has run, and without a
        // preferred height there is no upper limit to keep to.
        if (KeepsHeight || !IsPlain && m_lines is null || GetComponent<LayoutElement>() is not { Preferred.Y: > 0 } element)
            return;
        // Read only once, because the preferred height is overwritten below and would no longer be
        // the template's.
        if (m_full_height == 0)
            m_full_height = element.Preferred.Y;
        // With a template height of 500, content of 300 gives 324, 100 gives 160 and 600 gives
        // 500. The inner Math.Max is for templates lower than LEAST_HEIGHT: Math.Clamp throws if
        // its upper bound is below its lower one.
        float held = m_lines?.LinesHeight ?? m_parent_obj_plate.Rect.Height,
            wanted = Math.Clamp(held + AROUND, LEAST_HEIGHT, Math.Max(LEAST_HEIGHT, m_full_height));
        // Differences under one unit are passed over, so that the layout is not marked again on
        // every update.
        if (Math.Abs(wanted - m_shown_height) < 1)
            return;
        element.Preferred.Y = m_shown_height = wanted;
        element.MarkForLayout();
    }

    /// <summary>
    /// Does nothing in a recycling list; the plate then stays where the caller had it.
    /// </summary>
    public void AddPlateObj(GameObject plate)
    {
        if (!IsPlain)
            return;
        plate.Transform.SetParent(m_parent_obj_plate, keepWorldPlacement: false);
        plate.Transform.LocalScale = Vector3.One;
        plate.Transform.Position = Vector3.Zero;
        RebuildLayout();
        UpdateView();
    }

    /// <summary>Takes a plate out; it belongs to the caller again.</summary>
    public void RemovePlate(int index)
    {
        // A wrong index is ignored. Plates behind the removed one move up: of three, the last goes
        // from index 2 to 1.
        if (!IsPlain || GetPlateObj(index) is not { } plate)
            return;
        plate.Transform.SetParent(null, keepWorldPlacement: false);
        RebuildLayout();
        UpdateView();
    }

    public int GetPlateCount() => m_parent_obj_plate.ChildCount;

    /// <summary>
    /// As uint a negative index becomes very large, so one comparison rules out both ends.
    /// </summary>
    public GameObject? GetPlateObj(int index) => (uint)index < GetPlateCount() ? m_parent_obj_plate.GetChild(index).GameObject : null;

    public void SetContentPivot(float x, float y)
    {
        m_parent_obj_plate.Pivot = new Vector2(x, y);
    }

    public void SaveTempNormalizePosition()
    {
        m_temp_normalized_position = m_scroll_rect.NormalizedPosition.Y;
    }

    /// <summary>
    /// Restores the vertical position only. Without an earlier save it goes to the top, the field's
    /// first value.
    /// </summary>
    public void LoadTempNormalizePosition()
    {
        m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = m_temp_normalized_position };
    }

    /// <summary>
    /// Changes the icons in view, not their IconInfo: a line that is drawn again takes flag_check
    /// from its list. GetIcon gives null for hidden icons, which are passed over.
    /// </summary>
    public void SetCheckedAllIcon(bool flag)
    {
        foreach (TypePlate plate in m_parent_obj_plate.GameObject.GetComponentsInChildren<TypePlate>(true))
            for (int i = 0; i < plate.GetIconCount(); i++)
                plate.GetIcon(i)?.IsChecked = flag;
    }

    /// <summary>A list that recycles shows these icons alone; any other gets them below what it has.</summary>
    public void AddIconList(List<TypePlate.IconInfo> icon_list)
    {
        if (IsPlain)
        {
            // Twelve icons make lines of 5, 5 and 2; an empty list adds none.
            foreach (TypePlate.IconInfo[] icons in icon_list.Chunk(LineItemMaxItem))
                if (TypePlate.Instantiate(new TypePlate.Arg { InfoList = [.. icons] }) is { } line)
                    AddPlateObj(line.GameObject);
            return;
        }
        // Copied before the setup, because RefreshIconLine reads it and the caller may go on
        // changing its own list.
        m_info_list = [.. icon_list];
        // The division rounds up: 11 icons need 15 / 5 = 3 lines, 10 need 14 / 5 = 2, and none
        // need 0.
        SetupReuseScroll(line: null, (icon_list.Count + LineItemMaxItem - 1) / LineItemMaxItem, RefreshIconLine);
    }

    /// <param name="height_of_line">None: all are as high as the first.</param>
    public void SetupReuseScroll(
        RectTransform? line,
        int item_count,
        Action<int, GameObject> on_update_item,
        Func<int, float>? height_of_line = null
    )
    {
        if (IsPlain)
            return;
        // The component is added at the first setup and kept; later setups only give it new
        // content.
        if (m_lines is not { } list)
        {
            m_lines = list = m_scroll_rect.AddComponent<ReuseScrollList>();
            // Read out, changed and assigned back, so that the sides not named here keep their
            // values.
            ReuseScrollList.PaddingStruct padding = list.Padding;
            padding.top = REUSE_PADDING;
            padding.bottom = REUSE_PADDING;
            list.Padding = padding;
        }
        // AddIconList passes no line and so gets the icon line of the template.
        line = line.OrNull() ?? m_list_item_icon;
        if (line is null)
            return;
        list.ListItemOriginal = line;
        list.HeightOfLine = height_of_line;
        list.ItemCount = item_count;
        list.OnUpdateItemAction = on_update_item;
        RebuildLayout();
        UpdateView();
    }

    private void RefreshIconLine(int line, GameObject target)
    {
        List<TypePlate.IconInfo> icons = [.. m_info_list.Skip(line * LineItemMaxItem).Take(LineItemMaxItem)];
        if (line < 0 || icons.Count == 0)
            return;
        TypePlate.Arg arg = new() { InfoList = icons, Parent = target.RectTransform };
        // A target without a plate gets one, even while refreshing is suppressed; a recycled
        // target keeps its plate and only changes the group on it.
        if (target.Transform.ChildCount == 0 || target.Transform.GetChild(0).GetComponent<TypePlate>() is not { } plate)
            TypePlate.Instantiate(arg)?.FillsWidth = true;
        else if (!RefreshSuppressing)
            plate.ChangePlate(arg);
    }

    private void RebuildLayout()
    {
        App.Current.Interface.MarkForLayout(RectTransform!);
        m_scroll_rect.Movement = m_scroll_bar_obj.ActiveSelf ? ScrollMovement.Elastic : ScrollMovement.Clamped;
    }

    /// <summary>
    /// Shows the text for an empty list whenever the content has no children, so it has to run
    /// after each change to them.
    /// </summary>
    private void UpdateView()
    {
        if (m_arg is null)
            return;
        m_text_no_data.text = m_arg.TextNoData;
        m_text_no_data.GameObject.SetActive(GetPlateCount() == 0);
    }
}
