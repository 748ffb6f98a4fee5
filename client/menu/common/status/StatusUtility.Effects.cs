/*
 * Turns an effect's calculation type and value into short signed text. ChangeText lets Amount
 * apply the effect to a base of 1 and scale the result, then AmountText adds the sign, the
 * decimals and the percent mark.
 */
using Tavrin.Protocol.Master;
using static Tavrin.Protocol.Definitions.RaceParamCalcType;

namespace Tavrin.Client.Menu;

// What an effect does to a parameter, in words: "+1.5%", "-3".
public static partial class StatusUtility
{
    private static bool IsPercent(int calc_type) =>
        calc_type
            is RACE_PARAM_CALC_TYPE_UP
                or RACE_PARAM_CALC_TYPE_DOWN
                or RACE_PARAM_CALC_TYPE_DIVISION
                or RACE_PARAM_CALC_TYPE_UP_BP
                or RACE_PARAM_CALC_TYPE_DOWN_BP;

    private static float Amount(ItemRaceParamUnitsMaster? unit, int calc_type, int value)
    {
        if (unit is null)
            return 0;
        // Percent types yield a share of the base 1, so 0.015 becomes 1.5. Added or subtracted
        // amounts are divided by the unit's div, unless that is 0 or less.
        float scale =
            IsPercent(calc_type) ? 100
            : calc_type is RACE_PARAM_CALC_TYPE_ADD or RACE_PARAM_CALC_TYPE_SUB && unit.div > 0 ? 1f / unit.div
            : 1;
        return CalcCorrectionScore(1, calc_type, value) * scale;
    }

    /// <summary>
    /// A negative amount brings its own minus, and zero gets no sign. Without a positive
    /// decimalPoint up to four decimals are shown.
    /// </summary>
    private static string AmountText(ItemRaceParamUnitsMaster? unit, int calc_type, float amount)
    {
        // Further digits are noise: a share of 0.079 must not read 7.900001.
        string number = amount.ToString("0." + new string('#', unit is { decimalPoint: > 0 } ? unit.decimalPoint : 4));
        return (amount > 0 ? "+" : "") + number + (IsPercent(calc_type) ? "%" : "");
    }

    internal static string ChangeText(ItemRaceParamUnitsMaster? unit, int calc_type, int value) =>
        AmountText(unit, calc_type, Amount(unit, calc_type, value));
}
