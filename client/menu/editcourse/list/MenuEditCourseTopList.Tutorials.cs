/*
 * Leads the player through lessons built as chains of steps, where a step shows a talk or an arrow
 * and names what comes after it. ChooseTutorial picks the lesson and startTutorial begins its
 * chain once the screen has opened. Where an arrow forces a button, the chain pauses until that
 * button's own handler takes it up, such as waitCourseEdit, onClickedButtonTestCourse or
 * FollowTutorialTab. These handlers look at m_tutorial_state, so it has to keep its value until
 * EndTutorial.
 */
namespace Tavrin.Client.Menu;

// Lessons of this screen. Which one runs is chosen when it opens; each step leads to the next by a closed talk, a touch or the server's
// answer.
public sealed partial class MenuEditCourseTopList
{
    private enum TutorialState
    {
        None,
        MyCourse,
        CourseEdit,
        AfterEdit,
        MyCourse_New,
    }

    private const int LESSON_FIRST_COURSE = 4006100,
        LESSON_EDITOR = 4006200,
        LESSON_AFTER_EDIT = 4006300,
        LESSON_NEW_TAB = 4007400,
        UP = 1,
        DOWN = 2;
    /// <summary>
    /// A page number is added to the prefix: TALK_FIRST with page 6 gives
    /// TEXT_ID_TUTORIAL_4006100_6. The number in TALK_AFTER differs from LESSON_AFTER_EDIT, so the
    /// one can't be derived from the other.
    /// </summary>
    private const string TALK_FIRST = "TEXT_ID_TUTORIAL_4006100_",
        TALK_AFTER = "TEXT_ID_TUTORIAL_4006400_",
        TALK_NEW = "TEXT_ID_TUTORIAL_4007400_";
    private static readonly System.Numerics.Vector3 s_below_dialog = new(0, 0, 0);

    [SceneData]
    private GameObject m_obj_help_icon = null!;

    [SceneData]
    private RectTransform m_obj_tutorial_talk = null!;
    private TutorialState m_tutorial_state;
    /// <summary>
    /// The first own plate that suits the lesson, picked by CreatePlate; null if there is none.
    /// </summary>
    private CoursePlate? m_tutorial_plate;

    /// <summary>
    /// Takes the first lesson that is not cleared, in a fixed order. With the first two cleared and
    /// the last two open, AfterEdit runs.
    /// </summary>
    private static TutorialState ChooseTutorial() =>
        !MenuTutorialManager.CheckClear(LESSON_FIRST_COURSE) ? TutorialState.MyCourse
        : !MenuTutorialManager.CheckClear(LESSON_EDITOR) ? TutorialState.CourseEdit
        : !MenuTutorialManager.CheckClear(LESSON_AFTER_EDIT) ? TutorialState.AfterEdit
        : !MenuTutorialManager.CheckClear(LESSON_NEW_TAB) ? TutorialState.MyCourse_New
        : TutorialState.None;

    private GameObject TalkLayer => m_obj_tutorial_talk.Parent!.GameObject;

    private void HideTalk()
    {
        TalkLayer.SetActive(false);
        foreach (Transform child in m_obj_tutorial_talk.Children)
            child.GameObject.SetActive(false);
    }

    /// <summary>
    /// Also called when the screen is destroyed, so that no arrow outlives it.
    /// </summary>
    private void EndTutorial()
    {
        MenuTeamManager.DestoryTutorialArrow();
        m_tutorial_state = TutorialState.None;
    }

    private void startTutorial()
    {
        // Without a plate to point at, the lesson is dropped for this visit. It is not cleared, so
        // it can be chosen again next time.
        if (m_tutorial_plate == null)
        {
            EndTutorial();
            return;
        }
        TalkLayer.SetActive(true);
        // CourseEdit has no branch: with courses in the list Setup goes to the editor before this,
        // and with none there is no plate.
        if (m_tutorial_state == TutorialState.MyCourse)
            changeTutorialMyCourse00();
        else if (m_tutorial_state == TutorialState.AfterEdit)
            changeTutorialAfterEdit00();
        else if (m_tutorial_state == TutorialState.MyCourse_New)
            changeTutorialMyCourseNew00();
    }

    /// <summary>
    /// Called after every click on a tab, also with no lesson running. Index 1 is the tab where the
    /// arrow sent the player, and index 0 the way back.
    /// </summary>
    private void FollowTutorialTab(int index)
    {
        if (m_tutorial_state == TutorialState.AfterEdit)
        {
            if (index == 1)
                changeTutorialAfterEdit04_Add02();
            else
                changeTutorialAfterEdit05();
        }
        else if (m_tutorial_state == TutorialState.MyCourse_New)
        {
            if (index == 1)
                changeTutorialMyCourseNew07();
            else
                changeTutorialMyCourseNew09();
        }
    }

    private static void Story(string talk, Action next, params int[] pages) =>
        MenuTeamManager.SetTutorialTalkLarge([.. pages.Select(page => talk + page)], next);

    private void Say(string talk, Action next, params int[] pages) =>
        MenuTeamManager.SetTutorialTalkSmall([.. pages.Select(page => talk + page)], next, m_obj_tutorial_talk);

    private GameObject? TabButton(int index) => m_tab_buttons.Length > index ? m_tab_buttons[index].GameObject : null;

    // The first course

    private void changeTutorialMyCourse00() => Story(TALK_FIRST, changeTutorialMyCourse01, 1, 2, 3, 4);

    private void changeTutorialMyCourse01() => Say(TALK_FIRST, changeTutorialMyCourse02, 5);

    /// <summary>
    /// The forced click runs OnClickedButtonEdit, and changeTutorialMyCourse03 follows when its
    /// dialog has opened.
    /// </summary>
    private void changeTutorialMyCourse02() =>
        MenuTeamManager.SetTutorialArrowForceInduction(m_tutorial_plate.OrNull()?.GameObject.FindFirstChild("EditButton"), UP);

    private static void changeTutorialMyCourse03(SelectDialog dialog) =>
        MenuTeamManager.SetTutorialTalkSmall(
            [TALK_FIRST + 6, TALK_FIRST + 7],
            () => changeTutorialMyCourse04(dialog),
            dialog.RectTransform,
            s_below_dialog
        );

    /// <summary>
    /// The main button leads on to the ready courses and so off this screen; the chain ends here
    /// without a Clear.
    /// </summary>
    private static void changeTutorialMyCourse04(SelectDialog dialog) =>
        MenuTeamManager.SetTutorialArrowForceInduction(dialog.ButtonLayout?.GetMainButtonObject(), UP);

    // Back from the editor

    private void changeTutorialAfterEdit00()
    {
        // With on_next null the arrow just points; the talk carries the chain on.
        MenuTeamManager.SetTutorialArrowActionHint(m_tutorial_plate.OrNull()?.GameObject, UP, on_next: null);
        Say(TALK_AFTER, changeTutorialAfterEdit01, 1, 2);
    }

    private void changeTutorialAfterEdit01()
    {
        MenuTeamManager.SetTutorialArrowActionHint(m_tutorial_plate.OrNull()?.TestCourseButtonObj, UP, on_next: null);
        Say(TALK_AFTER, changeTutorialAfterEdit02, 3);
    }

    /// <summary>
    /// The forced click goes to onClickedButtonTestCourse, which calls changeTutorialAfterEdit03
    /// when the question is open.
    /// </summary>
    private void changeTutorialAfterEdit02() =>
        MenuTeamManager.SetTutorialArrowForceInduction(m_tutorial_plate.OrNull()?.TestCourseButtonObj, UP);

    private static void changeTutorialAfterEdit03(SelectDialog dialog) =>
        MenuTeamManager.SetTutorialArrowForceInduction(dialog.ButtonLayout?.GetMainButtonObject(), DOWN);

    /// <summary>
    /// Called when the message that the test course is set has been closed.
    /// </summary>
    private void changeTutorialAfterEdit04() => Say(TALK_AFTER, changeTutorialAfterEdit04_Add01, 8);

    private void changeTutorialAfterEdit04_Add01() => MenuTeamManager.SetTutorialArrowForceInduction(TabButton(1), DOWN);

    private void changeTutorialAfterEdit04_Add02()
    {
        var cover = PartialTouchCover.Instantiate(new PartialTouchCover.ArgsForFullScreen());
        MenuUtility.WaitCount(1, () =>
        {
            // The cover goes before the check, so that it is removed even if the screen is gone.
            Destroy(cover.OrNull()?.GameObject);
            if (IsDestroyed)
                return;
            MenuTeamManager.SetTutorialArrowActionHint(LastPlate(m_test_course_parent_obj_)?.GameObject, UP, on_next: null);
            Say(TALK_AFTER, changeTutorialAfterEdit04_Add03, 9, 4);
        });
    }

    private void changeTutorialAfterEdit04_Add03() => MenuTeamManager.SetTutorialArrowForceInduction(TabButton(0), DOWN);

    private void changeTutorialAfterEdit05() => Story(TALK_AFTER, changeTutorialAfterEdit06, 5, 6);

    private void changeTutorialAfterEdit06() =>
        MenuTeamManager.SetTutorialArrowActionHint(m_obj_help_icon, DOWN, changeTutorialAfterEdit07);

    private void changeTutorialAfterEdit07()
    {
        MenuTeamManager.DestoryTutorialArrow();
        Story(TALK_AFTER, changeTutorialAfterEdit08, 7);
    }

    /// <summary>
    /// Goes on to changeTutorialMyCourseNew10, which clears LESSON_NEW_TAB too. This lesson has
    /// already been through the second tab, so the separate one is not chosen later.
    /// </summary>
    private void changeTutorialAfterEdit08() => Clear(LESSON_AFTER_EDIT, changeTutorialMyCourseNew10);

    private static void Clear(int lesson, Action next)
    {
        // The id is set before the request, and next runs after a success but not after a refusal.
        MenuTutorialManager.GetInstance().ActiveTutorialId = lesson;
        MenuTutorialManager.RequestClear(
            (is_cleared, _) =>
            {
                if (is_cleared)
                    next();
            }
        );
    }

    // The second tab, for players who know the rest

    private void changeTutorialMyCourseNew00() => Story(TALK_NEW, changeTutorialMyCourseNew01, 1);

    private void changeTutorialMyCourseNew01() => Say(TALK_NEW, changeTutorialMyCourseNew02, 2, 3);

    /// <summary>
    /// Here the arrow itself carries the chain: its on_next leads to the next step, which has to
    /// take the arrow away.
    /// </summary>
    private void changeTutorialMyCourseNew02() =>
        MenuTeamManager.SetTutorialArrowActionHint(m_tutorial_plate.OrNull()?.TestCourseButtonObj, UP, changeTutorialMyCourseNew03);

    private void changeTutorialMyCourseNew03()
    {
        MenuTeamManager.DestoryTutorialArrow();
        Say(TALK_NEW, changeTutorialMyCourseNew04, 4);
    }

    private void changeTutorialMyCourseNew04() =>
        MenuTeamManager.SetTutorialArrowActionHint(m_tutorial_plate.OrNull()?.CoursePrivewButtonObj, DOWN, changeTutorialMyCourseNew05);

    private void changeTutorialMyCourseNew05()
    {
        MenuTeamManager.DestoryTutorialArrow();
        Say(TALK_NEW, changeTutorialMyCourseNew06, 5);
    }

    private void changeTutorialMyCourseNew06() => MenuTeamManager.SetTutorialArrowForceInduction(TabButton(1), DOWN);

    private void changeTutorialMyCourseNew07() => Say(TALK_NEW, changeTutorialMyCourseNew08, 6, 7, 8, 9);

    private void changeTutorialMyCourseNew08() => MenuTeamManager.SetTutorialArrowForceInduction(TabButton(0), DOWN);

    private void changeTutorialMyCourseNew09()
    {
        // The flag is dropped before the plates are built again from the manager. The pictures
        // start last, since their routine needs the new plates.
        Manager.IsTutorialCourse = false;
        createCoursePanel(Manager.CourseList);
        startCreateThumbnails();
        Story(TALK_NEW, changeTutorialMyCourseNew10, 10);
    }

    private void changeTutorialMyCourseNew10() => Clear(LESSON_NEW_TAB, () =>
        {
            MenuTutorialManager.GetInstance().ActiveTutorialId = 0;
            EndTutorial();
        });
}
