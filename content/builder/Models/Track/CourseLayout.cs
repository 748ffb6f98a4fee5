using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>One piece in its place on a course: where it starts and its heading in radians to the right.</summary>
public sealed record LaidPiece(TrackPiece Piece, TrackCurve Curve, bool Mirrored, double X, double Y, double Z, double Yaw)
{
    public Matrix4x4 Place =>
        (Mirrored ? Matrix4x4.CreateScale(-1, 1, 1) : Matrix4x4.Identity)
        * Matrix4x4.CreateRotationY((float)Yaw)
        * Matrix4x4.CreateTranslation((float)X, (float)Y, (float)Z);
}

/// <summary>Pieces chained end to start, and the two questions about them: does the ring close, do pieces meet?</summary>
public sealed class CourseLayout
{
    private readonly record struct Spot(int Piece, float Y);

    public double LanePitch { get; }
    public IReadOnlyList<LaidPiece> Pieces { get; }

    /// <summary>How far the end lies from the start: metres, and degrees of heading.</summary>
    public double GapMetres { get; }
    public double GapDegrees { get; }

    public CourseLayout(TrackTable table, IEnumerable<(int ItemId, int Direction)> sections)
    {
        LanePitch = table.LanePitch;
        var laid = new List<LaidPiece>();
        double x = 0,
            y = 0,
            z = 0,
            yaw = 0;
        foreach ((int itemId, int direction) in sections.SelectMany(s => Expand(table, s)))
        {
            TrackPiece piece = table.ByItem(itemId);
            var curve = new TrackCurve(piece, table.LanePitch);
            bool mirrored = direction == 1;
            laid.Add(new LaidPiece(piece, curve, mirrored, x, y, z, yaw));
            (double ex, double ey, double ez, double turn) = curve.End;
            if (mirrored)
            {
                ex = -ex;
                turn = -turn;
            }
            (double sin, double cos) = Math.SinCos(yaw);
            x += ex * cos + ez * sin;
            z += ez * cos - ex * sin;
            y += ey;
            yaw += turn;
        }
        Pieces = laid;
        GapMetres = Math.Sqrt(x * x + y * y + z * z);
        GapDegrees = Math.Abs(Math.IEEERemainder(yaw * 180 / Math.PI, 360));
    }

    private static IEnumerable<(int, int)> Expand(TrackTable table, (int ItemId, int Direction) section) =>
        table.Groups.FirstOrDefault(g => g.Id == section.ItemId) is { } group
            ? (section.Direction == 1 ? group.Mirrored : group.Members).Select(m => (m[0], m[1]))
            : [section];

    /// <summary>
    /// The first two pieces that come nearer than the clearance above one another, or nothing. Neighbours on
    /// the course are left out.
    /// </summary>
    public (int A, int B)? FindCrossing(double clearance)
    {
        const double cell = .03;
        var spots = new Dictionary<(int, int), List<Spot>>();
        for (int i = 0; i < Pieces.Count; i++)
        {
            LaidPiece laid = Pieces[i];
            var group = new LaneGroup(1, laid.Piece.Lanes, _ => (0, 0), _ => (1, 1));
            Matrix4x4 place = laid.Place;
            int steps = (int)Math.Ceiling(laid.Curve.PlanLength / (cell * .6));
            double half = laid.Piece.Lanes * .0575 + .009;
            for (int s = 1; s < steps; s++)
            {
                Frame frame = laid.Curve.FrameOf(group, (double)s / steps);
                for (double across = -half; across <= half; across += cell * .6)
                {
                    var p = Vector3.Transform(frame.At((float)across, 0), place);
                    var key = ((int)Math.Floor(p.X / cell), (int)Math.Floor(p.Z / cell));
                    if (!spots.TryGetValue(key, out List<Spot>? here))
                        spots[key] = here = [];
                    foreach ((int other, float height) in here)
                    {
                        int apart = Math.Min(i - other, Pieces.Count - (i - other));
                        if (apart > 1 && Math.Abs(p.Y - height) < clearance)
                            return (other, i);
                    }
                    if (!here.Contains(new Spot(i, p.Y)))
                        here.Add(new Spot(i, p.Y));
                }
            }
        }
        return null;
    }

    /// <summary>Box around the simple solids of all pieces, on which the game centres the course.</summary>
    public (Vector3 Min, Vector3 Max) Bounds()
    {
        Vector3 min = new(float.MaxValue),
            max = new(float.MinValue);
        foreach (LaidPiece laid in Pieces)
        foreach (Corner corner in new TrackMesher(laid.Piece, laid.Curve, LanePitch).Simple().SelectMany(solid => solid.Corners))
        {
            var p = Vector3.Transform(corner.Position, laid.Place);
            min = Vector3.Min(min, p);
            max = Vector3.Max(max, p);
        }
        return (min, max);
    }
}
