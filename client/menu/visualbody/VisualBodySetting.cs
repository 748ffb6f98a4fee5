/*
 * Keeps a deep copy of the stored machine beside the look being chosen, and builds part lists from
 * the two. UpdateInitialMachineSetting sets both, so later choices are measured against that copy.
 * The applied and the containing list each start as a clone of it and take the chosen parts at the
 * real or the visual positions, as PlacesInUse allows. VisualBodyManager shows the applied form
 * during an edit and, after a save, passes the containing list back as the new stored state.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

/// <summary>
/// A machine's second body, which only looks. The server keeps its parts in positions of their own (the containing list); to be seen they
/// take the real ones (the applied list).
/// </summary>
public sealed class VisualBodySetting
{
    /// <summary>The machine as the server has it.</summary>
    public List<MachinePartsSetting> initMachineSetting { get; private set; } = [];

    /// <summary>What is shown, or being chosen.</summary>
    public VisualBodySettingInfo currentVisualSettingInfo { get; private set; } = new();
    /// <summary>
    /// Compares instanceId place by place: swapping instance 7 for 9 is a change, new dress on the
    /// same instance is not.
    /// </summary>
    public bool settingChangedFromInitial =>
        CreateVisualBodySettingInfoFromMachineSettingVisual(initMachineSetting).IsDifferent(currentVisualSettingInfo);

    public VisualBodySetting(List<MachinePartsSetting>? parts_setting_list) => UpdateInitialMachineSetting(parts_setting_list ?? []);

    /// <summary>
    /// Also resets the choice to the look found in the list. Passing the object's own
    /// initMachineSetting therefore drops the current choice, as the manager does when a chosen
    /// part has gone.
    /// </summary>
    public void UpdateInitialMachineSetting(List<MachinePartsSetting> parts_setting_list)
    {
        initMachineSetting = DeepClone(parts_setting_list);
        currentVisualSettingInfo = CreateVisualBodySettingInfoFromMachineSettingVisual(initMachineSetting);
    }

    /// <summary>
    /// Copies the six references but not the records, so a part dressed through the passed info
    /// changes here too. Null empties the choice.
    /// </summary>
    public void UpdateCurrentVisualSettingInfo(VisualBodySettingInfo? info) => currentVisualSettingInfo = new(info);

    /// <summary>Reads the choice back from a machine that wears it. A wing or cowl that is a part of its own belongs to the real
    /// machine.</summary>
    public void UpdateCurrentVisualSettingInfoFromMachineSetting(List<MachinePartsSetting> shown)
    {
        List<MachinePartsSetting> list = DeepClone(shown);
        currentVisualSettingInfo = new()
        {
            vchassis = PartsAt(list, CHASSIS),
            vbody = PartsAt(list, BODY),
            vdriver = PartsAt(list, BODY_OPTION_DRIVER),
            vled = PartsAt(list, BODY_OPTION_LED),
            vwing = IsFreeForLooks(list, BODY_OPTION_WING) ? PartsAt(list, BODY_OPTION_WING) : null,
            vcowl = IsFreeForLooks(list, BODY_OPTION_COWL) ? PartsAt(list, BODY_OPTION_COWL) : null,
        };
    }

    private static VisualBodySettingInfo CreateVisualBodySettingInfoFromMachineSettingVisual(List<MachinePartsSetting> stored)
    {
        // All four entries must be present, real and visual. If VISUAL_BODY is missing, stored
        // visual options are ignored too and the look is empty.
        if (!IsContainVisualSetting(stored))
            return new();
        List<MachinePartsSetting> list = DeepClone(stored);
        return new()
        {
            vchassis = PartsAt(list, VISUAL_CHASSIS),
            vbody = PartsAt(list, VISUAL_BODY),
            vdriver = PartsAt(list, VISUAL_BODY_OPTION_DRIVER),
            vled = PartsAt(list, VISUAL_BODY_OPTION_LED),
            vwing = IsFreeForLooks(list, BODY_OPTION_WING) ? PartsAt(list, VISUAL_BODY_OPTION_WING) : null,
            vcowl = IsFreeForLooks(list, BODY_OPTION_COWL) ? PartsAt(list, VISUAL_BODY_OPTION_COWL) : null,
        };
    }

    // Lists to draw and to keep

    public List<MachinePartsSetting> CreateMachinePartsSettingListAppliedVisualInfo()
    {
        List<MachinePartsSetting> list = DeepClone(initMachineSetting);
        // A place in use without a part removes the real entry: with vdriver null the machine is
        // shown without its own driver. When no look exists the loop is empty and the real parts
        // stay.
        foreach ((_, int real, MachineParts? parts) in PlacesInUse)
            UpdateMachineSettingParts(list, real, parts);
        RemoveVisualSetting(list);
        return list;
    }

    public List<MachinePartsSetting> CreateMachinePartsSettingListContainingVisualInfo()
    {
        List<MachinePartsSetting> list = DeepClone(initMachineSetting);
        // In the server's order: machines are compared entry by entry.
        foreach ((int visual, _, MachineParts? parts) in PlacesInUse.OrderBy(static place => place.visual))
            UpdateMachineSettingParts(list, visual, parts);
        // Without the pair the loop above wrote nothing, so a look stored earlier is still in the
        // clone and has to be taken out here.
        if (!currentVisualSettingInfo.existsVisualSetting)
            RemoveVisualSetting(list);
        return list;
    }

    /// <summary>
    /// Asks the stored machine, not the list under construction, so parts written during a loop
    /// cannot change the answer. A real wing drops the wing place, and the loops leave its entries
    /// alone.
    /// </summary>
    private IEnumerable<(int visual, int real, MachineParts? parts)> PlacesInUse =>
        currentVisualSettingInfo.existsVisualSetting
            ? currentVisualSettingInfo.Places.Where(place => IsFreeForLooks(initMachineSetting, place.real))
            : [];

    public MachineSetting CreateInitialMachineSetting(MachineSetting machine_setting) =>
        With(machine_setting, DeepClone(initMachineSetting));

    public MachineSetting CreateMachineSettingAppliedVisualInfo(MachineSetting machine_setting) =>
        With(machine_setting, CreateMachinePartsSettingListAppliedVisualInfo());

    public MachineSetting CreateMachineSettingContainingVisualInfo(MachineSetting machine_setting) =>
        With(machine_setting, CreateMachinePartsSettingListContainingVisualInfo());

    /// <summary>While the first part is picked, the machine's own chassis and body stand in for the pair.</summary>
    public static MachineSetting CreateMachineSettingAppliedVisualInfoForPartsSelect(
        VisualBodySetting visual,
        MachineSetting machine_setting
    )
    {
        List<MachinePartsSetting> stored = visual.initMachineSetting;
        if (!visual.currentVisualSettingInfo.existsVisualSetting)
            visual = new(stored)
            {
                currentVisualSettingInfo = new()
                {
                    vchassis = PartsAt(stored, CHASSIS).DeepClone(),
                    vbody = PartsAt(stored, BODY).DeepClone(),
                },
            };
        return visual.CreateMachineSettingAppliedVisualInfo(machine_setting);
    }

    public void GetCurrentVisualSettingForSave(out List<MachinePartsSetting> parts, out List<int> purge)
    {
        // The assignments inside the call create the lists and pass on the same instances, which
        // are then sorted. A choice of only chassis and body gives two parts and four positions to
        // purge.
        currentVisualSettingInfo.AddEquipListAndPurgeList(parts = [], purge = []);
        parts.Sort(static (a, b) => a.positionId.CompareTo(b.positionId));
        purge.Sort();
    }

    /// <summary>A body that also lends its look is dressed in both places.</summary>
    public static void UpdateVisualBodyMachinePartsSettingForDressUp(MachinePartsSetting? body, MachinePartsSetting? vbody)
    {
        // Matches by instanceId and copies from body to vbody only. If either has no part, nothing
        // happens. The clone keeps the two entries from sharing one record.
        if (body?.parts is { } real && vbody?.parts?.instanceId == real.instanceId)
            vbody.parts = real.DeepClone();
    }

    // Positions

    private static bool IsContainVisualSetting(List<MachinePartsSetting> list) =>
        Array.TrueForAll([CHASSIS, BODY, VISUAL_CHASSIS, VISUAL_BODY], (int position) =>
            GetPositionMachineSetting(list, position) is not null
        );

    /// <summary>A real wing or cowl stays in sight whatever the second body has there.</summary>
    private static bool IsFreeForLooks(List<MachinePartsSetting> list, int real_position) =>
        real_position switch
        {
            BODY_OPTION_WING => PartsAt(list, real_position)?.partsId is null or MenuUtility.ItemIdBodyOptionWingRemove,
            BODY_OPTION_COWL => PartsAt(list, real_position)?.partsId is null or MenuUtility.ItemIdBodyOptionCowlRemove,
            _ => true,
        };

    private static MachinePartsSetting? GetPositionMachineSetting(List<MachinePartsSetting> list, int position_id) =>
        list.Find(setting => setting.positionId == position_id);

    private static MachineParts? PartsAt(List<MachinePartsSetting> list, int position_id) =>
        GetPositionMachineSetting(list, position_id)?.parts;

    private static List<MachinePartsSetting> DeepClone(List<MachinePartsSetting> list) =>
        [.. list.Select(static setting => setting.DeepClone()!)];

    private static void RemoveVisualSetting(List<MachinePartsSetting> list) =>
        list.RemoveAll(static setting => MenuUtility.IsVisualPartsPosition(setting.positionId));

    private static void UpdateMachineSettingParts(List<MachinePartsSetting> list, int position_id, MachineParts? parts)
    {
        // An existing entry is changed in place and keeps its rank in the list; a new one goes to
        // the end. With neither part nor entry, Remove finds nothing.
        MachinePartsSetting? known = GetPositionMachineSetting(list, position_id);
        if (parts is null)
            list.Remove(known!);
        else if (known is null)
            list.Add(new MachinePartsSetting { positionId = position_id, parts = parts });
        else
            known.parts = parts;
    }

    /// <summary>
    /// Takes the list over without copying, so callers must hand in a fresh one. The passed setting
    /// itself is cloned and stays unchanged.
    /// </summary>
    private static MachineSetting With(MachineSetting machine_setting, List<MachinePartsSetting> list)
    {
        MachineSetting copy = machine_setting.DeepClone()!;
        copy.machinePartsSettingList = list;
        return copy;
    }
}
