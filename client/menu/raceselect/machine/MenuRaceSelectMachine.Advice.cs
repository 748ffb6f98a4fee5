/*
 * Adds three kinds of help to the machine screen. The best build is read from the device by
 * RequestBestMachineCashe, compared by IsOnMachine and put on by Equip, which changes the model
 * first and saves afterwards. Advice opens by itself through setupAdvice or on a tap, and
 * saveWorldPregressNoOpenedAdvice remembers how far along the world it has been told. Lessons
 * start in executeTutorial, which picks one for the selected stage or hides those that don't fit.
 * Changes to the machine end in updateView, so that the screen matches what is stored.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// The best build for the course, the advice of a stage, and a beginner's lessons.
public sealed partial class MenuRaceSelectMachine
{
    private const int BEGINNER_MOTOR = 13100300,
        CUSTOMIZE_STAGE = 190102,
        ROLLER_STAGE = 100102,
        INDUCE_STAGE = 100110;
    /// <summary>
    /// Pairs each lesson with the stage that teaches it. executeTutorial goes through them in this
    /// order and takes the first that fits.
    /// </summary>
    private static readonly (int tutorial, int stage)[] TutorialBegginerInfoList =
    [
        (Definitions.Tutorial.CUSTOMIZE, CUSTOMIZE_STAGE),
        (Definitions.Tutorial.ROLLER_SETTING, ROLLER_STAGE),
        (Definitions.Tutorial.INDUCE_SETTING, INDUCE_STAGE),
    ];

    /// <summary>
    /// Handed back to RequestBestMachineCashe so that a second tap needs no reading. A null answer
    /// isn't remembered as such and is read again next time.
    /// </summary>
    private List<PartsPresetData>? m_best_machine_preset;

    public void OnClickedButtonBestMachine()
    {
        if (
            m_manager?.CheckBestMachine() != true
            || m_machine_slot is not { Manager: { } garage }
            || MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex) is not { } current // the one in sight wears its look
        )
            return;
        RequestBestMachineCashe(Kind.BestMachineCourse, Kind.BestMachineStationRace, m_best_machine_preset, best =>
        {
            m_best_machine_preset = best;
            if (best is null)
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_BEST_MACHINE_EQUIP_NOT_EXIST");
            else if (IsOnMachine(best, current))
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UI_BEST_BUILD_IS_ON");
            else
                MenuPresetQiv.CheckExistPresetParts("TEXT_ID_BEST_MACHINE_EQUIP", best, current.machinePartsSettingList, (parts, lost) =>
                {
                    // The two results make four cases. Neither: nothing happens. Lost parts alone:
                    // the garage opens for them. Parts and lost parts: they are put on at once.
                    // Parts alone: the preset dialog asks first.
                    if (parts is null)
                    {
                        if (lost is not null)
                            MenuInventoryGarageTop.ChangeScene(
                                garage,
                                new() { EntranceType = MenuInventoryGarageTop.EntranceType.RaceEntry, PrevManager = m_manager },
                                lost
                            );
                    }
                    else if (lost is not null)
                        Equip(garage, current, parts);
                    else
                        MenuPresetQiv.InstantiatePresetDialog(
                            "TEXT_ID_BEST_MACHINE_EQUIP",
                            "TEXT_ID_BEST_MACHINE_CONFIRM_EQUIP",
                            nodata: "",
                            best,
                            garage.QivInfoManager,
                            yes =>
                            {
                                if (yes)
                                    Equip(garage, current, parts);
                            }
                        );
                });
        });
    }

    internal static bool IsOnMachine(List<PartsPresetData> build, MachineSetting machine) =>
        build
            .Where(static part => part.instanceItemId > 0)
            .Select(static part => (part.positionId, part.instanceItemId))
            .ToHashSet()
            .SetEquals(
                machine
                    .machinePartsSettingList.Where(static part =>
                        part.parts is { instanceId: > 0 } && !MenuUtility.IsVisualPartsPosition(part.positionId)
                    )
                    .Select(static part => (part.positionId, part.parts!.instanceId))
            );

    private void Equip(MenuPitboxManager garage, MachineSetting current, List<MachinePartsSetting> parts)
    {
        // Picks the cache by the same rule as the reading does: a station race id other than 0
        // goes before the course.
        if (Kind.BestMachineStationRace is not 0 and var race)
            CacheDataHolder.BestMachineUgc.Touch(race);
        else
            CacheDataHolder.BestMachine.Touch(Kind.BestMachineCourse);
        // Works on a copy, so current keeps its parts if the save fails.
        MachineSetting copy = current.DeepClone()!;
        copy.machinePartsSettingList = parts;
        ModelMachine.CheckTestParts(copy);
        // The save is sent from the model's callback, so the new parts are in sight before the
        // request goes out. Without a machine slot nothing is sent.
        m_machine_slot
            .OrNull()
            ?.ChangeMachineSetting(copy, _ =>
                garage.RequestMachineUpdateSetting(
                    MenuUtility.SelectMachineSlotIndex,
                    copy.machinePartsSettingList,
                    flag_synchronize_machine: true,
                    answer =>
                    {
                        // When the save fails, the model already wears the new parts and has to be
                        // put back to the stored setting.
                        if (answer.is_saved)
                        {
                            SoundUtility.PlayMenuSE(OutGame_SE.Setting_Compile_Compose_Sound);
                            updateView();
                        }
                        else if (MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex) is { } stored)
                            m_machine_slot.OrNull()?.ChangeMachineSetting(stored, _ => updateView()); // that one will race
                    }
                )
            );
    }

    /// <summary>
    /// Reads the build that was fastest here from the device; one that is known already is answered at once. How it looked doesn't count.
    /// </summary>
    public static void RequestBestMachineCashe(
        int course_id,
        long ugc_id,
        List<PartsPresetData>? best_machine_preset,
        Action<List<PartsPresetData>?> on_finished
    )
    {
        SceneStock.GetActiveSceneObject()?.StartRoutine(Read());

        IEnumerator Read()
        {
            // With a known build, or with both ids 0, nothing is read and the argument itself is
            // the answer.
            if (best_machine_preset is null && (course_id != 0 || ugc_id != 0))
            {
                BestMachineSettingRequest? reading =
                    ugc_id != 0
                        ? CacheDataHolder.BestMachineUgc.GetBestMachineUgcSetting(ugc_id)
                        : CacheDataHolder.BestMachine.GetBestMachineSetting(course_id);
                // Waits across frames without blocking. A null request ends the loop at once and
                // leads to a null answer.
                while (reading is { IsCompleted: false })
                    yield return null;
                best_machine_preset = reading?.Setting?.m_machine_setting_parts_list;
                // IsOnMachine leaves out the machine's visual parts, so any left in the build
                // would make the two differ for good.
                best_machine_preset?.RemoveAll(static part => MenuUtility.IsVisualPartsPosition(part.positionId));
            }
            on_finished.SafeInvoke(best_machine_preset);
        }
    }

    // Advice

    /// <summary>Only single stages of the world have advice and lessons.</summary>
    private MenuWorldManager? Adviser =>
        m_manager is { SelectRaceType: RaceType.World, PrevManager: MenuWorldManager world } ? world : null;
    /// <summary>
    /// Null for kinds other than WorldRace and its series; the advice then neither opens by itself
    /// nor saves progress.
    /// </summary>
    private Protocol.Master.RaceWorldStageMaster? StageMaster => (Kind as WorldRace)?.StageMaster;

    /// <summary>By itself with a step forward in the world, when the course is of another kind than the map's earlier ones.</summary>
    private void setupAdvice()
    {
        // A running lesson goes first, so the advice doesn't open over it.
        if (Adviser is not { SelectStageData: { raceAdviceId: > 0 and var advice } } world || MenuTutorialManager.GetActiveTutorialId() > 0)
            return;
        if (!RaceUtility.IsAutoAdviceDialog()) // he has said so in the list of advice
            return;
        int told = LocalData.GetInstance()?.WorldProgressNoOpenedAdvice ?? 0;
        // With 12 as the progress told, a stage numbered 12 or lower stays silent and 13 goes on.
        // Stages without a number above 0 don't count as a step forward.
        if (StageMaster is not { progressNo: > 0 } stage || told >= stage.progressNo)
            return;
        // Looks for a stage numbered 1 up to the progress told that shares this advice. With 12
        // told, stage 13 stays silent if stage 8 has the same advice id. A missing stage list
        // counts as not known, so the advice opens.
        bool is_known =
            world.StageList?.Exists(one =>
                one.raceAdviceId == advice
                && MasterDataHolder.RaceWorldStage?.GetWorldStage(one.raceWorldStageId) is { progressNo: > 0 } earlier
                && earlier.progressNo <= told
            ) == true;
        if (!is_known)
            OpenAdvice();
    }

    private void OpenAdvice()
    {
        if (Adviser is not { SelectStageData: { } stage } world)
            return;
        if (world.SelectStageAdviceData is { } known)
            ShowAdvice([known]);
        else
            world.RequestGetAdvice(stage.raceAdviceId, is_known =>
            {
                // A failed request shows nothing and saves nothing, so the advice can still come
                // up later. After a success the data is expected on the world manager.
                if (!is_known)
                    return;
                ShowAdvice([world.SelectStageAdviceData!]);
                saveWorldPregressNoOpenedAdvice();
            });
    }

    /// <summary>Who asks also hears which own part would help most here.</summary>
    public void OnClickedButtonAdvice()
    {
        if (
            Adviser is not { SelectStageData: { } stage } world
            || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine
        )
            return;
        world.RequestPartsAdvice(stage.raceAdviceId, stage.raceWorldStageId, machine.machineId, advice =>
        {
            // An empty answer is dropped here, because ShowAdvice reads the first element. The
            // screen may also have been destroyed while the request ran.
            if (advice is not { Count: > 0 } || this == null)
                return;
            ShowAdvice(advice);
            saveWorldPregressNoOpenedAdvice();
        });
    }

    /// <summary>A word on the course is told at once; with parts to put in it is a list.</summary>
    private void ShowAdvice(List<RaceResultAdviceHintsTipsUrl> advice)
    {
        // Matches a list of exactly one entry without a part. Two entries, or one with a part,
        // open the list.
        if (advice is [{ partsAdvice: null } word])
            RaceAdvideDialog.DisplayAdviceTalk(m_scene_object, word, on_finished: null);
        else
            m_scene_object
                .OpenScene(SceneID.RaceAdviceDialog, advice, new List<string> { advice[0].titleTextId })
                .AddFinishedEvent(answer =>
                {
                    // The answer true means that the machine has to be read again: it is
                    // synchronised first, then the model is rebuilt from the stored setting and
                    // the view last.
                    if (answer is true && this != null)
                        MenuUtility.WaitSynchronizeMachine(m_scene_object, flag_set_dirty: true, () =>
                            m_machine_slot
                                .OrNull()
                                ?.ChangeMachineSetting(MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex), _ =>
                                    updateView()
                                )
                        );
                });
    }

    private void saveWorldPregressNoOpenedAdvice()
    {
        if (
            StageMaster is not { progressNo: > 0 } stage
            || LocalData.GetInstance() is not { } settings
            || settings.WorldProgressNoOpenedAdvice >= stage.progressNo
        )
            return;
        settings.WorldProgressNoOpenedAdvice = stage.progressNo;
        LocalData.Save();
    }

    // Lessons

    /// <summary>Three stages of the beginner's map teach something here. True when a lesson has begun.</summary>
    private bool executeTutorial(SelectDialog? dialog, Footer.SceneNameParam param)
    {
        List<int> ignored = [];
        (int tutorial, int stage) current = default;
        foreach ((int tutorial, int stage) lesson in TutorialBegginerInfoList)
        {
            // An open dialog rules out all three lessons, so each of them lands in the ignored
            // list.
            if (dialog is null && checkTutorialBeginnerStage(lesson.tutorial, lesson.stage))
            {
                current = lesson;
                break;
            }
            ignored.Add(lesson.tutorial);
            // The induction leads up to the customize lesson, so it is held back along with it.
            if (lesson.tutorial == Definitions.Tutorial.CUSTOMIZE)
                ignored.Add(Definitions.Tutorial.CUSTOMIZE_INDUCTION);
        }
        var lessons = MenuTutorialManager.GetInstance();
        // The lesson needs the beginner's motor on the machine. If it isn't there as it came, the
        // induction runs instead and offers the way to the tune-up screen, where it can be put in.
        if (current.tutorial == Definitions.Tutorial.CUSTOMIZE && !checkTutorialCustomizeBeginnerMotor())
        {
            bool has_begun = MenuTutorialManager.ExecuteTutorial(
                (_, _, _, _) => OfferTuneUp(),
                dialog: null,
                Footer.SceneNameParam.Invalid,
                Definitions.Tutorial.CUSTOMIZE_INDUCTION
            );
            // Only the offer was made, so no lesson is left marked as active.
            lessons.ActiveTutorialId = 0;
            lessons.ActiveDataId = 0;
            return has_begun;
        }
        // With no lesson chosen, current.tutorial is 0 and the ignored list goes along, so that
        // none of the three starts in the wrong place. With one chosen, its id is passed and the
        // list is null.
        bool result = MenuTutorialManager.ExecuteTutorial(
            (button_id, arrow_position, arrow_type, _) =>
            {
                // A tap on the arrow looks for the next lesson, this time without a dialog.
                MenuTutorialManager.InstantiateViewArrowObject(getButtonObject(button_id, dialog), arrow_position, arrow_type, () =>
                    executeTutorial(dialog: null, Footer.SceneNameParam.Invalid)
                );
                MenuTutorialManager.ClearTutorial(is_cleared =>
                {
                    // The "or" belongs to the pattern, so the test reads as cleared and either of
                    // the two lessons. The customize lesson makes no offer here.
                    if (is_cleared && current.tutorial is Definitions.Tutorial.ROLLER_SETTING or Definitions.Tutorial.INDUCE_SETTING)
                        OfferTuneUp();
                });
            },
            dialog,
            param,
            current.tutorial,
            current.tutorial == 0 ? ignored : null
        );
        if (result && current.tutorial == Definitions.Tutorial.ROLLER_SETTING)
            saveWorldPregressNoOpenedAdvice(); // it says all that the advice would say when he comes back
        if (lessons.ActiveTutorialId == Definitions.Tutorial.STRENGTHEN)
        {
            MenuTutorialManager.ClearUserInfoFlag(Definitions.Tutorial.STRENGTHEN);
            lessons.ActiveTutorialId = 0;
            lessons.ActiveDataId = 0;
        }
        return result;
    }

    private void OfferTuneUp() =>
        MenuUtility
            .InstantiateMessageBoxYesNo("TEXT_ID_TUTORIAL_CHANGE_SCENE_SETTING", yes =>
            {
                if (!yes)
                    return;
                MenuPitboxMachineSlot.GetFacade()?.Manager?.SortInfoManager = new(); // a filter could hide the part that he has heard of
                OpenTuneUp();
            })
            ?.TakeReturn();

    /// <summary>
    /// The cheap tests stand first: a cleared lesson or another stage ends the check before
    /// inventories are searched and machines copied. The roller and customize lessons also need
    /// something to work with, the induce lesson doesn't.
    /// </summary>
    private bool checkTutorialBeginnerStage(int tutorial_id, int world_stage_id) =>
        !MenuTutorialManager.CheckClear(tutorial_id)
        && Adviser?.SelectStageData?.raceWorldStageId == world_stage_id
        && tutorial_id switch
        {
            Definitions.Tutorial.ROLLER_SETTING => HasBetterRollersWrapped,
            Definitions.Tutorial.CUSTOMIZE => HasBeginnerMotor,
            _ => true,
        };

    /// <summary>Whoever has unwrapped or recycled them needs no word about them, nor whose machine has better ones.</summary>
    private static bool HasBetterRollersWrapped =>
        MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex) is { } machine
        && UserDataHolder.ItemListUnopenedParts.Any(item =>
            item.quantity > 0
            && ItemID.GetSubCategory(item.itemId) == Definitions.Item.SUB_CATEGORY_UNOPENED_ROLLER
            && ImprovesRollers(machine, new() { partsId = MenuUtility.ConvertUnopenedPartsIDtoPartsID(item.itemId), rarity = item.rarity })
        );

    private static bool ImprovesRollers(MachineSetting machine, MachineParts roller)
    {
        int score = MenuPitboxMachineSlot.TotalOf(machine);
        // Tries the new roller in each place that holds a roller, one place at a time. From a
        // total of 1000, one place that gives 1001 is enough; an equal total is no gain.
        return machine.machinePartsSettingList.Exists(old =>
        {
            if (ItemID.GetSubCategory(old.parts?.partsId ?? 0) != Definitions.Item.SUB_CATEGORY_PARTS_ROLLER)
                return false;
            // A fresh copy for each place keeps the trials from adding up and the given machine
            // unchanged. The position comes from the same list, so the search in the copy finds
            // it.
            MachineSetting changed = machine.DeepClone()!;
            changed.machinePartsSettingList.Find(one => one.positionId == old.positionId)!.parts = roller;
            return MenuPitboxMachineSlot.TotalOf(changed) > score;
        });
    }

    /// <summary>Wrapped, or without an effect yet; whoever has recycled it can't put it in.</summary>
    private static bool HasBeginnerMotor =>
        UserDataHolder.ItemListParts.Any(static part => part is { itemId: BEGINNER_MOTOR, customizeList: not { Count: > 0 } })
        || UserDataHolder.ItemListUnopenedParts.Any(static item =>
            item is { itemId: Definitions.Tutorial.TUTORIAL_CUSTOMIZE_UNOPENED_ITEM_ID, quantity: > 0 }
        );

    /// <summary>The motor that the lesson speaks of is on the machine, as it came.</summary>
    private static bool checkTutorialCustomizeBeginnerMotor()
    {
        // A cleared lesson needs no motor, whatever is on the machine.
        if (MenuTutorialManager.CheckClear(Definitions.Tutorial.CUSTOMIZE))
            return false;
        MachinePartsSetting? motor = MenuUtility
            .GetMachine(MenuUtility.SelectMachineSlotIndex)
            ?.machinePartsSettingList.Find(static part => part.positionId == PositionId.MOTOR);
        // The part on the machine is looked up by its instance among the owned parts, since the
        // item id and the effects are read from there. A null list and an empty one both count as
        // no effect.
        return motor?.parts is { } parts
            && UserDataHolder.ItemListParts.GetItemDataByInstanceID(parts.instanceId) is { itemId: BEGINNER_MOTOR } owned
            && owned.customizeList is not { Count: > 0 };
    }

    private GameObject? getButtonObject(int button_id, SelectDialog? dialog) =>
        button_id switch
        {
            Definitions.Button.FUNC_YES => dialog.OrNull()?.GetButtonObject(button_id),
            Definitions.Button.FUNC_USE_BUTTERY => m_obj_battery,
            Definitions.Button.FUNC_MACHINE_SETTING => m_obj_setting,
            ENTRY_BUTTON => m_obj_entry,
            _ => null,
        };

    private const int ENTRY_BUTTON = 20003;
}
