/*
 * Two code sets for stamina recovery, both from 1. Only status 1 is OK; 2 and 3 each name a reason
 * for refusal.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Stamina recovery statuses and recovery types.</summary>
public static class UserStamina
{
    public const int RECOVERY_STATUS_OK = 1;
    public const int RECOVERY_STATUS_NG_DAILY_LIMITED_OVER = 2;
    public const int RECOVERY_STATUS_NG_MISSING_CONSUME_ITEM = 3;
    public const int RECOVERY_TYPE_NORMAL_RECOVERY_ITEM = 1;
    public const int RECOVERY_TYPE_LIMITED_DAY_RECOVERY_ITEM = 2;
    public const int RECOVERY_TYPE_STAR_COIN_RECOVERY = 3;
    public const int RECOVERY_TYPE_PREMIUM_RECOVERY = 4;
}
