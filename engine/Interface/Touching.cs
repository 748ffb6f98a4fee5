using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A finger on the interface.</summary>
public sealed class PointerEvent
{
    public int FingerId;

    /// <summary>Pixels from the bottom left.</summary>
    public Vector2 Position,
        PressPosition,
        Delta;

    /// <summary>What is dragged moves as far as the finger is from here: the way that made it a drag is left out.</summary>
    public Vector2 DragPosition;
    public GameObject? Pressed,
        Dragged;
    public bool IsDragging;
    public float PressedSeconds;

    /// <summary>In this frame the finger was known to be down.</summary>
    public int DownFrame;
    internal GameObject? ClickTarget,
        Hovered;
}

// A component that implements one of these gets the event when its object, or one below without a handler, is touched.
public interface IPointerDown
{
    void OnPointerDown(PointerEvent e);
}

public interface IPointerUp
{
    void OnPointerUp(PointerEvent e);
}

public interface IPointerEnter
{
    void OnPointerEnter(PointerEvent e);
}

public interface IPointerExit
{
    void OnPointerExit(PointerEvent e);
}

/// <summary>Right after the up event, when the finger is still on the object and didn't drag.</summary>
public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);
}

public interface IBeginDrag
{
    void OnBeginDrag(PointerEvent e);
}

public interface IDrag
{
    void OnDrag(PointerEvent e);
}

public interface IEndDrag
{
    void OnEndDrag(PointerEvent e);
}

public interface IScrollWheel
{
    void OnScrollWheel(Vector2 amount);
}

public interface ISelect
{
    void OnSelected();
    void OnDeselected();
}

/// <summary>The name under which scenes bind calls to an event: "click", "press", "change".</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SceneEventAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>Something that can be pressed, with looks for each state.</summary>
public abstract partial class Selectable : Component, IPointerDown, IPointerUp, IPointerEnter, IPointerExit, ISelect
{
    [SceneData]
    private bool m_is_interactable = true;

    [SceneData, SceneEvent("release")]
    public EventList Released = new();

    public bool IsInteractable
    {
        get => m_is_interactable;
        set
        {
            if (m_is_interactable == value)
                return;
            m_is_interactable = value;
            RefreshLook();
        }
    }

    /// <summary>Own switch and all canvas groups above.</summary>
    public bool CanBePressed
    {
        get
        {
            if (!m_is_interactable || !IsActiveAndEnabled)
                return false;
            for (Transform? at = Transform; at is not null; at = at.Parent)
                if (at.GameObject.GetComponent<CanvasGroup>() is { Enabled: true } group)
                {
                    if (!group.IsInteractable)
                        return false;
                    if (group.IgnoresParents)
                        return true;
                }
            return true;
        }
    }
    public bool IsPressed { get; private set; }
    protected virtual bool LooksPressed => IsPressed;

    /// <summary>Shows the state: normal, pressed or disabled.</summary>
    public virtual void RefreshLook() =>
        GetComponent<StateLook>()
            ?.Show(
                !CanBePressed ? "disabled"
                : LooksPressed ? "pressed"
                : ""
            );

    /// <summary>Something of it must be there to be touched.</summary>
    protected internal override void OnFirstFrame()
    {
        if (GetComponent<Graphic>() is { } own)
            own.TakesTouches = true;
        else
            GameObject.AddComponent<TouchArea>();
    }

    protected internal override void OnEnabled() => RefreshLook();

    protected internal override void OnDisabled() => IsPressed = false;

    public virtual void OnPointerDown(PointerEvent e)
    {
        IsPressed = CanBePressed;
        RefreshLook();
    }

    public virtual void OnPointerUp(PointerEvent e)
    {
        bool wasPressed = IsPressed;
        IsPressed = false;
        RefreshLook();
        if (wasPressed)
            Released.Invoke();
    }

    public virtual void OnPointerEnter(PointerEvent e) { }

    public virtual void OnPointerExit(PointerEvent e) { }

    public virtual void OnSelected() { }

    public virtual void OnDeselected() { }
}

public partial class Button : Selectable, IPointerClick
{
    [SceneData, SceneEvent("click")]
    public EventList Clicked = new();
    private bool m_is_left;

    /// <summary>Where the finger would click it: not beside it.</summary>
    protected override bool LooksPressed => IsPressed && !m_is_left;

    public override void OnPointerDown(PointerEvent e)
    {
        m_is_left = false;
        base.OnPointerDown(e);
    }

    public override void OnPointerEnter(PointerEvent e) => Leave(false);

    public override void OnPointerExit(PointerEvent e) => Leave(true);

    private void Leave(bool is_left)
    {
        m_is_left = is_left;
        if (IsPressed)
            RefreshLook();
    }

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (CanBePressed)
            Clicked.Invoke();
    }
}

/// <summary>On or off; within a group at most one is on.</summary>
public partial class Toggle : Selectable, IPointerClick
{
    [SceneData]
    private bool m_is_on;

    [SceneData]
    public Transform? Group;

    /// <summary>Shown while it is on, and while it is off; children called "on" and "off" if nothing else is said.</summary>
    [SceneData]
    public GameObject? OnMark;

    [SceneData]
    public GameObject? OffMark;

    [SceneData, SceneEvent("change")]
    public EventList<bool> Changed = new();

    public bool IsOn
    {
        get => m_is_on;
        set
        {
            if (m_is_on == value)
                return;
            m_is_on = value;
            RefreshLook();
            if (value && Group.OrNull() is { } group)
                foreach (Toggle other in group.GameObject.GetComponentsInChildren<Toggle>(true))
                    if (!ReferenceEquals(other, this) && ReferenceEquals(other.Group, Group))
                        other.IsOn = false;
            Changed.Invoke(value);
        }
    }

    protected internal override void OnCreated()
    {
        base.OnCreated();
        OnMark ??= Transform.Find("on")?.GameObject;
        OffMark ??= Transform.Find("off")?.GameObject;
    }

    public override void RefreshLook()
    {
        base.RefreshLook();
        OnMark.OrNull()?.SetActive(m_is_on);
        OffMark.OrNull()?.SetActive(!m_is_on);
    }

    /// <summary>One that belongs to a group can't be switched off by pressing it again.</summary>
    public virtual void OnPointerClick(PointerEvent e)
    {
        if (CanBePressed && (!m_is_on || Group == null))
            IsOn = !IsOn;
    }
}
