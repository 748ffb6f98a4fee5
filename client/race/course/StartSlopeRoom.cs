/*
 * Cuts the space of the start slope out of the meshes of the pieces below it, and puts the whole
 * meshes back later. Make describes that space by six borders in the slope's own coordinates,
 * walks back from the last piece as far as the slope reaches, and swaps in what Cut returns. Cut
 * sorts the triangles and leaves those that may reach inside to CutTriangle. m_cuts remembers the
 * swaps until Restore undoes them; Make starts with Restore, so it never cuts a mesh that is
 * already cut.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The start slope stands on the last pieces of a closed course. Where these bend or come down, their walls and floors would lie
/// across its lanes: while machines wait on it, what rises above its floor is cut out of them.
/// </summary>
internal sealed class StartSlopeRoom
{
    private const float LaneWidth = 0.115f,
        OuterWall = 0.012f,
        Behind = 0.09f,
        Below = 0.002f,
        Above = 0.15f;

    /// <summary>
    /// Place is in the slope's space and decides on which side of a border the corner lies;
    /// Position is in the mesh's own space and goes into the new mesh. Both must be blended by the
    /// same part to stay the same point.
    /// </summary>
    private readonly record struct Corner(Vector3 Place, Vector3 Position, Vector3 Normal, Vector2 Uv, Vector2 Extra, uint Color)
    {
        /// <summary>
        /// Blending shortens a normal, so it is brought back to length 1. The colour is one uint
        /// that can't be blended like the vectors, so it is taken from a.
        /// </summary>
        public static Corner Between(in Corner a, in Corner b, float part) =>
            new(
                Vector3.Lerp(a.Place, b.Place, part),
                Vector3.Lerp(a.Position, b.Position, part),
                Vector3.Normalize(Vector3.Lerp(a.Normal, b.Normal, part)),
                Vector2.Lerp(a.Uv, b.Uv, part),
                Vector2.Lerp(a.Extra, b.Extra, part),
                a.Color
            );
    }

    private readonly List<(MeshFilter Filter, Mesh Whole, Mesh Cut)> m_cuts = [];

    /// <param name="pieces">Of the course in their order. Only the last ones lie below the slope; others may cross above it.</param>
    public void Make(Section slope, IEnumerable<Section> pieces)
    {
        Restore();
        if (slope.GetEndPoint() is not { } end)
            return;
        Matrix4x4 to_slope = slope.GetStartPoint().WorldToLocal;
        var way = Vector3.Transform(end.Position, to_slope);
        // For three lanes: 3 * 0.115 / 2 + 0.012 = 0.1845 to either side of the middle.
        float half = slope.LaneCount * LaneWidth / 2 + OuterWall;
        // A coarse box for the quick test. It counts on a slope that starts at height 0 and ends
        // no higher, so way.Y is its lowest floor.
        var around = Bounds.FromMinMax(new Vector3(-half, way.Y - Below, -Behind), new Vector3(half, Above, way.Z));
        // Above 0 inside.
        Func<Vector3, float>[] borders =
        [
            place => half - place.X,
            place => half + place.X,
            place => place.Z + Behind,
            place => way.Z - place.Z,
            place => place.Y - FloorAt(place.Z) + Below,
            place => FloorAt(place.Z) + Above - place.Y,
        ];
        // Length still to be covered, which TakeWhile reads anew before each piece. With way.Z = 1
        // and pieces of 0.5 it goes 1.09, 0.59, 0.09, -0.41, so three pieces are looked at.
        float left = way.Z + Behind;
        foreach (Section piece in pieces.Reverse().TakeWhile(_ => left > 0))
        {
            left -= Vector3.Distance(piece.GetStartPoint().Position, piece.GetEndPoint()!.Position);
            // The box test comes first because Cut visits each triangle. A piece without a mesh,
            // or one that Cut finds nothing to remove from, keeps what it has, but its length has
            // been counted.
            if (
                piece.SectionModelObject.OrNull()?.GetComponent<MeshFilter>() is { Mesh: { } whole } filter
                && filter.Transform.LocalToWorld * to_slope is var place
                && Touches(whole.Bounds.Transform(place), around)
                && Cut(whole, place, borders) is { } cut
            )
            {
                m_cuts.Add((filter, whole, cut));
                filter.Mesh = cut;
            }
        }

        // It runs out level at both ends.
        float FloorAt(float z)
        {
            // The clamp keeps the floor level before the start and beyond the end. Halfway, t =
            // 0.5 gives 0.125 * (0.5 * -12 + 10) = 0.5, so half of the height.
            float t = Math.Clamp(z / way.Z, 0, 1);
            return way.Y * t * t * t * (t * (6 * t - 15) + 10);
        }
    }

    public void Restore()
    {
        foreach ((MeshFilter filter, Mesh whole, Mesh cut) in m_cuts)
        {
            // The filter may have been destroyed along with its piece; the cut mesh was made here
            // and has to be destroyed either way.
            if (filter != null)
                filter.Mesh = whole;
            EngineObject.Destroy(cut);
        }
        m_cuts.Clear();
    }

    private static bool Touches(Bounds a, Bounds b)
    {
        // On each axis, the distance of the centres less both half sizes. Only if all three are
        // negative do the boxes overlap; mere contact gives 0 and doesn't count.
        Vector3 apart = Vector3.Abs(a.Center - b.Center) - a.Extents - b.Extents;
        return apart is { X: < 0, Y: < 0, Z: < 0 };
    }

    /// <summary>The mesh without what lies inside all borders; none when nothing does.</summary>
    private static Mesh? Cut(Mesh whole, in Matrix4x4 to_slope, Func<Vector3, float>[] borders)
    {
        var places = new Vector3[whole.Positions.Length];
        for (int i = 0; i < places.Length; i++)
            places[i] = Vector3.Transform(whole.Positions[i], to_slope);
        List<int> kept = [];
        List<Corner> added = [];
        for (int i = 0; i < whole.Indices.Length; i += 3)
        {
            ReadOnlySpan<int> triangle = whole.Indices.AsSpan(i, 3);
            (int a, int b, int c) = (triangle[0], triangle[1], triangle[2]);
            // Three corners outside the same border mean that the whole triangle is outside, so it
            // keeps its old indices. Corners that are outside by different borders prove nothing,
            // as the triangle may still pass through the middle.
            if (Array.Exists(borders, border => border(places[a]) <= 0 && border(places[b]) <= 0 && border(places[c]) <= 0))
                kept.AddRange(triangle);
            else
                CutTriangle([At(a), At(b), At(c)], borders, added);
        }
        if (kept.Count == whole.Indices.Length)
            return null;
        // New corners are appended behind the old ones and not shared, so their indices simply
        // count on: after 100 old corners, six added ones are 100 to 105, two triangles.
        int first = places.Length;
        return new Mesh
        {
            Name = whole.Name,
            Positions = [.. whole.Positions, .. added.Select(static corner => corner.Position)],
            Normals = [.. whole.Normals, .. added.Select(static corner => corner.Normal)],
            Uvs = [.. whole.Uvs, .. added.Select(static corner => corner.Uv)],
            Extras = [.. whole.Extras, .. added.Select(static corner => corner.Extra)],
            Colors = [.. whole.Colors, .. added.Select(static corner => corner.Color)],
            Indices = [.. kept, .. Enumerable.Range(first, added.Count)],
        };

        Corner At(int i) => new(places[i], whole.Positions[i], whole.Normals[i], whole.Uvs[i], whole.Extras[i], whole.Colors[i]);
    }

    /// <summary>Border by border, what lies outside is kept; the rest after the last one is left out.</summary>
    private static void CutTriangle(List<Corner> inside, Func<Vector3, float>[] borders, List<Corner> kept)
    {
        foreach (Func<Vector3, float> border in borders)
        {
            List<Corner> outside = [],
                rest = [];
            for (int i = 0; i < inside.Count; i++)
            {
                Corner from = inside[i],
                    to = inside[(i + 1) % inside.Count];
                float at_from = border(from.Place),
                    at_to = border(to.Place);
                (at_from > 0 ? rest : outside).Add(from);
                if (at_from > 0 == at_to > 0)
                    continue;
                // One value is above 0 and the other is not, so the divisor can't be 0. From 1 to
                // -1 the part is 1 / 2, the middle of the edge.
                var between = Corner.Between(from, to, at_from / (at_from - at_to));
                outside.Add(between);
                rest.Add(between);
            }
            // A fan around the first corner, which suits the convex shapes that straight cuts
            // leave: four corners give (0, 1, 2) and (0, 2, 3), fewer than three give nothing.
            for (int i = 2; i < outside.Count; i++)
                kept.AddRange([outside[0], outside[i - 1], outside[i]]);
            if (rest.Count < 3)
                return;
            inside = rest;
        }
    }
}
