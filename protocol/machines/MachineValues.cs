using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>One race parameter of a machine, with what corrects it kept apart.</summary>
public sealed class MachineValue(ItemRaceParamUnitsMaster unit, float num, float correction)
{
    public ItemRaceParamUnitsMaster Unit { get; } = unit;
    public float Num { get; set; } = num;
    public float Correction { get; set; } = correction;
    public bool IsRollerAngle { get; set; }

    /// <summary>One a slot of the body's skills.</summary>
    public float[] BodySkillCorrection { get; set; } = [];

    /// <summary>What the machine races with.</summary>
    public float Total => Num + Correction + BodySkillCorrection.Sum();
}

/// <summary>
/// The race parameters of a whole machine, parts and corrections added up. The status panel shows them and the race is run
/// on them, so that what the player reads is what the player gets.
/// </summary>
public static class MachineValues
{
    public const string RollerAngleParam = "rollerAngle",
        TireSizeParam = "tireSize";

    /// <param name="customize_slots">The customize slots of a part on this machine; none for null.</param>
    /// <param name="add_param_items">Items that add their parameters without sitting anywhere, such as the battery.</param>
    public static List<MachineValue> Of(
        MachineTables tables,
        IReadOnlyList<MachinePartsSetting> settings,
        Func<MachineParts, IReadOnlyList<CustomizeSlot>?> customize_slots,
        IReadOnlyList<int> add_param_items,
        int style_over_limit_count = 0
    )
    {
        List<MachineValue> values = OfParts(tables, settings, customize_slots, add_param_items);
        AddStyle(tables, settings, style_over_limit_count, values);
        AddBodySkills(tables, settings, values);
        return values;
    }

    /// <summary>The parts and their own corrections alone, without what the body's style and skills add.</summary>
    public static List<MachineValue> OfParts(
        MachineTables tables,
        IReadOnlyList<MachinePartsSetting> settings,
        Func<MachineParts, IReadOnlyList<CustomizeSlot>?> customize_slots,
        IReadOnlyList<int> add_param_items
    )
    {
        var values = new List<MachineValue>();
        var by_unit = new Dictionary<int, MachineValue>();
        foreach (MachinePartsSetting setting in settings)
        {
            if (
                setting.parts is not { } parts
                || MachinePositions.IsVisualBodyPartsPosition(setting.positionId)
                || tables.RaceParam(parts.partsId) is not { } row
            )
                continue;
            IReadOnlyList<CustomizeSlot> slots = customize_slots(parts) ?? [];
            foreach (ItemRaceParamUnitsMaster unit in tables.Units)
            {
                float num = ItemRaceParamMember.GetRaceParam(row, unit.raceParam),
                    correction = 0;
                if (slots.Count > 0)
                    correction += RaceParamCorrection.OfCustomizeSlots(tables, slots, num, unit.raceParam);
                if (parts.dressUpList.Count > 0)
                    correction += RaceParamCorrection.OfDressUps(tables, parts.dressUpList, num, unit.raceParam);
                if (num == 0 && correction == 0)
                    continue;
                float factor = PositionFactor(tables, setting.positionId, unit.raceParam);
                Add(unit, num * factor, correction * factor, is_part: true);
            }
        }
        foreach (int item in add_param_items)
        {
            if (tables.RaceParam(item) is not { } row)
                continue;
            foreach (ItemRaceParamUnitsMaster unit in tables.Units)
            {
                float num = ItemRaceParamMember.GetRaceParam(row, unit.raceParam);
                if (num != 0)
                    Add(unit, num, 0, is_part: false);
            }
        }
        return values;

        void Add(ItemRaceParamUnitsMaster unit, float num, float correction, bool is_part)
        {
            if (!by_unit.TryGetValue(unit.paramUnitsId, out MachineValue? value))
            {
                by_unit[unit.paramUnitsId] = value = new(unit, num, correction);
                values.Add(value);
            }
            else if (unit.raceParam == TireSizeParam)
            {
                // Tyres don't add up: the last one set counts.
                value.Num = num;
                if (is_part)
                    value.Correction = correction;
            }
            else
            {
                value.Num += num;
                value.Correction += correction;
            }
            value.IsRollerAngle |= unit.raceParam == RollerAngleParam;
        }
    }

    private static void AddStyle(
        MachineTables tables,
        IReadOnlyList<MachinePartsSetting> settings,
        int over_limit_count,
        List<MachineValue> values
    )
    {
        (StyleMaster? style, int level) = MachineStyle.Of(tables, settings, over_limit_count);
        if (style is null)
            return;
        var effects = tables.StyleEffects.Where(row => row.styleEffectGroupId == style.styleEffectGroupId).ToList();
        foreach (ItemRaceParamUnitsMaster unit in tables.Units)
        {
            // On a whole machine the base is 0, so only flat effects count.
            float correction = RaceParamCorrection.OfStyleLevel(unit.raceParam, 0, effects, level);
            if (correction == 0)
                continue;
            if (values.Find(value => value.Unit.paramUnitsId == unit.paramUnitsId) is { } value)
                value.Correction += correction;
            else
                values.Add(new(unit, correction, 0));
        }
    }

    private static void AddBodySkills(MachineTables tables, IReadOnlyList<MachinePartsSetting> settings, List<MachineValue> values)
    {
        if (settings.FirstOrDefault(setting => setting.positionId == PositionId.BODY)?.parts is not { } body)
            return;
        List<BodySkillSlot> skills = BodySkillSlots(tables, body);
        foreach (MachineValue value in values)
            value.BodySkillCorrection = RaceParamCorrection.OfBodySkills(
                tables,
                skills,
                value.Num + value.Correction,
                value.Unit.raceParam
            );
    }

    /// <summary>A body's three skill slots; the first holds the body's own skill until another was passed on to it.</summary>
    public static List<BodySkillSlot> BodySkillSlots(MachineTables tables, MachineParts body)
    {
        var slots = new List<BodySkillSlot>();
        for (int i = 0; i < 3; i++)
        {
            slots.Add(
                body.bodySkillList.FirstOrDefault(slot => slot.slot == i)
                    ?? new BodySkillSlot { slot = i, bodySkillId = i == 0 ? tables.DefaultBodySkill(body.partsId) : 0 }
            );
        }
        return slots;
    }

    /// <summary>The value of a basic parameter, with the body's skills.</summary>
    public static float Basic(MachineTables tables, ItemRaceParamBasicMaster basic, IReadOnlyList<MachineValue> values)
    {
        var sums = new List<(int Group, float Sum)>();
        foreach (ItemRaceParamGroupMaster share in tables.BasicGroup(basic.raceBasicParamId))
        {
            if (values.FirstOrDefault(value => value.Unit.raceParam == share.raceParam) is not { } value)
                continue;
            int at = sums.FindIndex(sum => sum.Group == share.calculateGroupId);
            if (at < 0)
            {
                at = sums.Count;
                sums.Add((share.calculateGroupId, 0));
            }
            float total = value.Total;
            if (total != 0)
                sums[at] = (share.calculateGroupId, sums[at].Sum + total * share.bpRate / 10000 + share.bpAddValue / 10000f);
        }
        float result = basic.value;
        foreach ((int group, float sum) in sums)
            if (group > 0)
                result *= sum;
        foreach ((int group, float sum) in sums)
            if (group < 0 && sum != 0)
                result /= sum;
        foreach ((int group, float sum) in sums)
            if (group == 0)
                result += sum;
        return result;
    }

    /// <summary>The one number that stands for a machine: its basic parameters added up.</summary>
    public static int Score(MachineTables tables, IReadOnlyList<MachineValue> values) =>
        (int)
            MathF.Floor(
                tables
                    .Basics.Where(basic => basic.raceParamType == RaceParamType.RACE_PARAM_TYPE_BASIC)
                    .Sum(basic => Basic(tables, basic, values))
            );

    /// <summary>
    /// The parameters that a machine record carries. Races add them up, each by its unit's divisor, to the number that they
    /// show beside the machine: the basic parameters stand here so that this number is the score of the status panel.
    /// </summary>
    public static List<RaceParam> CalcBasicParams(MachineTables tables, IReadOnlyList<MachineValue> values)
    {
        List<RaceParam> list = [];
        foreach (
            ItemRaceParamBasicMaster? basic in tables.Basics.Where(basic => basic.raceParamType == RaceParamType.RACE_PARAM_TYPE_BASIC)
        )
        {
            if (tables.Units.FirstOrDefault(unit => unit.paramUnitsId == basic.raceBasicParamId) is { } unit)
                list.Add(new RaceParam { paramUnitsId = unit.paramUnitsId, value = Basic(tables, basic, values) * Math.Max(1, unit.div) });
        }
        // Half a point more, so that rounding on the way never takes one away.
        if (list.Count > 0 && tables.Units.First(unit => unit.paramUnitsId == list[0].paramUnitsId) is { } first)
            list[0].value += (Score(tables, values) + 0.5f - list.Sum(Shown)) * Math.Max(1, first.div);
        return list;

        float Shown(RaceParam param) => param.value / Math.Max(1, tables.Units.First(unit => unit.paramUnitsId == param.paramUnitsId).div);
    }

    private static float PositionFactor(MachineTables tables, int position_id, string race_param)
    {
        foreach (ItemRaceParamPositionCorrectMaster row in tables.PositionCorrect(position_id))
        {
            if (row.raceParam == race_param)
                return row.bpRate / 10000f;
        }
        return 1;
    }
}
