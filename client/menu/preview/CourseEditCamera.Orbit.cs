using System.Numerics;
using Tavrin.Client.Race;
using Course = Tavrin.Client.Race.Course;

namespace Tavrin.Client.Menu;

// Round a point of the course: the views of the editor. Angles in degrees, x is the pitch.
public sealed partial class CourseEditCamera
{
    private const float ZOOM_BIAS = 0.003f,
        LATITUDE_BIAS = 0.2f,
        LONGITUDE_BIAS = 0.3f,
        MOVE_BIAS = 0.015f,
        MOVE_ZOOM_RATE_NORMAL = 0.3333f,
        MOVE_ZOOM_RATE_TOPVIEW = 0.8333f;
    private const float LOWEST_PITCH = 5,
        HIGHEST_PITCH = 70,
        LEAST_LENGTH = 0.1f,
        INNER_PART = 0.8f,
        WIDEST_FIELD_OF_VIEW = 100,
        MARGIN = 2;
    private const int STEPS_ASIDE = 10;
    private static readonly Vector3 s_topview_rotation = new(89.9f, 0, 0);

    public sealed class CameraParameter
    {
        private Vector3 m_default_target,
            m_default_rotation;
        private float m_default_length;
        public Vector3 TargetPoint,
            Rotation;
        public float Length,
            MinLength,
            MaxLength;

        /// <summary>How many times wider the picture is from the distance <see cref="WideFrom"/> on. Close by it is as narrow as
        /// ever.</summary>
        public float Widening = 1,
            WideFrom;

        public Vector3 Eye => TargetPoint - Vector3.Transform(Vector3.UnitZ, Rotations.FromAngles(Rotation)) * Length;

        public void Init(Vector3 target, Vector3 rotation, float length, float min_length, float max_length)
        {
            m_default_target = target;
            m_default_rotation = rotation;
            m_default_length = length;
            MinLength = min_length;
            MaxLength = max_length;
            Reset();
        }

        public void InitTarget(Vector3 target) => m_default_target = TargetPoint = target;

        public void Reset() => (TargetPoint, Rotation, Length) = (m_default_target, m_default_rotation, m_default_length);

        public void AddLength(float add) => Length = Math.Clamp(Length + add, MinLength, Math.Max(MinLength, MaxLength));

        public void TakeView(CameraParameter other) =>
            (TargetPoint, Rotation, Length, Widening, WideFrom) = (
                other.TargetPoint,
                other.Rotation,
                other.Length,
                other.Widening,
                other.WideFrom
            );
    }

    [SceneData]
    private Vector3 m_default_rotate = new(30, 0, 0);

    [SceneData]
    private float m_default_length = 5,
        m_camera_lerp_rate = 0.8f,
        m_min_length_edit = 3,
        m_max_length_edit = 8,
        m_min_length_topview = 10,
        m_max_length_topview = 20;

    private readonly CameraParameter m_edit_param = new(),
        m_top_view_param = new();
    private Bounds m_move_possible,
        m_camera_length_bound,
        m_course_bounds;

    /// <summary>The point looked at, on its way to where it shall be.</summary>
    private Vector3 m_target_pos;
    private float m_widened = 1;

    public void SetMovePossibleBounds(Bounds bounds) => m_move_possible = bounds;

    public void SetCameraLengthBounds(Bounds bounds) => m_camera_length_bound = bounds;

    public void SetTargetPosition(Vector3 target) => m_edit_param.InitTarget(target);

    public void ResetTargetPosition()
    {
        m_edit_param.Reset();
        updateEditCameraTransform(0);
    }

    /// <summary>Both of the editor's views as they are now.</summary>
    public (CameraParameter Round, CameraParameter Above) KeepViews()
    {
        (CameraParameter Round, CameraParameter Above) kept = (new(), new());
        kept.Round.TakeView(m_edit_param);
        kept.Above.TakeView(m_top_view_param);
        return kept;
    }

    public void TakeViews((CameraParameter Round, CameraParameter Above) kept)
    {
        m_edit_param.TakeView(kept.Round);
        m_top_view_param.TakeView(kept.Above);
        if (m_camera_type == CameraType.Edit)
            updateEditCameraTransform(0);
    }

    /// <summary>Stands back until all of the course is in the picture. Where it may not go farther, the picture becomes wider; if that isn't
    /// enough either, what was looked at stays in it.</summary>
    public void ShowWhole(Course course)
    {
        if (m_target_camera.Target.OrNull() is not { } picture)
            return;
        Bounds box = Measure(course.SectionsObject);
        Quaternion rotation = Rotations.FromAngles(m_edit_param.Rotation);
        float field_of_view = m_target_camera.FieldOfView / m_widened,
            aspect = (float)picture.Width / picture.Height;
        Vector3 ahead = Vector3.Transform(Vector3.UnitZ, rotation),
            eye = CameraUtility.CalculateKeepInSightPosition(
                box,
                rotation,
                field_of_view,
                m_target_camera.Near,
                picture.Width,
                picture.Height
            );
        eye += ahead * Math.Max(0, m_camera_length_bound.RayEnters(eye, ahead));
        // The point looked at comes nearer, rather than the eye: in a narrow picture a wide course is seen from farther away.
        float length = Math.Min(Vector3.Dot(box.Center - eye, ahead), m_edit_param.MaxLength);
        Vector3 chosen = m_edit_param.TargetPoint,
            whole = eye + ahead * length;
        LookAt(whole);
        float needed = CameraUtility.CornersOf(box).Max(FieldOfViewFor) + MARGIN,
            wide = Math.Max(field_of_view, Math.Min(needed, WIDEST_FIELD_OF_VIEW));
        if (needed > wide)
            for (int step = 1; step <= STEPS_ASIDE && FieldOfViewFor(chosen) > wide * INNER_PART; step++)
                LookAt(Vector3.Lerp(whole, chosen, (float)step / STEPS_ASIDE));
        (m_edit_param.Widening, m_edit_param.WideFrom) = (wide / field_of_view, m_edit_param.Length); // seen steeply, its room is low

        void LookAt(Vector3 point)
        {
            SetTargetPosition(point);
            m_edit_param.AddLength(length - m_edit_param.Length);
            adjustCameraLength();
        }

        float FieldOfViewFor(Vector3 point)
        {
            var place = Vector3.Transform(point - m_edit_param.Eye, Quaternion.Conjugate(rotation));
            return 2 * MathF.Atan2(Math.Max(Math.Abs(place.Y), Math.Abs(place.X) / aspect), place.Z) * 180 / MathF.PI;
        }
    }

    /// <param name="rate">How much of the old place stays; 0 is there at once.</param>
    private void updateEditCameraTransform(float rate)
    {
        m_target_pos = Vector3.Lerp(m_edit_param.TargetPoint, m_target_pos, rate);
        updateCameraTransformWhileLerp(m_edit_param.Eye, m_target_pos, rate);
        float far =
            (Vector3.Distance(Transform.Position, m_target_pos) - m_min_length_edit)
            / Math.Max(LEAST_LENGTH, m_edit_param.WideFrom - m_min_length_edit);
        Widen(1 + (m_edit_param.Widening - 1) * Math.Clamp(far, 0, 1));
    }

    private void Widen(float times)
    {
        m_target_camera.FieldOfView *= times / m_widened;
        m_widened = times;
    }

    private void updateCameraTransformWhileLerp(Vector3 eye, Vector3 look_at, float rate)
    {
        Transform.Position = Vector3.Lerp(eye, Transform.Position, rate);
        Transform.LookAt(look_at);
    }

    private void late_update_Edit()
    {
        updateEditCameraFromInputController(false);
        updateEditCameraTransform(m_camera_lerp_rate);
        adjustCameraLength();
    }

    private void late_update_TopView()
    {
        updateEditCameraFromInputController(true);
        updateCameraTransformWhileLerp(m_top_view_param.Eye, m_top_view_param.TargetPoint, 0);
    }

    private void updateEditCameraFromInputController(bool is_topview)
    {
        if (!IsCourseEditInputDisable)
            Follow(ResultInputData, is_topview);
    }

    /// <summary>One finger turns, two move, a pinch goes nearer. From above there is nothing to turn, and one finger moves, too.</summary>
    private void Follow(InputController.InputData input, bool is_topview)
    {
        if (!input.IsInput)
            return;
        if (input.IsMove && (input.IsMultiInput || is_topview && MovesWithOneFinger))
            AddCameraTargetTransform(
                -input.MoveDiff
                    * MOVE_BIAS
                    * getZoomRateFromNowLength(is_topview, is_topview ? MOVE_ZOOM_RATE_TOPVIEW : MOVE_ZOOM_RATE_NORMAL),
                is_topview
            );
        else if (input.IsMove && !is_topview)
            addCameraRotate(input.MoveDiff.Y * -LATITUDE_BIAS, input.MoveDiff.X * LONGITUDE_BIAS);
        if (input.IsZoom)
            addCameraTargetLength(input.ZoomDiff * -ZOOM_BIAS, is_topview);
    }

    private void addCameraRotate(float pitch, float yaw)
    {
        Vector3 now = m_edit_param.Rotation;
        m_edit_param.Rotation = new Vector3(Math.Clamp(now.X + pitch, LOWEST_PITCH, HIGHEST_PITCH), (now.Y + yaw + 360) % 360, now.Z);
    }

    /// <summary>Moves the point looked at over the ground, as the picture shows it.</summary>
    public void AddCameraTargetTransform(Vector2 add, bool is_topview)
    {
        Vector3 ahead = (Transform.Up + Transform.Forward) with { Y = 0 };
        Vector3 move = Vector3.Normalize(ahead) * add.Y + Transform.Right * add.X;
        if (is_topview)
        {
            m_top_view_param.TargetPoint += move;
            ClampTopView();
        }
        else
            m_edit_param.TargetPoint = ClampOnGround(m_edit_param.TargetPoint + move, m_move_possible);
    }

    private void addCameraTargetLength(float add, bool is_topview)
    {
        (is_topview ? m_top_view_param : m_edit_param).AddLength(add);
        if (is_topview)
            ClampTopView();
    }

    /// <summary>From above: how far a drag over the window leads over the ground. What is pushed so stays below the finger.</summary>
    public Vector2 OverGround(Vector2 drag)
    {
        float height = m_render_texture.OrNull()?.RectTransform is { } place
            ? App.Current.Interface.ScreenPlace(place).Height
            : App.Current.Window.Height;
        return drag * (2 * m_top_view_param.Length * MathF.Tan(m_target_camera.FieldOfView / 2 * MathF.PI / 180) / Math.Max(1, height));
    }

    /// <summary>From above: a course that leaves the picture takes it along.</summary>
    public void KeepInTopView(Bounds course)
    {
        Vector3 half = m_course_bounds.Extents * (m_top_view_param.Length / m_top_view_param.MaxLength),
            seen = m_top_view_param.TargetPoint;
        m_top_view_param.TargetPoint = new Vector3(
            Near(seen.X, course.Max.X - half.X, course.Min.X + half.X),
            seen.Y,
            Near(seen.Z, course.Max.Z - half.Z, course.Min.Z + half.Z)
        );
        ClampTopView();

        // a course that is larger than the picture fills it
        static float Near(float now, float one, float other) => Math.Clamp(now, Math.Min(one, other), Math.Max(one, other));
    }

    /// <summary>The nearer the eye, the farther it may go.</summary>
    private void ClampTopView()
    {
        float rate = m_top_view_param.Length / m_top_view_param.MaxLength;
        m_top_view_param.TargetPoint = ClampOnGround(
            m_top_view_param.TargetPoint,
            new Bounds(m_move_possible.Center * rate, m_move_possible.Extents / rate)
        );
    }

    private static Vector3 ClampOnGround(Vector3 point, Bounds area) =>
        new(Math.Clamp(point.X, area.Min.X, area.Max.X), point.Y, Math.Clamp(point.Z, area.Min.Z, area.Max.Z));

    /// <summary>From a distance the same drag goes farther.</summary>
    public float getZoomRateFromNowLength(bool is_topview, float base_rate)
    {
        CameraParameter view = is_topview ? m_top_view_param : m_edit_param;
        float least = Math.Clamp(base_rate, 0, 1),
            range = view.MaxLength - view.MinLength;
        return range <= 0 ? 1 : least + (view.Length - view.MinLength) / range * (1 - least);
    }

    private static Bounds calcBoundsForCameraLength(Course course)
    {
        Bounds box = Measure(course.SectionsObject);
        if (course.GetBackGround()?.GetComponent<BGObject>() is not { } scenery)
            return box;
        Bounds area = scenery.GetLayingBound();
        return Bounds.FromMinMax(
            box.Min with { Y = Math.Min(box.Min.Y, area.Min.Y) } - Vector3.One,
            box.Max with { Y = Math.Max(box.Max.Y, area.Max.Y) } + Vector3.One
        );
    }

    /// <summary>The eye comes nearer rather than leave its room.</summary>
    private void adjustCameraLength()
    {
        m_edit_param.AddLength(0);
        Vector3 eye = m_edit_param.Eye;
        if (m_camera_length_bound.Contains(eye))
            return;
        float outside = m_camera_length_bound.RayEnters(eye, Vector3.Normalize(m_edit_param.TargetPoint - eye));
        if (outside <= 0)
            return;
        m_edit_param.Length -= outside;
        if (m_edit_param.Length <= 0)
            m_edit_param.Length = LEAST_LENGTH;
    }
}
