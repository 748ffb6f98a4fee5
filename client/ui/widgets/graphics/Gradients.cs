/*
 * Tints the vertices of a graphic by where they lie in their bounds. Change measures the whole
 * graphic, or each block of six vertices for a split text, and turns a position into two shares
 * from 0 to 1. Tint makes the new colour of them: UIGradientColor multiplies colours,
 * UIGradientAlpha changes only the opacity. Both start from the vertex's own colour, so effects
 * add to it and don't replace it.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>Two gradients, upright and across, over the whole graphic or over each character by itself.</summary>
public abstract class UIGradient : GraphicEffect
{
    /// <summary>
    /// Two triangles for a character. Splitting counts on each character, blanks included, filling
    /// exactly six places in the list.
    /// </summary>
    private const int TEXT_VERTEX_SIZE = 6;

    [SceneData]
    private float m_gradient_offset_vertical;

    [SceneData]
    private float m_gradient_offset_horizontal;

    [SceneData]
    private bool m_split_text_gradient;

    /// <summary>
    /// Shifts the shares: at 1 all vertices get the top colour, at -1 all get the bottom one.
    /// </summary>
    public float GradientOffsetVertical
    {
        get => m_gradient_offset_vertical;
        set => Set(ref m_gradient_offset_vertical, Math.Clamp(value, -1, 1));
    }
    public float GradientOffsetHorizontal
    {
        get => m_gradient_offset_horizontal;
        set => Set(ref m_gradient_offset_horizontal, Math.Clamp(value, -1, 1));
    }
    public bool SplitTextGradient
    {
        get => m_split_text_gradient;
        set => Set(ref m_split_text_gradient, value);
    }

    public override void Change(List<UiVertex> triangles)
    {
        Vector2 low = default,
            size = default;
        for (int i = 0; i < triangles.Count; i++)
        {
            // Measures once for each block and keeps the result for the vertices after it: for 12
            // vertices at 0 and 6 when split, otherwise only at 0.
            if (i == 0 || m_split_text_gradient && i % TEXT_VERTEX_SIZE == 0)
                (low, size) = Bounds(triangles, i, m_split_text_gradient ? TEXT_VERTEX_SIZE : triangles.Count);
            UiVertex v = triangles[i];
            // With low 10, size 40 and a vertex at 30 the share is 0.5; an offset of 0.25 makes it
            // 0.75. A side without extent gives 0 and no division by zero.
            float y = (size.Y > 0 ? (v.Position.Y - low.Y) / size.Y : 0) + m_gradient_offset_vertical,
                x = (size.X > 0 ? (v.Position.X - low.X) / size.X : 0) + m_gradient_offset_horizontal;
            triangles[i] = v with { Color = Tint(v.Color, Math.Clamp(x, 0, 1), Math.Clamp(y, 0, 1)) };
        }
    }

    /// <summary>
    /// Both shares come clamped to 0 to 1; x runs from left to right, y from bottom to top.
    /// </summary>
    protected abstract Color Tint(Color color, float x, float y);

    /// <summary>Blanks of a text cover nothing and don't count.</summary>
    private static (Vector2 low, Vector2 size) Bounds(List<UiVertex> triangles, int start, int count)
    {
        Vector2 low = new(float.MaxValue),
            high = new(float.MinValue);
        // The last block may be shorter than count, so the end of the list limits it.
        for (int i = start; i < Math.Min(start + count, triangles.Count); i++)
        {
            if (triangles[i] == default)
                continue;
            low = Vector2.Min(low, triangles[i].Position);
            high = Vector2.Max(high, triangles[i].Position);
        }
        // If no vertex counted, low is still above high; the empty box then makes Change use 0 for
        // both shares.
        return low.X > high.X ? (Vector2.Zero, Vector2.Zero) : (low, high - low);
    }
}

/// <summary>
/// Multiplies both gradients into the colour. White is the neutral factor, so a side left at its
/// default changes nothing.
/// </summary>
public sealed class UIGradientColor : UIGradient
{
    [SceneData]
    private Color m_color_top = Color.White;

    [SceneData]
    private Color m_color_bottom = Color.White;

    [SceneData]
    private Color m_color_left = Color.White;

    [SceneData]
    private Color m_color_right = Color.White;

    public Color ColorTop
    {
        get => m_color_top;
        set => Set(ref m_color_top, value);
    }
    public Color ColorBottom
    {
        get => m_color_bottom;
        set => Set(ref m_color_bottom, value);
    }
    public Color ColorLeft
    {
        get => m_color_left;
        set => Set(ref m_color_left, value);
    }
    public Color ColorRight
    {
        get => m_color_right;
        set => Set(ref m_color_right, value);
    }

    protected override Color Tint(Color color, float x, float y) =>
        color * Color.Lerp(m_color_bottom, m_color_top, y) * Color.Lerp(m_color_left, m_color_right, x);
}

/// <summary>
/// Fades by the product of both gradients and leaves the hue alone; 1 on all four sides changes
/// nothing.
/// </summary>
public sealed class UIGradientAlpha : UIGradient
{
    [SceneData]
    private float m_alpha_top = 1;

    [SceneData]
    private float m_alpha_bottom = 1;

    [SceneData]
    private float m_alpha_left = 1;

    [SceneData]
    private float m_alpha_right = 1;

    public float AlphaTop
    {
        get => m_alpha_top;
        set => Set(ref m_alpha_top, Math.Clamp(value, 0, 1));
    }
    public float AlphaBottom
    {
        get => m_alpha_bottom;
        set => Set(ref m_alpha_bottom, Math.Clamp(value, 0, 1));
    }
    public float AlphaLeft
    {
        get => m_alpha_left;
        set => Set(ref m_alpha_left, Math.Clamp(value, 0, 1));
    }
    public float AlphaRight
    {
        get => m_alpha_right;
        set => Set(ref m_alpha_right, Math.Clamp(value, 0, 1));
    }

    /// <summary>
    /// For alpha 1, bottom 0, top 1 and y 0.25 the upright factor is 0.25; left 0.5, right 1 and x
    /// 0.5 give 0.75, together 0.1875. The result is clamped because values from scene data don't
    /// pass through the setters.
    /// </summary>
    protected override Color Tint(Color color, float x, float y) =>
        color.WithAlpha(
            Math.Clamp(
                color.A * (m_alpha_bottom + (m_alpha_top - m_alpha_bottom) * y) * (m_alpha_left + (m_alpha_right - m_alpha_left) * x),
                0,
                1
            )
        );
}
