/*
 * Carries on after a test run, guided by FlagSuccessTestRun in the record that the scene gets. For
 * a run that succeeded, Gather sends the create request while the screen is still being prepared
 * and notes a refusal in m_is_refused; Setup reads that note, so it has to run after the answer.
 * Setup then announces the race, offers another test run after a failed one, or returns to the
 * station. A refused request goes round through AskAgain until it succeeds or the owner says no.
 */
namespace Tavrin.Client.Menu;

/// <summary>After the test run: puts the new race on its station, or sends its owner back for another run.</summary>
[SceneBehaviour]
public sealed partial class UgcCreateRace : MenuScreen
{
    /// <summary>
    /// Both ends belong to the range that RequestUgcMyCourse leaves out: 20000 and 29999 are
    /// dropped, 19999 and 30000 can pass.
    /// </summary>
    private const int FIRST_SHARED = 20000,
        LAST_SHARED = 29999;
    private CreateRaceInfo? m_create_race_info;
    /// <summary>
    /// Set by the create request in Gather, so when it is true there is a record in
    /// m_create_race_info.
    /// </summary>
    private bool m_is_refused;

    protected override void Gather(Needs needs, object?[] arg)
    {
        m_create_race_info = arg.FirstOrDefault() as CreateRaceInfo;
        if (
            m_create_race_info is { FlagSuccessTestRun: CreateRaceInfo.TestRunResult.Succeeded } create
            && UgcUtility.GetCurrentStationid() > 0
        )
            needs.Answer((Action done) => requestUgcCreateRace(create, is_created =>
                    {
                        // done is called after a refusal too, because the screen must come up for
                        // the owner to be asked again.
                        m_is_refused = !is_created;
                        done();
                    }));
    }

    protected override void Setup()
    {
        // Must be tested before the switch: after a refused request the flag still says Succeeded,
        // and the switch would announce a race that was not made.
        if (m_is_refused)
            AskAgain(m_create_race_info!);
        else
            switch (m_create_race_info?.FlagSuccessTestRun)
            {
                case CreateRaceInfo.TestRunResult.Succeeded:
                    TellCreated(m_create_race_info);
                    break;
                case CreateRaceInfo.TestRunResult.Failed:
                    // The same record goes back into the test run, so texts, course and rules need
                    // not be chosen again.
                    MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_RACE_TEST_RUN_FAILURE", () =>
                        ChangeSceneTestRun(m_create_race_info)
                    );
                    break;
                // Takes TestRunResult.Error and also a scene that was opened without a record.
                default:
                    GoToStation(flag_open_race_list: false); // the failure has been told
                    break;
            }
    }

    private static void GoToStation(bool flag_open_race_list) =>
        UgcStationMain.ChangeScene(race_info: null, flag_open_race_list, flag_race_result_owner_battle: false);

    private static void TellCreated(CreateRaceInfo create)
    {
        SoundUtility.PlayJingle(Jingle.Jingle_UGC_Race_Created);
        MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CREATE_UGC_STATION_RACE", () =>
        {
            // RaceIndex is a place in the list, not a slot number. It is set before the scene
            // changes, so that the new race is already the current one when the list opens.
            UgcUtility.SetCurrentRaceIndex(create.RaceIndex);
            GoToStation(flag_open_race_list: true);
        });
    }

    /// <summary>Nobody writes his texts and makes the test run anew because of one lost answer.</summary>
    private void AskAgain(CreateRaceInfo create) => MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_UGC_CREATE_RACE_CONFIRM", yes =>
        {
            if (!yes)
                GoToStation(flag_open_race_list: false);
            else
                requestUgcCreateRace(create, is_created =>
                {
                    // The screen may be closed before the answer comes, and then it must open no
                    // more boxes or scenes. The race may still have been made;
                    // requestUgcCreateRace has marked the list by then.
                    if (IsDestroyed)
                        return;
                    // A further refusal asks again with the same record. Each round waits for the
                    // owner's yes, so nothing is sent over and over by itself.
                    if (is_created)
                        TellCreated(create);
                    else
                        AskAgain(create);
                });
        });

    private static void requestUgcCreateRace(CreateRaceInfo create, Action<bool> on_finished)
    {
        UgcStationDataRaceSlotList slots = UgcStationDataStockHolder.GetInstance().RaceSlotList;
        // Course, machine and slot must all be there before anything is sent. ElementAtOrDefault
        // also covers an index out of range: with 3 slots, a RaceIndex of 3 gives null and ends
        // here.
        if (
            create.Course is not { } course
            || MenuUtility.GetMachine(create.MachineSlot) is not { } machine
            || slots.Body?.raceSlotList.ElementAtOrDefault(create.RaceIndex) is not { } slot
        )
        {
            // Reports before the method returns, unlike the usual way through the request, so
            // callers must not count on a delay.
            on_finished(false);
            return;
        }
        // Decides which of two fields carries the course, while the other stays 0. Course 41 goes
        // out as myCourseId 41 and raceCourseId 0 when the player made it, and the other way round
        // when he did not.
        bool is_own = course.profileId == UserDataHolder.UserInfo.Body.profileId;
        UgcUtility.Ask(
            Api.UgcCreate,
            new()
            {
                stationId = UgcUtility.GetCurrentStationid(),
                slot = slot.slot,
                myCourseId = is_own ? course.courseId : 0,
                raceCourseId = is_own ? 0 : course.courseId,
                name = create.RaceName,
                description = create.RaceDesription,
                machineId = machine.machineId,
                regulationGroupIdBody = create.RegulationGroupIdBody,
                regulationGroupIdMotor = create.RegulationGroupIdMotor,
                regulationGroupIdChassis = create.RegulationGroupIdChassis,
                regulationGroupIdRoller = create.RegulationGroupIdRoller,
                regulationGroupIdBodySkill = create.RegulationGroupIdBodySkill,
                regulationGroupIdAwakeningSkill = create.RegulationGroupIdAwakeningSkill,
            },
            answer =>
            {
                // Only a race that was made changes the list. The mark comes before on_finished,
                // because that may lead straight to the station, which shows the list.
                if (answer is not null)
                    slots.SetDirty();
                on_finished(answer is not null);
            }
        );
    }
}
