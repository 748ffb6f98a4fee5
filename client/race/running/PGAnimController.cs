/*
 * Spins one node by adding a small turn to its local rotation in each update, at a speed that is
 * eased over time. On and Off only set a new target speed; Update moves the speed towards it and
 * applies the turn. SetupRotation has to come first, as it gives the node, the axis and the speeds
 * and times; without a node Update does nothing.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Turns a node about one of its own axes: eases up to full speed when switched on and down to rest when switched off.</summary>
public sealed class PGAnimController
{
    /// <summary>
    /// The order matters: even values turn forwards and odd ones backwards, and Update reads the
    /// sign from the lowest bit.
    /// </summary>
    public enum RotationFlag
    {
        POSITIVE_X,
        NEGATIVE_X,
        POSITIVE_Y,
        NEGATIVE_Y,
        POSITIVE_Z,
        NEGATIVE_Z,
    }

    private enum Phase
    {
        None,
        Changing,
        Steady,
    }

    private Transform? m_target_transform;
    private RotationParameter m_parameter;
    private RotationFlag m_rotation_flag;
    private Phase m_phase;
    private float m_transit_time,
        m_target_angle,
        m_start_angle,
        m_elapse_time;

    /// <summary>Degrees a second.</summary>
    public float CurrentAngle { get; private set; }

    public void SetupRotation(Transform? target_locator, RotationParameter parameter, RotationFlag rotation_flag)
    {
        m_target_transform = target_locator;
        m_parameter = parameter;
        m_rotation_flag = rotation_flag;
        Stop();
    }

    public void On() => Change(m_parameter.MaxAngle, m_parameter.OnTransitTime);

    public void Off() => Change(0, m_parameter.OffTransitTime);

    private void Change(float speed, float seconds)
    {
        // Starts from the speed of the moment, so switching off halfway up slows down from there
        // without a jump.
        m_start_angle = CurrentAngle;
        m_target_angle = speed;
        m_transit_time = seconds;
        m_elapse_time = 0;
        m_phase = Phase.Changing;
    }

    /// <summary>
    /// Halts at once where Off eases down. Node, axis and parameter stay, so On works again
    /// afterwards.
    /// </summary>
    public void Stop()
    {
        m_phase = Phase.None;
        CurrentAngle = m_transit_time = m_target_angle = m_start_angle = m_elapse_time = 0;
    }

    public void Update(float delta_time)
    {
        if (m_target_transform == null || m_phase == Phase.None)
            return;
        if (m_phase == Phase.Changing)
        {
            m_elapse_time += delta_time;
            if (m_elapse_time < m_transit_time)
                CurrentAngle = Easing.Exponential.Out(m_elapse_time, m_start_angle, m_target_angle, m_transit_time);
            else
            {
                CurrentAngle = m_target_angle;
                // Once slowed to 0 the phase is None and later updates return at the top. A
                // transit time of 0 gets here in the first update and takes the target speed
                // directly.
                m_phase = m_target_angle > 0 ? Phase.Steady : Phase.None;
            }
        }
        Vector3 axis = m_rotation_flag switch
        {
            RotationFlag.POSITIVE_X or RotationFlag.NEGATIVE_X => Vector3.UnitX,
            RotationFlag.POSITIVE_Y or RotationFlag.NEGATIVE_Y => Vector3.UnitY,
            _ => Vector3.UnitZ,
        };
        // At 360 degrees a second and a step of 0.02 s this is 7.2 degrees, or -7.2 for
        // NEGATIVE_Y, whose value 3 has the low bit set.
        float degrees = CurrentAngle * delta_time * (((int)m_rotation_flag & 1) == 0 ? 1 : -1);
        // About an own axis: in front of or behind the present turn is the same, but the local side needs no parents.
        m_target_transform.LocalRotation = Quaternion.Normalize(m_target_transform.LocalRotation * Rotations.AngleAxis(degrees, axis));
    }
}
