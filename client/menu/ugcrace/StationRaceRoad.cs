/*
 * Opens the screens for races made by players and sends the requests for making one. A
 * CreateRaceInfo carries the choices from step to step; its group ids go to the server in
 * RequestUgcConfirmRegulation, and InstantiateConfirmCreateDialog turns the answer into a refusal
 * or a question. Everything that needs the active scene goes through a null check: without one,
 * scene changes return null and the requests send nothing and don't call back.
 */
using Tavrin.Client.Shell;
using Tavrin.Client.Ui;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// Races that players make at stations, as the race road sees them.

public sealed partial class UgcMap
{
    public static SceneRequest? ChangeScene() => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcMap);
}

public sealed partial class UgcRaceNice
{
    public static SceneRequest? OpenScene(UgcRaceInfo? race, MenuRaceSelectManager manager, RaceEntry entry) => SceneStock.GetActiveSceneObject()?.OpenScene(SceneID.UgcRaceNice, race, manager, entry);
}

public sealed partial class UgcCreateRace
{
    /// <summary>
    /// RequestUgcRaceInfo gives Error when no answer came. Otherwise the first result's time
    /// decides: 1 or more is Succeeded, while 0, a missing time or an empty result list is Failed.
    /// </summary>
    public enum TestRunResult { Succeeded, Failed, Error }
    private const int LAPS = 3;

    /// <summary>A race in the making.</summary>
    public sealed class CreateRaceInfo
    {
        public int RaceIndex { get; set; }
        public int MachineSlot { get; set; }
        public CourseRecord? Course { get; set; }
        public ApiTavrinResponseUgcRegulationList? RegulationList { get; set; }
        public int RegulationGroupIdBody { get; set; }
        public int RegulationGroupIdMotor { get; set; }
        public int RegulationGroupIdChassis { get; set; }
        public int RegulationGroupIdRoller { get; set; }
        public int RegulationGroupIdBodySkill { get; set; }
        public int RegulationGroupIdAwakeningSkill { get; set; }
        /// <summary>
        /// Null as long as no result has been stored, which is different from Failed.
        /// </summary>
        public TestRunResult? FlagSuccessTestRun { get; set; }
        /// <summary>
        /// A group id of 0 or less means that no rule is set for that kind. With only the motor's
        /// id at 4, this is true and HasEffectRules false.
        /// </summary>
        public bool HasPartsRules => RegulationGroupIdBody > 0 || RegulationGroupIdMotor > 0 || RegulationGroupIdChassis > 0 || RegulationGroupIdRoller > 0;
        public bool HasEffectRules => RegulationGroupIdBodySkill > 0 || RegulationGroupIdAwakeningSkill > 0;
    }

    public static SceneRequest? ChangeScene(CreateRaceInfo? create_info) => SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.UgcCreateRace, create_info);
    /// <summary>
    /// Without a create_info the race still gets its three laps, but an empty name and no course.
    /// </summary>
    public static RaceInfo CreateRaceSelectRaceInfo(CreateRaceInfo? create_info) => new() { laps = LAPS, name = create_info?.Course?.name ?? "", course = create_info?.Course };

    /// <summary>The test counts when the machine came through.</summary>
    public static void RequestUgcRaceInfo(long entry_id, Action<TestRunResult> on_finished) =>
        SceneStock.GetActiveSceneObject()?.Send<ApiTavrinResponseRaceUgcBattleResultInfo>("race/ugcBattle/resultInfo",
            new ApiTavrinRequestRaceUgcBattleResultInfo { raceEntryId = entry_id, raceCategory = Protocol.Definitions.RaceCategory.UGC_TEST },
            answer => on_finished(answer is null ? TestRunResult.Error : answer.raceResultInfoList.FirstOrDefault()?.time >= 1 ? TestRunResult.Succeeded : TestRunResult.Failed));

    /// <summary>
    /// A null list means that no answer came; a player without courses can thus be told apart by an
    /// empty one.
    /// </summary>
    public static void RequestUgcMyCourse(Action<List<CourseRecord>?> on_received) =>
        SceneStock.GetActiveSceneObject()?.Send<ApiTavrinResponseMyCourseList>("myCourse/list", new ApiTavrinRequestMyCourseList(), answer => on_received(answer?.courseList));

    public static void RequestUgcRegulationList(Action<ApiTavrinResponseUgcRegulationList?> on_received) =>
        SceneStock.GetActiveSceneObject()?.Send("ugc/regulationList", new ApiTavrinRequestUgcRegulationList(), on_received);

    /// <summary>
    /// Sends all six group ids, those that are 0 too, along with the machine to be checked. If no
    /// answer comes, on_received is still called, with null for all three lists.
    /// </summary>
    public static void RequestUgcConfirmRegulation(CreateRaceInfo create, long machine_id, Action<List<RaceRegulationDetail>?, List<RaceRegulationEffect>?, List<RaceRegulationCheckMachineResult>?> on_received) =>
        SceneStock.GetActiveSceneObject()?.Send<ApiTavrinResponseUgcConfirmRegulation>("ugc/confirmRegulation", new ApiTavrinRequestUgcConfirmRegulation
        {
            regulationGroupIdBody = create.RegulationGroupIdBody, regulationGroupIdMotor = create.RegulationGroupIdMotor, regulationGroupIdChassis = create.RegulationGroupIdChassis,
            regulationGroupIdRoller = create.RegulationGroupIdRoller, regulationGroupIdBodySkill = create.RegulationGroupIdBodySkill, regulationGroupIdAwakeningSkill = create.RegulationGroupIdAwakeningSkill,
            machineId = machine_id,
        }, answer => on_received(answer?.partsRegulationList, answer?.effectRegulationList, answer?.checkResult));

    /// <summary>Does the machine keep the rules of the race in the making? Then: run it?</summary>
    public static void InstantiateConfirmCreateDialog(CreateRaceInfo create, long machine_id, Action<bool, bool, List<RaceRegulationDetail>?, List<RaceRegulationEffect>?> on_finished) =>
        RequestUgcConfirmRegulation(create, machine_id, (parts, effects, checks) =>
        {
            // The first flag means go on, the second that a rule is broken. A violation gives
            // false and true without asking; otherwise yes gives true and false, and no gives
            // false twice. Checks that are null or empty count as no violation, so the question is
            // asked.
            if (checks?.Exists(static check => check.isViolateRegulation) == true) on_finished(false, true, parts, effects);
            else MenuUtility.InstantiateMessageBoxYesNo("TEXT_ID_CONFIRM_ENTRY", yes => on_finished(yes, false, parts, effects));
        });

    public static SelectDialog? InstantiateSelectMachineDialog() => MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_CREATE_RACE_SELECT_MACHINE");
}
