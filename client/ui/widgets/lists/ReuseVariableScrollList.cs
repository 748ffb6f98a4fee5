/*
 * Shows a long column with only about as many objects as the view needs, used as a ring: while
 * scrolling, an object that leaves one end is filled again for an item entering at the other.
 * OnFirstFrame builds the pool, CreateItems makes its missing objects over several frames, and
 * OnScrolled moves the window of items through ShowItems and Fill. The calls that change the list
 * update m_items_info and end in Refresh, whose Relayout keeps the reading place. A normalized
 * position of 1 is the top, 0 the end.
 */
using System.Collections;
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A recycling list of items of different heights in one column, such as chat posts. The owner gives the heights.</summary>
[Order(800)]
public sealed class ReuseVariableScrollList : Component
{
    [SceneData]
    private RectTransform m_list_item_original = null!;

    [SceneData]
    private int m_item_instantiate_limit_per_frame;
    private readonly ItemsInfo m_items_info = new();
    private ScrollView m_scroll_rect = null!;
    private List<RectTransform?>? m_list_items;
    private Vector2 m_prev_normalized_scroll_pos;
    private bool m_is_setup_end;

    /// <summary>From this item on there is an object for each, as far as they go: item n has the slot n mod their number.</summary>
    private int m_first;

    /// <summary>Fills an object for an item.</summary>
    public Action<int, GameObject>? OnUpdateItemAction { get; set; }
    public float ScrollLengthFromEnd => m_items_info.GetScrollLengthFromEnd(m_prev_normalized_scroll_pos.Y);
    private RectTransform Content => m_scroll_rect.Content!;

    public void SetItemList(IEnumerable<float> heights)
    {
        m_items_info.BeforeTotalHeight = 0;
        m_items_info.SetItems(heights);
        Refresh();
    }

    public void AddItemList(IEnumerable<float> heights)
    {
        // Kept before the change, since Relayout needs the old total to turn the scroll position
        // into a length.
        m_items_info.BeforeTotalHeight = m_items_info.TotalHight;
        m_items_info.AddItems(heights);
        Refresh();
    }

    public void RemoveItemList(int index, int count)
    {
        m_items_info.BeforeTotalHeight = m_items_info.TotalHight;
        m_items_info.RemoveItems(index, count);
        Refresh();
    }

    public void SetItemInViewPosition(int index)
    {
        // The cast turns a negative index into a huge one, so this one test rejects both ends.
        if ((uint)index < m_items_info.ItemCount)
            MoveTo(m_items_info.GetScrollNormalizedY_FromItem(index));
    }

    /// <summary>Lends a copy of the template, to measure what an item will need.</summary>
    public void CreateTemporaryPlate(Action<RectTransform> measure)
    {
        RectTransform plate = Instantiate(m_list_item_original, Transform);
        plate.GameObject.SetActive(true);
        Guard.Run(() => measure(plate), "measuring an item");
        Destroy(plate.GameObject);
    }

    protected override void OnFirstFrame()
    {
        m_scroll_rect = GetComponent<ScrollView>()!;
        m_scroll_rect.IsVertical = false;
        App.Current.Interface.LayoutNow(); // the template has its width from here
        if (Content.GetComponent<LayoutGroup>() is { } group)
            group.Enabled = false;
        if (Content.GetComponent<SizeFitter>() is { } fitter)
            fitter.Enabled = false;
        m_items_info.ViewHight = RectTransform!.Rect.Height;
        m_prev_normalized_scroll_pos = m_scroll_rect.NormalizedPosition;
        // The size is read first because moving the anchors can change it, and SetSize restores
        // it. With anchors and pivot at the top left, Fill can place an item by its distance from
        // the top.
        Vector2 size = m_list_item_original.Rect.Size;
        m_list_item_original.AnchorMin = m_list_item_original.AnchorMax = m_list_item_original.Pivot = new Vector2(0, 1);
        m_list_item_original.SetSize(size);
        m_list_item_original.GameObject.SetActive(false);

        // The template is off by now, so it is not adopted even if it lies in the content. With a
        // ViewItemCount of 6, 20 items and 2 adopted, the pool is max(min(7, 20), 2) = 7, five of
        // them null.
        RectTransform[] adopted = [.. Content.Children.OfType<RectTransform>().Where(c => c.GameObject.ActiveInHierarchy)];
        int pool = Math.Max(Math.Min(m_items_info.ViewItemCount + 1, m_items_info.ItemCount), adopted.Length);
        m_list_items = [.. adopted, .. Enumerable.Repeat<RectTransform?>(null, pool - adopted.Length)];
        UpdateContentSize();
        MoveTo(1);
        ShowItems(1, all: true);
        m_is_setup_end = true;
        StartRoutine(CreateItems(0));
        m_scroll_rect.Changed.AddListener(OnScrolled);
    }

    private IEnumerator CreateItems(int first)
    {
        int limit = m_item_instantiate_limit_per_frame;
        // The count is read anew at each step, as Refresh can change the list while the routine is
        // paused.
        for (int i = first; i < m_list_items!.Count; i++)
        {
            RectTransform item = m_list_items[i].OrNull() ?? (m_list_items[i] = Instantiate(m_list_item_original, Content));
            item.GameObject.SetActive(true);
            int pool = m_list_items.Count;
            // Finds the item of the window that belongs to slot i. With a pool of 5 and m_first 7,
            // slot 0 gets 7 + (0 + 5 - 2) % 5 = 10, and slot 2 gets 7.
            Fill(m_first + (i + pool - m_first % pool) % pool);
            // A limit of 3 pauses after slots 2, 5 and 8; zero or less makes them without a pause.
            if (limit > 0 && i % limit == limit - 1)
                yield return null;
        }
        m_scroll_rect.IsVertical = true;
    }

    /// <summary>Slots that aren't made yet are passed over.</summary>
    private void Fill(int item)
    {
        if (item >= m_items_info.ItemCount || m_list_items![item % m_list_items.Count].OrNull() is not { } node)
            return;
        node.LocalPosition = node.LocalPosition with { Y = -m_items_info.GetItemPosY(item) };
        OnUpdateItemAction?.Invoke(item, node.GameObject);
    }

    /// <param name="all">Also those that stood there before.</param>
    private void ShowItems(float position, bool all)
    {
        int pool = m_list_items!.Count,
            before = m_first;
        // The upper bound keeps the window inside the list: 20 items and a pool of 7 give at most
        // 13. When m_first goes from 7 to 9 with a pool of 5, only 12 and 13 are filled, in the
        // slots that 7 and 8 left.
        m_first = Math.Clamp(m_items_info.SearchItemIndex(Math.Clamp(position, 0, 1)), 0, Math.Max(0, m_items_info.ItemCount - pool));
        for (int item = m_first; item < m_first + pool; item++)
            if (all || item < before || item >= before + pool)
                Fill(item);
    }

    public void Refresh()
    {
        // Dropping slots changes the divisor that maps items to slots, which is why Relayout must
        // fill all of them again.
        if (m_list_items is not null && m_items_info.ItemCount < m_list_items.Count)
        {
            foreach (RectTransform? item in m_list_items.Skip(m_items_info.ItemCount))
                Destroy(item.OrNull()?.GameObject);
            m_list_items.RemoveRange(m_items_info.ItemCount, m_list_items.Count - m_items_info.ItemCount);
        }
        Relayout();
    }

    protected override void OnRectChanged()
    {
        if (m_list_items is null)
            return;
        bool is_at_end = m_is_setup_end && ScrollLengthFromEnd < 1;
        Relayout();
        if (is_at_end && m_prev_normalized_scroll_pos.Y > 0 && m_items_info.TotalHight > m_items_info.ViewHight)
            MoveTo(0); // who reads the newest still does in a smaller window
    }

    /// <summary>What is added at the end leaves the view where it is.</summary>
    private void Relayout()
    {
        if (!m_is_setup_end)
            return;
        ItemsInfo info = m_items_info;
        info.ViewHight = RectTransform!.Rect.Height;
        // The place is held as a length from the top, which stays valid when items are added
        // below. If 200 was removed, a length of 300 becomes 100; with a total of 1000 and a view
        // of 400 the position is 1 - 100 / 600 = 0.83.
        float total = info.TotalHight,
            length = info.GetScrollLength(Math.Clamp(m_scroll_rect.NormalizedPosition.Y, 0, 1), before: true);
        if (total < info.BeforeTotalHeight)
            length = Math.Max(0, length - (info.BeforeTotalHeight - total));
        float position = total > info.ViewHight ? Math.Clamp(1 - length / (total - info.ViewHight), 0, 1) : 1;
        int pool = m_list_items!.Count;
        m_scroll_rect.IsVertical = false;
        while (m_list_items.Count < Math.Min(info.ViewItemCount + 1, info.ItemCount))
            m_list_items.Add(null);
        UpdateContentSize();
        MoveTo(position);
        m_prev_normalized_scroll_pos = m_scroll_rect.NormalizedPosition;
        ShowItems(position, all: true);
        // ShowItems has filled the objects that exist, so only the slots added above are left to
        // make. The routine also turns scrolling on again at its end.
        if (GameObject.ActiveInHierarchy)
            StartRoutine(CreateItems(pool));
        // Lets a later change of size alone find no difference in height.
        info.BeforeTotalHeight = total;
    }

    private void OnScrolled(Vector2 position)
    {
        m_prev_normalized_scroll_pos = position;
        ShowItems(position.Y, all: false);
    }

    /// <summary>
    /// The height changes by as much as SizeDelta whatever the anchors are, so the difference is
    /// added: delta -100 at height 500, wanted 800, gives 200.
    /// </summary>
    private void UpdateContentSize() =>
        Content.SizeDelta = Content.SizeDelta with
        {
            Y = Content.SizeDelta.Y + Math.Max(m_items_info.ViewHight, m_items_info.TotalHight) - Content.Rect.Height,
        };

    private void MoveTo(float y) => m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = y };
}
