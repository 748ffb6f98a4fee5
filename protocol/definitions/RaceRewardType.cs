/*
 * Numbers race rewards in one set: general kinds take 1 to 5, user-content kinds 12 to 14, with a
 * gap between.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Race reward kinds.</summary>
public static class RaceRewardType
{
    public const int FIRST_WIN = 1;
    public const int WIN = 2;
    public const int LOSE = 3;
    public const int JOIN = 4;
    public const int RUN_COMPLETION_RATE = 5;
    public const int UGC_FIRST_WIN = 12;
    public const int UGC_FIRST_COMPLETE = 13;
    public const int UGC_FIRST_JOIN = 14;
}
