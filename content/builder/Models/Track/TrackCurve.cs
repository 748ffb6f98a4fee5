using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>A place on a piece with its own axes: right, up and forward.</summary>
public readonly record struct Frame(Vector3 Position, Vector3 Right, Vector3 Up, Vector3 Forward)
{
    public Vector3 At(float x, float y) => Position + Right * x + Up * y;

    public Quaternion Rotation =>
        Quaternion.Normalize(
            Quaternion.CreateFromRotationMatrix(
                new Matrix4x4(Right.X, Right.Y, Right.Z, 0, Up.X, Up.Y, Up.Z, 0, Forward.X, Forward.Y, Forward.Z, 0, 0, 0, 0, 1)
            )
        );
}

/// <summary>The lanes that are swept together, as functions of the way along the piece.</summary>
/// <param name="First">Lane number of the leftmost one at the start.</param>
/// <param name="Move">Sideways and upward shift of the group's middle from the piece's middle.</param>
/// <param name="Edges">How much of the outer rim and skirt the left and the right side show, 0 to 1.</param>
public sealed record LaneGroup(
    int First,
    int Count,
    Func<double, (double X, double Y)> Move,
    Func<double, (double Left, double Right)> Edges
);

/// <summary>Centre line, height, bank and lanes of one piece, t from 0 to 1 along it.</summary>
public sealed class TrackCurve
{
    private readonly TrackPiece m_piece;
    private readonly double m_pitch;

    public TrackCurve(TrackPiece piece, double lanePitch)
    {
        m_piece = piece;
        m_pitch = lanePitch;
        Groups = MakeGroups();
    }

    public IReadOnlyList<LaneGroup> Groups { get; }

    /// <summary>Between these the jump has no floor.</summary>
    public const double GapFrom = .42,
        GapTo = .62;

    /// <summary>Eases from 0 to 1 without a kink at either end.</summary>
    public static double Ease(double t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * t * (t * (6 * t - 15) + 10);
    }

    private static double Hump(double t) => Ease(t / .3) * Ease((1 - t) / .3);

    private (double X, double Y, double Z) Centre(double t)
    {
        double x,
            z;
        if (m_piece.IsArc)
        {
            double turn = m_piece.Angle * t * Math.PI / 180;
            x = m_piece.Radius * (1 - Math.Cos(turn));
            z = m_piece.Radius * Math.Sin(turn);
        }
        else
        {
            x = m_piece.Side * Ease(t) + m_piece.Sway / 2 * (1 - Math.Cos(2 * Math.PI * t));
            z = m_piece.Length * t;
        }
        return (x, Height(t), z);
    }

    private double Height(double t) =>
        m_piece.Height switch
        {
            "" => 0,
            "wave" => .011 * (1 - Math.Cos(4 * Math.PI * Math.Clamp(t, 0, 1))),
            "slope" or "ramp" => m_piece.Rise * Ease(t),
            "jump" => t <= GapFrom ? .060 * Math.Pow(Math.Max(0, t) / GapFrom, 1.9)
            : t < GapTo ? .060 - .012 * (t - GapFrom) / (GapTo - GapFrom)
            : .048 * (1 - Ease((t - GapTo) / (1 - GapTo))),
            _ => throw new InvalidDataException($"{m_piece.Id}: unknown height '{m_piece.Height}'"),
        };

    /// <summary>Lift of the outer side, radians. Piece ends are level.</summary>
    private double Bank(double t) => m_piece.Bank * Hump(t) * Math.PI / 180;

    /// <summary>The frame of a point beside the centre line.</summary>
    private (double X, double Y, double Z) Point(double t, double side, double up)
    {
        (double cx, double cy, double cz) = Centre(t);
        const double h = 1e-6;
        (double ax, double _, double az) = Centre(t - h);
        (double bx, double _, double bz) = Centre(t + h);
        double fx = bx - ax,
            fz = bz - az,
            length = Math.Sqrt(fx * fx + fz * fz);
        fx /= length;
        fz /= length;
        // Right is (fz, 0, -fx); the bank lowers it and lifts the centre, so that the inner edge stays down.
        double bank = Bank(t),
            cos = Math.Cos(bank),
            sin = Math.Sin(bank);
        double flat = side * cos + up * sin;
        return (cx + fz * flat, cy + m_piece.Lanes * m_pitch / 2 * sin - side * sin + up * cos, cz - fx * flat);
    }

    /// <summary>The cross-section's frame for a group of lanes.</summary>
    public Frame FrameOf(LaneGroup group, double t) =>
        FrameAt(
            u =>
            {
                (double x, double y) = group.Move(u);
                return Point(u, x, y);
            },
            t
        );

    /// <summary>The frame on the floor in the middle of a lane.</summary>
    public Frame LaneFrame(int lane, double t) => FrameAt(u => LanePoint(lane, u), t);

    private (double X, double Y, double Z) LanePoint(int lane, double t)
    {
        LaneGroup group = Groups.First(g => lane >= g.First && lane < g.First + g.Count);
        (double x, double y) = group.Move(t);
        return Point(t, x + (lane - group.First - (group.Count - 1) / 2.0) * m_pitch, y);
    }

    private Frame FrameAt(Func<double, (double X, double Y, double Z)> point, double t)
    {
        (double x, double y, double z) = point(t);
        // The jump's floor ends in a kink: look only to the side that has floor.
        const double h = 1e-5;
        double before = t - h,
            after = t + h;
        if (m_piece.Height == "jump" && t <= GapFrom && after > GapFrom)
            after = t;
        if (m_piece.Height == "jump" && t >= GapTo && before < GapTo)
            before = t;
        (double ax, double ay, double az) = point(before);
        (double bx, double by, double bz) = point(after);
        var forward = Vector3.Normalize(new Vector3((float)((bx - ax) * 1e4), (float)((by - ay) * 1e4), (float)((bz - az) * 1e4)));
        if (t is 0 or 1)
            forward = Vector3.Normalize(new Vector3(forward.X, 0, forward.Z));
        var level = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, forward));
        (float sin, float cos) = MathF.SinCos((float)Bank(t));
        var up = Vector3.Normalize(Vector3.Cross(forward, level));
        return new Frame(new Vector3((float)x, (float)y, (float)z), level * cos - up * sin, up * cos + level * sin, forward);
    }

    /// <summary>Pose of the piece's end, where the next one starts: place and heading in radians to the right.</summary>
    public (double X, double Y, double Z, double Yaw) End
    {
        get
        {
            (double x, double y, double z) = Centre(1);
            return (x, y, z, m_piece.Angle * Math.PI / 180);
        }
    }

    /// <summary>Length of the centre line on the ground.</summary>
    public double PlanLength => m_piece.IsArc ? m_piece.Radius * m_piece.Angle * Math.PI / 180 : m_piece.Length;

    /// <summary>True length of a lane, which races are computed on.</summary>
    public double LaneLength(int lane)
    {
        const int steps = 4000;
        double length = 0;
        (double X, double Y, double Z) last = LanePoint(lane, 0);
        for (int i = 1; i <= steps; i++)
        {
            (double X, double Y, double Z) next = LanePoint(lane, (double)i / steps);
            length += Distance(last, next);
            last = next;
        }
        return length;
    }

    /// <summary>The ways t that part a lane into equal lengths.</summary>
    public double[] EvenSteps(int lane, int count)
    {
        const int steps = 2000;
        double[] lengths = new double[steps + 1];
        (double X, double Y, double Z) last = LanePoint(lane, 0);
        for (int i = 1; i <= steps; i++)
        {
            (double X, double Y, double Z) next = LanePoint(lane, (double)i / steps);
            lengths[i] = lengths[i - 1] + Distance(last, next);
            last = next;
        }
        double[] result = new double[count + 1];
        for (int i = 1, k = 1; i < count; i++)
        {
            double wanted = lengths[steps] * i / count;
            while (lengths[k] < wanted)
                k++;
            result[i] = (k - 1 + (wanted - lengths[k - 1]) / (lengths[k] - lengths[k - 1])) / steps;
        }
        result[count] = 1;
        return result;
    }

    private static double Distance((double X, double Y, double Z) a, (double X, double Y, double Z) b) =>
        Math.Sqrt((a.X - b.X) * (a.X - b.X) + (a.Y - b.Y) * (a.Y - b.Y) + (a.Z - b.Z) * (a.Z - b.Z));

    private List<LaneGroup> MakeGroups()
    {
        LaneGroup Still(int first, int count, double left, double right)
        {
            double x = (first + (count - 1) / 2.0 - (m_piece.Lanes + 1) / 2.0) * m_pitch;
            return new LaneGroup(first, count, _ => (x, 0), _ => (left, right));
        }
        // One lane that moves sideways by whole lanes, over the bridge or on the floor.
        LaneGroup Moving(int lane, int by, bool bridge, Func<double, double> share)
        {
            double x = (lane - (m_piece.Lanes + 1) / 2.0) * m_pitch;
            double left = lane == 1 ? 1 : 0,
                right = lane == m_piece.Lanes ? 1 : 0;
            double left1 = lane + by == 1 ? 1 : 0,
                right1 = lane + by == m_piece.Lanes ? 1 : 0;
            return new LaneGroup(
                lane,
                1,
                t => (x + by * m_pitch * share(t), bridge ? .100 * Hump(t) : 0),
                t => (left + (left1 - left) * share(t), right + (right1 - right) * share(t))
            );
        }
        switch (m_piece.Change)
        {
            case "":
                return [Still(1, m_piece.Lanes, 1, 1)];
            case "right":
                static double Long(double t) => Ease((t - .2) / .6);
                return [Moving(1, 1, bridge: false, Long), Moving(2, 1, bridge: false, Long), Moving(3, -2, bridge: true, Long)];
            case "12":
                return [Moving(1, 1, bridge: false, Short), Moving(2, -1, bridge: true, Short), Still(3, 3, 0, 1)];
            case "45":
                return [Still(1, 3, 1, 0), Moving(4, 1, bridge: true, Short), Moving(5, -1, bridge: false, Short)];
            default:
                throw new InvalidDataException($"{m_piece.Id}: unknown lane change '{m_piece.Change}'");
        }
        static double Short(double t) => Ease((t - .18) / .64);
    }

    /// <summary>The lane on which a machine leaves the piece.</summary>
    public static int NextLane(string change, int lanes, int lane) =>
        change switch
        {
            "right" => lane == lanes ? 1 : lane + 1,
            "12" => lane == 1 ? 2
            : lane == 2 ? 1
            : lane,
            "45" => lane == 4 ? 5
            : lane == 5 ? 4
            : lane,
            _ => lane,
        };
}
