/*
 * Numbers dress-up types in tens; the four lightening layers run from 30 to 33, so dividing by ten
 * gives 3 for each.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Dress-up types (colour, sticker, four lightening layers).</summary>
public static class DressUp
{
    public const int DRESS_UP_TYPE_COLOR = 10;
    public const int DRESS_UP_TYPE_STICKER = 20;
    public const int DRESS_UP_TYPE_LIGHTENING_1 = 30;
    public const int DRESS_UP_TYPE_LIGHTENING_2 = 31;
    public const int DRESS_UP_TYPE_LIGHTENING_3 = 32;
    public const int DRESS_UP_TYPE_LIGHTENING_4 = 33;
}
