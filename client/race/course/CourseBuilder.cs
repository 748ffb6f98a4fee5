/*
 * Runs a whole build as one routine, from emptying the course to reporting the result. Begin and
 * BeginForExceptional both go through Clear, bring the record to the current format and start
 * Build or BuildPlain, which call the steps in a fixed order because later ones measure what
 * earlier ones placed. Finish sends the event, calls the callback and destroys the component.
 * Abort may come at any time before that; it undoes what stands so far and reports nothing.
 */
using System.Collections;

namespace Tavrin.Client.Race;

/// <summary>
/// Turns a course record into track, scenery and props, piece by piece over many frames. Add one to the node above the course for
/// each build; it reports to the components of that node and goes.
/// </summary>
public sealed partial class CourseBuilder : Component
{
    private Routine? m_build_routine;
    /// <summary>
    /// The load that the current step waits for; null between loads.
    /// </summary>
    private IHandle? m_build_handle;
    private Course? m_build_course;
    /// <summary>
    /// Nodes made by a step but not yet handed to the course, which Abort must destroy itself.
    /// </summary>
    private List<GameObject>? m_temp_object_list;
    private GameObject? m_last_section_obj;

    /// <summary>False, with nothing changed, for a record without track: then nothing will be reported.</summary>
    public bool Begin(
        Course? course,
        CourseRecord? course_data,
        bool for_race_build,
        bool is_create_bgobject,
        bool is_check_buld_dummy_section,
        Action? on_finished
    )
    {
        if (!Clear(course, course_data))
            return false;
        // The build works on a copy, so neither the format change nor later edits by the caller
        // reach the other side. BeginForExceptional makes no copy: there the caller's own record
        // is converted and must be left alone until the build is done.
        CourseRecord record = course_data.DeepClone()!;
        AdjustVersionFormat(record);
        m_build_routine = StartRoutine(
            Build(course!, record, for_race_build, for_race_build || is_create_bgobject, is_check_buld_dummy_section, on_finished)
        );
        return true;
    }

    /// <summary>Track and scenery alone, out of another bundle.</summary>
    public bool BeginForExceptional(Course? course, CourseRecord? course_data, string bundle_name, Action? on_finished)
    {
        if (!Clear(course, course_data))
            return false;
        AdjustVersionFormat(course_data!);
        m_build_routine = StartRoutine(BuildPlain(course!, course_data!, bundle_name, on_finished));
        return true;
    }

    /// <summary>
    /// True means that course and record are there and that there is at least one section, on which
    /// the callers' null-forgiving marks and the steps' use of the first and last section rest.
    /// </summary>
    private bool Clear(Course? course, CourseRecord? course_data)
    {
        if (course == null || course_data?.sectionList is not { Count: > 0 })
            return false;
        course.RemoveAllSections();
        course.SetBackGround(null);
        m_build_course = course;
        return true;
    }

    public void Abort()
    {
        if (m_build_routine is null)
            return;
        // Loads are stopped before the course is emptied. Otherwise one could finish afterwards
        // and put a piece or a start slope into the empty course.
        m_build_handle?.Abort();
        m_build_handle = null;
        m_temp_object_list?.ForEach(static node => RaceUtility.DestroyNode(node));
        m_temp_object_list = null;
        if (m_build_course != null)
        {
            m_build_course.AbortRequest();
            m_build_course.RemoveAllSections();
            m_build_course.SetBackGround(null);
        }
        m_build_routine.Stop();
        m_build_routine = null;
        m_build_course = null;
    }

    public void AbortAndDestroy()
    {
        Abort();
        Destroy(this);
    }

    /// <summary>Gone with its screen: what is still being loaded would be left standing about.</summary>
    protected override void OnDestroyed()
    {
        // After a finished or aborted build the field is null, so this acts only when the
        // component goes in the middle of a load.
        if (m_build_handle is { HasDone: false } loading)
            loading.Abort();
    }

    private static bool isLimitContinuous() => BuildBudget.IsSpent;

    private IEnumerator Build(
        Course course,
        CourseRecord record,
        bool for_race_build,
        bool has_background,
        bool checks_extension,
        Action? on_finished
    )
    {
        // The scenery is settled before any track is loaded, so that it can be fetched ahead
        // together with the props. -1 stands for none.
        int background = has_background ? BGObjectFactory.AdjustBGObjectID(record.scenery, record.sectionList[0].itemId) : -1;
        BGObjectFactory.Prefetch(
            (record.accessoryList ?? []).Select(static a => a.itemId).Prepend(background),
            ResourceUtility.BGObjectBundleName
        );
        yield return BuildSections(course, record, ResourceUtility.SectionBundleName);
        if (has_background)
            yield return BuildBackground(course, background, ResourceUtility.BGObjectBundleName);
        if (record.accessoryList is not null)
            yield return BuildAccessories(course, record);
        if (for_race_build)
            course.ReadyRaceBuild();
        // The loop is closed and the course put in its place before cameras, bounds and shadows,
        // which all go by where the track finally lies.
        CloseLoop(course);
        Place(course, record);
        PlaceCameras(course, record);
        if (course.GetBackGround() is not null)
            yield return BuildAmbientShadow(course);
        else
        {
            // With a background, BuildAmbientShadow readjusts the pillars after its bake. Without
            // one that step is left out, so it is done here.
            yield return null;
            course.PropManageList.ReadjustFlexPillar();
        }
        yield return course.BakeSunShadow();
        if (for_race_build)
        {
            if (checks_extension)
            {
                if (!course.IsCloseCourseForDummyExtensionSection())
                    yield return BuildExtension(course, record);
                // The list is fixed only after the extension has been added; taken earlier,
                // GetSection and GetSectionCount would miss those pieces.
                course.CacheSectionList();
            }
            course.CreateStartSection();
            // The start slope loads on its own handle, not on m_build_handle. It must stand before
            // the colliders are prepared, or its own would be left out.
            while (!course.IsFinishedAttachRequest)
                yield return null;
            yield return PrepareColliders(course);
        }
        else if (isLimitContinuous())
            yield return null;
        Finish(course, on_finished);
    }

    /// <summary>
    /// Props, cameras, loop closing and start slope are left out. The scenery id is used as it
    /// stands, and pieces and background come from the same bundle.
    /// </summary>
    private IEnumerator BuildPlain(Course course, CourseRecord record, string bundle_name, Action? on_finished)
    {
        yield return BuildSections(course, record, bundle_name);
        yield return BuildBackground(course, record.scenery, bundle_name);
        Place(course, record);
        if (course.GetBackGround() is not null)
            yield return BuildAmbientShadow(course);
        yield return course.BakeSunShadow();
        Finish(course, on_finished);
    }

    private void Finish(Course course, Action? on_finished)
    {
        course.ReleaseSectionBound();
        // Components on this node hear of it first, then the callback; the builder itself goes
        // last.
        new BuildEventArgs_Course().Send(GameObject);
        on_finished?.Invoke();
        Destroy(this);
    }

    private void CloseLoop(Course course)
    {
        // An AdjustSection already on the node is set up again and stays. Otherwise one is added
        // just for this build, and only if the course can be adjusted.
        if (GetComponent<AdjustSection>() is { } kept)
        {
            kept.Setup();
            kept.Enabled = true;
        }
        else if (AdjustSection.IsAdjustable(course))
            Destroy(AddComponent<AdjustSection>());
    }

    private static void Place(Course course, CourseRecord record)
    {
        course.AdjustPosition();
        // The arguments are x, z, turn, while the list holds x, turn, z. Shorter lists have no
        // place, and the course stays where AdjustPosition put it.
        if (record.xyz is { Count: > 2 } xyz)
            course.SetOffsetTransform(
                ConvertPositionStoC(xyz[(int)Offset.PositionX]),
                ConvertPositionStoC(xyz[(int)Offset.PositionZ]),
                ConvertRotationStoC(xyz[(int)Offset.RotationY])
            );
    }

    private static void PlaceCameras(Course course, CourseRecord record)
    {
        course.CameraList ??= new CameraPlacementList();
        course.CameraList.Reset();
        // OfType drops the entries for which no placement could be made.
        course.CameraList.PlacementList.AddRange(
            record.cameraList.Select(CameraPlacementList.CreateCameraPlacement).OfType<CameraPlacementList.CameraPlacement>()
        );
        CameraController.SetupNormalCameraPlacement(course);
    }
}
