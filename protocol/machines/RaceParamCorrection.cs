using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;

namespace Tavrin.Protocol.Machines;

/// <summary>
/// What customize slots, dress-ups, body skills and styles add to a race parameter. All of them use the same numbered
/// calculation types, each with its own idea of the base.
/// </summary>
public static class RaceParamCorrection
{
    /// <summary>The correction of a customize or awakening effect on an absolute base.</summary>
    public static float CalcCorrectionScore(float base_num_abs, int race_param_calc_type, int calc_value) =>
        Share(base_num_abs, race_param_calc_type, calc_value) ?? 0;

    /// <summary>Only the first effect of a slot on this parameter counts; its level part is added to it.</summary>
    public static float OfCustomizeSlots(MachineTables tables, IReadOnlyList<CustomizeSlot> slots, float num, string param)
    {
        float sum = 0;
        float base_num_abs = Math.Abs(num);
        foreach (CustomizeSlot slot in slots)
        {
            foreach (CustomizeEffectMaster effect in tables.CustomizeEffects(slot.customizeId, slot.result))
            {
                if (effect.targetParam != param)
                    continue;
                sum +=
                    CalcCorrectionScore(base_num_abs, effect.raceParamCalcType, effect.calcValue)
                    + CalcCorrectionScore(
                        base_num_abs,
                        effect.customizeLevelRaceParamCalcType,
                        effect.customizeLevelCalcValue * slot.customizeLevel
                    );
                break;
            }
        }
        return sum;
    }

    public static float OfDressUps(MachineTables tables, IReadOnlyList<MachineDressUp> dress_ups, float num, string param)
    {
        float sum = 0;
        foreach (MachineDressUp dress_up in dress_ups)
        {
            if (tables.DressUpEffect((int)dress_up.type) is { } effect && effect.targetParam == param)
                sum += Share(num, effect.raceParamCalcType, effect.calcValue) ?? 0;
        }
        return sum;
    }

    /// <summary>One correction a slot: the first is the main slot, the others count with their smaller value.</summary>
    public static float[] OfBodySkills(MachineTables tables, IReadOnlyList<BodySkillSlot> slots, float num, string param)
    {
        float[] corrections = new float[slots.Count];
        float total = num;
        for (int i = 0; i < slots.Count; i++)
        {
            float before = total;
            foreach (BodySkillEffectMaster effect in tables.BodySkillEffects(slots[i].bodySkillId))
            {
                if (effect.targetParam != param)
                    continue;
                float value = i == 0 ? effect.calcValue : effect.subSlotCalcValue;
                total += effect.raceParamCalcType switch
                {
                    RaceParamCalcType.RACE_PARAM_CALC_TYPE_ADD_BP => value,
                    RaceParamCalcType.RACE_PARAM_CALC_TYPE_SUB_BP => -value,
                    var type => Share(num, type, value) ?? 0,
                };
            }
            corrections[i] = total - before;
        }
        return corrections;
    }

    /// <summary>The style's effects up to a level; every level when it is negative.</summary>
    public static float OfStyleLevel(string param, int num, IReadOnlyList<StyleEffectMaster> effects, int level)
    {
        float sum = 0;
        int base_num_abs = Math.Abs(num);
        foreach (StyleEffectMaster effect in effects)
        {
            if (effect.targetParam != param || (level >= 0 && effect.level > level))
                continue;
            sum +=
                effect.raceParamCalcType == RaceParamCalcType.RACE_PARAM_CALC_TYPE_DIVISION
                    ? effect.value == 0
                        ? 0
                        : base_num_abs / effect.value
                    : Share(base_num_abs, effect.raceParamCalcType, effect.value) ?? 0;
        }
        return sum;
    }

    // The types that every kind of effect knows; null for the others.
    private static float? Share(float base_num, int type, float value) =>
        type switch
        {
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_UP => value / 100 * base_num,
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_DOWN => value / -100 * base_num,
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_ADD => value,
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_SUB => -value,
            // A row without a divisor changes nothing rather than everything.
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_DIVISION => value == 0 ? 0 : base_num / value,
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_UP_BP => value / 10000 * base_num,
            RaceParamCalcType.RACE_PARAM_CALC_TYPE_DOWN_BP => value / -10000 * base_num,
            _ => null,
        };
}
