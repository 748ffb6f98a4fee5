/*
 * Finds the skill that a parameter's value unlocks and tells which chassis a part fits.
 * GetSkillViewInfoList passes each parameter to GetStatusSkill, which takes the first master row
 * that Matches accepts. The chassis checks test bits of the part's proprietyChassisType against
 * the flags listed here.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Named skills that a good parameter unlocks, and which chassis a part fits.
public static partial class StatusUtility
{
    /// <summary>Here a negative upper bound is one; elsewhere it stands for none.</summary>
    public static readonly string[] PARAMETES_ALLOW_NEGATIVE_MAX = ["comMotorBp", "antiCourserAddCurve1"];

    /// <summary>The order in which marks and answers come.</summary>
    public static readonly IReadOnlyList<int> ProPrietyChassisFlagList =
    [
        Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K2,
        Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K4,
        Definitions.Item.PROPRIETY_CHASSIS_TYPE_FLAG_K1,
    ];

    /// <summary>
    /// The roller angle counts only when its flag is set, which OfPart does for a part that has
    /// some angle.
    /// </summary>
    public static SkillMaster? GetStatusSkill(string race_param, bool is_roller_angle, float correction, float num)
    {
        if (race_param == Protocol.Machines.MachineValues.RollerAngleParam && !is_roller_angle)
            return null;
        // The cast cuts toward zero, so 3.9 is matched as 3 and -0.5 as 0.
        int value = (int)(correction + num);
        foreach (SkillMaster row in MasterDataHolder.Skill?.GetDataSetFromRaceParam(race_param) ?? default)
        {
            if (!Matches(row, value))
                continue;
            // A gearLoss whose base and correction both cut to 0 earns no skill, even though a row
            // fits; later rows aren't tried.
            return race_param == "gearLoss" && (int)num == 0 && (int)correction == 0 ? null : row;
        }
        return null;
    }

    /// <summary>
    /// Equal bounds act as a ceiling, not as one exact value: a row from 5 to 5 also accepts 3.
    /// Since the first match wins, the order of the rows matters.
    /// </summary>
    private static bool Matches(SkillMaster row, int value) =>
        row.raceParamRangeMin == row.raceParamRangeMax
            ? value <= row.raceParamRangeMax
            : value >= row.raceParamRangeMin
                && (value <= row.raceParamRangeMax || row.raceParamRangeMax < 0 && !PARAMETES_ALLOW_NEGATIVE_MAX.Contains(row.raceParam));

    /// <summary>
    /// Keeps the order of the parameters and drops those without a skill.
    /// </summary>
    public static List<SkillViewInfo> GetSkillViewInfoList(List<StatusViewInfo> status_view_info_list) =>
        [.. status_view_info_list.Select(GetSkillViewInfoList).OfType<SkillViewInfo>()];

    public static SkillViewInfo? GetSkillViewInfoList(StatusViewInfo? info) =>
        info is not null && GetStatusSkill(info.ItemRaceParamUnits.raceParam, info.isRollerAngle, info.Correction, info.Num) is { } skill
            ? new SkillViewInfo(skill, info)
            : null;

    /// <summary>Parts have none of their own.</summary>
    public static List<SkillViewInfo> GetPartsSkill(
        ItemRaceParamMaster? item_race_param,
        List<CustomizeSlot>? customize_slot_list,
        List<MachineDressUp>? machine_dressup_list
    ) => [];

    /// <summary>
    /// Unopened parts are looked up under the id of the opened part. Without master data the result
    /// is 0, which fits none of the chassis.
    /// </summary>
    public static int GetProprietyType(int item_id) =>
        MasterDataHolder.ItemPartsParam?.GetItemData(MenuUtility.ConvertUnopenedPartsIDtoPartsID(item_id))?.proprietyChassisType ?? 0;

    public static bool CheckChassisType(int item_id, int propriety_chassis_type_flag) =>
        (GetProprietyType(item_id) & propriety_chassis_type_flag) != 0;

    /// <summary>
    /// The answers stand in the order of ProPrietyChassisFlagList, so callers can pair them by
    /// index.
    /// </summary>
    public static List<bool> CheckChassisType(int item_id) => [.. ProPrietyChassisFlagList.Select(flag => CheckChassisType(item_id, flag))];
}
