/*
 * Handles the buttons that leave this screen, and saving the build. Ways that would drop unsaved
 * changes first ask through m_manager.OnPrevClickedChangeSceneButton, and the scene changes only
 * when its callback says true. PrevSceneId and PrevManager, kept in m_manager, decide whether the
 * footer has a back button and where changeSceneBack leads. Saving checks the parts, sends them,
 * and ends in OnSaved, which goes back to a race screen or refreshes this one.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// The ways from here to the other screens, and back to where the player came from.
public sealed partial class MenuTuneUpSetting
{
    private const string ASK_BEFORE_LEAVING = "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP";

    /// <summary>
    /// Built anew on each read, so it follows the current PrevSceneId, and each read also calls
    /// RestartTeamChat.
    /// </summary>
    private Footer.ChangeSelectInfo FooterInfo =>
        new(Footer.TopModeButtonType.Machine)
        {
            on_back = HasWayBack ? OnClickedButtonClose : null,
            text_execute = "TEXT_ID_COMPLETE_SETTING",
            on_execute = OnClickedButtonExecuteEquip,
            text_sub = "TEXT_ID_GARAGE",
            on_sub = OnClickedButtonGarage,
            flag_esc_home = m_manager.PrevSceneId != (int)SceneID.RaceSelectMachine,
            prev_clicked_change_scene_button = onPrevClickedChangeSceneButton,
            flag_stop_chat = !m_manager.RestartTeamChat(),
        };

    /// <summary>From home the footer leads back.</summary>
    private bool HasWayBack =>
        (SceneID)m_manager.PrevSceneId switch
        {
            SceneID.RaceSelectMachine => m_manager.PrevManager is not null,
            SceneID.WorldSelectMap => m_manager.PrevManager is not null,
            SceneID.WorldSelectStage => m_manager.PrevManager is MenuWorldManager,
            SceneID.PvpRaceSelectMachine or SceneID.PvpSeason => true,
            _ => false,
        };

    private void changeSceneBack()
    {
        object? before = m_manager.PrevManager;
        switch ((SceneID)m_manager.PrevSceneId)
        {
            case SceneID.RaceSelectMachine:
                // A manager of another type turns into null here and is passed on as such.
                MenuRaceSelectMachine.ChangeScene(before as MenuRaceSelectManager);
                break;
            case SceneID.WorldSelectMap or SceneID.WorldSelectStage:
                // The check makes sure that before isn't null, and for WorldSelectStage that it is
                // a MenuWorldManager. If it fails, the player stays here.
                if (HasWayBack)
                    WaysOfParts.ReturnToWorld((SceneID)m_manager.PrevSceneId, before!);
                break;
            case SceneID.PvpRaceSelectMachine or SceneID.PvpSeason:
                m_scene_object.ChangeScene((SceneID)m_manager.PrevSceneId, before);
                break;
            // Takes home (-1) and each scene not named above to the pit box.
            default:
                PitBoxScene.ChangeScene(m_manager);
                break;
        }
    }

    /// <summary>Asks about changes that aren't kept. A machine that was taken back is shown again.</summary>
    private void onPrevClickedChangeSceneButton(Action<bool> on_finished) =>
        m_manager.OnPrevClickedChangeSceneButton(
            goes =>
            {
                // The view is refreshed before the caller goes on. on_finished is called in every
                // case, even with the screen destroyed, so callers don't wait for an answer in
                // vain.
                if (goes && !IsDestroyed)
                {
                    Panel?.SetActiveStatus(false);
                    updateView();
                }
                on_finished(goes);
            },
            ASK_BEFORE_LEAVING
        );

    public void OnClickedButtonClose()
    {
        SoundUtility.PlayMenuSE_TAPCANCEL();
        onPrevClickedChangeSceneButton(goes =>
        {
            if (goes)
                changeSceneBack();
        });
    }

    public void OnClickedButtonIcon(int position_id)
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The list works on the same m_manager, so this way doesn't ask about unsaved changes; the
        // scene change is handed to HideStatus as its callback.
        HideStatus(() => MenuTuneUpSettingList.ChangeScene(m_manager, position_id));
    }

    public void OnClickedButtonPreset()
    {
        if (Current is null)
            return;
        MenuPresetQiv.ChangeScene(m_manager);
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    public void OnClickedButtonGarage()
    {
        onPrevClickedChangeSceneButton(goes =>
        {
            if (goes)
                WaysOfParts.ToStorage(m_manager, lost_presets: null);
        });
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }

    /// <summary>
    /// Calls the manager directly instead of the wrapper above, because here a destroyed screen
    /// must also stop the scene change, while the wrapper would still report true.
    /// </summary>
    public void OnClickedButtonVisualBody() =>
        m_manager.OnPrevClickedChangeSceneButton(
            goes =>
            {
                if (!goes || IsDestroyed)
                    return;
                Panel?.SetActiveStatus(false);
                updateView();
                MenuVisualBody.ChangeScene(m_manager, MenuVisualBody.BackMode.MenuTuneUpSetting, visual_body_manager: null);
            },
            ASK_BEFORE_LEAVING
        );

    public void OnClickedButtonAutoSetting()
    {
        // With null the dialog starts from its defaults each time, so choices from an earlier
        // visit don't come back.
        MenuTuneUpAutoSetting.InstantiateAutoSettingDialog(m_manager, sort_info_list: null, is_chosen =>
        {
            if (IsDestroyed)
                return;
            // Only a build that was kept is handed to the panel; the view is refreshed after a
            // cancel too.
            if (is_chosen && Current is { } chosen)
                Panel?.ChangeMachineSetting(chosen);
            updateView();
        });
    }

    private protected override void OnEvolutionItem(
        MenuUtility.EvolutionAvailableItemObtainType type,
        int param1,
        int param2,
        MenuUtility.ItemInfo? item
    ) =>
        onPrevClickedChangeSceneButton(goes =>
        {
            if (!goes)
                return;
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
            // World uses both parameters and the item's instance, with 0 when there is no item;
            // the exchange shop uses only param1. Other types play the sound and stay here.
            if (type == MenuUtility.EvolutionAvailableItemObtainType.World)
                WaysOfParts.ToWorld(m_manager!, SceneID.TuneUpSetting, param1, param2, item?.InstanceId ?? 0);
            else if (type == MenuUtility.EvolutionAvailableItemObtainType.ExchangeShop)
                WaysOfParts.ToExchangeShop(SceneID.TuneUpSetting, m_manager, param1);
        });

    /// <summary>Keeps the build. Who came for a race goes on to it.</summary>
    public void OnClickedButtonExecuteEquip()
    {
        if (Current?.machinePartsSettingList is not { } parts)
            return;
        // The first callback leads to the list for a place that needs attention, where 0 means no
        // place to go to. The second starts the save, and only if it is allowed.
        MenuPitboxManager.CheckLaserPartsCount(
            parts,
            (position, _) =>
            {
                if (position != 0)
                    MenuTuneUpSettingList.ChangeScene(m_manager, position);
            },
            may_save =>
            {
                if (may_save)
                    m_manager.RequestMachineUpdateSetting(
                        MenuUtility.SelectMachineSlotIndex,
                        parts,
                        flag_synchronize_machine: true,
                        answer => OnSaved(answer.is_saved)
                    );
            }
        );
    }

    private void OnSaved(bool is_saved)
    {
        if (IsDestroyed)
            return;
        if (is_saved)
            SoundUtility.PlayMenuSE(OutGame_SE.Setting_Compile_Compose_Sound);
        // Read again from the selected slot instead of using the list that was sent, so the check
        // below judges the machine as it is now held.
        List<MachinePartsSetting>? parts = MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex)?.machinePartsSettingList;
        bool can_race = Race.RaceUtility.HasRequirePartsSetting(parts);
        if (is_saved && !can_race)
            MenuUtility.InstantiateMessageBoxOk(MenuUtility.GetTextIncomplete(parts, "TEXT_ID_SAVED_INCOMPLETE_MACHINE"));
        else
            setupTutorial();
        // Must come before the way back below: the old machine in the slot may be fit to race, and
        // a failed save would then still leave the screen.
        if (!is_saved)
        {
            m_manager.WhenPartsHaveGone(stored => ChangeScene(m_manager, machine_setting: stored));
            return;
        }
        // Only these two scenes are returned to by saving, and without a question since the build
        // was just kept. From PvpSeason or the world map, or with a machine that can't race, the
        // player stays and the view is refreshed.
        if (can_race && (SceneID)m_manager.PrevSceneId is SceneID.PvpRaceSelectMachine or SceneID.RaceSelectMachine)
            changeSceneBack();
        else
            updateView();
    }
}
