/*
 * Turns the raw touches of each frame into finger states that screens can poll through static
 * methods. OnUpdate feeds one slot per finger by comparing its touch with the slot's last
 * position, and then looks for a pinch if SetGestureState has chosen DETECT. The static questions
 * read the slots of the one living instance and answer with nothing when it is missing or
 * disabled, except GetPushPositionIgnoreEnable, which passes over the disabling. Pushes, releases,
 * flicks and pinches hold for a single frame, so they have to be asked for in each frame.
 */
using System.Numerics;

namespace Tavrin.Client.Shell;

/// <summary>Fingers as screens ask for them: pushed, held, released, flicked, pinched. Rests while the input cover blocks.</summary>
[Order(-1000)]
public sealed class CommonInput : Component
{
    public enum GestureState
    {
        WAIT,
        DETECT,
    }

    public enum DigitalCrossFlick
    {
        NULL,
        LEFT,
        TOP,
        RIGHT,
        BOTTOM,
    }

    public const int INPUT_COUNT_MAX = 3;
    private const float FLICK_IN_CROSS_THRESHOLD = 0.707106f;

    private struct FingerInfo
    {
        public bool is_touched,
            is_pushed,
            is_pulled,
            is_flick;
        public Vector2 touch_input_pos,
            flick_input_vec;
        public float flick_input_len;
    }

    private static CommonInput? s_instance;

    /// <summary>Pixels within one frame from which a movement counts as a flick.</summary>
    [SceneData]
    private float flick_in_length = 1;

    /// <summary>
    /// Degrees by which the two motions of a pinch may miss being exactly opposite.
    /// </summary>
    [SceneData]
    private float pinch_inout_angle = 60;

    private readonly FingerInfo[] m_finger_info = new FingerInfo[INPUT_COUNT_MAX];
    private bool m_is_enabled = true,
        m_is_pinch_in,
        m_is_pinch_out;
    private GestureState m_state;
    private float m_pinch_length;

    /// <summary>
    /// Only hides the input from those who ask: OnUpdate goes on feeding the slots. A finger that
    /// came down meanwhile is therefore held, not pushed, when input returns. Without a living
    /// instance this reads false and setting it does nothing.
    /// </summary>
    public static new bool Enabled
    {
        get => s_instance.IsAlive() && s_instance.m_is_enabled;
        set
        {
            if (s_instance.IsAlive())
                s_instance.m_is_enabled = value;
        }
    }

    public static bool IsInputMulti
    {
        get => App.Current.Input.IsMultiTouch;
        set => App.Current.Input.IsMultiTouch = value;
    }

    /// <summary>
    /// Empties the slots too, so a finger that stays down counts as pushed again at the next
    /// update. Answers false if there is no instance to take the state.
    /// </summary>
    public static bool SetGestureState(GestureState state)
    {
        if (!s_instance.IsAlive())
            return false;
        s_instance.m_state = state;
        Array.Clear(s_instance.m_finger_info);
        s_instance.m_is_pinch_in = false;
        s_instance.m_is_pinch_out = false;
        return true;
    }

    /// <summary>
    /// The cast lets one comparison refuse both ends: -1 becomes a huge number and fails like 3
    /// does. The caller gets a copy, so changing it leaves the slot alone.
    /// </summary>
    private static FingerInfo Finger(int finger) => Enabled && (uint)finger < INPUT_COUNT_MAX ? s_instance!.m_finger_info[finger] : default;

    public static bool IsInput(int finger = 0) => Finger(finger).is_touched;

    /// <summary>The first frame of the touch.</summary>
    public static bool IsPush(int finger = 0) => Finger(finger).is_pushed;

    public static bool IsPull(int finger = 0) => Finger(finger).is_pulled;

    public static Vector2 GetPosition(int finger = 0) => Finger(finger).touch_input_pos;

    /// <summary>The same way across the window is as far in a small one as in a large one.</summary>
    public static Vector2 GetCanvasPosition(int finger = 0) =>
        GetPosition(finger) / (DialogRoot.GetInstance?.GetComponentInParent<Canvas>()?.ScaleFactor ?? 1);

    public static Vector3 GetPosition3D(int finger = 0) => new(GetPosition(finger), 0);

    /// <summary>Also while the input rests.</summary>
    public static bool GetPushPositionIgnoreEnable(out Vector3 position, int finger = 0)
    {
        position = default;
        // Reads the slot directly because Finger would give an empty one while input is disabled;
        // the checks for instance and range are therefore repeated here.
        if (!s_instance.IsAlive() || (uint)finger >= INPUT_COUNT_MAX || !s_instance.m_finger_info[finger].is_pushed)
            return false;
        position = new Vector3(s_instance.m_finger_info[finger].touch_input_pos, 0);
        return true;
    }

    public static bool GetFlick(out Vector2 direction, out float length) => GetFlick(0, out direction, out length);

    public static bool GetFlick(int finger, out Vector2 direction, out float length)
    {
        FingerInfo info = Finger(finger);
        (direction, length) = info.is_flick ? (info.flick_input_vec, info.flick_input_len) : default;
        return info.is_flick;
    }

    /// <summary>
    /// The direction has length 1, so the threshold, about the cosine of 45 degrees, splits the
    /// circle into four quarters. (0.8, 0.6) is RIGHT, while (0.6, 0.8) falls through to TOP.
    /// </summary>
    public static DigitalCrossFlick GetDigitalCrossFlick(int finger = 0)
    {
        if (!GetFlick(finger, out Vector2 direction, out _))
            return DigitalCrossFlick.NULL;
        if (direction.X >= FLICK_IN_CROSS_THRESHOLD)
            return DigitalCrossFlick.RIGHT;
        if (direction.X <= -FLICK_IN_CROSS_THRESHOLD)
            return DigitalCrossFlick.LEFT;
        return direction.Y > 0 ? DigitalCrossFlick.TOP : DigitalCrossFlick.BOTTOM;
    }

    public static bool GetPinchIn(out float length) => GetPinch(s_instance.IsAlive() && s_instance.m_is_pinch_in, out length);

    public static bool GetPinchOut(out float length) => GetPinch(s_instance.IsAlive() && s_instance.m_is_pinch_out, out length);

    private static bool GetPinch(bool is_detected, out float length)
    {
        // Enabled is true only with a living instance, which is why the length can be read without
        // another check.
        is_detected &= Enabled;
        length = is_detected ? s_instance!.m_pinch_length : 0;
        return is_detected;
    }

    /// <summary>The finger touches an element of the interface.</summary>
    public static bool IsPointOver(int finger = 0)
    {
        if (!IsInput(finger))
            return false;
        var hits = new List<Graphic>();
        App.Current.Interface.ElementsAt(GetPosition(finger), hits);
        return hits.Count > 0;
    }

    protected override void OnCreated()
    {
        s_instance = this;
        IsInputMulti = false;
    }

    protected override void OnUpdate()
    {
        // The slots come first, as DetectPinch works on this frame's positions and flicks.
        for (int i = 0; i < INPUT_COUNT_MAX; i++)
            Feed(ref m_finger_info[i], i);
        m_is_pinch_in = false;
        m_is_pinch_out = false;
        m_pinch_length = 0;
        if (m_state == GestureState.DETECT)
            DetectPinch();
    }

    private void Feed(ref FingerInfo info, int finger)
    {
        Vector2? position = null;
        IReadOnlyList<Touch> touches = App.Current.Input.Touches;
        // A touch belongs to the slot whose index equals its Id; other Ids are ignored. An ended
        // or cancelled touch counts as no finger at all.
        for (int i = 0; i < touches.Count; i++)
            if (touches[i].Id == finger && touches[i].Phase is not (TouchPhase.Ended or TouchPhase.Cancelled))
                position = touches[i].Position;
        if (position is not { } now)
        {
            // Pulled is true only in the first frame without the finger, as is_touched is cleared
            // right after. The last position stays, so a screen can still ask where the finger was
            // lifted.
            info.is_pulled = info.is_touched;
            info.is_touched = info.is_pushed = info.is_flick = false;
            return;
        }
        if (info.is_touched)
        {
            // The old position is needed here, so it is overwritten only at the end. From (10, 10)
            // to (13, 14) the length is 5 and the direction (0.6, 0.8); a finger at rest gets a
            // zero direction instead of a division by zero.
            Vector2 move = now - info.touch_input_pos;
            info.is_pushed = false;
            info.flick_input_len = move.Length();
            info.flick_input_vec = info.flick_input_len > 0 ? move / info.flick_input_len : default;
            info.is_flick = info.flick_input_len > flick_in_length;
        }
        else
            info.is_pushed = true;
        info.is_touched = true;
        info.is_pulled = false;
        info.touch_input_pos = now;
    }

    private void DetectPinch()
    {
        ref FingerInfo a = ref m_finger_info[0],
            b = ref m_finger_info[1];
        if (!a.is_touched || !b.is_touched || !a.is_flick && !b.is_flick)
            return;
        m_pinch_length = (a.is_flick ? a.flick_input_len : 0) + (b.is_flick ? b.flick_input_len : 0);
        // A resting finger is given the opposite of the other's motion, so one moving finger is
        // enough for a pinch.
        Vector2 motion_a = a.is_flick ? a.flick_input_vec : -b.flick_input_vec,
            motion_b = b.is_flick ? b.flick_input_vec : -a.flick_input_vec;
        // At 60 degrees the limit is -0.5: motions (1, 0) and (-0.8, 0.6) give -0.8 and pass,
        // while (1, 0) and (0, 1) give 0 and don't.
        if (Vector2.Dot(motion_a, motion_b) >= -MathF.Cos(pinch_inout_angle * MathF.PI / 180))
            return;
        // Moving towards the other finger is a pinch in. With a at (0, 0), b at (100, 0) and
        // motion (1, 0) the product is 100, so in; motion (-1, 0) means out.
        m_is_pinch_in = Vector2.Dot(motion_a, b.touch_input_pos - a.touch_input_pos) >= 0;
        m_is_pinch_out = !m_is_pinch_in;
    }
}

/// <summary>What lies under the current touch.</summary>
public static class UIRaycastWrapper
{
    /// <summary>Topmost first; with push timing only in the first frame of the touch.</summary>
    public static IReadOnlyList<Graphic> GetCurrentTouchRaycast(bool push_timing)
    {
        // Both questions are false while CommonInput is disabled, so the list is empty then, too.
        if (!(push_timing ? CommonInput.IsPush() : CommonInput.IsInput()))
            return [];
        var hits = new List<Graphic>();
        App.Current.Interface.ElementsAt(CommonInput.GetPosition(), hits);
        return hits;
    }
}
