using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Runs and courses from JSON texts, for trying things out.</summary>
public static class RaceJsonLoader
{
    public sealed class CourseSections { public List<CourseSection> CourseSection = []; }
    public sealed class SectionRecords { public List<SectionRecord> SectionRecord = []; }

    public static RaceRecord? DeserializeSectionRecord(string record_data) => Json.Read<RaceRecord>(record_data);
    public static CourseRecord? DeserializeCourseSection(string section_data) => Json.Read<CourseRecord>(section_data);
    /// <summary>Nothing is read from files.</summary>
    public static RaceRecord? Load(string record_path) => null;
    public static CourseRecord? LoadCourse(string course_path) => null;
}
