using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>The short course of the draws' film, and where a machine is on it.</summary>
internal sealed class FilmCourse
{
    private const int Start = 30110199,
        Long = 30110100,
        Bank = 30120400,
        Jump = 30130300;

    /// <summary>A long run, a banked curve, the jump, another curve, and the way home.</summary>
    private static readonly int[] Sections =
    [
        Start,
        .. Enumerable.Repeat(Long, 8),
        Bank,
        Long,
        Long,
        Jump,
        Long,
        Long,
        Bank,
        .. Enumerable.Repeat(Long, 9),
    ];

    private readonly List<(float From, float Length, LaneMotion[] Lanes, Matrix4x4 Place, Quaternion Turn)> m_pieces = [];
    private readonly CourseLayout m_layout;
    private readonly double m_pitch;

    public FilmCourse(TrackTable table)
    {
        m_pitch = table.LanePitch;
        m_layout = new CourseLayout(table, Sections.Select(s => (s, 0)));
        (Vector3 min, Vector3 max) = m_layout.Bounds();
        Centre = new Vector3((min.X + max.X) / 2, min.Y, (min.Z + max.Z) / 2);
        float at = 0;
        foreach (LaidPiece laid in m_layout.Pieces)
        {
            float length = (float)laid.Curve.LaneLength(2);
            m_pieces.Add(
                (
                    at,
                    length,
                    [.. Enumerable.Range(1, 3).Select(lane => LaneMotion.Run(laid.Piece, laid.Curve, lane, mirrored: false))],
                    laid.Place * Matrix4x4.CreateTranslation(-Centre),
                    Quaternion.CreateFromAxisAngle(Vector3.UnitY, (float)laid.Yaw)
                )
            );
            at += length;
        }
        Length = at;
    }

    private Vector3 Centre { get; }

    /// <summary>Along the middle lane, on which all ways are measured.</summary>
    public float Length { get; }

    /// <summary>Where the n-th curve or the jump begins and ends.</summary>
    public (float From, float To) Mark(int piece) => (m_pieces[piece].From, m_pieces[piece].From + m_pieces[piece].Length);

    /// <summary>On a lane's floor. Behind the end it goes straight on.</summary>
    public (Vector3 Place, Quaternion Turn) At(int lane, float way)
    {
        int index = Math.Max(0, m_pieces.FindLastIndex(p => p.From <= way));
        (float from, float length, LaneMotion[]? lanes, Matrix4x4 place, Quaternion turn) = m_pieces[index];
        LaneMotion motion = lanes[lane - 1];
        float at = (way - from) / length,
            key = Math.Clamp(at, 0, 1) * (motion.Places.Length - 1);
        int i = Math.Min((int)key, motion.Places.Length - 2);
        var local = Vector3.Lerp(motion.Places[i], motion.Places[i + 1], key - i);
        var rotation = Quaternion.Slerp(motion.Turns[i], motion.Turns[i + 1], key - i);
        var heading = Quaternion.Concatenate(rotation, turn);
        var world = Vector3.Transform(local, place);
        float beyond =
            at > 1 ? (at - 1) * length
            : at < 0 ? at * length
            : 0;
        return (world + Vector3.Transform(Vector3.UnitZ, heading) * beyond, heading);
    }

    /// <summary>A point beside a lane: to the right, above and ahead.</summary>
    public Vector3 Beside(int lane, float way, float right, float up, float ahead = 0)
    {
        (Vector3 place, Quaternion turn) = At(lane, way + ahead);
        return place + Vector3.Transform(new Vector3(right, up, 0), turn);
    }

    public Soup Track()
    {
        var soup = new Soup();
        foreach (LaidPiece laid in m_layout.Pieces)
            soup.Add(new TrackMesher(laid.Piece, laid.Curve, m_pitch).Visible(), laid.Place * Matrix4x4.CreateTranslation(-Centre));
        return soup;
    }
}
