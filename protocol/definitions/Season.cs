namespace Tavrin.Protocol.Definitions;

/// <summary>
/// Seasons: the mile medal item id, race list tabs, race schedule statuses, ranking search types and directions, ranking
/// page limit, and the class level id of class S.
/// </summary>
public static class Season
{
    public const int MILE_MEDAL = 51202400;
    public const int RACE_LIST_TAB_CURRENT_SEASON = 1;
    public const int RACE_LIST_TAB_PREVIOUS_SEASON = 2;
    public const int RACE_SCHEDULE_NOT_ENTRY = 1;
    public const int RACE_SCHEDULE_ENTRY = 2;
    public const int RACE_SCHEDULE_CALCULATING_RACE = 3;
    public const int RACE_SCHEDULE_RACE_RESULT = 4;
    public const int RACE_SCHEDULE_NOT_PARTICIPATED = 5;
    public const int RACE_SCHEDULE_PREPARATION = 6;
    public const int RANKING_SEARCH_TYPE_TOP_RANKING = 1;
    public const int RANKING_SEARCH_TYPE_PERIPHERAL_RANKING = 2;
    public const int RANKING_SEARCH_DIRECTION_NONE = 0;
    public const int RANKING_SEARCH_DIRECTION_UPPER = 1;
    public const int RANKING_SEARCH_DIRECTION_LOWER = 2;
    public const int RANKING_SEARCH_MAX_PAGE = 2;
    public const int SEASON_CLASS_LEVEL_ID_S = 701;
}
