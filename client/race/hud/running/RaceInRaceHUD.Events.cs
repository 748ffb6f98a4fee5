/*
 * Receives the events of the RaceManager and turns them into state, sounds, announcements and
 * camera changes. The handlers update the entry of the lane and set m_is_dirty to ask for a
 * refresh, instead of redrawing the order themselves. What takes time runs in routines: the
 * announcement of the winner, the repeated count of machines still out, and the pause after a
 * crash. A retirement therefore has two stages: ResultRank is set at once, IsRetire only when the
 * pause is over. Subscribe and Unsubscribe must be paired on the same manager.
 */
using System.Collections;

namespace Tavrin.Client.Race;

/// <summary>What the lanes report while they run.</summary>
public sealed partial class RaceInRaceHUD
{
    private const float WATCH_FROM_GOAL_TIME = 10,
        RETIREMENT_SHOWN = 1;
    private const int INVOKE_PING_COUNT = 10,
        SECTIONS_BEFORE_ORDER = 2,
        MUSIC_OF_LAST_LAP = 2;

    /// <summary>
    /// m_goal_watch is never set back here, so it also tells whether the first goal has been seen.
    /// m_retire_wait may be started anew once it is over.
    /// </summary>
    private Routine? m_goal_watch,
        m_retire_wait;
    private float m_retire_wait_elapse;
    /// <summary>
    /// The highest lap whose time has been shown, so that no lap is shown twice.
    /// </summary>
    private int m_laps_for_timeattack;
    private bool m_is_subscribed;

    private void Subscribe(RaceManager? manager)
    {
        // A second subscription would run each handler twice. A null manager leaves the flag
        // unset, so a later call can still succeed.
        if (manager is null || m_is_subscribed)
            return;
        m_is_subscribed = true;
        manager.OnEndRace += OnEndRace;
        manager.OnLaneGoal += OnLaneGoalRace;
        manager.OnLaneCourseOut += OnLaneCourceOut;
        manager.OnLaneSectionPassing += OnLaneSectionPassing;
        manager.OnLaneLapPassing += OnLaneLapPassing;
        manager.OnRequestRankList += OnRequesteRankList;
        manager.OnSpecialMoveStarted += OnSpecialMoveStarted;
        manager.OnSpecialMoveBeforeStart += OnSpecialMoveBeforeStart;
        if (manager.GetAwakeningSequencer() is { } awakenings)
            awakenings.OnAwakeningActivated += OnAwakeningActivated;
    }

    /// <summary>
    /// Needs the manager that Subscribe got: removing handlers from another one does nothing, yet
    /// the flag would be cleared.
    /// </summary>
    private void Unsubscribe(RaceManager manager)
    {
        if (!m_is_subscribed)
            return;
        m_is_subscribed = false;
        manager.OnEndRace -= OnEndRace;
        manager.OnLaneGoal -= OnLaneGoalRace;
        manager.OnLaneCourseOut -= OnLaneCourceOut;
        manager.OnLaneSectionPassing -= OnLaneSectionPassing;
        manager.OnLaneLapPassing -= OnLaneLapPassing;
        manager.OnRequestRankList -= OnRequesteRankList;
        manager.OnSpecialMoveStarted -= OnSpecialMoveStarted;
        manager.OnSpecialMoveBeforeStart -= OnSpecialMoveBeforeStart;
        if (manager.GetAwakeningSequencer() is { } awakenings)
            awakenings.OnAwakeningActivated -= OnAwakeningActivated;
    }

    private void OnLaneSectionPassing(int lane_no, int record_index, long time)
    {
        if (LaneOf(lane_no) is not { } lane)
            return;
        Pass(lane, time);
        m_is_dirty = lane.PassageCount > SECTIONS_BEFORE_ORDER;
        // Only the leading lane counts, at passages divisible by 10, such as 10 and 20, so the
        // ping isn't sent for all lanes.
        if (lane_no == GetTopRunLaneIndex() + 1 && lane.PassageCount % INVOKE_PING_COUNT == 0)
            Manager?.InvokePing();
    }

    private void OnLaneLapPassing(int lane_no, int lap_count)
    {
        // The number is that of the lap now beginning, so the finished one is one less: entering
        // lap 2 shows the time of lap 1.
        ShowLapTime(lane_no, lap_count - 1);
        // The first lane to enter a lap moves the display on; those that follow stop here, so the
        // music and the final call come once.
        if (lap_count <= m_current_lap)
            return;
        m_current_lap = lap_count;
        m_current_lap_text.Text = lap_count.ToString();
        // Lap 3 reads entry 2. Laps beyond LAP_FLAGS have no entry and switch the climax camera
        // off without touching the array.
        Manager?.SetEnableClimaxCamera(lap_count <= LAP_FLAGS && m_climax_status[lap_count - 1]);
        if (lap_count != m_args.LapCount)
            return;
        SoundUtility.SetBGMBlockIndex(MUSIC_OF_LAST_LAP);
        if (!m_args.IsNoLive)
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_AnaFinalLap);
            // An own machine that is alive and behind reads its distance, 12345 becoming 12.345;
            // in all other cases the name of the race stands there.
            Announce(
                "Announce_Final",
                LaneOf(m_own_lane_no) is { IsAlive: true } own && DistanceOf(own) is > 0 and var distance
                    ? TextTable.GetText("TEXT_ID_UI_BEHIND", $"{distance / 1000f:0.000}")
                    : m_args.RaceName
            );
        }
        // Requested even when IsNoLive has left out the sound and the band.
        Manager?.RequestLiveTrigger(LiveTrigger.FinalLap);
    }

    private void OnLaneGoalRace(int lane_no, long goal_time)
    {
        if (LaneOf(lane_no) is not { } lane)
            return;
        Pass(lane, goal_time);
        lane.IsGoal = true;
        m_is_dirty = true;
        if (!m_args.IsNoLive)
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_AnaGoal);
            // True at the first goal only, so winner and watch are started once, while later goals
            // just play their sound.
            if (m_goal_watch is null)
            {
                StartRoutine(AnnounceGoal());
                m_goal_watch = StartRoutine(WatchFromGoal());
            }
        }
        // No further lap begins after the last one, so its time has to be shown from here.
        ShowLapTime(lane_no, m_args.LapCount);
        LeaveTarget(lane_no);
        AbortSpecialMove();
        // With the own machine home, the automatic camera changes over to the leader.
        if (!m_auto_chase_top && lane_no == m_own_lane_no)
            ChaseTop();
    }

    /// <summary>The band would hide the own machine on the line. Who comes close behind the winner reads by how much.</summary>
    private IEnumerator AnnounceGoal()
    {
        do yield return null; // lanes that come home in one step report by their number
        while (Manager?.IsGoalNear(m_own_lane_no) ?? false);
        // The list has at least one entry at the goal, since OnLaneGoalRace sets IsGoal before it
        // starts this routine. The least time wins, not the first report.
        RankData winner = m_order_list.FindAll(static entry => entry.IsGoal).MinBy(static entry => entry.Data.ResultTime)!.Data;
        long best = winner.ResultTime;
        // An own machine that came home second in 62345 against 61100 reads 1.245 and the winner's
        // name. If it won or isn't home yet, the winner's name and time are shown.
        Announce(
            "Announce_Goal",
            LaneOf(m_own_lane_no) is { IsGoal: true, Data: { } own } && own != winner
                ? TextTable.GetText("TEXT_ID_UI_BEHIND_WINNER", $"{(own.ResultTime - best) / 1000f:0.000}", winner.RacerName)
                : $"{winner.RacerName}  {RaceUtility.RaceTimeToString(best)}"
        );
    }

    private void OnLaneCourceOut(int lane_no, long status)
    {
        if (LaneOf(lane_no) is not { } lane)
            return;
        lane.Data.ResultRank = RankData.Rank.Retire;
        // The sign turns at each call, 45000 becoming -45000, so this relies on one report for
        // each lane.
        lane.Data.ResultTime = -lane.Data.ResultTime;
        lane.PassageCount = 0;
        lane.IsLapped = RaceUtility.IsLapBehind(status);
        m_is_dirty = true;
        if (m_camera_type == CameraType.TYPE_AUTO)
            m_chase_lock = true;
        // A new crash sets the clock of a wait already running back to 0, so the pause covers the
        // latest one and a single routine serves them all.
        m_retire_wait_elapse = 0;
        if (m_retire_wait is null or { IsOver: true })
            m_retire_wait = StartRoutine(WaitRetirement());
        if (m_args.IsNoLive || lane_no != m_own_lane_no)
            return;
        SoundUtility.PlayMenuSE(OutGame_SE.Race_UI_AnaRetire);
        // A lapped machine gets its fixed text. Otherwise the reason is looked up, and if it is
        // missing, 0 or the default code, the text stays empty.
        if (lane.IsLapped)
            Announce("Announce_Lapped", RaceUtility.GetTextDataForRetire(RaceUtility.Result.LAPPED_RETIRE_CODE));
        else
            Announce(
                "Announce_Retire",
                m_args.RetireReasonOf?.Invoke(lane_no) is { } reason and not (0 or RaceUtility.Result.DEFAULT_RETIRE_CODE)
                    ? RaceUtility.GetTextDataForRetirePlate(reason)
                    : ""
            );
    }

    /// <summary>
    /// Fills the caller's list in the present order of m_order_list; retired lanes are left out,
    /// and those at the goal are added only on request.
    /// </summary>
    private void OnRequesteRankList(List<byte> lanes, bool includes_goal)
    {
        foreach (OrderData entry in m_order_list)
            if (entry.Data.ResultRank != RankData.Rank.Retire && (includes_goal || !entry.IsGoal))
                lanes.Add((byte)entry.Data.LaneNo);
    }

    /// <summary>
    /// The rank only joins the queue; the plate that shows this lane takes it up in its own update.
    /// </summary>
    private void OnAwakeningActivated(byte lane_no, AwakeningSkillRank rank) =>
        m_plate_controller?.EnqueueAwakeningSkillRank(lane_no, rank);

    /// <summary>Nothing is left to see of the machine in the picture.</summary>
    private bool IsFilmedMachineHidden =>
        Manager is { } manager
        && manager.GetComponent<CameraController>() is { } cameras
        && manager.GetMachineObject(cameras.FilmedLane) is { ActiveInHierarchy: false };

    /// <summary>The camera stays with a crash for a moment, then looks for somebody who still runs.</summary>
    private IEnumerator WaitRetirement()
    {
        // Ends after the set time, or earlier if the filmed machine has been switched off and
        // there is nothing to look at.
        while (m_retire_wait_elapse < RETIREMENT_SHOWN && !IsFilmedMachineHidden)
        {
            yield return null;
            m_retire_wait_elapse += App.Current.Clock.Delta;
        }
        bool has_own_left = false;
        // Several lanes may have retired during one pause. IsRetire marks those already dealt
        // with, and FindAll returns a new list, so changes to m_order_list can't disturb the loop.
        foreach (OrderData entry in m_order_list.FindAll(static entry => entry.Data.ResultRank == RankData.Rank.Retire && !entry.IsRetire))
        {
            entry.IsRetire = true;
            LeaveTarget(entry.Data.LaneNo);
            has_own_left |= entry.Data.LaneNo == m_own_lane_no;
        }
        // Checked after all retired lanes are marked, so the camera turns to the leader once, and
        // only if the own machine is among them.
        if (!m_auto_chase_top && has_own_left)
            ChaseTop();
        m_chase_lock = false;
        m_is_dirty = true;
    }

    /// <summary>From the first goal on the announcer hears now and then how many are still out there.</summary>
    private IEnumerator WatchFromGoal()
    {
        // The wait itself grows, 10, 20, then 30 seconds, so the reports come 10, 30 and 60
        // seconds after the start. The loop has no end of its own.
        for (float wait = WATCH_FROM_GOAL_TIME; ; wait += WATCH_FROM_GOAL_TIME)
        {
            yield return new WaitSeconds(wait);
            Manager
                ?.GetLiveSequencer()
                ?.RequestRemainMachineCount(
                    m_order_list.Count(static entry => !entry.IsGoal && entry.Data.ResultRank != RankData.Rank.Retire)
                );
        }
    }

    private void ShowLapTime(int lane_no, int laps)
    {
        // Lap 0, which comes in when lap 1 begins, is stopped by the comparison with
        // m_laps_for_timeattack, so times[laps - 1] can't read before the array; the last check
        // guards its end.
        if (
            !m_args.IsTimeAttack
            || lane_no != m_own_lane_no
            || laps <= m_laps_for_timeattack
            || m_args.LapTimes is not { } times
            || laps > times.Length
        )
            return;
        m_laps_for_timeattack = laps;
        RaceTimePlate.Instantiate(
            new RaceTimePlate.SetupParams
            {
                RaceTime = times[laps - 1],
                Laps = laps,
                Parent = m_content,
            }
        );
    }
}
