namespace Tavrin.Client.Ui;

public sealed partial class ReuseScrollList
{
    protected override void OnLateUpdate()
    {
        if (!m_is_setup_end)
            return;
        float position = ScrollPos;
        PlaceSlots(position);
        if (IsEnablePulledReload)
            CheckPull(position);
    }

    /// <summary>Every slot stands where its item belongs; whose item has changed is filled again.</summary>
    private void PlaceSlots(float position)
    {
        if (m_list_items is not { Count: > 0 } pool || m_item_count == 0)
            return;
        float scrolled = Math.Clamp(1 - position, 0, 1) * Math.Max(0, ContentHeight - m_scrollrect_size.Y);
        int first = FirstLine(scrolled) * m_item_per_line;
        for (int i = 0; i < pool.Count; i++)
        {
            int item = first + i;
            if (item >= m_item_count)
                item -= pool.Count;
            if (item < 0)
                continue;
            int slot = item % pool.Count;
            if (pool[slot] is not { IsDestroyed: false } node)
                continue;
            SetY(node, ItemY(item));
            if (m_prev_called_func_index[slot] == item)
                continue;
            m_prev_called_func_index[slot] = item;
            FitHeight(node, item);
            m_on_update_item_action?.Invoke(item, node.GameObject);
        }
    }

    /// <summary>The first line whose lower edge hasn't left the view yet.</summary>
    private int FirstLine(float scrolled)
    {
        int found = Array.BinarySearch(m_line_tops, scrolled - m_padding.top);
        return Math.Clamp(found < 0 ? ~found - 1 : found, 0, Math.Max(0, LineCount - 1));
    }

    /// <summary>So many items have come above those that were there: what is seen stays where it is.</summary>
    public void StayBelow(int added)
    {
        if (!m_is_setup_end || added <= 0 || added >= m_item_count)
            return;
        m_scroll_rect!.StayBelow(m_line_tops[added / m_item_per_line]);
        PlaceSlots(ScrollPos);
    }

    /// <summary>Scrolls just as far as an item needs to be wholly in view.</summary>
    public void BringIntoView(int index)
    {
        float way = ContentHeight - m_scrollrect_size.Y;
        if (!m_is_setup_end || way <= 0 || (uint)index >= m_item_count)
            return;
        int line = index / m_item_per_line;
        float top = m_padding.top + m_line_tops[line],
            bottom = top + HeightOf(line) + 2 * m_spacing.Y,
            scrolled = (1 - ScrollPos) * way;
        ScrollPos = 1 - Math.Clamp(Math.Min(top, Math.Max(scrolled, bottom - m_scrollrect_size.Y)), 0, way) / way;
    }

    /// <summary>Scrolls until an item is the uppermost, or to the end.</summary>
    public void BringToTop(int index)
    {
        float way = ContentHeight - m_scrollrect_size.Y;
        if (m_is_setup_end && way > 0 && index >= 0)
            ScrollPos = index < m_item_count ? 1 - Math.Min((m_padding.top + m_line_tops[index / m_item_per_line]) / way, 1) : 0;
    }

    /// <summary>0 = out of sight, 1 = wholly in the view.</summary>
    public float GetItemVisibilityRate(int index)
    {
        if (!m_is_setup_end)
            return 0;
        int line = index / m_item_per_line;
        float height = HeightOf(line),
            top = m_padding.top + m_line_tops[line],
            bottom = top + height;
        float view_top = (m_padding.top + m_padding.bottom + m_line_tops[^1] - m_spacing.Y - m_scrollrect_size.Y) * (1 - ScrollPos);
        float view_bottom = view_top + m_scrollrect_size.Y;
        if (bottom < view_top || view_bottom < top)
            return 0;
        if (top < view_top)
            return 1 - (view_top - top) / height;
        return bottom > view_bottom ? 1 - (bottom - view_bottom) / height : 1;
    }

    public bool IsItemVisible(int index) => GetItemVisibilityRate(index) >= VISIBLE_THRESHOLD;

    /// <summary>A release beyond the end by more than an item asks for new content.</summary>
    private void CheckPull(float position)
    {
        if (!m_is_touched && !(m_is_touched = CommonInput.IsPush(0)))
            return;
        if (!CommonInput.IsPull(0))
            return;
        m_is_touched = false;
        float over = m_list_item_size.Y * LineCount - m_scrollrect_size.Y;
        // A list that is shorter than its view has no way to scroll: there the pull counts in views.
        float threshold = m_list_item_size.Y / (over > 0 ? over : m_scrollrect_size.Y);
        if (m_is_enable_reload_pulled_bottom && position < -threshold)
            m_on_reload_pulled_bottom.Invoke();
        if (m_is_enable_reload_pulled_top && position > 1 + threshold)
            m_on_reload_pulled_top.Invoke();
    }
}
