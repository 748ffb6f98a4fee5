/*
 * Offers the preset courses as plates and copies the chosen one into the course place held in the
 * manager's CourseEdit. Gather requests the presets and the model scene, then builds the plates
 * and starts a routine that draws their pictures one after another. Opening waits for the first
 * few pictures only; the rest follow while the screen is in use. Choosing a plate leads on to the
 * editor, going back leads to the course list, and an uncleared lesson adds a talk and an arrow.
 */
using System.Collections;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

/// <summary>Ready courses to begin with. The one that is taken fills the place that the player has chosen before.</summary>
[SceneBehaviour]
public sealed class MenuEditCoursePresetCourseSelect : MenuScreen
{
    private const SceneID SCENE_ID = SceneID.CourseEditPresetCourseSelect;
    private const int SCENE_OPEN_COURSE_THUMBNAIL_NUM = 5,
        PICTURE = 256,
        LESSON = 4006100,
        ARROW = 1,
        TALKING_PICTURE = 1;

    [SceneData]
    private RectTransform m_parent_obj = null!;

    [SceneData]
    private RectTransform m_obj_tutorial_talk = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    /// <summary>
    /// Plates that have their picture already; a restarted routine passes over them.
    /// </summary>
    private readonly HashSet<CoursePlate> m_is_course_thumbnails = [];
    private MenuEditCourseManager m_manager = null!;
    private ModelCourse? m_model_course;
    /// <summary>
    /// The first plate that was made, where the lesson's arrow will point.
    /// </summary>
    private CoursePlate? m_tutorial_plate;
    private Routine? m_corutine_thumbnail;
    private bool m_is_tutorial,
        m_is_creating,
        m_has_first_pictures;

    public static SceneRequest? ChangeScene(MenuEditCourseManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SCENE_ID, [manager]);

    protected override bool ShowsItself => true;

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Without a manager in the arguments the shared instance is used.
        m_manager = arg.FirstOrDefault() as MenuEditCourseManager ?? MenuEditCourseManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        m_is_tutorial = !MenuTutorialManager.CheckClear(LESSON);
        needs.Answer((Action<bool> done) => m_manager.RequestPresetCourse(done, m_is_tutorial));
        needs.Scene(ModelCourse.AddScene());
        needs.Until(static () => !SceneStock.Contains(SceneID.CourseEditTop)); // it draws with the same model
        needs.Footer(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { on_back = OnClickedButtonBack });
        // The order matters: the plates must exist before the routine looks for them, and the
        // routine sets the flag that the last condition waits for.
        needs.Then(() =>
        {
            m_model_course = ModelCourse.GetFacade();
            setupPresetCoursePlate();
            startCreateThumbnails();
            needs.Until(() => m_has_first_pictures);
        });
    }

    protected override void Setup()
    {
        if (m_is_tutorial)
            m_scene_object.OnOpenAnimationEnd.AddListener(changeTutorial00);
        Show();
    }

    private void setupPresetCoursePlate()
    {
        // A plate that can't be made is left out, and the others still appear.
        foreach (CourseRecord course in m_manager.PresetCourseList)
        {
            if (
                CoursePlate.Instantiate(
                    new CoursePlate.Arg(
                        course.name,
                        course.comment,
                        MenuUtility.GetCourseAttribute(course),
                        course.effect,
                        image: null,
                        m_parent_obj
                    )
                )
                is not { } plate
            )
                continue;
            plate.SetupPresetCourseButton(() => onClickedButtonEdit(course), () => onClickedButtonCoursePreview(course));
            m_tutorial_plate ??= plate;
        }
    }

    private void startCreateThumbnails()
    {
        m_corutine_thumbnail?.Stop();
        m_corutine_thumbnail = StartRoutine(waitCousePlateThumbnail());
    }

    /// <summary>
    /// Pairs course i with child i of the parent, so the plates must stand there in the order of
    /// the list. Each picture is awaited before the next is begun, as they share one model.
    /// </summary>
    private IEnumerator waitCousePlateThumbnail()
    {
        List<CourseRecord> courses = m_manager.PresetCourseList;
        // Index of the last picture that opening waits for: with 8 courses min(8, 5) - 1 = 4, with
        // 3 courses 2. With none it is -1, which the loop never reaches, so the flag is set at
        // once below.
        int open = Math.Min(courses.Count, SCENE_OPEN_COURSE_THUMBNAIL_NUM) - 1;
        if (open < 0)
            m_has_first_pictures = true;
        for (int i = 0; i < courses.Count && i < m_parent_obj.ChildCount; i++)
        {
            // The model is checked anew for each plate, because the routine runs over many frames
            // and the model may be gone by then.
            if (
                m_parent_obj.GetChild(i).GameObject.GetComponent<CoursePlate>() is { } plate
                && !m_is_course_thumbnails.Contains(plate)
                && m_model_course.IsAlive()
            )
                yield return m_model_course.WaitThumbnail(
                    courses[i],
                    SCENE_ID,
                    bg_display: true,
                    PICTURE,
                    PICTURE,
                    plate,
                    sprite =>
                    {
                        plate.SetupSprite(sprite);
                        m_is_course_thumbnails.Add(plate);
                    },
                    m_course_image_creator
                );
            // Also reached when the plate was passed over, so a picture that isn't drawn doesn't
            // hold up the opening.
            if (i == open)
                m_has_first_pictures = true;
        }
        m_corutine_thumbnail = null;
    }

    /// <summary>
    /// Asks for the preset to be put into the chosen place and opens the editor once that is done.
    /// m_is_creating drops further clicks until the answer comes, so that one choice sends one
    /// request.
    /// </summary>
    private void onClickedButtonEdit(CourseRecord preset)
    {
        if (m_is_creating || m_manager.CourseEdit is not { } target)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_is_creating = true;
        m_manager.RequestCreateNewCourse(target.CourseId, preset.courseId, is_made =>
        {
            m_is_creating = false;
            // False, as this is a fresh start in the editor and not a return from a test run.
            if (is_made)
                MenuEditCourseEdit.ChangeScene(m_manager, is_prev_manager: false);
            else
                m_manager.WhenPlaceHasChanged(target.CourseId, () =>
                {
                    // The callback may come after the player has left; a destroyed screen must not
                    // change the scene.
                    if (!IsDestroyed)
                        MenuEditCourseTopList.ChangeScene(m_manager);
                });
        });
    }

    private void onClickedButtonCoursePreview(CourseRecord preset)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(preset);
    }

    /// <summary>
    /// Counts as taken only if the scene change gave back a request.
    /// </summary>
    protected override bool TakeWayBack() => MenuEditCourseTopList.ChangeScene(m_manager) is not null;

    private void OnClickedButtonBack()
    {
        MenuEditCourseTopList.ChangeScene(m_manager);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void changeTutorial00() =>
        RaceTutorialTalk.Instantiate(
            new RaceTutorialTalk.Args
            {
                Message = new TutorialMessage
                {
                    IllustIndex = TALKING_PICTURE,
                    MessageList = [.. Enumerable.Range(8, 4).Select(static page => $"TEXT_ID_TUTORIAL_{LESSON}_{page}")],
                },
                Parent = m_obj_tutorial_talk,
                OnClosed = changeTutorial01,
            }
        );

    /// <summary>
    /// Clears an earlier arrow first, then points at the edit button of the first plate. Without a
    /// living plate or that button no arrow appears.
    /// </summary>
    private void changeTutorial01()
    {
        MenuTutorialManager.DestoryArrow();
        if (m_tutorial_plate.OrNull()?.GameObject.FindFirstChild("PresetEditButton") is { } key)
            MenuTutorialManager.InstantiateViewArrowObject(key, ARROW, Definitions.Tutorial.ARROW_TYPE_FORCE_INDUCTION);
    }
}
