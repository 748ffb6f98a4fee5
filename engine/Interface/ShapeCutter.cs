/*
 * Trims the triangles from a start index to the end of a vertex list down to the share that a fill
 * mode leaves. KeepShare turns mode and share into half planes, Keep clips one triangle by one or
 * two of them, and Cut does a single half plane. The pieces gather in one static list and replace
 * the old triangles only after the loop, so one call must end before another begins.
 */
using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Cuts triangles so that only a share of a rectangle stays: from the left, from below, or round the middle from the
/// top.</summary>
internal static class ShapeCutter
{
    private static readonly List<UiVertex> s_kept = [];

    public static void KeepShare(List<UiVertex> triangles, int start, Rect place, FillMode mode, float share, float turn)
    {
        s_kept.Clear();
        for (int i = start; i + 2 < triangles.Count; i += 3)
        {
            UiVertex a = triangles[i],
                b = triangles[i + 1],
                c = triangles[i + 2];
            switch (mode)
            {
                case FillMode.Horizontal:
                    // An edge keeps the points where x * edge.X + y * edge.Y + edge.Z >= 0. With
                    // place.X 10, width 40 and share 0.25 this keeps x up to 20.
                    Keep(a, b, c, new Vector3(-1, 0, place.X + place.Width * share), default);
                    break;
                case FillMode.Vertical:
                    Keep(a, b, c, new Vector3(0, -1, place.Y + place.Height * share), default);
                    break;
                default:
                    // Two half planes through the middle: both must keep for less than half, either for more.
                    Vector3 from = Edge(turn, place.Center, 1),
                        to = Edge(turn + share * 360, place.Center, side: -1);
                    if (share <= 0.5f)
                        Keep(a, b, c, from, to, both: true);
                    else
                    {
                        // The half clockwise of the start stays whole and the rest is cut from the
                        // other half, so the pieces don't overlap. Share 0.75 without a turn gives
                        // the right half and the lower left quarter.
                        Keep(a, b, c, from, default);
                        Keep(a, b, c, -from, to, both: true);
                    }
                    break;
            }
        }
        triangles.RemoveRange(start, triangles.Count - start);
        triangles.AddRange(s_kept);
    }

    /// <summary>What lies clockwise of a ray from the middle (side 1) or before it (side -1).</summary>
    private static Vector3 Edge(float degrees, Vector2 center, float side)
    {
        (float sin, float cos) = MathF.SinCos(degrees * MathF.PI / 180);
        // At 0 degrees the ray points up and the normal is (1, 0), so side 1 keeps the right.
        Vector2 normal = new Vector2(cos, -sin) * side;
        return new Vector3(normal, -Vector2.Dot(normal, center));
    }

    private static void Keep(in UiVertex a, in UiVertex b, in UiVertex c, Vector3 edge, Vector3 second, bool both = false)
    {
        // Each half plane adds at most one corner to a convex shape: five at most, within six
        // slots.
        Span<UiVertex> shape = [a, b, c, default, default, default],
            cut = stackalloc UiVertex[6];
        int count = Cut(shape, 3, cut, edge);
        if (both)
        {
            count = Cut(cut, count, shape, second);
            shape[..count].CopyTo(cut);
        }
        for (int i = 2; i < count; i++)
        {
            s_kept.Add(cut[0]);
            s_kept.Add(cut[i - 1]);
            s_kept.Add(cut[i]);
        }
    }

    private static int Cut(ReadOnlySpan<UiVertex> from, int count, Span<UiVertex> to, Vector3 edge)
    {
        int kept = 0;
        for (int i = 0; i < count; i++)
        {
            UiVertex p = from[i],
                q = from[i + 1 == count ? 0 : i + 1];
            float dp = p.Position.X * edge.X + p.Position.Y * edge.Y + edge.Z,
                dq = q.Position.X * edge.X + q.Position.Y * edge.Y + edge.Z;
            if (dp >= 0)
                to[kept++] = p;
            if (dp >= 0 == dq >= 0)
                continue;
            // The ends lie on different sides here, so the divisor isn't zero; dp 3 and dq -1 give
            // 0.75.
            float t = dp / (dp - dq);
            to[kept++] = new UiVertex(
                Vector2.Lerp(p.Position, q.Position, t),
                Color.Lerp(p.Color, q.Color, t),
                Vector2.Lerp(p.Uv, q.Uv, t)
            );
        }
        return kept;
    }
}
