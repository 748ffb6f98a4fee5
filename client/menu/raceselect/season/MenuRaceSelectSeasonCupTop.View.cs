/*
 * Fills the season cup screen from the manager's current race and season. updateView is the way
 * in: it writes the race and course texts, has the course picture made, and passes the season to
 * updateViewSeasonCup, which calls the streak, class and race updates in turn. It can be repeated
 * at any time, as it is after a lane change, and missing data shows up as blanks, zeros or dashes.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The next race with its course, and the season's own numbers.
public sealed partial class MenuRaceSelectSeasonCupTop
{
    [SceneData]
    private Label m_text_course_name = null!;

    [SceneData]
    private RectTransform m_obj_attribute = null!;

    [SceneData]
    private Image m_image_course = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    [SceneData]
    private Label m_text_course_record_rank = null!;

    [SceneData]
    private Label m_text_entry_start_date = null!;

    [SceneData]
    private Label m_text_entry_dead_line_date = null!;

    /// <summary>
    /// The countdown. OnUpdate rewrites it while a race is selected, so updateView leaves it alone.
    /// </summary>
    [SceneData]
    private Label m_text_dead_line_num = null!;

    [SceneData]
    private Label m_text_season_name = null!;

    [SceneData]
    private Label m_text_season_period = null!;

    [SceneData]
    private Label m_text_course_record = null!;

    [SceneData]
    private Label m_text_mile = null!;

    [SceneData]
    private Image m_image_mile_coin_icon = null!;

    [SceneData]
    private Label m_text_medal_num = null!;

    /// <summary>
    /// Follows the flag in LocalData, which a tap on the parts trend button clears.
    /// </summary>
    [SceneData]
    private GameObject m_obj_parts_trend_badge = null!;

    /// <summary>"Season 12: " and its days.</summary>
    internal static string PeriodOf(int season, long first, long last) =>
        $"{TextTable.GetText("TEXT_ID_SEASON", season)}: {MenuUtility.GetTextPeriod(first, last)}";

    private void updateView()
    {
        if (m_manager is null)
            return;
        RaceInfo? race = m_manager.SelectRaceInfo;
        m_text_course_name.Text = race?.course?.name ?? "";
        m_text_season_name.Text = TextTable.GetText("TEXT_ID_SEASON", m_manager.SeasonInfo?.seasonDisplayNumber ?? 0);
        AttributeLayout.Show(m_obj_attribute, MenuUtility.GetCourseAttribute(race?.course));
        PhotographCourse(race?.course);
        // A missing race compares as false, just like a rank below 1, so both show "--".
        m_text_course_record_rank.Text = TextTable.GetText("TEXT_ID_RANK", race?.myCourseRecordRank >= 1 ? race.myCourseRecordRank : "--");
        m_text_entry_start_date.Text = MenuUtility.GetTextDate(race?.startTime);
        m_text_entry_dead_line_date.Text = MenuUtility.GetTextDate(race?.entryDeadlineTime);
        updateViewSeasonCup(m_manager.SeasonInfo);
    }

    private void PhotographCourse(CourseRecord? course) =>
        m_model_course.OrNull()?.ShowThumbnail(course, SceneID.SeasonCupTop, m_image_course, m_course_image_creator, bg_display: true);

    private void updateViewSeasonCup(ApiTavrinResponseSeasonInfo? season)
    {
        m_text_season_period.Text = season is null ? "" : MenuUtility.GetTextPeriod(season.firstAt, season.lastAt);
        // Without a season -1 goes to the formatter in place of a time.
        m_text_course_record.Text = RaceUtility.RaceTimeToString(season?.bestTime ?? -1);
        m_text_mile.Text = (season?.seasonPoint ?? 0).ToCommaString();
        MenuUtility.LoadConsumeIconSprite(m_image_mile_coin_icon, Season.MILE_MEDAL);
        m_text_medal_num.Text = MenuUtility.GetConsumeItemCount(Season.MILE_MEDAL).ToCommaString();
        m_obj_parts_trend_badge.SetActive(LocalData.GetInstance()?.IsPartsTrendIcon ?? false);
        updateViewWinningStreak(season?.maxContinuousPrizeCount ?? 0, season?.continuousPrizeCount ?? 0);
        updateViewClassInfo(season);
        // Relies on updateView having checked m_manager; a new caller has to do the same. The lane
        // comes from the manager, so it must be stored there before a refresh.
        updateViewRaceInfo(season, m_manager!.SelectRaceInfo, m_manager.StartLaneAutoEntory);
    }
}
