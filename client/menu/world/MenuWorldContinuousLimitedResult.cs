/*
 * Shows a series of world stages in a scene of its own, with one plate for each stage and the
 * total time. OpenScene packs its arguments into an Opening, which OnInitializeEnd unpacks before
 * it draws the plates, starts the animation and requests the course pictures. While results are
 * awaited, plates appear up to the first stage without a result; in Result they are uncovered in
 * stage order, and then the board's own animation plays. The total needs both the Result type and
 * a flag that an animation event sets through GetFacade. Pictures arrive later by callback and are
 * kept here for their plates.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.World;

namespace Tavrin.Client.Menu;

/// <summary>The board of a series of stages: it fills while they are run, then tells each result and their sum.</summary>
[SceneBehaviour]
public sealed class MenuWorldContinuousLimitedResult : Component
{
    public enum ResultType
    {
        Invalid = -1,
        WaitResult,
        Result,
        Num,
    }

    public enum FacadeType
    {
        WorldContinuousLimitedResult,
        Num,
    }

    private sealed record Opening(MenuWorldManager? Manager, ResultType Type, Action<int> OnReplay, Action OnFinished);

    private const int THUMBNAIL = 256;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_total_time = null!,
        m_text_regulation_battery = null!;

    [SceneData]
    private RectTransform m_obj_parent = null!;

    [SceneData]
    private GameObject m_obj_retire_description = null!;

    [SceneData]
    private ButtonEx m_button_close = null!;

    [SceneData]
    private CourseImageCreator m_course_image_creator = null!;

    // Both by the number of their stage.
    private readonly SortedDictionary<int, MenuWorldContinuousLimitedResultPlate> m_plate_list = [];
    /// <summary>
    /// The board owns these sprites and disposes of them in OnDestroyed; the plates only show them.
    /// </summary>
    private readonly Dictionary<int, Sprite> m_thumbnail_sprite_list = [];
    private SceneObject m_scene_object = null!;
    private MenuWorldManager? m_manager;
    private ResultType m_result_type = ResultType.Invalid;
    private Action<int>? m_on_replay;
    private Action? m_on_finished;
    /// <summary>
    /// Until this is true the total stays blank in Result, even though the results are already
    /// known.
    /// </summary>
    private bool m_flag_apply_time;

    /// <summary>
    /// Written only when the sum is told, so it is 0 until then and keeps its last value
    /// afterwards.
    /// </summary>
    public long TotalTime { get; private set; }

    /// <summary>
    /// Sorted at each use, so the order of the manager's list doesn't matter. Without a manager it
    /// is empty, which is why updateViewPlate, called only for these stages, can rely on the
    /// manager being there.
    /// </summary>
    private IEnumerable<RaceWorldContinuousStage> Stages => (m_manager?.ContinuousStageList ?? []).OrderBy(static stage => stage.stageNo);

    /// <summary>Per cent that the battery gains between two stages; 0 when it gains none.</summary>
    private int BatteryRecovery =>
        m_manager?.GetRuleValue(m_manager.GetLastContinuousStageData()?.ruleList, RULE_TYPE_BATTERY_RECOVERY) ?? 0;

    /// <summary>
    /// Gives null when no scene object is active. The Opening arrives as the first element of the
    /// array in OnInitializeEnd.
    /// </summary>
    public static SceneRequest? OpenScene(MenuWorldManager? manager, ResultType result_type, Action<int> on_replay, Action on_finished) =>
        SceneStock
            .GetActiveSceneObject()
            ?.OpenScene(SceneID.WorldContinuousLimitedResult, new Opening(manager, result_type, on_replay, on_finished));

    public static MenuWorldContinuousLimitedResult? GetFacade(FacadeType type = FacadeType.WorldContinuousLimitedResult) =>
        type == FacadeType.WorldContinuousLimitedResult
            ? SceneStock.GetSceneObject(SceneID.WorldContinuousLimitedResult)?.FindFacade<MenuWorldContinuousLimitedResult>()
            : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Without an Opening the defaults stay: no stages, the type Invalid and no answers to
        // give.
        if (arg.FirstOrDefault() is Opening opening)
            (m_manager, m_result_type, m_on_replay, m_on_finished) = opening;
        UpdateView();
        SetButtonInteractable(false);
        // Back from a replay the hub leaves the board to itself; the sum must stand before it can be closed.
        StartAnimation(m_result_type == ResultType.Result ? () => SetButtonInteractable(true) : null);
        AwaitThumbnails(); // what draws them is still being loaded
        StartRoutine(setupCourseThumbnail());
    }

    protected override void OnDestroyed()
    {
        // Drawing is stopped before the finished sprites are disposed of. One that still arrives
        // later is disposed of by TakeThumbnail.
        m_course_image_creator.OrNull()?.StopCreateSprite();
        foreach (Sprite thumbnail in m_thumbnail_sprite_list.Values)
            thumbnail.Dispose();
    }

    private IEnumerator setupCourseThumbnail()
    {
        // The course scene has to be there before its facade can be handed to the creator. The
        // requests are then collected, and drawing starts only after the last of them; a stage
        // without a course makes none.
        yield return ModelCourse.AddScene();
        m_course_image_creator.SetSceneIDAndModelCourse(SceneID.WorldContinuousLimitedResult, ModelCourse.GetFacade());
        foreach (RaceWorldContinuousStage stage in Stages)
            if (stage.course is { } course)
                m_course_image_creator.CreateSprite(target: null, course, THUMBNAIL, THUMBNAIL, sprite =>
                    TakeThumbnail(stage.stageNo, sprite)
                );
        AwaitThumbnails();
        m_course_image_creator.StartCreateSprite();
    }

    /// <summary>
    /// The condition is true while the board lives and has fewer sprites than stages: 2 of 3 gives
    /// true, 3 of 3 gives false. Once the board is destroyed it is false, whatever is missing.
    /// </summary>
    private void AwaitThumbnails() =>
        StandingPicture.Instance?.WaitFor(() => !IsDestroyed && m_thumbnail_sprite_list.Count < Stages.Count());

    private void TakeThumbnail(int race_no, Sprite? sprite)
    {
        if (IsDestroyed)
            sprite?.Dispose();
        else if (sprite is not null)
        {
            // The sprite may come before its plate exists, because UpdateView can stop early.
            // Stored here, it is passed on by updateViewPlate when the plate is made.
            m_thumbnail_sprite_list[race_no] = sprite;
            m_plate_list.GetValueOrDefault(race_no)?.SetSprite(sprite);
        }
    }

    /// <summary>
    /// Going from WaitResult to Result also makes the plates that were held back, since UpdateView
    /// then runs through all stages.
    /// </summary>
    public void ChangeResultType(ResultType result_type)
    {
        m_result_type = result_type;
        UpdateView();
    }

    public void UpdateView()
    {
        // While results are awaited, the first waiting stage is drawn and ends the loop. With
        // results for stages 1 and 2 of 5, plates 1 to 3 are drawn, and 4 and 5 have to wait.
        foreach (RaceWorldContinuousStage stage in Stages)
            if (updateViewPlate(stage) is { FlagWait: true } && m_result_type == ResultType.WaitResult)
                break;
        bool has_rule = m_result_type == ResultType.Result && BatteryRecovery >= 1;
        m_text_regulation_battery.ShowText(
            has_rule ? TextTable.GetText("TEXT_ID_CONTINUOUS_LIMITED_BATTERY_REGULATION", BatteryRecovery) : ""
        );
        updateViewTextTime();
    }

    private MenuWorldContinuousLimitedResultPlate? updateViewPlate(RaceWorldContinuousStage stage)
    {
        int number = stage.stageNo;
        // Stage numbers start at 1 and the list at 0, so stage 3 reads element 2. Past the end
        // this is null, and the plate counts as waiting.
        MenuWorldManager.ContinuousResultInfo? result = m_manager!.ContinuousResultInfoList?.ElementAtOrDefault(number - 1);
        RaceResultMachine? own = OwnRow(result);
        var arg = new MenuWorldContinuousLimitedResultPlate.Arg(
            number,
            TextTable.GetText(stage.course?.name ?? ""),
            own?.position ?? 0,
            own?.time ?? 0,
            own?.raceResultAdviceTriggerId ?? 0,
            own is not null && BatteryRecovery > 0 ? own.startBatteryBp : -1,
            m_thumbnail_sprite_list.GetValueOrDefault(number),
            OnClickedButtonReplay,
            result?.ResultInfo is null,
            m_obj_parent
        );
        // A plate is made once for each number and only changed after that, so its covered state
        // survives a redraw.
        if (m_plate_list.TryGetValue(number, out MenuWorldContinuousLimitedResultPlate? plate))
            plate.ChangeInfo(arg);
        else if ((plate = MenuWorldContinuousLimitedResultPlate.Instantiate(arg)) is not null)
            m_plate_list[number] = plate;
        return plate;
    }

    /// <summary>
    /// The player's own row is the one whose position equals myPosition; without a result or a
    /// matching row it is null.
    /// </summary>
    private static RaceResultMachine? OwnRow(MenuWorldManager.ContinuousResultInfo? stage) =>
        stage?.ResultInfo is { } result ? result.raceResultInfoList.Find(row => row.position == result.myPosition) : null;

    /// <summary>A stage that wasn't finished, or took longer than that, counts with <paramref name="retire_time"/>.</summary>
    public static (long total, bool has_retired) SumTimes(IEnumerable<RaceResultMachine> own_rows, long retire_time)
    {
        long total = 0;
        bool has_retired = false;
        foreach (RaceResultMachine row in own_rows)
        {
            // With a retire time of 600, rows of 90 and 700 give a total of 690 and true. A time
            // of exactly 600 still counts as finished.
            bool is_retired = row.raceResultAdviceTriggerId >= 1 || row.time > retire_time;
            total += is_retired ? retire_time : row.time;
            has_retired |= is_retired;
        }
        return (total, has_retired);
    }

    public void SetFlagApplyTime(bool flag)
    {
        m_flag_apply_time = flag;
        updateViewTextTime();
    }

    private void updateViewTextTime()
    {
        // Type and flag may change in either order, since both setters end up here.
        bool is_told = m_result_type == ResultType.Result && m_flag_apply_time,
            has_retired = false;
        // Stages without an own row are dropped by OfType: they add nothing to the sum, not even
        // the retire time.
        if (is_told && m_manager?.ContinuousResultInfoList is { } results)
            (TotalTime, has_retired) = SumTimes(results.Select(OwnRow).OfType<RaceResultMachine>(), m_manager.ContinuousLimitedRetireTime);
        m_text_total_time.Text =
            is_told ? RaceUtility.RaceTimeToString((int)TotalTime)
            : m_result_type == ResultType.WaitResult ? RaceUtility.RaceTimeToString(-1)
            : "";
        m_obj_retire_description.SetActive(has_retired);
        // The first step below the total is the next goal, so the order of the list matters: with
        // 300, 200, 100 and a total of 250 it is 200. A total equal to a step has reached it. Find
        // gives 0 when no step is below, and then the text for the best is said.
        if (is_told && m_manager is { SeriesPrizeTimes: { Count: > 0 } steps })
            Transform
                .GetComponentInChildren<ListKeeper>(includeInactive: true)
                ?.Say(
                    steps.Find(time => time < TotalTime) is > 0 and var next
                        ? TextTable.GetText("TEXT_ID_UI_KEEPER_SERIES_NEXT", RaceUtility.RaceTimeToString(next))
                        : TextTable.GetText("TEXT_ID_UI_KEEPER_SERIES_BEST")
                );
    }

    public void StartAnimation(Action? on_finished)
    {
        if (m_result_type == ResultType.Result)
            StartRoutine(TellResults(on_finished));
        else
            MenuUtility.WaitAnimation(m_animator, "WorldContinuousLimitedResult_In", layer_index: 0, on_finished, flag_start: true);
    }

    private IEnumerator TellResults(Action? on_finished)
    {
        // The plates are copied because a redraw during the waits may add one, which would break
        // an enumeration of the dictionary itself. Its sorted keys give the order of the stages,
        // and each plate has to call back before the next one starts.
        foreach (MenuWorldContinuousLimitedResultPlate plate in m_plate_list.Values.ToList())
            yield return MenuUtility.Until(plate.StartResultAnimation);
        SoundUtility.PlayMenuSE(OutGame_SE.AutoEntry_Transit_Race);
        yield return MenuUtility.PlayToEnd(m_animator, "WorldContinuousLimitedResult_In2");
        on_finished?.Invoke();
    }

    /// <summary>
    /// This reaches only plates that exist; one that is made later starts locked and needs another
    /// call.
    /// </summary>
    public void SetButtonInteractable(bool is_interactable)
    {
        m_button_close.IsInteractable = is_interactable;
        foreach (MenuWorldContinuousLimitedResultPlate plate in m_plate_list.Values)
            plate.SetButtonInteractable(is_interactable);
    }

    /// <summary>It is seen until what follows is ready.</summary>
    public void Close(Action? on_finished) => m_scene_object.CloseBehindPicture(on_finished);

    private void OnClickedButtonReplay(int race_no) => Answer(() => m_on_replay?.Invoke(race_no));

    public void OnClickedButtonClose() => Answer(m_on_finished);

    /// <summary>
    /// Both keys answer through here, so neither does anything while results are awaited.
    /// </summary>
    private void Answer(Action? answer)
    {
        if (m_result_type == ResultType.WaitResult)
            return;
        answer?.Invoke();
        SoundUtility.PlayMenuSE_NORMALDECIDE();
    }
}

/// <summary>Lets the board's animation say when the sum appears.</summary>
public sealed class MenuWorldContinuousLimitedResultAnimationEventTrigger : Component
{
    /// <summary>
    /// Any value but 0 shows the sum and 0 takes it away; nothing happens when the board's scene
    /// can't be found.
    /// </summary>
    public void OnAnimationEventFlagApplyTime(int flag) => MenuWorldContinuousLimitedResult.GetFacade()?.SetFlagApplyTime(flag != 0);
}
