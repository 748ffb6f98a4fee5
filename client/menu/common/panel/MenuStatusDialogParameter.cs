namespace Tavrin.Client.Menu;

/// <summary>One race parameter in a dialog: name, value, rank.</summary>
public sealed class MenuStatusDialogParameter : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusDialogParameter";

    [SceneData]
    private UIImageContainer m_rank_image = null!;

    [SceneData]
    private Label m_param_name_text = null!;

    [SceneData]
    private Label m_param_value_text = null!;

    [SceneData]
    private Label m_text_up = null!,
        m_text_down = null!;
    private readonly EventList m_on_click = new();

    public static MenuStatusDialogParameter? Instantiate(StatusViewInfo info, Action? clicked, bool has_rank = true)
    {
        MenuStatusDialogParameter? made = Widget.Make<MenuStatusDialogParameter>(TEMPLATE_PATH);
        made?.ChangeValue(info, clicked);
        if (!has_rank)
            made?.m_rank_image.ShowDetailRank(0);
        return made;
    }

    public void ChangeValue(StatusViewInfo info, Action? clicked)
    {
        m_on_click.SetListener(clicked);
        this.AnswerTaps(clicked is not null);
        m_param_name_text.Text = MenuStatusParameterPlate.NameOf(info);
        string unit = info.ItemRaceParamUnits.unitsName;
        // "170.9 g", but "14.0%" and "3.5:1", as elsewhere.
        m_param_value_text.Text = info.CorrectionNumViewText + (unit.Length > 0 && char.IsLetter(unit[0]) ? " " : "") + unit;
        m_rank_image.ShowRank(info.RaceParamRank);
    }

    public void ShowChange(string change, bool is_better)
    {
        m_text_up.ShowText(is_better ? change : "");
        m_text_down.ShowText(is_better ? "" : change);
    }

    public void OnClickedButton() => m_on_click.Invoke();
}
