/*
 * Holds three effects that rewrite a graphic's triangle list in Change. The two outlines call
 * AddShifted once for each copy, so the list grows by the graphic's vertex count each time. The
 * blend recolours the vertices in place and adds none. The public setters go through Set, which
 * marks the graphic dirty only when the value differs.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>An outline of copies that stand in a circle.</summary>
public sealed class UICircleOutline : GraphicEffect
{
    [SceneData]
    private Color m_effect_color = new(0, 0, 0, 0.5f);

    [SceneData]
    private float m_effect_distance = 1;

    [SceneData]
    private int m_effect_number = 4;

    [SceneData]
    private bool m_use_graphic_alpha = true;

    public void ChangeColor(Color color) => Set(ref m_effect_color, color);

    public override void Change(List<UiVertex> triangles)
    {
        // AddShifted moves this on to where the untouched graphic now begins, so each turn copies
        // the graphic and not earlier copies. With 6 vertices and 4 copies the list ends at 30,
        // the last 6 being the graphic.
        int start = 0;
        // Four copies stand right, up, left and down; a number of zero or less adds none.
        for (int k = 0; k < m_effect_number; k++)
        {
            (float sin, float cos) = MathF.SinCos(MathF.Tau * k / m_effect_number);
            AddShifted(triangles, ref start, new Vector2(cos, sin) * m_effect_distance, m_effect_color, m_use_graphic_alpha);
        }
    }
}

/// <summary>An outline of copies on a grid.</summary>
public sealed class UIBoxOutline : GraphicEffect
{
    [SceneData]
    private Color m_effect_color = new(0, 0, 0, 0.5f);

    [SceneData]
    private Vector2 m_effect_distance = new(2, 2);

    [SceneData]
    private bool m_use_graphic_alpha = true;

    public Color EffectColor
    {
        get => m_effect_color;
        set => Set(ref m_effect_color, value);
    }

    public override void Change(List<UiVertex> triangles)
    {
        // The casts cut fractions off. (2, 2) gives 5 x 5 places less the middle, so 24 copies; a
        // negative distance on either axis gives none.
        int start = 0,
            width = (int)m_effect_distance.X,
            height = (int)m_effect_distance.Y;
        for (int x = -width; x <= width; x++)
        for (int y = -height; y <= height; y++)
            if (x != 0 || y != 0)
                AddShifted(triangles, ref start, new Vector2(x, y), m_effect_color, m_use_graphic_alpha);
    }
}

/// <summary>Blends all corners with a colour; each keeps its own alpha.</summary>
public sealed class UIBlendColor : GraphicEffect
{
    public enum BlendModes
    {
        None,
        Multiply,
        Additive,
        Subtractive,
        Override,
    }

    [SceneData]
    private BlendModes m_blend_mode;

    [SceneData]
    private Color m_blend_color = Color.White;

    public BlendModes BlendMode
    {
        get => m_blend_mode;
        set => Set(ref m_blend_mode, value);
    }
    public Color BlendColor
    {
        get => m_blend_color;
        set => Set(ref m_blend_color, value);
    }

    public override void Change(List<UiVertex> triangles)
    {
        Color b = m_blend_color;
        for (int i = 0; i < triangles.Count; i++)
        {
            Color c = triangles[i].Color;
            // Sums stop at 1 and differences at 0: 0.7 + 0.5 gives 1, 0.3 - 0.5 gives 0.
            Color mixed = m_blend_mode switch
            {
                BlendModes.Multiply => c * b,
                BlendModes.Additive => new Color(Math.Min(c.R + b.R, 1), Math.Min(c.G + b.G, 1), Math.Min(c.B + b.B, 1)),
                BlendModes.Subtractive => new Color(Math.Max(c.R - b.R, 0), Math.Max(c.G - b.G, 0), Math.Max(c.B - b.B, 0)),
                BlendModes.Override => b,
                _ => c,
            };
            triangles[i] = triangles[i] with { Color = mixed.WithAlpha(c.A) };
        }
    }
}
