/*
 * Numbers the login bonus types from 1, so an unset integer, 0, matches none.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Login bonus types.</summary>
public static class LoginBonus
{
    public const int LOGIN_BONUS_TYPE_DAILY = 1;
    public const int LOGIN_BONUS_TYPE_BEGINNER = 2;
    public const int LOGIN_BONUS_TYPE_COMEBACK = 3;
    public const int LOGIN_BONUS_TYPE_EVENT = 4;
}
