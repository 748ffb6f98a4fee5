/*
 * Builds the plates of the screen and fills in their pictures. createCoursePanel clears the three
 * holders and hands the courses of the list to CreatePlate, which picks holder and buttons by the
 * course's type. startCreateThumbnails then runs one routine that draws the test course, the
 * shared one and the player's own in turn through CreateCourseThumbnail. The plates must stand
 * before that routine starts, as it finds them by their place under the holders. It sets
 * m_has_first_pictures, for which Gather waits before the screen opens.
 */
using System.Collections;
using CourseInfo = Tavrin.Client.Menu.MenuEditCourseManager.CourseInfo;
using CourseType = Tavrin.Client.Menu.MenuEditCourseManager.CourseInfo.CourseType;

namespace Tavrin.Client.Menu;

// A plate for each course. Own ones stand in the order of the list, so a plate's place tells its course. Pictures come one after the other.
public sealed partial class MenuEditCourseTopList
{
    /// <summary>
    /// The screen waits until the first 4 own places are dealt with; the rest get their pictures
    /// after that.
    /// </summary>
    private const int SCENE_OPEN_COURSE_THUMBNAIL_NUM = 4,
        PICTURE = 256;

    /// <summary>
    /// Plates that have got their picture. To have one drawn again, take the plate out first.
    /// </summary>
    private HashSet<CoursePlate> m_is_course_thumbnails = [];
    private Routine? m_corutine_thumbnail;

    private void createCoursePanel(List<int> course_id_list)
    {
        // Old plates go first, so that the panel can be built again while the screen is open, as
        // the lesson on the second tab does near its end.
        foreach (RectTransform holder in (RectTransform[])[m_parent_obj, m_test_course_parent_obj_, m_share_course_parent_obj_])
            destroyCoursePanel(holder);
        foreach (int id in course_id_list)
            if (Manager.GetCourseInfo(id) is { } info)
                CreatePlate(info);
        m_is_course_thumbnails = [];
    }

    private void destroyCoursePanel(RectTransform parent_obj)
    {
        // Inactive ones are included, or plates under an object that is switched off would be left
        // behind.
        foreach (CoursePlate plate in parent_obj.GameObject.GetComponentsInChildren<CoursePlate>(includeInactive: true))
        {
            m_is_course_thumbnails.Remove(plate);
            Race.RaceUtility.DestroyNode(plate.GameObject);
        }
    }

    private void CreatePlate(CourseInfo info)
    {
        CourseType type = info.Type;
        // An empty shared course gets no plate; for a test course this check is not made.
        if (type == CourseType.ShareCourse && info.IsEmptySlot)
            return;
        RectTransform holder = type switch
        {
            CourseType.TestCourse => m_test_course_parent_obj_,
            CourseType.ShareCourse => m_share_course_parent_obj_,
            _ => m_parent_obj,
        };
        CourseRecord course = info.Course;
        if (
            CoursePlate.Instantiate(
                new CoursePlate.Arg(
                    NameOf(course),
                    NoteOf(info),
                    MenuUtility.GetCourseAttribute(course),
                    course.effect,
                    image: null,
                    holder
                )
            )
            is not { } plate
        )
            return;
        switch (type)
        {
            case CourseType.TestCourse:
                // The 0 is not a place: for this type onClickedButtonDelete does not use it.
                plate.SetupTestCourseButton(
                    () => onClickedButtonDelete(0, type),
                    () => onClickedButtonCoursePreview(type),
                    "TEXT_ID_MY_COURSE_TEST_COURSE_DESCRIPTION"
                );
                plate.SetDeleteButtonInteractable(course.editedAt != 0);
                break;
            case CourseType.ShareCourse:
                plate.SetupTestCourseButton(
                    () => onClickedButtonDelete(0, type),
                    () => onClickedButtonCoursePreview(type),
                    "TEXT_ID_MY_COURSE_RESISTED_COURSES_SHARE_COURSE_CONFIRM"
                );
                break;
            default:
                // The first lesson begins a course; the others show what a finished one is good for, and wait until there is one.
                if (m_tutorial_plate == null && (m_tutorial_state == TutorialState.MyCourse || IsFinished(info)))
                    m_tutorial_plate = plate;
                SetupMyCourse(plate, info);
                break;
        }
    }

    /// <summary>A course that was saved without a name is called like the record of a free place.</summary>
    private static string NameOf(CourseRecord course) =>
        CourseInfo.GetCourseType(course) == CourseType.MyCourse && course.editedAt < 1
            ? TextTable.GetText("TEXT_ID_UI_FREE_PLACE")
            : course.name;

    /// <summary>
    /// Just an own course that is saved but not finished carries the draft note.
    /// </summary>
    private static string NoteOf(CourseInfo info) =>
        info.Type != CourseType.MyCourse || info.IsEmptySlot || IsFinished(info) ? "" : TextTable.GetText("TEXT_ID_UI_COURSE_DRAFT");

    private static bool IsFinished(CourseInfo info) => !info.IsEmptySlot && MenuEditCourseManager.IsCompletedCourse(info.Course);

    /// <summary>Free places can only be edited, drafts also deleted, finished courses also used.</summary>
    private void SetupMyCourse(CoursePlate plate, CourseInfo info)
    {
        bool is_free = info.IsEmptySlot,
            is_finished = IsFinished(info);
        if (is_free)
            plate.ChengeGradientColorToNewCourseDataColor();
        else if (!is_finished)
            plate.ChengeGradientColorToTemporarilySaveColor();
        plate.SetupMyCourseButton(
            () => OnClickedButtonEdit(plate),
            is_finished ? () => onClickedButtonTestCourse(Place()) : null,
            is_free ? null : () => onClickedButtonDelete(Place(), CourseType.MyCourse),
            is_finished ? () => onClickedButtonShareCourse(Place()) : null,
            is_free
        );

        // Read at the click and not kept from the making of the plate, so it is right even if the
        // plate has moved.
        int Place() => plate.Transform.SiblingIndex;
    }

    private static void Rewrite(CoursePlate plate, CourseRecord course, Sprite? picture) =>
        plate.ChangeCourse(
            NameOf(course),
            comment: "",
            MenuUtility.GetCourseAttribute(course),
            course.effect,
            picture,
            on_selected: null,
            on_preview: null
        );

    // Pictures

    private void startCreateThumbnails()
    {
        // The old routine must end first, or two of them would draw with the same model at once.
        m_corutine_thumbnail?.Stop();
        m_corutine_thumbnail = StartRoutine(waitCousePlateThumbnail());
    }

    /// <summary>Plates that have theirs are passed over.</summary>
    private void CreateCourseThumbnail(CourseInfo? course_info, CoursePlate plate, Action<Sprite?> on_finished)
    {
        // Reports null at once instead of drawing, so that whoever waits for on_finished goes on.
        if (course_info is null || !m_model_course.IsAlive() || m_is_course_thumbnails.Contains(plate))
        {
            on_finished(null);
            return;
        }
        m_model_course.CreateThumbnail(
            course_info.Course,
            SCENE_ID,
            PICTURE,
            PICTURE,
            sprite =>
            {
                // The plate may be destroyed while its picture is drawn; then nobody keeps the
                // sprite and it is released here. on_finished still gets it, so a caller must look
                // at the plate before using it, as RenewPlate does.
                if (plate.IsDestroyed)
                    sprite.Dispose();
                else
                {
                    plate.SetupSprite(sprite);
                    m_is_course_thumbnails.Add(plate);
                }
                on_finished(sprite);
            },
            m_course_image_creator
        );
    }

    private IEnumerator? Picture(CourseInfo? info, CoursePlate? plate) =>
        plate.IsAlive() && info is not null ? MenuUtility.Until(done => CreateCourseThumbnail(info, plate, _ => done())) : null;

    /// <summary>
    /// Null when the holder is empty or its last child has no CoursePlate.
    /// </summary>
    private static CoursePlate? LastPlate(RectTransform holder) =>
        holder.ChildCount > 0 ? holder.GetChild(holder.ChildCount - 1).GameObject.GetComponent<CoursePlate>() : null;

    private IEnumerator waitCousePlateThumbnail()
    {
        yield return Picture(Manager.GetTestCourseInfo(), LastPlate(m_test_course_parent_obj_));
        yield return Picture(Manager.GetShareCourseInfo(false), LastPlate(m_share_course_parent_obj_));
        List<CourseInfo> own = Manager.GetMyCourseInfoList(false);
        // The index of the last place the screen waits for: 10 places give 3, 2 places give 1 and
        // none gives -1. In that last case the loop below never runs, so the flag is set before
        // it.
        int open = Math.Min(own.Count, SCENE_OPEN_COURSE_THUMBNAIL_NUM) - 1;
        if (open < 0)
            m_has_first_pictures = true;
        for (int i = 0; i < own.Count; i++)
        {
            // A free place has nothing to show.
            if (!own[i].IsEmptySlot && i < m_parent_obj.ChildCount)
                yield return Picture(own[i], m_parent_obj.GetChild(i).GameObject.GetComponent<CoursePlate>());
            // Stands outside the check above, so a free place at this index lets the screen open
            // too.
            if (i == open)
                m_has_first_pictures = true;
        }
        m_corutine_thumbnail = null;
    }
}
