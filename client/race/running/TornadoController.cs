using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The special move: the machine leaves its lane in a spinning flight and comes down at the end of a shortcut, exactly when the
/// record says. One that fails drops out just before. Its node lies beside the chassis; turning their common parent spins the model.
/// </summary>
[Order(-5)] // after the lane's locator has moved, before the lane steers the body
public sealed partial class TornadoController : Component
{
    public const float TIME_TO_START_ROLLING = 0.1f;
    private const float ROLL_ANIME_SPEED = 1.5f,
        LandsAbove = 0.08f; // over the walls of the lanes on its way
    private const string In = "In",
        Out = "Out";

    private enum State
    {
        Standby,
        Flight,
        Landing,
    }

    [SceneData]
    private Animator m_animator = null!;
    private State m_state;
    private RailPoint? m_rail_point;
    private Rigidbody? m_rigidbody;
    private float m_activate_time,
        m_elapsed_time;
    private Vector3 m_target_pos,
        m_base_position,
        m_gravity,
        m_runup_position;
    private bool m_is_success,
        m_is_rolling;

    /// <summary>Each is told once a move; who wants to hear of the next one says so again.</summary>
    public event Action? OnActivated,
        OnRollingStarted;

    /// <summary>Where the run leaves the track.</summary>
    public Vector3 StartPos { get; private set; }
    public bool IsStandby => m_state == State.Standby;
    public bool IsActivate => m_activate_time > 0;

    private Transform? Root => Transform.Parent;

    public void Atttach(RailPoint? rail_point, MachineObject? machine)
    {
        if (rail_point is null || machine is null)
            return;
        (m_rail_point, m_rigidbody) = (rail_point, machine.GetComponent<Rigidbody>());
        HangRootEffect();
    }

    public void Runup(Vector3 start_pos, float runup_time)
    {
        (StartPos, m_runup_position) = (start_pos, Root?.Position ?? Vector3.Zero);
        enableEffect(EFFECT.START);
    }

    /// <param name="activate_time">Seconds of flight.</param>
    /// <param name="speed_bias_time">Seconds in which it winds itself up.</param>
    public void Activate(float activate_time, Vector3 target_pos, float speed_bias_time, bool is_success)
    {
        if (Root is null || m_rigidbody is null || activate_time <= 0)
            return;
        m_activate_time = activate_time;
        m_elapsed_time = 0;
        m_is_success = is_success;
        m_is_rolling = false;
        m_base_position = m_rigidbody.Transform.Position;
        Play(In, speed_bias_time > 0 ? 1 / speed_bias_time : 1);
        var arc = FlightArc.Of(
            m_base_position,
            m_rigidbody.Velocity,
            DirectionOf(Root.Position - m_runup_position),
            target_pos,
            activate_time,
            is_success
        );
        m_rigidbody.Velocity = arc.Velocity;
        m_gravity = arc.Pull;
        m_target_pos = arc.Target + new Vector3(0, LandsAbove, 0);
        m_state = State.Flight;
        enableEffect(EFFECT.ROLL);
        Tell(ref OnActivated);
    }

    /// <summary>Back on the lane, or never away from it.</summary>
    public void Standby() => Rest(EFFECT.DISABLE);

    /// <summary>The lane needs the machine back early; what the landing has thrown up stays in the air.</summary>
    public void Abort() => Rest(EFFECT.ABORT);

    private void Rest(EFFECT effects)
    {
        m_state = State.Standby;
        m_activate_time = 0;
        enableEffect(effects);
        if (Root is { } root)
            root.LocalRotation = Quaternion.Identity;
    }

    private void Play(string state, float speed)
    {
        m_animator.Speed = speed;
        m_animator.Play(state, 0);
        m_animator.Advance(0);
    }

    protected override void OnFixedStep()
    {
        if (m_rigidbody is not { } body)
            return;
        if (m_state == State.Flight)
            Fly(body, App.Current.Clock.FixedStep);
        else if (m_state == State.Landing)
            Settle(body.Transform);
    }

    private void Fly(Rigidbody body, float step)
    {
        float left = m_activate_time;
        m_activate_time -= step;
        m_elapsed_time += step;
        if (!m_is_success && m_activate_time < step)
        {
            body.Velocity = DirectionOf(body.Velocity);
            Standby();
        }
        else if (m_activate_time <= 0)
        {
            m_state = State.Landing;
            body.Velocity = Vector3.Zero;
            Play(Out, 1);
            enableEffect(EFFECT.END);
            Root!.LocalRotation = Quaternion.Identity;
        }
        else
        {
            // The mean speed of this step on the arc that reaches the target in the time left.
            body.Velocity = (m_target_pos - m_base_position) / left - m_gravity * m_activate_time * 0.5f;
            m_base_position += body.Velocity * step;
            Transform place = body.Transform;
            if (body.Velocity != Vector3.Zero)
                place.Rotation =
                    Rotations.FromTo(place.Forward, Rotations.Slerp(place.Forward, DirectionOf(body.Velocity), 0.1f)) * place.Rotation;
        }
        if (m_is_rolling || m_elapsed_time <= TIME_TO_START_ROLLING)
            return;
        m_is_rolling = true;
        if (m_state == State.Flight)
            m_animator.Speed = ROLL_ANIME_SPEED;
        Tell(ref OnRollingStarted);
    }

    /// <summary>In steps and not in frames: a body that is moved between two steps is no longer drawn between them.</summary>
    private void Settle(Transform body)
    {
        if (!m_animator.GetState().IsName(Out) || m_rail_point is not { } lane)
        {
            Standby();
            return;
        }
        Transform pose = m_animator.Transform;
        body.SetPositionAndRotation(
            Vector3.Lerp(body.Position, lane.CachedPosition + pose.LocalPosition, 0.5f),
            Rotations.Slerp(body.Rotation, lane.CachedRotation * pose.LocalRotation, 0.5f)
        );
    }

    /// <summary>The model spins; the body doesn't.</summary>
    protected override void OnLateUpdate()
    {
        if (m_state == State.Flight)
            Root!.LocalRotation = m_animator.Transform.LocalRotation;
    }

    private static Vector3 DirectionOf(Vector3 way) => way.LengthSquared() > 1e-12f ? Vector3.Normalize(way) : Vector3.Zero;

    private static void Tell(ref Action? listeners)
    {
        Action? told = listeners;
        listeners = null;
        told?.Invoke();
    }
}
