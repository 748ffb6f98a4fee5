/*
 * Holds the state that the camera's modes share, switches between modes and drives them frame by
 * frame. The entry methods go through Enable, which resets the lens, records m_camera_type and
 * installs the handlers that OnUpdate and OnLateUpdate call; a null handler leaves the camera
 * still. Entering the editor, top or paddock view again while it is on does nothing, whereas a
 * repeated EnableFixedMode moves on to the next place. Disable puts back the lens values saved in
 * OnCreated and switches the object off.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Course = Tavrin.Client.Race.Course;

namespace Tavrin.Client.Menu;

/// <summary>
/// Films a built course into a screen's view: for the editor round the chosen section or from above, for previews on a ride, by
/// section or from above, or from the places that the course names itself. Callers hand over the course with each change of mode.
/// </summary>
public sealed partial class CourseEditCamera : Component
{
    /// <summary>
    /// Num equals the number of real modes, 6, only as long as it directly follows them. Invalid
    /// means that no mode is on, which lets the checks at the start of the entry methods pass.
    /// </summary>
    public enum CameraType
    {
        Edit,
        Paddock,
        Fixed,
        BirdEye,
        TopView,
        PreviewNormal,
        Num,
        Invalid = -1,
    }

    private const string NOT_MEASURED = "ExcludeHierarchicalAABB";

    private Camera m_target_camera = null!;
    private Course? m_course;
    private RenderTextureController? m_render_texture;
    private CameraType m_camera_type = CameraType.Invalid;
    private Action? m_update_action,
        m_late_update_action;
    /// <summary>
    /// Nullable as a whole, because a mode such as Fixed has two null handlers: a stored pair of
    /// nulls still counts as suspended.
    /// </summary>
    private (Action? update, Action? late)? m_suspended_state;
    private BaseEventCamera? m_paddock_camera;
    private bool m_backup_orthographic;
    private float m_backup_orthosize,
        m_backup_fov,
        m_backup_near;

    /// <summary>Gestures of the editor, which reads the fingers itself.</summary>
    public InputController.InputData ResultInputData { get; set; }
    public bool IsCourseEditInputDisable { get; set; }

    /// <summary>Over the board seen from above.</summary>
    public bool MovesWithOneFinger { get; set; } = true;
    /// <summary>
    /// The place to try first. It may exceed the number of places, since EnableFixedMode takes the
    /// remainder: 5 with 3 places starts at 2.
    /// </summary>
    public int FixedCameraIndex { get; set; }

    /// <summary>The section that is highlighted now; −1 is none.</summary>
    public Action<int>? OnChangeSelectedSection { get; set; }
    public bool IsSuspended => m_suspended_state is not null;

    protected override void OnCreated()
    {
        m_target_camera = GetComponent<Camera>()!;
        // Saved before a mode of this class touches the camera. Disable restores these values, and
        // Enable returns to the near distance for views that need no other.
        m_backup_orthographic = m_target_camera.IsOrthographic;
        m_backup_orthosize = m_target_camera.OrthographicSize;
        m_backup_fov = m_target_camera.FieldOfView;
        m_backup_near = m_target_camera.Near;
        DepthEffectComponent.Setup(m_target_camera, is_fill_mode: false, effect_index: 1);
        m_edit_param.Init(Vector3.Zero, m_default_rotate, m_default_length, m_min_length_edit, m_max_length_edit);
        m_top_view_param.Init(Vector3.Zero, s_topview_rotation, m_min_length_topview, m_min_length_topview, m_max_length_topview);
    }

    /// <summary>
    /// The event is static, so OnDisabled has to take the handler off again; otherwise it would
    /// keep this component reachable and go on changing its camera.
    /// </summary>
    protected override void OnEnabled() => ScreenOrientationController.OnChangeOrientaion += onChangeOrientation;

    protected override void OnDisabled() => ScreenOrientationController.OnChangeOrientaion -= onChangeOrientation;

    protected override void OnUpdate() => m_update_action?.Invoke();

    protected override void OnLateUpdate() => m_late_update_action?.Invoke();

    /// <summary>
    /// Callers compare m_camera_type before this call, since it overwrites the value. Without a
    /// live render_texture the mode still begins, and the earlier m_render_texture stays in use.
    /// </summary>
    private void Enable(CameraType type, RenderTextureController? render_texture, Action? update, Action? late, bool has_two_fingers = true)
    {
        GameObject.SetActive(true);
        Widen(1);
        m_target_camera.IsOrthographic = false;
        // Set on every change of mode, so that the near distance of a high view does not carry
        // over into a close one.
        m_target_camera.Near = type is CameraType.Paddock or CameraType.BirdEye or CameraType.TopView
            ? CameraController.NearAbove
            : m_backup_near;
        m_camera_type = type;
        m_update_action = update;
        m_late_update_action = late;
        CommonInput.IsInputMulti = has_two_fingers;
        if (!render_texture.IsAlive())
            return;
        m_render_texture = render_texture;
        render_texture.SetTargetCamera(m_target_camera);
    }

    public void EnableEditMode(RenderTextureController? render_texture, Course course, bool is_init)
    {
        if (m_camera_type == CameraType.Edit)
            return;
        Enable(CameraType.Edit, render_texture, update: null, late_update_Edit, has_two_fingers: true);
        course.SetBirdEyeCulling(false);
        // A first start aims at the origin of the sections. Otherwise m_edit_param supplies the
        // view, and only the transform has to be brought in line with it.
        if (is_init)
        {
            m_edit_param.InitTarget(course.SectionsObject.Transform.Position);
            ResetTargetPosition();
        }
        else
            updateEditCameraTransform(0);
    }

    public void EnableTopViewMode(RenderTextureController? render_texture, Course? course, Bounds bounds, bool is_init)
    {
        if (m_camera_type == CameraType.TopView)
            return;
        m_camera_type = CameraType.TopView;
        if (!course.IsAlive())
            return;
        Enable(CameraType.TopView, render_texture, update: null, late_update_TopView, has_two_fingers: true);
        m_course_bounds = bounds;
        CameraController.SetBirdEyeCamera(m_target_camera, bounds, 0, 0);
        course.SetBirdEyeCulling(true);
        if (!is_init)
            return;
        // SetBirdEyeCamera has just placed the camera, so this is the distance of the full view.
        // It becomes both the starting and the greatest length: with a limit of 60, a distance of
        // 40 stays 40 and one of 80 becomes 60.
        float length = Math.Min(Vector3.Distance(Transform.Position, bounds.Center), m_max_length_topview);
        m_top_view_param.Init(bounds.Center, s_topview_rotation, length, m_min_length_topview, length);
    }

    public void EnablePaddockMode(RenderTextureController? render_texture, Course? course)
    {
        if (m_camera_type == CameraType.Paddock)
            return;
        // Depends on the old m_camera_type, so it has to come before Enable.
        KeepNormalParameters();
        Enable(CameraType.Paddock, render_texture, update_Paddock, late: null, has_two_fingers: false);
        changeSelectSection(-1);
        m_paddock_camera = CameraFactory.CreateEventCamera(
            m_target_camera,
            EventCameraType.RACE_PADDOCK,
            course.OrNull()?.GameObject,
            target_lane: -1,
            section_object: null,
            ResourceUtility.GetCameraParams()
        );
        // Follows the camera just created: the culling is on only if that camera reports IsHigh,
        // and off if there is none.
        course.OrNull()?.SetBirdEyeCulling(m_paddock_camera is { IsHigh: true });
        course.OrNull()?.GetBackGround()?.GetComponent<BGObject>()?.ShowLamps(true);
    }

    /// <summary>The field of view is the screen's, which may have been turned since.</summary>
    private void update_Paddock()
    {
        // If Update returns false, the camera keeps its last pose. The field of view in the new
        // pose is replaced because onChangeOrientation adjusts the one on m_target_camera, which
        // would otherwise be lost.
        if (m_paddock_camera is { } camera && camera.Update(target_object: null))
            (camera.Pose with { FieldOfView = m_target_camera.FieldOfView }).ApplyTo(m_target_camera);
    }

    /// <summary>The next place that the course names; without one the pose of a thumbnail.</summary>
    public void EnableFixedMode(RenderTextureController? render_texture, Course? course, Vector3 thumbnail_camera_position)
    {
        if (!course.IsAlive())
            return;
        List<CameraPlacementList.CameraPlacement> places = course.CameraList?.PlacementList ?? [];
        // Moves on only if this mode was already on, so the check must precede Enable. A first
        // entry uses the index as it stands. With 4 places, 3 is followed by 0.
        if (m_camera_type == CameraType.Fixed && places.Count > 0)
            FixedCameraIndex = (FixedCameraIndex + 1) % places.Count;
        Enable(CameraType.Fixed, render_texture, update: null, late: null, has_two_fingers: false);
        course.SetBirdEyeCulling(false);
        // Goes round the places once at most, so it also ends when all of them are skipped. If 0
        // is a THUMBNAIL and 1 is NORMAL, a start at 0 stores 1, and the next call continues from
        // there.
        for (int i = 0; i < places.Count; i++)
        {
            int index = (FixedCameraIndex + i) % places.Count;
            if (places[index].Type is CameraPlacementList.PlacementType.CLIMAX or CameraPlacementList.PlacementType.THUMBNAIL)
                continue;
            FixedCameraIndex = index;
            Stand(places[index], course);
            return;
        }
        FixedCameraIndex = 0;
        SetThumbnail(course.SectionsObject, thumbnail_camera_position);
        // SetThumbnail installs update_Default, which would let fingers move a view that has to
        // stand still here.
        m_update_action = null;
    }

    private void Stand(CameraPlacementList.CameraPlacement place, Course course)
    {
        Transform.SetPositionAndRotation(place.Position, Rotations.FromAngles(place.Angle));
        if (place.Type != CameraPlacementList.PlacementType.NORMAL)
            return;
        // Only the first range counts, and its middle is rounded down: 4 to 9 gives section 6.
        // Without a range it is section 0.
        int middle = place.Range.Count > 0 ? (place.Range[0].Start + place.Range[0].End) / 2 : 0;
        if (course.GetSection(middle) is not { } section)
            return;
        Vector3 way = section.Transform.Position - place.Position;
        // A section at the camera's own position gives no direction to look in, so the present
        // forward direction is used instead.
        Transform.Rotation = Rotations.Look(way.LengthSquared() > 1e-9f ? way : Transform.Forward, Vector3.UnitY);
    }

    public void Disable()
    {
        CommonInput.IsInputMulti = false;
        m_target_camera.IsOrthographic = m_backup_orthographic;
        m_target_camera.OrthographicSize = m_backup_orthosize;
        m_target_camera.FieldOfView = m_backup_fov;
        m_widened = 1;
        m_target_camera.Near = m_backup_near;
        m_update_action = null;
        m_late_update_action = null;
        m_camera_type = CameraType.Invalid;
        FixedCameraIndex = 0;
        // Drops the stored section view, so the next preview does not open with a selection that
        // may belong to another course.
        m_edit_param_temp = null;
        m_selected_section_index_temp = -1;
        // The picture has to let go of this camera while the reference to it is still held.
        m_render_texture.OrNull()?.SetTargetCamera(null);
        m_render_texture = null;
        GameObject.SetActive(false);
    }

    /// <summary>
    /// IsInputMulti is static and would outlast a component that is destroyed without Disable.
    /// </summary>
    protected override void OnDestroyed() => CommonInput.IsInputMulti = false;

    /// <summary>Stands still until it is resumed, or until the mode changes.</summary>
    public void Suspend()
    {
        // The pair must be stored before the handlers are cleared. Mode and pose stay as they are,
        // so Resume can go on from the same view.
        m_suspended_state = (m_update_action, m_late_update_action);
        m_update_action = null;
        m_late_update_action = null;
    }

    /// <summary>
    /// Puts the stored handlers back and forgets them, which makes IsSuspended false again. With
    /// nothing stored, both handlers become null.
    /// </summary>
    public void Resume()
    {
        (m_update_action, m_late_update_action) = m_suspended_state ?? (null, null);
        m_suspended_state = null;
    }

    /// <summary>A turned screen shows as much of the course as before.</summary>
    private void onChangeOrientation(ScreenOrientationController.OrientationType type, ScreenOrientation _)
    {
        // The sizes are sorted and then assigned by the announced orientation, so the result is
        // the same whether or not the window already reports its turned size.
        float longer = Math.Max(App.Current.Window.Width, App.Current.Window.Height),
            shorter = Math.Min(App.Current.Window.Width, App.Current.Window.Height);
        (float width, float height) =
            type == ScreenOrientationController.OrientationType.Horizontal ? (longer, shorter) : (shorter, longer);
        // With 1920 by 1080, turning to horizontal multiplies by 0.5625 and turning back by about
        // 1.78, so 60 becomes 33.75 and then 60 again.
        m_target_camera.FieldOfView *= height / width;
        // Comes after the change of the field of view, because the placing reads it from the
        // camera.
        if (m_camera_type == CameraType.BirdEye)
            PlaceBirdEye(width, height);
    }

    /// <summary>
    /// Shared by the thumbnail, the turntable, the flat picture and the section view, so all four
    /// leave out the same things when they measure.
    /// </summary>
    private static Bounds Measure(GameObject target) => HierarchicalAABB.CalculateBoundVolume(target, is_world: true, NOT_MEASURED);
}
