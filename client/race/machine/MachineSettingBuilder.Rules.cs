/*
 * Decides whether a part can take a position and which entries must leave the setting for it, then
 * carries that out. The Test methods only work out the answer and a removal list; RemoveParts and
 * SetParts call them first, edit the list of the setting and finish with adjustSettingData, which
 * sorts it and, unless IsSettingOnly is set, brings the model in step. Fitting is asked of
 * MachinePositionRules, while accessory limits and parts that move are handled here. The rest are
 * look-ups on the same list.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Which part may go where, and what has to come off for it.</summary>
public sealed partial class MachineSettingBuilder
{
    /// <summary>
    /// Filled by the first access to Rules that finds the tables, and kept from then on. A null
    /// result isn't kept, so each access tries again until they are there.
    /// </summary>
    private MachinePositionRules? m_rules;

    /// <summary>None while the tables are missing: then nothing fits anywhere.</summary>
    private MachinePositionRules? Rules =>
        m_rules ??=
            MasterDataHolder.ItemPartsParam is { } parts
            && MasterDataHolder.MachinePositionPropriety is { } proprieties
            && MasterDataHolder.MachinePositionDependency is { } dependencies
            && parts.Rows.Any()
                ? new MachinePositionRules(parts.Rows, proprieties.Rows, dependencies.Rows)
                : null;

    /// <summary>
    /// The live list of the setting, so edits through it change the machine. Read it anew after
    /// adjustSettingData, which puts a sorted copy in its place. Without a setting each access
    /// gives a fresh empty list, and what is added to it is lost.
    /// </summary>
    private List<MachinePartsSetting> Parts => m_machine_setting?.machinePartsSettingList ?? [];

    /// <summary>
    /// The parent arguments let a child be judged against a parent that isn't in the setting yet.
    /// Without rules the answer is false and all_detach stays false.
    /// </summary>
    private bool checkCategory(
        int position_id,
        int parts_id,
        out bool all_detach,
        int parent_position = 0,
        MachineParts? parent_parts = null
    )
    {
        all_detach = false;
        return Rules?.Fits(Parts, position_id, parts_id, out all_detach, parent_position, parent_parts) ?? false;
    }

    /// <summary>Whether a part of any machine may stay where it is.</summary>
    public bool Fits(MachineSetting machine, MachinePartsSetting part) =>
        part.parts is { } parts && Rules?.Fits(machine.machinePartsSettingList, part.positionId, parts.partsId, out _) != false;

    /// <summary>What would come off with the part of a position, itself included. False when nothing is there.</summary>
    public bool TestRemoveParts(int position_id, out List<MachinePartsSetting>? remove_list)
    {
        remove_list = null;
        if (GetPartsSetting(position_id) is not { } setting)
            return false;
        // Without rules only the part itself comes off, so removing still works while the tables
        // are missing.
        remove_list = Rules?.GetRemoval(Parts, position_id) ?? [setting];
        return true;
    }

    /// <summary>
    /// On false the setting is unchanged and nothing is built.
    /// </summary>
    public bool RemoveParts(int position_id, out List<MachinePartsSetting>? remove_list)
    {
        if (!TestRemoveParts(position_id, out remove_list))
            return false;
        foreach (MachinePartsSetting removed in remove_list!)
            Parts.Remove(removed);
        adjustSettingData();
        return true;
    }

    /// <param name="identity_parts_is">The answer when the very same part is there already.</param>
    public bool TestSetParts(int position_id, MachineParts? parts, out List<MachinePartsSetting>? remove_list, bool identity_parts_is)
    {
        // Stays null also on success when nothing has to come off, so callers must take null as an
        // empty list.
        remove_list = null;
        if (parts is null)
            return TestRemoveParts(position_id, out remove_list);
        if (!Enum.IsDefined((PositionId.Enum)position_id) || parts.partsId == 0)
            return false;
        MachinePartsSetting? target = GetPartsSetting(position_id);
        MachinePartsSetting? same = RaceUtility.IsVisualBodyPartsPosition(position_id)
            ? target
            : findPartsSettingFromInstanceId(parts.instanceId);
        if (target is not null && target == same)
            return identity_parts_is;
        if (!checkCategory(position_id, parts.partsId, out bool all_detach))
            return false;
        bool is_accessory = RaceUtility.IsAccessoryPosition(position_id);
        // A full machine can still swap an accessory: with no slot left, an occupied position
        // passes and an empty one is refused. Without a chassis both are refused.
        if (is_accessory && (target is null && GetUsableAccessorySlot() < 1 || GetPartsSetting(PositionId.CHASSIS) is null))
            return false;

        var removed = new List<MachinePartsSetting>();
        // The part sits elsewhere and moves here. What comes off with it at the old position goes
        // too, so that the same instance doesn't stand in two real positions.
        if (same is not null && same != target && TestRemoveParts(same.positionId, out List<MachinePartsSetting>? moved))
            Add(moved!);
        // Only the replaced part itself is listed here. What hangs on it may stay if it fits the
        // new part, which is settled below.
        if (target is not null)
            Add([target]);
        if (is_accessory)
        {
            // Accessories of one subcategory exclude each other: a new one pushes out another
            // instance of its kind, wherever that sits. If it is the replaced part, Add skips it
            // as already listed.
            int kind = ItemID.GetSubCategory(parts.partsId);
            if (
                Parts.Find(s =>
                    RaceUtility.IsAccessoryPosition(s.positionId)
                    && s.parts is { } other
                    && other.instanceId != parts.instanceId
                    && ItemID.GetSubCategory(other.partsId) == kind
                ) is
                { } twin
            )
                Add([twin]);
        }
        // The part at this position is left out because it was added above, so in this case the
        // whole setting comes off.
        if (all_detach)
            Add(Parts.Where(s => s.positionId != position_id));
        else
            influenceRemoveList(position_id, parts);
        if (removed.Count > 0)
            remove_list = removed;
        return true;

        // One entry can be reached by several of the steps above, for instance as moved part and
        // as child, but is listed once.
        void Add(IEnumerable<MachinePartsSetting> entries)
        {
            foreach (MachinePartsSetting entry in entries)
                if (!removed.Contains(entry))
                    removed.Add(entry);
        }

        // Parts that hang on this position and don't fit the new one come off.
        void influenceRemoveList(int parent_position, MachineParts parent)
        {
            // Parts still holds the old parent here, so the new one is passed along for the check.
            // A child that fails takes along whatever TestRemoveParts finds with it.
            foreach (int child in ResourceUtility.GetRelationPartsList(parent_position) ?? [])
                if (
                    GetPartsSetting(child)?.parts is { } hanging
                    && !checkCategory(child, hanging.partsId, out _, parent_position, parent)
                    && TestRemoveParts(child, out List<MachinePartsSetting>? loose)
                )
                    Add(loose!);
        }
    }

    /// <summary>
    /// Placing a part where it already sits returns false and builds nothing. Unlike in
    /// TestSetParts, the list can come back empty instead of null, namely when the replaced part
    /// was its only entry.
    /// </summary>
    public bool SetParts(int position_id, MachineParts? parts, out List<MachinePartsSetting>? remove_list)
    {
        if (parts is null)
            return RemoveParts(position_id, out remove_list);
        if (!TestSetParts(position_id, parts, out remove_list, identity_parts_is: false))
            return false;
        foreach (MachinePartsSetting removed in remove_list ?? [])
            Parts.Remove(removed);
        // The part that was replaced isn't reported as removed.
        if (remove_list?.FindIndex(s => s.positionId == position_id) is >= 0 and var replaced)
            remove_list.RemoveAt(replaced);
        // A part may also lend its look: then it stands at its own position and at the one for looks.
        Parts.Add(new MachinePartsSetting { positionId = position_id, parts = parts });
        // Has to follow both removal and adding, since it sorts the list and may start a build
        // from it at once.
        adjustSettingData();
        return true;
    }

    // Look-ups

    /// <summary>Where a part really sits: not where it lends its look. Parts without a number, such as those on trial, are never the
    /// same.</summary>
    private MachinePartsSetting? findPartsSettingFromInstanceId(long instance_id) =>
        instance_id <= 0
            ? null
            : Parts.Find(s => s.parts?.instanceId == instance_id && !RaceUtility.IsVisualBodyPartsPosition(s.positionId));

    /// <summary>
    /// The argument type picks the overload: 5L looks for instance 5, a plain 5 for position 5.
    /// Positions for looks count here too, so a part that lends its look can be found at either
    /// place, whichever comes first in the list.
    /// </summary>
    public MachinePartsSetting? GetPartsSetting(long instance_id) => Parts.Find(s => s.parts?.instanceId == instance_id);

    public MachinePartsSetting? GetPartsSetting(int position_id) => Parts.Find(s => s.positionId == position_id);

    /// <summary>
    /// Gives deep copies, so changing them leaves the machine alone; GetSettingLaserPartsList hands
    /// out the live entries.
    /// </summary>
    public List<MachinePartsSetting> GetPartsSettings(int parts_id) =>
        [.. Parts.Where(s => s.parts?.partsId == parts_id).Select(static s => s.DeepClone()!)];

    public List<MachinePartsSetting> GetSettingLaserPartsList() =>
        [.. Parts.Where(static s => s.parts is { } parts && RaceUtility.IsLaserParts(parts.partsId))];

    public int GetSettingLaserCount() => GetSettingLaserPartsList().Count;

    /// <summary>They come in pairs.</summary>
    public int GetRollerCount() =>
        2 * Parts.Count(static s => s.positionId is >= PositionId.FRONT_ROLLER_TOP and <= PositionId.HIGHMOUNT_ROLLER);

    /// <summary>
    /// Counts positions, both ends of the range included, and doubles them: two occupied positions
    /// give 4.
    /// </summary>
    public int GetMassDamperCount() =>
        2 * Parts.Count(static s => s.positionId is >= PositionId.FRONT_MASSDAMPER and <= PositionId.REAR_MASSDAMPER);

    public bool IsValid => RaceUtility.HasRequirePartsSetting(Parts);

    /// <summary>The setting itself: copy it before it is kept.</summary>
    public MachineSetting? GetSettingsResult() => m_machine_setting;

    /// <summary>
    /// Without a setting it reads 0 and drops what is written. Writing neither sorts nor builds;
    /// MachineName behaves alike, with an empty text.
    /// </summary>
    public long MachineID
    {
        get => m_machine_setting?.machineId ?? 0;
        set
        {
            if (m_machine_setting is not null)
                m_machine_setting.machineId = value;
        }
    }

    public string MachineName
    {
        get => m_machine_setting?.name ?? "";
        set
        {
            if (m_machine_setting is not null)
                m_machine_setting.name = value;
        }
    }
}
