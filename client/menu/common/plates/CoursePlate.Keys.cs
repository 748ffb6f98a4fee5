/*
 * Gives a course plate its keys and its state colours. One of the three Setup methods is called
 * after the plate is made, for an own, a test or a ready course; each opens the key area through
 * ShowKeys and then binds what that kind of course offers. The preview key is shared: for own
 * courses it carries the sharing action and text, for the others the preview. Colours are painted
 * on the plate's gradient, whose first pair is kept for going back.
 */
using System.Numerics;

namespace Tavrin.Client.Menu;

// Keys for one's own courses, for the test course and for ready ones. With keys the plate itself can't be touched.
public sealed partial class CoursePlate
{
    private const int KEYS_HEIGHT = 104;
    private static readonly Vector2 s_free_key = new(300, 76);

    [SceneData]
    private GameObject m_obj_keys = null!;

    [SceneData]
    private GameObject m_obj_course = null!;

    [SceneData]
    private RectTransform m_my_course_button_group_obj = null!;

    [SceneData]
    private ButtonEx m_edit_button = null!;

    [SceneData]
    private ButtonEx m_test_course_button = null!;

    [SceneData]
    private ButtonEx m_delete_button = null!;

    [SceneData]
    private ButtonEx m_course_privew_button = null!;

    [SceneData]
    private TextTableText m_text_edit = null!;

    [SceneData]
    private TextTableText m_text_course_privew = null!;

    [SceneData]
    private ButtonEx m_preset_course_edit_button = null!;

    [SceneData]
    private ButtonEx m_plate_button = null!;

    [SceneData]
    private TextTableText m_test_course_description_text = null!;

    [SceneData]
    private UIGradientColor m_gradient = null!;

    [SceneData]
    private Color m_temporarily_save_course_color_top = Color.White,
        m_temporarily_save_course_color_bottom = Color.White;

    [SceneData]
    private Color m_new_course_data_color_top = Color.White,
        m_new_course_data_color_bottom = Color.White;
    /// <summary>
    /// White only until KeepColors reads the pair from the gradient.
    /// </summary>
    private (Color top, Color bottom) m_init_course_color = (Color.White, Color.White);

    public GameObject? TestCourseButtonObj => m_test_course_button.OrNull()?.GameObject;
    public GameObject? CoursePrivewButtonObj => m_course_privew_button.OrNull()?.GameObject;

    /// <summary>
    /// Each optional key is hidden by itself as well as the area around them, because ShowKeys
    /// opens only the area and the group of own keys. Whatever a Setup method doesn't switch on
    /// therefore stays hidden.
    /// </summary>
    private void HideKeys()
    {
        foreach (
            Component part in (Component[])
                [m_my_course_button_group_obj, m_course_privew_button, m_preset_course_edit_button, m_test_course_description_text]
        )
            part.GameObject.SetActive(false);
        m_obj_keys.SetActive(false);
    }

    private void ShowKeys(bool has_own_keys)
    {
        // Taps are now meant for the keys, so the plate's own button stops answering.
        m_plate_button.IsInteractable = false;
        m_obj_keys.SetActive(true);
        m_my_course_button_group_obj.GameObject.SetActive(has_own_keys);
    }

    /// <summary>The only key of a free place stands beside its name.</summary>
    private void PlaceKeys(bool is_beside)
    {
        Transform home = is_beside ? m_obj_course.Transform : Transform;
        // Already in the right place, so parent and size stay as they are when the same kind of
        // course is set up again.
        if (m_obj_keys.Transform.Parent == home)
            return;
        // Keeps the local placement, so the keys take their position from the new parent and not
        // from where they stood on screen.
        m_obj_keys.Transform.SetParent(home, keepWorldPlacement: false);
        if (m_obj_keys.GetComponent<LayoutElement>() is { } place)
            place.Preferred = is_beside ? s_free_key : new Vector2(-1, KEYS_HEIGHT);
    }

    /// <summary>A key without an action isn't there.</summary>
    private static void Bind(ButtonEx key, Action? action)
    {
        key.GameObject.SetActive(action is not null);
        key.Clicked.SetListener(action);
    }

    /// <summary>
    /// For a free place the keys move beside the name and the edit key offers building in place of
    /// editing. Any action may be null, which hides its key, so a free place shows just the keys it
    /// is given actions for.
    /// </summary>
    public void SetupMyCourseButton(Action? on_edit, Action? on_test_run, Action? on_delete, Action? on_share_course, bool is_free)
    {
        ShowKeys(true);
        PlaceKeys(is_free);
        m_text_edit.text = is_free ? "TEXT_ID_UI_BUILD_COURSE" : "TEXT_ID_UI_EDIT_COURSE";
        Bind(m_edit_button, on_edit);
        Bind(m_test_course_button, on_test_run);
        Bind(m_delete_button, on_delete);
        Bind(m_course_privew_button, on_share_course);
        m_text_course_privew.text = "TEXT_ID_MY_COURSE_RESISTED_COURSES_SHARE_TO_TC";
    }

    public void SetupTestCourseButton(Action? on_delete, Action? on_course_preview, string description)
    {
        ShowKeys(true);
        // The test course uses the same group as own courses, so the two keys it doesn't offer are
        // hidden by binding them to nothing.
        Bind(m_edit_button, action: null);
        Bind(m_test_course_button, action: null);
        // Set without Bind, so the delete key stands there even when on_delete is null.
        m_delete_button.GameObject.SetActive(true);
        m_delete_button.Clicked.SetListener(on_delete);
        // Bind would hide the key on null; an empty action keeps it visible, though a tap then
        // does nothing.
        SetUpPreviewButton(on_course_preview ?? (static () => { }));
        m_test_course_description_text.GameObject.SetActive(true);
        m_test_course_description_text.text = description;
    }

    public void SetupPresetCourseButton(Action? on_edit, Action? on_course_preview)
    {
        // The group of own keys stays closed, and a separate edit key is opened in its place. That
        // key is shown even with a null action, while the preview key disappears without one.
        ShowKeys(false);
        m_preset_course_edit_button.GameObject.SetActive(true);
        m_preset_course_edit_button.Clicked.SetListener(on_edit);
        SetUpPreviewButton(on_course_preview);
    }

    public void SetUpPreviewButton(Action? on_course_preview)
    {
        Bind(m_course_privew_button, on_course_preview);
        // Written each time, since SetupMyCourseButton puts the sharing text on this same key.
        m_text_course_privew.text = "TEXT_ID_MY_COURSE_COURSE_PREVIEW";
    }

    /// <summary>
    /// The key stays visible and only stops or starts answering.
    /// </summary>
    public void SetDeleteButtonInteractable(bool interactable) => m_delete_button.IsInteractable = interactable;

    // What state a course is in shows in the colour of its plate.

    private void KeepColors()
    {
        m_init_course_color = (m_gradient.ColorTop, m_gradient.ColorBottom);
    }

    public void ChengeGradientColorToTemporarilySaveColor() =>
        Paint(m_temporarily_save_course_color_top, m_temporarily_save_course_color_bottom);

    public void ChengeGradientColorToNewCourseDataColor() => Paint(m_new_course_data_color_top, m_new_course_data_color_bottom);

    public void ChengeUIGradientColorToInitColor() => Paint(m_init_course_color.top, m_init_course_color.bottom);

    private void Paint(Color top, Color bottom)
    {
        m_gradient.ColorTop = top;
        m_gradient.ColorBottom = bottom;
    }
}
