/*
 * Keeps a player's courses in numbered slots: the own ones from 1 to OwnSlots, one for test runs
 * and one for the team. What the editor sends goes through Own, which rebuilds it from permitted
 * fields, then through CourseCheck, and is stored by Keep. A finished save also renews the test
 * course if it was taken from the same slot. The test and team courses are copies of finished own
 * courses. Start must have run before the editor's lists and presets are asked for, as it fills
 * the tables they are built from.
 */
using Tavrin.Protocol.Master;
using Tavrin.Server.Races;
using Tavrin.Server.Shops;

namespace Tavrin.Server.CourseEditing;

/// <summary>The player's own courses and the editor.</summary>
public sealed class CourseCommands : CommandGroup
{
    private const int DefaultScenery = Definitions.Item.DEFAULT_COURSE_SCENERY_ITEM_ID;
    /// <summary>
    /// Names the counter that lets the gift be given once per player.
    /// </summary>
    private const string LessonGift = "courseLessonGift";

    /// <summary>
    /// Filled by Start and shared by the requests after it. Edit therefore makes new entries for a
    /// player's quantities instead of writing into these.
    /// </summary>
    private List<CourseItem> m_kinds = [];
    private HashSet<int> m_sections = [];

    public override void Start()
    {
        // Each row stands for its first item only, so a row outside the sets needs at least one
        // item, or Start fails.
        ILookup<int, int> items = Server
            .Economy.Rows("courseShop.contents")
            .Where(row => row.Int("category") != CourseShopCommands.Sets)
            .ToLookup(row => row.Int("category"), row => row.Items("itemList")[0].itemId);
        // The items of all categories together, from which the ready courses may be built.
        m_sections = [.. items.SelectMany(kind => kind)];
        // A category without contents is left out; the others keep the order of their table.
        m_kinds =
        [
            .. Server
                .Economy.Rows("courseShop.categories")
                .Where(row => items.Contains(row.Int("category")))
                .Select(row => new CourseItem
                {
                    category = row.Int("category"),
                    categoryName = row.Text("categoryName"),
                    itemList = [.. items[row.Int("category")].Select(item => new SimpleItem { itemId = item, rarity = 1 })],
                }),
        ];
    }

    [Command("myCourse/list", Reads = true)]
    public ApiTavrinResponseMyCourseList List(Request request)
    {
        // Relies on one document per slot: a second one with the same id would make ToDictionary
        // throw.
        var courses = request.Store.All<CourseDocument>(request.UserId).ToDictionary(course => course.Id);
        // The length is fixed at OwnSlots + 2, since an empty place gets a course with nothing but
        // its number. The test course needs no such filler, because TestCourse falls back to the
        // usual practice course.
        return new ApiTavrinResponseMyCourseList
        {
            courseList =
            [
                .. Enumerable
                    .Range(1, CourseDocument.OwnSlots)
                    .Select(slot => courses.GetValueOrDefault(slot)?.Course ?? new Course { courseId = slot }),
                TestCourse(request),
                courses.GetValueOrDefault(CourseDocument.TeamSlot)?.Course ?? new Course { courseId = CourseDocument.TeamSlot },
            ],
        };
    }

    [Command("myCourse/create")]
    public ApiTavrinResponseMyCourseCreate Create(Request request, ApiTavrinRequestMyCourseCreate body)
    {
        request.Require(body.courseId is >= 1 and <= CourseDocument.OwnSlots, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        if (request.Service<Courses>().Find(body.courseId) is not null) // made on another device
            throw new Refusal(ErrorCode.GAME_COURSE_DOES_NOT_EXIST, "This place isn't free any more. ");
        Course course;
        // Preset 0 is an empty start: one start piece at the origin. Other numbers are looked up
        // with the lesson's loop included, so the lesson can begin here too.
        if (body.presetId == 0)
            course = new Course { sectionList = [new CourseSection { itemId = CoursePresets.StartSection }], xyz = [0, 0, 0] };
        else
            course = ReadyCourses(isLesson: true).Find(ready => ready.courseId == body.presetId)
                ?? throw new Refusal(ErrorCode.GAME_COURSE_PRESET_COURSE_DOES_NOT_EXIST);
        // Until here courseId was the number of the preset; now it becomes the slot under which
        // Keep stores the course.
        course.courseId = body.courseId;
        (course.name, course.comment) = ("New course", ""); // a ready course's would be untrue after the first change
        course.scenery = DefaultScenery;
        course.accessoryList = []; // the things beside a course fit only where they were made for
        // Even a ready course begins as a draft, so making one neither touches the test course nor
        // raises courseSaved.
        Keep(request, course, finished: false);
        ClearLesson(request, Definitions.Tutorial.COURSE_EDIT_GOTO_COURSE_EDIT);
        return new ApiTavrinResponseMyCourseCreate { course = course };
    }

    /// <summary>A draft may use what the player doesn't have yet; the answer names it.</summary>
    [Command("myCourse/save", AgainBecause = "writes the whole course as it is sent")]
    public ApiTavrinResponseMyCourseSave Save(Request request, ApiTavrinRequestMyCourseSave body)
    {
        // From here on only the rebuilt course is used, so the checks see exactly what will be
        // stored.
        Course course = Own(request, body.course);
        CourseCheck check = new(request, course);
        check.CheckForm();
        // A draft may still be open or impossible to drive.
        if (!body.isTemporary)
            check.CheckTrack();
        // Missing counts how often an item is laid and takes off what the player holds: five laid
        // and three held leave a shortage of 2. Empty places and the start piece aren't counted.
        ApiTavrinResponseMyCourseSave answer = new()
        {
            shortageSectionItemList = check.Missing(course.sectionList.Select(section => section.itemId)),
            shortageAccessoryItemList = check.Missing(course.accessoryList.Select(accessory => accessory.itemId)),
            shortageSceneryItemList = check.Missing([course.scenery]),
        };
        answer.isItemShortage =
            answer.shortageSectionItemList.Count + answer.shortageAccessoryItemList.Count + answer.shortageSceneryItemList.Count > 0;
        // Refuses a finished course before Keep, so what was stored in the slot stays. A draft
        // passes and reports its shortage in the answer.
        request.Require(body.isTemporary || !answer.isItemShortage, ErrorCode.GAME_COURSE_ITEM_SHORTAGE);
        Keep(request, course, finished: !body.isTemporary);
        // Once this lesson is gone, Edit no longer hands out the lesson's gift.
        ClearLesson(request, Definitions.Tutorial.COURSE_EDIT_FINISH_COURSE_EDIT);
        return answer;
    }

    [Command("courseEdit/upload", AgainBecause = "writes the whole course as it is sent")]
    public ApiTavrinResponseCourseEditUpload Upload(Request request, ApiTavrinRequestCourseEditUpload body)
    {
        // Goes through Save with its checks and effects and drops only its answer, so a refusal
        // there refuses the upload too.
        Save(request, new ApiTavrinRequestMyCourseSave { course = body.course });
        return new ApiTavrinResponseCourseEditUpload();
    }

    [Command("myCourse/delete")]
    public ApiTavrinResponseMyCourseDelete Delete(Request request, ApiTavrinRequestMyCourseDelete body)
    {
        request.Require(body.courseId is >= 1 and <= CourseDocument.OwnSlots, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        // Does nothing when the slot is already empty, so deleting twice is no error.
        Drop(request, body.courseId);
        // The test course is a copy and outlives its source. Slots begin at 1, so with TestOf at 0
        // no later save matches it in RenewTestCourse.
        if (request.Service<Courses>().Find(CourseDocument.TestSlot) is { } test && test.TestOf == body.courseId)
        {
            test.TestOf = 0; // the next course in this place is another one
            request.Store.Save(test);
        }
        return new ApiTavrinResponseMyCourseDelete();
    }

    [Command("myCourse/setTestCourse")]
    public ApiTavrinResponseMyCourseSetTestCourse SetTest(Request request, ApiTavrinRequestMyCourseSetTestCourse body)
    {
        Course course = Copy(request, body.courseId, CourseDocument.TestSlot);
        // Both ends are allowed: on a track with three lanes, 0 to 3 pass and 4 is refused.
        request.Require(body.startLane >= 0 && body.startLane <= LanesOf(course), ErrorCode.GAME_COURSE_START_LANE_INVALID);
        // Comes after the checks, so a refused choice leaves the old test course and its best time
        // as they were.
        ForgetTestTime(request);
        KeepForTests(request, course, body.courseId, body.startLane);
        return new ApiTavrinResponseMyCourseSetTestCourse();
    }

    [Command("myCourse/getTestCourse", Reads = true)]
    public ApiTavrinResponseMyCourseGetTestCourse GetTest(Request request) => new() { course = TestCourse(request) };

    [Command("myCourse/deleteTestCourse")]
    public ApiTavrinResponseMyCourseDeleteTestCourse DeleteTest(Request request)
    {
        // The time goes with the course. Afterwards TestCourse answers with the usual practice
        // course again.
        ForgetTestTime(request);
        Drop(request, CourseDocument.TestSlot);
        return new ApiTavrinResponseMyCourseDeleteTestCourse();
    }

    [Command("myCourse/setTeamCourse")]
    public ApiTavrinResponseMyCourseSetTeamCourse SetTeam(Request request, ApiTavrinRequestMyCourseSetTeamCourse body)
    {
        request.Require(request.Service<Teams.Teams>().Own is not null, ErrorCode.GAME_TEAM_DOES_NOT_USER_HAS_JOINING_TEAM);
        // A copy as the course is now. Keep renews only the test course, so later changes reach
        // the team's course when it is set again.
        request.Store.Save(
            new CourseDocument
            {
                Owner = request.UserId,
                Id = CourseDocument.TeamSlot,
                Course = Copy(request, body.courseId, CourseDocument.TeamSlot),
            }
        );
        return new ApiTavrinResponseMyCourseSetTeamCourse();
    }

    [Command("myCourse/deleteTeamCourse")]
    public ApiTavrinResponseMyCourseDeleteTeamCourse DeleteTeam(Request request)
    {
        // Asks for no team, so the course can also be removed after leaving one.
        Drop(request, CourseDocument.TeamSlot);
        return new ApiTavrinResponseMyCourseDeleteTeamCourse();
    }

    [Command("myCourse/getCourseForTutorial", Reads = true)]
    public ApiTavrinResponseMyCourseGetCourseForTutorial ForLesson(Request request)
    {
        Course course = CoursePresets.MakeStarterLoop();
        course.status = CourseDocument.StatusOf(finished: true);
        return new ApiTavrinResponseMyCourseGetCourseForTutorial { tutorialCourse = course };
    }

    [Command("courseEdit/isNgWord", Reads = true)]
    public ApiTavrinResponseCourseEditIsNgWord CheckName(Request request, ApiTavrinRequestCourseEditIsNgWord body)
    {
        // A forbidden text comes back as a refusal, so an answer that arrives holds true.
        request.Require(Texts.IsAllowed(body.text), ErrorCode.GAME_COURSE_NAME_CONTAINS_NGWORD);
        return new ApiTavrinResponseCourseEditIsNgWord { result = true };
    }

    [Command("courseEdit/presetList", Reads = true)]
    public ApiTavrinResponseCourseEditPresetList Presets(Request request, ApiTavrinRequestCourseEditPresetList body) =>
        new() { courseList = ReadyCourses(body.isTutorial) };

    /// <summary>The lesson starts from a loop whose last pieces the player lays.</summary>
    private List<Course> ReadyCourses(bool isLesson) =>
        isLesson ? [CoursePresets.MakeLessonLoop(), .. CoursePresets.BuiltOf(m_sections)] : [.. CoursePresets.BuiltOf(m_sections)];

    [Command("courseEdit/start", Reads = true)]
    public ApiTavrinResponseCourseEditStart Edit(Request request, ApiTavrinRequestCourseEditStart body)
    {
        // A draft is enough here; the course need not be finished.
        request.Require(request.Service<Courses>().Find(body.courseId) is not null, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        // The lesson stays open until a course is saved, and the editor may be started many times
        // before that. The counter keeps the gift from being given again.
        if (
            request.Player.Lessons.Contains(Definitions.Tutorial.COURSE_EDIT_FINISH_COURSE_EDIT)
            && request.Counters.Used(LessonGift, Counters.Ever) == 0
        )
        {
            request.Counters.Use(LessonGift, Counters.Ever);
            request.Ledger.Give(request.Server.Economy.Items("courseShop.tutorialGift"));
        }
        // Read after the gift, so that the stock can include it.
        List<StackDocument> items = request.Store.All<StackDocument>(request.UserId);
        // Sections are listed for all kinds, also with quantity 0; accessories and backgrounds
        // appear only when the player has a stack of them.
        return new ApiTavrinResponseCourseEditStart
        {
            stockSectionItemList =
            [
                .. m_kinds.Select(kind => new CourseItem
                {
                    category = kind.category,
                    categoryName = kind.categoryName,
                    itemList =
                    [
                        .. kind.itemList.Select(item => new SimpleItem
                        {
                            itemId = item.itemId,
                            rarity = 1,
                            quantity = (int)request.Ledger.Held(item.itemId),
                        }),
                    ],
                }),
            ],
            stockAccessoryItemList = Stock(
                Definitions.Item.SUB_CATEGORY_COURSE_SECTION_OBJECT,
                Definitions.Item.SUB_CATEGORY_COURSE_SECTION_ACTIVE_PROP_3_LANE,
                Definitions.Item.SUB_CATEGORY_COURSE_SECTION_ACTIVE_PROP_5_LANE,
                Definitions.Item.SUB_CATEGORY_COURSE_SECTION_PROP_GROUP
            ),
            stockBackgroundItemList = Stock(
                Definitions.Item.SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_3_LANE,
                Definitions.Item.SUB_CATEGORY_COURSE_SECTION_BACK_GROUND_5_LANE
            ),
        };

        // Chooses by the sub-category that is read from the item's id, and takes the rarity from
        // the player's stack.
        List<SimpleItem> Stock(params int[] subCategories) =>
            [
                .. items
                    .Where(item => subCategories.Contains(ItemID.GetSubCategory(item.ItemId)))
                    .Select(item => new SimpleItem
                    {
                        itemId = item.ItemId,
                        rarity = item.Rarity,
                        quantity = (int)item.Quantity,
                    }),
            ];
    }

    private static Course TestCourse(Request request)
    {
        if (request.Service<Courses>().Find(CourseDocument.TestSlot) is { } chosen)
            return chosen.Course;
        // Copied because the lines below change it, and the practice course must stay as it is.
        // The result isn't stored, so the test slot remains empty.
        Course course = Courses.Copy(PracticeCommands.Usual(request).course!);
        course.courseId = CourseDocument.TestSlot;
        course.editedAt = 0;
        course.isTestCourse = true;
        course.status = CourseDocument.StatusOf(finished: true);
        return course;
    }

    /// <summary>The next test course is another one, and so is its best time.</summary>
    private static void ForgetTestTime(Request request)
    {
        if (request.Service<RaceMachines>().Best(CourseDocument.TestSlot) is { } best)
            request.Store.Delete(best);
    }

    /// <summary>The course of a save, with nothing in it that only the server decides.</summary>
    private static Course Own(Request request, Course? sent)
    {
        // Its place may be empty: who edits a course while another device deletes it doesn't lose his work.
        request.Require(sent is { courseId: >= 1 and <= CourseDocument.OwnSlots }, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        // 0 passes without a lookup. A number that isn't in the table gives no flag and is refused
        // like a tune meant for something else.
        request.Require(
            sent.bgmId == 0 || request.Server.Masters.Find<BgmMaster>(sent.bgmId)?.flag == Definitions.Bgm.FLAG_MY_COURSE_RACE,
            ErrorCode.GAME_COURSE_INVALID_BGM
        );
        // Only the fields named here survive; a new field of Course is lost on saving until it is
        // added. Attributes outside 1 to 5 and repeated ones drop out: [3, 3, 9] becomes [3].
        // Pillars that were sent are dropped, and Keep calls Pillars.Renew before it stores the
        // course.
        return new Course
        {
            courseId = sent.courseId,
            name = sent.name,
            comment = sent.comment,
            scenery = sent.scenery,
            bgmId = sent.bgmId,
            attributeList = [.. sent.attributeList.Where(attribute => attribute is >= 1 and <= 5).Distinct()],
            sectionList = sent.sectionList,
            accessoryList = [.. sent.accessoryList.Where(accessory => !RaisedTrack.IsPillar(accessory.itemId))],
            cameraList = sent.cameraList,
            xyz = sent.xyz,
        };
    }

    private static void Keep(Request request, Course course, bool finished)
    {
        // Changes the course it was given, so the one Create returns carries this state, time and
        // profile id as well.
        course.status = CourseDocument.StatusOf(finished);
        course.editedAt = (int)request.Now;
        course.profileId = request.Player.ProfileId;
        Pillars.Renew(course);
        request.Store.Save(
            new CourseDocument
            {
                Owner = request.UserId,
                Id = course.courseId,
                Course = course,
            }
        );
        // A draft ends here: the test course stays at the last finished state, and nobody hears of
        // the save.
        if (!finished)
            return;
        // Has to follow the save above, because it reads the course back from its slot.
        RenewTestCourse(request, course.courseId);
        request.Happenings.Raise("courseSaved", detail: course.courseId);
    }

    /// <summary>Test runs go on the course as it was last saved; their best time stays while the track is the same.</summary>
    private static void RenewTestCourse(Request request, int changed)
    {
        // Leaves when there is no test course or when it came from another slot.
        if (request.Service<Courses>().Find(CourseDocument.TestSlot) is not { } test || test.TestOf != changed)
            return;
        Course course = Copy(request, changed, CourseDocument.TestSlot);
        // Only the track is compared: a new name keeps the best time, a moved piece clears it.
        if (Courses.TrackOf(course) != Courses.TrackOf(test.Course))
            ForgetTestTime(request);
        // A lane the new track doesn't have falls back to 0: lane 5 on a track that now has three
        // becomes 0, lane 2 stays.
        KeepForTests(request, course, changed, test.TestLane <= LanesOf(course) ? test.TestLane : 0);
    }

    private static void KeepForTests(Request request, Course course, int from, int lane)
    {
        course.isTestCourse = true;
        // TestOf remembers the slot of the source, by which a later save or delete recognises this
        // course.
        request.Store.Save(
            new CourseDocument
            {
                Owner = request.UserId,
                Id = CourseDocument.TestSlot,
                Course = course,
                TestLane = lane,
                TestOf = from,
            }
        );
    }

    /// <summary>
    /// Expects a course whose track can be laid. Both callers pass one that Copy took from a
    /// finished course.
    /// </summary>
    private static int LanesOf(Course course) => Track.TryLay(RaceCatalogue.Default, course, out _)!.Lanes;

    private static Course Copy(Request request, int from, int to)
    {
        request.Require(from is >= 1 and <= CourseDocument.OwnSlots, ErrorCode.GAME_COURSE_DOES_NOT_EXIST);
        // Copied before the number changes, so the player's own course keeps its slot.
        Course course = Courses.Copy(request.Service<Courses>().Finished(from).Course);
        course.courseId = to;
        return course;
    }

    private static void Drop(Request request, int slot)
    {
        if (request.Service<Courses>().Find(slot) is { } course)
            request.Store.Delete(course);
    }

    private static void ClearLesson(Request request, int lesson)
    {
        // Saves only when the lesson was still open, so later saves of a course don't write the
        // player each time.
        if (request.Player.Lessons.Remove(lesson))
            request.Store.Save(request.Player);
    }
}
