/*
 * Lists a team's members and, for the leader of it, the applicants and the invited on tabs of
 * their own. Gather reads the Opening, whose Back decides whether this counts as the player's own
 * team; Setup hooks up updateItem and calls ShowAnew. Tab keys, the look for news in OnUpdate and
 * the actions on members then lead to changeTabUpdateList, which turns the manager's data into
 * m_select_member_list. The scroll list asks updateItem for a row by its index there, so ItemCount
 * has to match that list.
 */
using System.Numerics;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>A team's members. The leader also sees who asks to join and who was invited, and manages them all.</summary>
[SceneBehaviour]
public sealed partial class MenuTeamMemberList : MenuScreen
{
    /// <summary>
    /// The values serve as indices: the tab keys pass them as int, and changeTabUpdateList compares
    /// them with positions in m_tag_list. Members goes with 0, the one entry of m_tab_group that
    /// stays visible without the leader's view.
    /// </summary>
    public enum TabType
    {
        Members,
        Join,
        Invitation,
        None,
    }

    public enum ManageType
    {
        None,
        TransferLeader,
        AssignSubLeader,
        RemoveFromTeam,
    }

    public sealed record Opening
    {
        public MenuTeamManager? Manager { get; init; }

        /// <summary>Where the player comes from decides what is offered.</summary>
        public SceneID Back { get; init; } = SceneID.TeamTop;

        /// <summary>None = the player's own.</summary>
        public Team? Team { get; init; }

        /// <summary>What the search for teams looks like when the player goes back to it.</summary>
        public MenuTeamSearch.Opening Search { get; init; } = new();
    }

    /// <summary>
    /// REQUESTS_MAX is only the limit shown beside the number of applicants or invited; the rows
    /// are not cut to it.
    /// </summary>
    private const int REQUESTS_MAX = 20,
        SECONDS_BETWEEN_LOOKS = 10;

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private GameObject[] m_tab_group = [];

    [SceneData]
    private UIImageContainer[] m_tag_list = [];

    [SceneData]
    private ButtonEx m_button_invite = null!;

    [SceneData]
    private TextTableText m_text_invite = null!;

    [SceneData]
    private Label m_text_count = null!,
        m_text_empty_list = null!;

    [SceneData]
    private GameObject m_image_entry_badge = null!;
    private MenuTeamManager m_manager = null!;
    private List<TeamMember> m_select_member_list = [];
    private TabType m_select_tab_type = TabType.Members;
    private ManageType m_manage_type;
    private Opening m_opening = new();
    private bool m_is_open;
    /// <summary>
    /// Unix time of the next look for news, 0 until the first one is set.
    /// </summary>
    private long m_next_look;

    private bool IsTour => m_manager.TutorialPhase == TeamTutorialPhase.ExistingUser_1st;

    private ReuseScrollList List => m_scroll_rect.GetComponent<ReuseScrollList>()!;
    /// <summary>
    /// Goes by the origin alone. From any other origin there are no leader's tabs and no looks for
    /// news, even if Team is null.
    /// </summary>
    private bool IsOwnTeam => m_opening.Back is SceneID.TeamHome or SceneID.TeamTop;
    private Team? Shown => m_opening.Team ?? m_manager.TeamInfo;
    private bool IsLeaderView => IsOwnTeam && m_manager.GetMyTeamPosition() == Position.Leader;

    /// <param name="other_team">None = the player's own.</param>
    public static SceneRequest? ChangeScene(
        MenuTeamManager? manager,
        TeamSortDialog.FilterAndSortInfo? filter,
        TeamSortDialog.FilterAndSortInfo? sort,
        SceneID back_scene_id,
        float scroll_position,
        Team? other_team = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.ChangeScene(
                SceneID.TeamMemberList,
                new Opening
                {
                    Manager = manager,
                    Back = back_scene_id,
                    Team = other_team,
                    Search = new MenuTeamSearch.Opening
                    {
                        Filter = filter,
                        Sort = sort,
                        ScrollPosition = scroll_position,
                    },
                }
            );

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        // This and m_manager are set before the conditions below, as IsOwnTeam reads the one and
        // IsTour the other.
        m_opening = opening;
        m_manager = Take(opening.Manager, m_scene_object);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonBack });
        if (IsOwnTeam && !IsTour)
        {
            needs.Until(() => m_manager.CanSend);
            // done is called whatever the answer, so a failed request does not hold the screen
            // back; it then shows what the manager has.
            needs.Then(() => needs.Answer((Action done) => AskAnew(_ => done())));
        }
        if (IsTour)
            needs.Until(() => m_is_open);
    }

    /// <summary>Others ask to join, accept and leave while the team's screens stand.</summary>
    private void AskAnew(Action<bool> on_received)
    {
        // An answer from the cache could miss who has asked, joined or left since.
        HTTPQueue.DiscardCache<ApiTavrinResponseTeamSimpleHome>();
        m_manager.RequestTeamHome(on_received, pointcheck: false);
    }

    protected override void Setup()
    {
        // Set before ShowAnew, which gives the list its count and so may have rows drawn.
        List.OnUpdateItemAction = updateItem;
        ShowAnew();
        if (IsTour)
            MenuUtility.WaitCount(2, ShowSubLeader); // when the list has its rows
    }

    [CalledOnSceneOpenAnimationEnd]
    private void OnOpenAnimationEnd() => m_is_open = true;

    /// <summary>A friend who asks to join or comes in is seen by who waits for him here.</summary>
    protected override void OnUpdate()
    {
        long now = TimeUtility.GetNowUnixTime();
        // The null check stands before IsFree, which reads m_manager through IsTour.
        if (now < m_next_look || m_manager is null || !IsFree())
            return;
        bool is_first = m_next_look == 0;
        // If the first free update comes at 1000, only the time is set, to 1010, and the first
        // request goes out at 1010. If the player is managing members then, the time stays put and
        // the look follows at the first free update.
        m_next_look = now + SECONDS_BETWEEN_LOOKS;
        if (!is_first) // the list has just been asked for
            m_manager.LookForNews(() =>
            {
                // Asked again because things may have changed on the way: the screen can be gone
                // or the player busy.
                if (this != null && IsFree())
                    ShowAnew();
            });

        bool IsFree() => IsOwnTeam && !IsTour && m_manage_type == ManageType.None && IsAtRest;
    }

    // Tabs

    public void OnClickedButtonTab(int tab)
    {
        if (m_select_tab_type == (TabType)tab)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // What the manager already holds is shown at once, then again with the fresh answer.
        // ShowAnew goes by the tab chosen at that moment, which may be another one by then.
        changeTabUpdateList((TabType)tab);
        if (IsOwnTeam)
            AskAnew(is_received =>
            {
                if (is_received && this != null)
                    ShowAnew();
            });
    }

    /// <summary>The manager knows more than the list by now.</summary>
    public void ShowAnew()
    {
        if (IsOwnTeam && Shown is null)
            MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false); // the player is no longer in it
        else
            changeTabUpdateList(IsLeaderView ? m_select_tab_type : TabType.Members); // the player may have led until now
    }

    /// <summary>The same list stays where the player has scrolled it.</summary>
    private void changeTabUpdateList(TabType tab)
    {
        // Read before the field is overwritten; it decides below whether the scroll position is
        // reset.
        bool is_other = m_select_tab_type != tab;
        m_select_tab_type = tab;
        if (!IsLeaderView)
            m_manage_type = ManageType.None; // who has handed over the lead looks for news again
        for (int i = 0; i < m_tab_group.Length; i++)
            m_tab_group[i].SetActive(i == 0 || IsLeaderView);
        for (int i = 0; i < m_tag_list.Length; i++)
            m_tag_list[i].Index = i == (int)tab ? 0 : 1;
        (List<TeamMember> rows, string count_text, int limit) = tab switch
        {
            TabType.Invitation => (
                Rows(m_manager.InviteTeamRequestUserListForLeader),
                "TEXT_ID_TEAM_LEADER_HOME_INVITE_LIST_NUMBER_OF_INVITED",
                REQUESTS_MAX
            ),
            TabType.Join => (
                Rows(m_manager.JoinTeamRequestUserListForLeader),
                "TEXT_ID_TEAM_LEADER_HOME_JOIN_APPROVE_NUMBER_OF_JOIN_APPLY",
                REQUESTS_MAX
            ),
            _ => (
                [.. Shown?.memberList.DeepClone() ?? []],
                "TEXT_ID_TEAM_LEADER_HOME_TEAM_MEMBER_NUMBER_OF_MEMBER",
                Shown?.memberLimit ?? 0
            ),
        };
        // true sorts above false, so the leader comes first and the rest follow by latest login: a
        // leader at 100 and members at 300 and 500 give 100, 500, 300. A row without a profile
        // counts as 0.
        m_select_member_list =
        [
            .. rows.OrderByDescending(static row => row.position == (int)Position.Leader)
                .ThenByDescending(static row => row.userProfile?.lastLoggedinAt ?? 0),
        ];
        if (tab == TabType.Join && m_manager.IsNewRequestBadge)
        {
            // The answer is not waited for. The flag is cleared at once, so the badge goes out
            // below and building this tab again does not send the same request.
            m_manager.RequestTeamConfirmBadge(BadgeType.NewJoin, on_recieved: null);
            m_manager.IsNewRequestBadge = false;
        }
        m_image_entry_badge.SetActive(IsLeaderView && m_manager.IsNewRequestBadge);
        m_text_count.Text = Shown is null && tab == TabType.Members ? "" : TextTable.GetText(count_text, rows.Count, limit);
        List.ItemCount = m_select_member_list.Count;
        if (is_other)
            m_scroll_rect.NormalizedPosition = Vector2.One;
        ShowInviteKey();
        m_text_empty_list.ShowText(
            rows.Count > 0
                ? ""
                : TextTable.GetText(
                    tab == TabType.Join
                        ? "TEXT_ID_TEAM_LEADER_HOME_JOIN_APPROVE_NO_JOIN_APPLY"
                        : "TEXT_ID_TEAM_LEADER_HOME_INVITE_NO_INVITE"
                )
        );

        // Applicants and invited come as bare profiles. Wrapped as members they can share the
        // sorting and updateItem with the member tab; null gives an empty list.
        static List<TeamMember> Rows(IEnumerable<UserProfile>? profiles) =>
            [.. (profiles ?? []).Select(static profile => new TeamMember { userProfile = profile })];
    }

    /// <summary>
    /// One button with two uses: inviting on the invitation tab, managing on the leader's member
    /// tab; otherwise it is hidden. It reads the chosen tab and the rows, so changeTabUpdateList
    /// calls it after setting both.
    /// </summary>
    private void ShowInviteKey()
    {
        (string text, Action? action) = m_select_tab_type switch
        {
            TabType.Invitation when IsOwnTeam => ("TEXT_ID_TEAM_LEADER_HOME_INVITE_PROFILE_BUTTON", OnClickedInvite),
            TabType.Members when IsLeaderView => ("TEXT_ID_TEAM_MANAGE_MEMBER_TITLE", OnClickedManageMember),
            _ => ("", (Action?)null),
        };
        m_button_invite.GameObject.SetActive(action is not null);
        m_button_invite.Clicked.SetListener(action);
        m_button_invite.IsInteractable = m_select_tab_type != TabType.Members || m_select_member_list.Count > 1; // nobody to manage
        m_text_invite.text = text;
    }

    private void updateItem(int index, GameObject item)
    {
        // An index past the end, a row without a profile or an item without a plate is passed
        // over.
        if (
            m_select_member_list.ElementAtOrDefault(index) is not { userProfile: { } profile } row
            || item.GetComponent<TeamMemberPlate>() is not { } plate
        )
            return;
        bool is_mine = UserDataHolder.UserInfo is { HasBody: true } user && profile.profileId == user.Body.profileId;
        (string label, Action<string>? manage) = ManageKey((Position)row.position, is_mine);
        // Label and action are passed even when empty, so that a plate used again does not keep
        // the key of its earlier row.
        plate.SetArg(
            new TeamMemberPlate.Arg(profile, row.position)
            {
                IsMine = is_mine,
                OnClickedAction = onClickedDetail,
                ManageButtonLabel = label,
                OnClickedManage = manage,
            }
        );
    }

    public void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Each origin needs its own case. Only the search gets back the filter, sort and scroll
        // position that ChangeScene was given.
        switch (m_opening.Back)
        {
            case SceneID.TeamTop:
                MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
                break;
            case SceneID.TeamHome:
                MenuTeamHome.ChangeScene(m_manager);
                break;
            case SceneID.TeamRequestJoinOrInviteList:
                MenuTeamRequestJoinOrInviteList.ChangeScene(m_manager);
                break;
            case SceneID.TeamBattleTeamInfo:
                MenuTeamBattleTeamInfo.ChangeScene(m_manager, 0);
                break;
            case SceneID.TeamSearch:
                MenuTeamSearch.ChangeScene(m_manager, m_opening.Search.Filter, m_opening.Search.Sort, m_opening.Search.ScrollPosition);
                break;
        }
    }

    /// <summary>The tour's step here: what the badge of a sub-leader looks like.</summary>
    private void ShowSubLeader()
    {
        // Takes the first picture named ImagePosition with Index 1 among the rows, so the step
        // depends on that object name. Without a match the arrow is given null.
        GameObject? badge = m_scroll_rect
            .Content!.Children.Select(static row =>
                row.GameObject.GetComponentsInChildren<UIImageContainer>()
                    .FirstOrDefault(static picture => picture.GameObject.Name == "ImagePosition" && picture.Index == 1)
            )
            .FirstOrDefault(static found => found is not null)
            ?.GameObject;
        MenuTutorialManager.InstantiateViewArrowObject(
            badge,
            Definitions.Tutorial.ARROW_POSITION_DOWN,
            Definitions.Tutorial.ARROW_TYPE_STAYING_HINT
        );
        SetTutorialTalkSmall(
            ["TEXT_ID_TUTORIAL_4007300_6"],
            () =>
            {
                DestoryTutorialArrow();
                // Set before the change of screen, because StartTour on the home picks its step by
                // it.
                m_manager.TutorialPhase = TeamTutorialPhase.ExistingUser_2nd;
                MenuTeamHome.ChangeScene(m_manager);
            },
            null
        );
    }
}
