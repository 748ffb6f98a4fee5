/*
 * Handles input over the preview, the overlay keys, and the two ways out: closing and going to AR.
 * OnUpdate turns the machine each frame, then shows or hides the keys by the time since the last
 * input. Both exits pass through AfterTurningBack, which resets the screen orientation and waits
 * before it runs the rest, while IsTurningBack rejects a second exit. The default AR path checks
 * that the machine is complete and matches the stored one, then leaves the body choice in static
 * fields for the next preview to read.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The keys over the machine, and the way to the table.
public sealed partial class MenuPitboxPreview
{
    private const int IDLE_SECONDS = 5;

    [SceneData]
    private GameObject m_close_button_obj = null!;

    [SceneData]
    private GameObject m_reset_button_obj = null!;

    [SceneData]
    private GameObject m_ar_button_obj = null!;

    [SceneData]
    private GameObject m_capture_button_obj = null!;

    [SceneData]
    private GameObject m_switch_vertical_button_obj = null!;

    [SceneData]
    private GameObject m_switch_horizontal_button_obj = null!;

    private long m_last_input_unixtime;
    private Routine? m_wait_reset_screen_coroutine;

    /// <summary>
    /// IsOver is checked besides null because a routine that finished inside StartRoutine would
    /// clear the field before the assignment there fills it again.
    /// </summary>
    private bool IsTurningBack => m_wait_reset_screen_coroutine is { IsOver: false };

    protected override void OnUpdate()
    {
        // No touched object, or the picture itself, counts as being on the machine; a touch that
        // lands on a key passes false.
        Turn(
            UIRaycastWrapper.GetCurrentTouchRaycast(true).FirstOrDefault().OrNull()?.GameObject is not { } touched || touched == m_image_obj
        );
        bool is_pressed = CommonInput.IsPush(0) || App.Current.Input.IsBackReleased;
        // Has to come before ShowKeys(true), which makes the close button active and would let the
        // same press count as a press with visible keys.
        if (is_pressed && !m_close_button_obj.ActiveSelf)
            ButtonExEscManager.NotifyExecuteESC(); // the first press only brings the keys
        if (is_pressed || App.Current.Input.IsMouseMoved)
        {
            m_last_input_unixtime = TimeUtility.GetNowUnixTime();
            ShowKeys(true);
        }
        else if (TimeUtility.GetNowUnixTime() - m_last_input_unixtime >= IDLE_SECONDS)
            ShowKeys(false);
    }

    private void ShowKeys(bool is_shown)
    {
        foreach (GameObject key in (GameObject[])[m_close_button_obj, m_reset_button_obj, m_ar_button_obj, m_capture_button_obj])
            key.SetActive(is_shown);
        // At most one switch key shows, the one for the orientation not in use. Without a living
        // adapter, or in multi-window mode, neither does.
        bool can_turn = is_shown && m_screen_adapter.IsAlive() && !ScreenHelper.IsMultiWindowMode();
        m_switch_horizontal_button_obj.SetActive(can_turn && m_screen_adapter!.IsVertical);
        m_switch_vertical_button_obj.SetActive(can_turn && m_screen_adapter!.IsHorizontal);
    }

    /// <summary>Other screens get the window as it was, which on a desktop may be a wide one.</summary>
    private void AfterTurningBack(Action then)
    {
        if (m_screen_adapter == null)
        {
            then();
            return;
        }
        m_wait_reset_screen_coroutine = StartRoutine(Wait());

        IEnumerator Wait()
        {
            // The reset has to be requested before the loop, which only watches whether an
            // orientation change is still running.
            m_screen_adapter!.ResetOrientation();
            while (ScreenOrientationController.IsChangingOrientation)
                yield return null;
            // Cleared before the callback, so then already runs with IsTurningBack false.
            m_wait_reset_screen_coroutine = null;
            then();
        }
    }

    public void OnClickedButtonClose()
    {
        if (IsTurningBack)
            return;
        AfterTurningBack(() => m_scene_object.CloseSelfScene());
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonOrientation()
    {
        if (!m_screen_adapter.IsAlive() || ScreenHelper.IsMultiWindowMode())
            return;
        // Read before the switch, so the conditions are the reverse of those in ShowKeys: while
        // still vertical, the vertical key is turned on and the horizontal one off, which fits the
        // screen after the switch.
        m_switch_horizontal_button_obj.SetActive(m_screen_adapter.IsHorizontal);
        m_switch_vertical_button_obj.SetActive(m_screen_adapter.IsVertical);
        m_screen_adapter.SwitchScreenOrientation();
    }

    public void OnCapturePressed() => StartRoutine(ScreenCaptureUtil.CaptureScreenWithMark(m_obj_base, is_play_camera_se: false));

    public void OnClickedButtonAR()
    {
        // The setting is taken from the model at the moment of the press and kept by the lambda,
        // so the wait for the orientation does not change what goes to AR.
        if (IsTurningBack || ModelMachine.OrNull()?.SettingBuilder.OrNull()?.GetSettingsResult() is not { } setting)
            return;
        AfterTurningBack(() =>
        {
            if (m_on_ar_button is not null)
                m_on_ar_button(this, setting);
            else
                OnClickedButtonArDefault(this, setting, ARScene.OpenType.Invalid, param: null);
        });
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>Puts a whole machine on the table. What isn't kept yet would be lost on the way.</summary>
    /// <param name="param">What the screen behind <paramref name="open_type"/> needs to come back.</param>
    public static void OnClickedButtonArDefault(
        MenuPitboxPreview? preview,
        MachineSetting? setting,
        ARScene.OpenType open_type,
        object? param
    )
    {
        // A null setting goes in as a null list, and the same list then words the message about
        // what is incomplete.
        if (!RaceUtility.HasRequirePartsSetting(setting?.machinePartsSettingList))
        {
            MenuUtility.InstantiateMessageBoxOk(
                MenuUtility.GetTextIncomplete(setting?.machinePartsSettingList, "TEXT_ID_ERROR_SETTING_AR"),
                flag_error_se: true
            );
            return;
        }
        // The machine of the selected slot is what the shown one is compared with; if none can be
        // made, the method ends without a message.
        if (MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex) is not { } stored)
            return;
        // An opening from LaboResult skips the comparison, so there a setting that differs from
        // the stored one is let through.
        if (open_type != ARScene.OpenType.LaboResult && !IsUsableAR(preview, setting, stored))
        {
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_CHANGED_SETTING_AR", flag_error_se: true);
            return;
        }
        // Makes OnCloseAnimationEndEvent return early, so the machine is not rebuilt with its
        // plain setting on the way to AR.
        if (preview.IsAlive())
            preview.m_move_to_ar_scene_flag = true;
        (m_ar_to_preview_flg, m_ar_to_preview_use_visual_body_flg) = (true, preview.OrNull()?.m_visual_body_button.nowVisualBody ?? false);
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.AR, new ARScene.Opening(setting, open_type, param));
    }

    /// <summary>
    /// True only when both settings exist and CheckChangeQiv finds no change between the shown
    /// parts and the stored ones.
    /// </summary>
    public static bool IsUsableAR(MenuPitboxPreview? preview, MachineSetting? setting, MachineSetting? machine_setting_old)
    {
        if (setting is null || machine_setting_old is null)
            return false;
        // Without a preview, or with one that has no machine, the given setting is compared.
        // Otherwise the preview's own parts are, with the visual info included if it was opened
        // with a visual body setting.
        List<MachinePartsSetting> shown = preview.OrNull()?.m_machine_setting is not { } own
            ? setting.machinePartsSettingList
            : preview!.m_visual_body_setting?.CreateMachinePartsSettingListContainingVisualInfo() ?? own.machinePartsSettingList;
        return !MenuUtility.CheckChangeQiv(shown, machine_setting_old.machinePartsSettingList);
    }
}
