/*
 * Adds speed times elapsed seconds to the picture's UV offset on each update and leaves the size
 * of the UV part alone; the mode picks which of the clock's two deltas counts.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Runs the texture of the picture beside it along without end.</summary>
public sealed class UIImageUVScroll : Component
{
    public enum ScrollUpdateMode : byte
    {
        Normal,
        UnscaledTime,
    }

    [SceneData]
    private Vector2 m_scroll_speed;

    [SceneData]
    private ScrollUpdateMode m_update_mode;

    [SceneData]
    private RawImage m_image = null!;

    /// <summary>Texture widths a second.</summary>
    public Vector2 ScrollSpeed
    {
        get => m_scroll_speed;
        set => m_scroll_speed = value;
    }
    public ScrollUpdateMode UpdateMode
    {
        get => m_update_mode;
        set => m_update_mode = value;
    }

    protected override void OnUpdate()
    {
        float seconds = m_update_mode == ScrollUpdateMode.Normal ? App.Current.Clock.Delta : App.Current.Clock.UnscaledDelta;
        Rect part = m_image.Uv;
        m_image.Uv = part with { X = Wrap(part.X + m_scroll_speed.X * seconds), Y = Wrap(part.Y + m_scroll_speed.Y * seconds) };

        // Keeps the offset between 0 and 1 in both directions: 1.25 becomes 0.25 and -0.25 becomes
        // 0.75. An ever larger offset would lose float precision.
        static float Wrap(float value) => value - MathF.Floor(value);
    }
}
