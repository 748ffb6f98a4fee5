using System.Diagnostics.CodeAnalysis;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Changes that aren't kept yet, when the player wants to go elsewhere.
public sealed partial class MenuPitboxManager
{
    /// <summary>Who is called away now would lose changes, or the race that he makes his machine ready for.</summary>
    internal bool IsInTheMiddle =>
        (SceneID)PrevSceneId is SceneID.RaceSelectMachine or SceneID.PvpRaceSelectMachine or SceneID.PvpRentalBody
        || IsUnsaved(MachineSettingBuilder?.GetSettingsResult());

    private bool IsUnsaved([NotNullWhen(true)] MachineSetting? build) =>
        build is not null
        && !m_enter_visual_body_flg
        && MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex) is { } stored
        && MenuUtility.CheckChangeQiv(build.machinePartsSettingList, stored.machinePartsSettingList);

    /// <summary>Answers whether to go, and whether the changes were kept. A machine that can't be kept leads to its parts
    /// instead.</summary>
    public void OnPrevClickedChangeSceneButton(
        MachineSetting? machine_setting_new,
        Action<bool, bool> on_finished,
        string dialog_text,
        string keep_text = "TEXT_ID_UPDATE_SETTING_AND_CHANGE_SCENE"
    )
    {
        if (!IsUnsaved(machine_setting_new))
        {
            on_finished(true, false);
            return;
        }
        int slot = MenuUtility.SelectMachineSlotIndex;
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            "TEXT_ID_UI_TITLE_UNSAVED",
            "TEXT_ID_UI_DROP_CHANGES",
            () => on_finished(true, false),
            "TEXT_ID_CANCEL",
            () => on_finished(false, false)
        );
        dialog?.WarnOfLoss();
        dialog?.AddPartsObj(MenuUtility.InstantiateTextLeftLayout(dialog_text));
        dialog?.AddPartsObj(MenuUtility.InstantiateSpacer());
        var keep = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, keep_text);
        keep.OnExecuteMain.AddListener(Keep);
        dialog?.AddPartsObj(ButtonLayout.Instantiate(keep));

        // What can't be kept is still there, with the player, who has read why and chooses again.
        void Keep() =>
            CheckLaserPartsCount(
                machine_setting_new.machinePartsSettingList,
                (position, _) =>
                {
                    dialog.OrNull()?.Close();
                    if (position > 0)
                        ShowPosition(position, machine_setting_new);
                },
                may_keep =>
                {
                    if (may_keep)
                        RequestMachineUpdateSetting(
                            slot,
                            machine_setting_new.machinePartsSettingList,
                            flag_synchronize_machine: true,
                            answer => dialog.OrNull()?.Close(() => on_finished(answer.is_saved, answer.is_saved))
                        );
                }
            );
    }

    /// <summary>After a refusal: parts that the player has recycled or stored away on another device can't stay on the machine. Called only
    /// when there are any.</summary>
    public void WhenPartsHaveGone(Action<MachineSetting?> on_gone) =>
        MenuUtility.WaitSynchronizeItem(SceneObject, Protocol.Definitions.Item.CATEGORY_PARTS, flag_set_dirty: false, () =>
        {
            MachineSetting? stored = MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex);
            if (
                MachineSettingBuilder
                    ?.GetSettingsResult()
                    ?.machinePartsSettingList?.Exists(one =>
                        one.parts is { instanceId: > 0 } part
                        && GameData.UserDataHolder.ItemListParts.GetItemDataByInstanceID(part.instanceId) is null
                        && stored?.machinePartsSettingList?.Exists(kept => kept.parts?.instanceId == part.instanceId) != true
                    ) == true
            )
                on_gone(stored);
        });

    /// <summary>Lists the parts that a change would take off; with none of the player's among them it answers yes at once.</summary>
    public void ConfirmPartsComingOff(string message, IEnumerable<MachinePartsSetting> parts, Action<bool> on_finished)
    {
        List<Item> gone =
        [
            .. parts
                .Select(static one => GameData.UserDataHolder.ItemListParts.GetItemDataByInstanceID(one.parts?.instanceId ?? 0))
                .OfType<Item>(),
        ];
        if (gone.Count == 0)
        {
            on_finished(true);
            return;
        }
        List<int> pits = [.. gone.Select(item => QivInfoManager?.GetQivInfo(item.instanceItemId) ?? -1)];
        MenuUtility.InstantiateConfirmItemList(
            message,
            gone,
            "TEXT_ID_OK",
            () => on_finished(true),
            "TEXT_ID_CANCEL",
            () => on_finished(false),
            parts_pit_list: pits
        );
    }

    private void ShowPosition(int position, MachineSetting setting)
    {
        if (MenuTuneUpSettingList.GetFacade() is { } open)
            open.ChangeSelectPositionId(position, selected_style_condition_index: 0);
        else
            MenuTuneUpSettingList.ChangeScene(this, position, setting, setting);
        Footer.GetFacade()?.OnClickButtonTopModeCloseMenu();
    }

    /// <summary>The same for the machine on the table; what isn't kept is taken back.</summary>
    public void OnPrevClickedChangeSceneButton(Action<bool> on_finished, string dialog_text, MachineSetting? machine_setting_new = null) =>
        OnPrevClickedChangeSceneButton(
            machine_setting_new ?? MachineSettingBuilder?.GetSettingsResult(),
            (change_scene, update_setting) =>
            {
                if (!change_scene || update_setting)
                {
                    List<MachinePartsSetting>? kept = MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.machinePartsSettingList;
                    if (change_scene && !RaceUtility.HasRequirePartsSetting(kept))
                        MenuUtility.InstantiateMessageBoxOk(MenuUtility.GetTextIncomplete(kept, "TEXT_ID_SAVED_INCOMPLETE_MACHINE"), () =>
                            on_finished(true)
                        );
                    else
                        on_finished(change_scene);
                    return;
                }
                ChangeMachineSlot(on_finished: null, MachineSlot.OrNull()?.DefaultFlagWithMachineShadow ?? true);
                MenuUtility.WaitCount(1, () => on_finished(true));
            },
            dialog_text
        );
}
