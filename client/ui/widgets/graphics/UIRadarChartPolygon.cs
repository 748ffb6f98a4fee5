/*
 * Draws its values as a fan of triangles around a middle point. Setters keep values at 0 or above
 * and mark the graphic dirty; Fill then turns each value into a corner through Corner and Place.
 * GetTextAnchorPointList uses the same two steps, so labels follow the same axes.
 */
using System.Numerics;

namespace Tavrin.Client.Ui;

/// <summary>A filled radar chart; a value is the distance of its corner from the middle, and the first one points up.</summary>
public sealed class UIRadarChartPolygon : Graphic
{
    private const int MIN_VALUES_COUNT = 3,
        MAX_VALUES_COUNT = 30;
    private const float DRAW_MIN_VALUE = 0.01f;

    [SceneData]
    private Color m_base_color = Color.Blue;

    [SceneData]
    private Color m_out_color = Color.Blue;

    [SceneData]
    private float[] m_values = [0, 0, 0];

    [SceneData]
    private float m_radius = 1;

    [SceneData]
    private bool m_use_gradation;

    [SceneData]
    private bool m_is_rounding;

    public int GetValueCount() => m_values.Length;

    public float GetValue(int index) => m_values[index];

    /// <summary>
    /// A copy: writing to it does not reach the chart.
    /// </summary>
    public float[] GetValues() => [.. m_values];

    public void SetValue(int index, float value)
    {
        // The index is not clamped; one outside the array throws.
        m_values[index] = Math.Max(value, 0);
        MarkDirty();
    }

    public void SetValueCount(int count)
    {
        // A count outside 3 to 30 is ignored. Growing adds zeros at the end, shrinking drops the
        // last values.
        if (count is < MIN_VALUES_COUNT or > MAX_VALUES_COUNT || count == m_values.Length)
            return;
        Array.Resize(ref m_values, count);
        MarkDirty();
    }

    public void SetValues(IReadOnlyList<float>? values)
    {
        // Fewer than 3 values are ignored and those after the 30th are dropped.
        if (values is null || values.Count < MIN_VALUES_COUNT)
            return;
        m_values = [.. values.Take(MAX_VALUES_COUNT).Select(v => Math.Max(v, 0))];
        MarkDirty();
    }

    /// <summary>Where the labels of the axes belong: a little outside the largest value, in the element's coordinates.</summary>
    public List<Vector2> GetTextAnchorPointList() => [.. m_values.Select((_, i) => Place(Corner(i, 1.15f, rounds: false)))];

    private Vector2 Corner(int axis, float value, bool rounds)
    {
        // The lower limit keeps a corner of value 0 off the middle, so its direction survives.
        value = Math.Max(DRAW_MIN_VALUE, value);
        float distance = rounds && m_radius < value ? m_radius : value * m_radius;
        (float sin, float cos) = MathF.SinCos(axis * MathF.Tau / m_values.Length);
        // Sine comes first, so axis 0 points up and the rest follow clockwise: of four axes, axis
        // 1 points right.
        return new Vector2(sin, cos) * distance;
    }

    private Vector2 Place(Vector2 chart) => RectTransform is { } node ? (chart - node.Pivot) * node.Rect.Size : chart;

    protected override void Fill(List<UiVertex> triangles)
    {
        int count = m_values.Length;
        if (count < MIN_VALUES_COUNT)
            return;
        var middle = new UiVertex(Place(Vector2.Zero), m_base_color * Color, default);
        // The remainder closes the ring: with 3 values the last triangle joins corners 0 and 2.
        for (int i = 0; i < count; i++)
        {
            triangles.Add(middle);
            triangles.Add(At((i + 1) % count));
            triangles.Add(At(i));
        }

        UiVertex At(int axis) =>
            new(
                Place(Corner(axis, m_values[axis], m_is_rounding)),
                (m_use_gradation ? Color.Lerp(m_base_color, m_out_color, m_values[axis]) : m_base_color) * Color,
                default
            );
    }
}
