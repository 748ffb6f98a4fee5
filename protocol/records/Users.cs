namespace Tavrin.Protocol.Records;

/// <summary>A badge or balloon the server asks a button to show.</summary>
public class Badge
{
    public int buttonId; // the button it belongs to (Button)
    public int badgeType; // Badge display type: 1 badge, 2 balloon
    public string backImage = ""; // the balloon's background image name
    public string textId = ""; // the balloon's text id
    public int priority; // when two badges of different rules address one button, the one with the larger priority is shown
    public int ruleId; // the rule that raised it (Badge rules)

    // rule values: by default the first is the count shown on the badge ("99+" above 99; no value shows a plain badge);
    // for rule 18 it is the unix time of the last team chat post, for rule 31 the stamp-rally campaign id
    public List<long> option = [];
    public uint openedTime;
    public uint closedTime;
}

/// <summary>A banner of the home screen or the notice lists.</summary>
public class Banner
{
    public int bannerId;
    public int bannerType; // the place (Banner)
    public string image = "";
    public int orderId;
    public string changeScene = ""; // the deep link opened when the banner is tapped; empty = none
    public int tabType;
    public uint openedTime;
    public uint closedTime;
    public int lotteryCampaignId;
}

/// <summary>One chat post.</summary>
public class ChatPost
{
    public long chatPostId;
    public long chatRoomId;
    public bool isMine;
    public string profileId = "";
    public string userName = "";
    public string userIconId = "";
    public int category;
    public int postType; // Normal 1 (text), Json 2 (the body is a JSON document), Stamp 3 (a stamp)
    public string postBody = "";
    public string destinationId = ""; // the profile id the post addresses; empty for everyone
    public long replyId;
    public string replyUserName = "";
    public uint timestamp;
}

/// <summary>One client diagnostic message sent with "user/customizeMessages".</summary>
public class CustomMessage
{
    public int category; // the message category (Test 0, NetworkError 2)
    public string message = ""; // the text
    public uint eventAt; // unix seconds when it happened
}

public class FollowUser
{
    public string profileId = "";
    public string name = "";
    public int level;
    public uint lastLoginTime; // unix seconds of the last login (follow lists sort by it)
    public UserDisplayData? userDisplayData;
}

public class InviteCheck
{
    public string profileId = "";
    public bool inviteAble;
    public string reason = ""; // why not
}

public class NpcMessage
{
    public List<string> textIdList = [];
}

public class ProfileTeam
{
    public int userTeamId;
    public string leaderProfileId = "";
    public string emblem = "";
    public string name = "";
    public string shortName = "";
}

public class ProfileUserCup
{
    public int userCupId;
    public string name = "";
    public int roomId;
    public bool isEntryTournament;
    public int status;
}

public class RankingSearch
{
    public int type;
    public int direction;
    public int page;
}

public class Reminder
{
    public int reminderId;
    public int count;
    public long param;
    public int clearFlag;
}

public class SimpleUserProfile
{
    public string profileId = "";
    public string name = "";
    public string userIconId = "";
}

public class TextBox
{
    public string title = "";
    public string value = "";
}

public class UrlJsonInit
{
    public string api = "";
    public string resource = "";
    public string ugcResource = "";
    public string web = "";
    public string notice = "";
    public long noticeTime;
    public long closeChatTime;
}

public class UserAchievement
{
    public int bestSeasonClassLevelId;
    public int raceOfficialRunCount;
    public int raceOfficialPrizeCount;
    public int raceOfficialWinCount;
    public int raceFriendRunCount;
    public int raceFriendPrizeCount;
    public int raceFriendWinCount;
    public int raceUserCupRunCount;
    public int raceUserCupEntryCount;
    public int raceUserCupTournamentPrizeCount;
    public int raceUserCupTournamentWinCount;
    public int raceUserCupToHostCount;
    public int raceUserCupToHostTotalEntryCount;
}

/// <summary>What other players see of a player: the chosen trophy and name plate.</summary>
public class UserDisplayData
{
    public int trophyId; // the trophy item id shown
    public int trophyCount; // the trophy count shown
    public int myPlateId; // the name-plate item id shown
}

/// <summary>A flag that the server sets for the player for a period.</summary>
public class UserFlag
{
    public int flagCode; // the flag (UserFlag)
    public long startAt; // unix seconds from which the flag holds; 0 or less = from the start

    // unix seconds at which the flag ends; 0 or less = never. A flag holds while now is at or after startAt and before
    // expiredAt
    public long expiredAt;
}

public class UserProfile
{
    public string profileId = "";
    public string name = "";
    public int level;
    public uint lastLoggedinAt; // unix seconds of the last login (member lists sort by it, newest first)
    public UserDisplayData? userDisplayData;
}

public class VersionInfo
{
    public int id;
    public int version;
    public string url = "";
}
