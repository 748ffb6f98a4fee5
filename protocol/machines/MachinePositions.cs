using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>What the positions of a machine mean.</summary>
public static class MachinePositions
{
    /// <summary>Without a part in each of these nothing drives.</summary>
    public static readonly IReadOnlyList<int> Required =
    [
        PositionId.CHASSIS,
        PositionId.BODY,
        PositionId.MOTOR,
        PositionId.GEAR,
        PositionId.FRONT_WHEEL,
        PositionId.REAR_WHEEL,
        PositionId.FRONT_TIRE,
        PositionId.REAR_TIRE,
    ];

    public static bool IsAccessoryPosition(int position_id) => position_id is >= PositionId.ACCESSORY and <= PositionId.ACCESSORY_8;

    /// <summary>Parts here are only looked at: they race as if they were not there.</summary>
    public static bool IsVisualBodyPartsPosition(int position_id) =>
        position_id is >= PositionId.VISUAL_BODY and <= PositionId.VISUAL_BODY_OPTION_LED;

    /// <summary>The first required position without a part; 0 when the machine is complete.</summary>
    public static int FirstMissing(IReadOnlyList<MachinePartsSetting> settings) =>
        Required.FirstOrDefault(position => !settings.Any(setting => setting.positionId == position));
}
