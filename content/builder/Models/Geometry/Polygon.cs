/*
 * Works on outlines whose points run in order, the last one joining up with the first. Area tells
 * by its sign which way round an outline goes, and Inset and Triangulate both rely on it going
 * counter-clockwise. Inset keeps the order and number of the points and Triangulate answers with
 * indices, so a caller can match either result to the points it passed in.
 */
using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Flat outlines: area, inset by mitred edges, and cutting into triangles.</summary>
public static class Polygon
{
    /// <summary>
    /// Halves the sum of the cross products of neighbouring points: positive for counter-clockwise,
    /// negative for clockwise.
    /// </summary>
    public static float Area(ReadOnlySpan<Vector2> p)
    {
        float sum = 0;
        for (int i = 0; i < p.Length; i++)
        {
            Vector2 q = p[(i + 1) % p.Length];
            sum += p[i].X * q.Y - q.X * p[i].Y;
        }
        return sum / 2;
    }

    /// <summary>Moves every edge of a counter-clockwise outline inwards; sharp corners are held back.</summary>
    public static Vector2[] Inset(ReadOnlySpan<Vector2> p, float distance)
    {
        var result = new Vector2[p.Length];
        for (int i = 0; i < p.Length; i++)
        {
            var before = Vector2.Normalize(p[i] - p[(i + p.Length - 1) % p.Length]);
            var after = Vector2.Normalize(p[(i + 1) % p.Length] - p[i]);
            Vector2 n0 = new(-before.Y, before.X),
                n1 = new(-after.Y, after.X);
            Vector2 mitre = n0 + n1;
            // An exact mitre needs 2 / |mitre|²: 2 / 2 = 1 at a right angle, 2 / 4 = .5 on a
            // straight run. The floor of .8 caps it at 2.5, or a spike's tip would shoot far off.
            float scale = 2 / MathF.Max(mitre.LengthSquared(), .8f);
            result[i] = p[i] + mitre * (distance * scale);
        }
        return result;
    }

    /// <summary>Ear clipping for a counter-clockwise outline without crossings.</summary>
    public static List<(int A, int B, int C)> Triangulate(ReadOnlySpan<Vector2> p)
    {
        var left = Enumerable.Range(0, p.Length).ToList();
        var result = new List<(int, int, int)>(p.Length);
        while (left.Count > 3)
        {
            int best = -1;
            float bestQuality = float.MinValue;
            for (int i = 0; i < left.Count; i++)
            {
                int a = left[(i + left.Count - 1) % left.Count],
                    b = left[i],
                    c = left[(i + 1) % left.Count];
                float turn = Cross(p[a], p[b], p[c]);
                if (turn <= 1e-12f || Holds(p, left, a, b, c))
                    continue;
                // Prefer fat ears: thin ones shade badly.
                float quality = turn / Vector2.DistanceSquared(p[a], p[c]);
                if (quality > bestQuality)
                {
                    best = i;
                    bestQuality = quality;
                }
            }
            // When no ear passes, as with points on one line, one is cut anyway so that the list
            // shrinks and the loop ends.
            if (best < 0)
                best = 0;
            result.Add((left[(best + left.Count - 1) % left.Count], left[best], left[(best + 1) % left.Count]));
            left.RemoveAt(best);
        }
        result.Add((left[0], left[1], left[2]));
        return result;
    }

    /// <summary>
    /// Points on the rim count as inside, so an ear that another point merely touches is refused
    /// too.
    /// </summary>
    private static bool Holds(ReadOnlySpan<Vector2> p, List<int> left, int a, int b, int c)
    {
        foreach (int i in left)
            if (i != a && i != b && i != c && Cross(p[a], p[b], p[i]) >= 0 && Cross(p[b], p[c], p[i]) >= 0 && Cross(p[c], p[a], p[i]) >= 0)
                return true;
        return false;
    }

    private static float Cross(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}
