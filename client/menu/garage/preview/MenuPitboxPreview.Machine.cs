/*
 * Builds the machine in the picture, swaps its body and keeps its rotation and height.
 * changeSettingVisualParts chooses the body and calls Build, which hands a setting to
 * ModelMachine; the result comes back in onFinishBuild. That callback sets FlagSetup, which the
 * opening coroutine waits for, and m_flag_enable_change_machine, without which Turn does nothing.
 * Each change of rotation goes through SetRotation, which also puts the machine back on the floor.
 */
using System.Numerics;
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The machine in the picture: what it wears, and how it turns.
public sealed partial class MenuPitboxPreview
{
    private const float DEFAULT_YAW = 45,
        STEEPEST = 89;

    [SceneData]
    private GameObject m_image_obj = null!;

    [SceneData]
    private MenuPitboxPreviewVisualBodyOnOffButton m_visual_body_button = null!;

    // To the table and back the second body stays on or off.
    private static bool m_ar_to_preview_flg,
        m_ar_to_preview_use_visual_body_flg;

    /// <summary>
    /// Instance id of the body whose window is being chosen; -1 means none and makes
    /// SetUseLightening return at once.
    /// </summary>
    private long m_lightening_body_instance_id = -1;
    /// <summary>
    /// False from the start of a build until onFinishBuild, so the machine cannot be turned while
    /// it is being replaced.
    /// </summary>
    private bool m_flag_enable_change_machine;
    /// <summary>
    /// X is the yaw and Y the pitch, in degrees.
    /// </summary>
    private Vector2 m_model_rotation;
    /// <summary>
    /// The preview camera's own pitch as a signed angle, set in TakeMachine; it shifts the range
    /// that Turn allows.
    /// </summary>
    private float m_adjust_limit;

    /// <summary>
    /// While m_visual_body_setting is null each read makes a new object, so a change made to the
    /// result would not be kept.
    /// </summary>
    private VisualBodySetting WornBody => m_visual_body_setting ?? new VisualBodySetting(m_machine_setting!.machinePartsSettingList);

    private void changeSettingVisualParts()
    {
        if (ModelMachine == null || m_machine_setting is null)
        {
            // With nothing to build, the end of the build is still reported, with null. Otherwise
            // FlagSetup would stay false and the opening coroutine would wait on.
            ModelMachine.OrNull()?.ClearMachine();
            onFinishBuild(null);
            return;
        }
        if (m_camera.IsAlive() && ModelMachine.SettingBuilder.OrNull() is { IsLighteningEffectMode: true })
            DepthEffectComponent.Setup(m_camera, is_fill_mode: true, effect_index: 0);
        m_lightening_body_instance_id = m_is_lightening
            ? m_machine_setting.machinePartsSettingList.Find(static one => one.positionId == PositionId.BODY)?.parts?.instanceId ?? -1
            : -1;
        SetUseLightening(false);
        // Subscribed on each call, so this method should run once per preview: with two
        // subscriptions one press would toggle the body twice and end where it began.
        m_visual_body_button.onSwitchButton += OnVisualBodyButtonOnSwitch;
        // Back from AR, the remembered choice wins over the setting that was passed in: with
        // m_ar_to_preview_flg true and the remembered value false, the second body stays off. If
        // no second body exists, the result is off in either case.
        bool has_second = WornBody.currentVisualSettingInfo.existsVisualSetting,
            is_on = has_second && (m_ar_to_preview_flg ? m_ar_to_preview_use_visual_body_flg : m_visual_body_setting is not null); // as it stands on the table
        m_visual_body_button.SetVisible(has_second);
        m_visual_body_button.SetOnOff(is_on);
        Build(is_on);
        // The remembered choice serves one opening; left set, it would also decide the body of
        // later previews that do not come from AR.
        m_ar_to_preview_flg = false;
        m_ar_to_preview_use_visual_body_flg = false;
    }

    private void Build(bool wears_second)
    {
        m_flag_enable_change_machine = false;
        MachineSetting shown = wears_second
            ? WornBody.CreateMachineSettingAppliedVisualInfo(m_machine_setting!)
            : m_visual_body_setting?.CreateMachineSettingContainingVisualInfo(m_machine_setting!) ?? m_machine_setting!;
        ModelMachine!.ChangeMachineSetting(shown, flag_setting_only: false, onFinishBuild, with_machine_shadow: false);
    }

    private void onFinishBuild(GameObject? built)
    {
        // The build may finish after the preview has been destroyed, when its objects can no
        // longer be touched.
        if (IsDestroyed)
            return;
        if (built != null && ModelMachine.OrNull()?.SettingBuilder.OrNull() is { } builder)
        {
            // Drops the height left from the former body; SetRotation below works out the new one.
            builder.Transform.LocalPosition = Vector3.Zero;
            builder.SetVisibleBatteryForPreview(true);
            builder.SetVisibleShadowForPreview(is_visible: false, with_adjust_position: false);
            SetUseLightening(true);
        }
        m_image_obj.SetActive(true);
        // Also set when nothing was built, so those who wait for FlagSetup can go on.
        FlagSetup = m_flag_enable_change_machine = true;
        // Gives a newly built machine the rotation of the one before, so switching bodies does not
        // turn it. On the first build the values are still zero and the opening coroutine sets the
        // default afterwards.
        if (built != null)
            SetRotation(m_model_rotation.X, m_model_rotation.Y);
    }

    /// <summary>The window that the player is about to cut shows only on the body that it belongs to.</summary>
    private void SetUseLightening(bool is_on)
    {
        if (
            !m_is_lightening
            || m_lightening_select_index < 0
            || m_lightening_body_instance_id < 0
            || ModelMachine.OrNull()?.SettingBuilder.OrNull() is not { } builder
        )
            return;
        // Turning off works whatever body is on the model. Turning on needs the built body's
        // instance id to match the tracked one, so another body is left unchanged.
        if (!is_on || builder.GetPartsSetting(PositionId.BODY)?.parts?.instanceId == m_lightening_body_instance_id)
            builder.SetToLighteningBody(m_lightening_select_index, is_on);
    }

    private void OnVisualBodyButtonOnSwitch()
    {
        bool was_on = m_visual_body_button.nowVisualBody;
        m_visual_body_button.SetOnOff(!was_on);
        // Turned off while the old body is still there; onFinishBuild turns it on again if the new
        // body is the tracked one.
        SetUseLightening(false);
        if (!ModelMachine.IsAlive() || m_machine_setting is null)
            return;
        m_flag_enable_change_machine = false;
        // The choice goes by the state before the toggle: was_on true means that the second body
        // now comes off.
        ModelMachine.ChangeMachineSetting(
            was_on
                ? WornBody.CreateMachineSettingContainingVisualInfo(m_machine_setting)
                : WornBody.CreateMachineSettingAppliedVisualInfo(m_machine_setting),
            flag_setting_only: false,
            onFinishBuild,
            with_machine_shadow: false
        );
    }

    private void SetRotation(float yaw, float pitch)
    {
        m_model_rotation = new Vector2(yaw, pitch);
        ModelMachine.OrNull()?.SetRotateionXY(yaw, pitch);
        StandOnFloor();
    }

    /// <summary>Turned over, a machine would sink into the floor: it stands on what is lowest, and the picture rises with it.</summary>
    private void StandOnFloor()
    {
        if (ModelMachine.OrNull()?.SettingBuilder.OrNull() is not { } builder || builder.GetChassisObject() is not { } chassis)
            return;
        Bounds bounds = HierarchicalAABB.CalculateBoundVolume(chassis, is_world: true, HierarchicalAABB.DefaultExcludeTag);
        // The lift is the distance from the pivot down to the lowest point, so it does not add up
        // from frame to frame: pivot 0 and lowest -0.3 give 0.3, and then pivot 0.3 and lowest 0
        // give 0.3 again. A lowest point above the pivot gives 0.
        float lift = Math.Max(builder.Transform.Position.Y - bounds.Min.Y, 0);
        builder.Transform.LocalPosition = new Vector3(0, lift, 0);
        if (m_camera.IsAlive())
            m_machine_preview_camera.OrNull()?.FollowPreview(lift);
    }

    private void Turn(bool is_on_machine)
    {
        if (!m_flag_enable_change_machine || !m_machine_preview_camera.IsAlive())
            return;
        m_machine_preview_camera.UpdateAction(is_on_machine);
        Vector2 swing = m_machine_preview_camera.DirInertia * m_machine_preview_camera.CameraMoveSpeed;
        // Yaw runs freely, pitch is held within limits moved by the camera's own tilt: with a tilt
        // of 10 degrees the range is -99 to 79.
        SetRotation(
            m_model_rotation.X - swing.X,
            Math.Clamp(m_model_rotation.Y - swing.Y, -STEEPEST - m_adjust_limit, STEEPEST - m_adjust_limit)
        );
    }

    public void OnClickedButtonReset()
    {
        if (m_machine_preview_camera.IsAlive())
        {
            m_machine_preview_camera.ResetCameraPreview();
            m_machine_preview_camera.FlagZoom = true;
        }
        SetRotation(DEFAULT_YAW, 0);
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Tap_Cancel);
    }
}
