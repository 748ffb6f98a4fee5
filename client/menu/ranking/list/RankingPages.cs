using static Tavrin.Client.Menu.MenuWorldRanking;

namespace Tavrin.Client.Menu;

/// <summary>
/// The list of a ranking with its two tabs, from the top and around the player. Further pages come while one scrolls; a page that has
/// failed is asked for again.
/// </summary>
/// <param name="ask">Fetches a page; its answer is null when that has failed.</param>
/// <param name="show">The rows have changed.</param>
internal sealed class RankingPages(Component screen, ReuseScrollList list, RankingPages.Ask ask, Action show, Func<Row, bool> is_own)
{
    public delegate void Ask(ScrollTabType tab, Direction direction, int page, Action<IEnumerable<Row>?> answered);

    /// <summary>A page is on its way, or the list is being moved: scrolling asks for nothing.</summary>
    private bool m_flag_not_request;
    private float m_prev_normalized_position = 1;

    public RankingData Data { get; set; } = new();
    public ScrollTabType Tab { get; private set; }
    public RankingDataList? Rows => Data.GetRankList(Tab);

    /// <summary>What stands in place of rows; empty while there are some, or on their way.</summary>
    public string TextInstead =>
        Rows is null
            ? m_flag_not_request
                ? ""
                : "TEXT_ID_UI_RANKING_REFUSED"
            : Rows.Count > 0
                ? ""
                : Tab == ScrollTabType.Peripheral
                    ? "TEXT_ID_UI_NO_OWN_RANKING"
                    : "TEXT_ID_UI_NO_RANKING";

    /// <summary>Makes sure that the tab has its first page.</summary>
    public void Load(Action<bool> on_finished)
    {
        if (Rows is null)
            Request(Direction.First, 0, on_finished);
        else
            on_finished(true);
    }

    public void OnScrolled()
    {
        float position = list.ScrollPos;
        if (m_flag_not_request || Data.NextPage(Tab, position) is not var (direction, page))
            return;
        RankingDataList rows = Rows!;
        int before = rows.Count;
        Request(direction, page, _ =>
        {
            show();
            if (direction == Direction.Upper && rows == Rows)
                list.StayBelow(rows.Count - before);
            Move(null);
        });
    }

    /// <summary>Goes on after a failure as well, with an empty list.</summary>
    public void Choose(ScrollTabType tab)
    {
        if (Tab == ScrollTabType.Top)
            m_prev_normalized_position = list.ScrollPos;
        Tab = tab;
        list.GetComponent<ScrollView>()?.StopMoving();
        SoundUtility.PlayMenuSE_GENERALPRESS();
        ShowTab();
    }

    /// <summary>Another ranking in the same list.</summary>
    public void Change(RankingData data)
    {
        Data = data;
        m_prev_normalized_position = 1;
        ShowTab();
    }

    private void ShowTab() =>
        Load(_ =>
        {
            show();
            Move(() =>
                list.ScrollPos =
                    Tab == ScrollTabType.Top ? m_prev_normalized_position
                    : Rows is { } rows && rows.FindIndex(row => is_own(row)) is >= 0 and var own
                        ? 1 - (float)own / Math.Max(1, rows.Count - 1)
                    : 1
            );
        });

    private void Request(Direction direction, int page, Action<bool> on_finished)
    {
        RankingData data = Data;
        ScrollTabType tab = Tab;
        m_flag_not_request = true;
        ask(tab, direction, page, rows =>
        {
            m_flag_not_request = false;
            if (screen == null)
                return;
            if (rows is not null)
                data.UpdateRankingList(tab, direction, rows);
            on_finished(rows is not null);
        });
    }

    /// <summary>The list has its new length a frame later, and reports the move one more later.</summary>
    private void Move(Action? move)
    {
        m_flag_not_request = true;
        MenuUtility.WaitCount(1, () =>
        {
            if (screen == null)
                return;
            move?.Invoke();
            MenuUtility.WaitCount(1, () => m_flag_not_request = false);
        });
    }
}
