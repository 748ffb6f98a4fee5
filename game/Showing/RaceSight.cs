using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Engine;

namespace Tavrin.Game.Showing;

/// <summary>Counts what the camera of a running race shows: call it once a frame.</summary>
public sealed class RaceSight(RaceManager manager, int own_lane)
{
    /// <summary>A rival so near, in metres, belongs into the picture.</summary>
    private const float Near = 1;

    /// <summary>Metres before the goal from which the picture shows all lanes, and the own machine smaller.</summary>
    private const float Finish = 2;
    private const float LeastRival = 0.05f,
        Edge = 0.02f,
        Tolerance = 0.012f;

    /// <summary>Metres that the eye moves past the machine in one frame only when there is a cut; and the shortest shot, in
    /// frames.</summary>
    private const float Cut = 0.12f;
    private const int LeastShot = 20;
    private static readonly Vector3[] s_points =
    [
        new(0, 0.04f, 0),
        new(-0.036f, 0.03f, 0.04f),
        new(0.036f, 0.03f, 0.04f),
        new(-0.036f, 0.03f, -0.04f),
        new(0.036f, 0.03f, -0.04f),
    ];

    private static readonly Vector3[] s_wheels =
    [
        new(-0.045f, 0.014f, 0.04f),
        new(0.045f, 0.014f, 0.04f),
        new(-0.045f, 0.014f, -0.04f),
        new(0.045f, 0.014f, -0.04f),
    ];

    private readonly MachineObject m_own = manager.GetMachineObject(own_lane)!.GetComponent<MachineObject>()!;
    private readonly RailController m_rail = manager.GetRailController(own_lane)!;
    private readonly List<float> m_widths = [];
    private readonly List<int> m_shots = [];
    private int m_blind,
        m_shot,
        m_shot_hidden;
    private float m_worst;
    private Vector3 m_eye;

    public int Frames { get; private set; }

    /// <summary>The own machine is out of the picture, or three of five points of it are covered.</summary>
    public int Hidden { get; private set; }
    public int LongestHidden { get; private set; }

    /// <summary>The haze begins before the own machine.</summary>
    public int Hazy { get; private set; }

    /// <summary>Pictures with another machine, however far away, that isn't a dot.</summary>
    public int RivalShown { get; private set; }
    public int RivalNear { get; private set; }
    public int RivalNearShown { get; private set; }
    public float LeastAtGoal { get; private set; } = 1;
    public bool IsOwnSeen => m_blind == 0;

    /// <summary>Of the two wheels that are nearest to the lens; or else there is only a roof behind a wall.</summary>
    public bool IsWheelSeen { get; private set; }

    /// <summary>The greatest share of its time that a shot has hidden the machine.</summary>
    public float WorstShot => Math.Max(m_worst, ShotHidden);

    /// <summary>How much of the picture's width the own machine takes on its way; a tenth of the pictures show it smaller than
    /// WidthAt(0.1).</summary>
    public float WidthAt(float share)
    {
        m_widths.Sort();
        return m_widths.Count == 0 ? 0 : m_widths[(int)((m_widths.Count - 1) * share)];
    }

    /// <summary>Seconds that a share of the shots don't reach. What is left over at either end doesn't count.</summary>
    public float ShotAt(float share) => m_shots.Count < 2 ? 0 : m_shots.Skip(1).Order().ElementAt((int)((m_shots.Count - 2) * share)) / 60f;

    public void Look()
    {
        Camera eye = manager.GetMainCamera()!;
        Frames++;
        (float width, int covered) = See(eye, m_own);
        m_blind = width == 0 || covered >= 3 ? m_blind + 1 : 0;
        CountShot(eye.Transform.Position - m_own.Transform.Position);
        Vector3 lens = m_own.Transform.InverseTransformPoint(eye.Transform.Position);
        IsWheelSeen = s_wheels.OrderBy(wheel => Vector3.DistanceSquared(wheel, lens)).Take(2).Any(wheel => !IsCovered(eye, m_own, wheel));
        if (m_blind > 0)
            Hidden++;
        else if (m_rail.GoalDistance - m_rail.DrawnDistance > Finish)
            m_widths.Add(width);
        else
            LeastAtGoal = Math.Min(LeastAtGoal, width);
        LongestHidden = Math.Max(LongestHidden, m_blind);
        if (eye.HasHaze && eye.HazeFrom < Vector3.Distance(eye.Transform.Position, m_own.Transform.Position))
            Hazy++;

        bool is_near = false;
        bool is_shown = false;
        bool is_any = false;
        for (int lane = 1; lane <= 5; lane++)
        {
            if (
                lane == own_lane
                || manager.GetMachineObject(lane)?.GetComponent<MachineObject>() is not { GameObject.ActiveInHierarchy: true } other
            )
                continue;
            (float size, int behind) = See(eye, other);
            bool is_seen = size > LeastRival && behind < 4;
            is_any |= is_seen;
            if (Vector3.Distance(other.Transform.Position, m_own.Transform.Position) > Near)
                continue;
            is_near = true;
            is_shown |= is_seen;
        }
        if (is_any)
            RivalShown++;
        if (is_near)
            RivalNear++;
        if (is_shown)
            RivalNearShown++;
    }

    private void CountShot(Vector3 eye)
    {
        if (Vector3.Distance(eye, m_eye) > Cut)
        {
            m_shots.Add(m_shot);
            m_worst = WorstShot;
            m_shot = 0;
            m_shot_hidden = 0;
        }
        m_eye = eye;
        m_shot++;
        if (m_blind > 0)
            m_shot_hidden++;
    }

    private float ShotHidden => m_shot < LeastShot ? 0 : m_shot_hidden / (float)m_shot;

    /// <summary>Its share of the picture's width, 0 when its middle is outside, and how many of its points are covered.</summary>
    private static (float width, int covered) See(Camera eye, MachineObject machine)
    {
        Transform at = machine.Transform;
        Vector3 middle = eye.WorldToViewport(at.Position + at.Up * 0.02f);
        if (middle.Z <= 0 || middle.X is < Edge or > 1 - Edge || middle.Y is < Edge or > 1 - Edge)
            return (0, s_points.Length);
        float left = 1;
        float right = 0;
        int covered = 0;
        for (int corner = 0; corner < 4; corner++)
        {
            float x = eye.WorldToViewport(
                at.TransformPoint(new Vector3(corner % 2 == 0 ? -0.05f : 0.05f, 0.02f, corner < 2 ? -0.076f : 0.076f))
            ).X;
            left = Math.Min(left, x);
            right = Math.Max(right, x);
        }
        foreach (Vector3 point in s_points)
            if (IsCovered(eye, machine, point))
                covered++;
        return (right - left, covered);
    }

    private static bool IsCovered(Camera eye, MachineObject machine, Vector3 point)
    {
        Vector3 way = machine.Transform.TransformPoint(point) - eye.Transform.Position;
        float away = way.Length();
        return App.Current.Physics.Raycast(
            eye.Transform.Position,
            way / away,
            out _,
            away - Tolerance,
            RaceLayer.BGCollideMask | RaceLayer.ThingsMask,
            hitTriggers: true,
            ignore: machine.GetComponent<Rigidbody>()
        );
    }
}
