/*
 * Holds two status sets and a time offset. The sets overlap: 1 is RANKING_ENTRY in the first and
 * RANKING_STATUS_OPEN in the second.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Time-attack ranking statuses and entry close offset in minutes.</summary>
public static class TimeAttackRanking
{
    public const int RANKING_NOT_ENTRY = 0;
    public const int RANKING_ENTRY = 1;
    public const int RANKING_RECEIVED_REWARD = 2;
    public const int RANKING_STATUS_OPEN = 1;
    public const int RANKING_STATUS_AGGREGATING = 2;
    public const int RANKING_STATUS_RESULT = 3;
    public const int RACE_ENTRY_CLOSE_OFFSET_MINUTES = 2;
}
