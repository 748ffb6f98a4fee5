/*
 * Runs the team home from opening to closing: Gather takes the manager and asks for what Setup
 * needs, and Setup fills the screen and starts either the tour or the chat poll. OnFront polls
 * anew when the screen comes to the front; OnBack and OnDestroyed stop it. teamHomeUpdate asks for
 * the team again when the poll or the team dialog reports a change, then refreshes the texts and,
 * if the course differs, its picture. Key handlers pass m_manager on to other team screens, so
 * these work on the same data.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>Home of the player's team: its course with a time attack and a ranking, and what the members say.</summary>
[SceneBehaviour]
public sealed partial class MenuTeamHome : MenuScreen
{
    [SceneData]
    private Label m_text_team_name = null!,
        m_text_team_course_name = null!,
        m_text_team_course_creator_name = null!,
        m_text_team_battle_ranking = null!;

    [SceneData]
    private Label m_text_my_best_record = null!,
        m_text_my_best_record_rank = null!,
        m_text_course_record = null!;

    [SceneData]
    private Image m_image_emblem = null!,
        m_image_course = null!;

    [SceneData]
    private GameObject m_image_badge = null!,
        m_obj_team_course_settings_button = null!,
        m_obj_team_settings_button = null!;

    [SceneData]
    private UIImageContainer m_uI_image_container_team_position = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    private MenuTeamManager m_manager = null!;
    private ModelCourse? m_model_course;
    /// <summary>
    /// m_is_leaving_team keeps OnFront from polling for a team the player is out of, m_is_open
    /// holds the tour back until the opening animation has ended, and m_is_behind tells
    /// teamHomeUpdate that the home is not in front.
    /// </summary>
    private bool m_is_leaving_team,
        m_is_open,
        m_is_behind;

    private bool IsTour => m_manager.TutorialPhase != TeamTutorialPhase.None;

    public static SceneRequest? ChangeScene(MenuTeamManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamHome, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_manager = Take(arg, m_scene_object);
        m_chat_manager.SceneObject = m_scene_object;
        HideTour();
        // The course scene is asked for only if no facade stands yet; Setup picks the facade up
        // afterwards.
        needs.Scene(ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null);
        if (IsTour)
            needs.Until(() => m_is_open);
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonClose });
    }

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        if (IsTour)
        {
            m_manager.SetupTutorialData(out List<ChatPostInfo> posts);
            // Neither Setup nor OnFront polls during the tour, so its posts come from the manager.
            // They are added before setupTeamHomeChat draws the lines.
            m_chat_lines.Add(posts);
        }
        setupTeamInfo();
        setupTeamHomeChat();
        startCreateThumbnail();
        if (IsTour)
        {
            restartChatText();
            StartTour();
        }
        else
            startPolling(false);
    }

    [CalledOnSceneOpenAnimationEnd]
    private void OnOpenAnimationEnd() => m_is_open = true;

    [CalledOnSceneFront]
    private void OnFront()
    {
        m_is_behind = false;
        if (IsTour || m_is_leaving_team)
            return;
        // Poll takes a missing Last for a first fetch and shows it whole, so the old lines go
        // before it starts. Saved posts fill the time until the answer comes.
        m_chat_lines.Clear();
        if (m_manager.TeamInfo is { } team && m_chat_manager.CheckSavedChatPost(ChatType.Team, team.userTeamId))
        {
            m_chat_lines.Show(m_chat_manager.SavedChatPostInfoList);
            restartChatText();
        }
        startPolling(false);
        m_manager.ActiveTeamCourseRankingListDialog();
    }

    [CalledOnSceneBack]
    private void OnBack()
    {
        m_is_behind = true;
        stopPolling();
    }

    protected override void OnDestroyed()
    {
        stopPolling();
        m_model_course.OrNull()?.Leave(SceneID.TeamHome);
    }

    private void setupTeamInfo()
    {
        if (m_manager.TeamInfo is not { } team)
            return;
        Position position = m_manager.GetMyTeamPosition();
        TeamCourseHome? place = m_manager.TeamCourseHome;
        m_text_team_name.Text = team.name;
        InstantiateTeamEmblem(m_image_emblem, team.emblem, team.shortName, TeamEmblemPlate.EmblemSize.Middle);
        m_text_team_battle_ranking.Text = m_manager.GetTextTeamBattleRanking(false);
        m_text_team_course_name.Text = place?.course?.name ?? "";
        m_text_team_course_creator_name.Text = MenuTeamCourse.Author(place?.createUserName);
        m_obj_team_course_settings_button.SetActive(m_manager.IsLeading);
        m_obj_team_settings_button.SetActive(position == Position.Leader);
        // The course home or the record may be missing; -1 then takes the place of the time and
        // IsTime refuses it, so own!.rank is read only when own exists.
        TeamCourseMyRecord? own = place?.myBestRecord;
        m_text_my_best_record.Text = GetStringRecord(own?.recordTime ?? -1);
        m_text_my_best_record_rank.Text = IsTime(own?.recordTime ?? -1)
            ? TextTable.GetText("TEXT_ID_TEAM_TEAM_COURSE_RANK", own!.rank)
            : "";
        m_text_course_record.Text = GetStringRecord(place?.topRecord ?? -1);
        MenuTeamTop.ShowPosition(m_uI_image_container_team_position, position);
        m_image_badge.SetActive(m_manager.IsNewRequestBadge);
    }

    /// <summary>
    /// 0 counts as a time, while -1 and 2147483647 (int.MaxValue) do not and get the text for no
    /// participation.
    /// </summary>
    internal static bool IsTime(long time) => time is >= 0 and < int.MaxValue;

    private static string GetStringRecord(long time) =>
        IsTime(time) ? RaceUtility.RaceTimeToString(time) : TextTable.GetText("TEXT_ID_PLOFILE_GP_NO_PARTICIPATION_2");

    private void startCreateThumbnail() =>
        m_model_course.OrNull()?.ShowThumbnail(m_manager.TeamCourseHome?.course, SceneID.TeamHome, m_image_course, m_course_image_creator);

    /// <summary>Something has happened in the team: who the player is there, its course, or that the player is out of it.</summary>
    private IEnumerator teamHomeUpdate()
    {
        stopPolling();
        // Kept before the request, because the answer may change what the manager holds and leave
        // nothing to compare with.
        CourseRecord? known = m_manager.TeamCourseHome?.course;
        bool is_answered = false;
        m_manager.RequestTeamHome(_ => is_answered = true, pointcheck: false);
        while (!is_answered)
            yield return null;
        // The wait above ends with any answer, good or bad; what the manager holds by then
        // decides.
        if (!m_manager.IsTeamJoin())
        {
            MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
            yield break;
        }
        setupTeamInfo();
        // The picture is made again only if the id, the number of sections or editedAt differs, so
        // an edit under the same courseId is noticed as well.
        if (
            known is not null
            && m_manager.TeamCourseHome?.course is { } now
            && (now.courseId != known.courseId || now.sectionList.Count != known.sectionList.Count || now.editedAt != known.editedAt)
        )
            startCreateThumbnail();
        // No field holds this routine, so the stopPolling in OnBack does not reach it and it has
        // to look for itself.
        if (m_is_behind)
            yield break; // the chat was opened meanwhile; the home goes on when it is back
        restartChatText(); // the news that led here
        // True makes Poll wait first. Otherwise a change that is reported again each time would
        // send Poll and this routine round and round without a pause.
        startPolling(true);
    }

    // Keys

    public void OnClickedButtonHelp()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToTeam);
    }

    public void OnClickedButtonSettings()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuTeamCreate.ChangeScene(m_manager, SceneID.TeamHome);
    }

    public void OnClickedButtonTeamInfo()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        InstantiateTeamInfoDialog(m_manager, SceneID.TeamHome, code =>
        {
            // After either code OnFront returns early, so neither the poll nor the ranking dialog
            // starts for a team the player is out of.
            if (code is ErrorCode.SUCCESS_RESULT or ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM)
                m_is_leaving_team = true;
            else if (code == ErrorCode.GAME_TEAM_POSITION_IS_NOT_MEMBER)
                StartRoutine(teamHomeUpdate());
        });
    }

    public void OnClickedButtonTeamBattleRanking()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        ChangeSceneTeamBattleRanking(m_manager, SceneID.TeamHome, on_error: null);
    }

    public void OnClickedButtonCourseSetting()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuTeamCourse.ChangeScene(m_manager, MenuTeamCourse.CourseType.TeamTimeAttack);
    }

    public void OnClickedButtonCoursePreview()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_manager.TeamCourseHome?.course is { } course)
            MenuRaceSelectPreview.OpenScene(course);
    }

    public void OnClickedButtonRanking()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // This stops Tick as well. Both outcomes must start the poll again: on success the
        // callback given to the list does it, on failure the last branch. Poll then brings Tick
        // back after its fetch.
        stopPolling();
        m_manager.RequestTeamCourseRanking(is_received =>
        {
            if (is_received)
            {
                setupTeamInfo();
                m_manager.OpenTeamCourseRankingList(
                    m_manager.TeamCourseHome?.course?.name ?? "",
                    () => startPolling(false),
                    new_rank: 0,
                    old_rank: 0,
                    is_team_emblem: false
                );
            }
            else
                startPolling(false);
        });
    }

    public void OnClickedButtonTimeAttack()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectManageScene.ChangeScene(
            manager: null,
            MenuRaceSelectManager.RaceType.TeamCourseTimeAttack,
            entry_info: null,
            m_manager
        );
    }

    /// <summary>
    /// Gather also gives this to the footer as its back key.
    /// </summary>
    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        MenuTeamTop.ChangeScene(m_manager, flag_auto_home: false);
    }
}
