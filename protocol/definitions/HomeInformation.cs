/*
 * Two integer codes tell reminder information, 1, from MINE, 2.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Home information kinds.</summary>
public static class HomeInformation
{
    public const int HOME_INFORMATION_TYPE_REMINDER = 1;
    public const int HOME_INFORMATION_TYPE_MINE = 2;
}
