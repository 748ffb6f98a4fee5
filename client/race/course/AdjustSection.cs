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

    /// <summary>Whether the course is open, but close enough to be closed.</summary>
    /// <param name="predicts">Also looks whether stretching leaves a small enough rest.</param>
    public static bool IsAdjustable(Course? course, bool predicts = true)
    {
        if (course == null || course.GetAllSection() is not { Length: > 1 } pieces || course.IsCloseCourse())
            return false;
        Section first = pieces[0],
            last = pieces[^1];
        Transform start = first.GetStartPoint(),
            end = last.GetEndPoint()!;
        if (!RaceUtility.IsEqualVector(start.Forward, end.Forward, 1000) || !RaceUtility.IsEqualVector(start.Up, end.Up, 1000))
            return false;
        Vector3 diff = first.Transform.Position - end.Position;
        return CourseClosure.IsInReach(diff, SectionFactory.GetLaneCount(first.SectionData?.itemId ?? 0))
            && (
                !predicts
                || CourseClosure.isAdjustableCourse(
                    diff,
                    pieces[Stretchable(pieces)].Where(isScaleAdjustableSection).Select(static piece => End(piece) - Start(piece))
                )
            );
    }

    /// <summary>
    /// The first and the last piece keep their length. The editor has the start in front, but in a finished course it comes last, and the
    /// piece behind it is the first one: what looks closed must be closed then, too.
    /// </summary>
    private static Range Stretchable(Section[] pieces) => SectionFactory.IsStartSectionForCourseEdit(pieces[0].SectionData) ? 2.. : 1..^1;

    private static bool isScaleAdjustableSection(Section piece) =>
        piece.LaneChangeType == LCType.None
        && piece.IsAllowScaleAdjustment
        && RaceUtility.IsEqualVector(piece.GetStartPoint().Forward, piece.GetEndPoint()!.Forward, 1000);
}
