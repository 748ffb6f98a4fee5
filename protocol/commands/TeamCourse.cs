using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"team/course/deleteTeamCourse"</summary>
public class ApiTavrinResponseTeamCourseDeleteTeamCourse : ApiTavrinResponse
{
    public TeamCourseSetting? teamCourse; // team course after the change
}

/// <summary>"team/course/getMemberCourseList"</summary>
public class ApiTavrinResponseTeamCourseGetMemberCourseList : ApiTavrinResponse
{
    public List<MemberCourse> memberCourseList = []; // courses the members offer for the team course
    public TeamCourseSetting? teamCourse; // team course in force
}

/// <summary>"team/course/getRanking"</summary>
public class ApiTavrinResponseTeamCourseGetRanking : ApiTavrinResponse
{
    public List<TeamRanking> teamRanking = []; // team-course ranking
}

/// <summary>"team/course/getRecordMachine"</summary>
public class ApiTavrinRequestTeamCourseGetRecordMachine : ApiTavrinRequest
{
    public long raceEntryId; // the entry concerned
}

/// <summary>"team/course/getRecordMachine"</summary>
public class ApiTavrinResponseTeamCourseGetRecordMachine : ApiTavrinResponse
{
    public Machine? machine; // the machine that set the record
}

/// <summary>"team/course/resetRanking"</summary>
public class ApiTavrinResponseTeamCourseResetRanking : ApiTavrinResponse;

/// <summary>"team/course/setTeamCourse"</summary>
public class ApiTavrinRequestTeamCourseSetTeamCourse : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id of the member whose course becomes the team course
}

/// <summary>"team/course/setTeamCourse"</summary>
public class ApiTavrinResponseTeamCourseSetTeamCourse : ApiTavrinResponse
{
    public TeamCourseSetting? teamCourse; // team course after the change
}
