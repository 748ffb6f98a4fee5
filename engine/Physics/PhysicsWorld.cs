using System.Numerics;

namespace Tavrin.Engine;

public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public Transform Transform => Collider.Transform;
    public Rigidbody? Body => Collider.Body;
}

/// <summary>
/// Casts, overlaps and the few bodies that move by themselves. Masks hold one bit a layer.
/// Inside, everything is 20 times as large: solvers and tolerances are made for things of a metre, machines are 15 cm long.
/// </summary>
public sealed partial class PhysicsWorld
{
    internal const float Enlargement = 20;

    /// <summary>All layers but "ignore casts" (2).</summary>
    public const int DefaultMask = ~(1 << 2);

    private readonly List<BakedShape> m_shapes = [];
    private readonly List<Rigidbody> m_bodies = [];
    private bool m_follows_nodes = true;
    public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>Queries see colliders where their nodes are now. Off, they see them where they were when it was turned off.</summary>
    public bool FollowsNodes
    {
        get => m_follows_nodes;
        set
        {
            if (m_follows_nodes && !value)
                foreach (BakedShape shape in m_shapes)
                    if (!shape.Collider.IsDestroyed)
                        shape.Refresh();
            m_follows_nodes = value;
        }
    }

    internal void Add(Collider collider) => m_shapes.Add(new BakedShape(collider));

    internal void Remove(Collider collider) => m_shapes.RemoveAll(s => ReferenceEquals(s.Collider, collider));

    internal void Add(Rigidbody body) => m_bodies.Add(body);

    internal void Remove(Rigidbody body)
    {
        m_bodies.Remove(body);
        m_tumbling.Forget(body);
    }

    private bool Counts(BakedShape shape, int mask, bool hitTriggers, Rigidbody? ignore)
    {
        Collider collider = shape.Collider;
        if (collider.IsDestroyed || (mask & 1 << collider.GameObject.Layer) == 0 || collider.IsTrigger && !hitTriggers)
            return false;
        if (ignore is not null && ReferenceEquals(collider.Body, ignore))
            return false;
        Follow(shape);
        return true;
    }

    private void Follow(BakedShape shape)
    {
        if (m_follows_nodes || shape.IsNew)
            shape.Refresh();
    }

    private BakedShape? Find(Collider collider)
    {
        foreach (BakedShape shape in m_shapes)
            if (ReferenceEquals(shape.Collider, collider))
            {
                Follow(shape);
                return shape;
            }
        return null;
    }
}
