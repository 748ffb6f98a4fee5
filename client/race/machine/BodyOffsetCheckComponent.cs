/*
 * Watches the collider on its object for overlap with solid ones and raises OnBodyPenetrated when
 * it finds some. OnCreated sets the object up for contact reports, OnContactStay measures each
 * reported contact, and Target keeps the last one that was deep enough, for PenetrateName and
 * ClosestPoint to draw on.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>For fitting bodies: tells when the trigger beside it sinks into something solid, so that the body must sit higher.</summary>
public sealed class BodyOffsetCheckComponent : Component
{
    private const float PENETRATE_JUDGE_DISTANCE = 0.0002f;
    private const int NameLength = 4;

    private Collider? m_collider;

    public event Action<BodyOffsetCheckComponent>? OnBodyPenetrated;

    /// <summary>What it sank into last.</summary>
    public Collider? Target { get; private set; }
    /// <summary>
    /// Cuts the other's name to four characters: "body" in "chassis" gives body_chas.
    /// </summary>
    public string PenetrateName =>
        Target?.GameObject.Name is { } name ? $"{GameObject.Name}_{name[..Math.Min(name.Length, NameLength)]}" : GameObject.Name;
    public Vector3 ClosestPoint =>
        m_collider != null && Target != null ? m_collider.ClosestPoint(Target.Transform.Position) : Transform.Position;

    protected override void OnCreated()
    {
        Rigidbody body = GameObject.GetOrAddComponent<Rigidbody>();
        body.UsesGravity = false;
        body.IsKinematic = true;
        GameObject.Layer = RaceLayer.BGCollide;
        m_collider = GetComponent<Collider>();
    }

    protected override void OnContactStay(Collider other)
    {
        // The catch is there to hold the body.
        if (m_collider == null || other.IsTrigger || other.GameObject.Name.Contains("bodycatch"))
            return;
        bool overlaps = App.Current.Physics.Penetration(
            m_collider,
            Transform.Position,
            Transform.Rotation,
            other,
            other.Transform.Position,
            other.Transform.Rotation,
            out _,
            out float depth
        );
        // Touching isn't enough: a depth of 0.0001 is ignored, 0.0003 counts.
        if (!overlaps || depth <= PENETRATE_JUDGE_DISTANCE)
            return;
        // Set before the event, so that handlers can read it. The event comes again with each such
        // contact report while the overlap lasts.
        Target = other;
        OnBodyPenetrated?.Invoke(this);
    }

    protected override void OnDestroyed() => GameObject.RemoveComponent<Rigidbody>();
}
