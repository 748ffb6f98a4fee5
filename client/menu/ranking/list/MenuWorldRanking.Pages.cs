using System.Collections;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

// Asking for rows. Only the season's rankings have tabs, and further pages while scrolling.
public sealed partial class MenuWorldRanking
{
    [SceneData] private ReuseScrollList m_scroll_rect = null!;
    [SceneData] private RectTransform m_parent_tap_group = null!;

    // By kind, for the player goes to and fro between the two of a season.
    private readonly Dictionary<RankingType, ApiTavrinResponse> m_result_response = [];
    private readonly Dictionary<RankingType, RankingData> m_ranking_data = [];
    private ScrollTabType m_scroll_tab_type;
    /// <summary>A page is on its way, or the list is being moved: scrolling asks for nothing.</summary>
    private bool m_flag_not_request;
    private float m_prev_normalized_position = 1;

    private RankingDataList? ShownRows => getRankingData(m_ranking_type).GetRankList(m_scroll_tab_type);

    private RankingData getRankingData(RankingType kind) => m_ranking_data.TryGetValue(kind, out RankingData? known) ? known : m_ranking_data[kind] = new RankingData();

    private void requestRanking(ScrollTabType tab, Direction direction, int page, Action<bool> on_finished)
    {
        RankingType kind = m_ranking_type;
        int type = (int)tab + 1;
        bool is_top = tab == ScrollTabType.Top;
        m_flag_not_request = true;
        if (kind == RankingType.World && WorldManager is { SelectMapData: { } map } world && MenuWorldManager.GetTimeAttackData(map) is { } attack)
            world.RequestTimeAttackRankingOverallRank(map.raceWorldMapId, attack.raceWorldStageId, answer => Take(answer, static got => got.timeAttackRankList.Select(Row.Of)));
        else if (kind == RankingType.UgcTimeAttack && StationRace is { } race)
            UgcUtility.RequestUgcTimeAttackRankingOverallRank(race.ugcId, (_, answer) => Take(answer, static got => got.timeAttackRankList.Select(Row.Of)));
        else if (kind == RankingType.Class && SeasonManager is { } classes)
            classes.RequestSeasonClassRankingList(type, (int)direction, page,
                is_known => Take(is_known ? classes.SeasonClassRankingList : null, got => (is_top ? got.topRankingList : got.peripheralRankingList).Select(Row.Of)));
        else if (kind == RankingType.National && SeasonManager is { } nation)
            nation.RequestSeasonNationalRankingList(type, (int)direction, page,
                is_known => Take(is_known ? nation.SeasonNationalRankingList : null, got => (is_top ? got.topRankingList : got.peripheralRankingList).Select(Row.Of)));
        else Take<ApiTavrinResponse>(null, static _ => []);

        void Take<T>(T? answer, Func<T, IEnumerable<Row>> rows) where T : ApiTavrinResponse
        {
            m_flag_not_request = false;
            if (IsDestroyed) return;
            if (answer is not null)
            {
                m_result_response[kind] = answer;
                getRankingData(kind).UpdateRankingList(tab, direction, rows(answer));
            }
            on_finished(answer is not null);
        }
    }

    public void OnChangededScrollPosition()
    {
        float position = m_scroll_rect.ScrollPos;
        if (!IsOfSeason || m_flag_not_request || getRankingData(m_ranking_type).NextPage(m_scroll_tab_type, position) is not var (direction, page)) return;
        RankingDataList rows = ShownRows!;
        int before = rows.Count;
        requestRanking(m_scroll_tab_type, direction, page, _ =>
        {
            updateView();
            // What was seen stays where it was, though rows have come above it.
            MoveList(direction == Direction.Upper ? () => m_scroll_rect.ScrollPos = position * before / rows.Count : null);
        });
    }

    public void OnClickedButtonTabGroupLeft() => onClickedTabGroup(ScrollTabType.Top);
    public void OnClickedButtolnTabGroupRight() => onClickedTabGroup(ScrollTabType.Peripheral);

    private void onClickedTabGroup(ScrollTabType tab)
    {
        if (m_scroll_tab_type == ScrollTabType.Top) m_prev_normalized_position = m_scroll_rect.ScrollPos;
        m_scroll_tab_type = tab;
        m_scroll_rect.GetComponent<ScrollView>()?.StopMoving();
        SoundUtility.PlayMenuSE_GENERALPRESS();
        WhenTabIsLoaded(() =>
        {
            rankingInvite.EndInviteMode();
            updateView();
            MoveList(setupScrollListNormalize);
        });
    }

    /// <summary>Goes on after a failure as well, with an empty list.</summary>
    private void WhenTabIsLoaded(Action then)
    {
        if (ShownRows is null) requestRanking(m_scroll_tab_type, Direction.First, 0, _ => then());
        else then();
    }

    /// <summary>The list has its new length a frame later, and reports the move one more later.</summary>
    private void MoveList(Action? move)
    {
        StartRoutine(Move());

        IEnumerator Move()
        {
            m_flag_not_request = true;
            yield return null;
            move?.Invoke();
            yield return null;
            m_flag_not_request = false;
        }
    }

    private void setupScrollListNormalize()
    {
        if (m_scroll_tab_type == ScrollTabType.Top) m_scroll_rect.ScrollPos = m_prev_normalized_position;
        else m_scroll_rect.ScrollPos = ShownRows is { } rows && rows.FindIndex(IsOwn) is >= 0 and var own ? 1 - (float)own / Math.Max(1, rows.Count - 1) : 1;
    }
}
