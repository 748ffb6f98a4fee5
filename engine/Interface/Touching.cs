using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A finger on the interface.</summary>
public sealed class PointerEvent
{
    public int FingerId;
    /// <summary>Pixels from the bottom left.</summary>
    public Vector2 Position, PressPosition, Delta;
    public GameObject? Pressed, Dragged;
    public bool IsDragging;
    public float PressedSeconds;
}

// A component that implements one of these gets the event when its object, or one below without a handler, is touched.
public interface IPointerDown { void OnPointerDown(PointerEvent e); }
public interface IPointerUp { void OnPointerUp(PointerEvent e); }
public interface IPointerEnter { void OnPointerEnter(PointerEvent e); }
public interface IPointerExit { void OnPointerExit(PointerEvent e); }
/// <summary>Right after the up event, when the finger is still on the object and didn't drag.</summary>
public interface IPointerClick { void OnPointerClick(PointerEvent e); }
public interface IBeginDrag { void OnBeginDrag(PointerEvent e); }
public interface IDrag { void OnDrag(PointerEvent e); }
public interface IEndDrag { void OnEndDrag(PointerEvent e); }
public interface IScrollWheel { void OnScrollWheel(Vector2 amount); }
public interface ISelect { void OnSelected(); void OnDeselected(); }

/// <summary>Something that can be pressed, with looks for each state.</summary>
public abstract partial class Selectable : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit
{
    [SceneData] private bool m_is_interactable = true;
    public bool IsInteractable { get => m_is_interactable; set { m_is_interactable = value; RefreshLook(); } }
    /// <summary>Own switch and all canvas groups above.</summary>
    public bool CanBePressed => m_is_interactable && IsActiveAndEnabled && GameObject.GetComponentsInParent<CanvasGroup>(true).All(g => g.IsInteractable);
    public bool IsPressed { get; private set; }
    protected virtual void RefreshLook() { }
    public virtual void OnPointerDown(PointerEvent e) { IsPressed = CanBePressed; RefreshLook(); }
    public virtual void OnPointerUp(PointerEvent e) { IsPressed = false; RefreshLook(); }
    public virtual void OnPointerEnter(PointerEvent e) { }
    public virtual void OnPointerExit(PointerEvent e) { }
}

public partial class Button : Selectable, IPointerClick
{
    [SceneData] public EventList Clicked = new();
    public virtual void OnPointerClick(PointerEvent e) { if (CanBePressed) Clicked.Invoke(); }
}

/// <summary>On or off; within a group at most one is on.</summary>
public partial class Toggle : Selectable, IPointerClick
{
    [SceneData] private bool m_is_on;
    [SceneData] public EventList<bool> Changed = new();
    public bool IsOn { get => m_is_on; set { if (m_is_on == value) return; m_is_on = value; RefreshLook(); Changed.Invoke(value); } }
    public virtual void OnPointerClick(PointerEvent e) { if (CanBePressed) IsOn = !IsOn; }
}

public partial class Slider : Selectable
{
    [SceneData] private float m_value;
    [SceneData] public float Minimum;
    [SceneData] public float Maximum = 1;
    [SceneData] public bool HasWholeNumbers;
    [SceneData] public RectTransform? Thumb;
    [SceneData] public EventList<float> Changed = new();
    public float Value { get => m_value; set { float v = Math.Clamp(HasWholeNumbers ? MathF.Round(value) : value, Minimum, Maximum); if (v == m_value) return; m_value = v; RefreshLook(); Changed.Invoke(v); } }
}

public enum InputKind { Text, Number, Name, Password }

public partial class InputField : Selectable
{
    [SceneData] private string m_text = "";
    [SceneData] public Label? Label;
    [SceneData] public Label? Placeholder;
    [SceneData] public int MaxLength;
    [SceneData] public InputKind Kind;
    [SceneData] public bool IsMultiLine;
    [SceneData] public EventList<string> Changed = new();
    /// <summary>Return was pressed, or the field lost the keys.</summary>
    [SceneData] public EventList<string> Submitted = new();
    public string Text { get => m_text; set { if (m_text == value) return; m_text = value ?? ""; RefreshLook(); Changed.Invoke(m_text); } }
    public bool IsFocused => App.Current.Interface.Selected == GameObject;
    public void Focus() => App.Current.Interface.Select(GameObject);
}

public enum ScrollMovement { Elastic, Clamped, Free }

/// <summary>A window on one content rectangle.</summary>
public partial class ScrollView : Component, IBeginDrag, IDrag, IEndDrag, IScrollWheel
{
    [SceneData] public RectTransform? Content;
    [SceneData] public RectTransform? Viewport;
    [SceneData] public RectTransform? Thumb;
    [SceneData] public bool IsHorizontal;
    [SceneData] public bool IsVertical = true;
    [SceneData] public ScrollMovement Movement = ScrollMovement.Elastic;
    [SceneData] public EventList<Vector2> Changed = new();
    /// <summary>1 = top and right; 1 when the content is shorter than the view; beyond 0..1 while over-pulled.</summary>
    public virtual Vector2 NormalizedPosition { get; set; } = Vector2.One;
    /// <summary>Canvas units a second.</summary>
    public Vector2 Velocity { get; set; }
    public bool IsDragging { get; protected set; }
    public void StopMoving() => Velocity = Vector2.Zero;
    public virtual void OnBeginDrag(PointerEvent e) => IsDragging = true;
    public virtual void OnDrag(PointerEvent e) { }
    public virtual void OnEndDrag(PointerEvent e) => IsDragging = false;
    public virtual void OnScrollWheel(Vector2 amount) { }
}
