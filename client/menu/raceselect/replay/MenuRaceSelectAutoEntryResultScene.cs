/*
 * Shows results of automatically run races as plates and hands the chosen one to the caller.
 * OnInitialized picks the path: Deal for the first time, ShowHistory later, or closing at once
 * when there are no results. Both paths end in Choose, which stores the race as the scene's
 * finishing argument, plays the way out and closes the scene; OnFinished then passes the result to
 * SceneArgs.OnFinished. In Deal the order of ResultList matters, as its first entry is dealt last
 * and is the one chosen.
 */
using System.Collections;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>
/// Results of races that ran without the player. The first time they are dealt one after the other, and the last one, its place still a
/// secret, leads into its race. Later they are a list to choose from.
/// </summary>
[SceneBehaviour]
public sealed class MenuRaceSelectAutoEntryResultScene : Component
{
    public sealed class SceneArgs
    {
        public List<RaceResult>? ResultList { get; set; }
        /// <summary>
        /// Gets the chosen race, or null when the player went back.
        /// </summary>
        public Action<RaceResult?>? OnFinished { get; set; }
        public bool IsFirstTime { get; set; }
    }

    private const string IN = "RaceAutoEntryResult_In",
        OUT = "RaceAutoEntryResult_Out",
        HISTORY_IN = "RaceAutoEntryResult_History_In",
        HISTORY_OUT = "RaceAutoEntryResult_History_Out";
    private const string SLIDE_IN = "MenuRaceSelectResultPlate_SideIn",
        SLIDE_IN_LAST = "MenuRaceSelectResultPlate_SelectIn",
        DOWN = "MenuRaceSelectResultPlate_Down";

    [SceneData]
    private RectTransform m_recent_contents = null!;

    [SceneData]
    private RectTransform m_history_contents = null!;

    [SceneData]
    private GameObject m_recent_top = null!;

    [SceneData]
    private GameObject m_history_top = null!;

    [SceneData]
    private RectTransform m_effective_node = null!;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_back_button = null!;
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    /// <summary>
    /// Goes up with the first choice and never down, so the scene ends once.
    /// </summary>
    private bool m_has_chosen;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_obj, object?[] arg)
    {
        m_scene_object = scene_obj;
        // Without arguments the empty default stays, which has no list and so closes the scene.
        m_args = arg.FirstOrDefault() as SceneArgs ?? m_args;
        m_recent_top.SetActive(m_args.IsFirstTime);
        m_history_top.SetActive(!m_args.IsFirstTime);
        m_back_button.SetActive(!m_args.IsFirstTime);
        if (m_args.ResultList is not { Count: > 0 } results)
            m_scene_object.CloseSelfScene();
        else if (m_args.IsFirstTime)
            StartRoutine(Deal(results));
        else
            ShowHistory(results);
    }

    [CalledOnSceneFinished]
    private void OnFinished(object? result) => m_args.OnFinished?.Invoke(result as RaceResult);

    /// <summary>
    /// Both paths complete the argument before making the plate: the history adds a click listener,
    /// the dealing sets the mode.
    /// </summary>
    private static MenuRaceSelectResultPlate.Arg PlateOf(RaceResult race, RectTransform parent) =>
        new(
            race.raceCategory,
            race.raceName,
            race.machineName,
            race.position,
            race.time,
            race.entryUnixTime,
            race.eventName,
            race.courseName,
            parent
        );

    private void ShowHistory(List<RaceResult> results)
    {
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Result_Normal);
        // Newest entry first. The loop variable is fresh for each race, so every listener keeps
        // its own.
        foreach (RaceResult race in results.OrderByDescending(static race => race.entryUnixTime))
        {
            MenuRaceSelectResultPlate.Arg arg = PlateOf(race, m_history_contents);
            arg.OnDetail.AddListener(() => Choose(race, HISTORY_OUT));
            MenuRaceSelectResultPlate.Instantiate(arg);
        }
        m_animator.Play(HISTORY_IN);
    }

    private IEnumerator Deal(List<RaceResult> results)
    {
        SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Race_PreRace);
        yield return Play(m_animator, IN);
        // Runs backwards: with three results the order is 2, 1, 0, and index 0 is the race that is
        // led into.
        for (int i = results.Count - 1; i >= 0; i--)
        {
            // The plates already lying in the list move down while the new one comes in on its own
            // node.
            foreach (MenuRaceSelectResultPlate earlier in m_recent_contents.GetComponentsInChildren<MenuRaceSelectResultPlate>())
                earlier.GetComponent<Animator>()?.Play(DOWN);
            MenuRaceSelectResultPlate.Arg arg = PlateOf(results[i], m_effective_node);
            arg.Mode = MenuRaceSelectResultPlate.PlateMode.RaceResult;
            // A plate that couldn't be made is skipped; the race at index 0 is still chosen after
            // the loop.
            if (MenuRaceSelectResultPlate.Instantiate(arg) is not { } plate)
                continue;
            // A negative time counts as no place, whatever the position says, and falls to the
            // default sound below.
            int place = results[i].time < 0 ? 0 : results[i].position;
            if (i == 0)
                plate.ApplySecretRank();
            // The last race gets the fixed fourth-place sound, so its place can't be heard either.
            // Otherwise places 2 and 3 share one sound, and 0 or 4 and beyond share another.
            SoundUtility.PlayMenuSE(
                i == 0
                    ? OutGame_SE.AutoEntry_Result_4_Fourth
                    : place switch
                    {
                        1 => OutGame_SE.AutoEntry_Result_1_First,
                        2 or 3 => OutGame_SE.AutoEntry_Result_2_3_Second,
                        _ => OutGame_SE.AutoEntry_Result_4_Fourth,
                    }
            );
            if (plate.GetComponent<Animator>() is { } motion)
                yield return Play(motion, i == 0 ? SLIDE_IN_LAST : SLIDE_IN);
            // The secret plate stays on its own node and isn't laid into the list.
            if (i == 0)
                break;
            plate.Transform.SetParent(m_recent_contents, keepWorldPlacement: false);
            // On top of the list, so the plate dealt most recently comes first.
            plate.Transform.SetAsFirstSibling();
        }
        SoundUtility.PlayMenuSE(OutGame_SE.AutoEntry_Transit_Race);
        Choose(results[0], OUT);
    }

    /// <summary>
    /// Turns the callback of WaitAnimation into something a coroutine can wait for. If the callback
    /// doesn't come, the routine waits on.
    /// </summary>
    private static IEnumerator Play(Animator animator, string state)
    {
        bool is_done = false;
        MenuUtility.WaitAnimation(animator, state, layer_index: 0, () => is_done = true, flag_start: true);
        while (!is_done)
            yield return null;
    }

    private void Choose(RaceResult? race, string motion)
    {
        // During the closing animation the buttons can still be pressed; a second choice must not
        // replace the first or close the scene twice.
        if (m_has_chosen)
            return;
        m_has_chosen = true;
        // Stored before the animation starts, so that it is in place when the scene closes.
        m_scene_object.FinishedArg = race;
        MenuUtility.WaitAnimation(m_animator, motion, layer_index: 0, () => m_scene_object.CloseSelfScene(), flag_start: true);
    }

    public void OnClickBack() => Choose(race: null, HISTORY_OUT);
}
