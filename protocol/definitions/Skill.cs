/*
 * Plain numbers rather than bits: ARROW_UP_DOWN is 4, whereas combining 2 and 3 gives 3.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Skill categories.</summary>
public static class Skill
{
    public const int SKILL_CATEGORY_SPECIAL = 1;
    public const int SKILL_CATEGORY_ARROW_UP = 2;
    public const int SKILL_CATEGORY_ARROW_DOWN = 3;
    public const int SKILL_CATEGORY_ARROW_UP_DOWN = 4;
}
