/*
 * Does the arithmetic of a scrolling list without touching any view. Each item stores its height
 * and the sum of the heights before it, so the total comes from the last item and an index can be
 * found by halving. Normalized positions run from 1 at the top to 0 at the end. Changing the items
 * or the view's height also updates ViewItemCount.
 */
namespace Tavrin.Client.Ui;

/// <summary>Heights and places of the items of a list with items of different heights.</summary>
public sealed class ItemsInfo
{
    public record struct ItemRect(float Height, float PosY);

    private readonly List<ItemRect> m_items = [];
    private readonly Queue<float> m_vc_calc_h_qu = new();
    private float m_view_hight,
        m_vc_calc_h_ttl;

    /// <summary>Total height before the last change of the items.</summary>
    public float BeforeTotalHeight { get; set; }

    /// <summary>The most items that can meet in the view.</summary>
    public int ViewItemCount { get; private set; }
    public int ItemCount => m_items.Count;
    public float TotalHight => m_items.Count == 0 ? 0 : m_items[^1].PosY + m_items[^1].Height;
    public float ViewHight
    {
        get => m_view_hight;
        set
        {
            m_view_hight = value;
            RecalcViewItemCount();
        }
    }

    public float GetItemPosY(int index) => (uint)index < m_items.Count ? m_items[index].PosY : 0;

    public void SetItems(IEnumerable<float> heights)
    {
        m_items.Clear();
        m_vc_calc_h_qu.Clear();
        m_vc_calc_h_ttl = 0;
        AddItems(heights);
    }

    public void AddItems(IEnumerable<float> heights)
    {
        float total = TotalHight;
        foreach (float height in heights)
        {
            m_items.Add(new ItemRect(height, total));
            total += height;
            CheckViewItemCount(height);
        }
    }

    /// <summary>A negative count removes the items before the index.</summary>
    public void RemoveItems(int index, int count)
    {
        int first = count < 0 ? index + count : index,
            length = Math.Abs(count);
        if ((uint)first >= m_items.Count || first + length > m_items.Count)
            return;
        float top = m_items[first].PosY;
        m_items.RemoveRange(first, length);
        // Only items after the gap move; each takes the place where the one before it now ends.
        for (int i = first; i < m_items.Count; i++)
        {
            m_items[i] = m_items[i] with { PosY = top };
            top += m_items[i].Height;
        }
        RecalcViewItemCount();
    }

    /// <summary>From the content's top to the view's.</summary>
    public float GetScrollLength(float normalized_y, bool before = false)
    {
        float total = before ? BeforeTotalHeight : TotalHight;
        return total < m_view_hight ? 0 : (total - m_view_hight) * Math.Clamp(1 - normalized_y, 0, 1);
    }

    /// <summary>From the view's bottom to the content's end.</summary>
    public float GetScrollLengthFromEnd(float normalized_y) =>
        TotalHight < m_view_hight ? 0 : TotalHight - m_view_hight - GetScrollLength(normalized_y);

    /// <summary>The position that puts an item at the top of the view, as far as the end allows.</summary>
    public float GetScrollNormalizedY_FromItem(int index)
    {
        if (TotalHight <= m_view_hight)
            return 0;
        // With a total of 500 and a view of 100, an item at 100 gives 1 - 100 / 400 = 0.75; one at
        // 450 lies beyond the last scroll position and gives 0.
        float share = GetItemPosY(index) / (TotalHight - m_view_hight);
        return share < 1 ? 1 - share : 0;
    }

    /// <summary>
    /// Finds the item at the view's upper edge. An item owns its top but not its bottom: with
    /// heights 40, 60 and 50, length 40 gives item 1. A length past all items gives ItemCount,
    /// which is no valid index, and an empty list gives 0.
    /// </summary>
    public int SearchItemIndex(float normalized_y)
    {
        float length = GetScrollLength(normalized_y);
        int low = 0,
            high = m_items.Count;
        while (low < high)
        {
            int middle = low + (high - low - 1) / 2;
            if (length < m_items[middle].PosY)
                high = middle;
            else if (length >= m_items[middle].PosY + m_items[middle].Height)
                low = middle + 1;
            else
                return middle;
        }
        return length > 0 ? m_items.Count : 0;
    }

    /// <summary>
    /// Slides a window over the heights. The count is taken before the oldest are dropped, so items
    /// cut off at both edges are included: in a view of 100, items of 40 fill the window up to 120
    /// and give 3.
    /// </summary>
    private void CheckViewItemCount(float height)
    {
        m_vc_calc_h_ttl += height;
        m_vc_calc_h_qu.Enqueue(height);
        ViewItemCount = Math.Max(ViewItemCount, m_vc_calc_h_qu.Count);
        while (m_vc_calc_h_ttl > m_view_hight && m_vc_calc_h_qu.TryDequeue(out float oldest))
            m_vc_calc_h_ttl -= oldest;
    }

    private void RecalcViewItemCount()
    {
        m_vc_calc_h_qu.Clear();
        m_vc_calc_h_ttl = 0;
        ViewItemCount = 0;
        foreach (ItemRect item in m_items)
            CheckViewItemCount(item.Height);
    }
}
