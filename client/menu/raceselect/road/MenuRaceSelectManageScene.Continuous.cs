/*
 * Runs the stages of a world map as one series and settles them together.
 * setupWorldContinuousLimited picks its branch from what m_manager holds: an entry starts the
 * coroutine, a confirmed result opens the result view, and neither means going back. The coroutine
 * computes one stage at a time through RunStage, then confirms the collected entries in a single
 * request. The stage list and the results per stage live on the MenuWorldManager found in
 * PrevManager. From the result screen, WatchStage replays a stage and FinishSeries refreshes the
 * stages, then tells best score and rewards.
 */
using System.Collections;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using static Tavrin.Client.Menu.MenuRaceSelectManager;

namespace Tavrin.Client.Menu;

// A map whose stages are run one after the other with one machine: all are computed first, then shown together; each can be watched.
public sealed partial class MenuRaceSelectManageScene
{
    internal void setupWorldContinuousLimited()
    {
        // An entry means the series has yet to run. It is cleared only when the coroutine reports
        // back, because each stage still reads it; left in place, it would start the series again
        // on the next pass.
        if (m_manager.GetEntryInfo(MenuUtility.SelectMachineSlotIndex) is not null)
        {
            StartRoutine(
                waitWorldContinuousLimitedResult(code =>
                {
                    m_manager.ClearEntryInfo();
                    var screen = MenuWorldContinuousLimitedResult.GetFacade();
                    if (code == ErrorCode.SUCCESS_RESULT)
                        screen?.SetButtonInteractable(true);
                    else if (screen is not null)
                        screen.Close(() => WhenInFront(() => setup(false))); // the next screen takes this one's place, not the board's
                    else
                        setup(false);
                })
            );
        }
        else if (m_manager.ConfirmedRaceResult is null)
            GoBack();
        else if (MenuWorldContinuousLimitedResult.GetFacade() is { } open)
            open.ChangeResultType(MenuWorldContinuousLimitedResult.ResultType.Result);
        else
            OpenSceneWorldContinuousLimitedResult(MenuWorldContinuousLimitedResult.ResultType.Result);
    }

    /// <summary>
    /// Each way out hands on_finished one code. The world manager must have a stage list, otherwise
    /// the series ends before anything is requested.
    /// </summary>
    private IEnumerator waitWorldContinuousLimitedResult(Action<int> on_finished)
    {
        if (m_manager.PrevManager is not MenuWorldManager { ContinuousStageList: { } stages } world)
        {
            on_finished(ErrorCode.ERROR_RESULT);
            yield break;
        }
        // Collects the entries that got a result, for the one confirmation at the end. They stay
        // out of the shared ConfirmedRaceEntryList, which is emptied here.
        List<RaceEntry> run = [];
        m_manager.ConfirmedRaceEntryList = [];
        world.ContinuousResultInfoList = [];
        // The results of a near server would be there before the board that tells them.
        yield return OpenSceneWorldContinuousLimitedResult(MenuWorldContinuousLimitedResult.ResultType.WaitResult);
        // Holds back the first request until nothing covers the result screen, looking again each
        // frame.
        while (StandingPicture.IsOverScreenNow || DialogShade.IsSeen)
            yield return null;
        // Stages are looked up by stageNo from 1 up, so the order of the list doesn't matter.
        // Results must be added in this order because WatchStage finds them by position.
        for (int number = 1; number <= stages.Count; number++)
        {
            if (
                stages.Find(one => one.stageNo == number) is not { } stage
                || m_manager.GetEntryInfoByIndex(0) is not { } entered
                || MenuUtility.GetMachine(entered.MachineSlot) is not { } machine
            )
                continue;
            // Null stands for "no answer yet". RunStage reports through a callback, and the loop
            // below polls once a frame, so the next stage is never requested before this one is
            // done.
            int? code = null;
            m_manager.WaitingStartRaceEntryList = null;
            world.SetSelectStage(stage.raceWorldStageId, 0);
            RunStage(world, machine.machineId, entered.BatteryItemId, run, result => code = result);
            while (code is null)
                yield return null;
            // One failed stage ends the whole series and nothing in run is confirmed. With the
            // result cleared here and the entry cleared by the callback,
            // setupWorldContinuousLimited has only GoBack left.
            if (code != ErrorCode.SUCCESS_RESULT)
            {
                m_manager.ConfirmedRaceResult = null;
                on_finished(code.Value);
                yield break;
            }
            MenuWorldContinuousLimitedResult.GetFacade()?.UpdateView();
        }
        // If the screen was closed in the meantime, the series ends as an error before the
        // confirmation is sent.
        if (MenuWorldContinuousLimitedResult.GetFacade() is not { } screen)
        {
            on_finished(ErrorCode.ERROR_RESULT);
            yield break;
        }
        screen.ChangeResultType(MenuWorldContinuousLimitedResult.ResultType.Result);
        // The confirmation waits for the animation to end, and the screen's buttons are enabled
        // only after it succeeds.
        screen.StartAnimation(() =>
            m_manager.RequestRaceConfirmed(run, (is_confirmed, _) =>
                on_finished(is_confirmed ? ErrorCode.SUCCESS_RESULT : ErrorCode.ERROR_RESULT)
            )
        );
    }

    /// <summary>Enters, computes and reports one stage; nobody watches it.</summary>
    private void RunStage(MenuWorldManager world, long machine_id, int battery, List<RaceEntry> run, Action<int> on_finished) =>
        m_manager.RequestEntryRace(world.CreateRaceInfo(), machine_id, battery, world.SelectStageLevel, entry_code =>
        {
            // The request leaves its entry in WaitingStartRaceEntryList. The coroutine emptied
            // that list beforehand, so a leftover can't be taken for this stage's entry.
            RaceEntry? entry = m_manager.WaitingStartRaceEntryList?.FirstOrDefault();
            m_manager.WaitingStartRaceEntryList = null;
            if (entry is null)
            {
                // Success without an entry is turned into an error, since the coroutine would
                // otherwise count the stage as done.
                on_finished(entry_code == ErrorCode.SUCCESS_RESULT ? ErrorCode.ERROR_RESULT : entry_code);
                return;
            }
            m_manager.RequestRacePreResult(entry.raceEntryId, entry.raceCategory, StartType.Other, 1, (code, race) =>
            {
                if (race is null)
                {
                    on_finished(code);
                    return;
                }
                // Added before the race is started and completed by the last request, so
                // ResultInfo is null until then. The entry joins run only once that result is
                // there.
                var info = new MenuWorldManager.ContinuousResultInfo { PreResult = race };
                world.ContinuousResultInfoList?.Add(info);
                m_manager.RequestRaceStart(entry.raceEntryId, entry.raceCategory, 0, start =>
                {
                    if (start is null)
                        on_finished(ErrorCode.ERROR_RESULT);
                    else
                        m_manager.RequestRaceResultInfo(entry.raceEntryId, entry.raceCategory, result =>
                        {
                            info.ResultInfo = result;
                            if (result is not null)
                                run.Add(entry);
                            on_finished(result is null ? ErrorCode.ERROR_RESULT : ErrorCode.SUCCESS_RESULT);
                        });
                });
            });
        });

    /// <summary>
    /// Returns null when the screen is already open; the coroutine that yields it then just waits a
    /// frame.
    /// </summary>
    private SceneRequest? OpenSceneWorldContinuousLimitedResult(MenuWorldContinuousLimitedResult.ResultType result_type)
    {
        if (MenuWorldContinuousLimitedResult.GetFacade() is not null)
            return null;
        m_manager.Kind.PlayMusic(); // a race that was watched had its own
        return MenuWorldContinuousLimitedResult.OpenScene(m_manager.PrevManager as MenuWorldManager, result_type, WatchStage, FinishSeries);
    }

    private void WatchStage(int race_no)
    {
        var world = m_manager.PrevManager as MenuWorldManager;
        // race_no counts from 1: for 2, the stage with stageNo 2 is matched to its entry by
        // raceUniqueId, and the record is taken from index 1. Anything not found stays null, which
        // changeSceneRace answers with an error that leads back to setup.
        string? race = world?.ContinuousStageList?.Find(stage => stage.stageNo == race_no)?.raceUniqueId;
        RaceEntry? entry = m_manager.ConfirmedRaceResult?.RaceEntryList?.Find(one => one.raceUniqueId == race);
        ApiTavrinResponseRacePreResult? record = world?.ContinuousResultInfoList?.ElementAtOrDefault(race_no - 1)?.PreResult;
        MenuWorldContinuousLimitedResult
            .GetFacade()
            ?.Close(() => changeSceneRace(m_manager, entry, 1, StartType.Replay, record, code =>
                {
                    if (code != ErrorCode.SUCCESS_RESULT)
                        WhenInFront(() => setup(false));
                }));
    }

    private void FinishSeries()
    {
        if (MenuWorldContinuousLimitedResult.GetFacade() is not { } screen || m_manager.PrevManager is not MenuWorldManager world)
            return;
        // Keeps the buttons from starting the ending twice while the stages are refreshed.
        screen.SetButtonInteractable(false);
        // Taken before the refresh, so the dialog gets the list as it was held until then.
        List<RaceWorldContinuousStage>? before = world.ContinuousStageList;
        world.RefleshRaceStageInfo(_ =>
            MenuWorldManager.OpenSceneContinuousLimitedBestScoreDialog(m_scene_object, screen.TotalTime, before, () =>
            {
                if (m_manager.ConfirmedRaceResult is not { } result)
                    return;
                // Null means no reward dialog was opened, so nothing would call End later and it
                // is called at once.
                if (
                    MenuUtility.InstantiateRewardList(
                        result.AddResultRewardList,
                        End,
                        SelectDialog.DialogType.Reward,
                        parent: null,
                        message: "",
                        "TEXT_ID_UI_REWARD_SERIES"
                    )
                    is null
                )
                    End();
            })
        );

        void End()
        {
            // Must come before the result is set to null, because openSceneResultRace does nothing
            // without it.
            openSceneResultRace();
            m_manager.ConfirmedRaceResult = null;
            MenuWorldContinuousLimitedResult.GetFacade()?.Close(null);
        }
    }
}
