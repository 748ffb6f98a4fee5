/*
 * Follows reminders through adding, removal and repeated updates, with the callback's answer
 * deciding whether one counts as shown. An entry that is already past when added, "late", never
 * appears.
 */
namespace Tavrin.Tests.Client.Core;

public sealed class DesktopRemindersTests : ClientTest
{
    [Fact]
    public void What_is_due_comes_once_and_what_was_taken_back_never()
    {
        var reminders = new DesktopReminders();
        List<string> shown = [];
        long now = TimeUtility.GetNowUnixTime();
        reminders.Add(1, now - 5, "late", is_brief: false);
        reminders.Add(2, now + 1, "stamina", is_brief: false);
        reminders.Add(3, now + 1, "race", is_brief: true);
        reminders.Add(4, now + 1000, "next race", is_brief: true);
        reminders.Add(5, now + 1000, "stamina again", is_brief: false);
        reminders.Remove(3);
        reminders.Update(Show);
        Assert.Empty(shown);
        FramesUntil(() => TimeUtility.GetNowUnixTime() > now + 2);
        // An answer of false keeps the due reminder, so the next update offers it again; true uses
        // it up.
        reminders.Update(static _ => false); // a race runs
        reminders.Update(Show);
        reminders.Update(Show);
        // Both later reminders are now 700 seconds overdue. The brief one is dropped, the other is
        // still shown.
        TimeUtility.SetBaseUnixTime(now + 1700); // the window was hidden meanwhile
        reminders.Update(Show);
        TimeUtility.SetBaseUnixTime(0);
        Assert.Equal(["stamina", "stamina again"], shown);

        bool Show(string text)
        {
            shown.Add(text);
            return true;
        }
    }
}
