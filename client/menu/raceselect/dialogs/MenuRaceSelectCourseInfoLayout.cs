/*
 * Shows a course's type, its condition and one block of descriptive text. Instantiate builds the
 * widget from its template under the Arg's parent, and UpdateView then fills it once from the Arg.
 * The block takes the first text that isn't empty: the raw text, then the course's, then the
 * regulation's.
 */
namespace Tavrin.Client.Menu;

/// <summary>What kind of course it is, how it is today, and a description.</summary>
public sealed class MenuRaceSelectCourseInfoLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectCourseInfoLayout";

    /// <param name="course_info">A text id, like the regulation's.</param>
    public sealed class Arg(string course_type, string course_condition, string course_info, string regulation_info, RectTransform? parent)
    {
        /// <summary>A text as it is.</summary>
        public Arg(string text, RectTransform? parent)
            : this(course_type: "", course_condition: "", course_info: "", regulation_info: "", parent) => InfomationRawText = text;

        public string CourseType { get; set; } = course_type;
        public string CourseCondition { get; set; } = course_condition;
        public string CourseInfo { get; set; } = course_info;
        public string RegulationInfo { get; set; } = regulation_info;
        /// <summary>
        /// Beats CourseInfo and RegulationInfo for the body, and is shown without a lookup in the
        /// text table.
        /// </summary>
        public string InfomationRawText { get; set; } = "";
        public RectTransform? Parent { get; set; } = parent;
    }

    [SceneData]
    private Label m_text_course_type = null!;

    [SceneData]
    private Label m_text_course_condition = null!;

    [SceneData]
    private GameObject m_obj_course_info = null!;

    [SceneData]
    private Label m_text_course_info_title = null!;

    [SceneData]
    private Label m_text_course_info = null!;

    /// <summary>
    /// Gives null when the template can't be made, so a caller has to check before using the
    /// result.
    /// </summary>
    public static MenuRaceSelectCourseInfoLayout? Instantiate(Arg arg)
    {
        MenuRaceSelectCourseInfoLayout? made = Widget.Make<MenuRaceSelectCourseInfoLayout>(TEMPLATE_PATH, arg.Parent);
        made?.UpdateView(arg);
        return made;
    }

    /// <summary>
    /// Title and text are picked as a pair, so a regulation's text can't stand under the course's
    /// title. With CourseInfo empty and RegulationInfo "TEXT_ID_X", both come from the regulation.
    /// </summary>
    private void UpdateView(Arg arg)
    {
        m_text_course_type.ShowText(arg.CourseType);
        m_text_course_condition.ShowText(arg.CourseCondition);
        (string title, string text) =
            arg.CourseInfo.Length > 0 ? ("TEXT_ID_COURSE_DESCRIPTION", arg.CourseInfo)
            : arg.RegulationInfo.Length > 0 ? ("TEXT_ID_REGULATION_DESCRIPTION", arg.RegulationInfo)
            : ("", "");
        // The raw text counts too, because with the short constructor the picked text is empty.
        m_obj_course_info.SetActive(text.Length > 0 || arg.InfomationRawText.Length > 0);
        m_text_course_info_title.ShowText(title.Length > 0 ? TextTable.GetText(title) : "");
        // Only the prefix "TEXT_ID_" leads to a lookup; any other text is shown as it came.
        m_text_course_info.Text =
            arg.InfomationRawText.Length > 0 ? arg.InfomationRawText
            : text.StartsWith("TEXT_ID_", StringComparison.Ordinal) ? TextTable.GetText(text)
            : text;
    }
}
