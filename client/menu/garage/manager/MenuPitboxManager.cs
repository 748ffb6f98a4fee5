using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The garage's work on one machine. It goes along from screen to screen: which machine stands on the table, how it looks while it is
/// changed, where the way back leads, and every call to the server about machines and parts.
/// </summary>
public sealed partial class MenuPitboxManager
{
    /// <summary>Where a practice run leads back to.</summary>
    public sealed class TestRaceInfo
    {
        public object? PrevManager { get; set; }
        public int PrevSceneId { get; set; } = -1;

        /// <summary>Where the machine's places stood.</summary>
        public float ScrollPos { get; set; } = 1;
    }

    /// <summary>How the machine was built last; going in and out of the visual body builds it again.</summary>
    private sealed class LastChangeMachineSettingParamForVisualBody
    {
        public bool withMachineShadow,
            flagSettingOnly;
        public VisualBodySetting? visualBodySetting;
    }

    private Fader? m_fader;
    private bool m_enter_visual_body_flg;
    private int m_part_tab;
    private VisualBodySetting? m_visual_body_setting_for_edit;
    private LastChangeMachineSettingParamForVisualBody? m_last_change_machine_setting_param;

    /// <summary>The screen in front; calls go through it.</summary>
    public SceneObject? SceneObject { get; set; }
    public ModelMachine? ModelMachine { get; set; }
    public MenuPitboxMachineSlot? MachineSlot { get; set; }
    public MenuUtility.QivInfoManager? QivInfoManager { get; set; } = new();

    /// <summary>How the garage's lists are sorted and narrowed. A lesson points at parts that a filter could hide.</summary>
    public SortInfoManager SortInfoManager { get; set; } =
        MenuTutorialManager.CheckBeginner() || MenuTutorialManager.GetActiveTutorialId() > 0 ? new() : SortInfoManager.OfGarage;

    /// <summary>Lists come back where they were.</summary>
    public float ScrollPos { get; set; } = 1;

    /// <summary>The combination that the list of parts was opened from, wherever the player goes from there; 0 = none.</summary>
    public int StyleCondition { get; set; }

    /// <summary>What the player reads on the machine's places; none until he has chosen.</summary>
    public MenuUtility.ItemIconType? PositionIconType { get; set; }

    /// <summary>The feature that opened the garage, and its screen; 0 when it was none.</summary>
    public object? PrevManager { get; set; }
    public int PrevSceneId { get; set; }
    public MachineSettingBuilder? MachineSettingBuilder => ModelMachine.OrNull()?.SettingBuilder.OrNull();

    public static MenuPitboxManager Instantiate() => new();

    /// <summary>The player goes from a part to the workshop, or to where something can be had, and comes back to the tab that was open.</summary>
    public void KeepPartTab(MenuStatusMain? status) => m_part_tab = status?.SelectTabIndex ?? 0;

    public void OpenKeptPartTab(MenuStatusMain? status)
    {
        if (m_part_tab > 0)
            status.OrNull()?.OpenTab(m_part_tab);
        m_part_tab = 0;
    }

    // The machine's model

    public void ChangeMachineSetting(
        MachineSetting? machine_setting,
        Action<GameObject?>? on_finished,
        bool with_machine_shadow,
        bool flag_setting_only = false
    )
    {
        if (!ModelMachine.IsAlive())
        {
            on_finished?.Invoke(null);
            return;
        }
        if (machine_setting is null)
        {
            ModelMachine.ClearMachine();
            on_finished?.Invoke(null);
            return;
        }
        m_last_change_machine_setting_param = new() { withMachineShadow = with_machine_shadow, flagSettingOnly = flag_setting_only };
        if (m_enter_visual_body_flg)
        {
            VisualBodySetting visual = m_last_change_machine_setting_param.visualBodySetting = new(machine_setting.machinePartsSettingList);
            machine_setting = visual.CreateMachineSettingAppliedVisualInfo(machine_setting);
        }
        ModelMachine!.ChangeMachineSetting(machine_setting, flag_setting_only, on_finished, with_machine_shadow);
    }

    public void ChangeMachineSlot(int slot_index, bool flag_force, Action<GameObject?>? on_finished, bool with_machine_shadow)
    {
        if (!flag_force && slot_index == MenuUtility.SelectMachineSlotIndex)
        {
            on_finished?.Invoke(MachineSettingBuilder?.GameObject);
            return;
        }
        MenuUtility.SelectMachineSlotIndex = slot_index;
        ChangeMachineSlot(on_finished, with_machine_shadow);
    }

    public void ChangeMachineSlot(Action<GameObject?>? on_finished, bool with_machine_shadow) =>
        ChangeMachineSetting(MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex), on_finished, with_machine_shadow);

    // The body that only looks

    public bool IsEnterVisualBody() => m_enter_visual_body_flg;

    public void SetEnterVisualBody(bool flg) => m_enter_visual_body_flg = flg;

    public bool IsEnterVisualBodyEdit() => m_visual_body_setting_for_edit is not null;

    public VisualBodySetting? GetVisualBodySetting() =>
        m_enter_visual_body_flg ? m_last_change_machine_setting_param?.visualBodySetting : null;

    public VisualBodySetting? GetVisualBodySettingForEdit() => m_visual_body_setting_for_edit;

    public void SetVisualBodySettingForEdit(VisualBodySetting? visual_body_setting) => m_visual_body_setting_for_edit = visual_body_setting;

    public void SetLastChangeMachineSettingParamWithMachineShadow(bool flg)
    {
        if (m_last_change_machine_setting_param is { } last)
            last.withMachineShadow = flg;
    }

    /// <summary>What was changed and not saved doesn't go along.</summary>
    public void EnterVisualBody(bool flg, Action<GameObject?>? on_finished)
    {
        bool is_changed = flg != m_enter_visual_body_flg;
        m_enter_visual_body_flg = flg;
        if (is_changed && m_last_change_machine_setting_param is { } last)
            ChangeMachineSlot(on_finished, last.withMachineShadow);
        else
            on_finished?.Invoke(null);
    }

    public IEnumerator WaitExitVisualBody()
    {
        while (m_enter_visual_body_flg)
            yield return null;
    }

    // Covering the screen

    public bool OpenFader(Action? on_opened)
    {
        if (m_fader != null)
            return false;
        m_fader = Fader.Instantiate(new Fader.Arg(Color.Black));
        m_fader.OrNull()?.OpenFader(on_opened);
        return m_fader.IsAlive();
    }

    public bool CloseFader(Action? on_closed)
    {
        if (!m_fader.IsAlive())
            return false;
        m_fader.CloseFader(on_closed);
        return true;
    }
}
