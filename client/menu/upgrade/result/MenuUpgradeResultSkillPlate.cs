namespace Tavrin.Client.Menu;

/// <summary>One value of a part that has changed: what it is now, and by how much.</summary>
public sealed class MenuUpgradeResultSkillPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Upgrade/MenuUpgradeResultSkillPlate";
    private const int HIGHER_IS_BETTER = 1,
        MORE_DECIMALS = 3;
    private const decimal ALMOST_ONE = .99m, // parameters are kept less exactly than they are shown
        MOST_ERROR = .1m;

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
        (string value, string text, bool is_better) change = ChangeOf(before, after);
        m_shown = new(after, change);
        (m_text_value.Text, string text, bool is_better) = change;
        m_text_up.ShowText(is_better ? text : "");
        m_text_down.ShowText(is_better ? "" : text);
    }

    /// <summary>A value, and what lies between it and the one before. Where a change is too small for the decimals that players usually
    /// read, both have as many more as it takes to be seen, and not as twice or half of what it is. Less can be better.</summary>
    internal static (string value, string text, bool is_better) ChangeOf(StatusViewInfo? before, StatusViewInfo after)
    {
        int usual = Math.Max(0, after.ItemRaceParamUnits.decimalPoint),
            decimals = usual;
        decimal unit = Math.Max(1, after.ItemRaceParamUnits.div),
            now = (decimal)after.CorrectionNum / unit,
            was = (decimal)(before?.CorrectionNum ?? after.Num) / unit;
        while (decimals < usual + MORE_DECIMALS && now != was && !IsTold(Math.Abs(now - was)))
            decimals++;
        decimal change = Cut(now) - Cut(was);
        return (
            decimals == usual ? after.CorrectionNumViewText : Cut(now).ToString("N" + decimals),
            (change >= 0 ? "+" : "") + change.ToString("N" + decimals),
            change >= 0 == (after.ItemRaceParamUnits.assessmentType == HIGHER_IS_BETTER)
        );

        bool IsTold(decimal real) =>
            real * PowerOf(decimals) >= ALMOST_ONE && (usual == 0 || Math.Abs(Math.Abs(Cut(now) - Cut(was)) - real) <= real * MOST_ERROR);
        decimal Cut(decimal value) => Math.Truncate(value * PowerOf(decimals) + Math.Sign(value) * (1 - ALMOST_ONE)) / PowerOf(decimals);
        static decimal PowerOf(int decimals) => (decimal)Math.Pow(10, decimals);
    }

    public void OnClickedButton()
    {
        if (m_shown is { } shown)
            MenuStatusDialog.Instantiate(shown);
    }
}
