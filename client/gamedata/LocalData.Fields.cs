/*
 * Declares the values of the settings record as properties whose backing fields carry the stored
 * names. The attributes must sit on those fields, because LocalData.Create goes through the
 * private instance fields by reflection: it copies the ones without OfRacer from the device's
 * previous record and leaves the marked ones at their initializers. Those initializers are also
 * what a new record holds before a file is read over it. Setting a property changes only memory;
 * LocalData.Save, or Change, which calls it, hands the record to the file writer.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

/// <summary>The fields of the settings record, in the order and under the names in which they are stored.</summary>
public sealed partial class LocalData
{
    /// <summary>
    /// Create stamps this after copying the device's fields, since it is unmarked and would
    /// otherwise carry over the old record's number. A LocalData that was neither stamped nor read
    /// from a file has 0.
    /// </summary>
    [field: JsonField("m_format_version")]
    public int FormatVersion { get; private set; }

    [field: JsonField("m_is_play_sound")]
    public bool IsPlaySound { get; set; } = true;

    /// <summary>
    /// A percentage; the setter takes any int and the float below follows it, so 35 gives 0.35.
    /// </summary>
    [field: JsonField("m_bgm_volume")]
    public int BgmVolume { get; set; } = 100;

    [field: JsonField("m_se_volume")]
    public int SeVolume { get; set; } = 100;

    [field: JsonField("m_voice_volume")]
    public int VoiceVolume { get; set; } = 100;

    [field: JsonField("m_resolution_height")]
    public int ResolutionHeight { get; set; } = 1280;

    [field: JsonField("m_notification_push")]
    public bool NotificationPush { get; set; } = true;

    [field: JsonField("m_notification_race")]
    public bool NotificationRace { get; set; } = true;

    [field: JsonField("m_notification_stamina")]
    public bool NotificationStamina { get; set; } = true;

    /// <summary>
    /// OfRacer stands in the same attribute list as JsonField and so lands on the backing field
    /// too. Another racer starts at 0, whatever the device's record held.
    /// </summary>
    [field: JsonField("m_race_friend_room_code"), OfRacer]
    public int RaceFriendRoomCode { get; set; }

    /// <summary>
    /// Marked like the room code above, so that the two begin anew together and no id is left
    /// beside a cleared code.
    /// </summary>
    [field: JsonField("m_race_friend_unique_id"), OfRacer]
    public string RaceFriendUniqueId { get; set; } = "";

    /// <summary>The last key that a friend has sent: his room has it.</summary>
    [field: JsonField("m_invited_room_code"), OfRacer]
    public int InvitedRoomCode { get; set; }

    [field: JsonField("m_season_no"), OfRacer]
    public int SeasonNo { get; set; }

    /// <summary>
    /// The largest int lets any smaller time compare as better; from 0, no positive time would.
    /// </summary>
    [field: JsonField("m_season_best_time"), OfRacer]
    public int SeasonBestTime { get; set; } = int.MaxValue;

    // What the player hasn't seen to its end. Who closes the game meanwhile is told at the next start.

    [field: JsonField("m_level_up"), OfRacer]
    public AddLevelUpPointInfo? LevelUp { get; set; }

    /// <summary>With what it brought.</summary>
    [field: JsonField("m_pvp_promotion"), OfRacer]
    public ApiTavrinResponseRacePvpConsentRace? PvpPromotion { get; set; }

    /// <summary>Or a stage of the first one; 0 = none.</summary>
    [field: JsonField("m_cleared_world_map"), OfRacer]
    public int ClearedWorldMap { get; set; }

    /// <summary>
    /// Null in a new record. The note holds its own title, message and rewards, so it can be shown
    /// after a restart from this file alone.
    /// </summary>
    [field: JsonField("m_open_result"), OfRacer]
    public ResultNote? OpenResult { get; set; }

    /// <summary>The server may have closed them.</summary>
    [field: JsonField("m_untold_races"), OfRacer]
    public List<RaceEntry> UntoldRaces { get; set; } = [];

    [field: JsonField("m_has_open_draw"), OfRacer]
    public bool HasOpenDraw { get; set; }

    /// <summary>Own races of players' cups whose place was celebrated, the newest last.</summary>
    [field: JsonField("m_celebrated_cup_races"), OfRacer]
    public List<long> CelebratedCupRaces { get; set; } = [];

    // What screens remember

    [field: JsonField("m_review_log")]
    public ReviewLog? ReviewLog { get; set; } = new();

    /// <summary>
    /// Marked, as are the three flags after it, so each goes back to false with another racer.
    /// </summary>
    [field: JsonField("m_is_tutorial_cleared_attribution_send"), OfRacer]
    public bool IsTutorialClearedAttributionSend { get; set; }

    [field: JsonField("m_is_tutorial_cleared_analytics_send"), OfRacer]
    public bool IsTutorialClearedAnalyticsSend { get; set; }

    [field: JsonField("m_is_grand_prix_a1_send"), OfRacer]
    public bool IsGrandPrixA1Send { get; set; }

    [field: JsonField("m_is_evolution_7_send"), OfRacer]
    public bool IsEvolution7Send { get; set; }

    /// <summary>
    /// Unmarked, as are the two after it: Create copies them, and an earlier true also holds for
    /// the next racer on this device.
    /// </summary>
    [field: JsonField("m_is_confirmed_chat_guideline_team")]
    public bool IsConfirmedChatGuideline_Team { get; set; }

    [field: JsonField("m_is_confirmed_chat_guideline_usercup")]
    public bool IsConfirmedChatGuideline_UserCup { get; set; }

    [field: JsonField("m_is_confirmed_chat_guideline_ugc_station")]
    public bool IsConfirmedChatGuideline_UgcStation { get; set; }

    [field: JsonField("m_is_asked_notification_permission")]
    public bool IsAskedNotificationPermission { get; set; }

    [field: JsonField("m_team_battle_last_period"), OfRacer]
    public int TeamBattleLastPeriod { get; set; }

    [field: JsonField("m_team_battle_last_round"), OfRacer]
    public int TeamBattleLastRound { get; set; }

    /// <summary>
    /// Starts at -1, unlike period and round, so a fresh record can be told from one that holds
    /// phase 0.
    /// </summary>
    [field: JsonField("m_team_battle_last_phase"), OfRacer]
    public int TeamBattleLastPhase { get; set; } = -1;

    [field: JsonField("m_movie_version")]
    public int MovieVersion { get; set; }

    /// <summary>
    /// The filters, the sort and the order of the cup list all start at -1, which keeps an
    /// untouched value apart from a stored 0. They are unmarked and outlast a change of racer.
    /// </summary>
    [field: JsonField("m_user_cup_filter_date")]
    public int UserCupFilterDate { get; set; } = -1;

    [field: JsonField("m_user_cup_filter_body")]
    public int UserCupFilterBody { get; set; } = -1;

    [field: JsonField("m_user_cup_filter_motor")]
    public int UserCupFilterMotor { get; set; } = -1;

    [field: JsonField("m_user_cup_filter_entry_count")]
    public int UserCupFilterEntryCount { get; set; } = -1;

    [field: JsonField("m_user_cup_sort")]
    public int UserCupSort { get; set; } = -1;

    [field: JsonField("m_user_cup_order")]
    public int UserCupOrder { get; set; } = -1;

    [field: JsonField("m_flag_confirmed_team_battle_ranking"), OfRacer]
    public bool FlagConfirmedTeamBattleRanking { get; set; }

    [field: JsonField("m_team_chat_last_post_unixtime"), OfRacer]
    public long TeamChatLastPostUnixtime { get; set; }

    /// <summary>
    /// Being marked, it stays the new object that the initializer makes, so another racer's record
    /// shares no list with the previous one.
    /// </summary>
    [field: JsonField("m_ugc_status_chat_status_list_data"), OfRacer]
    public UgcStationChatStatusList UgcStationChatStatusListData { get; set; } = new();

    [field: JsonField("m_is_course_out_event")]
    public bool IsCourseOutEvent { get; set; } = true;

    [field: JsonField("m_is_laser_effect_enable")]
    public bool IsLaserEffectEnable { get; set; } = true;

    [field: JsonField("m_is_auto_open_advice_dialog")]
    public bool IsAutoOpenAdviceDialog { get; set; } = true;

    /// <summary>
    /// The initializer matters here: the enum's zero value is MC_ORVEK, so without it a new record
    /// would start with the other announcer.
    /// </summary>
    [field: JsonField("m_voice_type")]
    public VoiceType VoiceType { get; set; } = VoiceType.KV_HERALD;

    [field: JsonField("m_is_open_beginner_mission"), OfRacer]
    public bool IsOpenBeginnerMission { get; set; }

    /// <summary>
    /// Create sets this to true after the copy. False therefore remains when a file that lacks the
    /// name is read into a new LocalData.
    /// </summary>
    [field: JsonField("m_is_promotion_race_voice")]
    public bool IsPromotionRaceVoice { get; set; }

    [field: JsonField("m_is_parts_trend_icon"), OfRacer]
    public bool IsPartsTrendIcon { get; set; }

    [field: JsonField("m_season_cup_date_time_sec"), OfRacer]
    public long SeasonCupDateTimeSec { get; set; }

    [field: JsonField("m_flag_open_bought_parts")]
    public bool FlagOpenBoughtParts { get; set; } = true;

    [field: JsonField("m_last_visited_station_symbol_id"), OfRacer]
    public int LastVisitedStationSymbolId { get; set; }

    [field: JsonField("m_is_showed_my_station_ghost_dialog"), OfRacer]
    public bool IsShowedMyStationGhostDialog { get; set; }

    /// <summary>
    /// This text and the race, event and description texts below start empty, not null, and are
    /// marked, so another racer doesn't find the previous one's wording.
    /// </summary>
    [field: JsonField("m_user_cup_race_name"), OfRacer]
    public string UserCupRaceName { get; set; } = "";

    [field: JsonField("m_user_cup_race_description"), OfRacer]
    public string UserCupRaceDescription { get; set; } = "";

    [field: JsonField("m_ugc_race_name"), OfRacer]
    public string UgcRaceName { get; set; } = "";

    [field: JsonField("m_ugc_race_description"), OfRacer]
    public string UgcRaceDescription { get; set; } = "";

    [field: JsonField("m_ugc_event_name"), OfRacer]
    public string UgcEventName { get; set; } = "";

    [field: JsonField("m_ugc_event_description"), OfRacer]
    public string UgcEventDescription { get; set; } = "";

    [field: JsonField("m_ugc_tournament_entry_close_at"), OfRacer]
    public long UgcTournamentEntryCloseAt { get; set; }

    [field: JsonField("m_flag_not_confirm_season_race"), OfRacer]
    public bool FlagNotConfirmSeasonRace { get; set; }

    /// <summary>
    /// This flag and the two after it are unmarked in the midst of marked ones: they pass to the
    /// next racer's record with the value they had.
    /// </summary>
    [field: JsonField("m_flag_retry_customize")]
    public bool FlagRetryCustomize { get; set; }

    [field: JsonField("m_flag_retry_customize_reset")]
    public bool FlagRetryCustomizeReset { get; set; }

    [field: JsonField("m_flag_show_important_notice")]
    public bool FlagShowImportantNotice { get; set; }

    [field: JsonField("m_world_progress_no_opened_advice"), OfRacer]
    public int WorldProgressNoOpenedAdvice { get; set; }

    [field: JsonField("m_machine_slot"), OfRacer]
    public int MachineSlot { get; set; }

    /// <summary>Volumes as 0 to 1.</summary>
    public float BgmVolumeFloat => BgmVolume / 100f;
    /// <summary>
    /// The f matters: 35 / 100 as whole numbers would be 0. Like the other two, it is computed and
    /// has no backing field, so it is neither stored nor copied by Create.
    /// </summary>
    public float SeVolumeFloat => SeVolume / 100f;
    public float VoiceVolumeFloat => VoiceVolume / 100f;

    /// <summary>The newest chat post seen at one station.</summary>
    public sealed class UgcStationChatStatus
    {
        /// <summary>
        /// The slot in the list tells only whether it is the own or the home station; this id tells
        /// which station the post id below belongs to.
        /// </summary>
        public long m_station_id;
        public long m_chat_post_id; // 0 = none
    }

    /// <summary>One entry a <see cref="StationIndex"/>; users grow the list to the slot that they need.</summary>
    public sealed class UgcStationChatStatusList
    {
        /// <summary>
        /// The values serve as list positions, MyStation 0 and HomeStation 1, and a stored list
        /// depends on them: a new slot goes directly before Num, and the order of the others must
        /// stay.
        /// </summary>
        public enum StationIndex
        {
            MyStation,
            HomeStation,
            /// <summary>
            /// The number of slots, 2, and not a slot itself.
            /// </summary>
            Num,
        }

        /// <summary>
        /// Starts empty, so a position may not exist yet: whoever needs HomeStation must first
        /// bring the count to at least 2.
        /// </summary>
        public List<UgcStationChatStatus> m_ugc_status_chat_status_list = [];
    }
}
