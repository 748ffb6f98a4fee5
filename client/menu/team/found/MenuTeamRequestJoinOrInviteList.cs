/*
 * Shows two lists of teams in one scroll view, those the player has asked to join and those that
 * have invited the player, with m_select_plate_type deciding which of the manager's lists is read.
 * Gather supplies the manager, Setup picks the first tab, and Select passes through updateView,
 * which sets the row count for updateItem to fill. Pressing a row asks for the full team first and
 * then opens its details or its members. Answers end in changeView, directly or by way of Refresh,
 * which redraws, moves to the other tab or leaves for MenuTeamTop.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>The teams that a player has asked, and those that have asked the player.</summary>
[SceneBehaviour]
public sealed class MenuTeamRequestJoinOrInviteList : MenuScreen
{
    private const string INVITE = "TEXT_ID_TEAM_NOT_JOIN_HOME_INVITE_";

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private ButtonEx m_button_ex_se_join = null!,
        m_button_ex_se_invite = null!;

    [SceneData]
    private UIImageContainer[] m_ui_image_container_tab_list = [];

    [SceneData]
    private GameObject m_image_badge = null!;
    private MenuTeamManager m_manager = null!;
    /// <summary>
    /// Num stands for no tab chosen yet. Teams reads the join list for anything but Invite, so
    /// Select has to run before the rows mean anything.
    /// </summary>
    private PlateType m_select_plate_type = PlateType.Num;
    private bool m_is_badge_draw;

    /// <summary>
    /// Read from the manager at each use, not copied, so a refreshed list shows up at the next
    /// updateView. A null list counts as empty.
    /// </summary>
    private List<SimpleTeam> Teams =>
        (m_select_plate_type == PlateType.Invite ? m_manager.InviteRequestTeamList : m_manager.JoinRequestTeamList) ?? [];

    private bool Has(PlateType type) =>
        (type == PlateType.Invite ? m_manager.InviteRequestTeamList : m_manager.JoinRequestTeamList) is { Count: > 0 };

    public static SceneRequest? ChangeScene(MenuTeamManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamRequestJoinOrInviteList, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_manager = Take(arg, m_scene_object);
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { text_execute = "TEXT_ID_OK", on_execute = onClickedButtonOk }
        );
    }

    /// <summary>
    /// A remembered tab is taken up again if its list still has teams. Otherwise Join comes first,
    /// even when both lists are empty, and Invite is chosen when it alone has teams.
    /// </summary>
    protected override void Setup()
    {
        m_scroll_rect.GetComponent<ReuseScrollList>()!.OnUpdateItemAction = updateItem;
        ShowBadge();
        if (m_manager.LeftRequests is { } left && Has(left.List))
        {
            Select(left.List);
            // Has to follow Select, since updateView moves the scroll view back to its start
            // position.
            m_scroll_rect.NormalizedPosition = new(0, left.Place);
        }
        else
            Select(!Has(PlateType.Join) && Has(PlateType.Invite) ? PlateType.Invite : PlateType.Join);
        // Cleared whether used or not, so that an old position can't return on a later visit.
        m_manager.LeftRequests = null;
    }

    /// <summary>
    /// Sets the image and keeps the same value in m_is_badge_draw, which updateView uses to decide
    /// whether the badge must still be confirmed.
    /// </summary>
    private void ShowBadge() => m_image_badge.SetActive(m_is_badge_draw = m_manager.IsInviteReceivedBadge);

    public void OnClickedButtonChangeList(int type)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Pressing the tab already shown makes the sound but keeps the scroll position, as no
        // redraw follows.
        if (m_select_plate_type != (PlateType)type)
            Select((PlateType)type);
    }

    private void Select(PlateType type)
    {
        m_select_plate_type = type;
        updateView();
    }

    private void updateView()
    {
        m_button_ex_se_join.IsInteractable = Has(PlateType.Join);
        m_button_ex_se_invite.IsInteractable = Has(PlateType.Invite);
        // The array position is compared with the PlateType value, so the tabs must be bound in
        // the order of that enum. The chosen tab gets image 0, the others image 1.
        for (int i = 0; i < m_ui_image_container_tab_list.Length; i++)
            m_ui_image_container_tab_list[i].Index = i == (int)m_select_plate_type ? 0 : 1;
        m_scroll_rect.GetComponent<ReuseScrollList>()!.ItemCount = Teams.Count;
        m_scroll_rect.NormalizedPosition = System.Numerics.Vector2.One;
        if (!m_is_badge_draw)
            return;
        // Lowered before the request, so further redraws send no second confirmation until
        // ShowBadge raises it again. The image itself stays as it is.
        m_is_badge_draw = false;
        m_manager.RequestTeamConfirmBadge(BadgeType.Invate, on_recieved: null);
    }

    /// <summary>A list that has become empty gives way to the other; without any the player is done here.</summary>
    private void changeView()
    {
        // Works on the manager's lists as they stand and requests nothing. The badge is read first
        // because updateView, reached from here directly or through Select, may confirm it.
        ShowBadge();
        PlateType other = m_select_plate_type == PlateType.Invite ? PlateType.Join : PlateType.Invite;
        if (Has(m_select_plate_type))
            updateView();
        else if (!Has(other))
            MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false, m_scene_object);
        else
        {
            // Hides the image alone. m_is_badge_draw is left as it was, so Select still sends the
            // confirmation if one is due.
            if (other == PlateType.Join)
                m_image_badge.SetActive(false);
            Select(other);
        }
    }

    /// <summary>
    /// Row callbacks hold the team, not the index, so they keep to the right team if the list
    /// changes before a press. An index past the end leaves the item untouched.
    /// </summary>
    private void updateItem(int index, GameObject item)
    {
        if (Teams.ElementAtOrDefault(index) is not { } team || item.GetComponent<TeamSearchResultPlate>() is not { } plate)
            return;
        plate.SetTeam(
            team,
            () => m_manager.RequestTeam(team.userTeamId, OpenDetail, Refresh),
            () =>
                m_manager.RequestTeam(
                    team.userTeamId,
                    found =>
                    {
                        // Written when the reply arrives, just before the scene changes. Setup
                        // reads it to restore this tab and height.
                        m_manager.LeftRequests = (m_select_plate_type, m_scroll_rect.NormalizedPosition.Y);
                        MenuTeamMemberList.ChangeScene(
                            m_manager,
                            filter: null,
                            sort: null,
                            SceneID.TeamRequestJoinOrInviteList,
                            1,
                            found.team
                        );
                    },
                    Refresh
                )
        );
    }

    /// <summary>
    /// The tab decides what can be done: an own request opens the join dialog with a handler for
    /// its cancellation, an invitation opens the details with one button to accept and one to
    /// reject.
    /// </summary>
    private void OpenDetail(TeamExtension found)
    {
        if (m_select_plate_type == PlateType.Join)
            OpenSceneTeamDetailDialogWithJoinButton(m_manager, found.team, found.teamBattle, on_join_requested: null, (is_done, code) =>
            {
                // A finished cancellation redraws from the lists at hand. Of the failures, just
                // the missing request leads to a Refresh; other codes change nothing here.
                if (is_done)
                    changeView();
                else if (code == ErrorCode.GAME_TEAM_JOIN_REQUEST_DOES_NOT_EXIST)
                    Refresh(); // answered meanwhile
            });
        else
            MenuTeamDetails.OpenScene(
                m_manager,
                found.team,
                found.teamBattle,
                new("TEXT_ID_TEAM_COMMON_TEAM_PANEL_ACCEPT", (team, close) =>
                    Answer(
                        INVITE + "JOIN_CONFIRM_DESCRIPTION",
                        m_manager.RequestTeamInviteApproval,
                        team,
                        close,
                        INVITE + "JOIN_DONE",
                        () => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false, m_scene_object)
                    )
                ),
                new("TEXT_ID_TEAM_LEADER_HOME_JOIN_APPROVE_PROFILE_BUTTON_1", (team, close) =>
                    Answer(
                        INVITE + "REJECT_CONFIRM_DESCRIPTION",
                        m_manager.RequestTeamInviteReject,
                        team,
                        close,
                        INVITE + "REJECT_DONE",
                        changeView
                    )
                )
            );
    }

    /// <summary>
    /// Shared by accepting and rejecting: confirm, send, close the details, then report. The action
    /// in after is handed to the message box and not run here.
    /// </summary>
    private void Answer(string question, Action<int, Action<bool, int>> request, Team team, Action close, string done, Action after)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Confirm(question, INVITE + "JOIN_TITLE", () => request(team.userTeamId, (is_done, code) =>
            {
                // An invitation that no longer exists is let through: the details close and
                // Refresh fetches the current state. Other errors go to LeaveWork and return
                // before close is called.
                if (!is_done && code != ErrorCode.GAME_TEAM_INVITE_REQUEST_DOES_NOT_EXIST)
                {
                    LeaveWork(code);
                    return;
                }
                close();
                if (is_done)
                    MenuUtility.InstantiateMessageBoxOk(done, after);
                else
                    Refresh();
            }));
    }

    private void Refresh() =>
        m_manager.RequestTeamHome(
            is_received =>
            {
                if (!is_received)
                    return;
                // The player may have become a member in the meantime, for instance when a request
                // was approved. These lists then no longer apply, and the top screen takes over.
                if (m_manager.IsTeamJoin())
                    MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false, m_scene_object);
                else
                    changeView();
            },
            pointcheck: false
        );

    public void onClickedButtonOk()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false, m_scene_object);
    }
}
