using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"chat/station/fetch"</summary>
public class ApiTavrinRequestChatStationFetch : ApiTavrinRequest
{
    public long stationId; // the station whose chat is read
    public long lastGetChatPostId; // id of the newest post already held (0 at first)
    public uint lastGetChatPostTimestamp; // time of that post (unix seconds)
    public List<long> appendFetchChatPostIdList = []; // ids of older posts to fetch as well (team chat only; empty otherwise)
}

/// <summary>"chat/station/fetch"</summary>
public class ApiTavrinResponseChatStationFetch : ApiTavrinResponse
{
    public List<ChatPost> newChatPostList = []; // posts newer than the one named
    public List<long> deletedChatPostIdList = []; // ids of posts deleted since
    public List<ChatPost> appendFetchChatPostList = []; // the older posts asked for
    public int remainTimeMinute; // minutes left until the chat closes
    public int fetchPostMax; // most posts one fetch returns
}

/// <summary>"chat/station/post"</summary>
public class ApiTavrinRequestChatStationPost : ApiTavrinRequest
{
    public long stationId; // the station whose chat is written
    public int postType; // MenuUserCupEntryChat.ChatPostType: Normal 1 (text), Json 2 (a JSON text built by the chat), Stamp 3
    public string postBody = ""; // the post's text, JSON text or stamp
    public string destinationId = ""; // public id of the member addressed, empty for all
    public long replyId; // id of the post answered, 0 for none
}

/// <summary>"chat/station/post"</summary>
public class ApiTavrinResponseChatStationPost : ApiTavrinResponse
{
    public ChatPost? chatPost; // the post as stored
}

/// <summary>"chat/team/fetch". Polled while a team chat is open; the answer names the next polling interval.</summary>
public class ApiTavrinRequestChatTeamFetch : ApiTavrinRequest
{
    public int teamId; // the team's id
    public long lastGetChatPostId; // id of the newest post already held (0 at first)
    public uint lastGetChatPostTimestamp; // time of that post (unix seconds)
    public List<long> appendFetchChatPostIdList = []; // ids of older posts to fetch as well (team chat only; empty otherwise)
}

/// <summary>"chat/team/fetch"</summary>
public class ApiTavrinResponseChatTeamFetch : ApiTavrinResponse
{
    public List<ChatPost> newChatPostList = []; // posts newer than the one named
    public List<long> deletedChatPostIdList = []; // ids of posts deleted since
    public List<ChatPost> appendFetchChatPostList = []; // the older posts asked for
    public int waitPollingMilliSecond; // milliseconds until the next poll of the team chat
    public int fetchPostMax; // most posts one fetch returns
}

/// <summary>"chat/team/post"</summary>
public class ApiTavrinRequestChatTeamPost : ApiTavrinRequest
{
    public int teamId; // the team's id
    public int postType; // MenuUserCupEntryChat.ChatPostType: Normal 1 (text), Json 2 (a JSON text built by the chat), Stamp 3
    public string postBody = ""; // the post's text, JSON text or stamp
    public string destinationId = ""; // public id of the member addressed, empty for all
    public long replyId; // id of the post answered, 0 for none
}

/// <summary>"chat/team/post"</summary>
public class ApiTavrinResponseChatTeamPost : ApiTavrinResponse
{
    public ChatPost? chatPost; // the post as stored
}

/// <summary>"chat/team/recordPost"</summary>
public class ApiTavrinRequestChatTeamRecordPost : ApiTavrinRequest
{
    public long raceEntryId; // the time-attack entry whose record is posted to the team chat
}

/// <summary>"chat/team/recordPost"</summary>
public class ApiTavrinResponseChatTeamRecordPost : ApiTavrinResponse;

/// <summary>"chat/userCup/fetch"</summary>
public class ApiTavrinRequestChatUserCupFetch : ApiTavrinRequest
{
    public int userCupId; // the user cup
    public long lastGetChatPostId; // id of the newest post already held (0 at first)
    public uint lastGetChatPostTimestamp; // time of that post (unix seconds)
    public List<long> appendFetchChatPostIdList = []; // ids of older posts to fetch as well (team chat only; empty otherwise)
}

/// <summary>"chat/userCup/fetch"</summary>
public class ApiTavrinResponseChatUserCupFetch : ApiTavrinResponse
{
    public List<ChatPost> newChatPostList = []; // posts newer than the one named
    public List<long> deletedChatPostIdList = []; // ids of posts deleted since
    public List<ChatPost> appendFetchChatPostList = []; // the older posts asked for
    public int remainTimeMinute; // minutes left until the chat closes
    public int fetchPostMax; // most posts one fetch returns
}

/// <summary>"chat/userCup/post"</summary>
public class ApiTavrinRequestChatUserCupPost : ApiTavrinRequest
{
    public int userCupId; // the user cup
    public int postType; // MenuUserCupEntryChat.ChatPostType: Normal 1 (text), Json 2 (a JSON text built by the chat), Stamp 3
    public string postBody = ""; // the post's text, JSON text or stamp
    public string destinationId = ""; // public id of the member addressed, empty for all
    public long replyId; // id of the post answered, 0 for none
}

/// <summary>"chat/userCup/post"</summary>
public class ApiTavrinResponseChatUserCupPost : ApiTavrinResponse
{
    public ChatPost? chatPost; // the post as stored
}
