/*
 * Finds out where the machine touches the ground and the walls, and pushes it out of them.
 * OnFixedStep marks the old results as stale; the first contact message after that leads to
 * CheckCollide, which clears them, probes anew and corrects the velocity. This happens only while
 * the box is a trigger. The public getters read whatever the last probe left in m_collision_list.
 * AdjustPenetrate and ResetPenetrateAdjust work apart from this, as a pair around a step: one
 * shifts the position, the other takes the shift back.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>What the machine touches: the ground below, and a wall on either side. Worked out at most once a fixed step.</summary>
public sealed partial class MachineObject
{
    public enum CollidePosition : byte
    {
        GROUND,
        LEFT,
        RIGHT,
    }

    private struct CollisionData
    {
        public Vector3 normal,
            point,
            adjust;
        public float distance;
        public bool is_hit;
    }

    private const float LeastKnock = 0.3f; // metres a second

    /// <summary>
    /// Colliders touched at present: added on enter, removed on leave, and emptied when the machine
    /// stops or is disabled.
    /// </summary>
    private readonly List<Collider> m_manage_collide_list = [];
    /// <summary>
    /// Indexed by CollidePosition, so its length must match the number of values in that enum.
    /// </summary>
    private readonly CollisionData[] m_collision_list = new CollisionData[3];
    /// <summary>
    /// Shared by CheckCollide and AdjustPenetrate; each query overwrites it, and its length limits
    /// one query to two colliders.
    /// </summary>
    private readonly Collider[] m_overlap_check_list = new Collider[2];
    private Vector3 m_probe_size; // half width, half height, half length
    private Vector3 m_penetrate_adjust;
    /// <summary>
    /// Velocity at the last fixed step under gravity; null while gravity is off, so the first step
    /// of a fall has nothing to be compared with.
    /// </summary>
    private Vector3? m_falling_velocity;
    private bool m_reset_marking,
        m_checked_overlap;

    public bool IsCollide(CollidePosition position) => m_collision_list[(int)position].is_hit;

    public Vector3 GetCollideNormal(CollidePosition position) => m_collision_list[(int)position].normal;

    public Vector3 GetCollidePoint(CollidePosition position) => m_collision_list[(int)position].point;

    public bool IsGrounding() => IsCollide(CollidePosition.GROUND);

    public bool IsLeftFenceCollision() => IsCollide(CollidePosition.LEFT);

    public bool IsRightFenceCollision() => IsCollide(CollidePosition.RIGHT);

    public bool IsFenceCollision() => IsLeftFenceCollision() || IsRightFenceCollision();

    /// <summary>
    /// Without ground the normal falls back to straight up, so callers can use it as a direction at
    /// any time.
    /// </summary>
    public Vector3 GetGroundNormal() => IsGrounding() ? GetCollideNormal(CollidePosition.GROUND) : Vector3.UnitY;

    public Vector3 GetGroundPosition() => IsGrounding() ? GetCollidePoint(CollidePosition.GROUND) : Vector3.Zero;

    public bool HasCollideData() => m_manage_collide_list.Count > 0;

    /// <summary>
    /// Sets the hit flags from outside without probing: a side_param of -1 means left, 1 means
    /// right and 0 neither. Normals, points and distances keep their former values.
    /// </summary>
    public void OverwriteCollideParameter(float ground_param, float side_param)
    {
        m_collision_list[(int)CollidePosition.GROUND].is_hit = ground_param > 0.9f;
        m_collision_list[(int)CollidePosition.LEFT].is_hit = side_param < -0.9f;
        m_collision_list[(int)CollidePosition.RIGHT].is_hit = side_param > 0.9f;
    }

    private void SetupProbes()
    {
        Vector3 e = MachineBounds.Extents;
        // An extent under a millimetre is replaced by a fixed half size, since a flat or empty
        // model would give probes without reach. MachineBounds must have been measured before.
        m_probe_size = new Vector3(e.X < 0.001f ? 0.05f : e.X, e.Y < 0.001f ? 0.035f : e.Y, e.Z < 0.001f ? 0.08f : e.Z);
    }

    private void ResetCollideData()
    {
        Array.Clear(m_collision_list);
        m_checked_overlap = m_reset_marking = false;
    }

    protected override void OnFixedStep()
    {
        // Only marks the results instead of clearing them, so that they can still be read until
        // the next probe replaces them.
        m_reset_marking = true;
        HearCrash();
    }

    /// <summary>Physics reports no contacts of solid bodies; but a falling machine whose speed changes by more than the fall has hit
    /// something.</summary>
    private void HearCrash()
    {
        Vector3? before = m_falling_velocity;
        m_falling_velocity = m_rigid_body is { UsesGravity: true } ? m_rigid_body.Velocity : null;
        if (before is not { } old || m_falling_velocity is not { } now || IsStartLane || IsGoalRace)
            return;
        // The expected velocity is the old one plus one step of gravity. With gravity at 9.8 and a
        // step of 0.02 s, a free fall gains 0.196 m/s and differs by nothing from that; a landing
        // that stops a fall of 2 m/s differs by about 2.2 and is heard.
        if (Vector3.Distance(now, old + App.Current.Physics.Gravity * App.Current.Clock.FixedStep) > LeastKnock)
            m_se_controller?.RaiseEvent(MachineSEController.EventType.COURSE_OUT_GROUND);
    }

    protected override void OnContactEnter(Collider other)
    {
        m_manage_collide_list.Add(other);
        TellGimmicks(other, entered: true);
    }

    /// <summary>A machine that tumbles is pushed about by physics alone.</summary>
    protected override void OnContactStay(Collider other)
    {
        if (m_collider is { IsTrigger: true })
            CheckCollide(null);
    }

    protected override void OnContactLeave(Collider other)
    {
        m_manage_collide_list.Remove(other);
        // When the last collider goes, one more probe runs so that its hit does not linger. The
        // collider that is leaving is handed over because the overlap query may still find it.
        if (m_manage_collide_list.Count == 0 && m_collider is { IsTrigger: true })
            CheckCollide(other);
        TellGimmicks(other, entered: false);
    }

    private void TellGimmicks(Collider other, bool entered)
    {
        if (other == null)
            return;
        IReadOnlyList<Component> components = other.GameObject.Components;
        // One object may carry several gimmicks, and each of them is told.
        for (int i = 0; i < components.Count; i++)
            if (components[i] is SectionGimmick gimmick)
                if (entered)
                    gimmick.EnterCollider(this);
                else
                    gimmick.LeaveCollider(this);
    }

    private void CheckCollide(Collider? excluded)
    {
        if (m_reset_marking)
            ResetCollideData();
        if (m_checked_overlap || m_rigid_body is null || m_collider is null)
            return;
        m_checked_overlap = true;
        using var scope = new PhysicsSyncTransformScope(is_auto_sync: false);
        PhysicsWorld physics = App.Current.Physics;
        Vector3 position = m_rigid_body.Transform.Position;
        Quaternion rotation = m_rigid_body.Transform.Rotation;
        int count = FindOverlaps(m_collider, position, rotation);
        int counted = count;
        for (int i = 0; i < count; i++)
            if (excluded != null && m_overlap_check_list[i].GameObject == excluded.GameObject)
                counted--;
        // Nothing but the excluded collider is near: the cleared results stand, and the velocity
        // is left alone.
        if (counted <= 0)
            return;

        float width = m_probe_size.X;
        float height = m_probe_size.Y;
        float length = m_probe_size.Z;
        var down = Vector3.Transform(-Vector3.UnitY, rotation);
        // The cast starts two half heights above the node and ends UNDER_BOUND_EXTRA below it.
        // With a half height of 0.035 it starts at 0.07 and reaches 0.08. Ground met at 0.05 lies
        // 0.03 inside that reach, and ReduceByExtra leaves 0.01 of it as push.
        float reach = 2 * height + UNDER_BOUND_EXTRA;
        if (
            physics.BoxCast(
                position + new Vector3(0, 2 * height, 0),
                new Vector3(0.001f, 0.001f, length / 2),
                rotation,
                down,
                out RayHit ground,
                reach,
                ignore: m_rigid_body
            )
        )
            Take(CollidePosition.GROUND, ground, ReduceByExtra(ground.Normal * (reach - ground.Distance), rotation));

        // The side rays start at half height from both ends of the machine, so a wall that meets
        // only the nose or the tail is still found.
        Vector3 front = position + Vector3.Transform(new Vector3(0, height, length), rotation),
            rear = position + Vector3.Transform(new Vector3(0, height, -length), rotation);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        // Left is tried first, and right only if left misses, so one collider counts for one side
        // at most.
        for (int i = 0; i < counted; i++)
            if (!CheckSide(CollidePosition.LEFT, m_overlap_check_list[i], front, rear, -right, width))
                CheckSide(CollidePosition.RIGHT, m_overlap_check_list[i], front, rear, right, width);

        Vector3 push = Vector3.Zero;
        int hits = 0;
        foreach (ref readonly CollisionData contact in m_collision_list.AsSpan())
            if (contact.is_hit)
            {
                push += contact.adjust;
                hits++;
            }
        // The mean push divided by the step is the speed that covers it in one step: 0.002 m at
        // 0.02 s adds 0.1 m/s. A contact whose push was reduced to zero still counts in the mean.
        if (hits > 0)
            m_rigid_body.Velocity += push / hits / App.Current.Clock.FixedStep;
    }

    /// <summary>Fills the list with what the machine would overlap there, and counts it.</summary>
    private int FindOverlaps(BoxCollider own, Vector3 position, Quaternion rotation) =>
        App.Current.Physics.OverlapBox(
            position + own.Center,
            own.Size / 2,
            rotation,
            m_overlap_check_list,
            RaceLayer.BGCollideMask,
            ignore: m_rigid_body
        );

    private bool CheckSide(CollidePosition side, Collider against, Vector3 front, Vector3 rear, Vector3 direction, float reach)
    {
        // Of the front and rear rays the shorter hit is used, as it lies deeper inside the half
        // width given as reach.
        bool from_front = against.Raycast(front, direction, reach, out RayHit hit);
        if (against.Raycast(rear, direction, reach, out RayHit rear_hit) && (!from_front || rear_hit.Distance < hit.Distance))
            hit = rear_hit;
        else if (!from_front)
            return false;
        ref CollisionData known = ref m_collision_list[(int)side];
        // When two colliders touch the same side, the nearer one is kept. The push is the missing
        // distance along the normal: a reach of 0.05 and a hit at 0.04 give 0.01. True is returned
        // even if the known contact stays.
        if (!known.is_hit || hit.Distance < known.distance)
            Take(side, hit, hit.Normal * (reach - hit.Distance));
        return true;
    }

    private void Take(CollidePosition position, in RayHit hit, Vector3 adjust) =>
        m_collision_list[(int)position] = new CollisionData
        {
            normal = hit.Normal,
            point = hit.Point,
            distance = hit.Distance,
            adjust = adjust,
            is_hit = true,
        };

    /// <summary>A machine may sink in a little before it is pushed up.</summary>
    private static Vector3 ReduceByExtra(Vector3 adjust, Quaternion rotation)
    {
        // Only the part along the machine's up axis is changed: it is lessened by 0.02 and never
        // left below zero, so 0.03 becomes 0.01 and 0.015 becomes 0. The sideways part passes
        // through whole.
        var up = Vector3.Transform(Vector3.UnitY, rotation);
        float along = Vector3.Dot(adjust, up);
        return adjust + up * (Math.Max(0, along - 2 * UNDER_BOUND_EXTRA) - along);
    }

    /// <summary>Moves the machine out of what it would sink into in the next step; taken back at the start of that one.</summary>
    public void AdjustPenetrate()
    {
        if (m_rigid_body is null || m_collider is null)
            return;
        PhysicsWorld physics = App.Current.Physics;
        // Tests the place the machine will have after one step at its present velocity, not the
        // place where it is now.
        Vector3 position = m_rigid_body.Transform.Position + m_rigid_body.Velocity * App.Current.Clock.FixedStep;
        Quaternion rotation = m_rigid_body.Transform.Rotation;
        int count = FindOverlaps(m_collider, position, rotation);
        Vector3 push = Vector3.Zero;
        int hits = 0;
        for (int i = 0; i < count; i++)
        {
            Collider other = m_overlap_check_list[i];
            if (
                !physics.Penetration(
                    m_collider,
                    position,
                    rotation,
                    other,
                    other.Transform.Position,
                    other.Transform.Rotation,
                    out Vector3 direction,
                    out float distance
                )
            )
                continue;
            push += direction * distance;
            hits++;
        }
        if (hits == 0)
            return;
        // Never back along its way: the ends of track pieces stand there.
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        push -= forward * Vector3.Dot(push, forward);
        // Remembered so that ResetPenetrateAdjust can subtract exactly this. That call must come
        // before the next AdjustPenetrate, which would overwrite the value and leave the old shift
        // in the position.
        m_penetrate_adjust = ReduceByExtra(push / hits, rotation);
        if (m_penetrate_adjust != Vector3.Zero)
            m_rigid_body.Transform.Position += m_penetrate_adjust;
    }

    /// <summary>
    /// Clears the shift once it is taken back, so a second call moves nothing.
    /// </summary>
    public void ResetPenetrateAdjust()
    {
        if (m_rigid_body is not null && m_penetrate_adjust != Vector3.Zero)
            m_rigid_body.Transform.Position -= m_penetrate_adjust;
        m_penetrate_adjust = Vector3.Zero;
    }

    /// <summary>High enough over the rail, with nothing in its way.</summary>
    public bool CanCourseOutInAir(float rail_position_y)
    {
        if (IsGrounding() || m_rigid_body is null)
            return false;
        Vector3 position = m_rigid_body.Transform.Position,
            velocity = m_rigid_body.Velocity;
        // The machine must be a full height above the rail: with a height of 0.07 and a rail at
        // 0.1, the node has to be at 0.17 or more.
        if (position.Y - MachineBounds.Size.Y < rail_position_y)
            return false;
        // Sweeps the machine's box along the way it will cover in the next step; any hit forbids
        // leaving the course.
        return !App.Current.Physics.BoxCast(
            position,
            MachineBounds.Extents,
            m_rigid_body.Transform.Rotation,
            velocity,
            out _,
            velocity.Length() * App.Current.Clock.FixedStep,
            ignore: m_rigid_body
        );
    }
}
