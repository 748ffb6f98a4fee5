/*
 * Runs the AR view as a small state machine over a borrowed machine. OnInitializeEnd keeps the
 * Opening and starts wait, which loads the machine's scene if needed, calls TakeMachine and enters
 * DetectPlane. There dragging turns the player's view, and OnViewMachinePressed asks the room
 * controller for a pose, has the machine rebuilt and enters ViewMachine; setupMachineModel then
 * places the model and has the controller watch it. In ViewMachine dragging turns the machine
 * instead. OnBackPressed goes one state back, or leaves the scene from DetectPlane.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The machine on a table: the player looks for a surface, puts the machine down in the middle of the picture, at its own size or as large
/// as a car, turns it and takes a picture.
/// </summary>
[SceneBehaviour]
public sealed partial class ARScene : Component
{
    public enum StateType
    {
        Invalid = -1,
        DetectPlane,
        ViewMachine,
    }

    /// <summary>The screen that the player comes from.</summary>
    public enum OpenType
    {
        TuneUpTop,
        DressUpTop,
        LaboTop,
        LaboResult,
        VisualBody,
        Num,
        Invalid,
    }

    /// <param name="Param">What the screen that the player comes from is opened with again.</param>
    public sealed record Opening(MachineSetting? MachineSetting, OpenType OpenType, object? Param);

    public delegate void OnPlaneDetectedDelegate(Vector3 position, Quaternion rotation);

    private const float LARGE = 32,
        HALF_TURN = 180,
        SHADOW_ROOM = 0.0005f;

    [SceneData]
    private GameObject m_obj_base = null!;

    [SceneData]
    private GameObject m_obj_touch = null!;

    [SceneData]
    private TextTableText m_text_info = null!;

    [SceneData]
    private GameObject m_object_scale_button = null!;

    [SceneData]
    private GameObject m_object_scale_button_x1 = null!;

    [SceneData]
    private GameObject m_object_scale_button_x32 = null!;

    [SceneData]
    private GameObject m_object_machine_button = null!;

    [SceneData]
    private GameObject m_object_capture_button = null!;

    [SceneData]
    private ARRoomController m_controller = null!;

    private SceneObject m_scene_object = null!;
    private ModelMachine? m_model_machine;
    private MachineSetting? m_machine_setting;
    /// <summary>
    /// Stays Invalid when the scene is opened without an Opening; changeScene then falls back to
    /// the pit box.
    /// </summary>
    private OpenType m_open_type = OpenType.Invalid;
    private object? m_param_object;
    private StateType m_state_type = StateType.Invalid;
    private Vector3 m_model_position;
    private Quaternion m_model_rotation = Quaternion.Identity;
    private bool m_is_plane_detected,
        m_flag_machine_x32,
        m_is_dragging;
    private Vector2 m_drag_point;

    /// <summary>
    /// Looked up anew at each read and null once the machine or its builder is destroyed, so users
    /// have to check it each time.
    /// </summary>
    private MachineSettingBuilder? Model => m_model_machine.OrNull()?.SettingBuilder.OrNull();
    private PreviewCamera? Swing => m_model_machine.OrNull()?.GetComponent<PreviewCamera>();

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        if (arg.FirstOrDefault() is Opening opening)
        {
            m_machine_setting = opening.MachineSetting;
            m_open_type = opening.OpenType;
            m_param_object = opening.Param;
        }
        // The controller tells this once, so the flag stays set from then on. The pose is only a
        // first one: OnViewMachinePressed replaces it with the current aim.
        m_controller.OnPlaneDetected = (position, rotation) =>
            (m_model_position, m_model_rotation, m_is_plane_detected) = (position, rotation, true);
        m_obj_base.SetActive(false);
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        var needs = new Needs(m_scene_object);
        needs.Scene(ModelMachine.GetFacade() is null ? ModelMachine.AddScene() : null);
        yield return needs.Wait();
        if (needs.HasFailed)
            yield break;
        m_model_machine = ModelMachine.GetFacade();
        // Has to precede ChangeState: once the state isn't Invalid, OnFinished writes a pose back,
        // and that must be the one noted here.
        TakeMachine();
        m_obj_base.SetActive(true);
        ChangeState(StateType.DetectPlane);
    }

    private void ChangeState(StateType state)
    {
        m_state_type = state;
        bool is_placed = state == StateType.ViewMachine;
        m_text_info.text = is_placed ? "TEXT_ID_INFO_VIEW_MACHINE" : "TEXT_ID_INFO_DETECT_PLANE";
        m_object_machine_button.SetActive(!is_placed);
        m_object_scale_button.SetActive(!is_placed);
        m_controller.IsAiming = !is_placed;
        m_object_capture_button.SetActive(is_placed);
        Model?.GameObject.SetActive(is_placed);
        // Only the way back is handled here. Watching starts in setupMachineModel, because the
        // controller steps up to the model's position and that must be set first.
        if (!is_placed)
            m_controller.Watch(null);
    }

    public void OnViewMachinePressed()
    {
        if (m_state_type != StateType.DetectPlane || m_model_machine == null)
            return;
        // The flag is tested first, so no pose is asked for before a surface was found. The second
        // call overwrites the pose, so the machine stands where the player looks now; when nothing
        // is hit, the old pose is kept and the message shown.
        if (!m_is_plane_detected || !m_controller.GetClickedPositionAndRotation(ref m_model_position, ref m_model_rotation))
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_NO_PLANE", flag_message_center: true);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Model?.GameObject.SetActive(true);
        m_model_machine!.ChangeMachineSetting(m_machine_setting, flag_setting_only: false, setupMachineModel, with_machine_shadow: true);
        Swing?.ResetCameraPreview();
        ChangeState(StateType.ViewMachine);
    }

    private void setupMachineModel(GameObject? _)
    {
        // This is handed to ChangeMachineSetting as a callback, so the scene or the model may be
        // gone when it runs.
        if (IsDestroyed || Model is not { } model)
            return;
        model.SetVisibleBatteryForPreview(true);
        float scale = m_flag_machine_x32 ? LARGE : 1;
        // The gap for the shadow grows with the model: 0.0005 at its own size, 0.016 at 32 times.
        // The controller's rotation faces away from the player, and half a turn about the same
        // upright axis brings it round to him: 30 degrees become 210.
        model.Transform.SetPositionAndRotation(
            m_model_position + Vector3.UnitY * SHADOW_ROOM * scale, // it would sink into the floor
            Rotations.FromAngles(0, HALF_TURN, 0) * m_model_rotation
        );
        model.Transform.LocalScale = new Vector3(scale);
        m_controller.Watch(model.Transform);
    }

    /// <summary>Counts when the machine is put down next.</summary>
    public void OnMachineScalePressed()
    {
        m_flag_machine_x32 = !m_flag_machine_x32;
        // The reach must follow the scale, because the controller sizes its ring and picks
        // surfaces by it. From 0.08 it goes to 2.56, which needs a surface at least 5.12 wide both
        // ways, and back to 0.08; 32 is a power of two, so repeated presses add no rounding error.
        m_controller.Room *= m_flag_machine_x32 ? LARGE : 1 / LARGE;
        m_object_scale_button_x1.SetActive(!m_flag_machine_x32);
        m_object_scale_button_x32.SetActive(m_flag_machine_x32);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnCapturePressed() => StartRoutine(ScreenCaptureUtil.CaptureScreenWithMark(m_obj_base, is_play_camera_se: true));

    protected override void OnUpdate()
    {
        // Only the first hit counts, so a button lying over the touch area keeps the touch from
        // turning anything.
        bool is_on_view = UIRaycastWrapper.GetCurrentTouchRaycast(true).FirstOrDefault().OrNull()?.GameObject == m_obj_touch;
        if (m_state_type == StateType.ViewMachine)
            Turn(is_on_view);
        else
            LookAround(is_on_view);
    }

    /// <summary>A flick lets the machine go on turning for a while, as everywhere.</summary>
    private void Turn(bool is_on_view)
    {
        if (Swing is not { } swing)
            return;
        swing.UpdateAction(is_on_view);
        if (!PreviewCamera.CheckStopCamera(swing.DirInertia.X, swing.DirInertia.Y))
            m_model_machine!.RotateYSettingBuilder(0, -swing.DirInertia.X * swing.CameraMoveSpeed, 0);
    }

    private void LookAround(bool is_on_view)
    {
        if (CommonInput.IsPush(0))
        {
            // Whether a drag counts is settled where it starts. It then goes on when the finger
            // slides off the view, and ends on release.
            m_is_dragging = is_on_view;
            m_drag_point = CommonInput.GetPosition(0);
        }
        m_is_dragging &= CommonInput.IsInput(0);
        if (!m_is_dragging)
            return;
        // Passes on the way since the last frame, not since the start, because the controller adds
        // each drag to its angles. In a window 700 pixels high, 10 pixels turn the view by one
        // degree.
        m_controller.LookAround(CommonInput.GetPosition(0) - m_drag_point);
        m_drag_point = CommonInput.GetPosition(0);
    }

    /// <summary>Back to looking for a place, and from there out.</summary>
    public void OnBackPressed()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (m_state_type == StateType.ViewMachine)
        {
            m_model_machine.OrNull()?.Abort();
            ChangeState(StateType.DetectPlane);
        }
        else
            Leave();
    }
}
