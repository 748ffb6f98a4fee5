using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>For development: reads runs and courses that were written as text.</summary>
public static class RaceJsonLoader
{
    public sealed class CourseSections
    {
        public List<CourseSection> CourseSection = [];
    }

    public sealed class SectionRecords
    {
        public List<SectionRecord> SectionRecord = [];
    }

    public static RaceRecord? DeserializeSectionRecord(string record_data) => Json.Read<RaceRecord>(record_data);

    public static CourseRecord? DeserializeCourseSection(string section_data) => Json.Read<CourseRecord>(section_data);
}

/// <summary>Development's control of the race's clock: in the game it takes its node away.</summary>
public sealed class RaceDebugTimeScale : Component
{
    protected override void OnCreated() => Destroy(GameObject);
}

/// <summary>Marks a race scene of development.</summary>
public sealed class RaceDebugManager : Component;
