using System.Numerics;

namespace Tavrin.Content.Models;

/// <summary>Places and turns at equal distances along a lane, played in exactly one second.</summary>
public sealed record LaneMotion(Vector3[] Places, Quaternion[] Turns)
{
    /// <summary>How the machine runs over the piece on a lane, counted from the left at its start.</summary>
    public static LaneMotion Run(TrackPiece piece, TrackCurve curve, int lane, bool mirrored)
    {
        int from = mirrored ? piece.Lanes + 1 - lane : lane;
        bool straight = !piece.IsArc && piece is { Height: "", Sway: 0, Side: 0, Change: "" };
        int keys = straight ? 1 : Math.Max(24, (int)Math.Ceiling(curve.LaneLength(from) / .03));
        double[] steps = curve.EvenSteps(from, keys);
        return Make(steps, t => (curve.LaneFrame(from, t).Position, Turn(piece, curve, from, t)), mirrored);
    }

    /// <summary>The same up to the middle, then over the nearer wall.</summary>
    public static LaneMotion Leave(TrackPiece piece, TrackCurve curve, int lane, bool mirrored)
    {
        int from = mirrored ? piece.Lanes + 1 - lane : lane;
        float half = piece.Lanes * .0575f;
        // From the middle lane a curve throws outwards, which is to the left on these right-hand pieces.
        int side = from * 2 > piece.Lanes + 1 ? 1 : -1;
        if (piece.IsArc)
            side = -1;
        double[] steps = curve.EvenSteps(from, 40);
        return Make(
            steps,
            t =>
            {
                Frame frame = curve.LaneFrame(from, t);
                Quaternion turn = Turn(piece, curve, from, t);
                if (t <= .5)
                    return (frame.Position, turn);
                float out1 = (float)((t - .5) * 2);
                float lane0 = (from - (piece.Lanes + 1) / 2f) * .115f;
                float reach = MathF.Abs(side * half - lane0) + .10f;
                // Highest above the wall, then down outside.
                float over = MathF.Max(.3f, (reach - .10f) / reach);
                float up = .060f * 4 * out1 / (2 * over) * (1 - MathF.Min(1, out1 / (2 * over)));
                var yaw = Quaternion.CreateFromAxisAngle(frame.Up, side * .45f * out1);
                return (frame.Position + frame.Right * (side * reach * out1) + frame.Up * up, Quaternion.Normalize(yaw * turn));
            },
            mirrored
        );
    }

    private static Quaternion Turn(TrackPiece piece, TrackCurve curve, int lane, double t)
    {
        if (piece.Height != "jump" || t <= TrackCurve.GapFrom || t >= TrackCurve.GapTo)
            return curve.LaneFrame(lane, t).Rotation;
        // In the gap the nose comes down slowly from the ramp's angle.
        float share = (float)TrackCurve.Ease((t - TrackCurve.GapFrom) / (TrackCurve.GapTo - TrackCurve.GapFrom));
        return Quaternion.Slerp(
            curve.LaneFrame(lane, TrackCurve.GapFrom).Rotation,
            curve.LaneFrame(lane, TrackCurve.GapTo).Rotation,
            share
        );
    }

    private static LaneMotion Make(double[] steps, Func<double, (Vector3 Place, Quaternion Turn)> at, bool mirrored)
    {
        var places = new Vector3[steps.Length];
        var turns = new Quaternion[steps.Length];
        for (int i = 0; i < steps.Length; i++)
        {
            (Vector3 place, Quaternion turn) = at(steps[i]);
            if (mirrored)
            {
                place.X = -place.X;
                turn = new Quaternion(turn.X, -turn.Y, -turn.Z, turn.W);
            }
            // Neighbouring turns in the same half, so that blending takes the short way.
            if (i > 0 && Quaternion.Dot(turn, turns[i - 1]) < 0)
                turn = -turn;
            (places[i], turns[i]) = (place, turn);
        }
        return new LaneMotion(places, turns);
    }
}
