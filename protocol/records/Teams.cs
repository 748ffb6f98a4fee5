/*
 * Holds the data of teams, their members, courses, records, rankings and team battles as plain
 * fields without methods. Team contains TeamMember entries, which lead on to a nullable user
 * profile, and TeamExtension pairs a team with its battle standing. Battle results come at two
 * levels, period and round: TeamBattleHistory lists periods, which in turn list their rounds, with
 * the totals held apart. Counts, ranks and flags are stored as given, so code that changes one
 * value must update the related ones itself. Strings and lists start empty, while nullable
 * references start as null.
 */
namespace Tavrin.Protocol.Records;

/// <summary>
/// Repeats a subset of the fields of Team without a common base type, so converting means copying
/// field by field, and a change to a shared field has to be made in both.
/// </summary>
public class SimpleTeam
{
    public int userTeamId;
    public string name = "";
    public string shortName = "";
    public string emblem = "";
    public int status;
    public int memberLimit;
    public int memberCount;
}

/// <summary>A team with its members.</summary>
public class Team
{
    public int userTeamId;
    public string name = "";
    public string shortName = "";
    /// <summary>
    /// The leader is also marked in memberList by position 1. Nothing here ties the two together,
    /// so a change of leader has to touch both, along with leaderUserName.
    /// </summary>
    public string leaderProfileId = "";
    public string leaderUserName = "";
    public string comment = "";
    public int policy; // the team's policy, an index into the policy texts
    public string emblem = "";
    public int region; // the team's region, an index into the region texts
    public int status;
    public List<TeamMember> memberList = []; // the members
    public int memberLimit;
    /// <summary>
    /// Stored separately from memberList.Count; adding to the list does not raise it.
    /// </summary>
    public int memberCount;
}

public class TeamBattle
{
    public int currentPeriodRank;
    public int previousPeriodRank;
    public bool isEntry;
}

public class TeamBattleCourseRankingCount
{
    public int rank;
    public int count;
}

public class TeamBattleHijackCourse
{
    public Course? course;
    public string createUserName = "";
    public string raceUniqueId = "";
    /// <summary>
    /// An object with rank and time, or null, unlike the int field of the same name in
    /// UgcTimeAttack, where a value below 1 means none.
    /// </summary>
    public TeamCourseMyRecord? myBestRecord;
    public long topRecord;
}

public class TeamBattleHijackPeriodRanking
{
    public int rank;
    public int point;
    public int userTeamId;
    public string name = "";
    public string shortName = "";
    public string emblem = "";
}

public class TeamBattleHijackPeriodRankingSearch
{
    public int type;
    public int direction;
    public int page;
}

public class TeamBattleHijackPeriodResult
{
    public int periodNo;
    public int rank;
    public int point;
    public List<SimpleItem> addItemList = [];
}

public class TeamBattleHijackRaceResultRanking
{
    public int rank;
    public string userName = "";
    public string profileId = "";
    public string machineName = "";
    public int userTeamId;
    public string shortName = "";
    public string emblem = "";
    public int bestTime;
    public bool isMine;
    public UserDisplayData? userDisplayData;
}

public class TeamBattleHijackRoundRanking
{
    public int userTeamId;
    public string courseName = "";
    public List<TeamBattleHijackRoundRankingDetail> rankingList = [];
}

public class TeamBattleHijackRoundRankingDetail
{
    public int rank;
    public int point;
    public int userTeamId;
    public string shortName = "";
    public string emblem = "";
    public string profileId = "";
    public string userName = "";
    public int bestTime;
    public UserDisplayData? userDisplayData;
}

public class TeamBattleHijackRoundResult
{
    public int periodNo;
    public int roundNo;
    public int rank;
    public int point;
    public List<TeamBattleHijackSimplePeriodRanking> periodRanking = [];
    public List<SimpleItem> addItemList = [];
}

/// <summary>
/// Carries no team id, so an entry cannot say by itself whose rank and points it holds;
/// TeamBattleHijackPeriodRanking does name the team.
/// </summary>
public class TeamBattleHijackSimplePeriodRanking
{
    public int rank;
    public int point;
}

/// <summary>
/// Describes one period and one round within it, each with both an id and a number, which should
/// not be swapped. The times are separate fields whose order is not checked, and the isCan flags
/// are stored values, not worked out from those times.
/// </summary>
public class TeamBattleHijackTop
{
    public int periodId;
    public int roundId;
    public int periodNo;
    public int roundNo;
    public long periodOpenedAt;
    public long periodClosedAt;
    public long roundOpenedAt;
    public long entryClosedAt;
    public long matchClosedAt;
    public long raceEntryClosedAt;
    public long rankingAggregateClosedAt;
    public long resultConfirmationClosedAt;
    public long roundClosedAt;
    public int status;
    public bool isCanConfirmRoundResult;
    public bool isCanConfirmPeriodResult;
    public bool isFinalRound;
}

public class TeamBattleHijackTotalRoundRanking
{
    public int rank;
    public int point;
    public int userTeamId;
    public string shortName = "";
    public string emblem = "";
}

public class TeamBattleHistory
{
    public List<TeamBattlePeriodHistory> lastPeriodHistoryList = [];
    /// <summary>
    /// Null until set, so check it before reading totals, even when lastPeriodHistoryList has
    /// entries.
    /// </summary>
    public TeamBattleTotalHistory? totalHistory;
}

public class TeamBattlePeriodHistory
{
    public int periodNo;
    public int rank;
    public int point;
    public List<TeamBattleRoundHistory> roundList = [];
}

public class TeamBattleRoundHistory
{
    public int roundNo;
    public bool isEntry;
    public int rank;
    public int point;
    public int bestRecordSaveCount;
}

public class TeamBattleTotalHistory
{
    public int bestPeriodRank;
    public int entryCount;
    public List<TeamBattleCourseRankingCount> courseRankingCountList = [];
}

public class TeamCourse
{
    public Course? course;
    public string createUserProfileId = "";
    public string createUserName = "";
    public TeamRecord? teamTopRecord;
}

public class TeamCourseHome
{
    public Course? course;
    /// <summary>
    /// Compare it for difference to tell whether a remembered ranking is stale. The course alone is
    /// not enough, because emptying the ranking changes this number while the course stays the
    /// same.
    /// </summary>
    public int courseNumber; // another one for each new course, and when its ranking is emptied
    public string createUserName = "";
    public TeamCourseMyRecord? myBestRecord;
    public long topRecord;
}

public class TeamCourseMyRecord
{
    public int rank;
    public long recordTime;
}

public class TeamCourseSetting
{
    public Course? course;
    public string createCourseUser = "";
}

public class TeamExtension
{
    public Team? team;
    public TeamBattle? teamBattle;
}

/// <summary>A member of a team.</summary>
public class TeamMember
{
    /// <summary>
    /// A new instance reads as 0, the same as a member without a special role.
    /// </summary>
    public int position; // the member's role (MenuTeamManager.Position: 0 none, 1 leader, 2 sub-leader)
    public UserProfile? userProfile; // the member's profile
}

public class TeamPointReward
{
    public int needTeamPoint;
    public List<SimpleItem> rewardList = [];
}

public class TeamPointSeason
{
    public int teamPointSeasonId;
    public long firstAt;
    public long lastAt;
    public List<TeamPointReward> teamPointRewardList = [];
}

public class TeamRanking
{
    public int rank;
    public string userName = "";
    public string profileId = "";
    public string machineName = "";
    public long raceEntryId;
    public ClassLevel? classLevel;
    /// <summary>
    /// For example, 83456 is 1:23.456: 83456 / 60000 gives 1 minute, and the remaining 23456 gives
    /// 23 seconds and 456 thousandths.
    /// </summary>
    public int bestTime; // the best time in milliseconds
    public bool isMine;
    public UserDisplayData? userDisplayData;
}

public class TeamRecord
{
    public string userName = "";
    public string profileId = "";
    /// <summary>
    /// Unsigned, so subtracting a slower time from a faster one wraps instead of going negative;
    /// cast to long for a gap between records. TeamCourseMyRecord already uses long.
    /// </summary>
    public uint recordTime; // the record time in milliseconds
    public Machine? machine;
}

public class TeamRequest
{
    public UserProfile? userProfile;
    public int lastAt;
}

public class TeamTimeLine
{
    public int timeLineNo;
    public string contents = "";
    public uint registrationTime;
}

/// <summary>
/// Links a body to its member through two nullable steps, teamMember and then userProfile, so both
/// need a check before the member's profile is read.
/// </summary>
public class UserRegistedBody
{
    public TeamMember? teamMember;
    public Item? registedBodyItem;
}
