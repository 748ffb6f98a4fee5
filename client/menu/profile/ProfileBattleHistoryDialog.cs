/*
 * Opens the history dialog for a racer or a team, depending on which constructor built the Arg.
 * Instantiate passes the Arg to SetUp, which stores it, picks the first page and, for a racer,
 * adds the page selector and the season figures. UpdateView then fills the page, and runs again
 * whenever the selector changes m_select_race_history_type. That field also decides which category
 * the history button asks for. The race records are read from the manager as they are at that
 * moment, so they should be fetched before the dialog is opened.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>What a player has done in races, one page for each kind, or what a team has done in its battles: places, a graph,
/// totals.</summary>
public sealed partial class ProfileBattleHistoryDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Profile/ProfileBattleHistoryDialog";

    /// <summary>
    /// The first three values must keep the order of s_titles, because the selector's index is cast
    /// to this type: index 1 becomes UserCup. TeamBattle lies past the titles and is set only by
    /// SetUp.
    /// </summary>
    public enum RaceHistoryType
    {
        OfficeRace,
        UserCup,
        FriendRace,
        TeamBattle,
    }

    /// <summary>
    /// The constructor decides the mode. A racer's Arg has a manager and no team history; a team's
    /// Arg sets IsTeam and leaves the manager null and the profile id empty.
    /// </summary>
    public sealed class Arg
    {
        public MenuProfileManager? MenuProfileManager { get; }
        public string TargetProfileId { get; } = "";
        public TeamBattleHistory? TeamBattleHistory { get; }

        /// <summary>Which period and round it is now.</summary>
        public int TeamBattlePeriodNo { get; }
        public int TeamBattleRoundNo { get; }
        public bool IsTeam { get; }

        /// <param name="manager">Has fetched the race records.</param>
        public Arg(MenuProfileManager manager, string target_profile_id) =>
            (MenuProfileManager, TargetProfileId) = (manager, target_profile_id);

        public Arg(TeamBattleHistory? history, int period_no, int round_no) =>
            (TeamBattleHistory, TeamBattlePeriodNo, TeamBattleRoundNo, IsTeam) = (history, period_no, round_no, true);
    }

    /// <summary>
    /// TIMES is the text key for a count and takes the number as its argument; NOTHING stands in
    /// for a value that is not there.
    /// </summary>
    private const string TIMES = "TEXT_ID_PLOFILE_RACE_TIMES",
        NOTHING = "---";
    private static readonly string[] s_titles = ["TEXT_ID_PLOFILE_MORVIK", "TEXT_ID_PLOFILE_EDITE_CUP", "TEXT_ID_PLOFILE_WITH_QRV"];

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_obj_side_select_parent = null!;

    [SceneData]
    private GameObject[] m_obj_racer_active_list = [],
        m_obj_season_cup_active_list = [];

    /// <summary>Points, prizes in a row, best place in a season; miles now and at best.</summary>
    [SceneData]
    private Label[] m_text_season_cup_class_info_list = [],
        m_text_season_cup_miles_list = [];

    [SceneData]
    private RectTransform m_rect_transform_racer_current_class = null!,
        m_rect_transform_racer_best_class = null!;

    [SceneData]
    private GameObject m_obj_racer_current_class = null!,
        m_obj_racer_best_class = null!;

    /// <summary>
    /// The total rows serve both ShowTotals and ShowTeam, and each of them sets all rows, so
    /// nothing stays from another page.
    /// </summary>
    [SceneData]
    private HistoryRow[] m_text_set_race_ranking_list = [],
        m_text_set_total_result_list = [];

    [SceneData]
    private Label m_text_title = null!,
        m_text_set_finish_rate = null!,
        m_text_graph_title = null!;

    [SceneData]
    private PlaceGraph m_graph_top5 = null!;

    [SceneData]
    private GameObject m_obj_history_button = null!;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    /// <summary>
    /// Set first thing in SetUp; the other instance methods rely on it.
    /// </summary>
    private Arg m_arg = null!;
    private RaceHistoryType m_select_race_history_type;

    /// <summary>
    /// Null for a team, or when the manager has no official record. Readers then fall back to 0, an
    /// empty list or a hidden row.
    /// </summary>
    private OfficialRaceHistoryInfo? Official => m_arg.MenuProfileManager?.OfficialRaceHistoryInfo;

    /// <summary>
    /// Gives null when the dialog could not be opened; otherwise it is already filled when the
    /// caller gets it.
    /// </summary>
    public static ProfileBattleHistoryDialog? Instantiate(Arg arg)
    {
        ProfileBattleHistoryDialog? made = OwnDialog.Open<ProfileBattleHistoryDialog>(TEMPLATE_PATH);
        made?.SetUp(arg);
        return made;
    }

    private void SetUp(Arg arg)
    {
        m_arg = arg;
        m_select_race_history_type = arg.IsTeam ? RaceHistoryType.TeamBattle : RaceHistoryType.OfficeRace;
        if (arg.IsTeam)
            m_text_title.Text = TextTable.GetText("TEXT_ID_UI_PAST_BATTLES");
        else
        {
            // The titles are copied into a new list, so the shared static array is not handed to
            // the selector.
            var pages = new SideSelect.Arg(title: "", 0, [.. s_titles], parent: m_obj_side_select_parent);
            pages.OnChanged.AddListener(index =>
            {
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
                m_select_race_history_type = (RaceHistoryType)index;
                UpdateView();
            });
            SideSelect.Instantiate(pages);
            // The season figures do not depend on the page, so they are filled once here and not
            // in UpdateView.
            ShowSeasons();
        }
        UpdateView();
    }

    private void ShowSeasons()
    {
        ShowClass(Official?.currentSeasonClass, m_rect_transform_racer_current_class, m_obj_racer_current_class);
        ShowClass(Official?.bestSeasonClass, m_rect_transform_racer_best_class, m_obj_racer_best_class);
        // 0 means no rank yet, also when there is no record, and is shown as dashes.
        int rank = Official?.bestSeasonRank ?? 0;
        string[] best =
        [
            (Official?.bestRacerPoint ?? 0).ToCommaString() + TextTable.GetText("TEXT_ID_PT"),
            TextTable.GetText("TEXT_ID_COUNT", (Official?.bestContinuousPrizeCount ?? 0).ToCommaString()),
            TextTable.GetText("TEXT_ID_RANK", rank == 0 ? "--" : rank.ToCommaString()),
        ];
        // The labels take the texts by position, so their order in the scene must follow this
        // array. Labels past the third are emptied.
        for (int i = 0; i < m_text_season_cup_class_info_list.Length; i++)
            m_text_season_cup_class_info_list[i].Text = best.ElementAtOrDefault(i) ?? "";
        // Needs two labels in the scene: the current miles first, then the best.
        m_text_season_cup_miles_list[0].Text = (Official?.currentSeasonMiles ?? 0).ToCommaString();
        m_text_season_cup_miles_list[1].Text = (Official?.bestSeasonMiles ?? 0).ToCommaString();
    }

    /// <summary>
    /// A class without an image counts as no class, so exactly one of place and nothing is shown.
    /// Each call with a class creates another ClassLayout, so this is meant to run once for a
    /// place.
    /// </summary>
    private static void ShowClass(ClassLevel? level, RectTransform place, GameObject nothing)
    {
        bool has_class = level is { image.Length: > 0 };
        place.GameObject.SetActive(has_class);
        nothing.SetActive(!has_class);
        if (has_class)
            ClassLayout.Instantiate(new ClassLayout.Arg(level!.image, place))?.RectTransform?.Fill();
    }

    /// <summary>
    /// Sets each part on or off anew rather than only what has changed, so it can run in any order
    /// of pages.
    /// </summary>
    private void UpdateView()
    {
        foreach (GameObject part in m_obj_racer_active_list)
            part.SetActive(!m_arg.IsTeam);
        foreach (GameObject part in m_obj_team_active_list)
            part.SetActive(m_arg.IsTeam);
        // Comes after the racer list, so for an object that is in both lists this condition has
        // the last word.
        foreach (GameObject part in m_obj_season_cup_active_list)
            part.SetActive(m_select_race_history_type == RaceHistoryType.OfficeRace);
        m_obj_history_button.SetActive(!m_arg.IsTeam);
        m_text_graph_title.Text = TextTable.GetText(
            m_arg.IsTeam ? "TEXT_ID_TEAM_BATTLE_HISTORY_GRAPH_TITLE" : "TEXT_ID_PLOFILE_50BATTLE_TEXT"
        );
        // The number of counts passed to ShowRaces decides how many place rows appear: five for
        // official and friend races, three for user cups. A missing record gives no rows, a rate
        // of 0 and an empty graph.
        switch (m_select_race_history_type)
        {
            case RaceHistoryType.OfficeRace:
                ShowRaces(
                    Official?.positionList,
                    Official?.finishRate ?? 0,
                    Official is not { } o ? [] : [o.firstCount, o.secondCount, o.thirdCount, o.fourthCount, o.fifthCount]
                );
                // A missing record makes these numbers null, which hides the rows. An empty unit
                // shows the bare number.
                ShowTotals(
                    ("TEXT_ID_PLOFILE_GP_ENTRY_TIMES", TIMES, Official?.totalRunCount),
                    ("TEXT_ID_PLOFILE_RACE_FIRST_TIMES", TIMES, Official?.totalFirstCount),
                    ("TEXT_ID_PLOFILE_RACE_WINNING_TIMES", TIMES, Official?.totalPrizeCount),
                    ("TEXT_ID_PLOFILE_TOTAL_SEASON_MAILES", "", Official?.totalSeasonMiles)
                );
                break;
            case RaceHistoryType.UserCup:
                UserCupRaceHistoryInfo? cups = m_arg.MenuProfileManager?.UserCupRaceHistoryInfo;
                ShowRaces(
                    cups?.positionList,
                    cups?.finishRate ?? 0,
                    cups is null ? [] : [cups.firstCount, cups.secondCount, cups.thirdCount]
                );
                ShowTotals(
                    ("TEXT_ID_PLOFILE_EDITE_CUP_ENTRY", TIMES, cups?.totalEntryCount),
                    ("TEXT_ID_PLOFILE_RACE_ENTRY_TIMES", TIMES, cups?.totalRunCount),
                    ("TEXT_ID_PLOFILE_EDITE_CUP_WIN_TIMES", TIMES, cups?.totalFirstCount),
                    ("TEXT_ID_PLOFILE_EDITE_CUP_WINNING_TIMES", TIMES, cups?.totalPrizeCount),
                    ("TEXT_ID_PLOFILE_SPONSOR_TIMES", TIMES, cups?.totalCreateCount),
                    ("TEXT_ID_PLOFILE_SPONSOR_RACE", "TEXT_ID_PLOFILE_SPONSOR_RACE_NUMBER", cups?.totalEntrantCount)
                );
                break;
            case RaceHistoryType.FriendRace:
                FriendRaceHistoryInfo? friends = m_arg.MenuProfileManager?.FriendRaceHistoryInfo;
                ShowRaces(
                    friends?.positionList,
                    friends?.finishRate ?? 0,
                    friends is null
                        ? []
                        : [friends.firstCount, friends.secondCount, friends.thirdCount, friends.fourthCount, friends.fifthCount]
                );
                ShowTotals(
                    ("TEXT_ID_PLOFILE_QRV_ENTRY_TIMES", TIMES, friends?.totalRunCount),
                    ("TEXT_ID_PLOFILE_QRV_WIN_TIMES", TIMES, friends?.totalFirstCount),
                    ("TEXT_ID_PLOFILE_QRV_WINNIG_TIMES", TIMES, friends?.totalPrizeCount)
                );
                break;
            case RaceHistoryType.TeamBattle:
                ShowTeam();
                break;
        }
        // Pages differ in how many rows they show, so the layout is brought up to date before the
        // scroll position is set; otherwise the position would be applied to the height of the
        // former page.
        App.Current.Interface.LayoutNow();
        m_scroll_rect.NormalizedPosition = m_scroll_rect.NormalizedPosition with { Y = 1 };
    }

    /// <summary>
    /// counts[i] is the number of races that ended in place i + 1, while places holds the single
    /// results for the graph.
    /// </summary>
    private void ShowRaces(List<int>? places, int finish_rate, int[] counts)
    {
        for (int i = 0; i < m_text_set_race_ranking_list.Length; i++)
            m_text_set_race_ranking_list[i]
                .Show(
                    i < counts.Length ? [TextTable.GetText("TEXT_ID_PLOFILE_RACE_RANK", i + 1), TextTable.GetText(TIMES, counts[i])] : null
                );
        // The rate comes in thousandths: 66667 becomes 66.67 and 50000 becomes 50. The decimal
        // type keeps halves exact, so 12345 is rounded up to 12.35.
        m_text_set_finish_rate.Text = TextTable.GetText("TEXT_ID_PLOFILE_EDITE_CUP_COMPLET_RATE", FinishRate(finish_rate));
        m_graph_top5.Show(places ?? []);
    }

    /// <param name="rate">Thousandths of a per cent.</param>
    internal static string FinishRate(int rate) =>
        Math.Round(rate / 1000m, 2, MidpointRounding.AwayFromZero).ToString("0.##", System.Globalization.CultureInfo.InvariantCulture);

    /// <summary>
    /// A row appears only if its number is not null, so 0 is still shown. Totals beyond the rows in
    /// the scene are dropped; the user cup page needs six.
    /// </summary>
    private void ShowTotals(params (string Title, string Unit, int? Number)[] totals)
    {
        for (int i = 0; i < m_text_set_total_result_list.Length; i++)
            m_text_set_total_result_list[i]
                .Show(
                    i < totals.Length && totals[i] is (var title, var unit, { } number)
                        ?
                        [
                            TextTable.GetText(title),
                            unit.Length == 0 ? number.ToCommaString() : TextTable.GetText(unit, number.ToCommaString()),
                        ]
                        : null
                );
    }

    public void OnClickedButtonRaceHistory()
    {
        // A team has no manager, so nothing is played or requested.
        if (m_arg.MenuProfileManager is not { } manager)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
        // Taken at the click, so changing the page while the request runs does not alter what was
        // asked for. The official page falls under the default case.
        int category = m_select_race_history_type switch
        {
            RaceHistoryType.UserCup => RaceCategory.USER_CUP,
            RaceHistoryType.FriendRace => RaceCategory.FRIEND,
            _ => RaceCategory.OFFICIAL,
        };
        // RaceResultsList is read only in the callback and only on success, once the request has
        // been answered. On failure no dialog is opened from here.
        manager.RequestUserProfileRaceHistory(m_arg.TargetProfileId, category, is_received =>
        {
            if (is_received)
                ProfileRaceHistoryDialog.Instantiate(manager.RaceResultsList);
        });
    }

    public void OnClickedButtonOk()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
        this.CloseDialog(m_animator);
    }
}

/// <summary>A row of texts; gone when there is nothing to say.</summary>
public sealed class HistoryRow : Component
{
    [SceneData]
    private Label[] m_text = [];

    /// <summary>
    /// Null hides the row and leaves its old texts. With fewer texts than labels the remaining
    /// labels keep what they had, so a given row should get the same number of texts each time;
    /// surplus texts are ignored.
    /// </summary>
    public void Show(string[]? texts)
    {
        GameObject.SetActive(texts is not null);
        for (int i = 0; i < m_text.Length && i < texts?.Length; i++)
            m_text[i].Text = texts[i];
    }
}
