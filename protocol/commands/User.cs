using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"user/achievement"</summary>
public class ApiTavrinRequestUserAchievement : ApiTavrinRequest
{
    public long targetUserId; // the own account id
}

/// <summary>"user/achievement"</summary>
public class ApiTavrinResponseUserAchievement : ApiTavrinResponse
{
    public int currentSeasonPoint; // season points of the current season
    public int totalSeasonPoint; // season points over all seasons
    public ClassLevel? currentSeasonClassLevel; // class in the current season
    public ClassLevel? bestSeasonClassLevel; // best class ever reached
    public int totalLoginCount; // number of days logged in
}

/// <summary>
/// "user/create". Sent by the first-launch racer creation, and only when no account record exists (with one, the error
/// board receives HttpConnectionUnknownError instead). On success the client writes the new account record (id, password,
/// contact id) and reports the user id to the analytics and attribution services.
/// </summary>
public class ApiTavrinRequestUserCreate : ApiTavrinRequest
{
    public string name = ""; // the text of "TEXT_ID_DEFAULT_RACER_NAME", the default racer name
    public int regionId; // as in "auth/apple/load"
    public int lang; // as in "auth/apple/load"
    public int platform; // as in "auth/apple/load"
    public string platformUserId = ""; // as in "auth/apple/load"
    public string platformVersion = ""; // as in "auth/apple/load"
    public string noticeToken = ""; // as in "auth/apple/load"
    public string adId = ""; // as in "auth/apple/load"
    public int isStressTestUser; // not set by the client (0)
}

/// <summary>"user/create"</summary>
public class ApiTavrinResponseUserCreate : ApiTavrinResponse
{
    public uint userId; // new account id; stored in the account record and given to the analytics and attribution services
    public string password = ""; // new account password; stored in the account record
    public string name = ""; // the racer name as accepted
    public long contactId; // new contact id; stored in the account record and submitted to the consent service as decimal text
}

/// <summary>
/// "user/customizeMessages". Sent by the resident diagnostics collector: messages pushed while the collector is usable (a
/// user flag that the server sets) are gathered, and the gathered list is sent 2 seconds after a push and then cleared; the
/// path is held in a static field of the collector.
/// </summary>
public class ApiTavrinRequestUserCustomizeMessages : ApiTavrinRequest
{
    public List<CustomMessage> messages = []; // the client diagnostic messages collected since the last flush
}

/// <summary>"user/customizeMessages"</summary>
public class ApiTavrinResponseUserCustomizeMessages : ApiTavrinResponse;

/// <summary>
/// "user/info". Sent by the user-info table; the response is the table's body.
/// </summary>
public class ApiTavrinResponseUserInfo : ApiTavrinResponse
{
    public int userId; // the player's numeric id
    public string profileId = ""; // the player's public id (compared with other players' profileId to recognise the own entries)
    public int statusFlag;
    public string name = ""; // racer name
    public int level; // player level
    public int exp; // experience points in the current level
    public int maxExp; // experience needed for the next level

    // ids of the tutorials not yet cleared (Tutorial enumeration: 1000100 and 1000200 are the first-launch race tutorials,
    // 1000800 WORLD_1_1)
    public List<int> notClearTutorialIdList = [];
    public int machineSlotMax; // number of machine slots the player owns
    public int nextMachineSlotLevel; // player level that opens the next one; 0 = there are no more
    public Stamina? stamina; // current stamina and its recovery
    public int clearNormalWorldMapId; // highest normal world map id cleared
    public int normalWorldProgressNo; // progress number within the normal world maps
    public RaceWorldStageProgress? nextNormalStageChallenge; // challenges met and needed for the stage after it; null = enough
    public RaceWorldAim? worldAim; // for who has won the story; null = nothing is left
    public List<UserFlag> userFlags = []; // server-set flags of the player
    public UserDisplayData? userDisplayData; // the player's display data (trophy, name plate)
    public int myTeamId; // the player's team id
    public long myStationId; // id of the station the player owns
    public long regularStationId; // id of the player's home station
    public long nextStationAt; // who has closed his station can open another one from then on
}

/// <summary>
/// "user/login". Sent only by HTTPQueue's login. On success the terms flag is stored in the user-info table and the web
/// version in the device's version cache.
/// </summary>
public class ApiTavrinRequestUserLogin : ApiTavrinRequest
{
    public string password = ""; // the account record's password
    public string adId = ""; // as in "auth/apple/load"
    public string platformUserId = ""; // as in "auth/apple/load"
    public string platformVersion = ""; // as in "auth/apple/load"
}

/// <summary>"user/login"</summary>
public class ApiTavrinResponseUserLogin : ApiTavrinResponse
{
    public int termsCheckFlag; // non-zero when the player must agree to the terms again
    public int updateDayFlag;

    // web-content version; stored in the device's version cache whenever it differs from the stored one or nothing is
    // stored
    public int webVersion;
}

/// <summary>"user/moneyInfo". Sent outside the queue, for the support page: there may be no session.</summary>
public class ApiTavrinRequestUserMoneyInfo : ApiTavrinRequest
{
    public long targetUserId; // the account record's id
    public long contactId; // the account record's contact id
}

/// <summary>"user/moneyInfo"</summary>
public class ApiTavrinResponseUserMoneyInfo : ApiTavrinResponse
{
    public int freeMoney; // free coins held
    public int money; // paid coins held
    public string refundContactId = ""; // contact id for support, as text
    public string userName = ""; // racer name
}

/// <summary>"user/searchUser"</summary>
public class ApiTavrinRequestUserSearchUser : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id typed by the player
}

/// <summary>"user/searchUser"</summary>
public class ApiTavrinResponseUserSearchUser : ApiTavrinResponse
{
    public bool isExist; // true when a player with that id exists
}

/// <summary>"user/updateNoticeToken"</summary>
public class ApiTavrinRequestUserUpdateNoticeToken : ApiTavrinRequest
{
    // the push-notification token when push notifications are switched on in the settings, empty text when off
    public string noticeToken = "";
}

/// <summary>"user/updateNoticeToken"</summary>
public class ApiTavrinResponseUserUpdateNoticeToken : ApiTavrinResponse;

/// <summary>"user/updateTermsVersion"</summary>
public class ApiTavrinResponseUserUpdateTermsVersion : ApiTavrinResponse;

/// <summary>"user/updateUserName"</summary>
public class ApiTavrinRequestUserUpdateUserName : ApiTavrinRequest
{
    // the new racer name; the options screen sends only names of 1 to 10 characters and otherwise shows
    // "TEXT_ID_RACER_CREATE_NAME_ERROR" and empties the input
    public string name = "";
}

/// <summary>"user/updateUserName"</summary>
public class ApiTavrinResponseUserUpdateUserName : ApiTavrinResponse;

/// <summary>"user/profile/info"</summary>
public class ApiTavrinRequestUserProfileInfo : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id of the player shown
}

/// <summary>"user/profile/info"</summary>
public class ApiTavrinResponseUserProfileInfo : ApiTavrinResponse
{
    public string profileId = ""; // the player's public id
    public string name = ""; // racer name
    public int level; // player level
    public Machine? profileMachine; // the machine shown on the profile
    public UserAchievement? achievement; // season achievements
    public int status; // bits of UserProfile: PROFILE_BIT_STATUS
    public ProfileTeam? team; // the player's team
    public ProfileUserCup? openedUserCup; // the user cup the player holds open
    public ClassLevel? currentSeasonClassLevel; // class in the current season
    public int myTeamId; // the player's team id
    public UserDisplayData? userDisplayData; // trophy and name plate shown
    public string userIconId = ""; // the player's icon
    public long myStationId; // the player's own station
    public string myStationName = ""; // its name
    public int lastUgcAreaId; // the area last visited
}

/// <summary>"user/profile/raceAchievement"</summary>
public class ApiTavrinRequestUserProfileRaceAchievement : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id of the player shown
}

/// <summary>"user/profile/raceAchievement"</summary>
public class ApiTavrinResponseUserProfileRaceAchievement : ApiTavrinResponse
{
    public OfficialRaceHistoryInfo? officialRaceHistoryInfo; // official race record
    public UserCupRaceHistoryInfo? userCupRaceHistoryInfo; // user-cup record
    public FriendRaceHistoryInfo? friendRaceHistoryInfo; // friend-race record
}

/// <summary>"user/profile/raceHistory"</summary>
public class ApiTavrinRequestUserProfileRaceHistory : ApiTavrinRequest
{
    public string targetProfileId = ""; // public id of the player shown
    public int raceCategory; // RaceCategory value of the races listed
}

/// <summary>"user/profile/raceHistory"</summary>
public class ApiTavrinResponseUserProfileRaceHistory : ApiTavrinResponse
{
    public List<RaceResult> raceResultHistoryList = []; // the race results
}

/// <summary>"user/profile/updateProfileMachineId"</summary>
public class ApiTavrinRequestUserProfileUpdateProfileMachineId : ApiTavrinRequest
{
    public long profileMachineId; // the machine shown on the own profile
}

/// <summary>"user/profile/updateProfileMachineId"</summary>
public class ApiTavrinResponseUserProfileUpdateProfileMachineId : ApiTavrinResponse;

/// <summary>"user/profile/updateProfileStatus"</summary>
public class ApiTavrinRequestUserProfileUpdateProfileStatus : ApiTavrinRequest
{
    public bool isHistoryLock; // true to lock the race history against others
}

/// <summary>"user/profile/updateProfileStatus"</summary>
public class ApiTavrinResponseUserProfileUpdateProfileStatus : ApiTavrinResponse;

/// <summary>"user/profile/updateProfileUserDisplayData"</summary>
public class ApiTavrinRequestUserProfileUpdateProfileUserDisplayData : ApiTavrinRequest
{
    public int trophyId; // the trophy shown
    public int myPlateId; // the name plate shown
}

/// <summary>"user/profile/updateProfileUserDisplayData"</summary>
public class ApiTavrinResponseUserProfileUpdateProfileUserDisplayData : ApiTavrinResponse
{
    public UserDisplayData? userDisplayData; // the display data after the change
}

/// <summary>"user/profile/updateProfileUserIcon"</summary>
public class ApiTavrinRequestUserProfileUpdateProfileUserIcon : ApiTavrinRequest
{
    public string userIconId = ""; // the icon chosen
}

/// <summary>"user/profile/updateProfileUserIcon"</summary>
public class ApiTavrinResponseUserProfileUpdateProfileUserIcon : ApiTavrinResponse;
