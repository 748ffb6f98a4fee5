/*
 * Works out which accessory and roller slots the current machine offers, and puts accessories into
 * them. Whether a slot is open is found by trying a fixed probe part through checkCategory, so
 * these methods hold no fit rules of their own. Placing has two stages: TestSetAccessoryParts
 * decides without changing the machine and names the part to be displaced, then SetAccessoryParts
 * carries the decision out on Parts. The position a part goes to comes from its sub category
 * through POSITION_CATEGORYS, not from the caller.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Slots for accessories and rollers.</summary>
public sealed partial class MachineSettingBuilder
{
    private const int MAX_ACCESSORY_COUNT = 4;

    /// <summary>Real parts whose fit tells whether a slot is open.</summary>
    private const int ProbeAccessory = 13000100,
        ProbeRoller = 15300100;

    /// <summary>Sub category of a part and the position where it goes first.</summary>
    public static readonly IReadOnlyList<(int PositionID, int SubCategory)> POSITION_CATEGORYS =
    [
        (PositionId.CHASSIS, 120),
        (PositionId.BODY, 102),
        (PositionId.NOSE_UNIT, 121),
        (PositionId.TAIL_UNIT, 122),
        (PositionId.MOTOR, 131),
        (PositionId.GEAR, 134),
        (PositionId.FRONT_WHEEL, 140),
        (PositionId.REAR_WHEEL, 141),
        (PositionId.FRONT_TIRE, 142),
        (PositionId.REAR_TIRE, 143),
        (PositionId.BODY_OPTION_WING, 106),
        (PositionId.BODY_OPTION_COWL, 105),
        (PositionId.BODY_OPTION_DRIVER, 111),
        (PositionId.BODY_OPTION_LED, 112),
        (PositionId.BODY_OPTION_INTAKE, 107),
        (PositionId.FRONT_PLATE, 150),
        (PositionId.SIDE_PLATE, 151),
        (PositionId.REAR_PLATE, 152),
        (PositionId.FRONT_SETTING_WEIGHT, 156),
        (PositionId.FRONT_BRAKE, 157),
        (PositionId.FRONT_STABILIZER, 154),
        (PositionId.FRONT_ROLLER_TOP, 153),
        (PositionId.FRONT_MASSDAMPER, 155),
        (PositionId.EXTRA_PARTS, 181),
        (PositionId.ACCESSORY, 130),
        (PositionId.ACCESSORY, 132),
        (PositionId.ACCESSORY, 133),
        (PositionId.ACCESSORY, 135),
        (PositionId.ACCESSORY, 136),
        (PositionId.ACCESSORY, 137),
        (PositionId.ACCESSORY, 138),
        (PositionId.ACCESSORY, 139),
        (PositionId.ACCESSORY, 123),
    ];

    /// <summary>
    /// The part number divided by 100,000 is the sub category: 13000100 gives 130 and so ACCESSORY,
    /// 15300100 gives 153 and so FRONT_ROLLER_TOP. A category missing from the table yields the
    /// default tuple, so the result is 0.
    /// </summary>
    public static int ConvertPartsIDtoPositionID(int parts_id) =>
        POSITION_CATEGORYS.FirstOrDefault(c => c.SubCategory == parts_id / 100_000).PositionID;

    /// <summary>Four with any chassis; more as long as the next extra slot is open.</summary>
    public int GetMaxAccessoryCount()
    {
        if (GetPartsSetting(PositionId.CHASSIS) is null)
            return 0;
        int count = MAX_ACCESSORY_COUNT;
        // Extra slots count only in an unbroken run. With 5 open, 6 closed and 7 open, the loop
        // ends at 6 and the count is 5.
        for (int slot = PositionId.ACCESSORY_5; slot <= PositionId.ACCESSORY_8 && checkCategory(slot, ProbeAccessory, out _); slot++)
            count++;
        return count;
    }

    public int GetUsableAccessorySlot() => GetMaxAccessoryCount() - Parts.Count(static s => RaceUtility.IsAccessoryPosition(s.positionId));

    /// <summary>
    /// Being empty is the only test, so slots 5 to 8 are listed even if the chassis does not open
    /// them; GetMaxAccessoryCount tells how many are open.
    /// </summary>
    public List<int> GetUnusedAccessorySlot() =>
        [
            .. Enumerable
                .Range(PositionId.ACCESSORY, PositionId.ACCESSORY_8 - PositionId.ACCESSORY + 1)
                .Where(slot => GetPartsSetting(slot) is null),
        ];

    /// <summary>
    /// Deep clones are handed out, so editing them leaves the machine unchanged.
    /// </summary>
    public List<MachinePartsSetting> GetAccessoryList() =>
        [.. Parts.Where(static s => RaceUtility.IsAccessoryPosition(s.positionId)).Select(static s => s.DeepClone()!)];

    public List<int> GetAttachableRollerPosition() =>
        [
            .. Enumerable
                .Range(PositionId.FRONT_ROLLER_TOP, PositionId.HIGHMOUNT_ROLLER - PositionId.FRONT_ROLLER_TOP + 1)
                .Where(position => checkCategory(position, ProbeRoller, out _)),
        ];

    public bool TestSetAccessoryParts(MachineParts accessory_parts, int replace_position, out MachinePartsSetting? remove_accessory_parts)
    {
        remove_accessory_parts = null;
        int own = ConvertPartsIDtoPositionID(accessory_parts.partsId);
        if (!RaceUtility.IsAccessoryPosition(replace_position) || !RaceUtility.IsAccessoryPosition(own))
            return false;
        // A part that is already fitted passes with nothing to remove, and SetAccessoryParts then
        // adds no second entry for it.
        if (findPartsSettingFromInstanceId(accessory_parts.instanceId) is not null)
            return true;
        if (GetPartsSetting(own) is not { } there)
            return true;
        // The part's own position is taken. It is cleared only if the caller named that very
        // position, so no other part is displaced unasked.
        if (replace_position != own)
            return false;
        remove_accessory_parts = there;
        return true;
    }

    public bool SetAccessoryParts(MachineParts accessory_parts, int replace_position, out MachinePartsSetting? remove_accessory_parts)
    {
        if (!TestSetAccessoryParts(accessory_parts, replace_position, out remove_accessory_parts))
            return false;
        // The old entry leaves before the new one is added, so the two do not share a position.
        if (remove_accessory_parts is not null)
            Parts.Remove(remove_accessory_parts);
        if (findPartsSettingFromInstanceId(accessory_parts.instanceId) is null)
            Parts.Add(
                new MachinePartsSetting { positionId = ConvertPartsIDtoPositionID(accessory_parts.partsId), parts = accessory_parts }
            );
        return true;
    }
}
