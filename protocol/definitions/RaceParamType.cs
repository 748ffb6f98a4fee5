namespace Tavrin.Protocol.Definitions;

/// <summary>Basic or detailed race parameter.</summary>
public static class RaceParamType
{
    public const int RACE_PARAM_TYPE_BASIC = 1;
    public const int RACE_PARAM_TYPE_DETAIL = 2;
}
