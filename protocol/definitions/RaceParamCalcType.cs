namespace Tavrin.Protocol.Definitions;

/// <summary>
/// How an effect changes a race parameter (percent up or down, add, subtract, divide, the same on base points, and the base
/// of awakening effects).
/// </summary>
public static class RaceParamCalcType
{
    public const int RACE_PARAM_CALC_TYPE_UP = 1;
    public const int RACE_PARAM_CALC_TYPE_DOWN = 2;
    public const int RACE_PARAM_CALC_TYPE_ADD = 3;
    public const int RACE_PARAM_CALC_TYPE_SUB = 4;
    public const int RACE_PARAM_CALC_TYPE_DIVISION = 5;
    public const int RACE_PARAM_CALC_TYPE_UP_BP = 6;
    public const int RACE_PARAM_CALC_TYPE_DOWN_BP = 7;
    public const int RACE_PARAM_CALC_TYPE_ADD_BP = 8;
    public const int RACE_PARAM_CALC_TYPE_SUB_BP = 9;
    public const int RACE_PARAM_CALC_TYPE_BASE_AWAKENING = 10000;
}
