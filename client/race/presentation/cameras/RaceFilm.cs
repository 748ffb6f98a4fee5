using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The director of the view "Auto". The chase camera tells the race; short low shots interrupt it where something can be seen. The
/// records tell where every machine will be, so a shot is tried out in full before the cut: nothing hides the machine later.
/// </summary>
internal sealed class RaceFilm(RaceManager manager, TargetChaseCamera chase)
{
    /// <summary>Real seconds. After the longest chase a shot needn't show a rival.</summary>
    private const float LeastShot = 1.25f, LeastChase = 2.4f, MostChase = 3.2f, Longer = 1.4f, LongestShot = 2.6f, LeastLine = 1.5f;
    /// <summary>Metres: from the goal to the painted line, and from there to the eye, to the last picture and to the first one at most.</summary>
    private const float PaintedLine = 0.45f, EyeBeyond = 1.05f, Leaves = 0.62f, Comes = 2.4f;
    /// <summary>Seconds between two machines, and what time slows down to.</summary>
    private const float Close = 0.25f, SlowClose = 0.25f, Slow = 0.4f;
    private const float MachineWidth = 0.13f, LeastWidth = 0.2f, MostWidth = 0.85f, Room = 0.14f, WithRival = 1.6f;
    private const float Lift = 0.05f, StartStretch = 4.5f;
    private const int Looks = 24;

    /// <summary>The better ones first; each also from the other side.</summary>
    private static readonly Shot[] s_shots =
    [
        new("nose", new(0.02f, 0.10f, 0.56f), new(-0.01f, 0.105f, 0.42f), 52, 1.6f),
        new("tail", new(0.02f, 0.12f, -0.42f), new(0, 0.10f, -0.33f), 66, 1.4f),
        new("shoulder", new(0.14f, 0.18f, 0.48f), new(0.115f, 0.14f, 0.36f), 54, 1.6f),
        new("overtaken", new(0.24f, 0.26f, 0.55f), new(0.22f, 0.24f, -0.30f), 58, 1.4f),
        new("flank", new(0.26f, 0.28f, 0.30f), new(0.20f, 0.24f, 0.05f), 56, 1.4f),
        new("crane", new(0.06f, 0.40f, 0.50f), new(0.03f, 0.22f, 0.42f), 52, 1.6f),
    ];
    private static readonly Shot[] s_mirrored = [.. s_shots.Select(static shot => shot.Mirrored)];
    private static readonly Shot[] s_starts =
    [
        new("start", new(0.10f, 0.13f, 0.60f), new(0.13f, 0.15f, 0.46f), 56, 2),
        new("start", new(-0.10f, 0.13f, 0.60f), new(-0.13f, 0.15f, 0.46f), 56, 2),
        new("start", new(0.02f, 0.14f, 0.60f), new(0, 0.12f, 0.42f), 56, 2),
        new("start", new(0.04f, 0.34f, 0.55f), new(0, 0.20f, 0.40f), 56, 2),
    ];
    /// <summary>After the race, the first from which the machine is seen until it stands still.</summary>
    private static readonly Shot[] s_rests =
    [
        new("rest", new(0.07f, 0.13f, 0.40f), new(-0.04f, 0.12f, 0.32f), 42, 6) { Height = 0.3f },
        new("rest", new(0.10f, 0.24f, 0.34f), new(-0.06f, 0.22f, 0.28f), 42, 6) { Height = 0.3f },
        new("rest", new(0.03f, 0.34f, 0.34f), new(-0.03f, 0.30f, 0.30f), 42, 6) { Height = 0.3f },
        new("rest", new(0.03f, 0.13f, -0.40f), new(-0.03f, 0.12f, -0.34f), 42, 6) { Height = 0.3f },
    ];
    private static readonly Vector3[] s_points = [new(0, 0.042f, 0), new(0, 0.034f, 0.045f), new(0, 0.034f, -0.045f)];

    private Shot? m_shot, m_line;
    private RailController? m_rail;
    private float m_since, m_seconds, m_line_from;
    private int m_tried;
    private string m_last = "";
    private bool m_has_started;

    /// <summary>Nobody else is shown now, whoever leads.</summary>
    public bool IsFinishing => m_shot is not null && (m_shot == m_line || m_shot.Name == "rest");
    public bool IsChase => m_shot is null;

    public void Reset()
    {
        if (m_shot is not null && m_shot == m_line) RaceUtility.ResetTimeScale();
        (m_shot, m_line, m_rail, m_since, m_has_started) = (null, null, null, 0, false);
        chase.Reset();
    }

    public void Film(Camera camera, RailController rail, MachineObject machine, int lanes)
    {
        if (rail != m_rail) Reset();
        m_rail = rail;
        m_since += App.Current.Clock.UnscaledDelta;
        Direct(camera, rail, machine, lanes);
        if (m_shot is null)
        {
            chase.Follow(camera, machine.Transform, rail, lanes);
            return;
        }
        Vector3 eye = m_shot.EyeAt(rail.Path, rail.DrawnDistance, Math.Min(1, m_since / m_seconds));
        m_shot.Look(camera, eye, machine.Transform.Position + new Vector3(0, 0.02f, 0), m_shot.Name == "rest" ? null : NearestRival(manager, rail, 0));
    }

    private void Direct(Camera camera, RailController rail, MachineObject machine, int lanes)
    {
        float to_line = rail.EndsOffCourse ? float.MaxValue : rail.GoalDistance + PaintedLine - rail.DrawnDistance;
        if (m_shot?.Name == "rest") return;
        if (m_line is null && to_line < 4 * Comes) PlanLine(rail, lanes);
        if (m_shot is not null && m_shot == m_line)
        {
            if (to_line > -Leaves) return;
            RaceUtility.ResetTimeScale();
            Shot rest = FirstInSight(s_rests, rail, rail.RestDistance) ?? s_rests[2];
            Cut(rest, rest.Seconds);
        }
        else if (m_line is not null && to_line < m_line_from)
        {
            Cut(m_line, m_line.Seconds);
            float takes = (m_line_from + Leaves) / Math.Max(1, (rail.DistanceIn(0.2f) - rail.DistanceIn(0)) * 5);
            RaceUtility.SetRaceTimeScale(Math.Min(IsClose(rail) ? SlowClose : Slow, takes / LeastLine));
        }
        else if (m_shot is not null) { if (m_since > m_seconds && UntilLine(rail) > LeastShot) Cut(null, 0); }
        else if (rail.CurrentRecordIndex < 0)
        {
            if (m_has_started) return;
            m_has_started = true;
            if (FirstInSight(s_starts, rail, StartStretch) is { } start) Cut(start, start.Seconds);
        }
        else if (m_since > (IsRivalAhead(rail) ? LeastChase : LeastShot)) TryOne(camera, rail);
    }

    private void Cut(Shot? shot, float seconds)
    {
        (m_shot, m_since, m_seconds) = (shot, 0, seconds);
        if (shot is null) chase.Reset();
    }

    // The line

    /// <summary>Low beyond the line, all lanes come towards it: the place from which the own machine is seen longest.</summary>
    private void PlanLine(RailController rail, int lanes)
    {
        float line = rail.GoalDistance + PaintedLine, middle = ((lanes + 1) / 2f - rail.CurrentLaneNo) * 0.115f, edge = lanes * 0.0575f;
        m_line_from = 0;
        foreach (float up in (ReadOnlySpan<float>)[0.15f, 0.21f, 0.27f])
            foreach (float aside in (ReadOnlySpan<float>)[middle, middle - edge, middle + edge])
            {
                var place = new Vector3(aside, up, EyeBeyond);
                Shot shot = new("line", place, place, 52, 4) { Height = 0.3f, Stand = line, Shown = lanes == 5 ? 0.56f : 0.42f };
                Vector3 eye = shot.EyeAt(rail.Path, line, 0);
                float seen = -0.4f;
                while (seen < Comes && Sight.IsFree(eye) && IsSeen(eye, rail.Path.PointAt(line - seen))) seen += 0.1f;
                if (seen > m_line_from + 0.15f) (m_line, m_line_from) = (shot, seen - 0.1f);
            }
    }

    /// <summary>Seconds to the cut.</summary>
    private float UntilLine(RailController rail) => rail.EndsOffCourse ? float.MaxValue : rail.SecondsLeft - Math.Max(0, m_line_from - PaintedLine) / 5;

    private bool IsClose(RailController own) => manager.Rails.Any(other => other != own && Math.Abs(other.GoalTime - own.GoalTime) < Close * 1000);

    /// <summary>Under the result: the own machine, or the winner when that one lies beside the course. None after a skipped race.</summary>
    internal static BaseEventCamera? CloseUp(RaceManager manager)
    {
        RailController? star = manager.GetRailController(manager.LookAtLaneNo);
        if (star is null or { EndsOffCourse: true }) star = manager.Rails.Where(static rail => !rail.EndsOffCourse).MinBy(static rail => rail.GoalTime);
        if (star?.GetAttachedMachineObject() is not { } machine || star.DrawnDistance < star.GoalDistance) return null;
        machine.SetActive(true);
        machine.GetComponent<MachineObject>()?.SetPhysicsNoPhysics(); // or it would roll on
        Shot shot = FirstInSight(s_rests, star, star.DrawnDistance) ?? s_rests[2];
        return new ShotCamera(manager, star, machine.Transform, shot with { Height = 0.74f, Field = 40, Seconds = 12 }, 1) { IsAlone = true };
    }

    private static Shot? FirstInSight(Shot[] shots, RailController rail, float until)
    {
        foreach (Shot shot in shots) if (StaysInSight(shot, rail, until)) return shot;
        return null;
    }

    /// <summary>For stretches on which nobody knows the pace.</summary>
    private static bool StaysInSight(Shot shot, RailController rail, float until)
    {
        for (int i = 0; i <= Looks; i++)
        {
            float share = i / (float)Looks, distance = float.Lerp(rail.DrawnDistance, until, share);
            foreach (float late in (ReadOnlySpan<float>)[share, 1])
                if (shot.EyeAt(rail.Path, distance, late) is var eye && !(Sight.IsFree(eye) && IsSeen(eye, rail.Path.PointAt(distance)))) return false;
        }
        return true;
    }

    // Shots on the way

    /// <summary>One a frame, so that no frame is long.</summary>
    private void TryOne(Camera camera, RailController rail)
    {
        Shot shot = (m_tried % 2 == 0 ? s_shots : s_mirrored)[m_tried / 4 % s_shots.Length];
        float end = rail.EndsOffCourse ? rail.SecondsLeft - LeastShot : UntilLine(rail), seconds = shot.Seconds * (m_tried++ % 4 < 2 ? Longer : 1);
        if (end < seconds + LeastShot) seconds = end; // no room for another chase: it lasts until the next cut. A crash is seen from behind
        if (seconds is < LeastShot or > LongestShot) return;
        if (shot.Name == m_last && m_since < MostChase + 1) return;
        int rivals = Rehearse(camera, shot, rail, seconds);
        if (rivals < 0 || rivals < Looks / 2 && m_since < MostChase && !IsUpAndDown(rail, seconds)) return;
        m_last = shot.Name;
        Cut(shot, seconds);
    }

    /// <summary>Jumps, bridges and steps.</summary>
    private static bool IsUpAndDown(RailController rail, float seconds)
    {
        float middle = rail.Path.PointAt(rail.DistanceIn(seconds / 2)).Y;
        return Math.Abs(middle - rail.Path.PointAt(rail.DistanceIn(0)).Y) > Lift || Math.Abs(middle - rail.Path.PointAt(rail.DistanceIn(seconds)).Y) > Lift;
    }

    /// <summary>In how many of its moments a rival is seen; -1 if the own machine isn't always there, large and free.</summary>
    private int Rehearse(Camera camera, Shot shot, RailController rail, float length)
    {
        int rivals = 0;
        for (int i = 0; i < Looks; i++)
        {
            float share = i / (Looks - 1f), seconds = share * length, distance = rail.DistanceIn(seconds);
            Vector3 eye = shot.EyeAt(rail.Path, distance, share), machine = rail.Path.PointAt(distance);
            float away = Vector3.Distance(eye, machine), half = MathF.Tan(shot.FieldAt(away, camera.Aspect) * MathF.PI / 360) * camera.Aspect;
            if (MachineWidth / (2 * half * away) is < LeastWidth or > MostWidth || !Sight.IsFree(eye) || !IsSeen(eye, machine)) return -1;
            foreach (RailController other in manager.Rails)
                if (Vector3.Distance(other.Path.PointAt(other.DistanceIn(seconds)), eye) < Room) return -1;
            if (NearestRival(manager, rail, seconds) is { } rival && IsBeside(eye, machine, rival, half) && Sight.IsClear(eye, rival + new Vector3(0, 0.02f, 0))) rivals++;
        }
        return rivals;
    }

    internal static Vector3? NearestRival(RaceManager manager, RailController own, float seconds)
    {
        (Vector3? nearest, float least) = (null, WithRival);
        Vector3 here = own.Path.PointAt(own.DistanceIn(seconds));
        foreach (RailController other in manager.Rails)
        {
            if (other == own || other.IsCourseOut) continue;
            Vector3 there = other.Path.PointAt(other.DistanceIn(seconds));
            if (Vector3.Distance(here, there) is var away && away < least) (nearest, least) = (there + new Vector3(0, 0.02f, 0), away);
        }
        return nearest;
    }

    /// <summary>The chase camera shows who is in front; for who is behind another one must turn round.</summary>
    private bool IsRivalAhead(RailController own)
    {
        Transform? machine = own.GetAttachedMachineObject()?.Transform;
        return machine is null || NearestRival(manager, own, 0) is not { } rival || machine.InverseTransformPoint(rival).Z > 0;
    }

    private static bool IsSeen(Vector3 eye, Vector3 machine)
    {
        foreach (Vector3 point in s_points) if (!Sight.IsClear(eye, machine + point)) return false;
        return true;
    }

    private static bool IsBeside(Vector3 eye, Vector3 machine, Vector3 rival, float half)
    {
        Vector3 to_own = (machine - eye) with { Y = 0 }, to_rival = (rival - eye) with { Y = 0 };
        return MathF.Atan2(Vector3.Cross(to_own, to_rival).Length(), Vector3.Dot(to_own, to_rival)) < MathF.Atan(half) * 1.4f;
    }
}

/// <summary>One shot of a film that is played with a race: the same eye as the director's, at a pace of its own.</summary>
internal sealed class ShotCamera(RaceManager manager, RailController rail, Transform machine, Shot shot, float pace) : BaseEventCamera
{
    private float m_since;
    /// <summary>Rivals aren't drawn into the picture.</summary>
    public bool IsAlone { get; init; }

    public override bool Film(Camera camera)
    {
        if (machine == null) return false;
        RaceUtility.SetRaceTimeScale(pace);
        float share = Math.Min(1, m_since / shot.Seconds);
        m_since += App.Current.Clock.UnscaledDelta;
        shot.Look(camera, shot.EyeAt(rail.Path, rail.DrawnDistance, share), machine.Position + new Vector3(0, 0.02f, 0), IsAlone ? null : RaceFilm.NearestRival(manager, rail, 0));
        return true;
    }

    public override bool IsEqualEvent(EventCameraType next, MachineObject? machine) => true;
    public override void End() => RaceUtility.ResetTimeScale();
}

/// <summary>What lies between an eye and a place: track, ground, and the things beside the track.</summary>
internal static class Sight
{
    private const float Near = 0.03f;
    private static readonly Collider[] s_found = new Collider[1];
    private static int Mask => RaceLayer.BGCollideMask | RaceLayer.ThingsMask;

    public static bool IsClear(Vector3 eye, Vector3 target)
    {
        Vector3 way = target - eye;
        float distance = way.Length();
        return distance < 0.02f || !App.Current.Physics.Raycast(eye, way / distance, out _, distance - 0.012f, Mask, hitTriggers: true);
    }

    /// <summary>Nothing stands right before the lens.</summary>
    public static bool IsFree(Vector3 eye) => App.Current.Physics.OverlapBox(eye, new Vector3(Near), Quaternion.Identity, s_found, Mask, hitTriggers: true) == 0;
}
