/*
 * Builds the lists of StatusViewInfo that ranks, skills and basic parameters are worked out from.
 * Parts go through OfPart, which reads the base value from the master row and adds slots and
 * dress-ups; machines go through MachineValues, with missing details looked up in the player's
 * data. The master tables come from one shared StatusFlyweight, which is made on first use and
 * kept until StatusFlyweightDestroy drops it.
 */
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The race parameters of parts and machines for the menus. Formulas stand in the protocol, where the server computes races
/// with them; here the player's own records are looked up and the results made ready to be shown.
/// </summary>
public static partial class StatusUtility
{
    private static StatusFlyweight? m_status_flyweight;

    /// <summary>
    /// Made on first access, so no setup call is needed; after StatusFlyweightDestroy the next
    /// access makes a new one. Fetch it through this property each time, as a kept reference would
    /// go on using the old tables.
    /// </summary>
    public static StatusFlyweight StatusFlyweight => m_status_flyweight ??= new StatusFlyweight();

    /// <summary>A status screen closes: the next one reads the tables anew.</summary>
    public static bool StatusFlyweightDestroy()
    {
        m_status_flyweight = null;
        return true;
    }

    /// <summary>
    /// Reading this also creates the flyweight if there is none yet.
    /// </summary>
    private static MachineTables Tables => StatusFlyweight.Tables;

    /// <summary>
    /// The rank defaults to 0 here, while a StatusViewInfo made directly starts at 10.
    /// BodySkillCorrection stays null, which its sums treat as no skills.
    /// </summary>
    public static StatusViewInfo CreateStatusViewInfo(
        ItemRaceParamUnitsMaster item_race_param_units,
        float correction,
        float num,
        bool is_roller_angle,
        int rank = 0
    ) =>
        new()
        {
            ItemRaceParamUnits = item_race_param_units,
            Correction = correction,
            Num = num,
            isRollerAngle = is_roller_angle,
            RaceParamRank = rank,
        };

    public static float CalcCorrectionScore(float base_num_abs, int race_param_calc_type, int calc_value) =>
        RaceParamCorrection.CalcCorrectionScore(base_num_abs, race_param_calc_type, calc_value);

    /// <summary>Every parameter of one part, zeros included.</summary>
    public static List<StatusViewInfo> GetPartsStatusViewInfoList(
        ItemRaceParamMaster? item_race_param,
        List<CustomizeSlot>? customize_slot_list,
        List<MachineDressUp>? machine_dressup_list
    ) => GetStatusViewInfoList(item_race_param, Tables.Units, customize_slot_list, machine_dressup_list);

    /// <summary>
    /// Yields one entry for each unit, in the order of the units. A missing row or unit list gives
    /// an empty list, not a list of zeros.
    /// </summary>
    public static List<StatusViewInfo> GetStatusViewInfoList(
        ItemRaceParamMaster? item_race_param,
        IEnumerable<ItemRaceParamUnitsMaster>? item_race_param_units_list,
        List<CustomizeSlot>? customize_slot_list,
        List<MachineDressUp>? machine_dressup_list
    )
    {
        if (item_race_param is null || item_race_param_units_list is null)
            return [];
        return [.. item_race_param_units_list.Select(unit => OfPart(item_race_param, unit, customize_slot_list, machine_dressup_list))];
    }

    /// <summary>One parameter of one part with its corrections; lists of parts are sorted by it.</summary>
    public static float GetStatusCorrectionNum(
        ItemRaceParamMaster? item_race_param,
        ItemRaceParamUnitsMaster? item_race_param_units,
        List<CustomizeSlot>? customize_slot_list,
        List<MachineDressUp>? machine_dressup_list
    ) =>
        item_race_param is null || item_race_param_units is null
            ? 0
            : OfPart(item_race_param, item_race_param_units, customize_slot_list, machine_dressup_list).CorrectionNum;

    /// <summary>
    /// The one place where a part's value is put together, so that lists and the sorting number
    /// agree.
    /// </summary>
    private static StatusViewInfo OfPart(
        ItemRaceParamMaster row,
        ItemRaceParamUnitsMaster unit,
        List<CustomizeSlot>? slots,
        List<MachineDressUp>? dress_ups
    )
    {
        float num = ItemRaceParamMember.GetRaceParam(row, unit.raceParam);
        // Slots and dress-ups are both reckoned from the bare base value and then added, so
        // neither builds on what the other gained. Missing lists count as empty.
        float correction =
            RaceParamCorrection.OfCustomizeSlots(Tables, slots ?? [], num, unit.raceParam)
            + RaceParamCorrection.OfDressUps(Tables, dress_ups ?? [], num, unit.raceParam);
        // The roller angle flag is set only if the part has a base or a correction for it; without
        // the flag GetStatusSkill gives no skill for the angle.
        return CreateStatusViewInfo(
            unit,
            correction,
            num,
            unit.raceParam == MachineValues.RollerAngleParam && (num != 0 || correction != 0)
        );
    }

    /// <summary>A part with every effect of its style, as if the machine had the highest level.</summary>
    public static List<StatusViewInfo> GetPartsStatusViewInfoListAtStyleLevelMax(ItemRaceParamMaster? item_race_param)
    {
        // A part without a style gives an empty list, not its bare values.
        if (
            item_race_param is null
            || MasterDataHolder.MasterDataStyle?.GetData(MenuUtility.GetItemStyleId(item_race_param.itemId)) is not { } style
        )
            return [];
        List<StyleEffectMaster> effects = MasterDataHolder.MasterDataStyleEffect?.GetDataByGroupId(style.styleEffectGroupId) ?? [];
        return
        [
            .. Tables.Units.Select(unit =>
            {
                int num = ItemRaceParamMember.GetRaceParam(item_race_param, unit.raceParam);
                // Only the style's effects are counted here; customize slots and dress-ups are
                // left out.
                float correction = RaceParamCorrection.OfStyleLevel(unit.raceParam, num, effects, level: -1);
                return CreateStatusViewInfo(
                    unit,
                    correction,
                    num,
                    unit.raceParam == MachineValues.RollerAngleParam && (num != 0 || correction != 0)
                );
            }),
        ];
    }

    /// <param name="customize_instance_list">The slots of each part; without it the player's own parts are asked.</param>
    /// <param name="style_over_limit_count">-1: the player's own body is asked.</param>
    public static List<StatusViewInfo> GetMachineStatusViewInfoList(
        MachineSetting? machine_setting,
        List<CustomizeInstance>? customize_instance_list,
        List<int>? add_param_item_id_list,
        int style_over_limit_count
    )
    {
        if (machine_setting is null)
            return [];
        List<MachinePartsSetting> settings = machine_setting.machinePartsSettingList;
        // Only -1 triggers the lookup; other counts, 0 included, are used as they are, which
        // allows machines that aren't the player's own.
        if (style_over_limit_count == -1)
        {
            // Without a body in the settings the id is 0, and if no owned item is found for the id
            // the count becomes 0.
            long body = settings.Find(setting => setting.positionId == Definitions.PositionId.BODY)?.parts?.instanceId ?? 0;
            style_over_limit_count = UserDataHolder.ItemListParts.GetItemDataByInstanceID(body)?.styleLevelOverLimitCount ?? 0;
        }
        // The protocol's values are copied into view objects, and the skill corrections into a
        // list of their own, so changing what is shown leaves the computed values alone.
        return
        [
            .. MachineValues
                .Of(Tables, settings, SlotsOf, add_param_item_id_list ?? [], style_over_limit_count)
                .Select(value => new StatusViewInfo
                {
                    ItemRaceParamUnits = value.Unit,
                    Num = value.Num,
                    Correction = value.Correction,
                    isRollerAngle = value.IsRollerAngle,
                    RaceParamRank = 0,
                    BodySkillCorrection = [.. value.BodySkillCorrection],
                }),
        ];

        // MachineValues calls this for the slots of a part. Once a list is passed in, the player's
        // own parts are no longer asked: a part missing from that list has null for its slots.
        IReadOnlyList<CustomizeSlot>? SlotsOf(MachineParts parts) =>
            customize_instance_list is not null
                ? customize_instance_list.Find(instance => instance.instanceId == parts.instanceId)?.customizeSlotList
                : UserDataHolder.ItemListParts.GetItemDataByInstanceID(parts.instanceId)?.customizeList;
    }
}
