/*
 * Caches one collider's geometry in the physics' enlarged world space, either as a Convex or as a
 * tree of triangles. Refresh compares the node's Version and the mesh with those of the last bake
 * and rebuilds only on a difference. RefreshAhead does the triangle work in the background and
 * stores the result only if it still fits. Place writes the convex form for any matrix, so a query
 * can test a collider where it doesn't stand. Triangles tells which form is current: when it is
 * null, Convex holds the shape.
 */
using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Tavrin.Engine;

/// <summary>A collider's shape where it stands, in the enlarged world of the physics. Made again when its node has moved.</summary>
internal sealed class BakedShape(Collider collider)
{
    private const int MostHullPoints = 64;
    /// <summary>
    /// Node versions start at 0 and grow, so -1 matches none and the first Refresh bakes.
    /// </summary>
    private int m_version = -1;
    /// <summary>
    /// Convex points before the node's matrix is applied. They survive a move and are dropped when
    /// the mesh changes.
    /// </summary>
    private Vector3[]? m_local;
    private Mesh? m_mesh;
    private TriangleTree? m_tree;

    public readonly Collider Collider = collider;
    public Convex Convex;
    public Vector3 Min,
        Max;

    public bool IsNew => m_version < 0;

    /// <summary>Null for convex shapes.</summary>
    public TriangleTree? Triangles => m_tree;

    public void Refresh()
    {
        // Stays null for boxes and spheres, so for them the version alone decides.
        Mesh? mesh = (Collider as MeshCollider)?.Mesh.OrNull();
        if (m_version == Collider.Transform.Version && ReferenceEquals(mesh, m_mesh))
            return;
        if (!ReferenceEquals(mesh, m_mesh))
            m_local = null;
        m_version = Collider.Transform.Version;
        m_mesh = mesh;
        if (Collider is MeshCollider { IsConvex: false })
        {
            // Without a mesh this is an empty tree and not null, so the collider still counts as
            // one of triangles.
            m_tree = BakeTriangles(mesh, Collider.Transform.LocalToWorld);
            (Min, Max) = m_tree.Box;
            return;
        }
        // Must be cleared, or a collider that has become convex would still be treated as
        // triangles.
        m_tree = null;
        Place(ref Convex, Collider.Transform.LocalToWorld);
        (Min, Max) = Convex.Count == 0 ? (Vector3.Zero, Vector3.Zero) : (Convex.Points[0], Convex.Points[0]);
        for (int i = 1; i < Convex.Count; i++)
        {
            Min = Vector3.Min(Min, Convex.Points[i]);
            Max = Vector3.Max(Max, Convex.Points[i]);
        }
        // The points of a sphere are only its center, so the box has to grow by the radius.
        Min -= new Vector3(Convex.Radius);
        Max += new Vector3(Convex.Radius);
    }

    /// <summary>Works the triangles out on a worker; null when there is nothing to do. Whoever asks for the shape before they have come
    /// works them out at once.</summary>
    public Operation? RefreshAhead()
    {
        if (Collider is not MeshCollider { IsConvex: false, Mesh: { IsDestroyed: false } mesh })
            return null;
        // Version and matrix are copied before the work starts: the worker doesn't read the node,
        // and the version later shows whether it has moved meanwhile.
        int version = Collider.Transform.Version;
        Matrix4x4 place = Collider.Transform.LocalToWorld;
        if (m_version == version && ReferenceEquals(mesh, m_mesh))
            return null;
        Operation<TriangleTree> baking = App.Current.Background.Run(() => BakeTriangles(mesh, place));
        baking.Completed += () =>
        {
            // A result for an old place, another mesh or a collider turned convex is dropped. If
            // the node goes from version 7 to 8 during the work, the tree for 7 is ignored and
            // Refresh bakes 8.
            if (
                baking.Result is not { } tree
                || Collider.IsDestroyed
                || Collider.Transform.Version != version
                || Collider is not MeshCollider { IsConvex: false } now
                || !ReferenceEquals(now.Mesh, mesh)
            )
                return;
            // Recording version and mesh along with the tree makes the next Refresh return early.
            m_version = version;
            m_mesh = mesh;
            m_local = null;
            m_tree = tree;
            (Min, Max) = tree.Box;
        };
        return baking;
    }

    /// <summary>Writes the convex shape at any place into a buffer that is used again.</summary>
    public void Place(ref Convex into, in Matrix4x4 place)
    {
        m_local ??= LocalPoints();
        // The buffer only grows, so it may hold old points behind the new ones. Readers must go by
        // Count and not by the array's length.
        if (into.Points is null || into.Points.Length < m_local.Length)
            into.Points = new Vector3[m_local.Length];
        into.Count = m_local.Length;
        into.Center = Vector3.Zero;
        for (int i = 0; i < m_local.Length; i++)
        {
            into.Points[i] = Vector3.Transform(m_local[i], place) * PhysicsWorld.Enlargement;
            // Sums up the mean of the points; Center was set to zero above because the struct is
            // used again.
            into.Center += into.Points[i] / m_local.Length;
        }
        // A sphere stays round under uneven scale and takes the largest one: radius 0.5 at scale
        // (1, 2, 1) gives 1 before Enlargement.
        into.Radius = Collider is SphereCollider sphere ? sphere.Radius * LargestScale(place) * PhysicsWorld.Enlargement : 0;
    }

    /// <summary>
    /// The length of each row is the scale along one own axis. Comparing squares leaves a single
    /// root to take.
    /// </summary>
    private static float LargestScale(in Matrix4x4 m) =>
        MathF.Sqrt(
            Math.Max(
                new Vector3(m.M11, m.M12, m.M13).LengthSquared(),
                Math.Max(new Vector3(m.M21, m.M22, m.M23).LengthSquared(), new Vector3(m.M31, m.M32, m.M33).LengthSquared())
            )
        );

    private Vector3[] LocalPoints()
    {
        switch (Collider)
        {
            case SphereCollider sphere:
                return [sphere.Center];
            case BoxCollider box:
                return Corners(box.Center, box.Size / 2);
            case MeshCollider { Mesh: { } mesh } when mesh.Positions.Length > 0:
                // The hull is kept on the mesh, so colliders with the same mesh share it.
                return mesh.Hull ??= HullOf(mesh.Positions);
            default:
                // A mesh collider without points becomes a single point at the node's origin, so
                // the list isn't empty.
                return [Vector3.Zero];
        }
    }

    /// <summary>The outermost points. A rounder hull than this is never felt at toy size.</summary>
    internal static Vector3[] HullOf(Vector3[] points) =>
        points.Length <= MostHullPoints
            ? points
            :
            [
                .. ShapeHelper
                    .SampleHull(points.Select(p => new JVector(p.X, p.Y, p.Z) * PhysicsWorld.Enlargement), 3)
                    .Select(p => new Vector3(p.X, p.Y, p.Z) / PhysicsWorld.Enlargement),
            ];

    /// <summary>
    /// The bits of i choose the signs for x, y and z. For i = 5, binary 101, the corner is center +
    /// half × (1, -1, 1).
    /// </summary>
    internal static Vector3[] Corners(Vector3 center, Vector3 half)
    {
        var corners = new Vector3[8];
        for (int i = 0; i < 8; i++)
            corners[i] = center + half * new Vector3((i & 1) * 2 - 1, (i >> 1 & 1) * 2 - 1, (i >> 2) * 2 - 1);
        return corners;
    }

    private static TriangleTree BakeTriangles(Mesh? mesh, in Matrix4x4 place)
    {
        if (mesh is null)
            return new TriangleTree([]);
        // Indices are unrolled to three corners in a row for each triangle, already enlarged and
        // in the world.
        var corners = new Vector3[mesh.Indices.Length];
        for (int i = 0; i < corners.Length; i++)
            corners[i] = Vector3.Transform(mesh.Positions[mesh.Indices[i]], place) * PhysicsWorld.Enlargement;
        return new TriangleTree(corners);
    }
}
