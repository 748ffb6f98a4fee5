/*
 * Turns a soup of loose triangles into a mesh with shared vertices. From first numbers the corners
 * by position through PointIndex, then finds a normal and three angles for each face, and last
 * blends the normals around a point and joins the corners that come out alike. Corner i belongs to
 * triangle i / 3 throughout, and the triangles keep their order.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Tavrin.Content.Models;

/// <summary>One vertex of a finished model.</summary>
public record struct ModelVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, float Ambient, Paint Paint);

/// <summary>Shared vertices and triangle indices, ready to bake, preview and write.</summary>
public sealed class ModelMesh(ModelVertex[] vertices, int[] indices)
{
    /// <summary>Corners nearer than this are one point, in metres.</summary>
    private const float Together = .00002f;

    /// <summary>Faces that meet at a smaller angle than 38 degrees shade smoothly into one another.</summary>
    private const float SmoothCosine = .788f;

    /// <summary>
    /// The elements can be changed in place, as AmbientBake does when it multiplies Ambient.
    /// </summary>
    public ModelVertex[] Vertices { get; } = vertices;
    public int[] Indices { get; } = indices;
    public int TriangleCount => Indices.Length / 3;

    /// <summary>Finds normals and joins equal vertices.</summary>
    public static ModelMesh From(Soup soup)
    {
        IReadOnlyList<Corner> corners = soup.Corners;
        int count = corners.Count;
        int[] point = new int[count];
        var points = new PointIndex(Together);
        for (int i = 0; i < count; i++)
            point[i] = points.Of(corners[i].Position);

        var faceNormal = new Vector3[count / 3];
        float[] angle = new float[count];
        // Lists of the corners at each point, held in two arrays: firstAt gives the first corner,
        // nextAt the one after it, and -1 ends the list.
        int[] firstAt = new int[points.Count];
        int[] nextAt = new int[count];
        Array.Fill(firstAt, -1);
        for (int i = 0; i < count; i += 3)
        {
            Vector3 a = corners[i].Position,
                b = corners[i + 1].Position,
                c = corners[i + 2].Position;
            // The winding decides the side: (0,0,0), (1,0,0), (0,1,0) faces +Z.
            faceNormal[i / 3] = Vector3.Normalize(Vector3.Cross(b - a, c - a));
            angle[i] = Angle(b - a, c - a);
            angle[i + 1] = Angle(c - b, a - b);
            angle[i + 2] = Angle(a - c, b - c);
        }
        // Runs backwards because each corner is put in front; the lists then read in rising order.
        for (int i = count - 1; i >= 0; i--)
        {
            nextAt[i] = firstAt[point[i]];
            firstAt[point[i]] = i;
        }

        var vertices = new List<ModelVertex>(count / 3);
        // Corners share a vertex only if all of this agrees, so a seam in Uv or paint keeps two
        // vertices at one point.
        var known = new Dictionary<(int, Vector3, Vector2, float, Paint), int>(count / 2);
        int[] indices = new int[count];
        for (int i = 0; i < count; i++)
        {
            Vector3 own = faceNormal[i / 3];
            Vector3 sum = Vector3.Zero;
            // Compares with the corner's own face only. At a cube's corner the faces have a dot
            // product of 0, so three normals remain and the cube gets at least 24 vertices.
            // Weighting by angle makes a square count the same whether or not a diagonal splits
            // its corner.
            for (int k = firstAt[point[i]]; k >= 0; k = nextAt[k])
                if (Vector3.Dot(own, faceNormal[k / 3]) > SmoothCosine)
                    sum += faceNormal[k / 3] * angle[k];
            Vector3 normal = sum.LengthSquared() > 1e-12f ? Vector3.Normalize(sum) : own;
            // Rounded for the key only, so tiny differences do not split a vertex; the vertex
            // keeps the unrounded normal of its first corner.
            var rounded = new Vector3(MathF.Round(normal.X * 256), MathF.Round(normal.Y * 256), MathF.Round(normal.Z * 256));
            Paint paint = soup.Paints[i / 3];
            (int, Vector3 rounded, Vector2 Uv, float Ambient, Paint paint) key = (
                point[i],
                rounded,
                corners[i].Uv,
                corners[i].Ambient,
                paint
            );
            // The reference holds only while the dictionary is not changed, so nothing may be
            // added to it before slot is set.
            ref int slot = ref CollectionsMarshal.GetValueRefOrAddDefault(known, key, out bool exists);
            if (!exists)
            {
                slot = vertices.Count;
                vertices.Add(new ModelVertex(corners[i].Position, normal, corners[i].Uv, corners[i].Ambient, paint));
            }
            indices[i] = slot;
        }
        return new ModelMesh([.. vertices], indices);
    }

    public (Vector3 Min, Vector3 Max) Bounds()
    {
        var min = new Vector3(float.MaxValue);
        var max = new Vector3(float.MinValue);
        foreach (ref readonly ModelVertex vertex in Vertices.AsSpan())
        {
            min = Vector3.Min(min, vertex.Position);
            max = Vector3.Max(max, vertex.Position);
        }
        // An empty mesh gives zeros instead of the reversed start values.
        return Vertices.Length == 0 ? default : (min, max);
    }

    /// <summary>
    /// Rounding can push the cosine just past 1, where Acos gives NaN; hence the clamp.
    /// </summary>
    private static float Angle(Vector3 a, Vector3 b) =>
        MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / MathF.Sqrt(a.LengthSquared() * b.LengthSquared()), -1, 1));

    /// <summary>Gives points that lie together one number.</summary>
    private sealed class PointIndex(float together)
    {
        private readonly Dictionary<(int, int, int), List<int>> m_cells = [];
        private readonly List<Vector3> m_points = [];

        public int Count => m_points.Count;

        /// <summary>
        /// Returns the first point found within reach, not the nearest, and points never move. With
        /// corners at 0, .000015 and .00003 on a line, the second joins the first, but the third
        /// becomes a new point.
        /// </summary>
        public int Of(Vector3 p)
        {
            // With cells four times the reach, a point is near at most one border per axis, so at
            // most 8 of the 27 cells are looked up.
            float cell = 4 * together;
            int x = (int)MathF.Floor(p.X / cell),
                y = (int)MathF.Floor(p.Y / cell),
                z = (int)MathF.Floor(p.Z / cell);
            for (int dx = -1; dx <= 1; dx++)
            for (int dy = -1; dy <= 1; dy++)
            for (int dz = -1; dz <= 1; dz++)
            {
                if (!Near(p.X, x, dx, cell) || !Near(p.Y, y, dy, cell) || !Near(p.Z, z, dz, cell))
                    continue;
                if (!m_cells.TryGetValue((x + dx, y + dy, z + dz), out List<int>? here))
                    continue;
                foreach (int i in here)
                    if (Vector3.DistanceSquared(m_points[i], p) <= together * together)
                        return i;
            }
            if (!m_cells.TryGetValue((x, y, z), out List<int>? list))
                m_cells[(x, y, z)] = list = new List<int>(1);
            list.Add(m_points.Count);
            m_points.Add(p);
            return m_points.Count - 1;
        }

        /// <summary>
        /// Tells whether the neighbour cell is within reach. For .00009 in cell 1 (.00008 to
        /// .00016), cell 0 is .00001 away and searched; cell 2 is .00007 away and skipped.
        /// </summary>
        private bool Near(float value, int cellIndex, int step, float cell) =>
            step switch
            {
                0 => true,
                < 0 => value - cellIndex * cell <= together,
                _ => (cellIndex + 1) * cell - value <= together,
            };
    }
}
