/*
 * Fixed numbers for user content: type codes, which restart at 1 in each group, and plain
 * quantities such as stamina, minutes and a level. The nested enum repeats them by reference, so a
 * changed constant carries over, but a new one must be added in both places.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>
/// User content: symbol types, symbol icon types, stamina per battle, description types, time-attack consent minutes, plan
/// types, the user level needed to create a station, course creator types.
/// </summary>
public static class Ugc
{
    public const int SYMBOL_TYPE_NORMAL = 1;
    public const int SYMBOL_TYPE_OFFICIAL = 2;
    public const int SYMBOL_ICON_TYPE_OPEN_SPACE = 1;
    public const int SYMBOL_ICON_TYPE_USER = 2;
    public const int SYMBOL_ICON_TYPE_OFFICIAL = 3;
    public const int BATTLE_USE_STAMINA = 8;
    public const int DESCRIPTION_TYPE_RACE = 1;
    public const int DESCRIPTION_TYPE_EVENT = 2;
    public const int TIME_ATTACK_CONSENT_MINUTES = 10;
    public const int TIME_ATTACK_PLAN_TYPE_NORMAL = 1;
    public const int TIME_ATTACK_PLAN_TYPE_LIMITED = 2;
    public const int TIME_ATTACK_PLAN_TYPE_TOURNAMENT = 3;
    public const int TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT = 4;
    public const int CREATE_STATION_USER_LEVEL = 40;
    public const int COURSE_CREATOR_TYPE_OWN = 1;
    public const int COURSE_CREATOR_TYPE_OFFICIAL = 2;

    /// <summary>
    /// Members from different groups share values: SYMBOL_TYPE_NORMAL and DESCRIPTION_TYPE_RACE are
    /// both 1 and compare equal, so a value alone doesn't tell its group. No member is 0, the
    /// enum's default.
    /// </summary>
    public enum Enum
    {
        /// <summary>
        /// The Ugc prefix is needed: without it the name would mean this enum member itself, a
        /// circular definition that doesn't compile.
        /// </summary>
        SYMBOL_TYPE_NORMAL = Ugc.SYMBOL_TYPE_NORMAL,
        SYMBOL_TYPE_OFFICIAL = Ugc.SYMBOL_TYPE_OFFICIAL,
        SYMBOL_ICON_TYPE_OPEN_SPACE = Ugc.SYMBOL_ICON_TYPE_OPEN_SPACE,
        SYMBOL_ICON_TYPE_USER = Ugc.SYMBOL_ICON_TYPE_USER,
        SYMBOL_ICON_TYPE_OFFICIAL = Ugc.SYMBOL_ICON_TYPE_OFFICIAL,
        BATTLE_USE_STAMINA = Ugc.BATTLE_USE_STAMINA,
        DESCRIPTION_TYPE_RACE = Ugc.DESCRIPTION_TYPE_RACE,
        DESCRIPTION_TYPE_EVENT = Ugc.DESCRIPTION_TYPE_EVENT,
        TIME_ATTACK_CONSENT_MINUTES = Ugc.TIME_ATTACK_CONSENT_MINUTES,
        TIME_ATTACK_PLAN_TYPE_NORMAL = Ugc.TIME_ATTACK_PLAN_TYPE_NORMAL,
        TIME_ATTACK_PLAN_TYPE_LIMITED = Ugc.TIME_ATTACK_PLAN_TYPE_LIMITED,
        TIME_ATTACK_PLAN_TYPE_TOURNAMENT = Ugc.TIME_ATTACK_PLAN_TYPE_TOURNAMENT,
        TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT = Ugc.TIME_ATTACK_PLAN_TYPE_OFFICIAL_TOURNAMENT,
        CREATE_STATION_USER_LEVEL = Ugc.CREATE_STATION_USER_LEVEL,
        COURSE_CREATOR_TYPE_OWN = Ugc.COURSE_CREATOR_TYPE_OWN,
        COURSE_CREATOR_TYPE_OFFICIAL = Ugc.COURSE_CREATOR_TYPE_OFFICIAL,
    }
}
