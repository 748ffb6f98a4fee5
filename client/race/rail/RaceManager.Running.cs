/*
 * Leads a race through its phases and passes on what happens in the lanes. The usual order is
 * ReadyRace, StartPreRaceMode, AdjustRecordTime for a start by hand, StartRace and, once the lanes
 * have ended, FinallyRace. Listen ties each rail's events to the handlers here, which inform
 * outside listeners, the sequencers and the cameras. Goals and course-outs meet in EndLane, which
 * counts down the machines that StartRace counted and ends the race at zero. The remaining methods
 * hand requests to cameras, sequencer and machines, and mostly do nothing where their target is
 * missing.
 */
namespace Tavrin.Client.Race;

/// <summary>One showing after the other: on the grid, the start signal, the race, its end.</summary>
public sealed partial class RaceManager
{
    /// <summary>
    /// In the unit of SecondsLeft: with 0.4 left a lane counts as near, with 0.5 not yet.
    /// </summary>
    private const float NearGoal = 0.5f;

    public void ReadyRace()
    {
        m_race_timer.Stop();
        if (m_camera_controller is { } cameras)
        {
            // Stays 10 when there are no rails.
            int lowest = 10;
            foreach (RailController rail in m_lane_rail)
                lowest = Math.Min(lowest, rail.StartLaneNo);
            cameras.ChangeCameraDirect(lowest, CameraController.BirdEye);
            cameras.InterruptEventCamera(EventCameraType.PRE_START_PADDOCK, target_lane: -1, 0);
        }
        m_course.OnReadyMachineRail(m_lane_rail.Count);
        m_course.PropManageList.StartSignal?.SetToRedSignal();
        foreach (RailController rail in m_lane_rail)
        {
            rail.RestoreForReplay();
            rail.SetupLimitFallOutHeight();
        }
    }

    public void RestoreForReplay()
    {
        // FinallyRace suspends the start section, so it's created again before the rails are
        // readied for another showing.
        m_course.CreateStartSection();
        m_course.OnReadyMachineRail(m_lane_rail.Count);
        m_camera_controller?.Restore();
    }

    public void SetupOfFinal() => m_lane_rail.ForEach(static rail => rail.SetupOfFinal());

    /// <summary>Machines run during the start signal already; the player's waits for the reaction.</summary>
    public void StartPreRaceMode(int delay_lane_no)
    {
        // Until StartRace clears this, EndLane ignores goals and course-outs. The sequencer's lock
        // lasts just as long.
        m_is_pre_race = true;
        m_live_sequencer?.LockRequest();
        m_course.PropManageList.StartSignal?.SetToBlueSignal();
        // The lane left out here is started by AdjustRecordTime once its manual start arrives. A
        // number that matches no lane leaves none out.
        foreach (RailController rail in m_lane_rail)
            if (rail.StartLaneNo != delay_lane_no)
                rail.StartRailChase(is_pre_start: true, is_manual_start: false);
        OnStartRace?.Invoke(true);
    }

    public void AdjustRecordTime(int lane_no, int adjust_time, bool is_manual_start)
    {
        // -1 means all lanes. It only adjusts their times and starts none, even with
        // is_manual_start; an unknown lane changes nothing.
        if (lane_no == -1)
            m_lane_rail.ForEach(rail => rail.AdjustRecordTime(adjust_time));
        else if (GetRailController(lane_no) is { } rail)
        {
            rail.AdjustRecordTime(adjust_time);
            if (is_manual_start)
                rail.StartRailChase(is_pre_start: true, is_manual_start: true);
        }
    }

    public void SuspendPreRaceMode() => m_lane_rail.ForEach(static rail => rail.SuspendRailChase());

    public void StartRace()
    {
        m_is_pre_race = false;
        m_live_sequencer?.UnlockRequest();
        // Set before the rails start, as EndLane counts down from it with each lane that reports
        // its end.
        m_run_machine_count = m_lane_rail.Count;
        m_course.EnableGimmick();
        m_course.PropManageList.StartSignal?.SetToBlueSignal();
        // The timer gets the longest goal time of all lanes. Without lanes, DefaultIfEmpty
        // supplies a default value for Max to work on.
        m_race_timer.Start(m_lane_rail.Select(static rail => rail.GoalTime).DefaultIfEmpty().Max());
        // Reaches lanes that already run from the start signal as well; is_pre_start tells the two
        // calls apart.
        m_lane_rail.ForEach(static rail => rail.StartRailChase(is_pre_start: false, is_manual_start: false));
        OnStartRace?.Invoke(false);
    }

    public void StopRace()
    {
        // Ends the race from outside, whatever the number of machines still running, and reports
        // it as ended without a goal.
        m_race_timer.Stop();
        m_lane_rail.ForEach(static rail => rail.StopRailChase());
        m_live_sequencer?.FallSilent();
        OnEndRace?.Invoke(false);
    }

    public void FinallyRace()
    {
        m_course.DisableGimmick();
        m_course.SuspendStartSection();
    }

    // What lanes report

    private void Listen(RailController rail)
    {
        // Call this once per rail: a second time would add each handler again, and one goal would
        // then count as two machines in EndLane.
        rail.OnGoalRace += LaneGoal;
        rail.OnCourseOut += LaneCourseOut;
        rail.OnEventCamera += LaneEventCamera;
        rail.OnSectionPassing += SectionPassing;
        rail.OnLapPassing += (lane, lap) => OnLaneLapPassing?.Invoke(lane, lap);
        rail.OnInvokeSpecialMoveStarted += (lane, id) =>
        {
            // Outside listeners hear only of the special move that is being watched, the sequencer
            // of every lane's.
            if (IsWatchedSpecialMove(lane))
                OnSpecialMoveStarted?.Invoke();
            m_live_sequencer?.RequestSpecialMove(lane, id);
        };
        rail.OnInvokeSpecialMoveBeforeStart += lane =>
        {
            if (IsWatchedSpecialMove(lane))
                OnSpecialMoveBeforeStart?.Invoke();
        };
    }

    /// <summary>
    /// Watched means that the camera looks at this lane and its tornado scene is enabled. Without a
    /// camera controller nothing is watched.
    /// </summary>
    private bool IsWatchedSpecialMove(int lane) =>
        lane == LookAtLaneNo && m_camera_controller is { } cameras && cameras.IsEnableTornadoSceneCamera();

    private void LaneGoal(int lane, long goal_time)
    {
        // The lane's own goal is reported before EndLane may report the end of the race.
        OnLaneGoal?.Invoke(lane, goal_time);
        m_live_sequencer?.RequestGoal(lane);
        EndLane(goal_time);
    }

    private void LaneCourseOut(int lane, long status)
    {
        OnLaneCourseOut?.Invoke(lane, status);
        m_live_sequencer?.RequestRetire(lane, RaceUtility.IsLapBehind(status));
        // Null marks an end without a goal time.
        EndLane(null);
    }

    /// <summary>The last lane ends the race. What happens during the start signal doesn't count.</summary>
    private void EndLane(long? goal_time)
    {
        // With three machines the first two ends leave 2 and 1 and return here; the third reaches
        // 0 and goes on. During the start signal the check stops at its first half, so the counter
        // isn't touched.
        if (m_is_pre_race || --m_run_machine_count > 0)
            return;
        m_race_timer.Stop();
        // Only the last lane decides: if it reaches the goal, its time replaces the timer's. If it
        // flies off, listeners get false even though others may have reached the goal.
        if (goal_time is { } time)
            m_race_timer.SetOverwriteTimeForGoal(time);
        OnEndRace?.Invoke(goal_time is not null);
    }

    private void LaneEventCamera(int lane, int section_index, EventCameraType type)
    {
        // A duel is decided when the rival flies off.
        bool decides =
            type == EventCameraType.COURSE_OUT_SCENE && m_lane_rail.Count == 2 && m_camera_controller is { IsFilmingFinish: false };
        // The pattern covers both scene types, which are shown only for the watched lane or for a
        // course-out that decides a duel. Other types pass for any lane.
        if (type is EventCameraType.COURSE_OUT_SCENE or EventCameraType.TORNADO_SCENE && lane != LookAtLaneNo && !decides)
            return;
        m_camera_controller?.InterruptEventCamera(type, lane, section_index);
    }

    private void SectionPassing(int lane, int record_index, long time)
    {
        OnLaneSectionPassing?.Invoke(lane, record_index, time);
        m_live_sequencer?.RequestRaceSituation(record_index, lane);
        m_awakening_sequencer?.RequestAwakeningBySectionPassing(record_index, (byte)lane, (int)time);
        // Comes last, so the passing itself has been reported before another machine may be marked
        // as caught.
        checkLocalBehind(lane);
    }

    /// <summary>Whom the server has lapped retires when another machine really catches it on its lane.</summary>
    private void checkLocalBehind(int lane_no)
    {
        if (GetRailController(lane_no) is not { } catcher)
            return;
        int count = m_course.GetSectionCount(),
            section = catcher.CurrentySectionIndex;
        foreach (RailController other in m_lane_rail)
        {
            // Only machines on the same lane matter. One with a higher record index is ahead in
            // the race and not lapped, even if it is right in front.
            if (
                other == catcher
                || other.IsCourseOut
                || other.CurrentLaneNo != catcher.CurrentLaneNo
                || other.CurrentRecordIndex > catcher.CurrentRecordIndex
            )
                continue;
            // Caught means in the same section or the next one. The remainder closes the circle:
            // with 20 sections, a catcher in 19 also reaches a machine in 0.
            if (other.CurrentySectionIndex == section || other.CurrentySectionIndex == (section + 1) % count)
                other.SetLocalBehind();
        }
    }

    // What displays pass on

    public void ChangePaddockCamera() => m_camera_controller?.InterruptEventCamera(EventCameraType.RACE_PADDOCK, target_lane: -1, 0);

    public void ChangeStartSceneCamera(int target_lane_no) =>
        m_camera_controller?.InterruptEventCamera(EventCameraType.START_SCENE, target_lane_no, 0);

    public void ChangeTargetCamera(int lane_no)
    {
        // Zero and negative numbers name no lane and leave the camera as it is.
        if (lane_no > 0)
            m_camera_controller?.ChangeCameraDirect(lane_no, CameraController.Target);
    }

    public void ChangeTargetChaseCamera(int lane_no)
    {
        if (lane_no > 0)
            m_camera_controller?.ChangeCameraDirect(lane_no, CameraController.Chase);
    }

    public void ChangeBirdEyeCamera()
    {
        // The caller names no lane, so the first rail's start lane is used; without rails nothing
        // changes.
        if (m_lane_rail.Count > 0)
            m_camera_controller?.ChangeCameraDirect(m_lane_rail[0].StartLaneNo, CameraController.BirdEye);
    }

    public void ChangeSoundListner(bool to_sub_camera) => m_camera_controller?.SetIsUseSubListener(to_sub_camera);

    public void EnableControllCamera() => m_camera_controller?.EnableControllCamera();

    public void DisableControllCamera() => m_camera_controller?.DisableControllCamera();

    public void SetEnableClimaxCamera(bool is_enabled)
    {
        if (m_camera_controller is { } cameras)
            cameras.IsEnableClimaxCamera = is_enabled;
    }

    /// <summary>The camera waits for this lane at the line, or will in a moment.</summary>
    public bool IsGoalNear(int lane_no) =>
        m_camera_controller is { IsFilmingLine: true }
        || GetRailController(lane_no) is { EndsOffCourse: false, SecondsLeft: > 0 and < NearGoal };

    public void InvokePing() => m_camera_controller?.Ping();

    public void RequestLiveTrigger(LiveTrigger live_trigger) => m_live_sequencer?.Request(live_trigger);

    /// <summary>
    /// Looked up anew at each use, so it follows machines that are attached later. Rails without an
    /// attached machine drop out through OfType.
    /// </summary>
    private IEnumerable<MachineObject> Machines =>
        m_lane_rail.Select(static rail => rail.GetAttachedMachineObject()?.GetComponent<MachineObject>()).OfType<MachineObject>();

    public void PowerOnTargetLane(int lane_no)
    {
        // A machine that is already on is left alone, and a lane without a machine is passed over.
        if (GetMachineObject(lane_no)?.GetComponent<MachineObject>() is { IsPowerOn: false } machine)
            machine.PowerOn();
    }

    public void PowerOnAll()
    {
        foreach (MachineObject machine in Machines)
            if (!machine.IsPowerOn)
                machine.PowerOn();
    }

    public void PowerOnAllForEffect()
    {
        foreach (MachineObject machine in Machines)
            if (!machine.IsPowerOn)
                machine.PowerOnForEffect();
    }

    /// <summary>
    /// Also true when there are no machines at all, as All holds for an empty sequence.
    /// </summary>
    public bool IsAllMachinePowerOff() => Machines.All(static machine => !machine.IsPowerOn);
}
