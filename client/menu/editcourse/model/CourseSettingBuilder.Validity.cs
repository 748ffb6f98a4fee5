/*
 * Judges whether the course can be raced on. CheckValid runs five checks on the built track and
 * joins their CheckStatus bits, so one call reports the faults of them all. The crossing check
 * adds temporary collision checkers and needs a physics step; the others read shapes, end points
 * and lane data. A valid course may then have its section heights recalculated into the record.
 */
using System.Numerics;
using Tavrin.Protocol.Machines;

namespace Tavrin.Client.Race;

/// <summary>What keeps a course from being raced on.</summary>
[Flags]
public enum CheckStatus
{
    VALID = 0,
    SECTION_CROSS = 1,
    IMPOSSIBLE_TO_RUN = 4,
    NO_BGOBJECT = 8,
    AREA_OVER = 16,
    /// <summary>
    /// Set when a lap brings each machine back to the lane it began on.
    /// </summary>
    ASYNC_COURSE = 32,
    NOT_CIRCUIT = 32768,
}

public sealed partial class CourseSettingBuilder
{
    private const float ADJUST_BOUND_MIN_Y = 1000,
        CHECK_STEP = 0.01f,
        SWEEP_HEIGHT = 1;
    private const int APPROVAL_THRESHOLD = 1,
        LEAST_PIECES = 4;
    private const string NOT_MEASURED = "ExcludeHierarchicalAABB";
    /// <summary>
    /// Compared with the upright part of an up vector, which is the cosine of the tilt: about 89
    /// degrees.
    /// </summary>
    private static readonly float LIMIT_ANGLE = 0.017452383f;

    /// <summary>Looks at the track as it stands. Runs one physics step of the whole scene.</summary>
    /// <param name="with_calc_section_height">A valid course also gets the room above each section written into its record.</param>
    public CheckStatus CheckValid(bool with_calc_section_height)
    {
        // Nothing to look at counts as VALID, so this answer doesn't prove that a course exists.
        if (m_result is null || !m_build_object.IsAlive())
            return CheckStatus.VALID;
        // No check is skipped after a fault: a crossing track without scenery gives 1 | 8 = 9.
        CheckStatus result =
            checkSectionCross(m_build_object)
            | checkImpossibleToRun(m_build_object)
            | checkBGData(m_build_object)
            | checkAsyncCourse(m_build_object)
            | checkNoCircuit(m_build_object);
        if (result == CheckStatus.VALID && with_calc_section_height)
            CalculateSectionHeight();
        return result;
    }

    public bool CalculateSectionHeight()
    {
        if (m_result is null || m_build_object == null)
            return false;
        CourseBuilder.RecalcSectionHeight(m_build_object, m_result);
        return true;
    }

    private static CheckStatus checkSectionCross(Course course)
    {
        // Spread into an array, so that each section gets one checker; a lazy query would add
        // another on each pass.
        SectionCollisionCheckerForEdit[] checkers =
        [
            .. course.SectionsObject.Transform.Children.Select(static section =>
                section.GameObject.AddComponent<SectionCollisionCheckerForEdit>()
            ),
        ];
        foreach (SectionCollisionCheckerForEdit checker in checkers)
            checker.Ready();
        StepWithStandingShapes();
        bool has_collided = Array.Exists(checkers, static checker => checker.HasCollide());
        foreach (SectionCollisionCheckerForEdit checker in checkers)
            Destroy(checker);
        return has_collided ? CheckStatus.SECTION_CROSS : CheckStatus.VALID;
    }

    /// <summary>One physics step. Nothing moves meanwhile, so each shape is placed once.</summary>
    internal static void StepWithStandingShapes()
    {
        PhysicsWorld physics = App.Current.Physics;
        bool follows = physics.FollowsNodes;
        physics.FollowsNodes = false;
        try
        {
            physics.Step(CHECK_STEP);
        }
        finally
        {
            // Put back even if the step throws, or later steps would run with the changed setting.
            physics.FollowsNodes = follows;
        }
    }

    private static Section[] ActivePieces(Course course) => course.SectionsObject.GetComponentsInChildren<Section>();

    private static CheckStatus checkImpossibleToRun(Course course)
    {
        Section[] pieces = ActivePieces(course);
        if (pieces.Length == 0)
            return CheckStatus.IMPOSSIBLE_TO_RUN;
        int steep = 0;
        foreach (Section piece in pieces)
        {
            if (piece.LaneCount != pieces[0].LaneCount)
                return CheckStatus.IMPOSSIBLE_TO_RUN;
            // Steep pieces count only in a row: one passes, a second straight after it makes 2 and
            // fails, and a flatter one between sets the count back to 0.
            steep = piece.GetEndPoint()!.Up.Y > LIMIT_ANGLE ? 0 : steep + 1;
            if (steep > APPROVAL_THRESHOLD)
                return CheckStatus.IMPOSSIBLE_TO_RUN;
        }
        return IsStartFree(course, SectionFactory.IsStartSectionForCourseEdit(pieces[0].SectionData) ? pieces[0] : pieces[^1])
            ? CheckStatus.VALID
            : CheckStatus.IMPOSSIBLE_TO_RUN;
    }

    /// <summary>Machines are set down from above.</summary>
    private static bool IsStartFree(Course course, Section start)
    {
        Bounds box = HierarchicalAABB.CalculateBoundVolume(start.GameObject, is_world: true, NOT_MEASURED);
        bool closed = course.IsAdjustToClosedCourse();
        var hits = new RayHit[MOST_HITS];
        // The start's box is swept upwards by 1, which finds track lying over it.
        int count = App.Current.Physics.BoxCastAll(box.Center, box.Extents, Quaternion.Identity, Vector3.UnitY, hits, SWEEP_HEIGHT);
        foreach (RayHit hit in hits.AsSpan(0, count))
        {
            if (
                hit.Collider.GetComponentInParent<Section>(includeInactive: true) is not { } above
                || above == start
                || above.GetComponent<StartSlopeSection>() is not null
            )
                continue;
            Transform enters = above.GetStartPoint(),
                leaves = above.GetEndPoint()!;
            // The start reaches higher than both ends of this piece, so it doesn't count as lying
            // above. With a top of 0.5, ends at 0.2 and 0.3 are passed over, 0.2 and 0.8 are not.
            if (box.Max.Y > enters.Position.Y && box.Max.Y > leaves.Position.Y)
                continue;
            // Neighbours joined to the start's own ends are allowed.
            if (
                RaceUtility.IsEqualPositionAndForward(start.GetEndPoint()!, enters, closed)
                || RaceUtility.IsEqualPositionAndForward(start.GetStartPoint(), leaves, closed)
            )
                continue;
            return false;
        }
        return true;
    }

    private CheckStatus checkBGData(Course course)
    {
        if (m_result!.scenery == 0 || course.GetBackGround()?.GetComponent<BGObject>() is not { } scenery)
            return CheckStatus.NO_BGOBJECT;
        Bounds area = scenery.GetLayingBound(),
            box = course.GetCourseBounds();
        // Evens out rounding: the cast cuts off, so a course 0.0004 below the floor gives 0 and is
        // lifted onto it; 0.0025 below gives −2 and stays outside.
        if ((int)((box.Min.Y - area.Min.Y) * ADJUST_BOUND_MIN_Y) == 0)
            box = Bounds.FromMinMax(box.Min with { Y = area.Min.Y }, box.Max);
        return area.Contains(box.Min) && area.Contains(box.Max) ? CheckStatus.VALID : CheckStatus.AREA_OVER;
    }

    /// <summary>Each machine has to run on every lane: a lap must end on another one.</summary>
    private static CheckStatus checkAsyncCourse(Course course)
    {
        Section[] pieces = ActivePieces(course);
        if (pieces.Length == 0)
            return CheckStatus.NOT_CIRCUIT;
        int shift =
            pieces.Count(static piece => piece.LaneChangeType == LCType.RightShift)
            - pieces.Count(static piece => piece.LaneChangeType == LCType.LeftShift);
        // With 3 lanes, one shift to the right leaves 1 and is valid; three leave 0, so each
        // machine would repeat its own lanes, as it would with no shifts at all.
        return shift % pieces[0].LaneCount == 0 ? CheckStatus.ASYNC_COURSE : CheckStatus.VALID;
    }

    /// <summary>
    /// Fewer than four sections fail even when the ends meet.
    /// </summary>
    private static CheckStatus checkNoCircuit(Course course) =>
        course.GetSectionCount() >= LEAST_PIECES && course.IsCloseCourse() ? CheckStatus.VALID : CheckStatus.NOT_CIRCUIT;
}
