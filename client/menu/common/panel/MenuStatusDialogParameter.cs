/*
 * Shows a race parameter as a row with its name, value and rank, which can also be tapped.
 * Instantiate makes the row and fills it through ChangeValue; ShowChange may follow to replace the
 * value and add how far it moved. ChangeValue doesn't touch the change labels, so the two calls
 * belong in that order.
 */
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
        // Has to follow ChangeValue, which sets the rank itself. A later ChangeValue would bring
        // the rank back.
        if (!has_rank)
            made?.m_rank_image.ShowDetailRank(0);
        return made;
    }

    public void ChangeValue(StatusViewInfo info, Action? clicked)
    {
        m_on_click.SetListener(clicked);
        // Without an action the row doesn't answer taps at all.
        this.AnswerTaps(clicked is not null);
        m_param_name_text.Text = MenuStatusParameterPlate.NameOf(info);
        ShowValue(info.CorrectionNumViewText, info.ItemRaceParamUnits.unitsName);
        m_rank_image.ShowRank(info.RaceParamRank);
    }

    /// <summary>"170.9 g", but "14.0%" and "3.5:1", as elsewhere.</summary>
    private void ShowValue(string value, string unit) =>
        m_param_value_text.Text = value + (unit.Length > 0 && char.IsLetter(unit[0]) ? " " : "") + unit;

    /// <param name="value">With as many decimals as its change.</param>
    public void ShowChange(string value, string unit, string change, bool is_better)
    {
        ShowValue(value, unit);
        // Both labels are written each time, one of them with an empty text, so a gain never stays
        // visible beside a later loss.
        m_text_up.ShowText(is_better ? change : "");
        m_text_down.ShowText(is_better ? "" : change);
    }

    public void OnClickedButton() => m_on_click.Invoke();
}
