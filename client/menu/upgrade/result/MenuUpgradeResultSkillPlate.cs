namespace Tavrin.Client.Menu;

/// <summary>One value of a part that has changed: what it is now, and by how much.</summary>
public sealed class MenuUpgradeResultSkillPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeResultSkillPlate";
    private const int HIGHER_IS_BETTER = 1,
        MORE_DECIMALS = 3;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private Label m_text_value = null!;

    [SceneData]
    private Label m_text_up = null!;

    [SceneData]
    private Label m_text_down = null!;
    private MenuStatusDialog.ParameterArg? m_shown;

    public static MenuUpgradeResultSkillPlate? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuUpgradeResultSkillPlate>(TEMPLATE_PATH, parent);

    public void ChangeInfo(StatusViewInfo? before, StatusViewInfo after)
    {
        m_text_name.Text = MenuStatusParameterPlate.NameOf(after);
        m_text_value.Text = after.CorrectionNumViewText;
        (string text, bool is_better) = ChangeOf(before, after);
        m_shown = new(after, text, is_better);
        m_text_up.ShowText(is_better ? text : "");
        m_text_down.ShowText(is_better ? "" : text);
    }

    /// <summary>What lies between the two numbers that players read; a change too small for them has as many more decimals as it takes to
    /// be seen. Less can be better.</summary>
    internal static (string text, bool is_better) ChangeOf(StatusViewInfo? before, StatusViewInfo after)
    {
        int decimals = Math.Max(0, after.ItemRaceParamUnits.decimalPoint);
        decimal change = (decimal)after.ShapeCorrectionNum - (decimal)(before?.ShapeCorrectionNum ?? after.ShapeNum);
        if (change == 0)
        {
            decimal power = (decimal)Math.Pow(10, decimals);
            change =
                ((decimal)after.CorrectionNum - (decimal)(before?.CorrectionNum ?? after.Num)) / Math.Max(1, after.ItemRaceParamUnits.div);
            for (int more = 0; more < MORE_DECIMALS && change != 0 && Math.Truncate(change * power) == 0; more++)
            {
                decimals = decimals + 1;
                power = power * 10;
            }
            change = Math.Truncate(change * power) / power;
        }
        return (
            (change >= 0 ? "+" : "") + change.ToString("N" + decimals),
            change >= 0 == (after.ItemRaceParamUnits.assessmentType == HIGHER_IS_BETTER)
        );
    }

    public void OnClickedButton()
    {
        if (m_shown is { } shown)
            MenuStatusDialog.Instantiate(shown);
    }
}
