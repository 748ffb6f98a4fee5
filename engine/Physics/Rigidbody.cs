using System.Numerics;

namespace Tavrin.Engine;

/// <summary>Moves its node by velocity; with gravity and solid colliders it is a real body that falls, bounces and tumbles.</summary>
public sealed class Rigidbody : Component
{
    [SceneData]
    public float Mass = 1;

    [SceneData]
    public bool UsesGravity = true;

    [SceneData]
    public bool IsKinematic;

    [SceneData]
    public bool IsRotationFrozen;

    /// <summary>Its triggers report other triggers too, not only what is solid.</summary>
    [SceneData]
    public bool MeetsTriggers;

    [SceneData]
    public float Friction = 0.4f;

    [SceneData]
    public float Bounciness = 0.2f;

    /// <summary>The node is drawn between the last two steps.</summary>
    [SceneData]
    public bool IsInterpolated = true;

    private const float LongestWay = 0.3f;
    private Vector3 m_position,
        m_old_position;
    private Quaternion m_rotation = Quaternion.Identity,
        m_old_rotation = Quaternion.Identity;
    private int m_drawn_version = -1;

    public Vector3 Velocity { get; set; }

    /// <summary>Radians a second about the world's axes.</summary>
    public Vector3 AngularVelocity { get; set; }
    public bool IsAsleep { get; private set; }

    /// <summary>Where physics has it; the node may be drawn between two steps.</summary>
    public Vector3 Position
    {
        get => IsDrawnElsewhere ? m_position : Transform.Position;
        set
        {
            Transform.Position = value;
            Adopt();
        }
    }

    public Quaternion Rotation
    {
        get => IsDrawnElsewhere ? m_rotation : Transform.Rotation;
        set
        {
            Transform.Rotation = value;
            Adopt();
        }
    }

    private bool IsDrawnElsewhere => m_drawn_version == Transform.Version;

    /// <summary>Changes the velocity at once, whatever the mass.</summary>
    public void Push(Vector3 velocity)
    {
        Velocity += velocity;
        WakeUp();
    }

    public void Sleep()
    {
        IsAsleep = true;
        Velocity = AngularVelocity = Vector3.Zero;
    }

    public void WakeUp() => IsAsleep = false;

    protected internal override void OnEnabled()
    {
        Adopt();
        App.Current.Physics.Add(this);
    }

    protected internal override void OnDisabled() => App.Current.Physics.Remove(this);

    /// <summary>From here on the place of the node counts, and nothing is drawn in between.</summary>
    private void Adopt()
    {
        (m_position, m_rotation) = (m_old_position, m_old_rotation) = (Transform.Position, Transform.Rotation);
        m_drawn_version = -1;
    }

    internal void TakePhysicsPlace()
    {
        if (IsDrawnElsewhere)
            Transform.SetPositionAndRotation(m_position, m_rotation);
        else
            Adopt(); // somebody has moved the node since
        m_drawn_version = -1;
    }

    /// <summary>Scripts may have moved it since the last step: that way is drawn too, unless it was a jump.</summary>
    internal void BeginStep()
    {
        bool jumped = Vector3.DistanceSquared(m_position, Transform.Position) > LongestWay * LongestWay;
        (m_old_position, m_old_rotation) = jumped ? (Transform.Position, Transform.Rotation) : (m_position, m_rotation);
    }

    internal void EndStep() => (m_position, m_rotation) = (Transform.Position, Transform.Rotation);

    internal void TakeDrawnPlace(float fraction)
    {
        if (!IsInterpolated || m_drawn_version == -1 && (Transform.Position != m_position || Transform.Rotation != m_rotation))
            return;
        if (!IsDrawnElsewhere && m_drawn_version != -1)
            return;
        Transform.SetPositionAndRotation(
            Vector3.Lerp(m_old_position, m_position, fraction),
            Quaternion.Slerp(m_old_rotation, m_rotation, fraction)
        );
        m_drawn_version = Transform.Version;
    }

    /// <summary>Moves by the velocities alone.</summary>
    internal void Glide(float seconds)
    {
        if (UsesGravity)
            Velocity += App.Current.Physics.Gravity * seconds;
        if (Velocity != Vector3.Zero)
            Transform.Position += Velocity * seconds;
        float turn = AngularVelocity.Length() * seconds;
        if (turn > 1e-7f && !IsRotationFrozen)
            Transform.Rotation = Quaternion.Normalize(
                Quaternion.CreateFromAxisAngle(Vector3.Normalize(AngularVelocity), turn) * Transform.Rotation
            );
    }

    internal void FallAsleep() => IsAsleep = true;
}
