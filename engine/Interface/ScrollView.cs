using System.Numerics;

namespace Tavrin.Engine;

public enum ScrollMovement
{
    Elastic,
    Clamped,
    Free,
}

/// <summary>A window on one content rectangle, moved by dragging.</summary>
public partial class ScrollView : Component, IBeginDrag, IDrag, IEndDrag, IScrollWheel
{
    private const float SettleSeconds = 0.1f,
        Friction = 0.135f,
        WheelStep = 150,
        SmallestScale = 0.1f,
        Running = 300;

    [SceneData]
    public RectTransform? Content;

    [SceneData]
    public RectTransform? Viewport;

    /// <summary>Shows position and share of the content on its parent; hidden when there is nothing to scroll.</summary>
    [SceneData]
    public RectTransform? Thumb;

    /// <summary>Copies keep theirs.</summary>
    [SceneData]
    private ScrollRail? m_rail;

    [SceneData]
    public bool IsHorizontal;

    [SceneData]
    public bool IsVertical = true;

    [SceneData]
    public ScrollMovement Movement = ScrollMovement.Elastic;

    [SceneData, SceneEvent("change")]
    public EventList<Vector2> Changed = new();
    private Clip? m_clip;
    private Vector2 m_grabbed,
        m_stretched,
        m_last = new(float.NaN),
        m_last_offset;
    private bool m_was_moved,
        m_has_begun;

    /// <summary>Fingers and the wheel on this view move that one.</summary>
    public ScrollView? Leader { get; set; }

    /// <summary>Canvas units a second.</summary>
    public Vector2 Velocity { get; set; }
    public bool IsDragging { get; protected set; }

    /// <summary>Tells whether it ran too fast for a finger to mean something on it.</summary>
    public bool StopMoving()
    {
        if (Leader.OrNull() is { } leader)
            return leader.StopMoving();
        bool ran = Velocity.Length() > Running;
        Velocity = Vector2.Zero;
        return ran;
    }

    /// <summary>1 = top and right; 1 when the content is shorter than the view; beyond 0..1 while over-pulled. Code moves also what fingers
    /// can't.</summary>
    public virtual Vector2 NormalizedPosition
    {
        get => new(Normalized(0), Normalized(1));
        set
        {
            if (Content == null)
                return;
            Vector2 room = Room,
                place = Offset;
            // Offsets count from the content's near edge: 0 at the left and at the top.
            if (room.X > 0)
                place.X = -value.X * room.X;
            if (room.Y > 0)
                place.Y = (1 - value.Y) * room.Y;
            MoveTo(new Vector2(!IsHorizontal || room.X > 0 ? place.X : 0, !IsVertical || room.Y > 0 ? place.Y : 0));
        }
    }

    /// <summary>How much of the content lies above the view; a list that is shorter now rests at its end.</summary>
    public float HeightAbove
    {
        get => Content == null ? 0 : Math.Max(0, Offset.Y);
        set
        {
            if (Content != null)
                MoveTo(Offset with { Y = Math.Clamp(value, 0, Math.Max(0, Room.Y)) });
        }
    }

    private RectTransform View => Viewport.OrNull() ?? RectTransform!;

    /// <summary>How far the content is larger than the view.</summary>
    private Vector2 Room => !Content.IsAlive() ? Vector2.Zero : Content.Rect.Size * Scale - View.Rect.Size;
    private Vector2 Scale => new(Content!.LocalScale.X, Content.LocalScale.Y);

    /// <summary>From the view's top left corner to the content's.</summary>
    private Vector2 Offset
    {
        get
        {
            Rect view = View.Rect,
                content = Content!.Rect;
            Vector3 place = Content.LocalPosition;
            return new Vector2(place.X + content.X * Scale.X - view.X, place.Y + content.YMax * Scale.Y - view.YMax);
        }
    }

    private float Normalized(int axis)
    {
        if (Content == null)
            return 1;
        float room = axis == 0 ? Room.X : Room.Y,
            offset = axis == 0 ? -Offset.X : Offset.Y;
        if (room <= 0.01f)
            return IsDragging || offset is > 0.5f or < -0.5f
                ? 1 - offset / Math.Max(1, axis == 0 ? View.Rect.Width : View.Rect.Height) * (axis == 0 ? 0 : 1)
                : 1;
        return axis == 0 ? offset / room : 1 - offset / room;
    }

    /// <summary>The content has grown so much above what is seen: that stays where it is, also under a finger that drags it.</summary>
    public void StayBelow(float height)
    {
        if (Content == null)
            return;
        Vector2 before = Offset;
        MoveTo(before with { Y = Math.Min(before.Y + height, Math.Max(before.Y, Room.Y)) });
        m_grabbed += Offset - before - m_stretched; // from here on the finger pulls nothing over the end
        m_stretched = Vector2.Zero;
    }

    private void MoveTo(Vector2 offset)
    {
        Vector2 change = offset - Offset;
        if (change.LengthSquared() > 1e-8f)
            Content!.AnchoredPosition += change;
    }

    /// <summary>Where the content may rest, nearest to an offset.</summary>
    private Vector2 Rest(Vector2 offset)
    {
        var room = Vector2.Max(Room, Vector2.Zero);
        return new Vector2(
            IsHorizontal ? Math.Clamp(offset.X, -room.X, 0) : offset.X,
            IsVertical ? Math.Clamp(offset.Y, 0, room.Y) : offset.Y
        );
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (Leader.OrNull() is { } leader)
        {
            e.Dragged = leader.GameObject;
            leader.OnBeginDrag(e);
            return;
        }
        if (Content == null)
            return;
        IsDragging = true;
        Velocity = Vector2.Zero;
        m_grabbed = Offset;
        m_stretched = Vector2.Zero;
        m_has_begun = true;
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!IsDragging || Content == null)
            return;
        float scale =
            (GameObject.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1) * Math.Max(View.WorldScale.Y, SmallestScale);
        Vector2 pulled = m_grabbed + Allowed((e.Position - e.DragPosition) / scale),
            wanted = pulled,
            rest = Rest(wanted);
        if (Movement == ScrollMovement.Clamped)
            wanted = rest;
        else if (Movement == ScrollMovement.Elastic)
            wanted = new Vector2(
                Stretch(wanted.X - rest.X, View.Rect.Width) + rest.X,
                Stretch(wanted.Y - rest.Y, View.Rect.Height) + rest.Y
            );
        m_stretched = pulled - wanted;
        Vector2 before = Offset;
        MoveTo(wanted);
        m_was_moved = true;
        float seconds = App.Current.Clock.UnscaledDelta;
        // A short flick is as fast as the finger, not as the rest of the step that made it a drag.
        (Vector2 way, float passed) = m_has_begun ? (Allowed(e.Delta / scale), e.PressedSeconds) : (Offset - before, seconds);
        m_has_begun = false;
        if (seconds > 0)
            Velocity = Vector2.Lerp(Velocity, way / seconds, Math.Clamp(passed * 20, 0, 1));
    }

    public virtual void OnEndDrag(PointerEvent e) => IsDragging = false;

    protected internal override void OnDisabled()
    {
        IsDragging = false;
        Velocity = Vector2.Zero;
    }

    public virtual void OnScrollWheel(Vector2 amount)
    {
        if (Leader.OrNull() is { } leader)
        {
            leader.OnScrollWheel(amount);
            return;
        }
        if (Content == null)
            return;
        Velocity = Vector2.Zero;
        MoveTo(Rest(Offset + (IsVertical ? new Vector2(0, -amount.Y) : new Vector2(amount.Y - amount.X, 0)) * WheelStep));
    }

    private Vector2 Allowed(Vector2 move) => new(IsHorizontal ? move.X : 0, IsVertical ? move.Y : 0);

    /// <summary>The further it is pulled over the end, the less it follows.</summary>
    private static float Stretch(float over, float length) =>
        length <= 0 || over == 0 ? 0 : (1 - 1 / (Math.Abs(over) * 0.55f / length + 1)) * length * Math.Sign(over);

    protected internal override void OnLateUpdate()
    {
        if (Content == null)
            return;
        float seconds = App.Current.Clock.UnscaledDelta;
        if (!IsDragging && seconds > 0)
            Settle(seconds);
        else if (!m_was_moved) // the finger holds it still
            Velocity *= 1 - Math.Clamp(seconds * 10, 0, 1);
        m_was_moved = false;
        Vector2 now = NormalizedPosition;
        ShowThumb();
        if (m_clip is null)
            TryGetClip();
        if (now == m_last && Offset == m_last_offset) // the end of a longer list is another place
            return;
        bool first = float.IsNaN(m_last.X);
        (m_last, m_last_offset) = (now, Offset);
        if (!first)
            Changed.Invoke(now);
    }

    private void TryGetClip()
    {
        m_clip = View.GameObject.GetComponent<Clip>();
        m_clip?.List = this;
    }

    /// <summary>A list that fits into its view cuts nothing off.</summary>
    internal bool CutsOff => IsDragging || Room is { X: > 0.5f } or { Y: > 0.5f };

    private void Settle(float seconds)
    {
        Vector2 offset = Offset,
            rest = Rest(offset),
            over = offset - rest;
        if (over != Vector2.Zero && Movement != ScrollMovement.Free)
        {
            Velocity = Vector2.Zero;
            // No finger pulls further than the view is long: there the content has shrunk, and is back at once.
            bool jumps = Movement == ScrollMovement.Clamped || Math.Abs(over.X) > View.Rect.Width || Math.Abs(over.Y) > View.Rect.Height;
            over *= jumps ? 0 : MathF.Exp(-seconds / SettleSeconds);
            if (over.LengthSquared() < 0.25f)
                over = Vector2.Zero;
            MoveTo(rest + over);
        }
        else if (Velocity != Vector2.Zero)
        {
            Velocity *= MathF.Pow(Friction, seconds);
            if (Velocity.LengthSquared() < 1)
                Velocity = Vector2.Zero;
            offset += Allowed(Velocity) * seconds;
            MoveTo(Movement == ScrollMovement.Clamped ? Rest(offset) : offset);
        }
    }

    private void ShowThumb()
    {
        if (Thumb.OrNull() is not { } thumb)
            return;
        int axis = IsVertical ? 1 : 0;
        float content = axis == 1 ? Content!.Rect.Height : Content!.Rect.Width,
            view = axis == 1 ? View.Rect.Height : View.Rect.Width;
        bool needed = content > view + 0.5f;
        if (needed && m_rail == null && !ReferenceEquals(thumb.Parent, Transform))
            m_rail = ScrollRail.LayOn((RectTransform)thumb.Parent!, this);
        if (thumb.GameObject.ActiveSelf != needed)
        {
            thumb.GameObject.SetActive(needed);
            if (!ReferenceEquals(thumb.Parent, Transform)) // the rail that it runs on
                foreach (Transform beside in thumb.Parent!.Children)
                    if (beside.GameObject.GetComponent<Graphic>() is { } drawn)
                        drawn.Enabled = needed;
        }
        if (!needed)
            return;
        float track = thumb.Parent is RectTransform rail
            ? axis == 1
                ? rail.Rect.Height
                : rail.Rect.Width
            : view;
        float share = Math.Max(view / content, Math.Min(1, 80 / Math.Max(track, 1))),
            place = Math.Clamp(Normalized(axis), 0, 1) * (1 - share);
        if (axis == 1)
        {
            thumb.AnchorMin = new Vector2(0, place);
            thumb.AnchorMax = new Vector2(1, place + share);
        }
        else
        {
            thumb.AnchorMin = new Vector2(place, 0);
            thumb.AnchorMax = new Vector2(place + share, 1);
        }
        thumb.OffsetMin = thumb.OffsetMax = Vector2.Zero;
    }
}
