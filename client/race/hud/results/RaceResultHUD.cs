/*
 * Runs the race result as a chain of states: OnUpdate calls whatever method m_update_action holds.
 * OnInitialized sets up invitations, lets a PvP battle prepare its result, and then Open starts
 * the entry animation and creates the still inactive keys. Once that animation ends, the racer
 * plates appear one after another, each starting the next, and ReadyNextScene activates the keys
 * and may open the advice after a short wait. Leave stores the answer in FinishedArg, which has to
 * be set before the scene closes.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>How a race ended: a row for each racer, then what to do next. Its answer is true when the player wants to see it
/// again.</summary>
[SceneBehaviour]
public sealed partial class RaceResultHUD : Component
{
    private const float ADVICE_DELAY = 0.25f,
        PLATE_HEIGHT = 146; // with the gap below it
    private const int MOST_PLATES = 5;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_title_text = null!,
        m_content = null!,
        m_board = null!,
        m_button_area = null!;

    [SceneData]
    private CanvasGroup m_canvas_group = null!;

    [SceneData]
    private GameObject m_own_place = null!;

    [SceneData]
    private Ui.UIImageContainer m_image_own_place = null!;

    [SceneData]
    private Label m_text_own_time = null!;

    [SceneData]
    private Label m_text_own_caption = null!;

    [SceneData]
    private GameObject m_new_best = null!;

    private readonly RaceResultHudInvite raceResultHudInvite = new();
    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    private FadeTrigger? m_fader;
    private ResultCamera? m_camera;
    private RaceResultButton? m_result_buttons;
    private RaceUtility.TimeWatch? m_advice_watch;
    private bool m_opens_advice;
    private Action m_update_action;

    /// <summary>
    /// Set in the constructor because a field initializer can't refer to an instance method.
    /// OnUpdate calls the delegate without a null check, so it must hold something from the start.
    /// </summary>
    public RaceResultHUD() => m_update_action = update_None;

    private List<RankData> Rows => m_args.ResultList;
    private RankData? Own => Rows.Find(static row => row.IsOwn);
    public bool IsPvp => m_args.PvpManager is not null;
    /// <summary>
    /// Offered only when the battle has a result and the own row isn't first. A missing own row
    /// disables it; a retired one counts as a defeat and allows it.
    /// </summary>
    public bool IsDisablePvpRevengeButton =>
        m_args.PvpManager is not { HasResult: true } || Own is not { ResultRank: not RankData.Rank.Rank_1st };

    /// <summary>
    /// Held still until Open, so the entry doesn't play while invitations and battle data are being
    /// fetched.
    /// </summary>
    protected override void OnCreated() => m_animator.Enabled = false;

    protected override void OnUpdate() => m_update_action();

    private void update_None() { }

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        m_fader = args.Length > 1 ? args[1] as FadeTrigger : null;
        m_own_place.SetActive(false);
        // The callback can arrive after the screen is gone, hence the check inside; Open repeats
        // it because PrepareResult may take time as well.
        raceResultHudInvite.Initialize(scene, Rows, () =>
        {
            if (this == null)
                return;
            if (m_args.PvpManager is { } battle)
                battle.PrepareResult(Open);
            else
                Open();
        });
    }

    /// <summary>
    /// Has to be called after the battle has prepared its result, since the revenge key depends on
    /// HasResult. The analysis key needs data and an own row, and outside the solo display at least
    /// one entry in DataCount.
    /// </summary>
    private RaceResultButton.SetupParams Buttons() =>
        new()
        {
            Parent = m_button_area,
            ParentScene = m_scene_object,
            OnReplay = OnReplay,
            OnNextScene = OnNextScene,
            onRaceAnalyze = DisplayAnalyze,
            OnPvpRevenge = OnPvpRevenge,
            OnRegisterBestMachine = m_args.DisableRegisterBestMachine ? null : OnRegisterBestMachine,
            DisableRegisterBestMachine = m_args.DisableRegisterBestMachine,
            DisableReplay = m_args.IsTutorial,
            DisableAdvice = !HasAdvice,
            DisableRaceAnalyze =
                m_args.IsTutorial
                || m_args.AnalyzeData is not { } analysis
                || Own is null
                || !m_args.IsDisplaySoloAnalize && analysis.DataCount < 1,
            DisablePvpRevenge = IsDisablePvpRevengeButton,
            RaceResultAdviceHintsTipsUrlList = m_args.RaceResultAdviceHintsTipsUrlList,
        };

    private bool HasAdvice => !m_args.IsTutorial && m_args.RaceResultAdviceHintsTipsUrlList is { Count: > 0 };

    private void Open()
    {
        if (this == null)
            return;
        RaceTitleBar.Instantiate(new RaceTitleBar.SetupParams { Title = m_args.RaceName, Parent = m_title_text });
        // A short list stands right above the keys, and leaves more of the picture free.
        float drop = Math.Max(0, MOST_PLATES - Rows.Count) * PLATE_HEIGHT;
        // With 3 rows the board sinks by (5 - 3) * 146 = 292; with 5 or more it stays. The shift
        // is relative, so running Open twice would move it twice.
        m_board.AnchoredPosition -= new Vector2(0, drop);
        // Looks at the own lane, or else the first row's, or lane 0 for an empty list. The board's
        // shift goes along as a share of its height.
        m_camera = ResultCamera.Show(
            m_args.Manager.OrNull(),
            Own?.LaneNo ?? Rows.FirstOrDefault()?.LaneNo ?? 0,
            drop / m_board.Rect.Height
        );
        m_fader?.Uncover();
        m_animator.Enabled = true;
        m_animator.PlayNow("RaceResult_In");
        m_update_action = update_WaitIn;
        m_result_buttons = RaceResultButton.Instantiate(Buttons());
        RaceUtility.Result.PlayResultBGM(Own, m_args.ResultBgmType);
        m_args
            .Manager.OrNull()
            ?.GetLiveSequencer()
            ?.RequestRaceResult(Rows.Count > 0 && Rows[0].ResultRank != RankData.Rank.Retire, is_new_record: false);
        IRaceAutoPlay.Current?.SetupRaceResult();
        // Only noted here; ReadyNextScene acts on it once the plates are done, and TeachPvp may
        // withdraw it before.
        m_opens_advice =
            HasAdvice && RaceUtility.IsAutoAdviceDialog() && !m_args.IsLookedAtAgain && IRaceAutoPlay.Current is not { IsAutomatic: true };
        TeachPvp();
    }

    /// <summary>The first battles explain the key for a revenge; advice never covers it.</summary>
    private void TeachPvp()
    {
        if (m_args.PvpManager is not { NeedsLesson: true } battle || Own is not { } own)
            return;
        // a defeat ends with the arrow at the key
        bool has_won = own.ResultRank == RankData.Rank.Rank_1st,
            opens_advice = m_opens_advice && has_won;
        // Withdrawn while the lesson runs. The callback restores it only if the lesson was
        // cleared, the battle won and advice was due before; after a defeat it stays off.
        m_opens_advice = false;
        battle.Teach(
            has_won,
            () => m_result_buttons.OrNull()?.GetRevengeButton(),
            is_cleared => m_opens_advice |= is_cleared && opens_advice
        );
    }

    // The rows, one after another

    private void update_WaitIn()
    {
        if (!m_animator.HasEnded())
            return;
        // The plates carry on through their own end events, so no update is needed until
        // ReadyNextScene.
        m_update_action = update_None;
        ShowOwnPlace();
        ShowPlate(0);
    }

    private void ShowOwnPlace()
    {
        if (Own is not { } own)
            return;
        // A time below 1 means out of the race: the reason for retiring replaces the time, the
        // caption changes, and the place image is switched off after being filled.
        m_own_place.SetActive(true);
        m_image_own_place.Show((int)own.ResultRank);
        m_text_own_time.Show(
            own.ResultTime < 1 ? RaceUtility.GetTextDataForRetirePlate(own.RetireReason) : RaceUtility.RaceTimeToString(own.ResultTime)
        );
        m_text_own_caption.Show(TextTable.GetText(own.ResultTime < 1 ? "TEXT_ID_UI_OUT_OF_RACE" : "TEXT_ID_UI_YOUR_TIME"));
        m_image_own_place.SetActive(own.ResultTime >= 1);
        m_new_best.SetActive(m_args.IsNewRecord);
    }

    private void ShowPlate(int index)
    {
        // Past the last row the keys are released. An empty list gets here at once from
        // ShowPlate(0).
        if (index >= Rows.Count)
        {
            ReadyNextScene();
            return;
        }
        RankData row = Rows[index];
        // Analysis data gives even an NPC's plate a detail key. OnClickDetail decides later what
        // the row really offers and may open nothing.
        bool has_detail = !m_args.IsTutorial && (m_args.AnalyzeData is not null || !row.IsNpc && row.ProfileID.Length > 0);
        var setup = new RaceRacerPlate.SetupParamsForResult
        {
            Data = row,
            Base = new RaceRacerPlate.BaseParams { ListIndex = index, Parent = m_content },
            OnDetail = has_detail ? OnClickDetail : null,
            OnInvite =
                !m_args.IsTutorial && raceResultHudInvite.IsInvitable(row.ProfileID) ? raceResultHudInvite.OnClickInviteButton : null,
            WinsCount = has_detail ? m_args.PvpManager?.WinsInRow ?? 0 : 0,
            BestTime = Rows[0].ResultTime,
            Picture = m_args.Pictures?.GetValueOrDefault(row.LaneNo) ?? MachinePhoto.Take(m_args.Manager.OrNull(), row.LaneNo),
        };
        // If a plate can't be made, the remaining rows are left out, but the player still gets the
        // keys and can go on.
        if (RaceRacerPlate.Instantiate(setup) is not { } plate)
        {
            ReadyNextScene();
            return;
        }
        // Each plate is added in row order, because the invitation finds it again by its list
        // index.
        raceResultHudInvite.AddRacerPlate(plate, setup);
        plate.OnEndAnimation += ended => ShowPlate(ended + 1);
    }

    // What then

    private void ReadyNextScene()
    {
        // With automatic advice this method runs twice: first to start the wait, then from
        // update_DelayAutoAdvice to settle in update_WaitClickButton.
        m_result_buttons.OrNull()?.Activate();
        m_update_action = update_WaitClickButton;
        if (!m_opens_advice)
            return;
        m_advice_watch = new RaceUtility.TimeWatch(is_real_time: false);
        m_update_action = update_DelayAutoAdvice;
    }

    private void update_DelayAutoAdvice()
    {
        if (m_advice_watch!.IsWithin(ADVICE_DELAY))
            return;
        // Cleared before ReadyNextScene is called again, or the wait and the dialog would start
        // over without end.
        m_opens_advice = false;
        m_result_buttons.OrNull()?.OpenAdviceDialog();
        ReadyNextScene();
    }

    private void update_WaitClickButton()
    {
        // Autoplay goes on through the same handler as the key, so the lock also holds it back.
        // Without autoplay the screen waits for the player.
        if (IRaceAutoPlay.Current?.CheckWaitTime(IRaceAutoPlay.WaitSecondRaceResult) ?? false)
            OnNextScene();
    }

    /// <summary>
    /// Delegates are equal when target and method match, so comparing with a method name works.
    /// Entry, advice delay and both ways of leaving block the keys. While plates appear the state
    /// is update_None, which passes, but the panel is still inactive then.
    /// </summary>
    private bool IsButtonLocked =>
        m_update_action != update_None && m_update_action != update_WaitClickButton || m_result_buttons == null || m_result_buttons.IsLock;

    private void OnNextScene()
    {
        if (IsButtonLocked)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        Leave(wants_replay: false);
    }

    private void OnReplay()
    {
        if (IsButtonLocked)
            return;
        Leave(wants_replay: true);
        // Only a replay starts the fade; update_WaitClose then waits for it together with the exit
        // animation.
        m_fader?.Start(FadeTrigger.DefaultFadeTime);
    }

    private void Leave(bool wants_replay)
    {
        m_scene_object.FinishedArg = wants_replay;
        m_canvas_group.TakesTouches = false;
        if (!wants_replay && m_args.Manager is null) // a past race: it stands until the list is back
        {
            // An empty state of its own rather than update_None, because IsButtonLocked lets
            // update_None through and the keys must stay blocked while the screen still stands.
            m_update_action = update_Left;
            m_scene_object.CloseBehindPicture();
            return;
        }
        m_animator.PlayNow("RaceResult_Out");
        m_update_action = update_WaitClose;
        if (!wants_replay)
            DialogShade.Rise(RaceResultRankDialog.DARK);
    }

    private void update_Left() { }

    private void update_WaitClose()
    {
        if (!m_animator.HasEnded() || m_fader is { IsEnd: false })
            return;
        // Cleared first so that the closing below runs only once.
        m_update_action = update_None;
        // The camera is ended only for a replay; when going on it is left as it is.
        if (m_scene_object.FinishedArg is true)
            m_camera.OrNull()?.End();
        m_scene_object.CloseSelfScene();
    }

    /// <summary>
    /// The battle receives OnNextScene to call, so a revenge leaves with the answer false and is
    /// subject to the same lock as the next key.
    /// </summary>
    private void OnPvpRevenge() => m_args.PvpManager?.AskForRevenge(OnNextScene);
}
