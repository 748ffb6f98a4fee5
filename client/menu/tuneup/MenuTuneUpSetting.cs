using System.Collections;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// The machine place by place: what to change is chosen here, and what was changed is kept. Where the way back leads is written on the
/// garage's manager, which goes along through all screens of the tune-up.
/// </summary>
[SceneBehaviour]
public sealed partial class MenuTuneUpSetting : Component
{
    private const int ARGUMENTS = 7, KEEP_WAY_BACK = -1;

    [SceneData] private GameObject m_obj_base = null!;
    [SceneData] private Animator? m_animator;
    [SceneData] private GameObject? m_obj_preset_button;

    private SceneObject m_scene_object = null!;
    private MenuPitboxManager? m_manager;
    private MenuPitboxSelectPosition? m_select_position;
    private Footer? m_footer;
    private TouchCoverScope? m_touch_cover;
    private bool m_flag_hide_status = true;

    /// <param name="flag_preview">The machine is shown over the whole screen at once.</param>
    /// <param name="prev_scene_id">Where the way back leads, with <paramref name="prev_manager"/>; -1 = where it led before.</param>
    /// <param name="machine_setting">Another build to show than the machine on the table has.</param>
    public static SceneRequest? ChangeScene(MenuPitboxManager? manager, bool flag_preview = false, object? prev_manager = null,
        bool flag_open_status = false, int selected_style_condition_index = 0,
        int prev_scene_id = KEEP_WAY_BACK, MachineSetting? machine_setting = null) =>
            SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.TuneUpSetting, manager, flag_preview, prev_manager, flag_open_status,
        prev_scene_id, machine_setting, selected_style_condition_index);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_touch_cover = new TouchCoverScope(SceneID.TuneUpSetting);
        object?[] given = arg.Length >= ARGUMENTS ? arg : new object?[ARGUMENTS];
        m_manager = given[0] as MenuPitboxManager ?? MenuPitboxMachineSlot.GetFacade()?.Manager;
        if (m_manager is null)
        {
            m_manager = MenuPitboxManager.Instantiate();
            (m_manager.MachineSlot, m_manager.PrevSceneId, m_manager.PrevManager) = (MenuPitboxMachineSlot.GetFacade(), 0, null);
        }
        if (given[4] is int prev_scene_id and not KEEP_WAY_BACK) (m_manager.PrevManager, m_manager.PrevSceneId) = (given[2], prev_scene_id);
        m_manager.SceneObject = scene_obj;
        m_manager.SetupBgm(false);
        StartRoutine(wait(given[1] is true, given[3] is true, given[5] as MachineSetting, given[6] is int style ? style : 0));
    }

    private IEnumerator wait(bool flag_preview, bool flag_open_status, MachineSetting? machine_setting, int selected_style_condition_index)
    {
        m_obj_base.SetActive(false);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        m_scene_object.IsFrontOf = SceneID.PitboxSelectPosition;
        SceneRequest? model = m_manager!.ModelMachine == null ? ModelMachine.AddScene() : null, panel = m_manager.MachineSlot == null
            ? MenuPitboxMachineSlot.AddScene(m_manager) : null;
        foreach (UserDataBase table in (UserDataBase[])[UserDataHolder.MachineList, UserDataHolder.ItemListParts])
            if (table.NeedsSynchronize()) table.Synchronize();
        bool is_rental_body_known = false;
        MenuUtility.SetupPartsInstanceIdRentalBody(m_scene_object, () => is_rental_body_known = true);
        SceneRequest? footer = Footer.AddScene();
        if (m_manager.MachineSlot.OrNull()?.Manager is { } of_panel) yield return of_panel.WaitExitVisualBody();
        var needs = new Needs(m_scene_object);
        needs.Table(UserDataHolder.MachineList, UserDataHolder.ItemListParts);
        needs.Until(() => is_rental_body_known);
        needs.Scene(footer);
        yield return needs.Wait();
        if (needs.HasFailed) yield break;
        SetupFooter();
        while (model is { isDone: false } || panel is { isDone: false }) yield return null;
        m_manager.ModelMachine = ModelMachine.GetFacade();
        m_manager.MachineSlot = MenuPitboxMachineSlot.GetFacade();
        while (m_manager.MachineSlot is { FlagSetup: false } || m_manager.ModelMachine is { FlagWaitBuildMachine: true }) yield return null;
        SceneRequest? positions = MenuPitboxSelectPosition.AddScene(m_manager, OnClickedButtonAutoSetting, OnClickedButtonVisualBody);
        m_manager.MachineSettingBuilder?.SetVisibleShadowForPreview(true, true);
        while (positions is { isDone: false }) yield return null;
        m_select_position = MenuPitboxSelectPosition.GetFacade();
        if (machine_setting is null) setup(flag_preview, flag_open_status, selected_style_condition_index);
        else m_manager.ChangeMachineSetting(machine_setting, _ => setup(flag_preview, flag_open_status, selected_style_condition_index),
            true, false);
    }

    private void setup(bool flag_preview, bool flag_open_status, int selected_style_condition_index)
    {
        if (IsDestroyed) return;
        m_obj_base.SetActive(true);
        m_animator.OrNull()?.Play("CM_SceneIn");
        m_select_position.OrNull()?.StartSceneInAnimation();
        m_manager!.QivInfoManager?.SetupQivInfo();
        if (m_manager.MachineSlot.OrNull() is { } panel)
        {
            panel.SetTableOffset(0);
            panel.SetActiveTestRace(true);
            panel.SetActiveDetail(true);
            panel.SetActiveArrow(true);
            panel.SetActiveNaming(true);
            panel.OnClickedButtonAr = onClickedButtonAr;
            panel.SetCameraPosition(PositionId.CHASSIS);
            panel.SetMachineRotation(PositionId.CHASSIS);
            panel.OnClickedButtonArrow = updateView;
            panel.OnEvolutionItem = onEvolutionItem;
            panel.DefaultFlagWithMachineShadow = true;
            if (flag_preview) panel.OnClickedButtonPreview();
            panel.ChangePartsSceneType(MenuStatusMain.SceneType.TuneUpMachine);
            if (flag_open_status) panel.InstantiateStatusMain(selected_style_condition_index);
            panel.StartAnimation();
        }
        m_select_position.OrNull()?.SetOnClickEvent(OnClickedButtonIcon);
        updateView();
        if (MenuMissionTop.CheckBeginnerMissionClear()) return; // home it goes, to the reward
        if (!flag_preview) setupTutorial();
        if (!MenuMissionTop.CheckBeginnerMissionClear()) Uncover();
    }

    private void Cover() => m_touch_cover ??= new TouchCoverScope(SceneID.TuneUpSetting);

    private void Uncover()
    {
        m_touch_cover?.Dispose();
        m_touch_cover = null;
    }

    private void updateView()
    {
        if (m_manager is null || IsDestroyed) return;
        m_select_position.OrNull()?.UpdateView();
        m_obj_preset_button.OrNull()?.SetActive(true);
        m_manager.MachineSlot.OrNull()?.UpdateView();
        if (m_footer != null) m_footer!.ExecuteButtonInteractable = m_manager.MachineSettingBuilder?.GetSettingsResult() is { } current
            && MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is { } stored
            && MenuUtility.CheckChangeQiv(current.machinePartsSettingList, stored.machinePartsSettingList);
        StartRoutine(ShowShadow());

        IEnumerator ShowShadow()
        {
            while (m_manager.ModelMachine is { FlagWaitBuildMachine: true }) yield return null;
            m_manager.MachineSettingBuilder?.SetVisibleShadowForPreview(true, true);
        }
    }

    protected override void OnDestroyed()
    {
        if (m_manager is not null)
        {
            if (m_select_position != null) m_manager.ScrollPos = m_select_position!.GetScrollPos();
            if (m_manager.MachineSlot.OrNull() is { } panel)
            {
                (panel.OnClickedButtonAr, panel.OnClickedButtonArrow, panel.OnEvolutionItem) = (null, null, null);
                if (m_flag_hide_status) panel.SetActiveStatus(false);
            }
        }
        MenuTutorialManager.DestoryArrow();
        Uncover();
    }
}
