/*
 * Declares request and response payloads for account, course, item, race, team, tutorial and user
 * cup operations as plain data classes with public fields and no methods. Requests extend
 * ApiTavrinRequest and responses extend ApiTavrinResponse; a pair shares the name after that
 * prefix, and a class without a body adds nothing to its base. Lists start empty and strings start
 * as "", so both can be read on a fresh instance, while single nested records are nullable and
 * stay null until assigned. Numbers start at 0 and flags at false, so an unset value looks the
 * same as one set to that default. Classes stand in alphabetical order, which says nothing about
 * the order of calls.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

// Records that belong to the protocol and that no command carries.

public class ApiTavrinRequestAccountRevoke : ApiTavrinRequest
{
    public string authorizationCode = "";
}

public class ApiTavrinResponseAccountRevoke : ApiTavrinResponse;

public class ApiTavrinRequestCourseEditCourseInfo : ApiTavrinRequest
{
    public int courseId;
}

public class ApiTavrinResponseCourseEditCourseInfo : ApiTavrinResponse
{
    /// <summary>
    /// Null until filled, so check it before use; EditCourseList uses an empty list instead to
    /// express that there is nothing.
    /// </summary>
    public Course? course;
}

public class ApiTavrinRequestCourseEditCourseList : ApiTavrinRequest;

public class ApiTavrinResponseCourseEditCourseList : ApiTavrinResponse
{
    public List<Course> courseList = [];
}

public class ApiTavrinRequestCourseEditCourseRelease : ApiTavrinRequest
{
    public int courseId;
    public int status;
}

/// <summary>
/// Adds no field, so the answer does not return the course with its new status; a caller holding a
/// Course has to update or reload it itself.
/// </summary>
public class ApiTavrinResponseCourseEditCourseRelease : ApiTavrinResponse;

public class ApiTavrinRequestCourseEditDelete : ApiTavrinRequest
{
    public int courseId;
}

public class ApiTavrinResponseCourseEditDelete : ApiTavrinResponse;

public class ApiTavrinRequestCustomizeUserCustomizeSlotList : ApiTavrinRequest
{
    public long instanceItemId;
}

public class ApiTavrinResponseCustomizeUserCustomizeSlotList : ApiTavrinResponse
{
    /// <summary>
    /// Travels apart from the list below, and nothing here ties the two together, so do not take
    /// customizeSlotList.Count for the maximum.
    /// </summary>
    public int slotMax;
    public List<CustomizeSlot> customizeSlotList = [];
}

public class ApiTavrinRequestItemSaleInstanceItem : ApiTavrinRequest
{
    /// <summary>
    /// Takes SimpleInstanceItem records, whereas SaleItem takes SimpleItem; the two lists cannot be
    /// swapped, although both sales answer with the same addItemList of Item.
    /// </summary>
    public List<SimpleInstanceItem> saleInstanceItemList = [];
}

public class ApiTavrinResponseItemSaleInstanceItem : ApiTavrinResponse
{
    public List<Item> addItemList = [];
}

public class ApiTavrinRequestItemSaleItem : ApiTavrinRequest
{
    public List<SimpleItem> saleItemList = [];
}

public class ApiTavrinResponseItemSaleItem : ApiTavrinResponse
{
    public List<Item> addItemList = [];
}

public class ApiTavrinRequestItemSectionList : ApiTavrinRequest;

public class ApiTavrinResponseItemSectionList : ApiTavrinResponse
{
    /// <summary>
    /// Sections are expressed as ordinary Item records; there is no separate section type.
    /// </summary>
    public List<Item> sectionList = [];
}

public class ApiTavrinRequestMachineUpdate : ApiTavrinRequest
{
    /// <summary>
    /// The whole Machine is sent rather than an id with changes. The response has no field of its
    /// own, so the sender does not get an updated Machine back from it.
    /// </summary>
    public Machine? machine;
}

public class ApiTavrinResponseMachineUpdate : ApiTavrinResponse;

public class ApiTavrinRequestMyCourseGet : ApiTavrinRequest
{
    public int courseId;
}

public class ApiTavrinResponseMyCourseGet : ApiTavrinResponse
{
    public Course? course;
}

public class ApiTavrinRequestRaceCourseFavoriteDelete : ApiTavrinRequest
{
    /// <summary>
    /// Selects the favourite by an index and not by a courseId as the course edit requests do, so
    /// the two numbers must not be mixed up.
    /// </summary>
    public int dataIndex;
}

public class ApiTavrinResponseRaceCourseFavoriteDelete : ApiTavrinResponse;

public class ApiTavrinRequestRacePracticeRun : ApiTavrinRequest
{
    public string raceUniqueId = "";
    public long machineId;
    public int batteryItemId;
    public int practiceRaceType;
}

public class ApiTavrinResponseRacePracticeRun : ApiTavrinResponse
{
    public RaceEntry? raceEntry;
    public AddLevelUpPointInfo? addExpPointInfo;
    public RaceResultRecord? raceResultData;
}

public class ApiTavrinRequestRacePvpRankingList : ApiTavrinRequest
{
    /// <summary>
    /// Several searches fit in one request, yet the response describes a single ranking with one
    /// name and one season number.
    /// </summary>
    public List<RankingSearch> searchList = [];
}

public class ApiTavrinResponseRacePvpRankingList : ApiTavrinResponse
{
    public string name = "";
    public int seasonDisplayNumber;
    /// <summary>
    /// Held as long, as is lastAt, while the user cup times such as startAt are uint; moving a
    /// value to those fields needs an explicit cast and a range check.
    /// </summary>
    public long firstAt;
    public long lastAt;
    public bool isAggregating;
    /// <summary>
    /// Kept outside the two lists and nullable, so test for null instead of searching
    /// topRankingList for the player's own rank.
    /// </summary>
    public TimeAttackRank? ownRanking;
    public List<TimeAttackRank> topRankingList = [];
    public List<TimeAttackRank> peripheralRankingList = [];
}

public class ApiTavrinRequestRaceRaceList : ApiTavrinRequest
{
    public int raceCategory;
}

public class ApiTavrinRequestRaceRegulationCheckMachineList : ApiTavrinRequest
{
    public string raceUniqueId = "";
}

public class ApiTavrinResponseRaceRegulationCheckMachineList : ApiTavrinResponse
{
    /// <summary>
    /// Returned beside the results only when checking by raceUniqueId; the user cup check below is
    /// keyed by userCupId and returns just the list.
    /// </summary>
    public int raceRegulationGroupId;
    public List<RaceRegulationCheckMachineResult> checkResultList = [];
}

public class ApiTavrinRequestRaceTestRun : ApiTavrinRequest
{
    public long machineId;
}

public class ApiTavrinResponseRaceTestRun : ApiTavrinResponse
{
    public string raceResultAdviceHintsTipsUrl = "";
    /// <summary>
    /// One machine's result, as a test run is requested with a machineId alone; UgcTestResultInfo
    /// and the tutorial ResultInfo use the same name with a List suffix for several.
    /// </summary>
    public RaceResultMachine? raceResultInfo;
    public RaceResultRecord? raceResultData;
    public List<NpcMessage> adviceMessageList = [];
}

public class ApiTavrinRequestRaceUdemaeRaceInfo : ApiTavrinRequest;

public class ApiTavrinResponseRaceUdemaeRaceInfo : ApiTavrinResponse
{
    /// <summary>
    /// The level, names, rewards and raceInfo match ApiTavrinResponseTutorialRaceRaceInfo, but
    /// there is no common type, so a change to one does not reach the other.
    /// </summary>
    public int level;
    public string npcName = "";
    public string machineName = "";
    public string hintsTipsUrl = "";
    public int raceTutorialId;
    public int talkStartTutorialId;
    public List<SimpleItem> rewardList = [];
    public RaceInfo? raceInfo;
}

public class ApiTavrinRequestRaceUdemaeUserInfo : ApiTavrinRequest;

public class ApiTavrinResponseRaceUdemaeUserInfo : ApiTavrinResponse
{
    /// <summary>
    /// An int, as is isCanChallenge, although other flags here are bool. C# has no implicit
    /// conversion from int to bool, so compare it with a number explicitly.
    /// </summary>
    public int isExistExpCap;
    public int isCanChallenge;
    public List<NpcMessage> notificationNpcMessageList = [];
}

public class ApiTavrinRequestRaceUgcTestResultInfo : ApiTavrinRequest
{
    public long raceEntryId;
    public int raceCategory;
}

public class ApiTavrinResponseRaceUgcTestResultInfo : ApiTavrinResponse
{
    public int myPosition;
    /// <summary>
    /// A list of records, where the test run and the tutorial result carry one plain string URL
    /// under the same name without the List suffix.
    /// </summary>
    public List<RaceResultAdviceHintsTipsUrl> raceResultAdviceHintsTipsUrlList = [];
    public List<RaceResultMachine> raceResultInfoList = [];
    public List<NpcMessage> resultMessageList = [];
    public List<SimpleItem> addItemList = [];
}

public class ApiTavrinRequestRaceUserCupCheckMachineList : ApiTavrinRequest
{
    public int userCupId;
}

public class ApiTavrinResponseRaceUserCupCheckMachineList : ApiTavrinResponse
{
    public List<RaceRegulationCheckMachineResult> checkResultList = [];
}

public class ApiTavrinRequestRaceUserCupRaceList : ApiTavrinRequest;

public class ApiTavrinResponseRaceUserCupRaceList : ApiTavrinResponse
{
    public List<RaceInfo> raceList = [];
}

public class ApiTavrinRequestRaceWorldTimeAttackRankingPartsReference : ApiTavrinRequest
{
    public int raceWorldStageId;
}

public class ApiTavrinResponseRaceWorldTimeAttackRankingPartsReference : ApiTavrinResponse
{
    public List<MachineParts> machinePartsList = [];
}

public class ApiTavrinRequestSampleInfo : ApiTavrinRequest
{
    public int userId;
    public string session = "";
    public int apiVer;
}

public class ApiTavrinResponseSampleInfo : ApiTavrinResponse
{
    public int id;
    public string name = "";
}

public class ApiTavrinRequestTeamGet : ApiTavrinRequest
{
    public int teamId;
}

public class ApiTavrinResponseTeamGet : ApiTavrinResponse
{
    public Team? team;
}

public class ApiTavrinRequestTeamHome : ApiTavrinRequest;

public class ApiTavrinResponseTeamHome : ApiTavrinResponse
{
    /// <summary>
    /// The prefix tells the element type: userRequest lists hold teams and teamRequest lists hold
    /// player profiles. The narrower invite and join list responses below keep to the same rule.
    /// </summary>
    public List<TeamExtension> userRequestJoinList = [];
    public List<TeamExtension> userRequestInviteList = [];
    public TeamExtension? team;
    public TeamCourseHome? teamCourse;
    public List<string> policyList = [];
    public List<string> regionList = [];
    public List<string> statusList = [];
    public List<UserProfile> teamRequestJoinList = [];
    public List<UserProfile> teamRequestInviteList = [];
    public List<TeamBattleHijackTop> hijackTopList = [];
    public bool isRequestAcceptedBadge;
    public bool isInviteReceivedBadge;
    public bool isLeaderTransferredBadge;
    public bool isSubLeaderDecidedBadge;
    public bool isNewRequestBadge;
    /// <summary>
    /// A signed 32-bit int, unlike the long and uint times elsewhere, so a larger value has to be
    /// range checked before it is cast to this field.
    /// </summary>
    public int teamCreateableDatetime;
}

public class ApiTavrinRequestTeamInviteSearchUser : ApiTavrinRequest
{
    public string profileId = "";
}

public class ApiTavrinResponseTeamInviteSearchUser : ApiTavrinResponse
{
    public UserProfile? userProfile;
}

public class ApiTavrinRequestTeamInviteTeamList : ApiTavrinRequest
{
    /// <summary>
    /// The TeamList variants of invite and join name the team and return profiles; the UserList
    /// variants have no field of their own and return teams.
    /// </summary>
    public int teamId;
}

public class ApiTavrinResponseTeamInviteTeamList : ApiTavrinResponse
{
    public List<UserProfile> teamRequestInviteList = [];
}

public class ApiTavrinRequestTeamInviteUserList : ApiTavrinRequest;

public class ApiTavrinResponseTeamInviteUserList : ApiTavrinResponse
{
    public List<Team> userRequestInviteList = [];
}

public class ApiTavrinRequestTeamJoinTeamList : ApiTavrinRequest
{
    public int teamId;
}

public class ApiTavrinResponseTeamJoinTeamList : ApiTavrinResponse
{
    public List<UserProfile> teamRequestJoinList = [];
}

public class ApiTavrinRequestTeamJoinUserList : ApiTavrinRequest;

public class ApiTavrinResponseTeamJoinUserList : ApiTavrinResponse
{
    public List<Team> userRequestJoinList = [];
}

public class ApiTavrinRequestTeamRequestList : ApiTavrinRequest
{
    public int teamId;
}

public class ApiTavrinResponseTeamRequestList : ApiTavrinResponse
{
    /// <summary>
    /// Joins and invites arrive together here, with the same UserProfile elements as
    /// teamRequestJoinList and teamRequestInviteList but under shorter names.
    /// </summary>
    public List<UserProfile> joinList = [];
    public List<UserProfile> inviteList = [];
}

public class ApiTavrinRequestTeamSearchConditions : ApiTavrinRequest
{
    /// <summary>
    /// Policy, status and region are numbers in a search, while TeamHome lists them as strings, so
    /// an entry of those lists cannot be assigned here directly.
    /// </summary>
    public int policy;
    public int status;
    public int region;
    public int filter;
}

public class ApiTavrinResponseTeamSearchConditions : ApiTavrinResponse
{
    public List<TeamExtension> teamList = [];
}

public class ApiTavrinRequestTeamSimpleInviteUserList : ApiTavrinRequest;

public class ApiTavrinResponseTeamSimpleInviteUserList : ApiTavrinResponse
{
    /// <summary>
    /// Same field name as in TeamInviteUserList, but with SimpleTeam elements instead of Team, so
    /// code handling one list does not accept the other.
    /// </summary>
    public List<SimpleTeam> userRequestInviteList = [];
}

public class ApiTavrinRequestTeamSimpleJoinUserList : ApiTavrinRequest;

public class ApiTavrinResponseTeamSimpleJoinUserList : ApiTavrinResponse
{
    public List<SimpleTeam> userRequestJoinList = [];
}

public class ApiTavrinRequestTestInfo : ApiTavrinRequest
{
    public int userId;
    public string token = "";
    public int apiVer;
}

public class ApiTavrinResponseTestInfo : ApiTavrinResponse
{
    public int id;
    /// <summary>
    /// A list of integers, whereas the field of the same name in ApiTavrinResponseSampleInfo is a
    /// string.
    /// </summary>
    public List<int> name = [];
}

public class ApiTavrinRequestTutorialGreaseUp : ApiTavrinRequest
{
    public long machineId;
}

public class ApiTavrinResponseTutorialGreaseUp : ApiTavrinResponse;

public class ApiTavrinRequestTutorialRaceConfirmed : ApiTavrinRequest
{
    /// <summary>
    /// The TutorialRace requests are keyed by tutorialId alone; GreaseUp above is keyed by
    /// machineId instead.
    /// </summary>
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRaceConfirmed : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = [];
    public List<RaceResult> raceResultList = [];
    /// <summary>
    /// Three separate point records, each nullable on its own, so one being present does not imply
    /// the others. A practice run returns only the addExpPointInfo one.
    /// </summary>
    public AddLevelUpPointInfo? addExpPointInfo;
    public AddLevelUpPointInfo? addRacerPointInfo;
    public AddLevelUpPointInfo? addSeasonPointInfo;
}

public class ApiTavrinRequestTutorialRaceDetailInfo : ApiTavrinRequest
{
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRaceDetailInfo : ApiTavrinResponse
{
    public List<SimpleItem> rewardItemList = [];
    public List<RaceRegulationDetail> regulationList = [];
    /// <summary>
    /// Rows are TextBox records here, not the UserCupSchedule records that the user cup polling
    /// response holds under the same name.
    /// </summary>
    public List<TextBox> scheduleList = [];
    public List<CourseTimeRecord> playerCourseRecordList = [];
    public List<CourseTimeRecord> averageCourseRecordList = [];
    public List<TextBox> courseOtherInfo = [];
}

public class ApiTavrinRequestTutorialRaceEntryRace : ApiTavrinRequest
{
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRaceEntryRace : ApiTavrinResponse;

public class ApiTavrinRequestTutorialRaceInit : ApiTavrinRequest
{
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRaceInit : ApiTavrinResponse;

public class ApiTavrinRequestTutorialRacePreResult : ApiTavrinRequest
{
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRacePreResult : ApiTavrinResponse
{
    public RaceResultRecord? raceResultData;
    public List<NpcMessage> startMessageList = [];
}

public class ApiTavrinRequestTutorialRaceRaceInfo : ApiTavrinRequest
{
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRaceRaceInfo : ApiTavrinResponse
{
    public int level;
    public string npcName = "";
    public string machineName = "";
    public List<SimpleItem> rewardList = [];
    public RaceInfo? raceInfo;
}

public class ApiTavrinRequestTutorialRaceResultInfo : ApiTavrinRequest
{
    public int tutorialId;
}

public class ApiTavrinResponseTutorialRaceResultInfo : ApiTavrinResponse
{
    public int myPosition;
    public string raceResultAdviceHintsTipsUrl = "";
    public List<RaceResultMachine> raceResultInfoList = [];
    public List<NpcMessage> resultMessageList = [];
    public List<NpcMessage> adviceMessageList = [];
    public List<SimpleItem> addItemList = [];
}

public class ApiTavrinRequestUgcChallengeChallengeList : ApiTavrinRequest;

public class ApiTavrinRequestUgcStationListByProfile : ApiTavrinRequest
{
    public string profileId = "";
}

public class ApiTavrinResponseUgcStationListByProfile : ApiTavrinResponse
{
    /// <summary>
    /// Only ids are returned; a caller needing more about a station has to get it by other means.
    /// </summary>
    public List<int> symbolIdList = [];
}

public class ApiTavrinRequestUgcTimeAttackRankingSelfRank : ApiTavrinRequest
{
    /// <summary>
    /// An int, while ugcId is a long in the user cup creation requests. A value above 2,147,483,647
    /// fits there but not here, so check the range before casting.
    /// </summary>
    public int ugcId;
}

public class ApiTavrinRequestUrlUrlJson : ApiTavrinRequest;

public class ApiTavrinRequestUserCupEntryList : ApiTavrinRequest;

public class ApiTavrinResponseUserCupEntryList : ApiTavrinResponse
{
    public int entryLimitCount;
    /// <summary>
    /// Has the shape of ApiTavrinResponseUserCupSimpleEntryList, but the elements are SimpleUserCup
    /// rather than MinimumUserCup. The history and search responses below differ from their simple
    /// counterparts in the same way.
    /// </summary>
    public List<SimpleUserCup> userCupList = [];
}

public class ApiTavrinRequestUserCupHistoryList : ApiTavrinRequest;

public class ApiTavrinResponseUserCupHistoryList : ApiTavrinResponse
{
    public List<SimpleUserCup> userCupList = [];
}

public class ApiTavrinRequestUserCupRegulationList : ApiTavrinRequest;

public class ApiTavrinResponseUserCupRegulationList : ApiTavrinResponse
{
    /// <summary>
    /// The same two lists as in ApiTavrinResponseUserCupFilterList, which adds the capacities to
    /// filter by.
    /// </summary>
    public List<RaceRegulationDetail> regulationDetailBodyList = [];
    public List<RaceRegulationDetail> regulationDetailMotorList = [];
}

public class ApiTavrinRequestUserCupSearch : ApiTavrinRequest
{
    public string sortType = "";
    public string sortOrder = "";
    public int filterTimeRange;
    /// <summary>
    /// Starts at 0 like any int. In the simple search, which has the same six fields, an unfiltered
    /// regulation group is -1 while an unfiltered time range or capacity is 0, so a fresh record
    /// does not match that convention for the two group ids.
    /// </summary>
    public int filterRegulationGroupIdBody;
    public int filterRegulationGroupIdMotor;
    public int filterCapacity;
}

public class ApiTavrinResponseUserCupSearch : ApiTavrinResponse
{
    public List<SimpleUserCup> userCupList = [];
}
