/*
 * Runs the course preview scene, from loading the models to giving them back. OnInitializeEnd
 * starts wait(), which loads the machine and course scenes, hides the machine, raises the frame
 * rate and has the course built; OnBuilt then fills in the course's details and shows it from
 * above. From there clicks go through Choose to Show, which switches camera and keys together,
 * while OnUpdate hides the keys after idle time and brings them back on input. m_flag_course_ready
 * holds back camera choice and idle hiding until the course is built. OnFinished undoes what
 * wait() changed outside this scene.
 */
using System.Collections;

namespace Tavrin.Client.Menu;

/// <summary>Looks at a course before a race: on a ride round it, piece by piece, or from above. Its keys go away when nobody
/// touches.</summary>
[SceneBehaviour]
public sealed partial class MenuRaceSelectPreview : Component
{
    /// <summary>
    /// The numeric order is also the order of m_active_camera_button: Show lights the button whose
    /// index equals the value, so Birdeye lights index 2. Change both together.
    /// </summary>
    public enum CameraType
    {
        Auto,
        Normal,
        Birdeye,
    }

    /// <summary>
    /// IDLE_SECONDS is compared with unix time, LONGEST_SECONDS with the unscaled clock, and SMOOTH
    /// is the frame rate asked for during the preview.
    /// </summary>
    private const int IDLE_SECONDS = 5,
        LONGEST_SECONDS = 4,
        SMOOTH = 60;

    [SceneData]
    private RenderTextureController m_render_texture = null!;

    [SceneData]
    private GameObject m_close_button_obj = null!;

    [SceneData]
    private GameObject m_camera_button_obj = null!;

    /// <summary>Ride, pieces, from above: lit and not.</summary>
    [SceneData]
    private GameObject[] m_active_camera_button = [];

    [SceneData]
    private GameObject m_switch_vertical_button_obj = null!;

    [SceneData]
    private GameObject m_switch_horizontal_button_obj = null!;

    [SceneData]
    private GameObject m_obj_course_name = null!;

    [SceneData]
    private Label m_text_course_name = null!;

    [SceneData]
    private RectTransform m_obj_attribute = null!;

    [SceneData]
    private GameObject m_obj_help = null!;

    [SceneData]
    private GameObject m_obj_section_list = null!;

    /// <summary>Some of the pieces have a tip.</summary>
    [SceneData]
    private GameObject m_obj_section_advice = null!;

    [SceneData]
    private GameObject m_obj_section_steps = null!;

    [SceneData]
    private GameObject m_strategy_info_obj = null!;

    [SceneData]
    private RectTransform m_strategy_info_panel_parent = null!;

    [SceneData]
    private Label m_text_advice = null!;
    private SceneObject m_scene_object = null!;
    private CourseRecord? m_course;
    private ModelCourse? m_model_course;
    private ModelMachine? m_model_machine;
    private ScreenOrientationAdapter m_screen_adapter = null!;
    private ApplicationSettings.RestoreSettings? m_restore_settings;
    private CameraType m_camera_type = CameraType.Birdeye;
    /// <summary>
    /// Unix seconds of the last input that brought the keys; hiding them leaves it alone.
    /// </summary>
    private long m_last_input_unixtime;
    /// <summary>
    /// m_flag_course_ready goes up in OnBuilt and down again when closing; m_flag_active_help is
    /// set once per built course and read by ShowKeys.
    /// </summary>
    private bool m_flag_course_ready,
        m_flag_active_help,
        m_is_strategy_info_panel_view = true;

    public static SceneRequest? OpenScene(CourseRecord? course) =>
        SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.RaceSelectPreview, course);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Anything but a course record leaves this null; wait() then ends without building, and
        // the course never counts as ready.
        m_course = arg.FirstOrDefault() as CourseRecord;
        m_screen_adapter = GetComponent<ScreenOrientationAdapter>() ?? GameObject.AddComponent<ScreenOrientationAdapter>();
        StartRoutine(wait());
    }

    /// <summary>The screen before is seen until the course stands.</summary>
    private IEnumerator wait()
    {
        using IDisposable cover = MenuScreen.LockFront();
        // A model scene that is already there is used as it is, and its request stays null.
        SceneRequest? machine = ModelMachine.GetFacade() is null ? ModelMachine.AddScene() : null,
            course = ModelCourse.GetFacade() is null ? ModelCourse.AddScene() : null;
        yield return machine;
        yield return course;
        m_model_machine = ModelMachine.GetFacade();
        m_model_course = ModelCourse.GetFacade();
        ShowMachine(false);
        // Captured before the frame rate is changed, so that OnFinished can restore the earlier
        // settings.
        m_restore_settings = ApplicationSettings.Capture();
        ApplicationSettings.ApplyFPS(SMOOTH);
        if (m_course is null || !m_model_course.IsAlive())
            yield break;
        // The course model may be one that was loaded before this scene, so its old sections go
        // before the new ones are built.
        m_model_course.RemoveCourseAllSections();
        m_model_course.CreateCourse(m_course, with_bgobject: true, OnBuilt);
        // The cover goes after 4 seconds at the latest, even if the course isn't built yet.
        // OnBuilt may still come later and does its work then.
        double latest = App.Current.Clock.UnscaledTime + LONGEST_SECONDS;
        while (!m_flag_course_ready && App.Current.Clock.UnscaledTime < latest)
            yield return null;
    }

    private void ShowMachine(bool is_shown) => m_model_machine.OrNull()?.SettingBuilder.OrNull()?.GameObject.SetActive(is_shown);

    private void OnBuilt()
    {
        // The building may finish after the player has left; this component's objects must not be
        // touched then.
        if (IsDestroyed)
            return;
        CountSections();
        // Asks by section id, the same id that PiecesOf hands on as the advice of its pieces.
        m_obj_section_advice.SetActive(
            m_course!.sectionList.Exists(static section => MenuUtility.GetTextSectionAdvice(section.itemId).Length > 0)
        );
        List<int> attributes = MenuUtility.GetCourseAttribute(m_course);
        // Help is offered if there is a first attribute and it isn't 0; an empty list gives none.
        // Must be set before Show, whose ShowKeys reads it.
        m_flag_active_help = attributes is [not 0, ..];
        AttributeLayout.Show(m_obj_attribute, attributes);
        m_flag_course_ready = true;
        Show(CameraType.Birdeye);
    }

    // Cameras

    private void Show(CameraType type)
    {
        if (!m_model_course.IsAlive())
            return;
        // Set before setVisibleUI, because ShowKeys and ShowAdvice decide by the camera type.
        m_camera_type = type;
        for (int i = 0; i < m_active_camera_button.Length; i++)
            m_active_camera_button[i].SetActive(i == (int)type);
        // Piece changes are listened to just in the piece view. In the other views the label keeps
        // the course name set below.
        m_model_course.OnChangeSelectedSection = type == CameraType.Normal ? ShowSection : null;
        m_text_course_name.Text = m_course?.name ?? "";
        setVisibleUI();
        // A suspended camera is resumed for the switch and suspended again afterwards, so the
        // caller finds it in the state it was in.
        bool is_suspended = m_model_course.IsSuspendedCamera;
        if (is_suspended)
            m_model_course.ResumeCamera();
        if (type == CameraType.Auto)
            m_model_course.EnableCameraPaddockMode(m_render_texture);
        else if (type == CameraType.Normal)
            m_model_course.EnableCameraNormalMode(m_render_texture);
        else
            m_model_course.EnableCameraBirdEyeMode(m_render_texture);
        if (is_suspended)
            m_model_course.SuspendCamera();
    }

    public void OnClickedButtonCameraAuto() => Choose(CameraType.Auto);

    public void OnClickedButtonCameraBirdEye() => Choose(CameraType.Birdeye);

    /// <summary>The first touch chooses the camera, further ones go from piece to piece.</summary>
    public void OnClickedButtonCameraFixed(bool prev)
    {
        if (m_camera_type != CameraType.Normal)
            Choose(CameraType.Normal);
        else
        {
            SoundUtility.PlayMenuSE_NORMALDECIDE();
            // One piece back or forward; the model answers through OnChangeSelectedSection, which
            // leads to ShowSection.
            m_model_course.OrNull()?.ChangeSelectedSection(prev ? -1 : 1);
        }
    }

    private void Choose(CameraType type)
    {
        // Before the course is built there is nothing to look at, so the click passes without a
        // sound.
        if (!m_flag_course_ready)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Show(type);
    }

    public void OnClickedButtonReset()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_model_course.OrNull()?.ResetCamera();
    }

    // Keys that come and go

    protected override void OnUpdate()
    {
        if (m_section_list_dialog != null)
            return;
        // The && binds first: a touch counts once the course is ready, the back key even before.
        if (m_flag_course_ready && CommonInput.IsPush(0) || App.Current.Input.IsBackReleased)
        {
            ButtonExEscManager.NotifyExecuteESC(); // it only brings the keys
            setVisibleUI();
        }
        else if (m_flag_course_ready && App.Current.Input.IsMouseMoved)
            setVisibleUI();
        else if (TimeUtility.GetNowUnixTime() - m_last_input_unixtime >= IDLE_SECONDS && m_flag_course_ready)
            setInvisibleUI();
    }

    private void setVisibleUI()
    {
        m_last_input_unixtime = TimeUtility.GetNowUnixTime();
        ShowKeys(true);
    }

    private void setInvisibleUI() => ShowKeys(false);

    /// <summary>A wide picture leaves some keys to the upright one, if it can be turned.</summary>
    private bool HasAll => m_screen_adapter.IsVertical || ScreenHelper.IsMultiWindowMode();

    private void ShowKeys(bool is_shown)
    {
        // In multi-window mode the screen can't be turned, so neither turning button is shown and
        // HasAll holds whichever way the screen lies.
        bool can_turn = !ScreenHelper.IsMultiWindowMode(),
            has_all = is_shown && HasAll,
            is_by_piece = m_camera_type == CameraType.Normal;
        m_close_button_obj.SetActive(is_shown);
        m_camera_button_obj.SetActive(is_shown);
        // The button offers the other orientation: the horizontal one shows while the screen is
        // vertical, and the reverse.
        m_switch_horizontal_button_obj.SetActive(is_shown && can_turn && m_screen_adapter.IsVertical);
        m_switch_vertical_button_obj.SetActive(is_shown && can_turn && m_screen_adapter.IsHorizontal);
        // Not bound to is_shown: the name stays when the keys go, and is missing only on the ride.
        m_obj_course_name.SetActive(m_camera_type != CameraType.Auto);
        m_obj_attribute.GameObject.SetActive(is_shown && !is_by_piece);
        m_obj_help.SetActive(has_all && m_flag_active_help && !is_by_piece);
        m_obj_section_list.SetActive(has_all);
        m_obj_section_steps.SetActive(is_shown && is_by_piece);
        m_strategy_info_obj.SetActive(has_all && is_by_piece);
        ShowAdvice();
    }

    /// <summary>
    /// Needs the player's toggle, the piece view, room for all keys and a text. is_shown plays no
    /// part, so an open tip stays readable while the keys are hidden.
    /// </summary>
    private void ShowAdvice() =>
        m_strategy_info_panel_parent.GameObject.SetActive(
            m_is_strategy_info_panel_view && m_camera_type == CameraType.Normal && HasAll && m_text_advice.Text.Length > 0
        );

    public void OnClickedButtonStrategyInfo()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Press);
        m_is_strategy_info_panel_view = !m_is_strategy_info_panel_view;
        // Applies the toggled flag, since ShowKeys ends in ShowAdvice, and restarts the idle time.
        setVisibleUI();
    }

    public void OnClickedButtonOrientation()
    {
        if (ScreenHelper.IsMultiWindowMode())
            return;
        m_screen_adapter.SwitchScreenOrientation();
        // Has to follow the switch, because which keys show depends on the new orientation.
        setVisibleUI();
    }

    public void OnClickedButtonHelp()
    {
        if (!HasAll)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.WebView, URLList.Destination.HowToKnowPartsFeature);
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // From here on camera clicks are ignored and idle time hides nothing more while the scene
        // closes.
        m_flag_course_ready = false;
        m_scene_object.CloseSelfScene();
        m_screen_adapter.ResetOrientation();
    }

    /// <summary>Also when something else calls the player away.</summary>
    [CalledOnSceneFinished]
    private void OnFinished(object? result)
    {
        if (m_model_course.IsAlive())
        {
            // Dropped first, so that taking the course down can't call ShowSection on a scene that
            // is ending.
            m_model_course.OnChangeSelectedSection = null;
            m_model_course.DisableCamera();
            m_model_course.AbortAndDestroy();
            m_model_course.RemoveCourseAllSections();
        }
        // Counterpart of the hiding in wait(): the machine model outlives this scene and is needed
        // visible again.
        ShowMachine(true);
        ApplicationSettings.Restore(m_restore_settings);
    }
}
