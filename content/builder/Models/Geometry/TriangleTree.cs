/*
 * Sorts triangles into nested boxes so that a ray need only test those whose boxes it meets. The
 * constructor builds the tree top down through Build, then stores the triangles in the order the
 * leaves refer to. Cast walks the finished tree with a small stack and changes no field.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A box tree over triangles that answers how far a ray gets.</summary>
public sealed class TriangleTree
{
    private struct Node
    {
        public Vector3 Min,
            Max;

        /// <summary>First triangle of a leaf, or the right child; the left child follows its parent.</summary>
        public int First;
        /// <summary>
        /// Triangles in a leaf; 0 marks an inner node, as leaves are never empty.
        /// </summary>
        public int Count;
    }

    private readonly Node[] m_nodes;
    private readonly Vector3[] m_a,
        m_ab,
        m_ac;
    private int m_used;

    /// <summary>
    /// Takes three corners in a row for each triangle.
    /// </summary>
    public TriangleTree(IReadOnlyList<Vector3> corners)
    {
        int count = corners.Count / 3;
        int[] order = Enumerable.Range(0, count).ToArray();
        var middle = new Vector3[count];
        for (int i = 0; i < count; i++)
            middle[i] = (corners[3 * i] + corners[3 * i + 1] + corners[3 * i + 2]) / 3;
        // Halving makes at most 2 * count - 1 nodes.
        m_nodes = new Node[Math.Max(1, 2 * count)];
        m_a = new Vector3[count];
        m_ab = new Vector3[count];
        m_ac = new Vector3[count];
        if (count > 0)
            Build(corners, middle, order, from: 0, count);
        // Only now is the order final. Copying by it lets a leaf name its triangles as one run
        // from First.
        for (int i = 0; i < count; i++)
        {
            int t = 3 * order[i];
            m_a[i] = corners[t];
            m_ab[i] = corners[t + 1] - corners[t];
            m_ac[i] = corners[t + 2] - corners[t];
        }
    }

    private int Build(IReadOnlyList<Vector3> corners, Vector3[] middle, int[] order, int from, int to)
    {
        // The number is taken before the children are built, which puts the left child at index +
        // 1.
        int index = m_used++;
        var node = new Node { Min = new Vector3(float.MaxValue), Max = new Vector3(float.MinValue) };
        Vector3 low = node.Min,
            high = node.Max;
        for (int i = from; i < to; i++)
        {
            for (int k = 0; k < 3; k++)
            {
                node.Min = Vector3.Min(node.Min, corners[3 * order[i] + k]);
                node.Max = Vector3.Max(node.Max, corners[3 * order[i] + k]);
            }
            // The box must cover whole triangles, but the split goes by their middles, so those
            // get bounds of their own.
            low = Vector3.Min(low, middle[order[i]]);
            high = Vector3.Max(high, middle[order[i]]);
        }
        if (to - from <= 4)
        {
            node.First = from;
            node.Count = to - from;
            m_nodes[index] = node;
            return index;
        }
        Vector3 size = high - low;
        int axis =
            size.X >= size.Y && size.X >= size.Z ? 0
            : size.Y >= size.Z ? 1
            : 2;
        // Ties are broken by number, so that equal input always gives the same tree.
        Array.Sort(
            order,
            from,
            to - from,
            Comparer<int>.Create(
                (p, q) =>
                {
                    int by = middle[p][axis].CompareTo(middle[q][axis]);
                    return by != 0 ? by : p.CompareTo(q);
                }
            )
        );
        // Splitting by count keeps the tree shallow even when many middles coincide, so the 64
        // places in Cast's stack suffice.
        int half = (from + to) / 2;
        Build(corners, middle, order, from, half);
        node.First = Build(corners, middle, order, half, to);
        // Node is a copy, so it is stored only once First holds the right child.
        m_nodes[index] = node;
        return index;
    }

    /// <summary>Distance to the nearest triangle, or `reach` when nothing lies within it.</summary>
    public float Cast(Vector3 origin, Vector3 direction, float reach)
    {
        if (m_a.Length == 0)
            return reach;
        // A direction component of 0 becomes infinite: a box that lies to one side on that axis is
        // then missed.
        var inverse = new Vector3(1 / direction.X, 1 / direction.Y, 1 / direction.Z);
        Span<int> stack = stackalloc int[64];
        int depth = 0;
        stack[depth++] = 0;
        while (depth > 0)
        {
            ref readonly Node node = ref m_nodes[stack[--depth]];
            Vector3 t0 = (node.Min - origin) * inverse,
                t1 = (node.Max - origin) * inverse;
            Vector3 near = Vector3.Min(t0, t1),
                far = Vector3.Max(t0, t1);
            float enter = MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0));
            // Reach shrinks with each hit, so boxes that begin beyond the nearest one so far are
            // skipped. Boxes behind the origin fail because enter is at least 0.
            if (enter > MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, reach)))
                continue;
            if (node.Count == 0)
            {
                // The popped number still lies just above the top and must be read before the
                // pushes overwrite it. The left child goes on last and is visited first.
                int index = stack[depth];
                stack[depth++] = node.First;
                stack[depth++] = index + 1;
                continue;
            }
            for (int i = node.First; i < node.First + node.Count; i++)
            {
                // Solves for the hit as shares u and v of the two edges. Only the size of det is
                // checked, so both faces of a triangle stop the ray.
                var p = Vector3.Cross(direction, m_ac[i]);
                float det = Vector3.Dot(m_ab[i], p);
                if (MathF.Abs(det) < 1e-16f)
                    continue;
                float inv = 1 / det;
                Vector3 s = origin - m_a[i];
                float u = Vector3.Dot(s, p) * inv;
                if (u is < 0 or > 1)
                    continue;
                var q = Vector3.Cross(s, m_ab[i]);
                float v = Vector3.Dot(direction, q) * inv;
                if (v < 0 || u + v > 1)
                    continue;
                float t = Vector3.Dot(m_ac[i], q) * inv;
                // t counts in lengths of direction, so that must be a unit vector for a true
                // distance. The lower limit keeps a ray from hitting the surface it starts on.
                if (t > 1e-6f && t < reach)
                    reach = t;
            }
        }
        return reach;
    }
}
