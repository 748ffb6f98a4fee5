/*
 * Fills the info panel of the machine on the table and starts a practice run with it.
 * ChangeMachineSetting stores what the panel needs in fields, has the manager rebuild the model,
 * and refreshes the panel in the callback. InstantiateStatusMain creates the panel on demand and
 * keeps it in m_status; until then ShowStatus does nothing. The practice run first goes through
 * the manager's question about leaving, then checks the parts that will run before it changes the
 * scene.
 */
using Tavrin.Client.Race;
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// What the panel tells of the machine or of one part, and what the player can do with it from here.
public sealed partial class MenuPitboxMachineSlot
{
    private const int POWER_BATTERY = 50290100, SOUND_RACE = 4;
    private const string ASK_BEFORE_LEAVING = "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP";

    // Each screen shows the ones it needs.
    [SceneData] private RectTransform? m_obj_info;
    [SceneData] private GameObject? m_obj_detail;
    [SceneData] private GameObject? m_obj_test_race;
    [SceneData] private ButtonEx? m_button_naming;

    /// <summary>
    /// Null until InstantiateStatusMain has made it; later calls refresh this same panel.
    /// </summary>
    private MenuStatusMain? m_status;
    /// <summary>
    /// Outlives a single call: ChangeMachineSetting overwrites it unless it is given Invalid.
    /// </summary>
    private MenuStatusMain.SceneType m_scene_type;
    private List<CustomizeInstance>? m_customize_instance_list;
    private List<int>? m_add_param_item_id_list;
    private int m_style_over_limit_count = -1;

    public Action? OnRenamed { get; set; }

    public void SetActiveTestRace(bool is_active) => m_obj_test_race.OrNull()?.SetActive(is_active);
    public void SetActiveDetail(bool is_active) => m_obj_detail.OrNull()?.SetActive(is_active);
    public void SetActiveNaming(bool is_active) => m_button_naming.OrNull()?.GameObject.SetActive(is_active);
    public void SetActivePitIcon(bool is_active) => m_image_pit_icon.OrNull()?.GameObject.SetActive(is_active);
    public void SetActiveStatus(bool is_active) => m_status.OrNull()?.GameObject.SetActive(is_active);
    public bool CheckFlagActiveStatus() => m_status != null && m_status!.GameObject.ActiveSelf;

    /// <summary>Shows another build, and in the panel what has changed about its parts.</summary>
    public void ChangeMachineSetting(MachineSetting machine_setting, Action<GameObject?>? on_finished, bool with_machine_shadow, List<CustomizeInstance>? customize_instance, List<int>? add_param_item_id_list,
        MenuStatusMain.SceneType scene_type, bool flag_setting_only, int style_over_limit_count)
    {
        (m_customize_instance_list, m_add_param_item_id_list, m_style_over_limit_count) = (customize_instance, add_param_item_id_list, style_over_limit_count);
        // Invalid means "as before", so a caller that only swaps parts needn't know which screen
        // is open.
        if (scene_type != MenuStatusMain.SceneType.Invalid) m_scene_type = scene_type;
        // The panel reads the builder's result, so it is refreshed in the callback, once the
        // manager has answered. Without a manager nothing runs, on_finished included.
        m_manager?.ChangeMachineSetting(machine_setting, made =>
        {
            m_status.OrNull()?.ChangeSceneType(m_scene_type);
            ShowStatus();
            UpdateView();
            on_finished?.Invoke(made);
        }, with_machine_shadow, flag_setting_only);
    }

    private void ShowStatus()
    {
        // The "or" belongs to the pattern: there is no refresh when the panel is missing or when
        // the type is one of these two.
        if (m_status == null || m_scene_type is MenuStatusMain.SceneType.TuneUpSelectParts or MenuStatusMain.SceneType.CustomizeParts) return;
        m_status!.ChangeInfo(m_manager?.MachineSettingBuilder?.GetSettingsResult(), null, m_customize_instance_list, m_add_param_item_id_list);
    }

    public void InstantiateStatusMain()
    {
        // Without a builder, its result or a parent to hang the panel on, nothing is created and
        // nothing is switched on.
        if (m_manager?.MachineSettingBuilder is not { } builder || builder.GetSettingsResult() is not { } setting || m_obj_info == null) return;
        if (m_status == null)
            m_status = MenuStatusMain.Instantiate(new MenuStatusMain.Arg(m_scene_type, setting, null, m_obj_info)
            {
                CustomizeInstance = m_customize_instance_list, AddParamItemIdList = m_add_param_item_id_list, StyleOverLimitCount = m_style_over_limit_count, AccesorySlotCount = builder.GetMaxAccessoryCount(),
                AttachableRollerPosition = builder.GetAttachableRollerPosition(), RegulationDetails = m_manager.GetRacePartsRegulationList(), RegulationEffects = m_manager.GetRaceEffectRegulationList(),
            });
        else ShowStatus();
        SetActiveStatus(true);
    }

    public void OnClickedButtonDetail()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        InstantiateStatusMain();
    }

    /// <summary>
    /// The view is redrawn only after a real renaming, but OnRenamed is called either way, so a
    /// listener can't take it as proof of a new name.
    /// </summary>
    public void OnEndInputNickname() => MenuUtility.OpenSceneNamingForMachine(MenuUtility.SelectMachineSlotIndex, is_named =>
    {
        if (is_named) UpdateView();
        OnRenamed?.Invoke();
    }, true, true, m_manager?.MachineSettingBuilder);

    /// <summary>Runs the machine as it is kept. One that can't run says why.</summary>
    public void OnClickedButtonTestRace()
    {
        int slot = MenuUtility.SelectMachineSlotIndex;
        // Both are fetched before the question, because its answer decides which of them runs: the
        // edited parts from the builder or the stored ones of the slot. If either is missing, the
        // click does nothing.
        if (m_manager?.MachineSettingBuilder?.GetSettingsResult() is not { } edited || MenuUtility.CreateMachineSetting(slot) is not { } stored) return;
        m_manager.OnPrevClickedChangeSceneButton(edited, (goes, is_kept) =>
        {
            if (!goes) return;
            // With changes on the table, is_kept true tests the edited parts, and false the stored
            // ones, even though the model still shows the edited build.
            List<MachinePartsSetting> parts = (is_kept ? edited : stored).machinePartsSettingList;
            // The accessory check comes first and the checks exclude each other, so a build that
            // fails both gets one message.
            if (!RaceUtility.IsValidAccessoryPartsSetting(parts)) Refuse("TEXT_ID_ERROR_INVALID_PARTS_SETTING", is_kept);
            else if (!RaceUtility.HasRequirePartsSetting(parts)) Refuse("TEXT_ID_NOT_HAS_REQUIRE_SETTING", is_kept);
            else
            {
                SoundUtility.PlayMenuSE(SOUND_RACE);
                // The previous scene and its manager travel along, so that the way back from the
                // run isn't lost with this scene.
                MenuRaceSelectManageScene.ChangeScene(null, RaceType.TestRun, [new EntryInfo(slot, POWER_BATTERY)], new MenuPitboxManager.TestRaceInfo { PrevSceneId = m_manager.PrevSceneId, PrevManager = m_manager.PrevManager });
            }
        }, ASK_BEFORE_LEAVING);
    }

    private static void Refuse(string reason, bool is_kept)
    {
        MenuUtility.InstantiateMessageBoxOk(reason, flag_error_se: true);
        // Kept parts are the ones just refused, so the execute button is locked. When the stored
        // parts were refused, the footer is left as it is.
        if (is_kept && Footer.GetFacade() is { } footer) footer.ExecuteButtonInteractable = false;
    }
}
