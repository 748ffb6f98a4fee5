/*
 * Defines the frame in which a course is searched for attributes, along with the checkers that
 * need no running state. A caller runs Begin once, Check for each section and End once, and then
 * reads Has. The base class latches the result, while subclasses supply Inspect and, where they
 * keep sums or runs, Reset and Conclude.
 */
using static Tavrin.Client.Menu.DataDefine;

namespace Tavrin.Client.Menu;

public interface IAttributeChecker
{
    void Begin();
    void Check(DataIterator iterator);
    void End(InspectionDataSet data_set, bool is_closed_course);
    int Attribute { get; }
    bool Has { get; }
}

/// <summary>Looks for one attribute. Once it is found, the rest of the course doesn't matter.</summary>
public abstract class AttributeChecker(CourseAttribute attribute) : IAttributeChecker
{
    protected bool m_has_attribute;

    public int Attribute => (int)attribute;
    public bool Has => m_has_attribute;

    /// <summary>
    /// The same checkers serve one course after another, so both the result and the subclass's sums
    /// must be cleared, or the last course would leak into this one.
    /// </summary>
    public void Begin()
    {
        m_has_attribute = false;
        Reset();
    }

    /// <summary>
    /// Once the attribute is found, Inspect is no longer called and the subclass's state stands
    /// still. That does no harm, as End then skips Conclude too.
    /// </summary>
    public void Check(DataIterator iterator)
    {
        if (!m_has_attribute)
            m_has_attribute = Inspect(iterator);
    }

    public void End(InspectionDataSet data_set, bool is_closed_course)
    {
        if (!m_has_attribute)
            m_has_attribute = Conclude(data_set, is_closed_course);
    }

    protected virtual void Reset() { }

    protected abstract bool Inspect(DataIterator iterator);

    /// <summary>
    /// Only for what can't be decided before the last section is known, such as a run that goes on
    /// into the start of a closed course.
    /// </summary>
    protected virtual bool Conclude(InspectionDataSet data_set, bool is_closed_course) => false;
}

// One section with it is enough.

public sealed class AttributeChecker_R() : AttributeChecker(CourseAttribute.Rain)
{
    /// <summary>
    /// The effect is one value for the whole course, so the first section already decides; a course
    /// without sections has no rain.
    /// </summary>
    protected override bool Inspect(DataIterator iterator) => iterator.HasRainData;
}

public sealed class AttributeChecker_S() : AttributeChecker(CourseAttribute.Snow)
{
    protected override bool Inspect(DataIterator iterator) => iterator.HasSnowData;
}

public sealed class AttributeChecker_Wa() : AttributeChecker(CourseAttribute.Wave)
{
    protected override bool Inspect(DataIterator iterator) => iterator.HasWaveData;
}

public sealed class AttributeChecker_Di() : AttributeChecker(CourseAttribute.Digital)
{
    protected override bool Inspect(DataIterator iterator) => iterator.HasDigitalData;
}

public sealed class AttributeChecker_Of() : AttributeChecker(CourseAttribute.Offroad)
{
    protected override bool Inspect(DataIterator iterator) => iterator.HasOffroadData;
}

public sealed class AttributeChecker_W() : AttributeChecker(CourseAttribute.Wind)
{
    protected override bool Inspect(DataIterator iterator) => iterator.HasWindData;
}
