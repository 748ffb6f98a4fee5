using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"team/confirmBadge"</summary>
public class ApiTavrinRequestTeamConfirmBadge : ApiTavrinRequest
{
    public int badge; // MenuTeamManager.BadgeType of the badge seen: None 0, Invate 1, NewJoin 3
}

/// <summary>"team/confirmBadge"</summary>
public class ApiTavrinResponseTeamConfirmBadge : ApiTavrinResponse;

/// <summary>"team/create"</summary>
public class ApiTavrinRequestTeamCreate : ApiTavrinRequest
{
    public string name = ""; // the team's name
    public string shortName = ""; // the team's short name
    public string emblem = ""; // the team's emblem
    public string comment = ""; // the team's comment
    public int policy; // team policy, an index into the policy texts of "team/simple/home"
    public int status; // team entry rule, an index into the status texts of "team/simple/home"
    public int region; // team region, an index into the region texts of "team/simple/home"
}

/// <summary>"team/create"</summary>
public class ApiTavrinResponseTeamCreate : ApiTavrinResponse
{
    public Team? team; // the team after the change
}

/// <summary>"team/decideSubLeader"</summary>
public class ApiTavrinRequestTeamDecideSubLeader : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/decideSubLeader"</summary>
public class ApiTavrinResponseTeamDecideSubLeader : ApiTavrinResponse
{
    public List<TeamMember> memberList = []; // the team's members after the change
}

/// <summary>"team/delete"</summary>
public class ApiTavrinRequestTeamDelete : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/delete"</summary>
public class ApiTavrinResponseTeamDelete : ApiTavrinResponse
{
    public Team? team; // the team after the change
}

/// <summary>"team/dismissalSubLeader"</summary>
public class ApiTavrinRequestTeamDismissalSubLeader : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/dismissalSubLeader"</summary>
public class ApiTavrinResponseTeamDismissalSubLeader : ApiTavrinResponse
{
    public List<TeamMember> memberList = []; // the team's members after the change
}

/// <summary>"team/forceLeave"</summary>
public class ApiTavrinRequestTeamForceLeave : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/forceLeave"</summary>
public class ApiTavrinResponseTeamForceLeave : ApiTavrinResponse
{
    public List<TeamMember> memberList = []; // the team's members after the change
}

/// <summary>"team/history"</summary>
public class ApiTavrinResponseTeamHistory : ApiTavrinResponse
{
    public TeamBattleHistory? teamBattleHistory; // the team's battle history
}

/// <summary>"team/isNgWord"</summary>
public class ApiTavrinRequestTeamIsNgWord : ApiTavrinRequest
{
    public string text = ""; // the text to check
    public int textType; // MenuTeamManager.NgWordCheckType: TeamName 0, TeamNameAbbreviation 1, Comment 2
}

/// <summary>"team/isNgWord"</summary>
public class ApiTavrinResponseTeamIsNgWord : ApiTavrinResponse;

/// <summary>"team/isTeamLeader"</summary>
public class ApiTavrinResponseTeamIsTeamLeader : ApiTavrinResponse
{
    public bool isTeamLeader; // true when the player leads a team
}

/// <summary>"team/leave"</summary>
public class ApiTavrinRequestTeamLeave : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/leave"</summary>
public class ApiTavrinResponseTeamLeave : ApiTavrinResponse
{
    public Team? team; // the team after the change
}

/// <summary>"team/returnSubLeader"</summary>
public class ApiTavrinResponseTeamReturnSubLeader : ApiTavrinResponse
{
    public List<TeamMember> memberList = []; // the team's members after the change
}

/// <summary>"team/search"</summary>
public class ApiTavrinRequestTeamSearch : ApiTavrinRequest
{
    public int teamId; // the team's id
}

/// <summary>"team/search"</summary>
public class ApiTavrinResponseTeamSearch : ApiTavrinResponse
{
    public TeamExtension? team; // the team found
}

/// <summary>"team/set"</summary>
public class ApiTavrinRequestTeamSet : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string shortName = ""; // the team's short name
    public string emblem = ""; // the team's emblem
    public string comment = ""; // the team's comment
    public int policy; // team policy, an index into the policy texts of "team/simple/home"
    public int status; // team entry rule, an index into the status texts of "team/simple/home"
    public int region; // team region, an index into the region texts of "team/simple/home"
}

/// <summary>"team/set"</summary>
public class ApiTavrinResponseTeamSet : ApiTavrinResponse
{
    public Team? team; // the team after the change
}

/// <summary>"team/transfer"</summary>
public class ApiTavrinRequestTeamTransfer : ApiTavrinRequest
{
    public int teamId; // the team's id
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"team/transfer"</summary>
public class ApiTavrinResponseTeamTransfer : ApiTavrinResponse
{
    public List<TeamMember> memberList = []; // the team's members after the change
}
