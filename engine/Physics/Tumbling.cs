/*
 * Lets a rigid-body solver move the bodies that fall under gravity and have solid colliders. Step
 * first takes in or forgets bodies until m_twins matches their state, then writes each node's
 * place and velocity into its twin, renews the ground around it, advances the world and copies the
 * results back. Lengths are multiplied by PhysicsWorld.Enlargement on the way in and divided on
 * the way out. Take makes the world when there is none, and Forget disposes of it with the last
 * twin. WarmUp runs the same helpers in a separate world and touches no shared state of an
 * instance.
 */
using System.Numerics;
using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tavrin.Engine;

/// <summary>
/// Real bodies for the seconds after a crash. The solver's world is made when the first one appears and holds only the ground near the
/// bodies.
/// </summary>
internal sealed class Tumbling
{
    /// <summary>
    /// Ground is gathered 0.5 around a body and kept until it has gone 0.25, so at that moment 0.25
    /// of it still lies ahead.
    /// </summary>
    private const float GroundReach = 0.5f,
        GroundMargin = 0.25f; // metres

    // Towards the faces and corners of a box, and slantwise over its edges: enough for a shape that tumbles.
    private static readonly Vector3[] s_ways =
    [
        .. from x in Signs from y in Signs from z in Signs where (x, y, z) != (0, 0, 0) select new Vector3(x, y, z),
    ];
    /// <summary>
    /// A property, because static fields are set in the order they are written: as a field below
    /// s_ways it would still be null when s_ways is built.
    /// </summary>
    private static int[] Signs => [-1, 0, 1];

    private sealed class Twin
    {
        public required RigidBody Body;
        public required Vector3 Offset; // from the node to the solver's centre, unturned
        public RigidBody? Ground;
        /// <summary>
        /// Where the body was when Ground was gathered, not where the ground's own origin is.
        /// </summary>
        public Vector3 GroundCenter;
        public int StillSteps;
    }

    private readonly Dictionary<Rigidbody, Twin> m_twins = new(ReferenceEqualityComparer.Instance);
    private World? m_world;

    public bool Has(Rigidbody body) => m_twins.ContainsKey(body);

    /// <summary>
    /// Also called for bodies that were never taken, which changes nothing. The ground belongs to
    /// the one twin and leaves with it.
    /// </summary>
    public void Forget(Rigidbody body)
    {
        if (!m_twins.Remove(body, out Twin? twin))
            return;
        m_world!.Remove(twin.Body);
        if (twin.Ground is not null)
            m_world.Remove(twin.Ground);
        if (m_twins.Count > 0)
            return;
        m_world.Dispose();
        m_world = null;
    }

    public void Step(float seconds, Vector3 gravity, List<Rigidbody> bodies, List<BakedShape> shapes)
    {
        foreach (Rigidbody body in bodies)
        {
            // HasSolid walks the shapes, so it comes after the cheap flags. A body that falls
            // asleep or turns kinematic is dropped here at the next step.
            bool real = body is { IsKinematic: false, UsesGravity: true, IsAsleep: false } && HasSolid(body, shapes);
            if (real == Has(body))
                continue;
            if (real)
                Take(body, shapes);
            else
                Forget(body);
        }
        if (m_world is null)
            return;
        foreach ((Rigidbody body, Twin twin) in m_twins)
        {
            // Nodes are written in each step, since scripts may have moved or pushed the body. An
            // unturned node at (1,2,3) with Offset (0,0.1,0) puts the twin at (20,42,60).
            Quaternion turn = body.Transform.Rotation;
            twin.Body.Position = PhysicsWorld.ToJ(
                (body.Transform.Position + Vector3.Transform(twin.Offset, turn)) * PhysicsWorld.Enlargement
            );
            twin.Body.Orientation = new JQuaternion(turn.X, turn.Y, turn.Z, turn.W);
            twin.Body.Velocity = PhysicsWorld.ToJ(body.Velocity * PhysicsWorld.Enlargement);
            // Not enlarged: an angle a second is the same at any size.
            twin.Body.AngularVelocity = body.IsRotationFrozen ? default : PhysicsWorld.ToJ(body.AngularVelocity);
            RefreshGround(twin, body, shapes);
        }
        Advance(m_world, gravity, seconds);
        foreach ((Rigidbody body, Twin twin) in m_twins)
        {
            JQuaternion q = twin.Body.Orientation;
            var turn = new Quaternion(q.X, q.Y, q.Z, q.W);
            // Contacts can still turn the twin, so a frozen body keeps the node's rotation, and
            // the offset below is turned by that one too.
            if (body.IsRotationFrozen)
                turn = body.Transform.Rotation;
            Vector3 position = PhysicsWorld.ToVector(twin.Body.Position) / PhysicsWorld.Enlargement - Vector3.Transform(twin.Offset, turn);
            // When the solver's place is no longer finite, the node stays where it was. Sleep
            // clears the velocities, and the next step forgets the twin with its bad state.
            if (!float.IsFinite(position.LengthSquared()))
            {
                body.Sleep();
                continue;
            }
            body.Transform.SetPositionAndRotation(position, turn);
            body.Velocity = PhysicsWorld.ToVector(twin.Body.Velocity) / PhysicsWorld.Enlargement;
            body.AngularVelocity = body.IsRotationFrozen ? Vector3.Zero : PhysicsWorld.ToVector(twin.Body.AngularVelocity);
            // Both limits must hold in unbroken order; one livelier step starts the count again.
            // The 26th still step puts the body to sleep, about half a second at 0.02 a step. The
            // twin stays until the next step, so m_twins doesn't change while it is walked.
            twin.StillSteps = body.Velocity.Length() < 0.01f && body.AngularVelocity.Length() < 0.2f ? twin.StillSteps + 1 : 0;
            if (twin.StillSteps > 25)
                body.FallAsleep();
        }
    }

    /// <summary>The outermost points; the solver's work grows with every one.</summary>
    private static Vector3[] Thin(ReadOnlySpan<Vector3> points)
    {
        if (points.Length <= s_ways.Length)
            return points.ToArray();
        // A set, as one corner is often outermost in several ways. At most one point a way
        // remains, so 400 points shrink to 26 or fewer.
        var kept = new HashSet<Vector3>();
        foreach (Vector3 way in s_ways)
        {
            Vector3 outermost = points[0];
            foreach (Vector3 point in points)
                if (Vector3.Dot(point, way) > Vector3.Dot(outermost, way))
                    outermost = point;
            kept.Add(outermost);
        }
        return [.. kept];
    }

    /// <summary>Drops a ball of corners on a floor in a world of its own: the first crash would have to wait for all this code
    /// otherwise.</summary>
    public static void WarmUp()
    {
        using World world = MakeWorld();
        Vector3[] ball =
        [
            .. Enumerable.Range(0, 400).Select(static i => new Vector3(MathF.Sin(i), MathF.Cos(i * 1.7f), MathF.Sin(i * 2.3f))),
        ];
        // One thinned hull and one plain box, the two kinds of parts that Take hands over.
        RigidBody body = MakeBody(world, [Thin(BakedShape.HullOf(ball)), BakedShape.Corners(Vector3.UnitX, Vector3.One)], out _);
        Dress(body, 1, 0.5f, 0.3f);
        body.Position = new JVector(0, 2.5f, 0);
        body.Velocity = new JVector(3, 0, 0);
        body.AngularVelocity = new JVector(5, 3, 0);
        JVector a = new(-9, 0, -9),
            b = new(-9, 0, 9),
            c = new(9, 0, 9),
            d = new(9, 0, -9);
        RigidBody ground = MakeGround(
            world,
            [new(a, b, c), new(a, c, d)],
            [new PointCloudShape(BakedShape.Corners(new Vector3(4, 0, 0), Vector3.One).Select(PhysicsWorld.ToJ))]
        );
        // Gravity becomes 196.2 here and covers the height of 2.5 in about 0.16 seconds, so the 2
        // seconds run the code for contacts and not only for falling.
        for (int i = 0; i < 100; i++)
            Advance(world, new Vector3(0, -9.81f, 0), 0.02f);
        world.Remove(ground);
        world.Remove(body);
    }

    /// <summary>
    /// The solver mustn't put bodies to sleep by itself; Step decides that by StillSteps.
    /// </summary>
    private static World MakeWorld() => new() { AllowDeactivation = false };

    private static void Advance(World world, Vector3 gravity, float seconds)
    {
        world.Gravity = PhysicsWorld.ToJ(gravity * PhysicsWorld.Enlargement);
        world.SubstepCount = 4;
        // false keeps the solver on the calling thread. A step of 0.02 is solved in four parts of
        // 0.005.
        world.Step(seconds, false);
    }

    private static bool HasSolid(Rigidbody body, List<BakedShape> shapes)
    {
        foreach (BakedShape shape in shapes)
            if (IsSolidOf(shape, body))
                return true;
        return false;
    }

    /// <summary>
    /// A mesh that isn't convex doesn't count, so a body with nothing else glides instead of
    /// tumbling.
    /// </summary>
    private static bool IsSolidOf(BakedShape shape, Rigidbody body) =>
        !shape.Collider.IsTrigger && shape.Collider is not MeshCollider { IsConvex: false } && ReferenceEquals(shape.Collider.Body, body);

    /// <summary>
    /// Needs at least one solid shape, which HasSolid has made sure of: MakeBody reads the first
    /// point of the first part.
    /// </summary>
    private void Take(Rigidbody body, List<BakedShape> shapes)
    {
        m_world ??= MakeWorld();
        // Holds only the node's rotation and position. Its scale therefore stays in the points,
        // where the solver needs it.
        Matrix4x4 toNode = Rotations.SafeInverse(
            Matrix4x4.CreateFromQuaternion(body.Transform.Rotation) * Matrix4x4.CreateTranslation(body.Transform.Position)
        );
        var parts = new List<Vector3[]>();
        Convex place = default;
        foreach (BakedShape shape in shapes)
        {
            if (!IsSolidOf(shape, body))
                continue;
            shape.Refresh();
            shape.Place(ref place, shape.Collider.Transform.LocalToWorld * toNode);
            // A sphere goes in as the corners of a box sized by 0.75 of its radius. For the rest
            // only the first Count entries of Points are valid, as place is used again for each
            // shape.
            parts.Add(
                shape.Collider is SphereCollider
                    ? BakedShape.Corners(place.Center, new Vector3(place.Radius * 0.75f))
                    : Thin(place.Points.AsSpan(0, place.Count))
            );
        }
        RigidBody twin = MakeBody(m_world, parts, out Vector3 center);
        // A mass of 0 or less is raised to 0.01, since the solver needs a positive one.
        Dress(twin, Math.Max(0.01f, body.Mass), body.Friction, body.Bounciness);
        m_twins[body] = new Twin { Body = twin, Offset = center / PhysicsWorld.Enlargement };
    }

    private static RigidBody MakeBody(World world, List<Vector3[]> parts, out Vector3 center)
    {
        Vector3 min = parts[0][0],
            max = min;
        foreach (Vector3 p in parts.SelectMany(p => p))
        {
            min = Vector3.Min(min, p);
            max = Vector3.Max(max, p);
        }
        // The middle of the box around all parts becomes the body's origin, whatever their
        // volumes: points from 0 to 6 turn into -3 to 3. The second variable is there because a
        // lambda can't capture an out parameter.
        Vector3 middle = center = (min + max) / 2;
        RigidBody made = world.CreateRigidBody();
        made.AddShapes(
            parts.Select(p => (RigidBodyShape)new PointCloudShape(p.Select(v => PhysicsWorld.ToJ(v - middle)))),
            MassInertiaUpdateMode.Update
        );
        return made;
    }

    private static void Dress(RigidBody body, float mass, float friction, float bounciness)
    {
        // Comes after AddShapes, because the inertia for this mass is worked out from the shapes.
        body.SetMassInertia(mass);
        body.Friction = friction;
        body.Restitution = bounciness;
        body.EnableCcd = true;
    }

    /// <summary>The triangles and solid shapes around a body, taken anew when it has gone far.</summary>
    private void RefreshGround(Twin twin, Rigidbody body, List<BakedShape> shapes)
    {
        Vector3 at = body.Transform.Position;
        if (twin.Ground is not null && Vector3.Distance(at, twin.GroundCenter) < GroundReach - GroundMargin)
            return;
        if (twin.Ground is not null)
            m_world!.Remove(twin.Ground);
        twin.GroundCenter = at;
        var corners = new List<JTriangle>();
        var solids = new List<RigidBodyShape>();
        var found = new List<int>();
        // Enlarged like the baked shapes: a body at 0 asks from -10 to 10.
        Vector3 min = (at - new Vector3(GroundReach)) * PhysicsWorld.Enlargement,
            max = (at + new Vector3(GroundReach)) * PhysicsWorld.Enlargement;
        foreach (BakedShape shape in shapes)
        {
            // Colliders of bodies never become ground, neither this body's own nor another's.
            if (shape.Collider.IsTrigger || shape.Collider.IsDestroyed || shape.Collider.Body is not null)
                continue;
            shape.Refresh();
            if (shape.Triangles is not { } tree)
            {
                if (
                    Vector3.Max(shape.Min, min) == shape.Min
                    || Bounds.FromMinMax(shape.Min, shape.Max).RayEnters(at * PhysicsWorld.Enlargement, -Vector3.UnitY) >= 0
                )
                    solids.Add(new PointCloudShape(shape.Convex.Points.Take(shape.Convex.Count).Select(PhysicsWorld.ToJ)));
                continue;
            }
            // Find only appends, so the indices of the tree before must go first.
            found.Clear();
            tree.Find(min, max, found);
            foreach (int index in found)
            {
                ReadOnlySpan<Vector3> t = tree.Triangle(index);
                // The cross product is twice the area long. Slivers are left out, as no usable
                // normal can be had from them.
                if (Vector3.Cross(t[1] - t[0], t[2] - t[0]).LengthSquared() < 1e-10f)
                    continue;
                corners.Add(new JTriangle(PhysicsWorld.ToJ(t[0]), PhysicsWorld.ToJ(t[1]), PhysicsWorld.ToJ(t[2])));
            }
        }
        twin.Ground = MakeGround(m_world!, corners, solids);
    }

    private static RigidBody MakeGround(World world, List<JTriangle> corners, List<RigidBodyShape> solids)
    {
        RigidBody ground = world.CreateRigidBody();
        ground.MotionType = MotionType.Static;
        if (corners.Count > 0)
            solids.AddRange(TriangleShape.CreateAllShapes(new TriangleMesh(corners, true)));
        // With nothing near, the ground stays an empty body. It still isn't null, so RefreshGround
        // doesn't search again until the body has moved on.
        if (solids.Count > 0)
            ground.AddShapes(solids, MassInertiaUpdateMode.Preserve);
        ground.Friction = 0.5f;
        return ground;
    }
}
