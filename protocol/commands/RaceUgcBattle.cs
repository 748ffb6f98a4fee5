using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/ugcBattle/entryRace"</summary>
public class ApiTavrinRequestRaceUgcBattleEntryRace : ApiTavrinRequest
{
    public long machineId; // the machine entered
    public int batteryItemId; // item id of the battery used
    public long ugcId; // the station race
}

/// <summary>"race/ugcBattle/entryRace"</summary>
public class ApiTavrinResponseRaceUgcBattleEntryRace : ApiTavrinResponse
{
    public RaceEntry? raceEntry; // the entry
}

/// <summary>"race/ugcBattle/nice"</summary>
public class ApiTavrinRequestRaceUgcBattleNice : ApiTavrinRequest
{
    public long raceEntryId; // the entry of the race liked
    public int raceCategory; // RaceCategory value of that entry
}

/// <summary>"race/ugcBattle/nice"</summary>
public class ApiTavrinResponseRaceUgcBattleNice : ApiTavrinResponse;

/// <summary>"race/ugcBattle/resultInfo"</summary>
public class ApiTavrinRequestRaceUgcBattleResultInfo : ApiTavrinRequest
{
    public long raceEntryId; // the entry
    public int raceCategory; // RaceCategory value of the entry; the race creation sends UGC_TEST 12 to read its test run
}

/// <summary>"race/ugcBattle/resultInfo"</summary>
public class ApiTavrinResponseRaceUgcBattleResultInfo : ApiTavrinResponse
{
    public int myPosition; // own finishing position
    public List<RaceResultAdviceHintsTipsUrl> raceResultAdviceHintsTipsUrlList = []; // hint pages offered

    // every machine's result line; for a test run the first line's time below 1 means the run did not finish
    public List<RaceResultMachine> raceResultInfoList = [];
    public List<NpcMessage> resultMessageList = []; // messages shown with the result
    public List<SimpleItem> addItemList = []; // rewards granted
}
