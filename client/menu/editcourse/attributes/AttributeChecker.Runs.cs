/*
 * Finds the two attributes that depend on the order of sections: long runs of straights, and jumps
 * without enough straight behind them. Both checkers carry their state from one Inspect to the
 * next and may decide in the middle of a course. Both also record the straights at the very start,
 * because on a closed course Conclude joins them to whatever is still open at the end.
 */
using static Tavrin.Client.Menu.DataDefine;

namespace Tavrin.Client.Menu;

/// <summary>Many straights in a row, or hardly anything else.</summary>
public sealed class AttributeChecker_St() : AttributeChecker(CourseAttribute.Straight)
{
    public sealed class InspectionData
    {
        public byte m_straights,
            m_percentage;
        public List<int> m_specify_sections = [];

        public bool IsSpecifySection(int section_id) => m_specify_sections.Contains(section_id);
    }

    /// <summary>
    /// m_straights_count is the current run and falls back to 0, m_check_count covers the whole
    /// course, and m_start_straights_count stops for good at the first section that isn't straight.
    /// </summary>
    private int m_straights_count,
        m_check_count,
        m_start_straights_count;
    private bool m_is_in_bank,
        m_is_start_checking;

    protected override void Reset() =>
        (m_straights_count, m_check_count, m_start_straights_count, m_is_in_bank, m_is_start_checking) = (0, 0, 0, false, true);

    protected override bool Inspect(DataIterator iterator)
    {
        if (iterator.InspectionSet?.ForStraight is not { } data)
            return false;
        m_is_start_checking &= iterator.HasStraightData;
        if (m_is_start_checking)
            m_start_straights_count++;
        if (data.IsSpecifySection(iterator.CurrentID))
            return true;
        // An upward bank section opens the bank and a downward one closes it. Neither counts as
        // straight itself, so both also break the run below.
        if (iterator.HasBankData)
            m_is_in_bank = iterator.CurrentDirection == (int)Direction.Up;
        if (!iterator.HasStraightData)
        {
            m_straights_count = 0;
            return false;
        }
        // Straights up in a bank don't build a run, but they still count towards the share of the
        // course.
        if (!m_is_in_bank)
            m_straights_count++;
        m_check_count++;
        // The share is measured against all sections, not just those walked so far, and rounds
        // down: 7 straights of 12 give 700 / 12 = 58, which meets a limit of 58 but not of 59.
        return m_straights_count >= data.m_straights || m_check_count * 100 / iterator.TotalSectionCount >= data.m_percentage;
    }

    /// <summary>
    /// On a closed course the last run flows into the first: 3 straights at the end and 2 at the
    /// start make 5.
    /// </summary>
    protected override bool Conclude(InspectionDataSet data_set, bool is_closed_course) =>
        data_set.ForStraight is { } data && m_straights_count + (is_closed_course ? m_start_straights_count : 0) >= data.m_straights;
}

/// <summary>A jump behind which the track turns before a machine has landed.</summary>
public sealed class AttributeChecker_J() : AttributeChecker(CourseAttribute.Jump)
{
    public sealed class InspectionData
    {
        public List<int> m_specify_sections = [];

        public bool IsSpecifySection(int section_id) => m_specify_sections.Contains(section_id);
    }

    /// <summary>
    /// Straight still needed by each jump of the current flight. A jump needing 3 stands at 1 after
    /// two straights of 1, so a turn there gives the attribute; after four it stands at -1 and has
    /// landed.
    /// </summary>
    private readonly List<float> m_check_landing_point = [];
    private float m_start_straight_length;
    private bool m_is_jump_inspection,
        m_is_start_checking;

    protected override void Reset()
    {
        m_check_landing_point.Clear();
        m_start_straight_length = 0;
        m_is_jump_inspection = false;
        m_is_start_checking = true;
    }

    protected override bool Inspect(DataIterator iterator)
    {
        if (iterator.InspectionSet?.ForJump is not { } data)
            return false;
        bool is_listed = data.IsSpecifySection(iterator.CurrentID),
            is_straight = iterator.HasStraightDataForJump;
        // Listed sections neither add to the opening straight nor end it.
        if (m_is_start_checking && !is_listed)
        {
            if (is_straight)
                m_start_straight_length += iterator.Current.StraightPoint;
            else
                m_is_start_checking = false;
        }
        if (m_is_jump_inspection)
        {
            // A listed section in mid-flight is passed over: it doesn't shorten the flight, count
            // as a turn or add a jump.
            if (is_listed)
                return false;
            if (is_straight)
            {
                // Earlier jumps are shortened before this section's own jump is added, so a jump's
                // own straight never counts towards its own landing.
                Land(iterator.Current.StraightPoint);
                if (!iterator.HasJumpData)
                    return false;
            }
            else if (IsFlying)
                return true;
        }
        bool was_jumping = m_is_jump_inspection;
        m_is_jump_inspection = iterator.HasJumpData;
        if (!m_is_jump_inspection)
            return false;
        // Only a new flight clears the list; a jump that follows within a flight joins those still
        // in the air.
        if (!was_jumping)
            m_check_landing_point.Clear();
        m_check_landing_point.Add(iterator.Current.LandingPoint);
        return false;
    }

    protected override bool Conclude(InspectionDataSet data_set, bool is_closed_course)
    {
        // A flight still open here has met no turn. An open course judges it as it stands, a
        // closed one first lets it land on the opening straight.
        if (!m_is_jump_inspection)
            return false;
        if (is_closed_course)
            Land(m_start_straight_length);
        return IsFlying;
    }

    /// <summary>
    /// Exactly 0 still counts as flying, so the straight has to be longer than the landing point.
    /// </summary>
    private bool IsFlying => m_check_landing_point.Exists(static left => left >= 0);

    private void Land(float length)
    {
        for (int index = 0; index < m_check_landing_point.Count; index++)
            m_check_landing_point[index] -= length;
    }
}
