namespace Tavrin.Protocol.Commands;

/// <summary>"reminder/countUpReminder"</summary>
public class ApiTavrinRequestReminderCountUpReminder : ApiTavrinRequest
{
    public int reminderRuleId; // Reminder rule (REMINDER_RULE_OFFICIAL_CUP_NOT_ENTRY 1 to REMINDER_RULE_BEGINNER_MISSION 9)
    public string reminderRuleParam = ""; // the rule's parameter
    public int addCount; // amount added to the count
}

/// <summary>"reminder/countUpReminder"</summary>
public class ApiTavrinResponseReminderCountUpReminder : ApiTavrinResponse;
