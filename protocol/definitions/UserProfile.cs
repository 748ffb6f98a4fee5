/*
 * Powers of two that combine in one integer: 5 is another user with HISTORY_LOCK.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Profile status bits.</summary>
public static class UserProfile
{
    public const int PROFILE_BIT_STATUS_OTHER_USER = 1;
    public const int PROFILE_BIT_STATUS_FRIEND_USER = 2;
    public const int PROFILE_BIT_STATUS_HISTORY_LOCK = 4;
}
