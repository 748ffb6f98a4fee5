using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The director of the view "Auto": the chase camera tells the race, short low shots interrupt it where something can be seen, and the
/// finish is seen along its line. When the watched machine is home, the film goes on with those who still come.
/// </summary>
internal sealed class RaceFilm(RaceManager manager, TargetChaseCamera chase)
{
    /// <summary>Real seconds. After the longest chase a shot needn't show a rival.</summary>
    private const float LeastShot = 1.25f,
        LeastChase = 2.4f,
        MostChase = 3.2f,
        LongestShot = 2.6f,
        Overlap = 0.4f;
    private const float Lift = 0.05f,
        StartStretch = 4.5f,
        Beside = 0.05f;

    /// <summary>The lens turns from one machine on the line to the next.</summary>
    private const float Pan = 0.3f;

    /// <summary>A machine that comes to rest, while others are still on their way.</summary>
    private const float RestShown = 2,
        LeastPace = 0.1f;

    /// <summary>Low shots that follow one another without a chase, while a rival is behind.</summary>
    private const int MostInARow = 3;

    /// <summary>Moments that are tried out in one frame, so that none gets long. Most shots fail at their first ones.</summary>
    private const int LooksAFrame = 8;

    private readonly SoftTurn m_turn = new();
    private Shot? m_shot;
    private FinishLine? m_line,
        m_next_line;
    private (Quaternion Turn, float Field, int Lane)? m_before_pan;

    /// <summary>Who is watched, and who is filmed.</summary>
    private RailController? m_watched,
        m_rail;
    private float m_since,
        m_seconds;
    private int m_tried,
        m_in_a_row;
    private string m_last = "";
    private bool m_has_started,
        m_is_home;

    public bool IsChase => m_shot is null;

    /// <summary>The watched machine comes to the line, or has passed it: from now on the film alone knows whom to show.</summary>
    public bool IsFinishing { get; private set; }

    /// <summary>Of the watched machine.</summary>
    public bool IsAtLine => IsOnLine && m_rail == m_watched;
    public int Lane => m_before_pan is { } before && m_since < Pan / 2 ? before.Lane : m_rail?.StartLaneNo ?? -1;

    private bool IsOnLine => m_shot is not null && m_shot == m_line?.Shot;

    public void Reset()
    {
        if (IsFinishing)
            RaceUtility.ResetTimeScale();
        (IsFinishing, m_has_started, m_tried) = (false, false, 0);
        m_watched = null;
        Turn(null);
    }

    private void Turn(RailController? rail, FinishLine? line = null)
    {
        (m_rail, m_line, m_next_line, m_is_home) = (rail, line, null, false);
        Cut(shot: null, 0);
    }

    public void Film(Camera camera, RailController watched, int lanes)
    {
        if (watched != m_watched)
        {
            Reset();
            m_watched = m_rail = watched;
        }
        m_since += App.Current.Clock.UnscaledDelta;
        if (m_is_home)
            LeaveLine(camera, lanes);
        if (!m_is_home)
            Direct(camera.Aspect, m_rail!, lanes);
        RailController rail = m_rail!;
        if (rail.GetAttachedMachineObject()?.Transform is not { } machine)
            return;
        if (m_shot is null)
            chase.Follow(camera, machine, rail, lanes, Rivals.Nearest(manager, rail, 0));
        else
            m_shot.Film(
                camera,
                rail,
                machine,
                Math.Min(1, m_since / m_seconds),
                m_shot.IsAtRest ? null
                    : IsOnLine ? Rivals.AtLine(manager, rail)
                    : Rivals.Nearest(manager, rail, 0, m_shot.Reach),
                m_turn
            );
        if (m_before_pan is not { } before || m_since >= Pan || !IsOnLine)
            return;
        float share = Easing.Sinusoidal.InOut(m_since, 0, 1, Pan);
        camera.Transform.Rotation = Rotations.Slerp(before.Turn, camera.Transform.Rotation, share);
        camera.FieldOfView = float.Lerp(before.Field, camera.FieldOfView, share);
    }

    private void Direct(float aspect, RailController rail, int lanes)
    {
        if (rail.IsCourseOut)
            return;
        m_line ??= FinishLine.Of(rail, lanes);
        if (m_line is { HasCome: true })
        {
            Cut(m_line.Shot, m_line.Shot!.Seconds);
            m_line.SlowDown(manager, rail == m_watched);
            IsFinishing = m_is_home = true;
        }
        else if (rail.CurrentRecordIndex < 0 && m_shot is null)
            FilmStart(rail);
        else if (m_shot is null)
            LeaveChase(aspect, rail);
        else if ((m_since > m_seconds || m_since > LeastShot && LosesRival(rail)) && FinishLine.SecondsTo(m_line, rail) > LeastShot)
            Cut(shot: null, 0);
        else if (m_since > Math.Max(LeastShot, m_seconds - Overlap) && m_in_a_row < MostInARow && IsRivalBehind(rail))
            TryOne(aspect, rail);
    }

    private void Cut(Shot? shot, float seconds)
    {
        (m_shot, m_since, m_seconds, m_in_a_row) = (shot, 0, seconds, shot is null ? 0 : m_in_a_row + 1);
        m_turn.Reset();
        if (!IsOnLine)
            m_before_pan = null;
        if (shot is null)
            chase.Reset();
    }

    private void FilmStart(RailController rail)
    {
        if (m_has_started)
            return;
        m_has_started = true;
        if (ShotTrial.FirstInSight(ShotBook.AtTheStart, rail, StartStretch) is { } start)
            Cut(start, start.Seconds);
    }

    /// <summary>From the line to the front of the machine that comes to rest, and on to the next one. Who is close behind is awaited at the
    /// line; for others time stands nearly still until the cut.</summary>
    private void LeaveLine(Camera camera, int lanes)
    {
        RailController? next = Rivals.NextHome(manager);
        if (IsOnLine)
        {
            if (!m_line!.HasPassed && !m_line.IsCloselyFollowed(next))
                return;
            if (m_next_line?.Rail != next || next is null)
                m_next_line = FinishLine.Of(next, lanes, m_line);
            if (m_next_line is { HasCome: true } line)
            {
                (Quaternion, float, int) before = (camera.Transform.Rotation, camera.FieldOfView, m_rail!.StartLaneNo);
                bool stays = line.HasPlaceOf(m_line);
                Turn(next, line);
                m_before_pan = stays ? before : null;
                return;
            }
            if (!m_line.HasPassed)
                return;
            float pace = next is null ? 1 : Math.Clamp(FinishLine.SecondsTo(m_next_line, next) / LeastShot, LeastPace, 1);
            RaceUtility.SetRaceTimeScale(pace);
            if (next is null)
                m_rail = m_watched; // the last picture is the own one
            Shot rest = ShotTrial.FirstInSight(ShotBook.AtRest, m_rail!, m_rail!.RestDistance) ?? ShotBook.FromAbove;
            Cut(rest, rest.Seconds);
        }
        else if (m_since > LeastShot)
        {
            RaceUtility.ResetTimeScale();
            if (next is null)
                return;
            if (m_line?.Rail != next)
                m_line = FinishLine.Of(next, lanes);
            if (m_line is { IsComing: true })
                Turn(next, m_line);
            else if (m_since > RestShown && FinishLine.SecondsTo(m_line, next) > LeastShot)
                Turn(next);
        }
    }

    private void LeaveChase(float aspect, RailController rail)
    {
        if (m_since <= (IsRivalBehind(rail) ? LeastShot : LeastChase))
            return;
        for (int looks = 0; looks < LooksAFrame && m_shot is null; )
            looks += TryOne(aspect, rail);
    }

    /// <summary>The next one of the book; answers in how many moments it was looked at.</summary>
    private int TryOne(float aspect, RailController rail)
    {
        Shot shot = ShotBook.OnTheWay[m_tried++ % ShotBook.OnTheWay.Length];
        float end = rail.EndsOffCourse ? rail.SecondsLeft - LeastShot : FinishLine.SecondsTo(m_line, rail),
            seconds = shot.Seconds;
        if (end < seconds + LeastShot)
            seconds = end; // no room for another chase: it lasts until the next cut. A crash is seen from behind
        if (seconds is < LeastShot or > LongestShot)
            return 1;
        bool is_for_gap = shot.Reach > Rivals.Reach;
        if (is_for_gap && HasCompany(rail))
            return 1;
        if (shot.Name == m_last && (m_shot is not null || m_since < MostChase + 1))
            return 1;
        int rivals = ShotTrial.CountRivals(shot, manager, rail, seconds, aspect, out int looks);
        bool may_be_alone =
            m_shot is null
            && !is_for_gap
            && (m_since > (HasCompany(rail) ? MostChase : LeastChase) || IsUpAndDown(rail, seconds) && !IsRivalBehind(rail));
        if (rivals < (may_be_alone ? 0 : ShotTrial.Moments / 2))
            return looks;
        m_last = shot.Name;
        Cut(shot, seconds);
        return looks;
    }

    private bool HasCompany(RailController rail) => Rivals.Nearest(manager, rail, 0) is not null;

    /// <summary>Jumps, bridges and steps.</summary>
    private static bool IsUpAndDown(RailController rail, float seconds)
    {
        float middle = rail.Path.PointAt(rail.DistanceIn(seconds / 2)).Y;
        return Math.Abs(middle - rail.Path.PointAt(rail.DistanceIn(0)).Y) > Lift
            || Math.Abs(middle - rail.Path.PointAt(rail.DistanceIn(seconds)).Y) > Lift;
    }

    /// <summary>The shot looks back, but the nearest one is in front now.</summary>
    private bool LosesRival(RailController own) => m_shot!.To.Z > 0 && HasCompany(own) && !IsRivalBehind(own);

    /// <summary>The chase camera shows who is in front; for who is behind another one must turn round.</summary>
    private bool IsRivalBehind(RailController own) =>
        own.GetAttachedMachineObject()?.Transform is { } machine
        && Rivals.Nearest(manager, own, 0) is { } rival
        && machine.InverseTransformPoint(rival).Z < -Beside;
}
