using System.Collections;
using CourseType = Tavrin.Client.Menu.MenuEditCourseManager.CourseInfo.CourseType;

namespace Tavrin.Client.Menu;

/// <summary>The player's courses, and beside them the test course and the one that the team sees. The way into the course editor.</summary>
[SceneBehaviour]
public sealed partial class MenuEditCourseTopList : Component
{
    private const SceneID SCENE_ID = SceneID.CourseEditTop;

    /// <summary>Hidden until the first pictures are there; showing it starts the opening motion.</summary>
    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private GameObject[] m_tab_objs = [];
    [SceneData] private ButtonEx[] m_tab_buttons = [];
    [SceneData] private RectTransform m_parent_obj = null!;
    [SceneData] private RectTransform m_test_course_parent_obj_ = null!;
    [SceneData] private RectTransform m_share_course_parent_obj_ = null!;
    [SceneData] private CourseImageCreator m_course_image_creator = null!;
    private SceneObject m_scene_object = null!;
    private MenuEditCourseManager? m_manager;
    private ModelCourse? m_model_course;

    private MenuEditCourseManager Manager => m_manager!;

    public static SceneRequest? ChangeScene(MenuEditCourseManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SCENE_ID, [manager]);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        TouchCover.Instance?.ActivateSceneSetUpCover(SCENE_ID);
        m_scene_object = scene_obj;
        m_manager = arg.FirstOrDefault() as MenuEditCourseManager ?? MenuEditCourseManager.GetInstance();
        m_manager.SceneObject = scene_obj;
        m_obj_base.SetActive(false);
        HideTalk();
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.UserInfo);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        m_tutorial_state = ChooseTutorial();
        bool has_list = false;
        Manager.RequestCourseList(_ =>
        {
            if (m_tutorial_state != TutorialState.MyCourse_New) has_list = true;
            else Manager.RequestMyCourseGetCourseForTutorial(_ => Manager.IsTutorialCourse = has_list = true);
        });
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        SceneRequest? course = ModelCourse.AddScene(), footer = Footer.AddScene();
        while (course is { isDone: false } || footer is { isDone: false }) yield return null;
        m_model_course = ModelCourse.GetFacade();
        Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Race) { flag_esc_home = true });
        if (footer?.LoadedSceneObject is { } bar) bar.IsFrontOf = SCENE_ID;
        while (!has_list) yield return null;
        setup();
    }

    private void setup()
    {
        setupTabButton(0);
        if (m_tutorial_state == TutorialState.MyCourse) Manager.SetupTutorialMyCourseInfo();
        if (m_tutorial_state == TutorialState.CourseEdit && Manager.CourseList.Count > 0)
        {
            // The lesson goes on in the editor, and input waits for it.
            StartRoutine(waitCourseEdit(Manager.CourseList[0],
                (is_ready, _) => { if (is_ready) MenuEditCourseEdit.ChangeScene(m_manager, false); }));
            return;
        }
        createCoursePanel(Manager.CourseList);
        startCreateThumbnails();
        Manager.IsRestartBackupData = false;
        if (MenuEditCourseManager.IsBackupCourseData()) SetMessageBoxBackupSave();
        m_scene_object.OnOpenAnimationEnd.AddListener(() =>
        {
            startTutorial();
            TouchCover.Instance?.DeactivateSceneSetUpCover(SCENE_ID);
        });
    }

    protected override void OnDestroyed()
    {
        EndTutorial();
        m_model_course.OrNull()?.AbortAndDestroy();
        TouchCover.Instance?.DeactivateSceneSetUpCover(SCENE_ID);
    }

    /// <summary>An edit that the game's end cut off.</summary>
    private void SetMessageBoxBackupSave() => MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_MY_COURSE_RESUME_CONFIRM", yes =>
    {
        if (!yes)
        {
            MenuEditCourseManager.ClearBackupCourse();
            return;
        }
        Manager.SetupCourseEditInfo(MenuEditCourseManager.GetBackupCourseData());
        Manager.IsRestartBackupData = true;
        MenuEditCourseEdit.ChangeScene(m_manager, false);
    }, "TEXT_ID_MY_COURSE_RESUME_CONFIRM_TITLE");

    private void setupTabButton(int select_index)
    {
        for (int i = 0; i < m_tab_objs.Length; i++)
        {
            m_tab_objs[i].SetActive(i == select_index);
            m_tab_buttons[i].IsInteractable = i != select_index;
            if (m_tab_buttons[i].GetComponentInChildren<UIImageContainer>(true) is { } look) look.Index = i == select_index ? 0 : 1;
        }
    }

    public void OnClickedButtonTab(int index)
    {
        setupTabButton(index);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        FollowTutorialTab(index);
    }

    public void OnClickedButtonHelp()
    {
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToCourseEdit);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void onClickedButtonCoursePreview(CourseType course_type)
    {
        if ((course_type == CourseType.TestCourse ? Manager.GetTestCourseInfo() : Manager.GetShareCourseInfo(false)) is not { } info)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The preview takes the course model away from the pictures that are still missing.
        m_corutine_thumbnail?.Stop();
        m_course_image_creator.StopCreateSprite();
        MenuRaceSelectPreview.OpenScene(info.Course);
        m_scene_object.OnFront.AddListener(onFront_FromCoursePreview);
    }

    private void onFront_FromCoursePreview()
    {
        m_scene_object.OnFront.RemoveListener(onFront_FromCoursePreview);
        m_course_image_creator.StartCreateSprite();
        startCreateThumbnails();
    }
}
