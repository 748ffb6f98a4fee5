/*
 * Circles a camera round a point on the ground below the middle of the course and looks at that
 * point all the time. Initialize fits the circle to the course's box and the lens, and refuses if
 * the target has no course or the parameter is of another type. Update then turns the eye a little
 * further each frame and so relies on what Initialize stored.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Slowly round the whole course.</summary>
internal sealed class RacePaddockCamera : BaseEventCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_angular_velocity = 15,
            m_limit_radius = 7;

        /// <summary>Degrees a second.</summary>
        public float AngularVelocity => m_angular_velocity;
        public float LimitRadius => m_limit_radius;
    }

    private const float Lowest = 0.8f;

    private Parameter m_parameter = null!;
    private Vector3 m_center_position;

    public override bool IsHigh => true;

    /// <param name="target_object">The course.</param>
    public override bool Initialize(Camera current_camera, GameObject? target_object, Section? section_object, object? camera_param)
    {
        if (target_object?.GetComponent<Course>() is not { } course || camera_param is not Parameter parameter)
            return false;
        base.Initialize(current_camera, target_object, section_object, camera_param);
        m_parameter = parameter;
        Bounds box = CameraController.BoxOf(course);
        m_center_position = box.Center with { Y = 0 };
        // The eye is to stand far enough away for the whole box to fit the narrower view angle.
        // With extents of 5 and a half angle of 30 degrees that is 5 / 0.5 = 10 metres: 5 out and
        // 8.66 up.
        float radius = Math.Min(box.Extents.Length(), parameter.LimitRadius),
            wide = CameraUtility.CalculateFovHorizontal(current_camera.Aspect, 1, FieldOfView) * MathF.PI / 180,
            away = box.Extents.Length() / MathF.Sin(Math.Min(wide, FieldOfView * MathF.PI / 360));
        // From lower down there would be nothing but floor in the picture.
        Position = m_center_position + new Vector3(0, MathF.Sqrt(Math.Max(Lowest * Lowest, away * away - radius * radius)), radius);
        LookAt(m_center_position);
        return true;
    }

    public override bool Update(GameObject? target_object)
    {
        Quaternion turn = Rotations.FromAngles(0, m_parameter.AngularVelocity * App.Current.Clock.Delta, 0);
        Position = m_center_position + Vector3.Transform(Position - m_center_position, turn);
        LookAt(m_center_position);
        return true;
    }
}
