/*
 * Settles the vertical part of a machine's velocity. In flight adjustGravity adds up
 * m_current_speed_y under the pull in m_landable_gravity; otherwise it limits how hard the machine
 * is pressed into the track and sets both fields afresh. The pull is worked out in the first step
 * off the ground, from the height and time at which the records bring the machine down, and
 * calcLandableGravityBySectionChange can work it out again. Record times are milliseconds, while
 * the pull counts in seconds.
 */
using System.Numerics;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Through the air: a constant pull that brings the machine down where and when its record lands it.</summary>
public sealed partial class RailController
{
    /// <summary>
    /// False allows flight, True rules it out but still limits the press into the track, and the
    /// third leaves the target speed as it is.
    /// </summary>
    private enum IgnoreGravityType
    {
        False,
        True,
        TrueButNotMinimizeYSpeed,
    }

    private IgnoreGravityType m_is_ignore_gravity;
    private float m_landable_gravity,
        m_current_speed_y;
    /// <summary>
    /// Means that the last step was not flight, not that the machine touched the ground: it is also
    /// true while a bend holds it or gravity is ignored.
    /// </summary>
    private bool m_is_ground_old;

    private static float Gravity => App.Current.Physics.Gravity.Y;

    private Vector3 adjustGravity(Vector3 target_speed, Vector3 rail_position, Quaternion object_rotation)
    {
        float dt = App.Current.Clock.Delta;
        Vector3 position = m_physics_transform!.Position;
        // Wall and bank press it down, however the lane rises and falls.
        bool is_held = m_is_in_bend && !RaceUtility.IsInAir(m_current_record.status);
        bool is_flying =
            !is_held
            && m_is_ignore_gravity == IgnoreGravityType.False
            && !m_is_collide_auxiliary
            && !m_machine!.IsGrounding()
            && !m_rail_point.CanIgnoreGravityByBounding(position)
            && !m_rail_point.CanIgnoreGravityByLifting(position);
        if (is_flying)
        {
            if (m_is_ground_old)
                calcLandableGravityByTakeOff();
            float speed = m_current_speed_y + m_landable_gravity * dt;
            m_is_ground_old = false;
            // Never below the locator.
            if (rail_position.Y > position.Y + speed * dt)
                speed = (rail_position.Y - position.Y) / dt;
            // Kept without the updraft, which is added to the returned speed alone and so does not
            // pile up from step to step.
            m_current_speed_y = speed;
            target_speed.Y = speed;
            const long updraft = (long)(SectionStatusFlag.IN_AIR | SectionStatusFlag.UPDRAFT);
            return (m_current_record.status & updraft) == updraft ? addUpperWindVector(target_speed) : target_speed;
        }
        m_is_ground_old = true;
        if (!is_held && m_is_ignore_gravity != IgnoreGravityType.TrueButNotMinimizeYSpeed)
        {
            // Into the track by no more than one step of free fall.
            Quaternion frame = object_rotation * Quaternion.Inverse(m_rail_point.CachedAdditiveRotation);
            // Measured in the machine's frame without the locator's added rotation, so a roll does
            // not tilt what counts as down. With a gravity of -10 and 0.02 s, a local Y of -1 is
            // raised to -0.2; at a speed of 0.3 or less nothing is pressed down.
            var local = Vector3.Transform(target_speed, Quaternion.Inverse(frame));
            float least = target_speed.LengthSquared() > C_VELOCITY_THRESHOLD ? Gravity * dt : 0;
            if (local.Y < least)
                target_speed = Vector3.Transform(local with { Y = least }, frame);
        }
        (m_current_speed_y, m_landable_gravity) = (target_speed.Y, Gravity);
        return target_speed;
    }

    /// <summary>Machines roll on behind their last record.</summary>
    private int EntryTime(int record_index) =>
        (record_index >= 1 ? m_record_lists[Math.Min(record_index, m_record_lists.Count) - 1] : m_start_record).passageTime;

    /// <summary>
    /// In milliseconds of the race: 1.25 s into a piece entered at 4000 is 5250. The first piece
    /// counts from the start record, and an index past the end from the last one.
    /// </summary>
    private float Now => (int)(m_rail_point.CurrentTime * 1000) + EntryTime(m_current_record_index);

    /// <summary>The piece with the ramp isn't marked: that the machine flies shows in the record after it.</summary>
    private bool FliesOn =>
        RaceUtility.IsInAir(m_current_record.status)
        || m_current_record_index + 1 < m_record_lists.Count && RaceUtility.IsInAir(m_record_lists[m_current_record_index + 1].status);

    /// <summary>
    /// Solves height = speed * t + pull * t * t / 2 for the pull: 0.25 down in 0.5 s from rest
    /// needs -2, and with a climb of 1 it needs -6. With no time left there is no solution, so
    /// plain gravity is used.
    /// </summary>
    private static float calcLandableGravity(float land_time, float now_time, float land_height, float now_height, float now_speed_y)
    {
        float left = (land_time - now_time) / 1000;
        return left <= 0 ? Gravity : (2 * (land_height - now_height) / left - 2 * now_speed_y) / left;
    }

    private void calcLandableGravityByTakeOff()
    {
        if ((uint)m_current_record_index >= (uint)m_record_lists.Count)
            return;
        float gravity = Gravity,
            height = m_physics_transform!.Position.Y,
            now = Now,
            dt = App.Current.Clock.FixedStep * 1000;
        if (FliesOn)
        {
            m_landable_gravity = getLandingInfoInAir(
                m_current_record_index + (RaceUtility.IsInAir(m_current_record.status) ? 0 : 1),
                m_rail_point.GetCurrentAnimationTime(),
                out float land_height,
                out float land_time
            )
                ? calcLandableGravity(land_time, now, land_height, height, m_current_speed_y)
                : gravity;
            if (m_landable_gravity > 0)
                m_landable_gravity = gravity;
            return;
        }
        getLandingInfoInGround(m_current_record_index, m_rail_point.GetCurrentAnimationTime(), out float end_height, out float end_time);
        m_landable_gravity = calcLandableGravity(end_time, now, end_height, height, m_current_speed_y);
        // Here the records show no flight, so the pull may be stronger than gravity but not
        // weaker: with a gravity of -10, -6 becomes -10. With less than a step left the result
        // could grow out of bounds.
        if (m_landable_gravity > gravity || end_time - now < dt)
            m_landable_gravity = gravity;
        if (m_current_speed_y > 0 && end_time - now > dt * 10)
            m_current_speed_y = 0;
    }

    private void calcLandableGravityBySectionChange()
    {
        if ((uint)m_current_record_index >= (uint)m_record_lists.Count)
            return;
        if (FliesOn)
        {
            calcLandableGravityByTakeOff();
            return;
        }
        getLandingInfoInGround(m_current_record_index, m_rail_point.GetCurrentAnimationTime(), out float height, out float time);
        // The smaller value is the stronger pull: a fall under way may be hastened here, not
        // slowed.
        m_landable_gravity = Math.Min(
            m_landable_gravity,
            calcLandableGravity(time, Now, height, m_physics_transform!.Position.Y, m_current_speed_y)
        );
    }

    /// <summary>
    /// Records run on over the laps while the pieces repeat: with 20 pieces, record 43 lies on
    /// piece 3.
    /// </summary>
    private Section SectionOf(int record_index) => m_parent_course.GetSection(record_index % m_parent_course.GetSectionCount())!;

    private bool getLandingInfoInAir(int record_index, float normalize_time, out float land_height, out float land_time)
    {
        for (int i = record_index; i < m_record_lists.Count; i++)
        {
            SectionRecord record = m_record_lists[i];
            bool leaves = RaceUtility.IsCourseOut(record.status),
                flies = RaceUtility.IsInAir(record.status);
            // Passes over pieces that are flown through from end to end, and stops at the first
            // that lands, leaves the course or is on the ground.
            if (flies && !leaves && !RaceUtility.IsLanding(record.status))
                continue;
            if (i == m_current_record_index)
                return calcLandingInfoBetweenCurrentAndEnd(i, normalize_time, out land_height, out land_time);
            // Where it will aim once it is over that piece, or the arc would have a kink there.
            if (RaceUtility.IsLanding(record.status) && !leaves)
                return calcLandingInfoBetweenCurrentAndEnd(i, 0, out land_height, out land_time);
            land_height = SectionOf(i).GetStartPoint().Position.Y;
            // The previous record's passage is the moment of entry; i is at least 1 here, since
            // the current record has returned above. A machine that leaves the course in flight
            // gets its own record's time.
            land_time = (leaves && flies ? record : m_record_lists[i - 1]).passageTime;
            return true;
        }
        land_height = 0;
        land_time = 0;
        return false;
    }

    private void getLandingInfoInGround(int record_index, float normalize_time, out float land_height, out float land_time)
    {
        if (RaceUtility.IsLanding(m_current_record.status))
        {
            calcLandingInfoBetweenCurrentAndEnd(record_index, normalize_time, out land_height, out land_time);
            return;
        }
        land_height = SectionOf(record_index).GetEndPoint()!.Position.Y;
        land_time = m_current_record.passageTime;
    }

    private bool calcLandingInfoBetweenCurrentAndEnd(int record_index, float normalize_time, out float land_height, out float land_time)
    {
        // Aims at the middle of what is left: 0 gives 0.5 and 0.5 gives 0.75, so the aim stays
        // ahead until the piece ends. Entered at 4000 and left at 5000, that is 4500 and then
        // 4750.
        float middle = normalize_time + (1 - normalize_time) * 0.5f;
        Section section = SectionOf(record_index);
        float from = section.GetStartPoint().Position.Y,
            to = section.GetEndPoint()!.Position.Y;
        land_height = from + (to - from) * middle;
        land_time = (int)float.Lerp(EntryTime(record_index), m_record_lists[record_index].passageTime, middle);
        return true;
    }

    /// <summary>Strongest at both ends of the piece.</summary>
    private Vector3 addUpperWindVector(Vector3 src_speed)
    {
        if (m_current_record_index < 1 || m_current_record_index >= m_record_lists.Count)
            return src_speed;
        // At 0.2 and at 0.8 of the piece this adds 0.8 to the speed, in the middle 0.5.
        float share = m_rail_point.GetCurrentAnimationTime();
        return src_speed with { Y = src_speed.Y + (share > 0.5f ? share : 1 - share) };
    }
}
