/*
 * Names one kind of skill barred from a race, with a rank sign when it is an awakening skill.
 * Instantiate and later changes both go through ChangeIndex, which takes the text from TextOf and
 * hides the whole plate when there is none.
 */
namespace Tavrin.Client.Menu;

/// <summary>A kind of skills that a race doesn't allow.</summary>
public sealed class EffectRegulation : Component
{
    public const string TEMPLATE_PATH = "Menu/Common/Banregulation";

    public enum EffectType
    {
        Awakening,
        BodySkill,
        Num,
        Invalid = -1,
    }

    /// <param name="Value">Body skills: 1 special, 2 normal ones. Awakening: the rank.</param>
    public sealed record Arg(EffectType EffectType, int Value, RectTransform? Parent = null);

    /// <summary>The sign that stands on the skills of that rank.</summary>
    [SceneData]
    private UIImageContainer m_image_awakening_rank = null!;

    [SceneData]
    private TextTableText m_text = null!;

    public static EffectRegulation? Instantiate(Arg arg)
    {
        EffectRegulation? made = Widget.Make<EffectRegulation>(TEMPLATE_PATH, arg.Parent);
        made?.ChangeIndex(arg.EffectType, arg.Value);
        return made;
    }

    public void ChangeIndex(EffectType effect_type, int value)
    {
        m_image_awakening_rank.GameObject.SetActive(effect_type == EffectType.Awakening);
        // Ranks count from 1 and images from 0, so rank 1 takes image 0. It is set for body skills
        // as well, where the sign is hidden.
        m_image_awakening_rank.Index = value - 1;
        m_text.text = TextOf(effect_type, value);
        GameObject.SetActive(TextOf(effect_type, value).Length > 0);
    }

    /// <summary>
    /// An empty result means there is nothing to show. Awakening with 2 gives the id ending in
    /// "RANK_2"; awakening with 4, body skill with 3, and the types Num and Invalid all give "".
    /// </summary>
    private static string TextOf(EffectType type, int value) =>
        (type, value) switch
        {
            (EffectType.BodySkill, 1) => "TEXT_ID_REGULATION_EFFECT_TYPE_BODY_SKILL_UNIQUE",
            (EffectType.BodySkill, 2) => "TEXT_ID_REGULATION_EFFECT_TYPE_BODY_SKILL_NORMAL",
            (EffectType.Awakening, >= 1 and <= 3) => "TEXT_ID_REGULATION_EFFECT_TYPE_AWAKENING_RANK_" + value,
            _ => "",
        };
}
