/*
 * Thins out a machine setting's parts list in place, keeping what a throwaway builder accepts.
 * CheckTestParts swaps in an empty list, lets FitVisualBody try the visual parts first, then
 * offers the remaining parts to the same builder. That builder carries what has been fitted from
 * step to step and is destroyed at the end.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

public sealed partial class ModelMachine
{
    /// <summary>
    /// Subtracting this turns a visual option's position into the body option at the same offset,
    /// so VISUAL_BODY_OPTION_WING becomes BODY_OPTION_WING. Both groups must keep the same order.
    /// </summary>
    private const int VISUAL_TO_BODY_OPTION = PositionId.VISUAL_BODY_OPTION_WING - PositionId.BODY_OPTION_WING;

    /// <summary>Leaves only parts that go together: each is offered to a machine that grows from its chassis on.</summary>
    public static void CheckTestParts(MachineSetting? machine_setting)
    {
        if (machine_setting?.machinePartsSettingList is not { } source)
            return;
        // The old list lives on as source. Without a chassis in it, the setting is left with the
        // new, empty list.
        List<MachinePartsSetting> fitting = machine_setting.machinePartsSettingList = [];
        if (source.Find(static one => one.positionId == PositionId.CHASSIS) is not { } chassis)
            return;

        // Null means that the visual chassis or visual body is missing. A visual body that is
        // refused still yields a builder, only without visual parts in the list.
        MachineSettingBuilder? builder = FitVisualBody(machine_setting, source);
        if (builder is null)
        {
            builder = MachineSettingBuilder.CreateBuilder(is_setting_only: true, on_begin_build: null, on_finish_build: null);
            fitting.Add(chassis);
            builder.Setup(machine_setting, is_setting_only: true);
        }
        foreach (MachinePartsSetting part in source)
            if (
                part?.parts is not null
                && !RaceUtility.IsVisualBodyPartsPosition(part.positionId)
                && builder.TestSetParts(part.positionId, part.parts, out _, identity_parts_is: false)
            )
                builder.SetParts(part.positionId, part.parts, out _);
        EngineObject.Destroy(builder.GameObject);
    }

    /// <summary>The body that only shows has a chassis of its own, which stands in for the real one while it is tried on.</summary>
    private static MachineSettingBuilder? FitVisualBody(MachineSetting setting, List<MachinePartsSetting> source)
    {
        if (
            source.Find(static one => one.positionId == PositionId.VISUAL_CHASSIS) is not { } visual_chassis
            || source.Find(static one => one.positionId == PositionId.VISUAL_BODY) is not { } visual_body
        )
            return null;
        var builder = MachineSettingBuilder.CreateBuilder(is_setting_only: true, on_begin_build: null, on_finish_build: null);
        setting.machinePartsSettingList.Add(new MachinePartsSetting { positionId = PositionId.CHASSIS, parts = visual_chassis.parts });
        builder.Setup(setting, is_setting_only: true);
        if (builder.TestSetParts(PositionId.BODY, visual_body.parts, out _, identity_parts_is: false))
        {
            builder.SetParts(PositionId.BODY, visual_body.parts, out _);
            setting.machinePartsSettingList.AddRange([visual_chassis, visual_body]);
            foreach (
                MachinePartsSetting option in source.Where(static one =>
                    one.positionId is >= PositionId.VISUAL_BODY_OPTION_WING and <= PositionId.VISUAL_BODY_OPTION_LED
                )
            )
                if (builder.TestSetParts(option.positionId - VISUAL_TO_BODY_OPTION, option.parts, out _, identity_parts_is: false))
                    setting.machinePartsSettingList.Add(option);
        }
        builder.RemoveParts(PositionId.CHASSIS, out _);
        return builder;
    }
}
