/*
 * Turns a course into the list of its attributes. Load or Use supplies the section table and the
 * limits; Parse then sends one DataIterator through all checkers side by side and collects those
 * that found something. The checkers keep running state between calls, so one parser can only
 * handle one Parse at a time.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Finds out what a course asks of machines: long straights, corners, jumps, weather.</summary>
public sealed class AttributeParser
{
    /// <summary>
    /// The order here is also the order of the attributes in the result.
    /// </summary>
    private readonly List<IAttributeChecker> m_checker_list =
    [
        new AttributeChecker_R(),
        new AttributeChecker_S(),
        new AttributeChecker_Wa(),
        new AttributeChecker_Di(),
        new AttributeChecker_Of(),
        new AttributeChecker_W(),
        new AttributeChecker_J(),
        new AttributeChecker_Kp(),
        new AttributeChecker_Md(),
        new AttributeChecker_Co(),
        new AttributeChecker_U(),
        new AttributeChecker_St(),
    ];
    private List<CursorData> m_cursor_data = [];
    private InspectionDataObject? m_inspection_data;

    public static AttributeParser Loaded()
    {
        var parser = new AttributeParser();
        parser.Load();
        return parser;
    }

    public void Load() => Use(CourseAttributeData.Load());

    /// <summary>
    /// Missing data leaves an empty table and no limits. Parse still works then, but can only find
    /// rain and snow, which come from the course itself.
    /// </summary>
    internal void Use(CourseAttributeData? data) => (m_cursor_data, m_inspection_data) = (data?.Sections ?? [], data?.Inspection);

    /// <param name="is_closed_course">The last section leads into the first one.</param>
    public bool Parse(CourseRecord? target_data, List<int>? result, bool is_closed_course)
    {
        if (target_data is null || result is null)
            return false;
        // The empty set matters: with null the iterator wouldn't take a single step, and
        // attributes that need no limits, such as rain or wind, would be missed too.
        InspectionDataSet data_set = m_inspection_data?.GetData(target_data) ?? new InspectionDataSet();
        var iterator = new DataIterator(target_data, data_set, getCursorData);
        foreach (IAttributeChecker checker in m_checker_list)
            checker.Begin();
        iterator.Begin();
        while (iterator.MoveNext())
        {
            foreach (IAttributeChecker checker in m_checker_list)
                checker.Check(iterator);
        }
        foreach (IAttributeChecker checker in m_checker_list)
            checker.End(data_set, is_closed_course);
        result.Clear();
        result.AddRange(m_checker_list.Where(static checker => checker.Has).Select(static checker => checker.Attribute));
        return true;
    }

    /// <summary>
    /// An item missing from the table gives a default record: it still counts as a section and can
    /// match a listed id, but adds no points. Id and direction are taken from the course, as the
    /// table only knows the kind of section.
    /// </summary>
    private CursorData getCursorData(CourseSection section) =>
        m_cursor_data.Find(data => data.SectionID == section.itemId) with
        {
            SectionID = section.itemId,
            Direction = (byte)section.direction,
        };
}
