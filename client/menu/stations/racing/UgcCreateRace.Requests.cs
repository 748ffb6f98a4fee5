/*
 * Holds the requests and scene changes that a race in the making needs. Each request goes through
 * UgcUtility.Ask, whose answer is null on failure; the callers' callbacks then get null, false or
 * TestRunResult.Error. A test run with an answer counts as Succeeded when its first result has a
 * time of at least 1, otherwise as Failed. The scene changes pass the same CreateRaceInfo along,
 * so what the owner has chosen survives the way to the test run and back.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// What the screens on the way to a new race ask the server.
public sealed partial class UgcCreateRace
{
    /// <summary>
    /// Tested as a bit in the course's status, not by equality: a status of 1 or 3 passes, 0 or 2
    /// does not.
    /// </summary>
    private const int COMPLETED = 1;

    /// <summary>
    /// The record arrives as the first scene argument, where Gather picks it up. With null the new
    /// screen goes straight on to the station. The result is null when no scene is active.
    /// </summary>
    public static SceneRequest? ChangeScene(CreateRaceInfo? create_race_info) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcCreateRace, create_race_info);

    /// <summary>Without a sound: the key that leads here has its own.</summary>
    public static void ChangeSceneTestRun(CreateRaceInfo? create_race_info)
    {
        // Without a record there is no course to test, so the player stays where he is.
        if (create_race_info is null)
            return;
        MenuRaceSelectManageScene.ChangeScene(
            manager: null,
            MenuRaceSelectManager.RaceType.UgcStationTestRun,
            entry_info: null,
            create_race_info
        );
    }

    /// <summary>
    /// Fills in only the name, the course and the category. RequestUgcRaceInfo asks for the result
    /// under the same UGC_TEST category, so the two must change together.
    /// </summary>
    public static RaceInfo? CreateRaceSelectRaceInfo(CreateRaceInfo? create_race_info) =>
        create_race_info is null
            ? null
            : new RaceInfo
            {
                name = create_race_info.RaceName,
                raceCategory = RaceCategory.UGC_TEST,
                course = create_race_info.Course,
            };

    /// <summary>The player's own courses that are complete.</summary>
    public static void RequestUgcMyCourse(Action<List<CourseRecord>?>? on_finished) =>
        UgcUtility.Ask(Api.MyCourseList, new(), answer =>
            on_finished.SafeInvoke(
                answer?.courseList?.FindAll(static course =>
                    course is { isTestCourse: false, courseId: < FIRST_SHARED or > LAST_SHARED } && (course.status & COMPLETED) != 0
                )
            )
        );

    /// <summary>
    /// The answer has the type of CreateRaceInfo.RegulationList, in which the RegulationGroup
    /// getters look up the chosen ids. While that list is null, those getters give null even for
    /// ids above 0.
    /// </summary>
    public static void RequestUgcRegulationList(Action<ApiTavrinResponseUgcRegulationList?>? on_finished) =>
        UgcUtility.Ask(Api.UgcRegulationList, new(), answer => on_finished.SafeInvoke(answer));

    /// <summary>
    /// The content of the answer is not read: that there is one means the texts may be used. false
    /// therefore stands for a refused text and for a lost request alike.
    /// </summary>
    public static void RequestUgcCheckText(string race_name, string race_description, Action<bool>? on_finished) =>
        UgcUtility.Ask(Api.UgcCheckText, new() { name = race_name, description = race_description }, answer =>
            on_finished.SafeInvoke(answer is not null)
        );

    /// <param name="machine_id">0 = only the rules themselves are asked for.</param>
    public static void RequestUgcConfirmRegulation(
        CreateRaceInfo create,
        long machine_id,
        Action<List<RaceRegulationDetail>?, List<RaceRegulationEffect>?, List<RaceRegulationCheckMachineResult>?>? on_finished
    ) =>
        UgcUtility.Ask(
            Api.UgcConfirmRegulation,
            new()
            {
                regulationGroupIdBody = create.RegulationGroupIdBody,
                regulationGroupIdMotor = create.RegulationGroupIdMotor,
                regulationGroupIdChassis = create.RegulationGroupIdChassis,
                regulationGroupIdRoller = create.RegulationGroupIdRoller,
                regulationGroupIdBodySkill = create.RegulationGroupIdBodySkill,
                regulationGroupIdAwakeningSkill = create.RegulationGroupIdAwakeningSkill,
                machineId = machine_id,
            },
            answer => on_finished.SafeInvoke(answer?.partsRegulationList, answer?.effectRegulationList, answer?.checkResult)
        );

    /// <summary>The test counts when the machine has come through.</summary>
    public static void RequestUgcRaceInfo(long entry_id, Action<CreateRaceInfo.TestRunResult>? on_finished) =>
        UgcUtility.Ask(Api.RaceUgcBattleResultInfo, new() { raceEntryId = entry_id, raceCategory = RaceCategory.UGC_TEST }, answer =>
            on_finished.SafeInvoke(
                answer is null ? CreateRaceInfo.TestRunResult.Error
                : answer.raceResultInfoList?.FirstOrDefault()?.time >= 1 ? CreateRaceInfo.TestRunResult.Succeeded
                : CreateRaceInfo.TestRunResult.Failed
            )
        );
}
