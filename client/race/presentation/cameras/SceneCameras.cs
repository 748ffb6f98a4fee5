/*
 * Films two moments that interrupt a race, a machine leaving the course and a special move, and
 * slows the race down meanwhile. Film runs once a frame: it advances the shot's clock by real
 * time, sets the race's pace, places the camera, and returns false when the machine is gone or the
 * shot is over. Both cameras change the race's time scale, which other code shares, so End has to
 * be called to put it back. The tornado camera also listens to its move's events until End.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>A machine leaves the track: the race holds its breath, then goes on at half speed while the camera swings round the
/// machine.</summary>
internal sealed class CourseOutSceneCamera : BaseEventCamera
{
    /// <summary>
    /// The shape of the section decides where the camera goes: half round the machine on a
    /// straight, a quarter round it in a curve, and to a fixed place beyond the section's end
    /// otherwise.
    /// </summary>
    private enum Course
    {
        Straight,
        Curve,
        Other,
    }

    /// <summary>
    /// Approach counts real seconds, FieldTime race seconds. GoesOnAt is a share of the approach,
    /// not a time. Up, Distance and Filmed are metres.
    /// </summary>
    private const float Approach = 1,
        GoesOnAt = 0.7f,
        SlowMotion = 0.5f,
        FieldFrom = 45,
        FieldTo = 70,
        FieldTime = 1.5f,
        Up = 0.5f,
        Distance = 0.75f,
        Filmed = 1.2f;

    private readonly MachineObject m_machine;
    private readonly Transform m_start,
        m_end;
    private readonly Course m_course;
    private readonly BGObject? m_scenery;
    /// <summary>
    /// Degrees the camera swings round the machine. For Other no swing takes place, and the value
    /// only picks the side to evade to: 0 the right, 180 the left.
    /// </summary>
    private readonly float m_end_angle;
    /// <summary>
    /// The place before the scenery corrects it. Film blends on from this one, so a correction in
    /// one frame doesn't carry over into the next.
    /// </summary>
    private Vector3 m_place;
    private readonly Quaternion m_rotation;

    /// <summary>Where the machine stood in the picture before; it comes to the middle from there.</summary>
    private Quaternion? m_aside;
    /// <summary>
    /// Two clocks, because the race stands still at first: real time brings the camera to the
    /// machine, race time drives the swing and the field of view.
    /// </summary>
    private float m_real_time,
        m_race_time;

    /// <summary>
    /// The section needs an end point, since its directions are compared with those of the start
    /// point.
    /// </summary>
    public CourseOutSceneCamera(MachineObject machine, Section section, BGObject? scenery, Camera camera)
    {
        (m_machine, m_start, m_end, m_scenery) = (machine, section.GetStartPoint(), section.GetEndPoint()!, scenery);
        (m_place, m_rotation) = (camera.Transform.Position, camera.Transform.Rotation);
        // Identity as the aside rotation means that the machine is in the middle of the picture
        // from the first frame. Otherwise it stays null until Film can work it out.
        if (Vector3.Distance(m_place, machine.Transform.Position) > Filmed) // a rival: a cut leads there, not a swing over the course
            (m_place, m_aside) = (machine.Transform.Position - m_start.Forward * Distance + new Vector3(0, Up / 2, 0), Quaternion.Identity);
        bool is_heads = MathUtility.Random.Next(2) == 0;
        // A straight piece that changes lanes fails here and ends up as Other. If the section
        // leaves in the direction that was right at its start, it is a quarter curve and gets -90;
        // the opposite curve gets 90.
        if (IsSame(m_start.Forward, m_end.Forward) && section.LaneChangeType == 0)
            (m_course, m_end_angle) = (Course.Straight, is_heads ? 180 : -180);
        else if (IsSame(m_start.Right, m_end.Forward))
            (m_course, m_end_angle) = (Course.Curve, -90);
        else if (IsSame(m_end.Right, m_start.Forward))
            (m_course, m_end_angle) = (Course.Curve, 90);
        else
            (m_course, m_end_angle) = (Course.Other, is_heads ? 0 : 180);
        // The race stands from here on. Film lets it go on once the approach is far enough.
        RaceUtility.SetRaceTimeScale(0);

        // For unit vectors this allows a difference of about 0.003, or 0.2 degrees, which covers
        // rounding.
        static bool IsSame(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-5f;
    }

    public override bool Film(Camera camera)
    {
        if (m_machine == null)
            return false;
        // Unscaled, because at a time scale of 0 the scaled clock wouldn't move and the race would
        // never go on.
        m_real_time += App.Current.Clock.UnscaledDelta;
        float arrival = m_real_time < Approach ? Easing.Exponential.Out(m_real_time, 0, 1, Approach) : 1;
        if (arrival >= GoesOnAt)
            RaceUtility.SetRaceTimeScale(SlowMotion);

        Vector3 target = m_machine.Transform.Position;
        // The blend starts from the last frame's place and works on offsets from the machine, so
        // the camera keeps up with a moving one. At an arrival of 1 the result is the goal itself.
        m_place = target + Swing(m_place - target, Goal(target) - target, arrival);
        m_race_time += App.Current.Clock.Delta;
        LookOver(
            camera,
            m_scenery?.KeepInside(m_place) ?? m_place,
            target,
            m_race_time < FieldTime ? Easing.Cubic.Out(m_race_time, FieldFrom, FieldTo, FieldTime) : FieldTo
        );
        // Taken once, right after LookOver has aimed at the machine: the turn from that aim back
        // to the old rotation. Applied in full it gives the old picture, and as arrival grows it
        // fades to nothing.
        m_aside ??= Quaternion.Inverse(camera.Transform.Rotation) * m_rotation;
        camera.Transform.Rotation *= Rotations.Slerp(m_aside.Value, Quaternion.Identity, arrival);
        return m_machine.IsPowerOn;
    }

    /// <summary>Round the machine: the straight way would lead over it.</summary>
    private static Vector3 Swing(Vector3 old, Vector3 next, float share)
    {
        // The remainder picks the shorter way round. From 170 to -170 degrees the plain difference
        // is -340, and the remainder makes it 20.
        float angle = MathF.Atan2(old.X, old.Z),
            turn = MathF.IEEERemainder(MathF.Atan2(next.X, next.Z) - angle, MathF.Tau);
        float away = float.Lerp((old with { Y = 0 }).Length(), (next with { Y = 0 }).Length(), share);
        (float sin, float cos) = MathF.SinCos(angle + turn * share);
        return new Vector3(sin * away, float.Lerp(old.Y, next.Y, share), cos * away);
    }

    private Vector3 Goal(Vector3 machine)
    {
        var up = new Vector3(0, Up, 0);
        if (m_course == Course.Other)
        {
            // This goal doesn't depend on the machine: half a metre beyond the section's end and
            // half a metre up. If something stands between there and the end, the camera moves 0.4
            // metres aside.
            Vector3 beyond = m_end.Position + m_end.Forward * Up + up;
            bool is_blocked = App.Current.Physics.Raycast(beyond, -m_end.Forward, out _, Up, RaceLayer.BGCollideMask);
            return is_blocked ? beyond + m_end.Right * (m_end_angle < 90 ? 0.4f : -0.4f) : beyond;
        }
        float time = m_course == Course.Straight ? 2 : 1,
            angle = m_race_time < time ? Easing.Exponential.InOut(m_race_time, 0, m_end_angle, time) : m_end_angle;
        // On a straight the swing starts behind the machine and ends before it; in a curve it
        // starts before it and ends at its side.
        Vector3 from = m_course == Course.Straight ? -m_start.Forward : m_start.Forward;
        return machine + Vector3.Transform(from, Rotations.FromAngles(new Vector3(0, angle, 0))) * Distance + up;
    }

    /// <summary>
    /// The goal scene and the paddock are the only events that don't count as equal to this one.
    /// </summary>
    public override bool IsEqualEvent(EventCameraType next, MachineObject? machine) =>
        next is not (EventCameraType.GOAL_SCENE or EventCameraType.RACE_PADDOCK);

    public override void End() => RaceUtility.ResetTimeScale();
}

/// <summary>Run-up, flight and landing of a special move in one shot: it slows down as the machine leaves its lane, and is back at full
/// speed after the landing.</summary>
internal sealed class TornadoSceneCamera : BaseEventCamera
{
    private const float SlowMotion = 0.25f,
        MostSlow = 2,
        Landing = 0.4f;

    private readonly Transform m_machine;
    private readonly TornadoController m_move;
    private readonly FlightShot m_shot;
    private readonly Camera m_camera;
    private bool m_has_left,
        m_is_rolling;

    /// <summary>Real seconds.</summary>
    private float m_progress,
        m_landed;

    /// <summary>
    /// The move holds on to this camera through both events until End takes the handlers off again.
    /// </summary>
    public TornadoSceneCamera(Transform machine, TornadoController move, FlightShot shot, Camera camera)
    {
        (m_machine, m_move, m_shot, m_camera) = (machine, move, shot, camera);
        move.OnActivated += Leave;
        move.OnRollingStarted += Roll;
    }

    private void Leave() => m_has_left = true;

    /// <summary>
    /// Progress starts again at zero, so that MostSlow counts from the first roll and not from
    /// leaving the lane.
    /// </summary>
    private void Roll()
    {
        (m_progress, m_is_rolling) = (0, true);
        m_move.AttachCameraEffect(m_camera.Transform);
    }

    public override bool Film(Camera camera)
    {
        if (m_machine == null || m_move == null)
            return false;
        float delta = App.Current.Clock.UnscaledDelta;
        // Before the machine leaves its lane the run-up is filmed at whatever pace the race has.
        if (m_has_left)
        {
            m_progress += delta;
            // Once the machine has left, a move that is no longer active means it has landed.
            if (!m_move.IsActivate)
                m_landed += delta;
            RaceUtility.SetRaceTimeScale(Pace);
        }
        m_shot.Film(camera, m_machine);
        return m_landed < Landing;
    }

    /// <summary>
    /// The landing comes first, as the rolling flag stays set after it: the pace rises from 0.25 to
    /// 1 in 0.4 real seconds. While rolling it is 0.25 for two seconds, then 1. Before that it
    /// falls from 1 to 0.25 and stays there until the roll begins.
    /// </summary>
    private float Pace =>
        m_landed > 0 ? Easing.Cubic.In(Math.Min(m_landed, Landing), SlowMotion, 1, Landing)
        : m_is_rolling
            ? m_progress < MostSlow ? SlowMotion
                : 1
        : m_progress < TornadoController.TIME_TO_START_ROLLING
            ? Easing.Exponential.In(m_progress, 1, SlowMotion, TornadoController.TIME_TO_START_ROLLING)
        : SlowMotion;

    public override void End()
    {
        m_move.OnActivated -= Leave;
        m_move.OnRollingStarted -= Roll;
        if (m_move != null)
            m_move.DettachCameraEffect();
        RaceUtility.ResetTimeScale();
    }
}
