/*
 * Runs the screen on which stored builds are tried on the machine. Gather requests the machine and
 * the list of presets, then Setup keeps a deep copy of the machine as it came in and draws a plate
 * for each slot. From then on Current is what is tried and the copy is what going back restores.
 * Changes to the presets go through the Presets property and are followed by updateView, which
 * brings the plates into line.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Kept builds. One is tried on the machine; the tune-up screen keeps it on the machine for good.</summary>
[SceneBehaviour]
public sealed partial class MenuPresetQiv : GarageScreen
{
    /// <summary>The kind of build, as the server numbers it.</summary>
    public enum QivType
    {
        /// <summary>
        /// Its value 0 is sent with the requests and also picks the matching list out of
        /// m_preset_list.
        /// </summary>
        Full,
        Num,
        Invalid = -1,
    }

    /// <summary>
    /// PresetMax only holds until a list arrives, which brings its own number of slots.
    /// </summary>
    private const int PresetNameSize = 10,
        PresetMax = 10;

    [SceneData]
    private RectTransform m_obj_list = null!;

    /// <summary>What the team's chat covers.</summary>
    [SceneData]
    private GameObject m_obj_chat_space = null!;

    private readonly List<MenuPresetQivPlate> m_plates = [];
    /// <summary>
    /// Null until Setup has got past its check; until then the back key does nothing but sound.
    /// </summary>
    private MachineSetting? m_machine_setting_backup;
    private List<PartsPresetList> m_preset_list = [];
    private int m_slot_max = PresetMax;
    /// <summary>
    /// Tells Setup whether the latest request brought a list; an empty list counts as one.
    /// </summary>
    private bool m_has_presets;

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PresetQiv, manager);

    protected override void Gather(Needs needs, object?[] arg)
    {
        AskForMachine(needs, FindManager(arg.FirstOrDefault()));
        AskForPresets(needs);
        needs.Footer(() =>
        {
            // Restarted before the footer is built, because the result decides both the room for
            // the chat and flag_stop_chat.
            bool has_chat = m_manager.RestartTeamChat();
            m_obj_chat_space.SetActive(has_chat);
            return new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
            {
                on_back = OnClickedButtonClose,
                text_execute = "TEXT_ID_EQUIP_PARTS",
                on_execute = OnClickedButtonEquip,
                prev_clicked_change_scene_button = AskBeforeLeaving,
                flag_stop_chat = !has_chat,
            };
        });
    }

    /// <summary>Elsewhere a build that isn't kept is lost.</summary>
    private void AskBeforeLeaving(Action<bool> on_finished) =>
        m_manager.OnPrevClickedChangeSceneButton(on_finished, "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP");

    private void AskForPresets(Needs needs) =>
        needs.Answer(
            (Action done) =>
                m_manager.RequestPresetPresetList(
                    (slot_max, list) =>
                    {
                        // On a null list the slots and presets known so far stay as they are; only
                        // this flag changes.
                        m_has_presets = list is not null;
                        if (list is not null)
                        {
                            m_slot_max = slot_max;
                            // Copied into a list of our own, since the Presets property may add an
                            // entry to it.
                            m_preset_list = [.. list];
                        }
                        // Called after a refusal too, so that whoever waits for the answer can go
                        // on.
                        done();
                    }
                )
        );

    protected override void Setup()
    {
        if (!m_has_presets)
        {
            Leave(); // the player has read why, and the build that isn't kept yet is still on the table
            return;
        }
        // Nothing has been tried yet; Apply opens the key once a build differs from the one worn
        // on entering.
        CanExecute = false;
        TakePanel(MenuStatusMain.SceneType.OtherDetail, has_naming: true);
        // Must be a deep copy taken before the first try, or it would change along with Current
        // and there would be nothing to compare with or go back to.
        m_machine_setting_backup = Current.DeepClone();
        updateView();
    }

    private protected override void OnRenamed()
    {
        // A new name isn't part of the trial. Without this, going back would put the old name on
        // the machine again together with the old parts.
        if (m_machine_setting_backup is { } backup && Current is { } current)
            backup.name = current.name;
    }

    private List<PartsPreset> Presets
    {
        // Hands out the live list, so adding and removing through it reaches m_preset_list. If the
        // answer held no list of this kind, an empty one is added first, and later calls find that
        // same one.
        get
        {
            PartsPresetList? own = m_preset_list.Find(static list => list.presetTypeId == (int)QivType.Full);
            if (own is null)
                m_preset_list.Add(own = new PartsPresetList { presetTypeId = (int)QivType.Full });
            return own.presetList;
        }
    }

    /// <summary>
    /// Null means that the slot has no preset; null entries in the list are skipped.
    /// </summary>
    private PartsPreset? PresetOf(int slot) => Presets.Find(preset => preset?.slot == slot);

    /// <summary>
    /// A preset with an empty name is shown under the slot's label, like a slot without a preset.
    /// </summary>
    private string NameOf(int slot) =>
        PresetOf(slot) is { presetName.Length: > 0 } preset ? preset.presetName : TextTable.GetText("TEXT_ID_PRESET_SLOT", slot);

    private void updateView()
    {
        // Callbacks of requests end here, and they may arrive after the screen is gone.
        if (IsDestroyed)
            return;
        Panel?.UpdateView();
        for (int slot = 1; slot <= m_slot_max; slot++)
        {
            List<PartsPresetData>? data = PresetOf(slot)?.presetDataList;
            // Plates are made once and then reused, so their listeners are attached only once.
            // Example: with 10 slots the first call makes 10 plates and the next only refreshes
            // them; if the number grows to 12, slots 11 and 12 get new ones.
            if (slot <= m_plates.Count)
            {
                m_plates[slot - 1].ChangeInfo(slot, NameOf(slot), data);
                continue;
            }
            var arg = new MenuPresetQivPlate.Arg(
                slot,
                NameOf(slot),
                data,
                m_obj_list,
                m_manager.GetRacePartsRegulationList(),
                m_manager.GetRaceEffectRegulationList(),
                m_manager.GetPartsUseCountList()
            );
            arg.OnEquip.AddListener(Apply);
            arg.OnEdit.AddListener(Register);
            arg.OnDelete.AddListener(Delete);
            arg.OnRename.AddListener(Rename);
            if (MenuPresetQivPlate.Instantiate(arg) is { } plate)
                m_plates.Add(plate);
        }
    }

    private void Select(int slot)
    {
        // Marks one plate and clears the others: slot 3 marks index 2.
        for (int i = 0; i < m_plates.Count; i++)
            m_plates[i].IsSelect = i + 1 == slot;
    }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        if (m_machine_setting_backup is not { } backup || Current is not { } current)
            return;
        // Without a change in the parts there is nothing to lose, and no question is asked.
        if (!MenuUtility.CheckChangeQiv(current.machinePartsSettingList, backup.machinePartsSettingList))
            Leave();
        else
            MenuUtility
                .InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CHANGE_SCENE_PRESET", yes =>
                {
                    if (!yes)
                        return;
                    // The machine gets its former build back before the scene changes, as leaving
                    // takes along what is on it.
                    Panel?.ChangeMachineSetting(backup, on_finished: null, with_machine_shadow: true);
                    Leave();
                })
                ?.WarnOfLoss();
    }

    /// <summary>The build stays on the machine; it is kept there.</summary>
    public void OnClickedButtonEquip()
    {
        // Unlike the back key, this leaves m_machine_setting_backup unused, so the tried build
        // goes along to the tune-up screen.
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Leave();
    }

    private void Leave() => MenuTuneUpSetting.ChangeScene(m_manager);
}
