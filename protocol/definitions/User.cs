/*
 * Three independent code sets; 1 is a region, a language and a platform.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Region, language and platform codes.</summary>
public static class User
{
    public const int REGION_JP = 1;
    public const int LANGUAGE_JP = 1;
    public const int PLATFORM_PC = 1;
    public const int PLATFORM_IOS = 2;
    public const int PLATFORM_ANDROID = 3;
}
