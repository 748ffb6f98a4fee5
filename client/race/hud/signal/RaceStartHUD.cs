/*
 * Holds the scene's parts and the state that all steps of the start share, and judges the finger.
 * OnInitialized takes the arguments, prepares camera, machines and title, and sets the first step;
 * from then on OnUpdate runs whatever m_update_action holds. When a step asks CheckResult, the
 * time since the signal becomes a Result and, through SetAdjustTime, the milliseconds that the
 * server is sent. StartOwnMachine then shows the result and passes the same milliseconds to the
 * race manager.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>
/// The start signal. The player holds the button while the lamp is red and lets go when the blue one lights: the delay is judged,
/// moves the own times and goes to the server. Nothing else that the player does changes a race.
/// </summary>
[SceneBehaviour]
public sealed partial class RaceStartHUD : Component
{
    /// <summary>
    /// NONE means undecided. The steps test for it so that a start is judged and shown once.
    /// </summary>
    private enum Result
    {
        JUST,
        EXCELLENT,
        GOOD,
        BAD,
        NONE,
    }

    private const int MAX_START_DURATION = 1000,
        JUDGEMENT = 1;
    /// <summary>
    /// These are seconds, whereas MAX_START_DURATION is in milliseconds.
    /// </summary>
    private const float FRAME_TIME = 0.016f,
        DELAY_CHEER_TIME = 0.5f,
        SHORTEST_WAIT = 2.8f,
        LONGEST_TAP = 0.6f,
        SLOW_FRAME = 0.035f,
        PATIENCE = 3;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private GameObject m_image_red = null!,
        m_image_blue = null!;

    [SceneData]
    private Image m_hold_button = null!;

    [SceneData]
    private RectTransform m_canvas_rect = null!;

    /// <summary>Where talks stand so that they cover nothing that is touched.</summary>
    [SceneData]
    private RectTransform m_talk_rect = null!,
        m_title_text = null!;

    /// <summary>
    /// Ends of the three windows after the signal, in units of FRAME_TIME and not in frames really
    /// drawn: 15, 30 and 45 give 0.24, 0.48 and 0.72 seconds. They must rise in this order, since
    /// CheckResult tests them one after another.
    /// </summary>
    [SceneData]
    private byte m_just_frame = 15,
        m_excellent_frame = 30,
        m_good_frame = 45;

    /// <summary>Shows who can't read what the button wants.</summary>
    [SceneData]
    private Animator m_hand = null!;

    [SceneData]
    private Image m_image_ring = null!;

    [SceneData]
    private Label m_text_guide = null!,
        m_text_reaction = null!;

    [SceneData]
    private RectTransform m_reaction_mark = null!;

    [SceneData]
    private Chase2DComponent m_cursor_self = null!;

    [SceneData]
    private UIImageContainer m_image_lane_no = null!;

    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    private FinishArgs m_finish_args = new();
    /// <summary>
    /// The current step. It is never null; an empty action stands for nothing to do.
    /// </summary>
    private Action m_update_action = static () => { };
    private RaceUtility.TimeWatch m_time_watch = null!;
    private int m_adjust_time = MAX_START_DURATION;
    private Result m_result = Result.NONE;
    /// <summary>
    /// m_change_time is first the wait from the hold to the signal and, after a false start, the
    /// wait from the signal to the machine. m_time_unseen is the length of a slow first frame after
    /// the signal, below 0 until measured.
    /// </summary>
    private float m_change_time,
        m_time_unseen;
    private bool m_flag_auto_start,
        m_is_unreachable;

    private float JustWindow => m_just_frame * FRAME_TIME;
    private float ExcellentWindow => m_excellent_frame * FRAME_TIME;
    private float GoodWindow => m_good_frame * FRAME_TIME;

    /// <summary>
    /// Missing arguments, or some of another type, give a default SceneArgs: no manager, no entry,
    /// and so no request to the server.
    /// </summary>
    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        m_change_time = m_args.ChangeTime;
        // Handed to the scene once; the steps change its fields later and don't replace the
        // object.
        m_finish_args = new FinishArgs { Value = m_args.IsReplay ? 0 : MAX_START_DURATION };
        scene.FinishedArg = m_finish_args;
        if (m_args.IsReplay)
            SoundUtility.PlayBGM(SoundID.BgmID.TVRN_BGM_Race_PreRace);
        if (m_args.FadeTrigger is { IsFadeOut: true } fade)
            fade.Start(FadeTrigger.DefaultFadeTime);
        // The pattern finds a null reference, the second test also a manager that has been
        // destroyed.
        if (m_args.Manager is { } manager && manager != null)
        {
            manager.GetComponent<CameraController>()?.InterruptEventCamera(EventCameraType.START_EVENT, m_args.TargetLane, 0);
            manager.PowerOnTargetLane(m_args.TargetLane);
            manager.PowerOnAllForEffect();
            FollowOwnMachine(manager);
        }
        if (m_args.IsReplay)
        {
            m_canvas_rect.GameObject.FindFirstChild("Button")?.SetActive(false);
            m_canvas_rect.GameObject.FindFirstChild("Info_Gtext")?.SetActive(false);
            m_canvas_rect.GameObject.FindFirstChild("ruler")?.SetActive(false); // it judges the finger
        }
        RaceTitleBar.Instantiate(
            new RaceTitleBar.SetupParams
            {
                Title = m_args.RaceName,
                SubTitle = m_args.LapCount > 1 ? TextTable.GetText("TEXT_ID_UI_LAPS", m_args.LapCount) : "",
                Parent = m_title_text,
            }
        );
        scene.OnFinished.AddListener(OnFinished);
        m_animator.Enabled = true;
        m_animator.PlayNow("RaceStart_In");
        m_update_action = update_WaitIn;
        IRaceAutoPlay.Current?.SetupRaceStart();
    }

    private void FollowOwnMachine(RaceManager manager)
    {
        m_cursor_self.ChaseTarget = manager.GetMachineObject(m_args.TargetLane).OrNull()?.Transform;
        m_cursor_self.MainCamera = manager.GetMainCamera();
        m_cursor_self.UICamera = SceneStock.GetCanvasCamera();
        m_cursor_self.GameObject.SetActive(!m_args.IsSpectator && m_cursor_self.IsValid());
        // Lanes count from 1, the pictures from 0.
        m_image_lane_no.Show(m_args.TargetLane - 1);
    }

    private void OnFinished(object? _)
    {
        // Undoes what update_WaitIn switched off.
        RaceUtility.SetBodyCulling(true);
        m_args.OnFinished?.Invoke();
    }

    /// <summary>
    /// Nothing may play before OnInitialized, which enables the animator again and starts the way
    /// in.
    /// </summary>
    protected override void OnCreated() => m_animator.Enabled = false;

    /// <summary>
    /// One step for each frame: a step that sets another hands over to it in the next.
    /// </summary>
    protected override void OnUpdate() => m_update_action();

    // What the finger does

    /// <summary>The first finger lies on the button's disc, its rim included.</summary>
    private bool IsTouchingHoldButton() => IsOnHoldButton(reach: 1);

    /// <summary>It may wander a little past the rim; and the button is smaller while it is pressed.</summary>
    private bool IsHolding() => IsOnHoldButton(reach: 1.25f);

    /// <summary>
    /// A circle around the centre of the button's parent. At a width of 200, reach 1 takes a finger
    /// less than 100 away and reach 1.25 one less than 125 away. Only the first finger counts.
    /// </summary>
    private bool IsOnHoldButton(float reach)
    {
        if (!CommonInput.IsInput(0))
            return false;
        Rect place = App.Current.Interface.ScreenPlace((RectTransform)m_hold_button.Transform.Parent!);
        return Vector2.Distance(CommonInput.GetPosition(0), place.Center) < place.Width / 2 * reach;
    }

    // What it is worth

    /// <summary>Where pictures take long, the lamp is seen one after it was lit, and the finger is heard up to one after it has gone: neither is
    /// the player's delay.</summary>
    private Result CheckResult()
    {
        float elapsed = m_time_watch.Elapse(),
            unheard = App.Current.Clock.UnscaledDelta;
        // Frames shorter than 35 ms aren't corrected for, nor is the moment of the signal itself.
        if (unheard < SLOW_FRAME || elapsed <= 0)
            unheard = 0;
        // The first slow frame after the signal counts as the lamp's delay and not also as the
        // finger's. With frames of 50 ms, a release noticed at 0.30 seconds becomes 0.30 - 0.05 -
        // 0.05 = 0.20, which is JUST instead of EXCELLENT.
        if (m_time_unseen < 0 && elapsed > 0)
            (m_time_unseen, unheard) = (unheard, 0);
        if (!IsHolding())
            elapsed = Math.Max(0, elapsed - Math.Max(0, m_time_unseen) - unheard);
        else if (elapsed < GoodWindow)
            return Result.NONE;
        // Holding on to the end of the window gives GOOD with the window's length, 720 ms at 45
        // frames.
        elapsed = Math.Min(elapsed, GoodWindow); // then it starts by itself
        SetAdjustTime((int)(elapsed * 1000));
        // A time right on a limit belongs to the worse result: 0.24 seconds is EXCELLENT.
        return elapsed < JustWindow ? Result.JUST
            : elapsed < ExcellentWindow ? Result.EXCELLENT
            : Result.GOOD;
    }

    private void SetAdjustTime(int milliseconds) => m_finish_args.Value = m_adjust_time = milliseconds;

    /// <summary>
    /// A false start is shown at the release; StartOwnMachine comes later and passes false, so that
    /// it isn't shown twice. GOOD has no cue of its own, which the 0 stands for.
    /// </summary>
    private void PlayResultEffect(bool with_bad)
    {
        (string state, int cue) = m_result switch
        {
            Result.JUST => ("RaceStart_Just", OutGame_SE.Race_UI_EvaJust),
            Result.EXCELLENT => ("RaceStart_Excellent", OutGame_SE.Race_UI_EvaGood),
            Result.BAD => ("RaceStart_Bad", OutGame_SE.Race_UI_EvaBad),
            _ => ("RaceStart_Good", 0),
        };
        if (m_result == Result.BAD && !with_bad)
            return;
        m_animator.PlayNow(state, JUDGEMENT);
        if (cue > 0)
            SoundUtility.PlayMenuSE(cue);
        m_text_reaction.Show(m_result == Result.BAD ? "" : $"+{m_adjust_time / 1000f:0.000}");
        if (m_result == Result.BAD)
            return;
        // Both anchors get the same place on the ruler, the delay as a share of the good window:
        // 180 ms of 0.72 seconds is a quarter of the way.
        m_reaction_mark.AnchorMin = m_reaction_mark.AnchorMax = m_reaction_mark.AnchorMin with
        {
            X = Math.Clamp(m_adjust_time / 1000f / GoodWindow, 0, 1),
        };
        m_reaction_mark.GameObject.SetActive(true);
    }

    /// <summary>The own machine starts, as late as the finger was.</summary>
    private void StartOwnMachine()
    {
        PlayResultEffect(with_bad: false);
        m_args.Manager.OrNull()?.AdjustRecordTime(m_args.TargetLane, m_adjust_time, is_manual_start: true);
    }

    private void ShowLamp(bool is_blue)
    {
        m_image_red.SetActive(!is_blue);
        m_image_blue.SetActive(is_blue);
        m_text_guide.Text = is_blue ? "TEXT_ID_UI_LET_GO" : "TEXT_ID_UI_KEEP_HOLDING";
    }

    /// <summary>
    /// From 0, empty, to 1, full: it fills before the signal and drains after it.
    /// </summary>
    private void SetRing(float share)
    {
        m_image_ring.FillAmount = share;
    }
}
