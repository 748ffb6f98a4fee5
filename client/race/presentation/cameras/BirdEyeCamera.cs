/*
 * Keeps a camera at a base point over the course and adds an offset that dragging changes.
 * Initialize sets the base and has to run before Update. Each shown frame turns input into offset
 * and height, then sums them into Position, while a frame out of the picture clears the offset.
 * The preview variant overrides the pan rate and the zoom hook, which moves the base height.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Above the whole course; a finger pushes it along.</summary>
internal class BirdEyeCamera : BaseCamera
{
    public sealed class Parameter
    {
        [SceneData]
        private float m_limit_height = 24;

        /// <summary>Never higher above the lowest point of the course.</summary>
        public float LimitHeight => m_limit_height;
    }

    private const float PAN = 0.01f;

    protected Bounds m_target_bounds;
    protected Vector3 m_base_position;
    private Vector3 m_offset_position;

    /// <summary>How far the picture follows the finger.</summary>
    protected virtual float PanRate => 1;

    /// <param name="sub_param">The course's box.</param>
    public override void Initialize(
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        object? camera_param,
        params object?[] sub_param
    )
    {
        // The box has to be stored first, because the height limit is measured from its lowest
        // point: -1 and a limit of 24 allow 23.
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
            // Coming back to this camera starts without an offset; a height reached by zooming
            // stays.
            Restore();
            return;
        }
        if (input_data is { IsInput: true, IsMove: true })
        {
            // The drag is turned into world axes and subtracted, so the camera moves against it. X
            // and Z stop at half the box's size; Y has no limit here.
            Vector3 offset = m_offset_position - Vector3.Transform(new Vector3(input_data.MoveDiff * (PAN * PanRate), 0), Rotation),
                reach = m_target_bounds.Extents;
            m_offset_position = offset with { X = Math.Clamp(offset.X, -reach.X, reach.X), Z = Math.Clamp(offset.Z, -reach.Z, reach.Z) };
        }
        if (input_data is { IsInput: true, IsZoom: true })
            Zoom(input_data.ZoomDiff);
        Position = m_base_position + m_offset_position;
    }

    protected virtual void Zoom(float spread) { }

    public override void Restore() => m_offset_position = Vector3.Zero;
}

/// <summary>The same for previews, where two fingers also bring it nearer.</summary>
internal sealed class PreviewBirdEyeCamera : BirdEyeCamera
{
    private const float MAX_HEIGHT = 18,
        MIN_HEIGHT = 3,
        MOVE_ZOOM_RATE = 0.3333f,
        ZOOM_BIAS = 0.003f;

    private float m_min_y,
        m_max_y;

    /// <summary>
    /// Rises evenly from a third at the lowest height to 1 at the highest; halfway it is 0.5 *
    /// 0.6667 + 0.3333, about 0.67.
    /// </summary>
    protected override float PanRate => (m_base_position.Y - m_min_y) / (m_max_y - m_min_y) * (1 - MOVE_ZOOM_RATE) + MOVE_ZOOM_RATE;

    public override void Initialize(
        Vector3 position,
        Quaternion rotation,
        float field_of_view,
        object? camera_param,
        params object?[] sub_param
    )
    {
        base.Initialize(position, rotation, field_of_view, camera_param, sub_param);
        // From as high as a course needs to be seen whole, however large it is.
        m_min_y = m_target_bounds.Min.Y + MIN_HEIGHT;
        // The base limited only its own copy of position, so this ceiling can lie above the
        // starting height.
        m_max_y = Math.Max(m_target_bounds.Min.Y + MAX_HEIGHT, position.Y);
    }

    /// <summary>
    /// A positive spread lowers the camera: 100 takes off 0.3, until a bound stops it.
    /// </summary>
    protected override void Zoom(float spread) => m_base_position.Y = Math.Clamp(m_base_position.Y - spread * ZOOM_BIAS, m_min_y, m_max_y);
}
