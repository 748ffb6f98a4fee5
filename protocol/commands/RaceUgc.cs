using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/ugc/entryRace"</summary>
public class ApiTavrinRequestRaceUgcEntryRace : ApiTavrinRequest
{
    public long machineId; // the machine entered
    public long ugcId; // the station race
}

/// <summary>"race/ugc/entryRace"</summary>
public class ApiTavrinResponseRaceUgcEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}
