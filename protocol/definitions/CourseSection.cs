namespace Tavrin.Protocol.Definitions;

/// <summary>How a course section may be turned.</summary>
public static class CourseSection
{
    public const int COURSE_SECTION_TYPE_NO_CHANGE_REVERSE_DIRECTION = 1;
    public const int COURSE_SECTION_TYPE_DIRECTION_DIFFERENT = 2;
    public const int COURSE_SECTION_TYPE_NOT_REVERSE_DIRECTION = 3;
}
