using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/practice/entryRace"</summary>
public class ApiTavrinRequestRacePracticeEntryRace : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the practice race
    public long machineId; // the machine entered
    public int batteryItemId; // item id of the battery used
    public int practiceRaceType; // 2 when racing against computer-controlled machines, 1 otherwise
    public int startLane; // the start lane chosen
}

/// <summary>"race/practice/entryRace"</summary>
public class ApiTavrinResponseRacePracticeEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}

/// <summary>"race/practice/raceList"</summary>
public class ApiTavrinRequestRacePracticeRaceList : ApiTavrinRequest
{
    public List<int> lapsFilter = []; // lap counts to list
}

/// <summary>"race/practice/raceList"</summary>
public class ApiTavrinResponseRacePracticeRaceList : ApiTavrinResponse
{
    public List<RaceInfo> raceList = []; // the practice races
}
