using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// One edit of a machine's second body, handed from screen to screen. While it lasts the model wears the choice on its real positions, so
/// every way out has to pass <see cref="ExitEditVisualBody"/>.
/// </summary>
public sealed partial class VisualBodyManager(MenuPitboxManager manager)
{
    private bool m_enter_flg;

    public MenuPitboxManager pitboxManager => manager;
    public MenuVisualBody.BackMode backMode { get; set; }
    public VisualBodySetting visualBodySetting { get; private set; } = new(null);
    public bool backFromAR { get; private set; }

    private MachineSettingBuilder? SettingBuilder => manager.MachineSettingBuilder;
    private MachineSetting? Shown => SettingBuilder?.GetSettingsResult();
    private bool nowBuilding => SettingBuilder is { IsBuilding: true };

    public void SetBackFromAR(bool is_back) => backFromAR = is_back;

    public void EnterEditVisualBody(Action? end)
    {
        if (m_enter_flg)
        {
            ReadBack();
            end?.Invoke();
            return;
        }
        m_enter_flg = true;
        // From the stored machine: the model may still wear a colour that was only tried.
        visualBodySetting = new(MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.machinePartsSettingList);
        manager.SetVisualBodySettingForEdit(visualBodySetting);
        UpdateMachineSlot(end);
    }

    public void ExitEditVisualBody(Action? end)
    {
        if (!m_enter_flg)
            return;
        m_enter_flg = false;
        manager.SetVisualBodySettingForEdit(null);
        Rebuild(visualBodySetting.CreateInitialMachineSetting, end);
    }

    public void UpdateMachineSlot(Action? end) => Rebuild(visualBodySetting.CreateMachineSettingAppliedVisualInfo, end);

    /// <summary>Takes over what another screen has changed on the model.</summary>
    public void ReadBack()
    {
        if (visualBodySetting.currentVisualSettingInfo.existsVisualSetting && Shown is { } shown)
            visualBodySetting.UpdateCurrentVisualSettingInfoFromMachineSetting(shown.machinePartsSettingList);
    }

    /// <summary>The server has the choice: changes count from here.</summary>
    public void MarkSaved() =>
        visualBodySetting.UpdateInitialMachineSetting(visualBodySetting.CreateMachinePartsSettingListContainingVisualInfo());

    private void Rebuild(Func<MachineSetting, MachineSetting> dress, Action? end)
    {
        if (SettingBuilder is { } builder && Shown is { } shown)
        {
            builder.IsSettingOnly = false;
            if (manager.MachineSlot.OrNull() is { } panel)
                panel.ChangeMachineSetting(dress(shown), on_finished: null, with_machine_shadow: true);
            else
                manager.ChangeMachineSetting(dress(shown), on_finished: null, with_machine_shadow: true);
        }
        CoroutineHelper.StartStaticCoroutine(WaitBuildEnd(end));
    }

    private IEnumerator WaitBuildEnd(Action? end)
    {
        do yield return null;
        while (nowBuilding);
        end.SafeInvoke();
    }

    /// <param name="end">Not called when the server refuses.</param>
    /// <param name="on_gone">It refused because a chosen part is the player's no more: the machine wears its stored look again.</param>
    public void SaveVisualBody(Action? end, Action? on_gone)
    {
        if (MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
            return;
        visualBodySetting.GetCurrentVisualSettingForSave(out List<MachinePartsSetting> parts, out List<int> purge);
        manager.RequestMachineUpdateSetting(machine.machineId, parts, purge, is_saved =>
        {
            if (!is_saved)
            {
                manager.WhenPartsHaveGone(_ =>
                {
                    visualBodySetting.UpdateInitialMachineSetting(visualBodySetting.initMachineSetting);
                    UpdateMachineSlot(on_gone);
                });
                return;
            }
            MarkSaved();
            PlatformToast.Show(TextTable.GetText("TEXT_ID_UI_LOOK_SAVED"));
            MenuPvpUtility.UserDataSynchronizedWait(UserDataHolder.MachineList, () =>
            {
                manager.QivInfoManager?.SetupQivInfo();
                end.SafeInvoke();
            });
        });
    }

    public IconParts.BanType GetBanType(MachineParts? parts) =>
        UserDataHolder.ItemListParts.GetItemDataByInstanceID(parts?.instanceId ?? 0) is { } owned
            ? MenuUtility.GetIconPartsBanType(owned, manager.GetRacePartsRegulationList(), regulation_effects: null, parts_use_counts: null)
            : IconParts.BanType.Invalid;
}
