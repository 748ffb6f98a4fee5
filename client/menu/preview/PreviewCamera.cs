/*
 * Turns finger and wheel input into a swing value, an orbit round the machine and a zoom. One
 * delegate holds the current state and UpdateAction runs it: update_Default waits and lets the
 * swing fade, a touch leads to update_Move, a second finger to update_Zoom, and both return to
 * update_Default. The Reset methods place the camera, choose the state and clear FlagMove and
 * FlagZoom, so a screen has to set those afterwards.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

/// <summary>
/// Follows the finger on a machine. It only measures the swing; the screens turn the machine by <see cref="DirInertia"/>. Going round
/// the machine and zooming are for its preview.
/// </summary>
public sealed partial class PreviewCamera : Component
{
    public enum CameraType
    {
        Home,
        TuneUp,
        Num,
    }

    private const float DECAY = 0.9f,
        STANDSTILL = 0.01f,
        STEEPEST = 80,
        FLATTEST = 10,
        PINCH = 0.1f;

    public Vector3 CameraPosHome = new(0, 0.28f, 0.36f),
        CameraRotationHome = new(40, 180, 0),
        CameraPosPreview = new(0, 0.3044f, 0.36f);
    public float CameraMoveSpeed = 0.13f,
        CameraZoomDefaultHome = 31.1f,
        CameraZoomSpeed = 0.1f,
        TuneupCameraMoveSpeed = 2;
    public float PlaySeModeDistanceLittle = 15,
        PlaySeModeDistanceLot = 150,
        PlaySeModeDistanceLotMax = 500,
        CameraZoomMin = 20,
        CameraZoomMax = 43; // above that the room ends

    [SceneData]
    private ModelMachine m_model_machine = null!;

    /// <summary>The scene's own view of a whole machine: x, y, z, how far the camera looks down, and its angle.</summary>
    [SceneData]
    private float[] m_home_view = [];

    /// <summary>How far it looks down on a machine that has the whole screen: no keys need the room below it.</summary>
    [SceneData]
    private float m_preview_pitch = 40;

    /// <summary>The same in a wide picture, where a machine that stands upright needs all the height.</summary>
    [SceneData]
    private float m_wide_preview_pitch = 40;
    private readonly WheelZoom m_wheel = new();
    private Camera? m_camera_active;
    /// <summary>
    /// The chassis found at the last Reset. Orbit does nothing once it is gone, so a newly built
    /// chassis needs another Reset.
    /// </summary>
    private GameObject? m_target_obj;
    private Action<bool>? m_update_action_camera;
    private Vector2 m_dir,
        m_input_point_0;
    private float m_input_point_distance;
    private bool m_backup_is_multi;

    public Camera? ActiveCamera => m_camera_active;
    public bool FlagMove { get; set; }
    public bool FlagZoom { get; set; }
    public Vector2 DirInertia { get; set; }

    protected override void OnCreated()
    {
        // Only a list of exactly five values is taken; otherwise the defaults of the fields stand.
        if (m_home_view is not [var x, var y, var z, var pitch, var zoom])
            return;
        CameraPosHome = new Vector3(x, y, z);
        CameraPosPreview = new Vector3(x, y, z);
        CameraRotationHome = new Vector3(pitch, 180, 0);
        CameraZoomDefaultHome = zoom;
    }

    protected override void OnFirstFrame()
    {
        m_camera_active = m_model_machine.Camera;
        m_camera_active.OrNull()?.GameObject.SetActive(true);
        // A screen may have chosen a state before the first frame, and that choice must not be
        // overwritten.
        if (m_update_action_camera is null)
            ResetCameraHome();
        m_backup_is_multi = false;
    }

    protected override void OnDestroyed() => CommonInput.IsInputMulti = m_backup_is_multi;

    public void ChangeActiveCamera(Camera? camera)
    {
        if (IsDestroyed)
            return;
        m_camera_active = camera == null ? m_model_machine.Camera : camera;
        m_camera_active.OrNull()?.GameObject.SetActive(true);
    }

    /// <summary>
    /// Compares the squared length, so the swing counts as stopped below 0.1. With a decay of 0.9
    /// per call, a swing of 10 gets there after 44 calls.
    /// </summary>
    public static bool CheckStopCamera(float x, float y) => x * x + y * y < STANDSTILL;

    /// <param name="flag_touch_image">The finger lies on the machine's picture.</param>
    public void UpdateAction(bool flag_touch_image)
    {
        // The states rely on this check when they use the active camera without testing it.
        if (m_camera_active != null)
            m_update_action_camera?.Invoke(flag_touch_image);
    }

    private void update_Default(bool flag_touch_image)
    {
        if (flag_touch_image && CommonInput.IsPush(0))
        {
            m_input_point_0 = CommonInput.GetCanvasPosition(0);
            DirInertia = m_dir = Vector2.Zero;
            m_update_action_camera = update_Move;
            return;
        }
        // The step is a share of the present angle: 0.1 from the wheel at 31.1 degrees narrows the
        // view by 3.11.
        if (FlagZoom && flag_touch_image && m_wheel.Next() is not 0 and var nearer)
            Zoom(m_camera_active!.FieldOfView * -nearer);
        DirInertia *= DECAY;
        if (DirInertia.LengthSquared() < STANDSTILL)
            DirInertia = Vector2.Zero;
        else if (FlagMove)
            Orbit(DirInertia);
    }

    private void update_Move(bool _)
    {
        if (FlagZoom && CommonInput.IsInput(1)) // both fingers can come down in one frame
        {
            m_input_point_distance = FingerDistance;
            DirInertia = Vector2.Zero;
            m_update_action_camera = update_Zoom;
        }
        else if (CommonInput.IsInput(0))
        {
            Vector2 now = CommonInput.GetCanvasPosition(0),
                delta = now - m_input_point_0;
            // The swing lags one frame behind, so the last movement before the finger lifts
            // doesn't count. After movements of 12, 8 and 1 the machine swings on with 8.
            DirInertia = m_dir;
            m_dir = delta;
            m_input_point_0 = now;
            if (FlagMove)
                Orbit(delta);
        }
        else
        {
            PlayFlick(DirInertia.Length());
            m_update_action_camera = update_Default;
        }
    }

    private float ZoomScale => m_camera_active.OrNull()?.GetComponent<ScreenOrientationAdaptee_CameraFoV>()?.Scale ?? 1;

    private static float FingerDistance => Vector2.Distance(CommonInput.GetCanvasPosition(0), CommonInput.GetCanvasPosition(1));

    /// <summary>
    /// Up to 15 there is no sound, and up to 150 the little one at full value. Above that the
    /// strong one grows with the length: 325 gives (325 - 150) / (500 - 150) = 0.5, and from 500 on
    /// it stays at 1.
    /// </summary>
    private void PlayFlick(float length)
    {
        if (length <= PlaySeModeDistanceLittle)
            return;
        bool is_strong = length > PlaySeModeDistanceLot;
        SoundUtility.PlayMenuSE(is_strong ? OutGame_SE.Home_Machine_Flick_lot : OutGame_SE.Home_Machine_Flick_little);
        SoundUtility.SetSoundControlMenuSe(
            "Machine_Flick",
            is_strong ? Math.Min(1, (length - PlaySeModeDistanceLot) / (PlaySeModeDistanceLotMax - PlaySeModeDistanceLot)) : 1
        );
    }

    private void update_Zoom(bool _)
    {
        // This goes back to update_Default, not to update_Move, so a finger that stays down drags
        // nothing until it is pressed anew.
        if (CommonInput.IsPull(1) || !CommonInput.IsInput(1))
        {
            m_update_action_camera = update_Default;
            return;
        }
        float distance = FingerDistance;
        // Fingers that part by 100 units give -100 * 0.1 * 0.1 = -1 degree, a narrower view that
        // brings the machine nearer. The distance is then stored, so each call adds only its own
        // change.
        Zoom((m_input_point_distance - distance) * PINCH * CameraZoomSpeed);
        m_input_point_distance = distance;
    }

    private void Zoom(float degrees) =>
        m_camera_active!.FieldOfView = Math.Clamp(
            m_camera_active.FieldOfView + degrees,
            CameraZoomMin * ZoomScale,
            CameraZoomMax * ZoomScale
        );

    /// <summary>Round the machine; neither from right above nor from below.</summary>
    private void Orbit(Vector2 drag)
    {
        if (!m_target_obj.IsAlive())
            return;
        Transform camera = m_camera_active!.Transform;
        // Kept so that a turn which ends too steep or too flat can be undone.
        Vector3 position = camera.Position;
        Quaternion rotation = camera.Rotation;
        // The axis lies in the picture plane at right angles to the drag. At the default speed, a
        // drag of 100 units turns the camera by 13 degrees.
        TurnRound(camera, camera.TransformDirection(new Vector3(-drag.Y, drag.X, 0)), drag.Length() * CameraMoveSpeed);
        camera.LookAt(m_target_obj.Transform.Position);
        float pitch = camera.Angles.X;
        // Brings the angle to a signed one, so 350 becomes -10 and is refused as too flat.
        while (pitch > 180)
            pitch -= 360;
        if (pitch is <= STEEPEST and >= FLATTEST)
            return;
        camera.SetPositionAndRotation(position, rotation);
        // Only the sideways share of the drag remains, about the vertical axis, which leaves the
        // pitch as it was.
        TurnRound(camera, Vector3.UnitY, drag.X * CameraMoveSpeed);
    }

    private void TurnRound(Transform camera, Vector3 axis, float degrees)
    {
        // A drag of zero gives no axis, and normalizing it would put NaN into the camera's
        // placement.
        if (axis.LengthSquared() == 0)
            return;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.Normalize(axis), degrees * MathF.PI / 180);
        Vector3 center = m_target_obj!.Transform.Position;
        // Place and rotation take the same turn, so the camera keeps its distance and its view of
        // the center.
        camera.SetPositionAndRotation(center + Vector3.Transform(camera.Position - center, turn), turn * camera.Rotation);
    }

    public void ResetCameraHome(Camera? _ = null) => Reset(CameraPosHome, CameraRotationHome, is_multi: false);

    public void ResetCameraPreview(Camera? _ = null) =>
        Reset(CameraPosPreview, CameraRotationHome with { X = m_preview_pitch }, is_multi: true);

    /// <summary>Rises with a machine that was turned over and stands on what is lowest.</summary>
    public void FollowPreview(float lift)
    {
        if (!m_camera_active.IsAlive())
            return;
        // The lift is added to the fixed preview place, not to the present one, so repeated calls
        // don't add up.
        m_camera_active.Transform.LocalPosition = CameraPosPreview + new Vector3(0, lift, 0);
        m_camera_active.Transform.LocalAngles = CameraRotationHome with { X = ZoomScale < 1 ? m_wide_preview_pitch : m_preview_pitch };
    }

    private void Reset(Vector3 position, Vector3 angles, bool is_multi)
    {
        m_target_obj = m_model_machine.OrNull()?.SettingBuilder.OrNull()?.GetChassisObject();
        if (!m_camera_active.IsAlive())
            m_camera_active = m_model_machine.OrNull()?.Camera;
        if (m_camera_active.IsAlive())
        {
            m_camera_active.FieldOfView = CameraZoomDefaultHome * ZoomScale;
            m_camera_active.Transform.LocalPosition = position;
            m_camera_active.Transform.LocalAngles = angles;
        }
        Rest(update_Default);
        CommonInput.IsInputMulti = is_multi;
    }

    private void Rest(Action<bool> state)
    {
        m_update_action_camera = state;
        FlagMove = false;
        FlagZoom = false;
        DirInertia = Vector2.Zero;
        m_dir = Vector2.Zero;
    }
}
