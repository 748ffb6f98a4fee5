using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"myCourse/create"</summary>
public class ApiTavrinRequestMyCourseCreate : ApiTavrinRequest
{
    public int courseId; // the course slot the new course takes
    public int presetId; // the preset course it starts from
}

/// <summary>"myCourse/create"</summary>
public class ApiTavrinResponseMyCourseCreate : ApiTavrinResponse
{
    public Course? course; // the new course, opened in the editor
}

/// <summary>"myCourse/delete"</summary>
public class ApiTavrinRequestMyCourseDelete : ApiTavrinRequest
{
    public int courseId; // the course deleted
}

/// <summary>"myCourse/delete"</summary>
public class ApiTavrinResponseMyCourseDelete : ApiTavrinResponse;

/// <summary>"myCourse/deleteTeamCourse"</summary>
public class ApiTavrinRequestMyCourseDeleteTeamCourse : ApiTavrinRequest;

/// <summary>"myCourse/deleteTeamCourse"</summary>
public class ApiTavrinResponseMyCourseDeleteTeamCourse : ApiTavrinResponse;

/// <summary>"myCourse/deleteTestCourse"</summary>
public class ApiTavrinRequestMyCourseDeleteTestCourse : ApiTavrinRequest;

/// <summary>"myCourse/deleteTestCourse"</summary>
public class ApiTavrinResponseMyCourseDeleteTestCourse : ApiTavrinResponse;

/// <summary>"myCourse/getCourseForTutorial"</summary>
public class ApiTavrinRequestMyCourseGetCourseForTutorial : ApiTavrinRequest;

/// <summary>"myCourse/getCourseForTutorial"</summary>
public class ApiTavrinResponseMyCourseGetCourseForTutorial : ApiTavrinResponse
{
    public Course? tutorialCourse; // the course of the editor's tutorial
}

/// <summary>"myCourse/getTestCourse"</summary>
public class ApiTavrinRequestMyCourseGetTestCourse : ApiTavrinRequest;

/// <summary>"myCourse/getTestCourse"</summary>
public class ApiTavrinResponseMyCourseGetTestCourse : ApiTavrinResponse
{
    public Course? course; // the course set for test runs
}

/// <summary>"myCourse/list"</summary>
public class ApiTavrinRequestMyCourseList : ApiTavrinRequest;

/// <summary>"myCourse/list"</summary>
public class ApiTavrinResponseMyCourseList : ApiTavrinResponse
{
    public List<Course> courseList = []; // the player's courses
}

/// <summary>"myCourse/save"</summary>
public class ApiTavrinRequestMyCourseSave : ApiTavrinRequest
{
    public bool isTemporary; // true for a temporary save from the editor, false for the final save
    public Course? course; // the edited course
}

/// <summary>"myCourse/save"</summary>
public class ApiTavrinResponseMyCourseSave : ApiTavrinResponse
{
    public bool isItemShortage; // true when the player lacks items the course uses
    public List<SimpleItem> shortageSectionItemList = []; // sections lacking
    public List<SimpleItem> shortageAccessoryItemList = []; // accessories lacking
    public List<SimpleItem> shortageSceneryItemList = []; // sceneries lacking
}

/// <summary>"myCourse/setTeamCourse"</summary>
public class ApiTavrinRequestMyCourseSetTeamCourse : ApiTavrinRequest
{
    public int courseId; // the course offered as the player's team course
}

/// <summary>"myCourse/setTeamCourse"</summary>
public class ApiTavrinResponseMyCourseSetTeamCourse : ApiTavrinResponse;

/// <summary>"myCourse/setTestCourse"</summary>
public class ApiTavrinRequestMyCourseSetTestCourse : ApiTavrinRequest
{
    public int courseId; // the course used for test runs
    public int startLane; // the start lane for test runs
}

/// <summary>"myCourse/setTestCourse"</summary>
public class ApiTavrinResponseMyCourseSetTestCourse : ApiTavrinResponse;
