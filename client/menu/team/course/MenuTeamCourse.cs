/*
 * Shows the team's course above the courses that members offer, for time attacks or for a battle,
 * as m_course_type says. ChangeScene packs the manager and the type into an Opening, Gather
 * unpacks it and asks for the list, and Setup builds the plates. A routine then draws the pictures
 * one after another and calls Show when enough are ready. m_offers ties each plate to its offer
 * for the keys and the pictures, and a set of finished plates lets the routine start over without
 * repeating work.
 */
using System.Collections;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuTeamManager;

namespace Tavrin.Client.Menu;

/// <summary>The courses that members offer. One becomes the team's own for time attacks, or the one that the team defends in a
/// battle.</summary>
[SceneBehaviour]
public sealed partial class MenuTeamCourse : MenuScreen
{
    public enum CourseType
    {
        Invalid = -1,
        TeamTimeAttack,
        TeamBattle,
        Num,
    }

    /// <summary>So many pictures are ready before the screen shows itself.</summary>
    private const int SCENE_OPEN_COURSE_THUMBNAIL_NUM = 4;

    [SceneData]
    private ScrollView m_scroll_rect_share_team_course_plate = null!;

    [SceneData]
    private RectTransform m_parent_team_course_plate = null!;

    [SceneData]
    private GameObject m_obj_empty_list = null!;

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private GameObject[] m_image_select_course = [];

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    /// <summary>
    /// Plates that have their picture. A plate must be taken out when its course changes, or the
    /// old picture stays.
    /// </summary>
    private readonly HashSet<TeamCoursePlate> m_created_thumbnail_course_plate_list = [];
    /// <summary>
    /// In the order of the server's list, which is also the order in which pictures are drawn.
    /// </summary>
    private readonly List<(TeamCoursePlate plate, MemberCourse offer)> m_offers = [];
    private MenuTeamManager m_manager = null!;
    private ModelCourse? m_model_course;
    private TeamCoursePlate? m_team_plate;
    private Routine? m_corutine_thumbnail;
    private CourseType m_course_type = CourseType.Invalid;

    private sealed record Opening(MenuTeamManager? Manager, CourseType Type);

    private bool IsBattle => m_course_type == CourseType.TeamBattle;
    private long EntryCloseat => IsBattle ? m_manager.GetTeamBattleCloseatTimestamp(TeamBattlePhaseType.Entry) : 0;

    public static SceneRequest? ChangeScene(MenuTeamManager? manager, CourseType course_type) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TeamCourse, new Opening(manager, course_type));

    /// <summary>
    /// Show is called from the picture routine, so a path that never starts the routine must leave
    /// the scene or show it by itself.
    /// </summary>
    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without an Opening the type is Invalid, which behaves like the time attack because
        // IsBattle tests for TeamBattle alone.
        var opening = arg.FirstOrDefault() as Opening;
        m_manager = MenuTeamManager.Take(opening?.Manager, m_scene_object);
        m_course_type = opening?.Type ?? CourseType.Invalid;
        // Neither the list nor the footer is prepared here; Setup then asks LeavesForNewPhase
        // before it builds anything.
        if (IsBattle && m_manager.HasNewPhase)
            return; // of which the player hears first
        // The model scene is added only when no facade is found; Setup fetches the facade
        // afterwards.
        needs.Scene(ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null);
        needs.Until(() => m_manager.CanSend);
        // The list is asked for in here so that the request comes after the wait for CanSend.
        needs.Then(() =>
        {
            // The battle's request answers with a code, which is turned into the bool that the
            // time attack's request gives directly.
            if (IsBattle)
                needs.Answer(
                    (Action<bool> done) =>
                        m_manager.RequestTeamBattleCourseGetMemberCourseList(m_manager.TeamBattleTop?.roundId ?? 0, code =>
                            done(code == ErrorCode.SUCCESS_RESULT)
                        )
                );
            else
                needs.Answer(m_manager.RequestTeamCourseGetMemberCourseList);
        });
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = onClickedButtonBack });
    }

    protected override bool TakeWayBack() => MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false) is not null;

    [CalledOnSceneFront]
    private void OnFront() => m_manager.ActiveTeamCourseRankingListDialog();

    /// <summary>
    /// The ID is the one that WaitThumbnail was given. OrNull covers a model that was never fetched
    /// or is gone already.
    /// </summary>
    protected override void OnDestroyed() => m_model_course.OrNull()?.Leave(SceneID.TeamCourse);

    protected override void Setup()
    {
        m_model_course = ModelCourse.GetFacade();
        // A time attack goes straight to setup. In a battle LeavesForNewPhase is asked first, and
        // if it says true no plates are built.
        if (!IsBattle || !m_manager.LeavesForNewPhase())
            setup();
    }

    internal static string Author(string? name) =>
        string.IsNullOrEmpty(name) ? "" : TextTable.GetText("TEXT_ID_TEAM_TEAM_COURSE_SETTING_COURSE_AUTHOR", name);

    /// <summary>Nobody has edited the usual course; it can't be deleted.</summary>
    private static bool IsDefaultTeamCourse(CourseRecord? course) => course is null or { editedAt: 0 };

    private void setup()
    {
        m_text_title.Text = TextTable.GetText(IsBattle ? "TEXT_ID_TEAM_BATTLE_COURSE_SETTING_TITLE" : "TEXT_ID_UI_TEAM_COURSE");
        // Reads as (i == 0) != IsBattle. For a time attack index 0 is on and index 1 off; for a
        // battle 0 is off and 1 on.
        for (int i = 0; i < m_image_select_course.Length; i++)
            m_image_select_course[i].SetActive(i == 0 != IsBattle);
        if (IsBattle)
            AddBattlePlate();
        else if (m_manager.TeamCourseSetting is { } setting)
            AddTeamPlate(setting);
        foreach (MemberCourse offer in m_manager.ShareTeamCourseList ?? [])
        {
            var arg = new TeamCoursePlate.Arg(
                offer.course?.name ?? "",
                Author(offer.userName),
                IsBattle ? TeamCoursePlate.PlateType.ShareTeamBattle : TeamCoursePlate.PlateType.Share,
                m_scroll_rect_share_team_course_plate.Content
            );
            // The loop variable is new in each round, so each listener keeps its own offer.
            arg.OnCoursePreviewSelected.AddListener(() => OpenPreview(offer.course));
            arg.OnTeamCourseSettingsSelected.AddListener(() => Choose(offer.profileId));
            // An offer whose plate can't be made is left out, and the notice for an empty list
            // counts plates, not offers.
            if (TeamCoursePlate.Instantiate(arg) is { } plate)
                m_offers.Add((plate, offer));
        }
        m_obj_empty_list.SetActive(m_offers.Count == 0);
        MarkChosen();
        startCreateThumbnails();
    }

    /// <summary>What the team has already can't be chosen again: that would only empty its ranking.</summary>
    private void MarkChosen()
    {
        // Before the team has entered the battle nothing counts as its own: own is null, and an
        // offer with a user name keeps its key.
        TeamCourseSetting? own = !IsBattle || m_manager.CheckTeamBattleEntry() ? m_manager.TeamCourseSetting : null;
        // A key is locked only if the user, id, name and editedAt all match. The same course with
        // editedAt 200 instead of 100 has been edited since, so it can be chosen again.
        foreach ((TeamCoursePlate plate, MemberCourse offer) in m_offers)
            plate.SetSettingsButtonInteractable(
                own?.createCourseUser != offer.userName
                    || (own.course?.courseId, own.course?.name, own.course?.editedAt)
                        != (offer.course?.courseId, offer.course?.name, offer.course?.editedAt)
            );
    }

    private void AddTeamPlate(TeamCourseSetting setting)
    {
        var arg = new TeamCoursePlate.Arg(
            setting.course?.name ?? "",
            Author(setting.createCourseUser),
            TeamCoursePlate.PlateType.Team,
            m_parent_team_course_plate
        );
        arg.OnDeleteSelected.AddListener(Delete);
        arg.OnRankingResetSelected.AddListener(ResetRanking);
        arg.OnRankingSelected.AddListener(OpenRanking);
        m_team_plate = TeamCoursePlate.Instantiate(arg);
        m_team_plate?.SetDeleteButtonInteractable(!IsDefaultTeamCourse(setting.course));
    }

    /// <summary>
    /// Without an entry, or without a course, the plate stands empty and marked as not entered. It
    /// gets no listeners, since a TeamBattle plate hides the keys that would call them.
    /// </summary>
    private void AddBattlePlate()
    {
        TeamCourseSetting? setting =
            m_manager.CheckTeamBattleEntry() && m_manager.TeamCourseSetting is { course: not null } chosen ? chosen : null;
        m_team_plate = TeamCoursePlate.Instantiate(
            new TeamCoursePlate.Arg(
                setting?.course?.name ?? "",
                setting is null ? "" : Author(setting.createCourseUser),
                TeamCoursePlate.PlateType.TeamBattle,
                m_parent_team_course_plate,
                EntryCloseat,
                setting is not null
            )
        );
    }

    // Pictures, one at a time

    private void startCreateThumbnails()
    {
        // Only one routine may run, as both would draw the same plates. The new one passes over
        // those already finished.
        m_corutine_thumbnail?.Stop();
        m_corutine_thumbnail = StartRoutine(waitCousePlateThumbnail());
    }

    private IEnumerator waitCousePlateThumbnail()
    {
        // The team's picture comes first. In a battle without an entry the plate shows no course,
        // so it gets no picture even if the manager holds a setting.
        if (m_team_plate is not null && (!IsBattle || m_manager.CheckTeamBattleEntry()))
            yield return CreateCourseThumbnail(m_team_plate, m_manager.TeamCourseSetting?.course);
        for (int i = 0; i < m_offers.Count; i++)
        {
            // With 6 offers the screen opens after pictures 0 to 3, and 4 and 5 follow in view.
            // With 4 or fewer this is never reached and the call after the loop opens it.
            if (i == SCENE_OPEN_COURSE_THUMBNAIL_NUM)
                Show();
            yield return CreateCourseThumbnail(m_offers[i].plate, m_offers[i].offer.course);
        }
        Show();
    }

    private IEnumerator CreateCourseThumbnail(TeamCoursePlate plate, CourseRecord? course)
    {
        // Ending here costs the plate only its picture; the caller goes on with the next one.
        if (course is null || !m_model_course.IsAlive() || m_created_thumbnail_course_plate_list.Contains(plate))
            yield break;
        // The picture is made as large as the plate shows it, with fractions cut off: 320.7
        // becomes 320.
        System.Numerics.Vector2 size = plate.GetImageCourseSize();
        yield return m_model_course.WaitThumbnail(
            course,
            SceneID.TeamCourse,
            bg_display: false,
            (int)size.X,
            (int)size.Y,
            plate,
            sprite =>
            {
                // A failed picture isn't noted as finished, so the next start of the routine tries
                // it again.
                if (sprite is null)
                    return;
                plate.SetupSprite(sprite);
                m_created_thumbnail_course_plate_list.Add(plate);
            },
            m_course_image_creator
        );
    }

    private void OpenPreview(CourseRecord? course)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(course);
    }

    public void onClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (IsBattle)
            MenuTeamBattleTeamInfo.ChangeScene(m_manager, 0);
        else
            MenuTeamTop.ChangeScene(m_manager, flag_auto_home: true);
    }
}
