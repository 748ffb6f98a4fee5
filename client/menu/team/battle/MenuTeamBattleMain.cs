/*
 * Lists the teams of the current round as plates and, for the chosen plate, the times on that
 * team's course. Gather fetches the round ranking before the screen is shown, Setup picks the
 * first team and starts the chat, and updateView redraws everything from the manager's lists. The
 * choice is held as an index, so it has to be looked up again by team id whenever a new list
 * arrives. Most actions ask LeavesForNewPhase first and stop when it returns true, because the
 * screen is then being left.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>The teams of a round: how they stand, and the times on the course that each defends.</summary>
[SceneBehaviour]
public sealed class MenuTeamBattleMain : MenuScreen
{
    /// <summary>Attack, counting, result.</summary>
    [SceneData]
    private GameObject[] m_image_phase = [];

    [SceneData]
    private Label m_text_closeat = null!,
        m_text_course_name = null!;

    [SceneData]
    private MenuTeamBattleTeamButton[] m_obj_team_plate_list = [];

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject m_obj_no_data = null!,
        m_obj_update = null!;
    private MenuTeamManager m_manager = null!;
    /// <summary>
    /// The index counts within TeamBattleRoundRankingList; m_team_id is only the team to choose at
    /// the start, with 0 for none known.
    /// </summary>
    private int m_select_team_index,
        m_team_id;

    private sealed record Opening(MenuTeamManager Manager, int TeamId);

    /// <summary>
    /// Null when the list is missing or shorter than the index, so its readers fall back to an
    /// empty name, no lines or team id 0.
    /// </summary>
    private TeamBattleHijackRoundRanking? Selected => m_manager.TeamBattleRoundRankingList?.ElementAtOrDefault(m_select_team_index);

    /// <param name="team_id">The team that is chosen at first; 0 = the one that was looked at last.</param>
    public static SceneRequest? ChangeScene(MenuTeamManager manager, int team_id = 0) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattleMain, new Opening(manager, team_id));

    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = Take(opening?.Manager, m_scene_object);
        m_team_id = opening?.TeamId ?? 0;
        // ChangeScene gives 0 when the caller names no team. If no team was looked at either, the
        // id stays 0, and Select falls back to the first team unless one has that id.
        if (m_team_id == 0)
            m_team_id = m_manager.TeamBattleTeamInfo?.userTeamId ?? 0;
        SetTeamBattleBgm(true);
        // No request, bar or footer is asked for in this case. Setup then calls LeavesForNewPhase
        // before it draws anything.
        if (m_manager.HasNewPhase)
            return; // of which the player hears first
        needs.Until(() => m_manager.CanSend);
        // Runs once the manager can send. Only SUCCESS_RESULT counts as a good answer; without a
        // round the request goes out with round id 0.
        needs.Then(() =>
            needs.Answer(
                (Action<bool> done) =>
                    m_manager.RequestTeamBattleRoundRankingList(m_manager.TeamBattleTop?.roundId ?? 0, code =>
                        done(code == ErrorCode.SUCCESS_RESULT)
                    )
            )
        );
        needs.Bar(MenuTeamBattleCommon.AddScene(m_manager, MenuTeamBattleCommon.CommonType.TeamBattle), static () => { });
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_TEAM_BATTLE_ENTRANCE_DECIDE",
                on_execute = OnClickedButtonDecide,
                flag_stop_chat = false,
            }
        );
    }

    /// <summary>
    /// Gives no manager along, unlike the close button. The result tells whether a scene change
    /// could be asked for at all.
    /// </summary>
    protected override bool TakeWayBack() => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false) is not null;

    protected override void OnDestroyed() => ForgetChat();

    protected override void Setup()
    {
        // Has to come first: Gather may have returned early for a new phase, and then no ranking
        // was requested for this screen.
        if (m_manager.LeavesForNewPhase())
            return;
        Show();
        // The index must be set before updateView, which reads it for the plates, the course name
        // and the list.
        Select(m_team_id);
        m_manager.StartChat(updateView);
        updateView();
        if (m_manager.CurrentTeamBattlePhaseType == TeamBattlePhaseType.Attack)
            ExecuteBattleTutorial();
    }

    /// <summary>The teams change places meanwhile.</summary>
    private void Select(int? team_id) =>
        m_select_team_index = Math.Max(0, m_manager.TeamBattleRoundRankingList?.FindIndex(ranking => ranking.userTeamId == team_id) ?? 0);

    /// <summary>A lesson of the battle may end with a page.</summary>
    internal static void ExecuteBattleTutorial() =>
        MenuTutorialManager.ExecuteTutorial(
            (_, _, _, flag_webview) =>
            {
                // The page is opened only if the tutorial reports one; the tutorial is cleared in
                // either case.
                if (flag_webview)
                    SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.WebView, URLList.Destination.TeamBattle);
                MenuTutorialManager.ClearTutorial(null);
            }
        );

    private void updateView()
    {
        // This also runs as a callback of the chat and of the ranking request, and either may
        // answer after the screen has been destroyed.
        if (this == null)
            return;
        TeamBattlePhaseType phase = m_manager.CurrentTeamBattlePhaseType;
        GetComponentInChildren<ListKeeper>(includeInactive: true)?.Say(m_manager.TeamBattleKeeper);
        // Relies on Attack, Aggregate and Result following each other in the enum. With Attack =
        // 3, picture 0 shows in phase 3, picture 1 in phase 4 and picture 2 in phase 5; in other
        // phases all are hidden.
        for (int i = 0; i < m_image_phase.Length; i++)
            m_image_phase[i].SetActive(phase == TeamBattlePhaseType.Attack + i);
        m_obj_update.SetActive(phase == TeamBattlePhaseType.Attack);
        for (int i = 0; i < m_obj_team_plate_list.Length; i++)
        {
            MenuTeamBattleTeamButton plate = m_obj_team_plate_list[i];
            // Plates are filled from the total ranking, while Selected reads the round ranking
            // with the same index. Both lists therefore need the teams in the same order, or the
            // marked plate and the times below would belong to different teams. Plates beyond the
            // end of the list are hidden.
            TeamBattleHijackTotalRoundRanking? team = m_manager.TeamBattleTotalRoundRankingList?.ElementAtOrDefault(i);
            plate.GameObject.SetActive(team is not null);
            if (team is null)
                continue;
            plate.ChangeInfo(
                i,
                team.userTeamId == m_manager.TeamInfo?.userTeamId,
                team.rank,
                team.point,
                team.emblem,
                team.shortName,
                OnClickedButtonSelectTeam
            );
            plate.ChangeSelectFlag(i == m_select_team_index);
        }
        m_text_course_name.Text = Selected?.courseName ?? "";
        ReuseScrollList list = m_scroll_rect.GetComponent<ReuseScrollList>()!;
        // The handler is set before the count, so that lines which are built on the new count
        // already have it.
        list.OnUpdateItemAction = updateItem;
        list.ItemCount = Selected?.rankingList.Count ?? 0;
        m_obj_no_data.SetActive(list.ItemCount < 1);
    }

    private void updateItem(int index, GameObject item)
    {
        if (Selected?.rankingList.ElementAtOrDefault(index) is { } line)
            item.GetComponent<MenuTeamBattleRacerPlate>()
                ?.ChangeInfo(m_manager.TeamBattleTop?.roundId ?? 0, line, (round_id, profile_id, team_id) =>
                    InstantiateTeamBattleRankingDetailDialog(m_manager, round_id, profile_id, team_id, on_selected_detail: null)
                );
    }

    /// <summary>Phases end on the hour: who waits here hears of the next one.</summary>
    protected override void OnNewHour() => m_manager.LeavesForNewPhase();

    /// <summary>
    /// Only Attack has a countdown; in other phases the label is emptied on each update.
    /// </summary>
    protected override void OnUpdate() =>
        m_text_closeat.Text = m_manager is { CurrentTeamBattlePhaseType: TeamBattlePhaseType.Attack }
            ? MenuUtility.GetTimeLimitText(m_manager.GetTeamBattleCloseatTimestamp(TeamBattlePhaseType.Attack), flag_second: false)
            : "";

    public void OnClickedButtonSelectTeam(int index)
    {
        // A tap on the plate that is chosen already does nothing, and does not ask for a new phase
        // either.
        if (m_select_team_index == index || m_manager.LeavesForNewPhase())
            return;
        m_select_team_index = index;
        updateView();
    }

    public void OnClickedButtonUpdateRanking()
    {
        if (
            m_manager.LeavesForNewPhase()
            || m_manager is not { CurrentTeamBattlePhaseType: TeamBattlePhaseType.Attack, TeamBattleTop: { } round }
        )
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The team id is kept instead of the index because the new list may have another order. If
        // the team stood at index 2 and comes back at 0, Select finds it at 0; if it is gone, the
        // first team is chosen.
        int? selected = Selected?.userTeamId;
        m_manager.RequestTeamBattleRoundRankingList(round.roundId, code =>
        {
            // These codes mean that the phase has changed on the server, so the player goes to the
            // team top without this manager. After any other error the old list stays on view.
            if (CheckErrorCodeChangeTeamBattlePhase(code))
                MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
            else if (code == ErrorCode.SUCCESS_RESULT)
            {
                Select(selected);
                updateView();
            }
        });
    }

    private void OnClickedButtonDecide()
    {
        if (m_manager.LeavesForNewPhase())
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The id is 0 when nothing is selected, for instance because the ranking is empty.
        MenuTeamBattleTeamInfo.ChangeScene(m_manager, Selected?.userTeamId ?? 0);
    }

    private void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
    }
}
