using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"friend/follow"</summary>
public class ApiTavrinRequestFriendFollow : ApiTavrinRequest
{
    public string friendProfileId = ""; // public id of the player followed
}

/// <summary>"friend/follow"</summary>
public class ApiTavrinResponseFriendFollow : ApiTavrinResponse;

/// <summary>"friend/followList"</summary>
public class ApiTavrinRequestFriendFollowList : ApiTavrinRequest;

/// <summary>"friend/followList"</summary>
public class ApiTavrinResponseFriendFollowList : ApiTavrinResponse
{
    public List<FollowUser> followList = []; // the players followed
    public int currentFollowCount; // how many are followed
    public int maxFollowCount; // how many may be followed
}

/// <summary>"friend/remove"</summary>
public class ApiTavrinRequestFriendRemove : ApiTavrinRequest
{
    public string friendProfileId = ""; // public id of the player no longer followed
}

/// <summary>"friend/remove"</summary>
public class ApiTavrinResponseFriendRemove : ApiTavrinResponse;
