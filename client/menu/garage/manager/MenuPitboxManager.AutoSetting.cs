/*
 * Chooses parts automatically from the player's stock. SetupAutoPartsList groups and sorts the
 * parts; the other methods take the first candidate of a list that fits, so the order of a list
 * decides what is chosen. SetAutoPart fills one place, or a parent with its child.
 * SetAutoParentPart looks for a parent for a part that must stay, then fills the sibling places
 * through setAutoSibingPart. They change the machine in MachineSettingBuilder directly, so
 * attempts are framed by Backup and Restore.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuUtility;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

// Choosing parts for the player: the best that fits where nothing else has to go. All works on the machine on the table.
public sealed partial class MenuPitboxManager
{
    /// <summary>What parts of a category shall be good at.</summary>
    public sealed class AutoSettingSortInfo
    {
        public PositionCategoryIndex PositionCategoryIndex { get; set; }
        public int SelectUnitsId { get; set; }
    }

    /// <summary>Worked out once a part, not at every comparison.</summary>
    public readonly record struct PartsSortInfo(Item? item, float basic_params, int customize_level);

    /// <summary>One choice counts for both axles, and for the whole chassis.</summary>
    public static PositionCategoryIndex ChosenCategoryOf(PositionCategoryIndex category) =>
        category switch
        {
            PositionCategoryIndex.ChassisN or PositionCategoryIndex.ChassisT => PositionCategoryIndex.Chassis,
            PositionCategoryIndex.WheelR => PositionCategoryIndex.WheelF,
            PositionCategoryIndex.TireR => PositionCategoryIndex.TireF,
            _ => category,
        };

    /// <summary>The player's parts by category, best first.</summary>
    public void SetupAutoPartsList(List<AutoSettingSortInfo>? sort_info_list, out Dictionary<PositionCategoryIndex, List<Item>> parts_dic)
    {
        parts_dic = [];
        foreach (Item item in UserDataHolder.ItemListParts)
        {
            // Parts without a master row, or not marked for automatic use, are left out.
            if (MasterDataHolder.ItemPartsParam?.GetItemData(item.itemId) is not { isUseAutoSetting: true })
                continue;
            var category = (PositionCategoryIndex)ConvertPostionIdToPositionCategoryIndex(ConvertPartsIDtoPositionID(item.itemId));
            if (!parts_dic.TryGetValue(category, out List<Item>? list))
                parts_dic[category] = list = [];
            list.Add(item);
        }
        foreach ((PositionCategoryIndex category, List<Item> list) in parts_dic)
        {
            // A TireR list is ranked by the choice made for TireF, because choices are looked up
            // under the front category.
            PositionCategoryIndex chosen = ChosenCategoryOf(category);
            ItemRaceParamUnitsMaster? units = sort_info_list?.Find(info => info.PositionCategoryIndex == chosen) is { } wanted
                ? MasterDataHolder.ItemRaceParamUnits?.GetItemRaceParamUnits(wanted.SelectUnitsId)
                : null;
            // Keyed by instance, so two copies of one item keep their own upgrade levels.
            // ToDictionary throws on a repeated key, so instance ids within a list must be unique.
            var cache = list.ToDictionary(static item => item.instanceItemId, CreatePartsSortInfo);
            list.Sort((a, b) => SortAutoSetting(a, b, cache, units));
        }
    }

    public PartsSortInfo CreatePartsSortInfo(Item? item)
    {
        if (item is null || UserDataHolder.ItemListParts.GetItemDataByInstanceID(item.instanceItemId) is not { } owned)
            return new(item, 0, 0);
        // Adds up the corrected basic values with customising and dress-up left out; without a
        // race row the sum is 0.
        float basics = MasterDataHolder.ItemRaceParam?.GetItemRaceParam(item.itemId) is { } row
            ? StatusUtility
                .GetCorrectionBasicParams(row, customize_slot_list: null, machine_dressup_list: null)
                .Sum(static info => info.ShapeCorrectionNum)
            : 0;
        return new(item, basics, GetUpgradeLevel(owned.customizeList));
    }

    public int SortAutoSetting(
        Item item_a,
        Item item_b,
        Dictionary<long, PartsSortInfo>? sort_info_dic,
        ItemRaceParamUnitsMaster? item_race_param_units
    ) =>
        sort_info_dic is not null
        && sort_info_dic.TryGetValue(item_a.instanceItemId, out PartsSortInfo a)
        && sort_info_dic.TryGetValue(item_b.instanceItemId, out PartsSortInfo b)
            ? sortAutoSetting(a, b, item_race_param_units)
            : 0;

    /// <summary>
    /// Each key counts only when those before it tie: status, rarity, basic values, upgrade level,
    /// item id. Comparing b with a puts the higher value first: rarity 3 for a and 5 for b gives a
    /// positive result, so b leads. The item id at the end keeps different items in a fixed order.
    /// </summary>
    internal static int sortAutoSetting(PartsSortInfo a, PartsSortInfo b, ItemRaceParamUnitsMaster? units)
    {
        int order = MenuSortSetting.SortStatus(a.item, b.item, units);
        if (order == 0)
            order = (b.item?.rarity ?? 0).CompareTo(a.item?.rarity ?? 0);
        if (order == 0)
            order = b.basic_params.CompareTo(a.basic_params);
        if (order == 0)
            order = b.customize_level.CompareTo(a.customize_level);
        return order != 0 ? order : (b.item?.itemId ?? 0).CompareTo(a.item?.itemId ?? 0);
    }

    /// <summary>The first part from an index on that takes the place and pushes out nothing elsewhere; -1 for none.</summary>
    private int searchAutoPart(
        List<Item>? parts_list,
        int position_id,
        int search_start_index,
        int laser_parts_count_limit,
        out MachineParts? machine_parts
    )
    {
        machine_parts = null;
        if (
            parts_list is null
            || MachineSettingBuilder is not { } builder
            || builder.GetSettingsResult()?.machinePartsSettingList is not { } current
        )
            return -1;
        for (int i = search_start_index; i < parts_list.Count; i++)
        {
            if (GetMachineParts(parts_list[i]) is not { } part)
                continue;
            // One owned part can't fill a real and a visual place at once, so instances that the
            // real machine uses are skipped.
            if (
                IsVisualPartsPosition(position_id)
                && current.Exists(setting => !IsVisualPartsPosition(setting.positionId) && setting.parts?.instanceId == part.instanceId)
            )
                continue;
            if (!builder.TestSetParts(position_id, part, out List<MachinePartsSetting>? removed, identity_parts_is: false))
                continue;
            // A negative limit turns the check off; with 0 a part passes only when the count comes
            // to 0.
            if (
                laser_parts_count_limit >= 0
                && RaceUtility.CalcLaserPartsCount(current, position_id, part, removed) > laser_parts_count_limit
            )
                continue;
            // A removal at the place itself is a plain swap. A chassis is exempt and may push out
            // parts elsewhere.
            if (position_id != CHASSIS && removed?.Exists(setting => setting.positionId != position_id) == true)
                continue;
            machine_parts = part;
            return i;
        }
        return -1;
    }

    /// <summary>
    /// Searches and, only with a hit, puts the part on. A result of 0 or more proves that the
    /// builder isn't null, hence the ! below.
    /// </summary>
    private bool setAutoPart(
        List<Item>? parts_list,
        int position_id,
        int search_start_index,
        int laser_parts_count_limit,
        out List<MachinePartsSetting>? remove_parts_list
    )
    {
        remove_parts_list = null;
        return searchAutoPart(parts_list, position_id, search_start_index, laser_parts_count_limit, out MachineParts? part) >= 0
            && MachineSettingBuilder!.SetParts(position_id, part, out remove_parts_list);
    }

    private MachineSetting? Backup() => MachineSettingBuilder?.GetSettingsResult().DeepClone();

    /// <summary>
    /// Copies the snapshot again, so that one backup can be put back after any number of failed
    /// tries.
    /// </summary>
    private void Restore(MachineSetting? backup) => MachineSettingBuilder?.Setup(backup.DeepClone(), is_setting_only: true);

    /// <summary>Fills a place, and one that hangs on it: a wheel with its tyre. Without a child that fits, the first parent
    /// stays.</summary>
    public bool SetAutoPart(
        List<Item>? item_list_parent,
        int position_id_parent,
        List<Item>? item_list_child,
        int position_id_child,
        int laser_parts_count_limit,
        out List<MachinePartsSetting>? remove_parts_list
    )
    {
        remove_parts_list = null;
        if (item_list_parent is null || Backup() is not { } backup)
            return false;
        // The start of the search that first succeeded, not the index of the part. If parts 0 and
        // 1 don't fit and 2 does, it is 0, and the same search from 0 on the restored machine
        // finds part 2 again.
        int first_fit = -1;
        for (int start = 0; start < item_list_parent.Count; start++)
        {
            if (!setAutoPart(item_list_parent, position_id_parent, start, laser_parts_count_limit, out remove_parts_list))
            {
                Restore(backup);
                continue;
            }
            if (position_id_child == INVALID)
                return true;
            if (first_fit < 0)
                first_fit = start;
            // A child place without candidates: the parent stays, yet the result is false.
            if (item_list_child is null)
                break;
            // Taken with the parent on, so a failed child try undoes the child only.
            MachineSetting? with_parent = Backup();
            for (int child = 0; child < item_list_child.Count; child++)
            {
                if (setAutoPart(item_list_child, position_id_child, child, laser_parts_count_limit, out List<MachinePartsSetting>? removed))
                {
                    // Both steps may have removed parts. Entries for the child's place go, because
                    // that place is filled again.
                    remove_parts_list =
                    [
                        .. (remove_parts_list ?? []).Concat(removed ?? []).Where(setting => setting.positionId != position_id_child),
                    ];
                    return true;
                }
                Restore(with_parent);
            }
        }
        // No pair worked. The machine goes back to the start and then gets its first fitting
        // parent alone, if there was one; false tells the caller that the child place wasn't
        // filled.
        Restore(backup);
        if (first_fit >= 0)
            setAutoPart(item_list_parent, position_id_parent, first_fit, laser_parts_count_limit, out remove_parts_list);
        return false;
    }

    /// <summary>Finds a part that takes the one to be kept, such as a chassis for a body, and leaves most other places filled.</summary>
    public bool SetAutoParentPart(
        long instance_id_target_parts,
        int position_id_target,
        List<Item>? item_list_parent,
        int position_id_parent,
        int laser_parts_count_limit,
        out List<MachinePartsSetting>? remove_parts_list,
        List<int>? position_id_list_sibling,
        List<List<Item>?>? item_list_sibling_list
    )
    {
        remove_parts_list = null;
        if (
            item_list_parent is null
            || GetMachineParts(UserDataHolder.ItemListParts.GetItemDataByInstanceID(instance_id_target_parts)) is not { } target
            || Backup() is not { } backup
        )
            return false;
        (int count, MachineSetting? setting, List<MachinePartsSetting>? removed) best = (-1, null, null);
        int siblings = position_id_list_sibling?.Count ?? 0,
            tried_kinds = 0;
        for (int i = 0; i < item_list_parent.Count; i++)
        {
            // The parent goes on first, so that CheckEquipParts judges the kept part against it.
            // If that fails, the parent comes off again.
            if (
                !setAutoPart(item_list_parent, position_id_parent, i, laser_parts_count_limit, out _)
                || !CheckEquipParts(position_id_target, instance_id_target_parts, laser_parts_count_limit)
            )
            {
                Restore(backup);
                continue;
            }
            MachineSettingBuilder!.SetParts(position_id_target, target, out List<MachinePartsSetting>? target_removed);
            remove_parts_list = [.. target_removed ?? []];
            if (siblings == 0)
                return true;
            if (
                !setAutoSibingPart(
                    position_id_list_sibling,
                    item_list_sibling_list,
                    laser_parts_count_limit,
                    out int filled,
                    out List<MachinePartsSetting>? sibling_removed
                )
            )
            {
                // A body or chassis place that can't be filled rules this parent out; other empty
                // places only lower filled.
                Restore(backup);
                continue;
            }
            remove_parts_list.AddRange(sibling_removed ?? []);
            // best.count starts at -1, so a parent with no sibling filled still counts. Only a
            // strictly higher number replaces it, so the earlier candidate wins a tie.
            if (filled > best.count)
                best = (filled, Backup(), remove_parts_list);
            // A parent other than a chassis is accepted at the first success. A chassis is
            // compared with further ones until the count reaches the number of siblings.
            if (position_id_parent != CHASSIS || best.count >= siblings)
                return true;
            if (MachineSettingBuilder.GetPartsSetting(CHASSIS)?.parts is not { } chassis)
                return true;
            // Collects the kinds tried as bits: after K1 and K4 the K2 bit is still missing and
            // the search goes on.
            tried_kinds |= StatusUtility.GetProprietyType(chassis.partsId) & ALL_CHASSIS_KINDS;
            if (tried_kinds == ALL_CHASSIS_KINDS)
                return true; // others won't do better
            Restore(backup);
        }
        if (best.setting is null)
            return false;
        // If the list runs out after candidates that filled 2, 3 and 3 of 4 places, the second
        // one's machine is put back.
        Restore(best.setting);
        remove_parts_list = [.. best.removed!];
        return true;
    }

    private const int ALL_CHASSIS_KINDS =
        Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K1
        | Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K2
        | Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K4;

    /// <summary>
    /// Goes through the sibling places in order, with place i taking its candidates from list i.
    /// equiped_count also takes in places that were filled before, and the parts pushed out are
    /// gathered over all steps.
    /// </summary>
    private bool setAutoSibingPart(
        List<int>? position_id_list_sibling,
        List<List<Item>?>? item_list_sibling_list,
        int laser_parts_count_limit,
        out int equiped_count,
        out List<MachinePartsSetting>? remove_parts_list
    )
    {
        equiped_count = 0;
        remove_parts_list = null;
        if (Backup() is not { } backup)
            return false;
        if (position_id_list_sibling is null)
            return true;
        remove_parts_list = [];
        for (int i = 0; i < position_id_list_sibling.Count; i++)
        {
            int position = position_id_list_sibling[i];
            if (position == INVALID || item_list_sibling_list?.ElementAtOrDefault(i) is not { } candidates)
                continue;
            // A nose or tail unit is still put on but adds nothing, so it can't tip the choice
            // between two chassis. Body, front wheel and nose filled make 2.
            int worth = position is NOSE_UNIT or TAIL_UNIT ? 0 : 1;
            if (MachineSettingBuilder!.GetPartsSetting(position)?.parts is not null)
            {
                equiped_count += worth;
                continue;
            }
            if (
                SetAutoPart(
                    candidates,
                    position,
                    item_list_child: null,
                    INVALID,
                    laser_parts_count_limit,
                    out List<MachinePartsSetting>? removed
                )
            )
                equiped_count += worth;
            else if (position is CHASSIS or BODY)
            {
                // Undoes the siblings set so far as well, since the backup was taken before the
                // first.
                Restore(backup);
                return false;
            }
            if (removed is null)
                continue;
            remove_parts_list.AddRange(removed);
            // An earlier step may have pushed a part out of the place handled now, so old entries
            // for it must go.
            remove_parts_list.RemoveAll(setting => setting.positionId == position);
        }
        return true;
    }
}
