using Tavrin.Client.Ui;

namespace Tavrin.Client.Menu;

// Lessons of this screen. No player has one open yet.
public sealed partial class MenuEditCourseTopList
{
    private enum TutorialState { None, MyCourse, CourseEdit, AfterEdit, MyCourse_New }

    [SceneData] private RectTransform m_obj_tutorial_talk = null!;
    private TutorialState m_tutorial_state;
    private CoursePlate? m_tutorial_plate;

    private static TutorialState ChooseTutorial() => TutorialState.None;
    private void HideTalk() => m_obj_tutorial_talk.Parent!.GameObject.SetActive(false);
    private void EndTutorial() => m_tutorial_state = TutorialState.None;
    private static void startTutorial() { }
    private static void FollowTutorialTab(int index) { }
    private static void changeTutorialMyCourse03(SelectDialog dialog) { }
    private static void changeTutorialAfterEdit03(SelectDialog dialog) { }
    private static void changeTutorialAfterEdit04() { }
}
