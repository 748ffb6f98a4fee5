using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Kept builds. One is tried on the machine; the tune-up screen keeps it on the machine for good.</summary>
[SceneBehaviour]
public sealed partial class MenuPresetQiv : Component
{
    /// <summary>The kind of build, as the server numbers it.</summary>
    public enum QivType { Full, Num, Invalid = -1 }
    private const int PresetNameSize = 10, PresetMax = 10;

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private RectTransform m_obj_list = null!;

    private SceneObject m_scene_object = null!;
    private MenuPitboxManager m_manager = null!;
    private Footer? m_footer;
    private TouchCoverScope? m_touch_cover;
    private readonly List<MenuPresetQivPlate> m_plates = [];
    private MachineSetting? m_machine_setting_backup;
    private List<PartsPresetList> m_preset_list = [];
    private int m_slot_max = PresetMax;

    private MachineSetting? Current => m_manager.MachineSettingBuilder?.GetSettingsResult();

    public static SceneRequest? ChangeScene(MenuPitboxManager? manager) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.PresetQiv, manager);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_touch_cover = new TouchCoverScope(SceneID.PresetQiv);
        m_manager = arg.FirstOrDefault() as MenuPitboxManager ?? MenuPitboxManager.Instantiate();
        m_manager.SceneObject = scene_obj;
        StartRoutine(wait());
    }

    private IEnumerator wait()
    {
        m_obj_base.SetActive(false);
        SceneRequest? model = m_manager.ModelMachine == null ? ModelMachine.AddScene() : null, panel = m_manager.MachineSlot == null
            ? MenuPitboxMachineSlot.AddScene(m_manager) : null, footer = Footer.AddScene();
        bool? has_come = null;
        m_manager.RequestPresetPresetList((slot_max, list) =>
        {
            has_come = list is not null;
            if (list is not null) (m_slot_max, m_preset_list) = (slot_max, [.. list]);
        });
        while (has_come is null || footer is { isDone: false } || model is { isDone: false } || panel is { isDone: false })
            yield return null;
        SetupFooter();
        if (has_come is false)
        {
            Uncover();
            Leave(); // the player has read why
            yield break;
        }
        m_manager.ModelMachine = ModelMachine.GetFacade();
        m_manager.MachineSlot = MenuPitboxMachineSlot.GetFacade();
        while (m_manager.MachineSlot is { FlagSetup: false }) yield return null;
        setup();
    }

    private void SetupFooter()
    {
        m_footer = Footer.GetFacade();
        if (m_footer == null) return;
        m_footer!.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
        {
            on_back = OnClickedButtonClose, text_execute = "TEXT_ID_EQUIP_PARTS", on_execute = OnClickedButtonEquip,
            prev_clicked_change_scene_button = answer =>
                m_manager.OnPrevClickedChangeSceneButton(answer, "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP"),
        });
        m_footer.ExecuteButtonInteractable = false;
        if (SceneStock.GetSceneObject(SceneID.Footer) is { } scene) scene.IsFrontOf = SceneID.PresetQiv;
    }

    private void setup()
    {
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        if (m_manager.MachineSlot.OrNull() is { } panel)
        {
            panel.SetTableOffset(0);
            panel.SetActiveTestRace(false);
            panel.SetActiveDetail(true);
            panel.SetActiveArrow(false);
            panel.OnClickedButtonAr = (preview, setting) =>
                MenuPitboxPreview.OnClickedButtonArDefault(preview, setting, ARScene.OpenType.TuneUpTop, m_manager);
            panel.OnRenamed = () => { if (m_machine_setting_backup is { } backup && Current is { } current) backup.name = current.name; };
            panel.DefaultFlagWithMachineShadow = true;
            panel.StartAnimation();
        }
        m_machine_setting_backup = Current.DeepClone();
        updateView();
        Uncover();
    }

    private void Uncover()
    {
        m_touch_cover?.Dispose();
        m_touch_cover = null;
    }

    private List<PartsPreset> Presets
    {
        get
        {
            PartsPresetList? own = m_preset_list.Find(static list => list.presetTypeId == (int)QivType.Full);
            if (own is null) m_preset_list.Add(own = new PartsPresetList { presetTypeId = (int)QivType.Full });
            return own.presetList;
        }
    }

    private PartsPreset? PresetOf(int slot) => Presets.Find(preset => preset?.slot == slot);
    private string NameOf(int slot) => PresetOf(slot) is { presetName.Length: > 0 } preset ? preset.presetName
        : TextTable.GetText("TEXT_ID_PRESET_SLOT", slot);

    private void updateView()
    {
        if (IsDestroyed) return;
        m_manager.MachineSlot.OrNull()?.UpdateView();
        for (int slot = 1; slot <= m_slot_max; slot++)
        {
            List<PartsPresetData>? data = PresetOf(slot)?.presetDataList;
            if (slot <= m_plates.Count)
            {
                m_plates[slot - 1].ChangeInfo(slot, NameOf(slot), data);
                continue;
            }
            var arg = new MenuPresetQivPlate.Arg(slot, NameOf(slot), data, m_obj_list, m_manager.GetRacePartsRegulationList(),
                m_manager.GetRaceEffectRegulationList(), m_manager.GetPartsUseCountList());
            arg.OnEquip.AddListener(Apply);
            arg.OnEdit.AddListener(Register);
            arg.OnDelete.AddListener(Delete);
            arg.OnRename.AddListener(Rename);
            if (MenuPresetQivPlate.Instantiate(arg) is { } plate) m_plates.Add(plate);
        }
    }

    private void Select(int slot) { for (int i = 0; i < m_plates.Count; i++) m_plates[i].IsSelect = i + 1 == slot; }

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (m_machine_setting_backup is not { } backup || Current is not { } current) return;
        if (!MenuUtility.CheckChangeQiv(current.machinePartsSettingList, backup.machinePartsSettingList)) Leave();
        else MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_CHANGE_SCENE_PRESET", yes =>
        {
            if (!yes) return;
            m_manager.MachineSlot.OrNull()?.ChangeMachineSetting(backup, null, true);
            Leave();
        });
    }

    /// <summary>The build stays on the machine; it is kept there.</summary>
    public void OnClickedButtonEquip()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Leave();
    }

    private void Leave() => MenuTuneUpSetting.ChangeScene(m_manager);

    protected override void OnDestroyed()
    {
        if (m_manager?.MachineSlot.OrNull() is { } panel) (panel.OnClickedButtonAr, panel.OnRenamed) = (null, null);
        Uncover();
    }
}
