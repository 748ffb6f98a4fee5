using System.Numerics;
using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>One entry of a course: a piece and the direction it is laid in.</summary>
public readonly record struct LaidPiece(int ItemId, int Direction);

/// <summary>A course as machines run over it: its single pieces in running order and the ground they make together.</summary>
public sealed class Track
{
    /// <summary>More pieces than any player's course holds; a longer one would only cost time.</summary>
    public const int MaxPieces = 400;

    private readonly double[] m_starts;
    private readonly double[] m_edges;
    private readonly double[] m_heights;
    private readonly double[] m_slopes;
    private readonly (double X, double Z, double Heading)[] m_poses;

    private Track(TrackPiece[] pieces, TrackPiece startSlope)
    {
        Pieces = pieces;
        StartSlope = startSlope;
        Lanes = startSlope.Lanes;
        m_starts = new double[pieces.Length];
        List<double> edges = [],
            heights = [],
            slopes = [];
        double at = 0,
            height = 0;
        for (int i = 0; i < pieces.Length; i++)
        {
            m_starts[i] = at;
            double ground = height;
            foreach (ProfileSegment segment in pieces[i].Profile)
            {
                edges.Add(at + segment.Start);
                heights.Add(ground);
                slopes.Add(segment.Slope);
                ground += segment.Slope * (segment.End - segment.Start);
            }
            at += pieces[i].Length;
            height += pieces[i].Rise;
        }
        LapLength = at;
        LapRise = height;
        m_edges = [.. edges];
        m_heights = [.. heights];
        m_slopes = [.. slopes];
        m_poses = new (double, double, double)[pieces.Length];
        for (int i = 1; i < pieces.Length; i++)
            m_poses[i] = Move(m_poses[i - 1], pieces[i - 1], pieces[i - 1].Length);
        IsClosed = Closes();
    }

    public TrackPiece[] Pieces { get; }
    public TrackPiece StartSlope { get; }
    public int Lanes { get; }
    public double LapLength { get; }
    public double LapRise { get; }
    public bool IsClosed { get; }
    public bool HasJump => Pieces.Any(piece => piece.IsJump);

    /// <summary>The piece's beginning on the first lap.</summary>
    public double StartOf(int piece) => m_starts[piece];

    /// <summary>A closed course is run once on every lane; behind an open one there is no track for a second lap.</summary>
    public int UsualLaps => IsClosed ? Lanes : 1;

    public static Track? TryLay(RaceCatalogue catalogue, Course course, out string problem) =>
        TryLay(catalogue, [.. course.sectionList.Select(static section => new LaidPiece(section.itemId, section.direction))], out problem);

    /// <summary>Lays out the pieces, groups taken apart; answers what is wrong with the list when it can't be raced.</summary>
    public static Track? TryLay(RaceCatalogue catalogue, IReadOnlyList<LaidPiece> sections, out string problem)
    {
        problem = "";
        if (sections.Count > MaxPieces)
        {
            problem = "the course is too long";
            return null;
        }
        var pieces = new List<TrackPiece>();
        foreach (LaidPiece section in catalogue.Expand(sections))
        {
            if (catalogue.Piece(section) is not { } piece)
            {
                problem = $"no track piece {section.ItemId}, direction {section.Direction}";
                return null;
            }
            if (pieces.Count > 0 && piece.Lanes != pieces[0].Lanes)
            {
                problem = "pieces for 3 and for 5 lanes are mixed";
                return null;
            }
            pieces.Add(piece);
        }
        if (pieces.Count == 0)
        {
            problem = "the course has no pieces";
            return null;
        }
        if (pieces.Count > MaxPieces)
        {
            problem = "the course is too long";
            return null;
        }
        return new Track([.. pieces], catalogue.StartSlope(pieces[0].Lanes));
    }

    /// <summary>Height of the ground at a distance from the start line, and its slope to the right of it. Behind the end of an open course
    /// the ground is flat.</summary>
    public double HeightAt(double distance, out double slope)
    {
        double lap = IsClosed ? Math.Floor(distance / LapLength) : 0;
        double x = distance - lap * LapLength;
        if (x >= LapLength)
        {
            slope = 0;
            return LapRise;
        }
        int low = 0;
        for (int high = m_edges.Length; high - low > 1; )
        {
            int middle = (low + high) / 2;
            if (m_edges[middle] <= x)
                low = middle;
            else
                high = middle;
        }
        slope = m_slopes[low];
        return lap * LapRise + m_heights[low] + slope * (x - m_edges[low]);
    }

    /// <summary>Where the middle of the track lies, seen from above: from the start line to the right and ahead.</summary>
    public (double X, double Z) PlaceAt(int piece, double along)
    {
        (double x, double z, double _) = Move(m_poses[piece], Pieces[piece], along);
        return (x, z);
    }

    private static (double X, double Z, double Heading) Move((double X, double Z, double Heading) from, TrackPiece piece, double along)
    {
        double share = along / piece.Length,
            ahead = along,
            right = piece.Side * share,
            turn = piece.Turn * share * Math.PI / 180;
        if (turn != 0)
        {
            ahead = piece.Radius * Math.Sin(Math.Abs(turn));
            right = piece.Radius * (1 - Math.Cos(turn)) * Math.Sign(turn);
        }
        (double sin, double cos) = Math.SinCos(from.Heading);
        return (from.X + right * cos + ahead * sin, from.Z + ahead * cos - right * sin, from.Heading + turn);
    }

    private bool Closes()
    {
        (double x, double z, double heading) = Move(m_poses[^1], Pieces[^1], Pieces[^1].Length);
        Vector3 gap = -new Vector3((float)x, (float)LapRise, (float)z);
        return Pieces.Length > 1
            && Math.Cos(heading) > 0.9999
            && CourseClosure.IsInReach(gap, Lanes)
            && CourseClosure.isAdjustableCourse(gap, Enumerable.Range(1, Pieces.Length - 2).Where(i => Pieces[i].IsStraight).Select(Way));

        Vector3 Way(int piece) =>
            new Vector3((float)Math.Sin(m_poses[piece].Heading), 0, (float)Math.Cos(m_poses[piece].Heading)) * (float)Pieces[piece].Length;
    }
}
