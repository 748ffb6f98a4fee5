using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Above the whole course; a finger pushes it along.</summary>
internal sealed class BirdEyeCamera : BaseCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_limit_height = 18;

        /// <summary>Never higher above the lowest point of the course.</summary>
        public float LimitHeight => m_limit_height;
    }

    private const float PAN = 0.01f;

    private Bounds m_target_bounds;
    private Vector3 m_base_position,
        m_offset_position;

    /// <param name="sub_param">The course's box.</param>
    public override void Initialize(
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        object? camera_param,
        params object?[] sub_param
    )
    {
        if (sub_param is [Bounds bounds, ..])
            m_target_bounds = bounds;
        if (camera_param is Parameter parameter)
            position.Y = Math.Min(position.Y, parameter.LimitHeight + m_target_bounds.Min.Y);
        base.Initialize(position, rotation, field_of_view, camera_param);
        m_base_position = position;
        Restore();
    }

    public override void Update(GameObject? target_object, in InputController.InputData input_data, bool is_active)
    {
        if (!is_active)
        {
            m_offset_position = Vector3.Zero;
            return;
        }
        if (input_data.IsInput && input_data.IsMove)
            m_offset_position = Push(m_offset_position, input_data.MoveDiff * PAN, Rotation, m_target_bounds);
        Position = m_base_position + m_offset_position;
    }

    /// <summary>The picture follows the finger, and stays over the course.</summary>
    internal static Vector3 Push(Vector3 offset, Vector2 way, Quaternion rotation, in Bounds bounds)
    {
        offset -= Vector3.Transform(new Vector3(way, 0), rotation);
        return offset with
        {
            X = Math.Clamp(offset.X, -bounds.Extents.X, bounds.Extents.X),
            Z = Math.Clamp(offset.Z, -bounds.Extents.Z, bounds.Extents.Z),
        };
    }

    public override void Restore() => m_offset_position = Vector3.Zero;
}

/// <summary>The same for previews, where two fingers also bring it nearer.</summary>
internal sealed class PreviewBirdEyeCamera : BaseCamera
{
    private const float MAX_HEIGHT = 18,
        MIN_HEIGHT = 3,
        MOVE_ZOOM_RATE = 0.3333f,
        ZOOM_BIAS = 0.003f,
        PAN = 0.01f;

    private Bounds m_target_bounds;
    private Vector3 m_base_position,
        m_offset_position;
    private float m_min_y,
        m_max_y;

    /// <param name="sub_param">The course's box.</param>
    public override void Initialize(
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        object? camera_param,
        params object?[] sub_param
    )
    {
        if (sub_param is [Bounds bounds, ..])
            m_target_bounds = bounds;
        // From as high as a course needs to be seen whole, however large it is.
        (m_min_y, m_max_y) = (m_target_bounds.Min.Y + MIN_HEIGHT, Math.Max(m_target_bounds.Min.Y + MAX_HEIGHT, position.Y));
        base.Initialize(position, rotation, field_of_view, camera_param);
        m_base_position = position;
        Restore();
    }

    public override void Update(GameObject? target_object, in InputController.InputData input_data, bool is_active)
    {
        if (!is_active)
        {
            m_offset_position = Vector3.Zero;
            return;
        }
        if (input_data.IsInput && input_data.IsMove)
        {
            float slower = (m_base_position.Y - m_min_y) / (m_max_y - m_min_y) * (1 - MOVE_ZOOM_RATE) + MOVE_ZOOM_RATE;
            m_offset_position = BirdEyeCamera.Push(m_offset_position, input_data.MoveDiff * PAN * slower, Rotation, m_target_bounds);
        }
        if (input_data.IsInput && input_data.IsZoom)
            m_base_position.Y = Math.Clamp(m_base_position.Y - input_data.ZoomDiff * ZOOM_BIAS, m_min_y, m_max_y);
        Position = m_base_position + m_offset_position;
    }

    public override void Restore() => m_offset_position = Vector3.Zero;
}
