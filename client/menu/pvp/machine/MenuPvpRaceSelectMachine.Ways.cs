/*
 * Handles the buttons that lead to other screens and the one that puts the best build on the
 * machine. The settings and preview buttons go through Fetch, which waits for the image builder to
 * pause before the next screen opens. The best build runs through a chain of callbacks: parts
 * table, build for the course, comparison with the machine, check of its parts, and then Equip,
 * which saves through a MenuPitboxManager and redraws the machine.
 */
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// To other screens, and the best build for the course.
public sealed partial class MenuPvpRaceSelectMachine
{
    /// <summary>
    /// The last answer to the request for the best build, null included; it is handed back with the
    /// next request.
    /// </summary>
    private List<PartsPresetData>? m_best_machine_preset;

    /// <summary>
    /// 0 when no course is selected. Both the request and the look of the best machine button go by
    /// this id.
    /// </summary>
    private int BestMachineCourse => m_pvp_manager.pvpCourseManager.selectedCourseInfo?.course?.courseId ?? 0;

    /// <summary>What the team lends is asked for again where that was refused before.</summary>
    private void OnClickButtonRentalBody()
    {
        if (pvpRaceSelectMachineManager.KnowsLentBodies)
        {
            ToLentBodies();
            return;
        }
        Fetch(
            needs => needs.Answer((Action done) => pvpRaceSelectMachineManager.RequestTeamRentalList(update: false, done)),
            () =>
            {
                // If the list is still unknown after the request, the tap ends here without a
                // message. Otherwise the choice and the button are brought up to date first,
                // because ToLentBodies decides by the button's state.
                if (!pvpRaceSelectMachineManager.KnowsLentBodies)
                    return;
                TakeUpChoice();
                UpdateSelfBodyAndRentalBodyButton();
                ToLentBodies();
            }
        );
    }

    private void ToLentBodies()
    {
        MenuPvpRaceSelectMachineRentalBodyButton button = m_vs.rentalBodyButton;
        // Being off is tested before the uses left, so with both against the player only the first
        // message appears.
        if (!button.isOn)
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_RENTAL_NO_DIALOG_DESCRIPTION");
        else if (button.usableCount <= 0)
            MenuUtility.InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_PVP_RENTAL_CAUTION_03", button.usableMaxCount));
        else
            MenuPvpRentalBody.ChangeScene(m_pvp_manager);
    }

    public void OnClickedButtonSetting()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        // The image builder has to pause before the screen changes; OnFront resumes it when this
        // screen is in front again.
        Fetch(
            needs => needs.Answer((Action done) => m_machine_image_creator.PauseBuild(done)),
            () =>
                MenuTuneUpSetting.ChangeScene(
                    manager: null,
                    flag_preview: false,
                    m_pvp_manager,
                    flag_open_status: false,
                    selected_style_condition_index: 0,
                    (int)SceneID.PvpRaceSelectMachine
                )
        );
    }

    public void OnClickedCoursePreview()
    {
        // Without a course there is nothing to preview, so the tap gives neither sound nor screen.
        if (m_pvp_manager.pvpCourseManager.selectedCourseInfo?.course is not { } course)
            return;
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        Fetch(
            needs => needs.Answer((Action done) => m_machine_image_creator.PauseBuild(done)),
            () => MenuRaceSelectPreview.OpenScene(course)
        );
    }

    public void OnClickedButtonRegulation() => m_header_controller.ShowRules();

    public void OnClickBattleRecordButton() => MenuPvpDetailDialog.OpenDetailDialog(m_scene_object, m_pvp_manager);

    public void OnClickedButtonBestMachine()
    {
        if (!m_pvp_manager.raceSelectManager.CheckBestMachine() || pvpRaceSelectMachineManager.GetMachineSetting() is not { } current)
            return;
        // Read once, so that the request and Equip mean the same course even if the selection
        // changes while the callbacks wait.
        int course = BestMachineCourse;
        MenuUtility.WaitSynchronizeItem(m_scene_object, CATEGORY_PARTS, flag_set_dirty: false, () =>
            MenuRaceSelectMachine.RequestBestMachineCashe(course, 0, m_best_machine_preset, best =>
            {
                m_best_machine_preset = best;
                if (best is null)
                {
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BEST_MACHINE_EQUIP_NOT_EXIST");
                    return;
                }
                if (MenuRaceSelectMachine.IsOnMachine(best, current))
                {
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_BEST_BUILD_IS_ON");
                    return;
                }
                MenuPresetQiv.CheckExistPresetParts("TEXT_ID_BEST_MACHINE_EQUIP", best, current.machinePartsSettingList, (parts, lost) =>
                {
                    // Two values decide. No parts but some lost leads to the garage with the lost
                    // ones, and neither ends it here. Both together equip at once, while parts
                    // with nothing lost are equipped only after the player agrees.
                    if (parts is null)
                    {
                        if (lost is not null)
                            MenuInventoryGarageTop.ChangeScene(
                                manager: null,
                                new() { EntranceType = MenuInventoryGarageTop.EntranceType.RacePvpEntry, PrevManager = m_pvp_manager },
                                lost
                            );
                    }
                    else if (lost is not null)
                        Equip(course, parts);
                    else
                        MenuPresetQiv.InstantiatePresetDialog(
                            "TEXT_ID_BEST_MACHINE_EQUIP",
                            "TEXT_ID_BEST_MACHINE_CONFIRM_EQUIP",
                            nodata: "",
                            best,
                            qiv_info_manager: null,
                            yes =>
                            {
                                if (yes)
                                    Equip(course, parts);
                            }
                        );
                });
            })
        );
    }

    private void Equip(int course, List<MachinePartsSetting> parts)
    {
        CacheDataHolder.BestMachine.Touch(course);
        // The parts go into the setting without a lent body, since what is sent below is saved to
        // the player's own machine slot.
        if (MenuPvpRaceSelectMachineManager.GetNoRentalBodyMachineSetting() is not { } setting)
            return;
        setting.machinePartsSettingList = parts;
        // Comes before the list is read for the request, so what is sent is the list as the
        // setting holds it after this check.
        ModelMachine.CheckTestParts(setting);
        var garage = MenuPitboxManager.Instantiate();
        garage.SceneObject = m_scene_object;
        garage.RequestMachineUpdateSetting(
            MenuUtility.SelectMachineSlotIndex,
            setting.machinePartsSettingList,
            flag_synchronize_machine: true,
            answer =>
            {
                // The answer may arrive when the screen is gone. Then, or when nothing was saved,
                // there is no sound and no redraw.
                if (!answer.is_saved || IsDestroyed)
                    return;
                SoundUtility.PlayMenuSE(OutGame_SE.Setting_Compile_Compose_Sound);
                UpdateSelfBodyAndRentalBodyButton();
            }
        );
    }
}
