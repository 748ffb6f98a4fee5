using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"preset/delete"</summary>
public class ApiTavrinRequestPresetDelete : ApiTavrinRequest
{
    public int presetTypeId; // MenuPresetQiv.QivType value (Full 0)
    public int slot; // the preset slot deleted
}

/// <summary>"preset/delete"</summary>
public class ApiTavrinResponsePresetDelete : ApiTavrinResponse;

/// <summary>"preset/presetList"</summary>
public class ApiTavrinRequestPresetPresetList : ApiTavrinRequest;

/// <summary>"preset/presetList"</summary>
public class ApiTavrinResponsePresetPresetList : ApiTavrinResponse
{
    // the presets (visual-body parts that are no longer needed are removed before use)
    public List<PartsPresetList> presetList = [];
    public int slotMax; // number of preset slots
}

/// <summary>"preset/register"</summary>
public class ApiTavrinRequestPresetRegister : ApiTavrinRequest
{
    public int presetTypeId; // MenuPresetQiv.QivType value (Full 0)
    public PartsPreset? presetDataList; // the preset stored
    public bool isNew; // the player has seen an empty slot: nothing is replaced
}

/// <summary>"preset/register"</summary>
public class ApiTavrinResponsePresetRegister : ApiTavrinResponse;

/// <summary>"preset/updatePresetName"</summary>
public class ApiTavrinRequestPresetUpdatePresetName : ApiTavrinRequest
{
    public int presetTypeId; // MenuPresetQiv.QivType value (Full 0)
    public int slot; // the preset slot
    public string presetName = ""; // the new name
}

/// <summary>"preset/updatePresetName"</summary>
public class ApiTavrinResponsePresetUpdatePresetName : ApiTavrinResponse;
