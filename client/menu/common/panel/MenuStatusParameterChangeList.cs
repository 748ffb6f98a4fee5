/*
 * Makes one line of a list that sets a parameter's value before body skills beside its value after
 * them. ChangeValue fills the line from a StatusViewInfo and puts each single correction into the
 * up or the down label of its column, by whether it helps. InstantiateTitle makes the heading
 * separately; neither gets a parent here, so placing them is left to the caller.
 */
namespace Tavrin.Client.Menu;

/// <summary>A parameter before and after the body's skills, with what each of them does.</summary>
public sealed class MenuStatusParameterChangeList : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParameterChangeList",
        TEMPLATE_PATH_TITLE = "Menu/Status/MenuStatusParameterChangeListTitle";

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_before = null!;

    [SceneData]
    private Label m_text_after = null!;

    [SceneData]
    private List<Label?> m_text_up = [];

    [SceneData]
    private List<Label?> m_text_down = [];

    public static MenuStatusParameterChangeList? Instantiate(StatusViewInfo info)
    {
        MenuStatusParameterChangeList? made = Widget.Make<MenuStatusParameterChangeList>(TEMPLATE_PATH);
        made?.ChangeValue(info);
        return made;
    }

    /// <summary>The names of the columns.</summary>
    public static RectTransform? InstantiateTitle() => Widget.Make<RectTransform>(TEMPLATE_PATH_TITLE);

    public void ChangeValue(StatusViewInfo info)
    {
        m_text_name.Text = TextTable.GetText("TEXT_ID_RACE_PARAM_NAME_" + info.ItemRaceParamUnits.paramUnitsId);
        m_text_before.Text = info.CorrectionNumViewText;
        m_text_after.Text = info.BodySkillCorrectionNumViewText;
        bool less_is_better = info.ItemRaceParamUnits.assessmentType2 == 2;
        string[] texts = info.BodySkillCorrectionViewText;
        for (int i = 0; i < Math.Min(m_text_up.Count, m_text_down.Count); i++)
        {
            // A column past the texts counts as 0, which empties both labels without reading
            // texts[i]. BodySkillCorrection must be filled and at least as long as the texts.
            float change = i < texts.Length ? info.BodySkillCorrection![i] : 0;
            // Where less is better, a change of -3 gives false != true, so it is good and goes
            // into the up label.
            bool is_good = change > 0 != less_is_better;
            m_text_up[i].ShowText(change != 0 && is_good ? texts[i] : "");
            m_text_down[i].ShowText(change != 0 && !is_good ? texts[i] : "");
        }
    }
}
