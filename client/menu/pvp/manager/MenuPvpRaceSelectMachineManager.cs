/*
 * Puts together the machine for the next battle and sends the entry. RequestTeamRentalList loads
 * the bodies that the team lends, TakeUpChoice then restores an earlier choice from them, and
 * KeepChoice stores the present one. That choice is static, so it outlives this manager, and it
 * counts only for the season it was made in. A lent body is put into a copy of the player's
 * setting, and its owner and instance go to the server with the entry. After a successful entry
 * the choice is forgotten.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Machines;
using Tavrin.Protocol.Records;
using Machine = Tavrin.Protocol.Records.Machine;

namespace Tavrin.Client.Menu;

/// <summary>What will race: the player's machine, perhaps with a body that a member of the team lends. And the entry itself.</summary>
public sealed class MenuPvpRaceSelectMachineManager(MenuPvpManager pvp_manager)
{
    /// <summary>
    /// None means that the team's state isn't known, which is different from NotEntered, where the
    /// player is known to have no team.
    /// </summary>
    public enum TeamEnterState
    {
        None,
        NotEntered,
        Entered,
    }

    /// <summary>Stands for a lent body inside a machine.</summary>
    public const long RENTAL_BODY_INSTANCE_ID = 99999999;
    public const int LASER_PARTS_MACHINE_SETTING_LIMIT = 4;

    public TeamEnterState teamEnterState { get; private set; }
    public List<UserRegistedBody>? userRegistedBodyList { get; private set; }

    /// <summary>Those of other members.</summary>
    public List<UserRegistedBody>? userRegistedBodyListOthers { get; private set; }

    /// <summary>None is the machine's own.</summary>
    public UserRegistedBody? selectedRentalBody { get; set; }

    public bool usesBattery { get; set; }

    /// <summary>What was chosen for the duel that waits: it holds until that race, also on a way home.</summary>
    private static (int Season, UserRegistedBody? Body, bool UsesBattery) s_choice;
    /// <summary>
    /// Set once the choice was taken up with the lent bodies known. From then on TakeUpChoice
    /// leaves the player's newer selection alone.
    /// </summary>
    private bool m_knows_choice;

    /// <summary>Not after a refused answer. Until then a body that was chosen before isn't given up.</summary>
    public bool KnowsLentBodies => teamEnterState != TeamEnterState.None;

    /// <summary>
    /// While the lent bodies are unknown, an empty selection says nothing about the player's wish,
    /// so a body stored for the same season stays. Example: body A is stored for season 7 and the
    /// list request fails; storing again in season 7 keeps A, in season 8 it takes the present
    /// selection. The battery is stored as it is now in both cases.
    /// </summary>
    public void KeepChoice()
    {
        int season = pvp_manager.pvpInfoManager.currentPvpSeasonId;
        s_choice = (season, KnowsLentBodies || s_choice.Season != season ? selectedRentalBody : s_choice.Body, usesBattery);
    }

    public static void ForgetChoice() => s_choice = default;

    /// <summary>Once the bodies that are lent now are known.</summary>
    public void TakeUpChoice()
    {
        if (m_knows_choice)
            return;
        // Stays false while the bodies are unknown, so that a later call can try again when the
        // list has come.
        m_knows_choice = KnowsLentBodies;
        if (s_choice.Season != pvp_manager.pvpInfoManager.currentPvpSeasonId)
            return;
        usesBattery = s_choice.UsesBattery;
        // The stored body is searched for in the new list by instance and owner together. If it is
        // no longer lent nothing is found, and the machine keeps its own body.
        selectedRentalBody = userRegistedBodyListOthers?.Find(static body =>
            body.registedBodyItem?.instanceItemId == s_choice.Body?.registedBodyItem?.instanceItemId
            && body.teamMember?.userProfile?.profileId == s_choice.Body?.teamMember?.userProfile?.profileId
        );
    }

    public bool selectedRentalBodyIsLaserParts => selectedRentalBody?.registedBodyItem is { } body && RaceUtility.IsLaserParts(body.itemId);

    /// <summary>
    /// The stored choice and usesBattery stay. With the state back at None, the next
    /// RequestTeamRentalList asks again even without update.
    /// </summary>
    public void Clear() =>
        (teamEnterState, userRegistedBodyList, userRegistedBodyListOthers, selectedRentalBody) = (TeamEnterState.None, null, null, null);

    // The machine

    public static MachineSetting? GetNoRentalBodyMachineSetting() => MenuUtility.CreateMachineSetting(MenuUtility.SelectMachineSlotIndex);

    /// <summary>
    /// Built anew at each call from the selected slot, so a change of slot or lent body shows at
    /// once.
    /// </summary>
    public MachineSetting? GetMachineSetting() => WithBody(GetNoRentalBodyMachineSetting(), selectedRentalBody);

    /// <summary>As it will come to the race against the player's machine.</summary>
    public Machine? ComingToRace(Machine? rival) =>
        rival is not null && GetMachineSetting() is { } own
            ? MachinePaint.TellApart([new Machine { machinePartsSettingList = own.machinePartsSettingList }, rival])[1]
            : rival;

    public MachineParts? GetBodyMachineParts() =>
        selectedRentalBody is { } body
            ? GetMachinePartsFromUserRegistedBody(body)
            : GetNoRentalBodyMachineSetting()?.machinePartsSettingList.Find(static one => one.positionId == PositionId.BODY)?.parts;

    /// <summary>
    /// The body must have its registedBodyItem; WithBody checks this before it calls.
    /// </summary>
    public static MachineParts GetMachinePartsFromUserRegistedBody(UserRegistedBody body) =>
        new()
        {
            partsId = body.registedBodyItem!.itemId,
            dressUpList = body.registedBodyItem.dressUpList,
            bodySkillList = body.registedBodyItem.bodySkillList,
            instanceId = RENTAL_BODY_INSTANCE_ID,
            rarity = body.registedBodyItem.rarity,
        };

    /// <summary>A copy that wears the lent body; the same setting without one.</summary>
    internal static MachineSetting? WithBody(MachineSetting? setting, UserRegistedBody? body)
    {
        // Without a lent body, or without a body part to replace, the caller gets the very object
        // it passed in, not a copy.
        if (
            body?.registedBodyItem is null
            || setting?.machinePartsSettingList.Exists(static one => one.positionId == PositionId.BODY) != true
        )
            return setting;
        // Cloned before the part is replaced, so that the setting passed in keeps its own body.
        MachineSetting copy = setting.DeepClone()!;
        copy.machinePartsSettingList.Find(static one => one.positionId == PositionId.BODY)!.parts = GetMachinePartsFromUserRegistedBody(
            body
        );
        return copy;
    }

    public int GetMachineSettingLaserPartsCount() => CountLasers(GetMachineSetting());

    /// <summary>
    /// Counts as if this body were selected, without touching selectedRentalBody, so a choice can
    /// be checked beforehand. Null counts the machine with its own body.
    /// </summary>
    public static int GetMachineSettingLaserPartsCountIfSelected(UserRegistedBody? body) =>
        CountLasers(WithBody(GetNoRentalBodyMachineSetting(), body));

    /// <summary>
    /// Position -1 with no added or removed part counts the setting just as it stands; no setting
    /// counts as 0.
    /// </summary>
    internal static int CountLasers(MachineSetting? setting) =>
        setting is null
            ? 0
            : RaceUtility.CalcLaserPartsCount(setting.machinePartsSettingList, added_position: -1, added: null, removed: null);

    // Bodies that the team lends

    public void RequestTeamRentalList(bool update, Action? end)
    {
        // A known state is reused, NotEntered included. After a failed request the state is None,
        // so the next call asks again.
        if (!update && teamEnterState != TeamEnterState.None)
        {
            end?.Invoke();
            return;
        }
        // Reset before asking, so that KnowsLentBodies is false and no old list is seen while the
        // request runs.
        teamEnterState = TeamEnterState.None;
        userRegistedBodyList = null;
        userRegistedBodyListOthers = null;
        RequestSelfTeamId(
            (state, team) =>
            {
                // Without a team there is nothing to ask for: the state alone is stored and both
                // lists stay null.
                if (state != TeamEnterState.Entered || !pvp_manager.sceneObject.IsAlive())
                {
                    teamEnterState = state;
                    end?.Invoke();
                    return;
                }
                pvp_manager.sceneObject.Send(Api.TeamRentalList, new() { teamid = team }, answer =>
                {
                    // The request may have failed because the team has changed, so the user's
                    // data, and with it the team id, is read anew next time.
                    if (answer is null)
                        UserDataHolder.UserInfo.SetDirty();
                    if (answer?.userRegistedBodyList is { } bodies)
                    {
                        // Set only together with the lists: an answer without bodies leaves the
                        // state at None.
                        teamEnterState = TeamEnterState.Entered;
                        userRegistedBodyList = bodies;
                        userRegistedBodyListOthers = CreateRegistedBodyListOthers(bodies);
                        MenuUtility.SetupPartsInstanceIdRentalBody(bodies);
                    }
                    else if (answer is not null)
                        MenuUtility.PartsInstanceIdRentalBody = 0;
                    end?.Invoke();
                });
            }
        );
    }

    /// <summary>
    /// Waits for the user's data first, since the team id is read from it. A team id of 0 is passed
    /// on as NotEntered with -1, and 12 as Entered with 12.
    /// </summary>
    public void RequestSelfTeamId(Action<TeamEnterState, int> end) =>
        MenuUtility.WaitSynchronizeUserInfo(pvp_manager.sceneObject, flag_set_dirty: false, () =>
        {
            int team = UserDataHolder.UserInfo.Body?.myTeamId ?? 0;
            end(team != 0 ? TeamEnterState.Entered : TeamEnterState.NotEntered, team != 0 ? team : -1);
        });

    /// <summary>
    /// Takes out the bodies that the player lends, by comparing the owner's profile with the
    /// player's own.
    /// </summary>
    public static List<UserRegistedBody> CreateRegistedBodyListOthers(List<UserRegistedBody> bodies) =>
        bodies.FindAll(static body => body.teamMember?.userProfile?.profileId != UserDataHolder.UserInfo.Body?.profileId);

    // The race

    /// <summary>Answers why the server refused; a lent body that is gone is taken off, and a machine against the rules is explained
    /// here.</summary>
    public void RequestPvpEntryRace(int season_id, int course_id, int rival_id, int slotindex, bool use_battery, Action<int> onresult)
    {
        // The slot must hold a machine: without one nothing is sent and onresult isn't called.
        if (MenuUtility.GetMachine(slotindex) is not { } machine)
            return;
        pvp_manager.raceSelectManager.RequestPvpEntryRace(
            season_id,
            course_id,
            rival_id.ToString(System.Globalization.CultureInfo.InvariantCulture),
            machine.machineId,
            use_battery ? MenuRaceSelectManager.BatteryItemIdPower : Protocol.Definitions.Item.MACHINE_BATTERY_ITEM_ID,
            selectedRentalBody?.teamMember?.userProfile?.profileId ?? "",
            selectedRentalBody?.registedBodyItem?.instanceItemId ?? 0,
            code =>
            {
                switch (code)
                {
                    case ErrorCode.GAME_TEAM_NOT_FOUND_RENTALBODY:
                    case ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM: // left or removed meanwhile: there is nobody to lend
                        // The order matters: KeepChoice overwrites the stored body only while the
                        // team's state is known, and RequestTeamRentalList resets that state.
                        // Stored later, the lost body would remain in the choice. Both codes reach
                        // the caller as the same one, after the new list has been asked for.
                        selectedRentalBody = null;
                        KeepChoice();
                        UserDataHolder.UserInfo.SetDirty();
                        RequestTeamRentalList(update: true, () => onresult(ErrorCode.GAME_TEAM_NOT_FOUND_RENTALBODY));
                        break;
                    case ErrorCode.GAME_RACE_VIOLATE_REGULATION:
                        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_PVP_REGULATION_VIOLATION_DESCRIPTION", () => onresult(code));
                        break;
                    default:
                        if (code == ErrorCode.SUCCESS_RESULT)
                        {
                            UserDataHolder.MachineList.SetDirty();
                            ForgetChoice();
                        }
                        onresult(code);
                        break;
                }
            }
        );
    }

    /// <summary>A race that was entered and not seen to its end. One whose result is known already is shown in short.</summary>
    public void ReturnToRace(long race_entry_id, int race_category, Action end) => RequestResultInfo(race_entry_id, race_category, result =>
        {
            // Position 0 plays the race in full. Another position, such as 2, turns the skip on,
            // and so does a missing answer. It is set before the race is opened.
            pvp_manager.pvpResultManager.SetInRaceSkip(result is not { myPosition: 0 });
            pvp_manager.raceSelectManager.PvpReturnToRace(
                new RaceEntry
                {
                    raceEntryId = race_entry_id,
                    status = 1,
                    raceCategory = race_category,
                    raceUniqueId = "ReturnToRaceUniqueId",
                }
            );
            end();
        });

    public void RequestResultInfo(long race_entry_id, int race_category, Action<ApiTavrinResponseRacePvpResultInfo?> end)
    {
        if (!pvp_manager.sceneObject.IsAlive())
            end(null);
        else
            pvp_manager.sceneObject.Send(Api.RacePvpResultInfo, new() { raceEntryId = race_entry_id, raceCategory = race_category }, end);
    }
}
