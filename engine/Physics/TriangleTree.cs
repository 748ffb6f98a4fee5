/*
 * Answers box, ray and nearest-point queries on a fixed set of triangles. The constructor lets
 * Split halve the triangles again and again, then copies the corners into the order of the leaves;
 * nothing changes after that. Find and Raycast walk the nodes from the root at 0 with a small
 * stack and skip boxes that can't matter, while ClosestPoint tries each triangle. Indices from
 * Find count in leaf order, so they fit Triangle and not the array that was passed in.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Triangles sorted into boxes, so that a query looks at few of them. Coordinates as given.</summary>
internal sealed class TriangleTree
{
    private const int LeafSize = 4;

    /// <summary>
    /// Count is 0 for an inner node and at least 1 for a leaf. First and Count give a leaf's
    /// triangles; Right is the second child, the first one being the next node in the list.
    /// </summary>
    private readonly record struct Node(Vector3 Min, Vector3 Max, int First, int Count, int Right);

    private readonly Vector3[] m_corners; // three a triangle, in the order of the leaves
    private readonly List<Node> m_nodes = [];

    public TriangleTree(Vector3[] corners)
    {
        int count = corners.Length / 3;
        int[] order = new int[count];
        var centers = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            order[i] = i;
            centers[i] = (corners[i * 3] + corners[i * 3 + 1] + corners[i * 3 + 2]) / 3;
        }
        if (count > 0)
            Split(0, count);
        m_corners = new Vector3[corners.Length];
        for (int i = 0; i < count; i++)
            Array.Copy(corners, order[i] * 3, m_corners, i * 3, 3);

        int Split(int first, int size)
        {
            // min and max enclose the corners and become the node's box; low and high enclose only
            // the centres and choose the axis to sort by.
            Vector3 min = new(float.MaxValue),
                max = new(float.MinValue),
                low = min,
                high = max;
            for (int i = first; i < first + size; i++)
            {
                for (int c = 0; c < 3; c++)
                {
                    Vector3 p = corners[order[i] * 3 + c];
                    min = Vector3.Min(min, p);
                    max = Vector3.Max(max, p);
                }
                low = Vector3.Min(low, centers[order[i]]);
                high = Vector3.Max(high, centers[order[i]]);
            }
            int at = m_nodes.Count;
            if (size <= LeafSize)
            {
                m_nodes.Add(new Node(min, max, first, size, Right: 0));
                return at;
            }
            // Holds the place before the children are added, so that the left child lands at index
            // at + 1. The real node needs Right and is written once both halves exist.
            m_nodes.Add(default);
            Vector3 span = high - low;
            int axis =
                span.X >= span.Y && span.X >= span.Z ? 0
                : span.Y >= span.Z ? 1
                : 2;
            // Only this node's part of order is sorted. Equal centres go by index, because
            // Array.Sort isn't stable and the tree would otherwise depend on how it sorts.
            Array.Sort(
                order,
                first,
                size,
                Comparer<int>.Create(
                    (a, b) => centers[a][axis] != centers[b][axis] ? centers[a][axis].CompareTo(centers[b][axis]) : a.CompareTo(b)
                )
            );
            // Halved by count, not by space, which keeps the tree shallow even when triangles
            // crowd together: 9 become 4 and 5, and the 5 become leaves of 2 and 3.
            Split(first, size / 2);
            int right = Split(first + size / 2, size - size / 2);
            m_nodes[at] = new Node(min, max, first, Count: 0, right);
            return at;
        }
    }

    public int Count => m_corners.Length / 3;
    public (Vector3 min, Vector3 max) Box => m_nodes.Count > 0 ? (m_nodes[0].Min, m_nodes[0].Max) : default;

    public ReadOnlySpan<Vector3> Triangle(int index) => m_corners.AsSpan(index * 3, 3);

    /// <summary>Adds the triangles whose boxes touch a box.</summary>
    public void Find(Vector3 min, Vector3 max, List<int> found)
    {
        if (m_nodes.Count == 0)
            return;
        // Each inner node takes one entry off and puts two on, so the stack grows by one a level.
        // Halving any int count down to 4 takes about 30 levels, so 64 entries are enough.
        Span<int> stack = stackalloc int[64];
        int depth = 0;
        stack[depth++] = 0;
        while (depth > 0)
        {
            int at = stack[--depth];
            Node node = m_nodes[at];
            if (
                node.Min.X > max.X
                || node.Max.X < min.X
                || node.Min.Y > max.Y
                || node.Max.Y < min.Y
                || node.Min.Z > max.Z
                || node.Max.Z < min.Z
            )
                continue;
            if (node.Count > 0)
            {
                for (int i = node.First; i < node.First + node.Count; i++)
                {
                    Vector3 a = m_corners[i * 3],
                        b = m_corners[i * 3 + 1],
                        c = m_corners[i * 3 + 2];
                    Vector3 low = Vector3.Min(a, Vector3.Min(b, c)),
                        high = Vector3.Max(a, Vector3.Max(b, c));
                    // The leaf's box covers several triangles, so each is tested by its own. Only
                    // boxes are compared: a slanting triangle can be found without touching the
                    // box asked for.
                    if (low.X <= max.X && high.X >= min.X && low.Y <= max.Y && high.Y >= min.Y && low.Z <= max.Z && high.Z >= min.Z)
                        found.Add(i);
                }
                continue;
            }
            stack[depth++] = at + 1;
            stack[depth++] = node.Right;
        }
    }

    /// <summary>The nearest triangle on a ray, from either side. The normal looks towards the origin.</summary>
    public bool Raycast(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal)
    {
        normal = default;
        if (m_nodes.Count == 0)
            return false;
        // On entry distance is the farthest hit allowed; each hit shortens it, so later boxes and
        // triangles beyond it drop out. It counts in lengths of direction and stays as it was on a
        // miss.
        bool hit = false;
        Span<int> stack = stackalloc int[64];
        int depth = 0;
        stack[depth++] = 0;
        while (depth > 0)
        {
            int at = stack[--depth];
            Node node = m_nodes[at];
            float enters = Bounds.FromMinMax(node.Min, node.Max).RayEnters(origin, direction);
            if (enters < 0 || enters > distance)
                continue;
            if (node.Count == 0)
            {
                stack[depth++] = at + 1;
                stack[depth++] = node.Right;
                continue;
            }
            for (int i = node.First; i < node.First + node.Count; i++)
            {
                Vector3 a = m_corners[i * 3],
                    e1 = m_corners[i * 3 + 1] - a,
                    e2 = m_corners[i * 3 + 2] - a;
                // Solves for the hit as a + u * e1 + v * e2, which lies inside while u and v
                // aren't negative and u + v is at most 1.
                var p = Vector3.Cross(direction, e2);
                float det = Vector3.Dot(e1, p);
                // Near zero the ray runs along the triangle's plane, or the triangle has no area,
                // and the divisions below would blow up. Either sign passes, so both sides are
                // hit.
                if (Math.Abs(det) < 1e-12f)
                    continue;
                Vector3 s = origin - a;
                float u = Vector3.Dot(s, p) / det;
                if (u is < 0 or > 1)
                    continue;
                var q = Vector3.Cross(s, e1);
                float v = Vector3.Dot(direction, q) / det;
                if (v < 0 || u + v > 1)
                    continue;
                float t = Vector3.Dot(e2, q) / det;
                if (t < 0 || t >= distance)
                    continue;
                distance = t;
                normal = Vector3.Cross(e1, e2);
                if (Vector3.Dot(normal, direction) > 0)
                    normal = -normal;
                hit = true;
            }
        }
        if (hit)
            normal = Vector3.Normalize(normal);
        return hit;
    }

    /// <summary>The point of all triangles that lies nearest to another.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        // Without triangles the point itself comes back.
        Vector3 best = point;
        float least = float.MaxValue;
        for (int i = 0; i < Count; i++)
        {
            Vector3 p = OnTriangle(point, m_corners[i * 3], m_corners[i * 3 + 1], m_corners[i * 3 + 2]);
            float d = Vector3.DistanceSquared(p, point);
            if (d < least)
            {
                least = d;
                best = p;
            }
        }
        return best;
    }

    /// <summary>
    /// Looks first whether a corner or an edge is nearest, and only then takes the inside. The
    /// order matters: each edge test relies on the corner tests before it having failed.
    /// </summary>
    private static Vector3 OnTriangle(Vector3 p, Vector3 a, Vector3 b, Vector3 c)
    {
        Vector3 ab = b - a,
            ac = c - a,
            ap = p - a;
        float d1 = Vector3.Dot(ab, ap),
            d2 = Vector3.Dot(ac, ap);
        if (d1 <= 0 && d2 <= 0)
            return a;
        Vector3 bp = p - b;
        float d3 = Vector3.Dot(ab, bp),
            d4 = Vector3.Dot(ac, bp);
        if (d3 >= 0 && d4 <= d3)
            return b;
        float vc = d1 * d4 - d3 * d2;
        // With a (0,0,0), b (4,0,0), c (0,4,0) and p (1,-2,0), d1 is 4, d3 is -12 and vc is -128,
        // so the share is 4 / 16 and the result (1,0,0).
        if (vc <= 0 && d1 >= 0 && d3 <= 0)
            return a + ab * (d1 / (d1 - d3));
        Vector3 cp = p - c;
        float d5 = Vector3.Dot(ab, cp),
            d6 = Vector3.Dot(ac, cp);
        if (d6 >= 0 && d5 <= d6)
            return c;
        float vb = d5 * d2 - d1 * d6;
        if (vb <= 0 && d2 >= 0 && d6 <= 0)
            return a + ac * (d2 / (d2 - d6));
        float va = d3 * d6 - d5 * d4;
        if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0)
            return b + (c - b) * ((d4 - d3) / (d4 - d3 + d5 - d6));
        // The three values are the corners' weights before scaling. In the same triangle p (1,1,5)
        // gives va 128, vb 64, vc 64 and so (1,1,0). A sum of 0 means no area, and a is returned
        // instead of dividing by it.
        float sum = va + vb + vc;
        return sum == 0 ? a : a + ab * (vb / sum) + ac * (vc / sum);
    }
}
