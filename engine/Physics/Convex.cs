/*
 * Gives the collision library its view of a shape: for a direction, the point of the shape that
 * lies farthest along it. Convex answers from a point list with an optional radius,
 * TriangleSupport from three corners. Points are already in the enlarged world, so callers pass no
 * rotation or position besides.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Tavrin.Engine;

/// <summary>A convex shape as its corners and a radius around them.</summary>
internal struct Convex : ISupportMappable
{
    /// <summary>
    /// Copies of the struct share this array; only the first Count entries are valid, and
    /// SupportMap needs at least one.
    /// </summary>
    public Vector3[] Points;
    public int Count;
    public float Radius;
    public Vector3 Center;

    public readonly void SupportMap(in JVector direction, out JVector result)
    {
        var d = new Vector3(direction.X, direction.Y, direction.Z);
        int best = 0;
        float most = float.MinValue;
        for (int i = 0; i < Count; i++)
        {
            float along = Vector3.Dot(Points[i], d);
            if (along > most)
            {
                most = along;
                best = i;
            }
        }
        Vector3 p = Points[best];
        // The direction needn't have length 1, so it is normalized first: radius 2 and direction
        // (0, 3, 0) add (0, 2, 0). A direction near zero would give NaN and adds nothing.
        if (Radius > 0 && d.LengthSquared() > 1e-20f)
            p += Vector3.Normalize(d) * Radius;
        result = new JVector(p.X, p.Y, p.Z);
    }

    public readonly void GetCenter(out JVector point) => point = new JVector(Center.X, Center.Y, Center.Z);
}

/// <summary>One triangle of a mesh.</summary>
internal readonly struct TriangleSupport(Vector3 a, Vector3 b, Vector3 c) : ISupportMappable
{
    public void SupportMap(in JVector direction, out JVector result)
    {
        var d = new Vector3(direction.X, direction.Y, direction.Z);
        float da = Vector3.Dot(a, d),
            db = Vector3.Dot(b, d),
            dc = Vector3.Dot(c, d);
        // On a tie the earlier corner wins, so the answer is the same each time.
        Vector3 p =
            da >= db && da >= dc ? a
            : db >= dc ? b
            : c;
        result = new JVector(p.X, p.Y, p.Z);
    }

    public void GetCenter(out JVector point)
    {
        Vector3 p = (a + b + c) / 3;
        point = new JVector(p.X, p.Y, p.Z);
    }
}
