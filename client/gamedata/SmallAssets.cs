using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The days on which the application shows its other icon, as 12-24: the same each year, the last one included.</summary>
public sealed class ChangeIconPeriodData : Component
{
    [SceneData]
    public string m_first_day = "";

    [SceneData]
    public string m_last_day = "";

    public bool Contains(DateTime time)
    {
        string day = time.ToString("MM-dd");
        bool has_begun = string.CompareOrdinal(day, m_first_day) >= 0,
            has_ended = string.CompareOrdinal(day, m_last_day) > 0;
        // Days that go over the New Year begin late in the year and end early in it.
        return string.CompareOrdinal(m_first_day, m_last_day) > 0 ? has_begun || !has_ended : has_begun && !has_ended;
    }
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
