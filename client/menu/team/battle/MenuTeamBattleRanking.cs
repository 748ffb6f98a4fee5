using System.Collections;
using System.Numerics;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>The teams' ranking of a period: the best, or those around the own team. More comes as the player scrolls.</summary>
[SceneBehaviour]
public sealed class MenuTeamBattleRanking : Component
{
    private const int TOP = Season.RANKING_SEARCH_TYPE_TOP_RANKING, PERIPHERAL = Season.RANKING_SEARCH_TYPE_PERIPHERAL_RANKING, PAGES = 2, NOT_SENT = 1;

    /// <summary>One tab's rows so far, and where the player left them.</summary>
    private sealed class Tab
    {
        public List<TeamBattleHijackPeriodRanking>? Rows;
        public int Upper, Lower;
        public float Position = 1;
    }

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator m_animator = null!;
    [SceneData] private UIImageContainer[] m_image_tab_list = [];
    [SceneData] private ScrollView m_scroll_rect = null!;
    [SceneData] private GameObject m_obj_no_data = null!;
    private readonly Tab m_top = new(), m_peripheral = new();
    private SceneObject m_scene_object = null!;
    private MenuTeamManager m_manager = null!;
    private SceneID m_back_scene_id = SceneID.TeamTop;
    private int m_select_search_type = TOP;
    /// <summary>The list is about to jump: that is no scrolling.</summary>
    private bool m_flag_not_request = true;

    private Tab Shown => m_select_search_type == TOP ? m_top : m_peripheral;
    private int OwnTeam => m_manager.TeamInfo?.userTeamId ?? 0;

    public static SceneRequest? ChangeScene(MenuTeamManager manager, SceneID back_scene_id) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattleRanking, manager, back_scene_id);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_obj_base.SetActive(false);
        m_manager = Take(args, scene);
        if (args.ElementAtOrDefault(1) is SceneID back) m_back_scene_id = back;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        using var cover = new TouchCoverScope(SceneID.TeamBattleRanking);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? header = MenuTeamBattleCommon.AddScene(m_manager, MenuTeamBattleCommon.CommonType.Ranking), footer = Footer.AddScene();
        int? code = null;
        Request(Season.RANKING_SEARCH_DIRECTION_NONE, 0, answer => code = answer);
        while (code is null || header is { isDone: false } || footer is { isDone: false }) yield return null;
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonClose });
        if (header?.LoadedSceneObject is { } top) top.IsFrontOf = SceneID.TeamBattleRanking;
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SceneID.TeamBattleCommon;
        if (LeavesAfter(code.Value)) yield break;
        m_obj_base.SetActive(true);
        m_animator.Play("CM_SceneIn");
        updateView();
        ScrollTo(1);
    }

    private void updateView()
    {
        for (int i = 0; i < m_image_tab_list.Length; i++) m_image_tab_list[i].Index = m_select_search_type == i + 1 ? 0 : 1;
        ReuseScrollList list = m_scroll_rect.GetComponent<ReuseScrollList>()!;
        list.OnUpdateItemAction = refreshLine;
        list.ItemCount = Shown.Rows?.Count ?? 0;
        m_obj_no_data.SetActive(list.ItemCount == 0);
    }

    private void refreshLine(int index, GameObject item)
    {
        if (Shown.Rows?.ElementAtOrDefault(index) is { } team)
            item.GetComponent<MenuTeamBattleRankingPlate>()?.ChangeInfo(team, m_manager.TeamBattleHigherRank, OwnTeam != 0 && team.userTeamId == OwnTeam, OpenDetail);
    }

    private void OpenDetail(int team_id) => m_manager.RequestTeamSearchId(team_id, is_found =>
    {
        if (is_found && m_manager.TeamExtensionSearchId is { } found) OpenSceneTeamDetailDialogWithJoinButton(m_manager, found.team, found.teamBattle, (_, _) => updateView(), (_, _) => updateView());
    });

    // Pages

    /// <summary>Once the list is laid out; until then its jumps don't ask for more.</summary>
    private void ScrollTo(float position)
    {
        m_flag_not_request = true;
        MenuUtility.WaitCount(1, () =>
        {
            if (this == null) return;
            m_scroll_rect.NormalizedPosition = new Vector2(0, position);
            MenuUtility.WaitCount(1, () => m_flag_not_request = false);
        });
    }

    private void Request(int direction, int page, Action<int> on_answered)
    {
        Tab tab = Shown;
        if (m_manager.TeamBattleTop is not { } round) on_answered(NOT_SENT);
        else if (m_select_search_type == PERIPHERAL && !m_manager.IsTeamJoin()) on_answered(ErrorCode.SUCCESS_RESULT);
        else m_manager.RequestTeamBattleRanking(round.periodId, m_select_search_type, direction, page, (code, rows) =>
        {
            if (direction == Season.RANKING_SEARCH_DIRECTION_UPPER) tab.Upper = page;
            else tab.Lower = page;
            if (rows is not null) tab.Rows = tab.Rows is not { } known ? rows : direction == Season.RANKING_SEARCH_DIRECTION_UPPER ? [.. rows, .. known] : [.. known, .. rows];
            on_answered(code);
        });
    }

    /// <summary>Bound to the list: its ends bring the next page.</summary>
    public void OnChangededScrollPosition(Vector2 position)
    {
        if (m_flag_not_request || Shown is not { Rows: { Count: > 0 } rows } tab) return;
        float row = 1f / rows.Count;
        bool wants_lower = position.Y < row && tab.Lower < PAGES, wants_upper = m_select_search_type == PERIPHERAL && position.Y > 1 - row && tab.Upper < PAGES && rows[0].rank > 1;
        if (!wants_lower && !wants_upper || !checkInvalidRanking()) return;
        m_flag_not_request = true;
        int direction = m_select_search_type == TOP ? Season.RANKING_SEARCH_DIRECTION_NONE : wants_lower ? Season.RANKING_SEARCH_DIRECTION_LOWER : Season.RANKING_SEARCH_DIRECTION_UPPER, count = rows.Count;
        Request(direction, wants_lower ? tab.Lower + 1 : tab.Upper + 1, code =>
        {
            if (this == null || LeavesAfter(code)) return;
            int now = Math.Max(1, tab.Rows!.Count);
            updateView();
            // The same rows stay in view.
            ScrollTo(wants_lower ? 1 - (1 - position.Y) * count / now : position.Y * count / now);
        });
    }

    public void OnClickedButtonTab(int search_type)
    {
        if (m_select_search_type == search_type) return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Shown.Position = m_scroll_rect.NormalizedPosition.Y;
        m_select_search_type = search_type;
        if (Shown.Rows is not null)
        {
            updateView();
            ScrollTo(Shown.Position);
        }
        else if (checkInvalidRanking()) Request(Season.RANKING_SEARCH_DIRECTION_NONE, 0, code =>
        {
            if (this == null || LeavesAfter(code)) return;
            updateView();
            int own = Shown.Rows?.FindIndex(team => team.userTeamId == OwnTeam) ?? -1;
            ScrollTo(own < 0 ? 1 : 1 - (float)own / Shown.Rows!.Count);
        });
    }

    /// <summary>False, and on the way out, when there is nothing to see any more.</summary>
    private bool checkInvalidRanking()
    {
        if (m_manager.CheckTeamBattle() && m_manager.GetTeamBattlePhaseType(false) != TeamBattlePhaseType.Aggregate) return true;
        TellAndClose();
        return false;
    }

    private bool LeavesAfter(int code)
    {
        if (!CheckErrorCodeChangeTeamBattlePhase(code)) return false;
        TellAndClose();
        return true;
    }

    private void TellAndClose() => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_TEAM_BATTLE_RANKING_ERROR_NO_LIST", OnClickedButtonClose);

    public void OnClickedButtonClose()
    {
        if (m_back_scene_id == SceneID.TeamBattleTeamInfo && m_manager.LeavesForNewPhase()) return;
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (m_back_scene_id == SceneID.TeamBattleTeamInfo) MenuTeamBattleTeamInfo.ChangeScene(m_manager, 0);
        else if (m_back_scene_id == SceneID.TeamHome) MenuTeamHome.ChangeScene(m_manager);
        else MenuTeamTop.ChangeScene(m_manager, false);
    }
}
