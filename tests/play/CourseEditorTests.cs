/*
 * Plays the course editor in a running game: tests open a board, lay sections, tap keys by their
 * text, and then check the laid sections, the screen or an answer to a request. The constructor
 * logs in and clears the lessons first, so every test begins with an account that isn't led by the
 * hand. OpenEmptyBoard and OpenLongestReadyCourse bring the editor up; Builder, PlateOf and Lay
 * work only while it is loaded. Tap and Lay run frames themselves, so their order in a test is
 * also the order in game time.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using static Tavrin.Protocol.Definitions.Item;
using Lessons = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Play;

/// <summary>From the list of courses to a course of one's own, and a machine on it.</summary>
public sealed class CourseEditorTests : IDisposable
{
    private const int STRAIGHT = 30110100,
        CURVE = 30120300,
        CHANGER = 30140100;
    /// <summary>
    /// A closed loop of twelve sections, laid onto a board that already holds the start. The lane
    /// changer is needed as well as the four curves: without it the course isn't valid.
    /// </summary>
    private static readonly (int section, int count)[] s_ring =
    [
        (STRAIGHT, 2),
        (CURVE, 1),
        (STRAIGHT, 2),
        (CURVE, 1),
        (STRAIGHT, 1),
        (CHANGER, 1),
        (CURVE, 1),
        (STRAIGHT, 2),
        (CURVE, 1),
    ];
    private readonly RunningGame m_game = new();

    /// <summary>
    /// The login has to be over before anything is asked for the account. Each lesson is then
    /// cleared twice, by a request and in the menu's own flags, because guidance would otherwise
    /// take the touches that the tests mean for other keys.
    /// </summary>
    public CourseEditorTests()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        foreach (
            int lesson in (int[])
                [
                    Lessons.COURSE_EDIT_GOTO_COURSE_EDIT,
                    Lessons.COURSE_EDIT_FINISH_COURSE_EDIT,
                    Lessons.COURSE_EDIT_FINISH_TUTORIAL,
                    Lessons.MYCOURSE,
                ]
        )
        {
            m_game.Ask(Api.TutorialClear, new() { tutorialId = lesson });
            MenuTutorialManager.ClearUserInfoFlag(lesson);
        }
    }

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Looked up anew at each use, because tests leave the editor and open it again, and a kept
    /// builder could belong to a scene that is gone. It throws when no loaded scene has a builder.
    /// </summary>
    private CourseSettingBuilder Builder =>
        m_game
            .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
            .Select(static root => root.GetComponentInChildren<CourseSettingBuilder>())
            .First(static found => found is not null)!;
    /// <summary>
    /// The start counts too: an empty board gives one entry, and two straights make it three.
    /// </summary>
    private List<int> Laid => [.. Builder.GetResult()!.sectionList.Select(static section => section.itemId)];

    [Fact]
    public void An_empty_board_becomes_a_course()
    {
        OpenEmptyBoard();
        Assert.Equal([SectionFactory.C_EDIT_SECTION_SP_ID], Laid);
        Lay(STRAIGHT, 2);
        Assert.Equal(3, Laid.Count);
        Tap("Undo");
        Assert.Equal(2, Laid.Count);

        // A loop: its ends meet, and one lane changer lets each machine run on every lane.
        Lay(STRAIGHT, 1);
        Lay(CURVE, 1);
        Lay(STRAIGHT, 2);
        Lay(CURVE, 1);
        Lay(STRAIGHT, 1);
        // At this point the loop has two of its four curves and no lane changer, so both faults
        // are reported together as combined flags. The next four calls remove both.
        Assert.Equal(CheckStatus.NOT_CIRCUIT | CheckStatus.ASYNC_COURSE, Builder.CheckValid(false));
        Lay(CHANGER, 1);
        Lay(CURVE, 1);
        Lay(STRAIGHT, 2);
        Lay(CURVE, 1);
        Assert.Equal(CheckStatus.VALID, Builder.CheckValid(false));

        Tap("Save");
        Tap("OK");
        Leave();

        // Nothing was changed, so nobody asks.
        Tap("Edit");
        WaitForEditor();
        Leave();

        // It can be raced on at once.
        Tap("Edit");
        WaitForEditor();
        bool is_refused = false;
        // The assignment inside the condition yields true, so the first matching request is
        // refused; after that the flag is set and later ones pass.
        m_game.Refuse(path => path == "race/preResult" && !is_refused && (is_refused = true));
        BeginTestRun();
        Tap("OK"); // the race doesn't come, and the course is still on the board
        WaitForEditor();
        Assert.True(is_refused);
        BeginTestRun();
        // Both waits are needed. The race scene isn't there yet at first, so waiting only for its
        // absence would end at once, before the race had begun.
        RaceSceneTests.PlayUntil(m_game, static () => SceneStock.Contains(SceneID.Race));
        RaceSceneTests.PlayUntil(m_game, static () => !SceneStock.Contains(SceneID.Race));
        WaitForEditor();
        Assert.Equal(CheckStatus.VALID, Builder.CheckValid(false));
        Leave();
    }

    [Fact]
    public void An_open_course_is_judged_where_it_lies()
    {
        OpenEmptyBoard();
        Lay(STRAIGHT, 5);
        Tap("Save");
        m_game.See("It isn't closed.");
        // Five straights and the start still fit on the board, so only the open ends may be named.
        Assert.False(ScreenSearch.IsShown(m_game.App, "It reaches over the marked edge"));
        Tap("OK");
        m_game.PressBack(); // as the arrow does: nothing was changed, so nobody asks
        m_game.Come(SceneID.CourseEditTop);
    }

    [Fact]
    public void Going_back_takes_no_place_and_asks_nothing_about_an_untouched_board()
    {
        const string QUESTION = "Begin with a ready course";
        MenuEditCourseTopList.ChangeScene(null);
        Tap("Build");
        m_game.See(QUESTION);
        m_game.Wait(60);
        m_game.PressBack();
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, QUESTION), 300);
        Tap("Build");
        Tap("Empty board");
        WaitForEditor();
        m_game.Wait(60);
        m_game.PressBack();
        m_game.Come(SceneID.CourseEditTop);
        // Backing out of a board with nothing but the start must not leave a draft in the list.
        Assert.False(ScreenSearch.IsShown(m_game.App, "A draft: it can't be raced yet."));
        OpenEmptyBoard();
        Lay(STRAIGHT, 1);
        m_game.PressBack();
        // Leaving a changed board takes two refusals: the first declines the draft, the second
        // confirms that the changes are lost.
        Tap("Don't save");
        m_game.See("Your changes will be lost.");
        Tap("Don't save");
        m_game.Come(SceneID.CourseEditTop);
        Assert.False(ScreenSearch.IsShown(m_game.App, "A draft: it can't be raced yet."));
    }

    [Fact]
    public void Each_answer_may_fail_once_on_the_way_to_a_test_course()
    {
        HashSet<string> failed = [];
        // Add returns true only for a path that isn't in the set yet, so each request under
        // myCourse/ fails the first time and passes the next. The set also records which paths
        // were asked for, and the last check compares it with the expected five.
        m_game.Refuse(path => path.StartsWith("myCourse/", StringComparison.Ordinal) && failed.Add(path));
        MenuEditCourseTopList.ChangeScene(null);
        // The first request for the list has just been refused, and the second visit gets it. The
        // same pattern follows below: a step is tried, its failure is acknowledged with OK, and
        // the step is repeated from where the player was left.
        Tap("OK"); // without courses the list leads home
        m_game.Come(SceneID.Pitbox);
        MenuEditCourseTopList.ChangeScene(null);
        Tap("Build");
        Tap("Empty board");
        // Closes the message about the refused creation; the board opens only at the second try.
        Tap("OK");
        Tap("Build");
        Tap("Empty board");
        WaitForEditor();
        foreach ((int section, int count) in s_ring)
            Lay(section, count);
        SceneStock.GetSceneObject(SceneID.CourseEditMain)!.GetComponentInChildren<MenuEditCourseEdit>()!.OnClickedButtonPurchase();
        m_game.See("Buy what is missing");
        m_game.Wait(60);
        m_game.PressBack();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.CourseItemShop), 300);
        // The first save is refused and the second goes through, so the course can then be left
        // without a question.
        Tap("Save");
        Tap("OK");
        Tap("Save");
        Tap("OK");
        Leave();
        Tap("Test here");
        Tap("Lane 2");
        Tap("OK"); // yes
        Tap("OK"); // it fails, and the lanes are still there
        Tap("Lane 2");
        Tap("OK");
        Tap("OK"); // it is chosen, only the new picture fails
        Tap("OK");
        Tap("In use");
        m_game.See("New course");
        Assert.False(ScreenSearch.IsShown(m_game.App, "Kitchen Floor Loop"));
        Assert.Equal(["myCourse/list", "myCourse/create", "myCourse/save", "myCourse/setTestCourse", "myCourse/getTestCourse"], failed);
    }

    [Fact]
    public void A_course_on_whose_board_the_game_ended_is_there_again()
    {
        OpenEmptyBoard();
        Lay(STRAIGHT, 3);
        // Noted before the game is left, to show that going on neither uses up nor returns any
        // curves.
        int left = PlateOf(CURVE).HasCount;
        PitBoxScene.ChangeScene(); // no way out of the editor leads there
        m_game.Come(SceneID.Pitbox);
        MenuEditCourseTopList.ChangeScene(null);
        m_game.See("Go on where you stopped?");
        m_game.PressBack(); // throws nothing away
        m_game.SayYes("Go on where you stopped?");
        WaitForEditor();
        // The start and three straights make four.
        Assert.Equal((4, left), (Laid.Count, PlateOf(CURVE).HasCount));
        Lay(CURVE, 1);
        Tap("Save");
        Tap("OK");
        m_game.PressBack();
        m_game.Come(SceneID.CourseEditTop);
        Tap("Edit");
        WaitForEditor();
        // The four sections that were brought back and the curve laid afterwards: the save has to
        // hold both.
        Assert.Equal(5, Laid.Count);
    }

    /// <summary>
    /// Both ways out are tried, going on and then refusing to save, or discarding at once. Neither
    /// may leave a trace in the list.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_new_board_on_which_the_game_ended_takes_no_place_unless_it_is_saved(bool goes_on)
    {
        OpenEmptyBoard();
        Lay(STRAIGHT, 3);
        PitBoxScene.ChangeScene(); // no way out of the editor leads there
        m_game.Come(SceneID.Pitbox);
        MenuEditCourseTopList.ChangeScene(null);
        m_game.See("Go on where you stopped?");
        if (goes_on)
        {
            m_game.SayYes("Go on where you stopped?");
            WaitForEditor();
            m_game.PressBack();
            Tap("Don't save");
            m_game.See("Your changes will be lost.");
            Tap("Don't save");
        }
        else
            Tap("Discard");
        // Gives the work that follows the last tap time to finish before the list is asked for.
        m_game.Wait(120);
        m_game.Come(SceneID.CourseEditTop);
        // A place that was never saved has an edit time of 0; a saved draft has another value, as
        // the next test checks.
        Assert.All(m_game.Ask(Api.MyCourseList, new()).courseList.Take(3), static place => Assert.Equal(0, place.editedAt));
    }

    [Fact]
    public void A_saved_draft_stays_when_a_later_edit_of_it_is_thrown_away()
    {
        OpenEmptyBoard();
        Tap("Save"); // with nothing but the start
        Tap("OK");
        m_game.PressBack();
        m_game.Come(SceneID.CourseEditTop);
        Tap("Edit");
        WaitForEditor();
        Lay(STRAIGHT, 3);
        PitBoxScene.ChangeScene(); // no way out of the editor leads there
        m_game.Come(SceneID.Pitbox);
        MenuEditCourseTopList.ChangeScene(null);
        m_game.See("Go on where you stopped?");
        Tap("Discard");
        m_game.Wait(120);
        m_game.Come(SceneID.CourseEditTop);
        // Discarding drops the three straights laid later, but not the draft that was saved with
        // only the start. The place would read 0 if the whole course had been thrown away.
        Assert.NotEqual(0, m_game.Ask(Api.MyCourseList, new()).courseList[0].editedAt);
    }

    [Fact]
    public void A_set_brings_all_its_sections_and_a_refused_order_leaves_the_player_at_its_tab()
    {
        const string NOTHING_LEFT = "Nothing left to buy here.";
        // Gives the items 30401100, 30401200, 30401300 and 30401400, one of each, so that the tab
        // of sceneries has nothing left to sell. The coins have to last for many sets.
        m_game.Give([(MONEY_COIN, 500000), .. Enumerable.Range(1, 4).Select(static number => (30401000 + 100 * number, 1))]);
        OpenEmptyBoard();
        int curves = PlateOf(CURVE).HasCount,
            changers = PlateOf(CHANGER).HasCount;
        SceneStock.GetSceneObject(SceneID.CourseEditMain)!.GetComponentInChildren<MenuEditCourseEdit>()!.OnClickedButtonPurchase();
        Tap("Sceneries");
        m_game.See(NOTHING_LEFT);
        Tap("Sets");
        Assert.False(ScreenSearch.IsShown(m_game.App, NOTHING_LEFT));
        // The keys are found by their price. The set is bought three times: once singly, once as
        // often as there is room for, and once more to be refused.
        Tap("1,500");
        Tap("OK");
        Tap("OK"); // they are there
        Tap("1,500");
        Tap("Max");
        Tap("OK");
        Tap("OK"); // as many as there is room for
        Tap("1,500");
        m_game.See("You can have 150 of one kind, and this is more.");
        Tap("OK");
        Tap("OK"); // no room
        // The refused order must leave the shop open at the tab of sets, not send the player back
        // to the first one.
        Assert.Equal(
            (int)CourseItemShopTop.TabCategory.Sale,
            SceneStock.GetSceneObject(SceneID.CourseItemShop)!.GetComponentInChildren<SelectCategory>()!.SelectType
        );
        m_game.PressBack();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.CourseItemShop), 600);
        // A set holds one lane changer and four curves, so the growth in changers gives the number
        // of sets: 10 more changers must come with 40 more curves. More than one set proves that
        // "Max" bought something too.
        int sets = PlateOf(CHANGER).HasCount - changers;
        Assert.True(sets > 1);
        Assert.Equal(curves + 4 * sets, PlateOf(CURVE).HasCount);
    }

    [Fact]
    public void What_is_missing_is_only_what_was_not_bought_by_itself()
    {
        m_game.Give((MONEY_COIN, 50000));
        OpenEmptyBoard();
        // Three more than the player owns. The board lets them be laid all the same, and HasCount
        // goes on showing what is owned, not what is left to lay.
        int wanted = PlateOf(CHANGER).HasCount + 3;
        Lay(CHANGER, wanted);
        SceneStock.GetSceneObject(SceneID.CourseEditMain)!.GetComponentInChildren<MenuEditCourseEdit>()!.OnClickedButtonPurchase();
        Tap("Lane changers");
        Tap("800");
        Tap("OK");
        Tap("OK"); // it is there
        // This order comes after changers were bought singly, so it may only fill the rest. If it
        // still counted all three as missing, the player would end up with more than wanted.
        Tap("Buy what is missing");
        Tap("OK");
        Tap("OK");
        Assert.Equal(wanted, PlateOf(CHANGER).HasCount);
    }

    [Fact]
    public void Nobody_pays_the_prices_of_a_new_week_before_he_has_seen_them()
    {
        m_game.Give((MONEY_COIN, 5000));
        long end = m_game.Ask(Api.CourseShopLineup, new()).popList[0].endTime;
        // Moves the clock to one minute before the offers end, which leaves time to open the
        // editor and the shop while the old prices still hold.
        m_game.Time.Skip(DateTimeOffset.FromUnixTimeSeconds(end - 60) - m_game.Time.Now);
        OpenEmptyBoard();
        SceneStock.GetSceneObject(SceneID.CourseEditMain)!.GetComponentInChildren<MenuEditCourseEdit>()!.OnClickedButtonPurchase();
        Tap("Specials");
        m_game.See("105");
        // The shop stays open with the old price on the screen while the clock passes the end. The
        // order made from it must be refused, and only opening the tab again shows the new price.
        m_game.FramesUntil(() => m_game.Time.Now.ToUnixTimeSeconds() > end);
        Tap("105");
        Tap("OK");
        m_game.See("The offers have just changed.");
        Tap("OK");
        Tap("Specials");
        m_game.See("150");
    }

    [Fact]
    public void From_above_no_scenery_stands_in_the_way_also_when_an_undo_brings_it()
    {
        const int STADIUM = 30401100;
        m_game.Give((STADIUM, 1));
        OpenEmptyBoard();
        Tap("Above");
        // The scenery that the course has before the stadium; the undo has to bring back this one.
        int shop = Builder.GetResult()!.scenery;
        Lay(STADIUM, 1);
        Assert.Equal(STADIUM, Builder.GetResult()!.scenery);
        AssertIsFree();
        Tap("Undo");
        Assert.Equal(shop, Builder.GetResult()!.scenery);
        // Undoing puts other scenery on the board while the view is still from above, so its tall
        // parts have to be hidden as well.
        AssertIsFree();

        void AssertIsFree()
        {
            // Hidden parts are inactive, so a search without them would find nothing. The check
            // that the list isn't empty matters too, because a check of all parts passes on an
            // empty list.
            SpecifyCullingTag[] tall = Builder.GetComponentsInChildren<SpecifyCullingTag>(includeInactive: true);
            Assert.NotEmpty(tall);
            Assert.All(tall, static part => Assert.False(part.GameObject.ActiveSelf));
        }
    }

    [Fact]
    public void No_wall_hides_track_that_reaches_over_the_edge()
    {
        OpenEmptyBoard();
        Lay(STRAIGHT, 16);
        m_game.See("The course reaches over the edge.");
        Assert.False(HasWalls());
        // Changing the view switches parts on and off by itself, so going there and back must not
        // bring the walls up again.
        Tap("Above");
        Tap("Around");
        Assert.False(HasWalls());
        // Ten undos leave six of the sixteen straights. The course lies within the edge again, and
        // the walls return.
        for (int i = 0; i < 10; i++)
            Tap("Undo");
        Assert.True(HasWalls());

        bool HasWalls() =>
            Builder
                .GetComponentInChildren<BGObject>()!
                .GetComponentsInChildren<SpecifyCullingTag>(includeInactive: true)
                .Any(static wall => wall.GameObject.ActiveSelf);
    }

    [Fact]
    public void Undo_doesnt_count_a_tap_on_the_scenery_that_the_course_has()
    {
        OpenEmptyBoard();
        Lay(STRAIGHT, 1);
        // Lays the scenery that is already there. If this counted as a step, the undo would take
        // it back and leave the straight on the board.
        Lay(Builder.GetResult()!.scenery, 1);
        Tap("Undo");
        Assert.Equal([SectionFactory.C_EDIT_SECTION_SP_ID], Laid);
    }

    /// <summary>
    /// One window is wider than it is high, the other is narrow and tall. The size is set before
    /// the editor opens, so the first picture has to fit it.
    /// </summary>
    [Theory]
    [InlineData(900, 700)]
    [InlineData(478, 850)]
    public void A_ready_course_opens_with_all_of_it_in_the_picture(int width, int height)
    {
        m_game.App.Window.Resize(width, height);
        OpenLongestReadyCourse();
        m_game.Wait(60);
        SeeAllOfIt();
    }

    [Fact]
    public void A_course_seen_steeply_stays_whole_in_a_narrower_window()
    {
        m_game.App.Window.Resize(900, 700);
        OpenLongestReadyCourse();
        m_game.Wait(60);
        var finger = new Vector2(450, 490);
        m_game.App.Input.Touch(0, finger, TouchPhase.Began);
        // Moves the finger 150 pixels in steps of 10, one frame apart, which tilts the view before
        // the window is made narrower.
        for (int i = 1; i <= 15; i++)
        {
            m_game.Wait(1);
            m_game.App.Input.Touch(0, finger - new Vector2(0, 10 * i), TouchPhase.Moved);
        }
        m_game.App.Input.Touch(0, finger, TouchPhase.Ended);
        m_game.App.Window.Resize(850, 700);
        m_game.Wait(60);
        SeeAllOfIt();
    }

    [Fact]
    public void Whoever_only_turned_a_ready_course_is_asked_before_that_is_lost()
    {
        OpenLongestReadyCourse();
        // Opening a ready course is no change in itself, so leaving asks nothing. After the turn
        // below, the same way out has to ask.
        m_game.PressBack(); // untouched
        m_game.Come(SceneID.CourseEditTop);
        Tap("Edit");
        WaitForEditor();
        Tap("Move");
        Tap("Turn");
        Tap("Done");
        m_game.PressBack();
        m_game.See("Save the course as a draft before you go?");
    }

    [Fact]
    public void A_preview_follows_the_finger_also_where_it_covers_a_key()
    {
        MenuEditCourseTopList.ChangeScene(null);
        Tap("Build");
        Tap("Ready course");
        m_game.Wait(60);
        // The place is noted while the key can be touched. The drag later starts at this very
        // point, where the preview lies over the key.
        Vector2 key = ScreenSearch.FindTouchable(m_game.App, "Take this one")!.Value.point;
        Tap("View");
        Tap("Above");
        m_game.Wait(60);
        Vector3 before = FindCamera().Transform.Position;
        m_game.App.Input.Touch(0, key, TouchPhase.Began);
        for (int i = 1; i <= 10; i++)
        {
            m_game.Wait(1);
            m_game.App.Input.Touch(0, key + new Vector2(10 * i, 0), TouchPhase.Moved);
        }
        m_game.App.Input.Touch(0, key, TouchPhase.Ended);
        // Only that the camera has moved is checked, not how far or which way.
        Assert.NotEqual(before, FindCamera().Transform.Position);
    }

    /// <summary>
    /// Every corner of the box around the course has to lie inside the picture, and then all of the
    /// box does. The viewport runs from 0 to 1 in both directions. Z has to be above 0 as well,
    /// because a point behind the camera can also project to between 0 and 1.
    /// </summary>
    private void SeeAllOfIt()
    {
        Camera camera = FindCamera();
        Assert.All(CameraUtility.CornersOf(Builder.GetComponentInChildren<Tavrin.Client.Race.Course>()!.GetCourseBounds()), corner =>
        {
            Vector3 place = camera.WorldToViewport(corner);
            Assert.True(place is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, place.ToString());
        });
    }

    private Camera FindCamera() =>
        m_game
            .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
            .Select(static root => root.GetComponentInChildren<CourseEditCamera>())
            .First(static found => found is not null)!
            .GetComponent<Camera>()!;

    private void BeginTestRun()
    {
        Tap("Menu");
        Tap("Test run");
        Tap("m_image_main");
    }

    private void Leave()
    {
        Tap("m_front_end_edit_button");
        // The scene alone isn't enough: the list can be loaded before its keys take touches.
        // WaitForEditor waits for a key for the same reason.
        RaceSceneTests.PlayUntil(m_game, () =>
            SceneStock.Contains(SceneID.CourseEditTop) && ScreenSearch.FindTouchable(m_game.App, "Test here") is not null
        );
    }

    private void WaitForEditor() =>
        RaceSceneTests.PlayUntil(m_game, () =>
            SceneStock.Contains(SceneID.CourseEditMain) && ScreenSearch.FindTouchable(m_game.App, "Undo") is not null
        );

    /// <summary>
    /// The course with the most sections is the hardest to fit into a picture. It is created by
    /// request, before the list is opened, so that the list already has a course to edit.
    /// </summary>
    private void OpenLongestReadyCourse()
    {
        int longest = m_game.Ask(Api.CourseEditPresetList, new()).courseList.MaxBy(static ready => ready.sectionList.Count)!.courseId;
        m_game.Ask(Api.MyCourseCreate, new() { courseId = 1, presetId = longest });
        MenuEditCourseTopList.ChangeScene(null);
        Tap("Edit");
        WaitForEditor();
    }

    private void OpenEmptyBoard()
    {
        MenuEditCourseTopList.ChangeScene(null);
        Tap("Build");
        Tap("Empty board");
        WaitForEditor();
    }

    /// <summary>
    /// Includes inactive plates, so a section is found whichever tab is open. It throws when no
    /// plate has this section and direction.
    /// </summary>
    private static MenuEditCourseEditPlateSection PlateOf(int section, int direction = 0) =>
        SceneStock
            .GetSceneObject(SceneID.CourseEditMain)!
            .GetComponentsInChildren<MenuEditCourseEditPlateSection>(true)
            .First(plate => plate.SectionId == section && plate.DirectionId == direction);

    private void Lay(int section, int count, int direction = 0)
    {
        for (int i = 0; i < count; i++)
        {
            // Calls the plate's handler directly, so a section can be laid without opening its
            // tab. The twenty frames after each let the board take it in before the next one.
            PlateOf(section, direction).OnClickButtonExecute();
            for (int frame = 0; frame < 20; frame++)
                m_game.App.RunFrame();
        }
    }

    /// <summary>Once it can be touched, and has come to rest.</summary>
    private void Tap(string what)
    {
        // Waits up to 3000 frames for the key, then 30 more for it to stop moving. It is looked up
        // again afterwards, since it may have moved or gone in the meantime, and a failure prints
        // what the screen shows.
        for (int frame = 0; frame < 3000 && ScreenSearch.FindTouchable(m_game.App, what) is null; frame++)
            m_game.App.RunFrame();
        for (int frame = 0; frame < 30; frame++)
            m_game.App.RunFrame();
        Assert.True(ScreenSearch.FindTouchable(m_game.App, what) is not null, what + "\n" + ScreenSearch.Dump(m_game.App));
        Vector2 point = ScreenSearch.FindTouchable(m_game.App, what)!.Value.point;
        // Press and release need a frame between them, so that the game sees the finger down
        // before it is lifted.
        m_game.App.Input.Touch(0, point, TouchPhase.Began);
        m_game.App.RunFrame();
        m_game.App.Input.Touch(0, point, TouchPhase.Ended);
        for (int frame = 0; frame < 30; frame++)
            m_game.App.RunFrame();
    }
}
