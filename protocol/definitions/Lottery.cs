/*
 * Holds two separate code sets, types and strengths. Strengths start at 0, so an unset integer
 * reads as normal, and they rise with strength.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Draw types and draw strengths.</summary>
public static class Lottery
{
    public const int LOTTERY_TYPE_EVENT = 1;
    public const int LOTTERY_TYPE_SERIES = 2;
    public const int LOTTERY_TYPE_SALE = 3;
    public const int LOTTERY_TYPE_TICKET = 4;
    /// <summary>
    /// Kept apart from the types counted from 1.
    /// </summary>
    public const int LOTTERY_TYPE_TUTORIAL = 99;
    public const int LOTTERY_STRENGTH_NORMAL = 0;
    public const int LOTTERY_STRENGTH_HIGH = 1;
    public const int LOTTERY_STRENGTH_HIGHEST = 2;
}
