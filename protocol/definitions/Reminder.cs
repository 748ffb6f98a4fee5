/*
 * Three independent code sets for reminders: rules, categories and types. They overlap from 1, so
 * 1 alone may be a rule, the daily category or the count type.
 */
namespace Tavrin.Protocol.Definitions;

/// <summary>Reminder rules, categories and types.</summary>
public static class Reminder
{
    /// <summary>
    /// Zero is the empty rule, so an unset integer names no actual reminder.
    /// </summary>
    public const int REMINDER_RULE_EMPTY = 0;
    public const int REMINDER_RULE_OFFICIAL_CUP_NOT_ENTRY = 1;
    public const int REMINDER_RULE_OFFICIAL_CUP_IS_RESULT = 2;
    public const int REMINDER_RULE_RECEIVABLE_MISSION_REWARD = 3;
    public const int REMINDER_RULE_SHOP_LINEUP_AUTO_UPDATE = 4;
    public const int REMINDER_RULE_PARTS_CUSTOMIZE = 5;
    public const int REMINDER_RULE_PLAY_RACE_WORLD = 6;
    public const int REMINDER_RULE_TEAM_HAVE_MANY_INVITATION = 7;
    public const int REMINDER_RULE_RACE_ANALYSIS = 8;
    public const int REMINDER_RULE_BEGINNER_MISSION = 9;
    public const int REMINDER_CATEGORY_DAILY = 1;
    public const int REMINDER_CATEGORY_TOTAL = 2;
    public const int REMINDER_TYPE_COUNT = 1;
    public const int REMINDER_TYPE_TERMS = 2;
}
