/*
 * Two independent code sets for race result advice; 1 and 2 occur in both, so advice and image
 * types aren't interchangeable.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Race result advice types and image types.</summary>
public static class RaceResultAdvice
{
    public const int TYPE_USER_LEVEL = 1;
    public const int TYPE_ADVICE_TRIGGER = 2;
    public const int TYPE_COURSE_ATTRIBUTE = 3;
    public const int TYPE_TO_WIN_RACE = 4;
    public const int IMAGE_TYPE_NORMAL = 1;
    public const int IMAGE_TYPE_BEGINNER = 2;
}
