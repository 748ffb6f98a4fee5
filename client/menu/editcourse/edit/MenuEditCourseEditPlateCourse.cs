/*
 * Shows one section of a course as a list line with two clicks: one selects the line, the other
 * carries out the action behind its key. Instantiate builds the line from a template and keeps the
 * Arg, from which the name, the section and both callbacks are later read. The line changes no
 * course itself; it only passes its place to whoever made it.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>A section of a course as a line of a list, with a key that does something with it.</summary>
public sealed class MenuEditCourseEditPlateCourse : Component
{
    public const string TEMPLATE_PATH = "Menu/EditCourse/MenuEditCourseEditPlateCourse";

    public sealed class Arg(RectTransform parent, CourseSection section)
    {
        public RectTransform Parent { get; } = parent;
        public CourseSection Section { get; } = section;

        /// <summary>Both are told the line's place in its list.</summary>
        public Action<int>? OnClickedSelect,
            OnClickedExecute;
    }

    [SceneData]
    private Label m_text_section_name = null!;

    [SceneData]
    private Label m_text_button = null!;
    private Arg m_arg = null!;

    public CourseSection Section => m_arg.Section;

    public static MenuEditCourseEditPlateCourse? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuEditCourseEditPlateCourse>(TEMPLATE_PATH, arg.Parent) is not { } made)
            return null;
        // Must come before ChangeSelected, which reads the section through m_arg.
        made.m_arg = arg;
        made.m_text_button.Text = "Delete";
        made.ChangeSelected(false);
        return made;
    }

    /// <summary>
    /// Writes the whole label anew, since the colour is a tag within the text: green when selected,
    /// black otherwise.
    /// </summary>
    public void ChangeSelected(bool flag) =>
        m_text_section_name.Text =
            $"<color=#{(flag ? "00ff00" : "000000")}>{MenuEditCourseManager.GetSectionName(Section.itemId, Section.direction)}</color>";

    /// <summary>
    /// The place is read at the click, not kept from creation, so it still fits after lines above
    /// have gone.
    /// </summary>
    public void OnClickButtonSelect() => m_arg.OnClickedSelect?.Invoke(Transform.SiblingIndex);

    public void OnClickButtonExecute() => m_arg.OnClickedExecute?.Invoke(Transform.SiblingIndex);
}
