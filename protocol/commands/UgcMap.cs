using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"ugc/map/getOfficialStations"</summary>
public class ApiTavrinResponseUgcMapGetOfficialStations : ApiTavrinResponse
{
    public List<UgcOfficialStation> ugcOfficialList = []; // the official stations
    public List<RaceWorldBuffEvent> worldBuffEventList = []; // buff events in force
}

/// <summary>
/// "ugc/map/getStationCourse". The map's course-thumbnail component collects the symbols it needs and sends them all in one
/// request at most every 31 frames (it counts 30 frames between attempts), and only when its previous request has completed
/// and at least one symbol waits.
/// </summary>
public class ApiTavrinRequestUgcMapGetStationCourse : ApiTavrinRequest
{
    public List<int> symbolIds = []; // map symbols whose course thumbnails are wanted
}

/// <summary>"ugc/map/getStationCourse"</summary>
public class ApiTavrinResponseUgcMapGetStationCourse : ApiTavrinResponse
{
    public List<UgcMapCourseData> courseData = []; // the courses per symbol
}
