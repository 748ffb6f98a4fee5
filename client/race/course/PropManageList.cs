/*
 * Finds the props of the pieces by searching the nodes below the course's SectionsObject on each
 * call, so the node tree itself is the record of what is attached. The group prop is held in a
 * field instead, because it hangs on the course node. AttachObject fills a piece that has no prop
 * yet, and Clear removes both kinds.
 */
namespace Tavrin.Client.Race;

/// <summary>The props of a course: one a piece at most, and one group for the whole.</summary>
public sealed class PropManageList(Course course_object)
{
    private PropObject? m_group_object;

    public PropObject? GroupObject => m_group_object.OrNull();

    public bool AttachObject(PropObject? prop, int section_index)
    {
        if (prop == null || course_object.GetSection(section_index) is not { } section || section.GetAttachedProp() is not null)
            return false;
        prop.AttachSection(section);
        // The record is made to name the piece that now carries the prop.
        if (prop.Data is { } data)
            data.index = section_index;
        return true;
    }

    public void AttachGroup(PropObject? group)
    {
        // A former group is destroyed, not merely detached, which is why Clear can pass null to
        // get rid of it.
        if (m_group_object != null)
            RaceUtility.DestroyNode(m_group_object.GameObject);
        m_group_object = group;
        if (group != null)
            group.Transform.SetParent(course_object.Transform);
    }

    public void Clear()
    {
        AttachGroup(null);
        foreach (PropObject prop in GetAttachedList())
            RaceUtility.DestroyNode(prop.GameObject);
    }

    /// <summary>
    /// Inactive props are included, or those hidden by SetVisibleActiveProps could not be found
    /// again to be shown or destroyed.
    /// </summary>
    public PropObject[] GetAttachedList() => course_object.SectionsObject.GetComponentsInChildren<PropObject>(includeInactive: true);

    public void SetVisibleActiveProps(bool visible) => Array.ForEach(GetAttachedList(), prop => prop.GameObject.SetActive(visible));

    public PropStartSignal? StartSignal => course_object.SectionsObject.GetComponentInChildren<PropStartSignal>(includeInactive: true);

    public void SetVisibleStartSignal(bool visible) => StartSignal?.GameObject.SetActive(visible);

    public void ReadjustFlexPillar() =>
        Array.ForEach(course_object.SectionsObject.GetComponentsInChildren<FlexPillarProp>(), static pillar => pillar.Enabled = true);
}
