/*
 * Shows the period ranking of the teams in tabs and loads further pages as the list is scrolled.
 * RankingPages holds tab and rows; it calls Request for a page and updateView to redraw, and
 * Gather has to create it before anything else uses it. Request also decides whether the ranking
 * can be shown at all and keeps that in m_is_over, which updateView turns into a message whose
 * button leaves the screen. The way back depends on the scene id that the opener passed.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;
using static Tavrin.Client.Menu.MenuWorldRanking;

namespace Tavrin.Client.Menu;

/// <summary>The teams' ranking of a period: the best, or those around the own team. More comes as the player scrolls.</summary>
[SceneBehaviour]
public sealed class MenuTeamBattleRanking : MenuScreen
{
    [SceneData]
    private UIImageContainer[] m_image_tab_list = [];

    [SceneData]
    private ReuseScrollList m_scroll_rect = null!;

    [SceneData]
    private TextTableText m_obj_no_data = null!;
    private RankingPages m_pages = null!;
    private MenuTeamManager m_manager = null!;
    private SceneID m_back_scene_id;

    /// <summary>The round has moved on meanwhile: there is nothing to see any more.</summary>
    private bool m_is_over;

    private sealed record Opening(MenuTeamManager? Manager, SceneID Back);

    /// <summary>
    /// 0 stands for a player without a team.
    /// </summary>
    private int OwnTeam => m_manager.TeamInfo?.userTeamId ?? 0;

    public static SceneRequest? ChangeScene(MenuTeamManager manager, SceneID back_scene_id) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattleRanking, new Opening(manager, back_scene_id));

    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = Take(opening?.Manager, m_scene_object);
        // Without an Opening the way back leads to the team top.
        m_back_scene_id = opening?.Back ?? SceneID.TeamTop;
        m_pages = new RankingPages(this, m_scroll_rect, Request, updateView, row => IsOwn((TeamBattleHijackPeriodRanking)row.Ranking));
        needs.Until(() => m_manager.CanSend);
        // A round that is over counts as a good answer although it brings no rows. The screen can
        // then open, and updateView explains with its message.
        needs.Then(() => needs.Answer((Action<bool> done) => m_pages.Load(has_rows => done(has_rows || m_is_over))));
        needs.Bar(MenuTeamBattleCommon.AddScene(m_manager, MenuTeamBattleCommon.CommonType.Ranking), static () => { });
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonClose });
    }

    protected override void Setup()
    {
        // The handler must be in place before updateView sets the item count.
        m_scroll_rect.OnUpdateItemAction = refreshLine;
        updateView();
    }

    /// <summary>
    /// The check for 0 keeps a row with team id 0 from being marked as own for a player without a
    /// team.
    /// </summary>
    private bool IsOwn(TeamBattleHijackPeriodRanking team) => OwnTeam != 0 && team.userTeamId == OwnTeam;

    private void Request(ScrollTabType tab, Direction direction, int page, Action<IEnumerable<Row>?> on_finished)
    {
        // Worked out anew for each page, so a round that ends while the player scrolls is noticed.
        // During Aggregate the ranking isn't requested either.
        m_is_over = !m_manager.CheckTeamBattle() || m_manager.GetTeamBattlePhaseType(false) == TeamBattlePhaseType.Aggregate;
        // Null reports that there is no list, while the empty list below is a valid answer without
        // rows: a player without a team has no neighbours to show.
        if (m_is_over || m_manager.TeamBattleTop is not { } round)
            on_finished(null);
        else if (tab == ScrollTabType.Peripheral && !m_manager.IsTeamJoin())
            on_finished([]);
        else
            m_manager.RequestTeamBattleRanking(round.periodId, (int)tab + 1, (int)direction, page, (code, rows) =>
            {
                m_is_over = CheckErrorCodeChangeTeamBattlePhase(code);
                on_finished(rows?.Select(Row.Of));
            });
    }

    private void updateView()
    {
        // Image 0 marks the chosen tab, image 1 the others.
        for (int i = 0; i < m_image_tab_list.Length; i++)
            m_image_tab_list[i].Index = i == (int)m_pages.Tab ? 0 : 1;
        m_scroll_rect.ItemCount = m_pages.Rows?.Count ?? 0;
        // The first reason that fits wins, and an empty text hides the label: a round that is
        // over, then a missing team in the tab around the own team, then whatever the pages
        // report.
        string instead =
            m_is_over ? "" // a window tells it
            : m_pages.Tab == ScrollTabType.Peripheral && !m_manager.IsTeamJoin() ? "TEXT_ID_UI_TEAM_NONE"
            : m_pages.TextInstead;
        m_obj_no_data.text = instead;
        m_obj_no_data.GameObject.SetActive(instead.Length > 0);
        if (m_is_over)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_BATTLE_RANKING_ERROR_NO_LIST", OnClickedButtonClose);
    }

    private void refreshLine(int index, GameObject item)
    {
        // The row may be gone by the time an item is refreshed; the item is then left as it was.
        if (m_pages.Rows?.ElementAtOrDefault(index)?.Ranking is TeamBattleHijackPeriodRanking team)
            item.GetComponent<MenuTeamBattleRankingPlate>()
                ?.SetArg(
                    new MenuTeamBattleRankingPlate.Arg
                    {
                        Ranking = team,
                        HigherRank = m_manager.TeamBattleHigherRank,
                        FlagOwn = IsOwn(team),
                        OnClickedButtonDetailTeam = OpenDetail,
                    }
                );
    }

    /// <summary>
    /// The dialog opens only when the search succeeded and left a team in the manager. Both of its
    /// callbacks lead to AskAnew, because a change of team affects the own row and the tab around
    /// it.
    /// </summary>
    private void OpenDetail(int team_id) => m_manager.RequestTeamSearchId(team_id, is_found =>
        {
            if (is_found && m_manager.TeamExtensionSearchId is { } found)
                OpenSceneTeamDetailDialogWithJoinButton(m_manager, found.team, found.teamBattle, (_, _) => AskAnew(), (_, _) => AskAnew());
        });

    /// <summary>The player may be in a team now.</summary>
    private void AskAnew() => m_manager.RequestTeamHome(_ => updateView(), pointcheck: false);

    /// <summary>Bound to the list: its ends bring the next page.</summary>
    public void OnChangededScrollPosition() => m_pages.OnScrolled();

    public void OnClickedButtonTab(int search_type)
    {
        // The buttons count from 1: button 2 chooses tab 1. A tap on the open tab is ignored, so
        // it isn't loaded again.
        if (search_type != (int)m_pages.Tab + 1)
            m_pages.Choose((ScrollTabType)(search_type - 1));
    }

    public void OnClickedButtonClose()
    {
        // Only the team info belongs to a phase of the battle, so only that way back asks for a
        // new phase first; a true answer means the player is already being led elsewhere.
        if (m_back_scene_id == SceneID.TeamBattleTeamInfo && m_manager.LeavesForNewPhase())
            return;
        SoundUtility.PlayMenuSE_TAPCANCEL();
        GoBack();
    }

    /// <summary>
    /// Takes the same way as the close button, but without the sound and without asking for a new
    /// phase.
    /// </summary>
    protected override bool TakeWayBack()
    {
        GoBack();
        return true;
    }

    private void GoBack()
    {
        // Scene ids other than these two lead to the team top.
        if (m_back_scene_id == SceneID.TeamBattleTeamInfo)
            MenuTeamBattleTeamInfo.ChangeScene(m_manager, 0);
        else if (m_back_scene_id == SceneID.TeamHome)
            MenuTeamHome.ChangeScene(m_manager);
        else
            MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
    }
}
