/*
 * Shows which parameters a customize improves and which it worsens, on two fixed sets of plates.
 * ChageInfo hides them all, walks the customize's effect rows of the first grade, judges each as
 * merit or demerit and fills the next free plate of that kind. The plate then names the parameter
 * and lights one mark for each step of strength.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.Menu;

/// <summary>What a customize makes better, and what it takes for that.</summary>
public sealed class MenuUpgradeAssessmentLayout : Component
{
    private const int FIRST_GRADE = 1,
        HIGHER_IS_BETTER = 1,
        LOWER_IS_BETTER = 2;

    [SceneData]
    private MenuUpgradeAssessmentPlate[] m_assessment_merit_plate = [];

    [SceneData]
    private MenuUpgradeAssessmentPlate[] m_assessment_demerit_plate = [];

    public void ChageInfo(int customize_id)
    {
        // Plates are reused: without this, one filled by an earlier call would stay when the new
        // customize has fewer effects.
        foreach (MenuUpgradeAssessmentPlate plate in m_assessment_merit_plate.Concat(m_assessment_demerit_plate))
            plate.GameObject.SetActive(false);
        int merits = 0,
            demerits = 0;
        foreach (
            CustomizeEffectMaster effect in (MasterDataHolder.CustomizeEffect?.Rows ?? []).Where(row =>
                row.customizeId == customize_id && row.resultId == FIRST_GRADE
            )
        )
        {
            // An effect without a units row, or with another assessment type, is skipped before it
            // takes up a plate.
            if (
                MasterDataHolder.ItemRaceParamUnits?.Rows.FirstOrDefault(row => row.raceParam == effect.targetParam)
                is not { assessmentType: HIGHER_IS_BETTER or LOWER_IS_BETTER } units
            )
                continue;
            // Both sides false also makes a merit: a value that goes down where lower is better.
            bool is_merit = Raises(effect) == (units.assessmentType == HIGHER_IS_BETTER);
            // Effects beyond the last plate of their kind get null here and are dropped below.
            MenuUpgradeAssessmentPlate? plate = is_merit
                ? m_assessment_merit_plate.ElementAtOrDefault(merits++)
                : m_assessment_demerit_plate.ElementAtOrDefault(demerits++);
            if (!plate.IsAlive())
                continue;
            plate.GameObject.SetActive(true);
            plate.ChangeInfo(units.paramUnitsId, effect);
        }
    }

    /// <summary>Some effects are added, others are factors.</summary>
    internal static bool Raises(CustomizeEffectMaster effect) =>
        effect.customizeLevelRaceParamCalcType is 1 or 3 or 5 or 6 ? effect.calcValue > 0 : effect.calcValue < 1;
}

/// <summary>One value, and how strongly it changes: a mark for each step.</summary>
public sealed class MenuUpgradeAssessmentPlate : Component
{
    [SceneData]
    private TextTableText m_text_param = null!;

    [SceneData]
    private RectTransform m_parent_grade = null!;

    [SceneData]
    private GameObject m_obj_grade = null!;

    public void ChangeInfo(int param_units_id, CustomizeEffectMaster? customize_effect)
    {
        if (customize_effect is null)
            return;
        m_text_param.text = "TEXT_ID_RACE_PARAM_NAME_" + param_units_id;
        // The sign is dropped, since merit or demerit already tells the direction.
        int steps = Math.Abs(customize_effect.displayCustomizeEffectQuantity);
        // For 3 steps the parent needs 4 children: the template at 0 and marks 1 to 3. Marks stay
        // for later calls, which only switch them on or off.
        while (m_parent_grade.ChildCount < steps + 1)
            Instantiate(m_obj_grade, m_parent_grade);
        // the first is the template
        for (int i = 0; i < m_parent_grade.ChildCount; i++)
            m_parent_grade.GetChild(i).GameObject.SetActive(i > 0 && i <= steps);
    }
}
