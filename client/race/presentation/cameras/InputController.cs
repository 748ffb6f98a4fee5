using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Fingers as a camera understands them: drags and pinches. Touches that belong to the interface don't count.</summary>
/// <param name="in_canvas_units">For what turns: as far in a small window as in a large one. What follows the finger needs pixels.</param>
public sealed class InputController(bool in_canvas_units = false) : Disposable
{
    /// <summary>Differences since the last frame.</summary>
    public struct InputData
    {
        public Vector2 MoveDiff;

        /// <summary>Positive when the fingers spread.</summary>
        public float ZoomDiff;

        /// <summary>How many times as far apart they are now.</summary>
        public float Spread;
        public bool IsInput,
            IsMove,
            IsZoom,
            IsMultiInput;
    }

    private readonly record struct PointData(Vector2 Center, float DistanceSq, bool IsMultiInput);

    private Func<bool> m_is_ignore_input_func = IsIgnoreInput;
    private PointData m_prev,
        m_current;
    private InputData m_result;

    /// <summary>Steps too small to count: a slow finger gets as far as a quick one, a trembling one nowhere.</summary>
    private Vector2 m_rest;
    private bool m_backup_is_multi;

    public InputData Result => m_result;
    public bool IsEnable { get; private set; }

    public void Begin()
    {
        if (IsEnable)
            return;
        m_backup_is_multi = CommonInput.IsInputMulti;
        CommonInput.IsInputMulti = IsEnable = true;
    }

    public void End()
    {
        if (!IsEnable)
            return;
        CommonInput.IsInputMulti = m_backup_is_multi;
        IsEnable = false;
    }

    /// <summary>None: the usual test.</summary>
    public void SetIsIgnoreInputFunction(Func<bool>? is_ignore_function) => m_is_ignore_input_func = is_ignore_function ?? IsIgnoreInput;

    /// <summary>Something of the interface is selected, or one of two fingers lies on it.</summary>
    public static bool IsIgnoreInput() =>
        App.Current.Interface.Selected.OrNull() is not null
        || CommonInput.IsInput(1) && (CommonInput.IsPointOver(0) || CommonInput.IsPointOver(1));

    public bool CheckIsInput() => m_result.IsInput = CommonInput.IsInput(0) && !m_is_ignore_input_func();

    /// <summary>The first moment of a touch.</summary>
    public void Ready()
    {
        if (!m_result.IsInput)
            return;
        m_prev = m_current = Sample();
        m_result = new InputData { IsInput = true };
        m_rest = Vector2.Zero;
    }

    /// <param name="move_threshold">Smaller steps are a trembling hand, until they add up.</param>
    public void Update(float move_threshold, float zoom_threshold)
    {
        if (!m_result.IsInput)
            return;
        m_prev = m_current;
        m_current = Sample();
        CheckMove(move_threshold * move_threshold);
        CheckZoom(zoom_threshold * zoom_threshold);
    }

    private PointData Sample()
    {
        bool is_multi = CommonInput.IsInput(1);
        Vector2 first = Position(0),
            second = is_multi ? Position(1) : first;
        return new PointData((first + second) / 2, Vector2.DistanceSquared(first, second), is_multi);
    }

    private Vector2 Position(int finger) => in_canvas_units ? CommonInput.GetCanvasPosition(finger) : CommonInput.GetPosition(finger);

    private void CheckMove(float least)
    {
        m_result.IsMove = m_result.IsMultiInput = false;
        if (m_current.IsMultiInput != m_prev.IsMultiInput)
        {
            m_rest = Vector2.Zero;
            return; // a finger more or less moves the middle, and nobody meant that
        }
        Vector2 moved = m_current.Center - m_prev.Center + m_rest,
            way = moved;
        if (way.X * way.X < least)
            way.X = 0;
        if (way.Y * way.Y < (m_current.IsMultiInput ? least : least * 2))
            way.Y = 0;
        m_result.MoveDiff = way;
        m_result.IsMove = way.LengthSquared() > least;
        m_rest = m_result.IsMove ? moved - way : moved;
        m_result.IsMultiInput = m_current.IsMultiInput;
    }

    private void CheckZoom(float least)
    {
        m_result.IsZoom = false;
        m_result.Spread = 1;
        if (!m_current.IsMultiInput || !m_prev.IsMultiInput)
            return;
        if (m_current.DistanceSq > 0 && m_prev.DistanceSq > 0)
            m_result.Spread = MathF.Sqrt(m_current.DistanceSq / m_prev.DistanceSq);
        float change = m_current.DistanceSq - m_prev.DistanceSq;
        m_result.IsZoom = Math.Abs(change) > least;
        m_result.ZoomDiff = m_result.IsZoom ? MathF.Sign(change) * MathF.Sqrt(Math.Abs(change)) : 0;
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            End();
        base.Dispose(disposing);
    }
}
