/*
 * Turns the size wishes of interface elements into positions and sizes. Mark queues an element,
 * and Run takes the queue and calls Update for each live one. Update asks Measure for wishes,
 * which come from the children upward and are kept in each node's LayoutState, then lets Arrange
 * hand out real sizes from the parent downward. Axis 0 is width and axis 1 is height; width must
 * be arranged first, because a label's height is worked out from the width its rectangle has by
 * then. The lists of children and wishes are shared by nested calls and used like stacks, so each
 * user removes what it added.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>
/// Lays out what was marked: first all widths from the top down, then all heights, since texts wrap.
/// From a marked element it goes up only as far as wishes change.
/// </summary>
internal sealed class LayoutPass
{
    /// <summary>
    /// Run swaps these two, so a Mark that comes during a round lands in the other list and waits
    /// for the next round instead of changing the list being walked.
    /// </summary>
    private List<RectTransform> m_marked = [],
        m_running = [];
    /// <summary>
    /// Used as a stack by Collect. A nested Measure adds its own children behind the caller's and
    /// removes them before it returns, so the caller's indices from its first entry on stay valid.
    /// </summary>
    private readonly List<RectTransform> m_line = [];
    /// <summary>
    /// Wishes of the children that ArrangeAlong is placing, in the same order as their entries in
    /// m_line.
    /// </summary>
    private readonly List<Wish> m_wishes = [];

    /// <summary>Size changes that the pass makes itself mark nothing.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>
    /// The cached wishes are dropped even if the node is already queued, since it may have been
    /// measured again after the earlier mark. The flag keeps it from being queued twice.
    /// </summary>
    public void Mark(RectTransform node)
    {
        LayoutState state = node.Layout;
        state.HasWidth = state.HasHeight = false;
        state.IsDirty = true;
        if (state.IsMarked)
            return;
        state.IsMarked = true;
        m_marked.Add(node);
    }

    public void Run()
    {
        // A round can cause new marks, so it repeats, but at most 8 times; elements that keep
        // marking each other then stay queued for the next call instead of hanging this one.
        for (int round = 0; m_marked.Count > 0 && round < 8; round++)
        {
            (m_marked, m_running) = (m_running, m_marked);
            IsRunning = true;
            try
            {
                foreach (RectTransform node in m_running)
                {
                    // Cleared before Update, so that a mark made during the update queues the node
                    // again. It is cleared for destroyed and inactive nodes too; otherwise a node
                    // that is switched on later could not be queued any more.
                    node.Layout.IsMarked = false;
                    if (!node.IsDestroyed && node.GameObject.ActiveInHierarchy)
                        Update(node);
                }
            }
            finally
            {
                IsRunning = false;
                m_running.Clear();
            }
        }
    }

    /// <summary>One part now, whatever is marked elsewhere.</summary>
    public void Run(RectTransform part)
    {
        // This can be called in the middle of a pass, so the flag goes back to what it was instead
        // of to false.
        bool outer = IsRunning;
        IsRunning = true;
        try
        {
            Update(part);
        }
        finally
        {
            IsRunning = outer;
        }
    }

    /// <summary>
    /// The first loop climbs to the node from which to arrange, the second arranges widths and
    /// climbs further if that changed a height, and the last step arranges heights below the node
    /// that was reached.
    /// </summary>
    private void Update(RectTransform node)
    {
        while (true)
        {
            LayoutState state = node.Layout;
            // A marked node has lost its cached wishes, so it counts as not known and the climb
            // goes to its parent at least once. From there it ends at the first node whose wishes
            // were known and come out the same.
            bool known = state.HasWidth && state.HasHeight;
            Wish width = state.Width;
            Wish height = state.Height;
            state.IsDirty = true;
            state.HasWidth = state.HasHeight = false;
            // The single & is needed: both axes must be measured, so that both wishes are cached
            // again even when the width already differs.
            bool same = Measure(node, 0) == width & Measure(node, 1) == height;
            if (Above(node) is not { } parent || known && same)
                break;
            node = parent;
        }
        while (true)
        {
            Wish height = node.Layout.Height;
            Arrange(node, 0);
            // Narrower widths can wrap text: if a label goes from one line to two, the wish of
            // this node grows and its parent has to share out its room anew. Without a change in
            // width the cached height comes back and the loop ends.
            if (Measure(node, 1) == height || Above(node) is not { } parent)
                break;
            node = parent;
            node.Layout.IsDirty = true;
            node.Layout.HasHeight = false;
        }
        Arrange(node, 1);
    }

    /// <summary>
    /// A Canvas ends the climb, so a change inside it is not carried to what stands above it.
    /// </summary>
    private static RectTransform? Above(RectTransform node) =>
        node.Parent is RectTransform parent && node.GameObject.GetComponent<Canvas>() is null ? parent : null;

    /// <summary>
    /// Gives the cached wish or works it out from the first source that applies: the element's own
    /// Preferred, the content of a scroll view, a layout group, a label, a picture's sprite, and
    /// last the anchored children. Limits, flexible share and scale of the LayoutElement are put on
    /// top.
    /// </summary>
    public Wish Measure(RectTransform node, int axis)
    {
        LayoutState state = node.Layout;
        if (state.Knows(axis))
            return state[axis];
        LayoutElement? element = null;
        LayoutGroup? group = null;
        Graphic? graphic = null;
        ScrollView? scroll = null;
        foreach (Component component in node.GameObject.ComponentList)
        {
            if (component.IsDestroyed || !component.Enabled)
                continue;
            switch (component)
            {
                case LayoutElement e:
                    element = e;
                    break;
                case LayoutGroup g:
                    group = g;
                    break;
                // A Label wins over an Image on the same object, whichever comes first: it
                // replaces an Image found earlier, and nothing replaces it.
                case Label or Image when graphic is not Label:
                    graphic = (Graphic)component;
                    break;
                case ScrollView s:
                    scroll = s;
                    break;
            }
        }
        // A Preferred of 0 is a real wish for no room; a negative one leaves the size to the
        // content.
        float own = element is null ? -1 : Axis(element.Preferred, axis);
        // The content of a scroll view may be longer than the view, so its minimum becomes 0 and
        // the view can be squeezed.
        Wish wish =
            own >= 0 ? new Wish(own, own, 0)
            : scroll is not null && scroll.Content.OrNull() is { } content ? Measure(content, axis) with { Minimum = 0 }
            : group is not null ? OfGroup(node, group, axis)
            : graphic is Label label ? OfLabel(node, label, axis)
            : graphic is Image { Sprite: { } sprite, IsSurface: false } && node.ChildCount == 0
                ? new Wish(Axis(sprite.Size, axis), Axis(sprite.Size, axis), 0)
            : OfChildren(node, axis);
        if (element is not null)
        {
            float minimum = Axis(element.Minimum, axis),
                maximum = Axis(element.Maximum, axis),
                flexible = Axis(element.Flexible, axis);
            if (flexible > 0 && own < 0)
                wish = wish with { Minimum = Math.Min(wish.Minimum, wish.Preferred) };
            // The order matters: the maximum comes last and wins. With a minimum of 100 and a
            // maximum of 80, both Minimum and Preferred end at 80.
            if (minimum >= 0)
                wish = wish with { Minimum = minimum, Preferred = Math.Max(minimum, wish.Preferred) };
            if (maximum >= 0)
                wish = wish with { Preferred = Math.Min(maximum, wish.Preferred), Minimum = Math.Min(maximum, wish.Minimum) };
            if (flexible >= 0)
                wish = wish with { Flexible = flexible };
            // From here on the wish is in the parent's units: 100 at scale 0.5 asks for 50. Place
            // and the fitter code in Arrange divide by the scale again to get the size of the
            // rectangle itself.
            if (element.Scale != 1)
                wish = wish with { Minimum = wish.Minimum * element.Scale, Preferred = wish.Preferred * element.Scale };
        }
        return state[axis] = wish;
    }

    private static Wish OfLabel(RectTransform node, Label label, int axis)
    {
        if (axis == 1)
        {
            float height = label.HeightFor(node.Rect.Width);
            return new Wish(height, height, 0);
        }
        float around = label.Padding.Y + label.Padding.W,
            width = MathF.Ceiling(label.PreferredSize.X);
        // A label of one line can shrink with its type: 200 wide with a SmallestScale of 0.5 has a
        // minimum of 100 plus padding. Other labels can wrap, so just the padding is their
        // minimum. The cap of 0.999 keeps the minimum a little under the wish, 199.8 for 200, even
        // at scale 1.
        return new Wish(around + (label.MaxLines == 1 ? width * Math.Min(label.SmallestScale, 0.999f) : 0), around + width, 0);
    }

    private Wish OfGroup(RectTransform node, LayoutGroup group, int axis)
    {
        int first = Collect(node),
            count = m_line.Count - first;
        float padding = group.PaddingBoth(axis),
            minimum = 0,
            preferred = 0;
        if (group is GridLayout grid)
        {
            (int columns, float width) = Cells(grid, node, count);
            // With fixed cells the children need not be measured. 7 children in 3 columns make (7
            // + 2) / 3 = 3 rows; at a cell height of 100 and a spacing of 10 that is 320.
            if (grid.CellSize.X > 0)
                preferred =
                    axis == 0
                        ? columns * grid.CellSize.X + Math.Max(0, columns - 1) * grid.Spacing.X
                        : Rows() * grid.CellSize.Y + Math.Max(0, Rows() - 1) * grid.Spacing.Y;
            else if (axis == 0)
            {
                for (int i = 0; i < count; i++)
                    preferred = Math.Max(preferred, Measure(m_line[first + i], 0).Preferred);
                preferred = preferred * columns + (columns - 1) * grid.Spacing.X;
            }
            else
                for (int row = 0; row < Rows(); row++)
                    preferred += RowHeight(first, count, row, columns) + (row > 0 ? grid.Spacing.Y : 0);
            minimum = axis == 0 ? 0 : preferred;
            int Rows() => columns == 0 ? 0 : (count + columns - 1) / columns;
        }
        else
        {
            // True for a row's width and a column's height, where wishes add up. In the other
            // direction the largest child decides.
            bool along = group is RowLayout == (axis == 0);
            for (int i = 0; i < count; i++)
            {
                Wish w = Measure(m_line[first + i], axis);
                if (along)
                {
                    minimum += w.Minimum;
                    preferred += w.Preferred;
                }
                else
                {
                    minimum = Math.Max(minimum, w.Minimum);
                    preferred = Math.Max(preferred, w.Preferred);
                }
            }
            if (along && count > 1)
            {
                float gaps = (count - 1) * Axis(group.Spacing, axis);
                minimum += gaps;
                preferred += gaps;
            }
        }
        m_line.RemoveRange(first, count);
        // The children's flexible shares are not passed up; a group is flexible in its parent only
        // through its own LayoutElement.
        return new Wish(minimum + padding, preferred + padding, 0);
    }

    /// <summary>Room that covers the children of a plain rectangle, each where its anchors put it.</summary>
    private Wish OfChildren(RectTransform node, int axis)
    {
        float preferred = 0;
        for (int i = 0; i < node.ChildCount; i++)
        {
            if (node.GetChild(i) is not RectTransform child || !Counts(child) || IsOutside(child))
                continue;
            float low = Axis(child.AnchorMin, axis),
                high = Axis(child.AnchorMax, axis),
                delta = Axis(child.SizeDelta, axis);
            // A stretched child is (high - low) of the parent plus delta, solved here for the
            // parent: anchors 0 to 0.5, a delta of -20 and a wish of 80 need (80 + 20) / 0.5 =
            // 200. An unstretched child needs its size, plus its distance from the edge if it is
            // anchored to one.
            float size =
                high > low
                    ? (Measure(child, axis).Preferred - delta) / (high - low)
                    : (Fits(child, axis) ? Measure(child, axis).Preferred : delta)
                        + (low is 0 or 1 ? Math.Abs(EdgeDistance(child, axis, low)) : 0);
            preferred = Math.Max(preferred, size);
        }
        return new Wish(preferred, preferred, 0);
    }

    private static float EdgeDistance(RectTransform child, int axis, float anchor) =>
        anchor == 0 ? Axis(child.OffsetMin, axis) : Axis(child.OffsetMax, axis);

    /// <summary>
    /// Places the children on one axis, then goes down into those that need it. A disabled group is
    /// treated as none, so the children stay where their anchors put them.
    /// </summary>
    private void Arrange(RectTransform node, int axis)
    {
        LayoutState state = node.Layout;
        float size = Axis(node.Rect.Size, axis);
        LayoutGroup? group = node.GameObject.GetComponent<LayoutGroup>() is { Enabled: true } g ? g : null;
        if (group is not null)
        {
            int first = Collect(node),
                count = m_line.Count - first;
            if (group is GridLayout grid)
                ArrangeCells(grid, node, axis, first, count);
            else if (group is RowLayout == (axis == 0))
                ArrangeAlong(group, axis, size, first, count);
            else
                ArrangeAcross(group, axis, size, first, count);
            m_line.RemoveRange(first, count);
        }
        for (int i = 0; i < node.ChildCount; i++)
        {
            if (node.GetChild(i) is not RectTransform child || !Counts(child))
                continue;
            // A SizeFitter acts here just for children that no group places; for the others the
            // group has already set the size.
            if ((group is null || IsOutside(child)) && Fits(child, axis))
            {
                float wished = Measure(child, axis).Preferred / ScaleOf(child);
                if (child.Resize(axis, wished) && axis == 0)
                    ForgetHeights(child);
            }
            LayoutState below = child.Layout;
            // A branch that is not dirty and still has the size it was last arranged for is
            // skipped whole, which keeps a small change cheap.
            if (below.IsDirty || Axis(below.Arranged, axis) != Axis(child.Rect.Size, axis))
            {
                if (axis == 0 && !below.IsDirty)
                    ForgetHeights(child);
                if (axis == 0)
                    below.IsDirty = true; // its heights follow
                Arrange(child, axis);
            }
        }
        // The node stays dirty after its widths, so that the height run comes back to it; only
        // that second run clears the flag.
        if (axis == 0)
            state.Arranged.X = size;
        else
        {
            state.Arranged.Y = size;
            state.IsDirty = false;
        }
    }

    private void ArrangeAlong(LayoutGroup group, int axis, float size, int first, int count)
    {
        // For a size of 300, padding of 20 in all, 3 children and a gap of 10, inner is 280 and
        // room is 260.
        float inner = size - group.PaddingBoth(axis),
            gap = Axis(group.Spacing, axis),
            room = inner - gap * Math.Max(0, count - 1);
        float fixedSum = 0,
            shrinkSum = 0,
            flexible = 0;
        int wishes = m_wishes.Count;
        for (int i = 0; i < count; i++)
        {
            RectTransform child = m_line[first + i];
            Wish w = Measure(child, axis);
            // A share is taken of inner, before gaps are taken off, and has equal minimum and
            // wish, so it does not shrink when room is short.
            if (ShareOf(child, axis) is >= 0 and var share)
                w = new Wish(share * inner, share * inner, 0);
            if (!group.SizesChildren)
            {
                float now = Axis(child.Rect.Size, axis) * ScaleOf(child);
                w = new Wish(now, now, 0);
            }
            m_wishes.Add(w);
            if (w.Flexible > 0)
                flexible += w.Flexible;
            else
            {
                fixedSum += w.Preferred;
                shrinkSum += w.Preferred - w.Minimum;
            }
        }
        // Missing room is taken from each child in proportion to what it can give. If 30 are
        // missing and the children can give 60, shrink is 0.5, and a child with wish 100 and
        // minimum 60 gets 80. At 1 all are at their minimum and the line may run over.
        float left = room - fixedSum,
            shrink = left < 0 && shrinkSum > 0 ? Math.Min(1, -left / shrinkSum) : 0;
        float used = flexible > 0 ? Math.Max(left, 0) : 0;
        float start = group.PaddingBefore(axis);
        // Pack matters only without flexible children, since those are given the room that is
        // left.
        if (flexible == 0 && left > 0)
            start += group.Pack switch
            {
                LineAlign.Center => left / 2,
                LineAlign.End => left,
                _ => 0,
            };
        for (int i = 0; i < count; i++)
        {
            Wish w = m_wishes[wishes + i];
            float length =
                w.Flexible > 0
                    ? Math.Min(used * w.Flexible / flexible, MaximumOf(m_line[first + i], axis))
                    : w.Preferred - (w.Preferred - w.Minimum) * shrink;
            Place(m_line[first + i], axis, start, length);
            start += length + gap;
        }
        m_wishes.RemoveRange(wishes, count);
    }

    private void ArrangeAcross(LayoutGroup group, int axis, float size, int first, int count)
    {
        float before = group.PaddingBefore(axis),
            inner = size - group.PaddingBoth(axis),
            line = 0;
        // Children are moved down until their first lines of letters meet. With baselines 30 and
        // 20 and heights 40 and 35, line is 30 and deepest is 45; in an inner height of 65 the
        // block starts at 10, so the children start at 10 and 20.
        if (group.Align == LineAlign.Baseline)
            for (int i = 0; i < count; i++)
                line = Math.Max(line, Baseline(m_line[first + i]));
        float deepest = 0;
        if (group.Align == LineAlign.Baseline)
            for (int i = 0; i < count; i++)
                deepest = Math.Max(deepest, line - Baseline(m_line[first + i]) + Measure(m_line[first + i], axis).Preferred);
        for (int i = 0; i < count; i++)
        {
            RectTransform child = m_line[first + i];
            Wish w = Measure(child, axis);
            float share = ShareOf(child, axis),
                length = share >= 0 ? share * inner
                : !group.SizesChildren ? Axis(child.Rect.Size, axis) * ScaleOf(child)
                : w.Preferred;
            bool hasOwn = share >= 0 || HasOwnSize(child, axis) || !group.SizesChildren;
            // Fill leaves children with a size of their own alone, while a flexible width takes
            // the whole inner width regardless. Others that are too long are cut to inner, but not
            // below their minimum: wish 260 and minimum 220 in 200 give 220.
            if (group.Align == LineAlign.Fill && !hasOwn || w.Flexible > 0 && axis == 0)
                length = inner;
            else if (length > inner && !hasOwn)
                length = Math.Max(w.Minimum, inner);
            float start = group.Align switch
            {
                LineAlign.Center => (inner - length) / 2,
                LineAlign.End => inner - length,
                LineAlign.Baseline => (inner - deepest) / 2 + line - Baseline(child),
                _ => 0,
            };
            Place(child, axis, before + start, length);
        }
    }

    private void ArrangeCells(GridLayout grid, RectTransform node, int axis, int first, int count)
    {
        (int columns, float width) = Cells(grid, node, count);
        if (columns == 0)
            return;
        float start = grid.PaddingBefore(axis),
            height = 0;
        for (int i = 0; i < count; i++)
        {
            int column = i % columns,
                row = i / columns;
            // Heights move on row by row, at the first cell of each; widths are worked out from
            // the column alone, so start stays put for them.
            if (axis == 1 && column == 0)
            {
                if (row > 0)
                    start += height + grid.Spacing.Y;
                height = grid.CellSize.Y > 0 ? grid.CellSize.Y : RowHeight(first, count, row, columns);
            }
            RectTransform child = m_line[first + i];
            float cell = axis == 0 ? width : height,
                length = HasOwnSize(child, axis) ? Measure(child, axis).Preferred : cell;
            // With 7 children in 4 columns the last row has 3, so a centred grid moves it by half
            // a column: 55 for a width of 100 and a spacing of 10.
            float before = axis == 0 ? (column + EmptyBefore(grid, columns, count - row * columns)) * (width + grid.Spacing.X) : 0;
            Place(child, axis, start + before + (cell - length) / 2, length);
        }
    }

    /// <summary>Cells left free before a last row that isn't full and stands in the middle.</summary>
    private static float EmptyBefore(GridLayout grid, int columns, int left) =>
        grid.Pack == LineAlign.Center && left < columns ? (columns - left) / 2f : 0;

    private static (int columns, float width) Cells(GridLayout grid, RectTransform node, int count)
    {
        float inner = node.Rect.Width - grid.PaddingBoth(0);
        // n cells have n - 1 gaps, so one gap is added before dividing: 320 with cells of 100 and
        // a spacing of 10 gives 330.01 / 110 = 3 columns. The 0.01 keeps a rounding error from
        // costing a column.
        int columns =
            grid.Columns > 0 ? grid.Columns
            : grid.CellSize.X > 0 ? Math.Max(1, (int)((inner + grid.Spacing.X + 0.01f) / (grid.CellSize.X + grid.Spacing.X)))
            : Math.Max(1, count);
        if (grid.Pack == LineAlign.Center && grid.CellSize.X <= 0)
            columns = Math.Min(columns, Math.Max(1, count)); // few cells share the whole width
        return (columns, grid.CellSize.X > 0 ? grid.CellSize.X : (inner - (columns - 1) * grid.Spacing.X) / columns);
    }

    private float RowHeight(int first, int count, int row, int columns)
    {
        float height = 0;
        for (int i = row * columns; i < Math.Min(count, (row + 1) * columns); i++)
            height = Math.Max(height, Measure(m_line[first + i], 1).Preferred);
        return height;
    }

    /// <summary>
    /// Start and length are in the parent's units, scale included.
    /// </summary>
    private void Place(RectTransform child, int axis, float start, float length)
    {
        float scale = ScaleOf(child);
        if (child.Place(axis, start, length / scale, scale) && axis == 0)
            ForgetHeights(child);
    }

    /// <summary>Texts may wrap differently now: heights above are asked again.</summary>
    private static void ForgetHeights(RectTransform node)
    {
        // The climb ends at the first parent whose height is already forgotten and takes those
        // above it as forgotten too.
        node.Layout.HasHeight = false;
        for (Transform? at = node.Parent; at is RectTransform parent && parent.Layout.HasHeight; at = at.Parent)
            parent.Layout.HasHeight = false;
    }

    /// <summary>From the top of an element to the first line of letters in it.</summary>
    private float Baseline(RectTransform node)
    {
        // Without a label inside, the whole height is the result, so the element stands with its
        // lower edge on the line.
        float height = Measure(node, 1).Preferred;
        if (node.GameObject.GetComponent<Label>() is { } label)
            return label.BaselineFrom(height);
        LayoutGroup? group = node.GameObject.GetComponent<LayoutGroup>();
        for (int i = 0; i < node.ChildCount; i++)
            if (
                node.GetChild(i) is RectTransform child
                && Counts(child)
                && !IsOutside(child)
                && child.GameObject.GetComponentInChildren<Label>() is not null
            )
            {
                float own = Measure(child, 1).Preferred,
                    inner = height - (group?.PaddingBoth(1) ?? 0);
                // In a column the first child lies right below the padding; elsewhere it is taken
                // as centred. With a height of 60, padding of 5 above and below and a child of 30,
                // that is 5 + 10 plus the child's own baseline.
                return (group?.PaddingBefore(1) ?? 0) + (group is ColumnLayout ? 0 : (inner - own) / 2) + Baseline(child);
            }
        return height;
    }

    /// <summary>Adds the children that stand in line to the shared list; who calls takes them off again.</summary>
    private int Collect(RectTransform node)
    {
        int first = m_line.Count;
        for (int i = 0; i < node.ChildCount; i++)
            if (node.GetChild(i) is RectTransform child && Counts(child) && !IsOutside(child))
                m_line.Add(child);
        return first;
    }

    private static bool Counts(RectTransform child) => !child.IsDestroyed && child.GameObject.ActiveSelf;

    private static bool IsOutside(RectTransform child) =>
        child.GameObject.GetComponent<LayoutElement>() is { Enabled: true, IsOutside: true };

    private static float ScaleOf(RectTransform child) => child.GameObject.GetComponent<LayoutElement>()?.Scale ?? 1;

    /// <summary>
    /// Multiplied by the scale, because it limits a length along the parent's line: a Maximum of
    /// 100 at scale 0.5 allows 50.
    /// </summary>
    private static float MaximumOf(RectTransform child, int axis) =>
        child.GameObject.GetComponent<LayoutElement>() is { } e && Axis(e.Maximum, axis) is >= 0 and var most
            ? most * e.Scale
            : float.MaxValue;

    private static float ShareOf(RectTransform child, int axis) =>
        child.GameObject.GetComponent<LayoutElement>() is { } e ? Axis(e.Share, axis) : -1;

    private static bool HasOwnSize(RectTransform child, int axis) =>
        child.GameObject.GetComponent<LayoutElement>() is { } e && Axis(e.Preferred, axis) >= 0;

    private static bool Fits(RectTransform child, int axis) =>
        child.GameObject.GetComponent<SizeFitter>() is { Enabled: true } f && (axis == 0 ? f.FitsWidth : f.FitsHeight);

    private static float Axis(Vector2 v, int axis) => axis == 0 ? v.X : v.Y;
}
