/*
 * Maps rank names to numbers that fall with the rank, so ranks can be compared as integers.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>The ranks of race parameters from S+ down to H and their values.</summary>
public static class RaceParamRank
{
    public const int RACE_PARAM_RANK_S_PlUS = 110;
    public const int RACE_PARAM_RANK_S = 100;
    public const int RACE_PARAM_RANK_A_PLUS = 90;
    public const int RACE_PARAM_RANK_A = 80;
    /// <summary>
    /// Half a step: ranks lie ten apart except here, where 80, 75, 70 makes room for B+ between A
    /// and B.
    /// </summary>
    public const int RACE_PARAM_RANK_B_PLUS = 75;
    public const int RACE_PARAM_RANK_B = 70;
    public const int RACE_PARAM_RANK_C = 60;
    public const int RACE_PARAM_RANK_D = 50;
    public const int RACE_PARAM_RANK_E = 40;
    public const int RACE_PARAM_RANK_F = 30;
    public const int RACE_PARAM_RANK_G = 20;
    public const int RACE_PARAM_RANK_H = 10;
}
