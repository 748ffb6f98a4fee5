/*
 * Adds the tune-up state to the preview camera. ResetCameraTuneUp puts the camera straight at a
 * position's view and makes update_TuneUp the current action; after that, SetTuneUpCameraTarget
 * only changes the goal and each UpdateAction brings the camera closer. Places and look-at points
 * are both relative to the stage.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

// On the tune-up screens the camera glides to where a position is seen best.
public sealed partial class PreviewCamera
{
    /// <summary>Places and the points looked at, x, y, z in a row; then which of them each position takes.</summary>
    [SceneData]
    private float[] m_position_patterns = [];

    [SceneData]
    private float[] m_target_patterns = [];

    /// <summary>
    /// One pattern number serves both arrays: pattern 1 takes the floats at 3, 4 and 5 from each.
    /// </summary>
    [SceneData]
    private int[] m_patterns = [];

    private Vector3 m_tuneup_camera_position,
        m_tuneup_camera_target_lookat_position,
        m_tuneup_camera_lookat_position;
    public int TuneupTargetCameraPositionId { get; set; }

    public Vector3 GetTuneUpCameraTarget(int position_id) => At(m_position_patterns, PatternOf(position_id)) ?? Vector3.Zero;

    public Vector3 GetTuneUpCameraTargetLookat(int position_id) => At(m_target_patterns, PatternOf(position_id)) ?? Vector3.Zero;

    private int PatternOf(int position_id) =>
        MenuUtility.ConvertPostionIdToTuneUpPositionIndex(position_id) is >= 0 and var index && index < m_patterns.Length
            ? m_patterns[index]
            : -1;

    /// <summary>
    /// An incomplete last triple counts as missing: with 7 floats, pattern 1 is read, but pattern 2
    /// would need index 8 and gives null.
    /// </summary>
    private static Vector3? At(float[] points, int pattern) =>
        pattern >= 0 && pattern * 3 + 2 < points.Length
            ? new Vector3(points[pattern * 3], points[pattern * 3 + 1], points[pattern * 3 + 2])
            : null;

    public bool SetTuneUpCameraTarget(int position_id)
    {
        int pattern = PatternOf(position_id);
        if (pattern < 0)
            return false;
        // A missing triple keeps the former goal, whereas the getters above answer with zero.
        m_tuneup_camera_position = At(m_position_patterns, pattern) ?? m_tuneup_camera_position;
        m_tuneup_camera_target_lookat_position = At(m_target_patterns, pattern) ?? m_tuneup_camera_target_lookat_position;
        TuneupTargetCameraPositionId = position_id;
        return true;
    }

    public void ResetCameraTuneUp(int position_id)
    {
        // For a position without a pattern the goal stays as it was, and the camera is put there.
        SetTuneUpCameraTarget(position_id);
        m_tuneup_camera_lookat_position = m_tuneup_camera_target_lookat_position;
        if (!m_camera_active.IsAlive())
            m_camera_active = m_model_machine.OrNull()?.Camera;
        if (m_camera_active.IsAlive())
        {
            m_camera_active.FieldOfView = CameraZoomDefaultHome;
            m_camera_active.Transform.LocalPosition = m_tuneup_camera_position;
            // LookAt takes a world point, so the stage's place is added. It comes after the move
            // because the direction depends on where the camera stands.
            m_camera_active.Transform.LookAt(PlaceOf(m_camera_active.Transform) + m_tuneup_camera_lookat_position);
        }
        Rest(update_TuneUp);
        CommonInput.IsInputMulti = false;
    }

    /// <summary>Where the camera's stage stands.</summary>
    private static Vector3 PlaceOf(Transform camera) => camera.Parent?.Position ?? Vector3.Zero;

    private void update_TuneUp(bool _)
    {
        // Zero or less holds the camera still and keeps the divisions below valid.
        if (TuneupCameraMoveSpeed <= 0)
            return;
        Transform camera = m_camera_active!.Transform;
        camera.LocalPosition += (m_tuneup_camera_position - camera.LocalPosition) / TuneupCameraMoveSpeed;
        m_tuneup_camera_lookat_position +=
            (m_tuneup_camera_target_lookat_position - m_tuneup_camera_lookat_position) / TuneupCameraMoveSpeed;
        camera.LookAt(PlaceOf(camera) + m_tuneup_camera_lookat_position);
    }
}
