/*
 * Switches the camera between the normal view and the one from above, switches the palette between
 * adding and changing, and shares one place among warning, mode panel and manual. Each switch key
 * first asks IsOnLitHalf whether the touch changes anything, then a change method applies the mode
 * and relights the halves. The warning and the mode panel each run on a timer of their own and
 * hide the manual meanwhile. m_is_active_before_change_camera_manual remembers whether the manual
 * should come back, so whoever opens or closes it must set that too.
 */
namespace Tavrin.Client.Menu;

// How the board is looked at, what a tap on the palette means, and the one place over the board that says something: a warning, the mode,
// or the manual.
public sealed partial class MenuEditCourseEdit
{
    public enum CameraViewMode
    {
        Normal,
        Top,
        Num,
    }

    /// <summary>A section from the palette joins the chosen one, or takes its place.</summary>
    public enum OperationSectionMode
    {
        Add,
        Change,
        Num,
    }

    private const float WARNING_DELAY_TIME = 1.5f,
        TOPVIEW_ARROW_SCALE = 2;

    [SceneData]
    private ButtonEx m_change_view_mode_button = null!;

    [SceneData]
    private UIImageContainer m_change_view_mode_normal = null!;

    [SceneData]
    private UIImageContainer m_change_view_mode_topview = null!;

    [SceneData]
    private UIImageContainer m_change_operation_section_mode_add = null!;

    [SceneData]
    private UIImageContainer m_change_operation_section_mode_chage = null!;

    [SceneData]
    private GameObject m_obj_warning = null!;

    [SceneData]
    private TextTableText m_text_warning = null!;

    [SceneData]
    private GameObject m_rect_change_mode_panel = null!;

    [SceneData]
    private TextTableText m_text_change_mode = null!;

    [SceneData]
    private GameObject m_obj_manual = null!;
    private CameraViewMode m_select_camera_view_mode,
        m_prev_select_camera_view_mode;
    private OperationSectionMode m_select_operation_section_mode;
    /// <summary>
    /// Each is set while its panel is up and null otherwise. drawWarningText relies on that to tell
    /// whether a warning is showing.
    /// </summary>
    private Routine? m_warning_routine,
        m_mode_panel_routine;
    private bool m_is_active_before_change_camera_manual;
    private System.Numerics.Vector2 m_touched; // where the last finger came down

    private void PreparePanels()
    {
        foreach (
            GameObject panel in (GameObject[])
                [
                    m_obj_warning,
                    m_rect_change_mode_panel,
                    m_obj_manual,
                    m_menu_window_obj,
                    m_obj_out_of_range_warning,
                    m_obj_course_edit_entire_mode_panel,
                    m_scroll_rect_back_groud_list,
                ]
        )
            panel.SetActive(false);
        m_text_delete.text = "TEXT_ID_COURSE_EDIT_DELETE_SECTION";
        MarkTab(m_select_sectin_category);
        TellChosen();
    }

    // Camera

    /// <summary>Like a tab, the half that is lit already does nothing. In the lesson any touch leads on.</summary>
    private bool IsOnLitHalf(UIImageContainer first, UIImageContainer second) =>
        !m_is_tutorial && App.Current.Interface.ScreenPlace((first.Index == 1 ? first : second).RectTransform!).Contains(m_touched);

    /// <summary>
    /// m_touched decides here, not the key alone: in the normal view a touch on the normal half
    /// does nothing, and one elsewhere on the key switches to the top view.
    /// </summary>
    public void OnClickedButtonChangeViewMode()
    {
        if (IsOnLitHalf(m_change_view_mode_normal, m_change_view_mode_topview))
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        changeCameraViewMode(m_select_camera_view_mode == CameraViewMode.Normal ? CameraViewMode.Top : CameraViewMode.Normal);
    }

    private void changeCameraViewMode(CameraViewMode change_mode, bool is_init = false)
    {
        bool is_top = change_mode == CameraViewMode.Top;
        if (is_top)
        {
            m_edit_camera.EnableTopViewMode(m_render_texture, m_course, m_top_view_bounds, is_init);
            // The top view already covers part of the scenery, so its extents are taken off the
            // room for movement: with 500 and 200 along one axis, 300 is handed over.
            m_edit_camera.SetMovePossibleBounds(
                new Bounds(m_top_view_bounds.Center, m_bg_possible_bounds.Extents - m_top_view_bounds.Extents)
            );
            // Skipped at the start; on a later switch the camera is fitted to the course as it
            // stands now.
            if (!is_init)
                m_edit_camera.KeepInTopView(m_course.GetCourseBounds());
        }
        else
        {
            m_edit_camera.EnableEditMode(m_render_texture, m_course, is_init);
            m_edit_camera.SetMovePossibleBounds(m_move_possible_bounds);
        }
        changeSelectImage(m_change_view_mode_normal, m_change_view_mode_topview, !is_top);
        if (m_arrow.IsAlive())
            m_arrow.Transform.LocalScale = new System.Numerics.Vector3(is_top ? TOPVIEW_ARROW_SCALE : 1);
        // The old mode has to be copied before the next line overwrites it. Setting the same mode
        // twice therefore makes both fields equal.
        m_prev_select_camera_view_mode = m_select_camera_view_mode;
        m_select_camera_view_mode = change_mode;
        ShowWalls();
    }

    /// <summary>
    /// Index 1 is the lit image and 0 the unlit one. IsOnLitHalf reads the first image's index to
    /// find the lit half, so exactly one of the two must be 1.
    /// </summary>
    private static void changeSelectImage(UIImageContainer first, UIImageContainer second, bool is_first) =>
        (first.Index, second.Index) = (is_first ? 1 : 0, is_first ? 0 : 1);

    // What a tap on the palette does

    public void OnClickedButtonChangeOperationSectionMode()
    {
        if (IsOnLitHalf(m_change_operation_section_mode_add, m_change_operation_section_mode_chage))
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        changeOperationSectionMode(
            m_select_operation_section_mode == OperationSectionMode.Add ? OperationSectionMode.Change : OperationSectionMode.Add
        );
    }

    private void changeOperationSectionMode(OperationSectionMode change_mode)
    {
        m_select_operation_section_mode = change_mode;
        bool is_add = change_mode == OperationSectionMode.Add;
        changeSelectImage(m_change_operation_section_mode_add, m_change_operation_section_mode_chage, is_add);
        // Also stops the warning's timer, which would otherwise bring the manual back while the
        // mode panel is up.
        HideWarning();
        m_text_change_mode.text = is_add ? "TEXT_ID_COURSE_EDIT_ADD_MODE_CAUTION" : "TEXT_ID_COURSE_EDIT_EXCHANGE_MODE_CAUTION";
        m_rect_change_mode_panel.SetActive(true);
        m_obj_manual.SetActive(false);
        // A second tap within the 1.5 seconds starts the time anew; without the stop, the first
        // timer would hide the panel too early.
        m_mode_panel_routine?.Stop();
        m_mode_panel_routine = delayAction(WARNING_DELAY_TIME, () =>
        {
            HideModePanel();
            m_obj_manual.SetActive(m_is_active_before_change_camera_manual);
        });
    }

    private void HideModePanel()
    {
        m_mode_panel_routine?.Stop();
        m_mode_panel_routine = null;
        m_rect_change_mode_panel.SetActive(false);
    }

    // Warnings: one at a time

    private void drawWarningText(string text)
    {
        // A warning that comes while one is showing is dropped, not queued: with one at 0 seconds,
        // another at 1 second is never seen, and one at 2 seconds is shown.
        if (m_warning_routine is not null)
            return;
        m_text_warning.text = text;
        m_obj_warning.SetActive(true);
        m_obj_manual.SetActive(false);
        // Stops the panel's timer along with hiding it, so it can't show the manual over this
        // warning.
        HideModePanel();
        m_warning_routine = delayAction(WARNING_DELAY_TIME, () =>
        {
            HideWarning();
            m_obj_manual.SetActive(m_is_active_before_change_camera_manual);
        });
    }

    private void HideWarning()
    {
        m_warning_routine?.Stop();
        // Without this reset drawWarningText would take the warning as still showing and turn away
        // all later ones.
        m_warning_routine = null;
        m_obj_warning.SetActive(false);
    }

    // Manual

    public void OnClickedButtonSelectManual()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        onClickedButtonCloseMenu();
        ShowManual();
    }

    /// <summary>
    /// Used by the menu and by the lesson. Stopping both timers leaves the manual alone in the
    /// shared place.
    /// </summary>
    private void ShowManual()
    {
        m_obj_manual.SetActive(m_is_active_before_change_camera_manual = true);
        HideWarning();
        HideModePanel();
    }

    public void OnClickedButtonCloseManual()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        // Clearing the remembered state keeps a timer that is still running from opening the
        // manual again. During the gestures the lesson notices the hidden manual and moves on.
        m_obj_manual.SetActive(m_is_active_before_change_camera_manual = false);
    }
}
