/*
 * Declares the commands as public static fields, each tying a request type and a response type to
 * the path that identifies it, and gathers them by reflection into one table. A sender uses a
 * field directly, as in HTTPRequest(Api.ItemConsume, new() { ... }), where the field's types
 * decide what new() creates. Code that has only a path asks Find, and All gives the whole set. A
 * new command needs no registration beyond its field. The order inside the class matters, since
 * the table's initializer reads fields that must have been set before it.
 */
using System.Reflection;
using Tavrin.Protocol.Commands;

namespace Tavrin.Protocol;

/// <summary>Every command that client and server know. Paths are compared exactly.</summary>
public static class Api
{
    /// <summary>
    /// The four providers under auth/ follow one pattern. Cancel and save are built from the path
    /// alone and so take the constructor's default for the session; confirm and load carry
    /// Session.NotNeeded. Cancel uses the shared ApiTavrinRequest, while the other three have
    /// request types of their own.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseAuthAppleCancel> AuthAppleCancel = new("auth/apple/cancel");
    /// <summary>
    /// The second argument is what separates confirm and load from save and cancel. Leaving it out
    /// still compiles, because the argument is optional, but the command would then fall under the
    /// default session rule.
    /// </summary>
    public static readonly Command<ApiTavrinRequestAuthAppleConfirm, ApiTavrinResponseAuthAppleConfirm> AuthAppleConfirm = new(
        "auth/apple/confirm",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestAuthAppleLoad, ApiTavrinResponseAuthAppleLoad> AuthAppleLoad = new(
        "auth/apple/load",
        Session.NotNeeded
    );
    /// <summary>
    /// Save is not the mirror of load where the session is concerned: load carries
    /// Session.NotNeeded, save doesn't. Copying one line to make the other would carry the wrong
    /// setting along.
    /// </summary>
    public static readonly Command<ApiTavrinRequestAuthAppleSave, ApiTavrinResponseAuthAppleSave> AuthAppleSave = new("auth/apple/save");
    /// <summary>
    /// The four cancel commands have the same request type, so the path alone tells the receiver
    /// which provider is meant. Their response types differ, so the answers can still be given
    /// fields separately.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseAuthGoogleCancel> AuthGoogleCancel = new("auth/google/cancel");
    public static readonly Command<ApiTavrinRequestAuthGoogleConfirm, ApiTavrinResponseAuthGoogleConfirm> AuthGoogleConfirm = new(
        "auth/google/confirm",
        Session.NotNeeded
    );
    /// <summary>
    /// Confirm, load and save share no types between providers. A field added to the request of
    /// this load doesn't reach auth/apple/load, auth/ios/load or auth/twitter/load; a change meant
    /// for all of them has to be made four times.
    /// </summary>
    public static readonly Command<ApiTavrinRequestAuthGoogleLoad, ApiTavrinResponseAuthGoogleLoad> AuthGoogleLoad = new(
        "auth/google/load",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestAuthGoogleSave, ApiTavrinResponseAuthGoogleSave> AuthGoogleSave = new(
        "auth/google/save"
    );
    /// <summary>
    /// Here ios is a provider segment beside apple, not another spelling of it: auth/ios/cancel and
    /// auth/apple/cancel are two keys in the table, with two response types.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseAuthIosCancel> AuthIosCancel = new("auth/ios/cancel");
    public static readonly Command<ApiTavrinRequestAuthIosConfirm, ApiTavrinResponseAuthIosConfirm> AuthIosConfirm = new(
        "auth/ios/confirm",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestAuthIosLoad, ApiTavrinResponseAuthIosLoad> AuthIosLoad = new(
        "auth/ios/load",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestAuthIosSave, ApiTavrinResponseAuthIosSave> AuthIosSave = new("auth/ios/save");
    /// <summary>
    /// Two segments where the provider commands have three, so one command serves without naming a
    /// provider. The capital S counts: Find("auth/oauthstatus") gives null.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseAuthOauthStatus> AuthOauthStatus = new("auth/oauthStatus");
    /// <summary>
    /// The last of the four providers, with the same split as the first: no session argument on
    /// cancel and save, Session.NotNeeded on confirm and load.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseAuthTwitterCancel> AuthTwitterCancel = new("auth/twitter/cancel");
    public static readonly Command<ApiTavrinRequestAuthTwitterConfirm, ApiTavrinResponseAuthTwitterConfirm> AuthTwitterConfirm = new(
        "auth/twitter/confirm",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestAuthTwitterLoad, ApiTavrinResponseAuthTwitterLoad> AuthTwitterLoad = new(
        "auth/twitter/load",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestAuthTwitterSave, ApiTavrinResponseAuthTwitterSave> AuthTwitterSave = new(
        "auth/twitter/save"
    );
    /// <summary>
    /// One of three commands with Session.OutsideQueue; the others are UrlUrlJson and
    /// UserMoneyInfo. It is a setting of its own, equal neither to NotNeeded nor to leaving the
    /// argument out, so code that branches on the session has to handle it as a separate case.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCorvaneToken, ApiTavrinResponseCorvaneToken> CorvaneToken = new(
        "corvane/token",
        Session.OutsideQueue
    );
    /// <summary>
    /// Both parameter commands carry Session.NotNeeded, so that they can be sent before there is a
    /// login. This one has its own request type, while the version below makes do with the shared
    /// one.
    /// </summary>
    public static readonly Command<ApiTavrinRequestParameterMaster, ApiTavrinResponseParameterMaster> ParameterMaster = new(
        "parameter/master",
        Session.NotNeeded
    );
    /// <summary>
    /// The shared request leaves no room for values that only this command would need. If it ever
    /// takes one, it needs its own request type, because a field added to ApiTavrinRequest would
    /// show up in the other commands that use it.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseParameterVersion> ParameterVersion = new(
        "parameter/version",
        Session.NotNeeded
    );
    /// <summary>
    /// The tutorial commands are all built without a session argument, so unlike UserCreate and
    /// UserLogin they aren't marked as working without a session.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTutorialClear, ApiTavrinResponseTutorialClear> TutorialClear = new("tutorial/clear");
    /// <summary>
    /// Not another path to CustomizeExecute: tutorial/customizeExecute has its own request and
    /// response. Changing the types of customize/execute leaves this step as it is, and the other
    /// way round.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestTutorialCustomizeExecute,
        ApiTavrinResponseTutorialCustomizeExecute
    > TutorialCustomizeExecute = new("tutorial/customizeExecute");
    /// <summary>
    /// The same separation holds for customize/strengthen. A receiver has to answer both paths,
    /// since a lookup of one never leads to the other.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestTutorialCustomizeStrengthen,
        ApiTavrinResponseTutorialCustomizeStrengthen
    > TutorialCustomizeStrengthen = new("tutorial/customizeStrengthen");
    /// <summary>
    /// The lottery/ group has no decision command, so this step can't be replaced by a general one,
    /// as could be tried with execute and lotteryList.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestTutorialLotteryDecision,
        ApiTavrinResponseTutorialLotteryDecision
    > TutorialLotteryDecision = new("tutorial/lotteryDecision");
    /// <summary>
    /// The new without a type name takes it from the field's declaration, so the request and
    /// response are written once and can't disagree with the object that is created.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTutorialLotteryExecute, ApiTavrinResponseTutorialLotteryExecute> TutorialLotteryExecute =
        new("tutorial/lotteryExecute");
    public static readonly Command<ApiTavrinRequestTutorialLotteryList, ApiTavrinResponseTutorialLotteryList> TutorialLotteryList = new(
        "tutorial/lotteryList"
    );
    /// <summary>
    /// RoadMenu.TakeKit sends this with a selectId, waits until it is complete and then reads the
    /// unopened parts. What it finds there it uses up with ItemConsume, so a change to this
    /// command's effect also reaches the launcher's way of giving a new player a machine.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTutorialMachineSelect, ApiTavrinResponseTutorialMachineSelect> TutorialMachineSelect =
        new("tutorial/machineSelect");
    /// <summary>
    /// The race step has a segment of its own, where the other tutorial paths have two segments.
    /// Find("tutorial/raceStart") therefore gives null, although the field's name would suggest
    /// that spelling just as well.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTutorialRaceStart, ApiTavrinResponseTutorialRaceStart> TutorialRaceStart = new(
        "tutorial/race/start"
    );
    /// <summary>
    /// Clear and skip are two commands with separate types, so a receiver can tell a tutorial that
    /// was cleared from one that was skipped by the path.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTutorialSkip, ApiTavrinResponseTutorialSkip> TutorialSkip = new("tutorial/skip");
    /// <summary>
    /// The doubled Url isn't a slip: field names join the segments of the path, here url and
    /// urlJson. The same rule gives DiagnoseDiagnoseMachine and PresetPresetList.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUrlUrlJson> UrlUrlJson = new("url/urlJson", Session.OutsideQueue);
    public static readonly Command<ApiTavrinRequestUserAchievement, ApiTavrinResponseUserAchievement> UserAchievement = new(
        "user/achievement"
    );
    /// <summary>
    /// UserCreate and UserLogin are the two commands under user/ with Session.NotNeeded. Both have
    /// to work for a client that has no session yet; with a session required, no first one could be
    /// obtained through them.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserCreate, ApiTavrinResponseUserCreate> UserCreate = new(
        "user/create",
        Session.NotNeeded
    );
    public static readonly Command<ApiTavrinRequestUserCustomizeMessages, ApiTavrinResponseUserCustomizeMessages> UserCustomizeMessages =
        new("user/customizeMessages");
    /// <summary>
    /// Takes the shared request, so the call itself names no user through a type of its own.
    /// UserProfileInfo, at user/profile/info, is a different command and does have its own request.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUserInfo> UserInfo = new("user/info");
    /// <summary>
    /// Carries Session.NotNeeded like UserCreate, for a login can't presuppose the session that it
    /// is there to begin. It isn't to be confused with loginBonus/login, which is built without
    /// that setting.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserLogin, ApiTavrinResponseUserLogin> UserLogin = new("user/login", Session.NotNeeded);
    /// <summary>
    /// Under user/ this is the only command with Session.OutsideQueue; UserInfo beside it takes the
    /// default. Moving its data into UserInfo would also change the session rule under which it is
    /// asked for.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserMoneyInfo, ApiTavrinResponseUserMoneyInfo> UserMoneyInfo = new(
        "user/moneyInfo",
        Session.OutsideQueue
    );
    public static readonly Command<ApiTavrinRequestUserSearchUser, ApiTavrinResponseUserSearchUser> UserSearchUser = new("user/searchUser");
    /// <summary>
    /// The user updates are split by what they change, with a path and response for each: notice
    /// token, terms version and user name. There is no general user/update.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserUpdateNoticeToken, ApiTavrinResponseUserUpdateNoticeToken> UserUpdateNoticeToken =
        new("user/updateNoticeToken");
    /// <summary>
    /// An update that nevertheless takes the shared request, so there is no command-specific field
    /// for the version. The updates of the notice token and the user name have request types of
    /// their own.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUserUpdateTermsVersion> UserUpdateTermsVersion = new(
        "user/updateTermsVersion"
    );
    public static readonly Command<ApiTavrinRequestUserUpdateUserName, ApiTavrinResponseUserUpdateUserName> UserUpdateUserName = new(
        "user/updateUserName"
    );
    /// <summary>
    /// Its counterpart is race/unconfirmed, further down. They are separate commands with separate
    /// types, not one command with a flag.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceConfirmed, ApiTavrinResponseRaceConfirmed> RaceConfirmed = new("race/confirmed");
    /// <summary>
    /// List and save are the two favourite commands for race courses. Stations do it differently:
    /// ugc/station/favorite has add, delete and list, so code written for the one set doesn't fit
    /// the other.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceCourseFavoriteList, ApiTavrinResponseRaceCourseFavoriteList> RaceCourseFavoriteList =
        new("race/course/favorite/list");
    public static readonly Command<ApiTavrinRequestRaceCourseFavoriteSave, ApiTavrinResponseRaceCourseFavoriteSave> RaceCourseFavoriteSave =
        new("race/course/favorite/save");
    /// <summary>
    /// Three segments, with course standing alone, which is why the name can't be split by its
    /// capitals without knowing the path. RaceTeamCourseResultInfo looks alike but belongs to
    /// race/teamCourse/resultInfo.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceCourseInfo, ApiTavrinResponseRaceCourseInfo> RaceCourseInfo = new(
        "race/course/info"
    );
    /// <summary>
    /// There are two more detailInfo commands, race/pvp/detailInfo and ugc/detailInfo. Each has its
    /// own response, so the last segment alone never identifies the answer.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceDetailInfo, ApiTavrinResponseRaceDetailInfo> RaceDetailInfo = new("race/detailInfo");
    /// <summary>
    /// The shortest of eleven paths that end in entryRace; the others put practice, testRun, pvp,
    /// teamCourse, userCup, ugc, ugcBattle, ugcTest or one of two hijack forms in between. Each has
    /// its own request and response, so a field needed for entering races in general has to be
    /// added to each pair.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceEntryRace, ApiTavrinResponseRaceEntryRace> RaceEntryRace = new("race/entryRace");
    /// <summary>
    /// The commands under race/friend/ are about races, those under friend/ further down about
    /// following. The two groups share no path and no types.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceFriendClose, ApiTavrinResponseRaceFriendClose> RaceFriendClose = new(
        "race/friend/close"
    );
    public static readonly Command<ApiTavrinRequestRaceFriendCreate, ApiTavrinResponseRaceFriendCreate> RaceFriendCreate = new(
        "race/friend/create"
    );
    public static readonly Command<ApiTavrinRequestRaceFriendJoin, ApiTavrinResponseRaceFriendJoin> RaceFriendJoin = new(
        "race/friend/join"
    );
    /// <summary>
    /// Each kind of race that has a raceList has it under its own segment: friend, official,
    /// practice and season. They return different response types, so the lists can't be exchanged
    /// for one another without conversion.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceFriendRaceList, ApiTavrinResponseRaceFriendRaceList> RaceFriendRaceList = new(
        "race/friend/raceList"
    );
    public static readonly Command<ApiTavrinRequestRaceFriendWait, ApiTavrinResponseRaceFriendWait> RaceFriendWait = new(
        "race/friend/wait"
    );
    /// <summary>
    /// The autoEntry pair consists of this reading command and the save below it, both with four
    /// segments. The field names keep the capital of AutoEntry, as the path does.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceOfficialAutoEntryMachineInfo,
        ApiTavrinResponseRaceOfficialAutoEntryMachineInfo
    > RaceOfficialAutoEntryMachineInfo = new("race/official/autoEntry/machineInfo");
    /// <summary>
    /// Answers with its own type rather than that of machineInfo, so code that saves and then shows
    /// the machine can't pass the one response off as the other.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceOfficialAutoEntrySave,
        ApiTavrinResponseRaceOfficialAutoEntrySave
    > RaceOfficialAutoEntrySave = new("race/official/autoEntry/save");
    public static readonly Command<ApiTavrinRequestRaceOfficialRaceList, ApiTavrinResponseRaceOfficialRaceList> RaceOfficialRaceList = new(
        "race/official/raceList"
    );
    /// <summary>
    /// Practice races have an entry and a list but no resultInfo under race/practice/.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRacePracticeEntryRace, ApiTavrinResponseRacePracticeEntryRace> RacePracticeEntryRace =
        new("race/practice/entryRace");
    public static readonly Command<ApiTavrinRequestRacePracticeRaceList, ApiTavrinResponseRacePracticeRaceList> RacePracticeRaceList = new(
        "race/practice/raceList"
    );
    /// <summary>
    /// PreResult, resultInfo and resultHistory lie side by side under race/ without a further
    /// segment. Since paths are compared as a whole, the common beginning of the last two never
    /// leads to a wrong match.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRacePreResult, ApiTavrinResponseRacePreResult> RacePreResult = new("race/preResult");
    /// <summary>
    /// One of three checkMachine commands, with race/userCup/checkMachine and ugc/checkMachine.
    /// Each takes its own request, so the checks can depend on different data.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceRegulationCheckMachine,
        ApiTavrinResponseRaceRegulationCheckMachine
    > RaceRegulationCheckMachine = new("race/regulation/checkMachine");
    public static readonly Command<ApiTavrinRequestRaceRegulationInfo, ApiTavrinResponseRaceRegulationInfo> RaceRegulationInfo = new(
        "race/regulation/info"
    );
    public static readonly Command<ApiTavrinRequestRaceResultHistory, ApiTavrinResponseRaceResultHistory> RaceResultHistory = new(
        "race/resultHistory"
    );
    /// <summary>
    /// Six paths end in resultInfo: this one and those under pvp, teamBattle/hijack, teamCourse,
    /// userCup and ugcBattle. A client has to ask for the one that fits how the race was entered,
    /// because the response types differ.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceResultInfo, ApiTavrinResponseRaceResultInfo> RaceResultInfo = new("race/resultInfo");
    /// <summary>
    /// Here the kind of race is part of the last segment, singleRaceList, and not a segment before
    /// it as in race/official/raceList. Find("race/single/raceList") gives null.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceSingleRaceList, ApiTavrinResponseRaceSingleRaceList> RaceSingleRaceList = new(
        "race/singleRaceList"
    );
    /// <summary>
    /// Shares its beginning with the startLane commands, whose field names also begin with
    /// RaceStart. The slash decides: race/start is complete by itself, race/startLane/list is
    /// another key.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceStart, ApiTavrinResponseRaceStart> RaceStart = new("race/start");
    /// <summary>
    /// Reading the lanes uses the shared request, setting one uses its own below. So only the
    /// setting can carry a value of its own kind.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseRaceStartLaneList> RaceStartLaneList = new("race/startLane/list");
    public static readonly Command<ApiTavrinRequestRaceStartLaneSet, ApiTavrinResponseRaceStartLaneSet> RaceStartLaneSet = new(
        "race/startLane/set"
    );
    /// <summary>
    /// There are two test run entries: this one and race/teamBattle/hijack/testRun/entryRace.
    /// Neither falls back on the other, as the table knows only whole paths.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceTestRunEntryRace, ApiTavrinResponseRaceTestRunEntryRace> RaceTestRunEntryRace = new(
        "race/testRun/entryRace"
    );
    /// <summary>
    /// Belongs with the entry above it through the testRun segment; the machine data come in a
    /// response of their own and not as part of the entry's answer.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceTestRunPresetMachine,
        ApiTavrinResponseRaceTestRunPresetMachine
    > RaceTestRunPresetMachine = new("race/testRun/presetMachine");
    public static readonly Command<ApiTavrinRequestRaceUnconfirmed, ApiTavrinResponseRaceUnconfirmed> RaceUnconfirmed = new(
        "race/unconfirmed"
    );
    /// <summary>
    /// The pvp/ group and the race/pvp/ group are separate. Here lie info, result, rewards and
    /// rankings, there the course list, the rivals and the steps of a race.
    /// </summary>
    public static readonly Command<ApiTavrinRequestPvpGekisouReward, ApiTavrinResponsePvpGekisouReward> PvpGekisouReward = new(
        "pvp/gekisouReward"
    );
    public static readonly Command<ApiTavrinRequestPvpGradeReward, ApiTavrinResponsePvpGradeReward> PvpGradeReward = new("pvp/gradeReward");
    /// <summary>
    /// PvpInfo is pvp/info, and RacePvpInfo is race/pvp/info. Both exist with different types, so a
    /// prefix lost in a path leads to a valid but wrong command instead of null.
    /// </summary>
    public static readonly Command<ApiTavrinRequestPvpInfo, ApiTavrinResponsePvpInfo> PvpInfo = new("pvp/info");
    public static readonly Command<ApiTavrinRequestPvpRankingList, ApiTavrinResponsePvpRankingList> PvpRankingList = new("pvp/rankingList");
    /// <summary>
    /// Rewards of the ranking come by a separate command from the ranking itself. The season group
    /// makes the same division, with nationalRankingList and nationalRankingRewardList.
    /// </summary>
    public static readonly Command<ApiTavrinRequestPvpRankingRewardList, ApiTavrinResponsePvpRankingRewardList> PvpRankingRewardList = new(
        "pvp/rankingRewardList"
    );
    /// <summary>
    /// Not the same as race/pvp/resultInfo, which has other types; the two differ in both the first
    /// segment and the last.
    /// </summary>
    public static readonly Command<ApiTavrinRequestPvpResult, ApiTavrinResponsePvpResult> PvpResult = new("pvp/result");
    /// <summary>
    /// Consent, ready and entry are three commands, each with its own path and types. A receiver
    /// sees them as separate calls and has to keep any order between them itself, as nothing here
    /// ties them together.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRacePvpConsentRace, ApiTavrinResponseRacePvpConsentRace> RacePvpConsentRace = new(
        "race/pvp/consentRace"
    );
    public static readonly Command<ApiTavrinRequestRacePvpCourseList, ApiTavrinResponseRacePvpCourseList> RacePvpCourseList = new(
        "race/pvp/courseList"
    );
    public static readonly Command<ApiTavrinRequestRacePvpDetailInfo, ApiTavrinResponseRacePvpDetailInfo> RacePvpDetailInfo = new(
        "race/pvp/detailInfo"
    );
    public static readonly Command<ApiTavrinRequestRacePvpEntryRace, ApiTavrinResponseRacePvpEntryRace> RacePvpEntryRace = new(
        "race/pvp/entryRace"
    );
    public static readonly Command<ApiTavrinRequestRacePvpInfo, ApiTavrinResponseRacePvpInfo> RacePvpInfo = new("race/pvp/info");
    public static readonly Command<ApiTavrinRequestRacePvpReadyRace, ApiTavrinResponseRacePvpReadyRace> RacePvpReadyRace = new(
        "race/pvp/readyRace"
    );
    public static readonly Command<ApiTavrinRequestRacePvpResultInfo, ApiTavrinResponseRacePvpResultInfo> RacePvpResultInfo = new(
        "race/pvp/resultInfo"
    );
    /// <summary>
    /// Rivals are listed here and scouted through race/pvp/scout, with different responses; a
    /// scout's answer can't stand in for the list.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRacePvpRivalList, ApiTavrinResponseRacePvpRivalList> RacePvpRivalList = new(
        "race/pvp/rivalList"
    );
    public static readonly Command<ApiTavrinRequestRacePvpScout, ApiTavrinResponseRacePvpScout> RacePvpScout = new("race/pvp/scout");
    /// <summary>
    /// The plain stageList is a separate command further down. Neither is a variant of the other in
    /// the table, so a change to the stage data may have to be made in both response types.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceWorldContinuousStageList,
        ApiTavrinResponseRaceWorldContinuousStageList
    > RaceWorldContinuousStageList = new("race/world/continuousStageList");
    public static readonly Command<ApiTavrinRequestRaceWorldConverse, ApiTavrinResponseRaceWorldConverse> RaceWorldConverse = new(
        "race/world/converse"
    );
    public static readonly Command<ApiTavrinRequestRaceWorldGetAdvice, ApiTavrinResponseRaceWorldGetAdvice> RaceWorldGetAdvice = new(
        "race/world/getAdvice"
    );
    public static readonly Command<ApiTavrinRequestRaceWorldMapList, ApiTavrinResponseRaceWorldMapList> RaceWorldMapList = new(
        "race/world/mapList"
    );
    /// <summary>
    /// A narrower form of race/world/mapList with its own request. Because the whole string is the
    /// key, mapList isn't found in place of mapListByMapIds, nor the reverse.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceWorldMapListByMapIds,
        ApiTavrinResponseRaceWorldMapListByMapIds
    > RaceWorldMapListByMapIds = new("race/world/mapListByMapIds");
    /// <summary>
    /// Skipping a race is a command of the world group alone; it has its own response and doesn't
    /// reuse that of race/resultInfo.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceWorldSkipRace, ApiTavrinResponseRaceWorldSkipRace> RaceWorldSkipRace = new(
        "race/world/skipRace"
    );
    public static readonly Command<ApiTavrinRequestRaceWorldStageList, ApiTavrinResponseRaceWorldStageList> RaceWorldStageList = new(
        "race/world/stageList"
    );
    /// <summary>
    /// The four ranking commands of the world group have a request type each. The ugc group does
    /// otherwise: its three time attack ranking commands share a single request, so a change there
    /// reaches further than a change here.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceWorldTimeAttackRankingOverallRank,
        ApiTavrinResponseRaceWorldTimeAttackRankingOverallRank
    > RaceWorldTimeAttackRankingOverallRank = new("race/world/timeAttackRanking/overallRank");
    public static readonly Command<
        ApiTavrinRequestRaceWorldTimeAttackRankingRemunerationContent,
        ApiTavrinResponseRaceWorldTimeAttackRankingRemunerationContent
    > RaceWorldTimeAttackRankingRemunerationContent = new("race/world/timeAttackRanking/remunerationContent");
    /// <summary>
    /// Has no counterpart under ugc/timeAttackRanking/, which stops at overall rank, own rank and
    /// remuneration content.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceWorldTimeAttackRankingRewardConfirmation,
        ApiTavrinResponseRaceWorldTimeAttackRankingRewardConfirmation
    > RaceWorldTimeAttackRankingRewardConfirmation = new("race/world/timeAttackRanking/rewardConfirmation");
    /// <summary>
    /// Here the last segment is selfRank; in the ugc group it is rankingSelfRank. A path built by
    /// swapping only the first part would not be found.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceWorldTimeAttackRankingSelfRank,
        ApiTavrinResponseRaceWorldTimeAttackRankingSelfRank
    > RaceWorldTimeAttackRankingSelfRank = new("race/world/timeAttackRanking/selfRank");
    /// <summary>
    /// Season rankings are split by scope: class, national and parts trend. Each has its own
    /// request and response, so a client picks the scope by the command and not by a parameter.
    /// </summary>
    public static readonly Command<ApiTavrinRequestSeasonClassRankingList, ApiTavrinResponseSeasonClassRankingList> SeasonClassRankingList =
        new("season/classRankingList");
    public static readonly Command<ApiTavrinRequestSeasonInfo, ApiTavrinResponseSeasonInfo> SeasonInfo = new("season/info");
    public static readonly Command<
        ApiTavrinRequestSeasonNationalRankingList,
        ApiTavrinResponseSeasonNationalRankingList
    > SeasonNationalRankingList = new("season/nationalRankingList");
    public static readonly Command<
        ApiTavrinRequestSeasonNationalRankingRewardList,
        ApiTavrinResponseSeasonNationalRankingRewardList
    > SeasonNationalRankingRewardList = new("season/nationalRankingRewardList");
    public static readonly Command<
        ApiTavrinRequestSeasonPartsTrendRankingList,
        ApiTavrinResponseSeasonPartsTrendRankingList
    > SeasonPartsTrendRankingList = new("season/partsTrendRankingList");
    public static readonly Command<ApiTavrinRequestSeasonRaceList, ApiTavrinResponseSeasonRaceList> SeasonRaceList = new("season/raceList");
    /// <summary>
    /// Under season/ the last segment is result, without Info, whereas races use both
    /// race/preResult and race/resultInfo. The spelling has to be taken from the command and not
    /// guessed from a neighbouring group.
    /// </summary>
    public static readonly Command<ApiTavrinRequestSeasonResult, ApiTavrinResponseSeasonResult> SeasonResult = new("season/result");
    public static readonly Command<ApiTavrinRequestAwakeningAwakeningList, ApiTavrinResponseAwakeningAwakeningList> AwakeningAwakeningList =
        new("awakening/awakeningList");
    /// <summary>
    /// The same request and response types as awakening/execute below; only the paths differ. Both
    /// must stay as long as either path may be sent, since Find doesn't treat exec as a short form
    /// of execute. A receiver has to attach its handling to both commands.
    /// </summary>
    public static readonly Command<ApiTavrinRequestAwakeningExecute, ApiTavrinResponseAwakeningExecute> AwakeningExec = new(
        "awakening/exec"
    );
    /// <summary>
    /// Because it shares its types with AwakeningExec, a field changed in
    /// ApiTavrinRequestAwakeningExecute changes both commands at once. The compiler also won't
    /// notice if one is used for the other.
    /// </summary>
    public static readonly Command<ApiTavrinRequestAwakeningExecute, ApiTavrinResponseAwakeningExecute> AwakeningExecute = new(
        "awakening/execute"
    );
    public static readonly Command<ApiTavrinRequestAwakeningStrengthen, ApiTavrinResponseAwakeningStrengthen> AwakeningStrengthen = new(
        "awakening/strengthen"
    );
    /// <summary>
    /// Two ways to a list: this one and customizeListByItemId below. Both have their own response
    /// type, so a common display has to accept each of them.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCustomizeCustomizeList, ApiTavrinResponseCustomizeCustomizeList> CustomizeCustomizeList =
        new("customize/customizeList");
    public static readonly Command<
        ApiTavrinRequestCustomizeCustomizeListByItemId,
        ApiTavrinResponseCustomizeCustomizeListByItemId
    > CustomizeCustomizeListByItemId = new("customize/customizeListByItemId");
    public static readonly Command<ApiTavrinRequestCustomizeDelete, ApiTavrinResponseCustomizeDelete> CustomizeDelete = new(
        "customize/delete"
    );
    public static readonly Command<ApiTavrinRequestCustomizeExecute, ApiTavrinResponseCustomizeExecute> CustomizeExecute = new(
        "customize/execute"
    );
    /// <summary>
    /// The bulk forms are commands of their own and not a list passed to the single form. Execute
    /// and strengthen each have one; delete and reset don't.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCustomizeExecuteBulk, ApiTavrinResponseCustomizeExecuteBulk> CustomizeExecuteBulk = new(
        "customize/executeBulk"
    );
    /// <summary>
    /// Delete and reset are separate paths with separate types, so they have to be handled one by
    /// one even where their effects are close.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCustomizeReset, ApiTavrinResponseCustomizeReset> CustomizeReset = new("customize/reset");
    public static readonly Command<ApiTavrinRequestCustomizeStrengthen, ApiTavrinResponseCustomizeStrengthen> CustomizeStrengthen = new(
        "customize/strengthen"
    );
    public static readonly Command<
        ApiTavrinRequestCustomizeStrengthenBulk,
        ApiTavrinResponseCustomizeStrengthenBulk
    > CustomizeStrengthenBulk = new("customize/strengthenBulk");
    /// <summary>
    /// The rest of the group deals with the history, so a diagnosis and its storage are two calls.
    /// Nothing here makes the first cause the second.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestDiagnoseDiagnoseMachine,
        ApiTavrinResponseDiagnoseDiagnoseMachine
    > DiagnoseDiagnoseMachine = new("diagnose/diagnoseMachine");
    public static readonly Command<
        ApiTavrinRequestDiagnoseSaveDiagnoseHistory,
        ApiTavrinResponseDiagnoseSaveDiagnoseHistory
    > DiagnoseSaveDiagnoseHistory = new("diagnose/saveDiagnoseHistory");
    public static readonly Command<
        ApiTavrinRequestDiagnoseUserDiagnoseHistory,
        ApiTavrinResponseDiagnoseUserDiagnoseHistory
    > DiagnoseUserDiagnoseHistory = new("diagnose/userDiagnoseHistory");
    /// <summary>
    /// Differs from the command above it only by the ending List in the path and types. The similar
    /// names make a mix-up easy, but the different response types let the compiler catch it where
    /// the result is used.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestDiagnoseUserDiagnoseHistoryList,
        ApiTavrinResponseDiagnoseUserDiagnoseHistoryList
    > DiagnoseUserDiagnoseHistoryList = new("diagnose/userDiagnoseHistoryList");
    /// <summary>
    /// The group is dressUp with a capital U, while the place in RoadMenu is dress_up. That is a
    /// link for the footer and not a path; neither spelling can be used for the other.
    /// </summary>
    public static readonly Command<ApiTavrinRequestDressUpColoring, ApiTavrinResponseDressUpColoring> DressUpColoring = new(
        "dressUp/coloring"
    );
    /// <summary>
    /// The list takes a request of its own, unlike machine/machineList, which uses the shared one.
    /// </summary>
    public static readonly Command<ApiTavrinRequestDressUpDressUpList, ApiTavrinResponseDressUpDressUpList> DressUpDressUpList = new(
        "dressUp/dressUpList"
    );
    public static readonly Command<ApiTavrinRequestDressUpLightening, ApiTavrinResponseDressUpLightening> DressUpLightening = new(
        "dressUp/lightening"
    );
    public static readonly Command<ApiTavrinRequestDressUpSticker, ApiTavrinResponseDressUpSticker> DressUpSticker = new("dressUp/sticker");
    public static readonly Command<ApiTavrinRequestDressUpStylingMesh, ApiTavrinResponseDressUpStylingMesh> DressUpStylingMesh = new(
        "dressUp/stylingMesh"
    );
    /// <summary>
    /// Build, update and purge are three commands for a machine's setting; the name has a separate
    /// one, updateMachineName. Changing a name therefore never needs the request type of the
    /// setting.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestMachineBuildMachineSetting,
        ApiTavrinResponseMachineBuildMachineSetting
    > MachineBuildMachineSetting = new("machine/buildMachineSetting");
    public static readonly Command<ApiTavrinRequestMachineDeleteMachine, ApiTavrinResponseMachineDeleteMachine> MachineDeleteMachine = new(
        "machine/deleteMachine"
    );
    /// <summary>
    /// The shared request means that no filter specific to this list can be sent. Narrowing it
    /// would take a new request type and a change at the places that send it.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseMachineMachineList> MachineMachineList = new("machine/machineList");
    public static readonly Command<
        ApiTavrinRequestMachinePurgeMachineSetting,
        ApiTavrinResponseMachinePurgeMachineSetting
    > MachinePurgeMachineSetting = new("machine/purgeMachineSetting");
    public static readonly Command<
        ApiTavrinRequestMachineUpdateMachineName,
        ApiTavrinResponseMachineUpdateMachineName
    > MachineUpdateMachineName = new("machine/updateMachineName");
    public static readonly Command<
        ApiTavrinRequestMachineUpdateMachineSetting,
        ApiTavrinResponseMachineUpdateMachineSetting
    > MachineUpdateMachineSetting = new("machine/updateMachineSetting");
    /// <summary>
    /// Presets have four commands: delete, list, register and a change of name. There is no command
    /// to change a registered preset's content under its own path.
    /// </summary>
    public static readonly Command<ApiTavrinRequestPresetDelete, ApiTavrinResponsePresetDelete> PresetDelete = new("preset/delete");
    public static readonly Command<ApiTavrinRequestPresetPresetList, ApiTavrinResponsePresetPresetList> PresetPresetList = new(
        "preset/presetList"
    );
    public static readonly Command<ApiTavrinRequestPresetRegister, ApiTavrinResponsePresetRegister> PresetRegister = new("preset/register");
    public static readonly Command<ApiTavrinRequestPresetUpdatePresetName, ApiTavrinResponsePresetUpdatePresetName> PresetUpdatePresetName =
        new("preset/updatePresetName");
    /// <summary>
    /// The only command under style/. A group needs no declaration of its own; it exists merely as
    /// the beginning of a path, and nothing in the table looks at it.
    /// </summary>
    public static readonly Command<ApiTavrinRequestStyleOverLimit, ApiTavrinResponseStyleOverLimit> StyleOverLimit = new("style/overLimit");
    public static readonly Command<ApiTavrinRequestTraditionBuffEventList, ApiTavrinResponseTraditionBuffEventList> TraditionBuffEventList =
        new("tradition/buffEventList");
    /// <summary>
    /// Execute occurs in several groups, such as tradition, transplant, customize and lottery. The
    /// first segment is what keeps the keys apart, since two equal paths would make the building of
    /// the table throw.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTraditionExecute, ApiTavrinResponseTraditionExecute> TraditionExecute = new(
        "tradition/execute"
    );
    public static readonly Command<ApiTavrinRequestTransplantExecute, ApiTavrinResponseTransplantExecute> TransplantExecute = new(
        "transplant/execute"
    );
    /// <summary>
    /// The name repeats the word exchange because the path does. The form below, with
    /// AndOpenedParts, is another command with its own response, so the caller decides by its
    /// choice of command which answer it gets.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestExchangeExchangeContents,
        ApiTavrinResponseExchangeExchangeContents
    > ExchangeExchangeContents = new("exchange/exchangeContents");
    public static readonly Command<
        ApiTavrinRequestExchangeExchangeContentsAndOpenedParts,
        ApiTavrinResponseExchangeExchangeContentsAndOpenedParts
    > ExchangeExchangeContentsAndOpenedParts = new("exchange/exchangeContentsAndOpenedParts");
    /// <summary>
    /// Lineups differ in what they ask for: exchange/lineup and courseShop/lineup have their own
    /// requests, shop/lineup and stamina/lineup use the shared one.
    /// </summary>
    public static readonly Command<ApiTavrinRequestExchangeLineup, ApiTavrinResponseExchangeLineup> ExchangeLineup = new("exchange/lineup");
    public static readonly Command<ApiTavrinRequestExchangeTop, ApiTavrinResponseExchangeTop> ExchangeTop = new("exchange/top");
    /// <summary>
    /// RoadMenu.TakeKit uses this to open a new player's kit: it sends a consumeItemList with one
    /// entry, holding the kit's itemId and rarity and a quantity of 1. The machine list is read
    /// anew only after that, so the launcher relies on the machine being there once this command is
    /// complete.
    /// </summary>
    public static readonly Command<ApiTavrinRequestItemConsume, ApiTavrinResponseItemConsume> ItemConsume = new("item/consume");
    public static readonly Command<ApiTavrinRequestItemEvolution, ApiTavrinResponseItemEvolution> ItemEvolution = new("item/evolution");
    public static readonly Command<ApiTavrinRequestItemItemList, ApiTavrinResponseItemItemList> ItemItemList = new("item/itemList");
    /// <summary>
    /// Items with an instance and other items are sold by different commands with different
    /// requests. The storage/ group has only the form for instances, so there is no
    /// storage/sellItem to find.
    /// </summary>
    public static readonly Command<ApiTavrinRequestItemSellInstanceItem, ApiTavrinResponseItemSellInstanceItem> ItemSellInstanceItem = new(
        "item/sellInstanceItem"
    );
    public static readonly Command<ApiTavrinRequestItemSellItem, ApiTavrinResponseItemSellItem> ItemSellItem = new("item/sellItem");
    /// <summary>
    /// The storage group has an updateStatus too. Both take their own requests, and which of them
    /// is right depends on where the item lies.
    /// </summary>
    public static readonly Command<ApiTavrinRequestItemUpdateStatus, ApiTavrinResponseItemUpdateStatus> ItemUpdateStatus = new(
        "item/updateStatus"
    );
    /// <summary>
    /// Beside this stands tutorial/lotteryExecute with types of its own. A change to the lottery
    /// that should also hold in the tutorial has to be made for both.
    /// </summary>
    public static readonly Command<ApiTavrinRequestLotteryExecute, ApiTavrinResponseLotteryExecute> LotteryExecute = new("lottery/execute");
    public static readonly Command<ApiTavrinRequestLotteryLogList, ApiTavrinResponseLotteryLogList> LotteryLogList = new("lottery/logList");
    /// <summary>
    /// Info and list are separate, with separate requests; neither response contains the type of
    /// the other by declaration, so both have to be looked at when lottery data change.
    /// </summary>
    public static readonly Command<ApiTavrinRequestLotteryLotteryInfo, ApiTavrinResponseLotteryLotteryInfo> LotteryLotteryInfo = new(
        "lottery/lotteryInfo"
    );
    public static readonly Command<ApiTavrinRequestLotteryLotteryList, ApiTavrinResponseLotteryLotteryList> LotteryLotteryList = new(
        "lottery/lotteryList"
    );
    /// <summary>
    /// Among the present commands this is the one with the shared request; the lists and the
    /// receiving commands have their own.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponsePresentCheckPresent> PresentCheckPresent = new(
        "present/checkPresent"
    );
    public static readonly Command<ApiTavrinRequestPresentFilterList, ApiTavrinResponsePresentFilterList> PresentFilterList = new(
        "present/filterList"
    );
    public static readonly Command<ApiTavrinRequestPresentPresentList, ApiTavrinResponsePresentPresentList> PresentPresentList = new(
        "present/presentList"
    );
    /// <summary>
    /// Three paths begin with present/received: this one, receivedAll and receivedLog. They are
    /// kept apart because the key is the entire path; a lookup by beginning would mix two that
    /// receive with one that lists.
    /// </summary>
    public static readonly Command<ApiTavrinRequestPresentReceived, ApiTavrinResponsePresentReceived> PresentReceived = new(
        "present/received"
    );
    public static readonly Command<ApiTavrinRequestPresentReceivedAll, ApiTavrinResponsePresentReceivedAll> PresentReceivedAll = new(
        "present/receivedAll"
    );
    public static readonly Command<ApiTavrinRequestPresentReceivedLog, ApiTavrinResponsePresentReceivedLog> PresentReceivedLog = new(
        "present/receivedLog"
    );
    /// <summary>
    /// The pair with and without AndOpenedParts matches the pair under exchange/, but no types are
    /// shared between the two groups. An addition to the answer with opened parts has to be made in
    /// each.
    /// </summary>
    public static readonly Command<ApiTavrinRequestShopBuyContents, ApiTavrinResponseShopBuyContents> ShopBuyContents = new(
        "shop/buyContents"
    );
    public static readonly Command<
        ApiTavrinRequestShopBuyContentsAndOpenedParts,
        ApiTavrinResponseShopBuyContentsAndOpenedParts
    > ShopBuyContentsAndOpenedParts = new("shop/buyContentsAndOpenedParts");
    /// <summary>
    /// Reading the shop's lineup takes the shared request, while updateLineup below takes its own.
    /// They are different response types as well, so a refreshed lineup isn't delivered as a
    /// ShopLineup answer.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseShopLineup> ShopLineup = new("shop/lineup");
    public static readonly Command<ApiTavrinRequestShopUpdateLineup, ApiTavrinResponseShopUpdateLineup> ShopUpdateLineup = new(
        "shop/updateLineup"
    );
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseStaminaLineup> StaminaLineup = new("stamina/lineup");
    /// <summary>
    /// The lineup above only lists; this command has its own request, which is where a choice from
    /// that lineup has room.
    /// </summary>
    public static readonly Command<ApiTavrinRequestStaminaRecovery, ApiTavrinResponseStaminaRecovery> StaminaRecovery = new(
        "stamina/recovery"
    );
    public static readonly Command<ApiTavrinRequestStorageCount, ApiTavrinResponseStorageCount> StorageCount = new("storage/count");
    public static readonly Command<ApiTavrinRequestStorageExist, ApiTavrinResponseStorageExist> StorageExist = new("storage/exist");
    /// <summary>
    /// One command covers both directions, as the path inOut says, so the direction can't be told
    /// from the path. A receiver has to take it from the request.
    /// </summary>
    public static readonly Command<ApiTavrinRequestStorageInOut, ApiTavrinResponseStorageInOut> StorageInOut = new("storage/inOut");
    public static readonly Command<ApiTavrinRequestStorageItemList, ApiTavrinResponseStorageItemList> StorageItemList = new(
        "storage/itemList"
    );
    public static readonly Command<
        ApiTavrinRequestStorageSellInstanceItem,
        ApiTavrinResponseStorageSellInstanceItem
    > StorageSellInstanceItem = new("storage/sellInstanceItem");
    /// <summary>
    /// The last of the storage commands; compared with item/updateStatus only the place differs in
    /// the name, but the types do too.
    /// </summary>
    public static readonly Command<ApiTavrinRequestStorageUpdateStatus, ApiTavrinResponseStorageUpdateStatus> StorageUpdateStatus = new(
        "storage/updateStatus"
    );
    /// <summary>
    /// Chat is split by place: station, team and userCup each have fetch and post. A new place
    /// needs both commands and its own types, since no general chat/fetch exists for it to fall
    /// back on.
    /// </summary>
    public static readonly Command<ApiTavrinRequestChatStationFetch, ApiTavrinResponseChatStationFetch> ChatStationFetch = new(
        "chat/station/fetch"
    );
    public static readonly Command<ApiTavrinRequestChatStationPost, ApiTavrinResponseChatStationPost> ChatStationPost = new(
        "chat/station/post"
    );
    public static readonly Command<ApiTavrinRequestChatTeamFetch, ApiTavrinResponseChatTeamFetch> ChatTeamFetch = new("chat/team/fetch");
    public static readonly Command<ApiTavrinRequestChatTeamPost, ApiTavrinResponseChatTeamPost> ChatTeamPost = new("chat/team/post");
    /// <summary>
    /// An addition that only the team chat has. It is separate from chat/team/post, so a receiver
    /// can treat a posted record differently without looking into the request.
    /// </summary>
    public static readonly Command<ApiTavrinRequestChatTeamRecordPost, ApiTavrinResponseChatTeamRecordPost> ChatTeamRecordPost = new(
        "chat/team/recordPost"
    );
    public static readonly Command<ApiTavrinRequestChatUserCupFetch, ApiTavrinResponseChatUserCupFetch> ChatUserCupFetch = new(
        "chat/userCup/fetch"
    );
    /// <summary>
    /// Lies under chat/, not under userCup/. The similar userCup/fetch and userCup/create belong to
    /// the cup itself and have different types.
    /// </summary>
    public static readonly Command<ApiTavrinRequestChatUserCupPost, ApiTavrinResponseChatUserCupPost> ChatUserCupPost = new(
        "chat/userCup/post"
    );
    /// <summary>
    /// Commands about the hijack battle lie in two groups: the races here under
    /// race/teamBattle/hijack/, the rest under teamBattle/hijack/. The field names differ only by
    /// the leading Race.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceTeamBattleHijackEntryRace,
        ApiTavrinResponseRaceTeamBattleHijackEntryRace
    > RaceTeamBattleHijackEntryRace = new("race/teamBattle/hijack/entryRace");
    public static readonly Command<
        ApiTavrinRequestRaceTeamBattleHijackRecordSave,
        ApiTavrinResponseRaceTeamBattleHijackRecordSave
    > RaceTeamBattleHijackRecordSave = new("race/teamBattle/hijack/recordSave");
    public static readonly Command<
        ApiTavrinRequestRaceTeamBattleHijackResultInfo,
        ApiTavrinResponseRaceTeamBattleHijackResultInfo
    > RaceTeamBattleHijackResultInfo = new("race/teamBattle/hijack/resultInfo");
    /// <summary>
    /// The only path with five segments. Its name shows why a path can't be rebuilt from a field's
    /// name: TeamBattle and TestRun are one segment each, while Hijack stands between them as
    /// another.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceTeamBattleHijackTestRunEntryRace,
        ApiTavrinResponseRaceTeamBattleHijackTestRunEntryRace
    > RaceTeamBattleHijackTestRunEntryRace = new("race/teamBattle/hijack/testRun/entryRace");
    /// <summary>
    /// Here teamCourse is one segment, while the group further down writes team/course/.
    /// RaceTeamCourseEntryRace and TeamCourseGetRanking look as if they shared a segment, but their
    /// paths don't.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestRaceTeamCourseEntryRace,
        ApiTavrinResponseRaceTeamCourseEntryRace
    > RaceTeamCourseEntryRace = new("race/teamCourse/entryRace");
    public static readonly Command<
        ApiTavrinRequestRaceTeamCourseGetUseStamina,
        ApiTavrinResponseRaceTeamCourseGetUseStamina
    > RaceTeamCourseGetUseStamina = new("race/teamCourse/getUseStamina");
    public static readonly Command<
        ApiTavrinRequestRaceTeamCourseResultInfo,
        ApiTavrinResponseRaceTeamCourseResultInfo
    > RaceTeamCourseResultInfo = new("race/teamCourse/resultInfo");
    public static readonly Command<ApiTavrinRequestTeamConfirmBadge, ApiTavrinResponseTeamConfirmBadge> TeamConfirmBadge = new(
        "team/confirmBadge"
    );
    /// <summary>
    /// Deleting the team's course, listing the members' courses, and reading or resetting the
    /// ranking all use the shared request. So the course isn't named in a field of their own; only
    /// getRecordMachine and setTeamCourse have request types for that.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamCourseDeleteTeamCourse> TeamCourseDeleteTeamCourse = new(
        "team/course/deleteTeamCourse"
    );
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamCourseGetMemberCourseList> TeamCourseGetMemberCourseList = new(
        "team/course/getMemberCourseList"
    );
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamCourseGetRanking> TeamCourseGetRanking = new(
        "team/course/getRanking"
    );
    public static readonly Command<
        ApiTavrinRequestTeamCourseGetRecordMachine,
        ApiTavrinResponseTeamCourseGetRecordMachine
    > TeamCourseGetRecordMachine = new("team/course/getRecordMachine");
    /// <summary>
    /// It changes something with the same request type that getRanking above uses for reading. With
    /// equal request types the compiler gives no warning if the two commands are swapped, except
    /// where the response is used.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamCourseResetRanking> TeamCourseResetRanking = new(
        "team/course/resetRanking"
    );
    /// <summary>
    /// myCourse/setTeamCourse also exists, with its own types. Both paths have to be considered
    /// when the rules for choosing a team's course change.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestTeamCourseSetTeamCourse,
        ApiTavrinResponseTeamCourseSetTeamCourse
    > TeamCourseSetTeamCourse = new("team/course/setTeamCourse");
    public static readonly Command<ApiTavrinRequestTeamCreate, ApiTavrinResponseTeamCreate> TeamCreate = new("team/create");
    /// <summary>
    /// Three commands deal with the sub leader: decide, dismissal and return. The last, further
    /// down, takes the shared request, while this one and dismissal have their own.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamDecideSubLeader, ApiTavrinResponseTeamDecideSubLeader> TeamDecideSubLeader = new(
        "team/decideSubLeader"
    );
    /// <summary>
    /// Deleting, leaving, forced leaving and transferring are separate commands with separate
    /// requests. Each can thus be permitted by its own rule without a look at a parameter.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamDelete, ApiTavrinResponseTeamDelete> TeamDelete = new("team/delete");
    public static readonly Command<ApiTavrinRequestTeamDismissalSubLeader, ApiTavrinResponseTeamDismissalSubLeader> TeamDismissalSubLeader =
        new("team/dismissalSubLeader");
    public static readonly Command<ApiTavrinRequestTeamForceLeave, ApiTavrinResponseTeamForceLeave> TeamForceLeave = new("team/forceLeave");
    /// <summary>
    /// Uses the shared request, so the command has no type in which a page or a particular team
    /// could be given.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamHistory> TeamHistory = new("team/history");
    public static readonly Command<ApiTavrinRequestTeamInviteApproval, ApiTavrinResponseTeamInviteApproval> TeamInviteApproval = new(
        "team/invite/approval"
    );
    public static readonly Command<ApiTavrinRequestTeamInviteCancel, ApiTavrinResponseTeamInviteCancel> TeamInviteCancel = new(
        "team/invite/cancel"
    );
    public static readonly Command<ApiTavrinRequestTeamInviteCheck, ApiTavrinResponseTeamInviteCheck> TeamInviteCheck = new(
        "team/invite/check"
    );
    /// <summary>
    /// Invitations have both refuse, here, and reject, below, as different commands with different
    /// types. Requests to join have only reject. Treating the two words as one would leave one of
    /// the paths unanswered.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamInviteRefuse, ApiTavrinResponseTeamInviteRefuse> TeamInviteRefuse = new(
        "team/invite/refuse"
    );
    public static readonly Command<ApiTavrinRequestTeamInviteReject, ApiTavrinResponseTeamInviteReject> TeamInviteReject = new(
        "team/invite/reject"
    );
    /// <summary>
    /// Invitations and requests to join use partly the same last segments: approval, cancel, reject
    /// and request. The segment invite or join tells which direction is meant, and the types are
    /// separate too.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamInviteRequest, ApiTavrinResponseTeamInviteRequest> TeamInviteRequest = new(
        "team/invite/request"
    );
    /// <summary>
    /// Words are also checked by courseEdit/isNgWord, with a different request and response.
    /// Neither check covers the other's callers.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamIsNgWord, ApiTavrinResponseTeamIsNgWord> TeamIsNgWord = new("team/isNgWord");
    /// <summary>
    /// The shared request carries no member of its own choosing, so the question is put without
    /// naming one in a type of this command.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamIsTeamLeader> TeamIsTeamLeader = new("team/isTeamLeader");
    public static readonly Command<ApiTavrinRequestTeamJoinApproval, ApiTavrinResponseTeamJoinApproval> TeamJoinApproval = new(
        "team/join/approval"
    );
    public static readonly Command<ApiTavrinRequestTeamJoinCancel, ApiTavrinResponseTeamJoinCancel> TeamJoinCancel = new(
        "team/join/cancel"
    );
    public static readonly Command<ApiTavrinRequestTeamJoinReject, ApiTavrinResponseTeamJoinReject> TeamJoinReject = new(
        "team/join/reject"
    );
    public static readonly Command<ApiTavrinRequestTeamJoinRequest, ApiTavrinResponseTeamJoinRequest> TeamJoinRequest = new(
        "team/join/request"
    );
    public static readonly Command<ApiTavrinRequestTeamLeave, ApiTavrinResponseTeamLeave> TeamLeave = new("team/leave");
    public static readonly Command<ApiTavrinRequestTeamRentalDelete, ApiTavrinResponseTeamRentalDelete> TeamRentalDelete = new(
        "team/rental/delete"
    );
    public static readonly Command<ApiTavrinRequestTeamRentalList, ApiTavrinResponseTeamRentalList> TeamRentalList = new(
        "team/rental/list"
    );
    public static readonly Command<ApiTavrinRequestTeamRentalSet, ApiTavrinResponseTeamRentalSet> TeamRentalSet = new("team/rental/set");
    /// <summary>
    /// Takes the shared request, in contrast to decideSubLeader and dismissalSubLeader, which have
    /// request types that can name a member.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseTeamReturnSubLeader> TeamReturnSubLeader = new(
        "team/returnSubLeader"
    );
    public static readonly Command<ApiTavrinRequestTeamSearch, ApiTavrinResponseTeamSearch> TeamSearch = new("team/search");
    public static readonly Command<ApiTavrinRequestTeamSet, ApiTavrinResponseTeamSet> TeamSet = new("team/set");
    public static readonly Command<ApiTavrinRequestTeamSimpleHome, ApiTavrinResponseTeamSimpleHome> TeamSimpleHome = new(
        "team/simple/home"
    );
    /// <summary>
    /// This gives the conditions, while team/search does the search with another request. Only the
    /// conditions lie under team/simple/.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestTeamSimpleSearchConditions,
        ApiTavrinResponseTeamSimpleSearchConditions
    > TeamSimpleSearchConditions = new("team/simple/searchConditions");
    public static readonly Command<ApiTavrinRequestTeamTransfer, ApiTavrinResponseTeamTransfer> TeamTransfer = new("team/transfer");
    /// <summary>
    /// Beginning with teamBattle and not with race, these commands cover what surrounds the hijack
    /// races: base, entry, machine, courses, rankings and results. A client needs both groups for
    /// the whole mode.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamBattleHijackBase, ApiTavrinResponseTeamBattleHijackBase> TeamBattleHijackBase = new(
        "teamBattle/hijack/base"
    );
    public static readonly Command<ApiTavrinRequestTeamBattleHijackEntry, ApiTavrinResponseTeamBattleHijackEntry> TeamBattleHijackEntry =
        new("teamBattle/hijack/entry");
    public static readonly Command<
        ApiTavrinRequestTeamBattleHijackMachine,
        ApiTavrinResponseTeamBattleHijackMachine
    > TeamBattleHijackMachine = new("teamBattle/hijack/machine");
    public static readonly Command<
        ApiTavrinRequestTeamBattleHijackMemberCourseList,
        ApiTavrinResponseTeamBattleHijackMemberCourseList
    > TeamBattleHijackMemberCourseList = new("teamBattle/hijack/memberCourseList");
    /// <summary>
    /// Rankings and results exist once for the period and once for the round, four commands in all
    /// with four pairs of types. The scope is in the path, so a request for one never returns the
    /// other.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestTeamBattleHijackPeriodRankingList,
        ApiTavrinResponseTeamBattleHijackPeriodRankingList
    > TeamBattleHijackPeriodRankingList = new("teamBattle/hijack/periodRankingList");
    public static readonly Command<
        ApiTavrinRequestTeamBattleHijackPeriodResult,
        ApiTavrinResponseTeamBattleHijackPeriodResult
    > TeamBattleHijackPeriodResult = new("teamBattle/hijack/periodResult");
    public static readonly Command<
        ApiTavrinRequestTeamBattleHijackRoundRankingList,
        ApiTavrinResponseTeamBattleHijackRoundRankingList
    > TeamBattleHijackRoundRankingList = new("teamBattle/hijack/roundRankingList");
    public static readonly Command<
        ApiTavrinRequestTeamBattleHijackRoundResult,
        ApiTavrinResponseTeamBattleHijackRoundResult
    > TeamBattleHijackRoundResult = new("teamBattle/hijack/roundResult");
    /// <summary>
    /// A group of its own, teamPoint, and not team/point/. UserCupReceiveReward ends the same way
    /// but belongs to userCup/receiveReward.
    /// </summary>
    public static readonly Command<ApiTavrinRequestTeamPointReceiveReward, ApiTavrinResponseTeamPointReceiveReward> TeamPointReceiveReward =
        new("teamPoint/receiveReward");
    public static readonly Command<
        ApiTavrinRequestRaceUserCupCheckMachine,
        ApiTavrinResponseRaceUserCupCheckMachine
    > RaceUserCupCheckMachine = new("race/userCup/checkMachine");
    public static readonly Command<ApiTavrinRequestRaceUserCupEntryRace, ApiTavrinResponseRaceUserCupEntryRace> RaceUserCupEntryRace = new(
        "race/userCup/entryRace"
    );
    /// <summary>
    /// Entry and forced start lie under race/userCup/, while creating and finding cups lie under
    /// userCup/. The commands of the first group need the leading race/ segment, or Find gives null
    /// for them.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceUserCupForceStart, ApiTavrinResponseRaceUserCupForceStart> RaceUserCupForceStart =
        new("race/userCup/forceStart");
    /// <summary>
    /// Three commands have similar names for a cup's outcome: race/userCup/result here,
    /// race/userCup/resultInfo below, and userCup/raceResult. Their response types all differ, so
    /// they can't be merged without changing the callers.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceUserCupResult, ApiTavrinResponseRaceUserCupResult> RaceUserCupResult = new(
        "race/userCup/result"
    );
    public static readonly Command<ApiTavrinRequestRaceUserCupResultInfo, ApiTavrinResponseRaceUserCupResultInfo> RaceUserCupResultInfo =
        new("race/userCup/resultInfo");
    /// <summary>
    /// Confirming and creating are two calls with separate requests. The confirmation doesn't
    /// create by declaration, and what it was asked about isn't handed on to the second call here.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserCupConfirmCreate, ApiTavrinResponseUserCupConfirmCreate> UserCupConfirmCreate = new(
        "userCup/confirmCreate"
    );
    public static readonly Command<ApiTavrinRequestUserCupCreate, ApiTavrinResponseUserCupCreate> UserCupCreate = new("userCup/create");
    public static readonly Command<ApiTavrinRequestUserCupEntryUserList, ApiTavrinResponseUserCupEntryUserList> UserCupEntryUserList = new(
        "userCup/entryUserList"
    );
    public static readonly Command<ApiTavrinRequestUserCupFetch, ApiTavrinResponseUserCupFetch> UserCupFetch = new("userCup/fetch");
    public static readonly Command<ApiTavrinRequestUserCupFilterList, ApiTavrinResponseUserCupFilterList> UserCupFilterList = new(
        "userCup/filterList"
    );
    /// <summary>
    /// Cups are got in three ways: by get, by room id and by user id. The key to search by is
    /// chosen through the command, and each has its own response type.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserCupGet, ApiTavrinResponseUserCupGet> UserCupGet = new("userCup/get");
    public static readonly Command<ApiTavrinRequestUserCupGetByRoomId, ApiTavrinResponseUserCupGetByRoomId> UserCupGetByRoomId = new(
        "userCup/getByRoomId"
    );
    public static readonly Command<ApiTavrinRequestUserCupGetByUserId, ApiTavrinResponseUserCupGetByUserId> UserCupGetByUserId = new(
        "userCup/getByUserId"
    );
    public static readonly Command<ApiTavrinRequestUserCupInviteTeam, ApiTavrinResponseUserCupInviteTeam> UserCupInviteTeam = new(
        "userCup/inviteTeam"
    );
    public static readonly Command<ApiTavrinRequestUserCupPlanList, ApiTavrinResponseUserCupPlanList> UserCupPlanList = new(
        "userCup/planList"
    );
    /// <summary>
    /// Stations have a polling command too, at ugc/station/polling. They share no types, so the
    /// code that repeats the calls has to know which response it waits for.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUserCupPolling, ApiTavrinResponseUserCupPolling> UserCupPolling = new("userCup/polling");
    public static readonly Command<ApiTavrinRequestUserCupRaceResult, ApiTavrinResponseUserCupRaceResult> UserCupRaceResult = new(
        "userCup/raceResult"
    );
    public static readonly Command<ApiTavrinRequestUserCupReceiveReward, ApiTavrinResponseUserCupReceiveReward> UserCupReceiveReward = new(
        "userCup/receiveReward"
    );
    /// <summary>
    /// Under userCup/simple/ this one takes the shared request, while the history and the search
    /// have their own.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUserCupSimpleEntryList> UserCupSimpleEntryList = new(
        "userCup/simple/entryList"
    );
    public static readonly Command<
        ApiTavrinRequestUserCupSimpleHistoryList,
        ApiTavrinResponseUserCupSimpleHistoryList
    > UserCupSimpleHistoryList = new("userCup/simple/historyList");
    public static readonly Command<ApiTavrinRequestUserCupSimpleSearch, ApiTavrinResponseUserCupSimpleSearch> UserCupSimpleSearch = new(
        "userCup/simple/search"
    );
    /// <summary>
    /// Three neighbouring groups are easy to confuse: race/ugc, race/ugcBattle and race/ugcTest.
    /// Each has its own entry; of the three, only ugcBattle also has resultInfo and nice.
    /// </summary>
    public static readonly Command<ApiTavrinRequestRaceUgcEntryRace, ApiTavrinResponseRaceUgcEntryRace> RaceUgcEntryRace = new(
        "race/ugc/entryRace"
    );
    public static readonly Command<ApiTavrinRequestRaceUgcBattleEntryRace, ApiTavrinResponseRaceUgcBattleEntryRace> RaceUgcBattleEntryRace =
        new("race/ugcBattle/entryRace");
    public static readonly Command<ApiTavrinRequestRaceUgcBattleNice, ApiTavrinResponseRaceUgcBattleNice> RaceUgcBattleNice = new(
        "race/ugcBattle/nice"
    );
    public static readonly Command<
        ApiTavrinRequestRaceUgcBattleResultInfo,
        ApiTavrinResponseRaceUgcBattleResultInfo
    > RaceUgcBattleResultInfo = new("race/ugcBattle/resultInfo");
    public static readonly Command<ApiTavrinRequestRaceUgcTestEntryRace, ApiTavrinResponseRaceUgcTestEntryRace> RaceUgcTestEntryRace = new(
        "race/ugcTest/entryRace"
    );
    /// <summary>
    /// The response type says ChallengeChallengeList where the field and path have only
    /// challenge/list. The field follows the path, so searching for the command by its response
    /// type's name finds the type and not the field.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcChallengeChallengeList> UgcChallengeList = new(
        "ugc/challenge/list"
    );
    /// <summary>
    /// Reading and resetting the challenge both send the shared request; the path is what tells a
    /// harmless read from a change.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcChallengeReset> UgcChallengeReset = new("ugc/challenge/reset");
    public static readonly Command<ApiTavrinRequestUgcCheckMachine, ApiTavrinResponseUgcCheckMachine> UgcCheckMachine = new(
        "ugc/checkMachine"
    );
    public static readonly Command<ApiTavrinRequestUgcCheckText, ApiTavrinResponseUgcCheckText> UgcCheckText = new("ugc/checkText");
    public static readonly Command<ApiTavrinRequestUgcConfirmRegulation, ApiTavrinResponseUgcConfirmRegulation> UgcConfirmRegulation = new(
        "ugc/confirmRegulation"
    );
    /// <summary>
    /// Create and delete directly under ugc/ are different from ugc/station/create and
    /// ugc/station/delete. A missing station segment gives a valid command with another meaning,
    /// not a failed lookup.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUgcCreate, ApiTavrinResponseUgcCreate> UgcCreate = new("ugc/create");
    public static readonly Command<ApiTavrinRequestUgcDelete, ApiTavrinResponseUgcDelete> UgcDelete = new("ugc/delete");
    public static readonly Command<ApiTavrinRequestUgcDetailInfo, ApiTavrinResponseUgcDetailInfo> UgcDetailInfo = new("ugc/detailInfo");
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcMapGetOfficialStations> UgcMapGetOfficialStations = new(
        "ugc/map/getOfficialStations"
    );
    /// <summary>
    /// The list of official stations above uses the shared request, while this one has its own and
    /// so can name what it asks about.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUgcMapGetStationCourse, ApiTavrinResponseUgcMapGetStationCourse> UgcMapGetStationCourse =
        new("ugc/map/getStationCourse");
    public static readonly Command<ApiTavrinRequestUgcPlayInfo, ApiTavrinResponseUgcPlayInfo> UgcPlayInfo = new("ugc/playInfo");
    public static readonly Command<ApiTavrinRequestUgcPrefectureLevelInfo, ApiTavrinResponseUgcPrefectureLevelInfo> UgcPrefectureLevelInfo =
        new("ugc/prefectureLevelInfo");
    public static readonly Command<ApiTavrinRequestUgcRaceSlotList, ApiTavrinResponseUgcRaceSlotList> UgcRaceSlotList = new(
        "ugc/raceSlotList"
    );
    public static readonly Command<ApiTavrinRequestUgcRecommendation, ApiTavrinResponseUgcRecommendation> UgcRecommendation = new(
        "ugc/recommendation"
    );
    public static readonly Command<ApiTavrinRequestUgcRegulationList, ApiTavrinResponseUgcRegulationList> UgcRegulationList = new(
        "ugc/regulationList"
    );
    /// <summary>
    /// Setting a time attack lies directly under ugc/, as does its plan list, but the rankings have
    /// the segment timeAttackRanking.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUgcSetTimeAttack, ApiTavrinResponseUgcSetTimeAttack> UgcSetTimeAttack = new(
        "ugc/setTimeAttack"
    );
    /// <summary>
    /// The event is read with the shared request, and so is the flag set two commands further down.
    /// Only stampRally/home has a request type of its own.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcStampRallyGetStampRallyEvent> UgcStampRallyGetStampRallyEvent =
        new("ugc/stampRally/getStampRallyEvent");
    public static readonly Command<ApiTavrinRequestUgcStampRallyHome, ApiTavrinResponseUgcStampRallyHome> UgcStampRallyHome = new(
        "ugc/stampRally/home"
    );
    /// <summary>
    /// The shared request holds no command-specific value for the flag, so the call itself is the
    /// message.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcStampRallySetUpAdFlag> UgcStampRallySetUpAdFlag = new(
        "ugc/stampRally/setUpAdFlag"
    );
    public static readonly Command<ApiTavrinRequestUgcStationCreate, ApiTavrinResponseUgcStationCreate> UgcStationCreate = new(
        "ugc/station/create"
    );
    public static readonly Command<ApiTavrinRequestUgcStationDelete, ApiTavrinResponseUgcStationDelete> UgcStationDelete = new(
        "ugc/station/delete"
    );
    public static readonly Command<ApiTavrinRequestUgcStationFavoriteAdd, ApiTavrinResponseUgcStationFavoriteAdd> UgcStationFavoriteAdd =
        new("ugc/station/favorite/add");
    public static readonly Command<
        ApiTavrinRequestUgcStationFavoriteDelete,
        ApiTavrinResponseUgcStationFavoriteDelete
    > UgcStationFavoriteDelete = new("ugc/station/favorite/delete");
    /// <summary>
    /// The list takes the shared request, while add and delete have their own types in which a
    /// station can be named.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcStationFavoriteList> UgcStationFavoriteList = new(
        "ugc/station/favorite/list"
    );
    public static readonly Command<ApiTavrinRequestUgcStationHome, ApiTavrinResponseUgcStationHome> UgcStationHome = new(
        "ugc/station/home"
    );
    public static readonly Command<ApiTavrinRequestUgcStationLevelUp, ApiTavrinResponseUgcStationLevelUp> UgcStationLevelUp = new(
        "ugc/station/levelUp"
    );
    /// <summary>
    /// Field and path say list/ids, the types say ListByIds. The same holds for kind and tagIds
    /// below. Whoever renames one to match the other should remember that only the path string is
    /// the key.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUgcStationListByIds, ApiTavrinResponseUgcStationListByIds> UgcStationListIds = new(
        "ugc/station/list/ids"
    );
    public static readonly Command<ApiTavrinRequestUgcStationListByKind, ApiTavrinResponseUgcStationListByKind> UgcStationListKind = new(
        "ugc/station/list/kind"
    );
    /// <summary>
    /// The capital in tagIds belongs to the key, so Find("ugc/station/list/tagids") gives null.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUgcStationListByTagIds, ApiTavrinResponseUgcStationListByTagIds> UgcStationListTagIds =
        new("ugc/station/list/tagIds");
    public static readonly Command<ApiTavrinRequestUgcStationPolling, ApiTavrinResponseUgcStationPolling> UgcStationPolling = new(
        "ugc/station/polling"
    );
    public static readonly Command<ApiTavrinRequestUgcStationProfile, ApiTavrinResponseUgcStationProfile> UgcStationProfile = new(
        "ugc/station/profile"
    );
    public static readonly Command<ApiTavrinRequestUgcStationRegular, ApiTavrinResponseUgcStationRegular> UgcStationRegular = new(
        "ugc/station/regular"
    );
    /// <summary>
    /// Transfers a station, while team/transfer is a team's command; the requests are different
    /// types.
    /// </summary>
    public static readonly Command<ApiTavrinRequestUgcStationTransfer, ApiTavrinResponseUgcStationTransfer> UgcStationTransfer = new(
        "ugc/station/transfer"
    );
    public static readonly Command<ApiTavrinRequestUgcStationUpdate, ApiTavrinResponseUgcStationUpdate> UgcStationUpdate = new(
        "ugc/station/update"
    );
    public static readonly Command<ApiTavrinRequestUgcStationUserTrack, ApiTavrinResponseUgcStationUserTrack> UgcStationUserTrack = new(
        "ugc/station/userTrack"
    );
    public static readonly Command<ApiTavrinRequestUgcTimeAttackPlanList, ApiTavrinResponseUgcTimeAttackPlanList> UgcTimeAttackPlanList =
        new("ugc/timeAttackPlanList");
    /// <summary>
    /// Its request type also serves the two ranking commands below. Adding a field for the overall
    /// rank alone would offer it to the own rank and the remuneration content as well.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestUgcTimeAttackRankingOverallRank,
        ApiTavrinResponseUgcTimeAttackRankingOverallRank
    > UgcTimeAttackRankingOverallRank = new("ugc/timeAttackRanking/overallRank");
    /// <summary>
    /// The path repeats ranking, in timeAttackRanking and again in rankingSelfRank, and the field
    /// follows it. The response type has the shorter SelfRank. The request is borrowed from the
    /// overall rank.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestUgcTimeAttackRankingOverallRank,
        ApiTavrinResponseUgcTimeAttackRankingSelfRank
    > UgcTimeAttackRankingRankingSelfRank = new("ugc/timeAttackRanking/rankingSelfRank");
    /// <summary>
    /// Differs from the overall rank only in path and response, since the request is the same type.
    /// One filled request would therefore compile for any of the three.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestUgcTimeAttackRankingOverallRank,
        ApiTavrinResponseUgcTimeAttackRankingRemunerationContent
    > UgcTimeAttackRankingRemunerationContent = new("ugc/timeAttackRanking/remunerationContent");
    public static readonly Command<ApiTavrinRequestUgcTournamentEntry, ApiTavrinResponseUgcTournamentEntry> UgcTournamentEntry = new(
        "ugc/tournament/entry"
    );
    /// <summary>
    /// Information is asked for with the shared request, while an entry needs its own type above.
    /// So the info command can't name a particular tournament through a field of its own.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseUgcTournamentInfo> UgcTournamentInfo = new("ugc/tournament/info");
    public static readonly Command<ApiTavrinRequestUgcUpdateDescription, ApiTavrinResponseUgcUpdateDescription> UgcUpdateDescription = new(
        "ugc/updateDescription"
    );
    public static readonly Command<ApiTavrinRequestCourseEditIsNgWord, ApiTavrinResponseCourseEditIsNgWord> CourseEditIsNgWord = new(
        "courseEdit/isNgWord"
    );
    /// <summary>
    /// Presets of courses, unlike preset/presetList, which is another command with another
    /// response.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCourseEditPresetList, ApiTavrinResponseCourseEditPresetList> CourseEditPresetList = new(
        "courseEdit/presetList"
    );
    public static readonly Command<ApiTavrinRequestCourseEditStart, ApiTavrinResponseCourseEditStart> CourseEditStart = new(
        "courseEdit/start"
    );
    /// <summary>
    /// Uploading lies in the courseEdit group, while saving is myCourse/save. They are two paths
    /// with two request types, and neither leads to the other here.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCourseEditUpload, ApiTavrinResponseCourseEditUpload> CourseEditUpload = new(
        "courseEdit/upload"
    );
    /// <summary>
    /// Another buyContents stands under shop/. The course shop has no form with AndOpenedParts, so
    /// its answers come in one response type.
    /// </summary>
    public static readonly Command<ApiTavrinRequestCourseShopBuyContents, ApiTavrinResponseCourseShopBuyContents> CourseShopBuyContents =
        new("courseShop/buyContents");
    public static readonly Command<ApiTavrinRequestCourseShopLineup, ApiTavrinResponseCourseShopLineup> CourseShopLineup = new(
        "courseShop/lineup"
    );
    public static readonly Command<ApiTavrinRequestMyCourseCreate, ApiTavrinResponseMyCourseCreate> MyCourseCreate = new("myCourse/create");
    public static readonly Command<ApiTavrinRequestMyCourseDelete, ApiTavrinResponseMyCourseDelete> MyCourseDelete = new("myCourse/delete");
    /// <summary>
    /// The same last segment as team/course/deleteTeamCourse, but this one has its own request,
    /// while the other uses the shared one. Code that moves from one to the other has to change
    /// what it sends, not just the path.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestMyCourseDeleteTeamCourse,
        ApiTavrinResponseMyCourseDeleteTeamCourse
    > MyCourseDeleteTeamCourse = new("myCourse/deleteTeamCourse");
    /// <summary>
    /// A test course is deleted, got and set by three commands, each with its own request. For the
    /// team's course this group has only delete and set.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestMyCourseDeleteTestCourse,
        ApiTavrinResponseMyCourseDeleteTestCourse
    > MyCourseDeleteTestCourse = new("myCourse/deleteTestCourse");
    public static readonly Command<
        ApiTavrinRequestMyCourseGetCourseForTutorial,
        ApiTavrinResponseMyCourseGetCourseForTutorial
    > MyCourseGetCourseForTutorial = new("myCourse/getCourseForTutorial");
    public static readonly Command<ApiTavrinRequestMyCourseGetTestCourse, ApiTavrinResponseMyCourseGetTestCourse> MyCourseGetTestCourse =
        new("myCourse/getTestCourse");
    /// <summary>
    /// Just list, without repeating the group's name, while other groups write itemList or
    /// machineList. The habit of doubling would give myCourse/myCourseList, which Find doesn't
    /// know.
    /// </summary>
    public static readonly Command<ApiTavrinRequestMyCourseList, ApiTavrinResponseMyCourseList> MyCourseList = new("myCourse/list");
    public static readonly Command<ApiTavrinRequestMyCourseSave, ApiTavrinResponseMyCourseSave> MyCourseSave = new("myCourse/save");
    public static readonly Command<ApiTavrinRequestMyCourseSetTeamCourse, ApiTavrinResponseMyCourseSetTeamCourse> MyCourseSetTeamCourse =
        new("myCourse/setTeamCourse");
    public static readonly Command<ApiTavrinRequestMyCourseSetTestCourse, ApiTavrinResponseMyCourseSetTestCourse> MyCourseSetTestCourse =
        new("myCourse/setTestCourse");
    public static readonly Command<ApiTavrinRequestBadgeBadgeList, ApiTavrinResponseBadgeBadgeList> BadgeBadgeList = new("badge/badgeList");
    public static readonly Command<ApiTavrinRequestBannerBannerList, ApiTavrinResponseBannerBannerList> BannerBannerList = new(
        "banner/bannerList"
    );
    public static readonly Command<ApiTavrinRequestFriendFollow, ApiTavrinResponseFriendFollow> FriendFollow = new("friend/follow");
    public static readonly Command<ApiTavrinRequestFriendFollowList, ApiTavrinResponseFriendFollowList> FriendFollowList = new(
        "friend/followList"
    );
    public static readonly Command<ApiTavrinRequestFriendRemove, ApiTavrinResponseFriendRemove> FriendRemove = new("friend/remove");
    /// <summary>
    /// Despite its last segment this doesn't log anyone in: that is user/login, with
    /// Session.NotNeeded. Here the setting is left at the default.
    /// </summary>
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseLoginBonusLogin> LoginBonusLogin = new("loginBonus/login");
    public static readonly Command<ApiTavrinRequest, ApiTavrinResponseMissionAchievementNoticeList> MissionAchievementNoticeList = new(
        "mission/achievementNoticeList"
    );
    /// <summary>
    /// All at once by one command, a single one by clearMission below. The types are separate, so
    /// the answer for all can't be read as the answer for one.
    /// </summary>
    public static readonly Command<ApiTavrinRequestMissionAllClearMission, ApiTavrinResponseMissionAllClearMission> MissionAllClearMission =
        new("mission/allClearMission");
    public static readonly Command<ApiTavrinRequestMissionCampaignList, ApiTavrinResponseMissionCampaignList> MissionCampaignList = new(
        "mission/campaignList"
    );
    public static readonly Command<ApiTavrinRequestMissionClearMission, ApiTavrinResponseMissionClearMission> MissionClearMission = new(
        "mission/clearMission"
    );
    /// <summary>
    /// The countUp commands name what is counted in the path itself, one command for each thing. A
    /// further thing to count needs a new path and a new field here.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestMissionCountUpCheckHintsTipsRaceOfficial,
        ApiTavrinResponseMissionCountUpCheckHintsTipsRaceOfficial
    > MissionCountUpCheckHintsTipsRaceOfficial = new("mission/countUp/checkHintsTipsRaceOfficial");
    public static readonly Command<
        ApiTavrinRequestMissionCountUpCheckShop,
        ApiTavrinResponseMissionCountUpCheckShop
    > MissionCountUpCheckShop = new("mission/countUp/checkShop");
    public static readonly Command<ApiTavrinRequestMissionMissionList, ApiTavrinResponseMissionMissionList> MissionMissionList = new(
        "mission/missionList"
    );
    /// <summary>
    /// A count as well, but in a group of its own and not under mission/countUp/, so code that
    /// treats the mission group as a whole doesn't include it.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestReminderCountUpReminder,
        ApiTavrinResponseReminderCountUpReminder
    > ReminderCountUpReminder = new("reminder/countUpReminder");
    public static readonly Command<ApiTavrinRequestUserProfileInfo, ApiTavrinResponseUserProfileInfo> UserProfileInfo = new(
        "user/profile/info"
    );
    /// <summary>
    /// The shorter user/achievement is a different command with a different response; profile/
    /// marks the commands that belong to a profile.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestUserProfileRaceAchievement,
        ApiTavrinResponseUserProfileRaceAchievement
    > UserProfileRaceAchievement = new("user/profile/raceAchievement");
    public static readonly Command<ApiTavrinRequestUserProfileRaceHistory, ApiTavrinResponseUserProfileRaceHistory> UserProfileRaceHistory =
        new("user/profile/raceHistory");
    /// <summary>
    /// Profile updates are split into machine id, status, display data and icon. Each is a command
    /// of its own, so changing several of them takes several calls.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestUserProfileUpdateProfileMachineId,
        ApiTavrinResponseUserProfileUpdateProfileMachineId
    > UserProfileUpdateProfileMachineId = new("user/profile/updateProfileMachineId");
    public static readonly Command<
        ApiTavrinRequestUserProfileUpdateProfileStatus,
        ApiTavrinResponseUserProfileUpdateProfileStatus
    > UserProfileUpdateProfileStatus = new("user/profile/updateProfileStatus");
    public static readonly Command<
        ApiTavrinRequestUserProfileUpdateProfileUserDisplayData,
        ApiTavrinResponseUserProfileUpdateProfileUserDisplayData
    > UserProfileUpdateProfileUserDisplayData = new("user/profile/updateProfileUserDisplayData");
    /// <summary>
    /// New commands belong above the table that follows. A field set later would still be null when
    /// the table's initializer reads it, and taking its Path would fail. Two commands with the same
    /// path make ToDictionary throw, and a public static field of another kind fails at the cast.
    /// Any of these stops the whole class from loading and not just the one command.
    /// </summary>
    public static readonly Command<
        ApiTavrinRequestUserProfileUpdateProfileUserIcon,
        ApiTavrinResponseUserProfileUpdateProfileUserIcon
    > UserProfileUpdateProfileUserIcon = new("user/profile/updateProfileUserIcon");

    // After the commands: they are set from the top down.
    private static readonly Dictionary<string, Command> s_by_path = typeof(Api)
        .GetFields(BindingFlags.Public | BindingFlags.Static)
        .Select(static field => (Command)field.GetValue(null)!)
        .ToDictionary(static command => command.Path);

    /// <summary>
    /// Gives a view of the table's values and not a copy. The order isn't promised by the
    /// dictionary, so a caller that needs the order of declaration or of the alphabet has to sort.
    /// The private table itself isn't among the values, because only public fields are collected.
    /// </summary>
    public static IReadOnlyCollection<Command> All => s_by_path.Values;

    /// <summary>
    /// Gives null for an unknown path, which the caller has to handle, and throws for a null path.
    /// The path must match to the letter: "item/consume" finds ItemConsume, while "Item/Consume"
    /// and "/item/consume" find nothing. What it returns is the untyped Command, so the request and
    /// response types are no longer known to the compiler.
    /// </summary>
    public static Command? Find(string path) => s_by_path.GetValueOrDefault(path);
}
