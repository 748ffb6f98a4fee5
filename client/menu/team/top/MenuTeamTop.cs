/*
 * Runs the team entry screen. Gather notes the server requests through AskHome, and Setup then
 * decides by membership, tutorial phase and open notices whether to go on to the team's home,
 * offer TeamUnJoinDialog or show the page itself. Notices come first, then points, then the chat.
 * While the screen stands, OnUpdate and OnNewHour follow the battle phases and look for
 * invitations. The MenuTeamManager holds the shared state, such as the notices and the current
 * battle phase, and updateView draws from it.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;
using static Tavrin.Protocol.Definitions.Badge;

namespace Tavrin.Client.Menu;

/// <summary>The way into everything about teams. Who has none is offered to found or find one; members see how their team stands.</summary>
[SceneBehaviour]
public sealed partial class MenuTeamTop : MenuScreen
{
    /// <summary>
    /// BUTTON_PHASE is the only button id that getButtonObject can find an object for. The other
    /// value is in seconds, as it is added to Unix time.
    /// </summary>
    private const int BUTTON_PHASE = 90105,
        SECONDS_BETWEEN_LOOKS = 10;

    /// <summary>What a battle has to say at home, too.</summary>
    private static readonly List<int> s_battle_marks =
    [
        RULE_TEAM_BATTLE_PHASE_ENTRY,
        RULE_TEAM_BATTLE_PHASE_BATTLE,
        RULE_TEAM_BATTLE_PHASE_RESULT_CONFIRMATION,
    ];

    [SceneData]
    private Label m_text_team_name = null!;

    [SceneData]
    private Image m_image_emblem = null!;

    [SceneData]
    private Label m_text_team_battle_ranking = null!;

    [SceneData]
    private UIImageContainer m_uI_image_container_team_position = null!;

    [SceneData]
    private RectTransform m_obj_team_battle_pahse_plate = null!;

    [SceneData]
    private GameObject m_obj_badge = null!;

    [SceneData]
    private GameObject m_obj_badge_battle = null!;

    [SceneData]
    private Label m_text_team_point = null!;
    private MenuTeamManager m_manager = null!;
    /// <summary>
    /// Setup clears it when notices keep the player here, which also switches the point check on
    /// for the second fetch.
    /// </summary>
    private bool m_flag_auto_home;
    /// <summary>
    /// The first is the end time of the round for which OnUpdate has already asked the server
    /// again; the second is the Unix time from which LookForNews may ask once more.
    /// </summary>
    private long m_renewed_after,
        m_next_look;
    private TeamUnJoinDialog? m_offer;

    private sealed record Opening(MenuTeamManager? Manager, bool GoesHome);

    /// <param name="flag_auto_home">Members go on to their team's home at once.</param>
    /// <param name="from">The screen that gives way, where another one may still be closing over it.</param>
    public static SceneRequest? ChangeScene(MenuTeamManager? manager, bool flag_auto_home, SceneObject? from = null) =>
        (from ?? SceneStock.GetActiveSceneObject())?.ChangeScene(SceneID.TeamTop, new Opening(manager, flag_auto_home));

    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = Take(opening?.Manager, m_scene_object);
        m_flag_auto_home = opening is { GoesHome: true };
        AskHome(needs);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { flag_esc_home = true, flag_stop_chat = false });
    }

    protected override void OnDestroyed() => ForgetChat();

    /// <summary>New points are told once, and only where the player sees them.</summary>
    private void AskHome(Needs needs)
    {
        // Must come first: the phase read in the next line depends on it.
        m_manager.UpdateTutorialPhase();
        bool has_tour = m_manager.TutorialPhase != TeamTutorialPhase.None;
        needs.Until(() => m_manager.CanSend);
        // The points are left out for a player who is about to be sent on to the team's home or is
        // on a tour, since this page would not show them. The flag is read when the step runs, the
        // tour when it is planned.
        needs.Then(() => needs.Answer((Action<bool> done) => m_manager.RequestTeamHome(done, !m_flag_auto_home && !has_tour)));
        // The answer itself is ignored: done is called whatever it brings, and updateView reads
        // the badges from the BadgeManager.
        needs.Answer((Action done) => Footer.BadgeManager.GetInstance().RequestBadgeList(m_scene_object, [.. s_battle_marks], _ => done()));
        if (has_tour)
            needs.Then(() => needs.Answer((Action done) => m_manager.RequestTeamCourseGetCourseForTutorial(_ => done())));
    }

    protected override void Setup()
    {
        // In the ExistingUser_1st phase the player is treated as a member without asking
        // IsTeamJoin.
        bool is_member = m_manager.TutorialPhase == TeamTutorialPhase.ExistingUser_1st || m_manager.IsTeamJoin();
        if (is_member)
        {
            Position position = m_manager.GetMyTeamPosition();
            // The notices are flags added to what the manager holds already, so several can wait
            // at once and they outlast a second run of Setup.
            if (position == Position.Leader && m_manager.IsLeaderTransferredBadge)
                m_manager.NoticeStatus |= Notice.LeaderTransfer;
            if (position == Position.SubLeader && m_manager.IsSubLeaderDecidedBadge)
                m_manager.NoticeStatus |= Notice.SubLeader;
            if (m_manager.IsRequestAcceptedBadge)
                m_manager.NoticeStatus |= Notice.JoinRequestApproved;
            // Only without notices does the player go straight on; otherwise Tell has to show them
            // on this page first.
            if (m_manager.NoticeStatus == Notice.None && (m_flag_auto_home || m_manager.TutorialPhase != TeamTutorialPhase.None))
            {
                MenuTeamHome.ChangeScene(m_manager);
                return;
            }
            if (m_flag_auto_home)
            {
                // Cleared before the fetch: AskHome now asks for the points as well, and the
                // second Setup cannot come back into this branch.
                m_flag_auto_home = false;
                Fetch(AskHome, Setup); // the player stays, and hears of the points, too
                return;
            }
            if (m_manager.NoticeStatus == Notice.None)
                executeTutorial(StartChatAfterLesson);
            // Has to be set before updateView, which draws this phase, and it is what OnUpdate
            // compares with to notice a change.
            m_manager.CurrentTeamBattlePhaseType = m_manager.GetTeamBattlePhaseType(true);
        }
        // Both lists must have arrived, though they may be empty. If one is null the page itself
        // is shown instead of the offer.
        bool asks = !is_member && m_manager is { JoinRequestTeamList: not null, InviteRequestTeamList: not null };
        if (asks)
        {
            m_offer = TeamUnJoinDialog.Instantiate(new TeamUnJoinDialog.Arg(static () => PitBoxScene.ChangeScene(), m_manager));
            // The lists have just been fetched, so the first look comes 10 seconds from now.
            m_next_look = TimeUtility.GetNowUnixTime() + SECONDS_BETWEEN_LOOKS;
            m_obj_base.SetActive(false);
        }
        else
            Show();
        if (is_member && m_manager.NoticeStatus != Notice.None)
            Tell(); // who doesn't know yet that he is in the team wouldn't know what its points are
        else
            TellPoints();
        updateView();
    }

    private void TellPoints()
    {
        // While a tutorial is active the points wait: executeTutorial runs the same lottery from
        // its own callback, and a second one here would tell them twice.
        if (MenuTutorialManager.GetActiveTutorialId() == 0)
            TeamPointLottery(StartChat);
    }

    /// <summary>One after the other: who was taken in may lead the team by now.</summary>
    private void Tell()
    {
        (Notice notice, string text) =
            (m_manager.NoticeStatus & Notice.JoinRequestApproved) != 0
                ? (Notice.JoinRequestApproved, "TEXT_ID_TEAM_PRE_HOME_APPLY_4_JOIN_ACCEPT")
            : (m_manager.NoticeStatus & Notice.LeaderTransfer) != 0
                ? (Notice.LeaderTransfer, "TEXT_ID_TEAM_MEMBER_HOME_LEADER_AUTHORITY_TRANSFERRED")
            : (Notice.SubLeader, "TEXT_ID_UI_TEAM_SUBLEADER_NOW");
        MenuUtility.InstantiateMessageBoxOk(text, () =>
        {
            m_manager.NoticeStatus &= ~notice;
            updateView();
            if (m_manager.NoticeStatus != Notice.None)
                Tell();
            // the news of the player's own standing go with it
            else
                m_manager.RequestTeamConfirmBadge(BadgeType.Invate, _ =>
                {
                    // The answer may come after the screen is gone; lesson, points and chat all
                    // need it.
                    if (this == null)
                        return;
                    executeTutorial(StartChatAfterLesson);
                    TellPoints();
                });
        });
    }

    private void updateView()
    {
        m_text_team_name.Text = m_manager.TeamInfo?.name ?? "";
        InstantiateTeamEmblem(m_image_emblem, m_manager.TeamInfo?.emblem, m_manager.TeamInfo?.shortName, TeamEmblemPlate.EmblemSize.Middle);
        m_text_team_battle_ranking.Text = m_manager.GetTextTeamBattleRanking(false);
        ShowPosition(m_uI_image_container_team_position, m_manager.GetMyTeamPosition());
        GetComponentInChildren<ListKeeper>(includeInactive: true)
            ?.Say(m_manager.TeamInfo?.memberCount == 1 ? "TEXT_ID_UI_KEEPER_TEAM_ALONE" : "TEXT_ID_UI_KEEPER_TEAM");
        m_obj_badge.SetActive(m_manager.IsNewRequestBadge);
        m_obj_badge_battle.SetActive(
            s_battle_marks.Exists(static rule => Footer.BadgeManager.GetInstance().IsExist(Definitions.Button.HOME_TEAM, rule, 0))
        );
        ShowPoints();
        // Without battle data the phase is Invalid. While a period result can still be confirmed,
        // the phase is asked afresh with false instead of taken from the stored one.
        TeamBattlePhaseType phase =
            m_manager.TeamBattleTop is not { } round ? TeamBattlePhaseType.Invalid
            : round.isCanConfirmPeriodResult ? m_manager.GetTeamBattlePhaseType(false)
            : m_manager.CurrentTeamBattlePhaseType;
        // An old result stands until it was seen, however long the next round's entries are open already.
        long closeat = phase == TeamBattlePhaseType.Result && m_manager.IsNextRoundOn ? -1 : m_manager.GetTeamBattleCloseatTimestamp(phase);
        // A plate from an earlier call is changed in place. Since updateView runs many times on
        // one screen, building a new one each time would stack them.
        if (
            m_obj_team_battle_pahse_plate.ChildCount > 0
            && m_obj_team_battle_pahse_plate.GetChild(0).GetComponent<TeamBattlePhasePlate>() is { } plate
        )
            plate.ChangeInfo(phase, closeat);
        else
            TeamBattlePhasePlate.Instantiate(new TeamBattlePhasePlate.Arg(phase, closeat, m_obj_team_battle_pahse_plate));
    }

    protected override void OnNewHour()
    {
        if (!m_manager.IsTeamJoin())
            return;
        updateView();
        // Who missed the last round has a result of the period all the same: only the server knows of it.
        if (
            m_manager is { CurrentTeamBattlePhaseType: TeamBattlePhaseType.NotEntry, TeamBattleTop.isFinalRound: true, CanSend: true }
            && m_manager.GetTeamBattlePhaseType(false) == TeamBattlePhaseType.Result
        )
            m_manager.RequestTeamHome(_ => ShowPhase(), pointcheck: false);
    }

    /// <summary>Who stays here while a phase ends sees the next one, and after a round's end the next round.</summary>
    protected override void OnUpdate()
    {
        if (m_offer.IsAlive())
            LookForNews(m_offer);
        // Runs each frame, so the cheap tests come first. Without battle data, a new phase or a
        // valid current phase there is nothing to do.
        if (m_manager is not { TeamBattleTop: { } round, HasNewPhase: true, CurrentTeamBattlePhaseType: not TeamBattlePhaseType.Invalid })
            return;
        if (m_manager.GetTeamBattlePhaseType(true) != m_manager.CurrentTeamBattlePhaseType)
            ShowPhase();
        else if (m_renewed_after != EndOf(round) && m_manager.CanSend)
        {
            // Noted before the request, so that the following frames don't send it again. If a
            // round closes at 1000 and its result at 1500, the mark is 1500, and only a round with
            // another end leads to a new request. While CanSend is false the mark stays open and a
            // later frame tries again.
            m_renewed_after = EndOf(round);
            m_manager.RequestTeamHome(_ => ShowPhase(), pointcheck: false);
        }

        // A round that is over stands on while its result can be seen.
        static long EndOf(TeamBattleHijackTop round) => Math.Max(round.roundClosedAt, round.resultConfirmationClosedAt);
    }

    private void ShowPhase()
    {
        // Reached from server answers too, which can arrive after the screen has been destroyed.
        if (IsDestroyed)
            return;
        m_manager.CurrentTeamBattlePhaseType = m_manager.GetTeamBattlePhaseType(true);
        updateView();
    }

    /// <summary>Friends invite a player who waits here, or take him in.</summary>
    private void LookForNews(TeamUnJoinDialog offer)
    {
        long now = TimeUtility.GetNowUnixTime();
        if (now < m_next_look || m_manager.TutorialPhase != TeamTutorialPhase.None || !IsOffered())
            return;
        // Set before the request, so a slow answer doesn't let the next frame ask again. A look at
        // second 110 allows the next one from 120 on.
        m_next_look = now + SECONDS_BETWEEN_LOOKS;
        m_manager.LookForNews(() =>
        {
            // Asked again, because the player may have left or opened another dialog while the
            // request was under way.
            if (!IsOffered())
                return;
            if (m_manager.IsTeamJoin())
            {
                // The offer has to go before Setup, which now takes the member's path and shows
                // the page or leads on to the home.
                EngineObject.Destroy(offer.GameObject);
                Setup();
            }
            else
                offer.ShowWhatIsPossible();
        });

        // The offer must be the one dialog that is open, on the active screen, with no change of
        // scene going on; otherwise something would change beneath the player.
        bool IsOffered() =>
            offer != null
            && SceneStock.IsActiveScene(SceneID.TeamTop)
            && !SceneStock.IsLoadingScene
            && !SceneStock.IsClosingScene
            && DialogRoot.GetInstance is { Transform.ChildCount: 1 };
    }

    /// <summary>The badge of a leader or sub-leader; others have none.</summary>
    internal static void ShowPosition(UIImageContainer badge, Position position)
    {
        // A position of 0 gives -1, which as uint is 4,294,967,295 and so not below Count: one
        // comparison hides the badge for both ends of the range.
        int index = (int)position - 1;
        badge.GameObject.SetActive((uint)index < badge.Count);
        if (index >= 0)
            badge.Index = index;
    }

    private GameObject? getButtonObject(int button_id) => button_id == BUTTON_PHASE ? m_obj_team_battle_pahse_plate.GameObject : null;

    /// <summary>Answers whether a lesson has run.</summary>
    private void executeTutorial(Action<bool> on_finished)
    {
        bool has_begun = MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                MenuTutorialManager.InstantiateViewArrowObject(getButtonObject(button_id), arrow_position, arrow_type, () =>
                    executeTutorial(on_finished)
                );
                MenuTutorialManager.ClearTutorial(_ =>
                {
                    if (m_manager.GetTeamPoint > 0)
                        MenuTutorialManager.DestoryArrow(); // it would stand over their box
                    TeamPointLottery(() => on_finished(true));
                });
            }
        );
        // No lesson to run: the callback is told so at once, and StartChatAfterLesson then leaves
        // the chat to TellPoints.
        if (!has_begun)
            on_finished(false);
    }

    private void StartChatAfterLesson(bool has_run)
    {
        if (has_run)
            StartChat();
    }

    private void StartChat()
    {
        // Comes from callbacks of dialogs and requests that may outlive the screen. The manager
        // gets updateView to call back.
        if (this != null)
            m_manager.StartChat(updateView);
    }

    // Keys

    public void OnClickedButtonHome()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        MenuTeamHome.ChangeScene(m_manager);
    }

    public void OnClickedButtonRentalBody() => MenuTeamRentalBody.ChangeScene(manager: null, m_manager);

    public void OnClickedButtonGvG()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        MenuTeamBattlePhaseInfo.ChangeScene(m_manager, flag_entry_effect: false);
    }

    public void OnClickedButtonHelp()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToTeam);
    }

    public void OnClickedButtonTeamInfo()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // What is done behind the dialog may change the team or the membership, so the page is
        // fetched and decided on again from the start.
        InstantiateTeamInfoDialog(m_manager, SceneID.TeamTop, _ => Fetch(AskHome, Setup));
    }

    public void OnClickedButtonTeamBattleRanking()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        ChangeSceneTeamBattleRanking(m_manager, SceneID.TeamTop, on_error: null);
    }

    public void OnClickedButtonTeamPoint()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        TeamPointDetailDialog.OpenDetailDialog(m_manager);
    }
}
