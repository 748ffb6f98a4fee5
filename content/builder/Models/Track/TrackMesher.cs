using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Sweeps the cross-section along a piece: what one sees, what machines touch, what the course editor feels.</summary>
public sealed class TrackMesher(TrackPiece piece, TrackCurve curve, double lanePitch)
{
    private static readonly Paint Skirt = new(0, Finish.Skirt, Mark.Base);
    private static readonly Paint Wall = new(0, Finish.Wall, Mark.Base);
    private static readonly Paint Top = new(0xF6F7F8, Finish.WallTop);
    private static readonly Paint Floor = new(0, Finish.Floor, Mark.Floor);

    /// <summary>The chase camera sees it when it ducks under a bridge.</summary>
    private static readonly Paint Under = new(0, Finish.Wall, Mark.Under);
    private static readonly Paint Clip = new(0, Finish.Skirt, Mark.Accent);

    /// <summary>Machines wait with their middle on the start slope's first point: it reaches this far back to carry their tails.</summary>
    private const double Platform = .09;

    private readonly float m_pitch = (float)lanePitch;

    public static Paint PaintOf(Zone zone) =>
        zone switch
        {
            Zone.Skirt => Skirt,
            Zone.Wall => Wall,
            Zone.Top => Top,
            Zone.Floor => Floor,
            _ => Under,
        };

    public Soup Visible()
    {
        var soup = new Soup();
        float thicker = piece.Height == "ramp" ? .0012f : 0;
        double repeats = Math.Max(1, Math.Round(curve.PlanLength / lanePitch));
        foreach (LaneGroup group in curve.Groups)
        foreach (double[] rings in Stretches(Math.Max(2, piece.Sweep)))
            Sweep(soup, group, rings, (l, r) => TrackProfile.Make(group.Count, m_pitch, l, r, thicker), repeats, capped: true);
        float half = piece.Lanes * m_pitch / 2;
        foreach (double t in new[] { 0.0, 1.0 })
        foreach (int side in new[] { -1, 1 })
            AddClip(soup, t, side * (half + .0054f));
        if (piece.Height == "jump")
            AddJumpSupports(soup, half);
        if (piece.Gate)
            StartGate.AddLine(soup, piece.Lanes, half);
        FloorPrints.Add(soup, piece, m_pitch);
        return soup;
    }

    /// <summary>Floors and walls that machines and rays touch.</summary>
    public Soup Contact()
    {
        var soup = new Soup();
        foreach (LaneGroup group in curve.Groups)
        foreach (double[] rings in Stretches(piece.Sweep))
            Sweep(soup, group, rings, (l, r) => TrackProfile.Contact(group.Count, m_pitch, l, r), 1, capped: false);
        return soup;
    }

    /// <summary>Coarse solids around the piece, each of them convex, with which the course editor finds overlaps and bounds.</summary>
    public List<Soup> Simple()
    {
        float half = piece.Lanes * m_pitch / 2 + .009f;
        ProfilePoint[] box =
        [
            new(-half, -.0115f, 1, Zone.Wall),
            new(-half, .05f, 1, Zone.Wall),
            new(half, .05f, 1, Zone.Wall),
            new(half, -.0115f, 1, Zone.Wall),
        ];
        var whole = new LaneGroup(1, piece.Lanes, _ => (0, 0), _ => (1, 1));
        int parts = Math.Max(1, piece.Sweep / 4);
        return
        [
            .. Enumerable
                .Range(0, parts)
                .Select(part =>
                {
                    var soup = new Soup();
                    Sweep(soup, whole, [(double)part / parts, (part + 1.0) / parts], (_, _) => box, 1, capped: false);
                    return Levelled(soup);
                }),
        ];
    }

    /// <summary>A bank dips its inner skirt into the ground; the course's lowest point is still the ground.</summary>
    private Soup Levelled(Soup soup)
    {
        var level = new Soup();
        for (int i = 0; i < soup.TriangleCount; i++)
        {
            Corner At(int k) =>
                soup.Corners[3 * i + k] with
                {
                    Position = Vector3.Max(
                        soup.Corners[3 * i + k].Position,
                        new Vector3(float.MinValue, MathF.Min(-.0115f, (float)curve.End.Y - .0115f), float.MinValue)
                    ),
                };
            level.Triangle(At(0), At(1), At(2), Wall);
        }
        return level;
    }

    /// <summary>The ways t of the cross-sections; the jump has two stretches with a gap.</summary>
    private double[][] Stretches(int parts)
    {
        if (piece.Height == "ramp")
            return
            [
                [-Platform / curve.PlanLength, .. Steps(0, 1, parts)],
            ];
        if (piece.Height != "jump")
            return [Steps(0, 1, parts)];
        int up = (int)Math.Round(parts * TrackCurve.GapFrom);
        return [Steps(0, TrackCurve.GapFrom, up), Steps(TrackCurve.GapTo, 1, parts - up)];

        static double[] Steps(double from, double to, int count) =>
            [.. Enumerable.Range(0, count).Select(i => from + (to - from) * i / count), to];
    }

    /// <param name="repeats">How often the floor's pattern goes along the piece: a whole number.</param>
    /// <param name="capped">With closed ends. The gap of a jump always has them.</param>
    private void Sweep(
        Soup soup,
        LaneGroup group,
        double[] rings,
        Func<float, float, ProfilePoint[]> profileAt,
        double repeats,
        bool capped = false
    )
    {
        Corner[]? last = null;
        for (int r = 0; r < rings.Length; r++)
        {
            double t = rings[r];
            (double left, double right) = group.Edges(Math.Max(t, 0));
            ProfilePoint[] profile = profileAt((float)left, (float)right);
            Frame frame = curve.FrameOf(group, Math.Max(t, 0));
            Vector3 behind = Vector3.UnitZ * (float)(Math.Min(t, 0) * curve.PlanLength);
            float half = group.Count * m_pitch / 2;
            var ring = new Corner[profile.Length];
            for (int i = 0; i < ring.Length; i++)
            {
                ProfilePoint p = profile[i];
                // Place across the lane on which the point lies; points between two lanes belong to the strip before.
                float across = p.Lane > 0 ? (p.X + half) / m_pitch - (p.Lane - 1) : 1;
                float u = (piece.Pattern + .03f + .94f * Math.Clamp(across, 0, 1)) / FloorPattern.Columns;
                ring[i] = new Corner(frame.At(p.X, p.Y) + behind, new Vector2(u, (float)(t * repeats)), p.Ambient);
            }
            if (last != null)
            {
                // v counts from the nearer end: where it is 0, the shader draws the joint.
                var back = new Vector2(0, rings[r - 1] + t > 1.001 ? (float)repeats : 0);
                for (int i = 0; i < ring.Length; i++)
                {
                    int k = (i + 1) % ring.Length;
                    float column = profile[i].Zone == Zone.Under ? (FloorPattern.Under - piece.Pattern) / (float)FloorPattern.Columns : 0;
                    Corner At(Corner corner) => corner with { Uv = corner.Uv - back + new Vector2(column, 0) };
                    soup.Quad(At(last[i]), At(ring[i]), At(ring[k]), At(last[k]), PaintOf(profile[i].Zone));
                }
            }
            if ((r == 0 || r == rings.Length - 1) && (capped || piece.Height == "jump" && t is > 0 and < 1))
                Cap(soup, profile, ring, forward: r > 0);
            last = ring;
        }
    }

    /// <summary>Closes a cut face: one sees it beside a gap, behind the start slope and where a course ends.</summary>
    private static void Cap(Soup soup, ProfilePoint[] profile, Corner[] ring, bool forward)
    {
        Vector2[] flat = profile.Select(p => new Vector2(p.X, p.Y)).ToArray();
        bool turned = Polygon.Area(flat) < 0;
        if (turned)
            Array.Reverse(flat);
        foreach ((int a, int b, int c) in Polygon.Triangulate(flat))
        {
            Corner At(int i) => ring[turned ? ring.Length - 1 - i : i] with { Ambient = .9f, Uv = default };
            if (forward)
                soup.Triangle(At(a), At(b), At(c), Skirt);
            else
                soup.Triangle(At(a), At(c), At(b), Skirt);
        }
    }

    private void AddClip(Soup soup, double t, float x)
    {
        Frame frame = curve.FrameOf(new LaneGroup(1, piece.Lanes, _ => (0, 0), _ => (1, 1)), t);
        Soup clip = new Soup().Box(new Vector3(x, .018f, t == 0 ? .0066f : -.0066f), new Vector3(.007f, .015f, .0125f), .0015f, Clip);
        soup.Add(clip, Place(frame));
    }

    /// <summary>Posts and rails that hold the two halves of the jump together.</summary>
    private void AddJumpSupports(Soup soup, float half)
    {
        double from = TrackCurve.GapFrom * piece.Length,
            to = TrackCurve.GapTo * piece.Length;
        foreach (float side in new[] { -1f, 1f })
        {
            float x = side * (half - .012f);
            soup.Box(new Vector3(x, -.0065f, (float)(from + to) / 2), new Vector3(.014f, .009f, (float)(to - from) + .10f), .0015f, Skirt);
            foreach ((float z, float top) in new[] { ((float)from - .010f, .045f), ((float)to + .010f, .034f) })
                soup.Box(new Vector3(x, (top - .0108f) / 2, z), new Vector3(.016f, top + .0108f, .016f), .002f, Clip);
        }
    }

    private static Matrix4x4 Place(Frame f) =>
        new(
            f.Right.X,
            f.Right.Y,
            f.Right.Z,
            0,
            f.Up.X,
            f.Up.Y,
            f.Up.Z,
            0,
            f.Forward.X,
            f.Forward.Y,
            f.Forward.Z,
            0,
            f.Position.X,
            f.Position.Y,
            f.Position.Z,
            1
        );
}
