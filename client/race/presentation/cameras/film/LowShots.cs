namespace Tavrin.Client.Race;

/// <summary>Short shots from low beside the machine. They interrupt the view from beside the track where they show more: a rival, a jump, a
/// bridge.</summary>
internal sealed class LowShots(RaceManager manager)
{
    /// <summary>Real seconds. After the longest view a shot needn't show a rival.</summary>
    private const float LeastView = 2.4f,
        MostView = 5,
        LongestShot = 2.6f,
        Overlap = 0.4f;
    private const float Lift = 0.05f,
        Beside = 0.05f;

    /// <summary>They follow one another while a rival is near.</summary>
    private const int MostInARow = 4;

    /// <summary>Moments that are tried out in one frame, so that none gets long. Most shots fail at their first ones.</summary>
    private const int LooksAFrame = 16;

    private readonly SoftTurn m_turn = new();
    private RailController? m_rail;
    private FinishLine? m_line;
    private Shot? m_shot;
    private float m_since,
        m_seconds;
    private int m_tried,
        m_in_a_row;
    private string m_last = "";

    public bool IsRunning => m_shot is not null;

    public void Reset()
    {
        m_rail = null;
        Cut(shot: null, 0);
    }

    private void Cut(Shot? shot, float seconds)
    {
        m_shot = shot;
        m_since = 0;
        m_seconds = seconds;
        m_in_a_row = shot is null ? 0 : m_in_a_row + 1;
        m_turn.Reset();
    }

    /// <summary>None: the usual view goes on.</summary>
    public CameraPose? Film(RailController rail, float aspect, TargetFixCamera view, FinishLine? line)
    {
        m_line = line;
        if (rail != m_rail)
        {
            Reset();
            m_rail = rail;
        }
        if (rail.IsCourseOut || rail.GetAttachedMachineObject()?.Transform is not { } machine)
        {
            Cut(shot: null, 0);
            return null;
        }
        m_since += App.Current.Clock.UnscaledDelta;
        if (m_shot is null)
            LeaveView(aspect, rail, view);
        else if (
            (m_since > m_seconds || m_since > Shot.Shortest && LosesRival(rail) && view.NextCut(rail, 0) > Shot.Shortest)
            && FinishLine.SecondsTo(m_line, rail) > Shot.Shortest
        )
            Cut(shot: null, 0);
        else if (m_since > Math.Max(Shot.Shortest, m_seconds - Overlap) && m_in_a_row < MostInARow && HasCompany(rail))
            TryOne(aspect, rail, view);
        return m_shot?.Film(
            rail,
            machine,
            aspect,
            Math.Min(1, m_since / m_seconds),
            Rivals.Nearest(manager, rail, 0, m_shot.Reach),
            m_turn
        );
    }

    private void LeaveView(float aspect, RailController rail, TargetFixCamera view)
    {
        if (view.SinceCut <= Shot.Shortest || m_since <= (HasCompany(rail) ? Shot.Shortest : LeastView))
            return;
        for (int looks = 0; looks < LooksAFrame && m_shot is null; )
            looks += TryOne(aspect, rail, view);
    }

    /// <summary>The next one of the book; answers in how many moments it was looked at.</summary>
    private int TryOne(float aspect, RailController rail, TargetFixCamera view)
    {
        Shot shot = ShotBook.OnTheWay[m_tried++ % ShotBook.OnTheWay.Length];
        float end = rail.EndsOffCourse ? rail.SecondsLeft - Shot.Shortest : FinishLine.SecondsTo(m_line, rail),
            seconds = shot.Seconds;
        // No room for another view: it lasts until the next cut. A crash is seen from behind.
        end = Math.Min(end, view.NextCut(rail, seconds));
        if (end < seconds + Shot.Shortest)
            seconds = end;
        if (seconds is < Shot.Shortest or > LongestShot)
            return 1;
        bool is_for_gap = shot.Reach > Rivals.Reach;
        if (is_for_gap && HasCompany(rail))
            return 1;
        if (shot.Name == m_last && (m_shot is not null || m_since < MostView + 1))
            return 1;
        int rivals = ShotTrial.CountRivals(shot, manager, rail, seconds, aspect, out int looks);
        bool may_be_alone =
            m_shot is null
            && !is_for_gap
            && (m_since > (HasCompany(rail) ? MostView : LeastView) || IsUpAndDown(rail, seconds) && !IsRivalBehind(rail));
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

    private bool IsRivalBehind(RailController own) =>
        own.GetAttachedMachineObject()?.Transform is { } machine
        && Rivals.Nearest(manager, own, 0) is { } rival
        && machine.InverseTransformPoint(rival).Z < -Beside;
}
