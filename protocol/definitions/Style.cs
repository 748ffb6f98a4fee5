/*
 * Codes and limits for styles. Three limits here share the value 5 but are separate constants, so
 * changing one leaves the others as they are.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Styles: classes, limit steps, level limits, combination points.</summary>
public static class Style
{
    public const int LOWER_CLASS = 1;
    public const int UPPER_CLASS = 2;
    public const int LIMIT_OVER_BY_STEP = 1;
    public const int DEFAULT_STYLE_LEVEL_LIMIT = 5;
    public const int RELEASE_STYLE_LEVEL_LIMIT_FOR_RARITY = 5;
    public const int MAX_OVER_LIMIT_COUNT = 5;
    /// <summary>
    /// Points rise by one from silver to rainbow.
    /// </summary>
    public const int COMBINATION_POINT_SILVER = 1;
    public const int COMBINATION_POINT_GOLD = 2;
    public const int COMBINATION_POINT_RAINBOW = 3;
}
