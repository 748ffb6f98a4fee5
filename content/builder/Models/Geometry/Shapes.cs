/*
 * Adds closed solids to a Soup and hands the same soup back, so that calls can be chained. Lathe
 * carries the round shapes: Cylinder, Ball and Taper give it a profile, and Rod goes through
 * Cylinder. Plate leans on Polygon for its flat faces, and Fin is a Plate put upright. Shapes that
 * are built around the origin go into a soup of their own first and are then moved into place.
 * Those that write straight into the caller's soup note its triangle count beforehand, so that the
 * final turning outwards leaves earlier triangles alone.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>The basic solids that machines, gates and props are made of. Each is added closed and facing outwards.</summary>
public static class Shapes
{
    /// <summary>A box with cut edges (44 triangles); with no chamfer a plain one (12).</summary>
    public static Soup Box(this Soup soup, Vector3 centre, Vector3 size, float chamfer, Paint paint)
    {
        int from = soup.TriangleCount;
        Vector3 h = size / 2;
        // Held to .9 of the smallest half size, so that a strip of each flat face remains: a box 2
        // thick with a chamfer of 5 gets .9.
        float c = MathF.Min(chamfer, MathF.Min(h.X, MathF.Min(h.Y, h.Z)) * .9f);
        // Three points near each of the eight corners, one on each of its faces.
        Vector3 P(int corner, int face)
        {
            // Bits 0, 1 and 2 of the corner number choose the positive side in x, y and z.
            var sign = new Vector3((corner & 1) != 0 ? 1 : -1, (corner & 2) != 0 ? 1 : -1, (corner & 4) != 0 ? 1 : -1);
            // The point stays at full size along its own face's axis and is pulled in by the
            // chamfer on the other two. For a cube of 10 with a chamfer of 1, P(7, 0) lies at (5,
            // 4, 4) from the centre.
            var inset = new Vector3(face == 0 ? 0 : c, face == 1 ? 0 : c, face == 2 ? 0 : c);
            return centre + sign * (h - inset);
        }
        for (int face = 0; face < 3; face++)
        {
            // The axes are used as corner bits here: w is the face's own axis, u and v the two
            // that span it. For face 2 that makes u = 1, v = 2 and w = 4.
            int u = 1 << (face + 1) % 3,
                v = 1 << (face + 2) % 3,
                w = 1 << face;
            soup.Quad(P(0, face), P(v, face), P(u | v, face), P(u, face), paint);
            soup.Quad(P(w, face), P(w | u, face), P(w | u | v, face), P(w | v, face), paint);
        }
        if (c > 0)
        {
            for (int axis = 0; axis < 3; axis++)
            {
                int a = 1 << axis,
                    u = 1 << (axis + 1) % 3,
                    v = 1 << (axis + 2) % 3;
                int fu = (axis + 1) % 3,
                    fv = (axis + 2) % 3;
                // Four edges run along each axis, and k picks one by its sides in u and v. The
                // strip joins the points that its two neighbouring faces, fu and fv, have at both
                // ends of the edge.
                for (int k = 0; k < 4; k++)
                {
                    int at = ((k & 1) != 0 ? u : 0) | ((k & 2) != 0 ? v : 0);
                    soup.Quad(P(at, fu), P(at | a, fu), P(at | a, fv), P(at, fv), paint);
                }
            }
            for (int corner = 0; corner < 8; corner++)
                soup.Triangle(P(corner, 0), P(corner, 1), P(corner, 2), paint);
        }
        // A box is convex, so each triangle can be tested against the centre by itself, and the
        // quads above need no common winding.
        return soup.FaceAwayFrom(centre, from);
    }

    /// <summary>Turns a profile of (radius, height) around the y axis; ends with a radius are closed flat.</summary>
    public static Soup Lathe(this Soup soup, ReadOnlySpan<Vector2> profile, int sides, Paint paint, float turn = 0) =>
        soup.Lathe(profile, sides, _ => paint, turn);

    /// <summary>The same with a paint for each strip of the profile; the strip after the last point is its end.</summary>
    public static Soup Lathe(this Soup soup, ReadOnlySpan<Vector2> profile, int sides, Func<int, Paint> paint, float turn = 0)
    {
        int from = soup.TriangleCount;
        Vector3 P(Vector2 p, int side)
        {
            (float sin, float cos) = MathF.SinCos(turn + side % sides * MathF.Tau / sides);
            // The angle starts at the z axis and goes towards x. Taking side modulo sides makes
            // the last strip end on exactly the points where the first began, so no crack is left
            // at the seam.
            return new Vector3(p.X * sin, p.Y, p.X * cos);
        }
        for (int i = 0; i + 1 < profile.Length; i++)
        for (int s = 0; s < sides; s++)
            soup.Quad(P(profile[i], s), P(profile[i], s + 1), P(profile[i + 1], s + 1), P(profile[i + 1], s), paint(i));
        // A profile that ends where it began makes a ring, which has no ends to close. Otherwise
        // both ends get a fan around the axis; where the end radius is 0 its triangles have no
        // area and the soup drops them.
        bool closed = profile[0] == profile[^1];
        if (!closed)
        {
            for (int s = 0; s < sides; s++)
            {
                soup.Triangle(new Vector3(0, profile[0].Y, 0), P(profile[0], s + 1), P(profile[0], s), paint(0));
                soup.Triangle(new Vector3(0, profile[^1].Y, 0), P(profile[^1], s), P(profile[^1], s + 1), paint(profile.Length - 1));
            }
        }
        // This flips all the new triangles together or none, by the sign of their volume. Strips
        // and fans must therefore agree in winding, but the profile may run up or down.
        return soup.FaceOutwards(from);
    }

    /// <summary>An upright cylinder from its foot, with bevelled rims.</summary>
    public static Soup Cylinder(this Soup soup, Vector3 foot, float radius, float height, float bevel, int sides, Paint paint)
    {
        var one = new Soup();
        // The bevel should stay within the radius and half the height, or the profile folds back
        // over itself.
        if (bevel > 0)
            one.Lathe([new(radius - bevel, 0), new(radius, bevel), new(radius, height - bevel), new(radius - bevel, height)], sides, paint);
        else
            one.Lathe([new(radius, 0), new(radius, height)], sides, paint);
        return soup.AddAt(one, foot);
    }

    /// <summary>A cylinder between two points.</summary>
    public static Soup Rod(this Soup soup, Vector3 from, Vector3 to, float radius, float bevel, int sides, Paint paint) =>
        soup.Add(new Soup().Cylinder(Vector3.Zero, radius, Vector3.Distance(from, to), bevel, sides, paint), Along(from, to));

    /// <summary>A matrix that lays the y axis along a line, starting at its first point.</summary>
    public static Matrix4x4 Along(Vector3 from, Vector3 to)
    {
        // The two points must differ, since a line without length has no direction to normalise.
        var up = Vector3.Normalize(to - from);
        // Near the vertical the cross product with the y axis shrinks to almost nothing, so the x
        // axis stands in. It is not quite square to the line, which the next step puts right.
        Vector3 side = MathF.Abs(up.Y) > .99f ? Vector3.UnitX : Vector3.Normalize(Vector3.Cross(Vector3.UnitY, up));
        side = Vector3.Normalize(side - up * Vector3.Dot(side, up));
        var forward = Vector3.Cross(side, up);
        // The rows are where x, y and z go, then the starting point. All three are unit length and
        // right-handed, so sizes are kept and Soup.Add sees no mirroring.
        return new Matrix4x4(side.X, side.Y, side.Z, 0, up.X, up.Y, up.Z, 0, forward.X, forward.Y, forward.Z, 0, from.X, from.Y, from.Z, 1);
    }

    public static Soup Ball(this Soup soup, Vector3 centre, float radius, int sides, Paint paint)
    {
        // Bands from pole to pole, half as many as the sides so that the faces come out about
        // square: 16 sides give 8 bands of 22.5 degrees.
        int rings = Math.Max(4, sides / 2);
        var profile = new Vector2[rings + 1];
        for (int i = 0; i <= rings; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.PI / rings);
            // The sine of a rounded pi is not quite 0, so the poles are set to it outright.
            // Triangles there then have no area and are dropped instead of staying as slivers.
            profile[i] = new Vector2(i is 0 || i == rings ? 0 : radius * sin, -radius * cos);
        }
        return soup.AddAt(new Soup().Lathe(profile, sides, paint), centre);
    }

    /// <summary>A round tube along points, with flat ends.</summary>
    public static Soup Tube(this Soup soup, ReadOnlySpan<Vector3> points, float radius, int sides, Paint paint)
    {
        int from = soup.TriangleCount;
        var rings = new Vector3[points.Length][];
        Vector3 side = Vector3.Zero;
        for (int i = 0; i < points.Length; i++)
        {
            // An inner point takes its direction from the neighbour before to the one after, an
            // end point from its only segment. The points compared must differ, so at least two
            // are needed and a path may not double straight back.
            var along = Vector3.Normalize(points[Math.Min(i + 1, points.Length - 1)] - points[Math.Max(i - 1, 0)]);
            if (i == 0)
                side = MathF.Abs(along.Y) > .9f ? Vector3.UnitX : Vector3.UnitY;
            // The side vector is carried over from the ring before and only made square to the new
            // direction. Choosing it afresh at each point could make it jump and twist the tube.
            side = Vector3.Normalize(side - along * Vector3.Dot(side, along));
            var other = Vector3.Cross(along, side);
            rings[i] = new Vector3[sides];
            for (int s = 0; s < sides; s++)
            {
                (float sin, float cos) = MathF.SinCos(s * MathF.Tau / sides);
                rings[i][s] = points[i] + (side * cos + other * sin) * radius;
            }
        }
        for (int i = 0; i + 1 < points.Length; i++)
        for (int s = 0; s < sides; s++)
        {
            int t = (s + 1) % sides;
            soup.Quad(rings[i][s], rings[i][t], rings[i + 1][t], rings[i + 1][s], paint);
        }
        for (int s = 0; s < sides; s++)
        {
            int t = (s + 1) % sides;
            soup.Triangle(points[0], rings[0][t], rings[0][s], paint);
            soup.Triangle(points[^1], rings[^1][s], rings[^1][t], paint);
        }
        return soup.FaceOutwards(from);
    }

    /// <summary>
    /// Extrudes a flat outline of (x, z) points upwards, its edges bevelled above and below. Lies with its
    /// underside at y = 0.
    /// </summary>
    public static Soup Plate(this Soup soup, ReadOnlySpan<Vector2> outline, float thickness, float bevel, Paint paint)
    {
        int from = soup.TriangleCount;
        Vector2[] points = outline.ToArray();
        // Inset and Triangulate need a counter-clockwise outline. The reversal works on the copy,
        // so callers may pass either order.
        if (Polygon.Area(points) < 0)
            Array.Reverse(points);
        Vector2[] inner = bevel > 0 ? Polygon.Inset(points, bevel) : points;
        static Vector3 At(Vector2 p, float y) => new(p.X, y, p.Y);
        // Counter-clockwise in (x, z) faces down, so the top is wound inwards here, and the
        // underside and edges are wound to match. FaceOutwards then turns the whole plate over at
        // once.
        foreach ((int a, int b, int c) in Polygon.Triangulate(inner))
        {
            soup.Triangle(At(inner[a], thickness), At(inner[b], thickness), At(inner[c], thickness), paint);
            soup.Triangle(At(inner[a], 0), At(inner[c], 0), At(inner[b], 0), paint);
        }
        // Inset keeps the order of points, so inner[i] belongs to points[i] and the bevels can
        // join them by index. The thickness should be at least twice the bevel, or the upright
        // strip turns upside down.
        for (int i = 0; i < points.Length; i++)
        {
            int k = (i + 1) % points.Length;
            soup.Quad(
                At(points[i], bevel),
                At(points[k], bevel),
                At(points[k], thickness - bevel),
                At(points[i], thickness - bevel),
                paint
            );
            if (bevel <= 0)
                continue;
            soup.Quad(At(inner[i], 0), At(inner[k], 0), At(points[k], bevel), At(points[i], bevel), paint);
            soup.Quad(
                At(points[i], thickness - bevel),
                At(points[k], thickness - bevel),
                At(inner[k], thickness),
                At(inner[i], thickness),
                paint
            );
        }
        return soup.FaceOutwards(from);
    }

    /// <summary>An upright plate in the y-z plane at a distance from the middle, its top leaning outwards.</summary>
    public static Soup Fin(this Soup soup, ReadOnlySpan<Vector2> outlineZY, float thickness, float bevel, float x, float lean, Paint paint)
    {
        Soup flat = new Soup().Plate(outlineZY, thickness, bevel, paint);
        // Plate coordinates (z, thickness, y) become (x, y, z).
        float low = float.MaxValue;
        foreach (Vector2 p in outlineZY)
            low = MathF.Min(low, p.Y);
        // Thickness becomes x, centred on the given distance at the outline's lowest point. From
        // there x grows by lean for each unit of height: with a lean of .2, a point 10 higher sits
        // 2 further along. A fin at negative x needs a negative lean to tip outwards.
        var place = new Matrix4x4(0, 0, 1, 0, 1, 0, 0, 0, lean, 1, 0, 0, x - thickness / 2 - lean * low, 0, 0, 1);
        return soup.Add(flat, place);
    }

    /// <summary>An aerofoil across the machine: chord at the middle and the ends, flat below and rounded above.</summary>
    public static Soup Wing(
        this Soup soup,
        Vector3 centre,
        float span,
        float chord,
        float endChord,
        float thickness,
        float pitch,
        Paint paint,
        int steps = 8
    )
    {
        int from = soup.TriangleCount;
        // Points as (share of the chord, share of the thickness). The section is convex, which
        // lets the ends be closed with a fan from its first point.
        ReadOnlySpan<Vector2> section =
        [
            new(.5f, .35f),
            new(.42f, .75f),
            new(.2f, 1),
            new(-.1f, .92f),
            new(-.5f, .25f),
            new(-.5f, .08f),
            new(0, 0),
            new(.42f, .02f),
        ];
        var rings = new List<Vector3[]>();
        for (int i = 0; i <= steps; i++)
        {
            // Runs from -1 at one tip to 1 at the other. Only an even number of steps puts a ring
            // at 0, where the chord is full; steps must be at least 1.
            float t = 2f * i / steps - 1;
            float c = chord + (endChord - chord) * MathF.Abs(t);
            var ring = new Vector3[section.Length];
            for (int k = 0; k < ring.Length; k++)
            {
                float z = section[k].X * c;
                float y = (section[k].Y - .4f) * thickness;
                // Pitch is a slope, not an angle: a positive one lowers the edge at positive z and
                // lifts the other.
                ring[k] = centre + new Vector3(t * span / 2, y - z * pitch, z);
            }
            rings.Add(ring);
        }
        for (int i = 0; i < steps; i++)
        for (int k = 0; k < section.Length; k++)
        {
            int n = (k + 1) % section.Length;
            soup.Quad(rings[i][k], rings[i][n], rings[i + 1][n], rings[i + 1][k], paint);
        }
        for (int k = 1; k + 1 < section.Length; k++)
        {
            soup.Triangle(rings[0][0], rings[0][k + 1], rings[0][k], paint);
            soup.Triangle(rings[^1][0], rings[^1][k], rings[^1][k + 1], paint);
        }
        return soup.FaceOutwards(from);
    }

    /// <summary>A solid with an n-sided foot outline shrunk towards its top: cones, horns, posts.</summary>
    public static Soup Taper(this Soup soup, Vector3 foot, Vector3 top, float radius, float topRadius, int sides, Paint paint) =>
        soup.Add(new Soup().Lathe([new(radius, 0), new(topRadius, Vector3.Distance(foot, top))], sides, paint), Along(foot, top));
}
