using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/official/autoEntry/machineInfo"</summary>
public class ApiTavrinRequestRaceOfficialAutoEntryMachineInfo : ApiTavrinRequest;

/// <summary>"race/official/autoEntry/machineInfo"</summary>
public class ApiTavrinResponseRaceOfficialAutoEntryMachineInfo : ApiTavrinResponse
{
    public Machine? machine; // the machine registered for automatic entry
    public List<CustomizeInstance> customizeInstanceList = []; // customisations of that machine's parts
    public int styleLevelOverLimitCount; // count of parts over the style-level limit
}

/// <summary>"race/official/autoEntry/save"</summary>
public class ApiTavrinRequestRaceOfficialAutoEntrySave : ApiTavrinRequest
{
    public long machineId; // the machine to enter automatically
}

/// <summary>"race/official/autoEntry/save"</summary>
public class ApiTavrinResponseRaceOfficialAutoEntrySave : ApiTavrinResponse;

/// <summary>"race/official/raceList"</summary>
public class ApiTavrinRequestRaceOfficialRaceList : ApiTavrinRequest;

/// <summary>"race/official/raceList"</summary>
public class ApiTavrinResponseRaceOfficialRaceList : ApiTavrinResponse
{
    public bool issetAutoEntry; // true when automatic entry is set
    public int startLaneAutoEntry; // start lane used for automatic entries
    public List<RaceInfo> raceList = []; // the official races open
    public List<RaceInfo> practiceRaceList = []; // the practice races open
}
