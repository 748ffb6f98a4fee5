/*
 * Lets a user list, name, fit out and delete machines. A MachineDocument maps positions to part
 * ids, and Set changes that map in memory through Purge and Put, checks the finished machine as a
 * whole and only then saves it. Positions come in two kinds, told apart by IsRaced: a part can
 * fill only one raced position of a machine, while visual positions may show the same part again.
 * Build changes nothing itself and leaves its answer to a search.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Server.Races;

namespace Tavrin.Server.Garage;

/// <summary>The machines in the garage: their parts and names.</summary>
public sealed class MachineCommands : CommandGroup
{
    private const int LongestName = 20;

    /// <summary>No machine has so many places.</summary>
    private const int MostPositions = 200;

    /// <summary>
    /// A const needs an expression known at compile time, which rules out a method call; the
    /// integer division drops the digits below the subcategory.
    /// </summary>
    private const int BatterySubCategory = MachineBuild.StandardCells / ItemID.SUB_CATEGORY_BASE;

    /// <summary>Items that stand where a body option was taken off.</summary>
    private static readonly Dictionary<int, int> s_placeholders = new()
    {
        [Definitions.PositionId.BODY_OPTION_WING] = 10690000,
        [Definitions.PositionId.VISUAL_BODY_OPTION_WING] = 10690000,
        [Definitions.PositionId.BODY_OPTION_COWL] = 10590000,
        [Definitions.PositionId.VISUAL_BODY_OPTION_COWL] = 10590000,
    };

    [Command("machine/machineList", Reads = true)]
    public ApiTavrinResponseMachineMachineList List(Request request)
    {
        Machines machines = request.Service<Machines>();
        return new ApiTavrinResponseMachineMachineList
        {
            machineList = [.. machines.All.Select(machine => machines.Record(machine))],
            defaultAccessoryList = [new DefaultAccessory { itemId = MachineBuild.StandardCells, subCategory = BatterySubCategory }],
        };
    }

    [Command("machine/updateMachineName")]
    public ApiTavrinResponseMachineUpdateMachineName Rename(Request request, ApiTavrinRequestMachineUpdateMachineName body)
    {
        // Length and characters are checked one after the other because each has its own error
        // code, and both before the machine is loaded.
        request.Require(body.machineName.Length <= LongestName, ErrorCode.GAME_MACHINE_NAME_LENGTH_ERROR);
        request.Require(Texts.IsName(body.machineName), ErrorCode.GAME_MACHINE_NAME_ERROR);
        Machines machines = request.Service<Machines>();
        MachineDocument machine = machines.Get(body.machineId);
        machine.Name = body.machineName;
        machines.Save(machine);
        return new ApiTavrinResponseMachineUpdateMachineName();
    }

    [Command("machine/purgeMachineSetting")]
    public ApiTavrinResponseMachinePurgeMachineSetting Purge(Request request, ApiTavrinRequestMachinePurgeMachineSetting body)
    {
        Machines machines = request.Service<Machines>();
        MachineDocument machine = machines.Get(body.machineId);
        Purge(machine, body.purgePositionIdList);
        machines.Save(machine);
        return new ApiTavrinResponseMachinePurgeMachineSetting();
    }

    /// <summary>First the emptied positions, then the filled ones. Only position and part are taken from the request.</summary>
    [Command("machine/updateMachineSetting")]
    public ApiTavrinResponseMachineUpdateMachineSetting Set(Request request, ApiTavrinRequestMachineUpdateMachineSetting body)
    {
        Machines machines = request.Service<Machines>();
        PartBox box = request.Service<PartBox>();
        MachineDocument machine = machines.Get(body.machineId);
        // Limits the work of the loops below, and comes before anything on the machine is changed.
        request.Require(body.machinePartsSettingList.Count <= MostPositions, ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_POSITION);
        // Must be taken before Purge and Put alter the map, as the count for "tuned" compares
        // against it.
        List<long> before = RacedParts(machine);
        // Has to come before the loop: purging a wheel also removes its tyre, and would otherwise
        // take away a tyre that was just placed.
        Purge(machine, body.purgePositionIdList);
        foreach (MachinePartsSetting setting in body.machinePartsSettingList)
        {
            // An entry without parts leaves its position as it is, though that position is still
            // checked below.
            if (setting.parts is { } parts)
                Put(request, box, machine, setting.positionId, parts);
        }
        // Built after all changes, so the checks see the finished machine and the order of the
        // entries in the request doesn't matter to them.
        List<MachinePartsSetting> settings = machines.Settings(machine);
        // Only raced positions named in the request are tested for fit; the others on the machine
        // aren't tested again here.
        foreach (int position in body.machinePartsSettingList.Select(setting => setting.positionId).Where(IsRaced))
        {
            MachineParts? parts = settings.Find(setting => setting.positionId == position)?.parts;
            // An empty position or a dummy part has nothing to fit and passes at once.
            request.Require(
                parts is null || parts.dummyFlag != 0 || Server.PartPlaces.Fits(settings, position, parts.partsId, out _),
                ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_POSITION
            );
        }
        // This check and the next look at the machine as a whole, since parts that fit one by one
        // can still clash or lack room together.
        request.Require(MachinePositionRules.IsValidAccessoryPartsSetting(settings), ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_DUPLICATE_PARTS);
        request.Require(Machines.HasRoomForLasers(Server.Masters, settings), ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_LASER_PARTS);
        machines.Save(machine);
        // Counts parts that weren't racing before: from 11 and 12 to 11 and 13 gives 1, while
        // moving a part to another place or only taking one off gives 0.
        request.Happenings.Raise("tuned", detail: machine.Id, value: RacedParts(machine).Except(before).Count());
        return new ApiTavrinResponseMachineUpdateMachineSetting();
    }

    [Command("machine/buildMachineSetting", Reads = true, Effort = Effort.Search)]
    public ApiTavrinResponseMachineBuildMachineSetting Build(Request request, ApiTavrinRequestMachineBuildMachineSetting body)
    {
        AutoBuild build = new(request, request.Service<Machines>().Get(body.machineId), body);
        ApiTavrinResponseMachineBuildMachineSetting answer = new();
        // The answer goes back empty and the search fills that same object, so Find has to write
        // into it and can't hand over a new one.
        request.Search = () => build.Find(answer);
        return answer;
    }

    [Command("machine/deleteMachine")]
    public ApiTavrinResponseMachineDeleteMachine Delete(Request request, ApiTavrinRequestMachineDeleteMachine body)
    {
        Machines machines = request.Service<Machines>();
        MachineDocument machine = machines.Get(body.machineId);
        // The last machine can't be deleted, so a user who has one keeps at least one. Only the
        // machine's document is removed here, not the parts it refers to.
        request.Require(machines.All.Count() > 1, ErrorCode.GAME_MACHINE_UNKNOWN_DATA);
        request.Store.Delete(machine);
        return new ApiTavrinResponseMachineDeleteMachine();
    }

    private static void Put(Request request, PartBox box, MachineDocument machine, int position, MachineParts parts)
    {
        // Zero is ruled out separately, so it is refused even if the enum has a name for it.
        request.Require(
            Enum.IsDefined((Definitions.PositionId.Enum)position) && position != 0,
            ErrorCode.GAME_MACHINE_CAN_NOT_UPDATE_POSITION
        );
        if (s_placeholders.TryGetValue(position, out int placeholder) && parts.partsId == placeholder)
        {
            // Stored as a negative item id to tell it from the id of an owned part; RacedParts
            // skips such entries by asking for values above 0. No owned part is looked up for a
            // placeholder.
            machine.Positions[position] = -placeholder;
            return;
        }
        PartDocument part = box.Get(parts.instanceId);
        // A part that lies in storage can't be mounted, not even on a visual position.
        request.Require(part.Storage == 0, ErrorCode.GAME_MACHINE_PARTS_UPDATE_REQUEST_ITEM_IS_STORAGE);
        if (IsRaced(position))
        {
            // Frees the raced position the part held before, so that it never races in two places
            // of this machine. Swapping works too: with A at 1 and B at 2, placing B at 1 empties
            // 2, and placing A at 2 fills it again. ToList ends the search before the removals
            // change the map.
            foreach (int old in machine.Positions.Where(at => IsRaced(at.Key) && at.Value == part.Id).Select(at => at.Key).ToList())
                machine.Positions.Remove(old);
        }
        // Whatever stood at this position is simply replaced in the map; its own document isn't
        // touched.
        machine.Positions[position] = part.Id;
    }

    private static void Purge(MachineDocument machine, List<int> positions)
    {
        foreach (int position in positions)
        {
            machine.Positions.Remove(position);
            // A tyre doesn't stay without its wheel; the client sends it again with the new one.
            if (position is Definitions.PositionId.FRONT_WHEEL or Definitions.PositionId.REAR_WHEEL)
                machine.Positions.Remove(position + 2);
        }
    }

    /// <summary>
    /// Makes a new list of ids, so what Set remembers from before its changes isn't affected by
    /// them.
    /// </summary>
    private static List<long> RacedParts(MachineDocument machine) =>
        [.. machine.Positions.Where(static at => IsRaced(at.Key) && at.Value > 0).Select(static at => at.Value)];

    /// <summary>Parts that are only looked at may be the same as those that race.</summary>
    private static bool IsRaced(int position) => !MachinePositions.IsVisualBodyPartsPosition(position);
}
