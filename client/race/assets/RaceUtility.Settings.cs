/*
 * Answers questions about a machine's parts by combining its settings with master tables and the
 * shared position rules. The lookups have an answer for a missing table or row, such as false,
 * zero or an empty list, so callers needn't check for one first. The methods keep no state between
 * calls; AdjustUserDisplayData is the one that changes what it is given.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Item = Tavrin.Protocol.Definitions.Item;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Race;

/// <summary>Which parts a machine has and whether it may race with them.</summary>
public static partial class RaceUtility
{
    public static readonly int[] REQUIRED_POSITION = [.. MachinePositions.Required];

    public static bool IsAccessoryPosition(int position) => MachinePositions.IsAccessoryPosition(position);

    public static void GetAccessoryPositionRange(out int start, out int end) =>
        (start, end) = (PositionId.ACCESSORY, PositionId.ACCESSORY_8);

    public static bool IsVisualBodyPartsPosition(int position) => MachinePositions.IsVisualBodyPartsPosition(position);

    /// <summary>
    /// The shared rules are asked only about a real list; null counts as not having the required
    /// parts.
    /// </summary>
    public static bool HasRequirePartsSetting(List<MachinePartsSetting>? settings) =>
        settings is not null && MachinePositionRules.HasRequirePartsSetting(settings);

    /// <summary>No two accessories of one kind.</summary>
    public static bool IsValidAccessoryPartsSetting(List<MachinePartsSetting>? settings) =>
        settings is not null && MachinePositionRules.IsValidAccessoryPartsSetting(settings);

    /// <summary>
    /// Without the table or the part's row the comparison is with null, so the answer is false.
    /// </summary>
    public static bool IsLaserParts(int item_id) => MasterDataHolder.ItemPartsParam?.GetItemData(item_id)?.specialPartsFlag == 1;

    /// <summary>Laser parts after a change; parts that only dress the machine don't count.</summary>
    public static int CalcLaserPartsCount(
        List<MachinePartsSetting>? current,
        int added_position,
        MachineParts? added,
        List<MachinePartsSetting>? removed
    )
    {
        static int Count(List<MachinePartsSetting>? list) =>
            list?.Count(s => s?.parts is not null && !IsVisualBodyPartsPosition(s.positionId) && IsLaserParts(s.parts.partsId)) ?? 0;
        // The result is the current count, plus one for a newly added laser part, minus those
        // removed. With two fitted, one new and one removed it is 2 + 1 - 1 = 2.
        int count = Count(current);
        if (added is not null && !IsVisualBodyPartsPosition(added_position))
        {
            // A part that only moves to another position is already in the current list under its
            // instance id, so it must not count twice. If it sat in a visual position it wasn't
            // counted, and so it still counts as new.
            bool counted = current?.Exists(s => s?.parts?.instanceId == added.instanceId && !IsVisualBodyPartsPosition(s.positionId))
                ?? false;
            if (!counted && IsLaserParts(added.partsId))
                count++;
        }
        return count - Count(removed);
    }

    /// <summary>
    /// The type is a set of flags, so other bits may be set beside this one.
    /// </summary>
    public static bool IsDualShaftType(int chassis_type) => (chassis_type & Item.PROPRIETY_CHASSIS_TYPE_FLAG_K4) != 0;

    /// <summary>
    /// A part without a row, or a missing table, fits either motor. Otherwise the dual shaft flag
    /// has to equal is_dual_motor, so a dual shaft part is refused for a single motor as well.
    /// </summary>
    public static bool IsMatchedChassisModel(int parts_id, bool is_dual_motor) =>
        MasterDataHolder.ItemPartsParam?.GetItemData(parts_id) is not { } row || IsDualShaftType(row.proprietyChassisType) == is_dual_motor;

    /// <summary>The placement rules of a part for a position, by kind.</summary>
    public static List<MachinePositionProprietyMaster> GetProprietyList(int target_position, int parts_id)
    {
        // Part id 0, an unknown part and a missing table all give an empty list, the same as a
        // part without rules for this position.
        if (
            parts_id == 0
            || MasterDataHolder.ItemPartsParam?.GetItemData(parts_id) is not { } part
            || MasterDataHolder.MachinePositionPropriety is not { } table
        )
            return [];
        return
        [
            .. table
                .GetproprietyData(part.proprietyGroupId)
                .Where(row => row.positionId == target_position)
                .OrderBy(static row => row.type),
        ];
    }

    public static List<int> GetDependChildIDList(int position) =>
        MasterDataHolder.MachinePositionDependency is { } table ? [.. table.GetDependencyData(position)] : [];

    /// <summary>One number for all of a machine's values, as the paddock shows it.</summary>
    public static int CalculateMachineTotalStatus(Machine? machine)
    {
        // No machine, no calculated values or no unit table gives 0.
        if (machine?.calcBasicParams is not { } values || MasterDataHolder.ItemRaceParamUnits?.GetDataList() is not { } units)
            return 0;
        // Each value is divided by its unit's div: 300 with a div of 100 adds 3. A div below 1
        // leaves the value as it is, which also keeps a div of 0 from dividing. Values whose unit
        // isn't in the table add nothing, and rounding down comes once, after the sum.
        float sum = 0;
        foreach (RaceParam value in values)
            if (units.Find(u => u.paramUnitsId == value.paramUnitsId) is { } unit)
                sum += unit.div < 1 ? value.value : value.value / unit.div;
        return (int)MathF.Floor(sum);
    }

    /// <summary>Fills in what a plate can't do without.</summary>
    public static UserDisplayData AdjustUserDisplayData(UserDisplayData? data, bool is_npc)
    {
        // Null gets a fresh object. Otherwise the caller's own object is filled in and returned,
        // so the change shows wherever else it is held.
        data ??= new UserDisplayData();
        if (data.trophyId == 0)
            data.trophyId = is_npc ? Item.DEFAULT_ITEM_NPC_TROPHY_ID : Item.DEFAULT_ITEM_TROPHY_ID;
        if (data.myPlateId == 0)
            data.myPlateId = Item.DEFAULT_ITEM_MY_PLATE_ID;
        return data;
    }

    public static bool IsNpcMachineData(Machine machine) => machine.machineId < 0;
}
