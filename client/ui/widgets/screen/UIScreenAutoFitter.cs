/*
 * Sizes its element to the canvas, or to the window where there is no canvas, on each update. A
 * stretched element gets new offsets every time and never rests. Any other is scaled with its
 * proportions kept, and the component disables itself once the size has stayed equal for
 * CHECK_COUNT updates. Enabling it again resets the count and starts the fitting anew.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Fits an element to the canvas by width or height, and rests when its size has stood for a while.</summary>
public sealed class UIScreenAutoFitter : Component
{
    public enum MatchMode
    {
        Width,
        Height,
    }

    private const int CHECK_COUNT = 30;

    [SceneData]
    private MatchMode m_match_mode = MatchMode.Height;

    [SceneData]
    private bool m_is_reffiting = true;

    [SceneData]
    private bool m_is_rescaling;
    private RectTransform? m_scaler_rect;
    /// <summary>
    /// Holds the element's last fitted size, which is compared with the next one, and not the
    /// canvas resolution.
    /// </summary>
    private Vector2 m_last_resolution;
    private short m_same_check_count;

    public MatchMode CurrentMathMode => m_match_mode;
    private bool IsStretched => RectTransform!.AnchorMin == Vector2.Zero && RectTransform.AnchorMax == Vector2.One;

    protected override void OnEnabled() => (m_last_resolution, m_same_check_count) = (Vector2.Zero, 0);

    public void ChangeMatchMode(MatchMode mode)
    {
        if (m_match_mode == mode)
            return;
        m_match_mode = mode;
        // Fits right away, because OnUpdate may have come to rest already.
        Fit();
    }

    protected override void OnUpdate() => Fit();

    private void Fit()
    {
        if (RectTransform is not { } target)
            return;
        m_scaler_rect ??= CanvasWay.CanvasOf(this);
        Vector3 scale = CanvasWay.InverseScale(target, m_scaler_rect);
        Vector2 resolution = (m_scaler_rect?.SizeDelta ?? App.Current.Window.Size) * new Vector2(scale.X, scale.Y);
        if (IsStretched)
        {
            (target.OffsetMin, target.OffsetMax) = CanvasWay.StretchOffsets(target, m_scaler_rect, resolution);
            if (m_is_rescaling)
                target.LocalScale = scale;
            return;
        }
        Vector2 size = target.SizeDelta;
        // A side of zero would be divided by below.
        if (size.X <= 0 || size.Y <= 0)
            return;
        // On a 1920x1080 canvas with Height, 800x600 becomes 1440x1080; refitting then sees 480
        // uncovered in width and enlarges it to 1920x1440, so the canvas is covered and the height
        // overhangs.
        size *= m_match_mode == MatchMode.Height ? resolution.Y / size.Y : resolution.X / size.X;
        if (m_is_reffiting && m_match_mode == MatchMode.Height && resolution.X > size.X)
            size *= resolution.X / size.X;
        if (m_is_reffiting && m_match_mode == MatchMode.Width && resolution.Y > size.Y)
            size *= resolution.Y / size.Y;
        // Takes back the summed local positions of the nodes in between, so that their offsets
        // don't shift the element.
        target.LocalPosition = -CanvasWay.Between(target, m_scaler_rect).Aggregate(Vector3.Zero, (sum, node) => sum + node.LocalPosition);
        target.SizeDelta = size;

        m_same_check_count = size == m_last_resolution ? (short)(m_same_check_count + 1) : (short)0;
        m_last_resolution = size;
        if (m_same_check_count >= CHECK_COUNT)
            Enabled = false;
    }
}
