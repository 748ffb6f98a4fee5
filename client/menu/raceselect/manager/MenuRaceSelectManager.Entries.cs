/*
 * Sends the requests that enter a machine in a race, one API command for each kind, and those that
 * check a machine against the rules. Plain cases go through AskFor, AskForCode or AskWhether,
 * which take the fields, the caller's callback and a step for the answer; methods that need their
 * own handling of failures test CanSend and call Send themselves. Entries end up in
 * WaitingStartRaceEntryList, in UnconfirmedRaceEntryList, in a member for that one kind of race,
 * or only with the caller. The outcome is reported through on_received, not by a return value.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using Item = Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Client.Menu;

// Enters a machine, each kind of race by its own command. Where the accepted entry is kept decides how the road goes on.
public sealed partial class MenuRaceSelectManager
{
    /// <summary>
    /// ACCEPTED is compared with the status of an entry, while the other two are sent as
    /// practiceRaceType. That two of them are 1 has no meaning.
    /// </summary>
    private const int ACCEPTED = 1,
        PRACTICE_ALONE = 1,
        PRACTICE_WITH_OTHERS = 2;

    /// <summary>
    /// Null is passed over, so an answer's entry can be handed in unchecked. The list is made with
    /// its first entry and may be null until then.
    /// </summary>
    private void KeepWaiting(RaceEntry? entry)
    {
        if (entry is not null)
            (WaitingStartRaceEntryList ??= []).Add(entry);
    }

    /// <summary>
    /// Works like KeepWaiting for the other list. Neither looks at the entry's status, so a caller
    /// to whom it matters must test it first.
    /// </summary>
    private void KeepComputed(RaceEntry? entry)
    {
        if (entry is not null)
            (UnconfirmedRaceEntryList ??= []).Add(entry);
    }

    public void RequestEntryRace(RaceInfo? race_info, long machine_id, int battery_item_id, int level, Action<int>? on_received)
    {
        // The caller is told at once, before this method returns, so it is not left waiting for an
        // answer to a request that was not sent.
        if (!CanSend || race_info is null)
        {
            on_received?.Invoke(ErrorCode.ERROR_RESULT);
            return;
        }
        Send(
            Api.RaceEntryRace,
            new()
            {
                raceUniqueId = race_info.raceUniqueId,
                raceCategory = race_info.raceCategory,
                machineId = machine_id,
                batteryItemId = battery_item_id,
                level = level,
                worldBuffList = WorldBuffs,
            },
            answer =>
            {
                // An answer is not yet an entry: if the entry is missing or its status is not 1,
                // nothing is kept and the caller gets ERROR_RESULT.
                bool is_accepted = answer.raceEntry?.status == ACCEPTED;
                if (is_accepted)
                    KeepWaiting(answer.raceEntry);
                on_received.SafeInvoke(is_accepted ? ErrorCode.SUCCESS_RESULT : ErrorCode.ERROR_RESULT);
            },
            failed =>
            {
                // The mark is set only for unmatched buffs during automatic play. The same code in
                // a race entered by hand leaves it false, and the caller gets the code in both
                // cases.
                int code = CodeOf(failed);
                // automatic play tells why it has stopped
                failed.IsToldByCaller = code == ErrorCode.GAME_RACE_WORLD_UNMATCHED_BUFFS && MenuRaceSelectAutoPlay.CheckAutoMode();
                on_received.SafeInvoke(code);
            }
        );
    }

    /// <summary>All that the player has been shown: the server refuses when they have changed since.</summary>
    private List<RaceWorldBuff> WorldBuffs =>
        PrevManager is MenuWorldManager { BuffEventList: { } events } && Kind is WorldRace
            ? [.. events.SelectMany(static one => one?.worldBuffList ?? [])]
            : [];

    /// <summary>
    /// flag_npc picks the kind of practice: true sends 2, false sends 1. The entry is handed to the
    /// caller and kept in no list here.
    /// </summary>
    public void RequestPracticeEntryRace(
        string race_unique_id,
        long machine_id,
        int battery_item_id,
        int start_lane,
        bool flag_npc,
        Action<RaceEntry?>? on_received
    ) =>
        AskFor(
            Api.RacePracticeEntryRace,
            new()
            {
                raceUniqueId = race_unique_id,
                machineId = machine_id,
                batteryItemId = battery_item_id,
                practiceRaceType = flag_npc ? PRACTICE_WITH_OTHERS : PRACTICE_ALONE,
                startLane = start_lane,
            },
            on_received,
            answer =>
            {
                // Entries confirmed earlier are dropped only once the answer to the new practice
                // is there.
                ConfirmedRaceEntryList?.Clear();
                return answer.raceEntry;
            }
        );

    /// <summary>
    /// The assignment also yields the entry that goes to the caller. Without a callback nothing is
    /// assigned, and CourseEditTestRunRaceEntry keeps its old value.
    /// </summary>
    public void RequestCourseEditTestRun(CourseRecord? course, long preset_machine_id, Action<RaceEntry?>? on_received) =>
        AskFor(Api.RaceTestRunEntryRace, new() { course = course, presetMachineId = preset_machine_id }, on_received, answer =>
            on_received is null ? null : CourseEditTestRunRaceEntry = answer.raceEntry
        );

    // Teams

    public void RequestTeamCourseTimeAttackUseStamina(Action<bool>? on_received) =>
        AskWhether(Api.RaceTeamCourseGetUseStamina, new(), on_received, answer =>
        {
            // Stored only if somebody asked to be told; otherwise the former value stays.
            if (on_received is not null)
                TeamCourseTimeAttackUseStamina = answer.useStamina;
        });

    /// <summary>
    /// The new entry replaces the last one instead of joining a list, and its status is not tested
    /// here.
    /// </summary>
    public void RequestTeamCourseTimeAttack(string unique_id, int machine_id, int battery_item_id, Action<int> on_received) =>
        AskForCode(
            Api.RaceTeamCourseEntryRace,
            new()
            {
                raceUniqueId = unique_id,
                machineId = machine_id,
                batteryItemId = battery_item_id,
            },
            on_received,
            answer => TeamCourseTimeAttackRaceEntry = answer.raceEntry
        );

    /// <summary>
    /// Sends no battery, unlike RequestTeamBattleEntryRace. The entries of both go to the same
    /// unconfirmed list, so that list alone does not tell a test run from a real entry.
    /// </summary>
    public void RequestTeamBattleTestRun(int round_id, string unique_id, long machine_id, Action<int>? on_received) =>
        AskForCode(
            Api.RaceTeamBattleHijackTestRunEntryRace,
            new()
            {
                roundId = round_id,
                raceUniqueId = unique_id,
                machineId = machine_id,
            },
            on_received,
            answer => KeepComputed(answer.raceEntry)
        );

    /// <summary>
    /// Has its own command and takes a battery as well. The caller gets a code, while the entry
    /// itself has to be read from the unconfirmed list.
    /// </summary>
    public void RequestTeamBattleEntryRace(
        int round_id,
        string unique_id,
        long machine_id,
        int battery_item_id,
        Action<int>? on_received
    ) =>
        AskForCode(
            Api.RaceTeamBattleHijackEntryRace,
            new()
            {
                roundId = round_id,
                raceUniqueId = unique_id,
                machineId = machine_id,
                batteryItemId = battery_item_id,
            },
            on_received,
            answer => KeepComputed(answer.raceEntry)
        );

    /// <summary>For a race that was left. When its round is over or its team was, there is nothing more to say.</summary>
    public void RequestTeamBattleResultInfo(
        int round_id,
        long entry_id,
        int category_id,
        Action<ApiTavrinResponseRaceTeamBattleHijackResultInfo?>? on_received
    )
    {
        // Null stands for every way of having no result: the request could not be sent, or it
        // failed.
        if (!CanSend)
        {
            on_received?.Invoke(null);
            return;
        }
        Send(
            Api.RaceTeamBattleHijackResultInfo,
            new()
            {
                roundId = round_id,
                raceEntryId = entry_id,
                raceCategoryId = category_id,
            },
            answer => on_received.SafeInvoke(answer),
            failed =>
            {
                // Only a failure that carries a header is marked as told by the caller. The caller
                // gets null with or without the mark.
                failed.IsToldByCaller = failed.Header is not null;
                on_received.SafeInvoke(null);
            }
        );
    }

    /// <summary>
    /// Reports a code together with the response. A failed call can bring a response too, if it is
    /// of the expected type, so the code and not the response tells whether the save succeeded. If
    /// nothing could be sent, the caller gets ERROR_RESULT and null.
    /// </summary>
    public void RequestTeamBattleRecordSave(
        int round_id,
        long entry_id,
        int category_id,
        Action<int, ApiTavrinResponseRaceTeamBattleHijackRecordSave?>? on_received
    )
    {
        if (!CanSend)
        {
            on_received?.Invoke(ErrorCode.ERROR_RESULT, null);
            return;
        }
        Send(
            Api.RaceTeamBattleHijackRecordSave,
            new()
            {
                roundId = round_id,
                raceEntryId = entry_id,
                raceCategoryId = category_id,
            },
            answer => on_received.SafeInvoke(ErrorCode.SUCCESS_RESULT, answer),
            failed => on_received.SafeInvoke(CodeOf(failed), failed.Response as ApiTavrinResponseRaceTeamBattleHijackRecordSave)
        );
    }

    // Stations

    public void RequestUgcBattleEntryRace(long ugc_id, long machine_id, int battery_item_id, Action<int>? on_received) =>
        AskForCode(
            Api.RaceUgcBattleEntryRace,
            new()
            {
                ugcId = ugc_id,
                machineId = machine_id,
                batteryItemId = battery_item_id,
            },
            on_received,
            answer => KeepComputed(answer.raceEntry),
            TellThatStationIsGone
        );

    /// <param name="battery_item_id">Free battles take none.</param>
    public void RequestUgcEntryRace(long ugc_id, long machine_id, int battery_item_id, Action<int>? on_received) =>
        AskForCode(
            Api.RaceUgcEntryRace,
            new() { ugcId = ugc_id, machineId = machine_id },
            on_received,
            answer => KeepComputed(answer.raceEntry),
            TellThatStationIsGone
        );

    /// <summary>
    /// The rules travel as six group ids instead of the id of a station. Both course ids are sent
    /// as given, without a choice between them here.
    /// </summary>
    public void RequestUgcStationTestRunEntryRace(
        long machine_id,
        int race_course_id,
        int my_course_id,
        int regulation_group_id_body,
        int regulation_group_id_motor,
        int regulation_group_id_chassis,
        int regulation_group_id_roller,
        int regulation_group_id_body_skill,
        int regulation_group_id_awakening_skill,
        Action<int>? on_received
    ) =>
        AskForCode(
            Api.RaceUgcTestEntryRace,
            new()
            {
                machineId = machine_id,
                raceCourseId = race_course_id,
                myCourseId = my_course_id,
                regulationGroupIdBody = regulation_group_id_body,
                regulationGroupIdMotor = regulation_group_id_motor,
                regulationGroupIdChassis = regulation_group_id_chassis,
                regulationGroupIdRoller = regulation_group_id_roller,
                regulationGroupIdBodySkill = regulation_group_id_body_skill,
                regulationGroupIdAwakeningSkill = regulation_group_id_awakening_skill,
            },
            on_received,
            answer => KeepComputed(answer.raceEntry)
        );

    /// <summary>The queue shows the message after its listeners have been told.</summary>
    internal static void TellThatStationIsGone(HTTPConnection failed)
    {
        // The text is written into the header, so a failure without one stays as it is, and so
        // does one with any other code.
        if (failed.Result == ErrorCode.GAME_UGC_NOT_FOUND_STATION_ID && failed.Header is { } header)
            header.message = TextTable.GetText("TEXT_ID_UGC_ERROR_POLLING_STATION_NOT_EXIST");
    }

    // Battles against other players' machines

    public void RequestPvpEntryRace(
        int pvpseasonid,
        int courseid,
        string rivalid,
        long machineid,
        int batteryitemid,
        string rentalbody_profileid,
        long rentalbody_instance_id,
        Action<int>? on_received
    )
    {
        // Answered at once, as in RequestEntryRace, before any listener is attached.
        if (!CanSend)
        {
            on_received?.Invoke(ErrorCode.ERROR_RESULT);
            return;
        }
        // Shared by the callbacks below. A breach of the rules is turned into a success, so the
        // success callback needs this flag to tell it from a real entry: it then keeps nothing and
        // reports GAME_RACE_VIOLATE_REGULATION.
        bool is_against_rules = false;
        HTTPConnection call = Send(
            Api.RacePvpEntryRace,
            new()
            {
                machineId = (int)machineid,
                batteryItemId = batteryitemid,
                rentalBody = rentalbody_profileid,
                instanceItemId = rentalbody_instance_id,
                pvpSeasonId = pvpseasonid,
            },
            answer =>
            {
                // The status decides only whether the entry is kept. Unlike in RequestEntryRace,
                // it does not change the code that the caller gets.
                if (!is_against_rules && answer.raceEntry?.status == ACCEPTED)
                    KeepWaiting(answer.raceEntry);
                on_received.SafeInvoke(is_against_rules ? ErrorCode.GAME_RACE_VIOLATE_REGULATION : ErrorCode.SUCCESS_RESULT);
            },
            failed => on_received.SafeInvoke(CodeOf(failed))
        );
        // The flag must be set before ForceSuccess, because the success callback reads it.
        // Failures with other codes are not touched and reach the caller with their own code.
        call.OnInterruptError.AddListener(failed =>
        {
            if (failed.Result != ErrorCode.GAME_RACE_VIOLATE_REGULATION)
                return;
            is_against_rules = true;
            failed.ForceSuccess();
        });
        MenuPvpUtility.AddOnErrorListenerToHttp(call);
    }

    /// <summary>
    /// Puts an entry that the caller already holds into the waiting list, without a request to the
    /// server.
    /// </summary>
    public void PvpReturnToRace(RaceEntry entry) => KeepWaiting(entry);

    public void RequestPvpRaceConsentRace(
        int pvpseasonid,
        bool revengeflg,
        List<RaceEntry> entry_list,
        Action<ApiTavrinResponseRacePvpConsentRace?>? on_received
    )
    {
        // The caller gets null here and after a failure, so it cannot tell the two apart.
        if (!CanSend)
        {
            on_received?.Invoke(null);
            return;
        }
        // Only the first entry of the list is sent, so the list must hold at least one; an empty
        // one throws at entry_list[0].
        HTTPConnection call = Send(
            Api.RacePvpConsentRace,
            new()
            {
                raceEntryId = entry_list[0].raceEntryId,
                raceCategory = entry_list[0].raceCategory,
                revenge = revengeflg ? 1 : 0,
                pvpSeasonId = pvpseasonid,
            },
            answer =>
            {
                // Both groups of items are marked as out of date before the caller is told, so
                // that whatever it does next already finds them marked.
                UserDataHolder.ItemListConsumeItem.SetDirtySubCategory(Item.SUB_CATEGORY_ITEM_BATTERY);
                UserDataHolder.ItemListConsumeItem.SetDirtySubCategory(Item.SUB_CATEGORY_ITEM_LOTTERY_THICKET_OTHER);
                on_received?.Invoke(answer);
            },
            _ => on_received?.Invoke(null)
        );
        MenuPvpUtility.AddOnErrorListenerToHttp(call, "TEXT_ID_UI_PVP_ENDED_IN_RACE");
    }

    // Rules

    public void RequestRaceRegulationCheck(
        string race_unique_id,
        long machine_id,
        Action<RaceRegulationCheckMachineResult?>? on_received
    ) =>
        AskFor(
            Api.RaceRegulationCheckMachine,
            new() { raceUniqueId = race_unique_id, machineId = machine_id },
            on_received,
            static answer => answer.checkResult,
            is_alone: false
        );

    /// <summary>
    /// Does for a station what RequestRaceRegulationCheck does for a race with a unique id. Both
    /// pass is_alone: false, where the other calls of AskFor here leave the default, and both hand
    /// over checkResult without storing it.
    /// </summary>
    public void RequestUgcRaceRegulationCheck(long ugc_id, long machine_id, Action<RaceRegulationCheckMachineResult?>? on_received) =>
        AskFor(
            Api.UgcCheckMachine,
            new() { ugcId = ugc_id, machineId = machine_id },
            on_received,
            static answer => answer.checkResult,
            is_alone: false
        );
}
