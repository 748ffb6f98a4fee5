using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/testRun/entryRace"</summary>
public class ApiTavrinRequestRaceTestRunEntryRace : ApiTavrinRequest
{
    public Course? course; // the course being edited
    public long presetMachineId; // the preset machine chosen for the test run
}

/// <summary>"race/testRun/entryRace"</summary>
public class ApiTavrinResponseRaceTestRunEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}

/// <summary>"race/testRun/presetMachine"</summary>
public class ApiTavrinRequestRaceTestRunPresetMachine : ApiTavrinRequest;

/// <summary>"race/testRun/presetMachine"</summary>
public class ApiTavrinResponseRaceTestRunPresetMachine : ApiTavrinResponse
{
    public List<Machine> machineList = []; // the preset machines offered for test runs
}
