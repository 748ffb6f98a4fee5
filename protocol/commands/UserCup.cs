using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>
/// "userCup/confirmCreate". Carries the same fields as "userCup/create" and is answered with the cup as it would be
/// created.
/// </summary>
public class ApiTavrinRequestUserCupConfirmCreate : ApiTavrinRequest
{
    public int planId; // the cup plan chosen
    public int myCourseId; // the player's course used, from the creation wizard
    public int roomId; // the room code
    public string name = ""; // the cup's name
    public string description = ""; // the cup's comment
    public uint startAt; // start time chosen (unix seconds, from the plan's start times)
    public int regulationGroupIdBody; // body regulation group chosen
    public int regulationGroupIdMotor; // motor regulation group chosen
    public int costItemId; // item id of the creation cost
    public int costItemRarity; // its rarity
    public int costItemQuantity; // its quantity
    public int entryFeeItemId; // item id of the entry fee, the chosen entry of the plan's fee list
    public int entryFeeItemRarity; // its rarity
    public int entryFeeItemQuantity; // its quantity
    public long ugcId; // the station race the cup is held on, when created from a station
}

/// <summary>"userCup/confirmCreate"</summary>
public class ApiTavrinResponseUserCupConfirmCreate : ApiTavrinResponse
{
    public UserCup? userCup; // the cup as the server would create it
}

/// <summary>"userCup/create"</summary>
public class ApiTavrinRequestUserCupCreate : ApiTavrinRequest
{
    public int planId; // as in "userCup/confirmCreate"
    public int myCourseId; // as in "userCup/confirmCreate"
    public int roomId; // as in "userCup/confirmCreate"
    public string name = ""; // as in "userCup/confirmCreate"
    public string description = ""; // as in "userCup/confirmCreate"
    public uint startAt; // as in "userCup/confirmCreate"
    public int regulationGroupIdBody; // as in "userCup/confirmCreate"
    public int regulationGroupIdMotor; // as in "userCup/confirmCreate"
    public int costItemId; // as in "userCup/confirmCreate"
    public int costItemRarity; // as in "userCup/confirmCreate"
    public int costItemQuantity; // as in "userCup/confirmCreate"
    public int entryFeeItemId; // as in "userCup/confirmCreate"
    public int entryFeeItemRarity; // as in "userCup/confirmCreate"
    public int entryFeeItemQuantity; // as in "userCup/confirmCreate"
    public long ugcId; // as in "userCup/confirmCreate"
}

/// <summary>"userCup/create"</summary>
public class ApiTavrinResponseUserCupCreate : ApiTavrinResponse
{
    public UserCup? userCup; // the created cup; becomes the cup home shown
}

/// <summary>"userCup/entryUserList"</summary>
public class ApiTavrinRequestUserCupEntryUserList : ApiTavrinRequest
{
    public int userCupId; // the user cup
}

/// <summary>"userCup/entryUserList"</summary>
public class ApiTavrinResponseUserCupEntryUserList : ApiTavrinResponse
{
    public List<UserCupEntry> entryList = []; // the cup's entrants
}

/// <summary>"userCup/fetch"</summary>
public class ApiTavrinRequestUserCupFetch : ApiTavrinRequest
{
    public List<int> userCupIdList = []; // the cups wanted
}

/// <summary>"userCup/fetch"</summary>
public class ApiTavrinResponseUserCupFetch : ApiTavrinResponse
{
    public List<UserCup> userCupList = []; // those cups
}

/// <summary>"userCup/filterList"</summary>
public class ApiTavrinRequestUserCupFilterList : ApiTavrinRequest;

/// <summary>"userCup/filterList"</summary>
public class ApiTavrinResponseUserCupFilterList : ApiTavrinResponse
{
    public List<RaceRegulationDetail> regulationDetailBodyList = []; // body regulations to filter by
    public List<RaceRegulationDetail> regulationDetailMotorList = []; // motor regulations to filter by
    public List<int> filterCapacityList = []; // capacities to filter by
}

/// <summary>"userCup/get"</summary>
public class ApiTavrinRequestUserCupGet : ApiTavrinRequest
{
    public int userCupId; // the user cup
}

/// <summary>"userCup/get"</summary>
public class ApiTavrinResponseUserCupGet : ApiTavrinResponse
{
    public UserCup? userCup; // the cup

    // polling interval of the cup home in milliseconds; below 1 means the default of 20 seconds (DefaultPollingSecond)
    public int waitPollingMilliSecond;
}

/// <summary>"userCup/getByRoomId"</summary>
public class ApiTavrinRequestUserCupGetByRoomId : ApiTavrinRequest
{
    public int roomId; // room code typed by the player
}

/// <summary>"userCup/getByRoomId"</summary>
public class ApiTavrinResponseUserCupGetByRoomId : ApiTavrinResponse
{
    public UserCup? userCup; // the cup; becomes the cup home shown
}

/// <summary>"userCup/getByUserId"</summary>
public class ApiTavrinRequestUserCupGetByUserId : ApiTavrinRequest
{
    public string profileId = ""; // public id of the player whose cups are wanted
}

/// <summary>"userCup/getByUserId"</summary>
public class ApiTavrinResponseUserCupGetByUserId : ApiTavrinResponse
{
    public List<UserCup> userCupList = []; // that player's cups
}

/// <summary>"userCup/inviteTeam"</summary>
public class ApiTavrinRequestUserCupInviteTeam : ApiTavrinRequest
{
    public int userCupId; // the user cup announced to the player's team
}

/// <summary>"userCup/inviteTeam"</summary>
public class ApiTavrinResponseUserCupInviteTeam : ApiTavrinResponse
{
    public ChatPost? chatPost; // the announcement as posted in the team chat
}

/// <summary>"userCup/planList"</summary>
public class ApiTavrinRequestUserCupPlanList : ApiTavrinRequest;

/// <summary>"userCup/planList"</summary>
public class ApiTavrinResponseUserCupPlanList : ApiTavrinResponse
{
    public List<UserCupPlan> planList = []; // the cup plans
    public List<uint> startAtList = []; // start times offered (unix seconds)
    public List<RaceRegulationDetail> regulationDetailBodyList = []; // body regulations offered
    public List<RaceRegulationDetail> regulationDetailMotorList = []; // motor regulations offered
}

/// <summary>"userCup/polling". Polled while the cup home screen is open.</summary>
public class ApiTavrinRequestUserCupPolling : ApiTavrinRequest
{
    public int userCupId; // the user cup followed on its home screen
}

/// <summary>"userCup/polling"</summary>
public class ApiTavrinResponseUserCupPolling : ApiTavrinResponse
{
    public int status; // the cup's state
    public uint startAt; // start time (unix seconds)
    public uint endAt; // end time (unix seconds)
    public int remainEntryTimeMinutes; // minutes left to enter
    public bool isEntryTournament; // true when the player takes part
    public bool isEntryNextRace; // true when the player is in the next race
    public int round; // the current round
    public string roundText = ""; // text of the current round
    public int confirmedRound; // the last round confirmed
    public List<UserCupSchedule> scheduleList = []; // the cup's schedule
    public ChatPost? latestChatPost; // the newest chat post of the cup
    public bool isAbleReceiveReward; // true when the cup's reward can be received
    public int entryCount; // number of entrants
    public UserCupEntry? bestEntry; // the best entrant
}

/// <summary>"userCup/raceResult"</summary>
public class ApiTavrinRequestUserCupRaceResult : ApiTavrinRequest
{
    public int userCupId; // the user cup
    public int round; // not set by the client (0)
}

/// <summary>"userCup/raceResult"</summary>
public class ApiTavrinResponseUserCupRaceResult : ApiTavrinResponse
{
    public List<UserCupMatchResult> matchResultList = []; // the cup's match results
}

/// <summary>"userCup/receiveReward"</summary>
public class ApiTavrinRequestUserCupReceiveReward : ApiTavrinRequest
{
    public int userCupId; // the user cup
}

/// <summary>"userCup/receiveReward"</summary>
public class ApiTavrinResponseUserCupReceiveReward : ApiTavrinResponse
{
    public UserCup? userCup; // the cup
    public UserCupEntry? userCupEntry; // the player's entry
    public List<UserCupReward> rankingRewardList = []; // rewards for the final ranking
    public List<UserCupReward> winningPointRewardList = []; // rewards for winning points
    public List<SimpleItem> ownerRevenueList = []; // the owner's revenue from entry fees
}

/// <summary>"userCup/simple/entryList"</summary>
public class ApiTavrinResponseUserCupSimpleEntryList : ApiTavrinResponse
{
    public int entryLimitCount; // most cups the player may enter at once
    public List<MinimumUserCup> userCupList = []; // cups the player has entered
}

/// <summary>"userCup/simple/historyList"</summary>
public class ApiTavrinRequestUserCupSimpleHistoryList : ApiTavrinRequest;

/// <summary>"userCup/simple/historyList"</summary>
public class ApiTavrinResponseUserCupSimpleHistoryList : ApiTavrinResponse
{
    public List<MinimumUserCup> userCupList = []; // cups the player took part in
}

/// <summary>
/// "userCup/simple/search". The search screen builds the record and refuses a manual refresh less than 5 seconds after the
/// previous request with the message "TEXT_ID_ERROR_REQUEST_INTERVAL", sending nothing.
/// </summary>
public class ApiTavrinRequestUserCupSimpleSearch : ApiTavrinRequest
{
    public string sortType = ""; // "capacity", "entryFee" or "termination" (the default)
    public string sortOrder = ""; // "asc" or "desc" (the default)
    public int filterTimeRange; // time-range filter value; 0 when not filtered
    public int filterRegulationGroupIdBody; // body regulation group; -1 when not filtered
    public int filterRegulationGroupIdMotor; // motor regulation group; -1 when not filtered
    public int filterCapacity; // capacity filter value; 0 when not filtered
}

/// <summary>"userCup/simple/search"</summary>
public class ApiTavrinResponseUserCupSimpleSearch : ApiTavrinResponse
{
    public List<MinimumUserCup> userCupList = []; // the cups found
}
