using System.Numerics;

namespace Tavrin.Engine;

public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public Transform Transform => Collider.Transform;
    public Rigidbody? Body => Collider.Body;
}

/// <summary>Casts, overlaps and the few bodies that move by themselves. Masks hold one bit a layer.</summary>
public sealed partial class PhysicsWorld
{
    /// <summary>All layers but "ignore casts" (2).</summary>
    public const int DefaultMask = ~(1 << 2);
    public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    public bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.MaxValue, int mask = DefaultMask, bool hitTriggers = false, Rigidbody? ignore = null) { hit = default; return false; }
    /// <summary>Sorted by distance; returns how many were written.</summary>
    public int RaycastAll(Vector3 origin, Vector3 direction, Span<RayHit> hits, float distance = float.MaxValue, int mask = DefaultMask, bool hitTriggers = false) => 0;
    public bool BoxCast(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, out RayHit hit, float distance = float.MaxValue, int mask = DefaultMask, bool hitTriggers = false, Rigidbody? ignore = null) { hit = default; return false; }
    public int BoxCastAll(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, Span<RayHit> hits, float distance = float.MaxValue, int mask = DefaultMask, bool hitTriggers = false) => 0;
    public int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, Span<Collider> found, int mask = DefaultMask, bool hitTriggers = false, Rigidbody? ignore = null) => 0;
    /// <summary>The shortest way out of each other for two colliders at given places.</summary>
    public bool Penetration(Collider a, Vector3 positionA, Quaternion rotationA, Collider b, Vector3 positionB, Quaternion rotationB, out Vector3 direction, out float distance) { direction = default; distance = 0; return false; }
    internal Vector3 ClosestPoint(Collider collider, Vector3 point) => point;
    internal bool RaycastOne(Collider collider, Vector3 origin, Vector3 direction, float distance, out RayHit hit) { hit = default; return false; }

    /// <summary>One step now; the frame runs them by itself.</summary>
    public void Step(float seconds) { }
}
