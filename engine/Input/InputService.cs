using System.Numerics;

namespace Tavrin.Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Still,
    Ended,
    Cancelled,
}

/// <summary>One finger in this frame; pixels from the bottom left.</summary>
public readonly record struct Touch(int Id, Vector2 Position, Vector2 Delta, TouchPhase Phase)
{
    /// <summary>In this frame the finger was known to be down; its begin may be told in a later one, after the touch before it.</summary>
    public int DownFrame { get; init; }
}

/// <summary>A pressed key by its name ("Left", "Return", "A"), or letters that were typed.</summary>
public readonly record struct KeyStroke(string Key, string Text);

/// <summary>Fingers, keys and text. The mouse is finger 0; right or middle drag plays two fingers, the wheel a pinch.</summary>
public sealed class InputService
{
    private readonly List<Touch> m_touches = [];
    private readonly List<(int id, Vector2 at, TouchPhase phase, int frame)> m_coming = [];

    /// <summary>Up to three.</summary>
    public IReadOnlyList<Touch> Touches => m_touches;
    public bool IsMultiTouch { get; set; } = true;

    /// <summary>Escape was released in this frame, and nobody has taken it yet.</summary>
    public bool IsBackReleased { get; private set; }

    /// <summary>Hands the back key to the first who asks in a frame.</summary>
    public bool TakeBack()
    {
        bool isMine = IsBackReleased;
        IsBackReleased = false;
        return isMine;
    }

    /// <summary>What it is meant for comes in a moment: the back key is told again in the next frame.</summary>
    public void PutOffBack() => m_back |= TakeBack();

    /// <summary>Keys and letters of this frame, in the order of the keyboard.</summary>
    public IReadOnlyList<KeyStroke> KeyStrokes => m_strokes;

    public bool IsPressed(string key) => m_strokes.Contains(new KeyStroke(key, Text: ""));

    /// <summary>From its press to its release.</summary>
    public bool IsHeld(string key) => m_held.Contains(key);

    /// <summary>What is being composed.</summary>
    public string Composition { get; private set; } = "";

    /// <summary>The system's; in headless runs a text of its own.</summary>
    public string Clipboard
    {
        get => HasSystemClipboard ? SDL.SDL3.SDL_GetClipboardText() ?? "" : m_clipboard;
        set
        {
            if (HasSystemClipboard)
                SDL.SDL3.SDL_SetClipboardText(value);
            else
                m_clipboard = value;
        }
    }
    private static bool HasSystemClipboard => App.Current.Options is { IsHeadless: false, HasNoDrawing: false };

    /// <summary>Turns of the mouse wheel in this frame and where. Who scrolls by it takes it with <see cref="TakeWheel"/>; else it plays a
    /// pinch.</summary>
    public Vector2 Wheel { get; private set; }
    public Vector2 WheelPosition { get; private set; }

    public Vector2 TakeWheel()
    {
        Vector2 amount = Wheel;
        Wheel = Vector2.Zero;
        return amount;
    }

    public void TurnWheel(Vector2 position, Vector2 amount)
    {
        WheelPosition = position;
        m_wheel += amount;
        MoveMouse();
    }

    /// <summary>The mouse has moved since the last frame, pressed or not, or its wheel was turned.</summary>
    public bool IsMouseMoved { get; private set; }

    public void MoveMouse() => m_mouse_moved = true;

    /// <summary>Plays a finger: scripts, tests and the window's events all come in here and count from the next frame.</summary>
    public void Touch(int id, Vector2 position, TouchPhase phase) => m_coming.Add((id, position, phase, 0));

    public void Type(string text) => m_coming_strokes.Add(new KeyStroke(Key: "", text));

    /// <summary>The key plays finger 0 there until it is released, as soon as a real one would be.</summary>
    public void TouchWith(string key, Vector2 place)
    {
        Touch(0, place, TouchPhase.Began);
        if (IsHeld(key))
            m_finger = (key, place);
        else
            Touch(0, place, TouchPhase.Ended);
    }

    /// <summary>Escape ends a composition first; only without one it is the back key.</summary>
    public void Press(string key)
    {
        m_held.Add(key);
        if (key == "Escape" && (m_composing.Length > 0 || Composition.Length > 0))
        {
            m_composing = "";
            m_has_ended_composition = true;
        }
        else
            m_coming_strokes.Add(new KeyStroke(key, Text: ""));
    }

    public void Release(string key)
    {
        m_held.Remove(key);
        if (m_finger is { } finger && finger.key == key)
        {
            Touch(0, finger.place, TouchPhase.Ended);
            m_finger = null;
        }
        if (key != "Escape")
            return;
        m_back = !m_has_ended_composition;
        m_has_ended_composition = false;
    }

    public void Compose(string text) => m_composing = text;

    private string m_composing = "",
        m_clipboard = "";
    private const float PinchDistance = 40;
    private const int PinchSteps = 3,
        MostTurns = 4; // of one pinch
    private Vector2 m_wheel,
        m_pinch_at;
    private int m_pinch_step;
    private float m_turns,
        m_pinch_turns;
    private List<KeyStroke> m_coming_strokes = [],
        m_strokes = [];
    private readonly HashSet<int> m_changed = [];
    private readonly HashSet<string> m_held = [];
    private (string key, Vector2 place)? m_finger;
    private bool m_back,
        m_has_ended_composition,
        m_mouse_moved;

    internal void BeginFrame()
    {
        (IsMouseMoved, m_mouse_moved) = (m_mouse_moved, false);
        Composition = m_composing;
        m_strokes.Clear();
        (m_strokes, m_coming_strokes) = (m_coming_strokes, m_strokes);
        IsBackReleased = m_back;
        m_back = false;
        TurnToPinch();
        StepPinch();
        Wheel = m_wheel;
        m_wheel = Vector2.Zero;

        for (int i = m_touches.Count - 1; i >= 0; i--)
        {
            if (m_touches[i].Phase is TouchPhase.Ended or TouchPhase.Cancelled)
                m_touches.RemoveAt(i);
            else
                m_touches[i] = m_touches[i] with { Delta = Vector2.Zero, Phase = TouchPhase.Still };
        }
        // One change of phase a finger and frame: a quick tap still has its begin and its end.
        m_changed.Clear();
        for (int i = 0; i < m_coming.Count; i++)
        {
            (int id, Vector2 at, TouchPhase phase, int frame) = m_coming[i];
            if (frame == 0)
                m_coming[i] = (id, at, phase, frame = App.Current.Clock.FrameNumber);
            int known = m_touches.FindIndex(t => t.Id == id);
            if (m_changed.Contains(id))
                continue;
            if (known < 0)
            {
                if (phase == TouchPhase.Began && m_touches.Count < (IsMultiTouch ? 3 : 1))
                {
                    m_touches.Add(new Touch(id, at, Vector2.Zero, phase) { DownFrame = frame });
                    m_changed.Add(id);
                }
                m_coming.RemoveAt(i--);
                continue;
            }
            Touch old = m_touches[known];
            m_touches[known] = old with { Position = at, Delta = old.Delta + at - old.Position, Phase = phase };
            if (phase != TouchPhase.Moved)
                m_changed.Add(id);
            m_coming.RemoveAt(i--);
        }
    }

    /// <summary>Turns that come during a pinch make the next one longer: who spins the wheel gets as far as who turns it slowly.</summary>
    private void TurnToPinch()
    {
        if (Wheel.Y * m_turns < 0)
            m_turns = 0;
        m_turns += Wheel.Y;
        if (m_turns == 0 || m_pinch_step > 0)
            return;
        if (!IsMultiTouch || m_touches.Exists(static touch => touch.Phase != TouchPhase.Cancelled))
            m_turns = 0;
        else if (m_touches.Count == 0)
        {
            m_pinch_step = 1;
            m_pinch_at = WheelPosition;
            m_pinch_turns = Math.Clamp(m_turns, -MostTurns, MostTurns);
            m_turns = 0;
        }
    }

    /// <summary>Two fingers that move apart (turns up) or together, a step a frame. They press no key on which they end.</summary>
    private void StepPinch()
    {
        if (m_pinch_step == 0)
            return;
        float way = PinchDistance * Math.Max(1, Math.Abs(m_pinch_turns)),
            moved = way * Math.Min(m_pinch_step - 1, PinchSteps) / PinchSteps,
            distance = PinchDistance + (m_pinch_turns > 0 ? moved : way - moved);
        TouchPhase phase =
            m_pinch_step == 1 ? TouchPhase.Began
            : m_pinch_step > PinchSteps + 1 ? TouchPhase.Cancelled
            : TouchPhase.Moved;
        Touch(0, m_pinch_at - new Vector2(distance, 0), phase);
        Touch(1, m_pinch_at + new Vector2(distance, 0), phase);
        m_pinch_step = phase == TouchPhase.Cancelled ? 0 : m_pinch_step + 1;
    }
}
