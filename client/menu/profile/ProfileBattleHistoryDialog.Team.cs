/*
 * Fills the team page of the dialog from the TeamBattleHistory in m_arg, when UpdateView calls
 * ShowTeam. The periods are flattened into one array of rounds, and the same index then stands for
 * the same round in the text rows, the bars and the line of places. ShowPoints scales and fills
 * the bars before the line is drawn, because PlaceGraph takes its horizontal positions from them.
 * Without a history the lists are empty, so rows and bars are hidden and the totals show the mark
 * for nothing.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// A team's battles: the rounds of the last periods.
public sealed partial class ProfileBattleHistoryDialog
{
    /// <summary>Points of a first place on one of four courses.</summary>
    private const int STEP = 40;

    /// <summary>
    /// Upper limit for the steps of the point scale; higher points widen the step instead. With the
    /// zero line, a full scale takes six labels.
    /// </summary>
    private const int MOST_STEPS = 5;

    [SceneData]
    private GameObject[] m_obj_team_active_list = [];

    /// <summary>
    /// The lengths of these arrays limit how many rounds, periods and course places are listed;
    /// rows left over are hidden.
    /// </summary>
    [SceneData]
    private HistoryRow[] m_text_team_battle_round_list = [],
        m_text_team_battle_ranking_list = [],
        m_text_set_course_ranking_list = [];

    [SceneData]
    private GameObject m_obj_team_places = null!,
        m_obj_course_places = null!;

    [SceneData]
    private PlaceGraph m_graph_team = null!;

    /// <summary>
    /// Bar i belongs to round i and is also the column under which PlaceGraph puts that round's
    /// place.
    /// </summary>
    [SceneData]
    private HistoryBar[] m_obj_team_battle_graph_gauge = [];

    /// <summary>From below; the first is zero.</summary>
    [SceneData]
    private Label[] m_text_team_battle_graph_point = [];

    private void ShowTeam()
    {
        // Each round is paired with its period, since round numbers are compared and labelled
        // together with the period number. The order is that of the history's lists.
        List<TeamBattlePeriodHistory> periods = m_arg.TeamBattleHistory?.lastPeriodHistoryList ?? [];
        (TeamBattlePeriodHistory Period, TeamBattleRoundHistory Round)[] rounds =
        [
            .. periods.SelectMany(static period => period.roundList.Select(round => (period, round))),
        ];
        for (int i = 0; i < m_text_team_battle_round_list.Length; i++)
            m_text_team_battle_round_list[i]
                .Show(
                    i < rounds.Length && rounds[i] is var (period, round)
                        ?
                        [
                            TextTable.GetText("TEXT_ID_COURS", period.periodNo),
                            TextTable.GetText("TEXT_ID_ROUND", round.roundNo),
                            RankText(round.rank),
                            PointText(round.point),
                            TextTable.GetText(TIMES, OrNothing(round.bestRecordSaveCount)),
                        ]
                        : null
                );
        for (int i = 0; i < m_text_team_battle_ranking_list.Length; i++)
            m_text_team_battle_ranking_list[i]
                .Show(
                    periods.ElementAtOrDefault(i) is { } period
                        ? [TextTable.GetText("TEXT_ID_COURS", period.periodNo), RankText(period.rank), PointText(period.point)]
                        : null
                );
        // Has to come before the line graph: it switches bars on and off, and PlaceGraph lays out
        // the interface and then measures their centres.
        ShowPoints(rounds);
        // Limited by the text rows, not by the bars. There must be at least as many bars as rows,
        // because PlaceGraph looks up a column by the index of each round that has a place.
        int shown = Math.Min(rounds.Length, m_text_team_battle_round_list.Length);
        m_obj_team_places.SetActive(shown > 1); // a line needs two
        if (shown > 1)
            m_graph_team.Show([.. rounds.Take(shown).Select(static entry => entry.Round.rank)], m_obj_team_battle_graph_gauge);

        TeamBattleTotalHistory? total = m_arg.TeamBattleHistory?.totalHistory;
        // With no totals the comparison with null is false, so the part is hidden as it is for an
        // empty list.
        m_obj_course_places.SetActive(total?.courseRankingCountList.Count > 0);
        for (int i = 0; i < m_text_set_course_ranking_list.Length; i++)
            m_text_set_course_ranking_list[i]
                .Show(
                    total?.courseRankingCountList.ElementAtOrDefault(i) is { } course
                        ?
                        [
                            TextTable.GetText("TEXT_ID_TEAM_BATTLE_HISTORY_COURSE_RANK", course.rank),
                            TextTable.GetText(TIMES, course.count),
                        ]
                        : null
                );
        // Each entry is title key, unit key and number text. A best rank of 0 counts as none,
        // while an entry count of 0 is shown as 0; only a missing total turns it into -1 and so
        // into the mark for nothing.
        string[][] totals =
        [
            [
                "TEXT_ID_TEAM_BATTLE_HISTORY_RANKING_MAX",
                "TEXT_ID_PLOFILE_GRAPH_RANK",
                total?.bestPeriodRank is > 0 and var best ? OrNothing(best) : NOTHING,
            ],
            ["TEXT_ID_TEAM_BATTLE_HISTORY_ENTRY_TIMES", TIMES, OrNothing(total?.entryCount ?? -1)],
        ];
        // These rows are shared with the race pages. Rows past the two totals get null and
        // disappear.
        for (int i = 0; i < m_text_set_total_result_list.Length; i++)
            m_text_set_total_result_list[i]
                .Show(
                    totals.ElementAtOrDefault(i) is [var title, var unit, var number]
                        ? [TextTable.GetText(title), TextTable.GetText(unit, number)]
                        : null
                );
    }

    /// <summary>
    /// Negative means that there is no value; zero is a real number and is shown.
    /// </summary>
    private static string OrNothing(int number) => number < 0 ? NOTHING : number.ToCommaString();

    private static string PointText(int point) =>
        TextTable.GetText("TEXT_ID_TEAM_BATTLE_POINT", point < 0 ? NOTHING : point.ToCommaString());

    /// <summary>
    /// Places start at 1, so 0 and below show the mark for nothing. 1 to 3 have texts of their own,
    /// and from 4 on the number is put into a common text.
    /// </summary>
    private static string RankText(int rank) =>
        rank switch
        {
            < 1 => NOTHING,
            1 => TextTable.GetText("TEXT_ID_RANK_1ST"),
            2 => TextTable.GetText("TEXT_ID_RANK_2ND"),
            3 => TextTable.GetText("TEXT_ID_RANK_3RD"),
            _ => TextTable.GetText("TEXT_ID_RANK_TH", rank),
        };

    /// <summary>How many points a line of the scale stands for, and how many lines there are.</summary>
    internal static (int Step, int Count) PointScale(int most)
    {
        // Rounds up to a multiple of STEP so that MOST_STEPS steps reach the highest points. For
        // 450, (450 + 199) / 200 is 3, so a step is 120; then (450 + 119) / 120 gives 4 steps, and
        // the scale ends at 480. With no points the step is 40 and the count 1, which keeps later
        // divisions by the count away from zero.
        int step = Math.Max(STEP, (most + STEP * MOST_STEPS - 1) / (STEP * MOST_STEPS) * STEP);
        return (step, Math.Max(1, (most + step - 1) / step));
    }

    /// <summary>
    /// Labels and bars use the same step and count, so a bar's top can be read against the labels.
    /// The scale is set by the highest of all rounds, including those that have no bar.
    /// </summary>
    private void ShowPoints((TeamBattlePeriodHistory Period, TeamBattleRoundHistory Round)[] rounds)
    {
        (int step, int count) = PointScale(rounds.Select(static entry => entry.Round.point).DefaultIfEmpty().Max());
        // Label i stands at i / count of the height: with 4 steps of 120, label 1 reads 120 at a
        // quarter. Labels above the last step are hidden.
        for (int i = 0; i < m_text_team_battle_graph_point.Length; i++)
        {
            Label label = m_text_team_battle_graph_point[i];
            label.GameObject.SetActive(i <= count);
            label.Text = PointText(step * i);
            HistoryBar.SetHeight(label.RectTransform!, (float)i / count);
        }
        for (int i = 0; i < m_obj_team_battle_graph_gauge.Length; i++)
        {
            HistoryBar bar = m_obj_team_battle_graph_gauge[i];
            bar.GameObject.SetActive(i < rounds.Length);
            if (i >= rounds.Length)
                continue;
            (TeamBattlePeriodHistory period, TeamBattleRoundHistory round) = rounds[i];
            // Tuples compare the period first and the round only when the periods are equal. If it
            // is now period 4, round 3, then (4, 2) is negative, (4, 3) is zero and (5, 1) is
            // positive. A round still to come is therefore never marked as missed, and the current
            // one is marked as now only if the team has entered.
            int age = (period.periodNo, round.roundNo).CompareTo((m_arg.TeamBattlePeriodNo, m_arg.TeamBattleRoundNo));
            bar.Show(
                TextTable.GetText("TEXT_ID_TEAM_BATTLE_HISTORY_GRAPH_C_R", period.periodNo, round.roundNo),
                round.point / (float)(step * count),
                !round.isEntry && age <= 0,
                round.isEntry && age == 0
            );
        }
    }
}

/// <summary>A round's points as a bar.</summary>
public sealed class HistoryBar : Component
{
    [SceneData]
    private Label m_text_round = null!;

    [SceneData]
    private RectTransform m_bar = null!;

    [SceneData]
    private GameObject m_obj_not_entry = null!,
        m_obj_now = null!;

    public void Show(string round, float share, bool is_not_entry, bool is_now)
    {
        m_text_round.Text = round;
        // Only the upper anchor moves, so the bar grows from its own lower edge. 450 points on a
        // scale to 480 give about 0.94; negative points are clamped to an empty bar.
        m_bar.AnchorMax = m_bar.AnchorMax with { Y = Math.Clamp(share, 0, 1) };
        m_obj_not_entry.SetActive(is_not_entry);
        m_obj_now.SetActive(is_now);
    }

    /// <param name="share">Of the parent's height, from below.</param>
    internal static void SetHeight(RectTransform node, float share)
    {
        // Both anchors get the same height, so the node sits on that line and does not stretch
        // with its parent. PlaceGraph places its guides with this as well.
        node.AnchorMin = node.AnchorMin with { Y = share };
        node.AnchorMax = node.AnchorMax with { Y = share };
    }
}
