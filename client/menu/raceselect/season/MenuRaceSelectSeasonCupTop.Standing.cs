/*
 * Fills the parts of the season cup screen that show the prize streak, the player's standing in
 * the class, and the progress of the season with the entry button. The three update methods are
 * called in turn from updateViewSeasonCup and take their numbers from the season data, treating a
 * missing season as zeros. Border works out which place matters to the player, and
 * updateViewClassInfo turns it into text. updateViewRaceInfo is also called from OnUpdate when an
 * entered race passes its deadline, and it sets m_can_enter, which OnUpdate reads.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Streaks, the class with the place to reach or to keep, and how far the season has come.
public sealed partial class MenuRaceSelectSeasonCupTop
{
    /// <summary>
    /// Names the looks of the entry button. The values from Enable on are used as indexes into
    /// m_sprite_entry_button, so their order must match the order of the sprites; Invalid stands
    /// for no sprite.
    /// </summary>
    public enum EntryButtonImageIndex
    {
        Invalid = -1,
        Enable,
        Completed,
        Impossible,
        Result,
        End,
        Num,
    }

    /// <summary>
    /// STREAK_ROW is how many streak marks fit in a row, and FEW and MANY are the bounds at which
    /// the mark sprite changes. A class value has to exceed TOP_CLASS to get the other title image.
    /// DOUBLE_STEP is the smallest rise in classes that is announced with a number.
    /// </summary>
    private const int STREAK_ROW = 5,
        FEW = 3,
        MANY = 7,
        TOP_CLASS = 700,
        DOUBLE_STEP = 2;

    [SceneData]
    private Label m_text_winning_streak = null!;

    [SceneData]
    private Label m_text_winning_streak_max = null!;

    [SceneData]
    private Label m_text_winning_streak_unit = null!;

    [SceneData]
    private Label m_text_winning_streak_max_unit = null!;

    /// <summary>
    /// One base per row of marks, first row first.
    /// </summary>
    [SceneData]
    private GameObject[] m_obj_winning_streak_image_base = [];

    /// <summary>
    /// The marks in order. Their number caps how many can be seen, while the text beside them still
    /// gives the full count.
    /// </summary>
    [SceneData]
    private Image[] m_image_winning_streak = [];

    /// <summary>
    /// Indexed 0 to 2: for a maximum of up to 3, of 4 to 6, and of 7 or more.
    /// </summary>
    [SceneData]
    private Sprite[] m_sprite_winning_streak = [];

    [SceneData]
    private GameObject m_obj_winning_streak_non = null!;

    [SceneData]
    private UIImageContainer m_image_title = null!;

    [SceneData]
    private UIImageContainer m_image_rank = null!;

    [SceneData]
    private Label m_text_rank = null!;

    [SceneData]
    private Label m_obj_text_rank_credit = null!;

    [SceneData]
    private GameObject m_obj_provisional = null!;

    [SceneData]
    private Label m_text_next_rank = null!;

    [SceneData]
    private Label m_text_next_higher_rank = null!;

    [SceneData]
    private Label m_text_next_value = null!;

    [SceneData]
    private Label m_text_next_status = null!;

    [SceneData]
    private Label m_text_class_point = null!;

    [SceneData]
    private RectTransform m_parent_class_layout = null!;

    [SceneData]
    private GameObject m_obj_next_class_base = null!;

    [SceneData]
    private GameObject m_obj_class_point_base = null!;

    [SceneData]
    private ClassRuler m_class_ruler = null!;

    /// <summary>
    /// Shown only while the season still has races; once it is over, m_text_race_info speaks in
    /// their place.
    /// </summary>
    [SceneData]
    private GameObject[] m_obj_entry_layout = [];

    [SceneData]
    private Label m_text_race_info = null!;

    [SceneData]
    private Label m_text_race_num = null!;

    [SceneData]
    private Label m_text_race_max = null!;

    [SceneData]
    private Image m_gauge_season = null!;

    [SceneData]
    private Label m_text_races_run = null!;

    [SceneData]
    private Label m_text_races_left = null!;

    [SceneData]
    private Label m_text_entry_on = null!;

    [SceneData]
    private Label m_text_entry_off = null!;

    [SceneData]
    private Label m_text_fastest_time = null!;

    [SceneData]
    private GameObject m_obj_lane_none = null!;

    [SceneData]
    private UIImageContainer m_image_lane = null!;

    [SceneData]
    private GameObject m_obj_lane_change = null!;

    [SceneData]
    private GameObject m_obj_entry_on = null!;

    [SceneData]
    private GameObject m_obj_entry_off = null!;

    [SceneData]
    private Image m_image_entry_button = null!;

    [SceneData]
    private Image m_image_entry_ef = null!;

    [SceneData]
    private Image m_image_entry_end_button = null!;

    [SceneData]
    private Sprite[] m_sprite_entry_button = [];

    /// <summary>
    /// The marks show the season's best streak, max, while the running one, current, appears only
    /// as a number. With max 6 and current 2, six marks get sprite 1, two rows are shown, and the
    /// texts read 2 and 6.
    /// </summary>
    private void updateViewWinningStreak(int max, int current)
    {
        Sprite? mark = m_sprite_winning_streak.ElementAtOrDefault(
            max <= FEW ? 0
            : max < MANY ? 1
            : 2
        );
        for (int i = 0; i < m_image_winning_streak.Length; i++)
        {
            m_image_winning_streak[i].Sprite = mark;
            m_image_winning_streak[i].GameObject.SetActive(i < max);
        }
        // Subtracting 1 keeps a full row from opening the next: 5 marks give 4 / 5 = 0, so one
        // row, and 6 give 5 / 5 = 1, so two. Division truncates toward zero, so a max of 0 also
        // leaves the first row's base visible.
        for (int row = 0; row < m_obj_winning_streak_image_base.Length; row++)
            m_obj_winning_streak_image_base[row].SetActive((max - 1) / STREAK_ROW >= row);
        m_text_winning_streak.ShowText(max < 1 ? "" : current.ToString());
        m_text_winning_streak_max.ShowText(max < 1 ? "" : max.ToString());
        m_text_winning_streak_unit.GameObject.SetActive(max >= 1);
        m_text_winning_streak_max_unit.GameObject.SetActive(max >= 1);
        // Each unit follows its own number, so a current streak of 1 can stand beside a maximum of
        // 4 with different wording.
        m_text_winning_streak_unit.Text = TextTable.GetText(
            current > 1 ? "TEXT_ID_SEASON_CUP_ON_A_WINNING_STREAK" : "TEXT_ID_SEASON_CUP_ON_A_WINNING_PRIZE"
        );
        m_text_winning_streak_max_unit.Text = TextTable.GetText(
            max > 1 ? "TEXT_ID_SEASON_CUP_WINNING_STREAK" : "TEXT_ID_SEASON_CUP_WINNING_PRIZE"
        );
        m_obj_winning_streak_non.SetActive(max < 1);
    }

    /// <summary>Which place the player has to reach, or not to lose, and what that means.</summary>
    internal readonly record struct Border(int Rank, string Status, int Steps)
    {
        /// <summary>
        /// Promotion is the goal for a ranked player who is clear of the demotion line, if there is
        /// a promotion line. With lines at 10 and 80, rank 30 gives place 10 to reach. Rank 80
        /// already counts as demoted and gives 79, the last place that keeps the class. Without a
        /// standing, or with neither rank nor demotion line, there is no border.
        /// </summary>
        public static Border? Of(SeasonClassRankingTop? standing)
        {
            if (standing is not { } at)
                return null;
            bool is_ranked = at.rank >= 1;
            if (is_ranked && (at.rankingDemotedLine <= 0 || at.rank < at.rankingDemotedLine) && at.rankingPromotedLine != 0)
                return new Border(
                    at.rankingPromotedLine,
                    "TEXT_ID_CLASS_UP",
                    at.seasonClassLevelUp >= DOUBLE_STEP ? at.seasonClassLevelUp : 0
                );
            // A ranked player in a class with neither line gets place -1 here. updateViewClassInfo
            // shows only places above 0, so the status then appears without a number.
            return is_ranked || at.rankingDemotedLine >= 1 ? new Border(at.rankingDemotedLine - 1, "TEXT_ID_MAINTAIN", 0) : null;
        }
    }

    /// <summary>
    /// Places ending in 1, 2 or 3 have their own text, except where the tens digit is 1: 21 takes
    /// the text for 1, while 11 and 112 take the general one.
    /// </summary>
    private static string OrdinalOf(int rank) =>
        rank % 10 is >= 1 and <= 3 && rank / 10 % 10 != 1 ? "TEXT_ID_UI_PLACE_UNIT_" + rank % 10 : "TEXT_ID_UI_PLACE_UNIT";

    private void updateViewClassInfo(ApiTavrinResponseSeasonInfo? season)
    {
        SeasonClassRankingTop? standing = season?.classRanking.FirstOrDefault();
        m_image_title.Index = MenuUtility.GetClassValue(season?.classLevel) > TOP_CLASS ? 1 : 0;
        int rank = standing?.rank ?? 0;
        // Only the first places have an image, as many as m_image_rank holds. Other ranks appear
        // as a number with its ordinal, and an unranked player sees "--".
        bool has_image = rank >= 1 && rank <= m_image_rank.Count;
        if (has_image)
            m_image_rank.Index = rank - 1;
        m_image_rank.GameObject.SetActive(has_image);
        m_text_rank.Text = rank >= 1 ? rank.ToCommaString() : "--";
        m_text_rank.GameObject.SetActive(!has_image);
        m_obj_text_rank_credit.ShowText(has_image || rank < 1 ? "" : TextTable.GetText(OrdinalOf(rank)));
        m_obj_provisional.SetActive(rank > 0);

        Border? border = Border.Of(standing);
        m_text_next_rank.ShowText(border is { Rank: > 0 } ? border.Value.Rank.ToCommaString() : "");
        // Stays visible when there is no standing at all, but is hidden when a standing exists
        // that yields no border.
        m_text_next_higher_rank.GameObject.SetActive(border is not null || standing is null);
        m_text_next_value.ShowText(border is { Steps: > 0 } ? TextTable.GetText("TEXT_ID_UI_CLASSES_NOW", border.Value.Steps) : "");
        m_text_next_status.Text = TextTable.GetText(border?.Status ?? "");
        m_obj_next_class_base.SetActive(border is not null);
        m_text_class_point.Text = (season?.racerPoint ?? 0).ToCommaString();
        m_class_ruler.Show(standing);
        // The layout is created only while its parent is empty; otherwise every refresh of the
        // view would add another one on top.
        if (season?.classLevel is { image.Length: > 0 } level && m_parent_class_layout.ChildCount == 0)
            ClassLayout.Instantiate(new ClassLayout.Arg(level.image, m_parent_class_layout));
        MenuUtility.WaitLayoutForRebuild(m_obj_class_point_base, 1);
    }

    private void updateViewRaceInfo(ApiTavrinResponseSeasonInfo? season, RaceInfo? race, int lane)
    {
        long now = TimeUtility.GetNowUnixTime();
        // With no season the comparison with null is false, so the second half isn't evaluated.
        bool is_aggregating = season?.finalAggregateStartAt > 0 && season.finalAggregateStartAt < now;
        // An entered machine past the deadline is waiting, which closes the entry even if more
        // races follow. Otherwise a further schedule keeps it open after the deadline of this
        // race.
        bool is_waiting = IsWaitingForRace(race),
            is_open = race is not null && !is_waiting && (race.isExistNextSchedule || now < race.entryDeadlineTimestamp);
        // The order decides: waiting is tested before closed, because a waiting race is never open
        // and would otherwise look like the end.
        EntryButtonImageIndex face =
            race is null ? EntryButtonImageIndex.Invalid
            : is_waiting ? EntryButtonImageIndex.Completed
            : !is_open ? EntryButtonImageIndex.End
            : m_manager!.IssetAutoEntry ? EntryButtonImageIndex.Completed
            : EntryButtonImageIndex.Enable;
        m_text_fastest_time.Text = TextTable.GetText("TEXT_ID_FASTEST", RaceUtility.RaceTimeToString(season?.courseRecord ?? -1));

        foreach (GameObject of_race in m_obj_entry_layout)
            of_race.SetActive(!IsOver);
        m_text_race_info.ShowText(IsOver ? TextTable.GetText(is_aggregating ? "TEXT_ID_GP_RACE_AGGREGATE" : "TEXT_ID_GP_RACE_END") : "");
        m_text_race_num.Text = (season?.raceIndex ?? 0).ToString();
        m_text_race_max.Text = "/" + (season?.allScheduleNum ?? 0);
        int all = season?.allScheduleNum ?? 0,
            left = season?.remainingScheduleNum ?? 0;
        // With 20 races and 5 left the gauge stands at 15 / 20 = 0.75. The cast prevents integer
        // division, and the test for all prevents a division by zero.
        m_gauge_season.FillAmount = all < 1 ? 0 : (float)(all - left) / all;
        m_text_races_run.Text = TextTable.GetText("TEXT_ID_UI_SEASON_RACES_RUN", all - left);
        m_text_races_left.Text = TextTable.GetText("TEXT_ID_UI_SEASON_RACES_LEFT", left);
        m_obj_lane_none.SetActive(!IsOver && lane < 1);
        // Lanes count from 1 and images from 0, so lane 3 uses image 2. A lane below 1 means none
        // is chosen, and the index is left untouched.
        if (lane >= 1)
            m_image_lane.Index = lane - 1;
        m_image_lane.GameObject.SetActive(!IsOver && lane >= 1);
        m_obj_lane_change.SetActive(!IsOver && m_manager!.IssetAutoEntry);

        // OnUpdate calls this method when m_can_enter is true and the race has begun to wait. That
        // call makes is_open false and clears the flag, so the refresh happens once and not on
        // each update.
        m_can_enter = is_open;
        m_text_entry_on.Text = TextTable.GetText(m_manager!.IssetAutoEntry ? "TEXT_ID_UI_CUP_CHANGE_MACHINE" : "TEXT_ID_EXECUTE_ENTRY");
        m_text_entry_off.Text = TextTable.GetText(is_waiting ? "TEXT_ID_UI_ENTERED" : "TEXT_ID_EXECUTE_ENTRY");
        m_obj_entry_on.SetActive(is_open);
        m_obj_entry_off.SetActive(!is_open);
        // Cast to uint, Invalid (-1) becomes the largest value and fails the length test, so one
        // comparison covers both ends and the images get no sprite.
        Sprite? sprite = (uint)face < (uint)m_sprite_entry_button.Length ? m_sprite_entry_button[(int)face] : null;
        m_image_entry_button.Sprite = sprite;
        m_image_entry_ef.Sprite = sprite;
        m_image_entry_end_button.Sprite = sprite;
    }
}
