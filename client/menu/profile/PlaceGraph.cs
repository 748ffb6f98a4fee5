using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>The places of a row of races as a line; the first place is at the top. A race without a place is a gap.</summary>
public sealed class PlaceGraph : Component
{
    private const float THICKNESS = 6,
        MARK = 16; // where no line leads to a race

    /// <summary>How many fit.</summary>
    [SceneData]
    private int m_races = 50;

    /// <summary>One for each place.</summary>
    [SceneData]
    private RectTransform[] m_guides = [];

    [SceneData]
    private RectTransform m_area = null!;

    [SceneData]
    private Image m_line = null!;
    private readonly List<RectTransform> m_lines = [];

    /// <summary>From one race to the next; a race with gaps around it goes to itself.</summary>
    internal static IEnumerable<(int From, int To)> Lines(IReadOnlyList<int> places)
    {
        bool Has(int race) => race >= 0 && race < places.Count && places[race] > 0;
        for (int i = 0; i < places.Count; i++)
        {
            if (Has(i) && Has(i + 1))
                yield return (i, i + 1);
            else if (Has(i) && !Has(i - 1))
                yield return (i, i);
        }
    }

    /// <param name="columns">What stands above each race; none: as many as fit share the width.</param>
    public void Show(IReadOnlyList<int> places, IReadOnlyList<Component>? columns = null)
    {
        for (int i = 0; i < m_guides.Length; i++)
        {
            HistoryBar.SetHeight(m_guides[i], 1 - i / (m_guides.Length - 1f));
            m_guides[i].GetComponentInChildren<Label>()!.Text = TextTable.GetText("TEXT_ID_PLOFILE_GRAPH_RANK", i + 1);
        }
        App.Current.Interface.LayoutNow();
        Rect area = m_area.Rect;
        Vector2 step = new(area.Width / (m_races - 1), -area.Height / (m_guides.Length - 1));
        int count = 0;
        foreach ((int from, int to) in Lines(places))
        {
            if (count == m_lines.Count)
                m_lines.Add(EngineObject.Instantiate(m_line.GameObject, m_area).RectTransform!);
            RectTransform line = m_lines[count++];
            Vector2 start = PointOf(from),
                way = PointOf(to) - start;
            line.GameObject.SetActive(true);
            line.AnchorMin = Vector2.UnitY;
            line.AnchorMax = Vector2.UnitY;
            line.Pivot = new Vector2(0, 0.5f);
            float thickness = to == from ? MARK : THICKNESS;
            line.AnchoredPosition = start - (to == from ? Vector2.UnitX : Vector2.Normalize(way)) * thickness / 2;
            line.SetSize(new Vector2(way.Length() + thickness, thickness));
            line.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan2(way.Y, way.X));
        }
        for (int i = count; i < m_lines.Count; i++)
            m_lines[i].GameObject.SetActive(false);
        m_line.GameObject.SetActive(false);

        Vector2 PointOf(int race) =>
            new(
                columns?[race].RectTransform is { } column
                    ? m_area.InverseTransformPoint(column.TransformPoint(new Vector3(column.Rect.Center, 0))).X - area.X
                    : race * step.X,
                (places[race] - 1) * step.Y
            );
    }
}
