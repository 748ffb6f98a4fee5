/*
 * Loads and shows the course screen, and joins its plates, actions and lessons. Gather sets the
 * manager, requests user info and course list, chooses the lesson, builds the plates and waits for
 * the first pictures. Setup then shows the screen, or goes straight to the editor when PassesOn
 * holds, in which case no plates were built. Both have to agree on this, so neither the lesson nor
 * the list may change in between. OnDestroyed ends the lesson and drops the model that draws the
 * pictures.
 */
using CourseType = Tavrin.Client.Menu.MenuEditCourseManager.CourseInfo.CourseType;

namespace Tavrin.Client.Menu;

/// <summary>The player's courses, and beside them the test course and the one that the team sees. The way into the course editor.</summary>
[SceneBehaviour]
public sealed partial class MenuEditCourseTopList : MenuScreen
{
    private const SceneID SCENE_ID = SceneID.CourseEditTop;

    /// <summary>
    /// Runs in step with m_tab_buttons: setupTabButton uses one index for both, so there must be a
    /// button for each tab.
    /// </summary>
    [SceneData]
    private GameObject[] m_tab_objs = [];

    [SceneData]
    private ButtonEx[] m_tab_buttons = [];

    [SceneData]
    private RectTransform m_parent_obj = null!;

    [SceneData]
    private RectTransform m_test_course_parent_obj_ = null!;

    [SceneData]
    private RectTransform m_share_course_parent_obj_ = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;
    /// <summary>
    /// Set at the start of Gather; Manager must not be used before that.
    /// </summary>
    private MenuEditCourseManager? m_manager;
    private ModelCourse? m_model_course;
    /// <summary>
    /// Set by the picture routine; Gather holds the screen back until then.
    /// </summary>
    private bool m_has_first_pictures;

    private MenuEditCourseManager Manager => m_manager!;
    protected override bool ShowsItself => true;

    /// <summary>The lesson goes on in the editor.</summary>
    private bool PassesOn => m_tutorial_state == TutorialState.CourseEdit && Manager.CourseList.Count > 0;

    public static SceneRequest? ChangeScene(MenuEditCourseManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SCENE_ID, [manager]);

    protected override void Gather(Needs needs, object?[] arg)
    {
        // Whoever opens the screen can hand over a manager; without one the shared instance is
        // used.
        m_manager = arg.FirstOrDefault() as MenuEditCourseManager ?? MenuEditCourseManager.GetInstance();
        m_manager.SceneObject = m_scene_object;
        HideTalk();
        needs.Table(UserDataHolder.UserInfo);
        needs.Answer((Action<bool> done) => Manager.RequestCourseList(done));
        needs.Scene(ModelCourse.AddScene());
        if (Manager.WayBack is not null)
            MakeRoomForBackKey();
        needs.Footer(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race)
            {
                on_back = Manager.WayBack is null ? null : OnClickedButtonBack,
                flag_esc_home = true,
            }
        );
        // The lesson may add a need of its own, the request for a course to show in it, which is
        // why it is chosen a step before the plates are built. The assignment stores the answer
        // and hands it to done.
        needs.Then(() =>
        {
            m_tutorial_state = ChooseTutorial();
            if (m_tutorial_state == TutorialState.MyCourse_New)
                needs.Answer(
                    (Action<bool> done) =>
                        Manager.RequestMyCourseGetCourseForTutorial(is_there => done(Manager.IsTutorialCourse = is_there))
                );
        });
        needs.Then(() =>
        {
            m_model_course = ModelCourse.GetFacade();
            setupTabButton(0);
            if (m_tutorial_state == TutorialState.MyCourse)
                Manager.SetupTutorialMyCourseInfo();
            // The editor opens next, so plates and pictures would be made for nothing.
            if (PassesOn)
                return;
            createCoursePanel(Manager.CourseList);
            startCreateThumbnails();
            needs.Until(() => m_has_first_pictures);
        });
    }

    private void OnClickedButtonBack()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        Manager.WayBack?.Invoke();
    }

    protected override void Setup()
    {
        if (PassesOn)
        {
            StartRoutine(waitCourseEdit(Manager.CourseList[0], (is_ready, _) =>
                {
                    if (is_ready)
                        MenuEditCourseEdit.ChangeScene(m_manager, is_prev_manager: false);
                }));
            return;
        }
        // Reset when the screen is set up, so that it becomes true again just by the choice to
        // resume.
        Manager.IsRestartBackupData = false;
        if (MenuEditCourseManager.IsBackupCourseData())
            SetMessageBoxBackupSave();
        if (m_tutorial_state != TutorialState.None)
        {
            // The lesson's first words come when everything stands.
            var cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen());
            m_scene_object.OnOpenAnimationEnd.AddListener(() =>
            {
                Destroy(cover.OrNull()?.GameObject);
                startTutorial();
            });
        }
        Show();
        ShowLastEdited();
    }

    /// <summary>Whoever comes back finds the course that he went to. The list is pulled just so far that its whole plate is seen.</summary>
    private void ShowLastEdited()
    {
        // The first place, and -1 for a course that is not in the list, need no scrolling.
        int place = Manager.CourseEdit is { } last ? Manager.CourseList.IndexOf(last.CourseId) : 0;
        if (place < 1 || m_tab_objs[0].GetComponent<ScrollView>() is not { } list)
            return;
        MenuUtility.WaitCount(1, () =>
        {
            if (IsDestroyed || place >= m_parent_obj.ChildCount)
                return;
            var plate = (RectTransform)m_parent_obj.GetChild(place);
            // bottom is the way from the list's upper edge down to the plate's lower edge. With a
            // view of 600 and a list of 2000, way is 1400; a plate whose bottom lies at 950 gives
            // (950 - 600) / 1400 = 0.25, so Y becomes 0.75. A plate that fits into the first view
            // gives a value below 0, which is held at 0, and Y is 1, the top.
            float view = list.RectTransform!.Rect.Height,
                way = m_parent_obj.Rect.Height - view,
                bottom = m_parent_obj.Rect.YMax - plate.LocalPosition.Y - plate.Rect.Y;
            // When the list is no longer than the view there is nothing to scroll, and way could
            // be a zero divisor.
            if (way > 0)
                list.NormalizedPosition = list.NormalizedPosition with { Y = 1 - Math.Clamp((bottom - view) / way, 0, 1) };
        });
    }

    protected override void OnDestroyed()
    {
        EndTutorial();
        m_model_course.OrNull()?.AbortAndDestroy();
    }

    /// <summary>An edit that the game's end cut off. Only a touch throws it away.</summary>
    private void SetMessageBoxBackupSave()
    {
        // Needs a stored backup; Setup calls this just after it has checked that there is one.
        int place = MenuEditCourseManager.GetBackupCourseData()!.courseId;
        bool is_empty = Manager.FindEmptyBoard(place);
        SelectDialog? question = MenuUtility.InstantiateMessageBox(
            "TEXT_ID_MY_COURSE_RESUME_CONFIRM_TITLE",
            "TEXT_ID_MY_COURSE_RESUME_CONFIRM",
            flag_message_center: false,
            "TEXT_ID_UI_GO_ON",
            () =>
            {
                Manager.SetupCourseEditInfo(MenuEditCourseManager.GetBackupCourseData());
                Manager.IsRestartBackupData = true;
                MenuEditCourseEdit.ChangeScene(m_manager, is_prev_manager: false);
            },
            "TEXT_ID_MY_COURSE_RESUME_DISCARD",
            () =>
            {
                MenuEditCourseManager.ClearBackupCourse();
                // If the place was found to be an empty board, that is given back too, and the
                // list is loaded again.
                if (is_empty)
                    Manager.GiveBackEmptyBoard(place, () =>
                    {
                        if (!IsDestroyed)
                            ChangeScene(m_manager);
                    });
            }
        );
        question.OrNull()?.TakeReturn();
        if (question.OrNull()?.GetButtonObject(Definitions.Button.FUNC_NO)?.GetComponentInChildren<ButtonEx>(true) is { } discard)
            discard.IsClickOnEscape = false;
    }

    private void setupTabButton(int select_index)
    {
        for (int i = 0; i < m_tab_objs.Length; i++)
        {
            m_tab_objs[i].SetActive(i == select_index);
            // The open tab can't be clicked again, so a click means a change of tab.
            m_tab_buttons[i].IsInteractable = i != select_index;
            if (m_tab_buttons[i].GetComponentInChildren<UIImageContainer>(true) is { } look)
                look.Index = i == select_index ? 0 : 1;
        }
    }

    public void OnClickedButtonTab(int index)
    {
        setupTabButton(index);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // Comes after the switch, because the next step may point at something on the tab just
        // opened.
        FollowTutorialTab(index);
    }

    public void OnClickedButtonHelp()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToCourseEdit);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void onClickedButtonCoursePreview(CourseType course_type)
    {
        // Without a course the click does nothing, not even a sound.
        if ((course_type == CourseType.TestCourse ? Manager.GetTestCourseInfo() : Manager.GetShareCourseInfo(false)) is not { } info)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuRaceSelectPreview.OpenScene(info.Course);
    }
}
