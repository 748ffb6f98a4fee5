/*
 * Fills the combo part of a row. UpdateView calls ShowCombo with the detail found for the sort
 * key, or null, and ShowCombo decides visibility, numbers and colours and sends most texts through
 * Write, which wraps them in their colour.
 */
namespace Tavrin.Client.Menu;

// What the group earns for the machine's style, and how many of it are on.
public sealed partial class TypePlate
{
    private const string COLOR_WHITE = "ffffff",
        COLOR_GRAY = "b0b0b0",
        COLOR_YELLOW = "ffff00";

    [SceneData]
    private GameObject m_combo_obj = null!;

    [SceneData]
    private Label m_text_combo_pt = null!;

    [SceneData]
    private Label m_text_combo_pt_unit = null!;

    [SceneData]
    private Label m_text_combo_match_count = null!;

    [SceneData]
    private Label m_text_combo_quantity = null!;

    [SceneData]
    private Label m_text_combo_slash = null!;

    [SceneData]
    private Label m_text_combo_equip = null!;

    [SceneData]
    private GameObject m_combo_pt_obj = null!;

    [SceneData]
    private Label m_combo_num_text = null!;

    [SceneData]
    private Label m_combo_condition_text = null!;

    /// <summary>
    /// With a quantity of 4 and 3 matching parts the points are gray and the counter reads 3/4 in
    /// white; with 4 the points turn white and the counter yellow. An uncounted -1 reads --/--.
    /// </summary>
    private void ShowCombo(Arg arg, int order, MenuUtility.StyleComboCoditionDetail? combo)
    {
        bool shows = combo is { Rank: > 0 },
            achieved = combo is not null && arg.ComboMatchCount >= combo.Quantity,
            counted = arg.ComboMatchCount >= 0;
        // Only a rank above 0 is shown. The labels are written even when hidden, so a row that
        // changes its group keeps no old numbers.
        m_combo_obj.SetActive(shows);
        m_combo_pt_obj.SetActive(shows);
        Write(m_combo_num_text, combo is null ? "" : order.ToString(), color: null);
        string points = achieved ? COLOR_WHITE : COLOR_GRAY,
            counter = achieved ? COLOR_YELLOW : COLOR_WHITE;
        Write(m_text_combo_pt, (combo?.AcquirePoint ?? 0).ToString(), points);
        Write(m_text_combo_pt_unit, TextTable.GetText("TEXT_ID_STYLE_POINT_UNIT"), points);
        Write(m_text_combo_match_count, counted ? arg.ComboMatchCount.ToString() : "--", counter);
        Write(m_text_combo_quantity, counted ? (combo?.Quantity ?? 0).ToString() : "--", counter);
        Write(m_text_combo_slash, "/", counter);
        Write(m_text_combo_equip, TextTable.GetText("TEXT_ID_STYLE_QIV_EQUIP_ALREADY"), counter);
        m_combo_condition_text.ShowText(combo?.ComboCondition);
    }

    /// <summary>
    /// Labels that are absent or no longer alive are passed over.
    /// </summary>
    private static void Write(Label? label, string text, string? color)
    {
        if (label.IsAlive())
            label.Text = MenuUtility.GetColorText(text, color);
    }
}
