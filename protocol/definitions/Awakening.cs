/*
 * Fixed integers for part awakening, grouped by name prefix. The groups reuse the same small
 * numbers, so a value means something only within its group: 1 is a skill rank, a match outcome, a
 * level step and a soul type.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>
/// Part awakening: skill ranks, the outcome of matching a skill soul, the level cap, the experience coefficients per skill
/// rank, the level steps, and the skill-soul types.
/// </summary>
public static class Awakening
{
    public const int SKILL_RANK_NORMAL = 1;
    public const int SKILL_RANK_SPECIAL = 2;
    public const int SKILL_RANK_MYSTERY = 3;
    /// <summary>
    /// Outcome codes run from 1 to 8, and 99 stands outside that run.
    /// </summary>
    public const int NOT_MATCH_SKILL_SOUL = 99;
    public const int MATCH_SKILL_SOUL = 1;
    public const int MATCH_AWAKENED_PARTS = 2;
    public const int NOT_MATCH_AWAKENED_PARTS = 3;
    public const int ALL_MATCH_SKILL_SOUL_LITTLE = 4;
    public const int ALL_MATCH_SKILL_SOUL_MIDDLE = 5;
    public const int ALL_MATCH_SKILL_SOUL_LARGE = 6;
    public const int ALL_MATCH_SKILL_SOUL_HUGE = 7;
    public const int NOT_AWAKENED_PARTS = 8;
    public const int MAX_LEVEL = 10;
    /// <summary>
    /// Within each rank the three coefficients stand as 1 : 3 : 6, and special and mystery take two
    /// and three times the normal ones: 200, 400, 600 for the first.
    /// </summary>
    public const int AWAKENING_NEED_EXP_NORMAL_COEFFICIENT_1 = 200;
    public const int AWAKENING_NEED_EXP_NORMAL_COEFFICIENT_2 = 600;
    public const int AWAKENING_NEED_EXP_NORMAL_COEFFICIENT_3 = 1200;
    public const int AWAKENING_NEED_EXP_SPECIAL_COEFFICIENT_1 = 400;
    public const int AWAKENING_NEED_EXP_SPECIAL_COEFFICIENT_2 = 1200;
    public const int AWAKENING_NEED_EXP_SPECIAL_COEFFICIENT_3 = 2400;
    public const int AWAKENING_NEED_EXP_MYSTERY_COEFFICIENT_1 = 600;
    public const int AWAKENING_NEED_EXP_MYSTERY_COEFFICIENT_2 = 1800;
    public const int AWAKENING_NEED_EXP_MYSTERY_COEFFICIENT_3 = 3600;
    /// <summary>
    /// Steps lie three levels apart, and the last equals MAX_LEVEL.
    /// </summary>
    public const int AWAKENING_LEVEL_STEP_1 = 1;
    public const int AWAKENING_LEVEL_STEP_2 = 4;
    public const int AWAKENING_LEVEL_STEP_3 = 7;
    public const int AWAKENING_LEVEL_STEP_4 = 10;
    public const int SKILL_SOUL_TYPE_UNIQUE = 1;
    /// <summary>
    /// Each all-match type is two below its outcome code: LITTLE is 2 here, 4 there.
    /// </summary>
    public const int SKILL_SOUL_TYPE_ALL_MATCH_LITTLE = 2;
    public const int SKILL_SOUL_TYPE_ALL_MATCH_MIDDLE = 3;
    public const int SKILL_SOUL_TYPE_ALL_MATCH_LARGE = 4;
    public const int SKILL_SOUL_TYPE_ALL_MATCH_HUGE = 5;
}
