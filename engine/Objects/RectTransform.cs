using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A rectangle of the interface, placed by anchors on its parent's rectangle. Units are canvas units, y up.</summary>
public sealed class RectTransform : Transform
{
    private Vector2 m_anchor_min = new(0.5f),
        m_anchor_max = new(0.5f),
        m_pivot = new(0.5f),
        m_anchored_position,
        m_size_delta = new(100, 100);
    private Vector2 m_motion_offset;
    private float m_local_z;
    private Rect m_rect;
    private bool m_rect_valid;

    /// <summary>Corners of the parent's rectangle that this one follows, 0..1.</summary>
    public Vector2 AnchorMin
    {
        get => m_anchor_min;
        set
        {
            if (m_anchor_min == value)
                return;
            m_anchor_min = value;
            Changed();
        }
    }
    public Vector2 AnchorMax
    {
        get => m_anchor_max;
        set
        {
            if (m_anchor_max == value)
                return;
            m_anchor_max = value;
            Changed();
        }
    }

    /// <summary>The point of the rectangle that is its position, 0..1.</summary>
    public Vector2 Pivot
    {
        get => m_pivot;
        set
        {
            if (m_pivot == value)
                return;
            m_pivot = value;
            Changed();
        }
    }

    /// <summary>Pivot relative to its place among the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => m_anchored_position;
        set
        {
            if (m_anchored_position == value)
                return;
            m_anchored_position = value;
            Changed();
        }
    }

    /// <summary>Size beyond the distance of the anchors.</summary>
    public Vector2 SizeDelta
    {
        get => m_size_delta;
        set
        {
            if (m_size_delta == value)
                return;
            m_size_delta = value;
            Changed();
        }
    }

    /// <summary>Lower left corner relative to the lower left anchor.</summary>
    public Vector2 OffsetMin
    {
        get => m_anchored_position - m_size_delta * m_pivot;
        set
        {
            Vector2 d = value - OffsetMin;
            SizeDelta -= d;
            AnchoredPosition += d * (Vector2.One - m_pivot);
        }
    }

    /// <summary>Upper right corner relative to the upper right anchor.</summary>
    public Vector2 OffsetMax
    {
        get => m_anchored_position + m_size_delta * (Vector2.One - m_pivot);
        set
        {
            Vector2 d = value - OffsetMax;
            SizeDelta += d;
            AnchoredPosition += d * m_pivot;
        }
    }

    /// <summary>The rectangle in own coordinates: the pivot is the origin.</summary>
    public Rect Rect
    {
        get
        {
            if (!m_rect_valid)
            {
                Vector2 size = ParentSize * (m_anchor_max - m_anchor_min) + m_size_delta;
                m_rect = new Rect(-size.X * m_pivot.X, -size.Y * m_pivot.Y, size.X, size.Y);
                m_rect_valid = true;
            }
            return m_rect;
        }
    }

    private Vector2 ParentSize => Parent is RectTransform parent ? parent.Rect.Size : Vector2.Zero;

    /// <summary>Where motions have moved it from its place. Layout doesn't see it, and no layout pass undoes it.</summary>
    public Vector2 MotionOffset
    {
        get => m_motion_offset;
        set
        {
            if (m_motion_offset == value)
                return;
            m_motion_offset = value;
            Invalidate();
        }
    }

    public override Vector3 LocalPosition
    {
        get
        {
            Vector2 place = Vector2.Zero;
            if (Parent is RectTransform parent)
            {
                Rect above = parent.Rect;
                Vector2 low = above.Min + above.Size * m_anchor_min,
                    high = above.Min + above.Size * m_anchor_max;
                place = low + (high - low) * m_pivot;
            }
            return new Vector3(place + m_anchored_position + m_motion_offset, m_local_z);
        }
        set
        {
            Vector3 now = LocalPosition;
            m_local_z = value.Z;
            m_anchored_position += new Vector2(value.X - now.X, value.Y - now.Y);
            if (now != value)
                Invalidate();
        }
    }

    public void SetSize(Vector2 size) => SizeDelta = size - ParentSize * (m_anchor_max - m_anchor_min);

    public void SetWidth(float width) => SetSize(new Vector2(width, Rect.Height));

    public void SetHeight(float height) => SetSize(new Vector2(Rect.Width, height));

    /// <summary>Fills the parent.</summary>
    public void Fill()
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        AnchoredPosition = SizeDelta = Vector2.Zero;
    }

    private LayoutState? m_layout;
    internal LayoutState Layout => m_layout ??= new LayoutState();

    /// <summary>Sets place and size along one axis, counted from the parent's left or top edge. True when the size changed.</summary>
    internal bool Place(int axis, float start, float length, float scale)
    {
        float pivot = axis == 0 ? m_pivot.X : 1 - m_pivot.Y,
            anchor = axis == 0 ? 0 : 1;
        float position = (start + length * scale * pivot) * (axis == 0 ? 1 : -1);
        float old = axis == 0 ? Rect.Width : Rect.Height;
        if (axis == 0)
        {
            if (m_anchor_min.X == anchor && m_anchor_max.X == anchor && m_anchored_position.X == position && m_size_delta.X == length)
                return false;
            m_anchor_min.X = anchor;
            m_anchor_max.X = anchor;
            m_anchored_position.X = position;
            m_size_delta.X = length;
        }
        else
        {
            if (m_anchor_min.Y == anchor && m_anchor_max.Y == anchor && m_anchored_position.Y == position && m_size_delta.Y == length)
                return false;
            m_anchor_min.Y = anchor;
            m_anchor_max.Y = anchor;
            m_anchored_position.Y = position;
            m_size_delta.Y = length;
        }
        Changed();
        return old != length;
    }

    /// <summary>Changes the length along one axis; the side that is anchored stays where it is. True when it changed.</summary>
    internal bool Resize(int axis, float length)
    {
        float old = axis == 0 ? Rect.Width : Rect.Height,
            more = length - old;
        if (Math.Abs(more) < 0.001f)
            return false;
        if (axis == 0)
        {
            m_size_delta.X += more;
            m_anchored_position.X += more * (m_pivot.X - Still(m_anchor_min.X, m_pivot.X));
        }
        else
        {
            m_size_delta.Y += more;
            m_anchored_position.Y += more * (m_pivot.Y - Still(m_anchor_min.Y, m_pivot.Y));
        }
        Changed();
        return true;

        // Anchored somewhere between edge and middle, the pivot says which side it is.
        static float Still(float anchor, float pivot) => anchor is 0 or 0.5f or 1 ? anchor : pivot;
    }

    private void Changed() => InvalidateRect();

    private void InvalidateRect()
    {
        Rect old = m_rect;
        bool wasValid = m_rect_valid;
        m_rect_valid = false;
        Invalidate();
        if (wasValid && Rect.Size == old.Size && Rect.Min == old.Min)
            return;
        for (int i = 0; i < ChildCount; i++)
            if (GetChild(i) is RectTransform child)
                child.InvalidateRect();
        if (!GameObject.ActiveInHierarchy)
            return;
        if (wasValid)
            App.Current.Interface.SizeChanged(this);
        IReadOnlyList<Component> components = GameObject.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i].IsHookedUp && ComponentType.Of(components[i].GetType()).Has(Hook.RectChanged))
                App.Current.Interface.RunRectHook(components[i]);
    }

    /// <summary>The rectangles here and below are worked out anew when they are asked for.</summary>
    internal override void ForgetRects()
    {
        if (!m_rect_valid)
            return; // then none below is valid either
        m_rect_valid = false;
        for (int i = 0; i < ChildCount; i++)
            GetChild(i).ForgetRects();
    }

    private protected override void OnParentChanged() => InvalidateRect();

    internal override void CopyPlacementFrom(Transform source)
    {
        if (source is RectTransform rect)
        {
            m_anchor_min = rect.m_anchor_min;
            m_anchor_max = rect.m_anchor_max;
            m_pivot = rect.m_pivot;
            m_anchored_position = rect.m_anchored_position;
            m_size_delta = rect.m_size_delta;
            m_local_z = rect.m_local_z;
            m_rect_valid = false;
        }
        base.CopyPlacementFrom(source);
    }
}
