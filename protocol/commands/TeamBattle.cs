using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"teamBattle/hijack/base"</summary>
public class ApiTavrinRequestTeamBattleHijackBase : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public int teamId; // the team's id
}

/// <summary>"teamBattle/hijack/base"</summary>
public class ApiTavrinResponseTeamBattleHijackBase : ApiTavrinResponse
{
    public TeamExtension? team; // the team after the change
    public List<TeamBattleHijackCourse> hijackCourseList = []; // the round's hijacked courses (the first is shown)
}

/// <summary>"teamBattle/hijack/entry"</summary>
public class ApiTavrinRequestTeamBattleHijackEntry : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"teamBattle/hijack/entry"</summary>
public class ApiTavrinResponseTeamBattleHijackEntry : ApiTavrinResponse
{
    public TeamCourseSetting? hijackCourseSetting; // the course setting after the entry
}

/// <summary>"teamBattle/hijack/machine"</summary>
public class ApiTavrinRequestTeamBattleHijackMachine : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public string targetProfileId = ""; // public id of the player acted upon
}

/// <summary>"teamBattle/hijack/machine"</summary>
public class ApiTavrinResponseTeamBattleHijackMachine : ApiTavrinResponse
{
    public Machine? machine; // the machine used for the record
}

/// <summary>"teamBattle/hijack/memberCourseList"</summary>
public class ApiTavrinRequestTeamBattleHijackMemberCourseList : ApiTavrinRequest
{
    public int roundId; // team-battle round
}

/// <summary>"teamBattle/hijack/memberCourseList"</summary>
public class ApiTavrinResponseTeamBattleHijackMemberCourseList : ApiTavrinResponse
{
    public List<MemberCourse> memberCourseList = []; // courses the members offer
    public List<TeamCourseSetting> hijackCourseSettingList = []; // the round's course settings
}

/// <summary>"teamBattle/hijack/periodRankingList"</summary>
public class ApiTavrinRequestTeamBattleHijackPeriodRankingList : ApiTavrinRequest
{
    public int periodId; // team-battle period
    public List<RankingSearch> searchList = []; // the ranking pages wanted (as in "pvp/rankingList")
}

/// <summary>"teamBattle/hijack/periodRankingList"</summary>
public class ApiTavrinResponseTeamBattleHijackPeriodRankingList : ApiTavrinResponse
{
    public List<TeamBattleHijackPeriodRanking> topRankingList = []; // the top lines
    public List<TeamBattleHijackPeriodRanking> peripheralRankingList = []; // the lines around the player's team
}

/// <summary>"teamBattle/hijack/periodResult"</summary>
public class ApiTavrinRequestTeamBattleHijackPeriodResult : ApiTavrinRequest
{
    public int periodId; // team-battle period
}

/// <summary>"teamBattle/hijack/periodResult"</summary>
public class ApiTavrinResponseTeamBattleHijackPeriodResult : ApiTavrinResponse
{
    public List<TeamBattleHijackPeriodResult> periodResult = []; // the period's results
}

/// <summary>"teamBattle/hijack/roundRankingList"</summary>
public class ApiTavrinRequestTeamBattleHijackRoundRankingList : ApiTavrinRequest
{
    public int roundId; // team-battle round
}

/// <summary>"teamBattle/hijack/roundRankingList"</summary>
public class ApiTavrinResponseTeamBattleHijackRoundRankingList : ApiTavrinResponse
{
    public List<TeamBattleHijackTotalRoundRanking> totalRoundRankingList = []; // ranking over the round
    public List<TeamBattleHijackRoundRanking> roundRankingList = []; // ranking of the round
}

/// <summary>"teamBattle/hijack/roundResult"</summary>
public class ApiTavrinRequestTeamBattleHijackRoundResult : ApiTavrinRequest
{
    public int roundId; // team-battle round
}

/// <summary>"teamBattle/hijack/roundResult"</summary>
public class ApiTavrinResponseTeamBattleHijackRoundResult : ApiTavrinResponse
{
    public List<TeamBattleHijackRoundResult> roundResult = []; // the round's results
}
