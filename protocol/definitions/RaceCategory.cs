/*
 * Gives each race category a distinct number. The declaration order isn't numeric: TUTORIAL, 99,
 * stands before the user-content categories, which continue from PVP_BATTLE's 9 with 10 to 12.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Race categories (raceCategory of race records).</summary>
public static class RaceCategory
{
    public const int OFFICIAL = 1;
    public const int FRIEND = 2;
    public const int PRACTICE = 3;
    public const int WORLD = 4;
    public const int USER_CUP = 5;
    public const int TEST_RUN = 6;
    public const int TEAM_COURSE = 7;
    public const int TEAM_BATTLE_HIJACK = 8;
    public const int PVP_BATTLE = 9;
    public const int TUTORIAL = 99;
    public const int UGC_FREE = 10;
    public const int UGC_BATTLE = 11;
    public const int UGC_TEST = 12;
}
