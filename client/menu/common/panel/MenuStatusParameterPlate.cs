/*
 * Draws one main parameter from a StatusViewInfo and, if given, the one it is compared with.
 * ChangeValue fills the plate and may be called again on the same one; ShowChange picks the label
 * for the difference, and PositionOf places both values on the gauge. The value text and the
 * difference use the shaped numbers, while gauge and skill arrow use the unshaped ones. NameOf
 * also serves the minor plates.
 */
namespace Tavrin.Client.Menu;

/// <summary>One main number: name, rank, gauge, value, and how it differs from another's.</summary>
public sealed class MenuStatusParameterPlate : Component
{
    public const string TEMPLATE_PATH = "Menu/Status/MenuStatusParameterPlate";

    [SceneData]
    private UIImageContainer m_image_name = null!;

    [SceneData]
    private Label m_text_name = null!;

    [SceneData]
    private UIImageContainer m_rank_image = null!;

    [SceneData]
    private GameObject m_obj_no_rank = null!;

    [SceneData]
    private CompareGauge m_gauge = null!;

    [SceneData]
    private Label m_text_value = null!;

    [SceneData]
    private Label m_text_up = null!;

    [SceneData]
    private Label m_text_down = null!;

    [SceneData]
    private UIImageContainer m_image_body_skill_arrow = null!;
    private readonly EventList m_on_click = new();

    public static MenuStatusParameterPlate? Instantiate(RectTransform? parent) =>
        Widget.Make<MenuStatusParameterPlate>(TEMPLATE_PATH, parent);

    /// <param name="item_id">The part whose value it is; 0 for a machine's.</param>
    public void ChangeValue(StatusViewInfo info, StatusViewInfo? compared, Action? clicked, int item_id = 0)
    {
        m_on_click.SetListener(clicked);
        this.AnswerTaps(clicked is not null);
        int unit = info.ItemRaceParamUnits.paramUnitsId;
        // Unit ids count from 1 and pictures from 0; an id outside the pictures leaves the last
        // one standing.
        if (unit > 0 && unit <= m_image_name.Count)
            m_image_name.Index = unit - 1;
        m_text_name.Text = NameOf(info);
        m_rank_image.ShowRank(info.RaceParamRank);
        m_obj_no_rank.SetActive(info.RaceParamRank == 0);
        int shown = (int)info.ShapeBodySkillCorrectionNum;
        // 12.7 shows as 12, but 0.57 would show as 0, so it is cut to 0.5 and written with one
        // decimal.
        float tenths = MathF.Truncate(info.ShapeBodySkillCorrectionNum * 10) / 10; // less than one counts, too, and has its rank
        m_text_value.Text = (shown == 0 && tenths != 0 ? tenths.ToString("F1") : shown.ToCommaString()) + info.ItemRaceParamUnits.unitsName;
        float value = info.BodySkillCorrectionNum,
            other = compared?.BodySkillCorrectionNum ?? value;
        // Subtracts whole numbers as they are displayed, so 10.9 against 9.1 gives 10 - 9 = 1 and
        // agrees with what is read on the two plates.
        ShowChange(info, compared is null ? 0 : shown - (int)compared.ShapeBodySkillCorrectionNum);
        m_gauge.Show(PositionOf(value), PositionOf(other));
        float skills = value - info.CorrectionNum;
        m_image_body_skill_arrow.GameObject.SetActive(skills != 0);
        if (skills != 0)
            m_image_body_skill_arrow.Index = skills < 0 ? 1 : 0;

        float PositionOf(float at) => at == 0 ? 0 : StatusUtility.GetRankPosition(unit, item_id, at);
    }

    /// <summary>Less can be the better change.</summary>
    private void ShowChange(StatusViewInfo info, int change)
    {
        string text = change == 0 ? "" : (change > 0 ? "+" : "") + change.ToCommaString() + info.ItemRaceParamUnits.unitsName;
        // An assessmentType of 1 means more is better, any other value less. A change of -4 under
        // another type gives false == false, so it goes into the up label. At 0 the text is empty
        // and the choice has no effect.
        bool is_good = change > 0 == (info.ItemRaceParamUnits.assessmentType == 1);
        m_text_up.ShowText(is_good ? text : "");
        m_text_down.ShowText(is_good ? "" : text);
    }

    /// <summary>
    /// An empty raceParam takes the basic name; otherwise a negative axis takes the name without an
    /// axis, and unit 3 with axis 2 gives TEXT_ID_RACE_PARAM_NAME_3_2.
    /// </summary>
    internal static string NameOf(StatusViewInfo info) =>
        TextTable.GetText(
            (info.ItemRaceParamUnits.raceParam.Length == 0, info.EvaluationAxisId < 0) switch
            {
                (true, _) => "TEXT_ID_RACE_BASIC_PARAM_NAME_" + info.ItemRaceParamUnits.paramUnitsId,
                (_, true) => "TEXT_ID_RACE_PARAM_NAME_" + info.ItemRaceParamUnits.paramUnitsId,
                _ => $"TEXT_ID_RACE_PARAM_NAME_{info.ItemRaceParamUnits.paramUnitsId}_{info.EvaluationAxisId}",
            }
        );

    public void OnClickedButton() => m_on_click.Invoke();
}
