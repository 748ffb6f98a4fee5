using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/teamBattle/hijack/entryRace"</summary>
public class ApiTavrinRequestRaceTeamBattleHijackEntryRace : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public string raceUniqueId = ""; // team-battle race
    public long machineId; // the machine entered
    public int batteryItemId; // item id of the battery used
}

/// <summary>"race/teamBattle/hijack/entryRace"</summary>
public class ApiTavrinResponseRaceTeamBattleHijackEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}

/// <summary>"race/teamBattle/hijack/recordSave"</summary>
public class ApiTavrinRequestRaceTeamBattleHijackRecordSave : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public long raceEntryId; // the entry concerned
    public int raceCategoryId; // RaceCategory value of the entry
}

/// <summary>"race/teamBattle/hijack/recordSave"</summary>
public class ApiTavrinResponseRaceTeamBattleHijackRecordSave : ApiTavrinResponse
{
    public int getTeamPoint; // team points gained, shown after the race
}

/// <summary>
/// "race/teamBattle/hijack/resultInfo". Sent by the race scene after a team-battle time attack and by the hub; when
/// isManualSave is true the player decides, and "race/teamBattle/hijack/recordSave" stores the run.
/// </summary>
public class ApiTavrinRequestRaceTeamBattleHijackResultInfo : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public long raceEntryId; // the entry concerned
    public int raceCategoryId; // RaceCategory value of the entry
}

/// <summary>"race/teamBattle/hijack/resultInfo"</summary>
public class ApiTavrinResponseRaceTeamBattleHijackResultInfo : ApiTavrinResponse
{
    public bool isCourseRecord; // true for a new course record
    public bool isMyBest; // true for a new personal best (either marks the result as a record)
    public bool isManualSave; // true when the player chooses whether to save the record ("race/teamBattle/hijack/recordSave")
    public int thisTimeRecord; // this run's time (milliseconds)
    public int lastTimeRecord; // the saved time so far (milliseconds)
    public string thisMachineName = ""; // machine name of this run
    public string lastMachineName = ""; // machine name of the saved record
    public int raceResultAdviceTriggerId; // advice to show after the race
    public List<TeamBattleHijackRaceResultRanking> beforeRankingList = []; // ranking before this run
    public List<TeamBattleHijackRaceResultRanking> afterRankingList = []; // ranking after this run
    public int getTeamPoint; // team points gained
}

/// <summary>"race/teamBattle/hijack/testRun/entryRace"</summary>
public class ApiTavrinRequestRaceTeamBattleHijackTestRunEntryRace : ApiTavrinRequest
{
    public int roundId; // team-battle round
    public string raceUniqueId = ""; // team-battle race
    public long machineId; // the machine entered
}

/// <summary>"race/teamBattle/hijack/testRun/entryRace"</summary>
public class ApiTavrinResponseRaceTeamBattleHijackTestRunEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}
