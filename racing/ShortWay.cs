using Tavrin.Protocol.Machines;

namespace Tavrin.Racing;

/// <summary>Pieces that a machine with a Whirl Drum can fly over in a straight line, on the inside of a bend.</summary>
/// <param name="Pieces">How many.</param>
/// <param name="Line">The straight line in metres.</param>
public readonly record struct ShortWay(int Pieces, double Line)
{
    /// <summary>The part that does it, and the number of its move in a race record.</summary>
    public const int Drum = 18100400,
        Move = 1;

    public const double LeastSpeed = 4.5,
        MostDamage = 500;

    private const double LongestLine = 2.2,
        LeastGain = 0.25,
        LeastTurn = 89.9,
        MostTurn = 180.1;

    /// <summary>
    /// The shortest such way that begins at a piece. The piece before and the one behind belong to it: there the machine gathers
    /// itself and comes down.
    /// </summary>
    public static ShortWay? From(Track track, int first, int lane)
    {
        if (first < 1 || !IsPlain(track.Pieces[first - 1]))
            return null;
        double x = 0,
            z = 0,
            heading = 0,
            length = 0,
            offset = 0;
        for (int i = first; i + 1 < track.Pieces.Length && IsPlain(track.Pieces[i]) && IsPlain(track.Pieces[i + 1]); i++)
        {
            TrackPiece piece = track.Pieces[i];
            double ahead = piece.Length,
                right = 0,
                turn = piece.Turn * Math.PI / 180;
            if (turn != 0)
            {
                ahead = piece.Radius * Math.Sin(Math.Abs(turn));
                right = piece.Radius * (1 - Math.Cos(turn)) * Math.Sign(turn);
                // A lane on the inside is shorter: that tells how far it lies from the middle.
                offset = (piece.Radius - piece.LaneLength[lane - 1] / Math.Abs(turn)) * Math.Sign(turn);
            }
            x += right * Math.Cos(heading) + ahead * Math.Sin(heading);
            z += ahead * Math.Cos(heading) - right * Math.Sin(heading);
            heading += turn;
            length += piece.LaneLength[lane - 1];
            double turned = Math.Abs(heading) * 180 / Math.PI;
            if (turned > MostTurn)
                return null;
            if (turned < LeastTurn)
                continue;
            double line = Math.Sqrt(Math.Pow(x + offset * (Math.Cos(heading) - 1), 2) + Math.Pow(z - offset * Math.Sin(heading), 2));
            if (line > LongestLine)
                return null;
            if (length - line >= LeastGain)
                return new ShortWay(i - first + 1, line);
        }
        return null;
    }

    private static bool IsPlain(TrackPiece piece) =>
        piece.Change == LCType.None && piece.Profile.Length == 1 && piece.Rise == 0 && piece.Pads == PadTouch.None;
}
