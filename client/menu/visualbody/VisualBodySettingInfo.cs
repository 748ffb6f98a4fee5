using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.PositionId;

namespace Tavrin.Client.Menu;

/// <summary>The parts that a machine wears for their looks. It shares the records that it points to.</summary>
public sealed class VisualBodySettingInfo
{
    public MachineParts? vchassis,
        vbody,
        vwing,
        vcowl,
        vdriver,
        vled;

    public VisualBodySettingInfo() { }

    public VisualBodySettingInfo(VisualBodySettingInfo? source) =>
        (vchassis, vbody, vwing, vcowl, vdriver, vled) = (
            source?.vchassis,
            source?.vbody,
            source?.vwing,
            source?.vcowl,
            source?.vdriver,
            source?.vled
        );

    /// <summary>Without both of them the options count for nothing.</summary>
    public bool existsVisualSetting => vchassis is not null && vbody is not null;

    /// <summary>Each part with the position where it is kept and the one where it is seen.</summary>
    internal (int visual, int real, MachineParts? parts)[] Places =>
        [
            (VISUAL_CHASSIS, CHASSIS, vchassis),
            (VISUAL_BODY, BODY, vbody),
            (VISUAL_BODY_OPTION_WING, BODY_OPTION_WING, vwing),
            (VISUAL_BODY_OPTION_COWL, BODY_OPTION_COWL, vcowl),
            (VISUAL_BODY_OPTION_DRIVER, BODY_OPTION_DRIVER, vdriver),
            (VISUAL_BODY_OPTION_LED, BODY_OPTION_LED, vled),
        ];

    /// <summary>Only which parts they are counts, not how they are dressed.</summary>
    public bool IsDifferent(VisualBodySettingInfo? other) =>
        other is null
        || !Places
            .Select(static place => place.parts?.instanceId)
            .SequenceEqual(other.Places.Select(static place => place.parts?.instanceId));

    public void ClearVisualDressUpParts() => vwing = vcowl = vdriver = vled = null;

    /// <summary>Each of the six places is either filled or emptied.</summary>
    public void AddEquipListAndPurgeList(List<MachinePartsSetting> equip_list, List<int> purge_list)
    {
        foreach ((int visual, _, MachineParts? parts) in Places)
        {
            if (parts is null)
                purge_list.Add(visual);
            else
                equip_list.Add(new MachinePartsSetting { positionId = visual, parts = parts });
        }
    }
}
