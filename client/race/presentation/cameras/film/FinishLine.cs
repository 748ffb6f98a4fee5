using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>The shot of the own machine's goal: low beyond the line, all lanes come towards it, in slow motion.</summary>
internal sealed class FinishLine
{
    /// <summary>Metres: from the goal to the painted line, and from there to the eye, to the last picture and to the first one at
    /// most.</summary>
    private const float PaintedLine = 0.45f,
        EyeBeyond = 1.05f,
        Leaves = 0.62f,
        Comes = 2.4f,
        Step = 0.1f,
        Better = 0.15f,
        Stays = 0.5f,
        TurningRoom = 0.6f;

    /// <summary>Metres: farther than any shot goes, so that none is cut to a length that the line doesn't leave it.</summary>
    private const float KnownFrom = 24;

    /// <summary>Seconds between two machines, and what time slows down to.</summary>
    private const float Close = 0.25f,
        SlowClose = 0.25f,
        Slow = 0.4f,
        Least = 1.5f,
        Pace = 5;
    private const float LaneWidth = 0.115f;

    /// <summary>The higher ones only help over the walls of other lanes.</summary>
    private static readonly float[] s_heights = [0.15f, 0.21f, 0.27f, 0.36f, 0.48f];
    private const int LowOnes = 3;

    private readonly RailController m_rail;

    /// <summary>Metres before the line at which the machine comes into sight.</summary>
    private readonly float m_from;
    private readonly (int Height, int Side) m_place;

    public RailController Rail => m_rail;
    public Shot? Shot { get; }

    /// <summary>Looks for the place that sees the machine longest: over the middle or an edge of the track. One that sees no wheel at the
    /// goal counts half.</summary>
    private FinishLine(RailController rail, FinishLine? before)
    {
        m_rail = rail;
        int lanes = rail.Path.LaneCount;
        float line = rail.GoalDistance + PaintedLine,
            middle = ((lanes + 1) / 2f - rail.Path.LaneAt(line)) * LaneWidth,
            edge = lanes * LaneWidth / 2,
            best = 0;
        bool has_wheels = false;
        for (int height = 0; height < s_heights.Length && (height < LowOnes || !has_wheels); height++)
        for (int side = 0; side < 3; side++)
        {
            var place = new Vector3(middle + edge * (side == 2 ? -1 : side), s_heights[height], EyeBeyond);
            Shot shot = new("line", place, place, 52, 4)
            {
                Height = 0.3f,
                Stand = line,
                Shown = lanes == 5 ? 0.56f : 0.42f,
            };
            Vector3 eye = shot.EyeAt(rail.Path, line, 0);
            float seen = -0.4f;
            while (seen < Comes && Sight.Sees(eye, rail.Path, line - seen))
                seen += Step;
            bool sees_wheels = Sight.SeesWheel(eye, rail.Path, rail.GoalDistance) && Sight.SeesWheel(eye, rail.Path, line);
            float worth = (sees_wheels ? seen : seen / 2) + (before?.m_place == (height, side) ? Stays : 0);
            if (worth > best + Better)
            {
                Shot = shot;
                m_from = seen - Step;
                m_place = (height, side);
                best = worth;
                has_wheels = sees_wheels;
            }
        }
    }

    /// <summary>Of who is near enough for it to matter.</summary>
    /// <param name="before">Its eye would rather stay.</param>
    public static FinishLine? Of(RailController? rail, FinishLine? before = null) =>
        rail is { EndsOffCourse: false } && MetresTo(rail) < KnownFrom ? new FinishLine(rail, before) : null;

    public static float MetresTo(RailController rail) => rail.GoalDistance + PaintedLine - rail.DrawnDistance;

    public bool HasCome => Shot is not null && MetresTo(m_rail) < m_from;

    /// <summary>Most of its way to the line can still be seen.</summary>
    public bool IsComing => HasCome && MetresTo(m_rail) > m_from * 0.6f;
    public bool HasPassed => MetresTo(m_rail) < -Leaves;

    /// <summary>This one is over the line, and the next one comes to its goal before this one has left the picture.</summary>
    public bool IsCloselyFollowed(RailController? next) =>
        next is not null && MetresTo(m_rail) < 0 && next.SecondsLeft * Pace < MetresTo(m_rail) + Leaves + TurningRoom;

    public bool HasPlaceOf(FinishLine other) => m_place == other.m_place;

    /// <summary>Seconds to the cut, so long as the race has its own pace.</summary>
    public static float SecondsTo(FinishLine? line, RailController rail) =>
        rail.EndsOffCourse ? float.MaxValue : rail.SecondsLeft - Math.Max(0, (line?.m_from ?? 0) - PaintedLine) / Pace;

    /// <summary>Slower when it is close, and when the shot would be over at once. Others are slowed down only for that.</summary>
    public void SlowDown(RaceManager manager, bool is_watched)
    {
        float takes = (MetresTo(m_rail) + Leaves) / Math.Max(1, (m_rail.DistanceIn(0.2f) - m_rail.DistanceIn(0)) * 5);
        RaceUtility.SetRaceTimeScale(
            is_watched
                ? Math.Min(Rivals.IsPhotoFinish(manager, m_rail, Close) ? SlowClose : Slow, takes / Least)
                : Math.Clamp(takes / Least, SlowClose, 1)
        );
    }
}
