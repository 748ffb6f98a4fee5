using Tavrin.Protocol.Machines;
using Tavrin.Server.Garage;

namespace Tavrin.Server.Races;

/// <summary>The player's machines as they go to the start.</summary>
public sealed class RaceMachines(Request request)
{
    private readonly Machines m_machines = request.Service<Machines>();

    /// <summary>The machine with the battery it was given; refused when it can't drive.</summary>
    /// <param name="lent">A team mate's body for this race.</param>
    /// <param name="rules">What the race asks of parts, and which skills it silences.</param>
    public Starter Own(long machineId, int batteryItemId, long bestOf, Item? lent = null, IEnumerable<int>? rules = null)
    {
        MachineDocument document = request.Store.Find<MachineDocument>(request.UserId, machineId)
            ?? throw new Refusal(ErrorCode.GAME_RACE_NOT_FOUND_MACHINE);
        int battery = Battery(batteryItemId);
        Machine machine = m_machines.Record(document, lent);
        request.Require(
            MachinePositionRules.HasRequirePartsSetting(machine.machinePartsSettingList),
            ErrorCode.GAME_RACE_NOT_ENOUGH_MACHINE_CONDITION
        );
        machine.addParamItemIdList = [battery];
        rules ??= [];
        request.Require(!PartRules.Check(machine, rules).isViolateRegulation, ErrorCode.GAME_RACE_VIOLATE_REGULATION);
        SkillRules.Silence(request.Server.Masters, machine.machinePartsSettingList, rules);
        return new Starter(
            machine,
            request.Player.Name,
            MachineBuild.OfPlayer(
                RaceCatalogue.Default,
                m_machines.Values(document, machine.machinePartsSettingList, battery, lent),
                machine.machinePartsSettingList
            )
        )
        {
            OldBest = Best(bestOf)?.Time ?? -1,
        };
    }

    /// <summary>What a battery costs: the standard cells come with the machine.</summary>
    public static List<SimpleItem> BatteryPrice(int batteryItemId) =>
        batteryItemId is 0 or MachineBuild.StandardCells
            ? []
            :
            [
                new SimpleItem
                {
                    itemId = batteryItemId,
                    quantity = 1,
                    rarity = 1,
                },
            ];

    public BestDocument? Best(long of) => request.Store.Find<BestDocument>(request.UserId, of);

    /// <summary>Keeps the time of a finished run when it is the best; true for a new record.</summary>
    public bool KeepBest(long of, EntryDocument entry)
    {
        if (!entry.HasFinished || (Best(of) is { } best && best.Time <= entry.OwnRow.time))
            return false;
        request.Store.Save(
            new BestDocument
            {
                Owner = request.UserId,
                Id = of,
                Time = entry.OwnRow.time,
                MachineName = entry.MachineName,
                Parts = entry.Parts,
                At = request.Now,
            }
        );
        request.Store.Scores.Set(CourseRecords.BoardOf(of), request.UserId, entry.OwnRow.time);
        return true;
    }

    private int Battery(int itemId)
    {
        if (itemId == 0)
            return MachineBuild.StandardCells;
        // The cells of long runs are only for races that hand them out.
        request.Require(itemId is MachineBuild.StandardCells or MachineBuild.PowerCells, ErrorCode.GAME_RACE_ENTRY_FAILED_BY_ANY_REASON);
        return itemId;
    }
}

/// <summary>The player's best time. Its number is a course's or a stage's; these don't meet.</summary>
public sealed class BestDocument : Document
{
    /// <summary>Milliseconds.</summary>
    public int Time { get; set; }

    public string MachineName { get; set; } = "";
    public Dictionary<int, int> Parts { get; set; } = [];
    public long At { get; set; }
}
