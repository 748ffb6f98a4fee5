using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

/// <summary>Shows the result of a past race as after the race itself; from there it can be watched again.</summary>
[SceneBehaviour]
public sealed class MenuRaceSelectRaceResult : Component
{
    private SceneObject m_scene_object = null!;
    private MenuRaceSelectManager m_manager = null!;
    private RaceResult? m_race_result;

    public static SceneRequest? ChangeScene(MenuRaceSelectManager manager, RaceResult race_result, SceneID entrance_scene) =>
        SceneStock.GetActiveSceneObject()?.ChangeScene(SceneID.RaceSelectRaceResult, manager, race_result, entrance_scene);

    public static SceneRequest? ChangeScene(MenuRaceSelectManager manager, long race_entry_id, int race_category, SceneID entrance_scene) =>
        ChangeScene(manager, new RaceResult { raceEntryId = race_entry_id, raceCategory = race_category }, entrance_scene);

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        m_manager = arg.FirstOrDefault() as MenuRaceSelectManager ?? GetInstance();
        m_manager.SceneObject = scene_obj;
        m_race_result = arg.ElementAtOrDefault(1) as RaceResult;
        StartRoutine(wait(arg.ElementAtOrDefault(2) as SceneID? ?? SceneID.Boot));
    }

    private IEnumerator wait(SceneID entrance_scene)
    {
        using var cover = new TouchCoverScope(SceneID.RaceSelectRaceResult);
        m_scene_object.AddSceneWithTag(SceneID.BackGround);
        foreach (SceneID id in new[] { SceneID.Footer, SceneID.MenuCourseModel, SceneID.MenuMachineModel })
            m_scene_object.CloseSceneWithTag(id);
        ApiTavrinResponseRacePreResult? race = null;
        ApiTavrinResponseRaceResultInfo? result = null;
        bool is_over = m_race_result is null;
        if (m_race_result is { } past) m_manager.RequestRacePreResult(past.raceEntryId, past.raceCategory, StartType.Replay, 1,
            (_, answer) =>
        {
            race = answer;
            if (answer is null) is_over = true;
            else m_manager.RequestRaceResultInfo(past.raceEntryId, past.raceCategory, info => (result, is_over) = (info, true));
        });
        while (!is_over) yield return null;
        if (race?.raceResultData is { } record) Show(record, result, entrance_scene);
        else GoBack(entrance_scene);
    }

    private void Show(RaceResultRecord record, ApiTavrinResponseRaceResultInfo? result, SceneID entrance_scene)
    {
        RaceUtility.Result.SetupResultList(UserDataHolder.UserInfo.Body.profileId, record, true, out List<RankData> rows);
        RaceUtility.Result.UpdataRaceResult(result?.raceResultInfoList, rows);
        m_scene_object.OpenScene(SceneID.RaceResultHUD, new RaceResultHUD.SceneArgs
        {
            RaceName = record.courseData?.name ?? "",
            ResultList = rows,
            IsLookedAtAgain = true,
            SettingList = RaceUtility.Result.SetupResultMachineSettings(rows, record),
            RaceResultAdviceHintsTipsUrlList = result?.raceResultAdviceHintsTipsUrlList,
            ResultBgmType = RaceUtility.Result.ResultBgmType.ResultGpNo1,
            CourseIdForBestMachineRegister = record.courseData?.courseId ?? 0,
        }).AddFinishedEvent(answer => MenuUtility.WaitCount(1, () =>
        {
            if (answer is true) WatchAgain();
            else GoBack(entrance_scene);
        }));
    }

    private void WatchAgain()
    {
        m_manager.SelectRaceType = RaceType.SeasonCupHistory;
        MenuRaceSelectManageScene.ChangeSceneRace(m_manager, new RaceEntry { raceEntryId = m_race_result!.raceEntryId,
            raceCategory = m_race_result.raceCategory, status = 1 }, 1, StartType.Replay, null);
    }

    private void GoBack(SceneID entrance_scene) => MenuRaceSelectManageScene.ChangeScene(m_manager,
        entrance_scene == SceneID.RaceManageScene ? RaceType.SeasonCup : RaceType.SeasonCupHistory);
}
