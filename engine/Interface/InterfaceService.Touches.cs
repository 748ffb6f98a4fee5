using System.Numerics;

namespace Tavrin.Engine;

public sealed partial class InterfaceService
{
    /// <summary>Canvas units that a finger may wander before it drags.</summary>
    public const float DragThreshold = 24;

    /// <summary>Frames that take longer can bring something under a finger that is already on its way.</summary>
    private const float LongFrame = 0.05f;

    /// <summary>Canvas units: keys that are drawn smaller are felt as large as this.</summary>
    private const float LeastTouch = 76;

    /// <summary>So many steps down the window find every list that a mouse beside it could mean.</summary>
    private const int PlacesToLook = 24;
    private readonly List<PointerEvent> m_fingers = [];

    /// <summary>What takes the keys; pressing it selects it, pressing anything else clears it before scripts update.</summary>
    public GameObject? Selected { get; private set; }

    public void Select(GameObject? target)
    {
        target = target.OrNull();
        if (ReferenceEquals(target, Selected))
            return;
        GameObject? old = Selected.OrNull();
        Selected = target;
        if (old is not null)
            Tell<ISelect>(old, static s => s.OnDeselected());
        if (target is not null && ReferenceEquals(Selected, target))
            Tell<ISelect>(target, static s => s.OnSelected());
    }

    /// <summary>Lets go of everything that is pressed, without clicks.</summary>
    public void ReleaseAll()
    {
        foreach (PointerEvent finger in m_fingers.ToArray())
            Release(finger, clicks: false);
    }

    /// <summary>Hands this frame's touches to what lies under them, before scripts update.</summary>
    internal void HandleTouches()
    {
        Selected = Selected.OrNull(); // it would keep its whole screen in memory
        if (App.Current.Input.Wheel != Vector2.Zero)
            TurnWheel();
        IReadOnlyList<Touch> touches = App.Current.Input.Touches;
        for (int i = 0; i < touches.Count; i++)
        {
            Touch touch = touches[i];
            PointerEvent? finger = FingerOf(touch.Id);
            if (touch.Phase == TouchPhase.Began)
            {
                if (finger is not null)
                    Release(finger, clicks: false);
                Press(touch);
                continue;
            }
            if (finger is null)
                continue;
            finger.Delta = touch.Position - finger.Position;
            finger.Position = touch.Position;
            finger.PressedSeconds += App.Current.Clock.UnscaledDelta;
            if (finger.Delta != Vector2.Zero || touch.Phase != TouchPhase.Still)
                Move(finger);
            if (touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled)
                Release(finger, touch.Phase == TouchPhase.Ended);
        }
    }

    private PointerEvent? FingerOf(int id)
    {
        foreach (PointerEvent finger in m_fingers)
            if (finger.FingerId == id)
                return finger;
        return null;
    }

    /// <summary>The wheel scrolls what lies under the mouse; where nothing does, it stays a pinch for the game.</summary>
    private void TurnWheel()
    {
        InputService input = App.Current.Input;
        GameObject? top = TopAt(input.WheelPosition);
        if ((Find<IScrollWheel>(top) ?? ListBeside(input.WheelPosition, top)) is not { } target)
            return;
        Vector2 amount = input.TakeWheel();
        Tell<IScrollWheel>(target, w => w.OnScrollWheel(amount));
    }

    /// <summary>In a window wider than its canvas the wheel also works beside it: on the list at the mouse's height, else on the only one. A
    /// picture there has the wheel for itself.</summary>
    private GameObject? ListBeside(Vector2 mouse, GameObject? top)
    {
        if (top is not null && top.GetComponent<Image>() is null)
            return null;
        if (LongListAt(mouse.Y) is { } level)
            return level;
        GameObject? only = null;
        for (float y = m_window_size.Y / PlacesToLook / 2; y < m_window_size.Y; y += m_window_size.Y / PlacesToLook)
        {
            if (LongListAt(y) is not { } list || ReferenceEquals(list, only))
                continue;
            if (only is not null)
                return null;
            only = list;
        }
        return only;

        GameObject? LongListAt(float y)
        {
            for (Transform? at = TopAt(new Vector2(m_window_size.X / 2, y))?.Transform; at is not null; at = at.Parent)
                if (at.GameObject.GetComponent<ScrollView>() is { IsActiveAndEnabled: true, IsVertical: true, CutsOff: true })
                    return
                        at.GameObject.GetComponentInParent<Canvas>() is { Transform: RectTransform column }
                        && ScreenPlace(column) is var place
                        && (mouse.X < place.X || mouse.X > place.XMax)
                        ? at.GameObject
                        : null;
            return null;
        }
    }

    /// <summary>What a finger means: the topmost element, or a small key just beside the finger when nothing under it can be
    /// pressed.</summary>
    private GameObject? TopAt(Vector2 screen, bool follows_arrows = true)
    {
        GameObject? near = null;
        for (int i = m_visible_count - 1; i >= 0; i--)
        {
            ref Visible v = ref m_visible[i];
            if (!CanBeHit(v, screen) || v.Graphic.RectTransform is not { } node)
                continue;
            if (v.Graphic is TouchPointer arrow)
            {
                if (follows_arrows && arrow.Target.OrNull() is { } target && Contains(node, v.Canvas, screen))
                    return TopAt(ScreenPlace(target).Center, follows_arrows: false);
                continue;
            }
            if (Contains(node, v.Canvas, screen))
                return near is null || Find<IPointerClick>(v.Graphic.GameObject) is not null ? v.Graphic.GameObject : near;
            if (near is null && Contains(node, v.Canvas, screen, LeastTouch) && v.Graphic.GameObject.GetComponent<Selectable>() is not null)
                near = v.Graphic.GameObject;
        }
        return near;
    }

    /// <summary>It came into sight only after the finger was down, which meant what was there before.</summary>
    private static bool IsUnseen(GameObject? top, Touch touch) =>
        App.Current.Clock.UnscaledDelta > LongFrame && top?.GetComponent<Graphic>() is { } shown && touch.DownFrame <= shown.ShownSince + 1;

    private void Press(Touch touch)
    {
        GameObject? top = TopAt(touch.Position);
        if (IsUnseen(top, touch))
            return;
        var finger = new PointerEvent
        {
            FingerId = touch.Id,
            Position = touch.Position,
            PressPosition = touch.Position,
            DownFrame = touch.DownFrame,
        };
        m_fingers.Add(finger);
        Select(Find<ISelect>(top));
        Hover(finger, top);
        finger.Pressed = Find<IPointerDown>(top) ?? Find<IPointerClick>(top);
        finger.ClickTarget = Find<IPointerClick>(top);
        finger.Dragged = Find<IDrag>(top);
        if (finger.Dragged?.GetComponent<ScrollView>() is { } scroll && scroll.StopMoving())
            finger.Pressed = finger.ClickTarget = null; // it has caught the list, and means nothing that runs by
        if (finger.Pressed is { } pressed)
            Tell<IPointerDown>(pressed, d => d.OnPointerDown(finger));
    }

    private void Move(PointerEvent finger)
    {
        Hover(finger, TopAt(finger.Position));
        if (finger.Dragged.OrNull() is not { } dragged)
            return;
        if (!finger.IsDragging)
        {
            // What follows the finger from its press on, and has no click that could be meant, waits for nothing.
            bool follows = ReferenceEquals(finger.Pressed, dragged) && !ReferenceEquals(finger.ClickTarget, dragged);
            float scale = dragged.GetComponentInParent<Canvas>(includeInactive: true)?.ScaleFactor ?? 1,
                least = follows ? 0 : DragThreshold * scale;
            Vector2 way = finger.Position - finger.PressPosition;
            if (way == Vector2.Zero || way.Length() < least)
                return;
            finger.IsDragging = true;
            finger.DragPosition = finger.PressPosition + way * (least / way.Length());
            if (!ReferenceEquals(finger.Pressed, dragged))
                LetGo(finger); // a key in a list stops being pressed when the list moves
            finger.ClickTarget = null;
            Tell<IBeginDrag>(dragged, d => d.OnBeginDrag(finger));
        }
        // It may have handed the finger on.
        if (finger.Delta != Vector2.Zero && finger.Dragged.OrNull() is { } moved)
            Tell<IDrag>(moved, d => d.OnDrag(finger));
    }

    private void Release(PointerEvent finger, bool clicks)
    {
        m_fingers.Remove(finger);
        GameObject? click =
            clicks
            && finger.ClickTarget.OrNull() is { ActiveInHierarchy: true } target
            && ReferenceEquals(Find<IPointerClick>(TopAt(finger.Position)), target)
                ? target
                : null;
        LetGo(finger);
        if (click.OrNull() is { } clicked)
            Tell<IPointerClick>(clicked, c => c.OnPointerClick(finger));
        if (finger.IsDragging && finger.Dragged.OrNull() is { } dragged)
            Tell<IEndDrag>(dragged, d => d.OnEndDrag(finger));
        Hover(finger, now: null);
    }

    private static void LetGo(PointerEvent finger)
    {
        GameObject? pressed = finger.Pressed.OrNull();
        finger.Pressed = null;
        if (pressed is not null)
            Tell<IPointerUp>(pressed, u => u.OnPointerUp(finger));
    }

    /// <summary>Enter and exit go to everything between the element under the finger and what the old and the new one share.</summary>
    private static void Hover(PointerEvent finger, GameObject? now)
    {
        GameObject? old = finger.Hovered.OrNull();
        if (ReferenceEquals(old, now))
            return;
        finger.Hovered = now;
        for (Transform? at = old?.Transform; at is not null && (now is null || !now.Transform.IsChildOf(at)); at = at.Parent)
            Tell<IPointerExit>(at.GameObject, e => e.OnPointerExit(finger));
        for (
            Transform? at = now?.Transform;
            at is not null && (old is null || old.IsDestroyed || !old.Transform.IsChildOf(at));
            at = at.Parent
        )
            Tell<IPointerEnter>(at.GameObject, e => e.OnPointerEnter(finger));
    }

    /// <summary>The nearest object from here up with an enabled component of a kind.</summary>
    private static GameObject? Find<T>(GameObject? from)
        where T : class
    {
        for (Transform? at = from?.Transform; at is not null; at = at.Parent)
            foreach (Component component in at.GameObject.ComponentList)
                if (component is T && component.IsActiveAndEnabled)
                    return at.GameObject;
        return null;
    }

    private static void Tell<T>(GameObject target, Action<T> call)
        where T : class
    {
        List<Component> components = target.ComponentList;
        for (int i = 0; i < components.Count && !target.IsDestroyed; i++)
            if (components[i] is T listener && components[i].IsActiveAndEnabled)
                Guard.Run(components[i], c => call((T)(object)c));
    }
}
