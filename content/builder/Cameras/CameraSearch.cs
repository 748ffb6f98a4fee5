using System.Numerics;
using Tavrin.Content.Models;
using Tavrin.Protocol.Records;

namespace Tavrin.Content.Cameras;

/// <summary>Parts a course into stretches, each with a place near the track that sees all of it. Rays tell what track and things hide.</summary>
internal sealed class CameraSearch
{
    /// <summary>Metres: of a stretch, from the lens to a machine, from the track's edge to the lens, and above the ground.</summary>
    private const float ShortestStretch = 6,
        LongestStretch = 12,
        Nearest = 0.7f,
        Farthest = 5;
    private static readonly float[] s_aside = [-0.17f, 0.15f, 0.4f, 0.8f, 1.3f],
        s_heights = [0.35f, 0.5f, 0.7f, 0.95f, 1.3f];

    /// <summary>A machine's roof above its lane, and its flank beside the middle of it.</summary>
    private const float Roof = 0.038f,
        Flank = 0.018f,
        HalfWidth = 0.04f,
        Tolerance = 0.01f;

    /// <summary>What a hidden machine costs beside one that is seen, a hidden flank, a cut, a lens that has to turn fast, and one that looks
    /// down.</summary>
    private const float Hidden = 12,
        Covered = 1.8f,
        Cut = 1.5f,
        Turn = 0.6f,
        Steepest = 0.4f,
        Steep = 1.2f;
    private static readonly double[] s_samples = [0.1, 0.37, 0.63, 0.9];

    private readonly record struct Sample(Vector3 Place, Vector3 Way, float Length);

    private readonly TriangleTree m_solid;
    private readonly Sample[][] m_pieces;
    private readonly float[] m_starts;
    private readonly List<Vector3> m_places = [];

    /// <param name="things">Around the course's middle.</param>
    /// <param name="props">At single pieces.</param>
    public CameraSearch(CourseLayout course, ModelNode things, IEnumerable<(ModelNode Node, Matrix4x4 Place)> props)
    {
        (Vector3 min, Vector3 max) = course.Bounds();
        var centre = new Vector3((min.X + max.X) / 2, 0, (min.Z + max.Z) / 2);
        float pitch = (float)course.LanePitch;
        List<Vector3> corners = [];
        foreach (LaidPiece laid in course.Pieces)
        foreach (Corner corner in new TrackMesher(laid.Piece, laid.Curve, pitch).Contact().Corners)
            corners.Add(Vector3.Transform(corner.Position, laid.Place) - centre);
        foreach (ModelNode node in things.All())
        foreach (int index in node.Mesh?.Indices ?? [])
            corners.Add(Vector3.Transform(node.Mesh!.Vertices[index].Position, node.World));
        foreach ((ModelNode node, Matrix4x4 at) in props)
        foreach (int index in node.Mesh?.Indices ?? [])
            corners.Add(Vector3.Transform(node.Mesh!.Vertices[index].Position, node.World * at) - centre);
        m_solid = new TriangleTree(corners);

        m_pieces = [.. course.Pieces.Select(laid => SamplesOf(laid, centre))];
        m_starts = new float[m_pieces.Length + 1];
        for (int i = 0; i < m_pieces.Length; i++)
            m_starts[i + 1] = m_starts[i] + (float)course.Pieces[i].Curve.PlanLength;
        foreach (LaidPiece laid in course.Pieces)
        {
            Frame frame = laid.Curve.LaneFrame((laid.Piece.Lanes + 1) / 2, 0.5);
            Vector3 middle = Vector3.Transform(frame.Position, laid.Place) - centre,
                right = Vector3.Normalize(Vector3.TransformNormal(frame.Right, laid.Place) with { Y = 0 });
            foreach (float away in s_aside)
            foreach (int side in (int[])[-1, 1])
            foreach (float height in s_heights)
                m_places.Add(middle with { Y = min.Y + height } + right * (side * (laid.Piece.Lanes * pitch / 2 + away)));
        }
    }

    private static Sample[] SamplesOf(LaidPiece laid, Vector3 centre) =>
        [
            .. from lane in Enumerable.Range(1, laid.Piece.Lanes)
            from t in s_samples
            let frame = laid.Curve.LaneFrame(lane, t)
            select new Sample(
                Vector3.Transform(frame.Position, laid.Place) - centre,
                Vector3.Normalize(Vector3.TransformNormal(frame.Forward, laid.Place)),
                (float)laid.Curve.PlanLength / (laid.Piece.Lanes * s_samples.Length)
            ),
        ];

    public List<CourseCamera> Find()
    {
        int count = m_pieces.Length;
        float[][] worth = new float[m_places.Count][]; // of all pieces before one
        Parallel.For(0, m_places.Count, place =>
        {
            worth[place] = new float[count + 1];
            for (int i = 0; i < count; i++)
                worth[place][i + 1] = worth[place][i] + m_pieces[i].Sum(sample => WorthOf(m_places[place], sample));
        });
        // The best way to part the pieces before each one, and the place that films its last stretch.
        (float Worth, int From, int Place)[] best = new (float, int, int)[count + 1];
        for (int to = 1; to <= count; to++)
        {
            best[to].Worth = float.MinValue;
            for (int from = 0; from < to; from++)
            {
                float length = m_starts[to] - m_starts[from];
                if (
                    best[from].Worth == float.MinValue
                    || length > LongestStretch
                    || length < ShortestStretch && m_starts[count] > LongestStretch
                )
                    continue;
                for (int place = 0; place < m_places.Count; place++)
                {
                    float sum = best[from].Worth + worth[place][to] - worth[place][from] - Cut;
                    if (sum > best[to].Worth)
                        best[to] = (sum, from, place);
                }
            }
        }
        List<CourseCamera> cameras = [];
        for (int to = count; to > 0; to = best[to].From)
        {
            Vector3 place = m_places[best[to].Place];
            cameras.Add(
                new CourseCamera { xyz = [ToRecord(place.X), ToRecord(place.Y), ToRecord(place.Z)], influence = [best[to].From, to - 1] }
            );
        }
        cameras.Reverse();
        return cameras;

        static int ToRecord(float metres) => (int)MathF.Round(metres * 100);
    }

    /// <summary>In metres: whole for a machine that is well seen as it comes.</summary>
    private float WorthOf(Vector3 eye, Sample sample)
    {
        Vector3 way = eye - sample.Place;
        float away = way.Length();
        if (away is < Nearest or > Farthest || !Sees(eye, sample.Place + new Vector3(0, Roof, 0)))
            return -Hidden * sample.Length;
        float comes = Vector3.Dot(way, sample.Way) / away;
        Vector3 aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, sample.Way)),
            flank = aside * (Vector3.Dot(aside, way) > 0 ? HalfWidth : -HalfWidth) + new Vector3(0, Flank, 0);
        float worth =
            0.3f
            + 0.5f * Math.Abs(comes) // so that others are seen before the machine and behind it
            + 0.2f * comes
            - Steep * Math.Max(0, way.Y / away - Steepest)
            - Turn * MathF.Sqrt(1 - comes * comes) / away
            - (Sees(eye, sample.Place + flank) ? 0 : Covered);
        return worth * sample.Length;
    }

    private bool Sees(Vector3 eye, Vector3 place)
    {
        Vector3 way = place - eye;
        float away = way.Length() - Tolerance;
        return m_solid.Cast(eye, Vector3.Normalize(way), away) >= away;
    }
}
