using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// The ways from here to the other screens, and back to where the player came from.
public sealed partial class MenuTuneUpSetting
{
    private const string ASK_BEFORE_LEAVING = "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP";
    private const int STORAGE_ALL = 101;

    private void SetupFooter()
    {
        m_footer = Footer.GetFacade();
        if (m_footer == null) return;
        bool is_race = m_manager!.PrevSceneId == (int)SceneID.RaceSelectMachine;
        m_footer!.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine)
        {
            on_back = HasWayBack ? OnClickedButtonClose : null, text_execute = "TEXT_ID_COMPLETE_SETTING",
            on_execute = OnClickedButtonExecuteEquip, text_sub = "TEXT_ID_GARAGE", on_sub = OnClickedButtonGarage,
            flag_esc_home = !is_race, prev_clicked_change_scene_button = onPrevClickedChangeSceneButton,
            flag_stop_chat = !m_manager.RestartTeamChat(),
        });
        m_footer.ExecuteButtonInteractable = false;
        if (SceneStock.GetSceneObject(SceneID.Footer) is { } scene) scene.IsFrontOf = SceneID.TuneUpSetting;
    }

    /// <summary>From home the footer leads back.</summary>
    private bool HasWayBack => (SceneID)m_manager!.PrevSceneId switch
    {
        SceneID.RaceSelectMachine => m_manager.PrevManager is not null,
        SceneID.WorldSelectMap => m_manager.PrevManager is not null,
        SceneID.WorldSelectStage => m_manager.PrevManager is MenuWorldManager,
        SceneID.PvpRaceSelectMachine or SceneID.PvpSeason => true,
        _ => false,
    };

    private void changeSceneBack()
    {
        object? before = m_manager!.PrevManager;
        switch ((SceneID)m_manager.PrevSceneId)
        {
            case SceneID.RaceSelectMachine: MenuRaceSelectMachine.ChangeScene(before as MenuRaceSelectManager); break;
            case SceneID.WorldSelectMap or SceneID.WorldSelectStage: if (HasWayBack) WaysOfParts.ReturnToWorld(
                (SceneID)m_manager.PrevSceneId, before!); break;
            case SceneID.PvpRaceSelectMachine or SceneID.PvpSeason: m_scene_object.ChangeScene((SceneID)m_manager.PrevSceneId, before);
                break;
            default: PitBoxScene.ChangeScene(m_manager); break;
        }
    }

    /// <summary>Asks about changes that aren't kept. A machine that was taken back is shown again.</summary>
    private void onPrevClickedChangeSceneButton(Action<bool> on_finished) => m_manager?.OnPrevClickedChangeSceneButton(goes =>
    {
        if (goes && !IsDestroyed)
        {
            m_manager.MachineSlot.OrNull()?.SetActiveStatus(false);
            updateView();
        }
        on_finished(goes);
    }, ASK_BEFORE_LEAVING);

    public void OnClickedButtonClose()
    {
        if (m_manager is null) return;
        SoundUtility.PlayMenuSE_TAPCANCEL();
        onPrevClickedChangeSceneButton(goes => { if (goes) changeSceneBack(); });
    }

    public void OnClickedButtonIcon(int position_id)
    {
        if (m_manager is null) return;
        Cover();
        if (m_manager.MachineSlot.OrNull() is { } panel) panel.SetActiveStatus(false, () => Open(position_id));
        else Open(position_id);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    private void Open(int position_id)
    {
        if (IsDestroyed) return;
        Uncover();
        m_flag_hide_status = false;
        MenuTuneUpSettingList.ChangeScene(m_manager, position_id);
    }

    public void OnClickedButtonPreset()
    {
        if (m_manager?.MachineSettingBuilder?.GetSettingsResult() is null) return;
        MenuPresetQiv.ChangeScene(m_manager);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonGarage()
    {
        if (m_manager is null) return;
        onPrevClickedChangeSceneButton(goes => { if (goes) WaysOfParts.ToStorage(m_manager, null); });
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonVisualBody() => m_manager?.OnPrevClickedChangeSceneButton(goes =>
    {
        if (!goes || IsDestroyed) return;
        m_manager.MachineSlot.OrNull()?.SetActiveStatus(false);
        updateView();
        MenuVisualBody.ChangeScene(m_manager, MenuVisualBody.BackMode.MenuTuneUpSetting, null);
    }, ASK_BEFORE_LEAVING);

    public void OnClickedButtonAutoSetting()
    {
        if (m_manager is null) return;
        MenuTuneUpAutoSetting.InstantiateAutoSettingDialog(m_manager, null, is_chosen =>
        {
            if (IsDestroyed) return;
            if (is_chosen && m_manager.MachineSettingBuilder?.GetSettingsResult() is { } chosen)
                m_manager.MachineSlot.OrNull()?.ChangeMachineSetting(chosen, null);
            updateView();
        });
    }

    private void onClickedButtonAr(MenuPitboxPreview? preview, MachineSetting setting) =>
        MenuPitboxPreview.OnClickedButtonArDefault(preview, setting, ARScene.OpenType.TuneUpTop, m_manager);

    private void onEvolutionItem(MenuUtility.EvolutionAvailableItemObtainType type, int param1, int param2, MenuUtility.ItemInfo? item) =>
        onPrevClickedChangeSceneButton(goes =>
    {
        if (!goes) return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        if (type == MenuUtility.EvolutionAvailableItemObtainType.World)
            WaysOfParts.ToWorld(m_manager!, SceneID.TuneUpSetting, param1, param2, item?.InstanceId ?? 0);
        else if (type == MenuUtility.EvolutionAvailableItemObtainType.ExchangeShop)
            WaysOfParts.ToExchangeShop(SceneID.TuneUpSetting, m_manager, param1);
    });

    /// <summary>Keeps the build. Who came for a race goes on to it.</summary>
    public void OnClickedButtonExecuteEquip()
    {
        if (m_manager?.MachineSettingBuilder?.GetSettingsResult()?.machinePartsSettingList is not { } parts) return;
        MenuPitboxManager.CheckLaserPartsCount(parts,
            (position, _) => { if (position != 0) MenuTuneUpSettingList.ChangeScene(m_manager, position); }, may_save =>
        {
            if (may_save) m_manager.RequestMachineUpdateSetting(MenuUtility.SelectMachineSlotIndex, parts, true,
                answer => OnSaved(answer.is_saved));
        });
    }

    private void OnSaved(bool is_saved)
    {
        if (IsDestroyed) return;
        if (is_saved) SoundUtility.PlayMenuSE(OutGame_SE.Setting_Compile_Compose_Sound);
        bool can_race = Race.RaceUtility.HasRequirePartsSetting(
            MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.machinePartsSettingList);
        if (is_saved && !can_race) MenuUtility.InstantiateMessageBoxOk("TEXT_ID_SAVED_INCOMPLETE_MACHINE");
        else setupTutorial();
        if (!is_saved) return;
        if (can_race && (SceneID)m_manager!.PrevSceneId is SceneID.PvpRaceSelectMachine or SceneID.RaceSelectMachine) changeSceneBack();
        else updateView();
    }
}
