/*
 * Powers of two, so one integer holds several statuses: 17 is DEFAULT_USER with REVOKE_USER. Test
 * them with a mask, not by equality.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>User status bits.</summary>
public static class UserStatus
{
    public const int DEFAULT_USER = 1;
    public const int SUPER_USER = 2;
    public const int EXPORT_API_LOG_USER = 4;
    public const int STRESS_TEST_USER = 8;
    public const int REVOKE_USER = 16;
    public const int ACCOUNT_DELETE_USER = 32;
    public const int INJUSTICE_SUSPICION_USER = 64;
    public const int BAN_USER = 128;
}
