using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"courseEdit/isNgWord"</summary>
public class ApiTavrinRequestCourseEditIsNgWord : ApiTavrinRequest
{
    public string text = ""; // the course name to check for forbidden words
}

/// <summary>"courseEdit/isNgWord"</summary>
public class ApiTavrinResponseCourseEditIsNgWord : ApiTavrinResponse
{
    public bool result; // the check's result
}

/// <summary>"courseEdit/presetList"</summary>
public class ApiTavrinRequestCourseEditPresetList : ApiTavrinRequest
{
    public bool isTutorial; // true when the editor runs its tutorial
}

/// <summary>"courseEdit/presetList"</summary>
public class ApiTavrinResponseCourseEditPresetList : ApiTavrinResponse
{
    public List<Course> courseList = []; // the preset courses a new course can start from
}

/// <summary>"courseEdit/start"</summary>
public class ApiTavrinRequestCourseEditStart : ApiTavrinRequest
{
    public int courseId; // the course opened in the editor
}

/// <summary>"courseEdit/start"</summary>
public class ApiTavrinResponseCourseEditStart : ApiTavrinResponse
{
    public List<CourseItem> stockSectionItemList = []; // course sections the player holds
    public List<SimpleItem> stockAccessoryItemList = []; // course accessories the player holds
    public List<SimpleItem> stockBackgroundItemList = []; // sceneries the player holds
}

/// <summary>"courseEdit/upload"</summary>
public class ApiTavrinRequestCourseEditUpload : ApiTavrinRequest
{
    public Course? course; // the edited course
}

/// <summary>"courseEdit/upload"</summary>
public class ApiTavrinResponseCourseEditUpload : ApiTavrinResponse;
