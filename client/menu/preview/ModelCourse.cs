/*
 * Holds one stage with a course, a camera and an arrow, and gives it to one job at a time.
 * CreateCourse stops the job before, clears the course and starts Build, which waits for a
 * CourseBuilder and then calls back. RequestingSceneID tells for whom a picture is being made,
 * m_is_looked_at that a screen uses the course; IsFree needs both to be unset. Sections, scenery
 * and shade can also be added singly, by routines that AbortAndDestroy doesn't stop. The remaining
 * methods pass camera commands on to the CourseEditCamera.
 */
using System.Collections;
using Tavrin.Client.Race;
using Tavrin.Protocol.Records;
using Course = Tavrin.Client.Race.Course;

namespace Tavrin.Client.Menu;

/// <summary>The one 3-D course behind the menus. Screens look at it or have it photographed, one at a time; whoever asked owns the
/// job.</summary>
[SceneBehaviour]
public sealed partial class ModelCourse : Component, ICourseModel
{
    public enum FacadeType
    {
        ModelCourse,
        Num,
    }

    private PreviewStage m_stage = null!;
    private SceneObject m_scene_object = null!;
    private Course? m_race_course;
    private Camera? m_camera;
    private CourseEditCamera? m_course_edit_camera;
    private SectionArrow? m_arrow;
    /// <summary>
    /// The running build or the delivery of a picture; null when there is neither.
    /// </summary>
    private Routine? m_routine_create;
    /// <summary>
    /// Stays set after the build has ended, until RemoveCourseAllSections clears it or a picture
    /// job takes the course over.
    /// </summary>
    private bool m_is_looked_at;

    /// <summary>The piece that the camera has stopped at.</summary>
    public Action<int>? OnChangeSelectedSection { get; set; }
    public Course? RaceCourse => m_race_course;
    public CourseEditCamera? EditCamera => m_course_edit_camera;
    public SceneID RequestingSceneID { get; private set; }
    /// <summary>
    /// Boot stands for nobody, so a picture can't be requested in the name of that scene:
    /// CreateCourse would take it for a course to be looked at.
    /// </summary>
    public bool IsExecutingThumbnail => RequestingSceneID != SceneID.Boot;
    public bool IsFree => !IsDestroyed && !IsExecutingThumbnail && !m_is_looked_at;

    public static SceneRequest? AddScene() => SceneStock.GetActiveSceneObject()?.AddSceneWithTag(SceneID.MenuCourseModel);

    public static ModelCourse? GetFacade(FacadeType type = FacadeType.ModelCourse) =>
        type == FacadeType.ModelCourse ? SceneStock.GetSceneObject(SceneID.MenuCourseModel)?.FindFacade<ModelCourse>() : null;

    [CalledOnSceneInitializeEnd]
    private void OnInitialized(SceneObject scene_obj, object?[] arg) => m_scene_object = scene_obj;

    protected override void OnCreated()
    {
        m_stage = new PreviewStage("course stage");
        (m_camera, m_race_course) = (m_stage.Camera, m_stage.Add<Course>("course"));
        m_arrow = SectionArrow.Instantiate(new(m_stage.Transform));
        m_arrow?.Draw(false);
        m_course_edit_camera = m_camera.GameObject.GetOrAddComponent<CourseEditCamera>();
        m_course_edit_camera.OnChangeSelectedSection = ShowSelectedSection;
    }

    private void ShowSelectedSection(int index)
    {
        OnChangeSelectedSection?.Invoke(index);
        // The listener has been told by now; an index without a section leaves the arrow where it
        // was.
        if (m_race_course.OrNull()?.GetSection(index) is not { } section)
            return;
        m_arrow.OrNull()?.SetTargetObj(section.GameObject);
        m_arrow.OrNull()?.UpdateTransform();
    }

    protected override void OnDestroyed()
    {
        // The build ends first, or it could go on adding to a course that is being emptied; the
        // stage that carries everything goes last.
        AbortAndDestroy();
        RemoveCourseAllSections();
        RemoveBackGround();
        m_stage.Destroy();
    }

    // Building

    /// <summary>To be looked at, until all sections are removed.</summary>
    public void CreateCourse(CourseRecord? course, bool with_bgobject, Action? on_finished) =>
        CreateCourse(course, with_bgobject, on_finished, SceneID.Boot);

    private void CreateCourse(CourseRecord? course, bool with_bgobject, Action? on_finished, SceneID photographer)
    {
        // Without a course to build the caller is answered at once, and a job that is running goes
        // on.
        if (m_race_course == null || course is null)
        {
            on_finished?.Invoke();
            return;
        }
        PreviewStage.TakeLoader(m_scene_object);
        // Has to come before the owner is set below, because it puts RequestingSceneID back to
        // Boot.
        AbortAndDestroy();
        m_race_course!.Clear();
        RequestingSceneID = photographer;
        m_is_looked_at = photographer == SceneID.Boot;
        m_routine_create = StartRoutine(Build());

        IEnumerator Build()
        {
            bool is_built = false;
            // Above the course, or a ring that nearly closes would stay open.
            CourseBuilder builder = m_stage.Transform.GameObject.AddComponent<CourseBuilder>();
            if (
                !builder.Begin(m_race_course, course, for_race_build: false, with_bgobject, is_check_buld_dummy_section: false, () =>
                    is_built = true
                )
            )
            {
                // A build that can't begin won't report its end, so the wait is ended here;
                // on_finished is still called.
                Destroy(builder);
                is_built = true;
            }
            while (!is_built)
                yield return null;
            // Cleared before the callback, which may store a routine of its own here, as the
            // delivery of a picture does. Clearing it afterwards would put that one out of
            // AbortAndDestroy's reach.
            m_routine_create = null;
            on_finished.SafeInvoke();
        }
    }

    public void AddCourseObj(GameObject? previous, CourseSection? section, Action<GameObject?>? on_finished)
    {
        if (m_race_course == null || section is null)
        {
            on_finished?.Invoke(null);
            return;
        }
        // The new section goes right behind the previous one: 4 gives 5. Without a living one -1
        // is passed on. The place is worked out before loading, so it is the one at the time of
        // the call.
        int sibling = !previous.IsAlive() ? -1 : previous.Transform.SiblingIndex + 1;
        StartRoutine(Load(CourseBuilder.CreateSectionASync(previous, section), made =>
            {
                if (made != null)
                {
                    m_race_course!.AddSection(made, sibling);
                    CourseBuilder.Reflesh(m_race_course);
                }
                // Called with null if the load brought nothing; the course is unchanged then.
                on_finished?.Invoke(made);
            }));
    }

    public void CreateBackGround(int id, Action? on_finished)
    {
        if (!m_race_course.IsAlive())
            on_finished?.Invoke();
        else
            StartRoutine(Load(CourseBuilder.CreateBGASync(id), made =>
                {
                    // A failed load leaves the old scenery standing, and the caller is told all
                    // the same.
                    if (made != null)
                        m_race_course.SetBackGround(made);
                    on_finished?.Invoke();
                }));
    }

    /// <summary>The shade of the course on the ground below the target; sections that are added one by one bring none. Without a target it
    /// goes.</summary>
    public void CreateShadow(GameObject? target, Action? on_finished)
    {
        if (!target.IsAlive())
            m_race_course.OrNull()?.AttachAmbientShadowPlane(null);
        else if (!m_race_course.IsAlive())
            on_finished?.Invoke();
        else
            StartRoutine(Bake());

        IEnumerator Bake()
        {
            var ground = new GameObject("AmbientPlane");
            // The plane covers the target's bounds in world space, without what carries the
            // excluding tag, and is given to the course when the bake has ended.
            yield return CourseBuilder.BakeAmbientShadow(
                ground,
                m_race_course,
                HierarchicalAABB.CalculateBoundVolume(target, is_world: true, ExcludeHierarchicalAABB.TAG)
            );
            m_race_course.AttachAmbientShadowPlane(ground);
            on_finished.SafeInvoke();
        }
    }

    /// <summary>In degrees.</summary>
    public void SetRotateYShadow(float x, float y, float z)
    {
        if (m_race_course.OrNull()?.GetAmbientShadowPlane() is { } ground)
            ground.Transform.Angles = new(x, y, z);
    }

    public void RotateYShadow(float dx, float dy, float dz)
    {
        // Adds to the present angles, where SetRotateYShadow replaces them: from 30 degrees a dy
        // of 15 leads to 45.
        if (m_race_course.OrNull()?.GetAmbientShadowPlane() is { } ground)
            ground.Transform.Angles += new System.Numerics.Vector3(dx, dy, dz);
    }

    private static IEnumerator Load(IHandle? handle, Action<GameObject?> on_loaded)
    {
        // Looks once a frame. A null handle counts as done, and on_loaded gets null for it, as it
        // does for a result that isn't a GameObject.
        while (handle is { HasDone: false })
            yield return null;
        on_loaded(handle?.Result as GameObject);
    }

    public void RemoveCourseObj(int course_index)
    {
        // Only negative indices are turned away here; one beyond the last section reaches
        // Course.RemoveSection.
        if (course_index < 0 || !m_race_course.IsAlive())
            return;
        m_race_course.RemoveSection(course_index);
        CourseBuilder.Reflesh(m_race_course);
    }

    public void RemoveCourseAllSections()
    {
        // Cleared before the check, so that a screen's hold on the course ends even if the course
        // has gone.
        m_is_looked_at = false;
        if (!m_race_course.IsAlive())
            return;
        m_race_course.Clear();
        CourseBuilder.Reflesh(m_race_course);
    }

    public void RemoveBackGround() => m_race_course.OrNull()?.SetBackGround(null);

    public void SetCourseFlagActive(bool flag) => m_race_course.OrNull()?.GameObject.SetActive(flag);

    public void AbortAndDestroy()
    {
        // Build puts its builder on the stage's own node, so it is found there without a field.
        m_stage.Transform.GetComponent<CourseBuilder>().OrNull()?.AbortAndDestroy();
        if (m_routine_create is null)
            return;
        // The stopped routine doesn't get to its callback: whoever waits for on_finished has to
        // know that the job was aborted.
        m_routine_create.Stop();
        m_routine_create = null;
        RequestingSceneID = SceneID.Boot;
    }

    /// <summary>Screens call this on their way out: their own job ends, and an idle course is emptied.</summary>
    public void Leave(SceneID scene)
    {
        if (IsExecutingThumbnail && RequestingSceneID == scene)
            AbortAndDestroy();
        // Still true only if the picture is another scene's, and that job must keep its course.
        // After the scene's own job was aborted, RequestingSceneID is Boot and the course is
        // emptied.
        if (IsExecutingThumbnail)
            return;
        RemoveCourseAllSections();
        RemoveBackGround();
    }

    // Looking

    private const int NO_CAMERA = -1;

    public void EnableCameraEditMode(RenderTextureController? render_texture)
    {
        // Edit and normal mode need a living course; without one the camera keeps its mode.
        if (m_race_course.IsAlive())
            m_course_edit_camera.OrNull()?.EnableEditMode(render_texture, m_race_course, is_init: true);
    }

    public void EnableCameraNormalMode(RenderTextureController? render_texture)
    {
        if (m_race_course.IsAlive())
            m_course_edit_camera.OrNull()?.EnableNormalMode(render_texture, m_race_course);
    }

    public void EnableCameraPaddockMode(RenderTextureController? render_texture)
    {
        // Unlike the two modes above, this is passed on without a check of the course, and the
        // arrow is hidden.
        m_course_edit_camera.OrNull()?.EnablePaddockMode(render_texture, m_race_course);
        m_arrow.OrNull()?.Draw(false);
    }

    public void EnableCameraBirdEyeMode(RenderTextureController? render_texture)
    {
        m_course_edit_camera.OrNull()?.EnableBirdEyeMode(render_texture, m_race_course, bounds: null);
        m_arrow.OrNull()?.Draw(false);
    }

    /// <returns>Which of the course's own places the camera took.</returns>
    public int EnableCameraFixedMode(RenderTextureController? render_texture)
    {
        if (!m_course_edit_camera.IsAlive())
            return NO_CAMERA;
        m_course_edit_camera.EnableFixedMode(render_texture, m_race_course, s_position);
        // Read after the mode is enabled, so that it tells the place taken by this call.
        return m_course_edit_camera.FixedCameraIndex;
    }

    public void SuspendCamera() => m_course_edit_camera.OrNull()?.Suspend();

    public void ResumeCamera() => m_course_edit_camera.OrNull()?.Resume();

    /// <summary>
    /// Without a living camera this is false.
    /// </summary>
    public bool IsSuspendedCamera => m_course_edit_camera.OrNull()?.IsSuspended ?? false;

    public void DisableCamera()
    {
        m_course_edit_camera.OrNull()?.Disable();
        m_arrow.OrNull()?.Draw(false);
    }

    public void ResetCamera() => m_course_edit_camera.OrNull()?.Reset(m_race_course.OrNull()?.SectionsObject);

    public void ChangeSelectedSection(int diff_index) => m_course_edit_camera.OrNull()?.ChangeSelectedSection(diff_index);

    public void ChangeCourseEditInputDisable(bool sw)
    {
        // Without a living camera the switch is dropped, not kept for later.
        if (m_course_edit_camera.IsAlive())
            m_course_edit_camera.IsCourseEditInputDisable = sw;
    }
}
