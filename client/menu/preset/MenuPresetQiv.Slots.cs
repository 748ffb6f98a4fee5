/*
 * Carries out what the player chooses on a slot: trying its build on, storing the present one
 * there, renaming or deleting it. Storing, renaming and deleting send a request through m_manager
 * and change Presets only once it has succeeded; after a refusal SeeWhatIsLeft fetches the list
 * again and redraws. Since answers come later and the list may have been replaced by then, several
 * steps look the slot up anew with PresetOf. Trying on asks for nothing to be stored: it only
 * changes the machine in the panel.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What can be done with one kept build.
public sealed partial class MenuPresetQiv
{
    /// <summary>
    /// Tries the slot's build on. An empty slot, or no current machine, ends it without a word.
    /// </summary>
    private void Apply(int slot)
    {
        if (PresetOf(slot)?.presetDataList is not { } data || Current is not { } current)
            return;
        CheckExistPresetParts(
            "TEXT_ID_PRESET_QIV",
            data,
            current.machinePartsSettingList,
            (parts, lost) =>
            {
                // The answer may come from a dialog long after the key was pressed, when this
                // screen can already be gone.
                if (IsDestroyed)
                    return;
                // Null parts with lost ones means the way to the storage; both null means that the
                // player stopped.
                if (parts is null)
                {
                    if (lost is not null)
                        AskBeforeLeaving(goes =>
                        {
                            if (goes && !IsDestroyed)
                                WaysOfParts.ToStorage(m_manager, lost);
                        });
                    return;
                }
                // Compared with the build worn on entering, not with the one tried last. Example:
                // enter with A, try B, then choose A: is_new is false, but A differs from what is
                // worn now, so it is put on again and CanExecute goes back to false. Only when
                // both comparisons find no change does the message say that it is on already.
                bool is_new = MenuUtility.CheckChangeQiv(parts, m_machine_setting_backup?.machinePartsSettingList);
                if (!is_new && !MenuUtility.CheckChangeQiv(parts, current.machinePartsSettingList))
                {
                    Select(slot);
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_PRESET_IS_ON");
                    return;
                }
                // The parts are exchanged in a deep copy, so that Current isn't altered before the
                // panel takes the build over.
                MachineSetting build = current.DeepClone()!;
                build.machinePartsSettingList = parts;
                ModelMachine.CheckTestParts(build);
                Panel?.ChangeMachineSetting(build, on_finished: null, with_machine_shadow: true);
                CanExecute = is_new;
                Select(slot);
            },
            m_manager.QivInfoManager
        );
    }

    private void Register(int slot)
    {
        if (Current is not { } current)
            return;
        // A preset with an empty parts list counts as free here, as it does on the plate, so no
        // loss is warned of. Keep asks something else, namely whether there is a preset at all.
        bool is_taken = PresetOf(slot) is { presetDataList.Count: > 0 };
        // The parts are gathered before the name is asked for, and the same object serves each
        // further attempt. Positions with a dummy are recorded too, not only those with a real
        // part.
        var preset = new PartsPreset
        {
            slot = slot,
            presetName = NameOf(slot),
            presetDataList =
            [
                .. current
                    .machinePartsSettingList.Where(static one => one.parts is { instanceId: > 0 } || MenuUtility.CheckDummyParts(one))
                    .Select(static one => new PartsPresetData { positionId = one.positionId, instanceItemId = one.parts!.instanceId }),
            ],
        };
        Ask();

        // Can be run again after a refusal: the name last typed is already in preset and is
        // offered as the starting text.
        void Ask() => MenuNaming.OpenScene("TEXT_ID_RESET_NAME", PresetNameSize, preset.presetName, name =>
            {
                // An empty name ends the whole step, and nothing is stored.
                if (name.Length == 0)
                    return;
                preset.presetName = name;
                SelectDialog? question = InstantiatePresetDialog(
                    "TEXT_ID_PRESET_REGIST",
                    TextTable.GetText(is_taken ? "TEXT_ID_CONFIRM_REPLACE_PRESET" : "TEXT_ID_CONFIRM_REGIST_PRESET", name),
                    "TEXT_ID_PRESET_LIST_NO_DATA",
                    preset.presetDataList,
                    m_manager.QivInfoManager,
                    yes =>
                    {
                        if (yes)
                            Keep();
                    }
                );
                if (is_taken) // the old build goes
                    question?.WarnOfLoss();
            });

        void Keep()
        {
            // Read when the player says yes and held until the answer, because the fetch after a
            // refusal may fill or empty the slot.
            bool is_new = PresetOf(slot) is null;
            m_manager.RequestPresetRegistor((int)QivType.Full, preset, is_new, is_kept =>
            {
                if (is_kept)
                    Registered(preset);
                else
                    SeeWhatIsLeft(() =>
                    {
                        // A replacement is asked for again whatever the fetch has brought; a new
                        // build only while its slot is still empty.
                        if (!is_new || PresetOf(slot) is null) // else the player sees the one that another device has kept there
                            Ask();
                    });
            });
        }
    }

    private void Registered(PartsPreset preset)
    {
        MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_FINISH_REGIST", preset.presetName), static () =>
            MenuMissionTop.CheckBeginnerMissionClear()
        );
        // The old entry must go first: PresetOf returns the first match, so a second one for the
        // same slot would stay hidden behind it. The list may hold null entries.
        Presets.RemoveAll(known => known?.slot == preset.slot);
        Presets.Add(preset);
        updateView();
    }

    private void Rename(int slot) => Rename(slot, NameOf(slot));

    /// <summary>
    /// The text is passed apart from the stored name, so that a refused name can be offered again
    /// instead of being typed anew.
    /// </summary>
    private void Rename(int slot, string text) => MenuNaming.OpenScene("TEXT_ID_RESET_NAME", PresetNameSize, text, name =>
        {
            // An empty or unchanged name sends no request. For a preset without a name, the slot's
            // label counts as unchanged, since NameOf falls back to it.
            if (name.Length > 0 && name != NameOf(slot))
                m_manager.RequestPresetUpdatePresetName((int)QivType.Full, slot, name, is_renamed =>
                {
                    if (!is_renamed)
                    {
                        SeeWhatIsLeft(() =>
                        {
                            // Asks again only if the build still exists after the fetch.
                            if (PresetOf(slot) is not null)
                                Rename(slot, name);
                        });
                        return;
                    }
                    if (PresetOf(slot) is { } preset)
                        preset.presetName = name;
                    MenuUtility.InstantiateMessageBoxOk(
                        TextTable.GetText("TEXT_ID_FINISH_CHANGE_NAME", TextTable.GetText("TEXT_ID_RESET_NAME"))
                    );
                    updateView();
                });
        });

    /// <summary>After a refusal: the build may have been deleted on another device.</summary>
    private void SeeWhatIsLeft(Action? then = null) => Fetch(AskForPresets, () =>
        {
            // Redrawn before the next step, so that a dialog opened by it stands over the fetched
            // state.
            updateView();
            then?.Invoke();
        });

    private void Delete(int slot)
    {
        if (PresetOf(slot) is not { } preset)
            return;
        MenuUtility
            .InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_CONFIRM_DELETE_PRESET", preset.presetName),
                yes =>
                {
                    if (yes)
                        m_manager.RequestPresetDelete((int)QivType.Full, slot, is_gone =>
                        {
                            if (!is_gone)
                            {
                                SeeWhatIsLeft();
                                return;
                            }
                            Presets.Remove(preset);
                            updateView();
                            // Slots count from 1 and plates from 0: slot 3 is m_plates[2].
                            // ChangeInfo leaves the mark alone, so it is taken off here.
                            m_plates[slot - 1].IsSelect = false;
                            MenuUtility.InstantiateMessageBoxOk(
                                TextTable.GetText("TEXT_ID_FINISH_DELETE_PRESET", preset.presetName),
                                title: "TEXT_ID_PRESET_DELETE"
                            );
                        });
                },
                "TEXT_ID_PRESET_DELETE"
            )
            ?.WarnOfLoss();
    }
}
