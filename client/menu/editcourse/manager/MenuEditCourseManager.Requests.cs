/*
 * Turns the server's answers into the manager's state: slots, edited course, stock and presets.
 * Requests pass through Ask, which gives SingleRequest one callback for the outcome and one that
 * keeps the data; WhenPlaceHasChanged and RequestGetCourseForTutorial go to the scene directly.
 * The course list, or the tutorial course in the lesson, has to be fetched first, since HasSlot
 * refuses calls for a slot that isn't in the table. m_empty_board ties creating, saving and
 * leaving together: while it names a course, GiveBackEmptyBoard deletes that course.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Menu;

// Calls to the server, one at a time. A call that can't be sent answers at once with false; errors are shown by the queue.
public sealed partial class MenuEditCourseManager
{
    private const int TUTORIAL_TEST_ID = 10001;

    private SingleRequest m_requests = new();
    private AttributeParser? m_attribute_parser;

    /// <summary>The place of a course that was begun with an empty board and never saved.</summary>
    private int m_empty_board;
    private bool CanRequest => SceneObject != null && !m_requests.IsBusy;

    /// <summary>For calls of which only the success counts.</summary>
    private void Ask<TRequest, T>(
        bool can_be_sent,
        Command<TRequest, T> command,
        TRequest request,
        Action<bool>? on_recieved,
        Action<T>? keep = null
    )
        where TRequest : ApiTavrinRequest, new()
        where T : ApiTavrinResponse, new()
    {
        // A refusal calls back before Ask returns, so callers must be ready for their callback to
        // run inside their own call.
        if (!can_be_sent)
            on_recieved?.Invoke(false);
        else
            m_requests.Ask(SceneObject, command, request, on_recieved, keep);
    }

    /// <summary>
    /// Looks in Slots, so during the lesson the made-up courses decide, not the player's own.
    /// </summary>
    private bool HasSlot(int course_id) => CanRequest && GetCourseInfo(course_id) is not null;

    public void RequestCourseList(Action<bool>? on_recieved)
    {
        // Held in a local so that the answer fills the table that was cleared, even if
        // IsTutorialCourse is switched in between. Until the answer comes the table stays empty
        // and HasSlot is false.
        SlotTable slots = Slots;
        slots.Infos.Clear();
        slots.Ids.Clear();
        m_requests = new SingleRequest(); // no call that is still out holds the list back
        Ask(CanRequest, Api.MyCourseList, new(), on_recieved, answer =>
        {
            // Sorted here because SlotTable keeps the order in which numbers are added, and the
            // screen shows that order.
            foreach (CourseRecord course in answer.courseList.OrderBy(static course => course.courseId))
                slots.Add(course.courseId, new CourseInfo(course));
            IsExistResumeData = true;
        });
    }

    public void RequestStartEdit(int course_id, Action<bool>? on_recieved) =>
        Ask(HasSlot(course_id), Api.CourseEditStart, new() { courseId = course_id }, on_recieved, answer =>
            (StockSectionItemList, StockAccessoryItemList, StockBackgroundItemList) = (
                answer.stockSectionItemList.DeepClone()!,
                answer.stockAccessoryItemList.DeepClone()!,
                answer.stockBackgroundItemList.DeepClone()!
            )
        );

    public void RequestSave(int course_id, bool is_temporary, Action<bool>? on_recieved)
    {
        // The attributes are worked out on the edited record before the request takes it, and this
        // happens even if the call is then refused. A temporary save is parsed as a course that
        // isn't closed. The parser is loaded at the first save and used again.
        if (CourseEdit?.Course is { } course)
            (m_attribute_parser ??= AttributeParser.Loaded()).Parse(course, course.attributeList, is_closed_course: !is_temporary);
        Ask(
            HasSlot(course_id) && CourseEdit is not null,
            Api.MyCourseSave,
            new() { course = CourseEdit?.Course, isTemporary = is_temporary },
            on_recieved,
            _ => m_empty_board = 0
        );
    }

    /// <summary>
    /// On success the slot takes a copy of CourseEdit as it stands when the answer arrives.
    /// RequestSave leaves the slot as it was.
    /// </summary>
    public void RequestUpload(int course_id, Action<bool>? on_recieved) =>
        Ask(HasSlot(course_id) && CourseEdit is not null, Api.CourseEditUpload, new() { course = CourseEdit?.Course }, on_recieved, _ =>
            GetCourseInfo(course_id)?.Set(CourseEdit?.Course)
        );

    /// <summary>True: the word may be used.</summary>
    public void RequestIsSuccessNgWord(string word, Action<bool>? on_recieved) =>
        Ask(CanRequest, Api.CourseEditIsNgWord, new() { text = word }, on_recieved);

    /// <summary>
    /// The place stays in the table under its number; Reset only empties it. The callback gets that
    /// same info, or null if nothing was deleted.
    /// </summary>
    public void RequestDelete(int course_id, Action<bool, CourseInfo?>? on_recieved) =>
        Ask(HasSlot(course_id), Api.MyCourseDelete, new() { courseId = course_id }, deleted =>
            on_recieved?.Invoke(deleted, deleted ? GetCourseInfo(course_id)?.Reset(course_id) : null)
        );

    /// <summary>
    /// Changes nothing in the slots. The copy in the test slot is made by SetTestCourseInfo.
    /// </summary>
    public void RequestTestCourse(int course_id, int start_lane_no, Action<bool>? on_recieved) =>
        Ask(CanRequest, Api.MyCourseSetTestCourse, new() { courseId = course_id, startLane = start_lane_no }, on_recieved);

    public void RequestDeleteTestCourse(Action<bool>? on_recieved) => Ask(CanRequest, Api.MyCourseDeleteTestCourse, new(), on_recieved);

    /// <summary>
    /// Set works on the info in the table, so the callback receives the slot itself. Without a test
    /// slot the answer's course is dropped, and the callback gets true with null.
    /// </summary>
    public void RequestGetTestCourse(Action<bool, CourseInfo?>? on_recieved) =>
        Ask(
            CanRequest,
            Api.MyCourseGetTestCourse,
            new(),
            got => on_recieved?.Invoke(got, got ? GetTestCourseInfo() : null),
            answer => GetTestCourseInfo()?.Set(answer.course)
        );

    public void RequestMyCourseSetTeamCourse(int course_id, Action<bool>? on_recieved) =>
        Ask(CanRequest, Api.MyCourseSetTeamCourse, new() { courseId = course_id }, on_recieved);

    public void RequestMyCourseDeleteTeamCourse(Action<bool>? on_recieved) =>
        Ask(CanRequest, Api.MyCourseDeleteTeamCourse, new(), on_recieved, _ =>
        {
            // True also finds a shared place that is already empty. Resetting with its own number
            // keeps it within the share range, so it is still found as ShareCourse.
            if (GetShareCourseInfo(true) is { } shared)
                shared.Reset(shared.CourseId);
        });

    public void RequestPresetCourse(Action<bool>? on_recieved, bool is_tutorial) =>
        Ask(CanRequest, Api.CourseEditPresetList, new() { isTutorial = is_tutorial }, on_recieved, answer =>
            PresetCourseList = answer.courseList.DeepClone()!
        );

    /// <param name="preset_id">0: an empty board.</param>
    public void RequestCreateNewCourse(int course_id, int preset_id, Action<bool>? on_recieved) =>
        Ask(HasSlot(course_id), Api.MyCourseCreate, new() { courseId = course_id, presetId = preset_id }, on_recieved, answer =>
        {
            // Fills the edited course, not the slot. With preset 0 and course 4 the mark becomes
            // 4; with another preset it becomes 0, which stands for no empty board.
            SetupCourseEditInfo(answer.course);
            m_empty_board = preset_id == 0 ? course_id : 0;
        });

    public bool IsEmptyBoard(int course_id) => course_id == m_empty_board;

    /// <summary>Whether the board on which the game has ended was never saved. Then it is given back like any other.</summary>
    public bool FindEmptyBoard(int course_id)
    {
        // The saved flag alone is not enough: the slot must be in use and hold exactly one
        // section. If it now has five sections, the answer is false and the mark is cleared, so
        // leaving will not delete them.
        bool is_empty =
            CacheDataHolder.CourseEditBackup.IsNewBoard && GetCourseInfo(course_id) is { IsEmptySlot: false, Course.sectionList.Count: 1 }; // or another device has saved it
        m_empty_board = is_empty ? course_id : 0;
        return is_empty;
    }

    /// <summary>The server keeps an empty board from its first moment on. Who leaves it without saving leaves a free place.</summary>
    public void GiveBackEmptyBoard(int course_id, Action then)
    {
        if (!IsEmptyBoard(course_id))
        {
            then();
            return;
        }
        // Cleared before the call, so asking again while the delete is still out goes straight on.
        // The next step runs whether or not the delete succeeded, so the player can leave either
        // way.
        m_empty_board = 0;
        RequestDelete(course_id, (_, _) => then());
    }

    /// <summary>After a refusal: another device may have made a course there, or deleted it.</summary>
    public void WhenPlaceHasChanged(int course_id, Action then) =>
        SceneObject
            .OrNull()
            ?.Send(Api.MyCourseList, new(), answer =>
            {
                // Both sides are judged by CourseInfo's rule, under which a record without
                // sections counts as empty whatever its editedAt says. If the slot is unknown
                // here, null differs from either value and the step runs. No answer, or a list
                // without this number, does nothing.
                if (
                    answer?.courseList.Find(course => course.courseId == course_id) is { } now
                    && GetCourseInfo(course_id)?.IsEmptySlot != new CourseInfo(now).IsEmptySlot
                )
                    then();
            });

    public void RequestPresetMachineList(Action<bool>? on_recieved) =>
        Ask(CanRequest, Api.RaceTestRunPresetMachine, new(), on_recieved, answer => PresetMachineList = answer.machineList.DeepClone());

    // The lesson's course

    public static void RequestGetCourseForTutorial(SceneObject? scene_object, Action<CourseRecord?> on_recieved)
    {
        // Needs no manager and no free queue. The callback gets null when the scene is gone or the
        // answer is missing.
        if (!scene_object.IsAlive())
            on_recieved(null);
        else
            scene_object.Send(Api.MyCourseGetCourseForTutorial, new(), answer => on_recieved(answer?.tutorialCourse));
    }

    public void RequestMyCourseGetCourseForTutorial(Action<bool>? on_recieved) =>
        Ask(CanRequest, Api.MyCourseGetCourseForTutorial, new(), on_recieved, answer =>
        {
            // The table is swapped as a whole, and an answer without a course keeps the old one.
            // Slots shows it only while IsTutorialCourse is set.
            if (answer.tutorialCourse is { } course)
                m_tutorial_slots = MakeTutorialSlots(course);
        });

    /// <summary>The same course as an own one, as the test course and as the shared one, and two free places.</summary>
    private static SlotTable MakeTutorialSlots(CourseRecord course)
    {
        var slots = new SlotTable();
        // IsEmptySlot asks for an editedAt below 1, so the present time marks the copies as taken.
        // The two free places start from new records and stay at 0.
        course.editedAt = (int)TimeUtility.GetNowUnixTime();
        Add(1, is_test_course: false);
        foreach (int free in (int[])[2, 3])
            slots.Add(free, new CourseInfo(new CourseRecord { courseId = free }));
        Add(TUTORIAL_TEST_ID, is_test_course: true);
        Add(SHARE_COURSE_ID, is_test_course: false);
        return slots;

        void Add(int id, bool is_test_course)
        {
            // The one record serves three times because CourseInfo copies it, so the flag must be
            // set before the copy is made. It goes back to false for the shared course, which
            // would otherwise count as a second test course.
            course.isTestCourse = is_test_course;
            slots.Add(id, new CourseInfo(course) { CourseId = id });
        }
    }
}
