/*
 * Takes the selected machine from the decide button to the start of a race. OnClickedButtonDecide
 * checks its parts, records an entry in the manager and passes it to Kind.Enter together with this
 * object, through which the internal execute methods can be reached. Those for the season cup,
 * friend matches and the world check rules or time, ask the player, send the request and move on
 * to the next scene. They share the manager's entry info: a refusal or a declined friend or world
 * question clears it, so that the next press of the button begins afresh.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;
using Item = Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Enters the chosen machine: the checks, the question and the request of each kind of race. Then the road goes on.
public sealed partial class MenuRaceSelectMachine
{
    private const int BADGE_CUP = 1;

    public void OnClickedButtonDecide()
    {
        if (m_manager is null || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
            return;
        if (!RaceUtility.IsValidAccessoryPartsSetting(machine.machinePartsSettingList))
            MenuUtility.InstantiateMessageBoxOk("TEXT_ID_ERROR_INVALID_PARTS_SETTING", flag_error_se: true);
        else if (!RaceUtility.HasRequirePartsSetting(machine.machinePartsSettingList))
            MenuUtility.InstantiateMessageBoxOk(MenuUtility.GetTextIncomplete(machine.machinePartsSettingList), flag_error_se: true);
        else
        {
            // Recorded only after both parts checks have passed, so a machine with invalid or
            // incomplete parts leaves no entry behind. The battery is settled here as well: later
            // steps compare BatteryItemId with BatteryItemIdPower to learn which one was taken.
            m_manager.AddEntryInfo(
                MenuUtility.SelectMachineSlotIndex,
                m_manager.UsesBattery ? BatteryItemIdPower : Item.MACHINE_BATTERY_ITEM_ID
            );
            Enter(m_manager);
        }
    }

    /// <summary>
    /// Finds the machine again by the slot stored in the entry, not by the current selection. If
    /// that slot yields no machine, the entry is cleared, as nothing would carry it further.
    /// </summary>
    private void Enter(MenuRaceSelectManager manager)
    {
        if (manager.Kind.Entered is not { } entry)
            return;
        if (MenuUtility.GetMachine(entry.MachineSlot) is { } machine)
            manager.Kind.Enter(this, entry, machine);
        else
            manager.ClearEntryInfo();
    }

    /// <summary>
    /// Requests the next scene from the manager alone, without entry info, and only then closes the
    /// machine scene. Whatever the next scene needs must therefore be set on the manager before
    /// this call.
    /// </summary>
    private void GoOn(
        MenuRaceSelectManager manager,
        RaceType type,
        MenuRaceSelectAutoPlay.AutoModeType mode = MenuRaceSelectAutoPlay.AutoModeType.None
    )
    {
        MenuRaceSelectManageScene.ChangeScene(manager, type, entry_info: null, prev_manager: null, mode);
        m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
    }

    /// <summary>
    /// Subtracts nothing itself: it marks the power battery's item as changed. An entry with the
    /// other battery item passes through without effect.
    /// </summary>
    private static void SpendBattery(EntryInfo entry)
    {
        if (entry.BatteryItemId == BatteryItemIdPower)
            MenuUtility.SetDirty(BatteryItemIdPower);
    }

    /// <summary>
    /// Runs on_not_violate at once, before returning, when there are no regulation categories, and
    /// otherwise only when the answer arrives. Callers must put everything that depends on the
    /// check into the callback, not after the call.
    /// </summary>
    private void checkRegulation(string race_unique_id, long machine_id, Action on_not_violate)
    {
        if (GetRegulationCategoryList() is not { Count: > 0 })
            on_not_violate();
        else
            m_manager!.RequestRaceRegulationCheck(race_unique_id, machine_id, result =>
            {
                if (result is { isViolateRegulation: true })
                    Refuse();
                else
                    on_not_violate();
            });
    }

    private void Refuse()
    {
        InstantiateViolateRegulationDialog();
        m_manager!.ClearEntryInfo();
    }

    /// <summary>
    /// Only shows the notice and leaves the entry alone; Refuse adds the clearing. The second
    /// button leads to the race info, where the player can read the rules.
    /// </summary>
    public void InstantiateViolateRegulationDialog()
    {
        SelectDialog? notice = MenuUtility.InstantiateMessageBox(
            "TEXT_ID_VIOLATE_REGULATION",
            "TEXT_ID_ATTENTION_REGULATION",
            flag_message_center: false,
            "TEXT_ID_OK",
            on_main: null,
            "TEXT_ID_RACE_INFO",
            instantiateRaceInfoDialog,
            flag_error_se: true
        );
        notice?.TakeReturn();
        notice?.CloseOnEscape();
    }

    /// <summary>
    /// Reports through on_finished in either case: immediately with ERROR_RESULT if the slot has no
    /// machine, otherwise with the code of the answer. On success the machine list is marked as
    /// changed and the entry removed before the callback runs. On failure the entry stays, so the
    /// callback has to clear it.
    /// </summary>
    private void requestEntryRace(RaceInfo? race_info, EntryInfo entry_info, int level, Action<int> on_finished)
    {
        if (MenuUtility.GetMachine(entry_info.MachineSlot) is not { } machine)
        {
            on_finished(ErrorCode.ERROR_RESULT);
            return;
        }
        m_manager!.RequestEntryRace(race_info, machine.machineId, entry_info.BatteryItemId, level, code =>
        {
            if (code == ErrorCode.SUCCESS_RESULT)
            {
                UserDataHolder.MachineList.SetDirty();
                m_manager.RemoveEntryInfo(entry_info);
            }
            on_finished(code);
        });
    }

    // The season cup: the machine runs all races to come by itself.

    internal void executeAutoEntry(MenuRaceSelectManager manager, EntryInfo entry, Machine machine)
    {
        if (manager.SelectRaceInfo is not { } race)
            return;
        // Three steps hang on each other: the regulation check, the request for the machine
        // entered so far, and the dialog that gets both machines. The new setting is built only
        // when the second answer is in, so the slot may have become empty by then; in that case
        // the entry is dropped.
        checkRegulation(race.raceUniqueId, machine.machineId, () => manager.RequestOfficialAutoEntryMachineInfo(
                (old_machine, customizes, over_limit) =>
                {
                    if (MenuUtility.CreateMachineSetting(entry.MachineSlot) is not { } new_setting)
                    {
                        manager.ClearEntryInfo();
                        return;
                    }
                    var arg = new MenuRaceSelectAutoEntryDialog.Arg(
                        new_setting,
                        MenuUtility.CreateMachineSetting(old_machine),
                        customizes,
                        old_machine?.addParamItemIdList,
                        parent: null,
                        over_limit
                    );
                    // No old machine means a first entry, which SaveAutoEntry treats differently.
                    // The id is taken from the setting, so saving doesn't need the entry info any
                    // more.
                    arg.OnExecute.AddListener(() => SaveAutoEntry(manager, new_setting.machineId, old_machine is null));
                    MenuRaceSelectAutoEntryDialog.Instantiate(arg);
                }
            ));
    }

    private void SaveAutoEntry(MenuRaceSelectManager manager, long machine_id, bool is_first)
    {
        // Touches local data only on a first entry with the flag still set; replacing a machine or
        // entering with the flag already off writes nothing.
        if (is_first && LocalData.GetInstance() is { FlagNotConfirmSeasonRace: true } settings)
        {
            settings.FlagNotConfirmSeasonRace = false;
            LocalData.Save();
        }
        // Can go before the request because machine_id is already in hand, and no branch of the
        // answer has to clear the entry again.
        manager.ClearEntryInfo();
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Entry_Decide);
        manager.RequestOfficialAutoEntrySave(machine_id, is_saved =>
        {
            if (!is_saved)
            {
                if (manager.Kind.TimeToEnter <= 0)
                    manager.Kind.GoBack(); // the season's last race has run in the meantime: the cup says when the next one begins
                return;
            }
            manager.EntryCutinFlag = true;
            // Who enters for the first time gets a race that was in no list before, and each its reminder.
            manager.RequestSeasonRaceList(_ => GoOnEntered(manager));
        });
    }

    private void GoOnEntered(MenuRaceSelectManager manager)
    {
        Footer.GetFacade()?.RemoveBadgeCache(Definitions.Button.FOOTER_GREAT_PRIZE_OFFICIAL_CUP, BADGE_CUP);
        GoOn(manager, RaceType.SeasonCup);
    }

    // Friends

    internal void executeFriendMatchEntry(MenuRaceSelectManager manager, EntryInfo entry)
    {
        // Checked before the question, so nobody confirms an entry to a race whose time has run
        // out: at 0 seconds the entry is dropped and the message's button closes this menu, at 1
        // the question still appears.
        if (manager.GetRaceStartTimeLimitSecond() <= 0)
        {
            manager.ClearEntryInfo();
            TellThatItIsOver();
            return;
        }
        SelectDialog? question = MenuUtility.InstantiateMessageBoxYesNo(
            "TEXT_ID_CONFIRM_ENTRY",
            yes =>
            {
                if (!yes)
                {
                    manager.ClearEntryInfo();
                    return;
                }
                SpendBattery(entry);
                SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Entry_Decide);
                requestEntryRace(manager.SelectRaceInfo, entry, 1, code =>
                {
                    if (code == ErrorCode.SUCCESS_RESULT)
                    {
                        // No clearing here: requestEntryRace has already removed the entry on
                        // success.
                        GoOn(manager, manager.SelectRaceType);
                        RememberRoom(manager);
                        return;
                    }
                    manager.ClearEntryInfo();
                    // With either of these two codes the room is of no more use, so the player
                    // leaves it and this scene closes. After other failures the menu stays open
                    // and another attempt can be made.
                    if (code is not (ErrorCode.GAME_RACE_NOT_FOUND_FRIEND_ROOM or ErrorCode.GAME_RACE_REACHED_ENTRY_NUM_UPPER_LIMIT))
                        return;
                    new FriendRace(manager).LeaveRoom();
                    m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
                });
            },
            flag_main_se: false
        );
        question.OrNull()?.TakeReturn();
    }

    private void TellThatItIsOver(string message = "TEXT_ID_RACE_EXPIRATION") =>
        MenuUtility.InstantiateMessageBoxOk(message, OnClickedButtonClose, flag_error_se: true);

    /// <summary>
    /// Compares code and id as a pair, so LocalData.Change is called only if at least one differs.
    /// With 12 and "a" kept, entering 12 and "a" again changes nothing, while 13 and "a" stores
    /// both values.
    /// </summary>
    private static void RememberRoom(MenuRaceSelectManager manager)
    {
        (int code, string race) room = (manager.SelectFriendMatchRaceRoomCode, manager.SelectFriendMatchRaceUniqueId ?? "");
        if (LocalData.GetInstance() is { } kept && (kept.RaceFriendRoomCode, kept.RaceFriendUniqueId) != room)
            LocalData.Change(settings => (settings.RaceFriendRoomCode, settings.RaceFriendUniqueId) = room);
    }

    // The world

    internal void executeWorldEntry(MenuRaceSelectManager manager, MenuWorldManager? world, EntryInfo entry, Machine machine)
    {
        if (world is null || manager.SelectRaceInfo is not { } race)
            return;
        // Set before the world builds its dialog, and written on each attempt, so that a choice
        // from an earlier one doesn't linger.
        world.HasTakenBattery = entry.BatteryItemId == BatteryItemIdPower;
        checkRegulation(race.raceUniqueId, machine.machineId, () =>
        {
            SelectDialog? question = world.InstantiateEntryDialog(flag_retry: false, manager.SelectAutoModeType, yes =>
                EnterStage(manager, world, race, entry, yes)
            );
            if (question is not null)
                executeTutorial(question, Footer.SceneNameParam.Invalid);
        });
    }

    /// <summary>
    /// Handles both answers to the world's question. After a no, the time left decides: at 0
    /// seconds the menu closes, from 1 second on it is only redrawn, since the player may still
    /// enter.
    /// </summary>
    private void EnterStage(MenuRaceSelectManager manager, MenuWorldManager world, RaceInfo race, EntryInfo entry, bool yes)
    {
        if (!yes)
        {
            manager.ClearEntryInfo();
            if (manager.GetRaceStartTimeLimitSecond() < 1)
                OnClickedButtonClose();
            else
                updateView();
            return;
        }
        SpendBattery(entry);
        // Only a positive item id counts as a cost; for others there is no item to mark as
        // changed.
        if (MenuWorldManager.GetConsumeItemId(world.SelectMapData) is > 0 and var cost)
            MenuUtility.SetDirty(cost);
        // a series is entered stage by stage on the way
        if (world.SelectStageData is null)
            MenuRaceSelectManageScene.ChangeScene(manager, manager.SelectRaceType);
        else
            requestEntryRace(race, entry, world.SelectStageLevel, code =>
            {
                if (code == ErrorCode.SUCCESS_RESULT)
                {
                    // The auto mode has to be handed on explicitly, as GoOn would otherwise fall
                    // back to None.
                    GoOn(manager, manager.SelectRaceType, manager.SelectAutoModeType);
                    return;
                }
                manager.ClearEntryInfo();
                // This code means the buffs no longer match, so the selection is fetched anew and
                // the view redrawn when it has arrived. Other failures only clear the entry.
                if (code == ErrorCode.GAME_RACE_WORLD_UNMATCHED_BUFFS)
                    world.RefleshSelectInfo(_ => updateView(), 0, 0, 0);
            });
    }
}
