/*
 * Codes for race regulations at several levels: a category, an effect type, then how a skill is
 * matched. Each level restarts at 1, so a number needs its level to be understood.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Race regulations: categories, effect types, and how body and awakening skills are matched.</summary>
public static class RaceRegulation
{
    public const int CATEGORY_PARTS = 1;
    public const int CATEGORY_EFFECT = 2;
    public const int EFFECT_TYPE_BODY_SKILL = 1;
    public const int EFFECT_TYPE_AWAKENING_SKILL = 2;
    public const int BODY_SKILL_TYPE_CATEGORY = 1;
    public const int BODY_SKILL_TYPE_SKILL_ID = 2;
    /// <summary>
    /// These two values go with BODY_SKILL_TYPE_CATEGORY.
    /// </summary>
    public const int BODY_SKILL_TYPE_CATEGORY_VALUE_UNIQUE = 1;
    public const int BODY_SKILL_TYPE_CATEGORY_VALUE_NOT_UNIQUE = 2;
    public const int AWAKENING_SKILL_TYPE_SKILL_RANK = 1;
    public const int AWAKENING_SKILL_TYPE_SKILL_ID = 2;
}
