/*
 * Turns each edit request into one command. A public method checks the request against the record,
 * the built course and the factories, and only then calls storeCommand, which executes the command
 * and puts it into the history. Place and ApplyPlace are the far end for the position: they write
 * it into the record and move the built course. Ready must have run with a course first, since it
 * creates the history that storeCommand writes to.
 */
using Tavrin.Protocol.Records;
using PropLocationType = Tavrin.Client.Race.PropObject.PropLocationType;

namespace Tavrin.Client.Race;

// Each operation stores one command. False: nothing was changed, because it can't be.
public sealed partial class CourseSettingBuilder
{
    public void SetActiveIndex(int section_index)
    {
        if (m_result is null || section_index == m_active_index)
            return;
        // A negative index means no section, one past the end means the last: with 5 sections, 9
        // becomes 4. In an empty course Count - 1 gives −1 by itself.
        storeCommand(new Command_SetActive(section_index < 0 ? -1 : Math.Min(section_index, Sections.Count - 1), m_active_index));
    }

    private static bool CanLay(int section_id, bool is_reverse) =>
        SectionFactory.GetLaneCount(section_id) != 0 && (!is_reverse || SectionFactory.HasReverseSectionModel(section_id));

    /// <summary>
    /// storeCommand stands last in the chain, so a failed check leaves course and history alone.
    /// </summary>
    public bool ChangeSection(int section_id, bool is_reverse) =>
        HasActiveSection
        && CanLay(section_id, is_reverse)
        && storeCommand(new Command_ChangeSection(section_id, is_reverse ? 1 : 0, Sections[m_active_index]));

    /// <summary>Lays a section behind the active one.</summary>
    public bool AddMoveSection(int section_id, bool is_reverse) =>
        m_result is not null && CanLay(section_id, is_reverse) && storeCommand(new Command_AddSection(section_id, is_reverse ? 1 : 0));

    public bool RemoveSection() => HasActiveSection && storeCommand(new Command_RemoveSection(Sections[m_active_index], m_active_index));

    public void RemoveAllSection()
    {
        // The command gets a deep copy, which stays whole when the record's own list is emptied.
        if (GetSectionCount() > 0)
            storeCommand(new Command_RemoveAllSection(m_active_index, Sections.DeepClone()!));
    }

    /// <summary>Begins a closed course at another section; negative counts back.</summary>
    public bool MoveStartTo(int move_to) =>
        move_to != 0
        && Math.Abs(move_to) < GetSectionCount()
        && m_build_object.OrNull()?.IsCloseCourse() == true
        && storeCommand(new Command_MoveStartTo(move_to));

    /// <summary>
    /// TrueForAll is true for an empty list, hence the count first. One section that can't be
    /// reversed refuses the whole course.
    /// </summary>
    public bool ReverseSetting() =>
        GetSectionCount() > 0
        && Sections.TrueForAll(static section => SectionFactory.IsReversibleSection(section.itemId))
        && storeCommand(new Command_ReverseCourse());

    public bool SetBGObject(int bg_object_id) =>
        m_result is not null
        && BGObjectFactory.IsValidBGObjectID(bg_object_id)
        && storeCommand(new Command_SetBGObject(bg_object_id, m_result.scenery));

    // Things on the active section, and the one group for the whole course, which is always the first accessory

    private CourseAccessory? ActiveAccessory => HasActiveSection ? FindAccessory(CountPiecesBefore(m_active_index)) : null;

    /// <summary>
    /// ActiveAccessory is null where the section has no accessory yet. It is looked up by piece
    /// number, not by entry: behind entries of 1 and 3 pieces, the entry at index 2 has number 4.
    /// </summary>
    public bool SetPropObject(int prop_object_id, PropLocationType location) =>
        HasActiveSection
        && BGObjectFactory.IsValidPropObjectID(prop_object_id)
        && storeCommand(new Command_SetPropObject(prop_object_id, (int)location, ActiveAccessory));

    public bool RemovePropObject() =>
        ActiveAccessory is { } accessory && storeCommand(new Command_RemovePropObject(accessory, Accessories.IndexOf(accessory)));

    public bool SwitchPropLocation() => ActiveAccessory is { value: 0 or 1 } && storeCommand(new Command_SwitchPropLocation());

    /// <summary>
    /// −1 stands for no group: no record, no accessories, or a first one that isn't a group.
    /// </summary>
    private int PropGroup =>
        m_result?.accessoryList.FirstOrDefault() is { } first && BGObjectFactory.IsPropGroupObjectID(first.itemId) ? first.itemId : -1;

    public bool AttachPropGroup(int prop_group_id) =>
        m_result is not null
        && BGObjectFactory.IsPropGroupObjectID(prop_group_id)
        && storeCommand(new Command_SetPropGroup(prop_group_id, PropGroup));

    public bool DetachPropGroup() => PropGroup >= 0 && storeCommand(new Command_SetPropGroup(new_object_id: -1, PropGroup));

    // Place on the board, in metres and degrees; the record counts in centimetres and tenths of a degree

    public (float x, float z) GetOffsetPosition() =>
        m_build_object.OrNull()?.SectionsObject.Transform.Position is { } place ? (place.X, place.Z) : (0, 0);

    public float GetOffsetRotation() => m_build_object.OrNull()?.SectionsObject.Transform.Angles.Y ?? 0;

    /// <summary>What is read back lies a hair beside its centimetre. Cut off there, a course would creep with every edit.</summary>
    private const float HAIR = 0.0001f;

    /// <summary>
    /// Example: 0.12 m read back as 0.11999 would be cut to 11 cm; with the hair it is 0.12009 and
    /// stays 12.
    /// </summary>
    private static (int x, int z) ToRecord((float x, float z) place) =>
        (CourseBuilder.ConvertPositionCtoS_Old(place.x + HAIR), CourseBuilder.ConvertPositionCtoS_Old(place.z + HAIR));

    private static int ToRecord(float angle) => CourseBuilder.ConvertRotationCtoS(angle + HAIR * 100);

    /// <summary>
    /// position_y is the z of the board. Both places are compared in the record's whole units, so a
    /// shift too small to change them stores nothing.
    /// </summary>
    public void SetOffsetPosition(float position_x, float position_y)
    {
        (int, int) now = ToRecord(GetOffsetPosition()),
            wanted = ToRecord((position_x, position_y));
        if (m_result is not null && now != wanted)
            storeCommand(new Command_SetOffsetPos(wanted, now));
    }

    public void SetOffsetRotation(float angle)
    {
        int now = ToRecord(GetOffsetRotation()),
            wanted = ToRecord(angle);
        if (m_result is not null && now != wanted)
            storeCommand(new Command_SetOffsetRot(wanted, now));
    }

    /// <summary>
    /// One command for both, so a single undo takes back move and turn; a change in either is
    /// enough.
    /// </summary>
    public void SetOffsetPositionAndRotation(float position_x, float position_y, float angle)
    {
        (int, int) now = ToRecord(GetOffsetPosition()),
            wanted = ToRecord((position_x, position_y));
        int turn_now = ToRecord(GetOffsetRotation()),
            turn_wanted = ToRecord(angle);
        if (m_result is not null && (now != wanted || turn_now != turn_wanted))
            storeCommand(new Command_SetOffsetPosAndRot(wanted, now, turn_wanted, turn_now));
    }

    /// <summary>Writes what is given, and moves the course there at once.</summary>
    internal void Place((int x, int z)? position, int? rotation)
    {
        if (Record.xyz.Count < 3)
            Record.xyz = [0, 0, 0];
        // The record's own list, not a copy: the writes below go straight into it.
        List<int> xyz = Record.xyz;
        // A null position or rotation keeps what the record has.
        if (position is var (x, z))
            (xyz[(int)CourseBuilder.Offset.PositionX], xyz[(int)CourseBuilder.Offset.PositionZ]) = (x, z);
        if (rotation is { } turn)
            xyz[(int)CourseBuilder.Offset.RotationY] = turn;
        ApplyPlace();
    }

    /// <summary>
    /// Reads the record and not the arguments of Place, so the half that wasn't given is applied
    /// too. Without a record, or with fewer than three numbers, the course goes to 0.
    /// </summary>
    private void ApplyPlace()
    {
        List<int> xyz = m_result is { xyz.Count: > 2 } record ? record.xyz : [0, 0, 0];
        m_build_object
            .OrNull()
            ?.SetOffsetTransform(
                CourseBuilder.ConvertPositionStoC_Old(xyz[(int)CourseBuilder.Offset.PositionX]),
                CourseBuilder.ConvertPositionStoC_Old(xyz[(int)CourseBuilder.Offset.PositionZ]),
                CourseBuilder.ConvertRotationStoC(xyz[(int)CourseBuilder.Offset.RotationY])
            );
    }
}
