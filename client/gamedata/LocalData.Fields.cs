using Tavrin.Protocol;

namespace Tavrin.Client.GameData;

/// <summary>The fields of the settings record, in the order and under the names in which they are stored.</summary>
public sealed partial class LocalData
{
    [JsonField]
    private int m_format_version;

    [JsonField]
    private bool m_is_play_sound = true;

    [JsonField]
    private int m_bgm_volume = 100;

    [JsonField]
    private int m_se_volume = 100;

    [JsonField]
    private int m_voice_volume = 100;

    [JsonField]
    private int m_resolution_height = 1280;

    [JsonField]
    private bool m_notification_push = true;

    [JsonField]
    private bool m_notification_race = true;

    [JsonField]
    private bool m_notification_stamina = true;

    [JsonField, OfRacer]
    private int m_race_friend_room_code;

    [JsonField, OfRacer]
    private string m_race_friend_unique_id = "";

    [JsonField, OfRacer]
    private int m_season_no;

    [JsonField, OfRacer]
    private int m_season_best_time = int.MaxValue;

    [JsonField]
    private ReviewLog? m_review_log;

    [JsonField, OfRacer]
    private bool m_is_tutorial_cleared_attribution_send;

    [JsonField, OfRacer]
    private bool m_is_tutorial_cleared_analytics_send;

    [JsonField, OfRacer]
    private bool m_is_grand_prix_a1_send;

    [JsonField, OfRacer]
    private bool m_is_evolution_7_send;

    [JsonField]
    private bool m_is_confirmed_chat_guideline_team;

    [JsonField]
    private bool m_is_confirmed_chat_guideline_usercup;

    [JsonField]
    private bool m_is_confirmed_chat_guideline_ugc_station;

    [JsonField]
    private bool m_is_asked_notification_permission;

    [JsonField, OfRacer]
    private int m_team_battle_last_period;

    [JsonField, OfRacer]
    private int m_team_battle_last_round;

    [JsonField, OfRacer]
    private int m_team_battle_last_phase = -1;

    [JsonField]
    private int m_movie_version;

    [JsonField]
    private int m_user_cup_filter_date = -1;

    [JsonField]
    private int m_user_cup_filter_body = -1;

    [JsonField]
    private int m_user_cup_filter_motor = -1;

    [JsonField]
    private int m_user_cup_filter_entry_count = -1;

    [JsonField]
    private int m_user_cup_sort = -1;

    [JsonField]
    private int m_user_cup_order = -1;

    [JsonField, OfRacer]
    private bool m_flag_confirmed_team_battle_ranking;

    [JsonField, OfRacer]
    private long m_team_chat_last_post_unixtime;

    [JsonField, OfRacer]
    private UgcStationChatStatusList m_ugc_status_chat_status_list_data = new();

    [JsonField]
    private bool m_is_course_out_event = true;

    [JsonField]
    private bool m_is_laser_effect_enable = true;

    [JsonField]
    private bool m_is_auto_open_advice_dialog = true;

    [JsonField]
    private VoiceType m_voice_type = VoiceType.KV_HERALD;

    [JsonField, OfRacer]
    private bool m_is_open_beginner_mission;

    [JsonField]
    private bool m_is_promotion_race_voice;

    [JsonField, OfRacer]
    private bool m_is_parts_trend_icon;

    [JsonField, OfRacer]
    private long m_season_cup_date_time_sec;

    [JsonField]
    private bool m_flag_open_bought_parts = true;

    [JsonField, OfRacer]
    private int m_last_visited_station_symbol_id;

    [JsonField, OfRacer]
    private bool m_is_showed_my_station_ghost_dialog;

    [JsonField, OfRacer]
    private string m_user_cup_race_name = "";

    [JsonField, OfRacer]
    private string m_user_cup_race_description = "";

    [JsonField, OfRacer]
    private string m_ugc_race_name = "";

    [JsonField, OfRacer]
    private string m_ugc_race_description = "";

    [JsonField, OfRacer]
    private string m_ugc_event_name = "";

    [JsonField, OfRacer]
    private string m_ugc_event_description = "";

    [JsonField, OfRacer]
    private long m_ugc_tournament_entry_close_at;

    [JsonField, OfRacer]
    private bool m_flag_not_confirm_season_race;

    [JsonField]
    private bool m_flag_retry_customize;

    [JsonField]
    private bool m_flag_retry_customize_reset;

    [JsonField]
    private bool m_flag_show_important_notice;

    [JsonField, OfRacer]
    private int m_world_progress_no_opened_advice;

    public int FormatVersion => m_format_version;
    public bool IsPlaySound
    {
        get => m_is_play_sound;
        set => m_is_play_sound = value;
    }
    public int BgmVolume
    {
        get => m_bgm_volume;
        set => m_bgm_volume = value;
    }
    public int SeVolume
    {
        get => m_se_volume;
        set => m_se_volume = value;
    }
    public int VoiceVolume
    {
        get => m_voice_volume;
        set => m_voice_volume = value;
    }
    public int ResolutionHeight
    {
        get => m_resolution_height;
        set => m_resolution_height = value;
    }
    public bool NotificationPush
    {
        get => m_notification_push;
        set => m_notification_push = value;
    }
    public bool NotificationRace
    {
        get => m_notification_race;
        set => m_notification_race = value;
    }
    public bool NotificationStamina
    {
        get => m_notification_stamina;
        set => m_notification_stamina = value;
    }
    public int RaceFriendRoomCode
    {
        get => m_race_friend_room_code;
        set => m_race_friend_room_code = value;
    }
    public string RaceFriendUniqueId
    {
        get => m_race_friend_unique_id;
        set => m_race_friend_unique_id = value;
    }
    public int SeasonNo
    {
        get => m_season_no;
        set => m_season_no = value;
    }
    public int SeasonBestTime
    {
        get => m_season_best_time;
        set => m_season_best_time = value;
    }
    public ReviewLog? ReviewLog
    {
        get => m_review_log;
        set => m_review_log = value;
    }
    public bool IsTutorialClearedAttributionSend
    {
        get => m_is_tutorial_cleared_attribution_send;
        set => m_is_tutorial_cleared_attribution_send = value;
    }
    public bool IsTutorialClearedAnalyticsSend
    {
        get => m_is_tutorial_cleared_analytics_send;
        set => m_is_tutorial_cleared_analytics_send = value;
    }
    public bool IsGrandPrixA1Send
    {
        get => m_is_grand_prix_a1_send;
        set => m_is_grand_prix_a1_send = value;
    }
    public bool IsEvolution7Send
    {
        get => m_is_evolution_7_send;
        set => m_is_evolution_7_send = value;
    }
    public bool IsConfirmedChatGuideline_Team
    {
        get => m_is_confirmed_chat_guideline_team;
        set => m_is_confirmed_chat_guideline_team = value;
    }
    public bool IsConfirmedChatGuideline_UserCup
    {
        get => m_is_confirmed_chat_guideline_usercup;
        set => m_is_confirmed_chat_guideline_usercup = value;
    }
    public bool IsConfirmedChatGuideline_UgcStation
    {
        get => m_is_confirmed_chat_guideline_ugc_station;
        set => m_is_confirmed_chat_guideline_ugc_station = value;
    }
    public bool IsAskedNotificationPermission
    {
        get => m_is_asked_notification_permission;
        set => m_is_asked_notification_permission = value;
    }
    public int TeamBattleLastPeriod
    {
        get => m_team_battle_last_period;
        set => m_team_battle_last_period = value;
    }
    public int TeamBattleLastRound
    {
        get => m_team_battle_last_round;
        set => m_team_battle_last_round = value;
    }
    public int TeamBattleLastPhase
    {
        get => m_team_battle_last_phase;
        set => m_team_battle_last_phase = value;
    }
    public int MovieVersion
    {
        get => m_movie_version;
        set => m_movie_version = value;
    }
    public int UserCupFilterDate
    {
        get => m_user_cup_filter_date;
        set => m_user_cup_filter_date = value;
    }
    public int UserCupFilterBody
    {
        get => m_user_cup_filter_body;
        set => m_user_cup_filter_body = value;
    }
    public int UserCupFilterMotor
    {
        get => m_user_cup_filter_motor;
        set => m_user_cup_filter_motor = value;
    }
    public int UserCupFilterEntryCount
    {
        get => m_user_cup_filter_entry_count;
        set => m_user_cup_filter_entry_count = value;
    }
    public int UserCupSort
    {
        get => m_user_cup_sort;
        set => m_user_cup_sort = value;
    }
    public int UserCupOrder
    {
        get => m_user_cup_order;
        set => m_user_cup_order = value;
    }
    public bool FlagConfirmedTeamBattleRanking
    {
        get => m_flag_confirmed_team_battle_ranking;
        set => m_flag_confirmed_team_battle_ranking = value;
    }
    public long TeamChatLastPostUnixtime
    {
        get => m_team_chat_last_post_unixtime;
        set => m_team_chat_last_post_unixtime = value;
    }
    public UgcStationChatStatusList UgcStationChatStatusListData
    {
        get => m_ugc_status_chat_status_list_data;
        set => m_ugc_status_chat_status_list_data = value;
    }
    public bool IsCourseOutEvent
    {
        get => m_is_course_out_event;
        set => m_is_course_out_event = value;
    }
    public bool IsLaserEffectEnable
    {
        get => m_is_laser_effect_enable;
        set => m_is_laser_effect_enable = value;
    }
    public bool IsAutoOpenAdviceDialog
    {
        get => m_is_auto_open_advice_dialog;
        set => m_is_auto_open_advice_dialog = value;
    }
    public VoiceType VoiceType
    {
        get => m_voice_type;
        set => m_voice_type = value;
    }
    public bool IsOpenBeginnerMission
    {
        get => m_is_open_beginner_mission;
        set => m_is_open_beginner_mission = value;
    }
    public bool IsPromotionRaceVoice
    {
        get => m_is_promotion_race_voice;
        set => m_is_promotion_race_voice = value;
    }
    public bool IsPartsTrendIcon
    {
        get => m_is_parts_trend_icon;
        set => m_is_parts_trend_icon = value;
    }
    public long SeasonCupDateTimeSec
    {
        get => m_season_cup_date_time_sec;
        set => m_season_cup_date_time_sec = value;
    }
    public bool FlagOpenBoughtParts
    {
        get => m_flag_open_bought_parts;
        set => m_flag_open_bought_parts = value;
    }
    public int LastVisitedStationSymbolId
    {
        get => m_last_visited_station_symbol_id;
        set => m_last_visited_station_symbol_id = value;
    }
    public bool IsShowedMyStationGhostDialog
    {
        get => m_is_showed_my_station_ghost_dialog;
        set => m_is_showed_my_station_ghost_dialog = value;
    }
    public string UserCupRaceName
    {
        get => m_user_cup_race_name;
        set => m_user_cup_race_name = value;
    }
    public string UserCupRaceDescription
    {
        get => m_user_cup_race_description;
        set => m_user_cup_race_description = value;
    }
    public string UgcRaceName
    {
        get => m_ugc_race_name;
        set => m_ugc_race_name = value;
    }
    public string UgcRaceDescription
    {
        get => m_ugc_race_description;
        set => m_ugc_race_description = value;
    }
    public string UgcEventName
    {
        get => m_ugc_event_name;
        set => m_ugc_event_name = value;
    }
    public string UgcEventDescription
    {
        get => m_ugc_event_description;
        set => m_ugc_event_description = value;
    }
    public long UgcTournamentEntryCloseAt
    {
        get => m_ugc_tournament_entry_close_at;
        set => m_ugc_tournament_entry_close_at = value;
    }
    public bool FlagNotConfirmSeasonRace
    {
        get => m_flag_not_confirm_season_race;
        set => m_flag_not_confirm_season_race = value;
    }
    public bool FlagRetryCustomize
    {
        get => m_flag_retry_customize;
        set => m_flag_retry_customize = value;
    }
    public bool FlagRetryCustomizeReset
    {
        get => m_flag_retry_customize_reset;
        set => m_flag_retry_customize_reset = value;
    }
    public bool FlagShowImportantNotice
    {
        get => m_flag_show_important_notice;
        set => m_flag_show_important_notice = value;
    }
    public int WorldProgressNoOpenedAdvice
    {
        get => m_world_progress_no_opened_advice;
        set => m_world_progress_no_opened_advice = value;
    }

    /// <summary>Volumes as 0 to 1.</summary>
    public float BgmVolumeFloat => m_bgm_volume / 100f;
    public float SeVolumeFloat => m_se_volume / 100f;
    public float VoiceVolumeFloat => m_voice_volume / 100f;

    /// <summary>The newest chat post seen at one station.</summary>
    public sealed class UgcStationChatStatus
    {
        public long m_station_id;
        public long m_chat_post_id; // 0 = none
    }

    /// <summary>One entry a <see cref="StationIndex"/>; users grow the list to the slot that they need.</summary>
    public sealed class UgcStationChatStatusList
    {
        public enum StationIndex
        {
            MyStation,
            HomeStation,
            Num,
        }

        public List<UgcStationChatStatus> m_ugc_status_chat_status_list = [];
    }
}
