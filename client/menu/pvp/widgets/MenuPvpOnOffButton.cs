/*
 * Provides a key made of two buttons, one for on and one for off, of which one is visible at a
 * time. A press on either ends in onClick and doesn't change the state; the owner calls SetOn for
 * that. The derived classes add contents: two show how many changes are left and derive their
 * state from it, and one shows a course on both faces.
 */
namespace Tavrin.Client.Menu;

/// <summary>A key with two faces. Both can be pressed: the screen decides what a press means.</summary>
public class MenuPvpOnOffButton : Component
{
    [SceneData]
    private ButtonEx m_on_button = null!;

    [SceneData]
    private ButtonEx m_off_button = null!;

    /// <summary>
    /// A plain property, not an event: assigning it replaces the handler that was there before.
    /// </summary>
    public Action? onClick { get; set; }
    public bool isOn { get; private set; }

    protected override void OnCreated()
    {
        m_on_button.Clicked.AddListener(OnClicked);
        m_off_button.Clicked.AddListener(OnClicked);
        // Begins as off, so a state that is set before this runs is lost.
        SetOn(false);
    }

    private void OnClicked() => onClick?.Invoke();

    /// <summary>
    /// Doesn't call onClick, so a screen can set the state from within its own handler without a
    /// loop.
    /// </summary>
    public void SetOn(bool flg)
    {
        isOn = flg;
        m_on_button.GameObject.SetActive(flg);
        m_off_button.GameObject.SetActive(!flg);
    }
}

/// <summary>Draws others, while that is still possible.</summary>
public sealed class MenuPvpCourseChangeOnOffButton : MenuPvpOnOffButton
{
    [SceneData]
    private Label m_text_count_on = null!;

    [SceneData]
    private Label m_text_count_off = null!;

    public void SetRemainCount(int left)
    {
        // Both faces carry the same text with the number; with 0 left the off face shows it.
        m_text_count_on.Text = m_text_count_off.Text = TextTable.GetText("TEXT_ID_PVP_COURSE_CHANGE_BUTTON_01", left);
        SetOn(left > 0);
    }
}

/// <inheritdoc cref="MenuPvpCourseChangeOnOffButton"/>
public sealed class MenuPvpRivalChangeOnOffButton : MenuPvpOnOffButton
{
    [SceneData]
    private Label m_text_count_on = null!;

    [SceneData]
    private Label m_text_count_off = null!;

    public void SetRemainCount(int left)
    {
        m_text_count_on.Text = TextTable.GetText("TEXT_ID_PVP_OPPONENT_CHANGE_BUTTON_01", left);
        // Unlike the course key, the off face has a text without a number, as it is seen when none
        // is left.
        m_text_count_off.Text = TextTable.GetText("TEXT_ID_PVP_OPPONENT_CHANGE_BUTTON_02");
        SetOn(left > 0);
    }
}

/// <summary>A course to choose.</summary>
public sealed class MenuPvpCourseOnOffButton : MenuPvpOnOffButton
{
    [SceneData]
    private CourseImage m_on_course_image = null!;

    [SceneData]
    private CourseImage m_off_course_image = null!;

    [SceneData]
    private Label m_text_name = null!;

    public void SetCourse(CourseImageCreator creator, CourseRecord course)
    {
        // Both faces get the picture, so SetOn can switch between them without loading again.
        m_on_course_image.SetCourse(creator, course);
        m_off_course_image.SetCourse(creator, course);
        m_text_name.Text = TextTable.GetText(course.name);
    }
}
