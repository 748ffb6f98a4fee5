/*
 * Changes the scenery and the accessories of the course in undoable steps and rebuilds the course
 * after each. An accessory of a section carries the number of that section's first piece, found
 * from ActiveIndex, so the same section has to be active for Execute and Undo. The group for the
 * whole course is an accessory too, but with index -1 and at the front of the list.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

internal sealed class Command_SetBGObject(int new_object_id, int current_id) : ICommand
{
    private int m_new_object_id = new_object_id;
    public CommandType Type => CommandType.SetBGObject;

    public bool IsMergeable(ICommand? command) => command?.Type == Type;

    public void Merge(ICommand command) => m_new_object_id = ((Command_SetBGObject)command).m_new_object_id;

    /// <summary>
    /// After merging, the last choice may be the scenery that stood there at first.
    /// </summary>
    public bool IsVoid => m_new_object_id == current_id;

    public void Execute(CourseSettingBuilder builder) => Show(builder, m_new_object_id);

    public void Undo(CourseSettingBuilder builder) => Show(builder, current_id);

    private static void Show(CourseSettingBuilder builder, int id)
    {
        builder.Record.scenery = id;
        builder.executeBuildCourse();
    }
}

internal sealed class Command_SetPropObject(int new_prop_id, int new_location, CourseAccessory? current) : ICommand
{
    /// <summary>
    /// Null means that the section had nothing before, and Undo then removes what was put there.
    /// The values are copied because Put changes an existing accessory in place.
    /// </summary>
    private readonly (int id, int location)? m_current = current is null ? null : (current.itemId, current.value);
    private (int id, int location) m_new = (new_prop_id, new_location);
    public CommandType Type => CommandType.SetPropObject;

    public bool IsMergeable(ICommand? command) => command?.Type == Type;

    public void Merge(ICommand command) => m_new = ((Command_SetPropObject)command).m_new;

    public void Execute(CourseSettingBuilder builder) => Put(builder, m_new);

    public void Undo(CourseSettingBuilder builder) => Put(builder, m_current);

    /// <summary>
    /// Without a value the accessory is taken away. Otherwise the one on the section's first piece
    /// is changed, or a new one is added at the end of the list if there is none.
    /// </summary>
    private static void Put(CourseSettingBuilder builder, (int id, int location)? what)
    {
        int at = builder.CountPiecesBefore(builder.ActiveIndex);
        CourseAccessory? accessory = builder.FindAccessory(at);
        if (what is not var (id, location))
            builder.Accessories.Remove(accessory!);
        else
        {
            if (accessory is null)
                builder.Accessories.Add(accessory = new CourseAccessory { index = at });
            accessory.itemId = id;
            accessory.value = location;
        }
        builder.executeBuildCourse();
    }
}

/// <summary>
/// The index is a position in the accessory list, not a piece number. Undo inserts at that same
/// position, so the order on which other commands rely is restored, and works out the piece number
/// anew from the active section.
/// </summary>
internal sealed class Command_RemovePropObject(CourseAccessory current, int index) : ICommand
{
    private readonly (int id, int location) m_current = (current.itemId, current.value);
    public CommandType Type => CommandType.RemovePropObject;

    public void Execute(CourseSettingBuilder builder)
    {
        builder.Accessories.RemoveAt(index);
        builder.executeBuildCourse();
    }

    public void Undo(CourseSettingBuilder builder)
    {
        builder.Accessories.Insert(
            index,
            new CourseAccessory
            {
                index = builder.CountPiecesBefore(builder.ActiveIndex),
                itemId = m_current.id,
                value = m_current.location,
            }
        );
        builder.executeBuildCourse();
    }
}

/// <summary>
/// Turning the accessory a second time takes the first turn back, so Undo runs the same step.
/// </summary>
internal sealed class Command_SwitchPropLocation : ICommand
{
    public CommandType Type => CommandType.SwitchPropLocation;

    public void Undo(CourseSettingBuilder builder) => Execute(builder);

    public void Execute(CourseSettingBuilder builder)
    {
        CourseAccessory? accessory = builder.FindAccessory(builder.CountPiecesBefore(builder.ActiveIndex));
        BGObjectFactory.ReversePropData(ref accessory, 0);
        builder.executeBuildCourse();
    }
}

/// <summary>The one group of things for the whole course; −1 is none.</summary>
internal sealed class Command_SetPropGroup(int new_object_id, int current_id) : ICommand
{
    private const int PropGroupIndex = 0;
    public CommandType Type => CommandType.SetPropGroup;

    public void Execute(CourseSettingBuilder builder) => Set(builder, new_object_id, current_id);

    public void Undo(CourseSettingBuilder builder) => Set(builder, current_id, new_object_id);

    /// <summary>
    /// From none to 5 an entry is inserted and gets its id, from 5 to 7 only the id changes, and
    /// from 5 to none the entry goes. From none to none the course is only rebuilt.
    /// </summary>
    private static void Set(CourseSettingBuilder builder, int id, int before)
    {
        if (id == -1 && before != -1)
            builder.Accessories.RemoveAt(PropGroupIndex);
        else if (id != -1)
        {
            // The front is where reversing the course expects the group, and the negative index
            // keeps it out of the moves of pieces.
            if (before == -1)
                builder.Accessories.Insert(PropGroupIndex, new CourseAccessory { index = -1, value = -1 });
            builder.Accessories[PropGroupIndex].itemId = id;
        }
        builder.executeBuildCourse();
    }
}
