using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>Which part may sit where, and what hangs on what: the workshop offers by these rules and the server refuses by them.</summary>
public sealed class MachinePositionRules(
    IEnumerable<ItemPartsParamMaster> parts_params,
    IEnumerable<MachinePositionProprietyMaster> proprieties,
    IEnumerable<MachinePositionDependencyMaster> dependencies
)
{
    private readonly Dictionary<int, ItemPartsParamMaster> m_parts = parts_params
        .DistinctBy(row => row.itemId)
        .ToDictionary(row => row.itemId);
    private readonly ILookup<(int Group, int Position), MachinePositionProprietyMaster> m_proprieties = proprieties.ToLookup(row =>
        (row.proprietyGroupId, row.positionId)
    );
    private readonly ILookup<int, int> m_children = dependencies.ToLookup(row => row.positionId, row => row.childPositionId);

    /// <summary>Positions whose parts come off with the part of this one.</summary>
    public IEnumerable<int> GetDependChildIDList(int position_id) => m_children[position_id];

    /// <summary>The rules for a part at a position, by type; without any it fits there under no condition.</summary>
    public IReadOnlyList<MachinePositionProprietyMaster> GetProprietyList(int position_id, int parts_id) =>
        m_parts.TryGetValue(parts_id, out ItemPartsParamMaster? part)
            ? [.. m_proprieties[(part.proprietyGroupId, position_id)].OrderBy(row => row.type)]
            : [];

    /// <summary>May the part sit at the position, as the machine is?</summary>
    /// <param name="all_detach">The part takes the place of all others.</param>
    /// <param name="parent_position">The position that is about to get <paramref name="parent_parts"/>; 0 when only this part is
    /// set.</param>
    public bool Fits(
        IReadOnlyList<MachinePartsSetting> settings,
        int position_id,
        int parts_id,
        out bool all_detach,
        int parent_position = 0,
        MachineParts? parent_parts = null
    )
    {
        all_detach = false;
        // "No wing" and "no cowl" are no parts that anybody owns, and stand in no table.
        if ((position_id, parts_id) is (PositionId.BODY_OPTION_WING, 10690000) or (PositionId.BODY_OPTION_COWL, 10590000))
            return parent_position == PositionId.BODY || At(settings, PositionId.BODY) is not null;
        IReadOnlyList<MachinePositionProprietyMaster> rows = GetProprietyList(position_id, parts_id);
        if (rows.Count == 0)
            return false;
        // Neighbouring rows about the same thing are alternatives; every such group must hold.
        bool passed = true;
        for (int i = 0; i < rows.Count; i++)
        {
            if (i == 0 || rows[i].type != rows[i - 1].type || rows[i].targetPositionId != rows[i - 1].targetPositionId)
            {
                if (!passed)
                    return false;
                passed = false;
            }
            passed |= Holds(rows[i], settings, position_id, parent_position, parent_parts);
            all_detach |= rows[i].type == Definitions.Machine.PROPRIETY_REMOVE_ALL_PARTS;
        }
        return passed;
    }

    /// <summary>The entry at a position and everything that hangs on it; nothing for an empty position.</summary>
    public List<MachinePartsSetting> GetRemoval(IReadOnlyList<MachinePartsSetting> settings, int position_id)
    {
        List<MachinePartsSetting> removed = [];
        Collect(position_id);
        return removed;

        void Collect(int position)
        {
            if (At(settings, position) is not { } setting || removed.Contains(setting))
                return;
            removed.Add(setting);
            foreach (int child in m_children[position])
                Collect(child);
        }
    }

    /// <summary>Complete, and no two accessories of one kind.</summary>
    public static bool HasRequirePartsSetting(IReadOnlyList<MachinePartsSetting> settings) =>
        MachinePositions.FirstMissing(settings) == 0 && IsValidAccessoryPartsSetting(settings);

    public static bool IsValidAccessoryPartsSetting(IReadOnlyList<MachinePartsSetting> settings)
    {
        foreach (MachinePartsSetting accessory in settings)
        {
            if (accessory.parts is null || !MachinePositions.IsAccessoryPosition(accessory.positionId))
                continue;
            if (
                settings.Last(setting => setting.parts is not null && Kind(setting.parts.partsId) == Kind(accessory.parts.partsId))
                != accessory
            )
                return false;
        }
        return true;

        static int Kind(int parts_id) => parts_id / 100_000;
    }

    private bool Holds(
        MachinePositionProprietyMaster row,
        IReadOnlyList<MachinePartsSetting> settings,
        int position_id,
        int parent_position,
        MachineParts? parent_parts
    )
    {
        switch (row.type)
        {
            case Definitions.Machine.PROPRIETY_REMOVE_ALL_PARTS:
                return true;
            case Definitions.Machine.PROPRIETY_SETTING_PARTS_TARGET_EXIST:
                return row.targetPositionId == parent_position
                    || (parent_position == 0 && row.targetPositionId == PositionId.CHASSIS)
                    || At(settings, row.targetPositionId) is not null;
            case Definitions.Machine.PROPRIETY_SETTING_PARTS_MATCHED_CONDITION:
                if (parent_position != 0 && row.targetPositionId == parent_position)
                    return parent_parts is not null && ItemType(parent_parts) == row.itemTypeId;
                if (position_id == PositionId.BODY && row.targetPositionId == PositionId.SIDE_PLATE)
                    return true;
                return At(settings, row.targetPositionId) is not { } target
                    || (target.parts is not null && ItemType(target.parts) == row.itemTypeId);
            default:
                return false;
        }
    }

    private int? ItemType(MachineParts parts) => m_parts.GetValueOrDefault(parts.partsId)?.itemTypeId;

    private static MachinePartsSetting? At(IReadOnlyList<MachinePartsSetting> settings, int position_id) =>
        settings.FirstOrDefault(setting => setting.positionId == position_id);
}
