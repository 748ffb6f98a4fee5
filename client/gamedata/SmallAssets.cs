using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>When the application shows its other icon, here over the game's first New Year; 0 = not set.</summary>
public sealed class ChangeIconPeriodData : DataAsset
{
    [SceneData]
    public long m_change_icon_period_begin_time = 1_798_070_400;

    [SceneData]
    public long m_change_icon_period_end_time = 1_799_280_000;
    public bool IsValidBeginTime => m_change_icon_period_begin_time != 0;
    public bool IsValidEndTime => m_change_icon_period_end_time != 0;
}

/// <summary>One course, kept to be put in elsewhere.</summary>
public sealed class CourseClipboard : DataAsset
{
    private Course? m_course;

    public void Set(Course? course) => m_course = course;

    public Course? Get() => m_course;

    public void Clear() => m_course = null;

    public bool HasCourse() => m_course is not null;
}
