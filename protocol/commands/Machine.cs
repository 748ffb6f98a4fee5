using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Commands;

/// <summary>"machine/buildMachineSetting": what the workshop chose, changed until it drives well; nothing is kept</summary>
public class ApiTavrinRequestMachineBuildMachineSetting : ApiTavrinRequest
{
    public long machineId; // the machine that it shall become
    public string raceUniqueId = ""; // the race that it is for; empty = for all kinds of courses
    public List<MachinePartsSetting> machinePartsSettingList = []; // what was chosen
    public List<PartsWish> partsWishList = []; // what it was chosen for
}

/// <summary>"machine/buildMachineSetting"</summary>
public class ApiTavrinResponseMachineBuildMachineSetting : ApiTavrinResponse
{
    public List<MachinePartsSetting> machinePartsSettingList = []; // the whole machine, without its visual body
    public int gainMsec; // by how much a race is shorter than with the machine as it is now
    public int finishGainBp; // by how much more often the goal is reached
}

/// <summary>"machine/deleteMachine"</summary>
public class ApiTavrinRequestMachineDeleteMachine : ApiTavrinRequest
{
    public int machineId; // the machine deleted (declared as a 32-bit int)
}

/// <summary>"machine/deleteMachine"</summary>
public class ApiTavrinResponseMachineDeleteMachine : ApiTavrinResponse;

/// <summary>"machine/machineList"</summary>
public class ApiTavrinResponseMachineMachineList : ApiTavrinResponse
{
    public List<Machine> machineList = []; // the player's machines in slot order

    // accessories that every machine carries by default (added to the displayed parameters)
    public List<DefaultAccessory> defaultAccessoryList = [];
}

/// <summary>"machine/purgeMachineSetting"</summary>
public class ApiTavrinRequestMachinePurgeMachineSetting : ApiTavrinRequest
{
    public long machineId; // the machine

    // positions emptied: the chosen position first, then the position of every further setting that goes with it
    public List<int> purgePositionIdList = [];
}

/// <summary>"machine/purgeMachineSetting"</summary>
public class ApiTavrinResponseMachinePurgeMachineSetting : ApiTavrinResponse;

/// <summary>"machine/updateMachineName"</summary>
public class ApiTavrinRequestMachineUpdateMachineName : ApiTavrinRequest
{
    public long machineId; // the machine
    public string machineName = ""; // the new name
}

/// <summary>"machine/updateMachineName"</summary>
public class ApiTavrinResponseMachineUpdateMachineName : ApiTavrinResponse;

/// <summary>"machine/updateMachineSetting"</summary>
public class ApiTavrinRequestMachineUpdateMachineSetting : ApiTavrinRequest
{
    public long machineId; // the machine
    public List<MachinePartsSetting> machinePartsSettingList = []; // the positions set, one MachinePartsSetting each
    public List<int> purgePositionIdList = []; // positions emptied in the same change
}

/// <summary>"machine/updateMachineSetting"</summary>
public class ApiTavrinResponseMachineUpdateMachineSetting : ApiTavrinResponse;
