using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"team/join/approval"</summary>
public class ApiTavrinRequestTeamJoinApproval : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/join/approval"</summary>
public class ApiTavrinResponseTeamJoinApproval : ApiTavrinResponse
{
    public List<TeamMember> memberList = []; // the team's members after the change
    public List<UserProfile> teamRequestJoinList = []; // players who asked to join the team
}

/// <summary>"team/join/cancel"</summary>
public class ApiTavrinRequestTeamJoinCancel : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/join/cancel"</summary>
public class ApiTavrinResponseTeamJoinCancel : ApiTavrinResponse
{
    public List<Team> userRequestJoinList = []; // teams the player asked to join
}

/// <summary>"team/join/reject"</summary>
public class ApiTavrinRequestTeamJoinReject : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string profileId = ""; // public id of the player refused
}

/// <summary>"team/join/reject"</summary>
public class ApiTavrinResponseTeamJoinReject : ApiTavrinResponse
{
    public List<UserProfile> teamRequestJoinList = []; // players who asked to join the team
}

/// <summary>"team/join/request"</summary>
public class ApiTavrinRequestTeamJoinRequest : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/join/request"</summary>
public class ApiTavrinResponseTeamJoinRequest : ApiTavrinResponse
{
    public int status;
    public List<Team> userRequestJoinList = []; // teams the player has asked to join, after this request
}
