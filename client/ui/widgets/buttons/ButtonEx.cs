using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>What shows by itself that its button is pressed.</summary>
public interface IPressLook
{
    void ShowPressed(bool is_pressed);
}

/// <summary>
/// The button of every menu screen: click, press with repeat, hold and flick in any combination. After a click no button answers
/// for a moment, a group lets one finger in at a time, and the back key clicks the topmost button that asks for it.
/// </summary>
[Alias("Button")]
public partial class ButtonEx : Button, IMeshEffect
{
    [Flags]
    public enum EventType
    {
        Click = 1,
        Press = 2,
        Hold = 4,
        Flick = 8,
    }

    private const float TIME_IGNORE_RAPID_CLICK = 0.2f,
        TIME_OF_DOUBLE_CLICK = 0.35f,
        REACH_OF_DOUBLE_CLICK = 60,
        RANGE_MIN = 0.1f,
        RANGE_MAX = 5.0f,
        FLICK_DISTANCE_RATIO = 0.05f,
        PRESSED_TINT = 0.2f;

    private static readonly Color s_pressed = Color.Parse("2A8175");
    private static int s_last_frame_trigger;
    private static double s_last_click;
    private static App? s_last_run;

    /// <summary>By its id: itself it would keep its whole screen in memory.</summary>
    private static int s_last_clicked;

    /// <summary>Where a finger clicked it.</summary>
    private static Vector2? s_last_place;
    private static int s_last_screens;

    [SceneData]
    private EventType m_event_type = EventType.Click;

    [SceneData]
    private bool m_click_on_escape;

    [SceneData]
    private bool m_first_on_escape;

    /// <summary>It changes a part of its screen: a tab, a category, an arrow between pages.</summary>
    [SceneData]
    private bool m_turns_page;

    /// <summary>It takes a number a step on: quick taps on it all count.</summary>
    [SceneData]
    private bool m_counts;

    [SceneData]
    private bool m_is_enable_press_repeat;

    [SceneData]
    private bool m_is_groupable;

    [SceneData]
    private bool m_is_enable_flick;

    [SceneData]
    private float m_press_repeat_interval = 1;

    [SceneData]
    private float m_hold_thresold = 1;

    [SceneData]
    private float m_flick_threshold = 0.3f;

    [SceneData, SceneEvent("press")]
    private EventList m_on_press = new();

    [SceneData, SceneEvent("hold")]
    private EventList m_on_hold = new();

    [SceneData, SceneEvent("flick")]
    private EventList<Vector2> m_on_flick = new();
    private bool m_is_receivable_click;

    /// <summary>When the finger came; 0 for a click by a key.</summary>
    private int m_down_frame;
    private ButtonExGroup? m_locked_group;
    private Graphic? m_graphic;
    private Vector2 m_press_position;
    private float m_time_pressing,
        m_time_next_press;
    private double m_time_flicking;

    public bool isInside { get; private set; }
    public bool isPress { get; private set; }

    public EventList OnPress => m_on_press;
    public EventList OnHold => m_on_hold;

    /// <summary>Carries the way of the finger in pixels.</summary>
    public EventList<Vector2> OnFlick => m_on_flick;
    public RectTransform? CachedTransform => RectTransform;
    public EventType ButtonEventType
    {
        get => m_event_type;
        set => m_event_type = value;
    }
    public bool IsEnablePressRepeat
    {
        get => m_is_enable_press_repeat;
        set => m_is_enable_press_repeat = value;
    }
    public bool IsEnableFlick
    {
        get => m_is_enable_flick;
        set => m_is_enable_flick = value;
    }
    public float PressRepeatInterval
    {
        get => m_press_repeat_interval;
        set => m_press_repeat_interval = Math.Clamp(value, RANGE_MIN, RANGE_MAX);
    }
    public float HoldThreshold
    {
        get => m_hold_thresold;
        set => m_hold_thresold = Math.Clamp(value, RANGE_MIN, RANGE_MAX);
    }
    public float FlickThreshold
    {
        get => m_flick_threshold;
        set => m_flick_threshold = Math.Clamp(value, RANGE_MIN, RANGE_MAX);
    }

    public bool IsGroupable
    {
        get => m_is_groupable;
        set
        {
            if (m_is_groupable == value)
                return;
            ReleaseGroup();
            m_is_groupable = value;
        }
    }

    private bool Has(EventType type) => (m_event_type & type) != 0;

    private Graphic? Face => m_graphic.OrNull() ?? (m_graphic = GetComponentInChildren<Graphic>());
    private bool IsWorking => IsActiveAndEnabled && IsInteractable;

    protected override void OnCreated()
    {
        base.OnCreated();
        // What a scene binds is also reported.
        if (m_on_press.Bound.Count > 0)
            m_event_type |= EventType.Press;
        if (m_on_hold.Bound.Count > 0)
            m_event_type |= EventType.Hold;
        if (m_on_flick.Bound.Count > 0)
        {
            m_event_type = m_event_type | EventType.Flick;
            m_is_enable_flick = true;
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (m_click_on_escape)
            AddToEscapeList();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        isInside = false; // it wouldn't hear the finger go, and would count on as held when it comes back
        ReleaseGroup();
        s_button_for_esc_key_list.Remove(this);
    }

    public override void RefreshLook()
    {
        base.RefreshLook();
        GetComponent<IPressLook>()?.ShowPressed(LooksPressed);
        GetComponent<Image>()?.MarkDirty();
    }

    /// <summary>A plate or picture without a pressed look of its own takes on some green: a light one darkens, a dark one lights up.</summary>
    void IMeshEffect.Change(List<UiVertex> triangles)
    {
        if (
            !LooksPressed
            || GetComponent<Image>() is not ({ IsSurface: true } or { Sprite: not null })
            || GetComponent<StateLook>() is { IsPressed: true }
        )
            return;
        for (int i = 0; i < triangles.Count; i++)
        {
            Color normal = triangles[i].Color;
            triangles[i] = triangles[i] with { Color = Color.Lerp(normal, s_pressed, PRESSED_TINT).WithAlpha(normal.A) };
        }
    }

    public override void OnPointerDown(PointerEvent e)
    {
        if (IsSecondOfDouble(e))
        {
            m_is_receivable_click = false;
            return;
        }
        if (m_is_groupable && IsWorking && GameObject.GetComponentInParent<ButtonExGroup>(includeInactive: true) is { } group)
        {
            if (!group.Aquire(this))
                return;
            m_locked_group = group;
        }
        base.OnPointerDown(e);
        if (!IsWorking)
            return;
        m_down_frame = App.Current.Clock.FrameNumber;
        m_is_receivable_click = false;
        isInside = isPress = true;
        m_time_pressing = 0;
        m_time_next_press = m_press_repeat_interval;
        if (m_is_enable_press_repeat)
            e.Dragged = null; // else the list below it moves with the finger, and ends the hold
        if (Has(EventType.Flick))
        {
            m_press_position = e.Position;
            m_time_flicking = App.Current.Clock.RealTime;
        }
        if (Has(EventType.Press))
            m_on_press.Invoke();
    }

    protected override void OnUpdate()
    {
        if (isPress && isInside && IsInteractable)
        {
            CheckHold();
            CheckRepeat();
        }
        CheckEscapeButton();
        m_time_pressing = isPress && isInside ? m_time_pressing + App.Current.Clock.UnscaledDelta : 0;
    }

    /// <summary>Ends the press: a hold is never followed by a click.</summary>
    private void CheckHold()
    {
        if (!Has(EventType.Hold) || m_time_pressing <= m_hold_thresold)
            return;
        isInside = isPress = false;
        m_time_pressing = 0;
        m_time_flicking = 0;
        m_on_hold.Invoke();
    }

    private void CheckRepeat()
    {
        if (!isPress || !m_is_enable_press_repeat || !Has(EventType.Press) || m_time_pressing <= m_time_next_press)
            return;
        m_time_pressing = 0;
        m_time_flicking = 0;
        m_on_press.Invoke();
    }

    public override void OnPointerEnter(PointerEvent e)
    {
        base.OnPointerEnter(e);
        if (!isPress)
            isInside = true;
    }

    public override void OnPointerExit(PointerEvent e)
    {
        base.OnPointerExit(e);
        isInside = false;
    }

    public override void OnPointerUp(PointerEvent e)
    {
        ReleaseGroup(); // also after a hold, or the group would stay locked
        base.OnPointerUp(e);
        if (!isPress)
            return;
        isPress = false;
        m_is_receivable_click = true;
        if (IsWorking && m_is_enable_flick && Has(EventType.Flick))
            CheckFlick(e.Position - m_press_position);
        m_time_pressing = 0;
    }

    private void CheckFlick(Vector2 way)
    {
        if (App.Current.Clock.RealTime - m_time_flicking > m_flick_threshold)
            return;
        float limit = FLICK_DISTANCE_RATIO * Math.Max(App.Current.Window.Width, App.Current.Window.Height);
        if (way.LengthSquared() < limit * limit)
            return;
        m_time_flicking = 0;
        m_on_flick.Invoke(way);
        m_is_receivable_click = false;
    }

    public override void OnPointerClick(PointerEvent e)
    {
        if (!IsEnableClick() || !HasSeenLastClick(e.DownFrame))
            return;
        int screens = Screens();
        Meant.executeClick();
        (s_last_place, s_last_screens) = (e.Position, screens);
    }

    private ButtonEx Meant => HasNothingToDo && Plate is { IsWorking: true } plate ? plate : this;

    private bool HasNothingToDo => Clicked.ListenerCount + Clicked.Bound.Count == 0;

    /// <summary>What it stands on: an icon that only answers to a long press leaves a tap to it.</summary>
    private ButtonEx? Plate => Transform.Parent.OrNull()?.GameObject.GetComponentInParent<ButtonEx>();

    private bool IsEnableClick() =>
        IsWorking && Has(EventType.Click) && m_is_receivable_click && (IsValidTime() || m_counts && s_last_clicked == InstanceId);

    /// <summary>The moment after a click in which all buttons rest has passed.</summary>
    internal static bool IsValidTime()
    {
        double passed = App.Current.Clock.UnscaledTime - s_last_click;
        return !ReferenceEquals(s_last_run, App.Current) || passed > TIME_IGNORE_RAPID_CLICK;
    }

    /// <summary>On a slow machine a second tap can wait longer than that moment, and still mean what the first one has changed.</summary>
    private static bool HasSeenLastClick(int down_frame) =>
        !ReferenceEquals(s_last_run, App.Current) || down_frame > s_last_frame_trigger + 1;

    /// <summary>Who clicks twice where once is enough doesn't mean what has come under the finger since, be it the same key on another
    /// screen.</summary>
    private bool IsSecondOfDouble(PointerEvent e) =>
        s_last_place is { } place
        && ReferenceEquals(s_last_run, App.Current)
        && App.Current.Clock.UnscaledTime - s_last_click < TIME_OF_DOUBLE_CLICK
        && (e.Position - place).Length() < REACH_OF_DOUBLE_CLICK * (Face?.Canvas.OrNull()?.ScaleFactor ?? 1)
        && !(s_last_clicked == Meant.InstanceId && (m_counts || s_last_screens == Screens()));

    /// <summary>Another number once a screen has come or gone.</summary>
    private static int Screens()
    {
        var standing = new HashCode();
        foreach (SceneID id in SceneStock.SCENE_IDS.Where(SceneStock.Contains))
            standing.Add(id);
        return standing.ToHashCode();
    }

    protected virtual void executeClick()
    {
        m_is_receivable_click = false;
        m_time_flicking = 0;
        RememberClick(this);
        int down_frame = m_down_frame > 0 ? m_down_frame : App.Current.Clock.FrameNumber;
        m_down_frame = 0;
        if (m_turns_page)
            StandingPicture.Over(Click);
        else
            Click();

        void Click()
        {
            SoundStock.OnTapped(down_frame);
            if (!IsDestroyed)
                base.OnPointerClick(new PointerEvent());
        }
    }

    private static void RememberClick(ButtonEx? clicked = null) =>
        (s_last_run, s_last_frame_trigger, s_last_click, s_last_clicked, s_last_place) = (
            App.Current,
            App.Current.Clock.FrameNumber,
            App.Current.Clock.UnscaledTime,
            clicked?.InstanceId ?? 0,
            null
        );

    /// <summary>For what answers to touches beside buttons: it rests with them, and they with it.</summary>
    internal static bool TakeClick(int down_frame)
    {
        if (!IsValidTime() || !HasSeenLastClick(down_frame))
            return false;
        RememberClick();
        return true;
    }

    private void ReleaseGroup()
    {
        m_locked_group.OrNull()?.Release(this);
        m_locked_group = null;
    }
}
