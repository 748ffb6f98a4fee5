/*
 * Identifies user flags by running numbers, not bits: 3 is MISSION_COMEBACK_60, not NORMAL
 * together with MISSION_COMEBACK_30. Test them by equality, not with a mask.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>User flags sent by the server.</summary>
public static class UserFlag
{
    public const int NORMAL = 1;
    public const int MISSION_COMEBACK_30 = 2;
    public const int MISSION_COMEBACK_60 = 3;
    public const int MISSION_COMEBACK_90 = 4;
    public const int LOGIN_BONUS_COMEBACK_30 = 5;
    public const int LOGIN_BONUS_COMEBACK_60 = 6;
    public const int LOGIN_BONUS_COMEBACK_90 = 7;
    public const int USER_CREATED_WITHIN_30 = 8;
    public const int USER_LOGIN_BONUS_BEGINNER = 9;
    public const int USER_MISSION_BEGINNER = 10;
    public const int RACE_WORLD_BUFF_BEGINNER = 11;
    public const int RACE_WORLD_BUFF_COMEBACK_30 = 12;
    /// <summary>
    /// 13 and 14 have no name here.
    /// </summary>
    public const int RECEIVE_LOGIN_BONUS = 15;
    public const int RECEIVE_GIFT_BONUS = 16;
    /// <summary>
    /// By their names, these four split the first 30 days into adjoining bands, whereas
    /// USER_CREATED_WITHIN_30 names the whole span.
    /// </summary>
    public const int USER_CREATED_WITHIN_3 = 17;
    public const int USER_CREATED_WITHIN_7_FROM_3 = 18;
    public const int USER_CREATED_WITHIN_14_FROM_7 = 19;
    public const int USER_CREATED_WITHIN_30_FROM_14 = 20;

    /// <summary>Races of the season bring more miles.</summary>
    public const int PREMIUM_PASS = 21;
}
