/*
 * Holds the single steps of a build as routines that the main build routine runs one after
 * another. A step that loads puts its handle into m_build_handle, waits frame by frame until it is
 * done, and clears the field at the end, so that Abort and OnDestroyed can reach the load under
 * way. Between items the steps give up the frame only when the budget is spent. BuildSections
 * leaves its last piece in m_last_section_obj, from which BuildExtension goes on.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

public sealed partial class CourseBuilder
{
    private const float AOS_BOUND_MARGIN = 2,
        AOS_BOUND_MIN = 10;

    /// <summary>Each piece is asked for when the one before has come, because it goes to that one's end.</summary>
    private IEnumerator BuildSections(Course course, CourseRecord record, string bundle_name)
    {
        GameObject? previous = null;
        // All pieces are announced up front, since the loop below asks for them only one at a
        // time.
        SectionFactory.Prefetch(record.sectionList, bundle_name);
        foreach (CourseSection section in record.sectionList)
        {
            m_build_handle = createSectionAsync(previous, section, bundle_name);
            if (m_build_handle is null)
                continue;
            while (!m_build_handle.HasDone)
                yield return null;
            // A piece that fails to load is left out, and previous stays as it was, so the next
            // one joins the last piece that did come.
            if (m_build_handle.Result is not GameObject piece)
                continue;
            course.AddSection(piece, sibling: -1);
            previous = piece;
            if (isLimitContinuous())
                yield return null;
        }
        m_build_handle = null;
        m_last_section_obj = previous;
    }

    private IEnumerator BuildBackground(Course course, int bg_object_id, string bundle_name)
    {
        if (isLimitContinuous())
            yield return null;
        m_build_handle = BGObjectFactory.CreateBGASync(bg_object_id, bundle_name);
        if (m_build_handle is null)
            yield break;
        while (!m_build_handle.HasDone)
            yield return null;
        // A failed load gives null here, which leaves the course without a background.
        course.SetBackGround(m_build_handle.Result as GameObject);
        m_build_handle = null;
    }

    private IEnumerator BuildAccessories(Course course, CourseRecord record)
    {
        if (isLimitContinuous())
            yield return null;
        foreach (CourseAccessory accessory in record.accessoryList)
        {
            m_build_handle = BGObjectFactory.CreatePropASync(accessory.itemId, accessory.value, on_finished: null);
            if (m_build_handle is null)
                continue;
            while (!m_build_handle.HasDone)
                yield return null;
            if (m_build_handle.Result is GameObject node && node.GetComponent<PropObject>() is { } prop)
            {
                // A prop that finds no place at its index has no owner and is destroyed, or it
                // would stay in the scene. Group props are not tied to an index.
                if (prop.IsGroupType)
                    course.PropManageList.AttachGroup(prop);
                else if (!course.PropManageList.AttachObject(prop, accessory.index))
                    RaceUtility.DestroyNode(node);
            }
            if (isLimitContinuous())
                yield return null;
        }
        m_build_handle = null;
    }

    private IEnumerator BuildAmbientShadow(Course course)
    {
        var node = new GameObject("AmbientPlane");
        Bounds bounds = course.GetCourseBounds();
        // Until it is attached, the course doesn't know this node. The list lets Abort destroy it
        // if the build stops during the bake; afterwards the course owns it.
        m_temp_object_list = [node];
        yield return BakeAmbientShadow(node, course, bounds);
        m_temp_object_list = null;
        course.PropManageList.ReadjustFlexPillar();
        course.AttachAmbientShadowPlane(node);
        course.GetBackGround()?.GetComponent<BGObject>()?.AdjustBGCollider(bounds);
    }

    /// <summary>Makes the node the ground below the bounds, with the shade of the course on it.</summary>
    internal static IEnumerator BakeAmbientShadow(GameObject node, Course course, Bounds bounds)
    {
        AmbientPlane plane = node.AddComponent<AmbientPlane>();
        // Small courses still get a plane of at least 10, and the margin is added after that: a
        // size of 6 gives 12, a size of 30 gives 32. The box's Z goes into Height because the
        // plane lies flat.
        plane.Width = Math.Max(bounds.Size.X, AOS_BOUND_MIN) + AOS_BOUND_MARGIN;
        plane.Height = Math.Max(bounds.Size.Z, AOS_BOUND_MIN) + AOS_BOUND_MARGIN;
        node.Transform.Position = new Vector3(bounds.Center.X, bounds.Min.Y, bounds.Center.Z);

        GenerateAmbientOcculusion generator = node.AddComponent<GenerateAmbientOcculusion>();
        (generator.TargetPlane, generator.Occluders) = (plane, course.GetOccluders());
        yield return generator.Generate();
        // Only the generator goes; the plane with its shade stays on the node.
        Destroy(generator);
    }

    /// <summary>Physics works a shape out when it is first asked: now, on workers, and not when the machines come by.</summary>
    private static IEnumerator PrepareColliders(Course course)
    {
        // All shapes are started before the first wait, so they are worked out side by side.
        // Waiting inside the first loop would do them one by one. A collider that gives no
        // operation has nothing to wait for.
        var preparing = new List<Operation>();
        foreach (Collider collider in course.GetComponentsInChildren<Collider>())
            if (App.Current.Physics.Prepare(collider) is { } operation)
                preparing.Add(operation);
        foreach (Operation operation in preparing)
            while (!operation.IsDone)
                yield return null;
    }

    /// <summary>Three unseen pieces behind the end of an open course, so that machines can roll out.</summary>
    private IEnumerator BuildExtension(Course course, CourseRecord record)
    {
        GameObject? previous = m_last_section_obj;
        // The list can't be empty here, because Clear turns such records away before the build
        // starts.
        CourseSection last = record.sectionList[^1];
        var extension = new CourseSection { itemId = SectionFactory.GetDummyExtensionSectionItemId(last.itemId), value = last.value };
        for (int i = 0; i < 3; i++)
        {
            m_build_handle = createSectionAsync(previous, extension, ResourceUtility.SectionBundleName);
            if (m_build_handle is null)
                continue;
            while (!m_build_handle.HasDone)
                yield return null;
            if (m_build_handle.Result is not GameObject piece)
                continue;
            if (piece.GetComponentInChildren<MeshRenderer>() is { } renderer)
                renderer.Enabled = false;
            // An extension piece joins the course like any other, only with its renderer off, so
            // it is counted among the sections from now on.
            course.AddSection(piece, sibling: -1);
            previous = piece;
            if (isLimitContinuous())
                yield return null;
        }
        m_build_handle = null;
    }
}
