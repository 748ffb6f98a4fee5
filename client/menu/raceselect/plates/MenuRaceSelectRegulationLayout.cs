/*
 * Shows one race regulation, about parts or about effects, and lists its details on request. Show
 * fills the labels and picks which objects are visible, letting the parts regulation win if both
 * are given. The detail click turns the regulation into plates and hands them to a select list.
 * For effects, EffectsOf sorts the details and walks them in groups, taking headings from NameOf
 * and plates from PlateOf.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>One rule of a race; its key opens the list of what it names.</summary>
public sealed class MenuRaceSelectRegulationLayout : Component
{
    public const string TEMPLATE_PATH = "Menu/RaceSelect/MenuRaceSelectRegulationLayout";

    /// <summary>
    /// Either regulation may be null; both null is a valid state and shows the "no regulation"
    /// object.
    /// </summary>
    public sealed record Arg(RaceRegulationDetail? PartsRegulation, RaceRegulationEffect? EffectRegulation, RectTransform? Parent);

    [SceneData]
    private Label m_text_title = null!;

    [SceneData]
    private Label m_text_value = null!;

    [SceneData]
    private GameObject m_obj_detail_button = null!;

    [SceneData]
    private GameObject m_obj_regulation = null!;

    [SceneData]
    private GameObject m_obj_no_regulation = null!;
    private Arg m_arg = null!;

    public static MenuRaceSelectRegulationLayout? Instantiate(Arg arg)
    {
        MenuRaceSelectRegulationLayout? made = Widget.Make<MenuRaceSelectRegulationLayout>(TEMPLATE_PATH, arg.Parent);
        made?.Show(arg);
        return made;
    }

    private void Show(Arg arg)
    {
        // Kept for the detail click, which builds its plates from it at that time.
        m_arg = arg;
        RaceRegulationDetail? parts = arg.PartsRegulation;
        RaceRegulationEffect? effect = arg.EffectRegulation;
        // An effect's text is used when there is no parts regulation or its own text is null; with
        // neither, the label is blank.
        m_text_title.Text = parts?.displayPartsType ?? effect?.displayEffectType ?? "";
        m_text_value.Text = parts?.displayRegulationState ?? effect?.displayRegulationState ?? "";
        // A parts regulation decides alone, even if its list is empty and the effect's is not.
        // When both are null the comparison with 0 is false, which hides the button.
        m_obj_detail_button.SetActive(parts is not null ? parts.regulationItemIdList.Count > 0 : effect?.regulationList.Count > 0);
        m_obj_regulation.SetActive(parts is not null || effect is not null);
        m_obj_no_regulation.SetActive(parts is null && effect is null);
    }

    /// <summary>
    /// Chooses in the same order as Show: parts first, then effect, then an empty title and list.
    /// Plates are created anew on each click, and one that could not be made stays in the list as
    /// null.
    /// </summary>
    public void OoClickedButtonDetail()
    {
        (string title, string message, List<GameObject?> plates) =
            m_arg.PartsRegulation is { } parts
                ? (
                    parts.displayDetailTitle,
                    "",
                    parts.regulationItemIdList.ConvertAll(static item =>
                        QivPlate.Instantiate(new QivPlate.Arg(item, 0, customize_level: -1, 0))?.GameObject
                    )
                )
            : m_arg.EffectRegulation is { } effect ? EffectsOf(effect)
            : ("", "", []);
        MenuUtility.InstantiateSelectPlateList(title, plates, "TEXT_ID_OK", on_main: null, text_sub: "", on_sub: null, message);
    }

    private static (string Title, string Message, List<GameObject?> Plates) EffectsOf(RaceRegulationEffect effect)
    {
        // Done for its effect on the regulation passed in, as nothing is returned here. The loop
        // below needs details of one group side by side: groups 3, 3, 1 give two headings, while
        // 3, 1, 3 would give three and repeat the first.
        MenuUtility.SortRegulationType(effect);
        List<GameObject?> plates = [];
        // A value no ordinary group has, so the first detail gets a heading above it.
        int shown = int.MinValue;
        foreach (RaceRegulationEffectDetail detail in effect.regulationList)
        {
            int group = MenuUtility.GetEffectRegulationPrio(effect, detail);
            // A heading is added when the group differs from the previous detail's, so it stands
            // before the first plate of its group.
            if (group != shown)
                plates.Add(
                    TitleText.Instantiate(new TitleText.Arg(TitleText.TitleType.TitleS, NameOf(effect.effectType, group)))?.GameObject
                );
            shown = group;
            plates.Add(PlateOf(effect.effectType, detail));
        }
        // Every effect type other than awakening takes the body skill texts.
        string kind = effect.effectType == RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL ? "AWAKENING" : "BODY_SKILL";
        return (
            TextTable.GetText("TEXT_ID_EFFECT_REGULATION_TITLE_" + kind),
            TextTable.GetText("TEXT_ID_EFFECT_REGULATION_DESTRUCTION_" + kind),
            plates
        );
    }

    /// <summary>
    /// Group numbers mean different things per effect type: 1 is the normal group for awakening
    /// skills but the special one for body skills. A pair not listed gives an empty heading text.
    /// </summary>
    private static string NameOf(int effect_type, int group) =>
        (effect_type, group) switch
        {
            (RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL, 3) => "TEXT_ID_MYSTERY",
            (RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL, 2) or (RaceRegulation.EFFECT_TYPE_BODY_SKILL, 1) => "TEXT_ID_SPECIAL",
            (RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL, 1) or (RaceRegulation.EFFECT_TYPE_BODY_SKILL, 2) => "TEXT_ID_NORMAL",
            _ => "",
        };

    /// <summary>
    /// regulationType decides how regulationValue is read: as a skill id, a category or a rank. A
    /// pair not handled gives null, which EffectsOf still adds to its list.
    /// </summary>
    private static GameObject? PlateOf(int effect_type, RaceRegulationEffectDetail detail)
    {
        int value = detail.regulationValue;
        switch (effect_type, detail.regulationType)
        {
            case (RaceRegulation.EFFECT_TYPE_BODY_SKILL, RaceRegulation.BODY_SKILL_TYPE_SKILL_ID):
                var skill = new SkillLayout.Arg(value, null);
                // The listener captures the value, so the dialog opens for this detail's skill.
                // The slot is built just for the dialog, with nothing but the skill id set.
                skill.OnClickPlate.AddListener(() =>
                    MenuStatusDialog.Instantiate(new MenuStatusDialog.BodySkillArg(new BodySkillSlot { bodySkillId = value }))
                );
                return SkillLayout.Instantiate(skill)?.GameObject;
            // The row is needed for the skill's rank. If the master data or the row is missing,
            // the guard fails and, as no later case matches this pair, the default returns null.
            case (RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL, RaceRegulation.AWAKENING_SKILL_TYPE_SKILL_ID)
                when MasterDataHolder.MasterDataAwakeningSkill?.GetData(value) is { } row:
                return AwakeningSkillPlateS
                    .Instantiate(
                        new AwakeningSkillPlateS.Arg(row.skillRank, value, 1, 1, flag_visible_level: false)
                        {
                            OnClicked = AwakeningSkillPlateS.OnClickedAwakeingSkillPlateDefault,
                        }
                    )
                    ?.GameObject;
            case (RaceRegulation.EFFECT_TYPE_BODY_SKILL, RaceRegulation.BODY_SKILL_TYPE_CATEGORY):
                return EffectRegulation.Instantiate(new EffectRegulation.Arg(EffectRegulation.EffectType.BodySkill, value))?.GameObject;
            case (RaceRegulation.EFFECT_TYPE_AWAKENING_SKILL, RaceRegulation.AWAKENING_SKILL_TYPE_SKILL_RANK):
                return EffectRegulation.Instantiate(new EffectRegulation.Arg(EffectRegulation.EffectType.Awakening, value))?.GameObject;
            default:
                return null;
        }
    }
}
