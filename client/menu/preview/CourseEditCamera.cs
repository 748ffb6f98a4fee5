using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Course = Tavrin.Client.Race.Course;

namespace Tavrin.Client.Menu;

/// <summary>Films a course for a screen: from above, on a ride round it, or piece by piece. A finger turns it, two zoom.</summary>
public sealed partial class CourseEditCamera : Component
{
    public enum CameraType { Edit, Paddock, Fixed, BirdEye, TopView, PreviewNormal, Num, Invalid = -1 }

    private const float FOLLOW = 0.2f, TURN = 0.15f, TILT = 0.1f, ZOOM = 0.01f, RIDE_DEGREES = 12, ROOM = 1.15f, FIELD_OF_VIEW = 40;
    private const float LOWEST = 12, HIGHEST = 88, BIRD_PITCH = 58, RIDE_PITCH = 24, PIECE_PITCH = 30, PIECE_LENGTH = 2.2f;

    private Camera m_target_camera = null!;
    private Course? m_course;
    private RenderTextureController? m_render_texture;
    private CameraType m_camera_type = CameraType.Invalid;
    private int m_selected_section_index = -1;
    private Vector3 m_look_at, m_eye_at;
    /// <summary>Pitch, yaw and distance.</summary>
    private Vector3 m_wanted, m_now;
    private Vector2 m_point_0;
    private float m_point_distance, m_farthest;

    public Action<int>? OnChangeSelectedSection { get; set; }
    public bool IsCourseEditInputDisable { get; set; }
    public bool IsSuspended { get; private set; }

    protected override void OnCreated() => m_target_camera = GetComponent<Camera>()!;

    public void Suspend() => IsSuspended = true;
    public void Resume() => IsSuspended = false;

    public void EnableEditMode(RenderTextureController? render_texture, Course? course, bool is_init) => Enable(CameraType.Edit, render_texture, course, BIRD_PITCH);
    public void EnableBirdEyeMode(RenderTextureController? render_texture, Course? course, Bounds? bounds) => Enable(CameraType.BirdEye, render_texture, course, BIRD_PITCH, is_from_above: true);
    public void EnablePaddockMode(RenderTextureController? render_texture, Course? course) => Enable(CameraType.Paddock, render_texture, course, RIDE_PITCH);

    public void EnableNormalMode(RenderTextureController? render_texture, Course? course)
    {
        Enable(CameraType.PreviewNormal, render_texture, course, PIECE_PITCH);
        m_selected_section_index = 0;
        ChangeSelectedSection(0);
    }

    private void Enable(CameraType type, RenderTextureController? render_texture, Course? course, float pitch, bool is_from_above = false)
    {
        GameObject.SetActive(true);
        (m_camera_type, m_course, m_render_texture) = (type, course, render_texture);
        m_target_camera.IsOrthographic = false;
        m_target_camera.FieldOfView = FIELD_OF_VIEW;
        render_texture.OrNull()?.SetTargetCamera(m_target_camera);
        if (course == null) return;
        course!.SetBirdEyeCulling(is_from_above);
        Frame(course.GetCourseBounds(), pitch);
        CommonInput.IsInputMulti = type != CameraType.Paddock;
    }

    /// <summary>All of it fits into the picture.</summary>
    private void Frame(Bounds bounds, float pitch)
    {
        float half = FIELD_OF_VIEW * MathF.PI / 360, aspect = Math.Min(1, m_target_camera.Aspect);
        float radius = new Vector2(bounds.Size.X, bounds.Size.Z).Length() / 2;
        m_farthest = radius * ROOM / (MathF.Tan(half) * aspect);
        m_look_at = m_eye_at = bounds.Center;
        m_wanted = m_now = new Vector3(pitch, 45, m_farthest);
        Place();
    }

    public void Disable()
    {
        m_camera_type = CameraType.Invalid;
        m_render_texture.OrNull()?.SetTargetCamera(null);
        m_render_texture = null;
        CommonInput.IsInputMulti = false;
        GameObject.SetActive(false);
    }

    public void Reset(GameObject? _) { if (m_course != null) Frame(m_course!.GetCourseBounds(), m_wanted.X); }

    /// <param name="position">Pitch, yaw and distance.</param>
    public void SetThumbnail(GameObject? target, Vector3 position)
    {
        if (target == null) return;
        (m_look_at, m_eye_at, m_wanted, m_now) = (target!.Transform.Position, target.Transform.Position, position, position);
        Place();
    }

    public void ChangeSelectedSection(int diff_index)
    {
        int count = m_course.OrNull()?.GetSectionCount() ?? 0;
        if (count == 0) return;
        m_selected_section_index = ((m_selected_section_index + diff_index) % count + count) % count;
        if (m_course!.GetSection(m_selected_section_index) is not { } section) return;
        m_look_at = HierarchicalAABB.CalculateBoundVolume(section.GameObject, true, "ExcludeHierarchicalAABB").Center;
        m_wanted = m_wanted with { Z = PIECE_LENGTH };
        OnChangeSelectedSection?.Invoke(m_selected_section_index);
    }

    protected override void OnLateUpdate()
    {
        if (m_camera_type == CameraType.Invalid || IsSuspended) return;
        if (m_camera_type == CameraType.Paddock) m_wanted = m_wanted with { Y = m_wanted.Y + RIDE_DEGREES * App.Current.Clock.Delta };
        else if (!IsCourseEditInputDisable) FollowFingers();
        m_now = Vector3.Lerp(m_now, m_wanted, FOLLOW);
        m_eye_at = Vector3.Lerp(m_eye_at, m_look_at, FOLLOW);
        Place();
    }

    private void FollowFingers()
    {
        if (!CommonInput.IsInput(0)) return;
        Vector2 now = CommonInput.GetPosition(0);
        if (CommonInput.IsInput(1))
        {
            float distance = Vector2.Distance(now, CommonInput.GetPosition(1));
            if (!CommonInput.IsPush(1)) m_wanted = m_wanted with { Z = Math.Clamp(m_wanted.Z - (distance - m_point_distance) * ZOOM, PIECE_LENGTH / 2, m_farthest) };
            m_point_distance = distance;
        }
        else if (!CommonInput.IsPush(0))
        {
            Vector2 drag = now - m_point_0;
            m_wanted = new Vector3(Math.Clamp(m_wanted.X - drag.Y * TILT, LOWEST, HIGHEST), m_wanted.Y + drag.X * TURN, m_wanted.Z);
        }
        m_point_0 = now;
    }

    private void Place()
    {
        Quaternion rotation = Rotations.FromAngles(new Vector3(m_now.X, m_now.Y, 0));
        Transform.SetPositionAndRotation(m_eye_at - Vector3.Transform(Vector3.UnitZ, rotation) * m_now.Z, rotation);
    }
}
