using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"team/simple/home"</summary>
public class ApiTavrinRequestTeamSimpleHome : ApiTavrinRequest
{
    public int pointCheck; // 1 when sent as the team top screen opens, 0 from the other screens
}

/// <summary>"team/simple/home"</summary>
public class ApiTavrinResponseTeamSimpleHome : ApiTavrinResponse
{
    public List<SimpleTeam> userRequestJoinList = []; // teams the player asked to join
    public List<SimpleTeam> userRequestInviteList = []; // teams that invited the player
    public TeamExtension? team; // the player's team
    public TeamCourseHome? teamCourse; // team course after the change
    public List<string> policyList = []; // text ids of the team policies; a team's policy indexes this list
    public List<string> regionList = []; // text ids of the regions; region indexes this list
    public List<string> statusList = []; // text ids of the entry rules; status indexes this list
    public List<UserProfile> teamRequestJoinList = []; // players who asked to join the team
    public List<UserProfile> teamRequestInviteList = []; // players the team has invited
    public List<TeamBattleHijackTop> hijackTopList = []; // team-battle state per hijacked course
    public bool isRequestAcceptedBadge; // badge: a join request was accepted
    public bool isInviteReceivedBadge; // badge: an invitation arrived
    public bool isLeaderTransferredBadge; // badge: leadership was handed to the player
    public bool isSubLeaderDecidedBadge; // badge: the player became sub-leader
    public bool isNewRequestBadge; // badge: a new join request arrived
    public int teamCreateableDatetime; // time from which the player may create a team (unix seconds, shown in local time)
    public int seasonTeamPoint; // team points of the current team-point season
    public int totalTeamPoint; // team points overall
    public int getTeamPoint; // team points gained
    public bool isReceivableTeamPointReward; // true when a team-point reward can be received
    public TeamPointSeason? teamPointSeason; // the current team-point season
}

/// <summary>"team/simple/searchConditions"</summary>
public class ApiTavrinRequestTeamSimpleSearchConditions : ApiTavrinRequest
{
    public int policy; // team policy, an index into the policy texts of "team/simple/home"
    public int status; // team entry rule, an index into the status texts of "team/simple/home"
    public int region; // team region, an index into the region texts of "team/simple/home"
    public int filter; // the sort order of the result
}

/// <summary>"team/simple/searchConditions"</summary>
public class ApiTavrinResponseTeamSimpleSearchConditions : ApiTavrinResponse
{
    public List<SimpleTeam> teamList = []; // teams that match
}
