/*
 * Rebuilds the edited track over several frames. executeBuildCourse starts update_buildCourse,
 * which puts the old pieces into the caches, then adds sections, accessories and scenery, and
 * finally adjusts and places the whole. The three Build steps wait for their assets through Load,
 * one at a time. m_build_routine serves as the lock: it is set for the length of a build, and
 * further calls return without effect until it is cleared.
 */
using System.Collections;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

// After each change the track is built anew out of the pieces that were there before; only new kinds of pieces have to be loaded.
public sealed partial class CourseSettingBuilder
{
    private Routine? m_build_routine;
    /// <summary>
    /// The load being waited for now; null between loads.
    /// </summary>
    private IHandle? m_build_handle;
    private int m_now_scenery = -1;
    private bool m_is_visible_start;

    public bool IsExecutingBuild => m_build_routine is not null;

    public bool IsVisibleStartSection
    {
        get => m_is_visible_start;
        set
        {
            // Kept even when there is no course yet. A build makes a new start section and applies
            // this value to it at the end.
            m_is_visible_start = value;
            if (!m_build_object.IsAlive())
                return;
            if (value)
                m_build_object.ResumeStartSection();
            else
                m_build_object.SuspendStartSection();
        }
    }

    public void AdjustPosition() => m_build_object.OrNull()?.AdjustPosition();

    public bool CanAdjustSection() =>
        m_build_object.IsAlive() && (m_build_object.IsAdjustToClosedCourse() || AdjustSection.IsAdjustable(m_build_object));

    public void EnableAdjustSection(bool enable)
    {
        if (m_adjust_section.IsAlive())
            m_adjust_section.AdjustEnable = enable;
    }

    private static IHandle? createSectionBridge(int section_id, int sub_id, Action<IHandle>? on_finished, bool is_direct) =>
        SectionFactory.CreateASync(
            new CourseSection { itemId = section_id, direction = sub_id },
            ResourceUtility.SectionBundleName,
            on_finished
        );

    private static IHandle? createPropBride(int prop_id, int sub_id, Action<IHandle>? on_finished, bool is_direct) =>
        BGObjectFactory.CreatePropASync(prop_id, sub_id, on_finished: null);

    internal void executeBuildCourse()
    {
        // A call during a build is dropped, not queued. Whoever changes the course then has to
        // call again once IsExecutingBuild is false.
        if (m_build_routine is not null || !m_build_object.IsAlive() || m_result is null)
            return;
        // The first step runs before the routine is known, and it always waits at least a frame.
        m_build_routine = StartRoutine(update_buildCourse(m_build_object, m_result));
    }

    private IEnumerator update_buildCourse(Course course, CourseRecord record)
    {
        // Must come first: the pieces taken off here are the ones the caches can hand out again
        // below.
        releaseCourseObject(course);
        // Sections come before accessories, because BuildAccessories reads the finished pieces to
        // renew the pillars and attach to them.
        yield return BuildSections(course, record);
        yield return BuildAccessories(course, record);
        yield return BuildScenery(course, record);
        m_adjust_section!.Setup();
        m_adjust_section.Enabled = true;
        course.AdjustPosition();
        ApplyPlace();
        course.CreateStartSection();
        // Attached objects may still be on their way; the pillars are readjusted once these
        // requests are finished.
        while (!course.IsFinishedAttachRequest)
            yield return null;
        course.PropManageList.ReadjustFlexPillar(); // they stood on other pieces before, or these have risen
        IsVisibleStartSection = m_is_visible_start;
        yield return null;
        m_active_object = null;
        applyActiveSection();
        // Cleared last, so that IsExecutingBuild covers the final adjustments too.
        m_build_routine = null;
    }

    private IEnumerator Load(IHandle request, Action<GameObject?> use)
    {
        m_build_handle = request;
        while (!request.HasDone)
            yield return null;
        m_build_handle = null;
        // A result that is no GameObject arrives as null, so what is passed as use has to accept
        // null.
        use(request.Result as GameObject);
    }

    private IEnumerator BuildSections(Course course, CourseRecord record)
    {
        GameObject? previous = null;
        foreach (CourseSection section in record.sectionList)
        {
            // Without a request the section is left out, and the next one joins the last piece
            // that was made.
            if (m_section_object_cache!.Get(section.itemId, section.direction) is not { } request)
                continue;
            if (request.HasDone)
                Add(request.Result as GameObject);
            else
                yield return Load(request, Add);
        }

        void Add(GameObject? made)
        {
            // previous stays as it was: if B of A, B, C fails, C is connected to A.
            if (made == null)
                return;
            CourseBuilder.ConnectSection(made, previous);
            made.GetComponent<ISection>()!.SwitchColliderForEdit();
            course.AddSection(made, sibling: -1);
            // Only the first piece has none before it. The place is applied before others connect
            // to it, and again after AdjustPosition.
            if (previous == null)
                ApplyPlace();
            previous = made;
        }
    }

    private IEnumerator BuildAccessories(Course course, CourseRecord record)
    {
        // The record's own pillars belong to the course that was kept last.
        Section[] pieces = course.GetAllSection() ?? [];
        // Five lanes on the first piece make the whole track wide; with no pieces it is not wide.
        foreach (
            CourseAccessory accessory in RaisedTrack.Renew(
                record.accessoryList,
                Array.ConvertAll(pieces, MiddleLane.Of),
                isWide: pieces is [{ LaneCount: 5 }, ..]
            )
        )
        {
            if (m_prop_object_cache!.Get(accessory.itemId, accessory.value) is { } request)
                yield return Load(request, made => Attach(course, made.OrNull()?.GetComponent<PropObject>(), accessory.index));
        }
    }

    private static void Attach(Course course, PropObject? prop, int index)
    {
        if (prop == null)
            return;
        // A group goes to the whole course and needs no index. A single prop that finds no place
        // at its index is destroyed, or it would stay behind unattached.
        if (prop.IsGroupType)
            course.PropManageList.AttachGroup(prop);
        else if (!course.PropManageList.AttachObject(prop, index))
            RaceUtility.DestroyNode(prop.GameObject);
    }

    private IEnumerator BuildScenery(Course course, CourseRecord record)
    {
        // The background outlives a rebuild, since releaseCourseObject doesn't touch it. An
        // unchanged scenery is therefore not loaded again.
        if (m_now_scenery == record.scenery)
            yield break;
        course.SetBackGround(null);
        if (BGObjectFactory.CreateBGASync(record.scenery, ResourceUtility.BGObjectBundleName) is not { } request)
            yield break;
        m_now_scenery = record.scenery;
        yield return Load(request, course.SetBackGround);
    }

    /// <summary>Takes the course apart and puts its pieces away.</summary>
    private void releaseCourseObject(Course course)
    {
        Highlight(null);
        // Props come off before the sections are put away, so that no stored section carries one
        // along.
        foreach (PropObject prop in course.PropManageList.GetAttachedList())
        {
            prop.DetachSection();
            // Stored under item and value, the same pair with which BuildAccessories asks for it.
            m_prop_object_cache!.Push(prop.Data?.itemId ?? 0, prop.Data?.value ?? 0, prop.GameObject);
        }
        course.PropManageList.Clear();
        Transform container = course.SectionsObject.Transform;
        while (container.ChildCount > 0)
        {
            GameObject piece = container.GetChild(0).GameObject;
            // Taking the piece out of the container lowers ChildCount. Child 0 is then the next
            // piece, and the loop comes to its end.
            piece.Transform.SetParent(null);
            OnChangeActive?.Invoke(piece, false);
            if (piece.GetComponent<ISection>() is not { } section)
            {
                RaceUtility.DestroyNode(piece);
                continue;
            }
            // The old position is cleared before storing, as the piece may next be used elsewhere
            // in the track. The key of item and direction matches the Get in BuildSections.
            section.ResetTransform();
            m_section_object_cache!.Push(section.SectionData?.itemId ?? 0, section.SectionData?.direction ?? 0, piece);
        }
        course.RemoveAllSections();
    }
}
