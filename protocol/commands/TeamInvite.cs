using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"team/invite/approval"</summary>
public class ApiTavrinRequestTeamInviteApproval : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/invite/approval"</summary>
public class ApiTavrinResponseTeamInviteApproval : ApiTavrinResponse
{
    public Team? team; // the team after the change
}

/// <summary>"team/invite/cancel"</summary>
public class ApiTavrinRequestTeamInviteCancel : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/invite/cancel"</summary>
public class ApiTavrinResponseTeamInviteCancel : ApiTavrinResponse
{
    public List<UserProfile> teamRequestInviteList = []; // players the team has invited
}

/// <summary>"team/invite/check". Sent only with at least one public id.</summary>
public class ApiTavrinRequestTeamInviteCheck : ApiTavrinRequest
{
    public List<string> profileIdList = []; // public ids of the players to check
}

/// <summary>"team/invite/check"</summary>
public class ApiTavrinResponseTeamInviteCheck : ApiTavrinResponse
{
    public List<InviteCheck> checkList = []; // for each, whether the player can be invited
    public int position; // the player's own position in the team
}

/// <summary>"team/invite/refuse". One command both reads and changes the player's refusal of team invitations.</summary>
public class ApiTavrinRequestTeamInviteRefuse : ApiTavrinRequest
{
    public int invite; // -1 to read the setting; otherwise 1 to refuse invitations from now on, 0 to accept them
}

/// <summary>"team/invite/refuse"</summary>
public class ApiTavrinResponseTeamInviteRefuse : ApiTavrinResponse
{
    public int invite; // the setting after the request: above 0 when invitations are refused
}

/// <summary>"team/invite/reject"</summary>
public class ApiTavrinRequestTeamInviteReject : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/invite/reject"</summary>
public class ApiTavrinResponseTeamInviteReject : ApiTavrinResponse
{
    public List<Team> userRequestInviteList = []; // teams that invited the player
}

/// <summary>"team/invite/request"</summary>
public class ApiTavrinRequestTeamInviteRequest : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/invite/request"</summary>
public class ApiTavrinResponseTeamInviteRequest : ApiTavrinResponse
{
    public List<UserProfile> teamRequestInviteList = []; // players the team has invited
}
