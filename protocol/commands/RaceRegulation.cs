using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/regulation/checkMachine"</summary>
public class ApiTavrinRequestRaceRegulationCheckMachine : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the race
    public long machineId; // the machine to check against its regulations
}

/// <summary>"race/regulation/checkMachine"</summary>
public class ApiTavrinResponseRaceRegulationCheckMachine : ApiTavrinResponse
{
    public int raceRegulationGroupId; // the race's regulation group
    public RaceRegulationCheckMachineResult? checkResult; // the machine's check result
}

/// <summary>"race/regulation/info"</summary>
public class ApiTavrinRequestRaceRegulationInfo : ApiTavrinRequest
{
    public string raceUniqueId = ""; // the race
}

/// <summary>"race/regulation/info"</summary>
public class ApiTavrinResponseRaceRegulationInfo : ApiTavrinResponse
{
    public List<RaceRegulationDetail> partsRegulationList = []; // part regulations
    public List<RaceRegulationEffect> effectRegulationList = []; // effect regulations
}
