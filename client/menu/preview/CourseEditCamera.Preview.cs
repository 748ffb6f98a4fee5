/*
 * Lets the player look at a built course, either one section at a time or from above. Both modes
 * alternate between two late handlers: a waiting one that serves the mouse wheel and watches for a
 * new touch through BeginsTouch, and a following one that feeds m_input until the touch ends. The
 * section view steers m_edit_param, while the view from above hands gestures to m_bird_camera and
 * applies its pose to the camera. Leaving the section view for the one from above stores view and
 * selection, which EnableNormalMode takes up again on return.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Course = Tavrin.Client.Race.Course;

namespace Tavrin.Client.Menu;

// Looking at a finished course: section by section, or from above. Touches on keys and on the status panel belong to them.
public sealed partial class CourseEditCamera
{
    private const float MOVE_THRESHOLD = 2.5f,
        ZOOM_THRESHOLD = 25;

    /// <summary>What the keys and the name leave free in the picture, whose edges lie at -1 and 1. That is beside them or below
    /// them.</summary>
    private static readonly (Vector2 From, Vector2 To)[] s_free_lying =
        [(new(-0.55f, -0.62f), new(0.86f, 0.84f)), (new(-0.97f, -0.62f), new(0.86f, 0.64f))],
        s_free_upright = [(new(-0.94f, -0.79f), new(0.74f, 0.79f)), (new(-0.94f, -0.79f), new(0.94f, 0.61f))];

    private readonly InputController m_input = new();
    private readonly WheelZoom m_wheel = new();
    /// <summary>
    /// Filled by KeepNormalParameters and emptied when EnableNormalMode has used it or Disable
    /// runs. Null means that the next section view starts afresh.
    /// </summary>
    private CameraParameter? m_edit_param_temp;
    private int m_selected_section_index = -1,
        m_selected_section_index_temp = -1;
    private BaseCamera? m_bird_camera;
    /// <summary>
    /// The camera's aspect at the last placing; once the present one differs, the waiting handler
    /// places the camera anew.
    /// </summary>
    private float m_bird_aspect;
    private bool m_is_on_key;

    public void EnableNormalMode(RenderTextureController? render_texture, Course course)
    {
        if (m_camera_type == CameraType.PreviewNormal)
            return;
        Enable(CameraType.PreviewNormal, render_texture, update: null, update_CoursePreviewNormalWait, has_two_fingers: true);
        m_course = course;
        course.SetBirdEyeCulling(false);
        course.GetBackGround()?.GetComponent<BGObject>()?.ShowLamps(false);
        m_course_bounds = m_move_possible = Measure(course.SectionsObject);
        m_input.SetIsIgnoreInputFunction(static () => false);
        m_camera_length_bound = calcBoundsForCameraLength(course);
        if (m_edit_param_temp is { } kept)
        {
            m_edit_param.TakeView(kept);
            changeSelectSection(m_selected_section_index_temp);
            m_edit_param_temp = null;
            m_selected_section_index_temp = -1;
            updateEditCameraTransform(0);
        }
        else
        {
            // A closed course starts at its last section, so 8 sections give index 7; an open one
            // starts at 0.
            int first = course.IsCloseCourse() ? course.GetSectionCount() - 1 : 0;
            LookAtSection(first);
            ResetTargetPosition();
            changeSelectSection(first);
        }
        adjustCameraLength();
        // Can only lower the limit: a minimum of 10 becomes 6 with a bound of 6, and stays 10 with
        // a bound of 14.
        m_edit_param.MinLength = Math.Min(m_edit_param.MinLength, m_camera_length_bound.Max.Y);
    }

    /// <summary>
    /// Has to run before m_camera_type changes, as it saves only while the section view is still
    /// the current mode. The view goes into an object of its own because m_edit_param is also
    /// steered by the editor's mode.
    /// </summary>
    private void KeepNormalParameters()
    {
        if (m_camera_type != CameraType.PreviewNormal)
            return;
        m_edit_param_temp = new CameraParameter();
        m_edit_param_temp.TakeView(m_edit_param);
        m_selected_section_index_temp = m_selected_section_index;
    }

    public void ChangeSelectedSection(int diff_index)
    {
        if (!m_course.IsAlive() || m_course.GetSectionCount() is not (> 0 and var count))
            return;
        int index = m_selected_section_index + diff_index;
        // The remainder keeps its sign in C#, hence the added count: with 8 sections, -1 becomes 7
        // and 8 becomes 0. On an open course a step past either end is dropped below.
        if (m_course.IsCloseCourse())
            index = (index % count + count) % count;
        if (index < 0 || index >= count)
            return;
        LookAtSection(index);
        changeSelectSection(index);
    }

    /// <summary>
    /// Aims at the centre of the first renderer found under the section. Without a course, section
    /// or renderer the view keeps its target.
    /// </summary>
    private void LookAtSection(int index)
    {
        if (m_course.OrNull()?.GetSection(index)?.GetComponentInChildren<Renderer>() is not { } renderer)
            return;
        m_edit_param.InitTarget(renderer.Bounds.Center);
        adjustCameraLength();
    }

    /// <summary>
    /// Takes the highlight off the old section before giving it to the new one, so choosing the
    /// same index again leaves it highlighted. The old index is needed for that and is overwritten
    /// only afterwards. Callers pass -1 for no selection, and listeners are told even if there is
    /// no live course.
    /// </summary>
    private void changeSelectSection(int index)
    {
        if (m_course.IsAlive())
        {
            if (m_course.GetSection(m_selected_section_index)?.SectionModelObject?.GetComponent<DepthMaterialComponent>() is { } last)
                last.Enabled = false;
            if (m_course.GetSection(index)?.SectionModelObject is { } model)
                DepthMaterialComponent.Highlight(model);
        }
        m_selected_section_index = index;
        OnChangeSelectedSection?.Invoke(index);
    }

    /// <summary>A new touch on the picture itself. What began on a key stays there, also when the finger slides off.</summary>
    private bool BeginsTouch()
    {
        // Decided only in the frame in which the first finger is pushed, then kept, so later
        // frames of the same touch get the same answer.
        if (CommonInput.IsPush(0))
            m_is_on_key = IsOnKey();
        if (
            m_is_on_key
            || m_render_texture.OrNull()?.RenderCanvas.Texture is null
            || IsCourseEditInputDisable
            || ScreenOrientationController.IsChangingOrientation
            || !m_input.CheckIsInput()
        )
            return false;
        m_input.Ready();
        return true;
    }

    private static bool IsOnKey()
    {
        // What lies below the picture belongs to the screen that it covers.
        Graphic? hit = UIRaycastWrapper.GetCurrentTouchRaycast(false).FirstOrDefault();
        // Searches upwards from the hit, so a touch on a label inside a button counts as one on
        // the button.
        return hit?.GetComponentInParent<Button>() is not null || hit?.GetComponentInParent<MenuStatusMain>() is not null;
    }

    private void update_CoursePreviewNormalWait()
    {
        if (m_wheel.Next() is not 0 and var nearer)
        {
            // The step is a share of the present length: at length 20 a wheel value of 0.1 changes
            // it by -2, so steps get finer close up.
            m_edit_param.AddLength(m_edit_param.Length * -nearer);
            adjustCameraLength();
        }
        updateEditCameraTransform(m_camera_lerp_rate);
        if (!m_course.IsAlive() || !BeginsTouch())
            return;
        // Set before a section is picked, so a touch that hits none, or comes with two fingers,
        // can still move the view from the next frame on.
        m_late_update_action = update_CoursePreviewNormal;
        if (CommonInput.IsInput(1))
            return; // two fingers at once, or the mouse wheel, choose nothing
        int index = CourseSettingBuilder.PickupToFromSectionArray(
            m_target_camera,
            m_render_texture!.ToPicture(CommonInput.GetPosition(0)),
            m_course.GetAllSection() ?? []
        );
        if (index < 0)
            return;
        // Done for the section already chosen as well: a tap brings the view back to it, without a
        // new selection or a sound.
        LookAtSection(index);
        if (index == m_selected_section_index)
            return;
        changeSelectSection(index);
        SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Select);
    }

    private void update_CoursePreviewNormal()
    {
        if (!m_input.CheckIsInput())
        {
            m_late_update_action = update_CoursePreviewNormalWait;
            return;
        }
        m_input.Update(MOVE_THRESHOLD, ZOOM_THRESHOLD);
        Follow(m_input.Result, is_topview: false);
        adjustCameraLength();
        updateEditCameraTransform(m_camera_lerp_rate);
    }

    // From above

    /// <param name="bounds">None: the whole course.</param>
    public void EnableBirdEyeMode(RenderTextureController? render_texture, Course? course, Bounds? bounds)
    {
        if (m_camera_type == CameraType.BirdEye)
            return;
        KeepNormalParameters();
        m_camera_type = CameraType.BirdEye;
        if (!course.IsAlive())
            return;
        Enable(CameraType.BirdEye, render_texture, update: null, update_CoursePreviewBirdEyeWait, has_two_fingers: true);
        m_course_bounds = bounds ?? course.GetCourseBounds();
        m_input.SetIsIgnoreInputFunction(static () => false);
        changeSelectSection(-1);
        PlaceBirdEye(0, 0);
        course.SetBirdEyeCulling(true);
    }

    /// <summary>
    /// Zeros for the sizes mean the camera's present aspect; a turning screen passes its new sizes
    /// instead. The bird camera is created anew, so earlier moves and zooms by the player are lost.
    /// </summary>
    private void PlaceBirdEye(float width, float height)
    {
        m_bird_aspect = m_target_camera.Aspect;
        CameraController.SetBirdEyeCamera(m_target_camera, m_course_bounds, width, height);
        float aspect = width > 0 ? width / height : m_target_camera.Aspect;
        // Tries both free areas for this shape and takes the lower camera, which shows the course
        // larger. The lying areas measure 1.41 by 1.46 and 1.83 by 1.26, so which one wins depends
        // on the shape of the course. An aspect of exactly 1 counts as upright.
        Vector3 place = (aspect > 1 ? s_free_lying : s_free_upright)
            .Select(free =>
                CameraUtility.CalculateKeepInSightPosition(
                    m_course_bounds,
                    Transform.Rotation,
                    m_target_camera.FieldOfView,
                    aspect,
                    free.From,
                    free.To
                )
            )
            .MinBy(static place => place.Y);
        m_bird_camera = CameraFactory.Create(
            CameraFactory.CameraType.PREVIEW_BIRDEYE,
            place,
            Transform.Rotation,
            m_target_camera.FieldOfView,
            ResourceUtility.GetCameraParams(),
            m_course_bounds
        );
        m_bird_camera?.Pose.ApplyTo(m_target_camera);
    }

    private void update_CoursePreviewBirdEyeWait()
    {
        // Compared only while waiting, so a resize during a drag takes effect after the touch has
        // ended.
        if (m_target_camera.Aspect != m_bird_aspect) // the player has changed the window's size
            PlaceBirdEye(0, 0);
        // The wheel is presented as a zoom gesture, so m_bird_camera treats both alike. The step
        // grows with the height above the bottom of the course: at 100, a wheel value of 0.1 gives
        // 10 divided by ZOOM_BIAS.
        if (m_wheel.Next() is not 0 and var nearer)
            TellBirdEye(
                new InputController.InputData
                {
                    IsInput = true,
                    IsZoom = true,
                    ZoomDiff = (Transform.Position.Y - m_course_bounds.Min.Y) * nearer / ZOOM_BIAS,
                }
            );
        if (BeginsTouch())
            m_late_update_action = update_CoursePreviewBirdEye;
    }

    private void update_CoursePreviewBirdEye()
    {
        if (!m_input.CheckIsInput())
        {
            m_late_update_action = update_CoursePreviewBirdEyeWait;
            return;
        }
        m_input.Update(MOVE_THRESHOLD, ZOOM_THRESHOLD);
        TellBirdEye(m_input.Result);
    }

    /// <summary>
    /// Update changes only the pose that m_bird_camera holds, so it has to be applied to the real
    /// camera afterwards.
    /// </summary>
    private void TellBirdEye(in InputController.InputData input)
    {
        m_bird_camera?.Update(target_object: null, input, is_active: true);
        m_bird_camera?.Pose.ApplyTo(m_target_camera);
    }
}
