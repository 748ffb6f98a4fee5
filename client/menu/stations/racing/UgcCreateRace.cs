using System.Collections;
using Tavrin.Protocol.Commands;

namespace Tavrin.Client.Menu;

/// <summary>After the test run: puts the new race on its station, or sends its owner back for another run.</summary>
[SceneBehaviour]
public sealed partial class UgcCreateRace : Component
{
    private const int FIRST_SHARED = 20000, LAST_SHARED = 29999;
    private SceneObject m_scene_object = null!;
    private TouchCoverScope? m_touch_cover;
    private CreateRaceInfo? m_create_race_info;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_touch_cover = new TouchCoverScope(SceneID.UgcCreateRace);
        m_create_race_info = arg.FirstOrDefault() as CreateRaceInfo;
        StartRoutine(wait());
    }

    protected override void OnDestroyed() => m_touch_cover?.Dispose();

    private IEnumerator wait()
    {
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        if (m_create_race_info is { FlagSuccessTestRun: CreateRaceInfo.TestRunResult.Succeeded } create
            && UgcUtility.GetCurrentStationid() > 0)
        {
            bool? is_created = null;
            requestUgcCreateRace(create, created => is_created = created);
            while (is_created is null) yield return null;
            if (is_created == false)
            {
                UgcStationMain.ChangeScene(null, false, false);
                yield break;
            }
        }
        m_touch_cover?.Dispose();
        m_touch_cover = null;
        setup();
    }

    private void setup()
    {
        switch (m_create_race_info?.FlagSuccessTestRun)
        {
            case CreateRaceInfo.TestRunResult.Succeeded:
                SoundUtility.PlayJingle(Jingle.Jingle_UGC_Race_Created);
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_CREATE_UGC_STATION_RACE", () =>
                {
                    UgcUtility.SetCurrentRaceIndex(m_create_race_info.RaceIndex);
                    UgcStationMain.ChangeScene(null, true, false);
                });
                break;
            case CreateRaceInfo.TestRunResult.Failed:
                MenuUtility.InstantiateMessageBoxOk("TEXT_ID_UGC_STATION_RACE_TEST_RUN_FAILURE",
                    () => ChangeSceneTestRun(m_create_race_info));
                break;
            default:
                UgcStationMain.ChangeScene(null, false, false); // the failure has been told
                break;
        }
    }

    private static void requestUgcCreateRace(CreateRaceInfo create, Action<bool> on_finished)
    {
        UgcStationDataRaceSlotList slots = UgcStationDataStockHolder.GetInstance().RaceSlotList;
        if (create.Course is not { } course || MenuUtility.GetMachine(create.MachineSlot) is not { } machine
            || slots.Body?.raceSlotList.ElementAtOrDefault(create.RaceIndex) is not { } slot)
        {
            on_finished(false);
            return;
        }
        bool is_own = course.profileId == UserDataHolder.UserInfo.Body.profileId;
        HTTPConnection call = HTTPQueue.Enqueue<ApiTavrinResponseUgcCreate>("ugc/create", new ApiTavrinRequestUgcCreate
        {
            stationId = UgcUtility.GetCurrentStationid(), slot = slot.slot, myCourseId = is_own ? course.courseId : 0, raceCourseId = is_own
                ? 0 : course.courseId,
            name = create.RaceName, description = create.RaceDesription, machineId = machine.machineId,
            regulationGroupIdBody = create.RegulationGroupIdBody, regulationGroupIdMotor = create.RegulationGroupIdMotor,
            regulationGroupIdChassis = create.RegulationGroupIdChassis,
            regulationGroupIdRoller = create.RegulationGroupIdRoller, regulationGroupIdBodySkill = create.RegulationGroupIdBodySkill,
            regulationGroupIdAwakeningSkill = create.RegulationGroupIdAwakeningSkill,
        });
        call.OnSuccess.AddListener(done =>
        {
            slots.SetDirty();
            on_finished(done.Response is ApiTavrinResponseUgcCreate);
        });
        call.OnError.AddListener(_ => on_finished(false));
    }
}
