/*
 * Runs the shared course of a result screen: opening animation, active buttons, closing animation
 * and the end of the scene. A derived screen sets m_scene_object and m_fader and then calls Open;
 * later it calls Leave with the player's choice. m_update_action holds the wait in progress and is
 * null between the two, which is what IsIdle reports. OpenAnalysis lays the speed map over the
 * screen, and OnCloseAnalyze gives back the controls when it closes.
 */
namespace Tavrin.Client.Race;

/// <summary>What the result screens of runs against the clock share: in, keys, out. The answer is true when the player wants to see the run
/// again.</summary>
public abstract class ResultScreen : Component
{
    [SceneData]
    private protected Animator m_animator = null!;

    [SceneData]
    private protected CanvasGroup m_canvas_group = null!;

    private protected SceneObject m_scene_object = null!;
    private protected FadeTrigger? m_fader;
    private protected RaceResultButton? m_result_buttons;
    private ResultCamera? m_camera;
    private Action? m_update_action;

    protected override void OnCreated() => m_animator.Enabled = false;

    protected override void OnUpdate() => m_update_action?.Invoke();

    private protected bool IsIdle => m_update_action is null;
    /// <summary>
    /// A missing panel counts as locked, so handlers that check this do nothing before Open has
    /// made one.
    /// </summary>
    private protected bool IsPanelLocked => m_result_buttons == null || m_result_buttons.IsLock;

    private protected void Open(RaceResultButton.SetupParams buttons, RaceManager? race, List<RankData> rows)
    {
        // The camera takes the lane of the own row, else of the first row, else 0 for an empty
        // list.
        m_camera = ResultCamera.Show(race, (rows.Find(static row => row.IsOwn) ?? rows.FirstOrDefault())?.LaneNo ?? 0);
        m_fader?.Uncover();
        m_animator.Enabled = true;
        m_animator.PlayNow("RaceResult_In");
        m_result_buttons = RaceResultButton.Instantiate(buttons);
        m_update_action = update_WaitIn;
    }

    private void update_WaitIn()
    {
        if (!m_animator.HasEnded())
            return;
        m_update_action = null;
        // The buttons exist from Open on but are activated only here, after the opening animation.
        m_result_buttons.OrNull()?.Activate();
    }

    private protected void Leave(bool wants_replay, bool with_cue)
    {
        if (with_cue)
            SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        // The answer is kept on the scene: update_WaitClose reads it to decide about the camera.
        m_scene_object.FinishedArg = wants_replay;
        m_animator.PlayNow("RaceResult_Out");
        m_update_action = update_WaitClose;
        // Stops further taps while the screen is closing.
        m_canvas_group.TakesTouches = false;
        // Only a replay fades out; otherwise just the animation is played.
        if (wants_replay)
            m_fader?.Start(FadeTrigger.DefaultFadeTime);
    }

    private void update_WaitClose()
    {
        // Both the animation and the fade must be over. Without a fader the animation alone
        // decides.
        if (!m_animator.HasEnded() || m_fader is { IsEnd: false })
            return;
        m_update_action = null;
        // The result camera is ended here only for a replay; otherwise it is left running.
        if (m_scene_object.FinishedArg is true)
            m_camera.OrNull()?.End();
        m_scene_object.CloseSelfScene();
    }

    /// <summary>The map of the own run.</summary>
    private protected void OpenAnalysis(
        RaceManager? manager,
        CourseSpeedMap? analysis,
        List<RankData> rows,
        List<Tavrin.Protocol.Records.AwakeningSkillActivation>? skills,
        RaceSpeedMapHUD.AnalyzeDispContent content
    )
    {
        // Without data of the own run there is no lane to show, and no scene is opened.
        if (analysis?.BaseData is not { } own)
            return;
        m_scene_object.OpenScene(
            SceneID.RaceSpeedMapHUD,
            new RaceSpeedMapHUD.SceneArgs
            {
                RenderCamera = manager.OrNull()?.GetTemporaryCamera(),
                CourseObject = manager.OrNull()?.GetCourse(),
                SpeedMapData = analysis,
                TargetLaneNoList = [own.LaneNo],
                RankDataList = rows,
                ActivatedAwakeningSkills = skills,
                DispContent = content,
                OnClose = OnCloseAnalyze,
            }
        );
    }

    private protected void OnCloseAnalyze()
    {
        // The map's callback may come when this screen is already gone.
        if (this == null)
            return;
        m_canvas_group.TakesTouches = true;
        if (m_result_buttons != null)
            m_result_buttons.IsLock = false;
    }

    /// <summary>A time or, in its place, the text for none.</summary>
    private protected static void ShowTime(Label? time, Label? none, long milliseconds, bool has_time)
    {
        // Exactly one of the two labels is on. Where that one is null, no text is written.
        time.SetActive(has_time);
        none.SetActive(!has_time);
        if ((has_time ? time : none) is { } shown)
            shown.Text = RaceUtility.RaceTimeToString(has_time ? milliseconds : -1);
    }

    /// <summary>Faster runs have a minus, slower ones a plus: without it the gap reads like a time.</summary>
    private protected static string Difference(long time, long other) =>
        $"{(time < other ? "-"
            : time > other ? "+"
            : "")}{RaceUtility.RaceTimeToString(Math.Abs(time - other))}";
}
