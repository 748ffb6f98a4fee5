/*
 * Works out how an edited machine differs from the stored one. CreateChangeSettingList turns the
 * difference into parts to put on and places to empty; CompareUserDataMachinePartsSetting names
 * only the places, and GetDressupListDiffarence compares the colours on the body.
 * GetDressupPartsList and RemoveUnnecessaryVisualBodyParts work on part lists and presets instead.
 * Places are matched by positionId and owned parts by instance id, so two copies of the same item
 * are different parts here.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

// What has changed on a machine. The server is told of parts that came and places that became empty.
public sealed partial class MenuPitboxManager
{
    private const int COLOR = 10,
        STICKER = 20,
        LIGHTENING = 30;
    private static readonly int[] s_dress_up_types = [COLOR, STICKER, LIGHTENING, LIGHTENING + 1, LIGHTENING + 2, LIGHTENING + 3];
    private static readonly int[] s_body_options = [BODY_OPTION_COWL, BODY_OPTION_WING, VISUAL_BODY_OPTION_COWL, VISUAL_BODY_OPTION_WING];

    private static MachinePartsSetting? At(List<MachinePartsSetting> list, int position) =>
        list.Find(setting => setting.positionId == position);

    /// <summary>
    /// Place and instance must both match. Two entries without a part count as the same, since null
    /// equals null.
    /// </summary>
    private static bool HasSame(List<MachinePartsSetting> list, MachinePartsSetting wanted) =>
        list.Exists(setting => setting.positionId == wanted.positionId && setting.parts?.instanceId == wanted.parts?.instanceId);

    private static List<MachinePartsSetting> RealParts(List<MachinePartsSetting> list) =>
        [
            .. list.Where(static setting => !MenuUtility.IsVisualPartsPosition(setting.positionId))
                .Select(static setting => setting.DeepClone()!),
        ];

    public void CreateChangeSettingList(
        int machine_slot,
        List<MachinePartsSetting> setting_parts_list_new,
        out List<MachinePartsSetting>? equip_setting_list,
        out List<int>? purge_position_list
    )
    {
        equip_setting_list = null;
        purge_position_list = null;
        // Without a stored machine there is nothing to compare with, and both lists stay null
        // rather than empty.
        if (MenuUtility.CreateMachineSetting(machine_slot)?.machinePartsSettingList is not { } stored)
            return;
        List<MachinePartsSetting> now = RealParts(setting_parts_list_new),
            old = RealParts(stored),
            equip = [];
        List<int> purge = [];
        foreach (MachinePartsSetting was in old.Where(static setting => setting.parts is not null))
        {
            // Dummy parts are matched by place, other parts by instance, wherever that instance
            // stands now.
            MachinePartsSetting? same = MenuUtility.CheckDummyParts(was)
                ? At(now, was.positionId)
                : now.Find(setting => setting.parts?.instanceId == was.parts!.instanceId);
            if (same?.positionId == was.positionId)
                continue;
            if (same is null && At(now, was.positionId) is not null)
                continue; // another part stands there now
            // it would come off with its wheel
            if (TyreOn(was.positionId) is > 0 and var tyre && At(now, tyre) is { } kept)
                equip.Add(kept);
            // Reached when the part is gone and its place has no entry, or when it moved. A part
            // moved from place A to B purges A here, and the loop below equips it at B.
            purge.Add(was.positionId);
        }
        // The Contains check keeps a tyre added above from being listed twice.
        foreach (MachinePartsSetting setting in now)
            if (setting.parts is not null && !HasSame(old, setting) && !equip.Contains(setting))
                equip.Add(setting);
        // a new body comes with its own wing and cowl
        if (At(equip, BODY) is not null)
            equip.AddRange(now.Where(setting => MenuUtility.CheckDummyParts(setting) && !equip.Contains(setting)));
        // Gets the unfiltered list, because RealParts left the visual places out of now, and works
        // on the same two lists.
        new VisualBodySetting(setting_parts_list_new).currentVisualSettingInfo.AddEquipListAndPurgeList(equip, purge);
        equip_setting_list = equip;
        purge_position_list = purge;

        static int TyreOn(int position) =>
            position switch
            {
                FRONT_WHEEL => FRONT_TIRE,
                REAR_WHEEL => REAR_TIRE,
                _ => 0,
            };
    }

    /// <summary>The places that differ from the stored machine.</summary>
    public List<int>? CompareUserDataMachinePartsSetting(int slot_index, List<MachinePartsSetting>? parts_setting_list)
    {
        if (parts_setting_list is null || MenuUtility.CreateMachineSetting(slot_index)?.machinePartsSettingList is not { } stored)
            return null;
        // A part replaced at place 3 differs on both sides and would give 3 twice, hence Distinct.
        // Visual places count here as well. A null result means there was nothing to compare, an
        // empty list that nothing differs.
        return
        [
            .. stored
                .Where(setting => !HasSame(parts_setting_list, setting))
                .Concat(parts_setting_list.Where(setting => !HasSame(stored, setting)))
                .Select(static setting => setting.positionId)
                .Distinct(),
        ];
    }

    public static List<MachineDressUp>? GetMachineDressUpList(MachineSetting? machine_setting) =>
        machine_setting?.machinePartsSettingList?.Find(static setting => setting.positionId == BODY)?.parts?.dressUpList;

    public static MachineDressUp? GetMachineDressUp(MachineSetting? machine_setting, int dressup_type) =>
        GetMachineDressUpList(machine_setting)?.Find(one => one.type == dressup_type);

    /// <summary>Colours that the stored machine doesn't have like this.</summary>
    public static List<MachineDressUp>? GetDressupListDiffarence(MachineSetting? machine_setting_target)
    {
        if (machine_setting_target is null)
            return null;
        MachineSetting? stored = MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex);
        // Only types that the target has are looked at, so one that the stored machine alone has
        // isn't reported.
        return
        [
            .. s_dress_up_types
                .Select(type => GetMachineDressUp(machine_setting_target, type))
                .OfType<MachineDressUp>()
                .Where(wanted =>
                {
                    // A type the stored machine lacks counts as colour 0, but as -1 from
                    // LIGHTENING on. A target with colour id 0 is thus no change for COLOR and a
                    // change for LIGHTENING.
                    int before =
                        GetMachineDressUp(stored, (int)wanted.type) is { } had ? MenuUtility.GetDressUpColorId((int)had.value)
                        : wanted.type >= LIGHTENING ? -1
                        : 0;
                    return MenuUtility.GetDressUpColorId((int)wanted.value) != before;
                }),
        ];
    }

    /// <summary>The plain wing and cowl that a body gets back after its parts were chosen anew.</summary>
    public void GetDressupPartsList(
        List<MachinePartsSetting>? parts_setting_list_new,
        List<MachinePartsSetting>? parts_setting_list_old,
        out List<MachinePartsSetting> setting_parts_list_dressup
    )
    {
        setting_parts_list_dressup = [];
        if (parts_setting_list_new is not { } now || parts_setting_list_old is not { } old)
            return;
        // The old wing and cowl belong to one body instance; with another body, or none, the list
        // stays empty.
        if (At(now, BODY)?.parts is not { } body || At(old, BODY)?.parts?.instanceId != body.instanceId)
            return;
        // A place comes back only when the new list has no entry for it and the old one held a
        // dummy there.
        setting_parts_list_dressup.AddRange(
            s_body_options
                .Where(position => At(now, position) is null)
                .Select(position => At(old, position))
                .OfType<MachinePartsSetting>()
                .Where(MenuUtility.CheckDummyParts)
        );
    }

    /// <summary>A second body whose parts were sold leaves kept builds as a whole.</summary>
    public void RemoveUnnecessaryVisualBodyParts(List<PartsPresetList>? presetList)
    {
        // Edits the presets in place and takes out visual places only. One lack is enough: the
        // visual body or chassis has no entry in the preset, or its instance isn't found among the
        // player's parts.
        foreach (
            PartsPreset preset in (presetList ?? [])
                .SelectMany(static list => list?.presetList ?? [])
                .Where(static preset => preset?.presetDataList is not null)
        )
            if (!IsOwned(preset, VISUAL_BODY) || !IsOwned(preset, VISUAL_CHASSIS))
                preset.presetDataList.RemoveAll(static data => MenuUtility.IsVisualPartsPosition(data.positionId));

        static bool IsOwned(PartsPreset preset, int position) =>
            preset.presetDataList.Find(data => data.positionId == position) is { } data
            && UserDataHolder.ItemListParts.GetItemDataByInstanceID(data.instanceItemId) is not null;
    }
}
