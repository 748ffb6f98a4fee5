/*
 * Picks the reminders to show by joining the master rows with the device's records in
 * CacheDataHolder.Reminder, and keeps those records up to date. SetupReminderList takes each row's
 * record from GetReminderCache, filters it by flag, player level and IsDue, then sorts the result.
 * IsDue also writes: it flags a counted reminder as cleared once its target is reached. The lists
 * hold the cache's own record objects, so a change made through them changes the cache, but in
 * this class only ResetDailyCache calls Save.
 */
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;
using static Tavrin.Protocol.Definitions.Button;
using static Tavrin.Protocol.Definitions.Reminder;

namespace Tavrin.Client.Menu;

/// <summary>Hints at things worth doing. The device counts how often each was done.</summary>
public static class MenuReminderManager
{
    private const int CLEARED = 1;

    private static IEnumerable<ReminderMaster> Rows => MasterDataHolder.Reminder?.Rows ?? [];

    /// <summary>What the player should be told now; a general hint when there is nothing else.</summary>
    public static void SetupReminderList(ref List<Reminder> reminder_list)
    {
        reminder_list = [];
        Reminder? otherwise = null;
        foreach (ReminderMaster row in Rows)
        {
            if (GetReminderCache(row.reminderId) is not { } record)
                continue;
            // Kept aside without a flag, level or IsDue check, and added only if the list stays
            // empty; with several such rows the last one wins.
            if (row is { reminderType: REMINDER_TYPE_TERMS, reminderRuleId: REMINDER_RULE_EMPTY })
                otherwise = record;
            else if (
                record.clearFlag != CLEARED
                && (UserDataHolder.UserInfo.Body is not { } user || user.level >= row.levelMin && user.level <= row.levelMax)
                && IsDue(row, record)
            )
                reminder_list.Add(record);
        }
        if (reminder_list.Count == 0 && otherwise is not null)
            reminder_list.Add(otherwise);
        // Lowest homeRate first. The sort is stable, so rates 30, 10, 10 give the two tens in row
        // order and then the 30.
        reminder_list = [.. reminder_list.OrderBy(static record => GetReminderMaster(record.reminderId)?.homeRate ?? 0)];
    }

    private static bool IsDue(ReminderMaster row, Reminder record)
    {
        if (MenuTutorialManager.CheckButtonLock(MenuTutorialManager.ConvertSceneIdToButtonId(row.challengeScene)))
            return false; // nobody can do it yet
        (int button, int badge) = row.reminderRuleId switch
        {
            REMINDER_RULE_OFFICIAL_CUP_NOT_ENTRY => (FOOTER_GREAT_PRIZE_OFFICIAL_CUP, RULE_NATIONAL_CAP_NOT_ENTRY),
            REMINDER_RULE_OFFICIAL_CUP_IS_RESULT => (FOOTER_GREAT_PRIZE_OFFICIAL_CUP, RULE_NATIONAL_CAP_RESULT),
            REMINDER_RULE_RECEIVABLE_MISSION_REWARD => (HOME_MISSION, RULE_MISSION_COMPLETE_COUNT),
            REMINDER_RULE_TEAM_HAVE_MANY_INVITATION => (HOME_TEAM, RULE_TEAM_HAVE_MANY_INVITATION),
            _ => (0, 0),
        };
        // A button of 0 means the rule has no badge to look at. Otherwise a missing badge ends it
        // here, for counted reminders too.
        if (button != 0 && !Footer.BadgeManager.GetInstance().IsExist(button, badge, TimeUtility.GetNowUnixTime()))
            return false;
        if (row.reminderType == REMINDER_TYPE_COUNT)
        {
            // With a reminderClearCount of 3 the reminder is due at counts 0 to 2. At 3 it is
            // flagged, and SetupReminderList then passes it over until the flag is reset.
            if (record.count < row.reminderClearCount)
                return true;
            record.clearFlag = CLEARED;
            return false;
        }
        // A nonzero button has already passed the badge check above, so it is due.
        return button != 0
            || row.reminderRuleId switch
            {
                REMINDER_RULE_BEGINNER_MISSION => MenuMissionManager.CheckFlagMissionBeginner(),
                REMINDER_RULE_SHOP_LINEUP_AUTO_UPDATE => record.param < TimeUtility.GetNowUnixTime(),
                _ => false,
            };
    }

    public static ReminderMaster? GetReminderMaster(int id) => Rows.FirstOrDefault(row => row.reminderId == id);

    /// <summary>Made when it is asked for the first time.</summary>
    public static Reminder? GetReminderCache(int id)
    {
        // Without loaded records nothing is made, and SetupReminderList ends up with an empty
        // list.
        if (CacheDataHolder.Reminder.Data is not { } records)
            return null;
        if (records.Find(record => record?.reminderId == id) is { } known)
            return known;
        var made = new Reminder { reminderId = id };
        records.Add(made);
        return made;
    }

    public static void CountUpReminderCache(int id) => CacheDataHolder.Reminder.CountUp(id);

    /// <summary>A new day begins: what should be done daily counts from nothing.</summary>
    public static void ResetDailyCache()
    {
        bool has_changed = false;
        // Records are changed in place and the list itself isn't, so the loop stays valid; OfType
        // drops null entries.
        foreach (Reminder record in (CacheDataHolder.Reminder.Data ??= []).OfType<Reminder>())
        {
            // Passes over untouched records, those whose master row is gone and those that count
            // in total, so a day without changes saves nothing.
            if (
                record is { count: 0, clearFlag: 0 }
                || GetReminderMaster(record.reminderId) is null or { reminderCategory: REMINDER_CATEGORY_TOTAL }
            )
                continue;
            record.count = 0;
            record.clearFlag = 0;
            has_changed = true;
        }
        if (has_changed)
            CacheDataHolder.Reminder.Save();
    }

    /// <summary>Goes round.</summary>
    public static Reminder? GetNextReminder(List<Reminder?>? reminder_list, int current_index) =>
        reminder_list is null
            ? null
            : Enumerable
                .Range(0, reminder_list.Count)
                .Select(i => reminder_list[(current_index + i) % reminder_list.Count])
                .FirstOrDefault(static record => record is not null);
}
