/*
 * Adds up points or angles section by section and reports the attribute as soon as the sum reaches
 * the border from the inspection data. Each checker needs its own record in the InspectionDataSet
 * and finds nothing without it. The sums only grow, so the answer is known during the walk and no
 * Conclude is needed.
 */
using static Tavrin.Client.Menu.DataDefine;

namespace Tavrin.Client.Menu;

// What adds up over the whole course.

public sealed class AttributeChecker_Co() : AttributeChecker(CourseAttribute.Corner)
{
    public sealed class InspectionData
    {
        public short m_border_angle;
    }

    private int m_total_angle;

    protected override void Reset() => m_total_angle = 0;

    protected override bool Inspect(DataIterator iterator)
    {
        if (iterator.InspectionSet?.ForCorner is not { } data)
            return false;
        // Left and right aren't told apart: a left corner of 45 and a right one of 45 make 90 and
        // meet a border of 90.
        if (iterator.HasCornerData)
            m_total_angle += iterator.Current.CornerAngle;
        return m_total_angle >= data.m_border_angle;
    }
}

public sealed class AttributeChecker_Kp() : AttributeChecker(CourseAttribute.Keep)
{
    public sealed class InspectionData
    {
        public short m_border_point;
    }

    private float m_total_point;

    protected override void Reset() => m_total_point = 0;

    protected override bool Inspect(DataIterator iterator)
    {
        if (iterator.InspectionSet?.ForKeep is not { } data)
            return false;
        // Rain belongs to the whole course, so it settles the matter at the first section,
        // whatever the points are.
        if (iterator.HasRainData)
            return true;
        if (iterator.HasKeepData)
            m_total_point += iterator.Current.KeepPoint;
        return m_total_point >= data.m_border_point;
    }
}

public sealed class AttributeChecker_Md() : AttributeChecker(CourseAttribute.MachineDurability)
{
    public sealed class InspectionData
    {
        public short m_border_point;
    }

    private float m_total_point;

    protected override void Reset() => m_total_point = 0;

    protected override bool Inspect(DataIterator iterator)
    {
        if (iterator.InspectionSet?.ForMachineDurability is not { } data)
            return false;
        // The Has test lets only positive points through, so the total can't sink again.
        if (iterator.HasMachineDurabilityData)
            m_total_point += iterator.Current.MachineDurabilityPoint;
        return m_total_point >= data.m_border_point;
    }
}

/// <summary>Slopes count, and so does the straight track up in a bank.</summary>
public sealed class AttributeChecker_U() : AttributeChecker(CourseAttribute.Uphill)
{
    public sealed class InspectionData
    {
        public short m_border_point;
    }

    private float m_uphill_point;
    private bool m_is_in_bank;

    protected override void Reset() => (m_uphill_point, m_is_in_bank) = (0, false);

    protected override bool Inspect(DataIterator iterator)
    {
        if (iterator.InspectionSet?.ForUphill is not { } data)
            return false;
        // Up shares the value 0 with Normal and Left, so the direction only means a climb together
        // with HasBankData or HasUphillData.
        bool is_up = iterator.CurrentDirection == (int)Direction.Up;
        // Handled before the bank test below, so the section that opens a bank adds no straight
        // points of its own. A corner ends the bank, but straight points in that same section
        // still count.
        if (m_is_in_bank)
        {
            if (iterator.HasStraightData)
                m_uphill_point += iterator.Current.StraightPoint;
            if (iterator.HasCornerData)
                m_is_in_bank = false;
        }
        if (iterator.HasBankData)
            m_is_in_bank = is_up;
        // Slopes down are left out, not subtracted: an up bank, two straights of 1 and a slope up
        // of 3 make 5, with or without a descent after them.
        if (iterator.HasUphillData && is_up)
            m_uphill_point += iterator.Current.UphillPoint;
        return m_uphill_point >= data.m_border_point;
    }
}
