/*
 * Turns the attachments listed in a body's design into meshes that sit on its shell. Build walks
 * the list once and Add picks the geometry by the "kind" of each entry. Most of it is appended to
 * Fixed, while rear wings go to Wing and a cab's walls to Cab, so that a caller can show or swap
 * those on their own. WingPlace and Seat are set along the way, so they are final only after
 * Build. Nothing is cleared between calls, so a second Build would append the same parts again.
 * The shell is asked for heights only and is not changed.
 */
using System.Numerics;
using System.Text.Json;

namespace Tavrin.Content.Models;

/// <summary>The attachments that give each body its own outline, read from the body table. Millimetres.</summary>
internal sealed class BodyExtras(BodyDesign design, BodyShell shell, Detail detail)
{
    /// <summary>Wings hang on their own node, so that another wing can take their place.</summary>
    public Soup Wing { get; } = new();

    /// <summary>The middle of a rear wing's blade: where the own one is, else well above the tail; never so high that its rollers miss the
    /// walls.</summary>
    public Vector3 WingPlace { get; private set; } = new(0, MathF.Min(44, shell.TopAt(-58) + 15), -60);

    /// <summary>Everything else that is fixed to the shell.</summary>
    public Soup Fixed { get; } = new();

    /// <summary>What covers the driver in place of a canopy.</summary>
    public Soup Cab { get; } = new();

    /// <summary>In a cab: so high that the driver looks out of its roof.</summary>
    public Vector3? Seat { get; private set; }

    /// <summary>
    /// Zero in low detail gives plain boxes. Callers scale it to the part: a factor of 1.4 makes
    /// 1.12 in high detail and still 0 in low.
    /// </summary>
    private float Chamfer => detail == Detail.High ? .8f : 0;
    private int Sides => detail == Detail.High ? 12 : 7;
    private Paint Main => new(design.Colour(0), Finish.Main, Mark.Main);
    private Paint Second => new(design.Colour(1), Finish.Second, Mark.Second);

    /// <summary>
    /// Returns the object itself, so that creating and building fit in one expression. Entries are
    /// handled in the order of the table, which matters where a later one overwrites WingPlace or
    /// Seat.
    /// </summary>
    public BodyExtras Build()
    {
        foreach (JsonElement extra in design.Extras)
            Add(extra);
        return this;
    }

    private void Add(JsonElement extra)
    {
        // An entry without "kind" throws here; a JSON null comes back as null and ends in the
        // default case.
        string? kind = extra.GetProperty("kind").GetString();
        switch (kind)
        {
            case "fin":
                Fixed.Fin(Outline(extra), 2, detail == Detail.High ? .5f : 0, 0, lean: 0, PaintOf(extra));
                break;
            case "fins":
                // Both are optional and count as 0 when the table leaves them out.
                float x = Number(extra, "x"),
                    lean = Number(extra, "lean");
                // Built in a soup of its own, so that Mirrored copies this one fin and not
                // everything that Fixed already holds.
                Soup one = new Soup().Fin(Outline(extra), 1.8f, detail == Detail.High ? .5f : 0, x, lean, PaintOf(extra));
                Fixed.Add(one).Add(one.Mirrored());
                break;
            case "wing":
                AddWing(extra);
                break;
            case "boxes":
                Vector3 at = Vector(extra, "at"),
                    size = Vector(extra, "size");
                // The table gives the place for one side; the other box gets the same place with
                // the sign of X turned.
                foreach (int side in Both)
                    Fixed.Box(at with { X = at.X * side }, size, Chamfer * 1.4f, PaintOf(extra));
                break;
            case "cab":
                AddCab();
                break;
            case "bumper":
                AddBumper();
                break;
            case "noseLamp":
                // The housing ring narrows to radius 8 at height 2.2. The lens starts at the same
                // radius but at height 0, so its edge is hidden inside the ring, and it closes on
                // the axis at height 5.
                Fixed.Add(new Soup().Lathe([new(9.3f, -4), new(9.3f, 1), new(8, 2.2f)], Sides + 8, Second), NoseLamp);
                Fixed.Add(
                    new Soup().Lathe([new(8, 0), new(8, 1.6f), new(6.4f, 3.4f), new(3.4f, 4.6f), new(0, 5)], Sides + 8, Paint.FrontLamp),
                    NoseLamp
                );
                break;
            case "noseBar":
                Fixed.Tube(
                    [new(-25, 15.5f, 64), new(-15, 15.5f, 69.5f), new(15, 15.5f, 69.5f), new(25, 15.5f, 64)],
                    1.5f,
                    Sides,
                    Paint.Steel
                );
                break;
            case "feelers":
                foreach (int side in Both)
                {
                    Fixed.Tube([new(side * 7, 47, -26), new(side * 8.5f, 53, -29), new(side * 10.5f, 57, -34)], .6f, 6, Paint.Steel);
                    Fixed.Ball(new Vector3(side * 10.5f, 57.6f, -34.5f), 1.9f, Sides, Second);
                }
                break;
            case "arcs":
                AddArcs();
                break;
            case "sidePipes":
                // Three pipes on each side, fanned along z: they start 7 apart (-4, 3, 10) and end
                // only 5 apart (-26, -21, -16), so they draw together towards the tail.
                for (int i = 0; i < 3; i++)
                    foreach (int side in Both)
                        Fixed.Tube(
                            [
                                new(side * 11, 29, -4 + 7 * i),
                                new(side * 17.5f, 30, -6 + 7 * i),
                                new(side * 21, 27.5f, -12 + 7 * i),
                                new(side * 22, 25.5f, -26 + 5 * i),
                            ],
                            1.5f,
                            Sides,
                            Paint.Steel
                        );
                break;
            case "airBox":
                // This part stands on one side only, round x = 31. The three pipes behind it lie
                // at 26.5, 31 and 35.5, even about that middle, so all these numbers have to move
                // together.
                Fixed.Fin([new(-12, 31), new(14, 31), new(17, 43.5f), new(9, 44), new(-12, 37)], 17, Chamfer * 1.8f, 31, lean: 0, Main);
                Fixed.Box(new Vector3(31, 39.5f, 15.6f), new Vector3(12, 5.5f, 2), 0, Paint.Canopy);
                for (int i = 0; i < 3; i++)
                    Fixed.Tube(
                        [new(26.5f + 4.5f * i, 36.5f, -6), new(26.5f + 4.5f * i, 37.5f, -18), new(26.5f + 4.5f * i, 35.8f, -30)],
                        1.6f,
                        Sides,
                        Paint.Steel
                    );
                break;
            case "snout":
                AddSnout();
                break;
            case "prongs":
                AddProngs();
                break;
            case "scoop":
                Fixed.Box(new Vector3(0, 41.5f, -29), new Vector3(11, 7, 17), Chamfer * 1.8f, Paint.Black);
                // The opening is centred .3 in front of the scoop's front face at -20.5 and is 1
                // deep, so it stands .8 proud and is not swallowed by the black box.
                Fixed.Box(new Vector3(0, 42, -20.2f), new Vector3(8, 4, 1), 0, Paint.Canopy);
                break;
            default:
                // A misspelt kind stops the build with the design's name, instead of leaving a
                // part out unnoticed.
                throw new InvalidDataException($"{design.Name}: unknown attachment '{kind}'");
        }
    }

    /// <summary>
    /// The order counts: turned about the origin first, then moved to the nose. The turn of 66
    /// degrees takes +Y to about (0, .41, .91), which looks forwards and 24 degrees upwards.
    /// </summary>
    private static Matrix4x4 NoseLamp => Matrix4x4.CreateRotationX((90 - 24) * MathF.PI / 180) * Matrix4x4.CreateTranslation(0, 21.5f, 60);

    private void AddWing(JsonElement extra)
    {
        Vector3 at = Vector(extra, "at");
        // Each of these reads as 0 when it is missing from the table. For plates that means none,
        // for struts the default distance below.
        float span = Number(extra, "span"),
            chord = Number(extra, "chord"),
            end = Number(extra, "endChord"),
            plates = Number(extra, "plates"),
            struts = Number(extra, "struts");
        // A wing ahead of the middle belongs to the body for good; one behind it goes to the soup
        // that can be replaced.
        Soup soup = at.Z > 0 ? Fixed : Wing;
        // Only the place for another wing is capped at 44, the own blade stays where the table
        // puts it: with a Y of 50 the blade is at 50 and the place at 44. The last rear wing in
        // the list decides.
        if (at.Z < 0)
            WingPlace = at with { Y = MathF.Min(at.Y, 44) };
        soup.Wing(at, span, chord, end, 3, .12f, PaintOf(extra), detail == Detail.High ? 8 : 2);
        // "plates" is the height of the end plates. They are lifted by 8 % of it, so a plate of 10
        // reaches from 4.2 below the blade's place to 5.8 above. Their colour hangs on the
        // design's name, so renaming that design changes its look.
        if (plates > 0)
            foreach (int side in Both)
                soup.Box(
                    at + new Vector3(side * (span / 2), plates * .08f, 0),
                    new Vector3(1.6f, plates, end + 3),
                    Chamfer * .6f,
                    design.Name == "Heron" ? Main : Paint.Black
                );
        if (at.Z < 0)
            foreach (int side in Both)
            {
                // Struts reach down to the deck below the wing.
                float x = struts > 0 ? struts : 9;
                float z = at.Z + 3;
                // The foot is sunk 1 into the shell, so that no gap shows on a sloping deck. With
                // the surface at 30 and the wing at 44 the foot is at 29, and the strut is 15 high
                // round 36.5.
                float foot = SurfaceHeight(x, z) - 1;
                // A wing that lies almost on the deck gets no struts; this also keeps the box's
                // height from being zero or negative.
                if (at.Y - foot > 2)
                    soup.Box(new Vector3(side * x, (at.Y + foot) / 2, z), new Vector3(1.6f, at.Y - foot, 6), Chamfer * .6f, Paint.Black);
            }
    }

    /// <summary>Height of the shell at a place seen from above.</summary>
    private float SurfaceHeight(float x, float z)
    {
        // The shell ends at 67 either way, so a place beyond it takes the height of the end
        // section.
        Vector3[] section = shell.Section(Math.Clamp(z, -67, 67));
        // Walks outwards from the middle to the first point at or beyond x and interpolates
        // between it and the one before: from (10, 40) to (14, 36), an x of 11 gives 39. x must
        // not be negative, as a section is only the right half. The .01 guards against dividing by
        // a span without width.
        for (int i = 0; i < 10; i++)
            if (x <= section[i + 1].X)
                return section[i].Y
                    + (section[i + 1].Y - section[i].Y) * (x - section[i].X) / MathF.Max(.01f, section[i + 1].X - section[i].X);
        // Reached only when x lies outside the widest point; the lower edge is then the answer.
        return section[10].Y;
    }

    private void AddCab()
    {
        // Two rings, the roof smaller; glass between 16 and 82 % of the height on all four sides.
        Vector3[] low = [new(-33, 31, -21), new(33, 31, -21), new(33, 31, 22), new(-33, 31, 22)];
        // Both rings list their corners in the same order, from the rear left round to the front
        // left, so equal indices stand above each other.
        Vector3[] high = [new(-28, 52.5f, -18), new(28, 52.5f, -18), new(28, 52.5f, 8), new(-28, 52.5f, 8)];
        // A point on one wall: u runs from its corner to the next, v from the lower ring to the
        // upper one. The remainder by 4 joins the last wall to the first. Side 0 is the rear,
        // where u = .5 and v = 1 give (0, 52.5, -18).
        Vector3 On(int side, float u, float v) =>
            Vector3.Lerp(Vector3.Lerp(low[side], low[(side + 1) % 4], u), Vector3.Lerp(high[side], high[(side + 1) % 4], u), v);
        for (int side = 0; side < 4; side++)
        {
            void Face(float u0, float u1, float v0, float v1, Paint paint) =>
                Cab.Quad(On(side, u0, v0), On(side, u1, v0), On(side, u1, v1), On(side, u0, v1), paint);
            // The five patches meet at .09, .91, .16 and .82 without overlapping: sill, header,
            // two posts and the glass. A changed limit must be changed in each patch that shares
            // it.
            Face(0, 1, 0, .16f, Main);
            Face(0, 1, .82f, 1, Main);
            Face(0, .09f, .16f, .82f, Main);
            Face(.91f, 1, .16f, .82f, Main);
            Face(.09f, .91f, .16f, .82f, Paint.Canopy);
        }
        // The upper ring drawn in to 92 % about z = -5, the middle between -18 and 8, and raised
        // to 54. Corner 0 comes to about (-25.8, 54, -17). The sloping strip to it breaks the
        // roof's edge.
        Vector3 Roof(int i) => new(high[i].X * .92f, 54, -5 + (high[i].Z + 5) * .92f);
        for (int side = 0; side < 4; side++)
            Cab.Quad(high[side], high[(side + 1) % 4], Roof((side + 1) % 4), Roof(side), Main);
        Cab.Quad(Roof(0), Roof(1), Roof(2), Roof(3), Main);
        // Turns the walls and roof away from a point inside the cab, so the corner order above
        // need not be right. It must come before the roof lamps: they are closed boxes of their
        // own, and their inner faces would be turned wrongly.
        Cab.FaceAwayFrom(new Vector3(0, 38, -2), 0);
        // Lamps at -19.2 to 19.2 in steps of 9.6; with a width of 7.6 that leaves gaps of 2. Each
        // glass stands .5 in front of its housing.
        for (int i = 0; i < 5; i++)
        {
            Cab.Box(new Vector3((i - 2) * 9.6f, 56, 3), new Vector3(7.6f, 5, 5), Chamfer * 1.5f, new Paint(0xE9EEF2, Finish.Plain));
            Cab.Box(new Vector3((i - 2) * 9.6f, 56, 5.6f), new Vector3(6, 3.6f, .8f), 0, Paint.FrontLamp);
        }
        // The seat is seen without the cab.
        Seat = new Vector3(0, 46.4f, -8);
        Fixed.Box(new Vector3(0, 38, -8), new Vector3(17, 14, 12), Chamfer * 2, Paint.Black);
        Fixed.Box(new Vector3(0, 45, -14), new Vector3(17, 12, 3), Chamfer, Paint.Black);
        // Load bed and roll bar. Behind the bed the tail's panel can be cut out.
        Fixed.Box(new Vector3(0, 30.6f, -36.5f), new Vector3(50, 2, 23), Chamfer, Paint.Black);
        Fixed.Tube(
            [new(-31, 29, -27), new(-29, 53, -25), new(-25, 56.5f, -25), new(25, 56.5f, -25), new(29, 53, -25), new(31, 29, -27)],
            1.7f,
            Sides,
            Paint.Steel
        );
        foreach (int side in Both)
            Fixed.Tube([new(side * 27, 55, -25), new(side * 30, 30, -58)], 1.5f, Sides, Paint.Steel);
    }

    private void AddBumper()
    {
        foreach (float y in new[] { 15f, 24f })
            Fixed.Tube([new(-27, y, 64), new(-24, y, 70), new(24, y, 70), new(27, y, 64)], 1.5f, Sides, Paint.Steel);
        foreach (int side in Both)
        {
            // The uprights run 1 past the rails at 15 and 24, so the joints are covered.
            Fixed.Tube([new(side * 12, 14, 70), new(side * 12, 25, 70)], 1.4f, Sides, Paint.Steel);
            Fixed.Box(new Vector3(side * 26, 20.5f, 66.6f), new Vector3(8, 4.6f, 2), Chamfer, Paint.FrontLamp);
        }
    }

    /// <summary>Mudguards over open wheels.</summary>
    private void AddArcs()
    {
        const float radius = 17.2f,
            thick = 1.4f;
        int steps = detail == Detail.High ? 14 : 7;
        foreach (float axle in new[] { -40f, 40f })
        foreach (int side in Both)
        {
            // Remembers where this mudguard begins, so that FaceOutwards below leaves alone what
            // Fixed held before.
            int from = Fixed.TriangleCount;
            // The guard is 12 wide round 39.5: 33.5 to 45.5 on the right, -45.5 to -33.5 on the
            // left. x0 is the smaller value on both sides.
            float x0 = side * 39.5f - 6,
                x1 = x0 + 12;
            // A point on the arc, from 78 degrees behind the top at i = 0 to 78 degrees ahead at i
            // = steps. In high detail i = 7 is the top, at 13.5 + 17.2 = 30.7 for the inner
            // radius.
            Vector3 P(int i, float x, float r)
            {
                (float sin, float cos) = MathF.SinCos((i * 2f / steps - 1) * 78 * MathF.PI / 180);
                return new Vector3(x, 13.5f + r * cos, axle + r * sin);
            }
            for (int i = 0; i < steps; i++)
            {
                Fixed.Quad(
                    P(i, x0, radius + thick),
                    P(i + 1, x0, radius + thick),
                    P(i + 1, x1, radius + thick),
                    P(i, x1, radius + thick),
                    Second
                );
                Fixed.Quad(P(i, x1, radius), P(i + 1, x1, radius), P(i + 1, x0, radius), P(i, x0, radius), Second);
                Fixed.Quad(P(i, x0, radius), P(i + 1, x0, radius), P(i + 1, x0, radius + thick), P(i, x0, radius + thick), Second);
                Fixed.Quad(P(i, x1, radius + thick), P(i + 1, x1, radius + thick), P(i + 1, x1, radius), P(i, x1, radius), Second);
            }
            // These two close the ends of the strip, so that the guard is a closed body before its
            // faces are turned outwards.
            Fixed.Quad(P(0, x0, radius), P(0, x0, radius + thick), P(0, x1, radius + thick), P(0, x1, radius), Second);
            Fixed.Quad(P(steps, x0, radius + thick), P(steps, x0, radius), P(steps, x1, radius), P(steps, x1, radius + thick), Second);
            Fixed.FaceOutwards(from);
            // The stay is added after the turning, so it is not taken for part of the guard. Its
            // inner end lies 2 nearer the middle of the machine: 38 for the axle at 40, -38 for
            // the one at -40.
            Fixed.Tube([new(side * 19, 19, axle - 2 * MathF.Sign(axle)), new(side * 33.5f, 27.5f, axle)], 1.2f, Sides, Paint.Steel);
        }
    }

    /// <summary>A pointed upper jaw with two rows of white teeth.</summary>
    private void AddSnout()
    {
        // t runs from the root at z = 50 to the tip at z = 76. On the way half the width shrinks
        // from 8 to 3.5 and the underside drops from 14.2 to 12; y is measured from that
        // underside.
        Vector3 P(float t, float side, float y) => new(side * (8 - 4.5f * t), 14.2f + y - 2.2f * t, 50 + 26 * t);
        int from = Fixed.TriangleCount;
        for (int i = 0; i < 4; i++)
        {
            float t = i / 4f,
                u = (i + 1) / 4f;
            Fixed.Quad(P(t, side: -1, 3.2f), P(u, side: -1, 3.2f - .3f * u), P(u, 1, 3.2f - .3f * u), P(t, 1, 3.2f), Second);
            Fixed.Quad(P(t, 1, 0), P(u, 1, 0), P(u, side: -1, 0), P(t, side: -1, 0), Paint.Black);
            foreach (int side in Both)
            {
                if (side > 0)
                    Fixed.Quad(P(t, 1, 3.2f), P(u, 1, 3.2f - .3f * u), P(u, 1, 0), P(t, 1, 0), Second);
                else
                    Fixed.Quad(P(t, side: -1, 0), P(u, side: -1, 0), P(u, side: -1, 3.2f - .3f * u), P(t, side: -1, 3.2f), Second);
            }
        }
        // Closes the tip; 2.9 is the height that the top has come down to there, 3.2 - .3.
        Fixed.Quad(P(1, side: -1, 0), P(1, 1, 0), P(1, 1, 2.9f), P(1, side: -1, 2.9f), Second);
        Fixed.FaceOutwards(from);
        var white = new Paint(0xF6F7F8, Finish.Plain);
        for (int i = 0; i < 5; i++)
            foreach (int side in Both)
            {
                // Teeth are rooted from t = .10 to .86, on the side wall at 1.4 above the
                // underside, and point outwards and a little forwards.
                Vector3 root = P(.10f + .19f * i, side, 1.4f);
                Fixed.Taper(root, root + new Vector3(side * 3.4f, -.3f, 1), 1.1f, .1f, 4, white);
            }
    }

    /// <summary>Two claws that reach past the nose.</summary>
    private void AddProngs()
    {
        // Cross-sections from back to front. X falls from 30 to 17 while width and height shrink,
        // so the claws bend inwards to a blunt point at z = 76, 9 beyond the shell's end.
        ReadOnlySpan<(float Z, float X, float Y, float W, float H)> rings =
        [
            (38, 30, 26, 14, 15),
            (56, 29, 22.5f, 13, 14),
            (66, 25.5f, 19, 10, 10.5f),
            (76, 17, 15.5f, 3.5f, 4),
        ];
        foreach (int side in Both)
        {
            // Taken anew for each claw, so that FaceOutwards gets one closed body at a time.
            int from = Fixed.TriangleCount;
            var points = new Vector3[rings.Length][];
            for (int r = 0; r < rings.Length; r++)
            {
                (float z, float x, float y, float w, float h) = rings[r];
                points[r] = new Vector3[8];
                // The half step puts flats, not corners, at the top, bottom and sides. The factor
                // .54 makes up for the cut corners: .54 times the cosine of 22.5 degrees is about
                // .5, so the flats lie nearly W and H apart.
                for (int k = 0; k < 8; k++)
                {
                    (float sin, float cos) = MathF.SinCos((k + .5f) * MathF.PI / 4);
                    points[r][k] = new Vector3(side * x + cos * w * .54f, y + sin * h * .54f, z);
                }
            }
            for (int r = 0; r + 1 < rings.Length; r++)
            for (int k = 0; k < 8; k++)
                Fixed.Quad(
                    points[r][k],
                    points[r][(k + 1) % 8],
                    points[r + 1][(k + 1) % 8],
                    points[r + 1][k],
                    k is 5 or 6 ? Paint.Black : Main
                );
            for (int k = 1; k < 7; k++)
            {
                // Each end is closed by a fan of six triangles from point 0; the two ends look
                // opposite ways, hence the swapped corners.
                Fixed.Triangle(points[0][0], points[0][k + 1], points[0][k], Main);
                Fixed.Triangle(points[^1][0], points[^1][k], points[^1][k + 1], Paint.Black);
            }
            Fixed.FaceOutwards(from);
        }
    }

    /// <summary>
    /// A missing or unknown paint gives black without an error, unlike an unknown kind. The names
    /// are case-sensitive.
    /// </summary>
    private Paint PaintOf(JsonElement extra) =>
        (extra.TryGetProperty("paint", out JsonElement p) ? p.GetString() : "") switch
        {
            "main" => Main,
            "second" => Second,
            _ => Paint.Black,
        };

    /// <summary>
    /// Factors for X, used wherever a part is made for the left and the right.
    /// </summary>
    private static readonly int[] Both = [-1, 1];

    /// <summary>
    /// A missing number is 0, so the table may leave out what does not apply; a value that is not a
    /// number throws.
    /// </summary>
    private static float Number(JsonElement extra, string name) =>
        extra.TryGetProperty(name, out JsonElement value) ? value.GetSingle() : 0;

    /// <summary>
    /// Unlike Number this insists on the property and on three entries, since a place or size of
    /// zero would hide a mistake in the table.
    /// </summary>
    private static Vector3 Vector(JsonElement extra, string name)
    {
        JsonElement v = extra.GetProperty(name);
        return new Vector3(v[0].GetSingle(), v[1].GetSingle(), v[2].GetSingle());
    }

    /// <summary>
    /// The points keep the order of the table, two numbers each.
    /// </summary>
    private static Vector2[] Outline(JsonElement extra) =>
        [.. extra.GetProperty("outline").EnumerateArray().Select(p => new Vector2(p[0].GetSingle(), p[1].GetSingle()))];
}
