/*
 * Handles the keys around the machine: which of them show, and what preview, naming and test race
 * do when pressed. Each of these works on the build held by the manager's MachineSettingBuilder;
 * preview and test race stop early when it gives none. The test race first goes through the
 * manager's question about unsaved changes, then checks the parts of whichever build will really
 * run. A preview also pauses the turning done in OnUpdate until its scene request reports that it
 * has finished.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// What the player can do with the machine from here. Each screen shows the keys it needs.
public sealed partial class MenuPitboxMachineSlot
{
    private const string ASK_BEFORE_LEAVING = "TEXT_ID_CONFIRM_CHANGE_SCENE_EQUIP";

    [SceneData]
    private GameObject m_obj_preview = null!;

    [SceneData]
    private GameObject m_obj_detail = null!;

    [SceneData]
    private TextTableText m_text_button_detail = null!;

    [SceneData]
    private GameObject m_obj_test_race = null!;

    [SceneData]
    private ButtonEx m_button_naming = null!;

    /// <summary>
    /// Handed to the next preview unchanged; -1 stands until SetToLighteningBody gives an index.
    /// </summary>
    private int m_lightening_select_index = -1;
    private bool m_is_lightening;

    public Action? OnRenamed { get; set; }

    /// <summary>What the preview's way to the table does; none = the usual.</summary>
    public Action<MenuPitboxPreview?, MachineSetting>? OnClickedButtonAr { get; set; }

    public void SetActiveTestRace(bool is_active) => m_obj_test_race.SetActive(is_active);

    public void SetActiveDetail2(bool is_active) => m_obj_detail.SetActive(is_active);

    public void SetActiveNaming(bool is_active) => m_button_naming.GameObject.SetActive(is_active);

    public void SetActivePitIcon(bool is_active) => m_image_pit_icon.GameObject.SetActive(is_active);

    public void SetActiveDetail(bool is_active)
    {
        // The preview and detail keys go together here, while SetActiveDetail2 switches the detail
        // key alone.
        m_obj_preview.SetActive(is_active);
        SetActiveDetail2(is_active);
    }

    /// <summary>How the next preview shows the body's windows.</summary>
    public void SetToLighteningBody(int index, bool is_lightening) => (m_lightening_select_index, m_is_lightening) = (index, is_lightening);

    public void OnClickedButtonPreview()
    {
        // Without a request no preview will ever call back, so the fader is closed at once. With
        // one it stays shut until WaitSetupPreview reports the preview as set up.
        SceneRequest? request = OpenPreview();
        if (request is null)
        {
            m_manager?.CloseFader(null);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuPitboxPreview.WaitSetupPreview(request, () => m_manager?.CloseFader(null));
    }

    public SceneRequest? OpenPreview()
    {
        // A model still being built gives no preview. Builder comes from m_manager, so a setting
        // found here proves that m_manager is not null.
        if (Builder?.GetSettingsResult() is not { } setting || m_manager!.ModelMachine is { FlagWaitBuildMachine: true })
            return null;
        SceneRequest? request = MenuPitboxPreview.OpenScene(
            setting,
            OnClickedButtonAr,
            WornBody ?? m_manager.GetVisualBodySettingForEdit(),
            m_lightening_select_index,
            m_is_lightening
        );
        if (request is null)
            return null;
        // Cleared only once a request exists, because its finished event is what sets the flag
        // again. Clearing it before the null return would leave the machine unable to turn.
        m_flag_model_machine_update_rotation = false;
        return request.AddFinishedEvent(_ => m_flag_model_machine_update_rotation = true);
    }

    public void OnEndInputNickname() =>
        MenuUtility.OpenSceneNamingForMachine(
            MenuUtility.SelectMachineSlotIndex,
            is_named =>
            {
                // Only a new name changes the labels, but OnRenamed is told after either answer.
                if (is_named)
                    updateView();
                OnRenamed?.Invoke();
            },
            flag_finish_dialog: true,
            flag_cancel: true,
            Builder
        );

    /// <summary>Runs the machine as it is kept. One that can't run says why.</summary>
    public void OnClickedButtonTestRace()
    {
        int slot = MenuUtility.SelectMachineSlotIndex;
        // Both builds are read before the question is asked, so the callback can choose between
        // them: edited is what the table shows, stored is what the slot holds.
        if (Builder?.GetSettingsResult() is not { } edited || MenuUtility.CreateMachineSetting(slot) is not { } stored)
            return;
        m_manager!.OnPrevClickedChangeSceneButton(
            edited,
            (goes, is_kept) =>
            {
                if (!goes)
                    return;
                // If the player kept the changes, the edited parts will run, otherwise the stored
                // ones. The checks must look at the same list, or a faulty edit that was dropped
                // would block a good stored machine.
                List<MachinePartsSetting> parts = (is_kept ? edited : stored).machinePartsSettingList;
                if (!RaceUtility.IsValidAccessoryPartsSetting(parts))
                    Refuse("TEXT_ID_ERROR_INVALID_PARTS_SETTING", is_kept);
                else if (!RaceUtility.HasRequirePartsSetting(parts))
                    Refuse(MenuUtility.GetTextIncomplete(parts), is_kept);
                else
                {
                    SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
                    MenuRaceSelectManageScene.ChangeScene(
                        manager: null,
                        RaceType.TestRun,
                        [new EntryInfo(slot, Protocol.Definitions.Item.MACHINE_BATTERY_ITEM_ID)],
                        new MenuPitboxManager.TestRaceInfo
                        {
                            PrevSceneId = m_manager.PrevSceneId,
                            PrevManager = m_manager.PrevManager,
                            ScrollPos = MenuPitboxSelectPosition.GetFacade()?.GetScrollPos() ?? 1,
                        }
                    );
                }
            },
            "TEXT_ID_UI_TEST_RUN_UNSAVED",
            "TEXT_ID_UI_TEST_RUN_SAVE"
        );
    }

    private static void Refuse(string reason, bool is_kept)
    {
        MenuUtility.InstantiateMessageBoxOk(reason, flag_error_se: true);
        // After keeping, the footer's execute key is also disabled; when the changes were not kept
        // it stays as it was.
        if (is_kept && Footer.GetFacade() is { } footer)
            footer.ExecuteButtonInteractable = false;
    }
}
