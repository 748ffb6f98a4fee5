namespace Tavrin.Tests.Client.Core;

public sealed class DesktopRemindersTests : ClientTest
{
    [Fact]
    public void What_is_due_comes_once_and_what_was_taken_back_never()
    {
        var reminders = new DesktopReminders();
        List<string> shown = [];
        long now = TimeUtility.GetNowUnixTime();
        reminders.Add(1, now - 5, "late");
        reminders.Add(2, now + 1, "stamina");
        reminders.Add(3, now + 1, "race");
        reminders.Add(4, now + 1000, "tomorrow");
        reminders.Remove(3);
        reminders.Update(Show);
        Assert.Empty(shown);
        FramesUntil(() => TimeUtility.GetNowUnixTime() > now + 2);
        reminders.Update(static _ => false); // a race runs
        reminders.Update(Show);
        reminders.Update(Show);
        TimeUtility.SetBaseUnixTime(now + 1700); // the window was hidden meanwhile
        reminders.Update(Show);
        TimeUtility.SetBaseUnixTime(0);
        Assert.Equal(["stamina"], shown);

        bool Show(string text)
        {
            shown.Add(text);
            return true;
        }
    }
}
