/*
 * Drives a machine towards a point made of the locator's position, a sideways sway within the lane
 * and a small hop at joints. update_RailChase turns the gap to that point into a velocity, lets
 * adjustGravity settle its vertical part and checkAuxiliaryCollision cut it short, then turns the
 * nose along it and hands over to the current action. The sway lives in m_lane_move_param and
 * carries over from step to step; positive offsets lie to the right. Without an attached machine
 * the step does nothing.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>One fixed step of a machine after its locator: inside its lane, on the ground or on an arc, never below the rail.</summary>
public sealed partial class RailController
{
    /// <summary>How the machine sways between its walls.</summary>
    private struct LaneMoveParam
    {
        public const float GRAV_SHRINK = 0.8f,
            RANGE_MIN = 0.2f,
            RANGE_MAX = 1.8f;
        public const byte VALID_DIGIT = 5;
        /// <summary>
        /// A zeroed value would not do: with a DeltaBias of 0 the swing's time would stand still,
        /// and the easing needs a duration above 0.
        /// </summary>
        public static LaneMoveParam Fresh => new() { AmplitudeDuration = 1, DeltaBias = 1 };

        public Vector3 GravityVector;
        public float MoveTime,
            EasingStart,
            EasingTarget,
            CurrentAmplitude,
            AmplitudeDuration,
            DeltaBias;
    }

    private const float C_SLERP_THRESHOLD = 0.76604444f,
        C_VELOCITY_THRESHOLD = 0.09f;
    private const float LeastBend = 0.2f; // radians a second
    private const float LatestBounce = 0.75f,
        LeansIn = 0.04f,
        HopTime = 0.08f,
        HopPerSpeed = 0.0004f,
        HighestHop = 0.002f;

    private LaneMoveParam m_lane_move_param;
    private float m_lane_amplitude,
        m_hop,
        m_limit_fall_out_height = -0.5f;
    private bool m_is_disable_lane_move,
        m_is_enable_easing_move,
        m_is_collide_auxiliary,
        m_is_in_bend;

    /// <summary>The locator's, one step ago.</summary>
    private Quaternion m_rail_rotation = Quaternion.Identity;

    private void update_RailChase()
    {
        if (m_machine is not { } machine || m_machine_physics is not { } body || m_physics_transform is not { } place)
            return;
        float dt = App.Current.Clock.Delta;
        machine.ResetPenetrateAdjust();
        Vector3 target = m_rail_point.CachedPosition;
        // On a priority lane the sway fades towards the middle, the wall is not leaned on and
        // AdjustPenetrate is left out.
        bool is_priority =
            m_current_section_index >= 1
            && m_parent_course.GetSection(m_current_section_index) is { } section
            && (section.IsAnimPriorityLane(CurrentLaneNo) || section.IsCouseOutAnimPriorityLane(CurrentLaneNo));
        // A bend takes only a few steps, too few for a heading that follows the motion: the wall takes the machine round at once.
        Quaternion turn = m_rail_point.Transform.Rotation * Quaternion.Inverse(m_rail_rotation);
        // For small angles the cross product's Y is the angle turned since the last step, positive
        // to the right: 0.01 in a step of 0.02 s is 0.5 radians a second, above LeastBend.
        float bend = Vector3.Cross(Vector3.Transform(Vector3.UnitZ, m_rail_rotation), m_rail_point.Transform.Forward).Y / dt;
        m_is_in_bend = m_is_ground_old && Math.Abs(bend) > LeastBend;
        if (m_is_in_bend)
            place.Rotation = turn * place.Rotation;
        if (!m_is_disable_lane_move)
            MoveInLane(machine, body, place, ref target, is_priority, dt);
        if (m_is_in_bend && !is_priority)
            LeanOnWall(outwards: -MathF.Sign(bend), dt);
        target += m_rail_point.Transform.Up * HopHeight;
        ChangeAdditive(machine, place);

        Vector3 velocity = adjustGravity((target - place.Position) / dt, target, place.Rotation);
        body.Velocity = velocity = checkAuxiliaryCollision(velocity);

        Vector3 up = place.Up;
        // In a bend the path of one step is a chord, which points half the turn behind the heading
        // at its end: for a turn of 4 degrees the velocity is turned on by 2.
        TurnTo(place, m_is_in_bend ? Vector3.Transform(velocity, Rotations.Slerp(Quaternion.Identity, turn, 0.5f)) : velocity);
        if (place.Position.Y <= m_limit_fall_out_height)
            place.Position = place.Position with { Y = m_rail_point.CachedPosition.Y + 0.05f };
        m_rail_action!.Adjust(m_rail_point.GetCurrentAnimationTime(), m_rail_point.CachedRotation, m_rail_point.CachedPosition, up);

        if (!m_rail_point.Enabled)
        {
            switchAction(ActionType.PowerOff);
            m_update_action = State.WaitPowerOff;
            m_rail_point.Reset();
        }
        if (!IsCourseOut && !m_rail_point.IsStartSlop && !is_priority)
            machine.AdjustPenetrate();
    }

    /// <summary>After the bend it swings over to the other wall from here.</summary>
    private void LeanOnWall(float outwards, float dt)
    {
        ref LaneMoveParam move = ref m_lane_move_param;
        // Comes half of the way nearer per step of 0.02 s. Start and offset are kept equal and the
        // time at 0, so the swing to the other wall begins without a jump.
        move.EasingStart = move.CurrentAmplitude = float.Lerp(
            move.CurrentAmplitude,
            outwards * (m_lane_amplitude - IntoWall),
            Math.Min(1, dt / LeansIn)
        );
        move.EasingTarget = -outwards * m_lane_amplitude;
        move.MoveTime = 0;
    }

    /// <summary>No joint is quite even: the faster a machine comes over it, the more it jolts.</summary>
    private void HitJoint()
    {
        float speed = m_machine!.IsGrounding() ? m_machine_physics?.Velocity.Length() ?? 0 : 0;
        m_hop = Math.Min(speed * HopPerSpeed, HighestHop) * MathUtility.Random.NextSingle();
    }

    /// <summary>
    /// Half a sine wave: 0 at the joint, the full m_hop at 0.04 s and 0 again at 0.08 s, so the
    /// height does not leap.
    /// </summary>
    private float HopHeight =>
        !m_rail_point.IsStartSlop && m_rail_point.CurrentTime < HopTime
            ? m_hop * MathF.Sin(m_rail_point.CurrentTime / HopTime * MathF.PI)
            : 0;

    private void MoveInLane(MachineObject machine, Rigidbody body, Transform place, ref Vector3 target, bool is_priority, float dt)
    {
        ref LaneMoveParam move = ref m_lane_move_param;
        Vector3 right = m_rail_point.CachedTransform.Right;
        bool left_fence = machine.IsLeftFenceCollision(),
            right_fence = machine.IsRightFenceCollision();
        // A touched wall sends the swing to the other side. The test of the target keeps a machine
        // that goes on touching it from starting the swing anew in each step.
        if (left_fence && !RaceUtility.Approximately(move.EasingTarget, m_lane_amplitude))
            TurnBack(ref move, m_lane_amplitude);
        else if (right_fence && !RaceUtility.Approximately(move.EasingTarget, -m_lane_amplitude))
            TurnBack(ref move, -m_lane_amplitude);

        bool eased = false;
        if (machine.IsGrounding() && !is_priority)
        {
            float speed = body.Velocity.Length();
            // Slow machines sway slowly: the time runs at full pace from a speed of 2, at a
            // quarter of it at 1, and stands still at 0.
            move.MoveTime += (speed >= 2 ? 1 : speed * speed / 4) * dt * move.DeltaBias;
            // On level ground the two cancel. With the machine tilted by 30 degrees about half of
            // gravity remains, pointing downhill.
            Vector3 gravity = App.Current.Physics.Gravity,
                pull = gravity + place.Up * gravity.Length();
            if (!RaceUtility.Approximately(RaceUtility.TruncateAtPoint(pull.LengthSquared(), LaneMoveParam.VALID_DIGIT), 0))
                move.GravityVector += pull;
            // Shrinking after adding holds the sum at no more than four times a steady pull, as
            // 0.8 * (4 + 1) = 4; back on the level it fades.
            move.GravityVector = new Vector3(Shrink(move.GravityVector.X), Shrink(move.GravityVector.Y), Shrink(move.GravityVector.Z));
            if (m_is_enable_easing_move)
            {
                move.CurrentAmplitude =
                    move.MoveTime > move.AmplitudeDuration
                        ? move.EasingTarget
                        : Easing.Sinusoidal.InOut(move.MoveTime, move.EasingStart, move.EasingTarget, move.AmplitudeDuration);
                eased = true;
            }
        }
        float drift =
            move.GravityVector.LengthSquared() > 1e-12f
                ? move.GravityVector.Length() * dt * dt * Vector3.Dot(right, Vector3.Normalize(move.GravityVector))
                : 0;
        float offset = Math.Clamp(move.CurrentAmplitude + drift, -m_lane_amplitude, m_lane_amplitude);
        // In the air, on a priority lane or with easing off the machine drifts to the middle,
        // keeping 0.6 of its offset per step. Against the wall on its side it goes slower: with no
        // drift, -0.1 becomes -0.08 instead of -0.06.
        if (!eased)
        {
            move.MoveTime = 0;
            offset *= 0.6f;
            if (offset < 0 && left_fence || offset > 0 && right_fence)
                offset = (offset + move.CurrentAmplitude) * 0.5f;
        }
        move.CurrentAmplitude = offset;
        if (m_rail_point.IsLeftRolling() && IsFenceCollisionOfRolling(false))
            move.CurrentAmplitude = 0;
        else if (m_rail_point.IsRightRolling() && IsFenceCollisionOfRolling(true))
        {
            move.CurrentAmplitude = 0;
            target = m_rail_point.CachedTransform.Position;
        }
        target += right * move.CurrentAmplitude;

        static float Shrink(float value) => RaceUtility.TruncateAtPoint(value * LaneMoveParam.GRAV_SHRINK, LaneMoveParam.VALID_DIGIT);
        static void TurnBack(ref LaneMoveParam move, float towards)
        {
            move.MoveTime = 0;
            move.EasingStart = move.CurrentAmplitude;
            move.EasingTarget = towards;
            move.DeltaBias =
                LaneMoveParam.RANGE_MIN + (LaneMoveParam.RANGE_MAX - LaneMoveParam.RANGE_MIN) * MathUtility.Random.NextSingle();
        }
    }

    private void ChangeAdditive(MachineObject machine, Transform place)
    {
        // m_is_ground_old still tells of the last step, as adjustGravity writes it later; the two
        // together show a landing or a take-off.
        bool is_ground = machine.IsGrounding();
        if (m_rail_point.IsRolling() && m_rail_point.CanEndOfRoll(IsLandOfRolling()))
        {
            m_rail_point.SetEndOfRoll();
            place.Rotation = m_rail_point.CachedRotation;
        }
        // With the landing; or late in the piece, when the record's hop was too short to leave the ground here.
        if (m_rail_point.CanStartOfBound(is_ground, m_is_ground_old && m_rail_point.GetCurrentAnimationTime() < LatestBounce))
            m_rail_point.SetStartOfBound();
        if (m_rail_point.CanEndOfBound(is_ground))
            m_rail_point.SetEndOfBound();
        if (m_rail_point.CanStartOfRoll(is_ground, m_is_ground_old))
            m_rail_point.SetStartOfRoll();
    }

    /// <summary>The nose follows the motion, quickly unless that points elsewhere.</summary>
    private static void TurnTo(Transform place, Vector3 velocity)
    {
        if (velocity.LengthSquared() < 1e-8f)
            return;
        Vector3 forward = place.Forward,
            way = Vector3.Normalize(velocity);
        Vector3 flat = new(forward.X, 0, forward.Z),
            flat_way = new(way.X, 0, way.Z);
        float length = flat.Length() * flat_way.Length();
        // Compared flat, so climbing does not count as pointing elsewhere; the threshold is the
        // cosine of 40 degrees. A way that is all but vertical has no flat direction and gets the
        // slow rate.
        float rate = length > 1e-6f && Vector3.Dot(flat, flat_way) / length >= C_SLERP_THRESHOLD ? 0.7f : 0.1f;
        place.Rotation = Quaternion.Normalize(Rotations.FromTo(forward, Rotations.Slerp(forward, way, rate)) * place.Rotation);
    }

    /// <summary>Stops the machine at track that lies across its way.</summary>
    private Vector3 checkAuxiliaryCollision(Vector3 velocity)
    {
        bool was_hit = m_is_collide_auxiliary;
        m_is_collide_auxiliary = false;
        float speed = velocity.Length(),
            dt = App.Current.Clock.Delta;
        if (speed < 1e-5f)
            return velocity;
        Vector3 way = velocity / speed,
            half = m_machine!.MachineBounds.Extents;
        Vector3 origin = m_physics_transform!.Position + way * (half.Z * 0.5f) + new Vector3(0, half.Y, 0);
        if (!App.Current.Physics.Raycast(origin, way, out RayHit hit, speed * dt, RaceLayer.BGCollideMask))
            return velocity;
        m_is_collide_auxiliary = true;
        // The first step of a contact drops the fall, later ones leave it. The flag also keeps
        // adjustGravity from treating the machine as flying in the next step.
        if (!was_hit)
        {
            m_current_speed_y = 0;
            if (velocity.Y < 0)
            {
                velocity.Y = 0;
                way = velocity.LengthSquared() > 1e-10f ? Vector3.Normalize(velocity) : Vector3.Zero;
            }
        }
        // Just fast enough to arrive: a hit 0.04 ahead at 0.02 s leaves a speed of 2.
        return m_machine.HasCollideData() ? velocity : way * (hit.Distance / dt);
    }

    private bool IsFenceCollisionOfRolling(bool is_right)
    {
        Vector3 right = m_rail_point.CachedTransform.Right;
        return App.Current.Physics.Raycast(
            m_rail_point.CachedPosition + new Vector3(0, 0.001f, 0),
            is_right ? right : -right,
            out _,
            m_machine!.MachineBounds.Extents.X,
            RaceLayer.BGCollideMask
        );
    }

    private bool IsLandOfRolling()
    {
        // A tilted machine reaches lower with its side: half sizes of 0.06 across and 0.02 up at a
        // roll of 30 degrees give a ray of 0.03.
        Vector3 half = m_machine!.MachineBounds.Extents;
        float roll = Rotations.ToAngles(m_rail_point.CachedAdditiveRotation).Z * MathF.PI / 180;
        return App.Current.Physics.Raycast(
            m_physics_transform!.Position,
            -Vector3.UnitY,
            out _,
            Math.Max(half.Y, Math.Abs(MathF.Sin(roll)) * half.X),
            RaceLayer.BGCollideMask
        );
    }
}
