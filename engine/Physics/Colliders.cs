using System.Numerics;

namespace Tavrin.Engine;

/// <summary>A shape that casts, overlaps and bodies meet. Sizes in metres, scaled with the node.</summary>
public abstract class Collider : Component
{
    [SceneData]
    private bool m_is_trigger;

    /// <summary>Reports contacts and stops nothing.</summary>
    public bool IsTrigger
    {
        get => m_is_trigger;
        set => m_is_trigger = value;
    }

    /// <summary>The moving body it belongs to, on this node or above.</summary>
    public Rigidbody? Body => GameObject.GetComponentInParent<Rigidbody>(includeInactive: true);
    public abstract Bounds Bounds { get; }

    protected internal override void OnEnabled() => App.Current.Physics.Add(this);

    protected internal override void OnDisabled() => App.Current.Physics.Remove(this);

    public Vector3 ClosestPoint(Vector3 point) => App.Current.Physics.ClosestPoint(this, point);

    public bool Raycast(Vector3 origin, Vector3 direction, float distance, out RayHit hit) =>
        App.Current.Physics.RaycastOne(this, origin, direction, distance, out hit);
}

public sealed class BoxCollider : Collider
{
    [SceneData]
    public Vector3 Center;

    [SceneData]
    public Vector3 Size = Vector3.One;
    public override Bounds Bounds => new Bounds(Center, Size / 2).Transform(Transform.LocalToWorld);
}

public sealed class SphereCollider : Collider
{
    [SceneData]
    public Vector3 Center;

    [SceneData]
    public float Radius = 0.5f;
    public override Bounds Bounds => new Bounds(Center, new Vector3(Radius)).Transform(Transform.LocalToWorld);
}

/// <summary>Triangles that never move, or their convex hull for bodies.</summary>
public sealed class MeshCollider : Collider
{
    [SceneData]
    public Mesh? Mesh;

    [SceneData]
    public bool IsConvex;
    public override Bounds Bounds =>
        Mesh is null ? new Bounds(Transform.Position, Vector3.Zero) : Mesh.Bounds.Transform(Transform.LocalToWorld);
}
