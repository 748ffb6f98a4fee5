/*
 * Reads the player's machines from UserDataHolder and builds the MachineSetting objects that
 * screens edit. CreateMachineSetting wraps a machine, SetMachinePartSetting changes one position
 * of it, and CheckChangeQiv compares two lists of positions. The wrapper shares the machine's
 * parts list, so an edit reaches the machine itself at once; whoever wants to compare or undo
 * needs a copy first. A wing or cowl that was taken off is stored as a dummy part with one of two
 * fixed item ids and no owned instance.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Item = Tavrin.Protocol.Records.Item;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

// The player's machines and the settings that screens edit.
public static partial class MenuUtility
{
    /// <summary>Stand for a wing or cowl that was taken off.</summary>
    public const int ItemIdBodyOptionWingRemove = 10690000,
        ItemIdBodyOptionCowlRemove = 10590000;

    // Before the list has come there are no machines, not even none.
    private static List<Machine>? Machines =>
        UserDataHolder.MachineList.IsSynchronizedOnce() ? UserDataHolder.MachineList.Body.machineList : null;

    /// <summary>
    /// Gives null for a negative index, which the cast makes huge, for one past the end, and while
    /// the list hasn't been synchronized.
    /// </summary>
    public static Machine? GetMachine(int slot_index) =>
        Machines is { } machines && (uint)slot_index < machines.Count ? machines[slot_index] : null;

    /// <summary>
    /// -1 means that the list hasn't come yet, 0 that the player has no machine. Callers must not
    /// treat the two alike.
    /// </summary>
    public static int GetMachineCount() => Machines?.Count ?? -1;

    public static int GetMachineSlotMax() => UserDataHolder.UserInfo.Body.machineSlotMax;

    /// <summary>Why this machine can't run: the parts that it lacks, or two accessories of one kind.</summary>
    public static string GetTextIncomplete(IReadOnlyList<MachinePartsSetting>? parts, string text_id = "TEXT_ID_NOT_HAS_REQUIRE_SETTING")
    {
        // A required position is lacking when no entry has its id; a null list lacks them all, as
        // null is not true. Distinct works on categories, so two empty positions of the same
        // category are named once.
        string lacking = string.Join(
            ", ",
            MachinePositions
                .Required.Where(place => parts?.Any(part => part.positionId == place) != true)
                .Select(PositionCategoryAt)
                .Distinct()
                .Select(static kind => GetPositionCategoryName((PositionCategoryIndex)kind, flag_short: false))
        );
        // With nothing lacking the caller's text_id isn't used, and a bare text id is returned
        // instead of a finished text.
        return lacking.Length > 0 ? TextTable.GetText(text_id, lacking) : "TEXT_ID_ERROR_INVALID_PARTS_SETTING";
    }

    /// <summary>Why a part can't be given away: the machines that use it, by name.</summary>
    public static string UsedByText(string text_id, long parts_instance_id) =>
        TextTable.GetText(
            text_id,
            string.Join(
                ", ",
                from machine in Machines ?? []
                let places = machine.machinePartsSettingList.FindAll(setting => setting.parts?.instanceId == parts_instance_id)
                where places.Count > 0
                select places.TrueForAll(static place => RaceUtility.IsVisualBodyPartsPosition(place.positionId))
                    ? TextTable.GetText("TEXT_ID_UI_UNDER_LOOKS", machine.name)
                    : machine.name
            )
        );

    /// <summary>
    /// -1 stands both for an unknown machine and for a list that hasn't come.
    /// </summary>
    public static int GetMachineSlotIndex(long machine_id) => Machines?.FindIndex(machine => machine.machineId == machine_id) ?? -1;

    /// <summary>Only here; the server is not told.</summary>
    public static void RemoveMachine(int slot_index)
    {
        // GetMachine has checked that the list is there and the index is in range, which is what
        // the ! relies on. Machines behind the removed one move down by one, so slot indexes kept
        // elsewhere go stale.
        if (GetMachine(slot_index) is not null)
            Machines!.RemoveAt(slot_index);
    }

    public static MachineSetting? CreateMachineSetting(int slot_index) => CreateMachineSetting(GetMachine(slot_index));

    /// <summary>The parts are the machine's own list.</summary>
    public static MachineSetting? CreateMachineSetting(Machine? machine) =>
        machine is null
            ? null
            : new MachineSetting
            {
                machineId = machine.machineId,
                name = machine.name,
                profileId = machine.profileId,
                machinePartsSettingList = machine.machinePartsSettingList,
            };

    /// <summary>Puts an owned part into a position, or clears it when the player doesn't own such a part.</summary>
    public static void SetMachinePartSetting(MachineSetting? machine_setting, int position_id, long parts_id)
    {
        // The list is changed in place. For a setting from CreateMachineSetting this is the
        // machine's own list.
        if (machine_setting?.machinePartsSettingList is not { } settings)
            return;
        MachinePartsSetting? setting = settings.Find(known => known.positionId == position_id);
        // An id of 0 or less, or one that isn't among the owned parts, removes the whole entry
        // instead of leaving an empty one. Dummy parts therefore can't be set through here by an
        // id of 0.
        if (parts_id <= 0 || UserDataHolder.ItemListParts.GetItemDataByInstanceID(parts_id) is not { } owned)
        {
            if (setting is not null)
                settings.Remove(setting);
            return;
        }
        // The same part again changes nothing, so the entry keeps its present MachineParts object.
        if (setting?.parts?.instanceId == parts_id)
            return;
        if (setting is null)
        {
            settings.Add(setting = new MachinePartsSetting { positionId = position_id });
            // A new entry is added at the end and then sorted into place by position.
            // CheckChangeQiv compares in order, so an entry left at the end would count as a
            // change even with equal contents.
            settings.Sort((a, b) => a.positionId.CompareTo(b.positionId));
        }
        setting.parts = GetMachineParts(owned);
    }

    public static MachineParts? GetMachineParts(Item? owned)
    {
        // An item without an instance id passes only if it is one of the two dummy parts; other
        // items need both ids to be positive.
        if (owned is not { itemId: > 0 } || owned.instanceItemId < 1 && !CheckDummyParts(owned.itemId))
            return null;
        // The lists are copied, so adding to or removing from the result leaves the owned item's
        // lists alone. After the check above, dummyFlag is 1 only for a dummy part.
        return new MachineParts
        {
            instanceId = owned.instanceItemId,
            partsId = owned.itemId,
            rarity = owned.rarity,
            dummyFlag = owned.instanceItemId < 1 ? 1 : 0,
            dressUpList = [.. owned.dressUpList],
            bodySkillList = [.. owned.bodySkillList],
            awakeningSkillList = [.. owned.awakeningSkillList],
        };
    }

    public static MachineParts? GetMachineParts(MachinePartsSetting? parts_setting)
    {
        // Same rule as for an owned item: an empty position gives null, and so does a part without
        // an instance unless it is a dummy.
        if (parts_setting?.parts is not { partsId: > 0 } parts || parts.instanceId < 1 && !CheckDummyParts(parts.partsId))
            return null;
        return new MachineParts
        {
            instanceId = parts.instanceId,
            partsId = parts.partsId,
            rarity = parts.rarity,
            dummyFlag = parts.instanceId < 1 ? 1 : 0,
            dressUpList = [.. parts.dressUpList],
        };
    }

    public static bool CheckDummyParts(int item_id) => item_id is ItemIdBodyOptionWingRemove or ItemIdBodyOptionCowlRemove;

    /// <summary>
    /// An empty position is not a dummy: it gives false, whereas a wing that was taken off gives
    /// true.
    /// </summary>
    public static bool CheckDummyParts(MachinePartsSetting? parts_setting) =>
        parts_setting?.parts is { } parts && CheckDummyParts(parts.partsId);

    public static MachinePartsSetting? CreateDummyPartsSetting(int position_id)
    {
        // The plain position and its visual twin share one dummy id: both wing positions give
        // 10690000 and both cowl positions 10590000. Other positions have no dummy, and the method
        // returns null for them.
        int parts_id = position_id switch
        {
            PositionId.BODY_OPTION_WING or PositionId.VISUAL_BODY_OPTION_WING => ItemIdBodyOptionWingRemove,
            PositionId.BODY_OPTION_COWL or PositionId.VISUAL_BODY_OPTION_COWL => ItemIdBodyOptionCowlRemove,
            _ => 0,
        };
        return parts_id == 0
            ? null
            : new MachinePartsSetting
            {
                positionId = position_id,
                parts = new MachineParts { partsId = parts_id, dummyFlag = 1 },
            };
    }

    /// <summary>Was anything changed? The order counts.</summary>
    public static bool CheckChangeQiv(List<MachinePartsSetting>? new_list, List<MachinePartsSetting>? old_list) =>
        new_list is not null && old_list is not null && !new_list.Select(Place).SequenceEqual(old_list.Select(Place));

    /// <summary>
    /// What CheckChangeQiv compares: position and instance, nothing else. Other changes to a part,
    /// such as its dress-up, go unnoticed, and an entry without a part counts the same as one with
    /// instance 0.
    /// </summary>
    private static (int, long) Place(MachinePartsSetting setting) => (setting.positionId, setting.parts?.instanceId ?? 0);

    public static bool IsVisualPartsPosition(int position_id) => RaceUtility.IsVisualBodyPartsPosition(position_id);

    /// <summary>Can the position take a part on this machine?</summary>
    public static bool CheckActivePosition(int position_id, List<int>? attachable_roller_positions, int accessory_slot_count) =>
        position_id switch
        {
            >= PositionId.FRONT_ROLLER_TOP and <= PositionId.HIGHMOUNT_ROLLER => attachable_roller_positions?.Contains(position_id) ?? true,
            PositionId.ACCESSORY_5 => accessory_slot_count is < 0 or > AccessoryMax,
            _ => true,
        };
}
