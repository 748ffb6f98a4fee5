using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"customize/customizeList"</summary>
public class ApiTavrinRequestCustomizeCustomizeList : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part to customise
}

/// <summary>"customize/customizeList"</summary>
public class ApiTavrinResponseCustomizeCustomizeList : ApiTavrinResponse
{
    public List<Customize> customizeList = []; // customisations available
    public List<CustomizeEvent> customizeEvent = []; // customise events in force
    public List<CustomizeWeightUpItem> customizeWeightUpItemList = []; // items that raise the chance of a customisation
}

/// <summary>"customize/customizeListByItemId"</summary>
public class ApiTavrinRequestCustomizeCustomizeListByItemId : ApiTavrinRequest
{
    public int itemId; // item id of a part (the status panel's customisation list)
}

/// <summary>"customize/customizeListByItemId"</summary>
public class ApiTavrinResponseCustomizeCustomizeListByItemId : ApiTavrinResponse
{
    public List<Customize> customizeList = []; // customisations available for that part
    public List<CustomizeEvent> customizeEvent = [];
    public List<CustomizeWeightUpItem> customizeWeightUpItemList = [];
}

/// <summary>"customize/delete"</summary>
public class ApiTavrinRequestCustomizeDelete : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // the customize slot emptied
}

/// <summary>"customize/delete"</summary>
public class ApiTavrinResponseCustomizeDelete : ApiTavrinResponse;

/// <summary>"customize/execute"</summary>
public class ApiTavrinRequestCustomizeExecute : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // the customize slot
    public int customizeId; // the customisation chosen
    public List<int> weightUpIds = []; // item ids of the chance-raising items used
    public bool retryFlag; // the state of the retry tick box in the customise dialog
}

/// <summary>"customize/execute"</summary>
public class ApiTavrinResponseCustomizeExecute : ApiTavrinResponse
{
    public CustomizeSlot? customizeSlot; // the slot after execution
    public ExecuteCustomizeEffectData? effect; // the effect to present
    public int execCount; // number of executions counted
}

/// <summary>"customize/executeBulk"</summary>
public class ApiTavrinRequestCustomizeExecuteBulk : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // the customize slot
    public int customizeCount; // number of executions requested
    public int customizeId; // the customisation chosen
    public List<int> weightUpIds = []; // item ids of the chance-raising items used
    public List<int> weightUpSlots = []; // slots of the chance-raising items
    public bool retryFlag; // as in "customize/execute"
}

/// <summary>"customize/executeBulk"</summary>
public class ApiTavrinResponseCustomizeExecuteBulk : ApiTavrinResponse
{
    public List<CustomizeSlot> customizeSlotList = []; // the slot after each execution
    public ExecuteCustomizeEffectData? effect; // the effect to present
    public int execCount; // number of executions counted
    public List<CustomizeExecCount> customizeExecCountList = []; // execution counts per customisation
}

/// <summary>"customize/reset"</summary>
public class ApiTavrinRequestCustomizeReset : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // the customize slot reset
    public List<int> weightUpIds = []; // item ids of the chance-raising items used
    public bool retryFlag; // as in "customize/execute"
}

/// <summary>"customize/reset"</summary>
public class ApiTavrinResponseCustomizeReset : ApiTavrinResponse
{
    public CustomizeSlot? customizeSlot; // the slot after the reset
    public ExecuteCustomizeEffectData? effect; // the effect to present
    public int execCount; // number of executions counted
}

/// <summary>"customize/strengthen"</summary>
public class ApiTavrinRequestCustomizeStrengthen : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public int slot; // the customize slot
    public int upLevel; // levels to add
}

/// <summary>"customize/strengthen"</summary>
public class ApiTavrinResponseCustomizeStrengthen : ApiTavrinResponse
{
    public CustomizeSlot? customizeSlot; // the slot after strengthening
}

/// <summary>"customize/strengthenBulk"</summary>
public class ApiTavrinRequestCustomizeStrengthenBulk : ApiTavrinRequest
{
    public long instanceItemId; // instance id of the part
    public List<int> upLevelList = []; // levels to add, as chosen in the bulk dialog
}

/// <summary>"customize/strengthenBulk"</summary>
public class ApiTavrinResponseCustomizeStrengthenBulk : ApiTavrinResponse
{
    public List<CustomizeSlot> customizeSlotList = []; // the slots after strengthening
}
