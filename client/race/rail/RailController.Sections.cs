/*
 * Carries a machine from one recorded piece of the race to the next and decides how it moves
 * there. DelayStart enters through changeStartSlopeSection; afterwards the rail point's
 * end-of-animation event calls onEndAnimation, which advances lane and record index and hands over
 * to changeSection. While records remain, EnterSection raises the passing events, loads the
 * piece's clip into the rail point and picks an action; after that EndRecords settles finish,
 * retirement or crash. Time left over from one piece is passed on as the start time of the next,
 * so the replay keeps to the recorded clock.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>From piece to piece: which record, which lane, which motion, and what it means.</summary>
public sealed partial class RailController
{
    private const long Behind = (long)(SectionStatusFlag.COURSE_OUT | SectionStatusFlag.LAP_BEHIND);

    /// <summary>What a crash throws a machine up with: a share of its speed, and metres a second at most.</summary>
    private const float BouncesBy = 0.35f,
        HighestBounce = 1.6f;

    private void changeStartSlopeSection(float over_time)
    {
        m_is_disable_lane_move = true;
        if (m_machine is not null)
            m_machine.IsStartLane = true;
        m_is_enable_easing_move = false;
        m_is_ignore_gravity = IgnoreGravityType.True;
        switchAction(ActionType.Inherit);
        if (
            m_parent_course.GetStartSlopeSection() is { } slope
            && slope.GetAnimationClip(CurrentLaneNo, m_start_record, is_grounding: true) is { } clip
        )
        {
            m_rail_point.ChangeSection(clip, slope.GetForRailPointNode(), m_start_record, m_start_delay_time, over_time);
            m_rail_point.SetForStartSlope();
            return;
        }
        // Without a slope the first piece takes its time too.
        m_current_record_index = 0;
        changeSection(m_start_delay_time, over_time);
    }

    private void onEndAnimation(RailPoint point, float over_time, bool is_start_slope)
    {
        // On the slope the index is still -1; it becomes 0 here and that branch doesn't raise it
        // further, so record 0 is the first to be entered.
        if (m_current_record_index < 0)
            m_current_record_index = 0;
        m_current_section_index = m_current_record_index % m_parent_course.GetSectionCount();
        int previous_time;
        if (is_start_slope)
        {
            previous_time = m_start_record.passageTime;
            if (!m_is_pre_start)
                m_parent_course.OnReadyEndOutStartSection();
        }
        else
        {
            CurrentLaneNo = m_parent_course.GetSection(m_current_section_index)!.GetNextLaneNo(CurrentLaneNo);
            // Beyond the last record the 0 has no effect, because changeSection then goes to
            // EndRecords, which takes only the start time.
            previous_time = m_current_record_index < m_record_lists.Count ? m_record_lists[m_current_record_index].passageTime : 0;
            m_current_record_index++;
        }
        changeSection(previous_time, over_time);
    }

    private void changeSection(int prev_section_time, float start_time)
    {
        m_is_disable_lane_move = false;
        if (m_machine is null)
            return;
        m_machine.IsStartLane = false;
        // m_override_behind ends the run with records still left: a machine retired while entering
        // record 30 of 40 plays that piece out and comes here with index 31.
        if (m_current_record_index >= m_record_lists.Count || m_override_behind)
            EndRecords(start_time);
        else
            EnterSection(prev_section_time, start_time);
    }

    private void EnterSection(int prev_section_time, float start_time)
    {
        SectionRecord record = m_record_lists[m_current_record_index];
        // Copied by value, since extra flags may be added to the status below and the stored
        // records are needed again for a replay.
        m_current_record.status = record.status;
        m_current_record.passageTime = record.passageTime;
        int count = m_parent_course.GetSectionCount();
        m_current_section_index = m_current_record_index % count;
        OnSectionPassing?.Invoke(StartLaneNo, m_current_record_index, prev_section_time);
        // Laps count from 1 and are told on entering the first section: with 12 sections, record
        // 24 gives 24 / 12 + 1 = lap 3.
        if (m_current_section_index == 0)
            OnLapPassing?.Invoke(StartLaneNo, m_current_record_index / count + 1);

        Section section = m_parent_course.GetSection(m_current_section_index)!;
        m_is_enable_easing_move = section.IsEnableLaneMove;
        if (m_local_behind)
        {
            m_current_record.status |= Behind;
            m_override_behind = true;
        }
        bool is_grounding = m_machine!.IsGrounding();
        if (section.GetAnimationClip(CurrentLaneNo, m_current_record, is_grounding) is { } clip)
            m_rail_point.ChangeSection(clip, section.GetForRailPointNode(), m_current_record, prev_section_time, start_time);
        if (!is_grounding)
            calcLandableGravityBySectionChange();
        HitJoint();
        ChooseAction(section);
        if (m_current_record_index == m_record_lists.Count - 1 || m_local_behind)
            OnEventCamera?.Invoke(
                StartLaneNo,
                m_current_section_index,
                IsCourseOut ? EventCameraType.COURSE_OUT_SCENE : EventCameraType.GOAL_SCENE
            );
        // Comes after ChooseAction, so that a ShortcutRunning state set here is the one that
        // stays.
        ChangeSpecialMove();
    }

    /// <summary>
    /// Turns the status into an action and a gravity mode, testing in order for normal, lapped, off
    /// course and the rest. Lapped has to precede off course: Behind carries both flags, and a
    /// lapped machine could otherwise be handled as a crash.
    /// </summary>
    private void ChooseAction(Section section)
    {
        long status = m_current_record.status;
        bool is_priority = section.IsAnimPriorityLane(CurrentLaneNo);
        m_is_ignore_gravity = IgnoreGravityType.False;
        if (RaceUtility.IsNormalRailAction(status))
        {
            switchAction(is_priority ? ActionType.ForceInherit : ActionType.Normal);
            if (is_priority)
                m_is_ignore_gravity = IgnoreGravityType.True;
        }
        else if (RaceUtility.IsLapBehind(status))
        {
            switchAction(is_priority ? ActionType.ForceInheritForLapBehind : ActionType.ForLapBehind);
            OnCourseOut?.Invoke(StartLaneNo, status);
            m_machine!.NotifyCourseOut();
        }
        else if (RaceUtility.IsCourseOut(status))
        {
            bool forced = section.IsCouseOutAnimPriorityLane(CurrentLaneNo);
            switchAction(forced ? ActionType.ForceInherit : ActionType.Inherit);
            // A forced lane keeps to its animation. Otherwise a machine that can leave in the air
            // goes to physics, with gravity still at False from above, and the rest follow the
            // animation without gravity.
            if (forced)
                m_is_ignore_gravity = IgnoreGravityType.TrueButNotMinimizeYSpeed;
            else if (m_machine!.CanCourseOutInAir(m_rail_point.CachedPosition.Y))
                FlyOff();
            else
                m_is_ignore_gravity = IgnoreGravityType.True;
            m_machine!.NotifyCourseOut();
        }
        else if (is_priority)
        {
            switchAction(ActionType.ForceInherit);
            m_is_ignore_gravity = IgnoreGravityType.True;
        }
        else
            switchAction((status & (long)SectionStatusFlag.ROLL) != 0 ? ActionType.InheritYZ : ActionType.Inherit);
    }

    /// <summary>From here on physics alone moves the machine.</summary>
    private void FlyOff()
    {
        m_update_action = State.None;
        m_machine!.SetPhysicsCourseOutMode();
        if (m_machine_physics is not { } body || body.Velocity.LengthSquared() < 1e-8f)
            return;
        body.Push(Vector3.Normalize(body.Velocity));
        Tumble(body);
    }

    /// <summary>A machine goes over the wall with its wheels caught: it rolls outwards and turns.</summary>
    private void Tumble(Rigidbody body)
    {
        // Sign of the sideways speed as seen from the locator: left gives -1, right or straight on
        // gives 1. The random spin scales the turn by 0.7 up to 1.3.
        float outwards = Vector3.Dot(body.Velocity, m_rail_point.CachedTransform.Right) < 0 ? -1 : 1,
            spin = 0.7f + 0.6f * MathUtility.Random.NextSingle();
        body.AngularVelocity =
            (body.Transform.Forward * (-outwards * 20) + Vector3.UnitY * (outwards * 6) + body.Transform.Right * 7) * spin;
    }

    private void EndRecords(float start_time)
    {
        // After the goal each extra piece ends here again; this early way out keeps OnGoalRace
        // from being raised a second time.
        if (m_machine!.IsGoalRace && !m_local_behind)
        {
            setDummyExtensionRecord(start_time);
            return;
        }
        if (m_record_lists.Count > 0)
        {
            SectionRecord last = m_record_lists[Math.Clamp(m_current_record_index - 1, 0, m_record_lists.Count - 1)];
            m_current_record.status = last.status;
            m_current_record.passageTime = last.passageTime;
        }
        // The copy above has overwritten the flags that EnterSection added.
        if (m_local_behind)
            m_current_record.status |= Behind;
        if (!IsCourseOut && !RaceUtility.IsLapBehind(m_current_record.status))
        {
            // Has to come before setDummyExtensionRecord, which replaces passageTime with an
            // invented one.
            OnGoalRace?.Invoke(StartLaneNo, m_current_record.passageTime);
            switchAction(ActionType.PowerOff);
            setDummyExtensionRecord(start_time);
            m_machine.IsGoalRace = true;
            return;
        }
        m_update_action = State.CourseOut;
        m_machine.SetPhysicsCourseOutMode();
        if (RaceUtility.IsLapBehind(m_current_record.status))
        {
            m_machine.SetPhysicsLapBehind();
            switchAction(ActionType.PowerOffForLapBehind);
            return;
        }
        // A body already spinning, as after FlyOff, keeps its motion. Otherwise it is slowed and
        // thrown up: a speed of 2 gives 0.7 upwards, while for 6 the 2.1 is held to 1.6.
        if (m_machine_physics is { } body && body.AngularVelocity == Vector3.Zero)
        {
            body.Velocity /= RailPoint.CourseOutHurry; // the way out was shown faster than the machine runs
            // that way ends on the ground
            body.Velocity = body.Velocity with { Y = Math.Min(body.Velocity.Length() * BouncesBy, HighestBounce) };
            Tumble(body);
        }
        switchAction(ActionType.PowerOff);
        OnCourseOut?.Invoke(StartLaneNo, m_current_record.status);
    }

    /// <summary>A finished machine rolls over one more piece at its last pace, and comes to rest on the next.</summary>
    private void setDummyExtensionRecord(float start_time)
    {
        int over = m_current_record_index - m_record_lists.Count,
            last = m_record_lists[^1].passageTime;
        if (over >= 2 || m_rail_action!.IsEnd())
            return;
        int final = m_record_lists.Count - 1;
        // Milliseconds per unit of length on the last recorded piece: 600 ms over 1.2 gives 500.
        // An extra piece of length 1 then takes 500 ms, or 1000 when braking, since an even
        // slowdown to rest needs twice the time for the same way.
        float pace = (last - EntryTime(final)) / Path.LengthOf(final);
        bool brakes = over == 1;
        (m_current_record.status, m_current_record.passageTime) = (
            0,
            last + (int)(pace * Path.LengthOf(m_current_record_index) * (brakes ? 2 : 1))
        );
        m_current_section_index = m_current_record_index % m_parent_course.GetSectionCount();
        Section section = m_parent_course.GetSection(m_current_section_index)!;
        m_is_enable_easing_move = section.IsEnableLaneMove;
        if (section.GetAnimationClip(CurrentLaneNo, m_current_record, m_machine!.IsGrounding()) is not { } clip)
            return;
        m_rail_point.ChangeSection(clip, section.GetForRailPointNode(), m_current_record, last, start_time);
        m_rail_point.Brakes = brakes;
    }
}
