using Tavrin.Client.Core;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

/// <summary>A machine's second body, which only looks. Its parts wait in places of their own; to be seen they take the real ones.</summary>
public sealed class VisualBodySetting(List<MachinePartsSetting>? parts_setting_list)
{
    private readonly List<MachinePartsSetting> m_parts_setting_list = parts_setting_list.DeepClone() ?? [];

    public VisualBodySettingInfo currentVisualSettingInfo => new(m_parts_setting_list);

    /// <summary>A copy that wears the second body, for showing.</summary>
    public MachineSetting CreateMachineSettingAppliedVisualInfo(MachineSetting machine_setting)
    {
        MachineSetting applied = machine_setting.DeepClone()!;
        if (currentVisualSettingInfo is not { existsVisualSetting: true } info) return applied;
        foreach ((int visual, int real, MachineParts? parts) in info.Places)
        {
            if (parts is null) continue;
            applied.machinePartsSettingList.RemoveAll(setting => setting.positionId == real);
            applied.machinePartsSettingList.Add(new MachinePartsSetting { positionId = real, parts = parts.DeepClone() });
        }
        return applied;
    }

    /// <summary>A copy that carries the second body along, for keeping.</summary>
    public MachineSetting CreateMachineSettingContainingVisualInfo(MachineSetting machine_setting)
    {
        MachineSetting containing = machine_setting.DeepClone()!;
        containing.machinePartsSettingList = [.. containing.machinePartsSettingList.Where(static setting => !MenuUtility.IsVisualPartsPosition(setting.positionId)), .. VisualParts()];
        return containing;
    }

    public List<MachinePartsSetting> CreateMachinePartsSettingListContainingVisualInfo() =>
        [.. m_parts_setting_list.Where(static setting => !MenuUtility.IsVisualPartsPosition(setting.positionId)).Select(static setting => setting.DeepClone()!), .. VisualParts()];

    private IEnumerable<MachinePartsSetting> VisualParts() =>
        currentVisualSettingInfo.Places.Where(static place => place.parts is not null).Select(static place => new MachinePartsSetting { positionId = place.visual, parts = place.parts.DeepClone() });
}

/// <summary>What the second body consists of; nothing while the machine lacks a body or chassis of either kind.</summary>
public sealed class VisualBodySettingInfo
{
    public readonly MachineParts? vchassis, vbody, vwing, vcowl, vdriver, vled;

    public VisualBodySettingInfo(List<MachinePartsSetting> parts_setting_list)
    {
        if (!Has(CHASSIS) || !Has(BODY) || !Has(VISUAL_CHASSIS) || !Has(VISUAL_BODY)) return;
        (vchassis, vbody, vdriver, vled) = (At(VISUAL_CHASSIS), At(VISUAL_BODY), At(VISUAL_BODY_OPTION_DRIVER), At(VISUAL_BODY_OPTION_LED));
        if (IsFree(BODY_OPTION_WING)) vwing = At(VISUAL_BODY_OPTION_WING);
        if (IsFree(BODY_OPTION_COWL)) vcowl = At(VISUAL_BODY_OPTION_COWL);

        MachineParts? At(int position) => parts_setting_list.Find(setting => setting.positionId == position)?.parts;
        bool Has(int position) => At(position) is not null;
        bool IsFree(int position) => At(position) is not { } real || MenuUtility.CheckDummyParts(real.partsId);
    }

    public bool existsVisualSetting => vchassis is not null && vbody is not null;

    internal (int visual, int real, MachineParts? parts)[] Places =>
    [
        (VISUAL_CHASSIS, CHASSIS, vchassis), (VISUAL_BODY, BODY, vbody), (VISUAL_BODY_OPTION_WING, BODY_OPTION_WING, vwing), (VISUAL_BODY_OPTION_COWL, BODY_OPTION_COWL, vcowl),
        (VISUAL_BODY_OPTION_DRIVER, BODY_OPTION_DRIVER, vdriver), (VISUAL_BODY_OPTION_LED, BODY_OPTION_LED, vled),
    ];

    /// <summary>Each of the six places is either filled or emptied.</summary>
    public void AddEquipListAndPurgeList(List<MachinePartsSetting> equip_list, List<int> purge_list)
    {
        foreach ((int visual, _, MachineParts? parts) in Places)
        {
            if (parts is null) purge_list.Add(visual);
            else equip_list.Add(new MachinePartsSetting { positionId = visual, parts = parts });
        }
    }
}
