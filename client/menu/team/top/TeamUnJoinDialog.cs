/*
 * Offers a player without a team the ways to found or find one, and a switch for refusing
 * invitations. Instantiate opens the dialog and Setup fills it from the MenuTeamManager;
 * MenuTeamTop calls ShowWhatIsPossible again when its look for news brings no membership. The
 * switch changes only by the server's answer. For a new user a tour follows, a chain of callbacks
 * that points at one key after the other and ends in the team's home.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>What a player without a team can do: found one, find one, see the answers. The guided tour begins here.</summary>
public sealed class TeamUnJoinDialog : Component
{
    public const string TEMPLATE_PATH = "Menu/Team/TeamUnJoinDialog";
    /// <summary>
    /// Sent in place of 0 or 1 to learn the present setting without choosing one.
    /// </summary>
    private const int ASK = -1;
    private const string TALK = "TEXT_ID_TUTORIAL_4007200_";

    public sealed record Arg(Action? OnCloseExecute, MenuTeamManager MenuTeamManager);

    [SceneData]
    private Label m_text_message = null!;

    [SceneData]
    private ButtonEx m_button_ex_se_team_create = null!;

    [SceneData]
    private ButtonEx m_button_ex_se_team_search = null!;

    [SceneData]
    private ButtonEx m_button_ex_se_team_request_join_or_invite_list = null!;

    /// <summary>Refused, accepted.</summary>
    [SceneData]
    private Image[] m_obj_back_mode_button_invite_refuse_icon = [];

    [SceneData]
    private GameObject m_image_badge = null!;

    [SceneData]
    private RectTransform m_obj_tutorial_talk = null!;
    private Arg m_arg = null!;
    /// <summary>
    /// Follows the server: it changes only when an answer arrives, not at the click.
    /// </summary>
    private bool m_is_invite_refuse;

    private MenuTeamManager Manager => m_arg.MenuTeamManager;

    public static TeamUnJoinDialog? Instantiate(Arg arg)
    {
        TeamUnJoinDialog? made = OwnDialog.Open<TeamUnJoinDialog>(TEMPLATE_PATH);
        made?.Setup(arg);
        return made;
    }

    private void Setup(Arg arg)
    {
        // Everything below reaches the manager through m_arg, so it must be set first.
        m_arg = arg;
        m_obj_tutorial_talk.Parent!.GameObject.SetActive(false);
        ShowWhatIsPossible();
        // Neither icon is shown until the request below has been answered, as the setting isn't
        // known before.
        foreach (Image icon in m_obj_back_mode_button_invite_refuse_icon)
            icon.GameObject.SetActive(false);
        RequestInviteRefuse(ASK);
        if (Manager.TutorialPhase == MenuTeamManager.TeamTutorialPhase.NewUser)
            StartTutorial();
    }

    /// <summary>Also while it stands open: invitations arrive, and the day passes from which on a team can be founded again.</summary>
    internal void ShowWhatIsPossible()
    {
        // With 3 days left the key is off and the message names the 3; at 0 or less the key is on
        // and the message stays short.
        int days = Manager.GetCreateTeamRestrictionDay();
        m_button_ex_se_team_create.IsInteractable = days <= 0;
        m_text_message.Text =
            TextTable.GetText("TEXT_ID_UI_TEAM_NONE")
            + (days > 0 ? TextTable.GetText("TEXT_ID_TEAM_NOT_JOIN_HOME_CREATE_TEAM_RESTRICTION", days) : "");
        // One entry in either list is enough. A list that is null counts as empty.
        m_button_ex_se_team_request_join_or_invite_list.IsInteractable =
            Manager.InviteRequestTeamList is { Count: > 0 } || Manager.JoinRequestTeamList is { Count: > 0 };
        m_image_badge.SetActive(Manager.IsInviteReceivedBadge);
    }

    private void RequestInviteRefuse(int invite) =>
        SceneStock
            .GetSceneObject(SceneID.Resident)
            ?.Send(Api.TeamInviteRefuse, new() { invite = invite }, answer =>
            {
                // The request is sent through the resident scene and can be answered after this
                // dialog has gone.
                if (this == null)
                    return;
                // On a failed request the last known setting stays, and the icons are drawn from
                // it.
                if (answer is not null)
                    m_is_invite_refuse = answer.invite > 0;
                for (int i = 0; i < m_obj_back_mode_button_invite_refuse_icon.Length; i++)
                    m_obj_back_mode_button_invite_refuse_icon[i].GameObject.SetActive(i == 0 == m_is_invite_refuse);
            });

    /// <summary>
    /// Asks for the opposite of the last known setting.
    /// </summary>
    public void OnClickButtonInviteRefuse() => RequestInviteRefuse(m_is_invite_refuse ? 0 : 1);

    public void OnClickedButtonCreateTeam() => Go(() => MenuTeamCreate.ChangeScene(Manager, SceneID.TeamTop));

    public void OnClickedButtonSearchTeam() =>
        Go(() =>
        {
            Manager.TeamExtensionSearchId = null; // the ranking may have shown another team since
            // A search that was left earlier is taken up again; only without one does a new search
            // begin.
            return MenuTeamSearch.ChangeScene(Manager.LeftSearch ?? new() { Manager = Manager });
        });

    public void OnClickedButtonTeamRequestJoinOrInviteList() => Go(() => MenuTeamRequestJoinOrInviteList.ChangeScene(Manager));

    private void Go(Func<SceneRequest?> change)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        change();
    }

    /// <summary>Where there is no ranking to see, the player is told why and comes back here.</summary>
    public void OnClickedButtonTeamBattleRanking() =>
        MenuTeamManager.ChangeSceneTeamBattleRanking(Manager, SceneID.TeamTop, on_error: null);

    /// <summary>It goes with the screen that it belongs to: until the next one is there, nothing else would be seen.</summary>
    protected override void OnUpdate()
    {
        // The keys that lead to other screens don't close the dialog themselves; it stays until
        // TeamTop has left the stock.
        if (!SceneStock.Contains(SceneID.TeamTop))
            Destroy(GameObject);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Only runs the caller's action, which from MenuTeamTop changes to the pit box. The dialog
        // then goes through OnUpdate.
        m_arg.OnCloseExecute.SafeInvoke();
    }

    // The tour: a word of welcome, then each key.

    private void StartTutorial()
    {
        m_obj_tutorial_talk.Parent!.GameObject.SetActive(true);
        if (SceneStock.GetActiveSceneObject() is null)
            return;
        MenuTutorialManager.DestoryArrow();
        // Reads from the outside in: each callback runs when its talk closes and opens the next.
        // The order is welcome, create, search, list, end, with TALK + 1 giving the text id that
        // ends in _1.
        MenuTeamManager.SetTutorialTalkLarge([TALK + 1], () =>
            Point(m_button_ex_se_team_create, [TALK + 4], () =>
                Point(m_button_ex_se_team_search, [TALK + 6], () =>
                    Point(m_button_ex_se_team_request_join_or_invite_list, [TALK + 8], EndTutorial)
                )
            )
        );
    }

    /// <summary>It goes on inside a team that was made up for it.</summary>
    private void EndTutorial()
    {
        MenuTutorialManager.DestoryArrow();
        m_obj_tutorial_talk.Parent!.GameObject.SetActive(false);
        MenuTeamHome.ChangeScene(Manager);
    }

    /// <summary>
    /// One step of the tour: an arrow at the key and a talk beside it, whose closing leads to
    /// on_next.
    /// </summary>
    private void Point(ButtonEx key, List<string> texts, Action on_next)
    {
        MenuTutorialManager.InstantiateViewArrowObject(
            key.GameObject,
            Definitions.Tutorial.ARROW_POSITION_UP,
            Definitions.Tutorial.ARROW_TYPE_STAYING_HINT
        );
        RaceTutorialTalk.Instantiate(
            new RaceTutorialTalk.Args
            {
                Message = new TutorialMessage { IllustIndex = 1, MessageList = texts },
                OnClosed = on_next,
                Parent = m_obj_tutorial_talk,
            }
        );
    }
}
