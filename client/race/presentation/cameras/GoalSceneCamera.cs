using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The finish, low behind the line and in slow motion: the first machine, and whoever comes home before it has come to rest.</summary>
internal sealed class GoalSceneCamera : BaseEventCamera
{
    /// <summary>Metres behind the last piece and above it, for a line that no place sees.</summary>
    private const float Beyond = 0.5f;

    /// <summary>Real seconds: a machine that comes to rest while others are on their way, and the lens's turn to the next one on the
    /// line.</summary>
    private const float RestShown = 2,
        Pan = 0.3f;
    private const float LeastPace = 0.1f;

    private readonly List<MachineObject> m_machine_objects = [];
    private readonly SoftTurn m_turn = new();
    private RaceManager m_manager = null!;
    private RailController m_rail = null!,
        m_first = null!;
    private Shot? m_shot;
    private FinishLine? m_line,
        m_next_line;
    private (CameraPose Pose, int Lane)? m_before_pan;
    private float m_since;

    /// <summary>For who leaves the camera alone; others have chosen a view of their own.</summary>
    public bool IsInSlowMotion { get; init; }

    public override int FilmedLane => m_before_pan is { } before && m_since < Pan / 2 ? before.Lane : m_rail.StartLaneNo;

    /// <summary>The first machine is seen on its way over the line.</summary>
    public bool IsAtLine => IsOnLine && m_rail == m_first;
    private bool IsOnLine => m_shot is not null && m_shot == m_line?.Shot;

    /// <summary>The picture after the line.</summary>
    public bool IsAtRest => m_shot is not null && !IsOnLine;

    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (
            target_object?.GetComponent<MachineObject>() is not { } machine
            || section_object?.GetEndPoint() is not { } end
            || target_object.GetComponentInParent<RailController>() is not { } rail
            || target_object.GetComponentInParent<RaceManager>() is not { } manager
        )
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_machine_objects.Add(machine);
        m_manager = manager;
        m_rail = rail;
        m_first = rail;
        Position = end.Position + end.Forward * Beyond + new Vector3(0, Beyond, 0);
        Rotation = Quaternion.Inverse(end.Rotation);
        Turn(FinishLine.Of(rail));
        return true;
    }

    private void Turn(FinishLine? line)
    {
        m_line = line;
        m_next_line = null;
        Cut(line?.Shot);
        if (IsInSlowMotion)
            line?.SlowDown(m_manager, m_rail == m_first);
    }

    private void Cut(Shot? shot)
    {
        m_shot = shot;
        m_since = 0;
        m_turn.Reset();
        if (!IsOnLine)
            m_before_pan = null;
    }

    public override bool Update(GameObject? target_object)
    {
        if (target_object == null || m_machine_objects is not [var first, ..] || target_object != first.OrNull()?.GameObject)
            return false;
        m_since += App.Current.Clock.UnscaledDelta;
        if (m_shot is null)
        {
            if (!first.IsGoalRace)
                LookAt(target_object.Transform.Position);
            return m_machine_objects.Exists(static machine => machine.IsPowerOn);
        }
        RailController? next = Rivals.NextHome(m_manager);
        if (!(IsOnLine ? LeaveLine(next) : LeaveRest(next)) || m_rail.GetAttachedMachineObject()?.Transform is not { } filmed)
            return false;
        Take(
            m_shot.Film(
                m_rail,
                filmed,
                CurrentCamera.Aspect,
                Math.Min(1, m_since / m_shot.Seconds),
                IsOnLine ? Rivals.AtLine(m_manager, m_rail) : null,
                m_turn
            )
        );
        if (m_before_pan is { } before && m_since < Pan)
        {
            float share = Easing.Sinusoidal.InOut(m_since, 0, 1, Pan);
            Rotation = Rotations.Slerp(before.Pose.Rotation, Rotation, share);
            FieldOfView = float.Lerp(before.Pose.FieldOfView, FieldOfView, share);
        }
        // The last picture stays: nobody else comes.
        return next is null || m_machine_objects.Exists(static machine => machine.IsPowerOn);
    }

    /// <summary>To the front of the machine that comes to rest, or to the next one on the line. Who is close behind is awaited there; for
    /// others time stands nearly still until the cut.</summary>
    private bool LeaveLine(RailController? next)
    {
        if (!m_line!.HasPassed && !m_line.IsCloselyFollowed(next))
            return true;
        if (m_next_line?.Rail != next || next is null)
            m_next_line = FinishLine.Of(next, m_line);
        if (m_next_line is { HasCome: true } line)
        {
            (CameraPose, int) before = (Pose, m_rail.StartLaneNo);
            bool stays = line.HasPlaceOf(m_line);
            m_rail = line.Rail;
            Turn(line);
            m_before_pan = stays ? before : null;
            return true;
        }
        if (!m_line.HasPassed)
            return true;
        if (IsInSlowMotion)
            RaceUtility.SetRaceTimeScale(
                next is null ? 1 : Math.Clamp(FinishLine.SecondsTo(m_next_line, next) / Shot.Shortest, LeastPace, 1)
            );
        // The last picture is the own one, whoever came home last.
        if (next is null)
            m_rail = m_manager.GetRailController(m_manager.LookAtLaneNo) is { EndsOffCourse: false } own ? own : m_first;
        Cut(ShotTrial.FirstInSight(ShotBook.AtRest, m_rail, m_rail.RestDistance) ?? ShotBook.FromAbove);
        return true;
    }

    /// <summary>False: somebody is still on his way, and seen there.</summary>
    private bool LeaveRest(RailController? next)
    {
        if (m_since <= Shot.Shortest)
            return true;
        RaceUtility.ResetTimeScale();
        if (next is null)
            return true;
        if (m_next_line?.Rail != next)
            m_next_line = FinishLine.Of(next);
        if (m_next_line is { IsComing: true } line)
        {
            m_rail = next;
            Turn(line);
            return true;
        }
        return m_since <= RestShown || FinishLine.SecondsTo(m_next_line, next) <= Shot.Shortest;
    }

    /// <summary>Whoever comes home meanwhile belongs to it; the end of the race ends it.</summary>
    public override bool IsEqualEvent(in EventData check_data)
    {
        if (check_data.CameraType == EventCameraType.RACE_PADDOCK)
            return false;
        if (
            check_data.CameraType != EventCameraType.TORNADO_SCENE
            && check_data.TargetObject.OrNull()?.GetComponent<MachineObject>() is { } machine
            && !m_machine_objects.Contains(machine)
        )
            m_machine_objects.Add(machine);
        return true;
    }

    public override void Terminate()
    {
        base.Terminate();
        RaceUtility.ResetTimeScale();
    }
}
