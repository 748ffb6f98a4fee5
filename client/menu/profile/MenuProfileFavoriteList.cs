/*
 * Shows the followed players in a scroll list that reuses its rows. Gather and each return to the
 * front ask the profile manager for the list; UpdateView then sorts it and sets the counts, and
 * FillRow fills a row by its index in that sorted list. A tap on a row goes to the team manager,
 * which is handed the same profile manager for the card. A card points that manager at its own
 * scene, so TakeManagers points both back at this one.
 */
namespace Tavrin.Client.Menu;

/// <summary>Whom the player follows, the latest seen first. A row leads to that player's card.</summary>
[SceneBehaviour]
public sealed class MenuProfileFavoriteList : MenuScreen
{
    private sealed record Opening
    {
        public MenuProfileManager? Manager { get; init; }

        /// <summary>Opens the cards, with an invitation when the player leads a team.</summary>
        public MenuTeamManager? TeamManager { get; init; }
    }

    [SceneData]
    private ScrollView m_scroll_rect = null!;

    [SceneData]
    private Label m_text_count = null!;

    [SceneData]
    private GameObject m_obj_no_item = null!;

    private MenuProfileManager m_manager = null!;
    private MenuTeamManager? m_team_manager;

    private ReuseScrollList List => m_scroll_rect.GetComponent<ReuseScrollList>()!;

    /// <summary>
    /// Null when no scene is active; managers left null are replaced in Gather.
    /// </summary>
    public static SceneRequest? OpenScene(MenuProfileManager? manager, MenuTeamManager? team_manager) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.ProfileFavoriteList, new Opening { Manager = manager, TeamManager = team_manager });

    protected override void Gather(Needs needs, object?[] arg)
    {
        Opening opening = arg.Read<Opening>();
        m_manager = opening.Manager ?? MenuProfileManager.GetInstance();
        m_team_manager = opening.TeamManager ?? MenuTeamManager.GetInstance();
        TakeManagers();
        needs.Answer(m_manager.RequestFriendFollowList);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Invalid) { on_back = OnClickedButtonBack });
    }

    protected override void Setup()
    {
        // Set before UpdateView gives the list its count, so that rows can be filled as soon as
        // they are wanted.
        List.OnUpdateItemAction = FillRow;
        UpdateView();
    }

    private void TakeManagers()
    {
        m_manager.SceneObject = m_scene_object;
        if (m_team_manager is not null)
            m_team_manager.SceneObject = m_scene_object;
    }

    /// <summary>The player may have stopped following somebody on a card.</summary>
    [CalledOnSceneFront]
    private void OnFront()
    {
        TakeManagers();
        Fetch(needs => needs.Answer(m_manager.RequestFriendFollowList), UpdateView);
    }

    private void UpdateView()
    {
        // Without an answer the view stays as it is.
        if (m_manager.FollowInfo is not { } follows)
            return;
        // FillRow reads FollowList by index, so the sort has to come before the rows are filled.
        follows.SortFollowList(FollowUserInfo.SortType.LastLoginTime, FollowUserInfo.SortOrder.Descending);
        List.ItemCount = follows.CurrentFollowCount;
        m_text_count.Text = TextTable.GetText("TEXT_ID_PLOFILE_REGISTRANTS_NUMBER", follows.CurrentFollowCount, follows.MaxFollowCount);
        m_obj_no_item.SetActive(follows.CurrentFollowCount < 1);
    }

    private void FillRow(int index, GameObject row)
    {
        // The row count is the server's figure and not the length of FollowList, so an index past
        // the list's end leaves the row untouched.
        if (m_manager.FollowInfo?.FollowList?.ElementAtOrDefault(index) is not { } user)
            return;
        row.GetComponent<TeamMemberPlate>()
            ?.SetArg(
                new TeamMemberPlate.Arg
                {
                    ProfileId = user.profileId,
                    Name = user.name,
                    UserDisplayData = user.userDisplayData,
                    Level = user.level,
                    LastLogin = (uint)user.lastLoginTime,
                    OnClickedAction = ShowCard,
                }
            );
    }

    private void ShowCard(string profile_id)
    {
        // Without a team manager nothing opens, though the sound is still played.
        m_team_manager?.DrawAnotherProfileCard(profile_id, invite_callback: null, m_manager, use_profile_is_team_leader: true);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Normal_Decide);
    }

    private void OnClickedButtonBack()
    {
        m_scene_object.CloseSelfScene();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }
}
