/*
 * Works through a queue of wanted course pictures in a single routine, Create, which takes each
 * from the cache or else has the shared course model photograph it. CreateSprite adds an entry and
 * returns it, and its Cancel withdraws the wish. Nothing is made until SetSceneIDAndModelCourse
 * has supplied a model; until then the routine idles and the queue grows. Stopping or restarting
 * the routine leaves the queue as it is, so the entry at the front is begun anew.
 */
using System.Collections;

namespace Tavrin.Client.Ui;

/// <summary>What photographs courses for <see cref="CourseImageCreator"/>: the scene that builds them as models.</summary>
public interface ICourseModel
{
    bool IsExecutingThumbnail { get; }

    /// <summary>Nobody looks at a course or takes a picture.</summary>
    bool IsFree { get; }
    SceneID RequestingSceneID { get; }
    void CreateThumbnail(CourseRecord course, SceneID scene_id, bool bg_display, int width, int height, Action<Sprite?> on_finished);
    void AbortAndDestroy();
    void RemoveCourseAllSections();
    void RemoveBackGround();
}

/// <summary>Makes small pictures of courses one after the other, and keeps them on disk.</summary>
public sealed class CourseImageCreator : Component
{
    private const int SMALLEST = 16,
        STEP = 4;

    public sealed class QueueEntry(
        CourseImageCreator creator,
        Component? target,
        CourseRecord course,
        bool bg_display,
        int width,
        int height,
        Action<Sprite?>? on_create
    )
    {
        internal readonly CourseRecord course = course;
        internal readonly bool bgDisplay = bg_display;
        internal readonly int width = Normalize(width),
            height = Normalize(height);
        internal readonly Action<Sprite?>? onCreate = on_create;
        /// <summary>
        /// Tells an entry that never had a target, which stays wanted, from one whose target has
        /// since been destroyed.
        /// </summary>
        private readonly bool setTargetFlg = target is not null;
        /// <summary>
        /// Becomes null on Cancel, which is how Create notices in the middle of its wait that the
        /// entry was withdrawn; a second Cancel does nothing.
        /// </summary>
        internal CourseImageCreator? courseImageCreator = creator;

        public bool isTargetExists => !setTargetFlg || target != null;

        public void Cancel()
        {
            courseImageCreator?.m_create_queue.Remove(this);
            courseImageCreator = null;
        }

        /// <summary>
        /// Rounds down to a multiple of 4, but not below 16: 10 gives 16, 18 gives 16 and 123 gives
        /// 120. Sides of 121 and 123 therefore share one cached picture.
        /// </summary>
        private static int Normalize(int side) => side <= SMALLEST ? SMALLEST : side / STEP * STEP;
    }

    private readonly List<QueueEntry> m_create_queue = [];
    private readonly CourseImageCreatorCache m_image_cache = new();
    private ICourseModel? m_model_course;
    private SceneID m_scene_id;
    private Routine? m_routine;
    private bool m_has_begun;

    public int GetQueueSize() => m_create_queue.Count;

    public QueueEntry CreateSprite(Component? target, CourseRecord course, int width, int height, Action<Sprite?>? on_create) =>
        CreateSprite(target, course, bg_display: false, width, height, on_create);

    public QueueEntry CreateSprite(
        Component? target,
        CourseRecord course,
        bool bg_display,
        int width,
        int height,
        Action<Sprite?>? on_create
    )
    {
        var entry = new QueueEntry(this, target, course, bg_display, width, height, on_create);
        m_create_queue.Add(entry);
        if (!m_has_begun)
            StandingPicture.Instance?.WaitFor(() => m_create_queue.Contains(entry)); // the first one comes with its screen
        m_has_begun = true;
        return entry;
    }

    /// <summary>A new screen is seen with all courses that it has asked for.</summary>
    public void ComeWithScreen()
    {
        // Entries are served from the front, so once the last has left the queue, those asked for
        // before it have left too.
        if (m_create_queue.LastOrDefault() is { } last)
            StandingPicture.Instance?.WaitFor(() => m_create_queue.Contains(last), StandingPicture.SECONDS_FOR_MODELS);
    }

    /// <summary>Without a renderer the one of the course-model scene is taken, if that is loaded.</summary>
    public void SetSceneIDAndModelCourse(SceneID scene_id, ICourseModel? model_course) =>
        (m_scene_id, m_model_course) = (
            scene_id,
            model_course ?? SceneStock.GetSceneObject(SceneID.MenuCourseModel)?.FindFacade<ICourseModel>()
        );

    protected override void OnEnabled() => StartCreateSprite();

    public void StartCreateSprite()
    {
        // A picture half made for the old routine is broken off first, so that the new routine can
        // have the model.
        Abort();
        m_routine?.Stop();
        m_routine = StartRoutine(Create());
    }

    private void Abort()
    {
        // The model also serves other scenes; only work requested under this scene's id may be
        // broken off.
        if (m_model_course is { IsExecutingThumbnail: true } busy && busy.RequestingSceneID == m_scene_id)
            busy.AbortAndDestroy();
    }

    public void StopCreateSprite()
    {
        Abort();
        // The model is emptied only when free, or a course that somebody is looking at would
        // vanish.
        if (m_model_course is { IsFree: true } idle)
        {
            idle.RemoveCourseAllSections();
            idle.RemoveBackGround();
        }
        m_routine?.Stop();
        m_routine = null;
    }

    protected override void OnDestroyed()
    {
        // The routine uses the cache, so it has to stop before the cache is disposed.
        StopCreateSprite();
        m_image_cache.Dispose();
    }

    private IEnumerator Create()
    {
        while (true)
        {
            if (m_model_course is null || m_create_queue.Count == 0)
            {
                yield return null;
                continue;
            }
            // The entry stays in the queue while it is worked on, so GetQueueSize counts it and
            // the waits of StandingPicture hold until its picture is done.
            QueueEntry entry = m_create_queue[0];
            var key = new CourseImageCreatorCache.Key(entry.course, entry.width, entry.height, entry.bgDisplay);
            Sprite? sprite = null;
            if (m_image_cache.Contains(key))
            {
                Operation<Sprite?> reading = m_image_cache.Get(key);
                while (!reading.IsDone)
                    yield return null;
                sprite = reading.Result;
            }
            // Reached without a cached picture, and also when reading one gave null; the model
            // then makes it anew.
            if (sprite is null)
            {
                bool is_ready = false;
                // Runs until the model answers or the entry is cancelled. The answer may be a null
                // sprite, which is why is_ready is kept apart from sprite.
                while (!is_ready && entry.courseImageCreator is not null)
                {
                    // Whoever looks at a course takes the model away: a picture that was cut off is asked for again.
                    if (m_model_course.IsFree)
                        m_model_course.CreateThumbnail(entry.course, m_scene_id, entry.bgDisplay, entry.width, entry.height, made =>
                            (sprite, is_ready) = (made, true)
                        );
                    // CreateThumbnail may have answered within the call, and then no frame is
                    // spent waiting.
                    if (!is_ready)
                        yield return null;
                }
                // Only a cancelled entry gets here without an answer; the model is released for
                // the next one.
                if (!is_ready)
                    Abort();
                // What is drawn after a failed download lacks a piece or its ground, and would do so for good.
                if (!ErrorTransition.IsInProgress && !ExceptionBoardHolder.HasError)
                    m_image_cache.Add(key, sprite);
            }
            // Remove gives false if the entry was cancelled meanwhile. Its picture, like one whose
            // target is destroyed, is handed to nobody and so disposed here; otherwise the
            // receiver of onCreate takes it over.
            bool is_wanted = m_create_queue.Remove(entry) && entry.isTargetExists;
            if (is_wanted)
                entry.onCreate?.Invoke(sprite);
            else
            {
                sprite.Dispose();
                yield return null;
            }
        }
    }
}
