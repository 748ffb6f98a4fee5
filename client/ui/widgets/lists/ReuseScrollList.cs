/*
 * Shows a long list with a small pool of objects that are moved and refilled as it scrolls. SetUp
 * measures the template, adopts active children of the content and starts CreateItems, which makes
 * the remaining slots; from then on PlaceSlots runs each late update and gives every slot its
 * item. m_prev_called_func_index runs parallel to m_list_items and holds the item each slot was
 * last filled for, null meaning that it must be filled again. A change of count or size goes
 * through Relayout, which measures the lines anew and adds missing slots.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>
/// A list or grid of any number of equal items, of which only as many exist as fit into the view and one line more. The slot that
/// shows item k is k modulo the number of slots; whoever owns the list fills a slot when its item changes.
/// </summary>
[Order(800)]
public sealed partial class ReuseScrollList : Component
{
    /// <summary>
    /// The share of a line's height that must be in view for IsItemVisible.
    /// </summary>
    private const float VISIBLE_THRESHOLD = 0.9f;

    /// <summary>"right" is kept and takes no part.</summary>
    public struct PaddingStruct
    {
        public float top,
            bottom,
            right,
            left;

        public void SetTop(float value) => top = value;

        public void SetBottom(float value) => bottom = value;

        public void SetRight(float value) => right = value;

        public void SetLeft(float value) => left = value;
    }

    [SceneData]
    private RectTransform? m_list_item_original;

    [SceneData]
    private Vector2 m_spacing;

    [SceneData]
    private PaddingStruct m_padding;

    /// <summary>
    /// At 0 or below all slots are made in one go.
    /// </summary>
    [SceneData]
    private int m_item_instantiate_limit_per_frame;

    /// <summary>The list is as high as its lines, as far as its window has room.</summary>
    [SceneData]
    private bool m_is_high_as_lines;

    [SceneData]
    private bool m_is_enable_reload_pulled_top;

    [SceneData]
    private bool m_is_enable_reload_pulled_bottom;

    [SceneData, SceneEvent("reloadtop")]
    private EventList m_on_reload_pulled_top = new();

    [SceneData, SceneEvent("reloadbottom")]
    private EventList m_on_reload_pulled_bottom = new();
    private readonly List<int?> m_prev_called_func_index = [];
    private ScrollView? m_scroll_rect;
    private List<RectTransform?>? m_list_items;
    private Vector2 m_scrollrect_size,
        m_list_item_size,
        m_offset_from_pivot;
    private int m_item_count,
        m_item_per_line = 1;
    private Action<int, GameObject>? m_on_update_item_action;
    private bool m_is_setup_end,
        m_is_destroyed,
        m_is_touched,
        m_spans_width;

    /// <summary>
    /// Each assignment, even of the same number, fills the visible items again. Before setup it is
    /// only stored, and SetUp reads it.
    /// </summary>
    public int ItemCount
    {
        get => m_item_count;
        set
        {
            m_item_count = value;
            RefreshOnItemCountChanged();
        }
    }
    /// <summary>
    /// Only stored, and must be at least 1 because LineCount divides by it. Set it before setup:
    /// slots get their column when they are made, and scrolling moves them only vertically.
    /// </summary>
    public int ItemPerLine
    {
        get => m_item_per_line;
        set => m_item_per_line = value;
    }
    public int LineCount => (m_item_count + m_item_per_line - 1) / m_item_per_line;
    /// <summary>
    /// A struct, so the getter returns a copy: change the copy and assign it back. The assignment
    /// itself moves nothing; the next Refresh does.
    /// </summary>
    public PaddingStruct Padding
    {
        get => m_padding;
        set => m_padding = value;
    }
    public bool IsEnablePulledReload => m_is_enable_reload_pulled_top || m_is_enable_reload_pulled_bottom;

    /// <summary>Fills an object for an item; it last showed another one.</summary>
    public Action<int, GameObject>? OnUpdateItemAction
    {
        get => m_on_update_item_action;
        set
        {
            m_on_update_item_action = value;
            // Marks all slots as unfilled, so the next PlaceSlots calls the new action for each
            // visible item.
            ForgetShownItems();
        }
    }

    /// <summary>1 = top.</summary>
    public float ScrollPos
    {
        get => m_scroll_rect.OrNull()?.NormalizedPosition.Y ?? 1;
        set
        {
            if (m_scroll_rect.IsAlive())
                m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = value };
        }
    }

    /// <summary>
    /// Setting it runs the whole setup again and returns to the top; this also starts a list that
    /// had no template on its first frame.
    /// </summary>
    public RectTransform? ListItemOriginal
    {
        get => m_list_item_original;
        set
        {
            m_list_item_original = value;
            SetUp();
        }
    }

    /// <summary>Lines of different heights, such as headings between icons; none: all are as high as the template. Set it before the
    /// count.</summary>
    public Func<int, float>? HeightOfLine { get; set; }

    /// <summary>Where each line begins below the padding, and where the last one ends.</summary>
    private float[] m_line_tops = [0];
    private float m_least_height;

    private RectTransform Content => m_scroll_rect!.Content!;
    /// <summary>
    /// Enough lines for the view even if all were as low as the lowest, plus one that is partly
    /// scrolled out: a view of 500, lines of 120 and 2 per line give (5 + 1) * 2 = 12. Being whole
    /// lines, it lets a slot keep its column when its item changes.
    /// </summary>
    private int PoolSizeCap => m_item_per_line * ((int)MathF.Ceiling(m_scrollrect_size.Y / Math.Max(1, m_least_height)) + 1);

    /// <summary>All lines, in view or not.</summary>
    public float LinesHeight => m_padding.top + m_padding.bottom + m_line_tops[^1] + m_spacing.Y;
    private float ContentHeight => Math.Max(m_scrollrect_size.Y, LinesHeight);

    /// <summary>
    /// Y runs downwards into the negative. With pivot 0.5, height 50, line top 60, spacing 10 and
    /// top padding 5 the result is -25 - 60 - 10 - 5 = -100. The Min covers adopted children that
    /// outnumber the items.
    /// </summary>
    private float ItemY(int item) =>
        m_offset_from_pivot.Y * HeightOf(item / m_item_per_line)
        - m_line_tops[Math.Min(item / m_item_per_line, m_line_tops.Length - 1)]
        - m_spacing.Y
        - m_padding.top;

    private float HeightOf(int line) => HeightOfLine?.Invoke(line) ?? m_list_item_size.Y;

    /// <summary>
    /// One gap stands before each column: with 3 per line, item 4 is in column 1 and lies one width
    /// and two gaps from the padding.
    /// </summary>
    private float ItemX(int item) =>
        m_padding.left + m_offset_from_pivot.X + item % m_item_per_line * m_list_item_size.X + (item % m_item_per_line + 1) * m_spacing.X;

    protected override void OnFirstFrame() => SetUp();

    protected override void OnDestroyed() => m_is_destroyed = true;

    /// <summary>Items may have come while it was hidden.</summary>
    protected override void OnEnabled()
    {
        if (m_is_setup_end)
            Relayout();
    }

    /// <summary>
    /// Gives up without a scroll view, content or living template; m_is_setup_end then stays as it
    /// was, and on a first try the list remains idle.
    /// </summary>
    private void SetUp()
    {
        m_scroll_rect = GetComponent<ScrollView>();
        if (m_scroll_rect is not { Content: { } content } || !m_list_item_original.IsAlive() || m_is_destroyed)
            return;
        // Scrolling is locked until CreateItems has made every slot.
        m_scroll_rect.IsVertical = false;
        App.Current.Interface.LayoutNow(); // an item may have its width from the template's layout
        PrepareContent(content);
        MeasureItem(m_list_item_original, content);
        m_scrollrect_size = RectTransform!.Rect.Size;
        MeasureLines();

        // Children already in the content become the first slots. This must follow MeasureItem,
        // which hides the template: otherwise a template lying in the content would be adopted as
        // an item.
        RectTransform[] adopted =
        [
            .. content.Children.OfType<RectTransform>().Where(c => c.GameObject.ActiveInHierarchy && !c.IsDestroyed),
        ];
        // With 30 items, a cap of 12 and 3 adopted children the pool has 12 slots, 9 of them still
        // null.
        int pool = Math.Max(Math.Min(m_item_count, PoolSizeCap), adopted.Length);
        m_list_items = [.. adopted, .. Enumerable.Repeat<RectTransform?>(null, pool - adopted.Length)];
        ForgetShownItems();
        UpdateContentSize();
        ScrollPos = 1;
        for (int k = 0; k < adopted.Length; k++)
        {
            SetY(adopted[k], ItemY(k));
            m_on_update_item_action?.Invoke(k, adopted[k].GameObject);
            // Noted so that CreateItems doesn't fill the adopted slots a second time.
            m_prev_called_func_index[k] = k;
        }
        // Set before all slots exist: PlaceSlots skips those that are still null.
        m_is_setup_end = true;
        StartRoutine(CreateItems(0));
    }

    /// <summary>The list places its items itself; a layout of the template's would undo that.</summary>
    private static void PrepareContent(RectTransform content)
    {
        if (content.GetComponent<LayoutGroup>() is { } group)
            group.Enabled = false;
        if (content.GetComponent<SizeFitter>() is { } fitter)
            fitter.Enabled = false;
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (
            new Vector2(content.AnchorMin.X, 1),
            new Vector2(content.AnchorMax.X, 1),
            new Vector2(0, 1)
        );
    }

    /// <summary>A row that comes from elsewhere has the width of that place: here it spans the list.</summary>
    private void MeasureItem(RectTransform original, RectTransform content)
    {
        App.Current.Interface.LayoutNow();
        m_list_item_size = original.Rect.Size;
        m_spans_width = m_item_per_line == 1 && !original.IsChildOf(content) && content.Rect.Width > 0;
        // One gap is left on either side: a content of 400 with left padding 10 and spacing 5
        // gives 380.
        if (m_spans_width)
            m_list_item_size.X = content.Rect.Width - m_padding.left - 2 * m_spacing.X;
        // X is a length, but Y only a share of the height, because ItemY multiplies it by the
        // height of each line.
        m_offset_from_pivot = new Vector2(m_list_item_size.X * original.Pivot.X, -(1 - original.Pivot.Y));
        original.GameObject.SetActive(false);
    }

    private void MeasureLines()
    {
        m_line_tops = new float[LineCount + 1];
        // Starts at the largest value so that the first line's height replaces it; without lines
        // the template's height stands in.
        m_least_height = HeightOfLine is null || LineCount == 0 ? m_list_item_size.Y : float.MaxValue;
        for (int line = 0; line < LineCount; line++)
        {
            m_line_tops[line + 1] = m_line_tops[line] + HeightOf(line) + m_spacing.Y;
            m_least_height = Math.Min(m_least_height, HeightOf(line));
        }
    }

    /// <summary>
    /// Needed at each change of item, as a slot may pass from a low line to a high one. With equal
    /// lines and no spanning, the clone keeps the template's size.
    /// </summary>
    private void FitHeight(RectTransform item, int index)
    {
        if (HeightOfLine is not null || m_spans_width)
            item.SetSize(new Vector2(m_list_item_size.X, HeightOf(index / m_item_per_line)));
    }

    private void ForgetShownItems()
    {
        m_prev_called_func_index.Clear();
        for (int i = 0; i < (m_list_items?.Count ?? 0); i++)
            m_prev_called_func_index.Add(null);
    }

    /// <summary>Makes missing slots, some each frame if there is a limit; the list can't be scrolled until all are there.</summary>
    private IEnumerator CreateItems(int first)
    {
        int pool = m_list_items!.Count;
        // The pool may shrink while this waits between frames, so its count is read again each
        // round; slots added meanwhile belong to the routine that Relayout starts.
        for (int i = first; i < Math.Min(pool, m_list_items.Count); i++)
        {
            RectTransform item = m_list_items[i].OrNull() ?? (m_list_items[i] = Instantiate(m_list_item_original!, Content));
            item.GameObject.SetActive(true);
            // Slot i first takes item i. If the list is scrolled elsewhere, PlaceSlots moves the
            // slot and fills it again.
            item.LocalPosition = new Vector3(ItemX(i), ItemY(i), item.LocalPosition.Z);
            FitHeight(item, i);
            if (m_prev_called_func_index[i] != i)
            {
                m_prev_called_func_index[i] = i;
                m_on_update_item_action?.Invoke(i, item.GameObject);
            }
            int limit = m_item_instantiate_limit_per_frame;
            // With a limit of 5 it waits after slots 4, 9, 14 and so on.
            if (limit > 0 && i % limit == limit - 1)
                yield return null;
        }
        if (m_scroll_rect.IsAlive())
            m_scroll_rect.IsVertical = true;
    }

    public void Refresh() => RefreshOnItemCountChanged();

    public void RefreshOnItemCountChanged()
    {
        // The pool must not be larger than the count, or slots would stand without an item: 12
        // slots and 5 items destroy the last 7. Growing is left to Relayout.
        if (m_list_items is not null && m_item_count < m_list_items.Count)
        {
            foreach (RectTransform? item in m_list_items.Skip(m_item_count))
                Destroy(item.OrNull()?.GameObject);
            m_list_items.RemoveRange(m_item_count, m_list_items.Count - m_item_count);
        }
        ForgetShownItems();
        Relayout();
    }

    protected override void OnRectChanged()
    {
        if (IsActiveAndEnabled && m_list_items is not null)
            Relayout();
    }

    /// <summary>
    /// Keeps what the slots show, so only slots whose item changes are filled again; callers that
    /// need everything refilled call ForgetShownItems first. It adds slots but removes none.
    /// </summary>
    private void Relayout()
    {
        if (!m_is_setup_end || m_is_destroyed)
            return;
        m_scrollrect_size = RectTransform!.Rect.Size;
        MeasureLines();
        m_list_items ??= [];
        int first = m_list_items.Count;
        while (m_list_items.Count < Math.Min(m_item_count, PoolSizeCap))
            m_list_items.Add(null);
        while (m_prev_called_func_index.Count < m_list_items.Count)
            m_prev_called_func_index.Add(null);
        UpdateContentSize();
        int missing = m_list_items.FindIndex(i => i == null); // also those that an earlier, hidden list left out
        if (missing >= 0)
            first = Math.Min(first, missing);
        // A hidden list only notes its missing slots as null; OnEnabled comes back here to make
        // them.
        if (GameObject.ActiveInHierarchy && first < m_list_items.Count)
        {
            m_scroll_rect!.IsVertical = false;
            StartRoutine(CreateItems(first));
        }
        else if (missing < 0)
            m_scroll_rect!.IsVertical = true;
        if (m_item_count > 0)
            PlaceSlots(ScrollPos);
    }

    private void UpdateContentSize()
    {
        RectTransform content = Content;
        // SizeDelta is relative to the anchors, so the difference is added instead of the height
        // being set: a content of 300 that needs 450 grows by 150.
        content.SizeDelta = content.SizeDelta with { Y = content.SizeDelta.Y + ContentHeight - content.Rect.Height };
        if (m_is_high_as_lines)
            AskForHeight();
    }

    private void AskForHeight()
    {
        LayoutElement element = GetComponent<LayoutElement>() ?? AddComponent<LayoutElement>();
        // Ends the circle in which a new height changes the rect, OnRectChanged calls Relayout,
        // and that asks for the height again.
        if (element.Preferred.Y == LinesHeight)
            return;
        element.Minimum.Y = 0;
        // Takes LinesHeight, not ContentHeight: the latter is never below the view's height, so
        // the list could not become lower again. The minimum of 0 lets a smaller window squeeze
        // it.
        element.Preferred.Y = LinesHeight;
        element.MarkForLayout();
    }

    /// <summary>
    /// PlaceSlots calls this every frame for each slot, so a place that hasn't changed is not
    /// written again.
    /// </summary>
    private static void SetY(RectTransform item, float y)
    {
        Vector3 place = item.LocalPosition;
        if (place.Y != y)
            item.LocalPosition = place with { Y = y };
    }
}
