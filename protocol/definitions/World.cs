namespace Tavrin.Protocol.Definitions;

/// <summary>
/// World map mode: world types, stage unlock types, stage types, buff types, rule types, clear, play, unlock and new
/// statuses, the first maps of the main and side stories, and the continuous stage's level and start time.
/// </summary>
public static class World
{
    public const int WORLD_TYPE_NORMAL = 1;
    public const int WORLD_TYPE_EVENT = 2;
    public const int WORLD_TYPE_RESTRICTED = 3;
    public const int WORLD_TYPE_CONTINUOUS_LIMITED = 4;
    public const int WORLD_TYPE_UGC_OFFICIAL_STATION_NORMAL = 5;
    public const int STAGE_UNLOCK_TYPE_STAGE_CLEAR = 1;
    public const int STAGE_UNLOCK_TYPE_CLEARED_CHALLENGE_NUM = 2;
    public const int STAGE_TYPE_RACE = 1;
    public const int STAGE_TYPE_BOSS_RACE = 2;
    public const int STAGE_TYPE_CONVERSATION = 3;
    public const int BUFF_TYPE_EXP_UP = 1;
    public const int BUFF_TYPE_COIN_UP = 2;
    public const int BUFF_TYPE_CLEAR_REWARD_UP = 3;
    public const int BUFF_TYPE_STAMINA_HALF = 4;
    public const int RULE_TYPE_BATTERY_RECOVERY = 1;
    public const int MAP_CLEAR_STATUS_NOT_CLEAR = 0;
    public const int MAP_CLEAR_STATUS_CLEARED = 1;
    public const int MAP_CLEAR_STATUS_ALL_CLEARED = 2;
    public const int MAP_PLAY_STATUS_NOT_PLAY = 0;
    public const int MAP_PLAY_STATUS_PLAYED = 1;
    public const int STAGE_CLEAR_STATUS_NOT_CLEAR = 0;
    public const int STAGE_CLEAR_STATUS_CLEARED = 1;
    public const int STAGE_UNLOCK_STATUS_LOCK = 0;
    public const int STAGE_UNLOCK_STATUS_UNLOCK = 1;
    public const int STAGE_NEW_STATUS_NOT_NEW = 0;
    public const int STAGE_NEW_STATUS_NEW = 1;
    public const int MAIN_STORY_FIRST_MAP = 1010;

    /// <summary>Below the first map its own stages count: 1003 is cleared with the third.</summary>
    public const int MAIN_STORY_FIRST_STAGES = 1000;
    public const int SIDE_STORY_FIRST_MAP = 1015;
    public const int CONTINUOUS_STAGE_LEVEL = 1;
    public const int CONTINUOUS_STAGE_START_MSEC = 0;
}
