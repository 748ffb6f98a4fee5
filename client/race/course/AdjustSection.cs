using System.Numerics;
using Tavrin.Protocol.Machines;

namespace Tavrin.Client.Race;

/// <summary>
/// Closes a course whose end nearly meets its start: stretches what may be stretched, then spreads the rest of the gap over all
/// pieces. Works once each time it is enabled, always from the places that <see cref="Setup"/> saw.
/// </summary>
public sealed partial class AdjustSection : Component
{
    public enum AdjustMode
    {
        Default,
        PositionAndRotationOnly,
        PositionAndRotationAndScale,
    }

    private readonly record struct Data(Quaternion Rotation, Vector3 Position, Vector3 Scale, Section Target);

    private const float ADJUSTABLE_DISTANCE_3 = 0.432f,
        ADJUSTABLE_DISTANCE_5 = 0.96f,
        ADJUSTABLE_HEIGHT = 0.088f,
        ADJUSTABLE_DIFF_LENGTH = 0.1f;
    private const float ADJUST_SCALE_UPPER_LIMIT = 1.4f,
        ADJUST_SCALE_LOWER_LIMIT = 0.6f,
        EQUAL_HORIZONTAL_COS = 0.9998477f;

    [SceneData]
    private AdjustMode m_adjust_mode;
    private readonly List<Data> m_data = [];
    private Course? m_course;
    private Vector3 m_diff_vector;
    private bool m_adjust_enable = true;

    /// <summary>Writing it applies the closure or takes it back.</summary>
    public bool AdjustEnable
    {
        get => m_adjust_enable;
        set
        {
            m_adjust_enable = value;
            Enabled = true;
        }
    }

    protected override void OnCreated() => Setup();

    public void Setup()
    {
        m_data.Clear();
        m_diff_vector = Vector3.Zero;
        m_course = GetComponentInChildren<Course>();
        if (m_course?.GetAllSection() is not { Length: >= 2 } pieces)
            return;
        foreach (Section piece in pieces)
            m_data.Add(new Data(piece.Transform.LocalRotation, piece.Transform.LocalPosition, piece.Transform.LocalScale, piece));
        m_diff_vector = Start(pieces[0]) - End(pieces[^1]);
    }

    protected override void OnEnabled()
    {
        Enabled = false;
        foreach (Data data in m_data)
        {
            if (data.Target == null)
                continue;
            data.Target.Transform.SetLocalPositionAndRotation(data.Position, data.Rotation);
            data.Target.Transform.LocalScale = data.Scale;
            data.Target.IsAdjustToClosedCourse = false;
        }
        if (m_adjust_enable && IsAdjustable(m_course, predicts: m_adjust_mode == AdjustMode.Default))
            adjustTransform();
    }

    private static Vector3 Start(Section piece) => piece.GetStartPoint().Position;

    private static Vector3 End(Section piece) => piece.GetEndPoint()!.Position;

    private static int Millimetres(float metres) => (int)(metres * 1000);

    /// <summary>Whether the course is open, but close enough to be closed.</summary>
    /// <param name="predicts">Also looks whether stretching leaves a small enough rest.</param>
    public static bool IsAdjustable(Course? course, bool predicts = true)
    {
        if (course == null || course.GetAllSection() is not { } pieces || course.IsCloseCourse())
            return false;
        Section first = pieces[0],
            last = pieces[^1];
        Transform start = first.GetStartPoint(),
            end = last.GetEndPoint()!;
        float limit = SectionFactory.GetLaneCount(first.SectionData?.itemId ?? 0) == 3 ? ADJUSTABLE_DISTANCE_3 : ADJUSTABLE_DISTANCE_5;
        if (Math.Abs(start.Position.Y - end.Position.Y) > ADJUSTABLE_HEIGHT)
            return false;
        if (!RaceUtility.IsEqualVector(start.Forward, end.Forward, 1000) || !RaceUtility.IsEqualVector(start.Up, end.Up, 1000))
            return false;
        Vector3 diff = first.Transform.Position - end.Position;
        return diff.Length() < limit && (!predicts || isAdjustableCourse(diff, pieces));
    }

    private static bool isScaleAdjustableSection(Section piece, Vector3 diff)
    {
        if (piece.LaneChangeType != LCType.None || !piece.IsAllowScaleAdjustment)
            return false;
        if (!RaceUtility.IsEqualVector(piece.GetStartPoint().Forward, piece.GetEndPoint()!.Forward, 1000))
            return false;
        return Millimetres(diff.Y) != 0 || Millimetres(Start(piece).Y - End(piece).Y) == 0;
    }

    /// <summary>A slope that ends level may become steeper; everything else becomes longer.</summary>
    private static bool canAdjustYScale(Section piece) =>
        Millimetres(Start(piece).Y) != Millimetres(End(piece).Y) && piece.GetEndPoint()!.Up.Y > EQUAL_HORIZONTAL_COS;

    private static float clucAdjustZScale(Vector3 start, Vector3 end, Vector3 next, Vector3 diff)
    {
        Vector3 way = next + diff - start,
            along = end - start;
        return along.LengthSquared() < 1e-12f ? 1 : Limit(Math.Abs(Vector3.Dot(way, along)) / along.LengthSquared());
    }

    private static float clucAdjustYScale(Vector3 start, Vector3 end, Vector3 next, Vector3 diff) =>
        Limit((next.Y + diff.Y - start.Y) / (end.Y - start.Y));

    private static float Limit(float factor) => Math.Clamp(factor, ADJUST_SCALE_LOWER_LIMIT, ADJUST_SCALE_UPPER_LIMIT);

    private static bool isAdjustableCourse(Vector3 diff, Section[] pieces)
    {
        for (int i = 1; i <= pieces.Length - 2; i++)
        {
            if (!isScaleAdjustableSection(pieces[i], diff))
                continue;
            Vector3 start = Start(pieces[i]),
                end = End(pieces[i]),
                next = Start(pieces[i + 1]),
                along = end - start;
            if (canAdjustYScale(pieces[i]))
                diff.Y -= along.Y * (clucAdjustYScale(start, end, next, diff) - 1);
            else
                diff -= along * (clucAdjustZScale(start, end, next, diff) - 1);
        }
        return diff.Length() <= ADJUSTABLE_DIFF_LENGTH;
    }
}
