/*
 * Runs the race screen as a chain of steps held in m_update_action, which OnUpdate calls once a
 * frame. OnInitialized fills the order list and InitialSetup starts the race; update_Setup then
 * hands over to update_InRace or update_InTimeAttack. OnSkipRace switches to update_ForSkip, which
 * stops the race once the fade has ended. OnEndRace leads to update_WaitReverbaration, then
 * update_WaitOut closes the scene. m_is_dirty asks these steps for a new sort, and Manager may be
 * null throughout.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Race;

/// <summary>
/// Everything over the running race: laps, time, running order, announcements, commentary, cameras. It starts the race, follows what
/// its lanes report, and leaves when every machine has come to rest.
/// </summary>
[SceneBehaviour]
public sealed partial class RaceInRaceHUD : Component
{
    private const int LAYER_NORMAL = 0,
        LAYER_ANNOUNCE = 1,
        LAP_FLAGS = 5;

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private RectTransform m_content = null!,
        m_special_move_rect = null!;

    [SceneData]
    private Label m_title_text = null!,
        m_time_text = null!,
        m_total_lap_text = null!,
        m_current_lap_text = null!;

    [SceneData]
    private RaceInformationWindow m_information_window = null!;

    [SceneData]
    private Chase2DComponent m_cursor_self = null!;

    [SceneData]
    private Button m_race_skip_button = null!;

    [SceneData]
    private GameObject m_for_pvp_race_skip = null!;

    [SceneData]
    private Label[] m_text_announce_note = [];

    private SceneObject m_scene_object = null!;
    private SceneArgs m_args = new();
    private OrderPlateController? m_plate_controller;
    /// <summary>
    /// Lanes count from 1, and 0 means that there is no own machine to follow.
    /// </summary>
    private int m_own_lane_no,
        m_current_lap = 1;
    private bool m_is_enable_skip,
        m_is_execute_skip;
    private readonly bool[] m_climax_status = new bool[LAP_FLAGS];
    private Action m_update_action = static () => { };

    /// <summary>
    /// Asked anew at each use, so that a manager destroyed in the meantime reads as null in the
    /// patterns below.
    /// </summary>
    private RaceManager? Manager => m_args.Manager.OrNull();

    protected override void OnCreated()
    {
        // The animator stays off until InitialSetup has filled in the texts and plates.
        m_animator.Enabled = false;
        m_cursor_self.Hide();
        foreach (CameraType type in Enum.GetValues<CameraType>())
            ShowCameraType(type, is_selected: type == m_camera_type);
        DebugPreRaceAdapter.OnChangeVisibleInRaceHUD += ShowOrHide;
        ShowOrHide();
    }

    private void ShowOrHide() => GameObject.GetOrAddComponent<CanvasGroup>().Alpha = DebugPreRaceAdapter.IsVisibleInRaceHUD ? 1 : 0;

    protected override void OnUpdate()
    {
        // A step that replaces m_update_action takes effect in the next frame, unless it calls the
        // new one itself as update_Setup does.
        m_update_action();
        ShowLaneMarks();
    }

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        m_args = args.Length > 0 && args[0] is SceneArgs given ? given : new SceneArgs();
        // The list must be filled before InitialSetup, which may ask GetTopRunLaneIndex for the
        // first target. Until the first sort it stands in the order of StartList.
        foreach (RankData record in m_args.StartList)
        {
            record.ResultTime = 0;
            m_order_list.Add(new OrderData { Data = record });
        }
        m_title_text.Text = m_args.RaceName;
        m_retired_text = RaceUtility.GetTextDataForRetirePlate(RaceUtility.Result.DEFAULT_RETIRE_CODE);
        m_lapped_text = RaceUtility.GetTextDataForRetirePlate(RaceUtility.Result.LAPPED_RETIRE_CODE);
        scene.OnFinished.AddListener(_ => m_args.OnFinished?.Invoke());
        InitialSetup();
        if (m_args.ForPvpRaceSkip)
        {
            m_for_pvp_race_skip.SetActive(true);
            // The race was set up but not started. Music, autoplay and special move are left out,
            // and the screen goes on to its end.
            StopRace();
            return;
        }
        SoundUtility.PlayBGM(MusicOf(m_args));
        IRaceAutoPlay.Current?.SetupRace();
        LoadSpecialMove();
    }

    private void InitialSetup()
    {
        // A fade that is still running is left alone.
        if (m_args.FadeTrigger is { IsEnd: true } fade)
        {
            if (!fade.IsFadeOut)
                fade.ForceFadeEnd(false);
            fade.Start(FadeTrigger.DefaultFadeTime);
        }
        m_total_lap_text.Text = m_args.LapCount.ToString();
        m_current_lap_text.Text = "1";
        m_time_text.Text = RaceUtility.RaceTimeToString(0);
        // Makes the first frame of the race sort and fill the plates, before any lane has
        // reported.
        m_is_dirty = true;
        m_animator.Enabled = true;
        MakePlates();
        Subscribe(Manager);
        // MakePlates has to run first, as it sets m_own_lane_no. With own lane 3 the target index
        // is 2, and the start camera below gets lane 3 again.
        m_auto_chase_top = m_own_lane_no == 0;
        m_target_lane_index = m_own_lane_no > 0 ? m_own_lane_no - 1 : GetTopRunLaneIndex();
        ShowTargetLane();
        // Lap n is kept at index n - 1, so ClimaxLap 5 sets index 4. A value outside 1 to 5 sets
        // no flag and cannot overrun the array.
        if (m_args.ClimaxLap is >= 1 and <= LAP_FLAGS)
            m_climax_status[m_args.ClimaxLap - 1] = true;
        m_update_action = update_Setup;
        m_animator.PlayNow("RaceInRace_In", LAYER_NORMAL);
        if (!m_args.IsNoLive)
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_AnaStart);
            Announce("Announce_Start", m_args.RaceName);
            if (Manager is { } director)
                m_information_window.Setup(director.GetLiveSequencer(), MakeIllustPack(), ResourceUtility.VoiceTextSuffix);
        }
        // Without a manager there is nothing to start, and m_is_enable_skip stays false, so
        // OnSkipRace does nothing.
        if (Manager is not { } manager)
            return;
        FollowOwnMachine(manager);
        ShowAutoCamera();
        if (!m_args.ForPvpRaceSkip)
        {
            manager.StartRace();
            manager.RequestLiveTrigger(LiveTrigger.Start);
        }
        manager.ChangeStartSceneCamera(m_target_lane_index + 1);
        m_is_enable_skip = true;
    }

    private static GameObject? MakeIllustPack() => ResourceUtility.GetIllustPackObject() is { } pack ? Instantiate(pack) : null;

    private void FollowOwnMachine(RaceManager manager)
    {
        foreach (Chase2DComponent mark in m_lane_marks)
            (mark.MainCamera, mark.UICamera) = (manager.GetMainCamera(), SceneStock.GetCanvasCamera());
        m_cursor_self.GameObject.SetActive(false);
        if (m_own_lane_no == 0)
            return;
        m_cursor_self.ChaseTarget = manager.GetMachineObject(m_own_lane_no).OrNull()?.Transform;
        m_cursor_self.MainCamera = manager.GetMainCamera();
        m_cursor_self.UICamera = SceneStock.GetCanvasCamera();
        // Target and cameras must be set before IsValid is asked; a cursor that is not valid stays
        // hidden.
        m_cursor_self.GameObject.SetActive(m_cursor_self.IsValid());
    }

    /// <summary>One plate for each place, or only the own one against the clock.</summary>
    private void MakePlates()
    {
        RankData? own = m_args.StartList.Find(static record => record.IsOwn);
        // Against the clock the first starter counts as own when no record is marked so. In other
        // races the lane is then 0.
        m_own_lane_no = own?.LaneNo ?? (m_args.IsTimeAttack && m_args.StartList.Count > 0 ? m_args.StartList[0].LaneNo : 0);
        // No plates in a time attack without an own record or with IsNoOrderPlate.
        // m_plate_controller then stays null, which the other methods allow for.
        List<RankData> shown =
            !m_args.IsTimeAttack ? m_args.StartList
            : own is not null && !m_args.IsNoOrderPlate ? [own]
            : [];
        if (shown.Count == 0)
            return;
        m_plate_controller = new OrderPlateController(shown.Count);
        for (int i = 0; i < shown.Count; i++)
        {
            // A first rank by lane, lane 1 giving 0; the first AdjustOrderList replaces it.
            shown[i].ResultRank = (RankData.Rank)(shown[i].LaneNo - 1);
            if (
                RaceInOrderPlate.Instantiate(
                    new RaceInOrderPlate.SetupParams
                    {
                        Data = shown[i],
                        Parent = m_content,
                        Controller = m_plate_controller,
                        Index = i,
                        ShowsDistance = !m_args.IsTimeAttack,
                    }
                ) is
                { } plate
            )
                m_plate_controller.AddOrderPlate(plate);
        }
    }

    /// <summary>
    /// For the two World types the offset is added, so World_Race with offset 2 plays 44. For
    /// Gekisou_Battle it only chooses between 18 and 19, and a type not named here plays 11.
    /// </summary>
    private static int MusicOf(SceneArgs args) =>
        args.PlaySoundType switch
        {
            SoundType.Practice => 12,
            SoundType.Event_Qualify => 13,
            SoundType.Event_Final => 14,
            SoundType.World_Race => 42 + args.WorldBGMOffset,
            SoundType.World_Boss => 43 + args.WorldBGMOffset,
            SoundType.Test_Run => 15,
            SoundType.Team_Battle => 17,
            SoundType.Gekisou_Battle => args.WorldBGMOffset >= 1 ? 19 : 18,
            SoundType.Selected_BGM => args.SelectedBGM,
            SoundType.Official_Cup => 20,
            _ => 11,
        };

    private void Announce(string state, string note = "")
    {
        foreach (Label label in m_text_announce_note)
        {
            label.Text = note;
            // An empty note hides the label's parent as well, so each label here needs one.
            label.Transform.Parent!.GameObject.SetActive(note.Length > 0);
        }
        m_animator.PlayNow(state, LAYER_ANNOUNCE);
    }

    /// <summary>
    /// Plays the current state again from its end, so that HasEnded holds for this layer and
    /// update_WaitReverbaration need not wait for it.
    /// </summary>
    private void EndAnnouncement() => m_animator.PlayNow(m_animator.GetState(LAYER_ANNOUNCE).Name, LAYER_ANNOUNCE, 1);

    // Frame by frame

    private void update_Setup()
    {
        // Runs for one frame only, then calls the chosen step at once so that this frame already
        // shows time and order.
        m_race_skip_button.Clicked.SetListener(OnSkipRace);
        ConnectCameraButtons();
        m_update_action = m_args.IsTimeAttack ? update_InTimeAttack : update_InRace;
        m_update_action();
    }

    private void ShowTime()
    {
        if (Manager is { } manager)
            m_time_text.ShowFigures(RaceTimes.Write(manager.GetTimer().CurrentTimeMSec, stackalloc char[RaceTimes.Length]));
    }

    private void update_InRace()
    {
        ShowTime();
        // While a plate is running in, m_is_dirty stays set and the sort is put off. Several
        // passages in the meantime cost a single sort.
        if (!m_is_dirty || m_plate_controller is { IsRunningIn: true })
            return;
        AdjustOrderList();
        // The automatic camera is aimed only after a new sort, and not while m_chase_lock holds
        // it.
        if (m_camera_type == CameraType.TYPE_AUTO && !m_chase_lock)
            AimAutoCamera(follows_own: !m_auto_chase_top);
    }

    private void update_InTimeAttack()
    {
        if (Manager is null)
            return;
        ShowTime();
        if (!m_is_dirty)
            return;
        AdjustOrderList();
        if (m_camera_type == CameraType.TYPE_AUTO)
            AimAutoCamera(follows_own: true);
    }

    // The end

    public void OnSkipRace()
    {
        // Cleared below at the first press, so a second one cannot start the fade again.
        if (!m_is_enable_skip)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Menu_General_Final_Decide);
        m_is_enable_skip = false;
        if (m_args.FadeTrigger is { IsEnd: true, IsFadeOut: false } fade)
        {
            fade.ForceFadeEnd(true);
            fade.Start(FadeTrigger.DefaultFadeTime);
        }
        m_is_execute_skip = true;
        m_update_action = update_ForSkip;
        IRaceAutoPlay.Current?.ChangeScenenVisible(false); // it lies over the fader
    }

    private void update_ForSkip()
    {
        // Without a FadeTrigger the pattern does not match, and the race is stopped in the next
        // frame.
        if (m_args.FadeTrigger is { IsEnd: false })
            return;
        if (m_args.FadeTrigger is { IsFadeOut: false } fade)
            fade.ForceFadeEnd(false);
        // Comes before EndAnnouncement because it reactivates the animator's object if a special
        // move had hidden it.
        AbortSpecialMove();
        EndAnnouncement();
        StopRace();
    }

    private void StopRace()
    {
        if (Manager is { } manager)
            manager.StopRace();
        else
            OnEndRace(false);
    }

    /// <summary>The key still skips what is left: until all machines have come to rest.</summary>
    private void OnEndRace(bool _)
    {
        // Returning here keeps update_ForSkip in place, which calls StopRace itself when the fade
        // has ended.
        if (m_is_execute_skip && m_args.FadeTrigger is { IsEnd: false })
            return; // SKIP stops the machines as soon as the picture is covered
        m_update_action = update_WaitReverbaration;
        m_goal_watch?.Stop();
        if (m_args.IsTimeAttack)
            return;
        AdjustOrderList();
        // Set again after the sort if a plate was still moving; update_WaitReverbaration then
        // sorts once more when it stands.
        m_is_dirty = m_plate_controller is { IsRunningIn: true }; // a plate that comes in takes nobody else
    }

    private void update_WaitReverbaration()
    {
        ShowTime();
        if (m_is_dirty && m_plate_controller is { IsRunningIn: false })
            AdjustOrderList();
        if (
            !m_animator.HasEnded(LAYER_ANNOUNCE)
            || Manager is { } running && !running.IsAllMachinePowerOff()
            || m_args.FadeTrigger is { IsEnd: false }
        )
            return;
        // From here a skip would replace update_WaitOut and keep the scene from closing.
        m_is_enable_skip = false;
        if (!m_is_execute_skip) // the result uncovers the picture when its own one stands
            m_args.FadeTrigger?.Uncover();
        foreach (RaceInOrderPlate plate in m_plate_controller?.OrderPlateList ?? [])
            plate.Exit();
        m_animator.PlayNow("RaceInRace_Out", LAYER_NORMAL);
        IRaceAutoPlay.Current?.ChangeScenenVisible(false);
        m_update_action = update_WaitOut;
        if (Manager is not { } manager)
            return;
        // Stops listening before the manager winds up the race.
        Unsubscribe(manager);
        manager.FinallyRace();
        manager.ChangePaddockCamera();
    }

    private void update_WaitOut()
    {
        if (!m_animator.HasEnded(LAYER_NORMAL))
            return;
        // Emptied first, so that the scene is closed only once.
        m_update_action = static () => { };
        m_scene_object.FinishedArg = true;
        m_scene_object.CloseSelfScene();
    }

    protected override void OnDestroyed()
    {
        // The event is static and would otherwise go on calling this component after its end.
        DebugPreRaceAdapter.OnChangeVisibleInRaceHUD -= ShowOrHide;
        // After a normal end this is the second call of Unsubscribe, the first being in
        // update_WaitReverbaration.
        if (Manager is { } manager)
            Unsubscribe(manager);
    }
}
