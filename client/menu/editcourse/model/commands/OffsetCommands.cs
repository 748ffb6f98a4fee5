/*
 * Moves or turns the whole course through CourseSettingBuilder.Place and can take that back.
 * Execute passes the new values and Undo those given as current at construction; a command for
 * only one of the two passes null for the other. Merge takes over just the newer target and keeps
 * the old value, so after 0 to 10 and 10 to 20 one undo leads back to 0. It casts its argument, so
 * IsMergeable has to be asked first.
 */
namespace Tavrin.Client.Race;

// These move the course as it stands; nothing is built again.

internal sealed class Command_SetOffsetPos((int x, int z) offset_xz, (int x, int z) current_offset_xz) : ICommand
{
    private (int x, int z) m_offset_xz = offset_xz;
    public CommandType Type => CommandType.SetOffsetPos;

    public bool IsMergeable(ICommand? command) => command?.Type == Type;

    public void Merge(ICommand command) => m_offset_xz = ((Command_SetOffsetPos)command).m_offset_xz;

    public void Execute(CourseSettingBuilder builder) => builder.Place(m_offset_xz, rotation: null);

    public void Undo(CourseSettingBuilder builder) => builder.Place(current_offset_xz, rotation: null);
}

internal sealed class Command_SetOffsetRot(int offset_rot_y, int current_offset_rot_y) : ICommand
{
    private int m_offset_rot_y = offset_rot_y;
    public CommandType Type => CommandType.SetOffsetRot;

    public bool IsMergeable(ICommand? command) => command?.Type == Type;

    public void Merge(ICommand command) => m_offset_rot_y = ((Command_SetOffsetRot)command).m_offset_rot_y;

    public void Execute(CourseSettingBuilder builder) => builder.Place(position: null, m_offset_rot_y);

    public void Undo(CourseSettingBuilder builder) => builder.Place(position: null, current_offset_rot_y);
}

/// <summary>
/// Position and turn go into one Place call, so a single undo brings both back.
/// </summary>
internal sealed class Command_SetOffsetPosAndRot(
    (int x, int z) offset_xz,
    (int x, int z) current_offset_xz,
    int offset_rot_y,
    int current_offset_rot_y
) : ICommand
{
    public CommandType Type => CommandType.SetOffsetPosAndRot;

    public void Execute(CourseSettingBuilder builder) => builder.Place(offset_xz, offset_rot_y);

    public void Undo(CourseSettingBuilder builder) => builder.Place(current_offset_xz, current_offset_rot_y);
}
