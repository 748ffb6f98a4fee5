/*
 * Shows either one section of a course with its count or the total, in the same object. The two
 * UpdateView overloads pick the face through Show and also set the advice button and
 * m_base_item_id, so a line can be reused for the other kind without leftovers. A tap on the
 * button opens the advice for the stored id.
 */
namespace Tavrin.Client.Menu;

/// <summary>One line of a course's list of sections, or its total.</summary>
public sealed class SectionText : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/SectionText";

    /// <summary>Of a line in a recycling list.</summary>
    public const float HEIGHT = 64;

    public record struct SectionArg(string m_section_name, int m_count, int m_base_item_id);

    public record struct TotalArg(int m_count);

    [SceneData]
    private GameObject m_obj_section = null!;

    [SceneData]
    private Label m_text_section_name = null!;

    [SceneData]
    private Label m_text_section_count = null!;

    [SceneData]
    private GameObject m_obj_total = null!;

    [SceneData]
    private Label m_text_total_count = null!;

    [SceneData]
    private GameObject m_obj_button = null!;
    /// <summary>
    /// 0 means there is no advice to open, and OnClickedButton then does nothing.
    /// </summary>
    private int m_base_item_id;

    public static SectionText? Instantiate() => Widget.Make<SectionText>(TEMPLATE_PATH);

    public void UpdateView(SectionArg arg)
    {
        Show(total: false);
        m_text_section_name.Text = arg.m_section_name;
        m_text_section_count.Text = MenuUtility.CountText(arg.m_count);
        // The button needs a positive id and a text that isn't empty; failing either, the id is
        // stored as 0.
        bool has_advice = arg.m_base_item_id > 0 && MenuUtility.GetTextSectionAdvice(arg.m_base_item_id).Length > 0;
        m_base_item_id = has_advice ? arg.m_base_item_id : 0;
        m_obj_button.SetActive(has_advice);
    }

    public void UpdateView(TotalArg arg)
    {
        Show(total: true);
        m_text_total_count.Text = arg.m_count.ToString();
        // Clears what an earlier section left, so the total can't open its advice.
        m_base_item_id = 0;
        m_obj_button.SetActive(false);
    }

    private void Show(bool total)
    {
        m_obj_total.SetActive(total);
        m_obj_section.SetActive(!total);
    }

    public void OnClickedButton()
    {
        if (m_base_item_id > 0)
            MenuInventoryInfo.Instantiate(
                new(MenuInventoryInfo.InfoType.SectionAdvice, new MenuUtility.ItemInfo(m_base_item_id, 1, flag_check: false))
            );
    }
}
