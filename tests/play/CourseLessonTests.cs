/*
 * Plays the guided lessons for a new account, from the first ready course to the choice of a test
 * course. The constructor only logs in and clears no lesson, so the guidance runs. Follow, Answer
 * and Lay touch an empty place to read on until the game is ready for their step, and then touch
 * the key or plate itself. Whether the lesson's arrow is shown tells them which kind of step it
 * is. The steps have to come in the order of the lesson, since other keys don't answer while the
 * arrow points at one.
 */
using System.Numerics;
using Tavrin.Client.Menu;
using Tavrin.Client.Race;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Lessons = Tavrin.Protocol.Definitions.Tutorial;

namespace Tavrin.Tests.Play;

/// <summary>A new player is led to the first course: ready course, three sections, looking round, saving, test course.</summary>
public sealed class CourseLessonTests : IDisposable
{
    private const int STRAIGHT = 30110100,
        CORNER = 30160100,
        CHANGER = 30140100;

    /// <summary>Where no key lies: such a touch only reads on.</summary>
    private Vector2 Aside => m_game.App.Window.Size - new Vector2(m_game.App.Window.Width / 2f, 10);

    private readonly RunningGame m_game = new();

    public CourseLessonTests()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
    }

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_first_course_is_built_under_guidance()
    {
        ItemListCourseSection owned = UserDataHolder.ItemListCourseSection;
        // Brings the count up to date before it is noted; otherwise the later comparison could
        // start from an old number.
        m_game.Refresh(owned);
        int corners = owned.GetItemQuantity(CORNER);
        MenuEditCourseTopList.ChangeScene(null);
        Follow("EditButton");
        Follow("Ready course");
        Follow("Take this one");
        Answer("OK");
        // The second number is the direction of the plate, not a count: each call lays one
        // section.
        Lay(STRAIGHT, 0);
        Assert.InRange(owned.GetItemQuantity(CORNER), corners + 1, corners + 100); // the lesson brings some
        Follow("Curves");
        Lay(CORNER, 1);
        Follow("Lane changers");
        Lay(CHANGER, 0);
        LookRound();
        Follow("Above");
        Follow("Save");
        Answer("OK");
        Follow("m_front_end_edit_button");
        Follow("Test here");
        Follow("OK");
        Answer("OK");
        Follow("In use");
        Follow("Own courses");
        // The last texts are read on with touches until the lesson counts as cleared. The limit
        // keeps a stuck lesson from running for ever.
        for (int i = 0; i < 200 && !MenuTutorialManager.CheckClear(Lessons.MYCOURSE); i++)
            Touch(Aside);
        Assert.True(MenuTutorialManager.CheckClear(Lessons.MYCOURSE));
    }

    [Fact]
    public void A_lesson_keeps_nobody_from_the_rest_when_its_key_is_not_there()
    {
        // Clears the two earlier lessons, so that only the one about the test course remains, and
        // that has to wait for a finished course.
        foreach (int lesson in (int[])[Lessons.COURSE_EDIT_GOTO_COURSE_EDIT, Lessons.COURSE_EDIT_FINISH_COURSE_EDIT])
            m_game.Ask(Api.TutorialClear, new() { tutorialId = lesson });
        UserDataHolder.SetDirtyAll();
        MenuEditCourseTopList.ChangeScene(null);
        m_game.See("Build"); // no course is finished yet: the lesson of the test course waits
        m_game.Wait(200);
        Assert.False(HasArrow);

        GameObject key = m_game.Scene.GameObject.FindFirstChild("EditButton")!;
        // Sets an arrow on a key by hand. While that key is there, nothing else can be touched;
        // once it is switched off, the other keys have to answer again, and when it returns they
        // are blocked once more.
        MenuTeamManager.SetTutorialArrowForceInduction(key, Lessons.ARROW_POSITION_UP);
        m_game.Wait(60);
        Assert.Null(Find("In use"));
        key.SetActive(false);
        m_game.Wait(2);
        Assert.NotNull(Find("In use"));
        key.SetActive(true);
        m_game.Wait(2);
        Assert.Null(Find("In use"));
        Assert.NotNull(Find("Build"));
    }

    private static bool HasArrow => MenuTutorialManager.GetInstance().ArrowObj != null;

    /// <summary>Reads on until the arrow points at this, and touches it.</summary>
    private void Follow(string what) => TouchWhen(what, static () => HasArrow);

    /// <summary>
    /// For questions that the game asks between the guided steps, when no arrow is shown. Waiting
    /// for the arrow to go keeps the touch from landing too early.
    /// </summary>
    private void Answer(string what) => TouchWhen(what, static () => !HasArrow);

    private void TouchWhen(string what, Func<bool> is_time)
    {
        // Both conditions have to hold at the same moment. After at most 400 touches the loop
        // gives up, and the check below reports the key and what the screen shows.
        for (int i = 0; i < 400 && !(is_time() && Find(what) is not null); i++)
            Touch(Aside);
        m_game.Wait(40);
        Assert.True(Find(what) is not null, what + "\n" + ScreenSearch.Dump(m_game.App));
        Touch(Find(what)!.Value);
    }

    /// <summary>Touches the plate of a section once the arrow points at it.</summary>
    private void Lay(int section, int direction)
    {
        int laid = Laid;
        // The touch is repeated until the number of sections changes, because a plate may not
        // answer yet when the arrow appears. The check after the loop allows exactly one more
        // section, so a double touch would fail.
        for (int i = 0; i < 400 && Laid == laid; i++)
        {
            MenuEditCourseEditPlateSection? plate = SceneStock
                .GetSceneObject(SceneID.CourseEditMain)!
                .GetComponentsInChildren<MenuEditCourseEditPlateSection>(true)
                .FirstOrDefault(plate => plate.SectionId == section && plate.DirectionId == direction);
            bool is_shown = plate is not null && HasArrow;
            Touch(is_shown ? m_game.App.Interface.ScreenPlace(plate!.RectTransform!).Center : Aside);
        }
        Assert.Equal(laid + 1, Laid);
    }

    private int Laid =>
        m_game
            .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
            .Select(static root => root.GetComponentInChildren<CourseSettingBuilder>())
            .First(static found => found is not null)!
            .GetSectionCount();

    /// <summary>
    /// Goes through three gestures until the next arrow shows that the lesson is content: one
    /// finger sideways, two fingers side by side in the same direction, and two fingers moving
    /// apart.
    /// </summary>
    private void LookRound()
    {
        Vector2 middle = m_game.App.Window.Size / 2 - new Vector2(0, 270) * m_game.Unit,
            left = middle - new Vector2(190, 0) * m_game.Unit;
        for (int i = 0; i < 60 && !HasArrow; i++)
        {
            Touch(Aside);
            Drag(middle, middle + new Vector2(100, 0));
            Drag(middle, middle + new Vector2(0, 60), left, left + new Vector2(0, 60));
            Drag(middle, middle + new Vector2(80, 0), left, left - new Vector2(80, 0));
        }
    }

    /// <summary>
    /// Takes a start and an end for each finger, so four points move two fingers at once. It lasts
    /// eleven frames: step 0 puts the fingers down, steps 1 to 9 move them, and step 10 lifts them
    /// at the end points.
    /// </summary>
    private void Drag(params Vector2[] ways)
    {
        for (int step = 0; step <= 10; step++)
        {
            for (int finger = 0; finger < ways.Length / 2; finger++)
                m_game.App.Input.Touch(
                    finger,
                    Vector2.Lerp(ways[finger * 2], ways[finger * 2 + 1], step / 10f),
                    step == 0 ? TouchPhase.Began
                        : step == 10 ? TouchPhase.Ended
                        : TouchPhase.Moved
                );
            m_game.App.RunFrame();
        }
    }

    private Vector2? Find(string what) => ScreenSearch.FindTouchable(m_game.App, what)?.point;

    private void Touch(Vector2 point)
    {
        m_game.App.Input.Touch(0, point, TouchPhase.Began);
        m_game.App.RunFrame();
        m_game.App.Input.Touch(0, point, TouchPhase.Ended);
        m_game.Wait(20);
    }
}
