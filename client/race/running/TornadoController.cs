using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The special move: the machine leaves its lane in a spinning flight and comes down at the end of a shortcut, exactly when the
/// record says. One that fails drops out just before. Its node lies beside the chassis; turning their common parent spins the model.
/// </summary>
public sealed class TornadoController : Component
{
    public const float TIME_TO_START_ROLLING = 0.1f;
    private const float TurnsPerSecond = 1.5f, LandingTime = 0.4f, HIGHT_DIFF_THRESHOLD = 0.05f, DIR_INVALID_THRESHOLD = 30;
    private static readonly Vector3 ADD_VECTOR_OF_HORIZONTAL_RUN = new(0, 1.225f, 0);

    private enum State { Standby, Flight, Landing }

    private State m_state;
    private RailPoint? m_rail_point;
    private Rigidbody? m_rigidbody;
    private float m_activate_time, m_elapsed_time, m_turn_time;
    private Vector3 m_target_pos, m_base_position, m_gravity, m_runup_position;
    private bool m_is_success;

    /// <summary>Each is told once a move; who wants to hear of the next one says so again.</summary>
    public event Action? OnActivated, OnRollingStarted;

    /// <summary>Where the run leaves the track.</summary>
    public Vector3 StartPos { get; private set; }
    public bool IsStandby => m_state == State.Standby;
    public bool IsActivate => m_activate_time > 0;

    private Transform? Root => Transform.Parent;

    public void Atttach(RailPoint? rail_point, MachineObject? machine)
    {
        if (rail_point is null || machine is null) return;
        (m_rail_point, m_rigidbody) = (rail_point, machine.GetComponent<Rigidbody>());
    }

    public void Runup(Vector3 start_pos, float runup_time) => (StartPos, m_runup_position) = (start_pos, Root?.Position ?? Vector3.Zero);

    /// <param name="activate_time">Seconds of flight.</param>
    /// <param name="speed_bias_time">Seconds of the first turn.</param>
    public void Activate(float activate_time, Vector3 target_pos, float speed_bias_time, bool is_success)
    {
        if (Root is not { } root || m_rigidbody is null || activate_time <= 0) return;
        (m_activate_time, m_elapsed_time, m_turn_time, m_is_success, m_base_position) = (activate_time, 0, Math.Max(speed_bias_time, 0.1f), is_success, root.Position);
        Vector3 way = target_pos - m_base_position;
        if (!is_success) way = (way.LengthSquared() > 1 ? way - Vector3.Normalize(way) : way) + new Vector3(0, 0.2f, 0);

        Vector3 velocity = m_rigidbody.Velocity, heading = m_base_position - m_runup_position;
        if (Rotations.Angle(heading, velocity) > DIR_INVALID_THRESHOLD) velocity = Vector3.Normalize(heading) * way.Length() / activate_time;
        if (-way.Y >= HIGHT_DIFF_THRESHOLD) velocity.Y = 0;
        velocity += ADD_VECTOR_OF_HORIZONTAL_RUN;
        m_rigidbody.Velocity = velocity;
        m_gravity = (way - velocity * activate_time) / (activate_time * activate_time * 0.5f);
        m_target_pos = m_base_position + way + new Vector3(0, 0.02f, 0);
        m_state = State.Flight;
        Tell(ref OnActivated);
    }

    /// <summary>Back on the lane, or never away from it.</summary>
    public void Standby()
    {
        m_state = State.Standby;
        if (Root is { } root) root.LocalRotation = Quaternion.Identity;
    }

    public void Abort() => Standby();

    protected override void OnFixedStep()
    {
        if (m_state != State.Flight || m_rigidbody is null) return;
        float step = App.Current.Clock.FixedStep;
        m_activate_time -= step;
        m_elapsed_time += step;
        if (m_activate_time <= 0)
        {
            (m_state, m_elapsed_time, m_rigidbody.Velocity) = (State.Landing, 0, Vector3.Zero);
            return;
        }
        if (!m_is_success && m_activate_time < step)
        {
            m_rigidbody.Velocity = Vector3.Normalize(m_rigidbody.Velocity);
            Standby();
            return;
        }
        Vector3 velocity = (m_target_pos - m_base_position) / m_activate_time - m_gravity * m_activate_time * 0.5f;
        m_rigidbody.Velocity = velocity;
        m_base_position += velocity * step;
        if (velocity.LengthSquared() > 1e-6f)
        {
            Transform body = m_rigidbody.Transform;
            Vector3 forward = body.Forward;
            body.Rotation = Rotations.FromTo(forward, Rotations.Slerp(forward, Vector3.Normalize(velocity), 0.1f)) * body.Rotation;
        }
        if (m_elapsed_time > TIME_TO_START_ROLLING) Tell(ref OnRollingStarted);
    }

    protected override void OnUpdate()
    {
        if (m_state == State.Standby || Root is not { } root) return;
        if (m_state == State.Flight)
        {
            // The first turn takes its time, then the machine whirls.
            float turns = m_elapsed_time < m_turn_time ? Easing.Quadratic.In(m_elapsed_time, 0, 1, m_turn_time) : 1 + (m_elapsed_time - m_turn_time) * TurnsPerSecond;
            root.LocalRotation = Rotations.FromAngles(new Vector3(0, 0, turns * 360));
            return;
        }
        m_elapsed_time += App.Current.Clock.Delta;
        root.LocalRotation = Rotations.Slerp(root.LocalRotation, Quaternion.Identity, 0.3f);
        if (m_rail_point is { } lane && m_rigidbody is { } machine)
            machine.Transform.SetPositionAndRotation(Vector3.Lerp(machine.Transform.Position, lane.CachedPosition, 0.5f), Rotations.Slerp(machine.Transform.Rotation, lane.CachedRotation, 0.5f));
        if (m_elapsed_time >= LandingTime) Standby();
    }

    private static void Tell(ref Action? listeners)
    {
        Action? told = listeners;
        listeners = null;
        told?.Invoke();
    }
}
