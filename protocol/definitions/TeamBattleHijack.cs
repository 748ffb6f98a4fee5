namespace Tavrin.Protocol.Definitions;

/// <summary>
/// Team battle over hijacked courses: top statuses, entry close offset in minutes, period ranking search types, directions
/// and page limit.
/// </summary>
public static class TeamBattleHijack
{
    public const int TOP_STATUS_NOT_ENTRY = 0;
    public const int TOP_STATUS_ENTRY = 1;
    public const int TOP_STATUS_MATCH = 2;
    public const int RACE_ENTRY_CLOSE_OFFSET_MINUTES = 2;
    public const int PERIOD_RANKING_SEARCH_TYPE_TOP_RANKING = 1;
    public const int PERIOD_RANKING_SEARCH_TYPE_PERIPHERAL_RANKING = 2;
    public const int PERIOD_RANKING_SEARCH_DIRECTION_NONE = 0;
    public const int PERIOD_RANKING_SEARCH_DIRECTION_UPPER = 1;
    public const int PERIOD_RANKING_SEARCH_DIRECTION_LOWER = 2;
    public const int PERIOD_RANKING_SEARCH_MAX_PAGE = 2;
}
