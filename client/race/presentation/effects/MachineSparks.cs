/*
 * Follows one machine and shows its contact with walls and its speed. Follow has to be called
 * first; it picks the machine and puts the two streaks at its rear corners. From then on each late
 * update copies the machine's pose, switches the streaks by speed and passes both sides to Touch,
 * which throws sparks when a contact begins. The two sides share one pause.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Sparks where a roller meets a wall, and streaks of air behind the wing of a fast machine.</summary>
public sealed class MachineSparks : Component
{
    private const float LeastSpeed = 1.5f,
        StreakSpeed = 3.2f,
        Pause = 0.25f;

    [SceneData]
    private ParticleEffect m_sparks = null!;

    [SceneData]
    private TrailRenderer m_streak_l = null!;

    [SceneData]
    private TrailRenderer m_streak_r = null!;
    private MachineObject? m_machine;
    private Rigidbody? m_body;
    private bool m_touched_left,
        m_touched_right;
    private float m_rest;

    public void Follow(GameObject machine)
    {
        (m_machine, m_body) = (machine.GetComponent<MachineObject>(), machine.GetComponent<Rigidbody>());
        if (m_machine is null)
            return;
        // The factors are shares of the half size, counted from the centre of the bounds: half
        // sizes of 1 around zero give (0.62, 0.8, -0.72). The left streak mirrors X. Both are
        // local places, as this object itself moves with the machine.
        Vector3 wing = m_machine.MachineBounds.Extents * new Vector3(0.62f, 0.8f, -0.72f) + m_machine.MachineBounds.Center;
        m_streak_l.Transform.LocalPosition = wing with { X = -wing.X };
        m_streak_r.Transform.LocalPosition = wing;
    }

    protected override void OnLateUpdate()
    {
        if (m_machine == null || m_body == null)
            return;
        bool runs = m_machine is { IsPowerOn: true, Enabled: true } && m_machine.GameObject.ActiveInHierarchy;
        // A machine that is off, disabled or inactive counts as standing still, which ends the
        // streaks and keeps sparks away.
        float speed = runs ? m_body.Velocity.Length() : 0;
        Transform.SetPositionAndRotation(m_machine.Transform.Position, m_machine.Transform.Rotation);
        m_streak_l.IsEmitting = speed > StreakSpeed;
        m_streak_r.IsEmitting = speed > StreakSpeed;
        // Runs down for both sides together: after sparks on the left, a touch on the right within
        // 0.25 stays dark.
        m_rest -= App.Current.Clock.Delta;
        Touch(ref m_touched_left, runs && m_machine.IsLeftFenceCollision(), MachineObject.CollidePosition.LEFT, speed);
        Touch(ref m_touched_right, runs && m_machine.IsRightFenceCollision(), MachineObject.CollidePosition.RIGHT, speed);
    }

    /// <summary>Only the first touch throws sparks: leaning on a wall is quiet.</summary>
    private void Touch(ref bool touched, bool touches, MachineObject.CollidePosition side, float speed)
    {
        bool begins = touches && !touched;
        // Stored before the checks below, so a touch that falls into the pause is used up and
        // doesn't spark later while the machine still leans on the wall.
        touched = touches;
        if (!begins || m_rest > 0 || speed < LeastSpeed)
            return;
        m_rest = Pause;
        // At the front roller; away from the wall, up, and along with the machine, but slower: so they fall behind.
        Transform machine = m_machine!.Transform;
        // Points from the machine towards the wall; size holds half its measures, so wall * size.X
        // reaches its side.
        Vector3 wall = machine.Right * (side == MachineObject.CollidePosition.LEFT ? -1 : 1),
            size = m_machine.MachineBounds.Extents;
        m_sparks.Transform.SetPositionAndRotation(
            machine.Position + wall * size.X + machine.Forward * (size.Z * 0.85f) + machine.Up * 0.012f,
            Rotations.Look(machine.Forward * 0.5f + Vector3.UnitY * 0.6f - wall * 0.4f, Vector3.UnitY)
        );
        m_sparks.Play();
    }
}
