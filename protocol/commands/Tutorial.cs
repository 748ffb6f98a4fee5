using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"tutorial/clear"</summary>
public class ApiTavrinRequestTutorialClear : ApiTavrinRequest
{
    public int tutorialId; // id of the tutorial that was just finished
}

/// <summary>"tutorial/clear"</summary>
public class ApiTavrinResponseTutorialClear : ApiTavrinResponse
{
    public List<SimpleItem> addItemList = []; // rewards granted for the tutorial
}

/// <summary>"tutorial/customizeExecute"</summary>
public class ApiTavrinRequestTutorialCustomizeExecute : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part being customised in the tutorial
    public int slot; // customize slot number
}

/// <summary>"tutorial/customizeExecute"</summary>
public class ApiTavrinResponseTutorialCustomizeExecute : ApiTavrinResponse
{
    public CustomizeSlot? customizeSlot; // the slot after execution
    public ExecuteCustomizeEffectData? effect; // the effect to present
}

/// <summary>"tutorial/customizeStrengthen"</summary>
public class ApiTavrinRequestTutorialCustomizeStrengthen : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // customize slot number
}

/// <summary>"tutorial/customizeStrengthen"</summary>
public class ApiTavrinResponseTutorialCustomizeStrengthen : ApiTavrinResponse
{
    public CustomizeSlot? customizeSlot; // the slot after strengthening
}

/// <summary>"tutorial/lotteryDecision"</summary>
public class ApiTavrinRequestTutorialLotteryDecision : ApiTavrinRequest
{
    public int campaignInfoId; // the chosen draw's campaign-info id
    public int campaignId; // the chosen campaign id
}

/// <summary>"tutorial/lotteryDecision"</summary>
public class ApiTavrinResponseTutorialLotteryDecision : ApiTavrinResponse;

/// <summary>"tutorial/lotteryExecute"</summary>
public class ApiTavrinRequestTutorialLotteryExecute : ApiTavrinRequest
{
    public int campaignInfoId; // the draw's campaign-info id
    public int campaignId; // the campaign id
}

/// <summary>"tutorial/lotteryExecute"</summary>
public class ApiTavrinResponseTutorialLotteryExecute : ApiTavrinResponse
{
    public List<NewItem> addItemList = []; // items drawn
    public List<SimpleItem> bonusItemList = []; // bonus items granted with the draw
}

/// <summary>"tutorial/lotteryList"</summary>
public class ApiTavrinRequestTutorialLotteryList : ApiTavrinRequest;

/// <summary>"tutorial/lotteryList"</summary>
public class ApiTavrinResponseTutorialLotteryList : ApiTavrinResponse
{
    public List<Lottery> lotteryList = []; // the draw campaigns offered in the tutorial
}

/// <summary>"tutorial/machineSelect"</summary>
public class ApiTavrinRequestTutorialMachineSelect : ApiTavrinRequest
{
    // kit chosen on the first-machine carousel: 4, 3, 1, 2 for carousel positions 0 to 3 (0 for any other position)
    public int selectId;
}

/// <summary>"tutorial/machineSelect"</summary>
public class ApiTavrinResponseTutorialMachineSelect : ApiTavrinResponse;

/// <summary>"tutorial/race/start". The tutorial race's counterpart of "race/start".</summary>
public class ApiTavrinRequestTutorialRaceStart : ApiTavrinRequest
{
    public int tutorialId; // the race tutorial's id
    public long score; // start-signal reaction in milliseconds, clamped to 0..1000
}

/// <summary>"tutorial/race/start"</summary>
public class ApiTavrinResponseTutorialRaceStart : ApiTavrinResponse;

/// <summary>"tutorial/skip"</summary>
public class ApiTavrinRequestTutorialSkip : ApiTavrinRequest
{
    public int stopLevel; // not set by the client (0)
    public List<int> tutorialIds = []; // the tutorials to skip; from the tutorial race its RACE_INTRODUCTIONs
}

/// <summary>"tutorial/skip"</summary>
public class ApiTavrinResponseTutorialSkip : ApiTavrinResponse;
