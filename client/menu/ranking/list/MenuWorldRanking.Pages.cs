/*
 * Gets the rows of a ranking from the server and turns each kind of answer into common rows.
 * m_ranking_type picks the request; the whole answer is stored by kind for the texts above the
 * list, while its rows go to the caller's callback. RankingPages holds the tab and rows on show,
 * and scrolling or a click on a tab is passed on to it.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

// Asking for rows. Only the season's rankings have tabs, and further pages while scrolling.
public sealed partial class MenuWorldRanking
{
    [SceneData]
    private ReuseScrollList m_scroll_rect = null!;

    [SceneData]
    private RectTransform m_parent_tap_group = null!;

    // By kind, for the player goes to and fro between the two of a season.
    private readonly Dictionary<RankingType, ApiTavrinResponse> m_result_response = [];
    private readonly Dictionary<RankingType, RankingData> m_ranking_data = [];
    private RankingPages m_pages = null!;

    private RankingDataList? ShownRows => m_pages.Rows;

    /// <summary>
    /// Created on first use and then kept, so a ranking that the player comes back to still has its
    /// pages.
    /// </summary>
    private RankingData getRankingData(RankingType kind) =>
        m_ranking_data.TryGetValue(kind, out RankingData? known) ? known : m_ranking_data[kind] = new RankingData();

    private void requestRanking(ScrollTabType tab, Direction direction, int page, Action<IEnumerable<Row>?> on_finished)
    {
        // Held in a local, so that a late answer is stored under the ranking it was asked for,
        // even if another one is on show by then.
        RankingType kind = m_ranking_type;
        // Requests take the tab as its enum value plus one, but the direction as it is: First 0,
        // Upper 1, Lower 2. The world and station requests use neither, nor the page.
        int type = (int)tab + 1;
        bool is_top = tab == ScrollTabType.Top;
        if (
            kind == RankingType.World
            && WorldManager is { SelectMapData: { } map } world
            && MenuWorldManager.GetTimeAttackData(map) is { } attack
        )
            world.RequestTimeAttackRankingOverallRank(map.raceWorldMapId, attack.raceWorldStageId, answer =>
                Take(answer, static got => got.timeAttackRankList.Select(Row.Of))
            );
        else if (kind == RankingType.UgcTimeAttack && StationRace is { } race)
            UgcUtility.RequestUgcTimeAttackRankingOverallRank(race.ugcId, (_, answer) =>
                Take(answer, static got => got.timeAttackRankList.Select(Row.Of))
            );
        else if (kind == RankingType.Class && SeasonManager is { } classes)
            classes.RequestSeasonClassRankingList(type, (int)direction, page, is_known =>
                Take(is_known ? classes.SeasonClassRankingList : null, got =>
                    (is_top ? got.topRankingList : got.peripheralRankingList).Select(Row.Of)
                )
            );
        else if (kind == RankingType.National && SeasonManager is { } nation)
            nation.RequestSeasonNationalRankingList(type, (int)direction, page, is_known =>
                Take(is_known ? nation.SeasonNationalRankingList : null, got =>
                    (is_top ? got.topRankingList : got.peripheralRankingList).Select(Row.Of)
                )
            );
        else
            on_finished(null);

        void Take<T>(T? answer, Func<T, IEnumerable<Row>> rows)
            where T : ApiTavrinResponse
        {
            // Stored before the callback, so that a view drawn from there finds the new answer. A
            // failure passes null on and leaves an earlier answer in place.
            if (answer is not null)
                m_result_response[kind] = answer;
            on_finished(answer is null ? null : rows(answer));
        }
    }

    public void OnChangededScrollPosition()
    {
        if (IsOfSeason)
            m_pages.OnScrolled();
    }

    public void OnClickedButtonTabGroupLeft() => onClickedTabGroup(ScrollTabType.Top);

    public void OnClickedButtolnTabGroupRight() => onClickedTabGroup(ScrollTabType.Peripheral);

    private void onClickedTabGroup(ScrollTabType tab)
    {
        // Ends first, so that the footer and rows are back to normal before the other tab's rows
        // come.
        rankingInvite.EndInviteMode();
        m_pages.Choose(tab);
    }
}
