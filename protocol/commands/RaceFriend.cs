using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/friend/close"</summary>
public class ApiTavrinRequestRaceFriendClose : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the friend race to close
}

/// <summary>"race/friend/close"</summary>
public class ApiTavrinResponseRaceFriendClose : ApiTavrinResponse
{
    public int isClose; // 1 when the room was closed
}

/// <summary>"race/friend/create"</summary>
public class ApiTavrinRequestRaceFriendCreate : ApiTavrinRequest
{
    public int roomCode; // the room code the player typed, parsed as a decimal number
    public string raceUniqueId = ""; // the friend race chosen
}

/// <summary>"race/friend/create"</summary>
public class ApiTavrinResponseRaceFriendCreate : ApiTavrinResponse
{
    public List<RaceFriendRoom> raceFriendRoomList = []; // the rooms after creation
}

/// <summary>"race/friend/join"</summary>
public class ApiTavrinRequestRaceFriendJoin : ApiTavrinRequest
{
    public int roomCode; // room code entered by the player
}

/// <summary>"race/friend/join"</summary>
public class ApiTavrinResponseRaceFriendJoin : ApiTavrinResponse
{
    public List<RaceFriendRoom> raceFriendRoomList = []; // the rooms after joining
}

/// <summary>"race/friend/raceList"</summary>
public class ApiTavrinRequestRaceFriendRaceList : ApiTavrinRequest;

/// <summary>"race/friend/raceList"</summary>
public class ApiTavrinResponseRaceFriendRaceList : ApiTavrinResponse
{
    public List<RaceInfo> raceList = []; // the friend races offered
}

/// <summary>"race/friend/wait". Polled while a friend room waits; each answer names the next polling interval.</summary>
public class ApiTavrinRequestRaceFriendWait : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the friend race being waited for
    public int entryCount; // always 0
    public int timeout; // always 0
}

/// <summary>"race/friend/wait"</summary>
public class ApiTavrinResponseRaceFriendWait : ApiTavrinResponse
{
    public int waitPollingMilliSecond; // milliseconds to wait before asking again
    public List<RaceEntry> raceEntryList = []; // entries not yet confirmed
    public List<RaceEntry> raceWaitingStartList = []; // entries waiting for their start
    public List<RaceFriendRoom> raceFriendRoomList = []; // the rooms' current state
    public List<RaceResultRecord> raceResultDataList = []; // computed races ready to play
    public List<RaceResultAnalyzeWait> raceResultAnalyzeWaitList = []; // races still being computed
}
