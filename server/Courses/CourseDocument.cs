namespace Tavrin.Server;

/// <summary>A course of a player. Id is its slot: 1 to 10 are own ones, 10001 is for test runs, 20001 is offered to the team.</summary>
public sealed class CourseDocument : Document
{
    public const int OwnSlots = 10,
        TestSlot = 10001,
        TeamSlot = 20001;

    private const int FinishedBit = 1;

    public Course Course { get; set; } = new();

    /// <summary>Start lane of test runs; 0 leaves it to chance.</summary>
    public int TestLane { get; set; }

    /// <summary>The own course that test runs use; 0 = it is gone. What is saved there counts in test runs, too.</summary>
    public int TestOf { get; set; }

    public bool IsFinished => (Course.status & FinishedBit) != 0;

    public static int StatusOf(bool finished) => finished ? FinishedBit : 0;
}

/// <summary>The asking player's courses. Others get copies, so that a later change at home doesn't reach a running event.</summary>
public sealed class Courses(Request request)
{
    public CourseDocument? Find(int slot) => request.Store.Find<CourseDocument>(request.UserId, slot);

    /// <summary>A finished course, or a refusal.</summary>
    public CourseDocument Finished(
        int slot,
        int missing = ErrorCode.GAME_COURSE_DOES_NOT_EXIST,
        int unfinished = ErrorCode.GAME_COURSE_TEMPORARY_COURSE_CAN_NOT_BE_ALLOWED
    )
    {
        CourseDocument? course = Find(slot);
        request.Require(course is not null, missing);
        request.Require(course.IsFinished, unfinished);
        return course;
    }

    /// <summary>A finished course for a race of others, with its usual laps: it stays as it is now.</summary>
    public (Course Course, int Laps) ToRace(int slot, int missing, int unfinished)
    {
        Course course = Copy(Finished(slot, missing, unfinished).Course);
        return (course, Track.TryLay(RaceCatalogue.Default, course, out _)!.UsualLaps);
    }

    public static Course Copy(Course course) => Json.Read<Course>(Json.WriteBytes(course))!;

    /// <summary>Tells two tracks apart, whatever their names.</summary>
    public static string TrackOf(Course course) =>
        string.Join(',', course.sectionList.Select(section => $"{section.itemId}.{section.direction}"));
}
