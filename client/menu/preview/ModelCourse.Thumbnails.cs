/*
 * Photographs courses on the stage that the menus also look at. The public methods that take a
 * CourseImageCreator put a request into its queue; the CreateThumbnail without one builds the
 * course, takes the picture when the build ends, empties the stage and delivers the sprite a frame
 * later. Photograph chooses between the course's own thumbnail camera and a view framed on the
 * track, and Draw captures scenery and track apart where the track becomes a band.
 * RequestingSceneID names the requester until just before the result is handed over.
 */
using System.Collections;
using System.Numerics;
using Tavrin.Client.Race;

namespace Tavrin.Client.Menu;

// Pictures of courses: a queue keeps them and asks for one after the other.
public sealed partial class ModelCourse
{
    /// <summary>
    /// In degrees; holds unless the course's own camera brings another.
    /// </summary>
    private const float THUMBNAIL_FOV = 31.1f;

    /// <summary>The width of a track in metres, and the one in pixels below which it is a band.</summary>
    private const float TRACK = 0.36f,
        THIN = 40;

    /// <summary>Around a band, as shares of the course.</summary>
    private const float MARGIN = 1.14f;
    private static readonly Color s_band = Color.Parse("FFFFFF"),
        s_start = Color.Parse("F0402E");
    /// <summary>
    /// Only the remainder of a camera's type by 1000 tells its kind: 3, 1003 and 2003 are thumbnail
    /// cameras, 1004 is not.
    /// </summary>
    private const int THUMBNAIL_CAMERA = 3,
        CAMERA_KINDS = 1000;

    /// <summary>Pitch, yaw and distance.</summary>
    private static readonly Vector3 s_position = new(45, 45, 8);

    public void CreateThumbnail(
        CourseRecord? course,
        SceneID requesting_scene,
        int width,
        int height,
        Action<Sprite?> on_finished,
        CourseImageCreator? course_image_creator
    ) => CreateThumbnailByCourseImageCreator(course, requesting_scene, bg_display: true, width, height, on_finished, course_image_creator);

    public void CreateThumbnailByCourseImageCreator(
        CourseRecord? course,
        SceneID requesting_scene,
        bool bg_display,
        int width,
        int height,
        Action<Sprite?> on_finished,
        CourseImageCreator? course_image_creator
    )
    {
        if (course is null)
        {
            on_finished(null);
            return;
        }
        // Without a living queue one is put on this object, and later calls find it again.
        CourseImageCreator queue = course_image_creator.OrNull() ?? GameObject.GetOrAddComponent<CourseImageCreator>();
        queue.SetSceneIDAndModelCourse(requesting_scene, this);
        // No target is passed, so WaitThumbnail and ShowThumbnail check in their callbacks whether
        // the plate or image is still there.
        queue.CreateSprite(target: null, course, bg_display, width, height, on_finished);
    }

    /// <summary>For lists, where one picture comes after the other: ends when it is there. A plate that has gone takes none.</summary>
    public IEnumerator WaitThumbnail(
        CourseRecord course,
        SceneID requesting_scene,
        bool bg_display,
        int width,
        int height,
        Component plate,
        Action<Sprite?> show,
        CourseImageCreator? course_image_creator
    ) =>
        MenuUtility.Until(done =>
            CreateThumbnailByCourseImageCreator(
                course,
                requesting_scene,
                bg_display,
                width,
                height,
                sprite =>
                {
                    if (plate.IsDestroyed)
                        sprite.Dispose();
                    else
                        show(sprite);
                    // Called for a lost plate too, or the list that waits would stop at it.
                    done();
                },
                course_image_creator
            )
        );

    /// <summary>Puts a course's picture into an image in place of the one before.</summary>
    public void ShowThumbnail(
        CourseRecord? course,
        SceneID requesting_scene,
        Image image,
        CourseImageCreator? course_image_creator,
        bool bg_display = false
    )
    {
        if (course is null)
            return;
        App.Current.Interface.LayoutNow(); // just shown, it has no height yet
        Vector2 size = image.RectTransform!.Rect.Size;
        CreateThumbnailByCourseImageCreator(
            course,
            requesting_scene,
            bg_display,
            (int)size.X,
            (int)size.Y,
            sprite =>
            {
                // The image may have gone while the request waited, and then nobody would own the
                // sprite. A null sprite leaves the picture before in place.
                if (image == null || sprite is null)
                {
                    sprite.Dispose();
                    return;
                }
                image.GameObject.GetOrAddComponent<SpriteReleaser>().TargetSprite = image.Sprite = sprite;
                image.GameObject.SetActive(true);
            },
            course_image_creator
        );
    }

    public void CreateThumbnail(CourseRecord course, SceneID scene_id, bool bg_display, int width, int height, Action<Sprite?> on_finished)
    {
        // Answered at once, before CreateCourse would stop a running job.
        if (m_race_course == null || m_camera == null)
        {
            on_finished(null);
            return;
        }
        // Such a camera has scenery built even if bg_display is false, because Photograph captures
        // the whole course object through it.
        bool has_camera = course.cameraList.Exists(static one => one.type % CAMERA_KINDS == THUMBNAIL_CAMERA);
        CreateCourse(
            course,
            bg_display || has_camera,
            () =>
            {
                // The build took some frames, so course and camera are checked anew.
                Texture? picture = !m_race_course.IsAlive() || m_camera == null ? null : Photograph(bg_display, width, height);
                if (picture is null)
                {
                    // Given up before the callback, which thus finds IsExecutingThumbnail false
                    // and may start the next job.
                    RequestingSceneID = SceneID.Boot;
                    on_finished(null);
                    return;
                }
                m_race_course.RemoveAllSections();
                RemoveBackGround();
                // Build has just cleared this field, so the delivery can take it over.
                // AbortAndDestroy then stops the delivery like a build, and on_finished isn't
                // called.
                m_routine_create = StartRoutine(Deliver());

                IEnumerator Deliver()
                {
                    yield return null;
                    // Both are reset before the callback: a new job started in it sets them again,
                    // and a later reset would wipe that out.
                    m_routine_create = null;
                    RequestingSceneID = SceneID.Boot;
                    on_finished(new Sprite(picture));
                }
            },
            scene_id
        );
    }

    private Texture? Photograph(bool bg_display, int width, int height)
    {
        int layer = ObjectSnapshot.GetDefaultThumnailLayer();
        m_course_edit_camera.OrNull()?.SetThumbnail(m_race_course!.SectionsObject, s_position);
        // The camera is shared with the screens, so both values are kept and given back in the
        // finally block, even if a capture throws.
        float field_of_view = m_camera!.FieldOfView,
            near = m_camera.Near;
        m_camera.FieldOfView = THUMBNAIL_FOV;
        try
        {
            if (m_race_course!.CameraList?.GetThumbnailCamera() is { } placement)
            {
                m_camera.Transform.Position = placement.Position;
                m_camera.Transform.Angles = placement.Angle;
                m_camera.FieldOfView = placement.FieldOfView;
                // IsThin reads the field of view from the camera, so the placement's must be set
                // by now. It works out the track's width in pixels: at 90 degrees, 400 pixels of
                // height and a distance of 2 that is 0.36 * 400 / (2 * 1 * 2) = 36, which is thin;
                // at 1.5 it is 48, which is not.
                bool is_thin = IsThin(Vector3.Distance(placement.Position, m_race_course.GetCourseBounds().Center), height);
                if (is_thin)
                    Simplify();
                return Draw(is_thin, m_race_course.GameObject, target =>
                    ObjectSnapshot.CaptureThumbnail(target, m_camera, layer, width, height, target == m_race_course.GameObject)
                );
            }
            // The track alone is framed, and from as far as it takes: plates show only the middle of the picture, and sceneries have no
            // walls from above.
            Bounds bounds = m_race_course.GetCourseBounds();
            // Short and long courses look alike, however large the picture is.
            Simplify();
            // Leaves room on each side: a half width of 10 becomes 11.4.
            bounds = bounds with { Extents = bounds.Extents * MARGIN };
            m_race_course.SetBirdEyeCulling(true);
            m_camera.Near = CameraController.NearAbove;
            // Without scenery asked for there is no ground, and the band is drawn alone.
            return Draw(is_band: true, bg_display ? m_race_course.GameObject : null, target =>
                ObjectSnapshot.CaptureThumbnail(target, bounds, m_camera, Vector3.Zero, layer, width, height, is_alpha_adjusted: false)
            );
        }
        finally
        {
            m_camera.FieldOfView = field_of_view;
            m_camera.Near = near;
        }
    }

    /// <summary>
    /// A ground without a band needs one capture, a ground with a band two, no ground only the
    /// track. If the track's capture fails, the ground's picture is returned, and null if there is
    /// none either. Both captures must have the same size, as their pixels are laid over each
    /// other.
    /// </summary>
    private Texture? Draw(bool is_band, GameObject? ground, Func<GameObject, Texture?> capture)
    {
        Texture? picture = ground is null ? null : capture(ground),
            track = is_band || ground is null ? capture(m_race_course!.SectionsObject) : null;
        return is_band && track is not null
            ? new Texture(track.Width, track.Height, TrackBand.Draw(track.Pixels, track.Width, track.Height, picture?.Pixels))
            : picture ?? track;
    }

    /// <summary>From far above a track is too thin for its pattern.</summary>
    private bool IsThin(float distance, int height) =>
        TRACK * height / (2 * MathF.Tan(m_camera!.FieldOfView * MathF.PI / 360) * distance) <= THIN;

    /// <summary>A track that is drawn as a band gets plain colours.</summary>
    private void Simplify()
    {
        // Must run before the capture. Nothing is undone here, since CreateThumbnail removes the
        // sections once it has its picture. The first section listed counts as the start and gets
        // its own colour.
        bool is_start = true;
        foreach (Section section in m_race_course!.GetAllSection() ?? [])
        {
            Color color = is_start ? s_start : s_band;
            section.GameObject.GetOrAddComponent<SectionColorChanger>().ChangeColorRGB(color.R, color.G, color.B);
            is_start = false;
            // Props would break up the plain shape of the band.
            foreach (PropObject prop in section.GetComponentsInChildren<PropObject>())
                prop.GameObject.SetActive(false);
        }
    }
}
