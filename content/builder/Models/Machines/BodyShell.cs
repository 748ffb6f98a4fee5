using System.Numerics;

namespace Tavrin.Content.Models;

public enum Detail
{
    High,
    Low,
}

/// <summary>
/// The painted shell of a body: eleven points from the middle outwards on each cross-section, joined along the
/// machine, with wheel arches cut out and four panels that can be taken off. Millimetres.
/// </summary>
public sealed class BodyShell
{
    private const float WheelRadius = 13.5f,
        ArchRadius = 16.4f,
        FrontAxle = 40,
        RearAxle = -40;
    private const float Skin = 1.3f,
        Overlap = .15f;

    /// <summary>Distance of the wheels' inner side from the middle, less some air.</summary>
    private const float WellWall = 32.6f;

    private readonly BodyDesign m_design;
    private readonly SmoothCurve m_width,
        m_fuselage,
        m_top,
        m_deck,
        m_lower;
    private readonly float[] m_rows;
    private readonly Paint[] m_zones;

    public Soup Shell { get; } = new();

    /// <summary>Nose, left, right, tail: where they lie on the shell, in their own soups.</summary>
    public Soup[] Panels { get; } = [new(), new(), new(), new()];

    /// <summary>The mesh that can fill each hole.</summary>
    public Soup[] Inserts { get; } = [new(), new(), new(), new()];

    public BodyShell(BodyTable table, BodyDesign design, Detail detail)
    {
        m_design = design;
        m_width = new SmoothCurve(table.Stations, design.Width);
        m_fuselage = new SmoothCurve(table.Stations, design.Fuselage);
        m_top = new SmoothCurve(table.Stations, design.Top);
        m_deck = new SmoothCurve(table.Stations, design.Deck);
        m_lower = new SmoothCurve(table.Stations, design.Lower);
        m_zones =
        [
            .. design.Zones.Select(
                (z, i) =>
                    z switch
                    {
                        'M' => new Paint(design.Colour(0), Finish.Main, Mark.Main),
                        'S' => new Paint(design.Colour(1), Finish.Second, Mark.Second),
                        // A sill carries the lower half of what is written on the side.
                        'K' => i == design.Zones.Length - 1 ? Paint.Black with { Mark = Mark.Second } : Paint.Black,
                        _ => throw new InvalidDataException($"{design.Name}: unknown colour zone '{z}'"),
                    }
            ),
        ];
        m_rows = Rows(detail);
        Build();
    }

    public float TopAt(float z) => m_top.At(z);

    public float DeckAt(float z) => m_deck.At(z);

    private static float[] Rows(Detail detail)
    {
        var rows = new List<float>();
        int even = detail == Detail.High ? 22 : 13;
        for (int i = 0; i < even; i++)
            rows.Add(-67 + 134f * i / (even - 1));
        int arch = detail == Detail.High ? 9 : 6;
        foreach (float axle in new[] { RearAxle, FrontAxle })
            for (int k = 0; k < arch; k++)
                rows.Add(axle - ArchRadius * MathF.Cos(k * MathF.PI / (arch - 1)));
        // Panel edges get rows of their own, so that holes have straight rims.
        foreach ((int _, float from, float to, int _, int _) in PanelPlaces)
            rows.AddRange([from, to]);
        rows.Sort();
        float apart = detail == Detail.High ? .8f : 2.8f;
        var kept = new List<float>();
        foreach (float z in rows)
        {
            bool edge = IsPanelEdge(z);
            if (kept.Count > 0 && z - kept[^1] < apart)
            {
                if (edge && !IsPanelEdge(kept[^1]))
                    kept[^1] = z;
                else if (!edge || z - kept[^1] < .01f)
                    continue;
                else
                    kept.Add(z);
            }
            else
                kept.Add(z);
        }
        kept[0] = -67;
        kept[^1] = 67;
        return [.. kept];
    }

    private static bool IsPanelEdge(float z) => PanelPlaces.Any(p => p.From == z || p.To == z);

    /// <summary>Which part of the shell each panel covers: along z, strips from the middle, sides.</summary>
    private static readonly (int Panel, float From, float To, int Strip, int Side)[] PanelPlaces =
    [
        (0, 48, 60, 0, 0),
        (1, -15, 15, 6, -1),
        (2, -15, 15, 6, 1),
        (3, -60, -49, 1, 0),
    ];

    private static int PanelOf(float z0, float z1, int strip, int side)
    {
        foreach ((int panel, float from, float to, int first, int which) in PanelPlaces)
            if (
                z0 >= from - .001f
                && z1 <= to + .001f
                && (which == 0 || which == side)
                && (strip == first || panel == 0 && strip == first + 1 || panel == 3 && strip == first + 1)
            )
                return panel;
        return -1;
    }

    /// <summary>The cross-section's right half at z, from the middle to the lower edge.</summary>
    public Vector3[] Section(float z)
    {
        float w = m_width.At(z),
            h = m_top.At(z),
            v = m_deck.At(z),
            c = m_design.Crown;
        float f = MathF.Min(m_fuselage.At(z), .93f * w);
        float b =
            v
            + MathF.Max(
                m_design.Ridge,
                MathF.Max(Arch(m_design.FrontFender, z - FrontAxle, v), Arch(m_design.RearFender, z - RearAxle, v))
            );
        float low = m_lower.At(z);
        if (w > 34.5f)
            foreach (float axle in new[] { FrontAxle, RearAxle })
            {
                float dz = z - axle;
                if (MathF.Abs(dz) < ArchRadius)
                    low = MathF.Max(low, WheelRadius + MathF.Sqrt(ArchRadius * ArchRadius - dz * dz));
            }
        b = MathF.Max(b, low + 1.6f);
        float p4 = MathF.Min(f + .28f * (h - v) + .6f, .96f * w);
        float p5 = p4 + .22f * (w - p4);
        float p6 = p5 + (w - p5) * MathF.Min(.35f, .15f + .014f * (b - v));
        float p7 = p6 + .72f * (w - p6);
        return
        [
            new(0, h, z),
            new(.5f * f, h - .3f * c, z),
            new(.86f * f, h - c, z),
            new(f, h - c - 1.4f, z),
            new(p4, v + .3f, z),
            new(p5, v, z),
            new(p6, b - .4f, z),
            new(p7, b - .4f, z),
            new(w - .3f, b - 1.8f, z),
            new(w, (b - 1.8f + low) / 2, z),
            new(w - 1.2f, low, z),
        ];

        static float Arch(float[]? fender, float distance, float deck)
        {
            if (fender == null)
                return 0;
            float d = MathF.Abs(distance) / fender[1];
            return d >= 1 ? 0 : MathF.Max(0, (fender[0] - deck) * (1 - d * d * d));
        }
    }

    /// <summary>Place on the sticker: the left half seen from above, the right half for the two sides.</summary>
    private static Vector2 Uv(Vector3 p, int strip)
    {
        float v = (p.Z + 70) / 140;
        return strip < 8 ? new Vector2(.25f + p.X / 220, v) : new Vector2((p.X < 0 ? .5f : .75f) + .25f * p.Y / 50, v);
    }

    private void Build()
    {
        Vector3[][] sections = m_rows.Select(Section).ToArray();
        foreach (int side in new[] { 1, -1 })
        {
            Vector3 P(int row, int k) => sections[row][k] with { X = sections[row][k].X * side };
            for (int r = 0; r + 1 < sections.Length; r++)
            for (int k = 0; k < 10; k++)
            {
                Vector3 a = P(r, k),
                    b = P(r + 1, k),
                    c = P(r + 1, k + 1),
                    d = P(r, k + 1);
                int panel = PanelOf(m_rows[r], m_rows[r + 1], k, side);
                Corner C(Vector3 p) => new(p, Uv(p, k));
                Soup soup = panel < 0 ? Shell : Panels[panel];
                Corner[] seen = [C(Lap(r, k)), C(Lap(r + 1, k)), C(Lap(r + 1, k + 1)), C(Lap(r, k + 1))];
                // Seen from outside the right side runs from tail to nose the other way round than the left one.
                if (side > 0)
                    soup.Quad(seen[0], seen[1], seen[2], seen[3], m_zones[k]);
                else
                    soup.Quad(seen[3], seen[2], seen[1], seen[0], m_zones[k]);

                // A panel reaches a hair over its border: nothing shines through between it and the shell.
                Vector3 Lap(int row, int strip)
                {
                    Vector3 p = P(row, strip);
                    if (panel < 0)
                        return p;
                    bool In(int r, int k) =>
                        r >= 0 && r + 1 < m_rows.Length && PanelOf(m_rows[r], m_rows[r + 1], Math.Max(k, 0), side) == panel;
                    Vector3 reach = Vector3.Zero;
                    if (!In(row - 1, strip) && !In(row - 1, strip - 1) && row > 0)
                        reach += Vector3.Normalize(P(row - 1, strip) - p);
                    if (!In(row, strip) && !In(row, strip - 1) && row + 1 < m_rows.Length)
                        reach += Vector3.Normalize(P(row + 1, strip) - p);
                    if (strip > 0 && !In(row, strip - 1) && !In(row - 1, strip - 1))
                        reach += Vector3.Normalize(P(row, strip - 1) - p);
                    if (strip < 10 && !In(row, strip) && !In(row - 1, strip))
                        reach += Vector3.Normalize(P(row, strip + 1) - p);
                    return p + reach * Overlap;
                }
                if (panel >= 0)
                    Underlay(panel, side, a, b, c, d, k, r);
            }
            // Closed below in black: over the wheels a well, elsewhere flat at the lower edge.
            for (int r = 0; r + 1 < sections.Length; r++)
            {
                Vector3[] a = Belly(sections[r], side),
                    b = Belly(sections[r + 1], side);
                for (int k = 0; k + 1 < a.Length; k++)
                    if (side > 0)
                        Shell.Quad(a[k], b[k], b[k + 1], a[k + 1], Paint.Black);
                    else
                        Shell.Quad(a[k + 1], b[k + 1], b[k], a[k], Paint.Black);
            }
        }
        Cap(sections[0], nose: false);
        Cap(sections[^1], nose: true);
    }

    /// <summary>From the lower edge to the middle: into the wheel well, down its inner wall, across.</summary>
    private Vector3[] Belly(Vector3[] section, int side)
    {
        Vector3 edge = section[10];
        float floor = MathF.Min(edge.Y, m_lower.At(edge.Z));
        float wall = MathF.Min(edge.X, WellWall);
        // The well's roof stays below a deck that lies lower than the arch.
        float shoulder = MathF.Max(wall, MathF.Min(section[6].X, edge.X));
        float roof = MathF.Min(
            edge.Y,
            section.Where(p => p.X > wall - 4 && p.X < shoulder).Select(p => p.Y - .7f).DefaultIfEmpty(edge.Y).Min()
        );
        return
        [
            edge with
            {
                X = edge.X * side,
            },
            edge with
            {
                X = shoulder * side,
            },
            new(wall * side, roof, edge.Z),
            new(wall * side, floor, edge.Z),
            new(0, floor, edge.Z),
        ];
    }

    private void Cap(Vector3[] section, bool nose)
    {
        float low = section[10].Y;
        foreach (int side in new[] { 1, -1 })
            for (int k = 0; k < 10; k++)
            {
                Vector3 a = section[k] with { X = section[k].X * side },
                    b = section[k + 1] with { X = section[k + 1].X * side };
                Vector3 c = b with { Y = low },
                    d = a with { Y = low };
                if (side > 0 == nose)
                    Shell.Quad(d, c, b, a, Paint.Black);
                else
                    Shell.Quad(a, b, c, d, Paint.Black);
            }
    }

    /// <summary>Black skin below a panel with the rim of its hole, and the lattice that can fill it.</summary>
    private void Underlay(int panel, int side, Vector3 a, Vector3 b, Vector3 c, Vector3 d, int strip, int row)
    {
        Vector3 out1 = Vector3.Normalize(Vector3.Cross(b - a, c - a)) * side;
        Vector3 In(Vector3 p, float depth) => p - out1 * depth;
        if (side > 0)
            Shell.Quad(In(a, Skin), In(b, Skin), In(c, Skin), In(d, Skin), Paint.Black);
        else
            Shell.Quad(In(d, Skin), In(c, Skin), In(b, Skin), In(a, Skin), Paint.Black);
        void Rim(Vector3 p, Vector3 q)
        {
            // It begins below the surface, or its edge would shine through as black dots.
            Vector3 r = In(p, Overlap),
                s = In(q, Overlap);
            Shell.Quad(r, s, In(q, Skin), In(p, Skin), Paint.Black);
            Shell.Quad(In(p, Skin), In(q, Skin), s, r, Paint.Black);
        }
        if (PanelOf(m_rows[row], m_rows[row + 1], strip - 1, side) != panel && !(strip == 0))
            Rim(a, b);
        if (PanelOf(m_rows[row], m_rows[row + 1], strip + 1, side) != panel)
            Rim(d, c);
        if (row == 0 || PanelOf(m_rows[row - 1], m_rows[row], strip, side) != panel)
            Rim(a, d);
        if (row + 2 >= m_rows.Length || PanelOf(m_rows[row + 1], m_rows[row + 2], strip, side) != panel)
            Rim(b, c);
        Lattice(Inserts[panel], a, b, c, d, out1, side);
    }

    /// <summary>Crossing ribbons half a millimetre below the surface, in the two marker colours.</summary>
    private static void Lattice(Soup soup, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outwards, int side)
    {
        Vector3 At(float u, float v, float depth) => Vector3.Lerp(Vector3.Lerp(a, b, u), Vector3.Lerp(d, c, u), v) - outwards * depth;
        float along = Vector3.Distance(a, b),
            across = Vector3.Distance(a, d);
        void Ribbon(float u0, float u1, float v0, float v1, float depth, Paint paint)
        {
            Vector3 p = At(u0, v0, depth),
                q = At(u1, v0, depth),
                r = At(u1, v1, depth),
                s = At(u0, v1, depth);
            if (side > 0)
                soup.Quad(p, q, r, s, paint);
            else
                soup.Quad(s, r, q, p, paint);
        }
        int n = Math.Max(1, (int)MathF.Round(along / 2.6f)),
            m = Math.Max(1, (int)MathF.Round(across / 2.6f));
        for (int i = 0; i < n; i++)
            Ribbon((i + .3f) / n, (i + .7f) / n, 0, 1, .35f, Marker1);
        for (int i = 0; i < m; i++)
            Ribbon(0, 1, (i + .3f) / m, (i + .7f) / m, .55f, Marker2);
    }

    /// <summary>Black with the alpha of the main and of the second paint: found again when the insert is recoloured.</summary>
    public static readonly Paint Marker1 = new(0, Finish.Main),
        Marker2 = new(0, Finish.Second);
}
