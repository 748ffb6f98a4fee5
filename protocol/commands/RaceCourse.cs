using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/course/favorite/list"</summary>
public class ApiTavrinRequestRaceCourseFavoriteList : ApiTavrinRequest;

/// <summary>"race/course/favorite/list"</summary>
public class ApiTavrinResponseRaceCourseFavoriteList : ApiTavrinResponse
{
    public List<RaceInfoFavorite> raceList = []; // the player's favourite courses
}

/// <summary>"race/course/favorite/save"</summary>
public class ApiTavrinRequestRaceCourseFavoriteSave : ApiTavrinRequest
{
    public int dataIndex; // not set by the client (0)
    public string raceUniqueId = ""; // the race whose course is saved as favourite
    public int isForceRacePracticeDefault; // always 1
}

/// <summary>"race/course/favorite/save"</summary>
public class ApiTavrinResponseRaceCourseFavoriteSave : ApiTavrinResponse;

/// <summary>"race/course/info"</summary>
public class ApiTavrinRequestRaceCourseInfo : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the race (world stage) whose course is wanted
}

/// <summary>"race/course/info"</summary>
public class ApiTavrinResponseRaceCourseInfo : ApiTavrinResponse
{
    public Course? course; // the course's section list and settings
    public int laps; // how often the race goes round it
}
