using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"race/userCup/checkMachine"</summary>
public class ApiTavrinRequestRaceUserCupCheckMachine : ApiTavrinRequest
{
    public int userCupId; // the user cup
    public int machineId; // the machine to check (declared as a 32-bit int)
}

/// <summary>"race/userCup/checkMachine"</summary>
public class ApiTavrinResponseRaceUserCupCheckMachine : ApiTavrinResponse
{
    public RaceRegulationCheckMachineResult? checkResult; // the machine's regulation check
}

/// <summary>"race/userCup/entryRace"</summary>
public class ApiTavrinRequestRaceUserCupEntryRace : ApiTavrinRequest
{
    public int userCupId; // the user cup
    public int machineId; // the machine entered (declared as a 32-bit int)
}

/// <summary>"race/userCup/entryRace"</summary>
public class ApiTavrinResponseRaceUserCupEntryRace : ApiTavrinResponse
{
    public UserCupEntry? userCupEntry; // the player's entry in the cup (becomes the cup home's own entry)
    public UserCupRaceEntry? userCupRaceEntry; // the race entry
}

/// <summary>"race/userCup/forceStart"</summary>
public class ApiTavrinRequestRaceUserCupForceStart : ApiTavrinRequest
{
    public int userCupId; // the user cup the owner starts at once
}

/// <summary>"race/userCup/forceStart"</summary>
public class ApiTavrinResponseRaceUserCupForceStart : ApiTavrinResponse
{
    public UserCup? userCup; // the cup after the start
}

/// <summary>"race/userCup/result"</summary>
public class ApiTavrinRequestRaceUserCupResult : ApiTavrinRequest
{
    public long raceEntryId; // the entry
}

/// <summary>"race/userCup/result"</summary>
public class ApiTavrinResponseRaceUserCupResult : ApiTavrinResponse
{
    public RaceResultRecord? raceResultData; // the computed race to play back
    public List<NpcMessage> startMessageList = []; // messages shown before the start
    public List<AwakeningSkillActivation> awakeningSkillAcvList = []; // awakening skills that fire during the race
}

/// <summary>"race/userCup/resultInfo"</summary>
public class ApiTavrinRequestRaceUserCupResultInfo : ApiTavrinRequest
{
    public long raceEntryId; // the entry
}

/// <summary>"race/userCup/resultInfo"</summary>
public class ApiTavrinResponseRaceUserCupResultInfo : ApiTavrinResponse
{
    public int myPosition; // own finishing position
    public List<RaceResultAdviceHintsTipsUrl> raceResultAdviceHintsTipsUrlList = []; // hint pages offered
    public List<RaceResultMachine> raceResultInfoList = []; // every machine's result line
    public List<NpcMessage> resultMessageList = []; // messages shown with the result
    public List<SimpleItem> addItemList = []; // rewards granted
}
