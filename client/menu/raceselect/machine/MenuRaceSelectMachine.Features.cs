/*
 * Carries entries into player cups, course test runs, team races and station races, each in an
 * execute method that checks, asks, sends a request and changes the scene on its answer. The
 * manager's entry info is shared by these paths; values needed later are kept in parameters or
 * locals, because some methods clear it before the player has answered. GoOn, Refuse and
 * SpendBattery of the same class finish the paths. Team battles also keep a start lane in a field,
 * which is loaded before the dialog opens and changed only after the server has accepted a new
 * one.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

// Entries of the races that players' cups, the course editor, teams and stations begin.
public sealed partial class MenuRaceSelectMachine
{
    /// <summary>
    /// Real lanes count from 1, which leaves 0 free to mean a random one in the stored choice, the
    /// buttons and the text ids.
    /// </summary>
    private const int RANDOM_LANE = 0;

    /// <summary>The start lane of team battles that was chosen last.</summary>
    private int m_select_lane_no = 1;

    /// <summary>
    /// Copies the accepted entry's category and ids into the race object in place, so whoever holds
    /// the same RaceInfo sees them. Without a race it does nothing.
    /// </summary>
    private static void TakeEntry(RaceInfo? race, RaceEntry entry)
    {
        if (race is not null)
        {
            race.raceCategory = entry.raceCategory;
            race.id = entry.raceEntryId;
            race.raceUniqueId = entry.raceUniqueId;
        }
    }

    // A player's cup

    internal void executeUserCupEntry(MenuRaceSelectManager manager, MenuUserCupManager? cups, EntryInfo entry)
    {
        // Needs both an open cup and a machine in the entry's slot. If either is missing, the
        // entry is cleared, because no later step could complete it.
        if (cups is not { UserCupEnterHome: { } cup } || MenuUtility.CreateMachineSetting(entry.MachineSlot) is not { } setting)
        {
            manager.ClearEntryInfo();
            return;
        }
        cups.RequestRaceUserCupCheckMachine(cup.userCupId, (int)setting.machineId, result =>
        {
            if (result is null)
                return;
            // Rules come before time: a machine that breaks the rules gets that notice even if the
            // cup has closed meanwhile.
            if (result.violatingPartsTypeList.Count > 0)
                Refuse();
            else if (manager.GetRaceStartTimeLimitSecond() <= 0)
            {
                manager.ClearEntryInfo();
                // Whoever is in the cup has only come too late for another machine.
                TellThatItIsOver(cup.GetMyEntry() is null ? "TEXT_ID_RACE_EXPIRATION" : "TEXT_ID_ENTRY_HOME_ENTRY_TEXT_3");
            }
            else
            {
                // Null for a newcomer. The dialog then gets no earlier machine and a limit count
                // of 0; otherwise it gets the machine already in the cup with its customizing,
                // next to the new one.
                UserCupEntry? own = cup.GetMyEntry();
                var arg = new MenuRaceSelectAutoEntryDialog.Arg(
                    setting,
                    MenuUtility.CreateMachineSetting(own?.machine),
                    own?.customizeInstanceList,
                    own?.machine?.addParamItemIdList,
                    parent: null,
                    own?.styleLevelLimitCount ?? 0
                );
                // The id comes from the setting made above, so the later steps still know the
                // machine after requestRaceUserCupEntry has cleared the entry.
                arg.OnExecute.AddListener(() => AskForFee(manager, cups, cup, (int)setting.machineId));
                MenuRaceSelectAutoEntryDialog.Instantiate(arg);
            }
        });
    }

    private void AskForFee(MenuRaceSelectManager manager, MenuUserCupManager cups, UserCup cup, int machine_id)
    {
        // Asks only if there is something to pay: a cup already entered, an own cup and a fee with
        // quantity 0 go straight to the request. With a fee of 300 a newcomer sees the question,
        // and the request is sent only on yes.
        if (cup.isEntryTournament || cup.isOwner || cup.entryFee is not { quantity: > 0 } fee)
        {
            requestRaceUserCupEntry(manager, cups, cup, machine_id);
            return;
        }
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        MenuUtility
            .InstantiateMessageBoxYesNo(
                TextTable.GetText("TEXT_ID_ENTRY_HOME_COIN_CONFRMATION", fee.quantity.ToCommaString()),
                yes =>
                {
                    if (yes)
                        requestRaceUserCupEntry(manager, cups, cup, machine_id);
                },
                "TEXT_ID_AUTO_ENTRY"
            )
            ?.AddPartsObj(
                GatsLayout.Instantiate(
                    new GatsLayout.Arg(fee.itemId, fee.quantity, fee.quantity, flag_text_color_white: true, parent: null)
                )
            );
    }

    private void requestRaceUserCupEntry(MenuRaceSelectManager manager, MenuUserCupManager cups, UserCup cup, int machine_id)
    {
        // Held in a local so that the answer is written to the choice this request was made for,
        // even if the manager of the cups has another one by then.
        if (cups.RaceSelectInfo is not { } choice)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Entry_Decide);
        manager.ClearEntryInfo();
        cups.RequestRaceUserCupEntryRace(cup.userCupId, machine_id, made =>
        {
            // Stays non-null even without an entry, for which an empty one is put in. GoOn runs in
            // both cases; the ids, the fee and the cut-in depend on a real entry.
            choice.CupRaceEntry = made ?? new UserCupRaceEntry();
            if (made is not null)
            {
                if (manager.SelectRaceInfo is { } race)
                {
                    race.raceCategory = made.raceCategory;
                    race.id = made.raceEntryId;
                    race.raceUniqueId = made.raceUniqueId;
                }
                // Uses the same two exemptions as AskForFee, so the fee's item is marked as
                // changed only for players from whom a fee could be due. Keep both conditions in
                // step.
                if (!cup.isEntryTournament && !cup.isOwner && cup.entryFee is { } fee)
                    MenuUtility.SetDirty(fee.itemId);
                manager.EntryCutinFlag = true;
            }
            GoOn(manager, RaceType.UserCup);
        });
    }

    // The course editor: straight into the race

    internal void executeCourseEditTestRunEntry(MenuRaceSelectManager manager, MenuEditCourseManager? editor)
    {
        if (MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
            return;
        // Works from the selected slot and takes no entry info. The answer itself is the race
        // entry and goes directly to ChangeSceneRace, past the select scene that GoOn would open.
        manager.RequestCourseEditTestRun(editor?.GetCompletedCourse(), machine.machineId, entry =>
        {
            if (entry is null)
                return;
            MenuRaceSelectManageScene.ChangeSceneRace(manager, entry, 1, StartType.Other, on_finished: null);
            m_scene_object.CloseSceneWithTag(SceneID.PitboxMachineSlot);
        });
    }

    // Teams

    internal void executeTeamCourseTimeAttackEntry(MenuRaceSelectManager manager, EntryInfo entry, Machine machine)
    {
        // Having exactly the needed amount is enough: with a cost of 20, a stock of 20 gets the
        // question, while 19 leads to the stamina dialog.
        if (MenuUtility.GetConsumeItemCount(MenuUtility.ItemIdStamina) < manager.TeamCourseTimeAttackUseStamina)
        {
            OfferStamina(manager, manager.TeamCourseTimeAttackUseStamina);
            return;
        }
        SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_TEAM_TIME_ATTACK_ENTRY_CONFIRM", yes =>
        {
            if (!yes)
                manager.ClearEntryInfo();
            else
                manager.RequestTeamCourseTimeAttack(
                    manager.SelectRaceInfo?.raceUniqueId ?? "",
                    (int)machine.machineId,
                    entry.BatteryItemId,
                    code =>
                    {
                        // The answer brings only a code; the entry itself is read from the
                        // manager. Both must be there, since TakeEntry needs the ids.
                        if (code != ErrorCode.SUCCESS_RESULT || manager.TeamCourseTimeAttackRaceEntry is not { } accepted)
                        {
                            manager.ClearEntryInfo();
                            if (code == ErrorCode.GAME_RACE_NOT_FOUND_RACE)
                                OnClickedButtonClose(); // the team's home shows the course that it has now
                            return;
                        }
                        SpendBattery(entry);
                        // Must come before GoOn, which passes on just the manager: the ids have to
                        // be in its selected race by then.
                        TakeEntry(manager.SelectRaceInfo, accepted);
                        GoOn(manager, RaceType.TeamCourseTimeAttack);
                    }
                );
        });
        dialog.OrNull()?.TakeReturn();
        int cost = manager.TeamCourseTimeAttackUseStamina;
        if (cost > 0)
            dialog.OrNull()?.GetComponentInChildren<QuestionLayout>()?.ShowCost(MenuUtility.ItemIdStamina, cost, cost);
    }

    /// <summary>
    /// Clears the entry first, so after refilling stamina the player presses the decide button
    /// again and gets a new one.
    /// </summary>
    private static void OfferStamina(MenuRaceSelectManager manager, int needed)
    {
        manager.ClearEntryInfo();
        MenuWorldManager.OpenHeaderStaminaDialog(needed, null);
    }

    internal void executeTeamBattleEntry(
        MenuRaceSelectManager manager,
        MenuTeamManager? team,
        EntryInfo entry,
        Machine machine,
        bool is_attack
    )
    {
        if (
            team?.CheckTeamBattlePhaseCloseat(
                is_attack ? MenuTeamManager.TeamBattlePhaseType.Attack : MenuTeamManager.TeamBattlePhaseType.Match
            ) == true
        )
        {
            MenuTeamBattlePhaseInfo.ChangeScene(team, flag_entry_effect: false);
            return;
        }
        // A missing team or battle gives round 0, and the check below stops there. No separate
        // null test is needed.
        int round = team?.TeamBattleTop?.roundId ?? 0;
        string race = team?.TeamBattleCourse?.raceUniqueId ?? "";
        // Cleared before the question, so cancelling needs no cleanup. The entry parameter still
        // holds the battery for the request and for SpendBattery.
        manager.ClearEntryInfo();
        // The && binds tighter than the ||: a round below 1 stops both kinds, a missing race id
        // only the attack. In round 3 without a race id, a test run still goes on.
        if (round < 1 || is_attack && race.Length == 0)
            return;
        openTeamBattleEntryDialog(
            manager,
            is_attack ? "TEXT_ID_TEAM_BATTLE_ATTACK_ENTRY_CONFIRM" : "TEXT_ID_TEAM_BATTLE_ATTACK_TEST_RUN_CONFIRM",
            () =>
            {
                if (is_attack)
                    manager.RequestTeamBattleEntryRace(round, race, machine.machineId, entry.BatteryItemId, Answered);
                else
                    manager.RequestTeamBattleTestRun(round, race, machine.machineId, Answered);
            }
        );

        // Shared by attack and test run. A changed battle phase is tested first and leads to the
        // team's top scene, as this race can't be entered any more. Only an attack sends a
        // battery, so only there is one marked as spent.
        void Answered(int code)
        {
            if (MenuTeamManager.CheckErrorCodeChangeTeamBattlePhase(code))
                MenuTeamTop.ChangeScene(manager: null, flag_auto_home: false);
            else if (code == ErrorCode.SUCCESS_RESULT)
            {
                if (is_attack)
                    SpendBattery(entry);
                GoOn(manager, manager.SelectRaceType);
            }
        }
    }

    /// <summary>Asks before a team battle, with the start lane to choose.</summary>
    private void openTeamBattleEntryDialog(MenuRaceSelectManager manager, string question, Action on_main) =>
        manager.RequestRaceStartLaneList(chosen =>
        {
            if (chosen is null)
                return; // the race may start from another lane than the window would tell
            // The list covers several race categories; the last row for this one counts, and
            // without such a row the lane is 1.
            m_select_lane_no = chosen.startLane.FindLast(static row => row.raceCategoryId == RaceCategory.TEAM_BATTLE_HIJACK)?.startLane
                ?? 1;
            // The first section of the course tells the number of lanes. On three lanes a stored 5
            // becomes RANDOM_LANE, while a stored 3 is kept.
            int lanes = SectionFactory.GetLaneCount(manager.SelectRaceInfo?.course?.sectionList.FirstOrDefault()?.itemId ?? 0);
            if (m_select_lane_no > lanes) // chosen for a wider course; this one leaves it to chance
                m_select_lane_no = RANDOM_LANE;
            if (
                MenuUtility.InstantiateSelectDialog("TEXT_ID_UI_TITLE_ENTER", "TEXT_ID_OK", on_main, "TEXT_ID_CANCEL", on_sub: null)
                is not { } dialog
            )
                return;
            dialog.TakeReturn();
            // Kept in a variable because choosing another lane rewrites this text while the dialog
            // stays open.
            var text = TextLayout.Instantiate(new TextLayout.Arg(Question()));
            dialog.AddPartsObj(text);
            dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
            var choose = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Large, "TEXT_ID_RACE_SELECT_LANE");
            choose.OnExecuteMain.AddListener(() =>
                InstantiateChooseStartLaneDialog(
                    m_select_lane_no,
                    (is_chosen, lane) =>
                    {
                        if (!is_chosen)
                            return;
                        manager.RequestRaceStartLaneSet(RaceCategory.TEAM_BATTLE_HIJACK, lane, answer =>
                        {
                            if (answer is null)
                                return; // the race would start from the lane before
                            // The field has to change before the text does, since Question reads
                            // it anew at each call. OrNull covers a dialog that was closed while
                            // the request was under way.
                            m_select_lane_no = lane;
                            text.OrNull()?.ChangeText(Question());
                        });
                    },
                    parent: null,
                    lanes
                )
            );
            dialog.AddPartsObj(ButtonLayout.Instantiate(choose));

            // The lane's own text is looked up first and then inserted into the question.
            string Question() => TextTable.GetText(question, TextTable.GetText(getStartTestLaneTextID(m_select_lane_no)));
        });

    /// <param name="lanes">Of the course.</param>
    public static SelectDialog? InstantiateChooseStartLaneDialog(
        int select_lane,
        Action<bool, int> on_selected,
        RectTransform? parent,
        int lanes
    )
    {
        // Cancelling reports false with lane 0. As 0 also stands for the random lane, callers must
        // look at the flag before they use the number.
        SelectDialog? dialog = MenuUtility.InstantiateSelectDialog(
            TextTable.GetText("TEXT_ID_CHOOSE_START_LANE_DIALOG_TITLE"),
            text_execute: "",
            on_execute: null,
            "TEXT_ID_CANCEL",
            () => on_selected(false, 0),
            parent: parent
        );
        if (dialog is null)
            return null;
        dialog.AddPartsObj(
            TextLayout.Instantiate(
                new TextLayout.Arg(
                    TextTable.GetText("TEXT_ID_RACE_SELECT_LANE_BODY", TextTable.GetText(getStartTestLaneTextID(select_lane))),
                    flag_center: true
                )
            )
        );
        dialog.AddPartsObj(MenuUtility.InstantiateSpacer());
        // Three lanes give buttons for 1, 2, 3 and then random; a count of 0 leaves only random. A
        // negative count would make Enumerable.Range throw.
        foreach (int lane in Enumerable.Range(1, lanes).Append(RANDOM_LANE))
        {
            var arg = new ButtonLayout.Arg(ButtonLayout.ButtonLayoutType.Normal, TextTable.GetText(getStartTestLaneTextID(lane)));
            // The choice is reported from the callback of Close, not directly from the click. Each
            // pass of the loop has its own lane variable, so each button keeps its own number.
            arg.OnExecuteMain.AddListener(() => dialog.Close(() => on_selected(true, lane)));
            dialog.AddPartsObj(ButtonLayout.Instantiate(arg));
        }
        return dialog;
    }

    /// <summary>
    /// The number becomes part of the text id: lane 2 gives the id that ends in LANE_2. A course
    /// with more lanes therefore needs a text for each.
    /// </summary>
    private static string getStartTestLaneTextID(int lane) =>
        lane == RANDOM_LANE ? "TEXT_ID_CHOOSE_START_LANE_DIALOG_LANE_RANDOM" : "TEXT_ID_CHOOSE_START_LANE_DIALOG_LANE_" + lane;

    // Stations

    internal void executeUgcStationTestRunEntry(MenuRaceSelectManager manager, UgcCreateRace.CreateRaceInfo? create)
    {
        if (create is null || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
            return;
        UgcCreateRace.InstantiateConfirmCreateDialog(create, machine.machineId, (yes, is_against_rules, parts, effects) =>
        {
            if (!yes)
            {
                // A no still brings back the parts and effects from the dialog, and the manager
                // keeps them. The notice about the rules appears only on this path.
                manager.KeepRules(parts, effects);
                if (is_against_rules)
                    InstantiateViolateRegulationDialog();
                manager.ClearEntryInfo();
                return;
            }
            if (create.Course is not { } course)
                return;
            create.MachineSlot = MenuUtility.SelectMachineSlotIndex;
            // The request has two places for a course id and gets 0 in the one that doesn't apply.
            // Course 77 made by another player is sent as 77 and 0, an own one as 0 and 77.
            bool is_own = course.profileId == UserDataHolder.UserInfo.Body.profileId;
            manager.RequestUgcStationTestRunEntryRace(
                machine.machineId,
                is_own ? 0 : course.courseId,
                is_own ? course.courseId : 0,
                create.RegulationGroupIdBody,
                create.RegulationGroupIdMotor,
                create.RegulationGroupIdChassis,
                create.RegulationGroupIdRoller,
                create.RegulationGroupIdBodySkill,
                create.RegulationGroupIdAwakeningSkill,
                code =>
                {
                    if (code == ErrorCode.SUCCESS_RESULT)
                        GoOn(manager, manager.SelectRaceType);
                    else
                        manager.ClearEntryInfo();
                }
            );
        });
    }

    internal void executeUgcStationBattleEntry(MenuRaceSelectManager manager, UgcRaceInfo? race, EntryInfo entry, bool is_free_battle)
    {
        if (race is null || MenuUtility.GetMachine(MenuUtility.SelectMachineSlotIndex) is not { } machine)
            return;
        EntryCost cost = manager.Kind.Cost;
        // Tested before any request and for free battles as well. Both kinds of shortage end with
        // the entry cleared: OfferStamina does it for stamina, the branch below for other items.
        if (MenuUtility.GetConsumeItemCount(cost.Item) < cost.Amount)
        {
            if (MenuUtility.IsStamina(cost.Item))
                OfferStamina(manager, cost.Amount);
            else
            {
                MenuUtility.InstantiateMessageBoxOk(
                    TextTable.GetText("TEXT_ID_WORLD_ERROR_COST", MenuUtility.GetTextLack(cost.Item, cost.Amount))
                );
                manager.ClearEntryInfo();
            }
            return;
        }
        UgcUtility.RequestUgcMachine(race.ugcId, machine.machineId, (code, result) =>
        {
            // The code is looked at before the result, because for a station that has been left
            // neither the rules nor the question matter. The entry is already cleared when this
            // returns.
            if (LeftGoneStation(manager, code))
                return;
            if (result is { isViolateRegulation: true })
                Refuse();
            else if (is_free_battle)
                manager.RequestUgcEntryRace(race.ugcId, machine.machineId, entry.BatteryItemId, Answered);
            else
            {
                // Kept as the text id, since ShowCost below compares it with TELLS_ONLY_COST to
                // choose its last argument.
                string question = StationQuestion(race);
                SelectDialog? dialog = MenuUtility.InstantiateMessageBoxYesNo(question, yes =>
                {
                    if (yes)
                        manager.RequestUgcBattleEntryRace(race.ugcId, machine.machineId, entry.BatteryItemId, Answered);
                    else
                        manager.ClearEntryInfo();
                });
                if (MenuUtility.IsStamina(cost.Item))
                    dialog.OrNull()?.TakeReturn();
                dialog
                    .OrNull()
                    ?.GetComponentInChildren<QuestionLayout>()
                    ?.ShowCost(cost.Item, cost.Amount, cost.Amount, question == TELLS_ONLY_COST ? "" : null);
            }
        });

        // Answers both the free battle and the normal one. LeftGoneStation clears the entry itself
        // when it returns true, so the last branch clears it only for the remaining failures.
        void Answered(int code)
        {
            if (code == ErrorCode.SUCCESS_RESULT)
            {
                SpendBattery(entry);
                GoOn(manager, manager.SelectRaceType);
            }
            else if (!LeftGoneStation(manager, code))
                manager.ClearEntryInfo();
        }
    }

    /// <summary>
    /// Test and cleanup in one: true means the entry is gone and the caller has to stop, false
    /// means nothing was changed and the code is still to be handled.
    /// </summary>
    private static bool LeftGoneStation(MenuRaceSelectManager manager, int code)
    {
        if (!StationBattleRace.HasLeft(code))
            return false;
        manager.ClearEntryInfo();
        return true;
    }

    /// <summary>
    /// Returned by StationQuestion and compared by its caller, so both must use this constant.
    /// </summary>
    private const string TELLS_ONLY_COST = "TEXT_ID_CONFIRM_ENTRY_GACHINKO_LIMITED_STAMINA";

    /// <summary>
    /// The first matching case wins: an event cost, then a station already played in the stamp
    /// rally, then a race played before, and last the first entry. A played race at a station of
    /// the rally thus gets the rally's text. If home or rally data is missing, the comparison with
    /// true fails and the next case is tried.
    /// </summary>
    private static string StationQuestion(UgcRaceInfo race) =>
        StationBattleRace.EventCost(race) is not null ? "TEXT_ID_CONFIRM_ENTRY_OFFICIAL_TOURNAMENT_TICKET"
        : UgcStationDataStockHolder.GetInstance().Home.Body?.stampRally?.playedStationIds.Contains(UgcUtility.GetCurrentStationid()) == true
            ? "TEXT_ID_CONFIRM_ENTRY_UGC_ENTRY_STAMPRALLY_AGAIN"
        : race.isPlay ? TELLS_ONLY_COST
        : "TEXT_ID_CONFIRM_ENTRY_UGC_FIRST_ENTRY_STAMINA";
}
