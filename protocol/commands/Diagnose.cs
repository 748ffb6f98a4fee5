using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"diagnose/diagnoseMachine"</summary>
public class ApiTavrinRequestDiagnoseDiagnoseMachine : ApiTavrinRequest
{
    public int machineId; // the machine diagnosed (declared as a 32-bit int)
}

/// <summary>"diagnose/diagnoseMachine"</summary>
public class ApiTavrinResponseDiagnoseDiagnoseMachine : ApiTavrinResponse
{
    public Machine? machine; // the machine as diagnosed

    // basic parameters for the chart (DIAGNOSE_BASIC_PARAMETER_STRAIGHT_SPEED 1 to..._WEIGHT 6 of the Diagnose
    // enumeration)
    public List<DiagnoseParameter> basicChart = [];
    public List<DiagnoseParameter> detailData = []; // detailed parameters
    public List<TextBox> notes = [];
    public List<NpcMessage> adviceMessageList = []; // advice shown with the result
    public List<CustomizeInstance> customizeInstanceList = []; // customisations of the machine's parts
    public int styleLevelOverLimitCount; // count of parts over the style-level limit
}

/// <summary>"diagnose/saveDiagnoseHistory"</summary>
public class ApiTavrinRequestDiagnoseSaveDiagnoseHistory : ApiTavrinRequest
{
    // 1 (the slot of the latest diagnosis, BEFORE_DIAGNOSE_RESULT_SLOT) when a diagnosis is saved; the target slot number
    // when only renaming
    public int diagnoseHistorySlot;
    public int saveDiagnoseHistorySlot; // target slot number, 1-based (at most DIAGNOSE_SLOT_MAX 6)
    public string slotName = ""; // name given to the saved slot
}

/// <summary>"diagnose/saveDiagnoseHistory"</summary>
public class ApiTavrinResponseDiagnoseSaveDiagnoseHistory : ApiTavrinResponse;

/// <summary>"diagnose/userDiagnoseHistory"</summary>
public class ApiTavrinRequestDiagnoseUserDiagnoseHistory : ApiTavrinRequest
{
    public int diagnoseHistorySlot; // slot number to read, 1-based
}

/// <summary>"diagnose/userDiagnoseHistory"</summary>
public class ApiTavrinResponseDiagnoseUserDiagnoseHistory : ApiTavrinResponse
{
    public Machine? machine; // the machine as saved
    public List<DiagnoseParameter> basicChart = []; // basic parameters
    public List<DiagnoseParameter> detailData = []; // detailed parameters (also used for the comparison view)
    public List<NpcMessage> adviceMessageList = []; // advice saved with it
    public List<CustomizeInstance> customizeInstanceList = []; // customisations saved with it
    public int styleLevelOverLimitCount; // count of parts over the style-level limit
}

/// <summary>"diagnose/userDiagnoseHistoryList"</summary>
public class ApiTavrinRequestDiagnoseUserDiagnoseHistoryList : ApiTavrinRequest;

/// <summary>"diagnose/userDiagnoseHistoryList"</summary>
public class ApiTavrinResponseDiagnoseUserDiagnoseHistoryList : ApiTavrinResponse
{
    public List<DiagnoseHistorySlotData> diagnoseHistorySlotList = []; // the saved slots
}
