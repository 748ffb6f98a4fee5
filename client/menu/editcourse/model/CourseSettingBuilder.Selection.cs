/*
 * Keeps the highlight on the active section and finds the section under a screen point. Activate
 * sets the index and applyActiveSection looks up its object, which Highlight then swaps for the
 * former one through OnChangeActive. Both pick methods use SectionsBelow, which casts a ray
 * through the point and lists the sections it hits.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

// The active section is highlighted. Which one a finger means is found along the camera's ray.
public sealed partial class CourseSettingBuilder
{
    private const int MOST_HITS = 128;
    private const float PICK_DISTANCE = 100;

    private GameObject? m_active_object;

    /// <summary>Told about each section whose highlight goes on or off.</summary>
    public Action<GameObject, bool>? OnChangeActive { get; set; }

    private static void OnChangeActive_Default(GameObject target_object, bool is_active)
    {
        if (is_active)
            DepthMaterialComponent.Highlight(target_object);
        else if (target_object.GetComponent<DepthMaterialComponent>() is { } highlight)
        {
            highlight.Enabled = false; // at once: it may come back within this frame
            Destroy(highlight);
        }
    }

    /// <summary>
    /// Setting ActiveIndex writes the index alone; this also moves the highlight. With an unchanged
    /// index nothing happens, so a rebuilt track needs applyActiveSection.
    /// </summary>
    internal void Activate(int index)
    {
        if (m_active_index == index)
            return;
        m_active_index = index;
        applyActiveSection();
    }

    private void applyActiveSection() =>
        Highlight(m_active_index >= 0 ? m_build_object.OrNull()?.GetChildOfSections(m_active_index) : null);

    private void Highlight(GameObject? section)
    {
        // The former object may have been destroyed meanwhile. Off comes before on, so a section
        // that stays active ends up highlighted.
        if (m_active_object.IsAlive())
            OnChangeActive?.Invoke(m_active_object, false);
        m_active_object = section;
        if (section.IsAlive())
            OnChangeActive?.Invoke(section, true);
    }

    /// <summary>All sections but the active one.</summary>
    public void AllActiveSection(bool is_active)
    {
        if (m_active_object == null || !m_build_object.IsAlive())
            return;
        foreach (Transform section in m_build_object.SectionsObject.Transform.Children)
            if (section.GameObject != m_active_object)
                OnChangeActive?.Invoke(section.GameObject, is_active);
    }

    /// <param name="point">In pixels of the camera's picture.</param>
    /// <returns>The section's place in the record, or −1.</returns>
    public static int PickupTo(Camera active_camera, Vector2 point)
    {
        // A section whose parent is an ISection too is one piece of a group. The group is a single
        // entry of the record, so the parent's place counts.
        foreach ((Section section, _) in SectionsBelow(active_camera, point))
            return (
                section.Transform.Parent?.GameObject.GetComponent<ISection>() is not null ? section.Transform.Parent : section.Transform
            ).SiblingIndex;
        return -1;
    }

    /// <returns>Where the nearest section stands in the list, or −1.</returns>
    public static int PickupToFromSectionArray(Camera active_camera, Vector2 point, Section[] sections)
    {
        (int index, float distance) best = (-1, PICK_DISTANCE);
        // Sections not in the list give −1 and are passed over, as is anything 100 or farther
        // away. Of hits at 7 and 4, the one at 4 wins.
        foreach ((Section section, float distance) in SectionsBelow(active_camera, point))
            if (distance < best.distance && Array.IndexOf(sections, section) is >= 0 and var index)
                best = (index, distance);
        return best.index;
    }

    private static List<(Section section, float distance)> SectionsBelow(Camera camera, Vector2 point)
    {
        (Vector3 origin, Vector3 direction) = camera.ScreenToRay(point);
        var hits = new RayHit[MOST_HITS];
        int count = App.Current.Physics.RaycastAll(origin, direction, hits, hitTriggers: true);
        var found = new List<(Section, float)>();
        // Just the filled part of the buffer. A section hit on several shapes is listed once for
        // each.
        foreach (RayHit hit in hits.AsSpan(0, count))
            if (
                hit.Transform.Parent is { } parent
                && parent.GameObject.GetComponentInParent<Section>(includeInactive: true) is { } section
                && section.GetComponent<StartSlopeSection>() is null
            )
                found.Add((section, hit.Distance));
        return found;
    }
}
