/*
 * Holds the selected machine's model and settings builder for the garage screens, and sends
 * changed parts to the server. A slot change writes the shared selected index, creates the slot's
 * setting and passes it to the model; a change of parts alone enters one step later, at
 * ChangeMachineSetting. Where nothing has to be built, on_finished is called at once with null, so
 * callers can rely on the callback but not on an object.
 */
using Tavrin.Client.GameData;
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>The garage's work on one machine: which one stands on the table, and what it is made of.</summary>
public sealed partial class MenuPitboxManager
{
    /// <summary>Where a practice run leads back to.</summary>
    public sealed class TestRaceInfo
    {
        public object? PrevManager { get; set; }
        public int PrevSceneId { get; set; } = -1;
    }

    public SceneObject? SceneObject { get; set; }
    public ModelMachine? ModelMachine { get; set; }
    public MenuPitboxMachineSlot? MachineSlot { get; set; }
    public MenuUtility.QivInfoManager? QivInfoManager { get; set; } = new();
    /// <summary>
    /// Belongs to the model, so it is null until ModelMachine is set, and must be checked by
    /// whoever uses it.
    /// </summary>
    public MachineSettingBuilder? MachineSettingBuilder => ModelMachine.OrNull()?.SettingBuilder.OrNull();
    /// <summary>Shows the body that only looks, in place of the one that counts.</summary>
    public bool IsVisualBody { get; private set; }

    public static MenuPitboxManager Instantiate() => new();

    public void EnterVisualBody(bool flg, Action<GameObject?>? on_finished)
    {
        bool is_changed = IsVisualBody != flg;
        // Set before the rebuild, so that it already holds while the model is being made.
        IsVisualBody = flg;
        // Forced, because the slot stays the same. The rebuild starts from the slot's own setting,
        // not from the builder's result.
        if (is_changed && MachineSettingBuilder is not null) ChangeMachineSlot(MenuUtility.SelectMachineSlotIndex, true, on_finished, true);
        else on_finished?.Invoke(null);
    }

    public void ChangeMachineSlot(int slot, bool force, Action<GameObject?>? on_finished, bool with_machine_shadow)
    {
        if (slot == MenuUtility.SelectMachineSlotIndex && !force)
        {
            on_finished?.Invoke(null);
            return;
        }
        // Written before the build starts; views updated in the callback, or straight after this
        // call, read the new slot.
        MenuUtility.SelectMachineSlotIndex = slot;
        ChangeMachineSetting(MenuUtility.CreateMachineSetting(slot), on_finished, with_machine_shadow, false);
    }

    public void ChangeMachineSetting(MachineSetting? setting, Action<GameObject?>? on_finished, bool with_machine_shadow, bool flag_setting_only)
    {
        if (ModelMachine == null) on_finished?.Invoke(null);
        else ModelMachine!.ChangeMachineSetting(setting, flag_setting_only, on_finished, with_machine_shadow);
    }

    /// <summary>Keeps a slot's parts; the second answer is true when nothing had to be kept.</summary>
    public void RequestMachineUpdateSetting(int slot_index, List<MachinePartsSetting> parts_list, bool flag_synchronize_machine, Action<(bool is_saved, bool is_same)>? on_finished)
    {
        // Without a machine in the slot or a scene to send through, nothing is sent, and the
        // answer is neither saved nor same.
        if (MenuUtility.GetMachine(slot_index) is not { } machine || SceneObject.OrNull() is not { } scene)
        {
            on_finished?.Invoke((false, false));
            return;
        }
        // Unchanged parts cost no request. The caller gets (false, true), so is_saved false alone
        // doesn't mean failure.
        if (!MenuUtility.CheckChangeQiv(parts_list, machine.machinePartsSettingList))
        {
            on_finished?.Invoke((false, true));
            return;
        }
        scene.Send<ApiTavrinResponseMachineUpdateMachineSetting>("machine/updateMachineSetting", new ApiTavrinRequestMachineUpdateMachineSetting { machineId = machine.machineId, machinePartsSettingList = parts_list }, answer =>
        {
            // No answer means the parts weren't kept.
            if (answer is null) on_finished.SafeInvoke((false, false));
            else if (!flag_synchronize_machine) on_finished.SafeInvoke((true, false));
            else MenuUtility.WaitSynchronizeMachine(scene, true, () => on_finished.SafeInvoke((true, false)));
        });
    }
}
