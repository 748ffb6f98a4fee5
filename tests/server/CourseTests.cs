/*
 * Checks what the server makes of the courses that a player builds: when one is kept as finished
 * or as a draft, which version test runs use, what ready courses may contain, where pillars go and
 * which names are allowed. Each test has its own server and player, and changes a Course object on
 * the client's side, sends it with SaveAsync and reads back with ListAsync what was really kept.
 * Refusals are read from player.Code, which speaks of the latest call, so it must be checked
 * before the next one.
 */
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;
using ErrorCode = Tavrin.Protocol.Definitions.ErrorCode;

namespace Tavrin.Tests.Server;

public class CourseTests
{
    [Fact]
    public async Task Course_is_kept_when_its_pieces_are_there_and_finished_when_it_closes()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Course course = await player.BuildCourseAsync(3);

        // A second copy, read from the server. The piece is taken out of this one, while course
        // stays whole for the saves further down.
        Course open = (await ListAsync(player)).Single(own => own.courseId == 3);
        Assert.Equal(1, open.status);
        open.sectionList.RemoveAt(open.sectionList.Count - 1);
        // Without its last piece the track doesn't close. It can then be kept only as a draft, and
        // a draft can't become the test course: both attempts end with the same code.
        await SaveAsync(player, open, temporary: false);
        Assert.Equal(ErrorCode.GAME_COURSE_TEMPORARY_COURSE_CAN_NOT_BE_ALLOWED, player.Code);
        await SaveAsync(player, open, temporary: true);
        await player.CallAsync<ApiTavrinResponseMyCourseSetTestCourse>(
            "myCourse/setTestCourse",
            new ApiTavrinRequestMyCourseSetTestCourse { courseId = 3 }
        );
        Assert.Equal(ErrorCode.GAME_COURSE_TEMPORARY_COURSE_CAN_NOT_BE_ALLOWED, player.Code);

        // A finished course needs all its pieces; a draft is kept with what the player has yet to buy.
        course.sectionList.Find(section => section.itemId == 30110100)!.itemId = 30110300;
        // The swapped piece is one that the player doesn't own.
        await SaveAsync(player, course, temporary: false);
        Assert.Equal(ErrorCode.GAME_COURSE_ITEM_SHORTAGE, player.Code);
        // The refused save has changed nothing: the place still holds the draft with one piece
        // less than course. This also proves that the draft was kept.
        Assert.Equal(open.sectionList.Count, (await ListAsync(player)).Single(own => own.courseId == 3).sectionList.Count);
        ApiTavrinResponseMyCourseSave saved = await SaveAsync(player, course, temporary: true);
        Assert.True(saved.isItemShortage);
        // The draft is kept all the same, and the answer names just what is missing: one piece of
        // 30110300.
        Assert.Equal((30110300, 1), (saved.shortageSectionItemList.Single().itemId, saved.shortageSectionItemList.Single().quantity));
        Assert.Equal(course.sectionList.Count, (await ListAsync(player)).Single(own => own.courseId == 3).sectionList.Count);

        // Another device still takes the place for free.
        await player.CallAsync<ApiTavrinResponseMyCourseCreate>(
            "myCourse/create",
            new ApiTavrinRequestMyCourseCreate { courseId = 3, presetId = 0 }
        );
        Assert.Equal(ErrorCode.GAME_COURSE_DOES_NOT_EXIST, player.Code);

        // Deleted on another device while it was edited on this one.
        await player.DoAsync<ApiTavrinResponseMyCourseDelete>("myCourse/delete", new ApiTavrinRequestMyCourseDelete { courseId = 3 });
        // Saving to a place that is empty by now puts the course there again, so the work on this
        // device isn't lost.
        await SaveAsync(player, course, temporary: true);
        Assert.Equal(course.sectionList.Count, (await ListAsync(player)).Single(own => own.courseId == 3).sectionList.Count);
    }

    [Fact]
    public async Task Test_runs_use_a_course_as_it_was_last_finished()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Course course = await player.BuildCourseAsync(3);
        await player.DoAsync<ApiTavrinResponseMyCourseSetTestCourse>(
            "myCourse/setTestCourse",
            new ApiTavrinRequestMyCourseSetTestCourse { courseId = 3, startLane = 2 }
        );

        // The finished save reaches the test course, the draft after it doesn't.
        await SaveAsAsync("Changed", temporary: false);
        await SaveAsAsync("Draft", temporary: true);
        Assert.Equal("Changed", await TestCourseAsync());

        // Another course in the place of a deleted one.
        await player.DoAsync<ApiTavrinResponseMyCourseDelete>("myCourse/delete", new ApiTavrinRequestMyCourseDelete { courseId = 3 });
        // The test course came from place 3, but its course there is deleted. What is finished in
        // that place now is another course and must leave the test course alone.
        await SaveAsAsync("Another", temporary: false);
        Assert.Equal("Changed", await TestCourseAsync());

        async Task SaveAsAsync(string name, bool temporary)
        {
            course.name = name;
            await SaveAsync(player, course, temporary);
            // SaveAsync lets refusals pass, and a refused save would make the checks of the name
            // meaningless.
            Assert.Equal(0, player.Code);
        }

        // Single also demands that there is exactly one test course, even after the course it came
        // from is deleted.
        async Task<string> TestCourseAsync() => (await ListAsync(player)).Single(own => own.isTestCourse).name;
    }

    [Fact]
    public async Task Ready_courses_need_only_what_the_editor_sells()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        List<Course> ready = (await player.DoAsync<ApiTavrinResponseCourseEditPresetList>("courseEdit/presetList")).courseList;
        // Of each offer only the first item counts as sold. A piece that came merely as a further
        // item of an offer would fail the test.
        HashSet<int> sold =
        [
            ready[0].sectionList[0].itemId, // the start is everybody's
            .. (await player.DoAsync<ApiTavrinResponseCourseShopLineup>("courseShop/lineup"))
                .categoryList.SelectMany(category => category.courseShopContentsList)
                .Select(offer => offer.itemList[0].itemId),
        ];
        // Assert.All passes on an empty list, so the number of courses is checked first.
        Assert.InRange(ready.Count, 8, 100);
        // Subset takes the larger set first. The pieces go into a set because a course can use the
        // same one many times.
        Assert.All(ready, course => Assert.Subset(sold, course.sectionList.Select(section => section.itemId).ToHashSet()));
    }

    /// <summary>A player can neither place pillars nor buy any.</summary>
    [Fact]
    public async Task Raised_track_gets_pillars_that_nobody_has_to_own()
    {
        const int steps = 1008;
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        Course course = (
            await player.DoAsync<ApiTavrinResponseMyCourseCreate>(
                "myCourse/create",
                new ApiTavrinRequestMyCourseCreate { courseId = 2, presetId = steps }
            )
        ).course!;
        Assert.Equal([2, 3, 4], course.accessoryList.Select(pillar => pillar.index));

        // The course that is sent still lists its three pillars from the creation, yet two are
        // kept. So the server places them anew from the sections when it saves, and reports none
        // as missing.
        course.sectionList.RemoveAt(2);
        Assert.Empty((await SaveAsync(player, course, temporary: true)).shortageAccessoryItemList);
        Assert.Equal([2, 3], (await ListAsync(player)).Single(own => own.courseId == 2).accessoryList.Select(pillar => pillar.index));

        // A course that goes down first stands on pillars where it begins.
        const int up = 30130100,
            down = 30130200;
        // Turns each slope round and leaves all other pieces: 30130100 + 30130200 - 30130100 =
        // 30130200, and the same the other way.
        foreach (CourseSection slope in course.sectionList.Where(section => section.itemId is up or down))
            slope.itemId = up + down - slope.itemId;
        await SaveAsync(player, course, temporary: true);
        List<int> stand = [.. (await ListAsync(player)).Single(own => own.courseId == 2).accessoryList.Select(pillar => pillar.index)];
        // The start is the high end now. Pillars stand from the first piece on, and none at 3,
        // where one stood before.
        Assert.Equal([0, 1], stand.Take(2));
        Assert.DoesNotContain(3, stand);
    }

    [Fact]
    public async Task A_course_can_be_called_whatever_others_may_read()
    {
        await using TestServer server = await TestServer.StartAsync();
        using TestClient player = await server.NewPlayerAsync();
        // Allowed are names that merely contain such letters within a harmless word, or single
        // letters with spaces. Refused are also words disguised by digits, dots or repeated
        // letters, words with something attached, and markup.
        foreach (
            (string name, bool allowed) in new[]
            {
                ("Scunthorpe 500", true),
                ("Shittake Cockpit", true),
                ("A b c d e", true),
                ("RabbitChaser", true),
                ("Fucking fast", false),
                ("Oh shit!", false),
                ("b1tch loop", false),
                ("S.h.i.t", false),
                ("Fuuuuck", false),
                ("Shithead99", false),
                ("<b>Loop", false),
            }
        )
        {
            await player.CallAsync<ApiTavrinResponseCourseEditIsNgWord>(
                "courseEdit/isNgWord",
                new ApiTavrinRequestCourseEditIsNgWord { text = name }
            );
            // The name is on both sides of the comparison, so that a failure tells which one it
            // was.
            Assert.Equal((name, allowed ? ErrorCode.SUCCESS_RESULT : ErrorCode.GAME_COURSE_NAME_CONTAINS_NGWORD), (name, player.Code));
        }
    }

    /// <summary>
    /// Uses CallAsync, as several tests expect a refusal. Whoever needs the save to succeed has to
    /// check player.Code.
    /// </summary>
    private static Task<ApiTavrinResponseMyCourseSave> SaveAsync(TestClient player, Course course, bool temporary) =>
        player.CallAsync<ApiTavrinResponseMyCourseSave>(
            "myCourse/save",
            new ApiTavrinRequestMyCourseSave { course = course, isTemporary = temporary }
        );

    /// <summary>
    /// Each call gives new objects from the server's answer. Changing them has no effect there
    /// until they are saved.
    /// </summary>
    private static async Task<List<Course>> ListAsync(TestClient player) =>
        (await player.DoAsync<ApiTavrinResponseMyCourseList>("myCourse/list")).courseList;
}
