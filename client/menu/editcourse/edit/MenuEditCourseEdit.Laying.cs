/*
 * Lets the player add, swap, delete and undo sections on the board and pick one to work on.
 * addCourse and removeCourse open a test transaction on the builder, make the change and wait for
 * the build; callbackAddCourse then either takes the change back after a delay or starts a
 * collision test. checkSectionCollision has to be called repeatedly until the probes have
 * answered; it then commits the transaction and saves the backup. m_section_collision_list carries
 * the running test from one to the other, and while it is empty no test is running.
 */
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// Laying, replacing and removing sections. Each change is a trial: one that leaves the board is taken back, one that runs into other track
// stays, with a warning.
public sealed partial class MenuEditCourseEdit
{
    /// <summary>
    /// Time between the warning text and the rollback, in which the course can still be seen
    /// reaching over the edge.
    /// </summary>
    private const float ROLLBACK_DELAY_TIME = 0.5f;

    [SceneData]
    private ButtonEx m_undo_button = null!;

    [SceneData]
    private ButtonEx m_delete_button = null!;

    [SceneData]
    private TextTableText m_text_delete = null!;
    private readonly List<SectionCollision> m_section_collision_list = new(EDIT_SECTION_MAX);
    /// <summary>
    /// The pending rollback; null again as soon as it runs.
    /// </summary>
    private Routine? m_delay_routine;

    /// <summary>
    /// For changes that are kept although they reach over the edge, such as clearing the board or
    /// Undo. Unlike callbackAddCourse it takes nothing back.
    /// </summary>
    private void WarnOfEdge()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Alarm);
        drawWarningText("TEXT_ID_COURSE_EDIT_COURSE_OVERLAP_WARNING_2");
    }

    /// <summary>
    /// A section_direction of 1 reaches the builder as true, other values as false. The refusals
    /// come before the transaction is opened, so a refused tap leaves nothing to roll back.
    /// </summary>
    private void addCourse(int section_id, int section_direction, bool is_change)
    {
        int active = m_builder.GetActiveIndex();
        if (isExecuteCommand())
            return;
        if (is_change && active == 0)
        {
            drawWarningText("TEXT_ID_UI_START_STAYS");
            return;
        }
        if (
            is_change
            && Edited.sectionList.ElementAtOrDefault(active) is { } old
            && (old.itemId, old.direction) == (section_id, section_direction)
        )
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Select); // it lies there: no step for Undo
            return;
        }
        // One item can stand for a group of sections, and a swap frees what lay there before: a
        // group of 5 in place of a group of 3 needs room for 2 more.
        int growth = SectionFactory.GetGroupSectionCount(section_id);
        if (is_change && active > 0 && active < Edited.sectionList.Count)
            growth -= SectionFactory.GetGroupSectionCount(Edited.sectionList[active].itemId);
        if (m_use_section_info.IsOver(growth))
        {
            drawWarningText(TextTable.GetText("TEXT_ID_COURSE_EDIT_ADD_MODE_ERROR", EDIT_SECTION_MAX));
            return;
        }
        // Opened before the change, because the rollback in callbackAddCourse needs this state to
        // return to.
        m_builder.BeginTestTransaction();
        if (is_change)
            m_builder.ChangeSection(section_id, section_direction == 1);
        else
            m_builder.AddMoveSection(section_id, section_direction == 1);
        SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Set);
        WhenBuilt(callbackAddCourse);
    }

    /// <summary>The start stays.</summary>
    private bool CanDelete => m_is_course_move_mode ? m_builder.GetSectionCount() > 1 : m_builder.GetActiveIndex() > 0;

    public void OnClickedButtonDelete()
    {
        SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Remove);
        removeCourse();
    }

    private void removeCourse()
    {
        if (isExecuteCommand())
            return;
        // Clearing runs without a test transaction, so a result over the edge is only warned of.
        // The active marks taken off here come back at the end of setBackupCourse, as move mode is
        // still on.
        if (m_is_course_move_mode)
        {
            m_builder.AllActiveSection(false);
            m_builder.RemoveAllSection();
            updateSectionUseCount();
            WhenBuilt(() =>
            {
                if (checkPossibleArea(out _))
                    WarnOfEdge();
                setBackupCourse();
            });
        }
        else if (m_builder.GetActiveIndex() > 0)
        {
            // Deleting one section is checked like adding one, and rolled back if what remains
            // reaches over the edge.
            m_builder.BeginTestTransaction();
            m_builder.RemoveSection();
            WhenBuilt(callbackAddCourse);
        }
    }

    private void callbackAddCourse()
    {
        // On the board the transaction stays open; checkSectionCollision commits it once the
        // probes have answered.
        if (!checkPossibleArea(out _))
        {
            BeginCollisionTest();
            setCameraTargetPos();
            return;
        }
        drawWarningText("TEXT_ID_COURSE_EDIT_COURSE_OVERLAP_WARNING_2");
        m_delay_routine = delayAction(ROLLBACK_DELAY_TIME, () =>
        {
            SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Alarm);
            m_delay_routine = null;
            m_builder.RollbackTestTransaction();
            WhenBuilt(() =>
            {
                // Called for its side effects: the out-of-range sign and the walls have to match
                // the restored course.
                checkPossibleArea(out _);
                setCameraTargetPos();
            });
        });
    }

    // Does new track run into other track?

    private void BeginCollisionTest()
    {
        addStartSectionBoxCollider();
        // The first child gets a probe only while it is the active section; otherwise the probes
        // of the others have to find it.
        for (int i = m_builder.GetActiveIndex() == 0 ? 0 : 1; i < Sections.ChildCount; i++)
        {
            GameObject section = Sections.GetChild(i).GameObject;
            if (section.HasComponent<Rigidbody>())
                continue;
            // Kinematic and without gravity, so that the physics step moves no track.
            // MeetsTriggers matters for the box over the start, which is a trigger.
            Rigidbody body = section.AddComponent<Rigidbody>();
            body.IsKinematic = true;
            body.UsesGravity = false;
            body.MeetsTriggers = true;
            body.IsInterpolated = false;
            SectionCollision probe = section.AddComponent<SectionCollision>();
            probe.SectionIndex = i;
            m_section_collision_list.Add(probe);
        }
        // The frame may have no physics step of its own before the probes have to know.
        CourseSettingBuilder.StepWithStandingShapes();
    }

    private void checkSectionCollision()
    {
        if (m_section_collision_list.Count == 0)
            return;
        // One hit settles the test at once; without a hit it goes on while some probe still reads
        // None. None, Hit, None is decided, but a single None among answers without a hit means
        // waiting for the next call.
        bool has_hit = m_section_collision_list.Exists(static probe => probe.HitCheck == SectionCollision.HitResult.Hit);
        if (!has_hit && m_section_collision_list.Exists(static probe => probe.HitCheck == SectionCollision.HitResult.None))
            return;
        removeStartSectionBoxCollider();
        foreach (SectionCollision probe in m_section_collision_list)
        {
            // The body has to go, because BeginCollisionTest passes over a section that still has
            // one and would give it no probe next time.
            probe.GameObject.RemoveComponent<Rigidbody>();
            Destroy(probe);
        }
        m_section_collision_list.Clear();
        if (has_hit)
            drawWarningText("TEXT_ID_COURSE_EDIT_COURSE_OVERLAP_WARNING_1");
        // Track that ran into other track is committed as well. The commit comes before
        // setBackupCourse, which may open a test transaction of its own and roll it back.
        m_builder.CommitTestTransaction();
        updateSectionUseCount();
        setBackupCourse();
        setCameraTargetPos();
    }

    /// <summary>Over the start there has to be room for setting machines down: for the test it is a metre high.</summary>
    private void addStartSectionBoxCollider()
    {
        if (StartCollider() is not { Mesh: { } shape } solid)
            return;
        // The box keeps the centre, length and width of the mesh, so its height of 1 reaches 0.5
        // above and 0.5 below that centre.
        BoxCollider tall = solid.GameObject.GetOrAddComponent<BoxCollider>();
        (tall.Center, tall.Size, tall.IsTrigger) = (shape.Bounds.Center, shape.Bounds.Size with { Y = 1 }, true);
        solid.Enabled = false;
    }

    private void removeStartSectionBoxCollider()
    {
        if (StartCollider() is not { } solid)
            return;
        solid.GameObject.RemoveComponent<BoxCollider>();
        solid.Enabled = true;
    }

    /// <summary>
    /// Null when there is no section or the start has no simple collider; the start then keeps its
    /// own shape during the test.
    /// </summary>
    private MeshCollider? StartCollider() =>
        Sections.ChildCount == 0
            ? null
            : Sections
                .GetChild(0)
                .GameObject.GetComponentInChildren<Section>()
                ?.SimpleColliderNode.OrNull()
                ?.GetComponentInChildren<MeshCollider>();

    // Undo

    public void OnClickedButtonUndo()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        if (isExecuteCommand())
            return;
        m_builder.Undo();
        WhenBuilt(() =>
        {
            if (m_is_course_move_mode)
                m_builder.AllActiveSection(true);
            // The undone step may have changed the scenery, and its bounds must be read before
            // checkPossibleArea compares the course with them.
            TakeScenery();
            if (m_select_camera_view_mode == CameraViewMode.Top)
                m_edit_camera.KeepInTopView(m_course.GetCourseBounds());
            setCameraTargetPos();
            updateSectionUseCount();
            if (checkPossibleArea(out _))
                WarnOfEdge();
            setBackupCourse();
        });
    }

    // The chosen section

    /// <summary>A tap on the board chooses what lies there; two fingers at once, or the mouse wheel, only move the view.</summary>
    private void updateSettingBuilder()
    {
        if (
            !CommonInput.IsPush(0)
            || CommonInput.IsInput(1)
            || InputController.IsIgnoreInput()
            || m_is_course_move_mode
            || m_is_tutorial
            || m_builder.IsExecutingBuild
        )
            return;
        // A UI element over the picture takes the tap for itself; if no UI is hit at all, the tap
        // goes through.
        if (UIRaycastWrapper.GetCurrentTouchRaycast(false).FirstOrDefault() is { } top && top.GameObject != m_render_texture.GameObject)
            return;
        int index = CourseSettingBuilder.PickupTo(m_stage.Camera, m_render_texture.ToPicture(CommonInput.GetPosition(0)));
        if (index < 0)
            return;
        if (index != m_builder.GetActiveIndex())
            SoundUtility.PlayMenuSE(OutGame_SE.Course_Edit_Select);
        m_builder.SetActiveIndex(index);
        setCameraTargetPos();
    }

    private void setCameraTargetPos()
    {
        if (m_builder.GetActiveSection() is not { } section)
            return;
        // A single section is measured by the first renderer found in it. A group, or a section
        // without a renderer, is measured over its whole hierarchy.
        Bounds bounds =
            section.GetComponent<SectionGroupObject>() is null && section.GetComponentInChildren<Renderer>() is { } renderer
                ? renderer.Bounds
                : HierarchicalAABB.CalculateBoundVolume(section, is_world: true, "ExcludeHierarchicalAABB");
        m_edit_camera.SetTargetPosition(bounds.Center);
        // In move mode the view is fitted to the whole course, and fitting it to one section would
        // spoil that.
        if (m_select_camera_view_mode == CameraViewMode.Top && !m_is_course_move_mode)
            m_edit_camera.KeepInTopView(bounds);
    }

    private void updateArrow()
    {
        if (!m_arrow.IsAlive() || m_builder.IsExecutingBuild)
            return;
        if (m_builder.GetActiveSection() is { } section && section != m_arrow.GetTargetObj())
            m_arrow.SetTargetObj(section);
        m_arrow.UpdateTransform();
    }
}
