/*
 * Answers rays, box sweeps, overlaps and distances against the baked shapes. Public methods take
 * and return metres; inside, lengths are multiplied by Enlargement and divided again at the end. A
 * query tests a bounding box first, then either the Convex or the triangles that FindTriangles
 * collects. Box queries fill m_probe through SetProbe before they visit shapes. The probes and
 * m_triangles are shared working memory, so queries must not run at the same time or inside one
 * another's loops.
 */
using System.Numerics;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Tavrin.Engine;

public sealed partial class PhysicsWorld
{
    private readonly List<int> m_triangles = [];
    /// <summary>
    /// The eight-point buffer is made once and only overwritten by SetProbe. The other two get
    /// their arrays from BakedShape.Place.
    /// </summary>
    private Convex m_probe = new() { Points = new Vector3[8], Count = 8 },
        m_probe_b,
        m_probe_c;

    public bool Raycast(
        Vector3 origin,
        Vector3 direction,
        out RayHit hit,
        float distance = float.MaxValue,
        int mask = DefaultMask,
        bool hitTriggers = false,
        Rigidbody? ignore = null
    )
    {
        hit = default;
        // A direction shorter than 1e-8 can't be normalized reliably and counts as no hit.
        if (direction.LengthSquared() < 1e-16f)
            return false;
        direction = Vector3.Normalize(direction);
        bool found = false;
        foreach (BakedShape shape in m_shapes)
        {
            if (!Counts(shape, mask, hitTriggers, ignore) || !RaycastShape(shape, origin, direction, distance, out RayHit one))
                continue;
            hit = one;
            // Each hit shortens the ray for the shapes that follow, so the last one accepted is
            // the nearest.
            distance = one.Distance;
            found = true;
        }
        return found;
    }

    /// <summary>One hit a collider, sorted by distance; returns how many were written.</summary>
    public int RaycastAll(Vector3 origin, Vector3 direction, Span<RayHit> hits, bool hitTriggers = false)
    {
        if (direction.LengthSquared() < 1e-16f)
            return 0;
        direction = Vector3.Normalize(direction);
        int count = 0;
        foreach (BakedShape shape in m_shapes)
            if (
                Counts(shape, DefaultMask, hitTriggers, ignore: null)
                && RaycastShape(shape, origin, direction, float.MaxValue, out RayHit one)
            )
                Insert(hits, ref count, one);
        // When more shapes are hit than the span can hold, Insert keeps the nearest.
        return count;
    }

    /// <summary>Moves a box until it touches something. What it overlaps at the start doesn't count.</summary>
    public bool BoxCast(
        Vector3 center,
        Vector3 halfSize,
        Quaternion rotation,
        Vector3 direction,
        out RayHit hit,
        float distance = float.MaxValue,
        Rigidbody? ignore = null
    )
    {
        hit = default;
        if (direction.LengthSquared() < 1e-16f)
            return false;
        direction = Vector3.Normalize(direction);
        // The sweep vector is built from this number, so even the default float.MaxValue is cut to
        // 100 metres.
        distance = Math.Min(distance, 100);
        SetProbe(center, halfSize, rotation);
        bool found = false;
        foreach (BakedShape shape in m_shapes)
        {
            if (!Counts(shape, DefaultMask, hitTriggers: false, ignore) || !SweepShape(shape, direction, distance, out RayHit one))
                continue;
            hit = one;
            // The next sweep ends at this hit. A later shape must be reached before that end, so
            // it replaces the hit only when it is nearer.
            distance = one.Distance;
            found = true;
        }
        return found;
    }

    /// <summary>All that the box meets on its way, triggers too.</summary>
    public int BoxCastAll(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, Span<RayHit> hits, float distance)
    {
        if (direction.LengthSquared() < 1e-16f)
            return 0;
        direction = Vector3.Normalize(direction);
        SetProbe(center, halfSize, rotation);
        int count = 0;
        foreach (BakedShape shape in m_shapes)
            if (
                Counts(shape, DefaultMask, hitTriggers: true, ignore: null)
                && SweepShape(shape, direction, Math.Min(distance, 100), out RayHit one)
            )
                Insert(hits, ref count, one);
        return count;
    }

    public int OverlapBox(
        Vector3 center,
        Vector3 halfSize,
        Quaternion rotation,
        Span<Collider> found,
        int mask = DefaultMask,
        bool hitTriggers = false,
        Rigidbody? ignore = null
    )
    {
        SetProbe(center, halfSize, rotation);
        int count = 0;
        foreach (BakedShape shape in m_shapes)
        {
            // Stops when the span is full. The order is that of m_shapes and not of distance, so a
            // short span may leave out nearer colliders.
            if (count == found.Length)
                break;
            if (Counts(shape, mask, hitTriggers, ignore) && Overlaps(m_probe, shape))
                found[count++] = shape.Collider;
        }
        return count;
    }

    /// <summary>The shortest way out of each other for two colliders at given places: move A by direction × distance. Two meshes of
    /// triangles never meet.</summary>
    public bool Penetration(
        Collider a,
        Vector3 positionA,
        Quaternion rotationA,
        Collider b,
        Vector3 positionB,
        Quaternion rotationB,
        out Vector3 direction,
        out float distance
    )
    {
        direction = default;
        distance = 0;
        if (Find(a) is not { } shapeA || Find(b) is not { } shapeB)
            return false;
        if (shapeA.Triangles is not null)
        {
            // Triangles are handled only as B, so the pair is swapped and the answer turned round.
            // It can't swap again, because two triangle shapes are refused first.
            if (shapeB.Triangles is not null || !Penetration(b, positionB, rotationB, a, positionA, rotationA, out direction, out distance))
                return false;
            direction = -direction;
            return true;
        }
        shapeA.Place(ref m_probe_b, PlaceOf(a, positionA, rotationA));
        Convex moved = m_probe_b;
        Vector3 deepest = default;
        float most = 0;
        if (shapeB.Triangles is { } tree)
        {
            // The mesh stays where it is baked; the other shape is brought into its frame.
            Matrix4x4 toBaked = Rotations.SafeInverse(PlaceOf(b, positionB, rotationB)) * b.Transform.LocalToWorld;
            shapeA.Place(ref m_probe_b, PlaceOf(a, positionA, rotationA) * toBaked);
            // Taken again because the struct copy made above still holds the old center.
            moved = m_probe_b;
            FindTriangles(tree, moved, Vector3.Zero);
            foreach (int index in m_triangles)
            {
                ReadOnlySpan<Vector3> t = tree.Triangle(index);
                // A depth of zero or less means no overlap. Of the triangles that overlap, only
                // the deepest decides the way out.
                if (!Push(moved, new TriangleSupport(t[0], t[1], t[2]), out Vector3 way, out float depth) || depth <= most)
                    continue;
                deepest = way;
                most = depth;
            }
            // The way was measured in the baked frame and has to be turned back. TransformNormal
            // leaves out the translation, which has no meaning for a direction.
            deepest = Vector3.TransformNormal(deepest, Rotations.SafeInverse(toBaked));
        }
        else
        {
            shapeB.Place(ref m_probe_c, PlaceOf(b, positionB, rotationB));
            if (Push(moved, m_probe_c, out Vector3 way, out float depth) && depth > 0)
            {
                deepest = way;
                most = depth;
            }
        }
        // Without an overlap, or with a way too short to normalize, there is no usable direction.
        if (most <= 0 || deepest.LengthSquared() < 1e-12f)
            return false;
        direction = Vector3.Normalize(deepest);
        distance = most / Enlargement;
        return true;
    }

    internal Vector3 ClosestPoint(Collider collider, Vector3 point)
    {
        // A collider without a shape here gives the point itself back.
        if (Find(collider) is not { } shape)
            return point;
        if (shape.Triangles is { } tree)
            return tree.ClosestPoint(point * Enlargement) / Enlargement;
        // The point becomes a convex shape of one corner and no radius, so the same distance
        // routine serves.
        var here = new Convex
        {
            Points = [point * Enlargement],
            Count = 1,
            Center = point * Enlargement,
        };
        // Negative depth means that the two are apart. A point inside or on the shape is its own
        // closest point.
        return Measure(here, shape.Convex, out _, out JVector onB, out _, out float depth) && depth < 0
            ? ToVector(onB) / Enlargement
            : point;
    }

    internal bool RaycastOne(Collider collider, Vector3 origin, Vector3 direction, float distance, out RayHit hit)
    {
        hit = default;
        // Counts isn't asked, so neither mask nor trigger state matters for a ray at one collider.
        return direction.LengthSquared() > 1e-16f
            && Find(collider) is { } shape
            && RaycastShape(shape, origin, Vector3.Normalize(direction), distance, out hit);
    }

    /// <summary>
    /// Applies scale, rotation, then translation. The size comes from the node as it is now; only
    /// place and turn are the caller's.
    /// </summary>
    private static Matrix4x4 PlaceOf(Collider collider, Vector3 position, Quaternion rotation) =>
        Matrix4x4.CreateScale(collider.Transform.WorldScale)
        * Matrix4x4.CreateFromQuaternion(rotation)
        * Matrix4x4.CreateTranslation(position);

    private static bool RaycastShape(BakedShape shape, Vector3 origin, Vector3 direction, float distance, out RayHit hit)
    {
        hit = default;
        Vector3 from = origin * Enlargement;
        // From a million metres on the ray counts as endless, since multiplying float.MaxValue
        // would overflow.
        float reach = distance >= 1e6f ? float.MaxValue : distance * Enlargement;
        // The box test gives the distance along the ray in enlarged units. A negative result is
        // treated as a miss.
        float enters = Bounds.FromMinMax(shape.Min, shape.Max).RayEnters(from, direction);
        if (enters < 0 || enters > reach)
            return false;
        Vector3 normal;
        if (shape.Triangles is { } tree)
        {
            // On entry reach is the limit, after a hit the distance to it.
            if (!tree.Raycast(from, direction, ref reach, out normal))
                return false;
        }
        else
        {
            // Near the shape the numbers are small and exact. A ray that begins inside doesn't count.
            Vector3 near = from + direction * Math.Max(0, enters - 1);
            if (
                !NarrowPhase.RayCast(shape.Convex, ToJ(near), ToJ(direction), out float lambda, out JVector n)
                || lambda <= 0 && enters <= 0
            )
                return false;
            float at = Math.Max(0, enters - 1) + lambda;
            if (at > reach)
                return false;
            reach = at;
            normal = ToVector(n);
        }
        // The point is counted from the caller's origin, so moving the start doesn't show in the
        // result.
        hit = new RayHit(shape.Collider, origin + direction * (reach / Enlargement), normal, reach / Enlargement);
        return true;
    }

    private bool SweepShape(BakedShape shape, Vector3 direction, float distance, out RayHit hit)
    {
        hit = default;
        Vector3 sweep = direction * distance * Enlargement;
        // A fraction of the whole sweep: 0.25 of 8 metres is a hit after 2. The starting value 1
        // means nothing met, so a touch just at the end doesn't count.
        float first = 1;
        Vector3 point = default,
            normal = default;
        if (shape.Triangles is { } tree)
        {
            // The search box covers the whole way, or triangles between start and end would be
            // missed.
            FindTriangles(tree, m_probe, sweep);
            foreach (int index in m_triangles)
            {
                ReadOnlySpan<Vector3> t = tree.Triangle(index);
                SweepOne(new TriangleSupport(t[0], t[1], t[2]), sweep, ref first, ref point, ref normal);
            }
        }
        else
        {
            (Vector3 min, Vector3 max) = BoxOf(m_probe, sweep);
            if (
                shape.Min.X > max.X
                || shape.Max.X < min.X
                || shape.Min.Y > max.Y
                || shape.Max.Y < min.Y
                || shape.Min.Z > max.Z
                || shape.Max.Z < min.Z
            )
                return false;
            // Reached only when the box around the sweep meets the shape's box, which spares the
            // costly test for distant shapes.
            SweepOne(shape.Convex, sweep, ref first, ref point, ref normal);
        }
        if (first >= 1)
            return false;
        hit = new RayHit(shape.Collider, point / Enlargement, normal, first * distance);
        return true;
    }

    private void SweepOne<T>(in T other, Vector3 sweep, ref float first, ref Vector3 point, ref Vector3 normal)
        where T : ISupportMappable
    {
        // For a mesh this is asked triangle by triangle: one that overlaps at the start is passed
        // over, while others of the same mesh can still be hit.
        if (NarrowPhase.Overlap(m_probe, other, JQuaternion.Identity, JQuaternion.Identity, default, default))
            return;
        // Rotations and positions are neutral because the points of both shapes are already in the
        // enlarged world. Only the probe moves.
        if (
            !NarrowPhase.Sweep(
                m_probe,
                other,
                JQuaternion.Identity,
                JQuaternion.Identity,
                default,
                default,
                ToJ(sweep),
                default,
                out _,
                out JVector on,
                out JVector n,
                out float lambda
            )
        )
            return;
        // Keeps the earliest contact among the triangles tried so far.
        if (lambda < 0 || lambda >= first)
            return;
        first = lambda;
        point = ToVector(on);
        normal = ToVector(n);
        // The normal has to point against the motion, whichever side of a triangle was met.
        if (Vector3.Dot(normal, sweep) > 0)
            normal = -normal;
    }

    private bool Overlaps(in Convex a, BakedShape shape)
    {
        (Vector3 min, Vector3 max) = BoxOf(a, Vector3.Zero);
        // Boxes that are apart on one axis can't overlap, so the exact test is left out. Boxes
        // that only touch go on to it.
        if (
            shape.Min.X > max.X
            || shape.Max.X < min.X
            || shape.Min.Y > max.Y
            || shape.Max.Y < min.Y
            || shape.Min.Z > max.Z
            || shape.Max.Z < min.Z
        )
            return false;
        if (shape.Triangles is not { } tree)
            return NarrowPhase.Overlap(a, shape.Convex, JQuaternion.Identity, JQuaternion.Identity, default, default);
        FindTriangles(tree, a, Vector3.Zero);
        // One triangle is enough. Only the surface is tested, so a box within a closed mesh that
        // touches no triangle doesn't overlap it.
        foreach (int index in m_triangles)
        {
            ReadOnlySpan<Vector3> t = tree.Triangle(index);
            if (NarrowPhase.Overlap(a, new TriangleSupport(t[0], t[1], t[2]), JQuaternion.Identity, JQuaternion.Identity, default, default))
                return true;
        }
        return false;
    }

    private void FindTriangles(TriangleTree tree, in Convex around, Vector3 sweep)
    {
        // The list holds the result for the latest caller only, so indices of the previous search
        // have to go first.
        m_triangles.Clear();
        (Vector3 min, Vector3 max) = BoxOf(around, sweep);
        tree.Find(min, max, m_triangles);
    }

    private static (Vector3 min, Vector3 max) BoxOf(in Convex shape, Vector3 sweep)
    {
        // Needs at least one point. The box covers start and end of the sweep: from 0 to 2 on x
        // with a sweep of -5 it reaches from -5 to 2.
        Vector3 min = shape.Points[0],
            max = min;
        for (int i = 1; i < shape.Count; i++)
        {
            min = Vector3.Min(min, shape.Points[i]);
            max = Vector3.Max(max, shape.Points[i]);
        }
        var round = new Vector3(shape.Radius);
        return (Vector3.Min(min, min + sweep) - round, Vector3.Max(max, max + sweep) + round);
    }

    private static bool Push<T>(in Convex a, in T b, out Vector3 way, out float depth)
        where T : ISupportMappable
    {
        bool good = Measure(a, b, out JVector onA, out JVector onB, out _, out depth);
        // The step from A's contact point to B's is the way A has to move to come free.
        way = good ? ToVector(onB - onA) : default;
        return good;
    }

    /// <summary>
    /// Points and depth come out in enlarged units; callers here read a positive depth as overlap
    /// and a negative one as a gap.
    /// </summary>
    private static bool Measure<T>(in Convex a, in T b, out JVector onA, out JVector onB, out JVector normal, out float depth)
        where T : ISupportMappable =>
        NarrowPhase.Collision(a, b, JQuaternion.Identity, JQuaternion.Identity, default, default, out onA, out onB, out normal, out depth);

    private void SetProbe(Vector3 center, Vector3 half, Quaternion rotation)
    {
        // The bits of i pick the signs as in BakedShape.Corners, but each corner is turned before
        // the center is added. Count and radius keep their first values, 8 and 0.
        for (int i = 0; i < 8; i++)
            m_probe.Points[i] =
                (center + Vector3.Transform(half * new Vector3((i & 1) * 2 - 1, (i >> 1 & 1) * 2 - 1, (i >> 2) * 2 - 1), rotation))
                * Enlargement;
        m_probe.Center = center * Enlargement;
    }

    private static void Insert(Span<RayHit> hits, ref int count, RayHit hit)
    {
        int at = count;
        // Goes past farther hits only, so equal distances stay in the order they were found.
        while (at > 0 && hits[at - 1].Distance > hit.Distance)
            at--;
        // Farther than all in a full span, or the span is empty: the hit is dropped.
        if (at >= hits.Length)
            return;
        // In a full span count stays and the farthest hit falls out. With room for three,
        // distances 1, 4, 6 and a new 3 become 1, 3, 4.
        if (count < hits.Length)
            count++;
        // Shifts from the end backwards, or one hit would be copied over all that follow.
        for (int i = count - 1; i > at; i--)
            hits[i] = hits[i - 1];
        hits[at] = hit;
    }

    internal static JVector ToJ(Vector3 v) => new(v.X, v.Y, v.Z);

    internal static Vector3 ToVector(JVector v) => new(v.X, v.Y, v.Z);
}
