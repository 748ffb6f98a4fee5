/*
 * Shows a team's course, records and remaining time for the current phase, with the main key that
 * fits it. Gather settles which manager and team to use, waits until the manager can send and
 * requests the team's data; Setup then draws it through updateView, which is also handed to the
 * chat as its callback. OnUpdate refreshes the countdown. If a new phase has begun, Gather adds no
 * needs and Setup leaves before drawing. GoBack chooses the scene to return to from the phase and
 * m_is_over, which the answer to the request sets.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>One team in the round and the course that it defends. What can be done there follows from the phase.</summary>
[SceneBehaviour]
public sealed partial class MenuTeamBattleTeamInfo : MenuScreen
{
    /// <summary>What the main key says.</summary>
    private enum Decide
    {
        /// <summary>
        /// The values are indexes into m_image_button_text, so their order must match the objects
        /// set in the scene.
        /// </summary>
        Choose,
        TestRun,
        Aggregate,
        Attack,
        Result,
    }

    private const string TIME_LIMIT = "TEXT_ID_TEAM_BATTLE_TIME_LIMIT_TITLE_PHASE_";

    [SceneData]
    private Label m_text_team_name = null!,
        m_text_team_course_name = null!,
        m_text_team_course_creator_name = null!,
        m_text_team_battle_ranking = null!;

    [SceneData]
    private Image m_image_emblem = null!,
        m_image_course = null!;

    /// <summary>The own team, another one.</summary>
    [SceneData]
    private UIImageContainer m_image_team_plate = null!;

    [SceneData]
    private GameObject m_obj_team_course_settings_button = null!,
        m_obj_record = null!,
        m_obj_ranking_button = null!,
        m_obj_course_preview_button = null!,
        m_obj_no_course = null!;

    [SceneData]
    private Label m_text_my_best_record = null!,
        m_text_my_best_record_rank = null!,
        m_text_course_record = null!,
        m_text_closeat = null!;

    [SceneData]
    private TextTableText m_text_closeat_title = null!;

    [SceneData]
    private ButtonEx m_button_decide = null!;

    [SceneData]
    private GameObject[] m_image_button_text = [];

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    private MenuTeamManager m_manager = null!;
    private ModelCourse? m_model_course;
    private int m_team_id;
    /// <summary>
    /// Set from the result code of the request in Gather; when true, GoBack goes to the team top
    /// whatever the phase is.
    /// </summary>
    private bool m_is_over;

    /// <summary>
    /// Travels as the first scene argument. Without it Gather gets its manager from Take alone and
    /// starts from team 0.
    /// </summary>
    private sealed record Opening(MenuTeamManager? Manager, int TeamId);

    /// <summary>
    /// Also true while TeamInfo is null, so the screen then takes its own-team look.
    /// </summary>
    private bool IsOwn => m_manager.TeamInfo is not { userTeamId: var own } || own == m_team_id;

    /// <param name="team_id">0 = the team that was looked at last, or the own one.</param>
    public static SceneRequest? ChangeScene(MenuTeamManager? manager, int team_id) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamBattleTeamInfo, new Opening(manager, team_id));

    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = Take(opening?.Manager, m_scene_object);
        m_team_id = opening?.TeamId ?? 0;
        if (m_team_id == 0)
            m_team_id = m_manager.TeamBattleTeamInfo?.userTeamId ?? m_manager.TeamInfo?.userTeamId ?? 0;
        if (m_manager.HasNewPhase)
            return; // of which the player hears first
        // A course model that is already there is used again instead of adding its scene twice.
        needs.Scene(ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null);
        needs.Until(() => m_manager.CanSend);
        // The request is built inside Then, so the round and team ids are read when it is made,
        // not when Gather runs. m_is_over is set before done reports, so GoBack already knows it
        // if the answer is a failure.
        needs.Then(() =>
            needs.Answer((Action<bool> done) => m_manager.RequestTeamBattleBase(m_manager.TeamBattleTop?.roundId ?? 0, m_team_id, code =>
                    {
                        m_is_over = CheckErrorCodeChangeTeamBattlePhase(code);
                        done(code == ErrorCode.SUCCESS_RESULT);
                    }))
        );
        needs.Bar(MenuTeamBattleCommon.AddScene(m_manager, MenuTeamBattleCommon.CommonType.TeamBattle), static () => { });
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonClose, flag_stop_chat = false });
    }

    /// <summary>
    /// A null request from GoBack means that no scene change was begun, and is reported as false.
    /// </summary>
    protected override bool TakeWayBack() => GoBack() is not null;

    /// <summary>While the round's teams can be visited, to them.</summary>
    private SceneRequest? GoBack() =>
        !m_is_over
        && m_manager.CurrentTeamBattlePhaseType is TeamBattlePhaseType.Attack or TeamBattlePhaseType.Aggregate or TeamBattlePhaseType.Result
            ? MenuTeamBattleMain.ChangeScene(m_manager, m_team_id)
            : MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);

    protected override void OnDestroyed()
    {
        ForgetChat();
        // Null if Setup left early for a new phase. The SceneID is the same one that
        // startCreateThumbnail passes to ShowThumbnail.
        m_model_course.OrNull()?.Leave(SceneID.TeamBattleTeamInfo);
    }

    /// <summary>
    /// The course model must be fetched before updateView, which ends by drawing the thumbnail with
    /// it; with no model that step is silently passed over.
    /// </summary>
    protected override void Setup()
    {
        if (m_manager.LeavesForNewPhase())
            return;
        m_model_course = ModelCourse.GetFacade();
        Show();
        updateView();
        m_manager.StartChat(updateView);
        SetTeamBattleBgm(IsOwn);
        if (m_manager.CurrentTeamBattlePhaseType == TeamBattlePhaseType.Entry)
            MenuTeamBattleMain.ExecuteBattleTutorial();
    }

    /// <summary>
    /// Draws from the manager's current data and can be repeated at will. As the chat's callback it
    /// may come after the screen is gone, hence the check at the top.
    /// </summary>
    private void updateView()
    {
        if (this == null)
            return;
        TeamBattlePhaseType phase = m_manager.CurrentTeamBattlePhaseType;
        GetComponentInChildren<ListKeeper>(includeInactive: true)?.Say(m_manager.TeamBattleKeeper);
        bool has_entered = m_manager.CheckTeamBattleEntry(),
            is_leading = m_manager.IsLeading,
            is_entry = phase == TeamBattlePhaseType.Entry;
        // The same three phases in which GoBack can lead to the round's teams.
        bool has_records = phase is TeamBattlePhaseType.Attack or TeamBattlePhaseType.Aggregate or TeamBattlePhaseType.Result;
        Team? team = m_manager.TeamBattleTeamInfo;
        TeamBattleHijackCourse? place = m_manager.TeamBattleCourse;

        m_text_team_name.Text = team?.name ?? "";
        InstantiateTeamEmblem(m_image_emblem, team?.emblem, team?.shortName, TeamEmblemPlate.EmblemSize.Middle);
        m_text_team_battle_ranking.Text = m_manager.GetTextTeamBattleRanking(!IsOwn);
        m_image_team_plate.Index = IsOwn ? 0 : 1;
        m_text_team_course_name.Text = place?.course?.name ?? "---";
        m_text_team_course_creator_name.Text = MenuTeamCourse.Author(place?.course is null ? null : place.createUserName);
        m_obj_team_course_settings_button.SetActive(is_entry && is_leading && has_entered); // before that the wide key chooses one
        m_obj_record.SetActive(has_records);
        m_obj_ranking_button.SetActive(has_records && IsOwn);
        // A missing record becomes time 0 and rank 0, which the two helpers turn into the text for
        // no time and an empty rank.
        m_text_my_best_record.Text = GetStringRecord(place?.myBestRecord?.recordTime ?? 0);
        m_text_my_best_record_rank.Text = GetStringRank(place?.myBestRecord?.rank ?? 0, place?.myBestRecord?.recordTime ?? 0);
        m_text_course_record.Text = GetStringRecord(place?.topRecord ?? 0);
        m_obj_course_preview_button.SetActive(has_entered && place?.course is not null);
        m_obj_no_course.SetActive(place?.course is null);

        Decide decide = phase switch
        {
            TeamBattlePhaseType.Entry => has_entered ? Decide.TestRun : Decide.Choose,
            TeamBattlePhaseType.Match => Decide.TestRun,
            TeamBattlePhaseType.Attack => Decide.Attack,
            TeamBattlePhaseType.Aggregate => Decide.Aggregate,
            TeamBattlePhaseType.Result => Decide.Result,
            _ => Decide.Choose,
        };
        // In the Attack phase decide is 3, so only the fourth object is on.
        for (int i = 0; i < m_image_button_text.Length; i++)
            m_image_button_text[i].SetActive(i == (int)decide);
        // Covers states in which the tap leads to no other scene: counting, and Entry for a member
        // who can't choose the missing course. OnClickedButtonDecide then opens a message box at
        // most.
        MenuTutorialManager.LookOff(
            m_button_decide.GameObject,
            phase == TeamBattlePhaseType.Aggregate || is_entry && !has_entered && !is_leading
        );
        m_text_closeat_title.text = phase switch
        {
            TeamBattlePhaseType.Entry => TIME_LIMIT + "ENTRY",
            TeamBattlePhaseType.Match => TIME_LIMIT + "MATCH",
            TeamBattlePhaseType.Attack => TIME_LIMIT + "ATTACK",
            TeamBattlePhaseType.Aggregate => TIME_LIMIT + "AGGREGATE",
            TeamBattlePhaseType.Result => m_manager.IsNextRoundOn ? "TEXT_ID_UI_BATTLE_NEXT_ROUND" : TIME_LIMIT + "RESULT",
            _ => "",
        };
        startCreateThumbnail();
    }

    /// <summary>Phases end on the hour: who waits here hears of the next one.</summary>
    protected override void OnNewHour() => m_manager.LeavesForNewPhase();

    /// <summary>
    /// The range check relies on the phases being ordered from Entry to Result, and the matched
    /// phase serves for the time lookup. Once the next round is on, the time stays empty.
    /// </summary>
    protected override void OnUpdate() =>
        m_text_closeat.Text = m_manager
            is {
                CurrentTeamBattlePhaseType: >= TeamBattlePhaseType.Entry and <= TeamBattlePhaseType.Result and var phase,
                IsNextRoundOn: false
            }
            ? MenuUtility.GetTimeLimitText(m_manager.GetTeamBattleCloseatTimestamp(phase), flag_second: false)
            : "";

    private void startCreateThumbnail() =>
        m_model_course
            .OrNull()
            ?.ShowThumbnail(m_manager.TeamBattleCourse?.course, SceneID.TeamBattleTeamInfo, m_image_course, m_course_image_creator);

    /// <summary>
    /// A time of int.MaxValue or more gives the text for not taking part; one below 1, such as 0,
    /// is formatted as -1.
    /// </summary>
    private static string GetStringRecord(long time) =>
        time >= int.MaxValue
            ? TextTable.GetText("TEXT_ID_PLOFILE_GP_NO_PARTICIPATION_2")
            : RaceUtility.RaceTimeToString(time < 1 ? -1 : time);

    /// <summary>
    /// Needs both a place and a real time: rank 3 with time 0 or int.MaxValue gives "".
    /// </summary>
    private static string GetStringRank(int rank, long time) =>
        rank > 0 && time is > 0 and < int.MaxValue ? TextTable.GetText("TEXT_ID_TEAM_TEAM_COURSE_RANK", rank) : "";
}
