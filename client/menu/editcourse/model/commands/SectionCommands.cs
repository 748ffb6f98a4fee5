/*
 * Edits the list of sections in undoable steps and rebuilds the course after each change to it.
 * Accessories are tied to piece numbers counted over the whole course, and a group section counts
 * as several pieces, so commands that insert, remove or swap a section also shift the accessories
 * behind it. Several commands work on the section at ActiveIndex, so undo needs the index as
 * Execute left it. Steps therefore have to be undone in reverse order.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

// What stands on sections moves along with them.

internal sealed class Command_SetActive(int new_index, int current_index) : ICommand
{
    private int m_new_index = new_index;
    public CommandType Type => CommandType.SetActive;

    public bool IsMergeable(ICommand? command) => command?.Type == Type;

    public void Merge(ICommand command) => m_new_index = ((Command_SetActive)command).m_new_index;

    /// <summary>
    /// Merging can lead back to the section where the first command began; then nothing is left to
    /// do.
    /// </summary>
    public bool IsVoid => m_new_index == current_index;

    public void Execute(CourseSettingBuilder builder) => builder.Activate(m_new_index);

    public void Undo(CourseSettingBuilder builder) => builder.Activate(current_index);
}

internal sealed class Command_AddSection(int add_section_id, int add_direction) : ICommand
{
    public CommandType Type => CommandType.AddSection;

    public void Execute(CourseSettingBuilder builder)
    {
        // The new section goes behind the active one and becomes active itself. With no sections
        // the index is -1, so the first one lands at 0.
        int at = ++builder.ActiveIndex;
        // Only sections before the new place are counted, so the shift gets the same first piece
        // here and in Undo, though the list differs.
        builder.ShiftAccessories(builder.CountPiecesBefore(at), SectionFactory.GetGroupSectionCount(add_section_id));
        builder.Sections.Insert(at, new CourseSection { itemId = add_section_id, direction = add_direction });
        builder.executeBuildCourse();
    }

    public void Undo(CourseSettingBuilder builder)
    {
        // The added section is still the active one here; afterwards the one before it is active
        // again.
        int at = builder.ActiveIndex--;
        builder.Sections.RemoveAt(at);
        builder.ShiftAccessories(builder.CountPiecesBefore(at), -SectionFactory.GetGroupSectionCount(add_section_id));
        builder.executeBuildCourse();
    }
}

internal sealed class Command_RemoveSection(CourseSection removed, int section_index) : ICommand
{
    /// <summary>
    /// Copied as values, because a section object can be changed in place by other commands.
    /// </summary>
    private readonly (int itemId, int direction) m_removed = (removed.itemId, removed.direction);

    /// <summary>Two things may end on one section; going back needs to know where each was.</summary>
    private int[] m_accessory_places = [];
    public CommandType Type => CommandType.RemoveSection;

    public void Execute(CourseSettingBuilder builder)
    {
        // Has to be taken before the shift below, which changes these indexes.
        m_accessory_places = [.. builder.Accessories.Select(static accessory => accessory.index)];
        int first = builder.CountPiecesBefore(section_index);
        builder.Sections.RemoveAt(section_index);
        // The section before the removed one becomes active: removing 3 gives 2, removing 0 gives
        // 0, and removing the only one gives -1.
        builder.ActiveIndex = builder.Sections.Count > 0 ? Math.Max(0, section_index - 1) : -1;
        builder.ShiftAccessories(first, -SectionFactory.GetGroupSectionCount(m_removed.itemId));
        builder.executeBuildCourse();
    }

    public void Undo(CourseSettingBuilder builder)
    {
        builder.Sections.Insert(section_index, new CourseSection { itemId = m_removed.itemId, direction = m_removed.direction });
        builder.ActiveIndex = section_index;
        // Places are matched by position in the list, so the accessories must be as many and in
        // the same order as when Execute ran.
        for (int i = 0; i < m_accessory_places.Length; i++)
            builder.Accessories[i].index = m_accessory_places[i];
        builder.executeBuildCourse();
    }
}

internal sealed class Command_RemoveAllSection(int active_index, List<CourseSection> removed) : ICommand
{
    public CommandType Type => CommandType.RemoveAllSection;

    /// <summary>The start stays.</summary>
    public void Execute(CourseSettingBuilder builder)
    {
        // Needs at least one section; on an empty list the count would be -1 and RemoveRange
        // throws.
        builder.Sections.RemoveRange(1, builder.Sections.Count - 1);
        builder.ActiveIndex = 0;
        builder.executeBuildCourse();
    }

    public void Undo(CourseSettingBuilder builder)
    {
        // A copy goes into the record, so that later edits don't reach the kept list and a second
        // undo finds it unchanged.
        builder.Record.sectionList = removed.DeepClone()!;
        builder.ActiveIndex = active_index;
        builder.executeBuildCourse();
    }
}

internal sealed class Command_ChangeSection(int change_section_id, int change_direction, CourseSection current) : ICommand
{
    private readonly (int itemId, int direction) m_current = (current.itemId, current.direction);
    private (int itemId, int direction) m_change = (change_section_id, change_direction);
    public CommandType Type => CommandType.ChangeSection;

    public bool IsMergeable(ICommand? command) => command?.Type == Type;

    public void Merge(ICommand command) => m_change = ((Command_ChangeSection)command).m_change;

    public void Execute(CourseSettingBuilder builder) => Change(builder, m_change);

    public void Undo(CourseSettingBuilder builder) => Change(builder, m_current);

    /// <summary>
    /// Serves both directions, because the growth compares the wanted section with the one standing
    /// there now. From a group of three pieces to a single piece it is -2, and on the way back +2.
    /// It must be worked out before the section is overwritten.
    /// </summary>
    private static void Change(CourseSettingBuilder builder, (int itemId, int direction) to)
    {
        CourseSection section = builder.Sections[builder.ActiveIndex];
        int growth = SectionFactory.GetGroupSectionCount(to.itemId) - SectionFactory.GetGroupSectionCount(section.itemId);
        if (growth != 0)
            builder.ShiftAccessories(builder.CountPiecesBefore(builder.ActiveIndex), growth);
        (section.itemId, section.direction) = to;
        builder.executeBuildCourse();
    }
}

internal sealed class Command_MoveStartTo(int move_to) : ICommand
{
    public CommandType Type => CommandType.MoveStartTo;

    public void Execute(CourseSettingBuilder builder) => Move(builder, move_to);

    public void Undo(CourseSettingBuilder builder) => Move(builder, -move_to);

    private static void Move(CourseSettingBuilder builder, int by)
    {
        List<CourseSection> sections = builder.Sections;
        // The piece counts are read before the list is turned, while they still describe the old
        // order. With five sections and a move by 2, two sections go to the end; the undo moves by
        // -2, which wraps to 3.
        int count = sections.Count,
            first = Repeat(by, count),
            pieces = builder.CountPiecesBefore(first),
            length = builder.CountPiecesBefore(count);
        sections.AddRange(sections.GetRange(0, first));
        sections.RemoveRange(0, first);
        // Say the moved sections hold 3 of 8 pieces: an accessory on piece 1 goes to -2 and wraps
        // to 6. Negative indexes belong to the group for the whole course and stay.
        foreach (CourseAccessory accessory in builder.Accessories)
            if (accessory.index >= 0)
                accessory.index = Repeat(accessory.index - pieces, length);
        builder.ActiveIndex = Repeat(builder.ActiveIndex - by, count);
        builder.executeBuildCourse();
    }

    /// <summary>
    /// The remainder in C# keeps the sign of the value, so the length is added before the second
    /// one: -2 in 5 gives 3.
    /// </summary>
    private static int Repeat(int value, int length) => length == 0 ? 0 : (value % length + length) % length;
}

/// <summary>Driven the other way round; done twice, nothing has changed.</summary>
internal sealed class Command_ReverseCourse : ICommand
{
    public CommandType Type => CommandType.ReverseCourse;

    public void Undo(CourseSettingBuilder builder) => Execute(builder);

    public void Execute(CourseSettingBuilder builder)
    {
        foreach (CourseSection section in builder.Sections)
        {
            // A loop variable can't be passed by ref. The local is dropped afterwards, so only
            // changes to the object itself last.
            CourseSection? turned = section;
            SectionFactory.ReverseSectionData(ref turned);
        }
        builder.Sections.Reverse();
        int pieces = builder.CountPiecesBefore(builder.Sections.Count),
            groups = builder.Accessories.Count(static accessory => accessory.index < 0);
        foreach (CourseAccessory accessory in builder.Accessories)
        {
            CourseAccessory? turned = accessory;
            BGObjectFactory.ReversePropData(ref turned, pieces);
        }
        builder.Accessories.Reverse(groups, builder.Accessories.Count - groups); // the group stays in front
        // The same section stays active at its mirrored place: 1 of five becomes 3. With none
        // active, -1 stays.
        if (builder.ActiveIndex >= 0)
            builder.ActiveIndex = builder.Sections.Count - builder.ActiveIndex - 1;
        builder.executeBuildCourse();
    }
}
