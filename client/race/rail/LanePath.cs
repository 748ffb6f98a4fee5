using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>The way of one machine through a whole race, by metres from its place on the grid. Cameras find their places along
/// it.</summary>
public sealed class LanePath
{
    private const int PiecesAfterGoal = 8,
        Samples = 12;
    private const float CeilingStep = 0.08f,
        HighestCeiling = 0.4f,
        OverFloor = 0.03f;

    /// <summary>Motions run at an even speed, so a share of the length is a share of the time.</summary>
    private readonly record struct Stretch(Transform Node, AnimationClip Motion, float Length, int Lane);

    private readonly List<Stretch> m_stretches = [];
    private readonly List<float> m_starts = [];
    private readonly int m_first_record;
    private readonly float[] m_ceilings;

    public int LaneCount { get; }

    public LanePath(Course course, int start_lane, int records)
    {
        var plain = new SectionRecord();
        float length = 0;
        int lane = start_lane,
            count = course.GetSectionCount();
        LaneCount = course.GetSection(0)?.LaneCount ?? 3;
        if (course.GetStartSlopeSection() is { } slope)
            Add(slope.GetForRailPointNode(), slope.GetAnimationClip(lane, plain, is_grounding: true));
        m_first_record = m_stretches.Count;
        for (int i = 0; count > 0 && i < records + PiecesAfterGoal; i++)
        {
            Section section = course.GetSection(i % count)!;
            Add(section.GetForRailPointNode(), section.GetAnimationClip(lane, plain, is_grounding: true));
            lane = section.GetNextLaneNo(lane);
        }
        m_ceilings = new float[(int)(length / CeilingStep) + 1];
        Array.Fill(m_ceilings, float.NaN);

        void Add(Transform node, AnimationClip? motion)
        {
            if (motion is null)
                return;
            float own = 0.001f;
            Vector3 before = RailMotion.SampleBelow(node, motion, 0).position;
            for (int i = 1; i <= Samples; i++)
                own += Vector3.Distance(before, before = RailMotion.SampleBelow(node, motion, i / (double)Samples).position);
            m_starts.Add(length);
            m_stretches.Add(new Stretch(node, motion, own, lane));
            length += own;
        }
    }

    /// <param name="record_index">-1: the start slope.</param>
    public float DistanceOf(int record_index, float share)
    {
        if (m_stretches.Count == 0)
            return 0;
        int at = Math.Clamp(record_index + m_first_record, 0, m_stretches.Count - 1);
        return m_starts[at] + m_stretches[at].Length * Math.Clamp(share, 0, 1);
    }

    public float LengthOf(int record_index) => Math.Max(0.001f, DistanceOf(record_index, 1) - DistanceOf(record_index, 0));

    /// <summary>The middle of the lane. Before the start and after the end it goes on straight.</summary>
    public Vector3 PointAt(float distance)
    {
        if (m_stretches.Count == 0)
            return Vector3.Zero;
        int at = IndexAt(distance);
        if (m_stretches[at].Node == null)
            at = m_first_record; // the start slope has been cleared away
        Stretch stretch = m_stretches[at];
        float along = distance - m_starts[at],
            within = Math.Clamp(along, 0, stretch.Length);
        (Vector3 place, Quaternion turn) = RailMotion.SampleBelow(stretch.Node, stretch.Motion, within / stretch.Length);
        return place + Vector3.Transform(Vector3.UnitZ, turn) * (along - within);
    }

    /// <summary>Lane changers lead to others.</summary>
    public int LaneAt(float distance) => m_stretches.Count == 0 ? 1 : m_stretches[IndexAt(distance)].Lane;

    private int IndexAt(float distance)
    {
        int at = m_starts.BinarySearch(distance);
        return at < 0 ? Math.Max(0, ~at - 1) : at;
    }

    /// <summary>
    /// Lowers a height until it passes under all track that hangs over the lane between two distances, and leads down to that and up
    /// again softly. Ceilings are looked for at fixed places, so the answer doesn't tremble as the distances move.
    /// </summary>
    public float Duck(float height, float from, float to, float room, float ramp)
    {
        float lowest = height;
        int last = Math.Min(m_ceilings.Length - 1, (int)((to + ramp) / CeilingStep));
        for (int i = Math.Max(0, (int)((from - ramp) / CeilingStep)); i <= last; i++)
        {
            float at = i * CeilingStep,
                below = CeilingAt(i) - room;
            if (below >= height)
                continue;
            float away = Math.Clamp(Math.Max(from - at, at - to) / ramp, 0, 1);
            lowest = Math.Min(lowest, float.Lerp(below, height, away * away * (3 - 2 * away)));
        }
        return lowest;
    }

    private float CeilingAt(int sample)
    {
        ref float ceiling = ref m_ceilings[sample];
        if (!float.IsNaN(ceiling))
            return ceiling;
        Vector3 floor = PointAt(sample * CeilingStep) + new Vector3(0, OverFloor, 0);
        bool is_covered = App.Current.Physics.Raycast(floor, Vector3.UnitY, out RayHit hit, HighestCeiling, RaceLayer.BGCollideMask);
        return ceiling = is_covered ? hit.Point.Y : float.MaxValue;
    }
}
