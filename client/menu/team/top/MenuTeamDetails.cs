/*
 * Shows one team in a screen laid over the active one. OpenScene packs its parameters into an
 * Opening, which OnInitializeEnd takes back out of the scene arguments to fill the labels and wire
 * up to two keys. From then on the screen works on its own copy of the team: the labels, the key
 * callbacks and the ID copy all read it. Close lets the closing animation run before the scene
 * goes, and the caller's on_finished follows from OnDestroyed.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>All about one team, over the screen in front, with up to two keys of whoever opens it.</summary>
[SceneBehaviour]
public sealed class MenuTeamDetails : Component
{
    /// <param name="OnSelected">Gets the team and what closes the screen.</param>
    /// <param name="Lock">Of the button whose lock it shares; 0 = none.</param>
    public sealed record ButtonArg(string ButtonTextId, Action<Team, Action> OnSelected, int Lock = 0);

    private sealed record Opening(
        MenuTeamManager Manager,
        Team? Team,
        TeamBattle? Battle,
        ButtonArg? Right,
        ButtonArg? Left,
        Action? OnFinished
    );

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_team_name = null!,
        m_text_abbreviation = null!,
        m_text_leader_name = null!,
        m_text_member_count = null!,
        m_text_team_id = null!;

    [SceneData]
    private Label m_text_atmosphere = null!,
        m_text_receptionist = null!,
        m_text_region = null!,
        m_text_comment = null!;

    [SceneData]
    private Label m_text_ranking_current = null!,
        m_text_ranking_prev = null!;

    [SceneData]
    private TextTableText m_text_battle_entry = null!;

    [SceneData]
    private Image m_image_emblem = null!;

    [SceneData]
    private ButtonEx m_button_right = null!,
        m_button_left = null!;
    private SceneObject m_scene_object = null!;
    private Team? m_team_info;
    private Action? m_on_finished;

    /// <param name="on_finished">When the screen has gone.</param>
    public static SceneRequest? OpenScene(
        MenuTeamManager manager,
        Team? team,
        TeamBattle? team_battle,
        ButtonArg? button_right,
        ButtonArg? button_left = null,
        Action? on_finished = null
    ) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.TeamDetails, new Opening(manager, team, team_battle, button_right, button_left, on_finished));

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        // Stored before the check below, because Close needs it even when there is no team to
        // show.
        m_scene_object = scene;
        // Without an Opening, or with one whose team is null, nothing is filled or wired and
        // m_on_finished stays null.
        if (args.FirstOrDefault() is not Opening { Team: { } team } given)
            return;
        m_team_info = team.DeepClone()!; // what the service does meanwhile doesn't show here
        m_on_finished = given.OnFinished;
        Show(given.Manager, m_team_info, given.Battle);
        Wire(m_button_right, given.Right);
        Wire(m_button_left, given.Left);
    }

    /// <summary>
    /// Tied to the destruction and not to Close, so the caller also hears of it when the screen
    /// goes for another reason.
    /// </summary>
    protected override void OnDestroyed() => m_on_finished?.Invoke();

    private void Show(MenuTeamManager manager, Team team, TeamBattle? battle)
    {
        m_text_team_name.Text = team.name;
        m_text_abbreviation.Text = team.shortName;
        m_text_leader_name.Text = team.leaderUserName;
        m_text_comment.Text = team.comment;
        m_text_member_count.Text = team.memberCount.ToString();
        m_text_team_id.Text = team.userTeamId.ToCommaString();
        m_text_atmosphere.Text = manager.GetPolicy(team.policy);
        m_text_receptionist.Text = manager.GetReceptionist(team.status);
        m_text_region.Text = manager.GetRegion(team.region);
        m_text_ranking_current.Text = Rank(battle?.currentPeriodRank);
        m_text_ranking_prev.Text = Rank(battle?.previousPeriodRank);
        m_text_battle_entry.text =
            battle is null ? ""
            : battle.isEntry ? "TEXT_ID_TEAM_COMMON_DETAILS_BATTLE_ENTRY"
            : "TEXT_ID_TEAM_COMMON_DETAILS_BATTLE_NOT_ENTRY";
        MenuTeamManager.InstantiateTeamEmblem(m_image_emblem, team.emblem, team.shortName, TeamEmblemPlate.EmblemSize.Middle);

        // A missing battle, a rank of 0 and a negative one all give "---"; only ranks from 1 on
        // are shown as numbers.
        static string Rank(int? rank) => rank is > 0 and var place ? place.ToCommaString() : "---";
    }

    /// <summary>
    /// A key without an argument is hidden. Otherwise its label, lock and listener all come from
    /// the same ButtonArg, so that the lock that is drawn and the one asked at the click agree.
    /// </summary>
    private void Wire(ButtonEx key, ButtonArg? arg)
    {
        key.GameObject.SetActive(arg is not null);
        if (arg is null)
            return;
        key.GetComponentInChildren<Label>()!.Text = TextTable.GetText(arg.ButtonTextId);
        MenuTutorialManager.UpdateViewLockObject(key.GameObject, arg.Lock);
        key.Clicked.SetListener(() =>
        {
            // A click that the lock takes for itself ends here. Otherwise the callback gets Close
            // and decides itself whether and when the screen goes.
            if (!MenuTutorialManager.OnClickedButtonLock(arg.Lock))
                arg.OnSelected(m_team_info!, Close);
        });
    }

    private void Close()
    {
        // The flag starts the closing animation; the scene may only be closed after it, or the
        // player would not see it.
        m_animator.SetBool("FlagClose", true);
        MenuUtility.WaitAnimation(m_animator, "CM_Dialog_Out", 0, m_scene_object.CloseSelfScene);
    }

    public void OnClickedButtonCopyID()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Plain digits without the separators that the label shows, so that the ID can be pasted
        // as a number.
        MenuUtility.CopyToClipBoard(m_team_info?.userTeamId.ToString());
    }

    public void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Close();
    }
}
